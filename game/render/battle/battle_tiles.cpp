#include "game/render/battle/battle_tiles.h"

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int LAST_BATTLE_CODE = 120, LAST_INDEX_CODE = 127;

Gen2BattleTiles with_gen1_codes(Gen2BattleTiles tiles, int bar_end) {
    tiles.hp_label = 113;
    tiles.hp_label_end = 98;
    tiles.hp_bar_empty = 99;
    tiles.hp_bar_end = bar_end;
    tiles.enemy_side = 115;
    return tiles;
}

} // namespace

std::optional<Gen2BattleTiles> Gen2BattleTiles::assemble(const GameData& data, int first, int last,
                                                         std::initializer_list<Piece> pieces) {
    Gen2BattleTiles page;
    page.first_ = first;
    page.tiles_ = PixelBuffer((last - first + 1) * TILE, TILE);
    for (const Piece& piece : pieces) {
        const TileStrip strip(data.pictures().tile_indices(piece.sheet));
        const int count = piece.count > 0 ? std::min(piece.count, strip.tiles - piece.first)
                                          : strip.tiles - piece.first;
        if (count <= 0) {
            return std::nullopt;
        }
        for (int tile = 0; tile < count; ++tile) {
            strip.draw(piece.first + tile, page.tiles_, {(piece.code + tile - first) * TILE, 0});
        }
    }
    return page;
}

std::optional<Gen2BattleTiles> Gen2BattleTiles::battle_page(const GameData& data) {
    if (data.generation() != RomRegistry::GEN1) {
        return assemble(
            data, 85, LAST_BATTLE_CODE,
            {{"exp_bar", 85}, {"battle_font", 96}, {"enemy_hud", 108}, {"player_hud", 115}});
    }
    auto page = assemble(
        data, 96, LAST_BATTLE_CODE,
        {{"font_extra", 96}, {"battle_font", 98}, {"battle_hud_1", 109}, {"battle_hud_2", 115}});
    return page ? std::optional(with_gen1_codes(*std::move(page), 108)) : std::nullopt;
}

std::optional<Gen2BattleTiles> Gen2BattleTiles::stats_page(const GameData& data) {
    if (data.generation() != RomRegistry::GEN1) {
        return assemble(data, Gen2Layout::STATS_FIRST_TILE, LAST_BATTLE_CODE,
                        {{"stats_tiles", Gen2Layout::STATS_FIRST_TILE, 0, Gen2Layout::STATS_TILES},
                         {"exp_bar", 85, 0, 8},
                         {"battle_font", 96},
                         {"enemy_hud", 108},
                         {"player_hud", 120, 0, 1},
                         {"player_hud", 118, 3, 2}});
    }
    auto page = assemble(data, 96, LAST_BATTLE_CODE,
                         {{"font_extra", 96},
                          {"battle_font", 98},
                          {"battle_hud_1", 109},
                          {"stats_p", 114, 0, 1},
                          {"battle_hud_2", 120, 0, 1},
                          {"battle_hud_2", 118, 3, 2}});
    return page ? std::optional(with_gen1_codes(*std::move(page), 109)) : std::nullopt;
}

std::optional<Gen2BattleTiles> Gen2BattleTiles::gen1_index_page(const GameData& data) {
    return assemble(data, 96, LAST_INDEX_CODE,
                    {{"battle_font", 98}, {"velldex_tiles", 96}, {"battle_balls", 114, 0, 1}});
}

void Gen2BattleTiles::draw(int code, PixelBuffer& into, Point at) const {
    const int column = (code - first_) * TILE;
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
