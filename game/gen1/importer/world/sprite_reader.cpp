/*
 * Reads palettes, overworld sprites, party icons and effect sheets out of the ROM, as rows of data
 * and decoded pixels. What comes back is both the data and a Result, and the first refusal ends
 * the reading. Order matters in places: the bicycle is found from the player's row, icons are cut
 * out only after all their headers have been loaded into a picture of video memory, and the heal
 * machine's drawing table is looked for behind its sheet.
 */
#include "game/gen1/importer/world/sprite_reader.h"

#include "game/core/text.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/palettes.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/layout/shared_content.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;
using VellTiles::TILE_BYTES;

namespace {

constexpr int WALKING = 1, STILL = 3; ///< kinds of sprites in the shared world

Bytes strip_at(const RomFile& rom, int offset, int tiles) {
    return VellTiles::decode_2bpp_strip(rom.bytes(), offset, tiles).pixels;
}

// The byte count follows from the tiles: at 16 bytes each, 24 tiles make 384. For a walking sprite
// this is twice what its record in the ROM says.
Record sprite_row(int number, BankedAddress at, int tiles, int type) {
    return {{"number", number}, {"address", at.address},
            {"bank", at.bank},  {"bytes", tiles * TILE_BYTES},
            {"tiles", tiles},   {"type", type},
            {"palette", 0}};
}

/// The player on a bicycle lies right in front of the player on foot.
Result add_bicycle(const RomFile& rom, const LayoutProfile& layout, SpritesRead& sprites) {
    // Relies on the player being the first row, so the sprites must have been read without a
    // refusal before this is called.
    const Record& player = as_record(sprites.rows.front());
    const BankedAddress at = {small_int_of(player, "bank"),
                              small_int_of(player, "address") - SPRITE_BIKE_BYTES};
    // The subtraction works on the CPU address within one bank. Below BANK_SIZE the address would
    // no longer lie in the switched bank, and the bank number would mean nothing.
    if (at.address < RomFile::BANK_SIZE) {
        return Result::refusal(format_text("TarselBikeSprite would start at $%04X.",
                                           static_cast<unsigned>(at.address)));
    }
    if (!rom.in_bounds(RomFile::linear(at), SPRITE_BIKE_BYTES)) {
        return Result::refusal("TarselBikeSprite's graphics are truncated.");
    }
    constexpr int TILES = SPRITE_BIKE_BYTES / TILE_BYTES;
    // The row and its pixels are added together, so that both lists keep the same index for a
    // sprite.
    sprites.rows.push_back(sprite_row(bike_sprite(layout.id), at, TILES, WALKING));
    sprites.pixels.push_back(strip_at(rom, RomFile::linear(at), TILES));
    return {};
}

Result add_sprite(const RomFile& rom, const LayoutProfile& layout, int number,
                  SpritesRead& sprites) {
    const int record = sprite_offset(layout, number);
    if (!rom.in_bounds(record, SPRITE_RECORD_SIZE)) {
        return Result::refusal(format_text("Sprite %d's record is outside the ROM.", number));
    }
    // The record holds the address in its first two bytes, then the length, then the bank.
    const BankedAddress at = {rom.u8(record + 3), rom.u16le(record)};
    if (!RomFile::is_banked(at.address)) {
        return Result::refusal(format_text("Sprite %d names CPU address $%04X.", number,
                                           static_cast<unsigned>(at.address)));
    }
    // Still sprites start at a fixed number and go on to the end, so the number alone tells the
    // kind.
    const bool still = number >= first_still_sprite(layout.id);
    const int half = still ? SPRITE_STILL_TILES : SPRITE_WALKING_TILES;
    // The length in the record covers only one half of a walking sprite. A wrong length is
    // refused, as the tile count below is not taken from the record.
    if (rom.u8(record + 2) != half * TILE_BYTES) {
        return Result::refusal(format_text("Sprite %d is %d bytes, wanted %d.", number,
                                           rom.u8(record + 2), half * TILE_BYTES));
    }
    // The second half of a walking sprite follows directly on the first. If a half has 12 tiles,
    // 24 are read, and the bounds check has to cover them all.
    const int tiles = still ? half : 2 * half;
    if (!rom.in_bounds(RomFile::linear(at), tiles * TILE_BYTES)) {
        return Result::refusal(format_text("Sprite %d's graphics are truncated.", number));
    }
    sprites.rows.push_back(sprite_row(number, at, tiles, still ? STILL : WALKING));
    sprites.pixels.push_back(strip_at(rom, RomFile::linear(at), tiles));
    return {};
}

/// Video memory as the party's menu fills it: icons are cut out of that, not out of the dump.
struct IconMemory {
    static constexpr std::size_t WIDTH = MON_ICON_VRAM_TILES * VellTiles::TILE_WIDTH;

