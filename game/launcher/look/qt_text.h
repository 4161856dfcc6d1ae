#pragma once

#include <QString>
#include <string_view>

namespace tavrel {

/// A text of the program for a page.
inline QString qt(std::string_view text) {
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

} // namespace tavrel
