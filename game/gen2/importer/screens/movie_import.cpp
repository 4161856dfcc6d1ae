/*
 * Turns the opening, title, trade and credits screens into imported data, in two ways. The import
 * functions write tile sheets and maps through the job, while the read functions return colours,
 * codes and names as values. A screen made of a section is read anew by each of the two, with the
 * same section table, so that table decides what both produce. Where a read function tests for a
 * missing screen, it returns an empty record, which a user of the data has to expect.
 */
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/screens/movie_reader.h"
#include "game/gen2/importer/screens/packed_sheets.h"
#include "game/gen2/importer/screens/section_reader.h"
#include "game/gen2/layout/graphics/predef_palettes.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/gen2/layout/screens/link_screens.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

List colours_in(const Bytes& words) {
    List colours;
    // Comparing i + 1 drops an odd last byte and copes with an empty block, where size() - 1 would
    // wrap round to a huge number.
    for (std::size_t i = 0; i + 1 < words.size(); i += 2) {
        // The bytes E0 03 become 0xE0 | 0x0300 = 0x03E0, which goes into the list as 992.
        colours.push_back(words[i] | words[i + 1] << 8);
    }
    return colours;
}

} // namespace

void import_morvip_sheet(Gen2Job& job) {
    const int sheet = job.layout.kestrune_presents.morvip;
    // Offset 0 counts as present; only a negative one means that there is no such sheet, and then
    // nothing is written.
    if (sheet >= 0) {
        write_packed_sheets(job, {{{"kestrune_morvip", sheet, PRESENTS_MORVIP_TILES}}});
    }
}

void import_title_sheets(Gen2Job& job) {
    const LayoutProfile::Title& title = job.layout.title;
    // This one offset picks the kind of title, just as it does in verify_title, so the two have to
    // change together.
    if (title.haldrith >= 0) {
        write_packed_sheets(job, {{{"title_haldrith", title.haldrith, TITLE_HALDRITH_TILES},
                                   {"title_logo", title.logo, TITLE_LOGO_TILES},
                                   {"title_quenloe", title.quenloe, TITLE_QUENLOE_TILES}}});
    } else {
        // The bird's tile count comes from the profile, where the other sheets have a constant, so
        // it can differ between cartridges.
        write_packed_sheets(job,
                            {{{"title_logo_bottom", title.logo_bottom, TITLE_LOGO_BOTTOM_TILES},
                              {"title_logo_top", title.logo_top, TITLE_LOGO_TOP_TILES},
                              {"title_bird", title.bird, title.bird_tiles}}});
    }
}

// The section is read once and shared by both writers. All three calls must get the same table,
// since the writers look for the rows that the reader filled in.
void import_intro_sheets(Gen2Job& job) {
    const SectionData movie = read_section(job.rom, job.layout.intro_movie.section, INTRO_SECTION);
    write_section_sheets(job, "intro_", INTRO_SECTION, movie);
    write_section_maps(job, "intro_", INTRO_SECTION, movie);
}

void import_bc_intro_sheets(Gen2Job& job) {
    const SectionData movie = read_section(job.rom, job.layout.bc_intro.section, BC_INTRO_SECTION);
    // The prefix keeps these names apart from those of the other intro, which are written with
    // "intro_".
    write_section_sheets(job, "bc_intro_", BC_INTRO_SECTION, movie);
    write_section_maps(job, "bc_intro_", BC_INTRO_SECTION, movie);
}

// The tube's colours are not in this section; read_trade_anim takes them from the predef palettes.
void import_trade_anim_sheets(Gen2Job& job) {
    const SectionData art = read_section(job.rom, job.layout.trade_anim, TRADE_ANIM_SECTION);
    write_section_sheets(job, "trade_anim_", TRADE_ANIM_SECTION, art);
    write_section_maps(job, "trade_anim_", TRADE_ANIM_SECTION, art);
}

// The values are tile codes, not text, and the end code is already cut off.
Value read_copyright_string(const RomFile& rom, const LayoutProfile& layout) {
    return number_list(read_copyright_codes(rom, layout));
}

Value read_copyright_palette(const RomFile& rom, const LayoutProfile& layout) {
    // The last argument counts colours; verify_copyright doubles the same constant to get bytes.
    return read_colours(rom, layout.copyright.palette, COPYRIGHT_PALETTE_COLORS);
}

Value read_presents_palettes(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::KestrunePresents& screen = layout.kestrune_presents;
    if (screen.gfx < 0) {
        return Record();
    }
    Record palettes{
        {"object", read_colours(rom, screen.object_palette, PRESENTS_OBJECT_PALETTE_COLORS)}};
    // The Morvip palette's offset answers for the fade too, as in check_presents_palettes. Without
    // it both keys are left out of the record, not set to empty lists.
    if (screen.morvip_palette >= 0) {
        palettes["morvip"] =
            read_colours(rom, screen.morvip_palette, PRESENTS_MORVIP_PALETTE_COLORS);
        palettes["morvip_fade"] =
            read_colours(rom, screen.morvip_fade, PRESENTS_MORVIP_FADE_COLORS);
    }
    return palettes;
}

