/*
 * Opens the party as a menu screen and runs what the player does with a chosen member.
 * open_party() leads from a chosen row to open_member_menu(), whose list rows_of() builds from the
 * generation, the link state, the member and the mods. The answer is sorted by the kind of row: it
 * leaves the menu, opens another page, asks for a swap partner or moves an item.
 * open_party_selection() skips that list, reports the member and leaves. The callbacks hold menu
 * and party by reference, so both must outlive what is opened over them.
 */
#include "game/world/menus/party/party_screen.h"

#include <algorithm>
#include <iterator>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/growth/held_item.h"
#include "game/growth/stored_mon.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/pack/pack_texts.h"
#include "game/world/menus/party/giving.h"
#include "game/world/menus/party/health_sharing.h"
#include "game/world/menus/party/move_menu.h"
#include "game/world/menus/party/party_mail.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/menus/party/party_menu_habits.h"
#include "game/world/menus/party/stats_view.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;

/// A row of a member's menu.
struct MemberRow {
    enum Kind { FIELD_MOVE, STATS, SWITCH, MOVES, ITEM, MAIL, OF_A_MOD, CANCEL } kind;
    std::string label;
    int move = 0;
    std::function<void()> choose{}; ///< OF_A_MOD
};

constexpr std::size_t MOST_ROWS = 8;

/// A move that also works on the map.
struct PartyFieldMove {
    int move;
    int column = 0; ///< in which the first generation's menu then begins
};

constexpr PartyFieldMove FIRST_FIELD_MOVES[] = {
    {MOVE_CUT, 12},   {MOVE_FLY, 12}, {MOVE_SURF, 12},     {MOVE_STRENGTH, 10},
    {MOVE_FLASH, 12}, {MOVE_DIG, 12}, {MOVE_TELEPORT, 10}, {MOVE_YOLKSHARE, 8},
};
constexpr PartyFieldMove SECOND_FIELD_MOVES[] = {
    {MOVE_CUT},        {MOVE_FLY},         {MOVE_SURF},      {MOVE_STRENGTH},   {MOVE_FLASH},
    {MOVE_DIG},        {MOVE_TELEPORT},    {MOVE_WHIRLPOOL}, {MOVE_WATERFALL},  {MOVE_HEADBUTT},
    {MOVE_ROCK_SMASH}, {MOVE_SWEET_SCENT}, {MOVE_YOLKSHARE}, {MOVE_MILK_DRINK},
};

constexpr int BOX_RIGHT = 19, BOX_BOTTOM = 17;

/// It grows to the left with long names.
Gen2MenuBox first_box(const std::vector<MemberRow>& rows) {
    int left = 12;
    bool plain = true;
    for (const MemberRow& row : rows) {
        if (row.kind == MemberRow::FIELD_MOVE) {
            // The search finds its move because rows_of() takes field moves from the same table
            // that is paired with this box. MOVE_STRENGTH gives 10, so the box begins at column 9.
            left = std::min(
                left,
                std::ranges::find(FIRST_FIELD_MOVES, row.move, &PartyFieldMove::move)->column);
            plain = false;
        } else if (row.kind == MemberRow::OF_A_MOD) {
            // A label of 8 characters gives 18 - 8 = 10. The longest that shortened() lets through
            // has 17, which gives 1 and a box from column 0.
            left = std::min(left, 18 - static_cast<int>(character_count(row.label)));
            plain = false;
        }
    }
    const int top = BOX_BOTTOM - 1 - 2 * static_cast<int>(rows.size());
    return plain ? Gen2MenuBox::from_coords(
                       11, 11, BOX_RIGHT, BOX_BOTTOM,
                       Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING)
                 : Gen2MenuBox::from_coords(left - 1, top, BOX_RIGHT, BOX_BOTTOM,
                                            Gen2MenuBox::STATICMENU_CURSOR);
}

Gen2MenuBox second_box(const std::vector<MemberRow>& rows) {
    return Gen2MenuBox::from_coords(6, BOX_BOTTOM - 1 - 2 * static_cast<int>(rows.size()),
                                    BOX_RIGHT, BOX_BOTTOM, Gen2MenuBox::STATICMENU_CURSOR);
}

/// What a generation offers in a member's menu.
struct MemberMenu {
    std::span<const PartyFieldMove> field_moves;
    bool sorts_moves;
    bool gives_items; ///< to hold
    Gen2MenuBox (*box)(const std::vector<MemberRow>&);
};
constexpr MemberMenu FIRST_GENERATION = {
    .field_moves = FIRST_FIELD_MOVES, .sorts_moves = false, .gives_items = false, .box = first_box};
