/*
 * Finds what can be cut around the player, changes the metatiles there and flies a ring of eight
 * blades. set_up() has to run first, and start() has to follow from the same player cell, since it
 * relies on the hole flag, level, side and marks that set_up() left. start() mows the square,
 * mends the overhang of long grass at its borders and launches the blades. animate() then moves
 * them until end() removes them, unfreezes the objects and unlocks the controls. Opening the hole
 * is a short cut through start() that makes no blades and so does not reach end().
 */
#include "game/gen3/field/effects/cut_grass.h"

#include <algorithm>
#include <span>

#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

constexpr int TOLQUAY_TREE = 82, HAWE_TREE = 95; ///< graphics of a tree that can be cut
constexpr int TERRAIN_GRASS = 1;
constexpr int GRASS = 1, LONG_GRASS = 21; ///< metatiles

/// What a metatile becomes.
struct Change {
    int from, to;
};
// mow() leaves an id that is missing here as it is. Long grass (21) and plain grass under its
// overhang (520) both become 1, so a mown cell loses its overhang too, and mend_edges() has to put
// it back where long grass still stands above.
constexpr Change TOLQUAY_MOWED[] = {{520, 1},   {21, 1},    {13, 1},    {454, 462}, {455, 463},
                                    {641, 633}, {642, 634}, {643, 635}, {518, 625}, {519, 625},
                                    {530, 536}, {522, 536}, {37, 14}};
constexpr Change HAWE_MOWED[] = {{13, 1},    {10, 19},   {11, 14},   {12, 15},  {850, 830},
                                 {768, 784}, {769, 785}, {770, 786}, {644, 641}};

/// Plain grass, and the same with long grass hanging over its top.
constexpr Change LONG_GRASS_ROOTS[] = {{1, 520}, {633, 641}, {634, 642}, {635, 643}};

// A hole in a ruin that opens when Cut is used in front of it.
constexpr MapId RUIN_VALLEY{3, 61};
// The hole is the cell straight north of where the player has to stand.
constexpr Cell RUIN_CELL{31, 32}, HOLE_CELL{31, 31};
constexpr int HOLE_OPEN = 856, FLAG_HOLE_OPEN = 739;

// A creature that hides in the grass of an island.
constexpr MapId ISLE_INTERIOR{26, 57};
constexpr int FLAG_CREATURE_CAUGHT = 458, FLAG_CREATURE_HIDDEN = 718;

// TURN is a full circle in the units of sine256(), so the eight blades start 32 apart.
constexpr int BLADES = 8, SPIN_FRAMES = 28, FIRST_RADIUS = 8, TURN = 256;
constexpr Size BLADE_SIZE{8, 8};

bool is_grass(int behavior) {
    return behavior == Gen3Behavior::TALL_GRASS || behavior == Gen3Behavior::TOLQUAY_LONG_GRASS ||
           behavior == Gen3Behavior::TOLQUAY_ASH_GRASS;
}
// The edge is cut along with grass but is no reason to cut: mark() and set_up() report only what
// is_grass() accepts.
bool is_cuttable(int behavior) {
    return is_grass(behavior) || behavior == Gen3Behavior::TOLQUAY_LONG_GRASS_EDGE;
}

/// The cells of a square, row by row, as ways from its middle.
std::vector<Cell> square(int side) {
    // For side 3 both ways run from -1 to 1, which gives nine cells from {-1, -1} to {1, 1}. The
    // side has to be odd: 4 would give -2 to 2, a square of five.
    std::vector<Cell> offsets;
    for (int y = -(side / 2); y <= side / 2; ++y) {
        for (int x = -(side / 2); x <= side / 2; ++x) {
            offsets.push_back({x, y});
        }
    }
    return offsets;
}

} // namespace

