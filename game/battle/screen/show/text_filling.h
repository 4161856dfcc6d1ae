#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace tavrel {

/// A value for a text: texts and numbers have markers of their own.
using Filling = std::variant<std::string, int>;

/// Fills a text in one pass, so that nothing in a name is ever taken for a marker: "%s" by the next
/// value, "<RAM_...>" by the next text, "<NUM_...>" by the next number, "<USER>" and its like by
/// names.
std::string filled(std::string_view text, const std::vector<Filling>& values,
                   const std::vector<std::pair<std::string_view, std::string>>& names = {});

} // namespace tavrel
