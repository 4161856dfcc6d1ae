/*
 * Asks the companion for its reaction in many situations and checks which emotion it picks. The
 * table of emotions is replaced by one in which each says its own number, so the spoken words give
 * away the choice. For each case a small world is built with a companion whose feelings were
 * restored beforehand, and companion_talk is asked twice: once to choose for itself and once for a
 * given emotion.
 */
#include "game/world/gen1/companion_talk.h"

#include <gtest/gtest.h>

#include "game/core/json.h"
#include "game/data/records/map_place.h"
#include "game/world/gen1/companion/gen1_zumbrel.h"
#include "game/world/gen1/gen1_map_scripts.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

/// Emotions that say their own number.
Record tables() {
    List emotions;
    for (int emotion = 0; emotion < 34; ++emotion) {
        emotions.push_back(List{Record{{"cmd", "text"}, {"text", std::to_string(emotion)}}});
    }
    // Rows begin with their upper limit. The mood gives a column and the happiness a row: mood 128
    // gives column 2, which in the row up to 100 is emotion 2 and in the row up to 255 emotion 7.
    // Mood 129 falls into the last row of moods, column 5, and gives 5.
    return {{"emotions", std::move(emotions)},
            {"moods", List{List{127, 1}, List{128, 2}, List{255, 5}}},
            {"happiness", List{List{100, 1, 2, 3, 4, 5}, List{255, 6, 7, 8, 9, 10}}}};
}

/// What it says, of a list of steps that may open with a pause.
std::string words_of(const Steps& steps) {
    std::string words;
    for (const Step& step : steps) {
        if (const auto* text = step.as<step::Text>()) {
            words += text->text;
        }
    }
    return words;
}

TEST(CompanionTalk, DependsOnWhereItIsAndHowItFeels) {
    struct Case {
        const char* what;
        int map;
        const char* emotion;
        bool follows = true, active = false;
        PartySummary::Companion member = {};
        int happiness = 90, mood = 128, modifier = 0, state = 0;
    };
    // The later cases show what goes before the table. A modifier of 1 gives 18 whatever the mood,
    // but 9 is not known here and falls back to 2. Sleep counts before ailing. In the club it
    // depends on the script: 29 before it is active, 30 while the companion stays there, and the
    // usual 2 once it follows.
    const Case cases[] = {
        {"as ever", 12, "2"},
        {"it is fond of him", 12, "7", true, false, {}, 101},
        {"in a good mood", 12, "5", true, false, {}, 90, 129},
        {"it saw a catch", 12, "18", true, false, {}, 90, 133, 1},
        {"a mood from elsewhere", 12, "2", true, false, {}, 90, 128, 9},
        {"it sleeps", 12, "11", true, false, {.asleep = true, .ailing = true}},
        {"it ails", 12, "28", true, false, {.ailing = true}},
        {"in the tower", 145, "22"},
        {"the club, where nobody is yet", 90, "29"},
        {"it stays in the club", 90, "30", false, true},
        {"it follows in the club", 90, "2", true, true},
        {"it sleeps in the centre", 58, "26", false},
        {"in the house", 88, "23", false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country("ostrin");
        country.cartridge().manifest("zumbrel", tables());
        WorldParts parts;
        parts.companion = std::make_unique<Gen1Zumbrel>();
        Gen1ZumbrelRecord feelings;
        feelings.happiness = c.happiness, feelings.mood = c.mood;
        feelings.emotion_modifier = c.modifier;
        feelings.flags = c.follows ? 0 : Gen1ZumbrelRecord::FLAG_NOT_FOLLOWING;
        // Restored before the world opens, since the parts are moved into it there.
        parts.companion->restore(feelings);
        country.map({0, c.map}, {"....", "...."}).open({0, c.map}, {0, 0}, {}, std::move(parts));
        country->first.companion_script_active = c.active;
        PartySummary party;
        party.companion = c.member;
        set_party_summary(*country, party);

        ScriptMemory memory;
        Gen1World gen1{*country, memory};
        EXPECT_EQ(words_of(companion_talk(gen1)), c.emotion);
        // A given emotion passes over place, sleep and mood. 33 is the last entry of the table.
        EXPECT_EQ(words_of(companion_talk(gen1, 33)), "33");
    }
}

} // namespace
} // namespace tavrel
