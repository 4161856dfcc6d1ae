/*
 * Works out which rows the START menu shows, in what order and under what words. `facts_of` boils
 * the world down to plain facts, and `rows` then walks a constant table with those facts alone, so
 * a listing can be made without a world. The order of the table is both the order on screen and
 * the way in, since `row_of` goes from an Item straight to its position. Rows of mods have no line
 * in the table and are slipped in just ahead of EXIT.
 */
#include "game/world/menus/start/start_rows.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/world/menus/start/mods_part.h"
#include "game/world/menus/start/start_choices.h"
#include "game/world/menus/start/start_habits.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel::Gen2WorldStartMenu {
namespace {

// A marker and not a word to show: `label_of` swaps it for the name, which is known only at run
// time. Other marked words, such as "#MON", pass through as they are.
constexpr std::string_view PLAYERS_NAME = "<PLAYER>";

bool always(const Facts& /*facts*/) {
    return true;
}

// Each condition is tested by itself, so what shuts out what lies in the lambdas. In the bug
// contest PACK, SAVE and LAUNCHER go; with the cable in, SAVE goes, and outside a link room RESET
// may come. An empty word drops the row in that generation whatever its condition says, as with
// RESET in the second.
constexpr StartRow ROWS[] = {
    {.item = Item::VELLDEX,
     .name = "velldex",
     .first_word = "#DEX",
     .second_word = "#DEX",
     .listed = [](const Facts& facts) { return facts.velldex; },
     .open = leave_for<MenuExit::VELLDEX>,
     .page = SecondPage::VELLDEX},
    {.item = Item::MIRELK,
     .name = "mirelk",
     .first_word = "#MON",
     .second_word = "#MON",
     .listed = [](const Facts& facts) { return facts.party_count > 0 || facts.lists_empty_party; },
     .open = open_party,
     .page = SecondPage::PARTY},
    {.item = Item::PACK,
     .name = "pack",
     .first_word = "ITEM",
     .second_word = "PACK",
     .listed = [](const Facts& facts) { return !facts.link_room && !facts.bug_contest; },
     .open = open_pack,
     .page = SecondPage::PACK},
    {.item = Item::VELLGEAR,
     .name = "vellgear",
     .first_word = "",
     .second_word = "<VELL>GEAR",
     .listed = [](const Facts& facts) { return facts.vellgear; },
     .open = leave_for<MenuExit::VELLGEAR>,
     .page = SecondPage::VELLGEAR},
    {.item = Item::PLAYER,
     .name = "player",
     .first_word = PLAYERS_NAME,
     .second_word = PLAYERS_NAME,
     .listed = always,
     .open = leave_for<MenuExit::TRAINER_CARD>,
     .page = SecondPage::PLAYER},
    {.item = Item::SAVE,
     .name = "save",
     .first_word = "SAVE",
     .second_word = "SAVE",
     .listed =
         [](const Facts& facts) { return !facts.link_room && !facts.bug_contest && !facts.cable; },
     .open = open_saving,
     .page = std::nullopt},
    {.item = Item::QUIT,
     .name = "quit",
     .first_word = "",
     .second_word = "QUIT",
     .listed = [](const Facts& facts) { return !facts.link_room && facts.bug_contest; },
     .open = ask_about_contest,
     .page = std::nullopt},
    {.item = Item::RESET,
     .name = "reset",
     .first_word = "RESET",
     .second_word = "",
     .listed = [](const Facts& facts) { return !facts.link_room && facts.cable; },
     .open = leave_for<MenuExit::SOFT_RESET>,
     .page = std::nullopt},
    {.item = Item::OPTION,
     .name = "option",
     .first_word = "OPTION",
     .second_word = "OPTION",
     .listed = always,
     .open = open_options,
     .page = std::nullopt},
    {.item = Item::FIELD_MOVES,
     .name = "field_moves",
     .first_word = "MOVES",
     .second_word = "MOVES",
     .listed = [](const Facts& facts) { return facts.field_moves; },
     .open = open_field_moves,
     .page = std::nullopt},
    {.item = Item::MODS,
     .name = "mods",
     .first_word = "MODS",
     .second_word = "MODS",
     .listed = [](const Facts& facts) { return facts.mods; },
     .open = open_mods,
     .page = std::nullopt},
    {.item = Item::EXIT,
     .name = "exit",
     .first_word = "EXIT",
     .second_word = "EXIT",
     .listed = always,
     .open = leave_for<MenuExit::CLOSED>,
     .page = std::nullopt},
    {.item = Item::LAUNCHER,
     .name = "launcher",
     .first_word = "HOME",
     .second_word = "HOME",
     .listed = [](const Facts& facts) { return !facts.bug_contest; },
     .open = ask_to_quit,
     .page = std::nullopt},
};

// Indexes without a search or a range check: Item::PACK is 2 and finds ROWS[2]. Item::COUNT is one
// past the end and must not be passed.
constexpr const StartRow& row_of(Item item) {
    return ROWS[static_cast<std::size_t>(item)];
}
// Compares addresses, so two lines swapped, or an Item put in the middle without its row, stop the
// build before `row_of` can return the wrong one.
static_assert(
    std::ranges::all_of(ROWS, [](const StartRow& row) { return &row == &row_of(row.item.value); }),
    "the rows stand in the order of Item");
// The check above looks at existing rows only. An Item added last without a row would pass it, and
// `row_of` would then read past the table.
static_assert(std::size(ROWS) == static_cast<std::size_t>(Item::COUNT), "each Item has a row");

std::string label_of(std::string_view word, const Facts& facts) {
    if (word != PLAYERS_NAME) {
        return std::string(word);
    }
    // A player without a name still gets a readable row.
    return facts.player_name.empty() ? "PLAYER" : facts.player_name;
}

} // namespace

