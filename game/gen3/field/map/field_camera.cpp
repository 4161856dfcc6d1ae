#include "game/gen3/field/map/field_camera.h"

#include <algorithm>
#include <utility>

namespace tavrel {

namespace {

constexpr Cell CENTER = Gen3MapGrid::CORNER; // of the view, from its first cell
constexpr int SCREEN_Y = Gen3FieldCamera::PAN_Y + 8;

constexpr int sign(int value) {
    return (value > 0) - (value < 0);
}

/// The step of a frame along one axis: the first pixel of a way, or the first of a way back.
constexpr int step_along(int speed, int offset) {
    return speed != 0 && (offset == 0 || offset == -speed) ? sign(speed) : 0;
}

} // namespace

std::shared_ptr<Gen3FieldCamera> Gen3FieldCamera::open(const Gen3FieldData& data, MapId id,
                                                       Cell pos) {
    const Gen3Map* const map = data.map(id);
    if (!map) {
        return nullptr;
    }
    std::shared_ptr<Gen3FieldCamera> camera(new Gen3FieldCamera(data, *map));
    camera->pos = pos;
    return camera->load_map(id) ? camera : nullptr;
}

bool Gen3FieldCamera::load_map(MapId id) {
    std::shared_ptr<Gen3MapGrid> opened = Gen3MapGrid::open(data_, id, grid.get());
    if (!opened) {
        return false;
    }
    grid = std::move(opened);
    map_ = data_.map(id);
    return true;
}

Cell Gen3FieldCamera::update(Point speed) {
    const Cell step{step_along(speed.x, movement_offset_.x),
                    step_along(speed.y, movement_offset_.y)};
    const Cell before = pos;
    stopped_ = step != Cell() && !move(step) && pos == before;
    if (stopped_) {
        return {};
    }
    movement_offset_ = movement_offset_ + speed;
    movement_offset_ = {movement_offset_.x % CELL_PIXELS, movement_offset_.y % CELL_PIXELS};
    scroll_ = scroll_ + speed - pixels_of(step);
    pixel_offset_ = signed16(pixel_offset_ - speed);
    return step;
}

/// The connection over a side of the map that the middle of the view can cross; null for none.
const Gen3Connection* Gen3FieldCamera::incoming(Gen3Side side) const {
    const bool along_rows = side == Gen3Side::SOUTH || side == Gen3Side::NORTH;
    const int place = along_rows ? pos.x : pos.y, own = along_rows ? map_->width : map_->height;
    for (const Gen3Connection& connection : map_->connections) {
        const Gen3Map* const other = data_.map(connection.map);
        if (connection.side == side && other) {
            const int length = along_rows ? other->width : other->height;
            if (place >= std::max(connection.offset, 0) &&
                place < std::min(length + connection.offset, own)) {
                return &connection;
            }
        }
    }
    return nullptr;
}

bool Gen3FieldCamera::move(Cell step) {
    crossed_ = false;
    const Gen3Side side = grid->side_at(pos + CENTER + step);
    if (side == Gen3Side::NONE || side == Gen3Side::INVALID) {
        pos += step;
        return false;
    }
    const Gen3Connection* const connection = incoming(side);
    if (!connection) {
        return false;
    }
    std::vector<std::uint16_t> view;
    for (int y = 0; y < VIEW_HEIGHT; ++y) {
        for (int x = 0; x < VIEW_WIDTH; ++x) {
            view.push_back(static_cast<std::uint16_t>(grid->block_at(pos + Cell{x, y})));
        }
    }
    const Gen3Map &old = *map_, &other = *data_.map(connection->map);
    const int offset = connection->offset;
    if (!load_map(connection->map)) {
        return false; // the player stays where the map ends
    }
    const Cell before = pos;
    pos = side == Gen3Side::EAST    ? Cell{-step.x, pos.y - offset}
          : side == Gen3Side::WEST  ? Cell{other.width, pos.y - offset}
          : side == Gen3Side::SOUTH ? Cell{pos.x - offset, -step.y}
                                    : Cell{pos.x - offset, other.height};
    crossed_ = true;
    shift_ = before - pos;
    pos += step;
    copy_view(view, old, *connection);
    return true;
}

/// Whether a cell, now the new map's, showed one of the two maps at the seam before it was crossed:
/// another neighbour of the old one may have lain over the new one.
bool Gen3FieldCamera::was_of_either(const Gen3Map& before, const Gen3Connection& seam,
                                    Cell own) const {
    const Cell old = own + shift_;
    const auto hides = [&](const Gen3Connection& other) { return covers(before, other, old); };
    return before.contains(old) ||
           (map_->contains(own) &&
            std::none_of(&seam + 1, before.connections.data() + before.connections.size(), hides));
}

/// Both maps at the seam stay as the player saw them, but for the line behind. Round about lie the
/// new map's other neighbours. Where it has none, those of the old one are still seen, but nobody
/// gets there.
void Gen3FieldCamera::copy_view(const std::vector<std::uint16_t>& view, const Gen3Map& before,
                                const Gen3Connection& seam) {
    const Gen3Side crossed = seam.side;
    const Cell from{crossed == Gen3Side::EAST, crossed == Gen3Side::SOUTH};
    const Cell to = pos + Cell{crossed == Gen3Side::WEST, crossed == Gen3Side::NORTH};
    const bool along_rows = crossed == Gen3Side::SOUTH || crossed == Gen3Side::NORTH;
    const Size size{VIEW_WIDTH - !along_rows, VIEW_HEIGHT - along_rows};
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            const auto place = static_cast<std::size_t>((from.y + y) * VIEW_WIDTH + from.x + x);
            const Cell cell = to + Cell{x, y};
            if (view[place] == Gen3MapGrid::UNDEFINED) {
                continue;
            }
            if (was_of_either(before, seam, cell - CENTER)) {
                grid->set_metatile_entry(cell, view[place]);
            } else if (grid->block_at(cell) == Gen3MapGrid::UNDEFINED) {
                grid->set_metatile_entry(cell, view[place] | Gen3MapGrid::COLLISION_MASK);
            }
        }
    }
    if (crossed == Gen3Side::EAST) { // this line behind is seen until the step is over
        std::vector<std::uint16_t> behind;
        for (std::size_t place = 0; place < view.size(); place += VIEW_WIDTH) {
            behind.push_back(view[place]);
        }
        grid->keep_west(pos.y, std::move(behind));
    }
}