constexpr MemberMenu SECOND_GENERATION = {
    .field_moves = SECOND_FIELD_MOVES, .sorts_moves = true, .gives_items = true, .box = second_box};

const MemberMenu& member_menu(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

/// As much as fits into a menu as wide as the screen.
std::string shortened(const std::string& label) {
    constexpr std::size_t WIDEST = 17;
    return character_count(label) <= WIDEST ? label : first_characters(label, WIDEST - 1) + "…";
}

std::vector<MemberRow> rows_of(const MenuScreen& menu, const Gen2SaveMon& mon, int member) {
    // During a link session the field moves and the held item are left out, while STATS, SWITCH
    // and sorting stay.
    const bool linked = menu.world().state->link_session.link_mode != Gen2LinkSession::LINK_NULL;
    const MemberMenu& offered = member_menu(menu.data());
    const auto works_on_map = [&](int move) {
        return std::ranges::find(offered.field_moves, move, &PartyFieldMove::move) !=
               offered.field_moves.end();
    };
    std::vector<MemberRow> rows;
    for (const int move : mon.moves) {
        if (!mon.is_egg && !linked && works_on_map(move)) {
            rows.push_back({MemberRow::FIELD_MOVE, menu.data().moves().move(move).name, move});
        }
    }
    rows.push_back({MemberRow::STATS, "STATS"});
    rows.push_back({MemberRow::SWITCH, "SWITCH"});
    if (offered.sorts_moves && !mon.is_egg) {
        rows.push_back({MemberRow::MOVES, "MOVE"});
    }
    if (offered.gives_items && !mon.is_egg && !linked) {
        rows.push_back(Gen2HeldItem::is_mail(mon.item) ? MemberRow{MemberRow::MAIL, "MAIL"}
                                                       : MemberRow{MemberRow::ITEM, "ITEM"});
    }
    if (!mon.is_egg) {
        // The mods are given the member counted from 1. Their rows fill what is left up to
        // MOST_ROWS, and the surplus is dropped.
        for (ModMenus::MemberRow& row :
             menu.game().services.mods.menus().party_member_entries(member + 1)) {
            if (rows.size() < MOST_ROWS) {
                rows.push_back(
                    {MemberRow::OF_A_MOD, shortened(row.label), 0, std::move(row.choose)});
            }
        }
    }
    // Four field moves with STATS, SWITCH, MOVE and ITEM already make 8, so CANCEL is left out
    // then.
    if (rows.size() < MOST_ROWS) { // B closes a full menu
        rows.push_back({MemberRow::CANCEL, "CANCEL"});
    }
    return rows;
}

void switch_member(MenuScreen& menu, PartyMenu& party, int from) {
    auto& members = menu.game().save->party;
    if (members.size() < 2) {
        return;
    }
    // Runs after switch_member() has returned. members refers to the save's own list and not to a
    // local copy, so the swap is done in the save itself.
    const auto swap_with = [&menu, &party, &members, from](int to) {
        // -1 comes from B, and the same member again puts it down; neither touches the save or
        // plays the swap sound.
        if (to < 0 || to == from) {
            party.end_aside();
            return;
        }
        std::swap(members[static_cast<std::size_t>(from)], members[static_cast<std::size_t>(to)]);
        menu.party_changed();
        // It is heard twice, and seen with the second time.
        menu.play(Gen2Sfx::SFX_SWITCH_MIRELK, true);
        menu.hold_for_sound([&menu, &party] {
            menu.play(Gen2Sfx::SFX_SWITCH_MIRELK, true);
            party.end_aside();
            party.reload();
        });
    };
    party.ask_aside({.prompt = party_prompt(menu, "swap", "Move to where?"),
                     .cancel_row = false,
                     .chosen = swap_with});
    party.mark(from);
}

void take_item(MenuScreen& menu, PartyMenu& party, int member) {
    using namespace Gen2WorldPack;
    const Gen2SaveMon& mon = menu.game().save->party[static_cast<std::size_t>(member)];
    const std::string name = display_name(mon, menu.data());
    const auto taken = Gen2WorldBagHost::take_from_party(menu.host(), member);
    menu.party_changed();
    party.reload();
    const std::string text =
        taken ? took_text(name, menu.data().items().item(taken.held).name)
        : taken.reason == refusals::NOT_HOLDING ? not_holding_text(name)
        : taken.reason == refusals::BAG_FULL
            ? std::string(STORAGE_FULL_TEXT)
            : unsaved_or(taken.reason, name + " could not hand that over (" + taken.reason + ").");
    menu.open<MenuMessage>(text, LetterSpeed::OPTION);
}

void open_item_rows(MenuScreen& menu, PartyMenu& party, int member) {
    menu.open<MenuChoice>(
        Gen2MenuBox::from_coords(12, 12, 19, 17, Gen2MenuBox::STATICMENU_CURSOR),
        std::vector<std::string>{"GIVE", "TAKE"}, [&menu, &party, member](int row) {
            if (row == 0) {
                // The item changes hands while the pack is open, after this callback is over, so
                // the rows are rebuilt when the pack closes.
                menu.open<PackMenu>(PackMenu::Errand::GIVE,
                                    [&menu, member](PackMenu& pack, const PackMenu::ItemRow& item) {
                                        give_item_to(menu, pack, item.item, member);
                                    })
                    .on_close([&party] { party.reload(); });
            } else if (row == 1) {
                take_item(menu, party, member);
            }
        });
}

void open_member_menu(MenuScreen& menu, PartyMenu& party, int member) {
    const std::vector<MemberRow> rows =
        rows_of(menu, menu.game().save->party[static_cast<std::size_t>(member)], member);
    std::vector<std::string> labels;
    std::ranges::transform(rows, std::back_inserter(labels), &MemberRow::label);
    party.hold_still(PartyMenuHabits::of(menu.data()).icons_rest);
    const Gen2MenuBox box = member_menu(menu.data()).box(rows);
    // rows is copied into the callback, since the local list is gone when the player answers. The
    // chosen index is looked up there because the same place differs between members: with one
    // field move row 1 is STATS, and without any it is SWITCH.
    menu.open<MenuChoice>(box, labels, [&menu, &party, member, rows](int chosen) {
        party.hold_still(false);
        if (chosen < 0) {
            return;
        }
        const MemberRow& row = rows[static_cast<std::size_t>(chosen)];
        switch (row.kind) {
            case MemberRow::FIELD_MOVE:
                // These two share health between members and stay in the menu. Other field moves
                // leave it, with the move and the member handed over in a MenuExit.
                if (row.move == MOVE_YOLKSHARE || row.move == MOVE_MILK_DRINK) {
                    return share_health(menu, party, member);
                }
                return menu.leave(
                    {.kind = MenuExit::FIELD_MOVE, .move = row.move, .member = member});
            case MemberRow::STATS:
                menu.open<StatsView>(menu.game().save->party, party.shown_member());
                return;
            case MemberRow::SWITCH:
                return switch_member(menu, party, member);
            case MemberRow::MOVES:
                // MoveMenu writes the member it pages to into this reference, so the cursor rests
                // on that one when it closes.
                menu.open<MoveMenu>(party.shown_member());
                return;
            case MemberRow::ITEM:
                return open_item_rows(menu, party, member);
            case MemberRow::MAIL:
                return open_mail_rows(menu, party, member);
            case MemberRow::OF_A_MOD:
                if (row.choose) {
                    row.choose();
                }
                // A mod's callback may have changed the party in ways that cannot be told here, so
                // the page is rebuilt whatever it did.
                menu.party_changed();
                party.reload();
                return;
            case MemberRow::CANCEL:
                return;
        }
    });
}

} // namespace

