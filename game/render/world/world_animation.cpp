/*
 * Animates a tileset by running its list of commands, one per frame, on a private copy of the tile
 * strip. After configure() has loaded the strip and looked up the operations by name,
 * advance_frame() clears the record of changes, runs the next command and tells whether tiles or
 * colour steps changed. The commands work together through shared state: timer commands advance
 * timer_, from which others choose their picture, and a tile can be read into buffer_, scrolled
 * there and written back. For this reason the order of the list matters.
 */
#include "game/render/world/world_animation.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

using VellTiles::TILE_BYTES, VellTiles::TILE_PIXELS, VellTiles::TILE_WIDTH;

constexpr int FLOWER_TILE = 3, FOREST_LEFT_TILE = 12, FOREST_RIGHT_TILE = 15;
constexpr int LAVA_1_TILE = 0x5B, LAVA_2_TILE = 0x38;
// The frame tables below are indexed by the timer, so a picture may come up more than once in a
// round.
constexpr int FOUNTAIN_FRAMES[] = {0, 1, 2, 3, 2, 3, 4, 0};
constexpr int TOWER_FRAMES[] = {0, 1, 2, 3, 4, 3, 2, 1};
constexpr int WATER_COLORS[] = {0, 1, 2, 1};
constexpr int TOWER_TILES = 5, WHIRLPOOL_TILES = 4; ///< of one group in the asset
constexpr int LOOKS_ROUNDS = 8; ///< after so many rounds every timer has come round

// The bit pushed out at one end comes back at the other: 0x81 becomes 0xC0 here and 0x03 in
// turned_left.
std::uint8_t turned_right(std::uint8_t row) {
    return static_cast<std::uint8_t>(row >> 1 | row << 7);
}
std::uint8_t turned_left(std::uint8_t row) {
    return static_cast<std::uint8_t>(row << 1 | row >> 7);
}

} // namespace

struct Gen2WorldAnimation::Operation {
    std::string_view name;
    void (*run)(Gen2WorldAnimation&, const Command&);
};

struct Gen2WorldAnimation::Operations {
    using Self = Gen2WorldAnimation;

    // Offset in bytes of a frame within a group of tiles: group 2 and frame 3 of a tower are tile
    // 2 * 5 + 3 = 13. A command without a group gives -1, so that copy_asset finds no place in the
    // asset.
    static int tile_offset(int group_tiles, int group, int frame) {
        return group < 0 ? -1 : (std::clamp(group, 0, 0xFF) * group_tiles + frame) * TILE_BYTES;
    }

    /// The trees stand in one of two ways; the two halves of a pair take turns.
    static void forest(Self& self, int tile, int side, bool other) {
        const bool restless = self.place_.forest_is_restless && self.place_.forest_is_restless();
        // At timer 5 the first pair shows frame 1 and the second frame 0; at timer 6 it is the
        // other way round. Without a callback, or when it says no, both show frame 0.
        const int frame = restless ? (self.timer_ & 1) ^ (other ? 1 : 0) : 0;
        self.copy_asset("forest", (side * 2 + frame) * TILE_BYTES, tile);
    }

    // The position was already moved on before the command ran, so this zero stands and the list
    // starts again in the next frame.
    static void done(Self& self, const Command&) { self.next_ = 0; }
    // Does nothing, but takes up a frame like any other command.
    static void wait(Self&, const Command&) {}
    static void timer(Self& self, const Command&) { self.timer_ = (self.timer_ + 1) % 256; }
    static void timer_8(Self& self, const Command&) { self.timer_ = (self.timer_ + 1) % 8; }

    // Each picture lasts for two steps of the timer: 0 and 1 give the first, 6 and 7 the fourth,
    // and 8 the first again.
    static void water(Self& self, const Command& command) {
        self.copy_asset("water", self.timer_ / 2 % 4 * TILE_BYTES, command.tile);
    }
    static void flower(Self& self, const Command&) {
        self.copy_asset("flower", (self.timer_ & 2 ? 3 : 1) * TILE_BYTES, FLOWER_TILE);
    }
    static void fountain(Self& self, const Command& command) {
        self.copy_asset("fountain", FOUNTAIN_FRAMES[self.timer_ % 8] * TILE_BYTES, command.tile);
    }
    static void forest_left(Self& self, const Command&) {
        forest(self, FOREST_LEFT_TILE, 0, false);
    }
    static void forest_right(Self& self, const Command&) {
        forest(self, FOREST_RIGHT_TILE, 1, false);
    }
    static void forest_left_2(Self& self, const Command&) {
        forest(self, FOREST_LEFT_TILE, 0, true);
    }
    static void forest_right_2(Self& self, const Command&) {
        forest(self, FOREST_RIGHT_TILE, 1, true);
    }
    // Runs two pictures ahead of lava_2: at timer 4 that one shows 2 and this one (2 + 2) % 4 = 0.
    static void lava_1(Self& self, const Command&) {
        self.copy_asset("lava", (self.timer_ / 2 + 2) % 4 * TILE_BYTES, LAVA_1_TILE);
    }
    static void lava_2(Self& self, const Command&) {
        self.copy_asset("lava", self.timer_ / 2 % 4 * TILE_BYTES, LAVA_2_TILE);
    }
    static void tower(Self& self, const Command& command) {
        const int frame = TOWER_FRAMES[self.timer_ % 8];
        self.copy_asset("tower", tile_offset(TOWER_TILES, command.asset, frame), command.tile);
    }
    static void whirlpool(Self& self, const Command& command) {
        const int frame = self.timer_ % 4;
        self.copy_asset("whirlpool", tile_offset(WHIRLPOOL_TILES, command.asset, frame),
                        command.tile);
    }

