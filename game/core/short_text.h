#pragma once

#include <string>
#include <string_view>

#include "game/core/text.h"

namespace tavrel {

/// A text of at most so many characters, whatever is written into it: the rest is cut off.
template <int MOST>
class ShortText {
public:
    static constexpr int MOST_CHARACTERS = MOST;

    ShortText() = default;
    explicit ShortText(std::string_view text) { *this = text; }
    ShortText& operator=(std::string_view text) {
        text_ = first_characters(text, MOST);
        return *this;
    }
    const std::string& str() const { return text_; }
    operator const std::string&() const { return text_; }
    bool empty() const { return text_.empty(); }
    bool operator==(const ShortText&) const = default;
    bool operator==(std::string_view text) const { return text_ == text; }

private:
    std::string text_;
};

} // namespace tavrel
