#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/data/records/gen2_world_sprite.h"
#include "game/data/records/movement_mode.h"
#include "game/world/state/warp_point.h"
#include "game/world/state/world_records.h"
#include "game/world/state/world_state.h"

namespace tavrel {

/// How the creature feels that walks along in the third edition of the first generation.
struct Gen1ZumbrelRecord {
    static constexpr int HAPPINESS_START = 90, MOOD_START = 128;
    static constexpr int FLAG_NOT_FOLLOWING = 2, FLAG_NO_DRAW = 8;
    static constexpr int KEPT_FLAGS = FLAG_NOT_FOLLOWING | FLAG_NO_DRAW;

    Clamped<0, 255> happiness{HAPPINESS_START}, mood{MOOD_START};
    int emotion_modifier = 0;
    int flags = 0;
    int spawn_state = 0; ///< 0: where the player stands

    /// Where it stays while it doesn't follow. Older files don't know.
    struct Waiting {
        MapId map;
        Cell cell;
        int facing = FACING_DOWN;

        static void fields(auto& self, auto&& field) {
            field("map", self.map);
            field("cell", self.cell);
            field("facing", self.facing);
        }
        bool operator==(const Waiting&) const = default;
    };
    std::optional<Waiting> waits;

    Record to_record() const;
    static Gen1ZumbrelRecord from_record(const Value& stored);
    bool operator==(const Gen1ZumbrelRecord&) const = default;
};

/// What has become of one of a map's people or things since the player came: where it stands, where
/// it looks, how it is drawn, and whether a script has shown or hidden it.
struct SavedObject {
    MapId map; ///< the editor may have moved the player to another one since
    int index = -1;
    std::optional<Cell> cell;
    std::optional<int> facing, sprite;
    std::optional<bool> shown;

    static void fields(auto& self, auto&& field) {
        field("map", self.map), field("index", self.index), field("cell", self.cell);
        field("facing", self.facing), field("sprite", self.sprite), field("shown", self.shown);
    }
    Record to_record() const;
    static SavedObject from_record(const Value& stored);
    bool operator==(const SavedObject&) const = default;
};

/// Who walked behind whom on a map; -1 stands for the player.
struct SavedFollow {
    MapId map; ///< the editor may have moved the player to another one since
    int follower = 0, leader = 0;
    bool exact = true;

    static void fields(auto& self, auto&& field) {
        field("map", self.map), field("follower", self.follower);
        field("leader", self.leader), field("exact", self.exact);
    }
    bool operator==(const SavedFollow&) const = default;
};

/// Where a saved game goes on: the player's place and everything that the world remembers.
///
/// A plain value. The overworld fills one when the game is saved and opens from one when it goes
/// on; what happens to one later never reaches the other. Reading keeps numbers that make no sense:
/// the save validator refuses them.
struct Gen2WorldSnapshot {
    static constexpr int FORMAT_VERSION = 1;

    /// Which ending was seen last, and so where the next game begins.
    enum SpawnAfter { SPAWN_AFTER_NONE, SPAWN_AFTER_SCALORN, SPAWN_AFTER_TARSEL };

    int format_version = FORMAT_VERSION;
    MapId map_id; ///< in the first generation of group 0
    Cell player_cell;
    int player_facing = FACING_DOWN;
    MovementMode movement_mode = MovementMode::WALK;
    bool movement_mode_valid = true; ///< false if the file held none that exists
    int player_sprite_number = Gen2WorldSprite::SPRITE_PLAYER;

    int world_day = 0; ///< of the week
    int world_hour = 6, world_minute = 0;
    int world_cur_day = 0; ///< runs on, 0 to 139
    bool dst_enabled = false;
    double world_clock_stamp = 0.0; ///< when that minute began, in seconds since 1970; 0: unknown

    std::int64_t random_seed = 0; ///< 32 bits
    Natural frame_number;

    std::vector<SavedObject> objects;  ///< of the map; older saves have none
    std::optional<SavedFollow> follow; ///< nor do they know of this

    MapId last_spawn_map;                 ///< to which whoever faints returns
    std::optional<WarpPoint> dig_warp;    ///< out of the cave
    std::optional<WarpPoint> backup_warp; ///< second generation: of warps that lead back
    Clamped<SPAWN_AFTER_NONE, SPAWN_AFTER_TARSEL> spawn_after_champion;

    // First generation.

    int gen1_last_map = 0; ///< the last one under the open sky
    int gen1_last_blackout_map = 0;
    Natural gen1_map_pal_offset; ///< of dark caves
    std::string rival_name;
    std::optional<Gen1Fossil> gen1_fossil;
    std::optional<WarpPoint> gen1_lift; ///< in a lift: where its door leads
    std::optional<Gen1Aftermath> gen1_aftermath;
    std::optional<Gen1ZumbrelRecord> gen1_zumbrel;

    Gen2WorldState world_state;

    /// The place to which the ending leads, as the cartridge numbers its places; -1 for none.
    int continue_spawn_index() const;

    Record to_record() const;
    static Gen2WorldSnapshot from_record(const Value& stored);
};

} // namespace tavrel
