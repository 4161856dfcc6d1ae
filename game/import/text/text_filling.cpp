/*
 * Fills markers in a text in a single pass from left to right, building a new string. At each
 * position it tries a "%s" or "%d", then a marker in angle brackets, and otherwise copies one
 * character. Inserted values go straight to the result and are not scanned again.
 */
#include "game/import/text/text_filling.h"

#include <algorithm>
#include <iterator>
#include <optional>

#include "game/import/text/gen2_text_stream.h"

namespace tavrel {

namespace {

/// The values that have not been used yet.
class Values {
public:
    explicit Values(const std::vector<Filling>& values) : left_(values) {}

    std::string next() {
        if (left_.empty()) {
            return {};
        }
        const std::string text = left_.front().text;
        left_.erase(left_.begin());
        return text;
    }

    /// The next text or the next number; the last one stays. Nothing if there never was any.
    std::optional<std::string> next(bool number) {
        // Texts and numbers are drawn separately: with "A", 5, "B" left, asking for a number gives
        // 5 and leaves both texts.
        const auto fits = [number](const Filling& value) { return value.is_number == number; };
        const auto value = std::ranges::find_if(left_, fits);
        if (value == left_.end()) {
            return std::nullopt;
        }
        const std::string text = value->text;
        // The value is erased only if a later one of its kind exists. With texts "A" and "B",
        // three calls give "A", "B", "B".
        if (std::any_of(std::next(value), left_.end(), fits)) {
            left_.erase(value);
        }
        return text;
    }

private:
    std::vector<Filling> left_;
};

} // namespace

std::string filled(std::string_view text, const std::vector<Filling>& values,
                   const std::vector<std::pair<std::string_view, std::string>>& names) {
    Values left(values);
    const auto value_of = [&](std::string_view marker) -> std::optional<std::string> {
        // The first entry in the list whose beginning matches wins, and a name uses up none of the
        // values.
        const auto name = std::ranges::find_if(
            names, [&](const auto& name) { return marker.starts_with(name.first); });
        return name != names.end()                                 ? std::optional(name->second)
               : marker.starts_with(Gen2TextStream::RAM_MARKER)    ? left.next(false)
               : marker.starts_with(Gen2TextStream::NUMBER_MARKER) ? left.next(true)
                                                                   : std::nullopt;
    };
    std::string result;
    while (!text.empty()) {
        const std::size_t end = text.front() == '<' ? text.find('>') : text.npos;
        const bool next = !values.empty() && (text.starts_with("%s") || text.starts_with("%d"));
        if (next) {
            result += left.next();
            text.remove_prefix(2);
        } else if (const auto value =
                       end == text.npos ? std::nullopt : value_of(text.substr(0, end + 1))) {
            result += *value;
            text.remove_prefix(end + 1);
        } else {
            // An unfilled marker loses only its "<" here, so in "<X<RAM_1>" the inner marker is
            // still found.
            result += text.front();
            text.remove_prefix(1);
        }
    }
    return result;
}

} // namespace tavrel
