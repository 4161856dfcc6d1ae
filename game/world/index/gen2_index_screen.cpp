/*
 * Runs the second generation's index: mode_ names the open screen, handle_button() passes each
 * button to that screen's handler, and draw() builds its picture. The list and the search results
 * share index_, while the menus and the entry share cursor_, so whoever opens one of them sets
 * cursor_ anew. step() runs once per frame for the blinking cursor and for pauses, during which
 * buttons are swallowed and whose end decides the next screen. Most changes of screen also stall
 * the input for a fixed number of frames.
 */
#include "game/world/index/gen2_index_screen.h"

#include <algorithm>
#include <array>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/link_data.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/import/text/text_filling.h"
#include "game/input/input_gate.h"
#include "game/options/options.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/field_settings.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

/// Frames in which the handheld takes no buttons while it sets up a screen.
namespace stall {
// FIRST_LIST applies once per screen object, when the list is first entered, and LIST to each
// later entry.
constexpr int FIRST_LIST = 64, LIST = 41, MOVE = 16, ENTRY = 13, NEXT_ENTRY = 23, PAGE = 6,
              OPTIONS = 14, SEARCH = 13, NESTS = 35, NESTS_CLOSED = 23, PRINTER_CLOSED = 25;
}

// The cursor is shown for BLINK frames and hidden for as many. CURSOR_DELAY is the wait between
// two steps of a held button.
constexpr int BLINK = 8, CURSOR_DELAY = 12;
constexpr int NEW_ORDER_FRAMES = 128, NOTHING_FOUND_FRAMES = 128;

// The creature that searches runs for a while, then sits.
constexpr int RUN_PICTURES = 5, PICTURE_FRAMES = 7, RUN_FRAMES = 175, SIT_FRAMES = 32;

// The last name in each of these two enums is the number of entries, which move_cursor() takes as
// its limit.
enum EntryButton { PAGE, AREA, CRY, PRINT, ENTRY_BUTTONS };
enum SearchRow { TYPE_1, TYPE_2, BEGIN_SEARCH, CANCEL, SEARCH_ROWS };

/// By CreatureIndex::Order, and the letters last.
constexpr int LETTERS = 3;
// The options cursor serves as an index here and as the order given to set_order(), so these texts
// must stay in the order of the enum's values, with the letters at LETTERS.
constexpr std::string_view LISTS[] = {"NEW #DEX MODE", "OLD #DEX MODE", "A to Z MODE", "%s MODE"};
constexpr std::string_view LIST_DESCRIPTIONS[] = {
    "<MRLK> are listed by\nevolution type.", "<MRLK> are listed by\nofficial type.",
    "<MRLK> are listed\nalphabetically.", "%s are listed\nin catching order."};

/// The cartridge's types in the order in which the search offers them, after "any".
constexpr auto TYPES =
    std::to_array({-1, 0, 20, 21, 22, 23, 25, 1, 3, 4, 2, 24, 7, 5, 8, 26, 27, 9});

} // namespace

std::unique_ptr<IndexScreen> Gen2IndexScreen::make(const Services& services, const GameData& data,
                                                   Gen2WorldState& state, int last,
                                                   bool entry_only) {
    auto pages = Gen2IndexPage::from_data(data, services.options.textbox_frame);
    // Both order tables are required, because list() would otherwise pad an empty one with zeros
    // up to the species count.
    if (!pages || data.creatures().dex_order_new().empty() ||
        data.creatures().dex_order_alpha().empty()) {
        return nullptr;
    }
    return std::unique_ptr<IndexScreen>(
        new Gen2IndexScreen(services, data, state, last, entry_only, std::move(pages)));
}

Gen2IndexScreen::Gen2IndexScreen(const Services& services, const GameData& data,
                                 Gen2WorldState& state, int last, bool entry_only,
                                 std::unique_ptr<Gen2IndexPage> pages)
    : IndexScreen(services, data, state, last, entry_only), pages_(std::move(pages)) {}

void Gen2IndexScreen::begin() {
    entry_only_ ? enter_entry() : enter_list();
}