std::unique_ptr<MenuScreen> open_party(const MenuWorld& game, int member, const std::string& text) {
    auto opened = std::make_unique<MenuScreen>(game);
    // The reference stays good after the return, because it names the object on the heap and not
    // the pointer that is handed over.
    MenuScreen& menu = *opened;
    PartyMenu& party = menu.open<PartyMenu>(
        PartyMenu::Ask{.prompt = party_prompt(menu, "normal", PROMPT_CHOOSE)},
        [&menu](PartyMenu& over, int chosen) { open_member_menu(menu, over, chosen); });
    // A negative member keeps the row that PartyMenu remembered. The text, if there is one, opens
    // last so that it lies on top of the party.
    if (member >= 0) {
        party.set_cursor(member);
    }
    if (!text.empty()) {
        menu.open<MenuMessage>(text, LetterSpeed::OPTION);
    }
    return opened;
}

std::unique_ptr<MenuScreen> open_party_selection(const MenuWorld& game, bool given_away,
                                                 std::function<void(int)> chosen) {
    auto opened = std::make_unique<MenuScreen>(game);
    MenuScreen& menu = *opened;
    PartyMenu::Ask ask{.prompt = party_prompt(menu, "normal", PROMPT_CHOOSE)};
    if (given_away) {
        ask.quality = [&menu](const Gen2SaveMon& mon) { return gender_quality(menu.data(), mon); };
    }
    // B closes the page without a word to chosen, as no cancelled is set in ask. On a choice,
    // chosen is called while the screen is still open, and leave() follows.
    menu.open<PartyMenu>(std::move(ask), [&menu, chosen](PartyMenu& /*party*/, int member) {
        chosen(member);
        menu.leave();
    });
    return opened;
}

} // namespace tavrel
