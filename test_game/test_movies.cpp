/*
 * Builds a cartridge of the first generation's kind that has what the scripted screens need:
 * opening, credits, trade, battle animations, diploma and surfing scores. movie_cartridge() takes
 * letters, creature pictures, names and picture sizes from an imported cartridge, while the
 * helpers above it make up the remaining sheets and tables. Sheet descriptions gather in one
 * record, which goes into the manifest once add_letters() has added its own. The edition decides
 * which tables the opening gets. The builder comes back unbuilt, so that a test can still change
 * it.
 */
#include "test_game/test_movies.h"

#include "cartridge_kit/drawing.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/core/handheld.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/import/text/gen1_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

/// Tile by tile its own number.
Bytes numbered_tiles(int count) {
    // The strip is one tile high, and two letters count in base 26: tile 0 shows AA, 25 AZ, 26 BA
    // and 254 JU. They would repeat from tile 676 on, far beyond the largest sheet here.
    PixelBuffer strip(count * TILE, TILE, 1);
    for (int tile = 0; tile < count; ++tile) {
        const char letters[] = {static_cast<char>('A' + tile / 26 % 26),
                                static_cast<char>('A' + tile % 26)};
        // The length is given because the two letters have no closing zero.
        draw_letters(strip, tile * TILE, 1, {letters, 2}, 3);
    }
    return strip.pixels;
}

// Numbers wrap round as bytes do: ten from 250 on end with 0, 1, 2, 3.
List numbers(int first, int count) {
    List list;
    for (int i = 0; i < count; ++i) {
        list.push_back((first + i) & 0xFF);
    }
    return list;
}

/// A text as the cartridge keeps it.
List codes_of(std::string_view text) {
    List codes;
    for (const char letter : text) {
        // Letters are encoded one by one so that a line break can become the cartridge's own code.
        // A name in angle brackets would therefore be taken apart, not read as one sign.
        const Bytes code =
            letter == '\n' ? Bytes{Gen1Text::NEXT_LINE} : Gen1Text::encode({&letter, 1});
        codes.insert(codes.end(), code.begin(), code.end());
    }
    return codes;
}

/// Objects side by side, as rows of y, x, tile, attributes.
List objects(Point at, Size cells, int first_tile, int attributes = 0) {
    // Goes row by row, and tiles count up in the same order. In a figure four wide, the sixth
    // object stands one tile right and one down from the first and has tile first_tile + 5.
    List rows;
    for (int i = 0; i < cells.width * cells.height; ++i) {
        rows.push_back(List{at.y + i / cells.width * TILE, at.x + i % cells.width * TILE,
                            first_tile + i, attributes});
    }
    return rows;
}

/// From white to black over a colour of its own.
List palette(int middle) {
    // The third colour is the middle one at half strength. Colours hold three parts of five bits,
    // and the mask drops the bit that the shift pushes from one part into the next: 0x2BFF, with
    // parts 31, 31 and 10, becomes 0x15EF, with 15, 15 and 5.
    return {0x7FFF, middle, middle >> 1 & 0x3DEF, 0};
}

// The screens share the same colours; what differs by edition is the attribute maps, which go in
// for ostrin alone.
Record colors_of_screens(bool ostrin) {
    const List palettes{palette(0x2BFF), palette(0x7E31), palette(0x47F1), palette(0x56BF)};
    const Bytes attributes(2 * 1024, 0);
    Record all, blocks, maps;
    for (const char* screen : {"splash", "intro", "title", "generic", "beach", "battle"}) {
        all[screen] = palettes;
        blocks[screen] = List{List{7, 0x24, 4, 8, 15, 13}};
        maps[screen] = List(attributes.begin(), attributes.end());
    }
    Record colors{{"palettes", std::move(all)}, {"blocks", std::move(blocks)}};
    if (ostrin) {
        colors["attributes"] = std::move(maps);
    }
    return colors;
}