// Ways between its screens

void Gen2IndexScreen::enter(Mode mode) {
    // Clears what belonged to the former screen, a message and the delay of a held button. It
    // leaves cursor_, page_ and from_results_ alone, which lets the nests and the printer return
    // to the entry as it was.
    mode_ = mode;
    message_ = {};
    cursor_delay_ = 0;
    play_quietly(mode == Mode::ENTRY || mode == Mode::NESTS || mode == Mode::PRINTER);
    redraw();
}

void Gen2IndexScreen::enter_list() {
    enter(Mode::LIST);
    services_.input.stall(list_seen_ ? stall::LIST : stall::FIRST_LIST);
    list_seen_ = true;
}

void Gen2IndexScreen::enter_entry() {
    // Must be read before enter() overwrites mode_. It tells the B button later whether to go back
    // to the results or to the full list.
    from_results_ = mode_ == Mode::RESULTS;
    enter(Mode::ENTRY);
    cursor_ = page_ = 0;
    cry_and_stall(stall::ENTRY);
}

void Gen2IndexScreen::enter_search() {
    enter(Mode::SEARCH);
    cursor_ = TYPE_1;
    // Place 0 in TYPES is "any", which the first row may not have, so that row starts at 1. Every
    // visit begins with this choice, also when coming back from results.
    types_[0] = 1;
    types_[1] = 0;
}

void Gen2IndexScreen::cry_and_stall(int frames) {
    cry();
    // The stall is counted from the end of the cry and not from its start.
    after_sound([this, frames] { services_.input.stall(frames); });
}

void Gen2IndexScreen::nests_closed() {
    // Uses enter() and not enter_entry(), so page, button and the way back are kept and the cry
    // isn't repeated.
    enter(Mode::ENTRY);
    services_.input.stall(stall::NESTS_CLOSED);
}

// Buttons

bool Gen2IndexScreen::handle_button(Button button) {
    // The button counts as handled though nothing happens. This keeps the player from acting on a
    // list that a search or a new order has already changed behind the message.
    if (waits_for_sound() || pause_ != Pause::NONE) {
        return true;
    }
    switch (mode_) {
        case Mode::LIST:
        case Mode::RESULTS:
            press_in_list(button);
            break;
        case Mode::ENTRY:
            press_in_entry(button);
            break;
        case Mode::OPTIONS:
            press_in_options(button);
            break;
        case Mode::LETTERS:
            press_in_letters(button);
            break;
        case Mode::SEARCH:
            press_in_search(button);
            break;
        case Mode::PRINTER:
            if (button == Button::B) {
                printing(false);
                enter(Mode::ENTRY);
                cry_and_stall(stall::PRINTER_CLOSED);
            }
            break;
        case Mode::NESTS: // they have a screen of their own
            break;
    }
    return true;
}

void Gen2IndexScreen::press_in_list(Button button) {
    const bool results = mode_ == Mode::RESULTS;
    if (button == Button::A) {
        if (index_.seen()) {
            index_.open_entry();
            enter_entry();
        }
    } else if (button == Button::B && results) {
        // search() filters the list as it stands, so the full one has to be back before the next
        // search can start.
        index_.end_search();
        enter_search();
    } else if (button == Button::B) {
        // Besides choose_order(), leaving also stores the order, so the state holds it even when
        // it was never changed here.
        set_last_dex_mode(state_, index_.order());
        play(Gen2Sfx::SFX_READ_TEXT_2);
        after_sound([this] { closed(); });
    } else if (button == Button::SELECT && !results) {
        enter(Mode::OPTIONS);
        cursor_ = index_.order();
        services_.input.stall(stall::OPTIONS);
    } else if (button == Button::START && !results) {
        enter_search();
        // Among the results SELECT and START fall through to move(), which returns false for them,
        // so they do nothing.
        services_.input.stall(stall::SEARCH);
    } else if (index_.move(button)) {
        redraw();
        services_.input.stall(stall::MOVE);
    }
}