// The record has one of three shapes: a single run of palettes, separate background and object
// palettes with a tilemap, or nothing. The choice rests on the palette offsets here, while
// import_title_sheets goes by the Haldrith sheet.
Value read_title(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Title& title = layout.title;
    if (title.palettes >= 0) {
        return Record{
            {"palettes", read_colours(rom, title.palettes, TITLE_PALETTES * TITLE_PALETTE_COLORS)}};
    }
    if (title.bg_palette < 0) {
        return Record();
    }
    return Record{{"bg_palettes",
                   read_colours(rom, title.bg_palette, TITLE_BG_PALETTES * TITLE_PALETTE_COLORS)},
                  {"ob_palettes",
                   read_colours(rom, title.ob_palette, TITLE_OB_PALETTES * TITLE_PALETTE_COLORS)},
                  {"tilemap", number_list(read_title_tilemap(rom, layout))}};
}

Value read_intro_movie(const RomFile& rom, const LayoutProfile& layout) {
    const auto& [section, fade, letters] = layout.intro_movie;
    const SectionData movie = read_section(rom, section, INTRO_SECTION);
    // Leaving here keeps the fade and letter offsets from being used when there is no section to
    // go with them.
    if (movie.empty()) {
        return Record();
    }
    Record palettes;
    for (const SectionRow& row : INTRO_ROWS) {
        // A row's name is both the key in the section and the key in the record, so renaming a row
        // also renames the imported palette.
        if (row.kind == SectionKind::PALETTES) {
            palettes[row.name] = colours_in(movie.at(row.name));
        }
    }
    // These two runs lie outside the section at offsets of their own. They are set last and would
    // replace a section row of the same name.
    palettes["fade"] = read_colours(rom, fade, INTRO_FADE_PALETTES * INTRO_PALETTE_COLORS);
    palettes["glyvane"] = read_colours(rom, letters, INTRO_GLYVANE_PALETTES * INTRO_PALETTE_COLORS);
    return Record{{"palettes", std::move(palettes)}, {"maps", map_names(INTRO_SECTION)}};
}

Value read_bc_intro(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::BcIntro& intro = layout.bc_intro;
    // Read only to learn whether the section is there; its contents are written by
    // import_bc_intro_sheets.
    if (read_section(rom, intro.section, BC_INTRO_SECTION).empty()) {
        return Record();
    }
    Record palettes{{"flundrel", read_colours(rom, intro.flundrel_palettes,
                                              BC_INTRO_FLUNDREL_PALETTES * INTRO_PALETTE_COLORS)},
                    {"clamrit_gondrave",
                     read_colours(rom, intro.clamrit_gondrave_palettes,
                                  BC_INTRO_CLAMRIT_GONDRAVE_PALETTES * INTRO_PALETTE_COLORS)}};
    for (const NamedPalette& palette : BC_INTRO_PREDEF) {
        // BC_INTRO_PREDEF_SIZE is the distance between two rows in bytes, PREDEF_PALETTE_COLORS
        // the number of colours to read from a row.
        palettes[palette.name] =
            read_colours(rom, record_offset(intro.predef_pals, palette.index, BC_INTRO_PREDEF_SIZE),
                         PREDEF_PALETTE_COLORS);
    }
    return Record{{"palettes", std::move(palettes)}, {"maps", map_names(BC_INTRO_SECTION)}};
}

Value read_trade_anim(const RomFile& rom, const LayoutProfile& layout) {
    if (read_section(rom, layout.trade_anim, TRADE_ANIM_SECTION).empty()) {
        return Record();
    }
    return Record{
        {"maps", map_names(TRADE_ANIM_SECTION)},
        {"palettes", Record{{"tube", read_predef_palette(rom, layout, PREDEFPAL_TRADE_TUBE)}}}};
}

Value read_credits(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Credits& credits = layout.credits;
    // The graphics alone decide here, while verify_credits takes the credits for absent only if
    // the script is missing too.
    if (credits.gfx < 0) {
        return Record();
    }
    List strings;
    // The script names strings by number, so the list must keep their order and hold an entry for
    // each, even an empty one.
    for (int i = 0; i < credits.string_count; ++i) {
        strings.push_back(number_list(read_credits_string(rom, layout, i)));
    }
    // The script goes in with its end code, the strings without theirs.
    return Record{{"script", number_list(read_credits_script(rom, layout))},
                  {"strings", std::move(strings)},
                  {"staff", credits.staff},
                  {"copyright", credits.copyright},
                  {"scene_palettes", credits.scene_palettes},
                  {"palettes",
                   read_colours(rom, credits.palettes,
                                CREDITS_SCENES * credits.scene_palettes * CREDITS_PALETTE_COLORS)},
                  {"frames", List(credits.frames.begin(), credits.frames.end())}};
}

} // namespace tavrel::Gen2Import
