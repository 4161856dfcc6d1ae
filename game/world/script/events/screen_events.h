#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"

/// What scripts show and play without waiting for an answer.
namespace tavrel::events {

/// A sound of a presentation, played once its frame has come and, if it waits, the one before it
/// has ended.
struct ScheduledSound {
    enum class Kind {
        SOUND,
        MUSIC,
        MAP_MUSIC,
        CRY,  ///< of a species
        FADE, ///< the music ends, over so many frames
        GEN1_SOUND,
        GEN1_MUSIC,
        ALTERNATE_MUSIC, ///< of the first generation, by its routine
        COMPANION_CLIP
    };
    int frame = 0;
    Kind kind = Kind::SOUND;
    int index = 0;
    int bank = -1; ///< GEN1_MUSIC
    std::string routine;
    bool wait = false, music = false; ///< what has to end before: an effect, or the music
    bool operator==(const ScheduledSound&) const = default;
    static void fields(auto& self, auto&& field) {
        field("frame", self.frame), field("kind", self.kind), field("index", self.index),
            field("bank", self.bank), field("routine", self.routine), field("wait", self.wait),
            field("music", self.music);
    }
};
std::span<const std::string_view> enum_names(ScheduledSound::Kind);

enum class Show {
    NOTHING,
    PALETTE_FADE,
    HEAL_MACHINE,
    PROF_HOLLICKS_PC,
    THYRWEN_SHRINE,
    // First generation
    COMPANION_PICTURE,
    SONG,
    BOULDER_DUST,
    CUT,
    ELEVATOR_SHAKE,
    SHIP_LEAVES
};
std::span<const std::string_view> enum_names(Show);

struct Presentation {
    static constexpr std::string_view NAME = "presentation_special_applied";
    int special = 0;
    Show kind = Show::NOTHING;
    std::vector<int> orders;
    int step_frames = 0;
    bool white_fill = false;
    int machine_type = 0, balls = 0;
    int index = 0;      ///< COMPANION_PICTURE: its script
    int object = -1;    ///< SONG: who sings
    int facing = 0;     ///< BOULDER_DUST and CUT: the player's
    bool grass = false; ///< CUT: no tree
    std::vector<ScheduledSound> sounds;
    static void fields(auto& self, auto&& field) {
        field("special", self.special), field("kind", self.kind), field("orders", self.orders),
            field("step_frames", self.step_frames), field("white_fill", self.white_fill),
            field("machine_type", self.machine_type), field("balls", self.balls),
            field("index", self.index), field("object", self.object), field("facing", self.facing),
            field("grass", self.grass), field("sounds", self.sounds);
    }
};

struct MirelkPicture {
    static constexpr std::string_view NAME = "mirelk_picture_requested";
    int mirelk = 0;
    std::string special; ///< a picture of the first generation that belongs to no species
    static void fields(auto& self, auto&& field) {
        field("mirelk", self.mirelk), field("special", self.special);
    }
};

struct MirelkPictureClosed {
    static constexpr std::string_view NAME = "mirelk_picture_closed";
    static void fields(auto&, auto&&) {}
};

enum class MoneyWindow { COIN_CASE, MONEY_AND_COINS, MONEY_TOP_RIGHT, GAME_CORNER };
std::span<const std::string_view> enum_names(MoneyWindow);

struct MoneyWindowOpened {
    static constexpr std::string_view NAME = "money_window_opened";
    MoneyWindow kind = MoneyWindow::COIN_CASE;
    int money = 0, coins = 0;
    static void fields(auto& self, auto&& field) {
        field("kind", self.kind), field("money", self.money), field("coins", self.coins);
    }
};

struct HallOfFame {
    static constexpr std::string_view NAME = "hall_of_fame_requested";
    static void fields(auto&, auto&&) {}
};

struct Credits {
    static constexpr std::string_view NAME = "credits_requested";
    static void fields(auto&, auto&&) {}
};

struct SoftReset {
    static constexpr std::string_view NAME = "soft_reset_requested";
    static void fields(auto&, auto&&) {}
};

/// The object takes the sprite of the trainer who waits in the battle tower.
struct BattleTowerOpponent {
    static constexpr std::string_view NAME = "battle_tower_opponent_loaded";
    int object = 0, sprite = 0, trainer = 0, trainer_class = 0;
    std::string name;
    static void fields(auto& self, auto&& field) {
        field("object", self.object), field("sprite", self.sprite), field("trainer", self.trainer),
            field("trainer_class", self.trainer_class), field("name", self.name);
    }
};

/// The map's music goes on where it is when the map is loaded next.
struct MapMusicRestartDisabled {
    static constexpr std::string_view NAME = "map_music_restart_disabled";
    static void fields(auto&, auto&&) {}
};

struct MusicFadeout {
    static constexpr std::string_view NAME = "music_fadeout_requested";
    int special = 0;
    static void fields(auto& self, auto&& field) { field("special", self.special); }
};

struct ScriptTiming {
    static constexpr std::string_view NAME = "script_timing_requested";
    std::string kind;
    int value = 0, frames = 0;
    static void fields(auto& self, auto&& field) {
        field("kind", self.kind), field("value", self.value), field("frames", self.frames);
    }
};

struct DecorationsApplied {
    static constexpr std::string_view NAME = "decoration_callback_applied";
    int special = 0;
    std::string kind;
    Record shown;
    static void fields(auto& self, auto&& field) {
        field("special", self.special), field("kind", self.kind), field("shown", self.shown);
    }
};

} // namespace tavrel::events
