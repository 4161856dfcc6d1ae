/*
 * Opens the creature index in the form that fits the cartridge's generation and runs what both
 * forms share: waiting for a sound, keeping the drawn frame and lowering the volume. A frame
 * either polls the sound that is waited for or goes to the subclass's step(), never both. Drawing
 * is put off until show(), which keeps the result until redraw() drops it.
 */
#include "game/world/index/index_screen.h"

#include <utility>

#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/index/gen1_index_screen.h"
#include "game/world/index/gen2_index_screen.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

/// With the cursor on a species, or only its entry. The first generation's list begins at the top.
std::unique_ptr<IndexScreen> make(const Services& services, const GameData& data,
                                  Gen2WorldState& state, int species, bool entry_only) {
    return data.generation() == RomRegistry::GEN1
               ? Gen1IndexScreen::make(services, data, state, entry_only ? species : 0)
               : Gen2IndexScreen::make(services, data, state, species, entry_only);
}

} // namespace

std::unique_ptr<IndexScreen> IndexScreen::open(const Services& services, const GameData& data,
                                               Gen2WorldState& state, int last) {
    auto screen = make(services, data, state, last, false);
    // begin() is virtual, so it runs on the finished object; from the constructor the subclass's
    // version would not be reached.
    if (screen) {
        screen->begin();
    }
    return screen;
}

std::unique_ptr<IndexScreen> IndexScreen::open_entry(const Services& services, const GameData& data,
                                                     Gen2WorldState& state, int species,
                                                     bool whole) {
    auto screen = make(services, data, state, species, true);
    // The index may have put its cursor elsewhere than asked. Such a screen is dropped here,
    // before begin() has run.
    if (!screen || species <= 0 || screen->index_.species() != species) {
        return nullptr;
    }
    // Set ahead of begin(), which can then already read it.
    screen->whole_ = whole;
    screen->begin();
    return screen;
}

IndexScreen::IndexScreen(const Services& services, const GameData& data, Gen2WorldState& state,
                         int last, bool entry_only)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      state_(state),
      index_(data, state, state.values().last_dex_mode, last),
      entry_only_(entry_only) {}

IndexScreen::~IndexScreen() {
    play_quietly(false);
}

void IndexScreen::advance_frame() {
    if (watch_) {
        look_for_silence();
    } else {
        step();
    }
}

void IndexScreen::show(ScreenHost& host) {
    if (!shown_) {
        shown_ = draw();
    }
    for (const Layer& layer : shown_->layers) {
        host.display(layer);
    }
}

void IndexScreen::after_sound(std::function<void()> then) {
    // A new wait replaces an earlier one. If nothing is left to wait for, `then` already runs
    // inside this call.
    watch_.emplace();
    then_ = std::move(then);
    look_for_silence();
}

void IndexScreen::look_for_silence() {
    if (!services_.sound.still_waiting(*watch_)) {
        // The watch is cleared and the callback moved out before it runs, so that it can call
        // after_sound() itself without its new wait being wiped.
        watch_.reset();
        std::exchange(then_, {})();
    }
}

void IndexScreen::play(int effect) {
    services_.sound.play(data_.sounds().effect(effect));
}

void IndexScreen::cry() {
    services_.sound.play(data_.sounds().cry(index_.species()));
}

void IndexScreen::play_quietly(bool quiet) {
    // Only a change reaches the sound port, so the destructor's call does nothing unless the
    // volume is still held low.
    if (quiet != quiet_) {
        quiet_ = quiet;
        services_.sound.hold_low_volume(quiet);
    }
}

} // namespace tavrel
