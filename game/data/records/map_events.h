#pragma once

#include <optional>
#include <vector>

#include "game/core/record.h"
#include "game/data/records/map_place.h"
#include "game/rom/rom_file.h"

/// What stands in a map of the first two generations: where it leads, what it runs, who is there.
/// Script addresses lie in the bank of the map's events. to_record() is for mods.
namespace tavrel {

struct WarpEvent {
    Cell cell;
    /// The warp on which one arrives, counted from 1 in the second generation and from 0 in the
    /// first; BACK leads to where the player came from.
    int destination = 0;
    MapId map{0, 0};
    static constexpr int BACK = 255;
    Record to_record() const;
};

/// Runs when somebody steps on it in one scene of the map.
struct CoordEvent {
    Cell cell;
    int scene = 0, script = 0;
    Record to_record() const;
};

/// A sign, a piece of furniture, a hidden item.
struct BackgroundEvent {
    enum Type { READ, UP, DOWN, RIGHT, LEFT, IF_SET, IF_NOT_SET, ITEM, COPY };
    Cell cell;
    int type = READ; ///< UP to LEFT: only for who looks there; IF_SET to ITEM: `script` is a record
    int script = 0;
    int text = 0; ///< first generation: the number of the map's text
    Record to_record() const;
};

/// Who fights, and what is said.
struct TrainerEvent {
    int event_flag = -1; ///< set once beaten
    int group = 0, id = 0;
    BankedAddress seen_text, win_text, loss_text;
    int after_script = 0;
    Record to_record() const;
};

/// A person, a creature, a thing.
struct ObjectEvent {
    Cell cell;
    int sprite = 0;
    int movement = 1;               ///< see Gen2WorldObject
    int x_radius = 0, y_radius = 0; ///< how far it walks
    int hour_1 = -1, hour_2 = -1;   ///< when it is there
    int palette = 0;
    int object_type = 0; ///< 0 runs a script, 1 item ball, 2 trainer
    int sight_range = 0; ///< in cells
    int script = 0;
    int event_flag = 0; ///< hides it while set; 0 and -1 never do

    // First generation: a text, and perhaps a trainer, a lone creature or an item.
    int text = 0;
    int trainer_class = 0, trainer_number = 0;
    int species = 0, level = 0;
    int item = 0;

    // First generation: its place in the table of objects that come and go.
    int toggle_index = -1;
    bool toggle_on = true; ///< there at the start

    std::optional<TrainerEvent> trainer;
    Record to_record() const;
};

/// First generation: runs when its cell is looked at.
struct HiddenEvent {
    Cell cell;
    Record row; ///< its script and arguments
};

/// First generation: a door, in blocks, that a card opens.
struct CardKeyDoor {
    Cell block_cell;
    int block = 0; ///< of the closed door
    int flag = 0;
};

/// First generation
struct DungeonHole {
    Cell cell;
    int destination = 0; ///< the map below
};

struct MapEvents {
    int bank = 0, address = 0;
    std::vector<WarpEvent> warps;
    std::vector<CoordEvent> coord_events;
    std::vector<BackgroundEvent> bg_events;
    std::vector<ObjectEvent> objects;
    std::vector<HiddenEvent> hidden_events;
    std::vector<CardKeyDoor> card_key;
    std::vector<DungeonHole> dungeon_holes;

    /// Rows that are missing or garbled read as their defaults.
    static MapEvents from_cache(const Record& row);
};

/// The next map over an edge.
struct MapConnection {
    Cell direction;
    MapId map{0, 0};
    int length = 0; ///< of the shared strip, in blocks
    int target_width_blocks = 0;
    int x_offset = 0, y_offset = 0; ///< from a cell of this map to one of the other

    static std::vector<MapConnection> from_cache(const List& rows);
    Record to_record() const;
};

/// What runs when a map is entered.
struct MapScripts {
    struct Scene {
        int id = 0, script = 0;
    };
    struct Callback {
        int type = 0, script = 0;

        // First generation
        int mask = 0;
        Value nodes;
    };

    int bank = 0, address = 0;
    std::vector<Scene> scenes;
    std::vector<Callback> callbacks;

    // First generation
    List entry;  ///< nodes
    List states; ///< rows with "id" and "nodes"

    static MapScripts from_cache(const Record& row);
};

} // namespace tavrel