void Gen2IndexScreen::press_in_entry(Button button) {
    // An entry shown alone has no row of buttons: the first A or B turns to the second page, the
    // next one closes the screen.
    if (entry_only_) {
        if (button == Button::A || button == Button::B) {
            if (page_ == 0) {
                page_ = 1;
                redraw();
            } else {
                closed();
            }
        }
        return;
    }
    switch (button) {
        case Button::A:
            press_entry_button();
            break;
        case Button::B:
            // The results come back without a stall, with found_, types_ and the narrowed list
            // still in place.
            from_results_ ? enter(Mode::RESULTS) : enter_list();
            break;
        case Button::LEFT:
        case Button::RIGHT:
            move_cursor(button == Button::LEFT ? -1 : 1, ENTRY_BUTTONS);
            break;
        case Button::UP:
        case Button::DOWN:
            // step() walks the current list, so an entry opened from the results moves among the
            // matches only. It also marks the new species as the one opened last.
            if (index_.step(button)) {
                cursor_ = page_ = 0;
                redraw();
                cry_and_stall(stall::NEXT_ENTRY);
            }
            break;
        default:
            break;
    }
}

void Gen2IndexScreen::press_entry_button() {
    switch (cursor_) {
        case PAGE:
            // Switches between pages 0 and 1.
            page_ = 1 - page_;
            redraw();
            services_.input.stall(stall::PAGE);
            break;
        case AREA:
            // The mode changes only if a callback is set and reports that it shows the nests;
            // otherwise the entry stays open.
            if (show_nests && show_nests(index_.species())) {
                enter(Mode::NESTS);
                services_.input.stall(stall::NESTS);
            }
            break;
        case CRY:
            cry();
            break;
        case PRINT:
            if (!data_.link().printer_status_string("error_2").empty()) {
                enter(Mode::PRINTER);
                printing(true);
            }
            break;
        default:
            break;
    }
}

void Gen2IndexScreen::press_in_options(Button button) {
    const bool letters = state_.is_engine_flag_active(ENGINE_GLYVANE_DEX);
    switch (button) {
        case Button::A:
            choose_order();
            break;
        case Button::B:
        case Button::SELECT:
            enter_list();
            break;
        case Button::UP:
        case Button::DOWN:
            // The fourth row can be reached only with the engine flag set, and draw() lists it
            // under the same condition.
            move_cursor(button == Button::UP ? -1 : 1, letters ? LETTERS + 1 : LETTERS);
            break;
        default:
            break;
    }
}

void Gen2IndexScreen::choose_order() {
    if (cursor_ == LETTERS) {
        enter(Mode::LETTERS);
        // set_order() returns false for the order in use, and then the list opens at once without
        // the message and the wait.
        cursor_ = 0;
    } else if (index_.set_order(cursor_)) {
        set_last_dex_mode(state_, cursor_);
        // The mode stays OPTIONS during the wait, and step_pause() opens the list when it is over.
        pause(Pause::NEW_ORDER, NEW_ORDER_FRAMES, "Changing modes.\nPlease wait.");
    } else {
        enter_list();
    }
}

void Gen2IndexScreen::press_in_letters(Button button) {
    if (button == Button::A || button == Button::B) {
        enter(Mode::OPTIONS);
        // Returns to the row of the current order, not to the row from which the letters were
        // opened.
        cursor_ = index_.order();
    } else if (button == Button::LEFT || button == Button::RIGHT) {
        const int last = state_.values().glyvane_dex.size() - 1;
        // With no letters last is -1, and raising it to 0 keeps the bounds of clamp() in order, so
        // the cursor stays at 0.
        cursor_ = std::clamp(cursor_ + (button == Button::LEFT ? -1 : 1), 0, std::max(last, 0));
        redraw();
    }
}

