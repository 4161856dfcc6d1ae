/*
 * Draws the status boxes of both sides, their HP and EXP bars and the party balls into pages of
 * shades. from_data loads font and tiles and picks a table of Habits, which the drawing methods
 * consult instead of asking for the generation again. draw_enemy and draw_player put down an empty
 * HP bar; what is lit takes a further call, which has to come after them because the frame covers
 * the same cells. No state of the battle is kept here, so a change shows once it is drawn again.
 */
#include "game/render/battle/battle_hud.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/text/number_text.h"
#include "game/render/battle/bars.h"
#include "game/render/page/cells/cell_map.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Tiles = Gen2BattleTiles;

constexpr int HP_TILES = HP_BAR_PIXELS / TILE, EXP_TILES = EXP_BAR_PIXELS / TILE;
constexpr int EDGE_TILES = 8;

// A negative count goes left, which draw_level_line makes use of.
Point right_of(Point cell, int cells) {
    return {cell.x + cells, cell.y};
}

} // namespace

/// What status boxes tell.
struct Gen2BattleHud::Habits {
    std::string_view ball_sheet;
    bool short_names_move_in; ///< towards the middle
    bool genders_are_seen;
    bool caught_are_marked;
    int enemy_level;  ///< its column
    int status_aside; ///< so many cells right of the level, whose place it takes
};

// These tables live as long as the program, so a HUD can hold a reference to one. constinit has
// them filled before any code runs that could build a HUD.
constinit const Gen2BattleHud::Habits Gen2BattleHud::FIRST_GENERATION = {
    .ball_sheet = "battle_balls",
    .short_names_move_in = true,
    .genders_are_seen = false,
    .caught_are_marked = false,
    .enemy_level = 4,
    .status_aside = 1,
};

constinit const Gen2BattleHud::Habits Gen2BattleHud::SECOND_GENERATION = {
    .ball_sheet = "ball_icons",
    .short_names_move_in = false,
    .genders_are_seen = true,
    .caught_are_marked = true,
    .enemy_level = 6,
    .status_aside = 0,
};

Gen2BattleHud::Gen2BattleHud(const GameData& data, Gen2BattleTiles tiles,
                             std::shared_ptr<const Gen2Font> font, const Habits& habits)
    : tiles_(std::move(tiles)),
      font_(std::move(font)),
      habits_(habits),
      balls_(data.pictures().tile_indices(habits.ball_sheet)) {}

std::shared_ptr<const Gen2BattleHud> Gen2BattleHud::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    auto tiles = Gen2BattleTiles::battle_page(data);
    // Checked before the constructor runs, which takes both as given.
    if (!font || !tiles) {
        return nullptr;
    }
    // The constructor is private, out of reach for make_shared, hence the plain new.
    return std::shared_ptr<const Gen2BattleHud>(new Gen2BattleHud(
        data, *std::move(tiles), std::move(font),
        data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION));
}

void Gen2BattleHud::draw_name(PixelBuffer& into, Point cell, const std::string& name) const {
    const int letters = font_->cells_of(name);
    // Where short names move in, one or two letters go two cells right, three or four go one, and
    // longer names stay: three letters at column 1 start at column 2.
    const int aside = !habits_.short_names_move_in || letters > 4 ? 0 : letters > 2 ? 1 : 2;
    font_->draw_text(name, into, pixels_of_cell(right_of(cell, aside)));
}

void Gen2BattleHud::draw_level(PixelBuffer& into, Point cell, int level) const {
    const bool sign = Gen2Font::level_glyph_shown(level);
    if (sign) {
        tiles_.draw(Tiles::LEVEL, into, pixels_of_cell(cell));
    }
    // Without the sign the number starts in the sign's own cell, which leaves it one more digit.
    font_->draw_text(std::to_string(level), into, pixels_of_cell(right_of(cell, sign ? 1 : 0)));
}

void Gen2BattleHud::draw_level_line(PixelBuffer& into, Point cell, Point gender_cell,
                                    const BattlerPanel& panel) const {
    // A single space counts as a sign here, while an empty gender does not; the two place the
    // level differently below.
    const bool signs = habits_.genders_are_seen && !panel.gender.empty();
    if (signs) {
        font_->draw_text(panel.gender, into, pixels_of_cell(gender_cell));
    }
    if (!panel.status.empty()) {
        font_->draw_text(panel.status, into, pixels_of_cell(right_of(cell, habits_.status_aside)));
    } else {
        // With a space for the gender the level starts one cell further left. A status is not
        // moved by this.
        draw_level(into, right_of(cell, signs && panel.gender == " " ? -1 : 0), panel.level);
    }
}