bool Gen3FieldCamera::can_move(Gen3Direction direction) const {
    return grid->side_at(pos + CENTER + step_of(direction)) != Gen3Side::INVALID;
}

/// Whether a neighbour of a map lies under one of the cells beside that map.
bool Gen3FieldCamera::covers(const Gen3Map& map, const Gen3Connection& connection, Cell own) const {
    const Gen3Map* const other = data_.map(connection.map);
    if (!other) {
        return false;
    }
    const Cell there = own - Cell{connection.offset, connection.offset};
    const bool beside_columns = there.x >= 0 && there.x < other->width;
    const bool beside_rows = there.y >= 0 && there.y < other->height;
    switch (connection.side) {
        case Gen3Side::NORTH:
            return own.y < 0 && beside_columns;
        case Gen3Side::SOUTH:
            return own.y >= map.height && beside_columns;
        case Gen3Side::WEST:
            return own.x < 0 && beside_rows;
        case Gen3Side::EAST:
            return own.x >= map.width && beside_rows;
        default:
            return false;
    }
}

const Gen3Connection* Gen3FieldCamera::connection_at(Cell cell) const {
    const auto found = std::ranges::find_if(
        map_->connections,
        [&](const Gen3Connection& connection) { return covers(*map_, connection, cell - CENTER); });
    return found == map_->connections.end() ? nullptr : &*found;
}

Point Gen3FieldCamera::screen_origin() const {
    return pixels_of(pos) + scroll_ + Point{0, SCREEN_Y};
}

Point Gen3FieldCamera::sprite_coord_offset() const {
    return signed16(pixel_offset_ - Point{0, SCREEN_Y});
}

Point Gen3FieldCamera::sprite_position(Cell cell) const {
    const Point begun{CELL_PIXELS * sign(movement_offset_.x),
                      CELL_PIXELS * sign(movement_offset_.y)};
    return signed16(pixels_of(cell - pos) + signed16(begun - pixel_offset_ - movement_offset_));
}

} // namespace tavrel