/// Ten kinds of objects, each a block of tiles of its own.
Record ostrin_tables() {
    List kinds, framesets, figures;
    // Runs for kinds 0 to 10. The three lists are tied by index: state n names n, frames n name
    // figure n, and that figure starts at tile 16 * n. A kind that is added or dropped has to
    // change in all three.
    for (int kind = 0; kind < 11; ++kind) {
        kinds.push_back(List{kind, kind == 5 ? 2 : kind == 8 ? 5 : kind == 6 ? 4 : 0});
        framesets.push_back(List{List{kind, 4}, List{kind, 4 | 64}, List{-2, 0}});
        figures.push_back(
            Record{{"tile", 16 * kind}, {"sprites", objects({0xF0, 0xF0}, {2, 2}, 0)}});
    }
    // objects() does not wrap its sums, so y and x are cut to a byte here. Read as a signed byte,
    // 0xF0 is -16, which puts the figure up and left of its place.
    for (Value& figure : figures) { // offsets are bytes
        for (Value& row : figure.as_object()["sprites"].as_array()) {
            row.as_array()[0] = row.as_array()[0].as_int64() & 0xFF;
            row.as_array()[1] = row.as_array()[1].as_int64() & 0xFF;
        }
    }
    List bars, sine, words;
    // The small wave runs 0, 1, 2, 3, 0, -1, -2, -3 four times over. The words climb by 16 to 256
    // at entry 16 and fall back to 16 at the last.
    for (int i = 0; i < 32; ++i) {
        sine.push_back(i % 8 < 4 ? i % 4 : -(i % 4));
        words.push_back(i < 16 ? i * 16 : (32 - i) * 16);
    }
    for (int bar = 0; bar < 8; ++bar) {
        bars.push_back(List{bar * 20, 48 + bar * 10, 4 + bar});
    }
    // The number of ids has to equal columns times rows: 120, 12 and 4.
    return {{"tilemaps", List{Record{{"columns", 20}, {"rows", 6}, {"ids", numbers(0, 120)}},
                              Record{{"columns", 4}, {"rows", 3}, {"ids", numbers(96, 12)}},
                              Record{{"columns", 2}, {"rows", 2}, {"ids", numbers(96, 4)}}}},
            {"speed_bars", std::move(bars)},
            {"pal_flash", List{228, 144, 64, 0, 64, 144}},
            {"pal_fade", List{228, 144, 64, 0}},
            {"spawn_states", std::move(kinds)},
            {"frames", std::move(framesets)},
            {"oam_sets", std::move(figures)},
            {"sine", std::move(sine)},
            {"sine_words", std::move(words)},
            {"title_logo_tilemap", numbers(0, 112)},
            {"title_bubble_tilemap", numbers(102, 28)},
            {"title_zumbrel_tilemap", numbers(128, 108)},
            {"title_eyes_oam", objects({64, 96}, {4, 2}, 240)}};
}

/// The country's letters. The first generation keeps its frame and the blank among them.
void add_letters(TestGameBuilder& cartridge, const GameData& country, Record& sheets) {
    // The frame takes codes 121 to 126, and 127 is the blank, so together they end just below code
    // 128, where "font" begins.
    constexpr int FRAME = 121, FRAME_TILES = 6, CODES_END = 128;
    struct Letters {
        const char* sheet;
        int first_code, countrys_first_code;
    };
    const auto strip_of = [&country](const char* sheet) {
        const ByteView tiles = country.pictures().tile_indices(sheet);
        // The pictures come as one byte for each pixel in a strip one tile high, so the width is
        // the size divided by TILE.
        PixelBuffer strip(static_cast<int>(tiles.size()) / TILE, TILE);
        strip.pixels.assign(tiles.begin(), tiles.end());
        return strip;
    };
    for (const Letters& letters : {Letters{"font", 128, 128}, Letters{"font_extra", 96, 96},
                                   Letters{"battle_font", 98, 96}}) {
        PixelBuffer strip = strip_of(letters.sheet);
        if (letters.first_code < CODES_END) {
            // Covers the codes from first_code to 127: 32 tiles for "font_extra", 30 for
            // "battle_font".
            PixelBuffer codes((CODES_END - letters.first_code) * TILE, TILE);
            // Moves the country's strip so that codes match. For "battle_font" that is 96 - 98,
            // two tiles to the left, so its first two tiles fall outside. The blank and the frame
            // have to come after this, as they are drawn over the letters.
            codes.blit(strip, (letters.countrys_first_code - letters.first_code) * TILE, 0);
            codes.fill({codes.width - TILE, 0, TILE, TILE}, 0);
            codes.blit(strip_of("frames"), {0, 0, FRAME_TILES * TILE, TILE},
                       (FRAME - letters.first_code) * TILE, 0);
            strip = std::move(codes);
        }
        cartridge.file(RomCache::tile(letters.sheet), strip.pixels);
        // The count is taken from the finished strip, so it includes the frame and the blank.
        sheets[letters.sheet] =
            Record{{"tiles", strip.width / TILE}, {"first_code", letters.first_code}};
    }
}

