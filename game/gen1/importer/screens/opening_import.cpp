/*
 * Reads the pictures, colours, sprites and movements of the opening and title screens into one
 * record. read_opening drives it: it gathers the packets of the listed screens, adjusts the
 * palettes, builds the record and then adds what depends on the edition. Offsets above 0 in the
 * profile tell which parts those are, so a key is missing where the edition has no such data. The
 * palettes must be complete before the record is built, since they are moved into it.
 */
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/screens/opening_reader.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// Screens by name, and their packets of colours and of where those go.
struct ScreenPackets {
    const char* name;
    // Null where the screen has no packet of this kind in any edition; an offset of 0 or less
    // means that this edition has none.
    LayoutNumber Places::*palettes;
    LayoutNumber Places::*blocks;
};
constexpr ScreenPackets SCREENS[] = {
    {"splash", &Places::pal_packet_splash, &Places::blk_packet_splash},
    {"intro", &Places::pal_packet_intro, &Places::blk_packet_intro},
    {"title", &Places::pal_packet_title, &Places::blk_packet_title},
    {"generic", &Places::pal_packet_generic, &Places::blk_packet_generic},
    {"beach", &Places::pal_packet_beach, nullptr},
    {"battle", nullptr, &Places::blk_packet_battle},
    {"surfing_title", &Places::pal_packet_surfing_title, &Places::blk_packet_surfing_title},
    {"surfing", &Places::pal_packet_beach, &Places::blk_packet_surfing},
};

List tile_map(const RomFile& rom, int offset, Size size) {
    return numbers_at(rom, offset, size.width * size.height);
}

// Tests no offset itself, so the caller must first make sure that the edition has this opening.
Value read_third_opening(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int ROW = 3, LONGEST = 64;
    // In the order of OSTRIN_INTRO_TILEMAPS, which holds the size that belongs to each map.
    const int maps[] = {layout.ostrin_intro_tilemap_1, layout.ostrin_intro_tilemap_2,
                        layout.ostrin_intro_tilemap_3};
    List tile_maps;
    for (std::size_t i = 0; i < std::size(maps); ++i) {
        const Size size = OSTRIN_INTRO_TILEMAPS[i];
        tile_maps.push_back(Record{
            {"columns", size.width}, {"rows", size.height}, {"ids", tile_map(rom, maps[i], size)}});
    }
    const auto shades = [&](int offset) {
        return number_list(bytes_before(rom, offset, OSTRIN_INTRO_PAL_END, LONGEST));
    };
    return Record{
        {"tilemaps", std::move(tile_maps)},
        {"speed_bars",
         byte_rows(rom, layout.ostrin_intro_speed_bars, OSTRIN_INTRO_SPEED_BARS, ROW)},
        {"pal_flash", shades(layout.ostrin_intro_pal_flash)},
        {"pal_fade", shades(layout.ostrin_intro_pal_fade)},
        {"spawn_states",
         byte_rows(rom, layout.ostrin_intro_spawn_states, OSTRIN_INTRO_SPAWN_STATES, ROW)},
        {"frames",
         read_animated_object_frames(rom, layout.ostrin_intro_frames, OSTRIN_INTRO_FRAMESETS)},
        {"oam_sets", read_animated_object_oam(rom, layout.ostrin_intro_oam, OSTRIN_INTRO_OAM_SETS)},
        {"title_logo_tilemap", tile_map(rom, layout.title_logo_tilemap, TITLE_LOGO_TILEMAP)},
        {"title_bubble_tilemap", tile_map(rom, layout.title_bubble_tilemap, TITLE_BUBBLE_TILEMAP)},
        {"title_zumbrel_tilemap",
         tile_map(rom, layout.title_zumbrel_tilemap, TITLE_ZUMBREL_TILEMAP)},
        {"title_eyes_oam", read_oam_rows(rom, layout.title_eyes_oam, TITLE_EYES_SPRITES)},
        {"sine", signed_numbers_at(rom, layout.ostrin_intro_sine, OSTRIN_INTRO_SINE_BYTES)},
        {"sine_words", words_at(rom, layout.ostrin_intro_sine_words, OSTRIN_INTRO_SINE_WORDS)}};
}

} // namespace