Facts facts_of(const Overworld& world) {
    const StartHabits& habits = StartHabits::of(world.data);
    const Gen2WorldState& state = *world.state;
    // A world without a party counts as one with an empty party.
    const int party = world.party ? world.party->count() : 0;
    const bool velldex = state.is_engine_flag_active(ENGINE_VELLDEX),
               vellgear = state.is_engine_flag_active(ENGINE_VELLGEAR);
    // The party count and the two flags are also handed to the mods when they are asked for their
    // rows. The initializers have to keep the order of the fields in `Facts`.
    return {.word = habits.word,
            .lists_empty_party = habits.lists_empty_party,
            .party_count = party,
            .velldex = velldex,
            .vellgear = vellgear,
            .player_name = world.player.name,
            .field_moves = !item_field_move_offers(world).empty(),
            .bug_contest = bug_contest_active(world),
            .cable = state.link_session.gen1_link_connected,
            .link_room = state.link_session.link_mode != Gen2LinkSession::LINK_NULL,
            .mods = ModsPart::has_rows(*world.mods),
            .mod_rows = world.mods->menus().start_menu_entries({party, velldex, vellgear})};
}

std::vector<Listed> rows(const Facts& facts) {
    std::vector<Listed> listed;
    for (const StartRow& row : ROWS) {
        // The test for EXIT sits in the loop's condition, so at the other rows the body runs zero
        // times. With two rows from mods the list reads first, second, EXIT.
        for (int of_mod = 0; &row == &row_of(Item::EXIT) && of_mod < std::ssize(facts.mod_rows);
             ++of_mod) {
            // A null row marks an entry of a mod, and `of_mod` is its index in `mod_rows`. Whoever
            // reads a `Listed` must look at `row` before following it.
            listed.push_back(
                {nullptr, facts.mod_rows[static_cast<std::size_t>(of_mod)].label, of_mod});
        }
        // `word` points to a member of `StartRow`, so one pointer in the facts picks the
        // generation's column for the whole table.
        const std::string_view word = (row.*facts.word).value;
        if (!word.empty() && row.listed.value(facts)) {
            // `mod_row` stays at -1 here. The pointer leads into the constant table and so
            // outlives the list.
            listed.push_back({&row, label_of(word, facts)});
        }
    }
    return listed;
}

bool is_listed(Item item, const Overworld& world) {
    // Gathers the facts anew at each call, the rows of mods included, though it then asks one
    // condition. For several items at once it is cheaper to keep the facts.
    return row_of(item).listed.value(facts_of(world));
}

std::string_view name_of(Item item) {
    return row_of(item).name.value;
}

} // namespace tavrel::Gen2WorldStartMenu
