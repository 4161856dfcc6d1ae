/*
 * Cuts tile graphics out of the dump and hands them to the job as named sheets. import_tiles goes
 * through the fixed table first, then the three sheets whose size depends on the edition, then the
 * minimized tile and last the companion's pictures. The table rows hold pointers to members of the
 * layout, so one table serves several editions and the real offset is looked up when a sheet is
 * written. No sheet depends on another one.
 */
#include "game/core/text.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/font.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/surfing.h"
#include "game/import/codecs/gen1_sprite_codec.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen1_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// Tiles that lie in the dump as they are. An edition without the place has no such sheet.
struct Sheet {
    const char* name;
    // Names a field of the layout and not an offset. The same row can thus point to different
    // places in different dumps.
    LayoutNumber Places::*place;
    // Counted in tiles, not in bytes; the bytes read depend on bits as well.
    int tiles;
    // Both may be left out of a row. A row that needs one bit per pixel but no code must still
    // write the 0, as town_map_cursor does, because the values are filled in by position.
    int first_code = 0, bits = 2;
};

// clang-format off
constexpr Sheet SHEETS[] = {
    {"font",               &Places::font,               FONT_TILES, FONT_FIRST_CODE, 1},
    {"font_extra",         &Places::text_box,           FONT_EXTRA_TILES, FONT_EXTRA_FIRST_CODE},
    {"battle_balls",       &Places::ball_tiles,         BALL_TILES},
    {"velldex_tiles",      &Places::velldex_tiles,      VELLDEX_TILES, VELLDEX_FIRST_CODE},
    {"trainer_card_box",   &Places::trainer_card_box,   TRAINER_CARD_BOX_TILES,
                                                        TRAINER_CARD_BOX_CODE},
    {"trainer_card_names", &Places::trainer_card_names, TRAINER_CARD_NAME_TILES,
                                                        TRAINER_CARD_NAME_CODE},
    {"badge_numbers",      &Places::badge_numbers,      BADGE_NUMBER_TILES, BADGE_NUMBER_CODE},
    {"badge_faces",        &Places::badge_faces,        BADGE_FACE_TILES, BADGE_FACE_CODE},
    {"world_map",          &Places::world_map_tiles,    WORLD_MAP_TILES, WORLD_MAP_FIRST_CODE},
    {"town_map_cursor",    &Places::town_map_cursor,    TOWN_MAP_CURSOR_TILES, 0, 1},
    {"town_map_nest",      &Places::town_map_nest,      TOWN_MAP_NEST_TILES, 0, 1},
    {"town_map_arrow",     &Places::town_map_arrow,     TOWN_MAP_ARROW_TILES,
                                                        Gen1Text::ARROW_UP, 1},
    {"stats_p",            &Places::stats_p,            STATS_P_TILES, STATS_P_CODE, 1},
    {"intro_ed",           &Places::intro_ed_tile,      1, CHAR_ED, 1},
    {"credits_the_end",    &Places::credits_the_end,    CREDITS_THE_END_TILES,
                                                        CREDITS_TILES_FIRST_CODE},
    {"battle_font",        &Places::battle_font,        BATTLE_FONT_TILES, BATTLE_FONT_FIRST_CODE},
    {"battle_hud_1",       &Places::battle_hud_1,       BATTLE_HUD_1_TILES,
                                                        BATTLE_HUD_1_FIRST_CODE, 1},
    {"battle_hud_2",       &Places::battle_hud_2,       BATTLE_HUD_2_TILES,
                                                        BATTLE_HUD_2_FIRST_CODE, 1},

    {"splash_star",        &Places::splash_falling_star, SPLASH_STAR_TILES},
    {"splash_logo",        &Places::splash_logo_tiles,   SPLASH_LOGO_TILES},
    {"intro_back_mon",     &Places::intro_back_mon,      INTRO_BACK_MON_TILES},
    {"intro_front_mon",    &Places::intro_front_mon,
                           INTRO_FRONT_MON_POSES * INTRO_FRONT_MON_POSE_TILES},
    {"title_player",       &Places::title_player_tiles,  TITLE_PLAYER_TILES},
    {"title_logo_corner",  &Places::title_logo_corner,   TITLE_LOGO_CORNER_TILES},
    {"slots_1",            &Places::slots_tiles_1,       SLOTS_TILES_1},
    {"slots_2",            &Places::slots_tiles_2,       SLOTS_TILES_2},
    {"diploma_gfx",        &Places::diploma_gfx,         DIPLOMA_GFX_TILES},
    {"title_zumbrel_bg",   &Places::title_zumbrel_bg,    TITLE_ZUMBREL_BG_TILES},
    {"title_zumbrel_ob",   &Places::title_zumbrel_ob,    TITLE_ZUMBREL_OB_TILES},
    {"title_nine",         &Places::title_nine_tile,     1},
    {"ostrin_intro_gfx_1", &Places::ostrin_intro_gfx_1,  OSTRIN_INTRO_GFX_1_TILES},
    {"ostrin_intro_gfx_2", &Places::ostrin_intro_gfx_2,  OSTRIN_INTRO_GFX_2_TILES},
    {"ostrin_intro_clouds", &Places::ostrin_intro_clouds, OSTRIN_INTRO_CLOUD_TILES},
    {"spinner_arrows",     &Places::spinner_arrow_tiles, SPINNER_ANIM_TILES},
    {"trade_gfx",          &Places::trade_gfx,           TRADE_GFX_TILES},
    {"trade_ball",         &Places::trade_ball_gfx,      TRADE_BALL_TILES},
    {"surfing_gfx_1",      &Places::surfing_gfx_1,       SURFING_GFX_1_TILES},
    {"surfing_gfx_2",      &Places::surfing_gfx_2,       SURFING_GFX_2_TILES},
    {"surfing_gfx_3",      &Places::surfing_gfx_3,       SURFING_GFX_3_TILES},
    {"high_score_gfx",     &Places::high_score_gfx,      SURFING_PRINT_GFX_TILES},
    {"portrait_hp",        &Places::portrait_hp_gfx,     1, 0, 1},
    {"portrait_lv",        &Places::portrait_lv_gfx,     1, 0, 1},
};
// clang-format on

