/*
 * Turns the verbs of a story into button presses and frames, and looks at the state of the game to
 * tell when a line is done. take() splits a line and picks the method, which polls the stage
 * between frames, with limits such as PATIENCE, and answers with a Result that says what was seen.
 * Words in the text box of the map are read from the stage, and what is written over the map goes
 * through a Writing. meet() leaves a note in met_, so that fight() does not run from the one who
 * was sought. A frame may close a screen, so pointers to one are fetched again after it.
 */
#include "journey/traveller.h"

#include <array>
#include <deque>
#include <limits>
#include <map>
#include <numeric>
#include <span>
#include <utility>

#include "game/battle/screen/battle_screen.h"
#include "game/core/text.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/save/save_data.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/start/start_rows.h"
#include "game/world/naming/nickname_prompt.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/view.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_pockets.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/overlay_slots.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/script_menu.h"
#include "game/world/state/party_summary.h"

namespace tavrel {
namespace {

constexpr int PATIENCE = 1200; ///< frames in which anything has to happen
constexpr const char* NO_ESCAPE = "nobody gets away from this fight";

/// The first step of the shortest way that crosses nobody and no door; none if there is no way.
Cell way_to(const Overworld& world, Cell target) {
    const Cell start = world.player.cell;
    // Holds for each cell reached the first step that leads there from the start, and serves as
    // the list of cells already seen. The start has NO_DIRECTION, so a target underfoot asks for
    // no step.
    std::map<Cell, Cell> first{{start, NO_DIRECTION}};
    std::deque<Cell> open{start};
    while (!open.empty()) {
        const Cell cell = open.front();
        open.pop_front();
        if (cell == target) {
            return first[cell];
        }
        // A door may be the target, but the search does not go on behind it. The start is exempt,
        // since the player may be standing on one.
        if (cell != start && warp_at(world, cell)) {
            continue;
        }
        for (const Cell direction : {UP, DOWN, LEFT, RIGHT}) {
            const Cell next = cell + direction;
            if (!first.contains(next) && can_walk_to(world, next) &&
                !step_blocked_from(world, cell, direction)) {
                // Neighbours of the start note their own direction, and cells further off inherit
                // it. On open ground around 5,5 the cell 5,4 gets UP, and 6,4, which is first
                // found from there, gets UP too.
                first[next] = cell == start ? direction : first[cell];
                open.push_back(next);
            }
        }
    }
    return NO_DIRECTION;
}

/// Off a carpet, or over the edge of the map.
Cell way_out(const Overworld& world) {
    const Cell cell = world.player.cell, last = map_size_cells(world) - Cell{1, 1};
    const Cell carpet =
        Gen2WorldCollision::directional_warp_direction(collision_code_at(world, cell));
    // The carpet goes before the edges, and these are tried from top to bottom, then left and
    // right: in the corner 0,0 the way is UP. Away from both there is none.
    return carpet != NO_DIRECTION ? carpet
           : cell.y == 0          ? UP
           : cell.y == last.y     ? DOWN
           : cell.x == 0          ? LEFT
           : cell.x == last.x     ? RIGHT
                                  : NO_DIRECTION;
}

// Adds up the whole party, so sending out another creature does not look like harm done.
int hp_of(const Battle& battle, Side side) {
    const std::span<const BattleMon> mons = battle.party(side).mons();
    return std::accumulate(mons.begin(), mons.end(), 0,
                           [](int sum, const BattleMon& mon) { return sum + mon.hp; });
}

/// The fight that is seen, or null.
const Gen2BattleScreen* battle_of(const WorldStage& stage) {
    // The cast checks nothing: what is hosted in the slot BATTLE has to be a Gen2BattleScreen.
    return static_cast<const Gen2BattleScreen*>(stage.overlays.host(OverlaySlot::BATTLE));
}

/// What the bag calls its first ball, and in which of its pockets that lies; "" if there is none.
std::pair<std::string, int> first_ball(const WorldStage& stage) {
    const std::span<const int> balls = CreatureHabits::of(stage.data).balls;
    // Counts the pockets in the order of build(), those of mods included. throw_ball() compares it
    // with the pocket the pack shows, so both have to number them alike.
    int place = 0;
    for (const auto& pocket : Gen2WorldPack::build(stage.data, stage.world.state->values().items,
                                                   pockets_of_mods(*stage.world.mods))) {
        for (const Gen2WorldPack::ItemRow& row : pocket.items) {
            if (std::ranges::count(balls, row.item) > 0) {
                return {row.name, place};
            }
        }
        ++place;
    }
    return {"", 0};
}

/// Whether a fight goes anywhere: somebody has been hurt more than ever before.
class Course {
public:
    /// Once a frame. False when nothing has come of it for a long time.
    bool follow(const Battle* battle) {
        const int own = battle ? hp_of(*battle, Side::PLAYER) : own_;
        const int foes = battle ? hp_of(*battle, Side::ENEMY) : foes_;
        // own_ and foes_ keep the lowest sums so far, and falling below one of them is what sets
        // idle_ back. After a low of 30, healing to 50 and a loss of 10 give 40, which is no
        // progress; otherwise two sides that heal could go on forever. Without a battle the sums
        // stay as they are and idle_ grows.
        idle_ = own < own_ || foes < foes_ ? 0 : idle_ + 1;
        own_ = std::min(own, own_);
        foes_ = std::min(foes, foes_);
        return idle_ < 8 * PATIENCE;
    }

private:
    // Both lows start at the largest int, so the first look at a battle counts as progress and
    // idle_ begins at 0 there.
    int own_ = std::numeric_limits<int>::max(), foes_ = own_, idle_ = 0;
};

/// The row of the move that is likely to hurt most.
int best_move(const Battle& battle) {
    const BattleMon &mon = battle.mon(Side::PLAYER), &foe = battle.mon(Side::ENEMY);
    const std::array<int, 2> types = mon.types(), foes = foe.types();
    int best = 0;
    double most = -1;
    for (int slot = 0; mon.has_slot(slot); ++slot) {
        const Move& move = mon.data->moves().move(mon.move_at(slot));
        // Power 40, accuracy 100, a factor of 2 and the creature's own type give 40 * 100 * 2 *
        // 1.5 = 12000, ahead of 80 * 100 = 8000 for a plain move. A slot without PP gets -1, which
        // does not exceed the first value of most, so row 0 remains if all are used up. Among
        // equals the upper row wins.
        const double harm = mon.pp_left(slot) == 0
                                ? -1
                                : move.power * move.accuracy *
                                      mon.data->types().type_effectiveness(move.type, foes) *
                                      (std::ranges::count(types, move.type) > 0 ? 1.5 : 1.0);
        if (harm > most) {
            most = harm;
            best = slot;
        }
    }
    return best;
}

} // namespace

// A missing word reads as 0, and callers build on that: "go LEFT" just turns, and "press A"
// presses once.
int number_at(const std::vector<std::string>& words, std::size_t place) {
    return place < words.size() ? static_cast<int>(number_of_text(words[place])) : 0;
}

// Upper and lower case make no difference. An unknown name gives NONE, which the lines "press" and
// "go" turn into a refusal.
Button button_called(const std::string& name) {
    for (const Button button : ALL_BUTTONS) {
        if (lower_case(VellButton::label(button)) == lower_case(name)) {
            return button;
        }
    }
    return Button::NONE;
}

// "24/4" gives group 24 and number 4; without a slash the number is 0.
MapId map_of(const std::string& word) {
    const std::vector<std::string> parts = split_text(word, '/');
    return {number_at(parts, 0), number_at(parts, 1)};
}

std::string place_text(const Overworld& world) {
    const MapId map = map_id(world);
    // Written as in a story, such as "24/4 9 14", because check_place() compares it with the words
    // of a line.
    return format_text("%d/%d %d %d", map.group, map.number, world.player.cell.x,
                       world.player.cell.y);
}

std::vector<std::string> open_screens(WorldStage& stage) {
    std::vector<std::string> names;
    // The names come in the order of OVERLAY_SLOTS, not in that in which the screens were opened.
    for (const OverlaySlotRow& row : OVERLAY_SLOTS) {
        if (const HandheldScreen* screen = stage.overlays.host(row.slot)) {
            names.emplace_back(screen->name());
        }
    }
    return names;
}

// The battle menu has to be open, since battle_of() is used here without asking for null. The
// answer tells whether a ball was chosen, not whether it caught anybody; catch_somebody() learns
// that from the outcome of the fight.
bool throw_ball(Seat& seat) {
    constexpr int PAUSE = 16, PACK = 2, MOST = 60; // presses
    WorldStage& stage = seat.screen().stage();
    const auto press = [&seat](Button button) {
        seat.press(button);
        for (int pause = 0; pause < PAUSE; ++pause) {
            seat.frame(Button::NONE);
        }
    };
    // The menu is a square with 0 and 1 above 2 and 3. From 1 to PACK, which is 2, the columns
    // differ, so LEFT is pressed, then the lines differ, so DOWN follows, and A chooses.
    const auto choose = [&](int row) {
        const int cursor = battle_of(stage)->menu_cursor();
        if (cursor % 2 != row % 2) {
            press(Button::LEFT);
        }
        if (cursor / 2 != row / 2) {
            press(row == PACK ? Button::DOWN : Button::UP);
        }
        press(Button::A);
    };
    const int type = battle_of(stage)->battle().battle_type;
    if (type == BattleType::SAFARI || type == BattleType::CONTEST) { // they have balls of their own
        choose(type == BattleType::SAFARI ? 0 : PACK);
        return true;
    }
    const auto [ball, pocket] = first_ball(stage);
    if (ball.empty()) {
        return false;
    }
    choose(PACK);
    const std::optional<PackPlace>& pack = stage.world.menus.pack; // of those with pockets
    // pack refers to the place in the world itself, so each turn sees which pocket is shown now.
    // If the bag has not opened, the loop ends at once.
    for (int presses = 0; presses < MOST && pack && pack->pocket != pocket; ++presses) {
        press(Button::RIGHT);
    }
    Writing writing(stage.data);
    Button way = Button::NONE, beyond = Button::DOWN; // where rows may be that are not in sight
    for (int presses = 0; presses < MOST && way != Button::A; ++presses) {
        // look() tells whether the writing has changed since the last look. No change after a
        // press means that the list ended, so the search turns to UP and stays with it.
        beyond = writing.look(stage) ? beyond : Button::UP;
        way = writing.way_to(ball);
        press(way == Button::NONE ? beyond : way);
    }
    // Where the ball was found, the loop has already pressed A on it; this A goes to what comes up
    // next.
    press(Button::A);
    return way == Button::A;
}

// An unknown verb gives no Result at all, which sets it apart from a line that failed.
// Journey::step() makes a refusal of it.
std::optional<Result> Traveller::take(const std::string& line) {
    const Words words = split_text(line, ' ');
    const std::string& verb = words[0];
    const std::string rest =
        words.size() > 1 ? trimmed(std::string_view(line).substr(verb.size())) : std::string();
    if (verb == "press") {
        const Button button = button_called(words.size() > 1 ? words[1] : "");
        if (button == Button::NONE) {
            return Result::refusal("there is no such button");
        }
        press(button);
        // "press A 3" presses A once before the loop and twice in it, at more = 3 and 2. At 1 it
        // presses NONE, so the last A also has its 60 frames to take effect.
        for (int more = number_at(words, 2); more > 0; --more) {
            constexpr int READING = 60;
            for (int frames = 0; frames < READING; ++frames) {
                frame();
            }
            press(more > 1 ? button : Button::NONE);
        }
        return Result::success();
    }
    if (verb == "own") {
        return Gen2WorldInventory(world().data, *world().state)
            .change_item_quantity(number_at(words, 1), number_at(words, 2));
    }
    return verb == "walk"     ? walk(words)
           : verb == "go"     ? go(words)
           : verb == "read"   ? read(rest)
           : verb == "answer" ? answer(rest)
           : verb == "pick"   ? pick(rest)
           : verb == "meet"   ? meet(rest)
           : verb == "win"    ? fight(true)
           : verb == "fight"  ? fight(false)
           : verb == "catch"  ? catch_somebody()
           : verb == "hatch"  ? hatch()
           : verb == "menu"   ? choose_row(rest)
           : verb == "shows"  ? check_screen(rest)
           : verb == "back"   ? back()
           : verb == "is"     ? check_place(words)
           : verb == "party"  ? check_party(rest)
           : verb == "teach"  ? std::optional(teach(words))
                              : std::nullopt;
}

std::string Traveller::standing_text() {
    // The lines are joined by blanks, so expected words may run across a line break of the box.
    return stage().text_box.visible ? join_texts(stage().text_box.page_lines(), " ")
                                    : std::string();
}

const Gen2BattleScreen* Traveller::battle() {
    return battle_of(stage());
}

// Presses nothing: a text that stands finished is left to the next line of the story and gives
// false, as does waiting for 1200 frames.
bool Traveller::settle() {
    for (int frames = 0; frames < PATIENCE; ++frames) {
        if (objects_may_move(stage()) && !world().step.in_progress() && !script_busy(world())) {
            return true;
        }
        if (stage().text_box.visible && !stage().text_box.is_revealing()) {
            return false; // somebody talks
        }
        frame();
    }
    return false;
}

Result Traveller::walk(const Words& words) {
    const Cell target{number_at(words, 1), number_at(words, 2)};
    const MapId map = map_id(world());
    // A fifth word names the map to arrive on, as in "walk 9 14 to 24/4"; the fourth is not looked
    // at. Without it, leaving the map is a failure.
    const bool leaves = words.size() > 4;
    for (int frames = 0; frames < PATIENCE; ++frames) {
        if (map_id(world()) != map) {
            settle();
            return leaves && map_id(world()) == map_of(words[4])
                       ? Result::success()
                       : Result::refusal("came to " + place_text(world()));
        }
        if (battle_under_way(stage())) {
            if (!run_away()) {
                return Result::refusal(NO_ESCAPE);
            }
            continue;
        }
        if (!leaves && world().player.cell == target && !world().step.in_progress()) {
            frame(); // somebody wild may have waited just there
            if (!battle_under_way(stage())) {
                return Result::success();
            }
            continue;
        }
        if (stage().text_box.visible) {
            return Result::refusal("somebody says: " + standing_text());
        }
        // The direction is held for one frame and worked out again in the next, so whoever steps
        // into the way is walked around. A walk that leaves the map goes on from its target by
        // way_out().
        const Cell way = world().player.cell == target ? way_out(world()) : way_to(world(), target);
        frame(VellButton::from_vector({way.x, way.y}));
    }
    return Result::refusal("still at " + place_text(world()));
}

Result Traveller::go(const Words& words) {
    const Button button = button_called(words.size() > 1 ? words[1] : "");
    const Point way = VellButton::vector(button);
    const Cell direction{way.x, way.y};
    // Buttons that point nowhere, and names that button_called() does not know, end here.
    if (direction == NO_DIRECTION) {
        return Result::refusal("no such way");
    }
    const int steps = number_at(words, 2); // 0: he only turns
    for (int left = std::max(steps, 1); left > 0; --left) {
        const Cell before = world().player.cell;
        const MapId map = map_id(world());
        // A new map counts as a step of its own, because the cell there may have the same numbers
        // as the one before.
        const auto done = [&] {
            return steps == 0 ? direction_of(world().player.facing) == direction
                              : world().player.cell != before || map_id(world()) != map;
        };
        for (int frames = 0; !done(); ++frames) {
            if (frames == PATIENCE) {
                return Result::refusal("still at " + place_text(world()));
            }
            frame(button);
            // Other fights than wild ones are not fled from here; frames go on until the step is
            // done or patience ends.
            if (battle_under_way(stage()) &&
                stage().fight.order.wish.kind == BattleWish::Kind::WILD && !run_away()) {
                return Result::refusal(NO_ESCAPE);
            }
        }
        // The answer is not needed: a step may well end with somebody talking, and the next line
        // deals with that.
        settle();
    }
    return Result::success();
}

// Goes on until the expected words are seen, pressing A past whatever else is said. With "to the
// end" it succeeds once all is silent and no script is busy. A question in a script menu, or one
// for a name, is refused and left open for answer().
Result Traveller::read(const std::string& expected) {
    constexpr int PAUSE = 30;
    std::string said;
    int quiet = 0;
    const bool to_the_end = expected == "to the end";
    for (int frames = 0; frames < 8 * PATIENCE; ++frames) { // some talk long, and play a jingle
        const std::string text = standing_text();
        if (!to_the_end && text.find(expected) != std::string::npos) {
            return Result::success();
        }
        const std::vector<std::string> over = open_screens(stage());
        // A menu is read through a Writing in both cases. Battles and other screens are read so
        // just when particular words are sought and the text box of the map is empty.
        if (std::ranges::find(over, "menu") != over.end() ||
            (!to_the_end && text.empty() && (battle_under_way(stage()) || !over.empty()))) {
            Writing writing(stage().data);
            if (await_writing(writing, expected)) {
                return Result::success();
            }
            said = writing.text();
            // Where the writing asks something, an A would agree to the row under the cursor, so
            // NONE lets time pass instead.
            press(writing.asks() ? Button::NONE : Button::A);
            // Such a round takes many frames of its own, so it uses up more of the limit than one.
            frames += PAUSE;
            continue;
        }
        // A ringing phone or a message on show is not silence, though the text box is empty.
        const bool silent = text.empty() && !stage().message.shown && !phone_ring_active(world());
        if (silent && !script_busy(world())) {
            return to_the_end ? Result::success()
                              : Result::refusal("nothing more is said after: " + said);
        }
        // Has to come before the press below, which would answer the question with whatever the
        // cursor is on.
        if (script_menu_open(stage()) || name_asked()) {
            return Result::refusal("a question waits for its answer: " + text);
        }
        said = text.empty() ? said : text;
        // quiet stays 0 while text stands, so A is pressed as soon as it is fully revealed. In the
        // silence of a busy script A comes at 30, 60 and so on.
        quiet = silent ? quiet + 1 : 0;
        if (stage().text_box.is_revealing() || quiet % PAUSE != 0) {
            frame(); // a press at the very end would address somebody anew
        } else {
            press(Button::A);
        }
    }
    return Result::refusal("it never ends: " + said);
}

/// Whether somebody shall have a name: "answer NO" leaves the usual one.
bool Traveller::name_asked() {
    return stage().overlays.is_open(OverlaySlot::NICKNAME) || rival_named();
}

/// The next press on the way past the question for a name.
void Traveller::leave_name() {
    // The slot NICKNAME has to be open, as the pointer is used unchecked. While the prompt is
    // choosing, B declines; before that, A moves it on.
    const auto& prompt =
        static_cast<NicknamePrompt&>(*stage().overlays.host(OverlaySlot::NICKNAME));
    press(prompt.choosing() ? Button::B : Button::A);
}

bool Traveller::rival_named() {
    return stage().overlays.is_open(OverlaySlot::RIVAL_NAME);
}

/// Whether something over the map hears the buttons, and may ask what an A would agree to. Films
/// ask nothing.
bool Traveller::page_open() {
    using enum OverlaySlot;
    constexpr std::array FILMS{EVOLUTION, TRADE_ANIMATION, MAGNET_TRAIN,
                               HATCH,     HALL_OF_FAME,    CREDITS};
    return std::ranges::any_of(OVERLAY_SLOTS, [&](const OverlaySlotRow& row) {
        return stage().overlays.is_open(row.slot) && std::ranges::count(FILMS, row.slot) == 0;
    });
}

Result Traveller::answer(const std::string& option) {
    // Leads up to the question first: A on every eighth frame once the text is revealed, but not
    // into an open page, where it might agree to something else.
    for (int frames = 0; !script_menu_open(stage()) && !name_asked(); ++frames) {
        if (frames == PATIENCE) {
            return Result::refusal("nobody asks");
        }
        if (stage().text_box.is_revealing() || frames % 8 != 0) {
            frame();
        } else if (page_open()) {
            return Result::refusal("a page is open, which is answered by its buttons");
        } else {
            press(Button::A);
        }
    }
    // What the option says does not matter here. START and A are pressed, and success means that
    // the slot has closed.
    if (rival_named()) {
        press(Button::START);
        press(Button::A);
        return rival_named() ? Result::refusal("a name is asked for") : Result::success();
    }
    if (name_asked()) {
        // Just "NO" gets past this question; with another option the loop does not run and the
        // line is refused.
        for (int frames = 0; name_asked() && option == "NO"; ++frames) {
            if (frames == PATIENCE) {
                return Result::refusal("the question does not go away");
            }
            if (frames % 8 == 0) {
                leave_name();
            }
            frame();
        }
        return name_asked() ? Result::refusal("a name is asked for") : Result::success();
    }
    const int place = script_menu_option(stage(), option);
    if (place < 0) {
        return Result::refusal("there is no such answer");
    }
    // Row 2 takes two presses of DOWN, which holds as long as the cursor starts on row 0.
    for (int row = 0; row < place; ++row) {
        press(Button::DOWN);
    }
    press(Button::A);
    // Lets the menu go away, so that the next line does not take it for a new question.
    for (int frames = 0; script_menu_open(stage()) && frames < PATIENCE; ++frames) {
        frame();
    }
    return Result::success();
}

/// Waits until what is written over the map stands there for a moment. Whether these words were to
/// be read, be it only meanwhile.
bool Traveller::await_writing(Writing& writing, const std::string& words) {
    constexpr int LOOKS = 4, BETWEEN = 5;
    bool seen = false;
    // Looks on every fifth frame and ends after four looks in a row without a change. The words
    // are sought whenever the writing has changed, so they count even if others have replaced them
    // by the end.
    for (int same = 0, frames = 0; same < LOOKS && frames < PATIENCE; ++frames) {
        if (frames % BETWEEN == 0) {
            same = writing.look(stage()) ? 0 : same + 1;
            seen = seen || (same == 0 && writing.text().find(words) != std::string::npos);
        }
        frame();
    }
    return seen;
}

Result Traveller::pick(const std::string& row) {
    constexpr int MOST = 60; // presses
    std::string seen;
    Button beyond = Button::DOWN; // where rows may be that are not in sight
    for (int presses = 0; presses < MOST; ++presses) {
        Writing writing(stage().data);
        await_writing(writing);
        // Nothing to choose yet: A moves the text on, and the press counts towards the 60.
        if (!writing.asks()) {
            press(Button::A);
            continue;
        }
        const Button way = writing.way_to(row);
        // The same writing as before the last press, still without the row, means an end of the
        // list. The first time the search turns from DOWN to UP, the second time it gives up. With
        // a list that is wholly in sight this takes three rounds: DOWN, UP, and the end.
        if (way == Button::NONE && writing.text() == seen) { // the list ends here
            if (beyond == Button::UP) {
                break;
            }
            beyond = Button::UP;
        }
        seen = writing.text();
        press(way == Button::NONE ? beyond : way);
        if (way == Button::A) {
            // The same Writing is used on, as it knows what stood there before; a change in it
            // shows that the choice was taken.
            for (int frames = 0; frames < PATIENCE; ++frames) {
                if (writing.look(stage())) {
                    return Result::success();
                }
                frame();
            }
            return Result::refusal("nothing comes of it");
        }
    }
    return Result::refusal("there is: " + seen);
}

/// Goes to and fro until something happens.
bool Traveller::pace(int frames, const std::function<bool()>& happened) {
    constexpr int STEP = 24;
    while (!happened() && frames > 0) {
        // frames counts down and changes the direction every 24: from 47 to 24 RIGHT is held, from
        // 23 to 0 LEFT.
        frame(--frames / STEP % 2 == 0 ? Button::LEFT : Button::RIGHT);
    }
    // Asked once more, because the last frame may have brought it about.
    return happened();
}

Result Traveller::meet(const std::string& species) {
    constexpr int MOST = 100;
    const auto comes = [this] { return battle_under_way(stage()); };
    for (int others = 0; others < MOST && pace(20 * PATIENCE, comes); ++others) {
        // A fight is under way before its screen is there, and the name of the foe can be read
        // from that screen alone.
        while (!species.empty() && comes() && !battle()) {
            frame();
        }
        if (species.empty() ||
            (battle() && battle()->battle().mon(Side::ENEMY).display_name() == species)) {
            // Tells fight() that this one is wanted; without it a wild fight would be fled from
            // there.
            met_ = true;
            return Result::success();
        }
        if (!run_away()) {
            return Result::refusal(NO_ESCAPE);
        }
    }
    return Result::refusal("nobody comes");
}

Result Traveller::hatch() {
    // Paces for up to 72000 frames. The line is done as soon as the film opens, not when it ends.
    return pace(60 * PATIENCE, [this] { return stage().overlays.is_open(OverlaySlot::HATCH); })
               ? Result::success()
               : Result::refusal("no egg hatches");
}

Result Traveller::fight(bool to_win) {
    // The note of meet() is taken and cleared in one step, so it holds for a single fight.
    const bool met = std::exchange(met_, false);
    bool fought = false;
    int presses = 0, quiet = 0;
    Course course;
    for (int frames = 0; course.follow(battle() ? &battle()->battle() : nullptr); ++frames) {
        // Without that note the expected fight is one that a script brings. One that begins while
        // no script is busy is taken for a wild one and left.
        if (!met && !fought && battle_under_way(stage()) && !script_busy(world())) {
            if (!run_away()) { // something wild comes in between
                return Result::refusal(NO_ESCAPE);
            }
            continue;
        }
        fought = fought || battle();
        // Counts frames in which neither a fight has begun nor a script is at work. After 1200 in
        // a row nobody is going to fight.
        quiet = fought || script_busy(world()) ? 0 : quiet + 1;
        if (quiet == PATIENCE) {
            break;
        }
        if (fought && !battle_under_way(stage())) {
            settle();
            // For "fight" any outcome will do, for "win" just a victory. The outcome is looked at
            // after settle(), when the fight is over.
            return !to_win || stage().fight.last_outcome == BattleOutcome::WON
                       ? Result::success()
                       : Result::refusal("that was no victory");
        }
        frame();
        const Gen2BattleScreen* battle = this->battle(); // the frame may have closed it
        if (frames % 8 == 0 && battle && battle->move_cursor() >= 0) {
            // The list of moves is open. The cursor goes down one row every eighth frame until it
            // stands on the best one.
            press(battle->move_cursor() == best_move(battle->battle()) ? Button::A : Button::DOWN);
        } else if (frames % 8 == 0 && battle && battle->menu_cursor() > 0) { // it remembers ITEM
            // Leads back to row 0 of the square menu: from 3 LEFT to 2, from there UP to 0. The
            // branch below then presses A.
            press(battle->menu_cursor() % 2 == 0 ? Button::UP : Button::LEFT);
        } else if (frames % 8 == 0 && (!battle || battle->waits())) {
            // Most questions want a no; but some want a yes, and some another row.
            const unsigned dice = static_cast<unsigned>(++presses) * 2654435761U >> 29;
            // The product wraps at 32 bits and the shift keeps its top three, so dice lies between
            // 0 and 7: two of these values give A, one DOWN and five B. The first press gives 4, a
            // B, the second 1, an A. It depends on the count of presses alone, so a story runs
            // alike each time.
            press(!battle || battle->menu_open() || dice < 2 ? Button::A
                  : dice == 2                                ? Button::DOWN
                                                             : Button::B);
        }
    }
    return Result::refusal(fought ? "nothing comes of this fight" : "nobody fights");
}

Result Traveller::catch_somebody() {
    constexpr int MOST_THROWS = 20; // far more than anybody carries here
    met_ = false;
    int throws = 0;
    bool fought = false;
    for (int frames = 0; frames < 20 * PATIENCE; ++frames) {
        // The fight has to be under way when the line begins, or this refuses at once, because
        // fought is still false.
        if (!battle_under_way(stage())) {
            settle();
            return fought && stage().fight.last_outcome == BattleOutcome::CAUGHT
                       ? Result::success()
                       : Result::refusal("nobody was caught");
        }
        frame();
        const Gen2BattleScreen* battle = this->battle();
        fought = fought || battle;
        if (frames % 8 != 0 || !battle) {
            continue;
        }
        if (!battle->menu_open()) {
            // B moves the texts of the fight on. The question for a name after a catch needs its
            // own presses.
            name_asked() ? leave_name() : press(Button::B);
            continue;
        }
        if (++throws > MOST_THROWS || !throw_ball(seat_)) {
            // Leaves the fight, so that the story is not stuck in it after the refusal.
            run_away();
            return Result::refusal("there are no balls left");
        }
    }
    return Result::refusal("this takes too long");
}

// True as well if there is no fight to begin with. Otherwise it tries again whenever the menu is
// open, and presses B past the texts between. The frames are limited too, for a fight whose menu
// does not open.
bool Traveller::run_away() {
    constexpr int MOST_TRIES = 12; // each makes the next one likelier
    int tries = 0;
    for (int frames = 0; battle_under_way(stage()); ++frames) {
        if (tries > MOST_TRIES || frames == 20 * PATIENCE) {
            return false;
        }
        frame();
        const Gen2BattleScreen* battle = this->battle();
        if (frames % 8 == 0 && battle && battle->menu_open()) {
            ++tries;
            // DOWN and RIGHT lead to entry 3, the lower right corner of the square, from wherever
            // the cursor was left.
            press(Button::DOWN);
            press(Button::RIGHT);
            press(Button::A);
        } else if (frames % 8 == 0) {
            press(Button::B);
        }
    }
    settle();
    return true;
}

Result Traveller::choose_row(const std::string& name) {
    constexpr int FADE = 120;
    settle();
    const auto rows = Gen2WorldStartMenu::rows(Gen2WorldStartMenu::facts_of(world()));
    const auto wanted = std::ranges::find_if(rows, [&name](const Gen2WorldStartMenu::Listed& row) {
        // Rows without an entry behind them are passed over, as they have no name to compare.
        return row.row && row.row->name.value == name;
    });
    if (wanted == rows.end()) {
        return Result::refusal("the menu has no such row");
    }
    // It opens where it was closed. Pressing one's way there would take longer with every new row,
    // and all that depends on luck would come out differently behind it.
    world().menus.start_cursor = static_cast<int>(wanted - rows.begin());
    press(Button::START);
    if (!stage().overlays.is_open(OverlaySlot::START_MENU)) {
        return Result::refusal("the menu does not open");
    }
    press(Button::A);
    // A fixed wait, with no look at what has opened; a line "shows" can check that.
    for (int frames = 0; frames < FADE; ++frames) {
        frame();
    }
    return Result::success();
}

// Compares the whole rest of the line with name() of the open screens, so "shows town map" finds a
// TownMapScreen. It lets no frame pass, so the screen has to be open already.
Result Traveller::check_screen(const std::string& name) {
    const std::vector<std::string> open = open_screens(stage());
    return std::ranges::find(open, name) != open.end() ? Result::success()
           : open.empty()                              ? Result::refusal("only the map is seen")
                          : Result::refusal("there is: " + join_texts(open, ", "));
}

Result Traveller::back() {
    constexpr int PRESS = 16;
    for (int frames = 0; frames < PATIENCE; ++frames) {
        // Asked before the first press, so on the free map no B is pressed at all.
        if (objects_may_move(stage())) {
            return Result::success();
        }
        frame();
        if (frames % PRESS == 0) {
            press(Button::B);
        }
    }
    return Result::refusal("nothing leads back to the map");
}

Result Traveller::check_place(const Words& words) {
    settle();
    const std::string here = place_text(world());
    // Leaves out the verb and the word after it: "is at 24/4 9 14" wants "24/4 9 14".
    const std::string wanted =
        join_texts(std::span(words).subspan(std::min<std::size_t>(words.size(), 2)), " ");
    // The map alone will do, since "24/4 " begins "24/4 9 14". The added blank keeps "24/4 1" from
    // fitting "24/4 14 3".
    return here == wanted || here.starts_with(wanted + " ") ? Result::success()
                                                            : Result::refusal("is at " + here);
}

Result Traveller::teach(const Words& words) {
    Gen2SaveData* save = stage().save();
    for (int place = 0; save && place < world().party->count(); ++place) {
        if (words.size() < 3 || world().party->members[place].name != words[1]) {
            continue;
        }
        // The place found in the world's party is used for the party of the save, so both have to
        // be in the same order.
        Gen2SaveMon& mon = save->party[static_cast<std::size_t>(place)];
        // "teach PEBBLET 33 45" sets slot 0 to 33 and slot 1 to 45. Slots for which the line has
        // no word keep their moves.
        for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES && slot + 2 < std::ssize(words); ++slot) {
            set_move(mon, world().data, slot, number_at(words, static_cast<std::size_t>(slot) + 2));
        }
        // The moves were written into the save directly, so the party that the world holds has to
        // be brought up to date.
        refresh_party(stage());
        return Result::success();
    }
    return Result::refusal("nobody of that name is there");
}

Result Traveller::check_party(const std::string& name) {
    std::vector<std::string> names;
    for (const PartySummary::Member& member : world().party->members) {
        if (member.name == name) {
            return Result::success();
        }
        names.push_back(member.name);
    }
    // Names go first; after them the word is compared with the count as text, so "party 2" fits
    // any party of two.
    return name == std::to_string(names.size()) // whoever was met, as that is chance
               ? Result::success()
               : Result::refusal("the party is: " + join_texts(names, ", "));
}

} // namespace tavrel
