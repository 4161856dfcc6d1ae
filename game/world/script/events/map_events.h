/*
 * Records by which a script asks for changes to the map, the player's place and the course of the
 * bug contest. A script only states the wish; the overworld applies it and may add replies of its
 * own. Events with a bank and an address point at data in the cartridge instead of carrying it.
 * Maps are written as two flat keys, map_group and map_number, so readers of these events must not
 * look for a nested map.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/records/map_place.h"

/// What scripts do to the map and to the way through the world.
namespace tavrel::events {

/// Coordinates as scripts give them: in cells, though the whole block changes.
struct MapBlockChanged {
    // The key of the event for its readers; it stays the same even if the type is renamed.
    static constexpr std::string_view NAME = "map_block_changed";
    int x = 0, y = 0, block = 0;
    static void fields(auto& self, auto&& field) {
        field("x", self.x), field("y", self.y), field("block", self.block);
    }
};

/// All blocks of the map are taken from this place in the cartridge.
struct MapBlocks {
    static constexpr std::string_view NAME = "map_blocks_requested";
    int bank = 0, address = 0;
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address);
    }
};

// Carries no map, so it can only mean the one the player is on.
struct MapReload {
    static constexpr std::string_view NAME = "map_reload_requested";
    static void fields(auto&, auto&&) {}
};

// Kept apart from MapReload by its name alone, as neither has any fields.
struct MapRefresh {
    static constexpr std::string_view NAME = "map_refresh_requested";
    static void fields(auto&, auto&&) {}
};

/// The warp under the player is taken by the next MapEntryMethod, or at the end of the script.
struct WarpCheckRequested {
    static constexpr std::string_view NAME = "warp_check_requested";
    static void fields(auto&, auto&&) {}
};

// Also takes a warp that an earlier WarpCheckRequested has left waiting, so the order of the two
// matters.
struct MapEntryMethod {
    static constexpr std::string_view NAME = "map_entry_method_requested";
    int method = 0;
    static void fields(auto& self, auto&& field) { field("method", self.method); }
};

/// Where a script sends the player.
struct ScriptWarp {
    // Has no NAME because it is no event itself; WarpRequested carries it as a nested value.
    MapId map;
    Cell cell;
    int facing = -1; ///< -1: as before
    static void fields(auto& self, auto&& field) {
        // Map and cell are taken apart into five flat keys together with the facing.
        field("map_group", self.map.group), field("map_number", self.map.number);
        field("x", self.cell.x), field("y", self.cell.y), field("facing", self.facing);
    }
};

/// The player goes there at once.
struct WarpRequested {
    static constexpr std::string_view NAME = "warp_requested";
    ScriptWarp warp;
    static void fields(auto& self, auto&& field) { field("warp", self.warp); }
};

// Names a warp by its number on a map, where ScriptWarp gives a cell.
struct BackupWarpChanged {
    static constexpr std::string_view NAME = "backup_warp_changed";
    int warp = 0;
    MapId map;
    static void fields(auto& self, auto&& field) {
        field("warp", self.warp), field("map_group", self.map.group),
            field("map_number", self.map.number);
    }
};

// Only the map is kept; the cell has to be found by whoever uses it.
struct BlackoutDestinationChanged {
    static constexpr std::string_view NAME = "blackout_destination_changed";
    MapId map;
    static void fields(auto& self, auto&& field) {
        field("map_group", self.map.group), field("map_number", self.map.number);
    }
};

// Gives no destination, only the number of the special that asked; the receiver has to know the
// spawn point.
struct WarpToSpawnPoint {
    static constexpr std::string_view NAME = "warp_to_spawn_point";
    int special = 0;
    static void fields(auto& self, auto&& field) { field("special", self.special); }
};

// The entry is given by its place in the cartridge, while CommandQueueDeleted names it by type.
struct CommandQueueWritten {
    static constexpr std::string_view NAME = "command_queue_written";
    int bank = 0, address = 0;
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address);
    }
};

struct CommandQueueDeleted {
    static constexpr std::string_view NAME = "command_queue_deleted";
    int queue_type = 0;
    static void fields(auto& self, auto&& field) { field("queue_type", self.queue_type); }
};

// False by default, so switching encounters on has to be said outright.
struct WildEncountersChanged {
    static constexpr std::string_view NAME = "wild_encounters_changed";
    bool enabled = false;
    static void fields(auto& self, auto&& field) { field("enabled", self.enabled); }
};

/// Buttons are pressed as the cartridge's list at this place says.
struct AutoInput {
    static constexpr std::string_view NAME = "auto_input_requested";
    int bank = 0, address = 0;
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address);
    }
};

// The event owns the name, so later changes to the script's text buffers do not touch it.
struct RivalNameChanged {
    static constexpr std::string_view NAME = "rival_name_changed";
    std::string name;
    static void fields(auto& self, auto&& field) { field("name", self.name); }
};

/// The player said yes: the move is used now.
struct FieldMoveConfirmed {
    static constexpr std::string_view NAME = "field_move_confirmed";
    // A slot of -1 means that no party member was named; 0 would be a real slot.
    int move = 0, slot = -1;
    static void fields(auto& self, auto&& field) {
        field("move", self.move), field("slot", self.slot);
    }
};

struct BugContestStarted {
    static constexpr std::string_view NAME = "bug_contest_started";
    int special = 0;
    static void fields(auto& self, auto&& field) { field("special", self.special); }
};

// Lists those who do not take part, so an empty list means that nobody has withdrawn.
struct BugContestantsSelected {
    static constexpr std::string_view NAME = "bug_contestants_selected";
    int special = 0;
    std::vector<int> withdrawn;
    static void fields(auto& self, auto&& field) {
        field("special", self.special), field("withdrawn", self.withdrawn);
    }
};

// Only the second species is told. The creatures themselves are not in the event, and
// ContestMonsReturned does not carry them either.
struct ContestMonsDroppedOff {
    static constexpr std::string_view NAME = "contest_mons_dropped_off";
    int special = 0, second_species = 0;
    static void fields(auto& self, auto&& field) {
        field("special", self.special), field("second_species", self.second_species);
    }
};

struct ContestMonsReturned {
    static constexpr std::string_view NAME = "contest_mons_returned";
    int special = 0;
    static void fields(auto& self, auto&& field) { field("special", self.special); }
};

/// One of the three best of the contest.
struct ContestPlacing {
    int id = 0; ///< 1 is the player
    int species = 0, score = 0;
    static void fields(auto& self, auto&& field) {
        field("id", self.id), field("species", self.species), field("score", self.score);
    }
};

// The result of the judging. The player's place and score stand beside the placings because the
// list holds only the best three and he may not be among them.
struct BugContestJudged {
    static constexpr std::string_view NAME = "bug_contest_judged";
    int special = 0;
    // The player is found here by id 1, not by his position in the list.
    std::vector<ContestPlacing> placings;
    int player_place = 0, score = 0;
    static void fields(auto& self, auto&& field) {
        field("special", self.special), field("placings", self.placings),
            field("player_place", self.player_place), field("score", self.score);
    }
};

} // namespace tavrel::events
