/*
 * Draws single pieces of the game for the "picture" command. PIECES ties a name to a drawing
 * function and a usual number of frames; the command fills a Scene with data, services, frame
 * count and species and calls that function once for each picture of the film. Each function
 * builds its screen anew and plays it from the beginning up to the scene's frame, so a picture
 * depends on its frame count and not on a screen left over from the one before. Several pieces lie
 * over the Harbour, which replays its water in the same way.
 */
#include <cstdlib>

#include "game/core/result.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/world/map_data.h"
#include "game/input/keys.h"
#include "game/render/menu/world_menu.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_animation.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/text_box.h"
#include "game/render/viewer/picture_viewer.h"
#include "game/render/viewer/text_viewer.h"
#include "game/render/world/world_animation.h"
#include "game/save/new_game.h"
#include "game/save/save_store.h"
#include "game/world/beginnings/new_game_screen.h"
#include "game/world/cutscenes/evolution_screen.h"
#include "game/world/cutscenes/hatch_screen.h"
#include "game/world/outside/gift_screen.h"
#include "journey/friend.h"
#include "test_game/test_services.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/map_picture.h"

namespace tavrel::workbench {

namespace {

constexpr Size WINDOW{ScreenHost::WIDTH, ScreenHost::HEIGHT}, WIDE_WINDOW{320, 180};

// Made anew for each picture, but the services behind it are shared by the whole film, so their
// folder and random numbers carry over from one picture to the next.
struct Scene {
    const GameData& data;
    TestServices& services;
    int frames;  ///< that have passed
    int species; ///< that is shown
};

/// The place where the player's story begins, with its water and flowers as they are now.
class Harbour {
public:
    // Plays the animation from its start, which makes the tiles as old as the scene. If the map or
    // its tileset is missing, tileset_ stays null and show paints a white field instead.
    explicit Harbour(const Scene& scene)
        : data_(scene.data), map_(scene.data.maps().world_map(24, 4)) {
        if (map_) {
            tileset_ = data_.tilesets().world_tileset(map_->tileset);
            moving_.configure({&data_, map_, tileset_, {}});
        }
        for (int i = 0; i < scene.frames; ++i) {
            moving_.advance_frame();
        }
    }

    const Gen2WorldAnimation& tiles() const { return moving_; }

