#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tavrel {

/// A value for a text: texts and numbers have markers of their own.
struct Filling {
    template <std::convertible_to<std::string_view> Text>
    Filling(const Text& words) : text(std::string_view(words)) {}
    Filling(int number) : text(std::to_string(number)), is_number(true) {}

    /// A number as it is to stand there, such as "  7".
    static Filling digits(std::string_view digits) {
        Filling filling(digits);
        filling.is_number = true;
        return filling;
    }

    std::string text;
    bool is_number = false;
};

/// Fills a text in one pass, so that nothing in a name is ever taken for a marker.
///
/// In the order of the text "<RAM_...>" takes the next text, "<NUM_...>" the next number, and "%s"
/// or "%d" the next value of either kind. The last text and the last number also stand for all that
/// follow; "%s" is taken away then. What a text is given nothing of stays, to be filled later.
///
/// Names come first: "<PLAYER>", or how some markers begin, as "<RAM_D073" for a place in memory.
std::string filled(std::string_view text, const std::vector<Filling>& values,
                   const std::vector<std::pair<std::string_view, std::string>>& names = {});

} // namespace tavrel
