#pragma once

#include <functional>
#include <set>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/data/graphics/fades.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;
struct Gen2WorldTileset;

/// Moves the tiles of the current tileset: water, flowers, lava, whirlpools.
///
/// Each tileset has a small program of which one command runs in every frame. It changes a copy of
/// the tileset's tiles and steps two colours; the overworld draws from the copy and repaints only
/// what the last frame has changed.
class Gen2WorldAnimation {
public:
    /// What it runs for. All of it must live on until the next configure().
    struct Place {
        const GameData* data = nullptr;
        const Gen2WorldMap* map = nullptr;
        const Gen2WorldTileset* tileset = nullptr;
        std::function<bool()> forest_is_restless; ///< the third edition's forest moves meanwhile
    };

    /// Starts the program anew. Without data or tileset it stands idle.
    void configure(Place place, int time_of_day = Gen2WorldPalette::TIME_MORNING);

    /// The same, but the program goes on where it is: for walking into a neighbouring map.
    void reload_tileset(Place place, int time_of_day);

    /// One handheld frame; true if a tile or a colour has changed.
    bool advance_frame();

    // What the last frame has changed.

    const std::set<int>& changed_tiles() const { return changed_tiles_; }
    bool palette_changed() const { return palette_changed_; }

    /// The colours that water and dark caves take now, counted in their palettes; -1 for none yet.
    int water_palette_color() const { return water_color_; }
    int cave_palette_color() const { return cave_color_; }

    /// The tiles as they are now, side by side.
    const PixelBuffer& current_indices() const { return tiles_; }

    const Gen2WorldMap* map() const { return place_.map; }
    int command_index() const { return next_; }
    int timer() const { return timer_; }

    /// Draws a tile over; false if it is there already, or if there is no such tile.
    bool write_tile_indices(int tile, ByteView shades);

    /// Every look of a tile in turn, the one it has at first included; none for one that stands
    /// still.
    std::vector<PixelBuffer> tile_frames(int tile) const;

private:
    struct Operation;
    struct Operations;
    struct Command {
        const Operation* operation; ///< null: its frame passes
        int tile, asset;
    };

    void fill_buffer();
    void run_command();
    void clear_changes();
    bool holds(int tile) const { return tile >= 0 && tile < tiles_.width / 8; }
    PixelBuffer tile_shades(int tile) const;
    void copy_asset(std::string_view asset, int offset, int tile);
    void write_tile(int tile, ByteView bytes);
    void set_color(int& color, int step);

    Place place_;
    int time_of_day_ = 0;
    PixelBuffer tiles_;
    std::vector<Command> commands_;
    int next_ = 0;
    int timer_ = 0;
    Bytes buffer_; ///< one tile, two bits a pixel, that scrolls
    int water_color_ = -1, cave_color_ = -1;
    int frame_ = 0; ///< counts on through every tileset
    std::set<int> changed_tiles_;
    bool palette_changed_ = false;
};

} // namespace tavrel