/// Two hundred animations that are all the same: two blocks of four sprites, one after the other.
void add_animations(TestGameBuilder& cartridge) {
    // Writes the tables as one run of bytes, with pointers worked out as it goes. They are
    // addresses, not offsets, so ADDRESS has to agree with the one stored in the record.
    constexpr int ADDRESS = 0x4000, ANIMATIONS = 200, TILES = 79;
    Bytes bytes;
    // The address that the next byte will get. As an argument of add_word() it is worked out
    // before the word is written, hence the 2 added below to step over it.
    const auto here = [&bytes] { return ADDRESS + static_cast<int>(bytes.size()); };
    const auto add_word = [&bytes](int word) {
        // Low byte first.
        bytes.push_back(static_cast<std::uint8_t>(word));
        bytes.push_back(static_cast<std::uint8_t>(word >> 8));
    };
    const auto add = [&bytes](std::initializer_list<std::uint8_t> more) {
        bytes.insert(bytes.end(), more);
    };
    Record tables;
    tables["attack_anims"] = here();
    for (int i = 0; i < ANIMATIONS; ++i) {
        // The pointers all lead to the byte after the table: 0x4000 + 400 = 0x4190.
        add_word(ADDRESS + 2 * ANIMATIONS);
    }
    add({8, 255, 0, 255}); // eight frames for each block, no sound, subanimation 0
    tables["subanims"] = here();
    add_word(here() + 2);
    add({2, 0, 0, 0, 1, 1, 0}); // two rows: block, place, mode
    tables["frame_blocks"] = here();
    // Two pointers stand before the blocks. The first is written at 0x419D and skips both, to
    // 0x41A1. The second, at 0x419F, skips itself and the first block of 17 bytes, a count and
    // four sprites of four bytes, and gives 0x41B2.
    add_word(here() + 4);
    add_word(here() + 2 + 17);
    for (const std::uint8_t first : {0, 4}) {
        bytes.push_back(4);
        for (std::uint8_t i = 0; i < 4; ++i) {
            // Two by two sprites as y, x, tile, attributes; the first block shows tiles 0 to 3,
            // the second 4 to 7.
            add({static_cast<std::uint8_t>(i / 2 * TILE), static_cast<std::uint8_t>(i % 2 * TILE),
                 static_cast<std::uint8_t>(first + i), 0});
        }
    }
    tables["base_coords"] = here();
    // Two places, one for each row of the subanimation above.
    add({48, 96, 56, 104});
    cartridge.record(RomCache::BATTLE_ANIMS) = {
        {"anims", Record{{"bank", 30},
                         {"address", ADDRESS},
                         {"count", ANIMATIONS},
                         {"bytes", List(bytes.begin(), bytes.end())}}},
        {"tables", std::move(tables)},
        {"object_gfx", List{Record{{"tiles", TILES}, {"sheet", true}},
                            Record{{"tiles", TILES}, {"sheet", true}}}}};
    // One file for each row of "object_gfx"; both sides take their size from TILES.
    for (const int sheet : {0, 1}) {
        cartridge.file(RomCache::battle_anim_gfx(sheet), numbered_tiles(TILES));
    }
}

} // namespace

