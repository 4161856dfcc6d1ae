/*
 * Draws the title screens of the second generation from a map of 256 x 256 pixels that goes round
 * in both directions. from_data loads the sheets and palettes, checks them and draws still_, the
 * map at rest, of which map_ is a working copy. For each frame, picture puts the running tiles
 * into map_, cuts out the scrolled lines and adds first the notice, then the objects. map_ and
 * changed_ carry over from one frame to the next, which is why picture is not const. backdrop
 * fills a larger picture around the screen and reads still_ alone.
 */
#include "game/render/page/films/title_page.h"

#include <algorithm>
#include <span>

#include "game/core/handheld.h"
#include "game/core/wrapped.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/render/picture/object_painter.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int WIDTH = 160, HEIGHT = 144, COLUMNS = 20, ROWS = 18;
constexpr int MAP_SIDE = 256, MAP_COLUMNS = 32;
constexpr Point OBJECT_ORIGIN{8, 16};

// The third edition
constexpr int LOGO_ROW = 3, LOGO_PALETTES[] = {2, 2, 3, 4, 5, 6, 6};
// Cells 5 to 15 of the logo's last row, which is row 3 + 6 = 9, have a palette of their own.
constexpr int VERSION_ROW = 9, VERSION_COLUMN = 5, VERSION_TILES = 11, VERSION_PALETTE = 1;
// The logo takes 7 rows of 20 tiles, 0 to 139, from its sheet; the notice follows right after
// them.
constexpr int NOTICE_TILE = 140, NOTICE_TILES = 13, NOTICE_COLUMN = 3, NOTICE_PALETTE = 7;
constexpr std::size_t QUENLOE_BACKGROUNDS = 8;

// The first two
constexpr int TOP_TILES = 128, TRAIL_TILES = 248;
constexpr int SEA_ROW = 12; ///< from here on lines move, round the whole map

/// A tile of an object group and the one below it, from the sprite's place.
struct Part {
    int x, y, tile;
};
// clang-format off
constexpr Part BIRD[5][19] = {
    {{-32, -8, 0}, {-24, -16, 2}, {-24, 0, 4}, {-16, -24, 6}, {-16, -8, 8}, {-16, 8, 10},
     {-8, -24, 12}, {-8, -8, 14}, {-8, 8, 16}, {0, -24, 18}, {0, -8, 20}, {0, 8, 22}, {8, -24, 24},
     {8, -8, 26}, {8, 8, 28}, {16, -8, 30}, {16, 8, 32}, {24, -16, 34}, {24, 0, 36}},
    {{-32, -8, 0}, {-24, -16, 2}, {-24, 0, 4}, {-16, -8, 38}, {-16, 8, 10}, {-8, -24, 40},
     {-8, -8, 42}, {-8, 8, 16}, {0, -8, 44}, {0, 8, 22}, {8, -8, 48}, {8, 8, 28}, {16, -8, 30},
     {16, 8, 32}, {24, -16, 34}, {24, 0, 36}},
    {{-32, -8, 0}, {-24, -16, 2}, {-24, 0, 50}, {-16, -8, 52}, {-16, 8, 54}, {-8, -8, 56},
     {-8, 8, 58}, {0, -8, 60}, {0, 8, 62}, {8, -8, 48}, {8, 8, 28}, {16, -8, 30}, {16, 8, 32},
     {24, -16, 34}, {24, 0, 36}},
    {{-32, -8, 0}, {-24, -16, 2}, {-24, 0, 4}, {-16, -8, 64}, {-16, 8, 66}, {-16, 24, 68},
     {-8, -8, 70}, {-8, 8, 72}, {-8, 24, 74}, {0, -8, 76}, {0, 8, 78}, {8, -8, 48}, {8, 8, 28},
     {16, -8, 30}, {16, 8, 32}, {24, -16, 34}, {24, 0, 36}},
    {{-32, -8, 0}, {-24, -16, 2}, {-24, 0, 4}, {-16, -8, 80}, {-16, 8, 10}, {-8, -24, 82},
     {-8, -8, 84}, {-8, 8, 16}, {0, -24, 86}, {0, -8, 46}, {0, 8, 22}, {8, -8, 48}, {8, 8, 28},
     {16, -8, 30}, {16, 8, 32}, {24, -16, 34}, {24, 0, 36}},
};
// How many entries of each row in BIRD are real. The rows are filled up with zeros, which would
// draw tile 0 again at the sprite's place, so a changed row needs its count changed too.
constexpr int BIRD_PARTS[] = {19, 16, 15, 17, 17};
// The two layouts differ in their last two parts, which the second has 8 pixels higher. Both use
// all 16 entries and need no counts.
constexpr Part ABYSSANE[2][16] = {
    {{-40, -16, 0}, {-40, 0, 2}, {-32, -16, 4}, {-32, 0, 6}, {-24, -8, 8}, {-16, -8, 10},
     {-8, -16, 12}, {-8, 0, 14}, {0, -16, 16}, {0, 0, 18}, {8, -16, 20}, {8, 0, 22}, {16, -16, 24},
     {16, 0, 26}, {24, -8, 28}, {32, -8, 30}},
    {{-40, -16, 0}, {-40, 0, 2}, {-32, -16, 4}, {-32, 0, 6}, {-24, -8, 8}, {-16, -8, 10},
     {-8, -16, 12}, {-8, 0, 14}, {0, -16, 16}, {0, 0, 18}, {8, -16, 20}, {8, 0, 22}, {16, -16, 24},
     {16, 0, 26}, {24, -16, 28}, {32, -16, 30}},
};
// clang-format on
constexpr struct {
    // Which layout a frame uses and where its tiles begin. A frame has 16 parts of two tiles,
    // hence the steps of 32; the last frame is the first one again.
    int picture, tile;
} ABYSSANE_FRAMES[] = {{0, 0}, {0, 32}, {1, 64}, {1, 96}, {0, 0}};
constexpr int BIRD_FRAMES = 5;
constexpr Part EMBLEM[] = {{0, 0, 0}};
constexpr Part TRAIL[] = {{-4, -4, 0}}, WIDE_TRAIL[] = {{-8, -8, 0}, {0, -8, 2}};

