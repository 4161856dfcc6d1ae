/*
 * Keeps what the page sees of the cartridges in step with ShelfMotion, which does the geometry.
 * Pointer and key input changes motion_, then place() copies the resulting places into the
 * cartridges, whose signals make the page follow. Time comes in through Shelf::advance(), which
 * turns the ring first and lets each cartridge's own leap go on after it. cartridges_ and motion_
 * have to agree on the count, so build() replaces both together. What the user asks for leaves
 * through the three request signals.
 */
#include "game/launcher/shelf/shelf.h"

#include <algorithm>

#include "game/launcher/look/qt_text.h"
#include "game/launcher/shelf/cartridge_shell.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Hint compares its texts by address, so tell_hints() relies on hints() handing out these same
// pointers each time.
const char* const ACCEPT = "accept";
const char* const MENU = "menu";

} // namespace

// One cartridge.

ShelfCartridge::ShelfCartridge(std::string game_id) : id_(std::move(game_id)) {}

QString ShelfCartridge::title() const {
    return qt(RomRegistry::title_for(id_));
}

bool ShelfCartridge::wide_shell() const {
    return CartridgeShell::of(id_).wide;
}

// The note is taken only together with a change of state, and kept only for a cartridge that wants
// its file again. state_ has to be set first because wants_file() reads it.
void ShelfCartridge::set_state(CacheState state, const std::string& note) {
    if (state != state_) {
        state_ = state;
        note_ = wants_file() ? note : std::string();
        Q_EMIT stateChanged();
    }
}

void ShelfCartridge::set_hovered(bool hovered) {
    if (hovered != hovered_) {
        hovered_ = hovered;
        motion_.set_hovered(hovered);
        Q_EMIT hoveredChanged();
    }
}

void ShelfCartridge::set_place(const CartridgePlace& place) {
    if (place != place_) {
        place_ = place;
        pose_ = motion_.pose(place.area.height);
        Q_EMIT moved();
    }
}

void ShelfCartridge::refresh_art() {
    ++art_;
    Q_EMIT artChanged();
}

void ShelfCartridge::advance(double seconds) {
    if (motion_.advance(seconds)) {
        pose_ = motion_.pose(place_.area.height);
        Q_EMIT moved();
    }
}

// The shelf.

Shelf::Shelf(PlaySound play_sound) : play_sound_(std::move(play_sound)) {}

void Shelf::play(const char* sound) const {
    if (play_sound_) {
        play_sound_(sound);
    }
}

void Shelf::build(const std::vector<std::string>& ids, const std::string& open_on) {
    // The old cartridges are held until the end. A callback such as play_eject()'s looks its
    // cartridge up by id and must find the new shelf, and deleteLater() spares one whose own
    // advance() is still running further up the stack.
    std::vector<std::unique_ptr<ShelfCartridge>> old = std::exchange(cartridges_, {});
    for (const std::string& id : ids) {
        cartridges_.push_back(std::make_unique<ShelfCartridge>(id));
    }
    const auto first = std::ranges::find(ids, open_on);
    motion_ = ShelfMotion(static_cast<int>(ids.size()),
                          first == ids.end() ? 0 : static_cast<int>(first - ids.begin()));
    // A fresh ShelfMotion has no stage, and without one places() is empty and the cartridges would
    // stay hidden.
    motion_.set_stage(stage_);
    place();
    Q_EMIT rebuilt();
    tell_hints();
    for (auto& cartridge : old) {
        cartridge->motion().play(CartridgeMotion::Leap::NONE); // somebody may wait for its end
        cartridge.release()->deleteLater();                    // the page still looks at it
    }
}

void Shelf::set_slot_state(const std::string& id, CacheState state, const std::string& note) {
    if (ShelfCartridge* const shown = cartridge(id)) {
        shown->set_state(state, note);
        tell_hints();
    }
}