    // All tiles lie side by side in a single row of tiles, one byte for each pixel.
    Bytes pixels = Bytes(WIDTH * VellTiles::TILE_HEIGHT);
    // Tells a tile that was loaded from one that was never written, which zeroed pixels alone
    // could not show.
    std::array<bool, MON_ICON_VRAM_TILES> filled{};

    // Doesn't check the range: load_icons has to make sure that `tile` plus `tiles` fits.
    void fill(int tile, ByteView strip, int tiles) {
        copy(strip, static_cast<std::size_t>(tiles), 0, pixels, MON_ICON_VRAM_TILES,
             static_cast<std::size_t>(tile), static_cast<std::size_t>(tiles));
        std::fill_n(filled.begin() + tile, tiles, true);
    }

    /// Tiles from one strip into another; each is as wide as it has tiles.
    static void copy(ByteView from, std::size_t from_tiles, std::size_t first, Bytes& to,
                     std::size_t to_tiles, std::size_t at, std::size_t count) {
        // The strips differ in width, so each pixel row is copied by itself. In a strip of 4
        // tiles, row 2 of tile 1 starts at (2 * 4 + 1) * 8 = 72.
        for (std::size_t row = 0; row < VellTiles::TILE_HEIGHT; ++row) {
            std::ranges::copy(from.subspan((row * from_tiles + first) * VellTiles::TILE_WIDTH,
                                           count * VellTiles::TILE_WIDTH),
                              to.begin() + static_cast<std::ptrdiff_t>((row * to_tiles + at) *
                                                                       VellTiles::TILE_WIDTH));
        }
    }

    // `frame` is a distance in tiles, not a count of frames. Only the tiles that this icon really
    // reads need to be filled.
    bool has(int icon, int frame) const {
        return std::ranges::all_of(mon_icon_tiles_read(icon), [&](int tile) {
            return filled[static_cast<std::size_t>(icon * MON_ICON_FRAME_TILES + frame + tile)];
        });
    }

