/*
 * Collects what is to be drawn of the overworld into a WorldScene: the blocks of the ground, then
 * the figures on it. scene_of does the part that both pictures share. world_scene adds the people
 * of the maps around, the companion and the player to it, while map_scene takes the whole map from
 * its own blocks and adds none of these. The scene points into the world's data and changes
 * instead of copying them, so it has to be made anew once they change.
 */
#include "game/world/screen/map/world_scene.h"

#include <cmath>

#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/placements.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_loading.h"
#include "game/world/overworld/view.h"
#include "game/world/rules/encounters/fishing.h"

namespace tavrel {
namespace {

using Figure = WorldScene::Figure;

constexpr int BLOCK_PIXELS = CELL_PIXELS * Gen2WorldMap::BLOCK_CELLS;

// The map goes along with the number, because the scene needs to know whose block the number
// belongs to.
WorldScene::Block block_to_draw(Overworld& world, Cell block) {
    const ExpandedBlock drawn = expanded_block_at(world, block);
    return {drawn.map, drawn.number};
}

/// What a picture takes in. The handheld's camera never sees all of a room.
enum class Reach { CAMERA, EVERYTHING };

void add_blocks(Overworld& world, WorldScene& scene, Reach reach, int sway) {
    // Rounds down, not towards zero, since the corner may lie left of or above the map: pixel -1
    // belongs to block -1, where a plain conversion to int would give block 0.
    const auto block = [](double pixel) {
        return static_cast<int>(std::floor(pixel / BLOCK_PIXELS));
    };
    // A screen that shakes shows a little more.
    constexpr int SHAKE = 8;
    scene.first_block = {block(scene.corner.x - sway), block(scene.corner.y - SHAKE)};
    // This block is included, hence the 1 added to the columns: from block -1 to block 5 there are
    // 7. Blocks are stored row by row, so the one at x, y has the index (y - first_block.y) *
    // columns + x - first_block.x.
    const Cell last{block(scene.corner.x + scene.view.width + sway),
                    block(scene.corner.y + scene.view.height + SHAKE)};
    scene.columns = last.x - scene.first_block.x + 1;
    for (int y = scene.first_block.y; y <= last.y; ++y) {
        for (int x = scene.first_block.x; x <= last.x; ++x) {
            // The camera's picture takes the expanded blocks, which name their own map. The
            // picture of everything reads this map alone, with the changes made to its blocks.
            scene.blocks.push_back(
                reach == Reach::CAMERA
                    ? block_to_draw(world, {x, y})
                    : WorldScene::Block{world.map, drawn_block_for(world.data, *world.map, {x, y},
                                                                   world.changes.blocks)});
        }
    }
}

// `shift` carries an object from the cells of its own map to those of the current one and is zero
// for the map's own people. The position is given twice, in whole pixels and in fractions of a
// cell, both including the part of the step already done.
Figure figure_of(const Overworld& world, const Gen2WorldObject& object, Cell shift) {
    const double fraction = world.pass_fraction;
    const Cell cell = object.cell + shift;
    const Point step = object.step_offset(CELL_PIXELS, fraction);
    const PointF offset = object.step_offset_cells(fraction);
    Figure figure;
    figure.index = object.index;
    figure.sprite = object.sprite;
    figure.pixel = {cell.x * CELL_PIXELS + step.x, cell.y * CELL_PIXELS + step.y};
    figure.cells = {cell.x + offset.x, cell.y + offset.y};
    figure.row = cell.y;
    // Keeps the row on the object's own map, while `row` is shifted: at row 5 with a shift of -18,
    // row is -13 and object_row stays 5.
    figure.object_row = object.cell.y;
    figure.height = -object.height_offset_pixels();
    // Both ends of the step are shifted as well, so the span lies in the same cells as the figure.
    if (const auto span = object.step_span(fraction)) {
        figure.span = {span->from + shift, span->to + shift, span->progress, name_of(span->kind)};
    }
    figure.facing = object.drawn_facing();
    figure.frame = object.frame;
    figure.big_shape = object.big_object_shape();
    figure.palette = object.event.palette;
    return figure;
}

void add_objects(Overworld& world, WorldScene& scene, Reach reach) {
    for (const Gen2WorldObject& object : world.objects) {
        // The camera test goes by the object's block and is left out for the picture of
        // everything. Inactive, deleted and spriteless objects are left out of both.
        if (!object.active || object.deleted || !object.sprite ||
            (reach == Reach::CAMERA && !camera_reaches(world, block_of(object.cell)))) {
            continue;
        }
        Figure figure = figure_of(world, object, {});
        if (in_grass(world, object.cell)) {
            figure.grass = object.cell;
        }
        // -1 stands for no emote, so the number of one that is not visible does not get into the
        // scene.
        figure.emote = object.emote_visible ? object.emote : -1;
        scene.figures.push_back(std::move(figure));
    }
}

/// Those on the maps around are only seen where more than the handheld's view is drawn.
void add_connected_objects(Overworld& world, WorldScene& scene, int reach) {
    if (reach == 0 && scene.view.width <= VIEW_PIXELS.width &&
        scene.view.height <= VIEW_PIXELS.height) {
        return;
    }
    // The margin is added on each side: with a reach of 8 it is 40 pixels, and the rectangle is 80
    // wider and higher than the view. People just outside are thus in the scene before they walk
    // in.
    const double margin = 32.0 + reach;
    const RectF seen{scene.corner.x - margin, scene.corner.y - margin,
                     scene.view.width + 2 * margin, scene.view.height + 2 * margin};
    for (const ConnectedObject& neighbour : connected_map_objects(world)) {
        const Cell cell = neighbour.object.cell + neighbour.offset;
        if (neighbour.object.active && seen.contains({static_cast<double>(cell.x * CELL_PIXELS),
                                                      static_cast<double>(cell.y * CELL_PIXELS)})) {
            // The offset moves the neighbour into the cells of the current map, the same ones the
            // test above used.
            scene.figures.push_back(figure_of(world, neighbour.object, neighbour.offset));
            scene.figures.back().kind = Figure::CONNECTED;
        }
    }
}

void add_companion(const Overworld& world, WorldScene& scene) {
    const auto companion = companion_sprite(world);
    if (!companion) {
        return;
    }
    Figure figure;
    figure.kind = Figure::ACTOR;
    figure.sprite = companion->sprite;
    figure.cells = companion->position;
    // The companion's position is in fractions of a cell, so it is rounded to the nearest pixel
    // here, while `cells` keeps the exact value.
    figure.pixel = {static_cast<int>(std::lround(companion->position.x * CELL_PIXELS)),
                    static_cast<int>(std::lround(companion->position.y * CELL_PIXELS))};
    figure.row = companion->position.y;
    figure.height = static_cast<int>(std::lround(companion->height));
    figure.facing = companion->facing;
    figure.frame = companion->frame;
    figure.grass = companion->grass;
    figure.emote = companion->emote;
    figure.shadow = companion->shadow;
    figure.hidden = companion->hidden;
    scene.figures.push_back(std::move(figure));
}

void add_player(const Overworld& world, WorldScene& scene) {
    // Both are set before the return below, so they hold even when the player himself is not
    // drawn.
    scene.female = world.player.female;
    scene.fishing = world.encounters.fishing->is_busy();
    if (world.player_object->deleted || player_skyfall_hidden(world)) {
        return;
    }
    // The figure is put into the scene first and filled through the reference, so whatever is set
    // below lands there directly. An absent player leaves scene.player as it was made.
    Figure& player = *(scene.player = Figure());
    player.sprite = world.data.sprites().overworld_sprite(world.player.sprite);
    player.pixel = player_view_pixel(world);
    player.cells = player_position_cells(world);
    player.height = -player_jump_offset(world);
    if (const auto span = player_step_span(world)) {
        player.span = {span->from, span->to, span->progress, name_of(span->kind)};
    }
    player.facing = player_drawn_facing(world);
    player.frame = player_walk_frame(world);
    player.palette = Gen2WorldSprite::player_palette(world.player.female);
    if (in_grass(world, world.player.cell)) {
        player.grass = world.player.cell;
    }
    const Gen2WorldObject& object = *world.player_object;
    player.emote = object.emote_visible ? object.emote : -1;
}

WorldScene scene_of(Overworld& world, PointF corner, Size view, Reach reach, int sway = 0) {
    WorldScene scene;
    scene.data = &world.data;
    scene.map = world.map;
    scene.tileset = world.tileset;
    scene.view = view;
    scene.corner = corner;
    // Points at the world's own list, so the scene must not outlive it.
    scene.written_tiles = &world.changes.screen_tiles;
    scene.screen_tile = screen_origin_tile(world);
    add_blocks(world, scene, reach, sway);
    add_objects(world, scene, reach);
    return scene;
}

} // namespace

WorldScene world_scene(Overworld& world, int reach, int sway) {
    WorldScene scene =
        scene_of(world, view_origin_subpixel(world), world.view_pixels, Reach::CAMERA, sway);
    // The figures stay in the order they are added: the map's own, those of the maps around, then
    // the companion. The player is kept apart in scene.player.
    add_connected_objects(world, scene, reach);
    add_companion(world, scene);
    add_player(world, scene);
    return scene;
}

WorldScene map_scene(Overworld& world) {
    // The corner is zero and the view is the whole map in pixels. The blocks still begin above row
    // 0, because add_blocks allows for shaking here too.
    const Cell size = map_size_cells(world) * CELL_PIXELS;
    return scene_of(world, {}, {size.x, size.y}, Reach::EVERYTHING);
}

Gen2WorldPalette::Light world_light(const Overworld& world) {
    return {.time_of_day = map_time_of_day(world),
            .last_map = world.first.last_map,
            .palette_offset = world.first.palette_offset};
}

} // namespace tavrel