/// Their sizes differ between the editions.
std::array<Sheet, 3> sheets_of(std::string_view id) {
    const bool third = id == RomRegistry::OSTRIN;
    // Miravo takes entry 1; the other ids, Ostrin among them, take entry 0.
    const int version = TITLE_VERSION_TILES[id == RomRegistry::MIRAVO ? 1 : 0];
    // The logo is the one size here that sets Ostrin apart from the two others. The version sheet
    // writes its first code of 0 so that its single bit per pixel can follow.
    return {{{"copyright", &Places::copyright_tiles, copyright_tiles(id), CREDITS_TILES_FIRST_CODE},
             {"title_logo", &Places::title_logo_tiles,
              third ? TITLE_LOGO_TILES_OSTRIN : TITLE_LOGO_TILES_TARSEL_MIRAVO},
             {"title_version", &Places::title_version_tiles, version, 0, 1}}};
}

void write_sheet(Gen1Job& job, const Sheet& sheet) {
    // A place of 0 or less skips the sheet without failing the job, so one table can list sheets
    // that some editions lack.
    if (const int at = job.layout.*sheet.place; at > 0) {
        job.write_sheet(sheet.name,
                        VellTiles::decode_strip(job.rom.bytes(), at, sheet.tiles, sheet.bits),
                        {sheet.first_code, sheet.bits});
    }
}

/// The dump keeps only the rows with ink.
PixelBuffer minimized_tile(const Gen1Job& job) {
    // A tile of one bit per pixel has one byte per row. The buffer starts as blank rows, and the
    // stored rows are copied in from MINIMIZED_MON_TOP on, so the rows above and below stay empty.
    // That top plus the number of stored rows must not exceed the tile's bytes.
    Bytes tile(VellTiles::TILE_1BPP_BYTES);
    std::ranges::copy(
        job.rom.slice(job.layout.minimized_mon_sprite, std::ssize(MINIMIZED_MON_ROWS)),
        tile.begin() + MINIMIZED_MON_TOP);
    return VellTiles::decode_1bpp_strip(tile, 0, 1);
}

/// The companion's pictures: tiles as they are, or a compressed picture column by column.
void write_companion_sheets(Gen1Job& job) {
    // A header is the tile count, the bank and a little-endian address of two bytes. The header of
    // sheet 2 therefore starts 8 bytes after the first one.
    constexpr int HEADER_SIZE = 4;
    const RomFile& rom = job.rom;
    Gen1SpriteCodec codec;
    for (int sheet = 0; sheet < ZUMPIC_GFX; ++sheet) {
        const int header = job.layout.zumpic_gfx_headers + sheet * HEADER_SIZE;
        const int tiles = rom.u8(header), at = banked(rom.u8(header + 1), rom.u16le(header + 2));
        PixelBuffer strip;
        // This one value of the count byte is a mark and not a number of tiles. The size then
        // comes from the codec, which knows it only after unpacking.
        if (tiles == ZUMPIC_COMPRESSED) {
            const Bytes picture = codec.decompress(rom.bytes(), at);
            // A picture that does not unpack fails the job and leaves the loop, so the remaining
            // companion sheets are not written.
            if (codec.failed()) {
                return job.fail("Could not write the font.");
            }
            // The unpacked picture is cut into as many tiles as it has cells: 5 columns by 5 rows
            // give a strip of 25. The tiles keep the order in which the codec left them.
            strip = VellTiles::decode_2bpp_strip(picture, 0, codec.columns() * codec.rows());
        } else {
            strip = VellTiles::decode_2bpp_strip(rom.bytes(), at, tiles);
        }
        // The number is padded to two digits, so sheet 3 is written as zumpic_03.
        job.write_sheet(format_text("zumpic_%02d", sheet), strip);
    }
}

} // namespace

void import_tiles(Gen1Job& job) {
    // The rows are tried in table order, and a missing place only drops its own sheet.
    for (const Sheet& sheet : SHEETS) {
        write_sheet(job, sheet);
    }
    for (const Sheet& sheet : sheets_of(job.layout.id)) {
        write_sheet(job, sheet);
    }
    // Written apart from the table because its tile has to be put together first. The pair is the
    // first code 0 and one bit per pixel, in the order write_sheet uses above.
    job.write_sheet("minimize", minimized_tile(job), {0, 1});
    // Editions without these headers have a place of 0 or less, and reading headers from there
    // would yield meaningless counts and pointers.
    if (job.layout.zumpic_gfx_headers > 0) {
        write_companion_sheets(job);
    }
}

} // namespace tavrel::Gen1Import