void Gen2BattleHud::draw_enemy(PixelBuffer& into, const BattlerPanel& panel) const {
    draw_name(into, {1, 0}, panel.name);
    if (panel.caught && habits_.caught_are_marked) {
        tiles_.draw(Tiles::CAUGHT_BALL, into, pixels_of_cell({1, 1}));
    }
    draw_level_line(into, {habits_.enemy_level, 1}, {9, 1}, panel);
    // The enemy's bar ends with the tile at hp_bar_end and the player's with the one after it, so
    // a page has to hold the two under neighbouring codes.
    draw_bar_frame(into, ENEMY_BAR, tiles_.hp_bar_end);
    tiles_.draw(tiles_.enemy_side, into, pixels_of_cell({1, 2}));
    tiles_.draw(Tiles::ENEMY_CORNER, into, pixels_of_cell({1, 3}));
    // Fills columns 2 to 9, between the corner at 1 and the end piece at 10.
    tiles_.draw_run(Tiles::HUD_BOTTOM, EDGE_TILES, into, pixels_of_cell({2, 3}));
    tiles_.draw(Tiles::ENEMY_BOTTOM_RIGHT, into, pixels_of_cell({10, 3}));
}

void Gen2BattleHud::draw_player(PixelBuffer& into, const BattlerPanel& panel) const {
    draw_name(into, {10, 7}, panel.name);
    draw_level_line(into, {14, 8}, {17, 8}, panel);
    draw_bar_frame(into, PLAYER_BAR, tiles_.hp_bar_end + 1);
    font_->draw_text(share_string(panel.hp, panel.max_hp), into, pixels_of_cell({11, 10}));
    tiles_.draw(Tiles::PLAYER_SIDE, into, pixels_of_cell({18, 10}));
    tiles_.draw(Tiles::PLAYER_BOTTOM_RIGHT, into, pixels_of_cell({18, 11}));
    // Columns 10 to 17 of this row are also the cells of EXP_BAR, so draw_exp_bar has to come
    // after draw_player or its bar is covered.
    tiles_.draw_run(Tiles::HUD_BOTTOM, EDGE_TILES, into, pixels_of_cell({10, 11}));
    tiles_.draw(Tiles::PLAYER_BOTTOM_LEFT, into, pixels_of_cell({9, 11}));
}

void Gen2BattleHud::draw_bar_frame(PixelBuffer& into, Point cell, int cap) const {
    tiles_.draw(tiles_.hp_label, into, pixels_of_cell(cell));
    tiles_.draw(tiles_.hp_label_end, into, pixels_of_cell(right_of(cell, 1)));
    tiles_.draw_run(tiles_.hp_bar_empty, HP_TILES, into, pixels_of_cell(right_of(cell, 2)));
    tiles_.draw(cap, into, pixels_of_cell(right_of(cell, 2 + HP_TILES)));
}

void Gen2BattleHud::draw_hp_bar(PixelBuffer& into, Point cell, int hp, int max_hp) const {
    int lit = bar_pixels(hp, max_hp);
    // The codes count up from the empty tile by lit pixels: 20 pixels make two full tiles and one
    // at hp_bar_empty + 4. Cells beyond are not touched, so a bar that shrinks needs its frame
    // drawn anew first.
    for (int tile = 0; lit > 0; ++tile, lit -= TILE) {
        tiles_.draw(tiles_.hp_bar_empty + std::min(lit, TILE), into,
                    pixels_of_cell(right_of(cell, 2 + tile)));
    }
}

void Gen2BattleHud::draw_exp_bar(PixelBuffer& into, int pixels, Point cell) const {
    // It fills from the right.
    int lit = std::clamp(pixels, 0, EXP_BAR_PIXELS);
    // Unlit tiles are drawn as well, so this bar needs no frame beneath it. With 20 pixels the two
    // rightmost tiles are full, the third from the right is EXP_BAR_FIRST_PARTIAL + 3, and the
    // other five are empty.
    for (int tile = EXP_TILES - 1; tile >= 0; --tile, lit = std::max(lit - TILE, 0)) {
        const int code = lit >= TILE ? tiles_.hp_bar_empty + TILE
                         : lit > 0   ? Tiles::EXP_BAR_FIRST_PARTIAL + lit - 1
                                     : tiles_.hp_bar_empty;
        tiles_.draw(code, into, pixels_of_cell(right_of(cell, tile)));
    }
}

void Gen2BattleHud::draw_party_balls(PixelBuffer& into, std::span<const Ball> balls) const {
    for (const Ball& ball : balls) {
        // The look is the tile's index in the ball sheet, and the place is in pixels already,
        // unlike the cells used elsewhere here.
        balls_.draw(ball.look, into, ball.at);
    }
}

} // namespace tavrel
