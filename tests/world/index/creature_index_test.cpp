/*
 * Tests the index of creatures on three levels: CreatureIndex, which holds order, position and
 * search; the screens of both generations, which lead through list, entry and search by buttons;
 * and rate_index, which judges the number of catches. The first level is called directly. The
 * screens are played by pressing buttons and letting time run, then checked by their mode and by
 * comparing whole pictures. What a player has seen and caught comes from state_with, and most
 * tests read the one game that country holds.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/creatures/creature_data.h"
#include "game/world/index/creature_index.h"
#include "game/world/index/gen1_index_screen.h"
#include "game/world/index/gen2_index_screen.h"
#include "game/world/rules/index_rating.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"
#include "tests/render/page_cells.h"
#include "tests/world/played_screen.h"

namespace tavrel {
namespace {

// A caught species counts as seen too, so it need not be in both lists: the rating test marks 99
// as seen and ten others as caught, and reads 11 seen.
Gen2WorldState state_with(std::initializer_list<int> seen, std::initializer_list<int> caught = {}) {
    Gen2WorldState state;
    for (const int species : seen) {
        set_species_seen(state, species);
    }
    for (const int species : caught) {
        set_species_caught(state, species);
    }
    return state;
}

// Built at the first call and then shared by the tests, so nobody may change it. A test that needs
// other content builds its own game.
const TestGame& country() {
    static const TestGame game = TestGameBuilder::on_country("quenloe").build();
    return game;
}

TEST(CreatureIndex, ListsInThreeOrders) {
    const Gen2WorldState nobody;
    CreatureIndex empty(*country(), nobody, CreatureIndex::NEW);
    EXPECT_EQ(empty.end(), 0);
    // With nothing to list, neither a row nor a page can be moved, and both calls must say so.
    EXPECT_FALSE(empty.move(Button::DOWN) || empty.move(Button::RIGHT));

    const Gen2WorldState state = state_with({3, 20, 9});
    CreatureIndex index(*country(), state, 7, 20);
    EXPECT_EQ(index.order(), CreatureIndex::NEW) << "there is no seventh order";
    EXPECT_EQ(index.species(), 20);
    // By number the list runs from 1 to the last species seen, gaps included, so it ends at 20.
    // Species 20 is at position 19; the last page of seven rows starts at 13, which leaves the
    // cursor at 6.
    EXPECT_TRUE(index.set_order(CreatureIndex::OLD));
    EXPECT_EQ(index.end(), 20);
    EXPECT_EQ(index.cursor(), 6) << "the last page is full";
    EXPECT_EQ(index.species(), 20);

    // By name only the three seen are listed, without gaps. A page still has seven rows, and those
    // left over carry species 0.
    index.set_order(CreatureIndex::A_TO_Z);
    EXPECT_EQ(index.end(), 3);
    const std::vector<IndexRow> rows = index.rows();
    ASSERT_EQ(rows.size(), 7u);
    const auto name = [](const IndexRow& row) {
        return country()->creatures().species(row.species).name;
    };
    EXPECT_TRUE(name(rows[0]) < name(rows[1]) && name(rows[1]) < name(rows[2]));
    EXPECT_EQ(rows[3].species, 0);
}

TEST(CreatureIndex, MovesByRowsPagesAndEntries) {
    const Gen2WorldState state = state_with({1, 12, 20});
    CreatureIndex index(*country(), state, CreatureIndex::OLD);
    const auto press = [&](Button button) {
        // Moved in a statement of its own, because the position has to be read afterwards; inside
        // one call the order of the two would be open.
        const bool moved = index.move(button);
        return std::make_pair(moved, index.position());
    };
    using Moved = std::pair<bool, int>;
    EXPECT_EQ(press(Button::UP), Moved(false, 0));
    EXPECT_EQ(press(Button::DOWN), Moved(true, 1));
    // A page is seven rows and the cursor keeps its row: 1 becomes 8. Another seven would be 15,
    // but the last page starts at 13, so row 1 of it is 14. Going back seven gives 7.
    EXPECT_EQ(press(Button::RIGHT), Moved(true, 8));
    EXPECT_EQ(press(Button::RIGHT), Moved(true, 14)) << "the last page";
    EXPECT_EQ(press(Button::LEFT), Moved(true, 7));
    // Unlike move, step passes over what was not seen: from position 7, which is species 8, it
    // goes to 12, then to 20, and then finds no more.
    EXPECT_TRUE(index.step(Button::DOWN));
    EXPECT_EQ(index.species(), 12);
    EXPECT_TRUE(index.step(Button::DOWN));
    EXPECT_FALSE(index.step(Button::DOWN));
    EXPECT_EQ(index.species(), 20);
    EXPECT_EQ(index.last(), 20);
}

TEST(CreatureIndex, FindsTypes) {
    const Gen2WorldState state = state_with({152}, {1, 2, 4, 6, 7, 25});
    CreatureIndex index(*country(), state, CreatureIndex::OLD, 6);
    const auto& types = country()->creatures().species(6).types;
    const int position = index.position();
    // A search without a match returns 0 and leaves the list where it was.
    EXPECT_EQ(index.search(std::array{999}), 0);
    EXPECT_EQ(index.position(), position);
    // Species 6 itself has these types, so at least one is found. Until end_search the list
    // consists of the matches and shows four rows a page; afterwards the old position and the end
    // at 152 are back.
    const int found = index.search(types);
    EXPECT_GE(found, 1);
    EXPECT_EQ(index.rows().size(), 4u);
    EXPECT_EQ(index.end(), found);
    index.end_search();
    EXPECT_EQ(index.position(), position);
    EXPECT_EQ(index.end(), 152);
}

/// An index that is open, and what it asks for.
struct OpenIndex : PlayedScreen<IndexScreen> {
    explicit OpenIndex(std::unique_ptr<IndexScreen> opened) : PlayedScreen{std::move(opened)} {}

    int closed = 0;
    // Declared after the counter it changes. The callback holds this object's address, so an
    // OpenIndex must stay where it was made.
    Connection listening = screen->closed.connect([this] { ++closed; });
};

TEST(Gen2IndexScreen, LeadsThroughItsScreens) {
    using Mode = Gen2IndexScreen::Mode;
    TestServices services;
    Gen2WorldState state = state_with({1, 4}, {7});
    OpenIndex index(IndexScreen::open(services.services, *country(), state));
    const auto mode = [&] { return static_cast<Gen2IndexScreen&>(*index.screen).mode(); };
    const Picture list = index.look();

    index.press({Button::SELECT});
    EXPECT_EQ(mode(), Mode::OPTIONS);
    // The second option is the order by number. The new order is not there at once: the picture
    // stands still through run(126), and one more step brings the list.
    index.press({Button::DOWN, Button::A});
    const Picture changing = index.look();
    index.run(126);
    EXPECT_EQ(mode(), Mode::OPTIONS);
    EXPECT_EQ(index.look(), changing);
    index.run(1);
    EXPECT_EQ(mode(), Mode::LIST);
    EXPECT_EQ(state.values().last_dex_mode, CreatureIndex::OLD);
    EXPECT_NE(index.look(), list);

    index.press({Button::DOWN, Button::A});
    EXPECT_EQ(mode(), Mode::LIST) << "number 2 was not seen";
    index.press({Button::UP, Button::A});
    EXPECT_EQ(mode(), Mode::ENTRY);
    // The seen species are 1, 4 and 7. Two steps lead from 1 to 7, and the third finds nothing
    // further.
    index.press({Button::DOWN, Button::DOWN, Button::DOWN});
    EXPECT_EQ(index.screen->last_species(), 7);
    const Picture first_page = index.look();
    index.press({Button::A});
    EXPECT_NE(index.look(), first_page);

    int nests = 0;
    index.press({Button::RIGHT, Button::A});
    EXPECT_EQ(mode(), Mode::ENTRY) << "nobody shows nests";
    // The screen does not show nests itself but asks this callback, which notes the species and
    // returns true to say that they are shown. Whoever shows them must call nests_closed, which
    // brings the entry back.
    index.screen->show_nests = [&](int species) { return nests = species, true; };
    index.press({Button::A});
    EXPECT_EQ(mode(), Mode::NESTS);
    EXPECT_EQ(nests, 7);
    index.screen->nests_closed();
    index.press({Button::RIGHT, Button::RIGHT, Button::RIGHT});
    const Picture entry = index.look();
    index.press({Button::A});
    EXPECT_EQ(mode(), Mode::PRINTER);
    EXPECT_NE(index.look(), entry);
    // One B for each level: the printer, the entry and the list. The index must report its closing
    // exactly once.
    index.press({Button::B, Button::B, Button::B});
    EXPECT_EQ(index.closed, 1);
}

TEST(Gen2IndexScreen, ShowsTheLettersInTheOrderOfTheirCatches) {
    TestServices services;
    std::vector<Picture> first;
    // The same two letters, caught in opposite order. If the screen sorted them, the two first
    // pictures would be equal.
    for (const NumberList& caught : {NumberList{7, 2}, NumberList{2, 7}}) {
        Gen2WorldState state = state_with({}, {25});
        state.set_engine_flag(ENGINE_GLYVANE_DEX);
        state.change([&](WorldValues& values) {
            values.glyvane_dex = caught;
            return true;
        });
        OpenIndex index(IndexScreen::open(services.services, *country(), state));
        index.press({Button::SELECT, Button::DOWN, Button::DOWN, Button::DOWN, Button::A});
        EXPECT_EQ(static_cast<Gen2IndexScreen&>(*index.screen).mode(),
                  Gen2IndexScreen::Mode::LETTERS);
        first.push_back(index.look());
        index.press({Button::RIGHT});
        EXPECT_NE(index.look(), first.back());
        index.press({Button::LEFT});
        EXPECT_EQ(index.look(), first.back());
    }
    EXPECT_NE(first[0], first[1]);
}

TEST(Gen2IndexScreen, SearchesForAWhile) {
    using Mode = Gen2IndexScreen::Mode;
    TestServices services;
    // The search below relies on this: species 25 is the only one caught, and its type has to be
    // the one that the search offers first.
    ASSERT_EQ(country()->creatures().species(25).types[0], 0) << "the first that it offers";
    Gen2WorldState state = state_with({}, {25});
    OpenIndex index(IndexScreen::open(services.services, *country(), state));
    const auto mode = [&] { return static_cast<Gen2IndexScreen&>(*index.screen).mode(); };
    // LEFT goes from the first type round to the last, which nothing in the list has. Two steps
    // down lead to the line that begins the search.
    index.press({Button::START, Button::LEFT, Button::DOWN, Button::DOWN, Button::A});
    index.run(207);
    EXPECT_EQ(mode(), Mode::SEARCH) << "there is none of the last type";
    const Picture not_found = index.look();
    index.press({Button::B});
    EXPECT_EQ(mode(), Mode::SEARCH) << "the message stays for a while";
    index.run(127);
    EXPECT_NE(index.look(), not_found);

    // Back up to the type, where A goes on from the last one to the first. The search then finds
    // species 25, and its results appear after 206 steps, not after 205.
    index.press({Button::UP, Button::UP, Button::A, Button::DOWN, Button::DOWN, Button::A});
    index.run(205);
    EXPECT_EQ(mode(), Mode::SEARCH);
    index.run(1);
    EXPECT_EQ(mode(), Mode::RESULTS);
    index.press({Button::A, Button::B});
    EXPECT_EQ(mode(), Mode::RESULTS);
    index.press({Button::B});
    EXPECT_EQ(mode(), Mode::SEARCH);
}

TEST(Gen2IndexScreen, ShowsOneEntryAlone) {
    TestServices services;
    Gen2WorldState state = state_with({}, {25});
    // Species 26 was never seen, so there is no entry and no screen; a caller has to be ready for
    // null.
    EXPECT_EQ(IndexScreen::open_entry(services.services, *country(), state, 26), nullptr);
    OpenIndex index(IndexScreen::open_entry(services.services, *country(), state, 25));
    // Neither button may lead away from a single entry; B alone closes it.
    index.press({Button::START, Button::A});
    EXPECT_EQ(index.closed, 0);
    index.press({Button::B});
    EXPECT_EQ(index.closed, 1);
}

TEST(Gen1IndexScreen, OffersWhatCanBeDone) {
    using Mode = Gen1IndexScreen::Mode;
    // The screen of the first generation draws with sheets and palettes of its own, so they are
    // laid into the cartridge before the game is built. The cast below holds because this edition
    // opens a Gen1IndexScreen.
    PageGame pieces("tarsel");
    pieces.letters("velldex_tiles", 96, 18).letters("battle_balls", 114, 4);
    pieces.letters("battle_font", 98, 30);
    pieces.builder().section(RomCache::WORLD_PALETTES, List(22, List{0, 1, 2, 0x7FFF}));
    pieces.builder().species(1).species(2).species(3);
    const TestGame game = pieces.build();
    TestServices services;
    Gen2WorldState state = state_with({1}, {3});
    OpenIndex index(IndexScreen::open(services.services, *game, state, 3));
    const auto mode = [&] { return static_cast<Gen1IndexScreen&>(*index.screen).mode(); };
    index.press({Button::DOWN, Button::A});
    EXPECT_EQ(mode(), Mode::LIST);
    index.press({Button::DOWN, Button::DOWN, Button::A, Button::A});
    EXPECT_EQ(mode(), Mode::ENTRY);
    EXPECT_EQ(index.screen->last_species(), 3);
    // Going back takes one level at a time: the first B leaves the index open, and the next one
    // closes it.
    index.press({Button::A, Button::A, Button::B});
    EXPECT_EQ(index.closed, 0);
    index.press({Button::B});
    EXPECT_EQ(index.closed, 1);
}

TEST(Gen1IndexScreen, TellsAllOfTheFirstFriendBeforeHeIsChosen) {
    const TestGame game(imported_cartridge("tarsel"));
    TestServices services;
    // Unless caught is set, the state is empty and species 2 not even seen. With whole set, the
    // entry must look just as it does after a catch, though the state knows nothing of one.
    const auto entry = [&](bool caught, bool whole) {
        Gen2WorldState state;
        if (caught) {
            set_species_caught(state, 2);
        }
        return OpenIndex(IndexScreen::open_entry(services.services, *game, state, 2, whole)).look();
    };
    EXPECT_NE(entry(false, false), entry(true, false));
    EXPECT_EQ(entry(false, true), entry(true, false));
}

TEST(IndexRating, JudgesByWhatWasCaught) {
    const auto rate = [](std::string_view edition, std::string_view counts, int caught) {
        List ratings{Record{{"threshold", 10}, {"text", "few"}, {"sfx", 7}},
                     Record{{"threshold", 20}, {"text", "more"}}};
        TestGameBuilder cartridge(edition);
        cartridge.manifest("hollick_ratings", Record{{"counts", std::string(counts)},
                                                     {"level", "Hm."},
                                                     {"ratings", std::move(ratings)}});
        Gen2WorldState state = state_with({99});
        for (int species = 1; species <= caught; ++species) {
            set_species_caught(state, species);
        }
        // The flag decides what happens at a threshold itself. With 10 caught and a threshold of
        // 10, belvan still gets "few", while tarsel has passed it and gets "more".
        return rate_index(*cartridge.build(), state, edition == "belvan");
    };
    using Pages = std::vector<std::string>;
    // Species 99 is seen and not caught, hence 11 against 10. The NUM marks pad a number to three
    // places, while the RAM mark below does not.
    EXPECT_EQ(rate("belvan", "<NUM_D0> seen, <NUM_D1> own", 10).pages,
              (Pages{"Hm.", " 11 seen,  10 own", "few"}));
    EXPECT_EQ(rate("tarsel", "<RAM_D0>, <NUM_D1>", 10).pages, (Pages{"11,  10", "more"}));
    EXPECT_EQ(rate("belvan", "", 3).sfx, 7);
    // 21 lies above the highest threshold, 20; the last rating then serves instead of none.
    EXPECT_EQ(rate("belvan", "", 21).pages.back(), "more") << "also with the creatures of mods";
    // A cartridge without ratings gives no pages, so callers cannot count on a first one.
    EXPECT_TRUE(rate_index(*TestGameBuilder("belvan").build(), state_with({})).pages.empty());
}

} // namespace
} // namespace tavrel
