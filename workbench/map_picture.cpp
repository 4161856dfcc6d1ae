#include "workbench/map_picture.h"

#include <algorithm>
#include <array>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files.h"
#include "game/core/text.h"
#include "game/data/game_library.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/world/map_data.h"
#include "game/rom/rom_registry.h"
#include "workbench/command.h"

namespace tavrel::workbench {
namespace {

constexpr int TILE = 8, CELL = 16, BLOCK = 32;
constexpr int DAY = Gen2WorldPalette::TIME_DAY, NIGHT = Gen2WorldPalette::TIME_NIGHT;

/// Colours of a map's tiles and of all who stand on it.
class MapPainter {
public:
    MapPainter(const GameData& data, const Gen2WorldMap& map, ByteView tiles, int time)
        : data_(data),
          map_(map),
          tileset_(*data.tilesets().world_tileset(map.tileset)),
          tiles_(tiles),
          time_(map.palette == 0 ? time : std::array{1, 1, 2, 0, 3}[map.palette % 5]) {
        for (int slot = 0; slot < SLOTS; ++slot) {
            palettes_.push_back(palette(slot));
        }
    }

    Picture paint() {
        picture_ = Picture(map_.width_blocks * BLOCK, map_.height_blocks * BLOCK);
        for (int y = 0; y < map_.height_blocks * 4; ++y) {
            for (int x = 0; x < map_.width_blocks * 4; ++x) {
                draw_tile(x, y, {0, 0, TILE, TILE}, false);
            }
        }
        for (const ObjectEvent& object : map_.events.objects) {
            draw_object(object);
        }
        return std::move(picture_);
    }

private:
    static constexpr int SLOTS = 8, WATER = 3, ROOF = 6, TEXT = 7;

    /// Which of the cartridge's palettes a slot takes.
    Palette palette(int slot) const {
        constexpr int INDOORS = 32, SEA = 40, SEA_AT_NIGHT = 41;
        const std::vector<Palette> own =
            data_.tilesets().special_map_palettes(map_.tileset, map_.environment);
        if (!own.empty()) {
            return own[static_cast<std::size_t>(slot)];
        }
        const bool room = map_.environment == 3 || map_.environment == 6;
        int number = time_ * SLOTS + slot;
        if (room) {
            number = slot == TEXT ? TEXT : time_ < NIGHT ? INDOORS + slot : number;
        } else if (map_.is_outside() && slot == WATER && time_ <= NIGHT) {
            number = time_ == NIGHT ? SEA_AT_NIGHT : SEA;
        }
        Palette colours = data_.tilesets().world_palette(number);
        const Palette roof = data_.tilesets().roof_palette(map_.group, time_ >= NIGHT);
        if (slot == ROOF && map_.is_outside() && roof.size() == 2 && colours.size() == 4) {
            colours[1] = roof[0];
            colours[2] = roof[1];
        }
        return colours;
    }

    void set(int x, int y, const Palette& colours, int shade) {
        if (x >= 0 && y >= 0 && x < picture_.width && y < picture_.height) {
            picture_.pixels[static_cast<std::size_t>(y * picture_.width + x)] =
                pixel_of(static_cast<std::size_t>(shade) < colours.size()
                             ? colours[static_cast<std::size_t>(shade)]
                             : MAGENTA);
        }
    }

    /// Grass over somebody's feet leaves its lightest pixels out.
    void draw_tile(int x, int y, Rect part, bool over) {
        const int block = map_.block_at(x / 4, y / 4);
        const int tile =
            tileset_.tile_index(block == 0 ? map_.border_block : block, y % 4 * 4 + x % 4);
        const int count = static_cast<int>(tiles_.size()) / (TILE * TILE);
        if (tile >= count) {
            return; // its file is broken
        }
        const Palette& colours = palettes_[static_cast<std::size_t>(tileset_.palette_index(tile))];
        for (int row = part.y; row < part.y + part.height; ++row) {
            for (int column = 0; column < TILE; ++column) {
                const int shade =
                    tiles_[static_cast<std::size_t>((row * count + tile) * TILE + column)];
                if (!over || shade != 0) {
                    set(x * TILE + column, y * TILE + row, colours, shade);
                }
            }
        }
    }