void Gen2IndexScreen::press_in_search(Button button) {
    switch (button) {
        case Button::B:
        case Button::START:
            enter_list();
            break;
        case Button::UP:
        case Button::DOWN:
            move_cursor(button == Button::UP ? -1 : 1, SEARCH_ROWS);
            break;
        case Button::LEFT:
        case Button::RIGHT:
            step_type(button == Button::LEFT ? -1 : 1);
            break;
        case Button::A:
            if (cursor_ == CANCEL) {
                enter_list();
            } else if (cursor_ == BEGIN_SEARCH) {
                std::vector<int> types{TYPES[types_[0]]};
                if (types_[1] > 0) {
                    types.push_back(TYPES[types_[1]]);
                }
                // The search is done at once, and only its result waits in found_ until the
                // creature has run and sat for 175 + 32 = 207 frames. If nothing matches, the
                // index keeps its full list.
                found_ = index_.search(types);
                pause(Pause::SEARCH, RUN_FRAMES + SIT_FRAMES);
            } else {
                step_type(1);
            }
            break;
        default:
            break;
    }
}

/// The first type is never "any".
void Gen2IndexScreen::step_type(int way) {
    // The rows below the two types have nothing to step, and cursor_ would be out of range for
    // types_.
    if (cursor_ > TYPE_2) {
        return;
    }
    const int first = cursor_ == TYPE_1 ? 1 : 0, count = static_cast<int>(TYPES.size()) - first;
    // Wraps around within the places that the row allows; adding count keeps the remainder from
    // going negative. With 18 types, going left from 1 in the first row gives 1 + (0 - 1 + 17) %
    // 17 = 17, while the second row goes from 0 to 17 and so passes through "any".
    types_[cursor_] = first + (types_[cursor_] - first + way + count) % count;
    redraw();
}

void Gen2IndexScreen::move_cursor(int way, int rows) {
    const int target = std::clamp(cursor_ + way, 0, rows - 1);
    // A fresh press moves at once, but a held button has to wait until step() has counted the
    // delay down. At the first and last row nothing changes, not even the delay.
    if (target != cursor_ && (cursor_delay_ == 0 || !services_.input.press_is_repeat())) {
        cursor_ = target;
        cursor_delay_ = CURSOR_DELAY;
        redraw();
    }
}

// Frames

void Gen2IndexScreen::step() {
    // Counted before the check for a pause, so the delay runs on during one, while the blinking
    // stands still.
    cursor_delay_ = std::max(cursor_delay_ - 1, 0);
    if (pause_ != Pause::NONE) {
        step_pause();
        return;
    }
    blink_ = (blink_ + 1) % (2 * BLINK);
    // True at 0 and 8 of the 16 frames, just when draw() starts to show or hide the cursor.
    if (blink_ % BLINK == 0) {
        redraw();
    }
}

void Gen2IndexScreen::pause(Pause pause, int frames, std::string_view message) {
    pause_ = pause;
    pause_left_ = frames;
    message_ = message;
    redraw();
}

void Gen2IndexScreen::step_pause() {
    // Taken before the count goes down, to redraw only when the picture of the running creature
    // changes.
    const int creature = searching_creature();
    --pause_left_;
    if (pause_left_ > 0) {
        // The sound comes halfway, with 64 of the 128 frames left.
        if (pause_ == Pause::NEW_ORDER && pause_left_ == NEW_ORDER_FRAMES / 2) {
            play(Gen2Sfx::SFX_CHANGE_DEX_MODE);
        }
        if (searching_creature() != creature) {
            redraw();
        }
        return;
    }
    // Clears pause_ before the cases run, since a failed search starts the next pause in there and
    // clearing it afterwards would cancel that one.
    switch (std::exchange(pause_, Pause::NONE)) {
        case Pause::NEW_ORDER:
            enter_list();
            break;
        case Pause::SEARCH:
            if (found_ > 0) {
                enter(Mode::RESULTS);
            } else {
                pause(Pause::NOTHING_FOUND, NOTHING_FOUND_FRAMES,
                      "The specified type\nwas not found.");
            }
            break;
        case Pause::NOTHING_FOUND:
            // The mode is still SEARCH, so the player is back at the search with the types as
            // chosen.
            message_ = {};
            redraw();
            break;
        case Pause::NONE:
            break;
    }
}