int scroll_of_line(const TitleView& view, int y) {
    const auto line = static_cast<std::size_t>(std::max(y - 1, 0));
    return line < view.line_offsets.size() ? view.line_offsets[line] : view.scroll_x;
}

} // namespace

void Gen2TitlePage::Map::draw(const TileStrip& sheet, int tile, Point cell,
                              const Palette& palette) {
    if (!sheet.holds(tile)) {
        return;
    }
    for (int y = 0; y < TILE; ++y) {
        const ByteView row = sheet.row(tile, y);
        for (int x = 0; x < TILE; ++x) {
            const std::uint8_t shade = row[static_cast<std::size_t>(x)];
            const Point at{cell.x * TILE + x, cell.y * TILE + y};
            // A shade without a colour leaves the pixel as it was, in both buffers, so that shades
            // and colours keep telling of the same tile. With an empty palette nothing is drawn.
            if (shade < palette.size() && shades.contains(at.x, at.y)) {
                shades.set(at.x, at.y, shade);
                picture.pixels[static_cast<std::size_t>(at.y) * MAP_SIDE + at.x] =
                    pixel_of(palette[shade]);
            }
        }
    }
}

Rect Gen2TitlePage::lettering(std::string_view edition) {
    // The heights are where the letters end: the logo's rows 3 to 9 reach 10 x 8 = 80 pixels, the
    // others' 7 top rows 56.
    return {0, 0, WIDTH, edition == RomRegistry::QUENLOE ? 80 : 56};
}

std::unique_ptr<Gen2TitlePage> Gen2TitlePage::from_data(const GameData& data) {
    if (data.generation() != RomRegistry::GEN2) {
        return nullptr;
    }
    std::unique_ptr<Gen2TitlePage> page(new Gen2TitlePage(data, data.id() == RomRegistry::QUENLOE));
    // Has to come before the map is drawn, because it makes sure that there is a first background
    // palette.
    if (!page->is_complete()) {
        return nullptr;
    }
    const Palette& ground = page->background_[0];
    // Cells that nothing is drawn on keep the first colour of the first palette, and shade 0.
    page->still_ = {Picture(MAP_SIDE, MAP_SIDE, ground.empty() ? Pixel() : pixel_of(ground[0])),
                    PixelBuffer(MAP_SIDE, MAP_SIDE)};
    if (page->quenloe_) {
        page->draw_quenloe_map();
    } else {
        const Bytes tilemap = data.texts().title_tilemap();
        if (tilemap.empty()) {
            return nullptr;
        }
        page->draw_first_two_map(tilemap);
    }
    // From here on the two maps may differ just in the cells listed in changed_; run depends on
    // that.
    page->map_ = page->still_;
    return page;
}

