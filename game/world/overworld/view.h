#pragma once

#include <optional>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/data/records/map_place.h"
#include "game/world/overworld/player/step.h"

namespace tavrel {

struct Overworld;

/// Where the map and the player are drawn. Nothing here changes the world.
///
/// The handheld shows ten by nine cells and the player always on the same one; a larger picture is
/// spread evenly around them.
inline constexpr int CELL_PIXELS = 16;
inline constexpr Cell VIEW_CELLS{10, 9}, PLAYER_VIEW_CELL{4, 4};
inline constexpr Size VIEW_TILES{20, 18}, VIEW_PIXELS{160, 144};

Cell map_size_cells(const Overworld& world);

/// The cell in the corner of the view, in whole blocks and exactly.
Cell visible_origin_cell(const Overworld& world);
Cell visible_screen_origin_cell(const Overworld& world);

/// Pixels by which a larger picture begins before the handheld's.
Point view_surround_offset(const Overworld& world);

/// What is seen in the corner of the picture, in pixels of the map.
PointF view_origin_subpixel(const Overworld& world);

/// Where the player is seen, in cells, and the corner of the view that goes with it.
PointF player_position_cells(const Overworld& world);
PointF visible_origin_cells(const Overworld& world);

/// The player's place on the handheld's screen, which never changes, and in the picture.
inline constexpr Point PLAYER_VIEW_PIXEL{PLAYER_VIEW_CELL.x * CELL_PIXELS,
                                         PLAYER_VIEW_CELL.y* CELL_PIXELS};
Point player_view_pixel(const Overworld& world);

/// The step under way.
struct StepSpan {
    Cell from, to;
    double progress = 0;
    StepKind kind = StepKind::NONE;
};
std::optional<StepSpan> player_step_span(const Overworld& world);

/// The cells that the player has still to cross, beginning beside the last one.
std::vector<Cell> player_walk_cells(const Overworld& world);

int player_walk_frame(const Overworld& world); ///< 0 to 3
int player_drawn_facing(const Overworld& world);

/// Pixels above the ground in a jump or a fall; negative is up.
int player_jump_offset(const Overworld& world);

/// He falls from the sky and is not in sight yet.
bool player_skyfall_hidden(const Overworld& world);

inline constexpr int SKYFALL_HIDDEN_PASSES = 16, SKYFALL_FALL_PASSES = 16, SKYFALL_HEIGHT = 96;

} // namespace tavrel
