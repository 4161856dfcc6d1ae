#pragma once

#include <optional>
#include <vector>

#include "game/data/records/map_place.h"

namespace tavrel {

struct BackgroundEvent;
struct Gen2WorldMap;
struct Overworld;
struct ScriptRequest;
struct WarpEvent;

/// Which of a map's events count on a cell, and the scripts that they ask for.

/// An event by its place in the map's list of its kind.
struct EventPlace {
    enum Kind { WARP, COORD, SIGN, OBJECT } kind = WARP;
    int index = 0;
    bool operator==(const EventPlace&) const = default;
};

/// All that the cartridge put on a cell: warps, steps, signs, then objects.
std::vector<EventPlace> events_at(const Gen2WorldMap& map, Cell cell);

/// Those that count now: in this scene of the map, with these flags, and the objects where they
/// stand.
std::vector<EventPlace> active_events_at(const Overworld& world, Cell cell);

/// The warp on a cell, and its number counted from 1; null and 0 for none.
const WarpEvent* warp_at(const Overworld& world, Cell cell);
int warp_index_at(const Overworld& world, Cell cell);

/// What an event runs; nothing for warps and for whatever has no script now.
std::optional<ScriptRequest> request_for_event(const Overworld& world, EventPlace event);

/// What a trainer says: before his battle or after it. Nothing for other objects.
std::optional<ScriptRequest> trainer_request(const Overworld& world, int object_index);

/// An item that lies about unseen, and the flag that says it was taken.
struct HiddenItem {
    int flag = 0, item = 0;
    bool operator==(const HiddenItem&) const = default;
};
std::optional<HiddenItem> hidden_item(const Overworld& world, int sign_index);

/// The script that a sign runs now, 0 for none.
int script_of_sign(const Overworld& world, int sign_index);

/// Whether a sign answers somebody who looks this way.
bool sign_answers(const BackgroundEvent& sign, int facing);

// Scripts that no list of the map holds

/// A piece of furniture, and the question whether to use a field move on the faced cell.
std::optional<ScriptRequest> tile_collision_request(const Overworld& world, Cell cell);
std::optional<ScriptRequest> field_move_prompt_request(const Overworld& world, Cell cell);

/// The errand of the BC BALL, in the first two editions of the second generation.
std::optional<ScriptRequest> bc_ball_request(const Overworld& world, Cell cell, bool stepped);

// What a map runs when it is entered

/// Puts the callbacks of a type in line; -1 for all.
void queue_map_callbacks(Overworld& world, int type = -1);

/// Runs the callbacks of a type at once, -1 for all; one that wants to wait is given up.
inline constexpr int MAPCALLBACK_TILES = 1;
void run_map_callbacks_now(Overworld& world, int type = -1);

/// Puts the script of the map's scene in line; false if it has none.
bool queue_map_scene(Overworld& world);

} // namespace tavrel