Gen2TitlePage::Gen2TitlePage(const GameData& data, bool quenloe)
    : quenloe_(quenloe), corrith_(data.id() == RomRegistry::CORRITH) {
    const auto sheet = [&](const char* name) {
        return TileStrip(data.pictures().tile_indices(name));
    };
    const ScreenPaletteData& colours = data.palettes();
    if (quenloe) {
        logo_ = sheet("title_logo");
        haldrith_ = sheet("title_haldrith");
        emblem_ = sheet("title_quenloe");
        background_ = colours.title_palettes("palettes");
        // One list holds both kinds: the first eight palettes are the background's, the rest the
        // objects'. A list of eight or fewer leaves no objects' palettes, and is_complete then
        // turns the page down.
        const std::size_t first = std::min(QUENLOE_BACKGROUNDS, background_.size());
        objects_.assign(background_.begin() + static_cast<std::ptrdiff_t>(first),
                        background_.end());
        // Shortened after the copy, as this drops the palettes that objects_ has just taken.
        background_.resize(first);
    } else {
        top_ = sheet("title_logo_top");
        bottom_ = sheet("title_logo_bottom");
        trail_ = sheet("title_trail");
        bird_ = sheet("title_bird");
        background_ = colours.title_palettes("bg_palettes");
        objects_ = colours.title_palettes("ob_palettes");
    }
}

bool Gen2TitlePage::is_complete() const {
    const bool sheets =
        quenloe_ ? logo_.tiles > 0 && haldrith_.tiles > 0 && emblem_.tiles > 0
                 : top_.tiles > 0 && bottom_.tiles > 0 && trail_.tiles > 0 && bird_.tiles > 0;
    return sheets && !background_.empty() && !objects_.empty();
}

void Gen2TitlePage::draw_quenloe_map() {
    // The palettes below are picked by number without a check, so there must be eight of them.
    background_.resize(QUENLOE_BACKGROUNDS);
    for (int row = 0; row < std::ssize(LOGO_PALETTES); ++row) {
        for (int column = 0; column < COLUMNS; ++column) {
            const bool version = LOGO_ROW + row == VERSION_ROW && column >= VERSION_COLUMN &&
                                 column < VERSION_COLUMN + VERSION_TILES;
            const int palette = version ? VERSION_PALETTE : LOGO_PALETTES[row];
            still_.draw(logo_, row * COLUMNS + column, {column, LOGO_ROW + row},
                        background_[static_cast<std::size_t>(palette)]);
        }
    }
}

void Gen2TitlePage::draw_first_two_map(ByteView tilemap) {
    constexpr int TOP_ROWS = 7, VERSION = 6, FIRST = 5, LAST = 14;
    // The map is 32 cells wide though 20 are seen, and 18 rows of it are used: 576 cells at most.
    // A shorter one leaves the rest in the ground's colour.
    for (int i = 0; i < std::min<int>(static_cast<int>(tilemap.size()), ROWS * MAP_COLUMNS); ++i) {
        const Point cell{i % MAP_COLUMNS, i / MAP_COLUMNS};
        // The order of the tests matters, as the version's line lies within the top rows: cell (5,
        // 6) gets palette 3, its neighbour (4, 6) palette 1. Row 8 gets 0 and row 12, where the
        // sea begins, gets 4.
        const std::size_t palette = cell.y == VERSION && cell.x >= FIRST && cell.x <= LAST ? 3
                                    : cell.y < TOP_ROWS                                    ? 1
                                    : cell.y >= SEA_ROW                                    ? 4
                                                                                           : 0;
        const int code = tilemap[static_cast<std::size_t>(i)];
        if (palette < background_.size()) {
            // Codes from 128 on belong to the top sheet and count from 0 there: 130 is its tile 2,
            // while 5 is tile 5 of the bottom sheet.
            still_.draw(code < TOP_TILES ? bottom_ : top_, code % TOP_TILES, cell,
                        background_[palette]);
        }
    }
}

