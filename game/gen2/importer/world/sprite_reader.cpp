/*
 * Decodes the pictures and palettes of things that move over a map from a cartridge image, using
 * the offsets in a layout profile. Three readers share the work: one for map sprites, one for the
 * creature icons of the party list, one for emotes and field move sheets. Each returns a structure
 * derived from Result, so data and refusal travel together. The check and add helpers return a
 * plain Result; the first refusal ends the read, and its message becomes that of the returned
 * structure. Several checks compare the data with known values, so that a wrong offset is refused
 * rather than decoded as noise.
 */
#include "game/gen2/importer/world/sprite_reader.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/layout/shared_content.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;
using VellTiles::TILE_BYTES;

namespace {

constexpr int PALETTE_COLOURS = 4;
constexpr int NO_COLOUR = 0x8000; ///< colours have fifteen bits
// The exact words that the first sprite palette must hold. They serve as a fingerprint of the
// table, since the test of bit 15 alone would let much unrelated data pass.
constexpr int RED_PALETTE[] = {0x43FC, 0x2A7F, 0x04FF, 0x0000};
// The sprite type whose record gives the length of only half of its pictures;
// read_overworld_sprites doubles that length.
constexpr int WALKING = 1;

// The offset is a linear position in the whole cartridge, not a CPU address, and the count is in
// tiles, not bytes.
Bytes tiles_at(const RomFile& rom, int offset, int count) {
    return VellTiles::decode_2bpp_strip(rom.bytes(), offset, count).pixels;
}

// Palettes are a list of lists, so the outer index picks the palette and the inner one the colour.
// The result is narrowed to int so that callers can mask it with NO_COLOUR.
int colour_at(const List& palettes, int palette, int colour) {
    return static_cast<int>(int_at(as_list(value_at(palettes, palette)), colour));
}

/// The emotes and the tiles of video memory that they take, in the order of EMOTE_NAMES.
struct EmoteShape {
    // The number of tiles that an emote must have and the tile number at which it must load.
    // add_emote refuses a record that disagrees with either.
    int tiles, vtile;
};
constexpr EmoteShape EMOTE_SHAPES[] = {
    {4, 0xF8}, {4, 0xF8}, {4, 0xF8}, {4, 0xF8}, {4, 0xF8}, {4, 0xF8},
    {4, 0xF8}, {4, 0xF8}, {1, 0xFC}, {2, 0xFC}, {2, 0xFE}, {1, 0xFE},
};
// add_emote indexes the shapes by emote number, so a table of another length would misread or
// overrun it.
static_assert(std::size(EMOTE_SHAPES) == EMOTE_COUNT);

// One sheet that a field move shows. The offset is a pointer to a member of the profile, which
// lets one constant table serve each edition and also lets add_sheet recognise a particular sheet.
struct FieldMoveSheet {
    const char* name;
    LayoutNumber LayoutProfile::*offset; ///< ABSENT where the edition lacks the sheet
    int tiles, vtile;
    std::string_view opening; ///< bytes by which every dump begins it
};
using namespace std::string_view_literals;
// clang-format off
constexpr FieldMoveSheet FIELD_MOVE_SHEETS[] = {
    {"headbutt_tree", &LayoutProfile::headbutt_tree_gfx, 8,  0x84, "\x01\x01\x02\x02\x02\x02\x07\x04"sv},
    {"cut_tree",      &LayoutProfile::cut_tree_gfx,      4,  0x84, "\0\0\0\0\x28\x28\x54\x7C"sv},
    {"cut_grass",     &LayoutProfile::cut_grass_gfx,     4,  0x80, "\0\0\x3C\x3C\x7E\x42\xE3\x9D"sv},
    {"tovan_fish",    &LayoutProfile::tovan_fish_gfx,    8,  0x02, "\x3F\x32\x0F\x08\x17\x1F\x17\x1F"sv},
    {"nerra_fish",    &LayoutProfile::nerra_fish_gfx,    8,  0x02, "\x9F\xF2\x7F\x78\x1F\x1F\x17\x1F"sv},
    {"heal_machine",  &LayoutProfile::heal_machine_gfx,  2,  0x7C,
     "\0\0\0\0\0\0\x7E\0\x7E\0\0\0\0\0\0\0\0\0\0\0\x0C\x0C\x12\x1E\x21\x3F\x33\x2D\x1E\x12\x0C\x0C"sv},
    {"thyrwen",       &LayoutProfile::thyrwen_gfx,       16, 0x84, "\x30\x30\x2E\x3E\x15\x1F\x18\x1F"sv},
};
// clang-format on

Result check_sprite_palettes(const List& palettes) {
    // Every colour of each palette has to fit in fifteen bits; one set top bit shows that the
    // bytes are not colours.
    for (int palette = 0; palette < OVERWORLD_SPRITE_PALETTE_GROUP_COUNT; ++palette) {
        for (int colour = 0; colour < PALETTE_COLOURS; ++colour) {
            if (colour_at(palettes, palette, colour) & NO_COLOUR) {
                return Result::refusal(
                    format_text("Overworld sprite palette %d has bit 15 set.", palette));
            }
        }
    }
    // Only palette 0 is compared word for word. The others have passed the bit test alone.
    for (int colour = 0; colour < PALETTE_COLOURS; ++colour) {
        if (colour_at(palettes, 0, colour) != RED_PALETTE[colour]) {
            return Result::refusal("Overworld sprite palette table does not start with red.");
        }
    }
    return {};
}

Result check_icon_pointers(const RomFile& rom, const LayoutProfile& layout) {
    const int pointers = icon_pointers_offset(layout);
    if (!rom.in_bounds(pointers, ICON_POINTER_COUNT * ICON_POINTER_SIZE)) {
        return Result::refusal("IconPointers is outside the cartridge.");
    }
    for (int entry = 0; entry < ICON_POINTER_COUNT; ++entry) {
        const int at = pointers + entry * ICON_POINTER_SIZE;
        // Each entry is a pointer without a bank, resolved in the bank that holds the icons. Entry
        // 0 has no icon of its own and must name icon 1, so entries 0, 1 and 2 are expected to
        // give icons 1, 1 and 2.
        if (rom.near_pointer(at, RomFile::bank_of(layout.overworld_icons)) !=
            overworld_icon_offset(layout, std::max(entry, 1))) {
            return Result::refusal(
                format_text("IconPointers entry %d names $%04X, which is not "
                            "icon %d.",
                            entry, static_cast<unsigned>(rom.u16le(at)), entry));
        }
    }
    return {};
}

Result check_species_icons(ByteView icons) {
    // The caller slices this table without a bounds test of its own, so an empty view is what
    // reports a table that could not be read.
    if (icons.empty()) {
        return Result::refusal("MonMenuIcons is outside the cartridge.");
    }
    // The table begins with species 1, so the counter starts there. It only serves the message;
    // the loop itself runs over the icons.
    for (int species = 1; const int icon : icons) {
        if (icon < 1 || icon > MON_ICON_COUNT) {
            return Result::refusal(
                format_text("MonMenuIcons entry %d is icon %d, which is not one of the %d.",
                            species, icon, MON_ICON_COUNT));
        }
        ++species;
    }
    return {};
}

Result check_held_items(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.held_item_icons, HELD_ITEM_ICON_TILES * TILE_BYTES)) {
        return Result::refusal("HeldItemIcons is outside the cartridge.");
    }
    for (int tile = 0; tile < HELD_ITEM_ICON_TILES; ++tile) {
        const Bytes pixels = tiles_at(rom, layout.held_item_icons + tile * TILE_BYTES, 1);
        // True if a whole row of the tile is ink. Pixels lie row after row, so with tiles eight
        // pixels wide, row 7 covers pixels 56 to 63.
        const auto edge = [&](int row) {
            return std::ranges::count(ByteView(pixels).subspan(
                                          static_cast<std::size_t>(row) * VellTiles::TILE_WIDTH,
                                          VellTiles::TILE_WIDTH),
                                      VellTiles::INK) == VellTiles::TILE_WIDTH;
        };
        // A mark is recognised by its solid top and bottom rows. The rows between them and the
        // left and right sides are not tested.
        if (!edge(0) || !edge(VellTiles::TILE_HEIGHT - 1)) {
            return Result::refusal(
                format_text("HeldItemIcons tile %d is not a bordered box.", tile));
        }
    }
    return {};
}