    // A tile that does not exist gives zeros, so the buffer keeps the length that scrolling and
    // writing rely on.
    static void read_buffer(Self& self, const Command& command) {
        self.buffer_ = self.holds(command.tile)
                           ? VellTiles::encode_tiles(self.tile_shades(command.tile))
                           : Bytes(TILE_BYTES);
    }
    static void write_buffer(Self& self, const Command& command) {
        self.write_tile(command.tile, self.buffer_);
    }
    // The timer moves first. Over its eight values the rows turn right for 0 to 3 and left for 4
    // to 7, so the picture sways and is back in its place after a round.
    static void scroll_horizontal(Self& self, const Command& command) {
        timer_8(self, command);
        std::ranges::transform(self.buffer_, self.buffer_.begin(),
                               self.timer_ < 4 ? turned_right : turned_left);
    }
    // A row of a tile takes two bytes. The last row moves to the front and the others go down by
    // one.
    static void scroll_vertical(Self& self, const Command&) {
        std::rotate(self.buffer_.begin(), self.buffer_.end() - 2, self.buffer_.end());
    }

    static void water_palette(Self& self, const Command&) {
        self.set_color(self.water_color_, WATER_COLORS[self.timer_ / 2 % 4]);
    }
    // Follows the count of frames and not the timer, changing between 0 and 1 every second frame.
    // At other times of day the colour step is left alone.
    static void cave_palette(Self& self, const Command&) {
        if (self.time_of_day_ == Gen2WorldPalette::TIME_DARK) {
            self.set_color(self.cave_color_, self.frame_ >> 1 & 1);
        }
    }

    static constexpr Operation TABLE[] = {
        {"done", done},
        {"wait", wait},
        {"timer", timer},
        {"timer_8", timer_8},
        {"water", water},
        {"flower", flower},
        {"fountain", fountain},
        {"forest_left", forest_left},
        {"forest_right", forest_right},
        {"forest_left_2", forest_left_2},
        {"forest_right_2", forest_right_2},
        {"lava_1", lava_1},
        {"lava_2", lava_2},
        {"tower", tower},
        {"whirlpool", whirlpool},
        {"read_buffer", read_buffer},
        {"write_buffer", write_buffer},
        {"scroll_horizontal", scroll_horizontal},
        {"scroll_vertical", scroll_vertical},
        {"water_palette", water_palette},
        {"cave_palette", cave_palette},
    };

    // An unknown name gives null; run_command passes over such a command, which still takes its
    // frame.
    static const Operation* named(std::string_view name) {
        const auto found = std::ranges::find(TABLE, name, &Operation::name);
        return found == std::end(TABLE) ? nullptr : found;
    }
};

// Starts the animation afresh, except for frame_, which runs on. Without data or a tileset, strip
// and commands stay empty and advance_frame() reports no change.
void Gen2WorldAnimation::configure(Place place, int time_of_day) {
    place_ = std::move(place);
    time_of_day_ =
        std::clamp(time_of_day, Gen2WorldPalette::TIME_MORNING, Gen2WorldPalette::TIME_DARK);
    next_ = timer_ = 0;
    water_color_ = cave_color_ = -1;
    buffer_.assign(TILE_BYTES, 0);
    clear_changes();
    tiles_ = {};
    commands_.clear();
    if (!place_.data || !place_.tileset) {
        return;
    }
    const Gen2WorldTileset& tileset = *place_.tileset;
    const ByteView strip = place_.data->tilesets().world_tileset_indices(tileset.number);
    // The smaller of the two counts holds: a tileset that claims 96 tiles but has shades for 80
    // gets 80.
    const auto stored = static_cast<int>(std::min<std::size_t>(
        strip.size() / TILE_PIXELS, static_cast<std::size_t>(std::max(tileset.tile_count, 0))));
    tiles_ = PixelBuffer(stored * TILE_WIDTH, VellTiles::TILE_HEIGHT);
    std::copy_n(strip.begin(), tiles_.pixels.size(), tiles_.pixels.begin());
    for (const Value& command : tileset.animation_commands) {
        const Record& row = as_record(command);
        commands_.push_back({Operations::named(text_of(row, "operation")),
                             small_int_of(row, "tile", -1), small_int_of(row, "asset_index", -1)});
    }
}

