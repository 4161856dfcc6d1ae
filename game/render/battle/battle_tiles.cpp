/*
 * Builds pages that find a battle's tiles by the cartridge's codes, and draws from them. assemble
 * copies pieces of several sheets into one strip, a tile high, where a code's place is its
 * distance from first_. battle_page, stats_page and gen1_index_page list the pieces for their
 * screens. On the first generation the former two also replace the codes of the HP bar's parts and
 * of the enemy's side, so whoever draws can use the same members for either generation.
 */
#include "game/render/battle/battle_tiles.h"

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen1/layout/font.h"
#include "game/gen1/layout/pages.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

// The last code belongs to its page, so a higher one needs a larger value here.
constexpr int LAST_BATTLE_CODE = Gen2BattleTiles::ENEMY_BOTTOM_RIGHT, LAST_INDEX_CODE = SPACE_CODE;

// Where the second generation loads its sheets.
constexpr int EXP_BAR = Gen2BattleTiles::EXP_BAR_FIRST_PARTIAL, ENEMY_HUD = 108, PLAYER_HUD = 115;

// The end of the bar is passed in because the battle page and the stats page of the first
// generation keep it under different codes.
Gen2BattleTiles with_gen1_codes(Gen2BattleTiles tiles, int bar_end) {
    tiles.hp_label = 113;
    tiles.hp_label_end = BATTLE_FONT_FIRST_CODE;
    tiles.hp_bar_empty = HP_BAR_EMPTY_CODE;
    tiles.hp_bar_end = bar_end;
    tiles.enemy_side = BATTLE_HUD_2_FIRST_CODE;
    return tiles;
}

} // namespace

std::optional<Gen2BattleTiles> Gen2BattleTiles::assemble(const GameData& data, int first, int last,
                                                         std::initializer_list<Piece> pieces) {
    Gen2BattleTiles page;
    page.first_ = first;
    // Both ends count: codes 10 to 12 make three tiles.
    page.tiles_ = PixelBuffer((last - first + 1) * TILE, TILE);
    for (const Piece& piece : pieces) {
        const TileStrip strip(data.pictures().tile_indices(piece.sheet));
        // A count of 0 takes the rest of the sheet from piece.first on, and a larger count is cut
        // to what the sheet has.
        const int count = piece.count > 0 ? std::min(piece.count, strip.tiles - piece.first)
                                          : strip.tiles - piece.first;
        // The sheet is empty or ends before piece.first. One such piece refuses the whole page,
        // whereas a sheet that is merely shorter than asked passes.
        if (count <= 0) {
            return std::nullopt;
        }
        for (int tile = 0; tile < count; ++tile) {
            // Pieces are drawn in the order listed, so a later one goes over an earlier one where
            // their codes meet. The piece with code HUD_BOTTOM, first 3 and count 2 puts the
            // sheet's tiles 3 and 4 at HUD_BOTTOM and the code after it.
            strip.draw(piece.first + tile, page.tiles_, {(piece.code + tile - first) * TILE, 0});
        }
    }
    return page;
}

std::optional<Gen2BattleTiles> Gen2BattleTiles::battle_page(const GameData& data) {
    if (data.generation() != RomRegistry::GEN1) {
        return assemble(data, EXP_BAR, LAST_BATTLE_CODE,
                        {{"exp_bar", EXP_BAR},
                         {"battle_font", Gen2Layout::BATTLE_FONT_FIRST_CODE},
                         {"enemy_hud", ENEMY_HUD},
                         {"player_hud", PLAYER_HUD}});
    }
    auto page = assemble(data, FONT_EXTRA_FIRST_CODE, LAST_BATTLE_CODE,
                         {{"font_extra", FONT_EXTRA_FIRST_CODE},
                          {"battle_font", BATTLE_FONT_FIRST_CODE},
                          {"battle_hud_1", BATTLE_HUD_1_FIRST_CODE},
                          {"battle_hud_2", BATTLE_HUD_2_FIRST_CODE}});
    // The codes can be replaced only on a page that exists, so a failed one is handed on as it is.
    return page ? std::optional(with_gen1_codes(*std::move(page), 108)) : std::nullopt;
}

std::optional<Gen2BattleTiles> Gen2BattleTiles::stats_page(const GameData& data) {
    if (data.generation() != RomRegistry::GEN1) {
        // Takes parts of some sheets where battle_page takes them whole: of player_hud tile 0 and
        // tiles 3 and 4, each put at the code by which the drawing asks for it.
        return assemble(data, Gen2Layout::STATS_FIRST_TILE, LAST_BATTLE_CODE,
                        {{"stats_tiles", Gen2Layout::STATS_FIRST_TILE, 0, Gen2Layout::STATS_TILES},
                         {"exp_bar", EXP_BAR, 0, 8},
                         {"battle_font", Gen2Layout::BATTLE_FONT_FIRST_CODE},
                         {"enemy_hud", ENEMY_HUD},
                         {"player_hud", ENEMY_BOTTOM_RIGHT, 0, 1},
                         {"player_hud", HUD_BOTTOM, 3, 2}});
    }
    auto page = assemble(data, FONT_EXTRA_FIRST_CODE, LAST_BATTLE_CODE,
                         {{"font_extra", FONT_EXTRA_FIRST_CODE},
                          {"battle_font", BATTLE_FONT_FIRST_CODE},
                          {"battle_hud_1", BATTLE_HUD_1_FIRST_CODE},
                          {"stats_p", STATS_P_CODE, 0, STATS_P_TILES},
                          {"battle_hud_2", ENEMY_BOTTOM_RIGHT, 0, 1},
                          {"battle_hud_2", HUD_BOTTOM, 3, 2}});
    return page ? std::optional(with_gen1_codes(*std::move(page), BATTLE_HUD_1_FIRST_CODE))
                : std::nullopt;
}

std::optional<Gen2BattleTiles> Gen2BattleTiles::gen1_index_page(const GameData& data) {
    // This page keeps the default codes for the HP bar, as with_gen1_codes is not applied. Of the
    // ball sheet it needs just the first tile.
    return assemble(data, VELLDEX_FIRST_CODE, LAST_INDEX_CODE,
                    {{"battle_font", BATTLE_FONT_FIRST_CODE},
                     {"velldex_tiles", VELLDEX_FIRST_CODE},
                     {"battle_balls", VELLDEX_BALL_CODE, 0, 1}});
}

void Gen2BattleTiles::draw(int code, PixelBuffer& into, Point at) const {
    const int column = (code - first_) * TILE;
    // A code outside the page draws nothing, so asking for a tile that this page does not cover
    // does no harm to the picture.
    if (column >= 0 && column < tiles_.width) {
        into.blit(tiles_, {column, 0, TILE, TILE}, at.x, at.y);
    }
}

void Gen2BattleTiles::draw_run(int code, int count, PixelBuffer& into, Point at) const {
    for (int i = 0; i < count; ++i) {
        draw(code, into, {at.x + i * TILE, at.y});
    }
}

void Gen2BattleTiles::draw_run_down(int code, int count, PixelBuffer& into, Point at) const {
    for (int i = 0; i < count; ++i) {
        draw(code, into, {at.x, at.y + i * TILE});
    }
}

} // namespace tavrel