int Gen3CutGrass::set_up(const Gen3Object& player, int ability) {
    const Gen3Group group = objects_.group();
    // The hole goes before tree and grass. This path leaves elevation_, side_ and marks_ as they
    // were; start() does not read them when it opens the hole.
    opens_hole_ = group == Gen3Group::HAWE && !objects_.events().flag_get(FLAG_HOLE_OPEN) &&
                  objects_.camera().map_id() == RUIN_VALLEY && player.current == RUIN_CELL &&
                  player.facing == NORTH;
    if (opens_hole_) {
        return Gen3Effect::CUT_AROUND;
    }
    elevation_ = player.previous_elevation;
    const int slot = objects_.at_position(next_cell(player.current, player.facing), elevation_);
    if (slot >= 0 &&
        objects_.object(slot).graphics_id == (is_tolquay(group) ? TOLQUAY_TREE : HAWE_TREE)) {
        // Leaves the tree's local id where its script can tell which object was meant.
        objects_.events().var_set(Gen3EventData::VAR_LAST_TALKED, objects_.object(slot).local_id);
        return Gen3Effect::CUT_TREE;
    }

    side_ = group == Gen3Group::THESSOL && ability == HYPER_CUTTER ? MARKS : 3;
    // In Thessol the whole square has to be visited, as start() needs the marks. Elsewhere the
    // first grass found settles it, and start() tests each cell again.
    const bool found = group == Gen3Group::THESSOL
                           ? mark_around(player.current)
                           : std::ranges::any_of(square(side_), [&](Cell offset) {
                                 const Cell cell = player.current + offset;
                                 return is_level(cell) &&
                                        (group == Gen3Group::HAWE
                                             ? is_hawe_grass(cell)
                                             : is_grass(objects_.camera().grid->behavior_at(cell)));
                             });
    return found ? Gen3Effect::CUT_AROUND : -1;
}

bool Gen3CutGrass::is_level(Cell cell) const {
    return objects_.camera().grid->elevation_at(cell) == elevation_;
}

bool Gen3CutGrass::is_hawe_grass(Cell cell) const {
    return objects_.camera().grid->terrain_at(cell) == TERRAIN_GRASS;
}

/// Marks what can be cut; whether there is any grass. An outer cell is reached through its
/// neighbour towards the player, which must not be a wall.
bool Gen3CutGrass::mark_around(Cell middle) {
    const Gen3MapGrid& grid = *objects_.camera().grid;
    const auto is_open = [&](Cell offset) {
        return is_level(middle + offset) && grid.collision_at(middle + offset) != 1;
    };
    marks_ = {};
    bool found = false;
    for (const Cell offset : square(side_)) {
        // The gate is the cell itself in the inner 3 by 3, and the nearest inner cell for the ring
        // around it: {2, 1} is reached through {1, 1}, {-2, 0} through {-1, 0}.
        const Cell gate{std::clamp(offset.x, -1, 1), std::clamp(offset.y, -1, 1)};
        const bool is_inner = gate == offset;
        // An inner cell with collision still counts if it is grass. For an outer cell only the
        // gate is asked; its own collision does not matter.
        const bool is_reached =
            is_open(gate) || (is_inner && is_grass(grid.behavior_at(middle + offset)));
        if (is_level(middle + offset) && is_reached) {
            // mark() stands first so that it runs for each reached cell. The other way round, ||
            // would skip it once grass was found and leave the rest unmarked.
            found = mark(middle, offset) || found;
        }
    }
    return found;
}

/// Whether it is grass, and not only the edge of it.
bool Gen3CutGrass::mark(Cell middle, Cell offset) {
    const int behavior = objects_.camera().grid->behavior_at(middle + offset);
    marks_.at(offset) = is_cuttable(behavior);
    return is_grass(behavior);
}