    /// Fills the host's view with the land round the pier.
    void show(ScreenHost& host) const {
        constexpr Point PIER{80, 192};
        if (!tileset_) {
            host.display_field(WHITE);
            return;
        }
        Layer layer;
        layer.picture = share(draw_map(data_, *map_, Gen2WorldPalette::TIME_DAY, &moving_));
        const Point picture = host.interface_origin();
        // Puts the pier at the corner of the interface, then keeps the map's lower edge from
        // rising above that of the view. With that corner at 0, 0, a view 144 high and a map 288
        // high, y would be -192, but the limit of 144 - 288 makes it -144.
        layer.x = picture.x - PIER.x;
        layer.y = std::max(picture.y - PIER.y, host.view_size().height - layer.picture->height);
        host.display_map(layer);
    }

private:
    const GameData& data_;
    const Gen2WorldMap* map_;
    const Gen2WorldTileset* tileset_ = nullptr;
    Gen2WorldAnimation moving_;
};

/// Over the harbour, in a window as large as the handheld's picture.
Picture over_harbour(const Scene& scene, const Layer& layer) {
    ScreenHost host;
    host.begin(WINDOW, false);
    Harbour(scene).show(host);
    host.display(layer);
    return flatten(host.frame());
}

/// Somebody reads it who answers half a second after the arrow has come.
Picture dialogue(const Scene& scene) {
    constexpr int READING = 30;
    Gen2TextBox box(scene.services.services, scene.data);
    box.visible = true;
    box.show_text(
        "The evening boat\nis late again.\uE001Not that anybody\uE001here minds.\uE000"
        "Wait\uE007…\nThere it comes!");
    for (int frame = 0, waiting = 0; frame < scene.frames; ++frame) {
        box.advance_frame();
        // Counts the frames since the text came to rest and starts again while letters appear. As
        // the count is compared for equality, each pause gets one press, at its 30th frame.
        waiting = box.is_revealing() ? 0 : waiting + 1;
        if (waiting == READING) {
            box.advance();
        }
    }
    return over_harbour(scene, box.layer());
}

Picture menu(const Scene& scene) {
    const std::shared_ptr<const Gen2Font> font = Gen2Font::from_data(&scene.data);
    Gen2WorldMenu menu;
    menu.options = {"VELLDEX", "MIRELK", "PACK", "SAVE", "OPTION", "EXIT"};
    menu.flags = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP;
    menu.box_left = 10;
    menu.box_top = 0;
    menu.box_right = 19;
    // Moves the cursor once, so that the picture shows it away from where it starts.
    menu.move(Button::DOWN);
    Gen2MenuBox box = menu.box();
    box.fit_items(static_cast<int>(menu.options.size()));

    const Size size = box.border_size();
    const Point corner = box.border_position();
    PixelBuffer page(size.width * 8, size.height * 8);
    // The page begins at the box's corner, while the box gives its positions in cells of the whole
    // screen. With the corner at 10, 0, the cell 12, 2 lies at pixel 16, 16 of the page.
    const auto place = [corner](Point cell) {
        return Point{(cell.x - corner.x) * 8, (cell.y - corner.y) * 8};
    };
    // Without a font the page stays blank, but it is still coloured and placed like the finished
    // menu.
    if (font) {
        font->draw_box(0, page, {}, size);
        for (int i = 0; i < static_cast<int>(menu.options.size()); ++i) {
            font->draw_text(as_text(value_at(menu.options, i)), page, place(box.item_position(i)));
        }
        font->draw_text("▶", page, place(box.cursor_position(menu.selected_index())));
    }
    Layer layer;
    layer.picture = share(Gen2PicImage::from_indices(page, {WHITE, WHITE, BLACK, BLACK}));
    layer.x = corner.x * 8;
    layer.y = corner.y * 8;
    return over_harbour(scene, layer);
}

/// Every look that the creature takes when it is met in a menu.
Picture creature(const Scene& scene) {
    const PixelBuffer strip =
        Gen2PicImage::frontpic_strip(scene.data, scene.data.pictures().species_pic(scene.species),
                                     scene.data.pictures().species_pic_animation(scene.species));
    const Palette palette = scene.data.creatures().palette(scene.species);
    // A species without an animation gets an empty one, and the check after the loop covers the
    // case that this yields no look.
    Gen2PicAnimation animation(
        scene.data.pictures().pic_animation(scene.species).value_or(PictureAnimation()),
        Gen2PicAnimation::Kind::MON_MENU);
    std::vector<Picture> looks;
    while (!animation.finished()) {
        Picture look = Gen2PicImage::from_indices(
            Gen2PicImage::animation_box_indices(animation.box(), strip), palette);
        // Keeps each look once, in the order of its first appearance, however often the animation
        // comes back to it.
        if (std::ranges::find(looks, look) == looks.end()) {
            looks.push_back(std::move(look));
        }
        animation.advance();
    }
    // An animation that is finished from the start adds nothing; the whole strip is shown then, so
    // the sheet has at least one picture.
    if (looks.empty()) {
        looks.push_back(Gen2PicImage::from_indices(strip, palette));
    }
    return sheet_of(looks, 8);
}

/// The looks of every tile of the harbour that moves, a row for each.
Picture tileset(const Scene& scene) {
    constexpr int SCALE = 4;
    const Harbour harbour(scene);
    const Palette greys{WHITE, {0.7F, 0.7F, 0.7F}, {0.4F, 0.4F, 0.4F}, BLACK};
    std::vector<Picture> rows;
    // The tiles lie side by side, 8 pixels each, so the width gives their number: 128 pixels would
    // be 16 tiles.
    for (int tile = 0; tile < harbour.tiles().current_indices().width / 8; ++tile) {
        ScreenFrame row{0, 8 * SCALE, pixel_of(WHITE), {}};
        for (const PixelBuffer& look : harbour.tiles().tile_frames(tile)) {
            Layer layer;
            layer.picture = share(Gen2PicImage::from_indices(look, greys));
            layer.x = row.width;
            layer.scale = SCALE;
            row.layers.push_back(layer);
            // A look takes 8 * 4 = 32 pixels and a gap of 4 follows, 36 in all. Three looks lie at
            // 0, 36 and 72 in a row 108 wide. The row starts at width 0 and grows with its layers,
            // and a tile without looks gets no row.
            row.width += 9 * SCALE;
        }
        if (!row.layers.empty()) {
            rows.push_back(flatten(row));
        }
    }
    return sheet_of(rows, 1);
}

/// Half way to the dark, in a window that the map fills.
Picture cover(const Scene& scene) {
    ScreenHost host;
    host.begin(WIDE_WINDOW, true);
    // The cover begins first and then ages by the scene's frames. The harbour counts the same
    // number for itself, so the water and the cover are equally old.
    host.play_view_cover({});
    for (int i = 0; i < scene.frames; ++i) {
        host.advance_frame();
    }
    Harbour(scene).show(host);
    return flatten(host.frame());
}

Picture species(const Scene& scene) {
    PictureViewer viewer(scene.services.options, &scene.data);
    // Reaches the species by turning pages from the first: number 25 takes 24 presses.
    for (int i = 1; i < scene.species; ++i) {
        viewer.handle_key(keys::RIGHT);
    }
    return flatten(viewer.frame(WINDOW));
}

/// The letters, and the text box in each of its frames.
Picture font(const Scene& scene) {
    TextViewer viewer(scene.services.services, &scene.data);
    viewer.handle_key(keys::C);
    for (int i = 0; i < scene.frames; ++i) {
        viewer.advance_frame();
    }
    std::vector<Picture> borders;
    // Each border is drawn before the key moves on to the next, so the one set at the start is
    // included. No frame passes in between, which keeps the viewer at the same moment in all of
    // them.
    for (int i = 0; i < Gen2Options::FRAME_COUNT; ++i) {
        borders.push_back(flatten(viewer.frame(WINDOW)));
        viewer.handle_key(keys::F);
    }
    return sheet_of(borders, 4);
}

/// A new game in which A is pressed every second.
Picture newgame(const Scene& scene) {
    constexpr int READING = 60;
    Gen2SaveStore store(scene.services.folder.path() / "slots", scene.services.clock,
                        scene.services.log);
    NewGameScreen screen(scene.services.services, scene.data, store, {.slot = 0});
    for (int frame = 0; frame < scene.frames; ++frame) {
        screen.advance_frame();
        // Presses A at the end of each full second, after frames 59, 119 and 179 when counted from
        // 0. The usual 200 frames therefore hold three presses.
        if (frame % READING == READING - 1) {
            screen.handle_button(Button::A);
        }
    }
    return flatten(screen.frame(WINDOW));
}

/// The shown species evolves into its next.
Picture evolution(const Scene& scene) {
    // A species with several evolutions takes the first in its list. One without any evolves into
    // itself, so the screen can be drawn for it too.
    const std::vector<Evolution>& rows = scene.data.creatures().species(scene.species).evolutions;
    const auto screen = EvolutionScreen::open(
        scene.services.services, scene.data,
        {{.old_species = scene.species,
          .new_species = rows.empty() ? scene.species : rows.front().target,
          .evolving_name = scene.data.creatures().species(scene.species).name}});
    for (int frame = 0; frame < scene.frames; ++frame) {
        screen->advance_frame();
        // Pressed after each frame, so that a text waiting for the player does not hold up the
        // scene.
        screen->handle_button(Button::A);
    }
    return flatten(screen->frame(WINDOW));
}

/// An egg with the shown species in it.
Picture hatching(const Scene& scene) {
    // The egg holds the first party member, named after its species. As in evolution, A is pressed
    // after each frame to keep it going.
    HatchScreen screen(scene.services.services, scene.data,
                       {{.party_index = 0,
                         .species = scene.species,
                         .nickname = scene.data.creatures().species(scene.species).name}},
                       {.shell = scene.data.sprites().overworld_sprite_palette(0, 1)});
    for (int frame = 0; frame < scene.frames; ++frame) {
        screen.advance_frame();
        screen.handle_button(Button::A);
    }
    return flatten(screen.frame(WINDOW));
}

/// A gift from the player of another save, in which A is pressed every second.
Picture gift(const Scene& scene) {
    constexpr int READING = 60;
    Gen2SaveStore store(scene.services.folder.path() / "slots", scene.services.clock,
                        scene.services.log);
    // The friend's save goes into the store before the screen is opened on it, as the gift comes
    // from another save.
    add_friend(store, scene.services, scene.data, "KILNKIT");
    auto save = create_new_game(scene.data, 0, "NERA", scene.services.random);
    save->mystery_gift.daily_partners = 0;
    const auto screen =
        Gen2MysteryGiftScreen::open(scene.services.services, scene.data, store, *save);
    for (int frame = 0; screen && frame < scene.frames; ++frame) {
        screen->advance_frame();
        if (frame % READING == READING - 1) {
            screen->handle_button(Button::A);
        }
    }
    // If the screen does not open, no frame is played and a picture of one pixel takes its place,
    // so that the film still gets something to lay out.
    return screen ? flatten(screen->frame(WINDOW)) : Picture(1, 1);
}

struct Piece {
    std::string_view name;
    int frames; ///< that pass unless the caller says otherwise
    Picture (*draw)(const Scene&);
};

// The names in a refusal are gathered from this table, but those in the command's description
// below are written by hand, so a new piece has to be added there too.
constexpr Piece PIECES[] = {
    {"dialogue", 78, dialogue}, {"menu", 0, menu},         {"creature", 0, creature},
    {"tileset", 0, tileset},    {"cover", 16, cover},      {"species", 0, species},
    {"font", 60, font},         {"newgame", 200, newgame}, {"evolution", 60, evolution},
    {"hatching", 60, hatching}, {"gift", 30, gift},
};

Record picture(const Call& call) {
    const auto piece = std::ranges::find(PIECES, call.arguments[0], &Piece::name);
    if (piece == std::end(PIECES)) {
        std::vector<std::string> names;
        for (const Piece& known : PIECES) {
            names.emplace_back(known.name);
        }
        return Result::refusal("It draws one of these: " + join_texts(names, ", ")).to_record();
    }
    Games games(call);
    // The data and the services are made once and outlive the loop, because each Scene merely
    // refers to them.
    const std::shared_ptr<GameData> data = games.any();
    TestServices services;
    const int from = call.number("--frames", piece->frames, 100000),
              species = call.number("--species", 1, 255), pictures = call.number("--film", 1, 400),
              every = call.number("--every", 1, 1000);
    std::vector<Picture> film;
    // Draws at least one picture. "--frames 60 --film 3 --every 4" draws the frames 60, 64 and 68;
    // as each is played from the beginning, that is 192 frames of work, and long films of late
    // frames take accordingly longer.
    for (int i = 0; i < std::max(pictures, 1); ++i) {
        film.push_back(piece->draw({*data, services, from + i * every, species}));
    }
    return write_picture(sheet_of(film, 10), call.arguments[1], call.scale());
}

const Registered PICTURE{
    {"picture",
     "PIECE OUT.png",
     "Draws a dialogue, menu, creature, tileset, cover, species, font, newgame, evolution, "
     "hatching or gift.",
     {{"--game GAME", "from that cartridge"},
      {"--species 25", "of whom"},
      {"--frames 60", "so long after its start"},
      {"--film 8", "so many pictures,"},
      {"--every 4", "with so many frames between them"},
      SCALE},
     picture}};

} // namespace

} // namespace tavrel::workbench
