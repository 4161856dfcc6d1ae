/*
 * Plays a radio that stands in a house, from the map script that asks for a station to the text,
 * the music and the answer the script gets back. RoomWithRadio supplies the script and the map,
 * and event flag 101 records whether something was heard. A separate test needs no world and
 * measures the lines of the shows with the longest words they can be filled with.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/cartridge_words.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/overworld.h"
#include "game/world/phone/radio_show.h"
#include "game/world/phone/radio_texts.h"
#include "game/world/state/world_state.h"
#include "test_game/test_scripts.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

/// The script asks for the station in `value`, and then says whether it was heard.
struct RoomWithRadio : SmallWorld {
    // The station is written into the script's source, so each room has one fixed station. The
    // radio is a background event at {1, 0}, which is why the tests start at {1, 1} and turn up
    // before pressing A.
    explicit RoomWithRadio(int station) {
        const auto at = add_scripts(cartridge(), R"(
script radio
    opentext
    setval )" + std::to_string(station) + R"(
    special 40
    if value is 1
        setevent 101
    closetext
    end
)");
        map({1, 1}, {"....", "...."},
            {{"events", Record{{"bank", SCRIPT_BANK},
                               {"bg_events",
                                List{Record{{"x", 1}, {"y", 0}, {"script", at.at("radio")}}}}}}});
    }
};

TEST(HouseRadio, SpeaksWithItsMusicUntilAButtonIsPressed) {
    constexpr int TALK = 1, TALK_MUSIC = 29;
    RoomWithRadio room(TALK);
    PlayedWorld game(room, {1, 1}, {1, 1});
    const auto music = [&] { return int{game.world().state->values().map_music}; };
    // Taken before the radio is switched on, to check at the end that the map gets its own music
    // back.
    const int before = music();
    game.turn(Button::UP);
    game.press(Button::A);
    EXPECT_EQ(music(), TALK_MUSIC);
    EXPECT_THAT(game.stage().text_box.page_lines(), ElementsAre("Good day! Time for", ""));
    // The second line follows after LINE_FRAMES; two more frames give it time to appear.
    game.frames(Gen2RadioShow::LINE_FRAMES + 2);
    EXPECT_THAT(game.stage().text_box.page_lines(),
                ElementsAre("Good day! Time for", "HOLLICK's MON Talk"));

    game.press(Button::B);
    EXPECT_FALSE(game.stage().text_box.visible);
    EXPECT_FALSE(script_busy(game.world()));
    EXPECT_TRUE(game.world().state->is_event_flag_active(101));
    EXPECT_EQ(music(), before);
}

// The script has to be over right after the press, with no further button, and leaves flag 101
// unset because the value it gets back is not 1.
TEST(HouseRadio, AStationThatSendsNothingStopsNobody) {
    RoomWithRadio room(9);
    PlayedWorld game(room, {1, 1}, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    EXPECT_FALSE(script_busy(game.world()));
    EXPECT_FALSE(game.world().state->is_event_flag_active(101));
}

TEST(HouseRadio, HasRoomForTheLongestNamesThatFactsMayGive) {
    using namespace radio_texts;
    constexpr std::size_t LINE = 18, SPECIES = 10;
    Record longest;
    for (const CartridgeWords::Row& row : CartridgeWords::rows()) {
        // Each word takes the greatest length its row allows, so a line that fits here fits with
        // shorter words too.
        longest[row.key] = std::string(static_cast<std::size_t>(row.most), 'W');
    }
    const CartridgeWords words("quenloe", longest);
    for (const std::span<const Text> lines :
         std::initializer_list<std::span<const Text>>{TALK_INTRO,
                                                      TALK,
                                                      {&TALK_FULL_NAME, 1},
                                                      DOVIK_INTRO,
                                                      QUELLA_INTRO,
                                                      LUCKY,
                                                      {&PASSWORD_STATION, 1},
                                                      PASSWORD_SHOW,
                                                      PEOPLE_INTRO,
                                                      SKARROW}) {
        for (const Text line : lines) {
            // A species counts with its full 10 letters, while landmarks and "|" count as nothing.
            const std::string said =
                fill_markers(words.in(line),
                             {{"<MON>", std::string(SPECIES, 'W')}, {"<LANDMARK>", ""}, {"|", ""}});
            // Measured after encoding, because the 18 places of a line hold encoded characters,
            // whose number can differ from the length of the string.
            EXPECT_LE(Gen2Text::encode(said).size(), LINE) << said;
        }
    }
}

} // namespace
} // namespace tavrel
