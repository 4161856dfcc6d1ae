/*
 * Opens the stored boxes, the gift screen and the stored battle on a save and checks what becomes
 * of it. The fixture first writes that save to a store; the tests then press buttons or advance
 * frames and compare with what written() reads back. Changing `save` in memory leaves the slot as
 * it was, so a test that needs other stored values has to save again.
 */
#include "game/data/creatures/creature_data.h"
#include "game/growth/experience.h"
#include "game/input/input_actions.h"
#include "game/save/save_store.h"
#include "game/world/outside/gift_screen.h"
#include "game/world/outside/stored_battle.h"
#include "game/world/outside/stored_boxes.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

struct OutsidePlay : PlayedMenu {
    explicit OutsidePlay(const char* edition = "quenloe") : PlayedMenu(edition) {
        EXPECT_TRUE(store.save(save, *game));
    }

    Gen2SaveData written() { return *store.load_result(save.slot, *game).save; }

    // Presses A in frame 0, 20, 40 and so on until `closed` is heard. The limit of 100000 frames
    // turns a battle without an end into a failed expectation instead of a hanging test.
    static void fight(StoredBattle& battle) {
        bool over = false;
        battle.closed.listen([&over] { over = true; });
        for (int frame = 0; !over && frame < 100000; ++frame) {
            battle.advance_frame();
            if (frame % 20 == 0) {
                battle.handle_button(Button::A);
            }
        }
        EXPECT_TRUE(over);
    }

    Gen2SaveStore store{services.folder.path(), services.clock, services.log};
};

TEST_F(OutsidePlay, StoredCreaturesComeAndGoAndAreWrittenAtOnce) {
    using enum Button;
    const auto before = save.party;
    open(open_stored_boxes(services.services, *game, store, save));
    // The slot is read while the screen is still open and before B is pressed, so putting the
    // creature away has to write the save by itself.
    press({LEFT, A, A, RIGHT, RIGHT, A});
    EXPECT_EQ(written().party.size(), before.size() - 1);
    EXPECT_EQ(written().boxes[1].mons.front().species, before[0].species);
    press({A, A, LEFT, LEFT, A});
    EXPECT_EQ(written().party.front().species, before[0].species);
    press({B});
    EXPECT_TRUE(exit);
}

struct FirstGenerationOutside : OutsidePlay {
    FirstGenerationOutside() : OutsidePlay("tarsel") {}
};

TEST_F(FirstGenerationOutside, AHeldDirectionGoesOnAmongStoredCreatures) {
    save.world = api->snapshot();
    open(open_stored_boxes(services.services, *game, store, save));
    press({Button::DOWN, Button::A}); // whom to store
    VellInputActions::install(services.actions, VellInputActions::defaults());
    services.chain.arrived.listen(
        [this](const InputEvent& event) { services.actions.follow(event); });
    const Connection runtime = services.chain.attach(
        InputStage::RUNTIME,
        [this](const InputEvent& event) { return services.input.holds_back(event); });
    int presses = 0;
    const Connection counting =
        services.chain.attach(InputStage::SCREEN, [&](const InputEvent& /*event*/) {
            ++presses;
            return true;
        });
    // One press and no release: the count can pass 1 only through repeats made while time goes on.
    // Sixty ticks of 1/60 are one second, in which more than five have to arrive.
    services.chain.dispatch(InputEvent::key(keys::DOWN, true));
    for (int tick = 0; tick < 60; ++tick) {
        services.input.advance(1.0 / 60);
    }
    EXPECT_GT(presses, 5);
}

TEST_F(OutsidePlay, WhoPlaysAloneIsToldWhatAGiftNeeds) {
    const auto gift = Gen2MysteryGiftScreen::open(services.services, *game, store, save);
    ASSERT_TRUE(gift);
    bool over = false;
    gift->closed.listen([&over] { over = true; });
    const auto look = [&] {
        ScreenHost host;
        host.begin({160, 144}, false);
        gift->show(host);
        return flatten(host.frame());
    };
    const auto wait = [&] {
        for (int frame = 0; frame < 500; ++frame) {
            gift->advance_frame();
        }
    };
    const Picture prompt = look();
    gift->handle_button(Button::A);
    wait();
    EXPECT_NE(look(), prompt);
    gift->handle_button(Button::A);
    EXPECT_EQ(look(), prompt);
    // B does not close the screen at once; one more A is needed after the frames have passed.
    gift->handle_button(Button::B);
    wait();
    EXPECT_FALSE(over);
    gift->handle_button(Button::A);
    EXPECT_TRUE(over);
}

TEST_F(OutsidePlay, CountsNoReset) {
    const std::unique_ptr<Screen> screens[] = {
        Gen2MysteryGiftScreen::open(services.services, *game, store, save),
        open_stored_boxes(services.services, *game, store, save),
        StoredBattle::open(services.services, *game, store, save)};
    for (const auto& screen : screens) {
        ASSERT_TRUE(screen);
        EXPECT_TRUE(screen->claim_soft_reset()) << screen->name();
    }
}

TEST_F(OutsidePlay, ABattleLeavesThePartyInItsSlot) {
    Gen2SaveMon& leader = save.party[0];
    leader.level = 40;
    // Experience has to agree with the level: this is the total at which the species' growth rate
    // reaches 40.
    leader.exp = Gen2Experience::total_exp_at(game->creatures().species(leader.species).growth_rate,
                                              leader.level, rules);
    leader.stats.reset();
    const int experience = leader.exp;
    const auto battle = StoredBattle::open(services.services, *game, store, save);
    ASSERT_TRUE(battle);
    fight(*battle);
    EXPECT_GT(written().party[0].exp, experience);

    // With nobody left to fight, open() gives null instead of a battle.
    for (Gen2SaveMon& mon : save.party) {
        mon.hp = 0;
    }
    EXPECT_FALSE(StoredBattle::open(services.services, *game, store, save));
}

TEST_F(OutsidePlay, ALostBattleThereLeavesNothing) {
    save.party.resize(1);
    save.party[0].hp = 1;
    // Needed again, since the constructor wrote the party before it was cut to one creature with 1
    // hp.
    ASSERT_TRUE(store.save(save, *game));
    int lost = 0;
    // Chance decides each battle, so up to 50 are fought until three are lost; a wiped party adds
    // 1.
    for (int tries = 0; tries < 50 && lost < 3; ++tries) {
        const auto battle = StoredBattle::open(services.services, *game, store, save);
        ASSERT_TRUE(battle);
        fight(*battle);
        lost += battle->battle().party(Side::PLAYER).is_wiped();
        // Holds after a defeat as well, when the leader has fallen in the battle: that state does
        // not reach the slot.
        ASSERT_GT(written().party[0].hp, 0);
    }
    EXPECT_EQ(lost, 3);
}

} // namespace
} // namespace tavrel