/// Only the cells that have been run over are put back.
void Gen2TitlePage::run(const std::vector<TitleView::RunningTile>& tiles) {
    // The last frame's cells are restored before new ones are drawn; otherwise a tile that has
    // moved on would leave its picture behind. Shades and colours both go back, since objects
    // behind the background depend on the shades.
    for (const Point cell : changed_) {
        const Rect area{cell.x * TILE, cell.y * TILE, TILE, TILE};
        map_.shades.blit(still_.shades, area, area.x, area.y);
        for (int y = area.y; y < area.y + TILE; ++y) {
            const auto from = still_.picture.pixels.begin() + std::ptrdiff_t{y} * MAP_SIDE + area.x;
            std::copy(from, from + TILE,
                      map_.picture.pixels.begin() + std::ptrdiff_t{y} * MAP_SIDE + area.x);
        }
    }
    changed_.clear();
    constexpr Rect MAP{0, 0, MAP_COLUMNS, MAP_COLUMNS};
    for (const TitleView::RunningTile& running : tiles) {
        // A cell outside the map is neither drawn nor remembered, so the loop above copies within
        // the buffers.
        if (MAP.contains(running.cell)) {
            map_.draw(haldrith_, running.tile, running.cell, background_[0]);
            changed_.push_back(running.cell);
        }
    }
}

Picture Gen2TitlePage::picture(const TitleView& view) {
    // Must be first, as the lines below are read from map_.
    run(view.haldrith);
    Picture picture(WIDTH, HEIGHT);
    PixelBuffer shades(WIDTH, HEIGHT);
    for (int y = 0; y < HEIGHT; ++y) {
        const int scroll = scroll_of_line(view, y);
        // All lines share the vertical scroll; sideways each has its own.
        const int map_y = wrapped(y + view.scroll_y, MAP_SIDE);
        for (int x = 0; x < WIDTH; ++x) {
            const int map_x = wrapped(x + scroll, MAP_SIDE);
            const std::size_t from = static_cast<std::size_t>(map_y) * MAP_SIDE + map_x,
                              to = static_cast<std::size_t>(y) * WIDTH + x;
            picture.pixels[to] = map_.picture.pixels[from];
            shades.pixels[to] = map_.shades.pixels[from];
        }
    }
    // Before the objects, for they need the notice's shades to know where they are hidden.
    draw_notice(view.window_y, picture, shades);
    draw_objects(view, shades, picture);
    return picture;
}

void Gen2TitlePage::draw_notice(int y, Picture& picture, PixelBuffer& shades) const {
    // A y of 144 or more keeps the notice off the screen.
    if (y >= HEIGHT || background_.size() <= NOTICE_PALETTE) {
        return;
    }
    const Palette& palette = background_[NOTICE_PALETTE];
    for (int i = 0; i < NOTICE_TILES; ++i) {
        // The tiles go into the shades first; the loop below colours the pixels it finds there,
        // and just the rows that are on the screen.
        logo_.draw(NOTICE_TILE + i, shades, {(NOTICE_COLUMN + i) * TILE, y});
    }
    for (int row = std::max(y, 0); row < std::min(y + TILE, HEIGHT); ++row) {
        for (int x = NOTICE_COLUMN * TILE; x < (NOTICE_COLUMN + NOTICE_TILES) * TILE; ++x) {
            const std::uint8_t shade = shades.at(x, row);
            // Without the tiles, the shades read here would still be the background's and would
            // get the notice's colours.
            if (logo_.holds(NOTICE_TILE) && shade < palette.size()) {
                picture.pixels[static_cast<std::size_t>(row) * WIDTH + x] =
                    pixel_of(palette[shade]);
            }
        }
    }
}

