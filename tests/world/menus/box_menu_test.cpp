/*
 * Plays the box menus by buttons alone and checks where the creatures end up in the save. Deposit,
 * withdrawal and moving start straight in BoxMenu, while the change of box and the printer are
 * reached through the storage menu around it. The fixture's menu works on the fixture's own save,
 * so party and boxes can be read after each press. The cursor's place carries over from one press
 * to the next, so the button lists of a test depend on those before them.
 */
#include "game/world/menus/boxes/box_menu.h"

#include "game/growth/experience.h"
#include "game/save/save_store.h"
#include "game/world/menus/boxes/storage_menu.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;

struct Boxes : PlayedMenu {
    void open_in(BoxMenu::Mode mode) {
        auto menu = std::make_unique<MenuScreen>(world());
        menu->open<BoxMenu>(mode);
        open(std::move(menu));
    }
    // A reference into the save, so tests can fill a box by assigning to it and see at once what
    // the menu did.
    std::vector<Gen2SaveMon>& box(int index) {
        return save.boxes[static_cast<std::size_t>(index)].mons;
    }
};

TEST_F(Boxes, TakeACreatureAndGiveItBack) {
    // A copy, since the deposit takes this member out of the party.
    const Gen2SaveMon second = save.party[1];
    open_in(BoxMenu::Mode::DEPOSIT);
    EXPECT_GT(covered(), 0);
    press({DOWN, A, A}); // DEPOSIT
    ASSERT_EQ(box(0).size(), 1u);
    EXPECT_EQ(box(0)[0].species, second.species);
    EXPECT_EQ(save.party.size(), 1u);

    press({A, A}); // the last one stays
    EXPECT_EQ(save.party.size(), 1u);
    press({B});
    EXPECT_TRUE(exit);

    open_in(BoxMenu::Mode::WITHDRAW);
    press({A, A});
    EXPECT_EQ(save.party.size(), 2u);
    EXPECT_TRUE(box(0).empty());
    press({A}); // nothing but CANCEL is left
    EXPECT_TRUE(exit);
}

TEST_F(Boxes, ReleaseOnlyWhoIsMeantToGo) {
    box(0) = {save.party[0], save.party[1]};
    const int kept = save.party[1].species;
    open_in(BoxMenu::Mode::WITHDRAW);
    press({A, DOWN, DOWN, A, DOWN, A}); // RELEASE? NO
    EXPECT_EQ(box(0).size(), 2u);
    // After NO the cursor is still on RELEASE, so one A asks again and the next takes YES, where
    // the question starts.
    press({A, A}); // RELEASE? YES
    ASSERT_EQ(box(0).size(), 1u);
    EXPECT_EQ(box(0)[0].species, kept);
}

TEST_F(Boxes, MoveCreaturesFromListToList) {
    box(0) = {save.party[0], save.party[1], save.party[0]};
    box(0)[2].nickname = "THIRD";
    Gen2SaveStore store(services.folder.path() / "slots", services.clock, services.log);
    MenuWorld written = world();
    // Moving writes the game, so this menu gets a real store; loading from it shows that the new
    // order was written and not just changed in memory.
    written.store = &store;
    auto menu = std::make_unique<MenuScreen>(written);
    menu->open<BoxMenu>(BoxMenu::Mode::MOVE);
    open(std::move(menu));
    press({DOWN, DOWN, A, A, UP, UP, A}); // MOVE to the top
    EXPECT_EQ(box(0)[0].nickname, "THIRD");
    const auto stored = store.load_result(save.slot, *game).save;
    ASSERT_TRUE(stored) << "\"Saving...\", it said";
    EXPECT_EQ(stored->boxes[0].mons[0].nickname, "THIRD");

    // THIRD lies on top now: the first A opens its menu, the second takes MOVE, RIGHT turns to the
    // next box and the last A puts it down.
    press({A, A, RIGHT, A}); // and into the second box
    EXPECT_EQ(box(0).size(), 2u);
    ASSERT_EQ(box(1).size(), 1u);
    EXPECT_EQ(box(1)[0].nickname, "THIRD");

    press({A, A, LEFT, B}); // given up: it stays
    EXPECT_EQ(box(1).size(), 1u);
}

TEST_F(Boxes, ShowTheStatsOfWhoLiesThere) {
    box(0) = {save.party[0], save.party[1]};
    open_in(BoxMenu::Mode::WITHDRAW);
    press({A, DOWN, A, DOWN, B}); // STATS, and on to the second one
    press({UP, A});               // whose menu is open now: WITHDRAW
    ASSERT_EQ(box(0).size(), 1u);
    // The party has three members now. The last came out of the box, where it lay as a copy of
    // party[1].
    EXPECT_EQ(save.party.back().species, save.party[1].species);
}

TEST_F(Boxes, TheCurrentBoxChangesWithASavedGame) {
    auto menu = std::make_unique<MenuScreen>(world());
    open_storage(*menu);
    open(std::move(menu));
    press({DOWN, DOWN, A}); // CHANGE BOX
    press({DOWN, A, A});    // the second one: SWITCH
    // Presses until the first write and no further, as another A would act on whatever comes next.
    // The limit of nine ends the loop if nothing is ever written.
    for (int presses = 0; presses < 9 && writes == 0; ++presses) {
        press({A}); // yes, save; and yes, over the old game
    }
    EXPECT_EQ(save.current_box, 1);
    EXPECT_EQ(writes, 1);
}

TEST_F(Boxes, ABoxLooksForAPrinterInVain) {
    box(0) = {save.party[0]};
    auto menu = std::make_unique<MenuScreen>(world());
    open_storage(*menu);
    open(std::move(menu));
    press({DOWN, DOWN, A, A, DOWN, DOWN, A}); // CHANGE BOX, the first one: PRINT
    press({A, A, B});                         // only B helps
    press({B, B});
    EXPECT_TRUE(exit);
}

} // namespace
} // namespace tavrel
