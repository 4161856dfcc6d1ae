/*
 * Runs the PC's box menu, in which creatures are deposited, withdrawn, moved, released or looked
 * at. press() hands a button to the release question, the open submenu or the list, in that order,
 * and changes go through Gen2SaveStorage. place_ says which list and row are meant, and mons()
 * reads that list from the save itself, while rows_, info_ and prompt_ are copies that stay on
 * screen until they are renewed. Messages and sounds are chained as callbacks on the menu screen,
 * and the land_on_ methods at their ends set up the next input.
 */
#include "game/world/menus/boxes/box_menu.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/growth/held_item.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/stats_view.h"
#include "game/world/overworld/world_api.h"

namespace tavrel {

namespace {

constexpr int LINE_FRAMES = 50, RELEASED_FRAMES = 80, LEAVE_ON_FRAMES = 20, SAVED_FRAMES = 24;
// The party and the boxes together: the length of the ring that turn() goes round.
constexpr int LISTS = 1 + Gen2SaveData::BOX_COUNT;

const char* const LAST_MON = "It's your last <MRLK>!";
const char* const BOX_FULL = "The BOX is full.";
const char* const PARTY_FULL = "The party's full!";
const char* const NO_ROOM = "There's no room!";

/// What the player reads of a refusal; `otherwise` for those without words of their own.
std::string refusal_text(const std::string& reason, const char* otherwise) {
    return is_unsaved(reason)                      ? SAVE_FAILED
           : reason == refusals::BOX_FULL          ? BOX_FULL
           : reason == refusals::PARTY_FULL        ? PARTY_FULL
           : reason == refusals::LAST_PARTY_MEMBER ? LAST_MON
                                                   : otherwise;
}

} // namespace

Gen2SaveStorage::Context storage_of(const MenuScreen& menu) {
    const MenuWorld& game = menu.game();
    return {*game.save, menu.data(), game.store,
            game.resumed ? std::nullopt : std::optional(menu.host().saved)};
}

BoxMenu::BoxMenu(MenuScreen& menu, Mode mode, std::optional<int> box)
    : MenuPart(menu),
      mode_(mode),
      box_(box.value_or(menu.game().save->current_box)),
      page_(Gen2PcBoxPage::from_data(menu.data(), menu.frame_style())) {
    // box_ counts from 0 but boxes in a list number from 1, so box_ 3 is list 4. MOVE begins with
    // the box too, not with the party.
    place_.list = mode == Mode::DEPOSIT ? PARTY : box_ + 1;
    land_on_list();
}

const std::vector<Gen2SaveMon>& BoxMenu::mons() const {
    const Gen2SaveData& save = *menu().game().save;
    return place_.list == PARTY ? save.party
                                : save.boxes[static_cast<std::size_t>(place_.list - 1)].mons;
}

const Gen2SaveMon* BoxMenu::selected() const {
    return place_.index() < std::ssize(mons()) ? &mons()[static_cast<std::size_t>(place_.index())]
                                               : nullptr;
}

// submenu_ is an index into this vector, and the drawing takes its labels from it as well, so both
// follow one order.
std::vector<BoxMenu::Row> BoxMenu::rows() const {
    return mode_ == Mode::MOVE ? std::vector{Row::TRANSFER, Row::STATS, Row::CANCEL}
                               : std::vector{Row::TRANSFER, Row::STATS, Row::RELEASE, Row::CANCEL};
}

std::string BoxMenu::label_of(Row row) const {
    switch (row) {
        case Row::TRANSFER:
            return mode_ == Mode::MOVE ? "MOVE" : place_.list == PARTY ? "DEPOSIT" : "WITHDRAW";
        case Row::STATS:
            return "STATS";
        case Row::RELEASE:
            return "RELEASE";
        default:
            return "CANCEL";
    }
}

// Buttons

bool BoxMenu::press(Button button) {
    // The question swallows all buttons while it is open. Its answer is not acted on here but in
    // advance_frame().
    if (release_) {
        if (release_->press(button) == YesNo::ANSWERED) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        }
        return true;
    }
    return submenu_ ? press_submenu(button) : press_list(button);
}

bool BoxMenu::press_submenu(Button button) {
    const auto offered = rows();
    if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        // B is the same as choosing CANCEL, wherever the submenu's cursor stands.
        choose(button == Button::A ? offered[static_cast<std::size_t>(*submenu_)] : Row::CANCEL);
        return true;
    }
    const int step = VellButton::vector(button).y;
    submenu_ = std::clamp(*submenu_ + step, 0, static_cast<int>(offered.size()) - 1);
    return step != 0;
}

