/*
 * Stages the situations around the START menu: its rows, the pack, the gear, the phone and saving.
 * Typically a function changes the world state or the save first, then opens the menu, walks the
 * cursor to a row and presses A, so that the menu works with the changed data. Many are meant to
 * be shown repeatedly: they take an open menu, or times(), as the sign that the first step is
 * done, and only press on. The table at the end ties the names to the functions and their default
 * arguments.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/rom/rom_registry.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/rules/pack/machines.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_gear.h"
#include "game/world/screen/player/player_habits.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/player/reset_question.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "staging/staged_game.h"
#include "staging/steps.h"
#include "staging/topics.h"

namespace tavrel::staging {

using Gen2WorldStartMenu::Item;

namespace {

bool start_menu_open(StagedGame& game) {
    return game.stage().overlays.is_open(OverlaySlot::START_MENU);
}

// The party view is refreshed first because a situation may just have edited the party in the
// save, as pack_use() does with the HP.
void open_start_menu(StagedGame& game) {
    if (!start_menu_open(game)) {
        refresh_party(game.stage());
        open_player_menu(game.stage(), Button::START);
    }
}

// Presses DOWN and compares the row under the real cursor after each press, so it can start from
// wherever the cursor was left. The number of rows is the limit: with 7 rows it gives up after 7
// presses. An entry may have no row behind it, hence the null check.
bool walk_to_row(StagedGame& game, Item item) {
    const Overworld& world = game.world();
    const auto rows = Gen2WorldStartMenu::rows(Gen2WorldStartMenu::facts_of(world));
    const auto found = [&] {
        const auto* row = rows[static_cast<std::size_t>(world.menus.start_cursor)].row;
        return row && row->item.value == item;
    };
    for (std::size_t press = 0; press < rows.size() && !found(); ++press) {
        game.press(Button::DOWN);
    }
    if (!found()) {
        game.note("The start menu is not offering " +
                  std::string(Gen2WorldStartMenu::name_of(item)));
    }
    return found();
}

} // namespace

void give_flag(StagedGame& game, int flag) {
    game.state().set_engine_flag(engine_flag(flag, game.world().quenloe));
}

// The result tells only that the row was there, not that its screen opened. The fade is waited for
// so that presses which a caller adds do not fall into it.
bool open_start_row(StagedGame& game, Item item) {
    open_start_menu(game);
    const bool offered = walk_to_row(game, item);
    if (offered) {
        game.press(Button::A);
        game.end_fades();
    }
    return offered;
}

namespace {

template <Item ITEM>
void row(StagedGame& game, const StagingWishes&) {
    open_start_row(game, ITEM);
}

// The pack

int potion_of(StagedGame& game) {
    return game.first_generation() ? 20 : 18;
}

/// The pack opens on an item.
void open_pack_at(StagedGame& game, int item) {
    // The place that the pack remembers is written before the pack is opened. Each pocket adds one
    // cursor, so the size of cursors before the push is the index of the current pocket: an item
    // that is third in the second pocket gives pocket 1 and cursors 0, 2, then zeros. The item
    // must be owned by now, because the pockets are built from the items in the state.
    PackPlace place;
    for (const Gen2WorldPack::PocketRows& pocket : Gen2WorldPack::build(
             game.data(), game.state().values().items, pockets_of_mods(*game.world().mods))) {
        const auto found = std::ranges::find(pocket.items, item, &Gen2WorldPack::ItemRow::item);
        const bool here = found != pocket.items.end();
        if (here) {
            place.pocket = static_cast<int>(place.cursors.size());
        }
        place.cursors.push_back(here ? static_cast<int>(found - pocket.items.begin()) : 0);
        place.scroll.push_back(0);
    }
    game.world().menus.pack = std::move(place);
    open_start_row(game, Item::PACK);
}

/// A creature drinks what no menu has offered it.
void party_transaction(StagedGame& game, const StagingWishes&) {
    const int potion = potion_of(game);
    // The potion heals a copy of the save, set to 1 HP so that there is something to heal, and the
    // real member keeps its HP. The state is the live one, so it is copied before the potion is
    // added and restored afterwards.
    auto save = std::make_unique<Gen2SaveData>(game.save());
    save->party[0].hp = 1;
    const Gen2WorldState before = game.state();
    game.own(potion);
    const ItemUse used =
        use_item(host_of(*game.stage().api, save.get(), nullptr, game.stage().encounter_random),
                 potion, {.party_index = 0});
    game.state().restore(before);
    game.note(used
                  ? format_text("POTION +%d HP", used.healed)
                  : "Party transaction failed: " + (used.reason.empty() ? "unknown" : used.reason));
}

// The first call wounds the member and opens the pack at the potion; the menu it leaves open sends
// later calls to the single A press.
void pack_use(StagedGame& game, const StagingWishes&) {
    if (start_menu_open(game)) {
        game.press(Button::A);
    } else if (game.has_party("Pack preview needs a party")) {
        game.member(0).hp = 1;
        game.own(potion_of(game));
        open_pack_at(game, potion_of(game));
    }
}

void pack(StagedGame& game, const StagingWishes& with) {
    if (start_menu_open(game)) {
        return;
    }
    // The default 5:10;18:3 gives ten of item 5 and three of item 18; an entry without a colon
    // gives one.
    for (const std::string& row : split_text(with.word("items"), ';')) {
        const std::vector<std::string> parts = split_text(row, ':');
        game.own(static_cast<int>(number_of_text(parts[0])),
                 parts.size() > 1 ? static_cast<int>(number_of_text(parts[1], 1)) : 1);
    }
    open_start_row(game, Item::PACK);
}

void item_evolution_use(StagedGame& game, const StagingWishes&) {
    if (start_menu_open(game)) {
        game.press(Button::A, 3);
        return;
    }
    if (!game.has_party("Evolution preview needs a party")) {
        return;
    }
    const CreatureData& creatures = game.data().creatures();
    // Takes the lowest-numbered species that evolves by an item and turns the member into it, so
    // that the item fits whoever is in the party.
    for (int species = 1; species <= creatures.species_count(); ++species) {
        for (const Evolution& evolution : creatures.species(species).evolutions) {
            if (evolution.method == Gen2Layout::EVOLVE_ITEM) {
                make_member(game, species);
                game.own(evolution.parameter);
                open_pack_at(game, evolution.parameter);
                return;
            }
        }
    }
    game.note("Evolution preview: this cache has no stone evolution");
}

void pack_toss(StagedGame& game, const StagingWishes&) {
    constexpr int SOME = 5;
    const int potion = potion_of(game);
    if (!start_menu_open(game)) {
        game.own(potion, SOME);
        open_pack_at(game, potion);
        return;
    }
    constexpr int MENU_OPEN = 3; // the pack, the item's menu
    // The first call opens the pack, the second the item's menu, and the third moves to TOSS: if
    // that is entry 2, counted from 0, DOWN is pressed twice. The A below then chooses it, and
    // further calls answer with A. This relies on the calls coming in a row, since times() starts
    // again after another situation.
    if (game.times() == MENU_OPEN) {
        const auto actions = Gen2WorldPack::item_submenu(game.data(), potion);
        const auto toss = std::ranges::find(actions, Gen2WorldPack::Action::TOSS);
        game.press(Button::DOWN, static_cast<int>(toss - actions.begin()));
    }
    game.press(Button::A);
}

/// Somebody who knows four moves shall learn a fifth.
void move_forget(StagedGame& game, const StagingWishes&) {
    if (start_menu_open(game)) {
        game.press(Button::A);
        return;
    }
    if (!game.has_party("Forget preview needs a party")) {
        return;
    }
    constexpr int MACHINES = 64;
    Gen2SaveMon& pupil = game.member(0);
    // Takes the first machine whose move the species can learn; numbers that yield no move are
    // passed over. All four move slots are filled so that there is no free one for the fifth.
    for (int number = 1; number <= MACHINES; ++number) {
        const int item = Gen2WorldTMHM::item_for_number(game.data(), number);
        const int move = Gen2WorldTMHM::move_for_item(game.data(), item);
        if (move > 0 && Gen2WorldTMHM::can_learn(game.data(), pupil.species, move)) {
            pupil.moves = {1, 2, 3, 4};
            pupil.pp = {10, 10, 10, 10};
            game.own(item);
            open_pack_at(game, item);
            return;
        }
    }
    game.note("Forget preview: this species learns no TM or HM");
}

/// The detector of hidden things, as each generation numbers it.
int dowsel_of(StagedGame& game) {
    // Tries the items in order; if none from 1 to 254 has the effect, the result is 255.
    int item = 1;
    while (item < 255 &&
           Gen2WorldPack::field_effect(game.data(), item) != Gen2WorldPack::FieldEffect::DOWSEL) {
        ++item;
    }
    return item;
}

void field_item(StagedGame& game, const StagingWishes& with) {
    constexpr int COINS = 1234;
    if (start_menu_open(game)) {
        return;
    }
    const int item = with.number("item") > 0 ? with.number("item") : dowsel_of(game);
    game.own(item);
    game.state().apply_changes({.coins = COINS});
    open_pack_at(game, item);
    // An item without a menu is used by the first A; otherwise the first A opens its menu and the
    // second takes the entry under the cursor.
    game.press(Button::A, has_no_menu(game.data(), item) ? 1 : 2);
}

/// SELECT uses what is registered on it.
void registered_item(StagedGame& game, const StagingWishes& with) {
    if (!PlayerHabits::of(game.data()).select_uses_an_item) {
        game.note("SELECT registers nothing on this cartridge");
    } else if (!start_menu_open(game)) {
        const int item = with.number("item") > 0 ? with.number("item") : dowsel_of(game);
        game.own(item);
        game.state().apply_changes({.registered_item = item});
        open_player_menu(game.stage(), Button::SELECT);
    }
}

void field_moves_menu(StagedGame& game, const StagingWishes&) {
    constexpr int MACHINES = 64;
    if (!start_menu_open(game)) {
        // The mod's source answers true for whatever move is asked about. The pack also gets a
        // machine for each HM move: the search begins after the last TM and stops at the first
        // match. The badge is given whether or not a machine was found.
        game.ask_mod("lend_moves");
        for (const int move : Gen2WorldFieldMove::hm_field_moves()) {
            for (int number = Gen2Layout::TMHM_TM_COUNT + 1; number <= MACHINES; ++number) {
                const int item = Gen2WorldTMHM::item_for_number(game.data(), number);
                if (Gen2WorldTMHM::move_for_item(game.data(), item) == move) {
                    game.own(item);
                    break;
                }
            }
            give_badge_for(game, move);
        }
    }
    open_start_row(game, Item::FIELD_MOVES);
}

// Other rows

void zumbrel(StagedGame& game, const StagingWishes&) {
    // Does nothing without a companion in the world or with an empty party. The party view is
    // refreshed here because no menu is opened that would do it.
    if (game.world().companion && !game.save().party.empty()) {
        make_member(game, Gen2Layout::SPECIES_ZUMBREL);
        refresh_party(game.stage());
    }
}

void start_menu_rows(StagedGame& game, const StagingWishes&) {
    if (start_menu_open(game)) {
        game.press(Button::DOWN);
    } else {
        open_start_menu(game);
    }
}

void reset_question_asked(StagedGame& game, const StagingWishes&) {
    if (reset_question(game.stage())) {
        game.press(Button::A);
    } else {
        ask_before_reset(game.stage());
    }
}

void launcher_question(StagedGame& game, const StagingWishes&) {
    // Takes two calls: the first only shows the menu, the second picks the row that asks.
    if (start_menu_open(game)) {
        open_start_row(game, Item::LAUNCHER);
    } else {
        open_start_menu(game);
    }
}

void mod_views(StagedGame& game, const StagingWishes&) {
    game.ask_mod("offer_view");
    open_start_row(game, Item::MODS);
}

void velldex(StagedGame& game, const StagingWishes&) {
    if (game.stage().overlays.is_open(OverlaySlot::VELLDEX)) {
        game.press(Button::A);
    } else {
        give_flag(game, ENGINE_VELLDEX);
        for (const Gen2SaveMon& mon : game.save().party) {
            game.state().apply_changes({.caught_species = {{mon.species, true}}});
        }
        open_start_row(game, Item::VELLDEX);
    }
}

void vellgear(StagedGame& game, const StagingWishes&) {
    // The flag comes first because walk_to_row() takes the rows from the facts of the world at
    // that moment.
    give_flag(game, ENGINE_VELLGEAR);
    open_start_row(game, Item::VELLGEAR);
}

void phone_call_use(StagedGame& game, const StagingWishes&) {
    constexpr int MOM = 1, PROF_DULMAR = 4;
    // The phone is opened without the START menu, so here it is the open gear that tells a later
    // call to press on.
    if (game.stage().overlays.is_open(OverlaySlot::VELLGEAR)) {
        game.press(Button::A, 2);
        return;
    }
    give_flag(game, ENGINE_PHONE_CARD);
    game.state().apply_changes({.phone_contacts = {{MOM, true}, {PROF_DULMAR, true}}});
    open_phone(game.stage());
}

/// Goes on to save the game, with so many pages answered. The first generation asks only once.
template <int ANSWERS, int FRAMES = 0>
void save_question(StagedGame& game, const StagingWishes&) {
    constexpr int READING = 160;
    if (start_menu_open(game) || !open_start_row(game, Item::SAVE)) {
        return;
    }
    constexpr int LAST = 3;
    // Whole division gives the first generation 0 answers for 0 or 2, and 1 for 3; otherwise 0, 2
    // or 3 are given as they stand.
    const int answers = game.first_generation() ? ANSWERS / LAST : ANSWERS;
    for (int answer = 0; answer < answers; ++answer) {
        game.frames(READING);
        game.press(Button::A);
    }
    // With FRAMES at 0 the situation stops shortly after the last answer, while saving is still on
    // the screen; save_saved adds 130 frames to get past that.
    game.frames(FRAMES);
}

// show() looks a situation up by the first text, and hands the second to StagingWishes together
// with what the caller asked for.
constexpr Situation START_MENU[] = {
    {"party_transaction", "", "a potion is drunk without a menu, and a note tells how it helped",
     party_transaction},
    {"pack_use", "", "the pack with a potion, which is used", pack_use, 30, true},
    {"pack", "items=5:10;18:3", "the pack with these items", pack, 30},
    {"item_evolution_use", "", "the pack with a stone, which makes somebody evolve",
     item_evolution_use, 30, true},
    {"pack_toss", "", "the pack with something to throw away", pack_toss, 30, true},
    {"move_forget", "", "the pack with a machine for somebody who knows four moves", move_forget,
     30, true},
    {"field_item", "item=0", "an item of the pack does its work on the map; 0 finds hidden things",
     field_item, 120},
    {"registered_item", "item=0", "SELECT does the same with the registered item", registered_item,
     120},
    {"field_moves_menu", "", "the moves that items lend", field_moves_menu, 30},
    {"zumbrel", "", "the companion is in the party", zumbrel},
    {"start_menu", "", "the START menu", start_menu_rows, 10, true},
    {"reset_question", "", "the question before the first soft reset", reset_question_asked, 90,
     true},
    {"launcher_question", "", "the question before the game is left", launcher_question, 90, true},
    {"mod_views", "", "the settings of mods", mod_views, 10},
    {"velldex", "", "the index of creatures", velldex, 30, true},
    {"trainer_card", "", "the player's card", row<Item::PLAYER>, 30},
    {"options", "", "the OPTION menu", row<Item::OPTION>, 30},
    {"vellgear", "", "the gear", vellgear, 30},
    {"phone_call_use", "", "the gear's phone, and a call", phone_call_use, 60, true},
    {"save_menu", "", "whether to save the game", save_question<0>, 160},
    {"save_overwrite", "", "whether to overwrite the last save", save_question<2>, 160},
    {"save_writing", "", "the game is being saved", save_question<3>, 0},
    {"save_saved", "", "the game was saved", save_question<3, 130>, 0},
};

} // namespace

// The table has static storage, so the span stays valid for the whole run.
std::span<const Situation> start_menu() {
    return START_MENU;
}

} // namespace tavrel::staging