void Shelf::set_busy(bool busy) {
    if (busy != busy_) {
        busy_ = busy;
        tell_hints();
    }
}

void Shelf::focus_game(const std::string& id, bool animated) {
    const auto found = std::ranges::find(cartridges_, id, [](const auto& c) { return c->id(); });
    if (found != cartridges_.end()) {
        select(static_cast<int>(found - cartridges_.begin()), animated);
    }
}

ShelfCartridge* Shelf::cartridge(const std::string& id) const {
    const auto found = std::ranges::find(cartridges_, id, [](const auto& c) { return c->id(); });
    return found == cartridges_.end() ? nullptr : found->get();
}

ShelfCartridge* Shelf::selected_cartridge() const {
    return cartridges_.empty() ? nullptr : cartridges_[motion_.selected()].get();
}

std::string Shelf::selected_id() const {
    const ShelfCartridge* const selected = selected_cartridge();
    return selected ? selected->id() : std::string();
}

std::vector<std::pair<const ShelfCartridge*, int>> Shelf::in_sight() const {
    std::vector<std::pair<const ShelfCartridge*, int>> seen;
    for (int i = 0; i < static_cast<int>(cartridges_.size()); ++i) {
        // Rounding serves a turning shelf too: 1.4 places away is still a neighbour, 1.6 is not.
        const int slot = static_cast<int>(std::lround(motion_.distance_to(i)));
        if (std::abs(slot) <= 1) {
            seen.emplace_back(cartridges_[i].get(), slot);
        }
    }
    return seen;
}

std::vector<Shelf::Hint> Shelf::hints() const {
    const ShelfCartridge* const selected = selected_cartridge();
    std::vector<Hint> hints;
    if (busy_ || !selected) {
        return hints;
    }
    // A cartridge that wants its file again gets both hints, to add and for options; an imported
    // one that is not playable gets the options alone.
    if (!selected->imported()) {
        hints.push_back({ACCEPT, "Add cartridge"});
    } else if (RomRegistry::is_playable(selected->id())) {
        hints.push_back({ACCEPT, "Play"});
    }
    if (selected->state() != CacheState::MISSING) {
        hints.push_back({MENU, "Options"});
    }
    return hints;
}

/// The page builds the bar at its foot anew for every change.
void Shelf::tell_hints() {
    if (std::vector<Hint> hints = this->hints(); hints != told_hints_) {
        told_hints_ = std::move(hints);
        Q_EMIT hintsChanged();
    }
}

void Shelf::use(const QString& action) {
    if (action == ACCEPT) {
        press_selected();
    } else if (action == MENU && selected_cartridge()) {
        manage_requested(selected_id());
    }
}

// Leaps.

/// The shelf may still be turning to the selected one.
bool Shelf::is_seen(const ShelfCartridge& cartridge) const {
    return cartridge.shown() || (stage_.width > 0 && &cartridge == selected_cartridge());
}

void Shelf::leap(const std::string& id, CartridgeMotion::Leap leap, const char* sound, Done done) {
    ShelfCartridge* const leaping = cartridge(id);
    if (!leaping || !is_seen(*leaping)) {
        done();
        return;
    }
    play(sound);
    leaping->motion().play(leap, std::move(done));
    leaping->advance(0); // the next picture must not show it at rest
}

void Shelf::play_insert(const std::string& id) {
    // Asks before leap() does, so that an unseen cartridge keeps its state; a seen one is already
    // usable while it leaps.
    if (ShelfCartridge* const inserted = cartridge(id); inserted && is_seen(*inserted)) {
        inserted->set_state(CacheState::USABLE);
        leap(id, CartridgeMotion::Leap::INSERT, "insert", [] {});
    }
}

void Shelf::play_start(const std::string& id, Done done) {
    leap(id, CartridgeMotion::Leap::START, "power", std::move(done));
}