// Position and timer are saved first because configure() resets them. The buffer must be filled
// again, since the next command may be a write whose read lies already behind, and it would write
// an empty tile.
void Gen2WorldAnimation::reload_tileset(Place place, int time_of_day) {
    const int next = next_, timer = timer_;
    configure(std::move(place), time_of_day);
    next_ = next;
    timer_ = timer;
    fill_buffer();
}

/// With the tile that is written next, as if it had just been read.
void Gen2WorldAnimation::fill_buffer() {
    for (std::size_t i = 0; i < commands_.size(); ++i) {
        // The search starts at the next command and goes round the list once. The remainder also
        // covers a position beyond the end of a shorter new list.
        const Command& command =
            commands_[(static_cast<std::size_t>(next_) + i) % commands_.size()];
        if (command.operation && command.operation->run == Operations::write_buffer) {
            Operations::read_buffer(*this, command);
            return;
        }
    }
}

bool Gen2WorldAnimation::advance_frame() {
    if (commands_.empty()) {
        return false;
    }
    frame_ = (frame_ + 1) % 256;
    clear_changes();
    run_command();
    return palette_changed_ || !changed_tiles_.empty();
}

void Gen2WorldAnimation::run_command() {
    // A list that does not end with "done" starts over here.
    if (next_ >= static_cast<int>(commands_.size())) {
        next_ = 0;
    }
    const Command& command = commands_[static_cast<std::size_t>(next_++)];
    if (command.operation) {
        command.operation->run(*this, command);
    }
}

void Gen2WorldAnimation::clear_changes() {
    changed_tiles_.clear();
    palette_changed_ = false;
}

PixelBuffer Gen2WorldAnimation::tile_shades(int tile) const {
    return VellTiles::strip_tile(tiles_, tile);
}

// If the asset has no full tile at the offset, the tile keeps its present look.
void Gen2WorldAnimation::copy_asset(std::string_view asset, int offset, int tile) {
    const ByteView bytes = place_.data->tilesets().world_animation_asset(asset);
    if (fits(offset, TILE_BYTES, bytes.size())) {
        write_tile(tile, bytes.subspan(static_cast<std::size_t>(offset), TILE_BYTES));
    }
}

void Gen2WorldAnimation::write_tile(int tile, ByteView bytes) {
    write_tile_indices(tile, VellTiles::decode_tile(bytes, 0).pixels);
}

bool Gen2WorldAnimation::write_tile_indices(int tile, ByteView shades) {
    if (!holds(tile) || shades.size() < TILE_PIXELS) {
        return false;
    }
    bool changed = false;
    for (int y = 0; y < VellTiles::TILE_HEIGHT; ++y) {
        const auto from = shades.begin() + std::ptrdiff_t{y} * TILE_WIDTH;
        // The tiles lie side by side, so the rows of one are a whole strip apart: in a strip 768
        // pixels wide, row 2 of tile 3 starts at 2 * 768 + 24 = 1560.
        const auto to = tiles_.pixels.begin() + std::ptrdiff_t{y} * tiles_.width +
                        std::ptrdiff_t{tile} * TILE_WIDTH;
        // The comparison has to come before the copy. Writing the same look again does not count
        // as a change, which spares callers needless work.
        changed = changed || !std::equal(from, from + TILE_WIDTH, to);
        std::copy_n(from, TILE_WIDTH, to);
    }
    if (changed) {
        changed_tiles_.insert(tile);
    }
    return changed;
}

// Steps start at -1, so the first one set after configure() counts as a change.
void Gen2WorldAnimation::set_color(int& color, int step) {
    palette_changed_ = palette_changed_ || color != step;
    color = step;
}

// Plays the animation on a separate object, so the running one is not disturbed. The result is
// empty if the tile does not exist or never changes.
std::vector<PixelBuffer> Gen2WorldAnimation::tile_frames(int tile) const {
    Gen2WorldAnimation trial;
    trial.configure(place_, time_of_day_);
    if (!trial.holds(tile)) {
        return {};
    }
    const PixelBuffer first = trial.tile_shades(tile);
    std::vector<PixelBuffer> looks;
    for (std::size_t i = 0; i < trial.commands_.size() * LOOKS_ROUNDS; ++i) {
        // run_command() does not clear the changes itself; without this a tile changed once would
        // be recorded after each later command.
        trial.clear_changes();
        trial.run_command();
        if (trial.changed_tiles_.contains(tile)) {
            looks.push_back(trial.tile_shades(tile));
        }
    }
    // Only the shortest run that the others repeat.
    for (std::size_t period = 1; period < looks.size(); ++period) {
        // The run may break off in the middle: for A B A B A, a shift by 2 compares A B A with A B
        // A, so A B is kept.
        const auto again = looks.begin() + static_cast<std::ptrdiff_t>(period);
        if (std::equal(again, looks.end(), looks.begin())) {
            looks.erase(again, looks.end());
            break;
        }
    }
    // The look from before the first change is put in front if the animation does not come back to
    // it.
    if (!looks.empty() && std::ranges::find(looks, first) == looks.end()) {
        looks.insert(looks.begin(), first);
    }
    return looks;
}

} // namespace tavrel