bool BoxMenu::press_list(Button button) {
    const Point way = VellButton::vector(button);
    if (way.y != 0) {
        step(way.y);
        // While a creature is being moved, its own picture stays instead of following the cursor.
        if (!moving_) {
            info_ = selected() ? std::optional(*selected()) : std::nullopt;
        }
    } else if (way.x != 0 && mode_ == Mode::MOVE) {
        turn(way.x);
    } else if (button == Button::A && moving_) {
        insert();
    } else if (button == Button::A && selected()) {
        submenu_ = 0;
        land_on_submenu();
    } else if (button == Button::B && moving_) {
        // Nothing has been changed in the save yet, so giving up a move only takes the cursor back
        // to where the creature stands.
        place_ = *moving_;
        moving_.reset();
        land_on_list();
    } else if (button == Button::A || button == Button::B) {
        // A gets here only on CANCEL, since a row with a creature was handled above.
        menu().clear_to_page([this] { menu().close(*this); });
    } else {
        return false;
    }
    return true;
}

void BoxMenu::step(int by) {
    const int count = static_cast<int>(mons().size()) + 1; // CANCEL
    if (place_.index() + by < 0 || place_.index() + by >= count) {
        return;
    }
    // The cursor moves inside the window, and at its edge the window scrolls instead. Either way
    // index() changes by exactly `by`, for steps of one.
    const int cursor = place_.cursor + by;
    if (cursor < 0 || cursor >= Gen2PcBoxPage::LIST_HEIGHT) {
        place_.scroll += by;
    } else {
        place_.cursor = cursor;
    }
    read_rows();
}

void BoxMenu::turn(int by) {
    // Adding LISTS keeps the remainder from going negative: from list 0, a step of -1 gives LISTS
    // - 1, the last box. The new list starts at its top.
    place_ = {(place_.list + by + LISTS) % LISTS, 0, 0};
    moving_ ? land_on_insert() : land_on_list();
}

void BoxMenu::choose(Row row) {
    if (row == Row::CANCEL) {
        return land_on_list();
    }
    if (row == Row::STATS) {
        return show_stats();
    }
    // Asked for whatever takes a creature from its place. In MOVE the destination is not known
    // yet, so the only party member cannot be picked up even to be put down in the party again.
    if (const std::string refusal = party_refusal(); !refusal.empty()) {
        return refuse(refusal, &BoxMenu::land_on_list);
    }
    row == Row::RELEASE ? ask_release() : mode_ == Mode::MOVE ? begin_move() : transfer();
}

std::string BoxMenu::party_refusal() const {
    if (place_.list != PARTY) {
        return {};
    }
    // There is a creature here, because the submenu opens only on a row that has one.
    const Gen2SaveMon& mon = *selected();
    return mons().size() < 2                                        ? LAST_MON
           : menu().game().save->others_all_fainted(place_.index()) ? "No more usable <MRLK>!"
           : !mon.is_egg && Gen2HeldItem::is_mail(mon.item)         ? "Remove MAIL."
                                                                    : "";
}

// What is done with a creature

void BoxMenu::show_stats() {
    shown_ = place_.index();
    menu().open<StatsView>(mons(), *shown_, StatsView::Held::GOES_ON);
}

/// Once the pages are closed, the cursor stands on the creature that was shown last.
void BoxMenu::follow_stats() {
    if (shown_) {
        // Walks there with step(), so that cursor and scroll stay divided as they are when the
        // player moves.
        while (place_.index() != *shown_) {
            step(place_.index() < *shown_ ? 1 : -1);
        }
        shown_.reset();
        info_ = *selected();
        land_on_submenu();
    }
}

void BoxMenu::transfer() {
    // A copy, since selected() points into the list from which the storage call takes the
    // creature; the cry and the text still need it afterwards.
    const Gen2SaveMon mon = *selected();
    const bool deposit = place_.list == PARTY;
    const auto done =
        deposit ? Gen2SaveStorage::deposit_party_to_box(storage_of(menu()), place_.index(), box_)
                : Gen2SaveStorage::withdraw_box_to_party(storage_of(menu()), place_.list - 1,
                                                         place_.index());
    if (!done) {
        return refuse(refusal_text(done.reason, deposit ? BOX_FULL : PARTY_FULL),
                      &BoxMenu::land_on_submenu);
    }
    menu().party_changed();
    cry(mon);
    // The picture stays during the cry and goes when the text comes. rows_ still names the
    // creature until land_on_top() reads the list again.
    menu().hold_for_sound([this, mon, deposit] {
        info_.reset();
        say((deposit ? "Stored " : "Got ") + display_name(mon, menu().data()) + "!", LINE_FRAMES,
            [this] { land_on_top(); });
    });
}

void BoxMenu::ask_release() {
    // In the party the submenu closes after the refusal; in a box it stays open.
    if (selected()->is_egg) {
        return refuse("No releasing EGGS!",
                      place_.list == PARTY ? &BoxMenu::land_on_list : &BoxMenu::land_on_submenu);
    }
    // submenu_ stays set beneath the question, so that a NO leads back to it.
    release_.emplace();
    prompt_ = "Release <MRLK>?";
}