TestGameBuilder movie_cartridge(std::string_view edition) {
    // Lives until the function returns. The views of its pictures are copied into the builder, so
    // nothing returned points into it.
    const TestGame country(imported_cartridge("quenloe"));
    const bool ostrin = edition == RomRegistry::OSTRIN;
    TestGameBuilder cartridge(edition);

    struct Sheet {
        const char* name;
        int tiles, first_code;
    };
    constexpr Sheet SHEETS[] = {{"copyright", 30, 96},          {"intro_back_mon", 96, 0},
                                {"intro_front_mon", 108, 0},    {"splash_logo", 20, 0},
                                {"splash_star", 1, 0},          {"title_logo", 115, 0},
                                {"title_version", 10, 0},       {"title_player", 35, 0},
                                {"title_nine", 1, 0},           {"title_logo_corner", 3, 0},
                                {"title_zumbrel_bg", 64, 0},    {"title_zumbrel_ob", 12, 0},
                                {"ostrin_intro_gfx_1", 128, 0}, {"ostrin_intro_gfx_2", 255, 0},
                                {"ostrin_intro_clouds", 8, 0},  {"trade_gfx", 49, 0},
                                {"trade_ball", 4, 0},           {"credits_the_end", 10, 96},
                                {"diploma_gfx", 127, 0},        {"trainer_card_box", 9, 0},
                                {"trainer_card_names", 24, 0},  {"high_score_gfx", 96, 0},
                                {"portrait_lv", 1, 0},          {"portrait_hp", 1, 0}};
    Record sheets;
    for (const Sheet& sheet : SHEETS) {
        // A sheet needs both its pixels and its row, with the same count of tiles.
        cartridge.file(RomCache::tile(sheet.name), numbered_tiles(sheet.tiles));
        sheets[sheet.name] = Record{{"tiles", sheet.tiles}, {"first_code", sheet.first_code}};
    }
    add_letters(cartridge, *country, sheets);
    add_animations(cartridge);
    for (int icon = 1; icon <= 16; ++icon) {
        cartridge.file(RomCache::overworld_icon(icon), numbered_tiles(8));
    }
    cartridge.file(RomCache::MON_MENU_ICONS, Bytes(160, 1));
    // The record is moved away here, so further sheets have to be entered above.
    cartridge.manifest("tiles", std::move(sheets));

    Record atlases;
    for (const char* atlas : {"front", "back"}) {
        // The pixels and the measures come from the same atlas, so they have to be copied
        // together.
        const AtlasSheet sheet = country->pictures().atlas(atlas);
        const ByteView pixels = country->pictures().atlas_indices(atlas);
        cartridge.file(RomCache::pic(atlas), Bytes(pixels.begin(), pixels.end()));
        atlases[atlas] = Record{{"width", sheet.width},
                                {"height", sheet.height},
                                {"cell", sheet.cell},
                                {"columns", sheet.columns},
                                {"decoded", sheet.decoded}};
    }
    cartridge.manifest("atlases", std::move(atlases));
    for (int number = 1; number <= 151; ++number) {
        const Species& species = country->creatures().species(number);
        // The front size goes along with the copied atlas; fields that are not named keep the
        // builder's plain values.
        cartridge.species(
            number, {{"name", species.name},
                     {"front_tiles", List{species.front_tiles.width, species.front_tiles.height}}});
    }

    List& world_palettes = cartridge.list(RomCache::WORLD_PALETTES);
    for (int number = 0; number < 40; ++number) {
        // No two middle colours are alike, so a screen that takes the wrong palette shows it.
        world_palettes.push_back(palette(0x2BFF + 0x0843 * number));
    }

    Record opening = colors_of_screens(ostrin);
    opening["shooting_star_oam"] = objects({160, 0}, {2, 2}, 160);
    opening["logo_oam"] = objects({64, 76}, {8, 2}, 128);
    opening["small_star_oam"] = List{List{0, 0, 162, 0x90}};
    opening["small_star_waves"] =
        List{List{List{88, 40}, List{88, 60}, List{88, 80}, List{88, 100}},
             List{List{88, 48}, List{88, 68}, List{88, 88}, List{88, 108}},
             List{List{88, 52}, List{88, 72}, List{88, 92}, List{88, 112}},
             List{List{88, 44}, List{88, 64}, List{88, 84}, List{88, 104}}};
    opening["shadrok_tilemaps"] = List{numbers(0, 49), numbers(20, 49), numbers(40, 49)};
    // Added up, the four steps come to 0 and 8, and seven hops in a row to 0 and 56.
    const List hop{List{-8, 2}, List{-4, 2}, List{4, 2}, List{8, 2}};
    opening["kessaran_anims"] = List{hop, hop, hop, hop, hop, hop, hop};
    // One edition gets its own tables, the others a list of creatures and a version text. A test
    // must not look for one edition's entries in another.
    if (ostrin) {
        opening["ostrin"] = ostrin_tables();
    } else {
        opening["title_mons"] = List{1, 4, 7, 25, 10, 13, 16, 19, 21, 23, 27, 29, 32, 35, 37, 39};
        opening["version_text"] = numbers(96, 8);
    }
    cartridge.manifest("opening", std::move(opening));
    // Strings and columns belong together by index, so both lists need the same length.
    cartridge.manifest(
        "credits",
        Record{{"script", List{0, 255, 1, 2, 253, 251, 252, 250}},
               {"strings", List{List{128, 129, 130}, List{131, 132}, List{133, 134, 78, 135}}},
               {"columns", List{8, 7, 6}},
               {"mons", List{25}},
               {"copyright_rows", List{numbers(96, 16), numbers(100, 16), numbers(104, 16)}}});
    // These names tie three things together: this list, the shapes, and the files written below.
    // The shapes have to fit the files: 6 times 8 is 48 bytes, 12 times 3 is 36.
    const List maps{"vesko", "link_cable"};
    cartridge.manifest(
        "trade_anim",
        Record{{"maps", maps},
               {"shapes", Record{{"vesko", List{6, 8}}, {"link_cable", List{12, 3}}}},
               {"info_text", List{numbers(128, 3), List{}, List{142, 147}, List{136, 131}}},
               {"buffers", Record{{"string", 1}, {"name", 2}, {"enemy_trainer", 3}}}});
    // Like numbers(), but as bytes, since a file takes those and not a list.
    const auto map_of = [](int first, int count) {
        Bytes ids;
        for (int i = 0; i < count; ++i) {
            ids.push_back(static_cast<std::uint8_t>(first + i));
        }
        return ids;
    };
    cartridge.file(RomCache::tile("trade_anim_vesko"), map_of(49, 48));
    cartridge.file(RomCache::tile("trade_anim_link_cable"), map_of(49, 36));
    // The diploma's words are stored as codes, while the printer's strings below stay plain text
    // with <NEXT> written out.
    const List words[] = {codes_of("DIPLOMA"), codes_of("FOR"), codes_of("ALL SPECIES"),
                          codes_of("THE OFFICE")};
    cartridge.manifest("diploma", Record{{"strings", List(std::begin(words), std::end(words))}});
    cartridge.manifest("printer_strings",
                       Record{{"error_2", "No printer<NEXT>is there."}, {"press_b", "B: go"}});
    // The longer tile map runs from 5 to 95, the last of the 96 tiles in "high_score_gfx".
    cartridge.manifest(
        "surfing",
        Record{{"high_score", Record{{"tilemap_1", numbers(5, 24)},
                                     {"tilemap_2", numbers(5, 91)},
                                     {"beach", codes_of("THE BEACH")},
                                     {"hi", codes_of("BEST")},
                                     {"points", codes_of("PTS")}}},
               {"portrait", Record{{"ot", codes_of("OT")},
                                   {"id", codes_of("ID")},
                                   {"stats", codes_of("ATTACK\nDEFENSE\nSPEED\nSPECIAL")},
                                   {"blank", codes_of("---")}}}});
    Record texts;
    for (const char* name : {"went_to", "for", "sends", "waves_farewell", "transferred",
                             "take_care", "will_trade", "trade_for"}) {
        // A text says its own name, so a test can tell which one is on the screen. The second line
        // tries out names to be filled in; its 3 is the number that "buffers" gives to
        // "enemy_trainer".
        texts[name] = std::string(name) + "\n<PLAYER> <RAM_0003>";
    }
    cartridge.manifest(
        "special_text",
        Record{{"trade_anim", std::move(texts)},
               {"hall_of_fame", Record{{"seen_owned", "Seen\nand caught"}, {"rating", "Hm..."}}}});
    return cartridge;
}

} // namespace tavrel
