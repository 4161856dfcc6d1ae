/*
 * Records of what really happened when the overworld applied a script's events, including what
 * could not be done. They have the same shape as the events, a NAME and a fields visitor, so both
 * can stand in one result. Unlike the warps that scripts request, maps and cells are visited here
 * as whole values under one key each. Failures are replies too and carry a reason as text where
 * there is one to give.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/core/record.h"
#include "game/data/records/map_place.h"

/// What came of a script's events: the overworld adds these to a result when it has applied it.
namespace tavrel::events {

// Sent with taken false as well, which tells a check without a warp from no check at all.
struct WarpCheck {
    static constexpr std::string_view NAME = "warp_check";
    bool taken = false;
    static void fields(auto& self, auto&& field) { field("taken", self.taken); }
};

/// The player arrived somewhere else.
struct Warped {
    // The key is shorter than the type's name and differs from warp_requested, which is only the
    // wish.
    static constexpr std::string_view NAME = "warp";
    MapId from_map;
    Cell from_cell;
    MapId to_map;
    Cell to_cell;
    static void fields(auto& self, auto&& field) {
        field("from_map", self.from_map), field("from_cell", self.from_cell),
            field("to_map", self.to_map), field("to_cell", self.to_cell);
    }
};

// Tells the cell as well as the map, where MapRefreshed gives the map alone.
struct MapReloaded {
    static constexpr std::string_view NAME = "reload_map";
    MapId map;
    Cell cell;
    static void fields(auto& self, auto&& field) {
        field("map", self.map), field("cell", self.cell);
    }
};

struct MapRefreshed {
    static constexpr std::string_view NAME = "map_refreshed";
    MapId map;
    static void fields(auto& self, auto&& field) { field("map", self.map); }
};

// The reason is free text for the reader; it has no fixed set of values here.
struct MapChangeFailed {
    static constexpr std::string_view NAME = "map_change_failed";
    std::string reason;
    static void fields(auto& self, auto&& field) { field("reason", self.reason); }
};

struct ObjectChangeFailed {
    static constexpr std::string_view NAME = "object_change_failed";
    std::string reason;
    static void fields(auto& self, auto&& field) { field("reason", self.reason); }
};

// Supplies the cell that ObjectWritePosition leaves out, as it is known only when the event is
// applied.
struct ObjectPositionWritten {
    static constexpr std::string_view NAME = "object_position_written";
    int object_index = 0;
    Cell cell;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("cell", self.cell);
    }
};

// Has no reason and does not say which sprite was meant.
struct VariableSpriteChangeFailed {
    static constexpr std::string_view NAME = "variable_sprite_change_failed";
    static void fields(auto&, auto&&) {}
};

/// For the three below, object -1 is the player.
struct MovementBlocked {
    static constexpr std::string_view NAME = "movement_blocked";
    // The default 0 is an object, not the player, so the sender has to write -1 for him.
    int object_index = 0;
    Cell cell;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("cell", self.cell);
    }
};

// Differs from MovementBlocked in giving a reason instead of a cell.
struct MovementFailed {
    static constexpr std::string_view NAME = "movement_failed";
    int object_index = 0;
    std::string reason;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("reason", self.reason);
    }
};

// A single step of a movement, handed on as an open Record for others to carry out.
struct MovementCommand {
    static constexpr std::string_view NAME = "movement_command_requested";
    int object_index = 0;
    Record command;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("command", self.command);
    }
};

// Concerns the whole screen and so names no object; source tells what caused it.
struct ScreenShake {
    static constexpr std::string_view NAME = "screen_shake_requested";
    int strength = 0;
    std::string source;
    static void fields(auto& self, auto&& field) {
        field("strength", self.strength), field("source", self.source);
    }
};

// Object and cell are both given, so the effect can be drawn at its place without looking the
// object up. The length is in frames.
struct TreeShake {
    static constexpr std::string_view NAME = "tree_shake_requested";
    int object_index = 0;
    Cell cell;
    int frames = 0;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("cell", self.cell),
            field("frames", self.frames);
    }
};

// Like TreeShake, but without a length, which is left to whoever shows it.
struct RockSmashEffect {
    static constexpr std::string_view NAME = "rock_smash_effect_requested";
    int object_index = 0;
    Cell cell;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("cell", self.cell);
    }
};

} // namespace tavrel::events