void BoxMenu::release() {
    const Gen2SaveMon mon = *selected();
    const auto done =
        place_.list == PARTY
            ? Gen2SaveStorage::release_party_member(storage_of(menu()), place_.index())
            : Gen2SaveStorage::release_box_slot(storage_of(menu()), place_.list - 1,
                                                place_.index());
    if (!done) {
        return refuse(refusal_text(done.reason, LAST_MON), &BoxMenu::land_on_list);
    }
    menu().party_changed();
    // The picture goes before the cry here, unlike in transfer().
    info_.reset();
    cry(mon);
    // Two texts follow each other, for 80 and then 50 frames, before the cursor returns to the
    // top.
    say("Released <MRLK>.", RELEASED_FRAMES, [this, species = mon.species] {
        say("Bye, " + menu().data().creatures().species(species).name + "!", LINE_FRAMES,
            [this] { land_on_top(); });
    });
}

void BoxMenu::begin_move() {
    // Only remembers the place; the save is not touched before commit_move().
    moving_ = place_;
    submenu_.reset();
    land_on_insert();
}

void BoxMenu::insert() {
    const int capacity = place_.list == PARTY ? Gen2SaveData::MAX_PARTY : Gen2SaveBox::CAPACITY;
    // A move within one list needs no free place, so a full list can still be reordered.
    if (place_.list != moving_->list && std::ssize(mons()) >= capacity) {
        return refuse(NO_ROOM, &BoxMenu::land_on_insert);
    }
    say("Saving… Leave ON!", LEAVE_ON_FRAMES, [this] { commit_move(); });
}

void BoxMenu::commit_move() {
    const Place from = *moving_;
    Gen2SaveStorage::Context storage = storage_of(menu());
    // A move asks to be stored at once, whatever storage_of() has set for depositing and
    // releasing.
    storage.at_once = true;
    const auto done =
        Gen2SaveStorage::move_mon(storage, from.list, from.index(), place_.list, place_.index());
    if (!done) {
        // moving_ is still set, so the player can choose another place or give up with B.
        return refuse(refusal_text(done.reason, NO_ROOM), &BoxMenu::land_on_insert);
    }
    menu().party_changed();
    // Moving from index 1 to 4 within a list, the creatures after it shift up when it leaves, and
    // it ends at 3. Upward moves and other lists need no correction.
    if (from.list == place_.list && from.index() < place_.index()) {
        step(-1); // it stands one place higher, since it left its old one
    }
    menu().play(Gen2Sfx::SFX_SAVE);
    // moving_ is cleared only after the pause, so the insert cursor stays on screen until then.
    menu().hold(SAVED_FRAMES, [this] {
        moving_.reset();
        land_on_list();
    });
}

// What follows

void BoxMenu::say(const std::string& text, int frames, std::function<void()> then) {
    prompt_ = text;
    menu().redraw();
    menu().hold(frames, std::move(then));
}

void BoxMenu::refuse(const std::string& text, Landing landing) {
    prompt_ = text;
    menu().redraw();
    menu().play(Gen2Sfx::SFX_WRONG, true);
    // The landing waits for the sound to end and then for another 50 frames, in which the text can
    // be read.
    menu().hold_for_sound(
        [this, landing] { menu().hold(LINE_FRAMES, [this, landing] { (this->*landing)(); }); });
}

// Renews the copies that are drawn and closes the submenu; the constructor uses it for the first
// filling. It leaves moving_ alone, so whoever ends a move clears that first.
void BoxMenu::land_on_list() {
    submenu_.reset();
    prompt_ = "Choose a <MRLK>.";
    read_rows();
    info_ = selected() ? std::optional(*selected()) : std::nullopt;
    menu().redraw();
}

void BoxMenu::land_on_top() {
    place_.cursor = place_.scroll = 0;
    land_on_list();
}

// Expects submenu_ to be set still and does not read the rows again, as nothing in the list has
// changed.
void BoxMenu::land_on_submenu() {
    prompt_ = "What's up?";
    menu().redraw();
}

void BoxMenu::land_on_insert() {
    prompt_ = "Move to where?";
    read_rows();
    menu().redraw();
}

// An egg makes no sound.
void BoxMenu::cry(const Gen2SaveMon& mon) {
    if (!mon.is_egg) {
        menu().game().services.sound.play(menu().data().sounds().cry(mon.species));
    }
}

void BoxMenu::advance_frame() {
    follow_stats();
    if (const auto yes = release_ ? release_->advance_frame() : std::nullopt) {
        // Cleared before anything follows, because press() and layers() take the question for open
        // as long as release_ is set.
        release_.reset();
        *yes ? release() : land_on_submenu();
    }
}

} // namespace tavrel
