/*
 * Lists the numbers that saved games rely on as text, and compares an earlier list, or its digest,
 * with the present one.
 */
#include "cartridge_kit/script/script_names.h"

#include <algorithm>

#include "game/core/files/digest.h"
#include "game/core/text.h"

namespace tavrel {

std::string ScriptNames::numbers_in_saves(int without_events) const {
    std::string all;
    // The order of these kinds, like the form of a line, goes into the digest that
    // keep_meaning_of() compares: change either, and unchanged numbers no longer match.
    for (const std::string_view kind :
         {"event", "item", "species", "move", "map", "state", "passer", "contact"}) {
        const auto names = numbers_.find(kind);
        if (names == numbers_.end()) {
            continue;
        }
        for (const auto& [name, number] : names->second) {
            // With next_event_ at 10 and two events left out, 8 and 9 are dropped; events outside
            // that window stay.
            const bool left_out =
                kind == "event" && number < next_event_ && number >= next_event_ - without_events;
            if (!left_out) {
                all += names->first + " " + name + " " + std::to_string(number) + "\n";
            }
        }
    }
    return all;
}

bool ScriptNames::keep_meaning_of(const std::string& former_numbers) const {
    const std::vector<std::string> now = split_text(numbers_in_saves(), '\n');
    const std::vector<std::string> former = split_text(former_numbers, '\n');
    if (former.size() > 1) {
        return std::ranges::all_of(
            former, [&](const std::string& line) { return std::ranges::count(now, line) > 0; });
    }
    // Older cartridges have only a digest of all, to which none but events can have been added.
    const auto events = numbers_.find("event");
    const int count = events == numbers_.end() ? 0 : static_cast<int>(events->second.size());
    // Drops the newest events one by one until the rest gives the known digest.
    for (int added = 0; added <= count; ++added) {
        if (sha1_of(bytes_of(numbers_in_saves(added))) == former_numbers) {
            return true;
        }
    }
    return false;
}

} // namespace tavrel
