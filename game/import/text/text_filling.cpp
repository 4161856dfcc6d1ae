#include "game/import/text/text_filling.h"

#include <algorithm>

#include "game/import/text/gen2_text_stream.h"

namespace tavrel {

std::string filled(std::string_view text, const std::vector<Filling>& values,
                   const std::vector<std::pair<std::string_view, std::string>>& names) {
    std::vector<Filling> left = values;
    const auto take = [&](auto fits) {
        const auto value = std::ranges::find_if(left, fits);
        const std::string taken = value == left.end() ? "" : value->text;
        if (value != left.end()) {
            left.erase(value);
        }
        return taken;
    };
    std::string result;
    while (!text.empty()) {
        const std::size_t end = text.find('>');
        std::size_t used = 1;
        const auto name = std::ranges::find_if(
            names, [&](const auto& name) { return text.starts_with(name.first); });
        if (text.starts_with("%s") || text.starts_with("%d")) {
            result += take([](const Filling&) { return true; });
            used = 2;
        } else if (name != names.end()) {
            result += name->second;
            used = name->first.size();
        } else if (end != std::string_view::npos && text.starts_with(Gen2TextStream::RAM_MARKER)) {
            result += take([](const Filling& value) { return !value.is_number; });
            used = end + 1;
        } else if (end != std::string_view::npos &&
                   text.starts_with(Gen2TextStream::NUMBER_MARKER)) {
            result += take([](const Filling& value) { return value.is_number; });
            used = end + 1;
        } else {
            result += text.front();
        }
        text.remove_prefix(used);
    }
    return result;
}

} // namespace tavrel