Result check_icon_palettes(const RomFile& rom, const LayoutProfile& layout, const List& palettes) {
    if (!rom.in_bounds(layout.party_menu_ob_palettes,
                       PARTY_MENU_OB_PALETTE_COUNT * PARTY_MENU_OB_PALETTE_BYTES)) {
        return Result::refusal("PartyMenuOBPals is outside the cartridge.");
    }
    for (int palette = 0; palette < PARTY_MENU_OB_PALETTE_COUNT; ++palette) {
        for (int colour = 0; colour < PALETTE_COLOURS; ++colour) {
            if (colour_at(palettes, palette, colour) & NO_COLOUR) {
                return Result::refusal(format_text(
                    "PartyMenuOBPals colour %d/%d is not colour data.", palette, colour));
            }
        }
        // The fourth colour must be 0 in each palette, which the comparison of the pair below
        // relies on and does not repeat.
        if (colour_at(palettes, palette, PALETTE_COLOURS - 1) != 0) {
            return Result::refusal(
                format_text("PartyMenuOBPals palette %d does not end in black.", palette));
        }
    }
    // Compares the same colour of palettes 0 and 1. The pair must share the first two colours and
    // differ in the third, so two identical palettes are refused as well.
    const auto alike = [&](int colour) {
        return colour_at(palettes, 0, colour) == colour_at(palettes, 1, colour);
    };
    return alike(0) && alike(1) && !alike(2)
               ? Result()
               : Result::refusal("PartyMenuOBPals' two palettes are not the source's pair.");
}

