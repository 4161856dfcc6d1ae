/*
 * Builds a creature's stats page in shades from parts that both generations share, and leaves the
 * rest to the subclass that from_data() picks. draw() first has the subclass write its words and
 * then lays the creature over them. The font comes from hud_, the page's own tiles from tiles_,
 * and the places and tile numbers that differ by generation from looks_. That last one is a
 * reference, so the Looks a subclass hands over must outlive the page. Other pages borrow the
 * level, the move list and the egg's message.
 */
#include "game/render/page/creatures/stats_page.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/text/number_text.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/render/battle/shown_stats.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/page/creatures/gen1_stats_page.h"
#include "game/render/page/creatures/gen2_stats_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr Gen2Text::Font FONT = Gen2Text::FONT_BATTLE_EXTRA;
constexpr int LEVEL = Gen2Text::LEVEL_CODE, SLASH = Gen2Text::SLASH_CODE;

} // namespace

int Gen2StatsScreenPage::own_pages(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? Gen1StatsPage::OWN_PAGES : OWN_PAGES;
}

std::unique_ptr<Gen2StatsScreenPage> Gen2StatsScreenPage::from_data(const GameData& data) {
    auto hud = Gen2BattleHud::from_data(data);
    auto tiles = Gen2BattleTiles::stats_page(data);
    // Both are tested before either is moved from, as the constructors below take the tiles by
    // value out of their holder.
    if (!hud || !tiles) {
        return nullptr;
    }
    if (data.generation() == RomRegistry::GEN1) {
        return std::make_unique<Gen1StatsPage>(data, std::move(hud), *std::move(tiles));
    }
    return std::make_unique<Gen2StatsPage>(data, std::move(hud), *std::move(tiles));
}

void Gen2StatsScreenPage::text(PixelBuffer& into, Point cell, std::string_view text) const {
    hud_->font().draw_text(text, into, pixels_of_cell(cell), FONT);
}

void Gen2StatsScreenPage::code(PixelBuffer& into, Point cell, int code) const {
    hud_->font().draw_code(code, into, pixels_of_cell(cell), FONT);
}

void Gen2StatsScreenPage::tile(PixelBuffer& into, Point cell, int tile) const {
    tiles_.draw(tile, into, pixels_of_cell(cell));
}

// The glyph takes the first cell and pushes the number one to the right. Where it is not shown,
// the number starts in that first cell instead.
void Gen2StatsScreenPage::draw_level(PixelBuffer& into, Point cell, int level) const {
    if (Gen2Font::level_glyph_shown(level)) {
        code(into, cell, LEVEL);
        ++cell.x;
    }
    text(into, cell, std::to_string(level));
}

void Gen2StatsScreenPage::draw_move_list(PixelBuffer& into,
                                         std::span<const StatsPageMon::Move> moves, Point names,
                                         Point points) const {
    // Counts slots rather than moves, so missing moves get dashes and any beyond the last slot are
    // left out. Both points step down two rows each time: names from row 3 and points from row 4
    // put slot 2 in rows 7 and 8.
    for (int slot = 0; slot < MOVE_SLOTS; ++slot, names.y += 2, points.y += 2) {
        if (slot >= std::ssize(moves)) {
            text(into, names, "-");
            text(into, points, "--");
            continue;
        }
        const StatsPageMon::Move& move = moves[static_cast<std::size_t>(slot)];
        text(into, names, move.name);
        // The points take eight cells: label in 0 and 1, a gap, what is left in 3 and 4, the slash
        // in 5, the maximum in 6 and 7. Starting at column 10 they reach column 17.
        for (const int x : {0, 1}) {
            tile(into, {points.x + x, points.y}, looks_.points_label);
        }
        text(into, {points.x + 3, points.y}, padded_number(move.pp, 2));
        code(into, {points.x + 5, points.y}, SLASH);
        text(into, {points.x + 6, points.y}, padded_number(move.max_pp, 2));
    }
}

void Gen2StatsScreenPage::draw_stats(PixelBuffer& into, Point cell, const StatValues& stats,
                                     int spacing) const {
    // The order and the names come from shown_stats(). Each stat uses two rows, so the values
    // stand between the names.
    for (const auto& [name, stat] : shown_stats(data_)) {
        text(into, cell, name);
        text(into, {cell.x + spacing, cell.y + 1}, padded_number(stats[stat], 3));
        cell.y += 2;
    }
}

// Each bound belongs to the next message: 5 still gives the first, 6 the second, 11 the third and
// 41 the last.
std::string_view Gen2StatsScreenPage::egg_message(int steps) {
    return steps < 6    ? "It's making sounds\ninside. It's going\nto hatch soon!"
           : steps < 11 ? "It moves around\ninside sometimes.\nIt must be close\nto hatching."
           : steps < 41 ? "Wonder what's\ninside? It needs\nmore time, though."
                        : "This EGG needs a\nlot more time to\nhatch.";
}

PixelBuffer Gen2StatsScreenPage::draw(const View& view) const {
    PixelBuffer page(SCREEN.width * TILE, SCREEN.height * TILE);
    draw_words(page, view);
    draw_creature(page, view); // over the blanks of the words beside it
    return page;
}

/// On the floor of its box. A moving one fills the box, already turned round.
void Gen2StatsScreenPage::draw_creature(PixelBuffer& page, const View& view) const {
    const StatsPageMon& mon = view.mon;
    // This comes before the egg is considered, so an egg with species 0 shows no picture either.
    if (mon.species <= 0) {
        return;
    }
    const Point box = pixels_of_cell(looks_.creature);
    // An animation without pixels falls through to the still picture.
    if (view.animation && !view.animation->pixels.empty()) {
        page.blit(*view.animation, box.x, box.y);
        return;
    }
    const PictureData& pictures = data_.pictures();
    // An egg never counts as a letter, whatever is inside, since the egg's own picture is shown.
    // Letters alone are not mirrored, which would make them unreadable.
    const bool letter = !mon.egg && mon.species == Gen2Layout::GLYVANE_SPECIES;
    const PictureRef found =
        mon.egg ? pictures.egg_pic() : pictures.creature_pic(mon.species, mon.glyvane_form);
    if (!found) {
        return;
    }
    const PixelBuffer shades = pictures.picture_pixels(found);
    // The origin is asked for with the same condition that decides the flip below; the two must
    // change together.
    const Point at = Gen2PicImage::frontpic_origin(data_, shades, !letter);
    page.blit(letter ? shades : Gen2PicImage::x_flipped_indices(shades), box.x + at.x,
              box.y + at.y);
}

void Gen2StatsScreenPage::draw_placements(PixelBuffer& page,
                                          std::span<const StatsPlacement> placements) const {
    // The body is rows 8 to 17. A divider always starts at its top, so only its column can rule it
    // out. For a text only the first cell is tested, not where it ends.
    const Rect body{0, BODY, SCREEN.width, SCREEN.height - BODY};
    for (const StatsPlacement& placed : placements) {
        const Point cell = placed.divider ? Point{*placed.divider, BODY} : placed.cell;
        if (!body.contains(cell)) {
            continue;
        }
        if (placed.divider) {
            tiles_.draw_run_down(looks_.divider, body.height, page, pixels_of_cell(cell));
        } else {
            text(page, cell, placed.text);
        }
    }
}

// An egg's palette ignores species and shininess, in step with the picture that draw_creature()
// chooses for it.
Palette Gen2StatsScreenPage::creature_palette(const StatsPageMon& mon) const {
    return mon.egg ? data_.pictures().egg_palette()
                   : data_.creatures().palette(mon.species, mon.shiny);
}

} // namespace tavrel