bool Gen3CutGrass::start(const Start& start, Gen3Requests& requests) {
    if (opens_hole_) {
        opens_hole_ = false;
        objects_.camera().grid->set_metatile_id(HOLE_CELL, HOLE_OPEN);
        objects_.events().flag_set(FLAG_HOLE_OPEN);
        // No blades are launched here, so end() will not run and the controls have to be unlocked
        // at once.
        objects_.events().controls_locked = false;
        requests.push_back(Gen3Request::sound("bang"));
        return true;
    }
    player_ = start.player;
    const Gen3Object& player = objects_.object(player_);
    const Gen3Group group = objects_.group();
    for (const Cell offset : square(side_)) {
        const Cell cell = player.current + offset;
        // The marks are offsets from the cell the player stood on in set_up(); from another cell
        // they would mow the wrong ground.
        const bool is_cut =
            group == Gen3Group::THESSOL
                ? marks_.at(offset)
                : is_level(cell) && (group == Gen3Group::HAWE
                                         ? is_hawe_grass(cell)
                                         : is_cuttable(objects_.camera().grid->behavior_at(cell)));
        if (is_cut) {
            mow(cell);
        }
    }
    if (is_tolquay(group)) {
        // Comes after the whole square is mown, because it reads the new metatiles.
        mend_edges(player.current);
    }
    launch(player);
    requests.push_back(Gen3Request::sound("m_cut"));
    return true;
}

void Gen3CutGrass::mow(Cell cell) {
    Gen3MapGrid& grid = *objects_.camera().grid;
    const auto changes = is_tolquay(objects_.group()) ? std::span<const Change>(TOLQUAY_MOWED)
                                                      : std::span<const Change>(HAWE_MOWED);
    const auto change = std::ranges::find(changes, grid.metatile_id_at(cell), &Change::from);
    if (change != changes.end()) {
        grid.set_metatile_id(cell, change->to);
    }
    // Whoever stands on the cell has other ground underfoot now, so their ground effects are
    // flagged.
    if (const int slot = objects_.at_position(cell); slot >= 0) {
        objects_.object(slot).trigger_ground_effects = true;
    }
}

/// Long grass hangs over the cell below it: where it is gone that has to end, and where the cut
/// square begins below long grass it begins.
void Gen3CutGrass::mend_edges(Cell middle) {
    const Gen3MapGrid& grid = *objects_.camera().grid;
    const int reach = side_ / 2;
    const auto is_long = [&](Cell cell) { return grid.metatile_id_at(cell) == LONG_GRASS; };
    for (int x = -reach; x <= reach; ++x) {
        const Cell top = middle + Cell{x, -reach}, bottom = middle + Cell{x, reach};
        // The top row borders on uncut cells: under long grass (21) a freshly mown 1 turns back
        // into 520.
        if (is_long(top - Cell{0, 1})) {
            change_root(top, true);
        }
        // A bottom cell that is plain grass now hangs over nothing, so a 520 below it becomes 1.
        if (grid.metatile_id_at(bottom) == GRASS) {
            change_root(bottom + Cell{0, 1}, false);
        }
    }
    if (side_ != MARKS) {
        return;
    }
    // Its outer columns may be cut in part only.
    for (const int x : {-reach, reach}) {
        const auto row = [&](int y) { return middle + Cell{x, y}; };
        // Cutting row -1 ends the overhang on row 0. Cutting row 0 ends that on row 1 and, if row
        // -1 is still long, gives row 0 its own back. Cutting row 1 gives it one below a long row
        // 0.
        if (marks_.at({x, -1})) {
            change_root(row(0), false);
        }
        if (marks_.at({x, 0})) {
            if (is_long(row(-1))) {
                change_root(row(0), true);
            }
            change_root(row(1), false);
        }
        if (marks_.at({x, 1}) && is_long(row(0))) {
            change_root(row(1), true);
        }
    }
}