    void draw_object(const ObjectEvent& object) {
        constexpr int UP = 7, LEFT = 8, RIGHT = 9, LIFT = 4;
        const int number = object.sprite, way = object.movement;
        const auto [x, y] = object.cell;
        const int times = object.hour_1 < 0 ? object.hour_2 : -1;
        if (times >= 0 && (times >> time_ & 1) == 0) {
            return; // elsewhere at this time
        }
        if (x < 0 || y < 0 || x >= picture_.width / CELL || y >= picture_.height / CELL) {
            return;
        }
        const int icon = Gen2WorldSprite::mon_icon_for_sprite(number);
        const auto sprite = icon > 0 ? data_.sprites().overworld_icon(icon)
                                     : data_.sprites().overworld_sprite(number);
        if (!sprite) {
            return;
        }
        const Palette colours = data_.sprites().overworld_sprite_palette(
            object.palette == 0 ? sprite->default_palette : object.palette, time_);
        const ByteView pixels = icon > 0 ? data_.sprites().overworld_icon_indices(icon)
                                         : data_.sprites().overworld_sprite_indices(number);
        const int tiles = static_cast<int>(pixels.size()) / (TILE * TILE);
        const int facing = tiles < 12 ? 0 : way == UP ? 1 : way == LEFT || way == RIGHT ? 2 : 0;
        if (tiles < (facing + 1) * 4) {
            return; // its file is broken
        }
        for (int row = 0; row < CELL; ++row) {
            for (int column = 0; column < CELL; ++column) {
                const int tile = facing * 4 + row / TILE * 2 + column / TILE;
                const int shade = pixels[static_cast<std::size_t>(
                    (row % TILE * tiles + tile) * TILE + column % TILE)];
                if (shade != 0) {
                    set(x * CELL + (way == RIGHT ? CELL - 1 - column : column),
                        y * CELL + row - LIFT, colours, shade);
                }
            }
        }
        if (constexpr int GRASS = 0x18; map_.collision_at(x, y) == GRASS) {
            for (const int column : {0, 1}) {
                draw_tile(2 * x + column, 2 * y, {0, TILE - LIFT, TILE, LIFT}, true);
                draw_tile(2 * x + column, 2 * y + 1, {0, 0, TILE, TILE - LIFT}, true);
            }
        }
    }

    const GameData& data_;
    const Gen2WorldMap& map_;
    const Gen2WorldTileset& tileset_;
    const ByteView tiles_;
    const int time_;
    std::vector<Palette> palettes_;
    Picture picture_;
};

Record map_picture(const Call& call) {
    const std::string& id = call.arguments[0];
    const EditionFacts facts(call.folders);
    GameLibrary library(call.folders, facts);
    std::unique_ptr<GameData> data = library.open_argument(id);
    if (!data && RomRegistry::is_generation(id, RomRegistry::GEN2)) {
        const ImportedCountry country = import_country_maps(id);
        if (!country) {
            return country.to_record();
        }
        data = std::make_unique<GameData>(library, country.cache, Record{{"game_id", id}});
    }
    const std::vector<std::string> place = split_text(call.arguments[1], '/');
    const Gen2WorldMap* map =
        data && place.size() == 2
            ? data->maps().world_map(static_cast<int>(number_of_text(place[0])),
                                     static_cast<int>(number_of_text(place[1])))
            : nullptr;
    if (!map || !data->tilesets().world_tileset(map->tileset)) {
        return Result::refusal("There is no map " + call.arguments[1] + " in \"" + id + "\".")
            .to_record();
    }
    const int time = call.launch.value_of("--time") == "night" ? NIGHT : DAY;
    const auto scale = static_cast<int>(
        std::clamp<std::int64_t>(number_of_text(call.launch.value_of("--scale"), 1), 1, 8));
    const ByteView tiles =
        data->tilesets().map_tile_indices(map, data->tilesets().world_tileset(map->tileset));
    return write_picture(draw_map(*data, *map, tiles, time), call.arguments[2], scale);
}

const Registered COMMAND{{"map", "GAME GROUP/MAP OUT.png",
                          "Draws a map with its people (--time night, --scale N). An edition that "
                          "is not imported shows our own country.",
                          map_picture}};

} // namespace

Picture draw_map(const GameData& data, const Gen2WorldMap& map, ByteView tiles, int time) {
    return MapPainter(data, map, tiles, time).paint();
}

} // namespace tavrel::workbench
