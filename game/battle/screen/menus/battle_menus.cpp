/*
 * Leads the player through the battle's own menus, from the main one to the moves, and answers
 * with a choice where somebody else has to go on. Picking a move takes the turn from here; party,
 * bag, ball and escape are handed back to the caller. The menu and move cursors live in the shared
 * core and so outlast a closed menu, while the rows are built when a move list opens and dropped
 * when it closes. Some turns pass without a menu, and those cases are checked before a stage is
 * set.
 */
#include "game/battle/screen/menus/battle_menus.h"

#include <algorithm>

#include "game/battle/rules/escape.h"
#include "game/battle/rules/questions.h"
#include "game/battle/rules/turn_flow.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/facilities.h"
#include "game/input/vell_button.h"
#include "game/render/battle/battle_boxes.h"
#include "game/render/menu/list_cursor.h"

namespace tavrel {

namespace {

// These are places in the list that main_items returns; the one left over, 3, is RUN.
constexpr int FIGHT = 0, PARTY = 1, PACK = 2;
constexpr int NO_MOVES_FRAMES = 60;
constexpr int SAFARI_COLUMN = Gen1Layout::SAFARI_MENU_COLUMN;

/// One field of a line that holds two.
std::string field_of(const std::string& line, std::size_t column) {
    // Columns count characters, so the line is taken apart as UTF-32 and not by bytes. A line that
    // ends before the column gives an empty field.
    const std::u32string letters = characters_of(line);
    std::u32string field = column < letters.size() ? letters.substr(column, SAFARI_COLUMN) : U"";
    // In a field of blanks nothing is found, and npos + 1 wraps to 0, which erases it all.
    field.erase(field.find_last_not_of(U' ') + 1);
    return text_of_characters(field);
}

} // namespace

std::vector<BattleMenus::MoveRow> BattleMenus::rows_of(const BattleMon& mon) const {
    std::vector<MoveRow> rows;
    // Empty slots get no row, so each row carries its slot: with moves in slots 0 and 2, row 1 is
    // slot 2.
    for (int slot = 0; slot < static_cast<int>(mon.moves.size()); ++slot) {
        const int number = mon.moves[static_cast<std::size_t>(slot)].move;
        if (number > 0) {
            const Move& move = core_.data.moves().move(number);
            rows.push_back({slot, number, move.name, move.type, mon.pp_left(slot), mon.max_pp(slot),
                            slot == mon.disabled_slot});
        }
    }
    return rows;
}

void BattleMenus::close() {
    stage_ = Stage::NONE;
    rows_.clear();
}

// The battle's menu.

void BattleMenus::open_menu() {
    // open_moves has told that no move is left and set this flag; the next opening takes the turn
    // with slot 0 in place of a menu. The exchange makes that happen once.
    if (std::exchange(struggles_, false)) {
        fight(0);
        return;
    }
    // A contest without balls ends before a menu can offer one.
    if (core_.is_contest() && balls_left() == 0) {
        core_.battle.force_out(Side::PLAYER);
        core_.play({{.type = BattleEventType::OVER}});
        return;
    }
    if (core_.open_turn()) {
        return;
    }
    if (player_menu_skipped(core_.battle)) {
        fight(core_.cursors.move);
        return;
    }
    stage_ = Stage::MAIN;
    core_.say("");
    core_.host.menu_opened();
}

std::vector<std::string> BattleMenus::main_items() const {
    if (core_.is_safari()) {
        const TextData& texts = core_.data.texts();
        const std::string& top = texts.special_text("safari_labels", "menu_top");
        const std::string& bottom = texts.special_text("safari_labels", "menu_bottom");
        // The order is top left, top right, bottom left, bottom right, and choose_in_safari counts
        // on it: 0 is the ball, 1 bait, 2 rock, 3 running.
        return {field_of(top, 0), field_of(top, SAFARI_COLUMN), field_of(bottom, 0),
                field_of(bottom, SAFARI_COLUMN)};
    }
    return {"FIGHT", "<MRLK>", core_.is_contest() ? "PARKBALL×" : std::string(core_.words.bag),
            "RUN"};
}

int BattleMenus::balls_left() const {
    const auto balls = core_.host.balls();
    // Only the first row counts; no rows at all mean 0.
    return balls.empty() ? 0 : balls.front().quantity;
}

BattleMenus::Choice BattleMenus::handle_button(Button button) {
    switch (stage_) {
        case Stage::MAIN:
            if (button == Button::A) {
                core_.click();
                return core_.is_safari() ? choose_in_safari() : choose();
            }
            core_.cursors.menu = Gen2BattleBoxes::main_menu_moved(core_.cursors.menu, button);
            break;
        case Stage::MOVES:
            press_in_moves(button);
            break;
        case Stage::MIMIC:
            press_in_mimic(button);
            break;
        case Stage::REFUSED:
            if (VellButton::reads_on(button) && !core_.box.advance()) {
                // The list is built again, and the cursor is still on the refused move.
                open_moves();
            }
            break;
        case Stage::NONE:
            break;
    }
    return Choice::NONE;
}

BattleMenus::Choice BattleMenus::choose() {
    if (core_.cursors.menu == FIGHT) {
        open_moves();
        return Choice::NONE;
    }
    close();
    // close leaves the cursor alone, so it can still be read here. In a contest the third entry
    // throws a ball without opening a bag.
    return core_.cursors.menu == PARTY  ? Choice::PARTY
           : core_.cursors.menu != PACK ? Choice::RUN
           : core_.is_contest()         ? Choice::BALL
                                        : Choice::PACK;
}

BattleMenus::Choice BattleMenus::choose_in_safari() {
    close();
    if (core_.cursors.menu == 0) {
        return Choice::BALL;
    }
    if (core_.cursors.menu == 3) {
        return Choice::RUN;
    }
    const bool bait = core_.cursors.menu == 1;
    throw_bait_or_rock(core_.battle, bait);
    // The creature's answer waits for answer_safari_action, which takes this flag back, so one
    // throw gets one answer.
    safari_pending_ = true;
    core_.say(core_.texts.special_text("safari_item", bait ? "bait" : "rock", core_.names()));
    core_.goes_on = true;
    return Choice::NONE;
}

bool BattleMenus::answer_safari_action() {
    if (!std::exchange(safari_pending_, false) || core_.battle.is_over()) {
        return false;
    }
    const auto say = [this](std::string_view run, std::string_view key) {
        core_.say(core_.texts.special_text(run, key, core_.names()));
    };
    // This is asked first, so without balls neither mood nor flight is worked out any more.
    if (balls_left() == 0) {
        say("safari_labels", "out_of_balls");
        core_.battle.force_out(Side::ENEMY);
        return true;
    }
    const int species = core_.battle.enemy().species;
    const SafariMood mood =
        next_safari_mood(core_.battle, core_.data.creatures().species(species).catch_rate);
    const bool runs = safari_enemy_runs(core_.battle);
    if (runs) {
        core_.battle.force_out(Side::ENEMY);
        core_.play({{.type = BattleEventType::WILD_FLED, .side = Side::ENEMY, .species = species}});
    }
    // A calm creature has no text, so the answer tells whether it ran. An eating or angry one is
    // told of even if it runs.
    if (mood == SafariMood::CALM) {
        return runs;
    }
    say("safari_battle", mood == SafariMood::EATING ? "eating" : "angry");
    return true;
}

// Moves.

void BattleMenus::open_moves() {
    fight_chosen(core_.battle);
    if (player_move_menu_skipped(core_.battle)) {
        fight(core_.cursors.move);
        return;
    }
    rows_ = rows_of(core_.battle.player());
    const bool any = std::ranges::any_of(
        rows_, [&](const MoveRow& row) { return core_.battle.player().can_use(row.slot); });
    // This must come before the clamp below, which would get an upper bound of -1 from an empty
    // list. The text stands for NO_MOVES_FRAMES, and open_menu then goes on by the flag.
    if (!any) {
        close();
        struggles_ = true;
        const BattleNames names = core_.names();
        core_.say(core_.texts.labelled("BattleText_MonHasNoMovesLeft", "%s has no\nmoves left!", {},
                                       names, {names.player_mon}),
                  false);
        core_.play({{.type = BattleEventType::DELAY, .frames = NO_MOVES_FRAMES}});
        return;
    }
    // The cursor may come from one with more moves: at 3, with only two rows now, it becomes 1.
    core_.cursors.move = std::clamp(core_.cursors.move, 0, static_cast<int>(rows_.size()) - 1);
    stage_ = Stage::MOVES;
    core_.say("");
}

void BattleMenus::press_in_moves(Button button) {
    if (button == Button::SELECT) {
        swap_moves();
    } else if (button == Button::B) {
        core_.click();
        marked_row_ = -1;
        rows_.clear();
        stage_ = Stage::MAIN;
    } else if (button == Button::A) {
        marked_row_ = -1;
        const MoveRow& row = rows_[static_cast<std::size_t>(core_.cursors.move)];
        // A move that is both used up and disabled is refused for its PP, as that is asked first
        // below.
        const bool refused = row.pp <= 0 || row.disabled;
        if (!refused || core_.habits.refused_moves_click) {
            core_.click();
        }
        if (!refused) {
            // fight clears rows_, which row refers to, so the slot goes over as a copy and row
            // isn't touched afterwards.
            fight(row.slot);
            return;
        }
        const std::string_view label =
            row.pp <= 0 ? "BattleText_TheresNoPPLeftForThisMove" : "BattleText_TheMoveIsDisabled";
        const std::string_view words =
            row.pp <= 0 ? "No PP left for\nthis move!" : "The move is\ndisabled!";
        stage_ = Stage::REFUSED;
        core_.say(core_.texts.labelled(label, words, {}, core_.names()));
    } else {
        core_.cursors.move =
            stepped_row(core_.cursors.move, button, static_cast<int>(rows_.size()), true);
    }
}

void BattleMenus::swap_moves() {
    if (!core_.habits.moves_can_be_sorted || core_.battle.is_link_battle) {
        return;
    }
    // The first SELECT marks a row, and the second swaps it with the one under the cursor; -1
    // means that none is marked. Choosing a move or leaving the list drops the mark.
    if (marked_row_ < 0) {
        marked_row_ = core_.cursors.move;
        return;
    }
    core_.battle.player().swap_moves(rows_[static_cast<std::size_t>(marked_row_)].slot,
                                     rows_[static_cast<std::size_t>(core_.cursors.move)].slot);
    marked_row_ = -1;
    // The rows hold copies of names and PP, so they're read again after the swap.
    rows_ = rows_of(core_.battle.player());
}

void BattleMenus::fight(int slot) {
    close();
    // Kept for turns in which the move menu is skipped, which pass this cursor on as the slot.
    core_.cursors.move = slot;
    core_.take_turn(BattleAction::use_move(slot));
}

void BattleMenus::open_mimic() {
    // Opening it again while it is open changes nothing, so the cursor stays where the player has
    // moved it.
    if (stage_ != Stage::MIMIC) {
        rows_ = rows_of(core_.battle.enemy());
        core_.cursors.move = 0;
        stage_ = Stage::MIMIC;
        core_.say("");
    }
}

void BattleMenus::press_in_mimic(Button button) {
    // B takes the move too, so there is no way out without an answer. The slot is one of the
    // enemy's and is read before close drops the rows.
    if (button == Button::A || button == Button::B) {
        const int slot = rows_[static_cast<std::size_t>(core_.cursors.move)].slot;
        close();
        core_.play(answer_mimic(core_.battle, slot));
    } else {
        core_.cursors.move =
            stepped_row(core_.cursors.move, button, static_cast<int>(rows_.size()), true);
    }
}

// Drawing.

std::string_view BattleMenus::stage_name() const {
    static constexpr std::string_view NAMES[] = {"", "main", "move", "mimic", "refused"};
    // The names are indexed by the stage's value, so a new stage needs one at its own place or
    // this reads past the end.
    return NAMES[static_cast<std::size_t>(stage_)];
}

void BattleMenus::draw(ScreenHost& host) const {
    using namespace Gen2BattleBoxes;
    if (!core_.menus || stage_ == Stage::NONE || stage_ == Stage::REFUSED) {
        return;
    }
    MenuContent content;
    if (stage_ == Stage::MAIN) {
        const MainMenu kind = core_.is_safari()    ? MainMenu::SAFARI
                              : core_.is_contest() ? MainMenu::CONTEST
                                                   : MainMenu::BATTLE;
        content.items = main_items();
        content.cursor = core_.cursors.menu;
        if (kind != MainMenu::BATTLE) {
            content.extras.push_back({format_text("%2d", balls_left()),
                                      kind == MainMenu::SAFARI ? Point{7, 14} : Point{13, 16}});
        }
        host.display(core_.menus->layer(main_menu(kind), content, core_.ink));
        return;
    }
    // Both move lists come this way; for Mimic the rows are the enemy's.
    const Gen2MenuBox box = moves();
    for (const MoveRow& row : rows_) {
        content.items.push_back(row.name);
    }
    content.cursor = core_.cursors.move;
    if (marked_row_ >= 0) {
        content.extras.push_back({"▷", box.cursor_position(marked_row_)});
    }
    host.display(core_.menus->layer(box, content, core_.ink));

    // Needs at least one row and a cursor within them, which open_moves makes sure of for the
    // player's list. A disabled move shows that word in place of its type and PP.
    const MoveRow& row = rows_[static_cast<std::size_t>(core_.cursors.move)];
    MenuContent info;
    if (row.disabled) {
        info.extras.push_back({"Disabled!", {1, 10}});
    } else {
        info.extras = {{"TYPE/", {1, 9}},
                       {core_.data.types().type(row.type).name, {2, 10}},
                       {share_string(row.pp, row.max_pp, 2), {5, 11}}};
    }
    host.display(core_.menus->layer(move_info(), info, core_.ink));
}

} // namespace tavrel