void Shelf::play_eject(const std::string& id, Done done) {
    // The cartridge goes missing only when the leap is over, and before `done` hears of it. If it
    // is not seen, leap() calls this at once, so the state changes all the same. It is looked up
    // again by id because the shelf may have been rebuilt meanwhile.
    leap(id, CartridgeMotion::Leap::EJECT, "eject", [this, id, done = std::move(done)] {
        set_slot_state(id, CacheState::MISSING, {});
        done();
    });
}

// The stage.

void Shelf::set_stage(SizeF size) {
    stage_ = size;
    motion_.set_stage(size);
    place();
    Q_EMIT resized();
}

void Shelf::place() {
    const std::vector<CartridgePlace> places = motion_.places();
    for (std::size_t i = 0; i < cartridges_.size(); ++i) {
        // An empty list means a stage without size: the default place has opacity 0, which hides
        // the cartridge.
        cartridges_[i]->set_place(places.empty() ? CartridgePlace() : places[i]);
    }
}

void Shelf::selected() {
    play("hover");
    tell_hints();
}

void Shelf::select(int index, bool animated) {
    // False for the cartridge that is selected already, so the sound does not repeat. With a
    // slide, the places change only in advance().
    if (motion_.select(index, animated)) {
        place();
        selected();
    }
}

void Shelf::step(int direction) {
    // May go past either end, and ShelfMotion wraps it: from 0 of 5, a step of -1 selects 4.
    select(motion_.selected() + direction, true);
}

void Shelf::press_selected() {
    if (selected_cartridge()) {
        press(motion_.selected());
    }
}

void Shelf::press(int index) {
    // A press beside the middle only turns the shelf; it takes one on the selected cartridge to
    // play or insert.
    if (index != motion_.selected()) {
        select(index, true);
        return;
    }
    const ShelfCartridge& pressed = *cartridges_[index];
    const std::string id = pressed.id();
    (pressed.imported() ? play_requested : insert_requested)(id);
}

void Shelf::grab(PointF at) {
    motion_.grab(at.x);
}

void Shelf::move_pointer(PointF at) {
    if (motion_.grabbed()) {
        motion_.drag(at.x);
        place();
    } else {
        hover(motion_.cartridge_at(at));
    }
}

void Shelf::let_go(PointF at) {
    // Remembered because letting go may select by itself. A tap leaves the selection to press();
    // otherwise a turned shelf is announced here. No place() is needed: settling shifts the scroll
    // by whole turns only, and the slide runs in advance().
    const int before = motion_.selected();
    const std::optional<int> tapped = motion_.let_go(at);
    hover(motion_.cartridge_at(at));
    if (tapped) {
        press(*tapped);
    } else if (motion_.selected() != before) {
        selected();
    }
}

void Shelf::drop() {
    const int before = motion_.selected();
    motion_.drop();
    if (motion_.selected() != before) {
        selected();
    }
}

void Shelf::leave() {
    hover(std::nullopt);
}

void Shelf::hover(std::optional<int> index) {
    for (int i = 0; i < static_cast<int>(cartridges_.size()); ++i) {
        cartridges_[i]->set_hovered(i == index);
    }
}

void Shelf::advance(double seconds) {
    if (motion_.advance(seconds)) {
        place();
    }
    for (std::size_t i = 0; i < cartridges_.size(); ++i) { // a leap's end may build a new shelf
        cartridges_[i]->advance(seconds);
    }
}

// For the page.

QList<QObject*> Shelf::cartridge_list() const {
    // Lends the pointers: the shelf stays their owner, and after a rebuild an older list holds
    // cartridges due for deletion.
    QList<QObject*> list;
    for (const auto& cartridge : cartridges_) {
        list << cartridge.get();
    }
    return list;
}

QVariantList Shelf::hint_list() const {
    QVariantList list;
    for (const Hint& hint : hints()) {
        list << QVariantMap{{"action", hint.action}, {"label", hint.label}};
    }
    return list;
}

} // namespace tavrel
