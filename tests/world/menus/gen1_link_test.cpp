/*
 * Plays a link between two players of the first generation, where the other side is a LinkPeer set
 * up beforehand. The fixture builds a small cartridge, opens the scene in a MenuScreen and counts
 * the attempts to write the save, the first of which can be made to fail. The tests then press
 * buttons and let exact numbers of frames pass, because the pace of the scene is part of what they
 * check: when a trade is written, how long a message stands and when the screen closes.
 */
#include <gtest/gtest.h>

#include "game/save/new_game.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/hosts/trades.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/talks/link_scene.h"
#include "game/world/state/world_state.h"
#include "test_game/test_services.h"
#include "test_game/test_sounds.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using enum Button;

/// Two players of the first generation at one cable.
struct Gen1Link : testing::Test {
    static constexpr int ROOM_SONG = 190;

    // The cartridge is filled before the map is opened and before data is used for the save and
    // the creatures, since those read from it.
    Gen1Link() : country("tarsel") {
        Record sheets;
        for (const char* sheet :
             {"font", "font_extra", "frames", "battle_font", "trainer_card_box"}) {
            // 128 tiles of 64 pixels, all of colour 3: every letter is a solid block. The test of
            // the question counts letters by that.
            country.cartridge().file(RomCache::tile(sheet), Bytes(128 * 64, 3));
            sheets[sheet] = Record{{"tiles", 128}, {"first_code", 0x80}};
        }
        country.cartridge().manifest("tiles", sheets);
        country.cartridge().species(1, {{"name", "PUP"}}).species(2, {{"name", "HOUND"}});
        // The text names its creatures by address. The buffer called name is at CD6D, so the first
        // line is filled from there, and the second shows CF4B twice.
        country.cartridge()
            .manifest("trade_anim", Record{{"buffers", Record{{"name", 0xCD6D}}}})
            .manifest("special_text",
                      Record{{"trade_center",
                              Record{{"will_be_traded", "<RAM_CD6D>\n<RAM_CF4B>,<RAM_CF4B>"}}}});
        add_sounds(country.cartridge());
        country.map({0, 1}, {"..", ".."}, {{"music", ROOM_SONG}, {"music_bank", 2}});
        country.open({0, 1}, {0, 0});
        save = *create_development_save(country.data(), 0, Gen2Rules());
        save.party = {mon(1), mon(1)};
        country->state->link_transport.peer =
            LinkPeer{.name = "BO", .generation = 1, .party = {mon(2), mon(2)}};
    }

    Gen2SaveMon mon(int species) {
        return SaveBattleAdapter::from_battle_mon(
            *BattleMon::create(country.data(), Gen2Rules(), species, 7, {}));
    }

    // The scene belongs to the screen, so the reference is good until open is called again.
    LinkScene& open() {
        screen = std::make_unique<MenuScreen>(MenuWorld{.services = services.services,
                                                        .api = country.api(),
                                                        .save = &save,
                                                        .random = random,
                                                        .write = [this] {
                                                            // Failed attempts count as well: with failures at 2,
                                                            // the first and second write fail and the third
                                                            // succeeds.
                                                            return ++writes > failures
                                                                       ? Result::success()
                                                                       : Result::failure("full");
                                                        }});
        listening = screen->closed.connect([this](const MenuExit&) { left = true; });
        return open_link_scene(*screen, Gen2LinkPage::from_data(country.data(), 0));
    }
    void frames(int count) {
        for (; count > 0; --count) {
            screen->advance_frame();
            // What the scene has put off runs after every frame; without this it would wait
            // forever.
            services.deferred.run();
        }
    }
    void press(std::initializer_list<Button> buttons, int after = 2) {
        for (const Button button : buttons) {
            screen->handle_button(button);
            frames(after);
        }
    }

    SmallWorld country;
    struct Ear : SilentPort {
        SoundResult play(const Sound& sound) override {
            // Keeps the last music and lets other sounds pass, so an effect does not hide which
            // song is playing.
            music = sound.kind == SoundKind::MUSIC ? sound : music;
            return {};
        }
        Sound music;
    } ear;
    // Stands after ear, which it is built on: members are made in the order of their declaration
    // and destroyed in reverse, so the screen below goes before the services it uses.
    TestServices services{ear};
    Random random{1};
    Gen2SaveData save;
    std::unique_ptr<MenuScreen> screen;
    Connection listening;
    bool left = false;
    int writes = 0, failures = 0; ///< the first ones fail
};

TEST_F(Gen1Link, TradesAndLeavesAtItsOwnPace) {
    failures = 2;
    int shown = 0;
    // Stands in for the trade's animation. One write has been tried by now, and calling after at
    // once lets the scene go on without waiting.
    open().trade([&](const TradeScene& scene, const LinkTrade::Then& after) {
        ++shown;
        EXPECT_EQ(writes, 1) << "before anybody can pull the plug";
        EXPECT_EQ(scene.received.species, 2);
        after();
    });
    frames(66);
    press({DOWN, A, RIGHT, A}); // the second creature, TRADE
    frames(200);                // the question is printed
    press({A});
    frames(149);
    EXPECT_EQ(shown, 1);
    // The trade holds in memory although its first write has failed.
    EXPECT_EQ(save.party[1].species, 2);
    EXPECT_EQ(ear.music.sound_id, ROOM_SONG) << "the trade's has ended";
    frames(50 + 40);
    const Picture completed = flatten(screen->frame({160, 144}));
    frames(50 + 64);
    EXPECT_EQ(flatten(screen->frame({160, 144})), completed) << "told until the lists return";
    frames(2);
    EXPECT_EQ(writes, 2) << "with what the creature has become on the wire";
    // The second write fails too, so the player is asked. The loop reads on until a third attempt
    // is made, and gives up after 20 presses.
    for (int reading = 0; reading < 20 && writes == 2; ++reading) {
        press({A}, 60); // whether to save, after all
    }
    EXPECT_EQ(writes, 3);
    frames(300);
    press({DOWN, DOWN, A}); // CANCEL
    // The screen does not close with the button: it is still open after 40 frames and gone 10
    // later.
    frames(40);
    EXPECT_FALSE(left);
    frames(10);
    EXPECT_TRUE(left);
}

TEST_F(Gen1Link, AsksByWhoIsWhoseWhateverTheOrder) {
    open().trade([](const TradeScene&, const LinkTrade::Then&) {});
    frames(66);
    press({A, RIGHT, A}); // TRADE
    frames(200);
    const Picture asked = flatten(screen->frame({160, 144}));
    const auto letters = [&asked](int row) {
        int count = 0;
        for (int column = 1; column < 19; ++column) {
            // Looks at one pixel near the middle of each tile between the borders; it is black
            // where a letter stands and not where the line is blank.
            count += asked.at(column * TILE + 4, row * TILE + 4) == pixel_of(BLACK);
        }
        return count;
    };
    // The own creatures are both PUP and the peer's both HOUND, so the lengths tell who is named
    // where: five letters, then seven with the comma.
    EXPECT_EQ(letters(14), 5) << "HOUND";
    EXPECT_EQ(letters(16), 7) << "PUP,PUP";
}

TEST_F(Gen1Link, GivesWayToTheBattle) {
    open().announce_battle();
    // The announcement stays until a button is pressed, however long that takes here, and the
    // screen closes some time after it.
    frames(66 + 3 + 150);
    EXPECT_FALSE(left);
    press({B}, 400);
    EXPECT_TRUE(left);
}

} // namespace
} // namespace tavrel
