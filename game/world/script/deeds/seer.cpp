/*
 * Lets the seer tell how and where a chosen creature was caught. texts_for picks the names of the
 * texts and fills the text RAM with what they mention; see_past then fetches them by name and
 * speaks them in one go.
 */
#include "game/world/script/deeds/seer.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/world/rules/creatures/caught_data.h"

namespace tavrel {

namespace {

constexpr std::string_view UNKNOWN = "Unknown";
constexpr std::string_view TIMES[] = {"Morning", "Day", "Night"};
constexpr int FROM_AN_EGG = 1, HATCHED_AT = 5; ///< levels
constexpr int LANDMARK_EVENT = 127;

struct Advice {
    int levels; ///< gained since, at most
    std::string_view text;
};
// Rows must rise, since the first that fits is taken. The last reaches 255, the highest gain
// possible, so a search always ends at a row.
constexpr Advice ADVICE[] = {{9, "more_care"}, {29, "more_confident"}, {59, "much_strength"},
                             {89, "mighty"},   {100, "impressed"},     {255, "more_care"}};

// Level 0 is unknown and 1 stands for a hatched creature, which is told as level 5.
std::string level_text(int level) {
    return level == 0 ? "???" : std::to_string(level == FROM_AN_EGG ? HATCHED_AT : level);
}

// Times count from 1, so 2 is "Day"; anything above 3 is held at "Night".
std::string_view time_text(int time) {
    constexpr int LAST = static_cast<int>(std::size(TIMES)) - 1;
    return time == 0 ? UNKNOWN : TIMES[std::clamp(time - 1, 0, LAST)];
}

std::vector<std::string_view> texts_for(ScriptRun& run, const PartyChoice& choice) {
    if (choice.species == PartySummary::SPECIES_EGG) {
        return {"egg"};
    }
    const int place = choice.caught_location;
    // Past data is missing only if all four values are 0. If just the place is 0, the seer speaks
    // and calls the location unknown.
    const bool known = choice.caught_level != 0 || choice.caught_time != 0 ||
                       choice.caught_gender != 0 || place != 0;
    if (!known || place == LANDMARK_GIFT) {
        return {"cant_tell_a_thing"};
    }
    run.set_text_ram("seer_nickname", choice.nickname);
    run.set_text_ram("seer_ot", choice.original_trainer);
    run.set_text_ram("seer_caught_level", level_text(choice.caught_level));
    run.set_text_ram("seer_time_of_day", std::string(time_text(choice.caught_time)));

    std::vector<std::string_view> texts;
    if (place == LANDMARK_EVENT) {
        texts = {"no_location"};
    } else {
        run.set_text_ram("seer_caught_location", place == 0
                                                     ? std::string(UNKNOWN)
                                                     : run.data.town_map().landmark_name(place));
        // Like the cartridge's, this seer compares only half of the numbers.
        const bool traded = choice.ot_id >> 8 != run.request->player_id >> 8;
        // Numbers 0x1234 and 0x12FF share the upper byte 0x12 and count as the same owner.
        texts = {traded ? "trade" : "name_location", "time_level"};
    }
    // The gain is kept to one byte. From level 5 to 45 it is 40, which gives "much_strength"; a
    // level 2 below the caught one gives 254 and the last row. A hatched creature counts from 1,
    // not from the 5 it is told with.
    const int gained = (choice.level - choice.caught_level) & 0xFF;
    texts.push_back(std::ranges::find_if(ADVICE, [gained](const Advice& advice) {
                        return gained <= advice.levels;
                    })->text);
    return texts;
}

} // namespace

void see_past(ScriptRun& run, int special, const PartyChoice& choice) {
    std::vector<std::string> spoken;
    for (const std::string_view name : texts_for(run, choice)) {
        spoken.push_back(run.special_text("vell_seer", name, special));
    }
    // Fetching a text can fail the run; then nothing is said, not even the texts already found.
    if (!run.failed()) {
        run.say_all(std::move(spoken));
    }
}

} // namespace tavrel