int Gen2IndexScreen::searching_creature() const {
    // With 207 frames left the picture is 0, with 200 it is 1, and with 172 it is 35 / 7 % 5 = 0
    // again. The 175 running frames make five rounds of five pictures; during the last 32, and
    // outside a search, it is 0.
    return pause_ == Pause::SEARCH && pause_left_ > SIT_FRAMES
               ? (RUN_FRAMES + SIT_FRAMES - pause_left_) / PICTURE_FRAMES % RUN_PICTURES
               : 0;
}

// Pictures

Gen2IndexPage::Portrait Gen2IndexScreen::portrait() const {
    // An unseen species becomes 0 so that its looks aren't given away. The letter is stored from 1
    // and passed on from 0; a stored 0 gives -1, as for all other species.
    const int species = index_.seen() ? index_.species() : 0;
    return {species, species == Gen2Layout::GLYVANE_SPECIES
                         ? int{state_.values().first_glyvane_seen} - 1
                         : -1};
}

std::string Gen2IndexScreen::type_name(int row) const {
    return types_[row] > 0 ? data_.types().type(TYPES[types_[row]]).name : std::string();
}

ScreenFrame Gen2IndexScreen::draw() const {
    // Only the cursor of the menus and the entry blinks; the one in the list is passed on without
    // it. Read-only screens show neither.
    const int cursor = read_only || blink_ >= BLINK ? -1 : cursor_;
    const int row = read_only ? -1 : index_.cursor();
    const WorldValues& values = state_.values();
    switch (mode_) {
        case Mode::LIST:
            return pages_->listing({.rows = index_.rows(),
                                    .portrait = portrait(),
                                    .cursor = row,
                                    .seen = values.seen_species.size(),
                                    .caught = values.caught_species.size(),
                                    .numbered = index_.order() == CreatureIndex::OLD,
                                    .position = index_.position(),
                                    .end = index_.end()});
        case Mode::RESULTS: {
            std::string types = type_name(0);
            // The same type chosen twice is named once.
            if (types_[1] > 0 && types_[1] != types_[0]) {
                types += "/" + type_name(1);
            }
            return pages_->results({.rows = index_.rows(),
                                    .portrait = portrait(),
                                    .cursor = row,
                                    .found = found_,
                                    .types = std::move(types)});
        }
        case Mode::OPTIONS: {
            const bool letters = state_.is_engine_flag_active(ENGINE_GLYVANE_DEX);
            const std::string& letter = data_.creatures().species(Gen2Layout::GLYVANE_SPECIES).name;
            std::vector<std::string> lists;
            for (const std::string_view list : LISTS) {
                lists.push_back(filled(list, {letter}));
            }
            // Drops the row of letters while the flag isn't set.
            lists.resize(letters ? LETTERS + 1 : LETTERS);
            // A message, such as the one during a change of order, takes the place of the
            // description.
            return pages_->options(lists, cursor,
                                   message_.empty() ? filled(LIST_DESCRIPTIONS[cursor_], {letter})
                                                    : std::string(message_));
        }
        case Mode::SEARCH:
            return pages_->search({.types = {type_name(0), type_name(1)},
                                   .cursor = cursor,
                                   .message = std::string(message_),
                                   .creature = searching_creature()});
        case Mode::LETTERS: {
            const std::vector<int> forms(values.glyvane_dex.begin(), values.glyvane_dex.end());
            return pages_->letters(forms, cursor_,
                                   cursor_ < std::ssize(forms)
                                       ? data_.household().glyvane_word(forms[cursor_])
                                       : std::string());
        }
        case Mode::PRINTER: {
            ScreenFrame frame{.width = ScreenHost::WIDTH, .height = ScreenHost::HEIGHT};
            frame.layers.push_back(
                {share(pages_->printing(data_.link().printer_status_string("error_2")))});
            return frame;
        }
        case Mode::ENTRY:
        case Mode::NESTS:
            break;
    }
    // The nests keep the entry as their picture here. The third value is false for an entry shown
    // alone, where press_in_entry() has no buttons to choose from.
    return pages_->entry(
        {{index_.species(), index_.caught(), page_}, portrait().letter_form, !entry_only_, cursor});
}

} // namespace tavrel
