/*
 * Reads tile sheets that lie uncompressed in the dump and writes each one as a strip a single tile
 * high. A table made from the layout gives the name, place, length and kind of each sheet, and one
 * loop decodes the entries, reorders those stored by columns and hands them to the job. Some
 * entries join the table only when their offset is not negative, which keeps questions about the
 * edition out of the loop.
 */
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// Tiles that lie in the dump as they are.
struct SheetSource {
    std::string_view name;
    int offset, tiles;
    // The character code of the first tile, then the bits per pixel. An entry without it takes the
    // defaults of SheetKind.
    Gen2Job::SheetKind kind = {};
    int columns = 0; ///< of a picture that is stored column by column; 0: as it is
};

// For one-bit sheets whose tiles are not tied to character codes.
constexpr Gen2Job::SheetKind ONE_BIT{0, 1};

std::vector<SheetSource> sheets_of(const LayoutProfile& layout) {
    const LayoutProfile::TrainerCard& card = layout.trainer_card;
    // Whether the card pictures are stored by columns depends on the layout; 0 makes read_sheet()
    // leave their tiles in place.
    const int card_columns = card.pic_columns ? CARD_PIC_COLUMNS : 0;
    // The arrow stays in the table even when its offset is negative, and then has a depth of 2
    // bits.
    const int arrow_bits = layout.up_arrow.offset < 0 ? 2 : layout.up_arrow.bits;

    // These entries are listed whatever their offsets are. All frames make up one sheet that is
    // read from frame 0 on, so they have to follow each other in the dump without gaps.
    std::vector<SheetSource> sheets = {
        {"font", font_offset(layout), FONT_TILES, {FONT_FIRST_CODE, 1}},
        {"font_extra", font_extra_offset(layout), FONT_EXTRA_TILES, {FONT_EXTRA_FIRST_CODE, 2}},
        {"frames", frame_offset(layout, 0), FRAME_COUNT * FRAME_TILES, {FRAME_FIRST_CODE, 1}},
        {"battle_font", layout.battle_font, BATTLE_FONT_TILES},
        {"up_arrow", layout.up_arrow.offset, 1, {Gen2Text::UP_ARROW_CODE, arrow_bits}},
        {"phone_icon", layout.phone_icon, 1, {Gen2Text::PHONE_CODE, 2}},
        {"enemy_hud", layout.enemy_hud, ENEMY_HUD_TILES, ONE_BIT},
        {"player_hud", layout.player_hud, PLAYER_HUD_TILES, ONE_BIT},
        {"exp_bar", layout.exp_bar, EXP_BAR_TILES},
        {"ball_icons", layout.ball_icons, BALL_ICON_TILES},
        {"minimize", layout.minimize_pic, MINIMIZE_TILES},
        {"egg_hatch", layout.egg_hatch, EGG_HATCH_TILES},
        {"battle_transition", layout.battle_transition.tiles, BATTLE_TRANSITION_TILES},
        {"stats_tiles", stats_tiles_offset(layout), STATS_TILES},
        {"card_status", card.status, CARD_STATUS_TILES},
        {"card_leaders", card.leaders, CARD_LEADER_TILES},
        {"card_badges", card.badges, CARD_BADGE_TILES},
        {"card_frame", card.frame, CARD_FRAME_TILES},
        {"glyvane_font", layout.velldex.glyvane_font, GLYVANE_FONT_TILES},
        {"footprints", layout.velldex.footprints, FOOTPRINT_SLOTS * FOOTPRINT_TILES, ONE_BIT},
        {"naming_border", naming_border_offset(layout), NAMING_BORDER_TILES},
        {"naming_cursor", naming_cursor_offset(layout), NAMING_CURSOR_TILES},
        {"mail_gfx", layout.mail.gfx, MAIL_GFX_TILES, ONE_BIT},
        {"mail_icon", layout.mail.icon, MAIL_ICON_TILES},
        {"naming_middle_line", naming_middle_line_offset(layout), NAMING_MARKER_TILES, ONE_BIT},
        {"naming_under_line", naming_under_line_offset(layout), NAMING_MARKER_TILES, ONE_BIT},
        {"copyright", layout.copyright.gfx, layout.copyright.tiles, {COPYRIGHT_FIRST_CODE, 2}},
        {"kestrune_logo", layout.kestrune_presents.gfx, PRESENTS_GFX_TILES, ONE_BIT},
        {"card_pic_male", card.pic_male, CARD_PIC_TILES, {}, card_columns},
    };

    // What not every edition has.
    const auto add = [&](const SheetSource& sheet) {
        // Offset 0 is still valid; only a negative one means that the edition lacks the sheet.
        if (sheet.offset >= 0) {
            sheets.push_back(sheet);
        }
    };
    add({"credits_border",
         layout.credits.gfx,
         CREDITS_BORDER_TILES,
         {CREDITS_BORDER_FIRST_CODE, 2}});
    add({"credits_the_end",
         layout.credits.the_end,
         CREDITS_THE_END_TILES,
         {CREDITS_THE_END_FIRST_CODE, 2}});
    add({"credits_mons", credits_mon_gfx_offset(layout), credits_mon_tiles(layout)});
    add({"card_pic_female", card.pic_female, CARD_PIC_TILES, {}, card_columns});
    add({"card_right_corner", card.right_corner, CARD_RIGHT_CORNER_TILES});
    // Both intro pictures are stored by columns in every layout that has them, unlike the card
    // pictures.
    add({"intro_player_male",
         layout.intro_player.pic_male,
         INTRO_PLAYER_PIC_TILES,
         {},
         INTRO_PLAYER_PIC_COLUMNS});
    add({"intro_player_female",
         layout.intro_player.pic_female,
         INTRO_PLAYER_PIC_TILES,
         {},
         INTRO_PLAYER_PIC_COLUMNS});
    add({"kestrune_stars", layout.kestrune_presents.stars, PRESENTS_STARS_TILES});
    add({"map_entry_sign", layout.map_entry_sign, MAP_ENTRY_SIGN_TILES});
    add({"gender_screen", layout.gender_screen.tile, GENDER_SCREEN_TILES});
    add({"fast_ship", layout.town_map.fast_ship, FAST_SHIP_TILES});
    add({"glyvane_printer_glyphs", layout.glyvane_printer_glyphs, GLYVANE_PRINTER_GLYPH_TILES,
         ONE_BIT});
    add({"dex_nest_icon", dex_nest_icon_offset(layout), DEX_NEST_ICON_TILES});
    add({"pack_menu", layout.pack.menu_gfx, PACK_MENU_TILES});
    add({"pack_pockets", pack_gfx_offset(layout), PACK_TILES});
    add({"pack_pockets_female", layout.pack.female_gfx, PACK_TILES});
    add({"title_trail", layout.title.trail, layout.title.trail_tiles});
    return sheets;
}

