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

    std::string text;
    bool is_number = false;
};

/// Fills a text in one pass, so that nothing in a name is ever taken for a marker: "%s" by the next
/// value, "<RAM_...>" by the next text, "<NUM_...>" by the next number, "<USER>" and its like by
/// names. What has no value left is taken away.
std::string filled(std::string_view text, const std::vector<Filling>& values,
                   const std::vector<std::pair<std::string_view, std::string>>& names = {});

} // namespace tavrel