/// Lets long grass hang over a cell, or takes it away.
void Gen3CutGrass::change_root(Cell cell, bool rooted) {
    Gen3MapGrid& grid = *objects_.camera().grid;
    const int id = grid.metatile_id_at(cell);
    for (const Change& root : LONG_GRASS_ROOTS) {
        // Rooted, 633 becomes 641; otherwise 641 becomes 633. An id that is not on the side asked
        // for stays, so calling twice changes nothing more.
        if (id == (rooted ? root.from : root.to)) {
            grid.set_metatile_id(cell, rooted ? root.to : root.from);
            return;
        }
    }
}

void Gen3CutGrass::launch(const Gen3Object& player) {
    Gen3ObjectStage& stage = objects_.stage();
    Gen3ObjectSprites& sprites = objects_.sprites();
    const Gen3EffectGraphics* graphics = stage.data.effect_graphics(Gen3Effect::CUT_GRASS);
    const int palette = graphics ? sprites.load_effect_palette(*graphics) & 15 : 0;
    const Point corner =
        Gen3ObjectSprites::corner(player, stage.graphics_of(player), stage.camera->screen_origin());
    // The masks wrap a corner left of or above the screen as sprite coordinates do: an x of -8
    // becomes 504.
    origin_ = {(corner.x & 511) + 8, (corner.y & 255) + 20};
    // Without graphics the blades are still made, only without tiles, so that animate() runs its
    // time and end() unlocks the controls.
    for (int blade = 0; blade < BLADES; ++blade) {
        auto sprite = std::make_shared<Gen3PictureSprite>();
        sprite->sprite_slot = sprites.effect_slot(false);
        sprite->position = origin_;
        sprite->size = BLADE_SIZE;
        sprite->priority = 1;
        sprite->palette = palette;
        if (graphics && !graphics->program->images.empty()) {
            sprite->tiles = graphics->program->images.front();
        }
        sprites.pics.push_back(sprite);
        // The sprite is shared with sprites.pics, where end() finds it again by this pointer.
        blades_.push_back({std::move(sprite), blade * TURN / BLADES});
    }
}

void Gen3CutGrass::animate(Gen3Requests& requests) {
    // The first call only sets the radius, the next 29 move the blades, and the 31st finds `frame`
    // at 29 and ends.
    if (active() && blades_.front().frame > SPIN_FRAMES) {
        end(requests);
        return;
    }
    for (Blade& blade : blades_) {
        if (!blade.started) {
            blade.started = true;
            blade.radius = FIRST_RADIUS;
            continue;
        }
        blade.sprite->position = origin_ + Point{(blade.radius * sine256(blade.angle)) >> 8,
                                                 (blade.radius * cosine256(blade.angle)) >> 8};
        blade.angle = (blade.angle + 8) % TURN;
        // The ring widens ever faster: by 1 pixel in each of the first four moves, by 2 in the
        // next four, and so on.
        blade.radius += 1 + (blade.speed >> 2);
        ++blade.speed;
        ++blade.frame;
    }
}

void Gen3CutGrass::end(Gen3Requests& requests) {
    Gen3ObjectSprites& sprites = objects_.sprites();
    // Read before the blades are cleared. They all share this palette, so it is freed once.
    const int palette = blades_.front().sprite->palette;
    for (const Blade& blade : blades_) {
        std::erase(sprites.pics, blade.sprite);
    }
    blades_.clear();
    sprites.free_effect_palette(palette);
    Gen3ObjectEvents::clear_held_if_finished(objects_.object(player_));
    objects_.unfreeze_all();
    Gen3EventData& events = objects_.events();
    events.controls_locked = false;
    if (objects_.group() == Gen3Group::THESSOL && objects_.camera().map_id() == ISLE_INTERIOR &&
        !events.flag_get(FLAG_CREATURE_CAUGHT) && !events.flag_get(FLAG_CREATURE_HIDDEN)) {
        Gen3Request request{Gen3Request::Kind::SCRIPT};
        request.script = objects_.stage().data.native_script("hide_quibb_when_grass_cut");
        requests.push_back(std::move(request));
    }
}

} // namespace tavrel