/// Colours that stand one behind another, as palettes of four.
List palettes_at(const RomFile& rom, int offset, int count) {
    // A colour takes two bytes, so palettes stand eight bytes apart: the one with index 3 starts
    // at offset + 24.
    List palettes;
    for (int i = 0; i < count; ++i) {
        palettes.push_back(read_colours(rom, offset + i * 2 * PALETTE_COLOURS, PALETTE_COLOURS));
    }
    return palettes;
}

Result check_heal_machine_palette(const RomFile& rom, int offset) {
    if (!rom.in_bounds(offset, 2 * PALETTE_COLOURS)) {
        return Result::refusal("The heal machine palette is outside the cartridge.");
    }
    // All fifteen colour bits set, which is full red, green and blue.
    constexpr int WHITE_WORD = 0x7FFF;
    for (int colour = 0; colour < PALETTE_COLOURS; ++colour) {
        if (rom.u16le(offset + colour * 2) & NO_COLOUR) {
            return Result::refusal(
                format_text("Heal machine palette colour %d is not colour data.", colour));
        }
    }
    // The ends are tested exactly: the word at the offset must be white and the word six bytes
    // later must be 0. The two colours between them only need a clear top bit.
    return rom.u16le(offset) == WHITE_WORD && rom.u16le(offset + 2 * (PALETTE_COLOURS - 1)) == 0
               ? Result()
               : Result::refusal("The heal machine palette does not run white to black.");
}

// Checks one emote record against its expected shape, and adds its pixels and row only when all of
// it agrees.
Result add_emote(const RomFile& rom, const LayoutProfile& layout, int index, EffectsRead& effects) {
    const int record = emote_offset(layout, index);
    // A record holds the address in two bytes, then the length, then the bank, then the
    // destination in video memory in two bytes.
    const int address = rom.u16le(record), bytes = rom.u8(record + 2), bank = rom.u8(record + 3);
    // Turns the destination address into a tile number counted from VTILES0. At sixteen bytes a
    // tile, a destination 0xF80 past it gives tile 0xF8.
    const int vtile = (rom.u16le(record + 4) - VTILES0) / TILE_BYTES;
    const EmoteShape& shape = EMOTE_SHAPES[index];
    if (!RomFile::is_banked(address)) {
        return Result::refusal(format_text("Emote %d has an invalid CPU address.", index));
    }
    // The length is stored in bytes, so an emote of four tiles must say 64.
    if (bytes != shape.tiles * TILE_BYTES) {
        return Result::refusal(
            format_text("Emote %d is %d bytes, not %d tiles.", index, bytes, shape.tiles));
    }
    if (vtile != shape.vtile) {
        return Result::refusal(format_text("Emote %d loads to tile $%02X, not $%02X.", index,
                                           static_cast<unsigned>(vtile),
                                           static_cast<unsigned>(shape.vtile)));
    }
    Record row{{"name", SharedContent::EMOTE_NAMES[static_cast<std::size_t>(index)]},
               {"tiles", shape.tiles},
               {"vtile", shape.vtile}};
    // The pixels are filed under the row before the row is moved into the list, because a moved
    // record may no longer be used.
    effects.pixels.put(row, tiles_at(rom, RomFile::linear(bank, address), shape.tiles));
    effects.rows.push_back(std::move(row));
    return {};
}

