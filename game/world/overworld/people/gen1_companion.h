#pragma once

#include <functional>
#include <string_view>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/data/records/map_place.h"

namespace tavrel {

class Random;
struct Gen1ZumbrelRecord;

/// Where the companion appears on a map, seen from the player. Saved games hold these numbers;
/// any other means: to his right.
enum CompanionSpawn {
    SPAWN_ON_PLAYER = 0,
    SPAWN_RIGHT = 1,
    SPAWN_BEHIND = 2,
    SPAWN_ON_PLAYER_DOWN = 3,
    SPAWN_BELOW = 4,
    SPAWN_ABOVE = 5,
    SPAWN_LEFT = 6,
    SPAWN_IN_FRONT = 7,
};

/// How the companion sees the player.
struct CompanionView {
    Cell cell;            ///< that the player stands on or is leaving
    int facing = 0;       ///< as drawn, times 4
    int walk_counter = 0; ///< passes left of a step that has begun to move
    Point step_pixels;    ///< that he has moved since then
    bool riding = false;  ///< not on foot
    bool biking = false;
    bool font_loaded = false; ///< the map stands still, as behind a text box
    bool spinning = false;
    bool ledge = false; ///< in the middle of a hop
    int player_image = 0;
    bool operator==(const CompanionView&) const = default;
};

/// The creature that walks behind the player in the third first-generation edition. The overworld
/// tells it what happens; it decides by itself where it goes and how it feels.
class Gen1Companion {
public:
    static constexpr int COLLISION_PASSES = 8;

    virtual ~Gen1Companion() = default;

    // The player's steps
    virtual void on_player_step(Cell direction, bool hop, bool rides) = 0;
    virtual void on_player_step_landed() = 0;
    virtual void on_surf_ended() = 0;
    virtual void set_collision_counter(int passes) = 0; ///< for which it blocks nobody
    virtual bool stands_in_front(Cell player, Cell direction) const = 0;
    virtual bool blocks_step(bool b_held) = 0;

    // Changes of map
    virtual void on_warp(bool from_outside, bool to_last_map, int destination, int map_left,
                         int player_facing) = 0;
    virtual void on_connection(Cell shift) = 0; ///< the cells by which the map moved under it
    virtual void schedule_after_map_load(const CompanionView& view) = 0;
    virtual void reset_step_counter() = 0;
    virtual void set_hidden(bool hidden) = 0;
    virtual void set_spawn(CompanionSpawn spawn) = 0;

    // Passes and frames
    virtual bool movement_running() const = 0; ///< a script moves it
    virtual void advance_movement(const CompanionView& view) = 0;
    virtual bool advance(const CompanionView& view, Random& random) = 0; ///< it looks different now
    virtual int take_movement_overrun() = 0;
    virtual bool tick_emote() = 0; ///< an emote ended

    /// Tells it where grass grows on the map.
    using GrassReader = std::function<bool(Cell)>;
    virtual void set_grass_reader(GrassReader /*grows_at*/) {}

    // What scripts want of it
    /// "following", "drawing", "spawn_state", "schedule_spawn", "emote", "turn_away" or "face".
    virtual void act(std::string_view /*what*/, int /*value*/, const CompanionView& /*view*/) {}
    virtual void start_movement(const Bytes& /*script*/, bool /*refresh*/) {}
    virtual int facing_toward(Cell /*player*/) const { return 0; } ///< times 4
    virtual void face_player() {}

    // Feelings
    virtual void set_party(bool alive, bool surfing, bool ailing, bool asleep) = 0;
    virtual void modify_happiness(int kind, bool of_starter) = 0;
    virtual void set_mood(std::string_view kind) = 0;
    virtual void raise_mood_after_battle() = 0;
    virtual void count_step(bool coin) = 0;

    // What is seen of it
    virtual Cell cell() const = 0;
    virtual Point pixel() const = 0; ///< on the map
    virtual int facing() const = 0;
    virtual int frame() const = 0;
    virtual bool following() const = 0;
    virtual bool visible() const = 0;
    virtual bool is_next_to(Cell cell) const = 0; ///< or on it
    virtual Cell grass_cell() const = 0;
    virtual bool in_grass() const { return false; }
    virtual int emote() const = 0;  ///< -1 for none
    virtual int height() const = 0; ///< pixels above the ground
    virtual bool shadow() const = 0;

    virtual Gen1ZumbrelRecord stored() const = 0;
    virtual void restore(const Gen1ZumbrelRecord& stored) = 0;
};

} // namespace tavrel