    /// Both frames side by side.
    Bytes icon(int number) const {
        constexpr std::size_t FRAME = MON_ICON_FRAME_TILES;
        Bytes strip(2 * FRAME * VellTiles::TILE_PIXELS);
        const auto first = static_cast<std::size_t>(number) * FRAME;
        copy(pixels, MON_ICON_VRAM_TILES, first, strip, 2 * FRAME, 0, FRAME);
        // In video memory the second frame lies MON_ICON_FRAME_OFFSET tiles behind the first; in
        // the strip it comes right after it.
        copy(pixels, MON_ICON_VRAM_TILES, first + MON_ICON_FRAME_OFFSET, strip, 2 * FRAME, FRAME,
             FRAME);
        return strip;
    }
};

// Headers are loaded in order, so where two cover the same tiles the later one stays.
Result load_icons(const RomFile& rom, const LayoutProfile& layout, IconMemory& memory) {
    for (int number = 0; number < mon_icon_header_count(layout.id); ++number) {
        const int header = layout.mon_icons + number * MON_ICON_HEADER_SIZE;
        if (!rom.in_bounds(header, MON_ICON_HEADER_SIZE)) {
            return Result::refusal(format_text("Icon header %d is outside the ROM.", number));
        }
        const int tiles = rom.u8(header + 2);
        // Turns the address in video memory into a tile index: 0x40 bytes behind the start of the
        // strip is tile 4.
        const int first = (rom.u16le(header + 4) - MON_ICON_VRAM_AT) / TILE_BYTES;
        // This check protects fill(), which writes to the pixels and flags without one.
        if (first < 0 || first + tiles > MON_ICON_VRAM_TILES) {
            return Result::refusal(
                format_text("Icon header %d lands outside the icon strip.", number));
        }
        const int graphics = RomFile::linear(rom.u8(header + 3), rom.u16le(header));
        if (!rom.in_bounds(graphics, tiles * TILE_BYTES)) {
            return Result::refusal(format_text("Icon header %d's graphics are truncated.", number));
        }
        memory.fill(first, strip_at(rom, graphics, tiles), tiles);
    }
    return {};
}

/// A sheet of the editions' own, told by how it begins.
struct PinnedSheet {
    const char* name;
    // Points to a member of the layout, so that one constant serves every layout, wherever the
    // sheet lies in it.
    LayoutNumber Places::*place;
    int size, vtile;
    ByteView opening;
};
constexpr PinnedSheet HEAL_MACHINE = {"heal_machine", &Places::heal_machine_gfx, HEAL_MACHINE_SIZE,
                                      HEAL_MACHINE_VTILE, HEAL_MACHINE_BYTES};
constexpr PinnedSheet SHOCK = {"shock", &Places::shock_emote_gfx, SHOCK_EMOTE_SIZE,
                               SHOCK_EMOTE_VTILE, SHOCK_EMOTE_BYTES};
constexpr PinnedSheet SMOKE = {"smoke", &Places::smoke_gfx, SMOKE_SIZE, SMOKE_VTILE, SMOKE_BYTES};

void add_sheet(const RomFile& rom, std::string_view name, int offset, int tiles, int vtile,
               EffectsRead& effects) {
    Record row{{"name", name}, {"tiles", tiles}, {"vtile", vtile}};
    // Has to come before the row is moved away in the next line.
    effects.pixels.put(row, strip_at(rom, offset, tiles));
    effects.rows.push_back(std::move(row));
}

Result add_pinned(const RomFile& rom, const LayoutProfile& layout, const PinnedSheet& sheet,
                  EffectsRead& effects) {
    const int offset = layout.*sheet.place;
    const ByteView opening = rom.view(offset, std::ssize(sheet.opening));
    // The whole sheet must lie in the ROM, but only its opening bytes are compared.
    if (offset < 0 || !rom.in_bounds(offset, sheet.size) ||
        !std::ranges::equal(opening, sheet.opening)) {
        return Result::refusal(
            format_text("The %s sheet is not at $%X.", sheet.name, static_cast<unsigned>(offset)));
    }
    add_sheet(rom, sheet.name, offset, sheet.size / TILE_BYTES, sheet.vtile, effects);
    return {};
}

/// Where the machine draws its balls stands right behind them.
Result check_heal_machine(const RomFile& rom, int offset) {
    // Only compares the table with the expected sprites and adds nothing to the effects.
    for (int row = 0; const HealMachineSprite& sprite : HEAL_MACHINE_OAM) {
        const int at = offset + row * HEAL_MACHINE_OAM_SIZE;
        if (!rom.in_bounds(at, HEAL_MACHINE_OAM_SIZE)) {
            return Result::refusal(
                format_text("Heal machine OAM row %d is outside the cartridge.", row));
        }
        // Of the attribute byte only the horizontal flip counts; its other bits may have any
        // value.
        const bool flipped = (rom.u8(at + 3) & HEAL_MACHINE_OAM_XFLIP) != 0;
        if (rom.u8(at) != sprite.y || rom.u8(at + 1) != sprite.x || rom.u8(at + 2) != sprite.tile ||
            flipped != sprite.mirrored) {
            return Result::refusal(format_text("Heal machine OAM row %d is not [%d, %d, %d, %s].",
                                               row, sprite.y, sprite.x, sprite.tile,
                                               sprite.mirrored ? "true" : "false"));
        }
        ++row;
    }
    return {};
}

} // namespace