Result add_sheet(const RomFile& rom, const LayoutProfile& layout, const FieldMoveSheet& sheet,
                 EffectsRead& effects) {
    // Applies the member pointer to this profile. The caller has already skipped sheets whose
    // offset is ABSENT, so the value here is a real position.
    const int offset = layout.*sheet.offset;
    if (!rom.in_bounds(offset, sheet.tiles * TILE_BYTES)) {
        return Result::refusal(format_text("%s graphics are outside the cartridge.", sheet.name));
    }
    // Compares as many bytes as the opening has. The openings are string_view literals with a
    // length of their own, so zero bytes inside them count instead of ending the text.
    if (!std::ranges::equal(rom.view(offset, std::ssize(sheet.opening)), bytes_of(sheet.opening))) {
        return Result::refusal(
            format_text("%s graphics do not start with the sheet's first row.", sheet.name));
    }
    Record row{{"name", sheet.name}, {"tiles", sheet.tiles}, {"vtile", sheet.vtile}};
    effects.pixels.put(row, tiles_at(rom, offset, sheet.tiles));
    // The heal machine is the one sheet here that brings its own palette. It is known by its
    // member pointer, not by its name, so renaming the sheet does not lose the colours.
    if (sheet.offset == &LayoutProfile::heal_machine_gfx) {
        Result palette = check_heal_machine_palette(rom, layout.heal_machine_palette);
        if (!palette.ok) {
            return palette;
        }
        row["colors"] = read_colours(rom, layout.heal_machine_palette, PALETTE_COLOURS);
    }
    effects.rows.push_back(std::move(row));
    return {};
}

} // namespace

SpritesRead read_overworld_sprites(const RomFile& rom, const LayoutProfile& layout) {
    SpritesRead sprites;
    // Writes the refusal into the Result part only, then moves the whole object out. Rows gathered
    // so far stay in it, so a caller has to look at ok before using them.
    const auto refuse = [&](std::string message) {
        static_cast<Result&>(sprites) = Result::refusal(std::move(message));
        return std::move(sprites);
    };
    const int count = overworld_sprite_count(layout);
    // A count of zero or less is refused too; otherwise the loop below would not run and an empty
    // table would pass as a success.
    if (count <= 0 ||
        !rom.in_bounds(layout.overworld_sprites, count * OVERWORLD_SPRITE_RECORD_SIZE)) {
        return refuse("Overworld sprite table is outside the cartridge.");
    }
    if (!rom.in_bounds(layout.overworld_sprite_palettes, OVERWORLD_SPRITE_PALETTE_BYTES)) {
        return refuse("Overworld sprite palettes are outside the cartridge.");
    }
    sprites.palettes =
        palettes_at(rom, layout.overworld_sprite_palettes, OVERWORLD_SPRITE_PALETTE_GROUP_COUNT);
    if (Result palettes = check_sprite_palettes(sprites.palettes); !palettes.ok) {
        return refuse(std::move(palettes.message));
    }
    // Sprites are numbered from 1, while rows and pixels are lists from 0: sprite 5 is found at
    // index 4 of both.
    for (int number = 1; number <= count; ++number) {
        const int record = overworld_sprite_offset(layout, number);
        // Six bytes make up what is read of a record: address, length, bank, type and palette,
        // with the address taking two of them.
        const int address = rom.u16le(record), stored = rom.u8(record + 2);
        const int bank = rom.u8(record + 3), type = rom.u8(record + 4);
        const int palette = rom.u8(record + 5);
        if (!RomFile::is_banked(address)) {
            return refuse(format_text("Overworld sprite %d has an invalid CPU address.", number));
        }
        // The length must be a whole number of tiles and not zero. At sixteen bytes a tile, 192
        // passes as twelve tiles and 200 is refused.
        if (stored == 0 || stored % TILE_BYTES != 0) {
            return refuse(format_text("Overworld sprite %d has an invalid byte length.", number));
        }
        if (std::ranges::count(OVERWORLD_SPRITE_TYPES, type) == 0) {
            return refuse(format_text("Overworld sprite %d has unknown type %d.", number, type));
        }
        if (palette >= OVERWORLD_SPRITE_PALETTE_COUNT) {
            return refuse(format_text("Overworld sprite %d has palette %d.", number, palette));
        }
        // The steps of a walking sprite follow its standing pictures.
        const int bytes = type == WALKING ? 2 * stored : stored, tiles = bytes / TILE_BYTES;
        const int offset = RomFile::linear(bank, address);
        // Tests the doubled length, so the steps of a walking sprite must lie inside the cartridge
        // too. A stored length of 192 needs 384 bytes and gives 24 tiles.
        if (!rom.in_bounds(offset, bytes)) {
            return refuse(format_text("Overworld sprite %d graphics are truncated.", number));
        }
        sprites.pixels.push_back(tiles_at(rom, offset, tiles));
        // The row keeps the full length in bytes, steps included, rather than the stored one, so
        // it agrees with the tile count and the pixels.
        sprites.rows.push_back({{"number", number},
                                {"address", address},
                                {"bank", bank},
                                {"bytes", bytes},
                                {"tiles", tiles},
                                {"type", type},
                                {"palette", palette}});
    }
    return sprites;
}