List read_small_star_waves(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int END = 255, PAIR = 2;
    const auto start_of = [&](int wave) {
        return near_target(rom, layout.splash_small_star_waves + wave * POINTER_SIZE);
    };
    // The distance between the first two waves tells how many bytes a star takes. With 4 stars a
    // wave, starts 8 bytes apart would give 2, and starts 12 apart would give 3.
    const int stride = (start_of(1) - start_of(0)) / SPLASH_SMALL_STAR_WAVE_SPRITES;
    List waves;
    // With less than 2 bytes a star the pairs would overlap. The address behind the last wave must
    // lead to a 255, which confirms the length of the table.
    if (stride < PAIR || rom.u8(start_of(SPLASH_SMALL_STAR_WAVES)) != END) {
        return waves;
    }
    for (int wave = 0; wave < SPLASH_SMALL_STAR_WAVES; ++wave) {
        List stars;
        for (int star = 0; star < SPLASH_SMALL_STAR_WAVE_SPRITES; ++star) {
            // Only the first two bytes of a star are kept; a larger stride passes over the rest.
            stars.push_back(numbers_at(rom, start_of(wave) + star * stride, PAIR));
        }
        waves.push_back(std::move(stars));
    }
    return waves;
}

List read_kessaran_animations(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int MOST_HOPS = 80, PAIR = 2;
    List animations;
    // The outer step goes past the end byte, so the next animation starts right behind it.
    for (int at = layout.intro_kessaran_anims; animations.size() < INTRO_KESSARAN_ANIMS; ++at) {
        List hops;
        for (; rom.in_bounds(at, PAIR) && rom.u8(at) != INTRO_ANIMATION_END; at += PAIR) {
            hops.push_back(signed_numbers_at(rom, at, PAIR));
        }
        // The loop above also stops where a pair no longer fits in the dump, so the end byte is
        // tested again. 80 hops pass and 81 do not. One bad list drops them all, as the animations
        // are told apart only by position.
        if (hops.size() > MOST_HOPS || rom.u8(at) != INTRO_ANIMATION_END) {
            return {};
        }
        animations.push_back(std::move(hops));
    }
    return animations;
}

Value read_opening(const RomFile& rom, const LayoutProfile& layout) {
    Record palettes, blocks, attributes;
    for (const ScreenPackets& screen : SCREENS) {
        // The member pointer is tested first, because no offset can be read through a null one.
        if (screen.palettes && layout.*screen.palettes > 0) {
            palettes[screen.name] = read_pal_packet(rom, layout, layout.*screen.palettes);
        }
        if (screen.blocks && layout.*screen.blocks > 0) {
            const int packet = layout.*screen.blocks;
            blocks[screen.name] = read_attr_blocks(rom, packet);
            // The attributes are looked up by the offset of the block packet, so they are stored
            // under the same screen name.
            if (layout.bg_map_attributes_pointers > 0) {
                attributes[screen.name] = number_list(read_bg_map_attributes(rom, layout, packet));
            }
        }
    }
    // The second beach palette gives way to the first generic one. This waits for the end of the
    // loop, as both screens must have been read. The surfing screen has read the same packet into
    // a list of its own and keeps its palette.
    if (layout.cvk_base_palettes > 0 && palettes.contains("beach")) {
        palettes["beach"].as_array()[1] = as_list(palettes["generic"]).front();
    }
    List intro_maps;
    for (int map = 0; map < INTRO_TILEMAPS; ++map) {
        // Only the tile numbers are passed on; the size that comes with them is dropped.
        intro_maps.push_back(
            number_list(read_tile_id_list(rom, layout, INTRO_TILEMAP_FIRST + map).ids));
    }
    Record opening{
        {"shooting_star_oam",
         read_oam_rows(rom, layout.splash_shooting_star_oam, SPLASH_SHOOTING_STAR_SPRITES)},
        {"logo_oam", read_oam_rows(rom, layout.splash_logo_oam, SPLASH_LOGO_OAM_SPRITES)},
        {"small_star_oam", numbers_at(rom, layout.splash_small_star_oam, OAM_ROW_SIZE)},
        {"small_star_waves", read_small_star_waves(rom, layout)},
        {"palettes", std::move(palettes)},
        {"blocks", std::move(blocks)}};
    if (layout.bg_map_attributes_pointers > 0) {
        opening["attributes"] = std::move(attributes);
    }
    opening["shadrok_tilemaps"] = std::move(intro_maps);
    // This one offset decides for the whole group: the animations and the version text are read
    // only together with the creatures.
    if (layout.title_mons > 0) {
        List creatures;
        for (int slot = 0; slot < TITLE_MONS; ++slot) {
            creatures.push_back(dex_of_index(rom, layout, rom.u8(layout.title_mons + slot)));
        }
        opening["kessaran_anims"] = read_kessaran_animations(rom, layout);
        opening["title_mons"] = std::move(creatures);
        opening["version_text"] = number_list(bytes_before(
            rom, layout.title_version_text, Gen1Text::TERMINATOR, TITLE_VERSION_TEXT_MAX));
    }
    // The offset of the framesets stands for all the data of this opening.
    if (layout.ostrin_intro_frames > 0) {
        opening["ostrin"] = read_third_opening(rom, layout);
    }
    return opening;
}

} // namespace tavrel::Gen1Import
