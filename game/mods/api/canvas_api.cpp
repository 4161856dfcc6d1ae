/*
 * Lets a mod's renderer put pictures on its canvas. They come from three sources: what the program
 * itself would draw, reached through the callbacks in `built_in`; the cartridge's letters,
 * creatures and sprites, which are palette indices until colours are added here; and the mod's own
 * colours and bytes. Where a callback or a piece of data is absent, the method draws nothing and
 * the renderer goes on. Only `pixels` reports an error, when its bytes do not fit the size.
 */
#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/import/codecs/vell_palette.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/view/mod_canvas.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/font.h"
#include "game/render/world/sprite_image.h"
#include "game/rom/rom_registry.h"
#include "game/world/screen/map/world_scene.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

// The longest side, in pixels, of a picture built at a mod's wish. It bounds the memory that one
// call can ask for: at four bytes a pixel, 4096 by 4096 comes to 64 MiB.
constexpr int MAX_SIDE = 4096;

ModCanvas& canvas(const ModCall& call) {
    return call.self<ModCanvas>();
}

/// {red, green, blue, opacity}, each from 0 to 1; black and opaque where it says nothing.
Pixel color_of(const List& color) {
    // Only the opacity names a fallback of 1.0, so {1, 0, 0} is opaque red, while {1, 0, 0, 0.5}
    // lets half of the ground through.
    return pixel_of({static_cast<float>(as_real(value_at(color, 0))),
                     static_cast<float>(as_real(value_at(color, 1))),
                     static_cast<float>(as_real(value_at(color, 2))),
                     static_cast<float>(as_real(value_at(color, 3), 1.0))});
}

/// What somebody wears: in the first generation that depends on the map.
Palette clothes_of(const ModCanvas& canvas, int palette) {
    // Other generations are asked for the colours of the day, whatever the hour in the world.
    constexpr int DAY = 1;
    // The canvas must have its data here; `sprite` calls this only after it has found a sprite in
    // that data.
    const GameData& data = *canvas.data;
    // The canvas does not keep the stage alive. The locked pointer does so while the map and its
    // light are read below; without a stage there is no map to take colours from, and the
    // monochrome palette serves instead.
    const auto stage = canvas.stage.lock();
    if (data.generation() != RomRegistry::GEN1) {
        return data.sprites().overworld_sprite_palette(palette, DAY);
    }
    return stage ? Gen2WorldPalette::overworld_sprite_colors(data, *stage->world.map, palette,
                                                             world_light(stage->world))
                 : VellPalette::monochrome();
}

