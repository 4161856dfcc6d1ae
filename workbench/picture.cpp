#include <cstdlib>

#include "cartridge_kit/data/sample_game.h"
#include "cartridge_kit/data/test_services.h"
#include "game/core/result.h"
#include "game/core/text.h"
#include "game/render/menu/world_menu.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_animation.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/text_box.h"
#include "game/render/viewer/picture_viewer.h"
#include "game/render/viewer/text_viewer.h"
#include "game/render/world/world_animation.h"
#include "workbench/command.h"

namespace tavrel::workbench {

namespace {

constexpr Size WINDOW{480, 432}; // three times the handheld's picture

struct Scene {
    const GameData& data;
    TestServices& services;
    int frames;  ///< that have passed
    int species; ///< that is shown
};

/// Pictures side by side, on white.
Picture row_of(const std::vector<Picture>& pictures, int scale) {
    ScreenFrame frame{0, 0, pixel_of(WHITE), {}};
    for (const Picture& picture : pictures) {
        Layer layer;
        layer.picture = share(picture);
        layer.x = frame.width;
        layer.scale = scale;
        frame.layers.push_back(layer);
        frame.width += (picture.width + 4) * scale;
        frame.height = std::max(frame.height, picture.height * scale);
    }
    return flatten(frame);
}

/// A pond in a meadow, as the first tileset shows it now.
SharedPicture meadow(const Gen2WorldAnimation& animation) {
    constexpr int GRASS = 0, FLOWER = 3, WATER = 20;
    const Gen2PicImage::ColorTable green = Gen2PicImage::lookup(
        {{0.9F, 1, 0.8F}, {0.6F, 0.85F, 0.45F}, {0.35F, 0.6F, 0.3F}, {0.75F, 0.2F, 0.2F}});
    const Gen2PicImage::ColorTable blue =
        Gen2PicImage::lookup({WHITE, {0.6F, 0.8F, 1}, {0.3F, 0.5F, 0.95F}, {0.1F, 0.2F, 0.5F}});
    const TileStrip tiles(animation.current_indices().pixels);
    Picture picture(Gen2Screen::WIDTH, Gen2Screen::HEIGHT);
    for (int row = 0; row < 18; ++row) {
        for (int column = 0; column < 20; ++column) {
            const bool pond = row >= 4 && row < 10 && column >= 6 && column < 15;
            const int tile = pond ? WATER : (column * 7 + row * 5) % 11 == 0 ? FLOWER : GRASS;
            Gen2PicImage::blit_tile(picture, tiles, tile, {column * 8, row * 8},
                                    pond ? blue : green);
        }
    }
    return share(std::move(picture));
}

Gen2WorldAnimation tileset_at(const Scene& scene) {
    Gen2WorldAnimation animation;
    animation.configure({&scene.data, nullptr, scene.data.world_tileset(1), {}});
    for (int i = 0; i < scene.frames; ++i) {
        animation.advance_frame();
    }
    return animation;
}

Layer map_layer(const Scene& scene) {
    Layer layer;
    layer.picture = meadow(tileset_at(scene));
    return layer;
}

Picture dialogue(const Scene& scene) {
    Gen2TextBox box(scene.services.services, scene.data);
    box.visible = true;
    box.show_text("The evening boat\nis late again.\uE001Not that anybody\nhere minds.");
    for (int i = 0; i < scene.frames; ++i) {
        box.advance_frame();
    }
    Gen2Screen host;
    host.begin(WINDOW, false);
    host.display_content(map_layer(scene));
    host.display(box.layer());
    return flatten(host.frame());
}

Picture menu(const Scene& scene) {
    const std::shared_ptr<const Gen2Font> font = Gen2Font::from_data(&scene.data);
    Gen2WorldMenu menu;
    menu.options = {"VELLDEX", "VELLé", "PACK", "SAVE", "EXIT"};
    menu.flags = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP;
    menu.box_left = 10;
    menu.box_top = 0;
    menu.box_right = 19;
    menu.move(Button::DOWN);
    Gen2MenuBox box = menu.box();
    box.fit_items(static_cast<int>(menu.options.size()));

    const Size size = box.border_size();
    const Point corner = box.border_position();
    PixelBuffer page(size.width * 8, size.height * 8);
    const auto place = [corner](Point cell) {
        return Point{(cell.x - corner.x) * 8, (cell.y - corner.y) * 8};
    };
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
    Gen2Screen host;
    host.begin(WINDOW, false);
    host.display_content(map_layer(scene));
    host.display(layer);
    return flatten(host.frame());
}

/// Every look that the creature takes when it is met in a menu.
Picture creature(const Scene& scene) {
    const PixelBuffer strip =
        Gen2PicImage::frontpic_strip(scene.data, scene.data.species_pic(scene.species),
                                     scene.data.species_pic_animation(scene.species));
    const Palette palette = scene.data.palette(scene.species);
    Gen2PicAnimation animation(scene.data.pic_animation(scene.species).value_or(PictureAnimation()),
                               Gen2PicAnimation::Kind::MON_MENU);
    std::vector<Picture> looks;
    while (!animation.finished()) {
        Picture look = Gen2PicImage::from_indices(
            Gen2PicImage::animation_box_indices(animation.box(), strip), palette);
        if (std::ranges::find(looks, look) == looks.end()) {
            looks.push_back(std::move(look));
        }
        animation.advance();
    }
    if (looks.empty()) {
        looks.push_back(Gen2PicImage::from_indices(strip, palette));
    }
    return row_of(looks, 3);
}

/// The looks of every tile that moves, a column for each.
Picture tileset(const Scene& scene) {
    const Gen2WorldAnimation animation = tileset_at(scene);
    const int tiles = animation.current_indices().width / 8;
    std::vector<Picture> pictures{*meadow(animation)};
    for (int tile = 0; tile < tiles; ++tile) {
        const std::vector<PixelBuffer> looks = animation.tile_frames(tile);
        PixelBuffer column(8, static_cast<int>(looks.size()) * 10);
        for (std::size_t i = 0; i < looks.size(); ++i) {
            column.blit(looks[i], 0, static_cast<int>(i) * 10);
        }
        if (!looks.empty()) {
            pictures.push_back(Gen2PicImage::from_indices(
                column, {WHITE, {0.7F, 0.7F, 0.7F}, {0.4F, 0.4F, 0.4F}, BLACK}));
        }
    }
    return row_of(pictures, 4);
}

/// Half way to the dark, in a window that the map fills.
Picture cover(const Scene& scene) {
    Gen2Screen host;
    host.begin({640, 360}, true);
    host.play_view_cover({});
    for (int i = 0; i < scene.frames; ++i) {
        host.advance_frame();
    }
    const Layer map = map_layer(scene);
    const Size view = host.view_size();
    for (int top = 0; top < view.height; top += map.picture->height) {
        for (int left = 0; left < view.width; left += map.picture->width) {
            Layer part = map;
            part.x = left;
            part.y = top;
            host.display_content(part, true);
        }
    }
    return flatten(host.frame());
}

Picture species(const Scene& scene) {
    PictureViewer viewer(scene.services.options, &scene.data);
    for (int i = 1; i < scene.species; ++i) {
        viewer.handle_key(keys::RIGHT);
    }
    return flatten(viewer.frame(WINDOW));
}

Picture font(const Scene& scene) {
    TextViewer viewer(scene.services.services, &scene.data);
    viewer.handle_key(keys::C);
    for (int i = 0; i < scene.frames; ++i) {
        viewer.advance_frame();
    }
    return flatten(viewer.frame(WINDOW));
}

struct Piece {
    std::string_view name;
    int frames; ///< that pass unless the caller says otherwise
    Picture (*draw)(const Scene&);
};

constexpr Piece PIECES[] = {
    {"dialogue", 78, dialogue}, {"menu", 0, menu},    {"creature", 0, creature},
    {"tileset", 0, tileset},    {"cover", 16, cover}, {"species", 0, species},
    {"font", 60, font},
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
    const EditionFacts facts(call.folders);
    GameLibrary library(call.folders, facts);
    const std::unique_ptr<GameData> imported = library.open_any();
    const TestGame sample = sample_game().build();
    TestServices services;
    const auto option = [&call](std::string_view name, int usual) {
        return static_cast<int>(
            std::clamp<std::int64_t>(number_of_text(call.launch.value_of(name), usual), 0, 100000));
    };
    return write_picture(piece->draw({imported ? *imported : *sample, services,
                                      option("--frames", piece->frames), option("--species", 1)}),
                         call.arguments[1]);
}

const Registered COMMAND{{"picture", "PIECE OUT.png",
                          "Draws a dialogue, menu, creature, tileset, cover, species or font",
                          picture}};

} // namespace

} // namespace tavrel::workbench
