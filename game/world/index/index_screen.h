#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "game/core/services.h"
#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/world/index/creature_index.h"

namespace tavrel {

/// The creature index as the player reads it.
///
///     if (auto index = IndexScreen::open(services, data, state, last)) {
///         index->show_nests = [this](int species) { return open_nests(species); };
///         overlays.open(std::move(index));
///     }
class IndexScreen : public HandheldScreen {
public:
    /// The whole index, with the cursor on the species that was looked at last. Null where the
    /// cartridge lacks it.
    static std::unique_ptr<IndexScreen> open(const Services& services, const GameData& data,
                                             Gen2WorldState& state, int last = 0);

    /// The entry of one species, which closes when it is read. In the first generation it can be
    /// told whole before anybody has caught one.
    static std::unique_ptr<IndexScreen> open_entry(const Services& services, const GameData& data,
                                                   Gen2WorldState& state, int species,
                                                   bool whole = false);

    ~IndexScreen() override;

    Signal<> closed;
    Signal<bool> printing; ///< the printer's music is to play; then the map's again

    /// Lays the map of a species' nests over this screen; false if there is none. Whoever shows it
    /// tells when it is gone.
    std::function<bool(int species)> show_nests;
    virtual void nests_closed() = 0;

    int last_species() const { return index_.last(); } ///< to open with next time

    /// Shows no cursors: somebody only looks.
    bool read_only = false;

    void advance_frame() override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "creature index"; }

protected:
    IndexScreen(const Services& services, const GameData& data, Gen2WorldState& state, int last,
                bool entry_only);

    virtual void begin() = 0;
    virtual void step() {} ///< a frame in which no sound is waited for
    virtual ScreenFrame draw() const = 0;

    void redraw() { shown_.reset(); }

    /// Takes no buttons until the sound that was just asked for has ended.
    void after_sound(std::function<void()> then);
    bool waits_for_sound() const { return watch_.has_value(); }

    void play(int effect);
    void cry(); ///< of the species under the cursor
    void play_quietly(bool quiet);

    const Services services_; ///< its own: it may outlive by a frame who has opened it
    const GameData& data_;
    Gen2WorldState& state_;
    CreatureIndex index_;
    const bool entry_only_;
    bool whole_ = false; ///< caught or not
    int page_ = 0;       ///< of the open entry

private:
    void look_for_silence();

    std::optional<SoundWatch> watch_;
    std::function<void()> then_;
    bool quiet_ = false;
    std::optional<ScreenFrame> shown_;
};

} // namespace tavrel
