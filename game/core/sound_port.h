#pragma once

#include <cstdint>
#include <optional>

#include "game/core/record.h"

namespace tavrel {

class GameData;

/// What a wait for a sound remembers between two polls. Start each wait with a new one.
struct SoundWatch {
    std::optional<std::int64_t> since; ///< driver frame of the first poll
    std::int64_t rendered = -1;        ///< driver frame of the last poll
    int still = 0;                     ///< polls in a row that saw no new driver frame
};

/// What text boxes, scripts and the world ask of the sound. The audio player implements it;
/// without sound SilentPort stands in.
class SoundPort {
public:
    virtual ~SoundPort() = default;

    /// Starts a sound record by kind of request ("music", "sfx", "cry", ...).
    virtual Record play_record(const Record& record, std::string_view kind, const GameData* data,
                               bool restart = false) = 0;

    /// Plays a sound mark of a text: an effect, or the cry of a species.
    virtual void play_text_sound(int id, bool cry, const GameData* data) = 0;

    /// Whether the effect (or the music) that is being waited for still sounds. Poll once a frame.
    virtual bool still_waiting(SoundWatch& watch, bool music = false) = 0;

    /// Lowers the whole sound while something is said over it.
    virtual void hold_low_volume(bool low) = 0;
};

class SilentPort : public SoundPort {
public:
    Record play_record(const Record&, std::string_view, const GameData*, bool) override {
        return Record{{"ok", true}, {"played", false}};
    }
    void play_text_sound(int, bool, const GameData*) override {}
    bool still_waiting(SoundWatch&, bool) override { return false; }
    void hold_low_volume(bool) override {}
};

} // namespace tavrel