PalettesRead read_palettes(const RomFile& rom, const LayoutProfile& layout) {
    const int count = super_palette_count(layout.id);
    // Checks the whole table once, ahead of the loop over its rows.
    if (!rom.in_bounds(color_palette_offset(layout, 0), count * SUPER_PALETTE_BYTES)) {
        return {Result::refusal("The palette table is outside the ROM."), {}};
    }
    PalettesRead palettes;
    for (int palette = 0; palette < count; ++palette) {
        palettes.rows.push_back(palette_row(rom, layout, palette));
        for (const Value& colour : palettes.rows.back().as_array()) {
            // Colours have 15 bits, five for each part, so 0x7FFF is the highest that passes. A
            // set top bit means the bytes are no palette, and the rows read so far are dropped.
            if (as_int(colour) & 0x8000) {
                return {Result::refusal(format_text("Palette row %d has bit 15 set.", palette)),
                        {}};
            }
        }
    }
    return palettes;
}

SpritesRead read_overworld_sprites(const RomFile& rom, const LayoutProfile& layout) {
    SpritesRead sprites;
    // Refers to the Result inside `sprites`, so assigning to it sets what is returned and leaves
    // the rows alone.
    Result& result = sprites;
    for (int number = 1; result.ok && number <= sprite_count(layout.id); ++number) {
        result = add_sprite(rom, layout, number, sprites);
    }
    if (result.ok) {
        result = add_bicycle(rom, layout, sprites);
    }
    return sprites;
}

IconsRead read_party_icons(const RomFile& rom, const LayoutProfile& layout) {
    IconsRead icons;
    IconMemory memory;
    // The cast assigns only the Result part; the rest of `icons` is not touched.
    if (static_cast<Result&>(icons) = load_icons(rom, layout, memory); !icons.ok) {
        return icons;
    }
    for (int icon = 0; icon < MON_ICON_NYBBLES; ++icon) {
        // Icons with a missing tile in either frame are left out here, and are refused below only
        // if a species uses them. Keys are one higher than the icon's number.
        if (memory.has(icon, 0) && memory.has(icon, MON_ICON_FRAME_OFFSET)) {
            icons.pixels[icon + 1] = memory.icon(icon);
        }
    }
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        // One byte holds two species, the odd one in the high half. A first byte of 0x12 gives
        // species 1 icon 1 and species 2 icon 2; species 3 starts the next byte.
        const int pair = rom.u8(layout.mon_icon_species + (species - 1) / 2);
        const int icon = species % 2 == 1 ? pair >> 4 : pair & 15;
        if (!icons.pixels.contains(icon + 1)) {
            static_cast<Result&>(icons) =
                Result::refusal(format_text("Dex number %d is drawn with icon %d.", species, icon));
            return icons;
        }
        // Stored as the same key that `pixels` uses, at index species - 1.
        icons.of_species.push_back(static_cast<std::uint8_t>(icon + 1));
    }
    return icons;
}

EffectsRead read_overworld_effects(const RomFile& rom, const LayoutProfile& layout) {
    EffectsRead effects;
    Result& result = effects;
    result = add_pinned(rom, layout, HEAL_MACHINE, effects);
    if (result.ok) {
        // The table is expected directly behind the sheet, so the sheet itself is confirmed first.
        result = check_heal_machine(rom, layout.heal_machine_gfx + HEAL_MACHINE_SIZE);
    }
    for (const PinnedSheet& sheet : {SHOCK, SMOKE}) {
        if (result.ok) {
            result = add_pinned(rom, layout, sheet, effects);
        }
    }
    // Starts at 1 because sheet 0 is the shock sheet, added above. The others follow it at equal
    // distances, with sheet 2 at twice the sheet size, and share its tile position.
    for (int emote = 1; result.ok && emote < layout.emote_sheets; ++emote) {
        add_sheet(rom, SharedContent::EMOTE_NAMES[static_cast<std::size_t>(emote)],
                  layout.shock_emote_gfx + emote * SHOCK_EMOTE_SIZE, SHOCK_EMOTE_SIZE / TILE_BYTES,
                  SHOCK_EMOTE_VTILE, effects);
    }
    return effects;
}

} // namespace tavrel::Gen1Import
