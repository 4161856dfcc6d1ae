/*
 * Draws a cartridge's creatures, trainers or walkers and hangs them on one sheet. The word given
 * picks a function from a table; it returns a list of pictures, often small sheets themselves,
 * which are joined into the big one. Pixels come as indices and get their colours from a palette
 * on the way. The third generation takes paths of its own: wide palettes, no player portraits, and
 * walkers drawn from its field data.
 */
#include <algorithm>
#include <set>

#include "game/core/result.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/import/codecs/vell_palette.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/player_portrait.h"
#include "game/render/world/sprite_image.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/object_picture.h"

namespace tavrel::workbench {

namespace {

constexpr int DAY = 1;

bool is_wide(const GameData& data) {
    return data.generation() == RomRegistry::GEN3;
}

// Pixels and palette are passed separately, so one picture can be shown in several colours. The
// last argument tells whether the data is of the third generation.
Picture coloured(const GameData& data, const PictureRef& picture, const Palette& palette) {
    return Gen2PicImage::from_indices(data.pictures().picture_pixels(picture), palette,
                                      is_wide(data));
}

/// From the front and from behind, in both colours, and the icon. Those who share a name look
/// alike.
std::vector<Picture> creatures(const GameData& data) {
    std::vector<Picture> looks;
    std::set<std::string> shown;
    for (int number = 1; number <= data.creatures().species_count(); ++number) {
        // The set refuses a name it already holds, so of several numbers with one name the lowest
        // is shown.
        if (!shown.insert(data.creatures().species(number).name).second) {
            continue;
        }
        std::vector<Picture> row;
        // The back is the inner loop, so a row reads front and back in the usual colours, then
        // front and back in the shiny ones.
        for (const bool shiny : {false, true}) {
            for (const bool back : {false, true}) {
                row.push_back(coloured(data, data.pictures().species_pic(number, back),
                                       data.creatures().palette(number, shiny)));
            }
        }
        const SharedBytes icon = data.sprites().species_icon_indices(number);
        // With no icon the strip is made from an empty view, and the row ends after its four
        // pictures.
        if (const TileStrip tiles(icon ? ByteView(*icon) : ByteView()); tiles.tiles > 0) {
            // The buffer is two tiles wide and four high, filled row by row: tile 5 goes to column
            // 1 of row 2, and eight tiles fill it.
            PixelBuffer both(2 * TILE, 4 * TILE);
            for (int tile = 0; tile < tiles.tiles; ++tile) {
                tiles.draw(tile, both, {tile % 2 * TILE, tile / 2 * TILE});
            }
            const Palette colors = data.sprites().party_menu_icon_palette();
            // Cartridges that give no palette for the icons get them in greys.
            row.push_back(Gen2PicImage::from_indices(
                both, colors.empty() ? VellPalette::monochrome() : colors));
        }
        looks.push_back(sheet_of(row, static_cast<int>(row.size())));
    }
    return looks;
}

/// The players as they introduce themselves and from behind, then every class of trainers.
std::vector<Picture> trainers(const GameData& data) {
    std::vector<Picture> looks;
    const bool gen1 = data.generation() == RomRegistry::GEN1;
    const Palette greys = VellPalette::monochrome();
    for (const bool female : {false, true}) {
        if (is_wide(data)) {
            break; // its players have no portraits
        }
        const PlayerPortrait portrait = player_portrait(data, female);
        looks.push_back(
            Gen2PicImage::from_indices(portrait.shades, gen1 ? greys : portrait.colors));
        // The first generation has one back picture, called "player", and is shown in greys; in
        // the second the name picks both the picture and its palette.
        const char* kind = gen1 ? "player" : female ? "nerra" : "tovan";
        looks.push_back(coloured(data, data.pictures().player_backpic(kind),
                                 gen1 ? greys : data.palettes().player_palette(kind)));
    }
    for (int number = 1; number <= data.trainers().trainer_count(); ++number) {
        const TrainerClass& trainer = data.trainers().trainer_class(number);
        Picture look = coloured(data, data.pictures().trainer_pic(number), trainer.palette);
        // Finished pictures are compared, colours included: the same drawing in another palette
        // stays. The list already holds the players, so a class that looks just like one of them
        // isn't hung again.
        if (std::ranges::find(looks, look) == looks.end()) {
            looks.push_back(std::move(look));
        }
    }
    return looks;
}

// Numbers are simply tried from 0 to 239, since no count is asked for here. One whose view from
// the south has no width is passed over.
std::vector<Picture> objects(const GameData& data) {
    constexpr int NUMBERS = 240;
    std::vector<Picture> looks;
    for (int number = 0; number < NUMBERS; ++number) {
        std::vector<Picture> row;
        for (const Gen3Direction facing : {SOUTH, NORTH, WEST}) {
            row.push_back(object_picture(data.gen3_field(), number, facing));
        }
        // The three views are joined before comparing, so two objects alike from the front but not
        // from behind are both shown.
        Picture look = sheet_of(row, 3);
        if (row.front().width > 0 && std::ranges::find(looks, look) == looks.end()) {
            looks.push_back(std::move(look));
        }
    }
    return looks;
}

/// Everybody who stands on maps, looking down, up and left.
std::vector<Picture> walkers(const GameData& data) {
    if (is_wide(data)) {
        return objects(data);
    }
    std::vector<Picture> looks;
    for (int number = 1; number <= data.sprites().overworld_sprite_count(); ++number) {
        // Numbers start at 1, and one without a sprite is left out, so a place on the sheet
        // doesn't tell the number.
        const auto sprite = data.sprites().overworld_sprite(number);
        if (!sprite) {
            continue;
        }
        std::vector<Picture> row;
        for (const int facing : {FACING_DOWN, FACING_UP, FACING_LEFT}) {
            const TileStrip tiles(data.sprites().overworld_sprite_indices(number));
            row.push_back(Gen2PicImage::from_indices(
                SpriteImage::frame(*sprite, tiles, facing),
                data.sprites().overworld_sprite_palette(sprite->default_palette, DAY)));
        }
        looks.push_back(sheet_of(row, 3));
    }
    return looks;
}

// Ties the word of the command line to the function that draws it. A new entry also has to be
// named in the refusal and in the command's description, which spell the words out.
struct Gallery {
    std::string_view name;
    std::vector<Picture> (*hang)(const GameData& data);
};
constexpr Gallery GALLERIES[] = {
    {"creatures", creatures}, {"trainers", trainers}, {"walkers", walkers}};

Record show_gallery(const Call& call) {
    Games games(call);
    const std::shared_ptr<GameData> data = games.called(call.arguments[0]);
    const auto* gallery = std::ranges::find(GALLERIES, call.arguments[1], &Gallery::name);
    if (gallery == std::end(GALLERIES)) {
        return Result::refusal("It shows creatures, trainers or walkers of a cartridge.")
            .to_record();
    }
    // Creatures and walkers come as one small sheet each, so --columns counts them and not their
    // single views. Without it six stand in a row.
    return write_picture(sheet_of(gallery->hang(*data), call.number("--columns", 6, 100)),
                         call.arguments[2], call.scale());
}

const Registered GALLERY{
    {"gallery",
     "GAME WHO OUT.png",
     "Hangs all of a cartridge's \"creatures\", \"trainers\" or \"walkers\" side by side.",
     {{"--columns 8", "so many side by side"}, SCALE},
     show_gallery}};

} // namespace

} // namespace tavrel::workbench