IconsRead read_overworld_icons(const RomFile& rom, const LayoutProfile& layout) {
    IconsRead icons;
    const auto refuse = [&](Result why) {
        static_cast<Result&>(icons) = std::move(why);
        return std::move(icons);
    };
    if (!rom.in_bounds(layout.overworld_icons, MON_ICON_COUNT * MON_ICON_BYTES)) {
        return refuse(Result::refusal("Overworld mon icons are outside the cartridge."));
    }
    for (int number = 1; number <= MON_ICON_COUNT; ++number) {
        icons.pixels.push_back(
            tiles_at(rom, overworld_icon_offset(layout, number), MON_ICON_TILES));
    }
    icons.of_species = rom.slice(mon_menu_icons_offset(layout), SPECIES_COUNT);
    icons.palettes = palettes_at(rom, layout.party_menu_ob_palettes, PARTY_MENU_OB_PALETTE_COUNT);
    // From here the checks form a chain in which each runs only if those before it passed, so the
    // message names the first broken table.
    Result result = check_icon_pointers(rom, layout);
    if (result.ok) {
        result = check_species_icons(icons.of_species);
    }
    if (result.ok) {
        result = check_held_items(rom, layout);
    }
    if (result.ok) {
        result = check_icon_palettes(rom, layout, icons.palettes);
    }
    if (!result.ok) {
        return refuse(std::move(result));
    }
    // Decoded last, because check_held_items is what proves that this range lies inside the
    // cartridge.
    icons.held_items = tiles_at(rom, layout.held_item_icons, HELD_ITEM_ICON_TILES);
    return icons;
}

EffectsRead read_overworld_effects(const RomFile& rom, const LayoutProfile& layout) {
    EffectsRead effects;
    Result result;
    if (!rom.in_bounds(layout.emotes, EMOTE_COUNT * EMOTE_RECORD_SIZE)) {
        result = Result::refusal("Emote table is outside the cartridge.");
    }
    // The loop condition tests the result, so the first refused emote ends the loop and its
    // message is kept.
    for (int index = 0; result.ok && index < EMOTE_COUNT; ++index) {
        result = add_emote(rom, layout, index, effects);
    }
    for (const FieldMoveSheet& sheet : FIELD_MOVE_SHEETS) {
        // A sheet that this edition lacks is skipped without a refusal, so the number of rows
        // differs between editions and sheets must be found by name. After a refusal the remaining
        // sheets are passed over.
        if (result.ok && layout.*sheet.offset != ABSENT) {
            result = add_sheet(rom, layout, sheet, effects);
        }
    }
    // The outcome is attached at the end, whether good or bad. After a refusal the rows added
    // earlier are still present.
    static_cast<Result&>(effects) = std::move(result);
    return effects;
}

} // namespace tavrel::Gen2Import
