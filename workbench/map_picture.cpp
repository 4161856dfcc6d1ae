/*
 * Draws a whole map, both for the "map" command and, through draw_map, for other pictures of the
 * workbench. The command first finds the game's data: from the library, from maps imported for a
 * second-generation name that the library does not open, or from what Games offers under that
 * name. It then looks for the map among the third generation's fields and, if there is none, among
 * the second generation's maps. The two kinds are drawn in different ways, but both end as a
 * flattened Picture.
 */
#include "workbench/map_picture.h"

#include <algorithm>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/gen3_field_data.h"
#include "game/data/world/map_data.h"
#include "game/gen3/field/video/field_vram.h"
#include "game/render/world/effects/effects.h"
#include "game/render/world/world_renderer.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/world_api.h"
#include "game/world/screen/map/world_scene.h"
#include "workbench/command.h"
#include "workbench/object_picture.h"

namespace tavrel::workbench {
namespace {

// The position of a name is the time number that draw_map gets, so the order matters: "night" is
// passed on as 2.
constexpr std::string_view TIMES[] = {"morning", "day", "night", "dark"};

/// The third generation's fields draw themselves; here those who stand there from the beginning lie
/// on top.
Picture draw_field(const Gen3FieldData& data, const Gen3Map& map) {
    constexpr int CELL = 16;
    const auto grid = Gen3MapGrid::open(data, map.id);
    const Gen3FieldVram vram(data.tileset(map, false), data.tileset(map, true));
    ScreenFrame frame{map.width * CELL, map.height * CELL};
    frame.layers.push_back({share(vram.draw(
        *grid, {Gen3MapGrid::MAP_OFFSET, Gen3MapGrid::MAP_OFFSET, map.width, map.height}))});
    std::vector<Gen3ObjectTemplate> objects = map.objects;
    // Those further down the map are drawn later and so cover those behind them. The sort is
    // stable, which keeps the map's own order within a row.
    std::ranges::stable_sort(objects, {}, [](const auto& object) { return object.cell.y; });
    for (const Gen3ObjectTemplate& object : objects) {
        // A movement type beyond the table faces nowhere instead of reading past its end.
        const auto type = static_cast<std::size_t>(object.movement_type);
        Picture look = object_picture(
            data, object.graphics_id,
            type < data.movement_types().size() ? data.movement_types()[type].facing : NOWHERE);
        if (look.width > 0) {
            // A look is centred on its cell and stands on the cell's lower edge. One of 16 by 32
            // pixels at cell 3, 5 lies at x = 48 and y = 6 * 16 - 32 = 64; one 32 pixels wide
            // would begin 8 further left, at 40.
            const double x = object.cell.x * CELL + (CELL - look.width) / 2;
            const double y = (object.cell.y + 1) * CELL - look.height;
            frame.layers.push_back({share(std::move(look)), x, y});
        }
    }
    return flatten(frame);
}

Record map_picture(const Call& call) {
    const std::string& id = call.arguments[0];
    Games games(call);
    std::shared_ptr<GameData> data = games.library.open_argument(id);
    if (!data && RomRegistry::is_generation(id, RomRegistry::GEN2)) {
        const ImportedCountry country = import_country_maps(id);
        if (!country) {
            return country.to_record();
        }
        data = std::make_unique<GameData>(games.library, country.cache, Record{{"game_id", id}});
    } else if (!data) {
        data = games.called(id);
    }
    // "24/4" means group 24, map 4. Text that does not have exactly two parts becomes -1, -1 and
    // is looked up like other numbers.
    const std::vector<std::string> place = split_text(call.arguments[1], '/');
    const MapId map_id = place.size() == 2 ? MapId{static_cast<int>(number_of_text(place[0])),
                                                   static_cast<int>(number_of_text(place[1]))}
                                           : MapId{-1, -1};
    if (const Gen3Map* field = data->gen3_field().map(map_id)) {
        return write_picture(draw_field(data->gen3_field(), *field), call.arguments[2],
                             call.scale());
    }
    const Gen2WorldMap* map = data->maps().world_map(map_id.group, map_id.number);
    if (!map || !data->tilesets().world_tileset(map->tileset)) {
        return Result::refusal("There is no map " + call.arguments[1] + " in \"" + id + "\".")
            .to_record();
    }
    const std::string asked = call.launch.value_of("--time");
    // Without "--time" it is day. The search gives a pointer into TIMES, and its distance from the
    // beginning is the number of the time.
    const auto* time = std::ranges::find(TIMES, asked.empty() ? "day" : asked);
    if (time == std::end(TIMES)) {
        return Result::refusal("The time is morning, day, night or dark.").to_record();
    }
    return write_picture(draw_map(*data, *map, static_cast<int>(time - TIMES)), call.arguments[2],
                         call.scale());
}

const Registered MAP{{"map",
                      "GAME GROUP/MAP OUT.png",
                      "Draws a map with its people.",
                      {{"--time night", "or morning, day, dark"}, SCALE},
                      map_picture}};

} // namespace

Picture draw_map(const GameData& data, const Gen2WorldMap& map, int time,
                 const Gen2WorldAnimation* animation) {
    const auto api = Gen2WorldAPI::open(data, map.id());
    if (!api) {
        return {}; // its tileset is broken
    }
    // The time has to be set before the scene and the light are taken from the world, since both
    // are made from the world as it is then. Night and dark share the later number, 20; morning
    // and day share 12.
    set_object_time(api->world(), time >= Gen2WorldPalette::TIME_NIGHT ? 20 : 12, time);
    const WorldScene scene = map_scene(api->world());
    const WorldLook look{.light = world_light(api->world())};
    return flatten({scene.view.width,
                    scene.view.height,
                    {},
                    Gen2WorldRenderer().draw(scene, look, Gen2WorldEffects(), animation)});
}

} // namespace tavrel::workbench