constexpr ModMethod CANVAS_METHODS[] = {
    {"size", "() -> {width, height}", "",
     [](ModCall& call) {
         const Size size = canvas(call).size();
         call.answer(List{size.width, size.height});
     }},
    {"built_in", "(x, y)", "The picture that the program would show.",
     [](ModCall& call) {
         // The callback may be unset, and must be tested before it is called.
         if (canvas(call).built_in.whole) {
             canvas(call).blend_own(canvas(call).built_in.whole(),
                                    {call.number(1), call.number(2)});
         }
     }},
    {"ground", "(x, y)", "The map alone. Battles have none.",
     [](ModCall& call) {
         if (canvas(call).built_in.ground) {
             canvas(call).blend_own(canvas(call).built_in.ground(),
                                    {call.number(1), call.number(2)});
         }
     }},
    {"row", "(x, y, position)",
     "What stands at that position of the list, from 1. It is cut off at the edge of the whole "
     "picture, or as far beyond it as draw_reach_pixels() says.",
     [](ModCall& call) {
         // Unlike `ground`, this callback hands back no picture: it draws straight into the
         // canvas's own. The position is passed on as the mod counts it, from 1.
         if (canvas(call).built_in.put_row) {
             canvas(call).built_in.put_row(call.number(3), canvas(call).picture,
                                           {call.number(1), call.number(2)});
         }
     }},
    {"fill", "(x, y, width, height, color)",
     "color: {red, green, blue, opacity}, each from 0 to 1; what is not opaque tints.",
     [](ModCall& call) {
         canvas(call).fill({call.number(1), call.number(2), call.number(3), call.number(4)},
                           color_of(call.list(5)));
     }},
    {"text", "(x, y, text, color)", "One line in the cartridge's letters.",
     [](ModCall& call) {
         const auto font = Gen2Font::from_data(canvas(call).data.get());
         const std::string text = call.text(3);
         // The width follows from the encoded cells and not from the bytes of the text, which
         // differ for letters such as é. Without a font the count is 0, which ends the call below.
         const int cells = font ? static_cast<int>(font->encode(text).size()) : 0;
         // 4096 / 8 allows 512 cells. A longer line is left out whole and not cut off, and the
         // test comes before the buffer is made.
         if (cells == 0 || cells > MAX_SIDE / 8) {
             return;
         }
         PixelBuffer line(cells * 8, 8);
         font->draw_text(text, line, {});
         // The same ink fills all four places of the palette, so every shade that is drawn comes
         // out in the one colour.
         const Color ink = color_of_pixel(color_of(call.list(4)));
         canvas(call).blend(Gen2PicImage::from_indices(line, {ink, ink, ink, ink}, true),
                            {call.number(1), call.number(2)});
     }},
    {"creature", "(x, y, species, back, shiny)", "Its picture in battles.",
     [](ModCall& call) {
         if (const auto& data = canvas(call).data) {
             const int species = call.number(3);
             // `back` chooses the pixels and `shiny` only the palette, so a shiny creature has the
             // same shape as a plain one.
             const PictureRef picture = data->pictures().species_pic(species, call.flag(4));
             canvas(call).blend(
                 Gen2PicImage::from_indices(data->pictures().picture_pixels(picture),
                                            data->creatures().palette(species, call.flag(5)), true),
                 {call.number(1), call.number(2)});
         }
     }},
    {"sprite", "(x, y, sprite, facing, frame)", "Somebody of the map, 16 by 16 pixels.",
     [](ModCall& call) {
         const auto& data = canvas(call).data;
         // Missing data and an unknown sprite number both end as an empty optional, so the one
         // test below covers both.
         const auto sprite = data ? data->sprites().overworld_sprite(call.number(3)) : std::nullopt;
         if (sprite) {
             const PixelBuffer shades = SpriteImage::frame(
                 *sprite, TileStrip(data->sprites().overworld_sprite_indices(sprite->number)),
                 call.number(4), call.number(5));
             canvas(call).blend(
                 Gen2PicImage::from_indices(
                     shades, clothes_of(canvas(call), sprite->default_palette), true),
                 {call.number(1), call.number(2)});
         }
     }},
    {"pixels", "(x, y, width, height, bytes)",
     "A picture of your own: a text of four bytes for each pixel, red, green, blue and opacity.",
     [](ModCall& call) {
         const int width = call.number(3), height = call.number(4);
         const std::string bytes = call.bytes(5);
         // The sides are tested first, so the product is reckoned only from numbers between 1 and
         // 4096 and cannot overflow. A picture of 16 by 16 needs exactly 16 * 16 * 4 = 1024 bytes.
         if (width < 1 || height < 1 || width > MAX_SIDE || height > MAX_SIDE ||
             bytes.size() != static_cast<std::size_t>(width) * height * sizeof(Pixel)) {
             // This has to leave the method: nothing below tests the sizes again.
             call.fail("the bytes do not make such a picture");
         }
         Picture picture(width, height);
         // The bytes go in unchanged, so the order that mods are told, red, green, blue, opacity,
         // must stay the order of Pixel's members in memory. The exact size test above keeps the
         // copy inside the picture.
         std::copy(bytes.begin(), bytes.end(), reinterpret_cast<char*>(picture.pixels.data()));
         canvas(call).blend(picture, {call.number(1), call.number(2)});
     }},
};
constexpr ModTopic CANVAS_TOPICS[] = {{"", CANVAS_METHODS}};

// A raw string: line breaks and quotes reach the reader as they stand here. It ends at the first
// closing bracket that is directly followed by a double quote, so the example must not contain
// that pair.
constexpr const char* HELP = R"(What a renderer's draw(canvas) draws on, in pixels.

A view of the map need not begin with nothing. `ground` draws the map without anybody and anything on
it, and `row` adds what stands at a position of the list that `set_draw_list` got. Both take the corner
of the whole picture, as `built_in` does: at 0, 0 everybody stands in his place, and all rows in their
order make the picture of `built_in`. Here the player is alone:

    local lonely = {}

    function lonely:register(host)
        host:register_world_renderer("lonely", function()
            local view = {}
            function view:set_world() end
            function view:set_time_of_day() end
            function view:refresh() end
            function view:refresh_animation() end
            function view:set_draw_list(rows) self.rows = rows end
            function view:draw(canvas)
                canvas:ground(0, 0)
                for position, row in ipairs(self.rows) do
                    if row.owner == -1 then canvas:row(0, 0, position) end
                end
            end
            return view
        end, "LONELY")
    end

    return lonely

A row's `owner` is -1 for the player, the `index` of somebody in `world:objects()`, -3 for who follows
the player and for what mods bring, and -2 for all others. Its `role` tells what it is: "player",
"object", "emote", or the "grass" that covers somebody's feet. That has the colours of the map: a view
that tints the ground leaves it out. The player chooses the view in the START menu, below MODS.)";

} // namespace

constinit const ModApi MOD_CANVAS_API{"canvas", HELP, CANVAS_TOPICS};

} // namespace tavrel
