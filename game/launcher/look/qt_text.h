#pragma once

#include <QString>
#include <string_view>

namespace tavrel {

/// A text of the program for a page.
inline QString qt(std::string_view text) {
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

/// A name from a save. MR and LK are one letter each on the handheld.
inline QString name_of_save(std::string_view name) {
    return qt(name).replace("<MR>", "MR").replace("<LK>", "LK");
}

} // namespace tavrel
