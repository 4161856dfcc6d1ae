/*
 * Composes one frame of the studio's movie from what the caller's view says about words, figures
 * and colours. from_data loads the strips and palettes once and gives up when a required one is
 * empty. For each frame, picture first writes the words as shades, colours them with the paper
 * palette, and then lays the figures' objects on top, asking palette_of for each object's colours.
 * The same shade buffer goes to the painter, so the words have to be in it before the painter is
 * used.
 */
#include "game/render/page/films/kestrune_presents_page.h"

#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/render/picture/object_painter.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int STAR_TILES = Gen2Layout::PRESENTS_LOGO_TILES; ///< those before it are the logo's
constexpr int STAR_ORDER = 0xF8, LOGO_LOOK = 1;

// Tile numbers within the words' strip; a letter that occurs twice uses its tile twice. Ten tiles
// from cell 5 and six from cell 7 both stand in the middle of a row of 20 cells.
constexpr std::uint8_t STUDIO[] = {0, 1, 2, 3, 13, 4, 5, 3, 1, 6},
                       PRESENTS[] = {7, 8, 9, 10, 11, 12};
constexpr struct {
    std::span<const std::uint8_t> tiles;
    Point quenloe, others; ///< cells
} WORDS[] = {{STUDIO, {5, 10}, {5, 12}}, {PRESENTS, {7, 11}, {7, 13}}};

// The place in this list is the number that PresentsView::Figures counts by: 3 small and 8 large
// pictures fill 0 to 10, the sparkle's three start at 11, the star is 14 and the logo 15. A figure
// added or moved here shifts those numbers.
std::vector<Figure> make_figures() {
    std::vector<Figure> figures;
    for (const int tile : {208, 211, 214}) {
        figures.push_back(Figure(tile).add({-12, -16}, Size{3, 3}));
    }
    for (const int tile : {108, 104, 100, 96, 12, 8, 4, 0}) {
        figures.push_back(Figure(tile).add({-12, -40}, Size{4, 6}));
    }
    for (const int picture : {0, 1, 2}) {
        figures.push_back(Figure(STAR_TILES + Gen2Layout::PRESENTS_STAR_TILES + picture)
                              .add({-4, -4}, Size{1, 1}));
    }
    // Two tiles make the whole star: the left column is tile 0 over tile 1, the right one is the
    // same two mirrored.
    figures.push_back(Figure(STAR_TILES)
                          .add({{-8, -8}, 0})
                          .add({{0, -8}, 0, {true, false}})
                          .add({{-8, 0}, 1})
                          .add({{0, 0}, 1, {true, false}}));
    // The palette given here is a mark, not an index: palette_of looks for it to choose the logo's
    // order instead of the stars'.
    figures.push_back(Figure(0).add({-12, -20}, Size{3, 5}, 0, 3, {.palette = LOGO_LOOK}));
    return figures;
}

} // namespace

std::unique_ptr<Gen2KestrunePresentsPage> Gen2KestrunePresentsPage::from_data(
    const GameData& data) {
    const bool quenloe = data.id() == RomRegistry::QUENLOE;
    std::unique_ptr<Gen2KestrunePresentsPage> page(new Gen2KestrunePresentsPage(data, quenloe));
    // The fade palette may be empty, since palette_of checks its size before use. Sprites are
    // required for Quenloe alone.
    const bool complete = page->words_.tiles > 0 && (!quenloe || page->sprites_.tiles > 0) &&
                          !page->paper_.empty() && !page->colours_.empty();
    return complete ? std::move(page) : nullptr;
}

Gen2KestrunePresentsPage::Gen2KestrunePresentsPage(const GameData& data, bool quenloe)
    : quenloe_(quenloe),
      words_(data.pictures().tile_indices("kestrune_logo")),
      sprites_(data.pictures().tile_indices(quenloe ? "kestrune_morvip" : "kestrune_stars")),
      paper_(data.palettes().copyright_palette()),
      colours_(data.palettes().presents_palette(quenloe ? "morvip" : "object")),
      fade_(data.palettes().presents_palette("morvip_fade")) {}

Palette Gen2KestrunePresentsPage::palette_of(const ScreenObject& object,
                                             const PresentsView& movie) const {
    if (!quenloe_) {
        return Gen2WorldPalette::fade_palette(
            colours_, object.look.palette == LOGO_LOOK ? movie.logo_order : STAR_ORDER);
    }
    Palette colours = colours_;
    // A step of -1 turns into a huge unsigned number, fails the size test below and so leaves the
    // colours as they are.
    const auto step = static_cast<std::size_t>(movie.fade_step);
    if (step < fade_.size() && colours.size() > Gen2Layout::PRESENTS_MORVIP_FADE_COLOR) {
        colours[Gen2Layout::PRESENTS_MORVIP_FADE_COLOR] = fade_[step];
    }
    return colours;
}

Picture Gen2KestrunePresentsPage::picture(const PresentsView& movie) const {
    static const std::vector<Figure> FIGURES = make_figures();
    PixelBuffer shades(160, 144);
    for (int i = 0; i < std::min<int>(movie.words, std::size(WORDS)); ++i) {
        Point cell = quenloe_ ? WORDS[i].quenloe : WORDS[i].others;
        for (const int tile : WORDS[i].tiles) {
            words_.draw(tile, shades, pixels_of_cell(cell));
            ++cell.x;
        }
    }
    Picture picture = Gen2PicImage::from_indices(shades, paper_);
    ObjectPainter painter(picture, shades);
    for (const ScreenObject& object : objects_of(movie.figures, FIGURES)) {
        // Outside Quenloe one numbering covers two strips: tiles below STAR_TILES are the logo's
        // and lie behind the words in words_, the others count from STAR_TILES into sprites_. Tile
        // 0 thus becomes PRESENTS_WORD_TILES in words_, and STAR_TILES + 1 becomes tile 1 of
        // sprites_.
        const bool logo = !quenloe_ && object.tile < STAR_TILES;
        const int tile = logo       ? object.tile + Gen2Layout::PRESENTS_WORD_TILES
                         : quenloe_ ? object.tile
                                    : object.tile - STAR_TILES;
        painter.draw(logo ? words_ : sprites_, tile, object.at, palette_of(object, movie),
                     object.flips);
    }
    return picture;
}

} // namespace tavrel