PixelBuffer read_sheet(const RomFile& rom, const SheetSource& sheet) {
    const PixelBuffer stored =
        VellTiles::decode_strip(rom.bytes(), sheet.offset, sheet.tiles, sheet.kind.bits);
    // Most sheets end here, already in the order in which they are used.
    if (sheet.columns == 0) {
        return stored;
    }
    PixelBuffer strip(stored.width, stored.height);
    // The number of tiles has to be a multiple of the columns and not zero: without rows, the
    // remainder below would divide by zero.
    const int rows = sheet.tiles / sheet.columns;
    for (int tile = 0; tile < sheet.tiles; ++tile) {
        // Turns a place counted down the columns into one counted along the rows. With 6 tiles in
        // 2 columns there are 3 rows, and stored tile 4 is in row 1 of column 1, so it moves to
        // place 1 * 2 + 1 = 3.
        const int place = tile % rows * sheet.columns + tile / rows;
        strip.blit(VellTiles::strip_tile(stored, tile), place * VellTiles::TILE_WIDTH, 0);
    }
    return strip;
}

} // namespace

void import_tiles(Gen2Job& job) {
    // The whole table is made before the first read, so that progress can give the total from the
    // start.
    const std::vector<SheetSource> sheets = sheets_of(job.layout);
    for (int done = 0; const SheetSource& sheet : sheets) {
        PixelBuffer strip = read_sheet(job.rom, sheet);
        strip.height = VellTiles::TILE_HEIGHT; // also of a sheet without tiles
        job.write_sheet(sheet.name, strip, sheet.kind);
        // Counted after the write, so the last report is the full number of sheets.
        job.progress("tiles", ++done, static_cast<int>(sheets.size()));
    }
}

} // namespace tavrel::Gen2Import