// Turns each sprite into a list of parts, a sheet and a first tile, then draws every part as two
// tiles, one above the other. The origin is where the screen's corner lies in the picture; picture
// leaves it at zero, backdrop does not.
void Gen2TitlePage::draw_objects(const TitleView& view, const PixelBuffer& background,
                                 Picture& picture, Point origin) const {
    constexpr int BYTE = 0xFF;
    const bool beyond = origin != Point(); // what is far below is still to come from above
    ObjectPainter painter(picture, background);
    int left = ObjectPainter::MOST_OBJECTS;
    for (const TitleView::Sprite& sprite : view.sprites) {
        std::span<const Part> parts = EMBLEM;
        int tile = sprite.tile, base = 0;
        const TileStrip* sheet = &emblem_;
        if (sprite.kind == TitleView::Sprite::TRAIL) {
            sheet = &trail_;
            base = TRAIL_TILES;
            parts = corrith_ ? std::span<const Part>(WIDE_TRAIL) : TRAIL;
            // The narrow trail has two pictures of two tiles each, so a sprite's tile of 1 means
            // tile 2. The wide one has a single picture made of two parts.
            tile = corrith_ ? 0 : 2 * std::clamp(sprite.tile, 0, 1);
        } else if (sprite.kind == TitleView::Sprite::BIRD) {
            sheet = &bird_;
            const int frame = std::clamp(sprite.tile, 0, BIRD_FRAMES - 1);
            const auto& abyssane = ABYSSANE_FRAMES[frame];
            parts = corrith_
                        ? std::span<const Part>(ABYSSANE[abyssane.picture])
                        : std::span(BIRD[frame]).first(static_cast<std::size_t>(BIRD_PARTS[frame]));
            tile = corrith_ ? abyssane.tile : 0;
        }
        for (const Part& part : parts) {
            // The limit counts parts, not sprites, and once it is used up nothing more is drawn,
            // even in the middle of a sprite. Parts skipped for want of a palette count as well.
            if (left-- <= 0) {
                return;
            }
            const auto palette = static_cast<std::size_t>(sprite.palette);
            if (palette >= objects_.size()) {
                continue;
            }
            const int line = ((sprite.at.y + part.y) & BYTE) - OBJECT_ORIGIN.y;
            const Point at{((sprite.at.x + part.x) & BYTE) - OBJECT_ORIGIN.x + origin.x,
                           (beyond && line >= HEIGHT ? line - BYTE - 1 : line) + origin.y};
            // Tile numbers wrap as a byte while the sheet's base is included, then the base is
            // taken off again: 248 + 2 = 250 gives tile 2 of the trail's sheet.
            const int upper = ((base + tile + part.tile) & BYTE) - base;
            for (const int half : {0, 1}) {
                painter.draw(*sheet, upper + half, {at.x, at.y + half * TILE}, objects_[palette],
                             {}, sprite.behind);
            }
        }
    }
}

// Continues the title around the screen. Most of it repeats the 12 columns of the map that the
// screen does not show, while the sea and moving letters follow the scroll of their line.
Picture Gen2TitlePage::backdrop(Size size, Point origin, const TitleView& view) const {
    constexpr int BEYOND = MAP_COLUMNS - COLUMNS; ///< columns of the map that the picture leaves
    Picture picture(std::max(size.width, 1), std::max(size.height, 1));
    for (int y = 0; y < picture.height; ++y) {
        // Above the screen its first line goes on, below it the last one.
        const int line = std::clamp(y - origin.y, 0, HEIGHT - 1);
        const int scroll = scroll_of_line(view, line);
        const bool sea = !quenloe_ && line >= SEA_ROW * TILE;
        for (int x = 0; x < picture.width; ++x) {
            const int offset = x - origin.x;
            // Rounds down for negative places too: offset -3 wraps to 5, and (-3 - 5) / 8 is cell
            // -1, where plain division would give 0.
            const int cell = (offset - wrapped(offset, TILE)) / TILE;
            // Letters that are scrolled are followed out over the screen's edge, as long as the
            // point lies in the map's first 160 columns.
            const bool letters = scroll != 0 && offset + scroll >= 0 && offset + scroll < WIDTH;
            // To the left goes on the map's last column, to the right the first that is not seen.
            const int column = COLUMNS + wrapped(offset < WIDTH ? cell : cell - COLUMNS, BEYOND);
            const Point from = sea || letters ? Point{wrapped(offset + scroll, MAP_SIDE),
                                                      wrapped(line + view.scroll_y, MAP_SIDE)}
                                              : Point{column * TILE + wrapped(offset, TILE), line};
            picture.pixels[static_cast<std::size_t>(y) * picture.width + x] =
                still_.picture.at(from.x, from.y);
        }
    }
    // Quenloe's objects are added here just while its screen is scrolled sideways; those of the
    // other editions are drawn each time.
    if (view.scroll_x != 0 || !quenloe_) {
        // The fresh buffer stands for an empty background, so that the map's shades hide no object
        // here.
        draw_objects(view, PixelBuffer(picture.width, picture.height), picture, origin);
    }
    return picture;
}

} // namespace tavrel
