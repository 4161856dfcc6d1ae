/*
 * Reads texts, numbers, lists and palettes from given places of the dump for the checks and the
 * import. Small readers carry the larger ones: near_target follows pointers, byte_rows cuts tables
 * into rows, and palette_row serves whole packets. No state is kept between calls; results depend
 * on the arguments alone. Several readers answer bad data with an empty value and report nothing,
 * so a caller that must tell the difference has to test for it.
 */
#include "game/gen1/importer/readers.h"

#include "game/core/text.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen1/layout/species.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

// The pointer has two bytes and names no bank, so its target is taken to lie in the bank where the
// pointer itself stands.
int near_target(const RomFile& rom, int at) {
    return banked(RomFile::bank_of(at), rom.u16le(at));
}

std::string facility_text(const RomFile& rom, int offset) {
    // A negative offset stands for a text that is not there and gives the same empty string as a
    // text that does not decode.
    if (offset < 0) {
        return {};
    }
    DecodedText text = Gen1Text::decode_stream(rom, offset);
    return text.ok ? std::move(text.text) : std::string();
}

Record facility_texts(const RomFile& rom, const LayoutProfile& layout, const TextSlots& run) {
    Record texts;
    for (const TextSlot& slot : run.texts()) {
        texts[slot.name] = facility_text(rom, facility_text_offset(layout, run, slot.name));
    }
    return texts;
}

std::string predef_text(const RomFile& rom, const LayoutProfile& layout, int bank,
                        std::string_view name) {
    const int number = text_predef(layout.id, name);
    // Predefined texts count from 1, so number 1 is the table's first pointer. For a number below
    // 1 this place is computed but not read, as the next line tests the number first.
    const int pointer = layout.text_predefs + (number - 1) * POINTER_SIZE;
    return number < 1 ? std::string() : facility_text(rom, banked(bank, rom.u16le(pointer)));
}

std::string text_rows(const RomFile& rom, int offset, int limit) {
    // The decoder leaves line ends as a marker, which becomes a real line break here.
    return fill_markers(Gen1Text::decode(rom, offset, limit), {{"<NEXT>", "\n"}});
}

int read_decimal(const RomFile& rom, int offset, int bytes) {
    int value = 0;
    for (int at = offset; at < offset + bytes; ++at) {
        // Each byte holds two decimal digits, the higher in its upper half: 0x12 0x34 gives 12,
        // then 12 * 100 + 34 = 1234. Four bytes of such digits still fit an int, five may not.
        value = value * 100 + (rom.u8(at) >> 4) * 10 + (rom.u8(at) & 15);
    }
    return value;
}

Bytes bytes_before(const RomFile& rom, int offset, int stop, int limit) {
    Bytes bytes;
    // The bounds are tested before the byte is read. The loop ends at the stop byte, at the limit
    // or at the end of the dump, and the result does not show which; closed_list finds out.
    for (int at = offset; std::ssize(bytes) < limit && rom.in_bounds(at) && rom.u8(at) != stop;
         ++at) {
        bytes.push_back(static_cast<std::uint8_t>(rom.u8(at)));
    }
    return bytes;
}

Bytes closed_list(const RomFile& rom, int offset, int stop, int limit) {
    Bytes bytes = bytes_before(rom, offset, stop, limit);
    const int end = offset + static_cast<int>(bytes.size());
    // The byte after the collected ones must be the stop byte. A list of exactly limit bytes still
    // passes if the stop byte follows, and an unclosed list looks the same as an empty one.
    return rom.in_bounds(end) && rom.u8(end) == stop ? bytes : Bytes();
}

Bytes byte_list(const RomFile& rom, int offset) {
    constexpr int END = 255;
    // The limit leaves room for the end mark: with 4 bytes left before bank_end, at most 3 values
    // are taken and the fourth must be the mark.
    return closed_list(rom, offset, END, RomFile::bank_end(RomFile::bank_of(offset)) - offset - 1);
}

List byte_rows(const RomFile& rom, int offset, int count, int size) {
    List rows;
    for (int row = 0; row < count; ++row) {
        // Rows lie back to back; with a size of 4, row 2 starts 8 bytes in.
        rows.push_back(numbers_at(rom, offset + row * size, size));
    }
    return rows;
}

List numbers_at(const RomFile& rom, int offset, int count) {
    List numbers;
    for (int at = offset; at < offset + count; ++at) {
        numbers.push_back(rom.u8(at));
    }
    return numbers;
}

List words_at(const RomFile& rom, int offset, int count) {
    List words;
    for (int word = 0; word < count; ++word) {
        words.push_back(rom.u16le(offset + word * 2));
    }
    return words;
}

List signed_numbers_at(const RomFile& rom, int offset, int count) {
    List numbers;
    for (int at = offset; at < offset + count; ++at) {
        numbers.push_back(rom.s8(at));
    }
    return numbers;
}

std::string read_type_name(const RomFile& rom, const LayoutProfile& layout, int type) {
    constexpr int LONGEST = 20;
    return Gen1Text::decode(
        rom, pointer_target(rom, layout, &Places::type_names, &Places::type_names_bank, type),
        LONGEST);
}

DexEntry read_dex_entry(const RomFile& rom, const LayoutProfile& layout, int index) {
    constexpr int INCHES_AT = 1, WEIGHT_AT = 2, TEXT_AT = 4, PAGE_BYTES = 256;
    // Entries count from 1 and the pointers from 0.
    const int entry =
        pointer_target(rom, layout, &Places::dex_entries, &Places::dex_entries_bank, index - 1);
    // Despite its name this is a position: where the category's text ends. The fixed fields are
    // found from there, because the text varies in length.
    const auto size =
        static_cast<int>(Gen1Text::terminated_end(rom.bytes(), entry, DEX_CATEGORY_MAX));
    // The height packs two bytes into one number: 5 and 7 become 507. The weight is a word of two
    // bytes.
    DexEntry result{Gen1Text::decode(rom, entry, DEX_CATEGORY_MAX),
                    rom.u8(size) * 100 + rom.u8(size + INCHES_AT),
                    rom.u16le(size + WEIGHT_AT),
                    {}};
    // The pages are read just when the text starts with the far command, which is followed by an
    // address of two bytes and then the bank. With another command the pages stay empty.
    if (const int text = size + TEXT_AT; rom.u8(text) == DEX_TEXT_FAR) {
        const int pages = banked(rom.u8(text + 3), rom.u16le(text + 1));
        result.pages = Gen1Text::decode_dex_pages(rom.bytes(), pages, PAGE_BYTES, rom.words());
    }
    return result;
}

std::vector<std::string> read_item_names(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LONGEST = 20;
    return Gen1Text::decode_sequence(rom, layout.item_names, ITEM_NAME_COUNT, LONGEST);
}

List palette_row(const RomFile& rom, const LayoutProfile& layout, int palette) {
    return words_at(rom, color_palette_offset(layout, palette), SUPER_PALETTE_COLORS);
}

List read_pal_packet(const RomFile& rom, const LayoutProfile& layout, int offset) {
    List palettes;
    for (int palette = 0; palette < PAL_SET_PALETTES; ++palette) {
        // The packet holds palette numbers as words, not colors, so each number is looked up in
        // the color table.
        palettes.push_back(palette_row(rom, layout, rom.u16le(offset + PAL_SET_ROW + palette * 2)));
    }
    return palettes;
}

List read_attr_blocks(const RomFile& rom, int offset) {
    const int rows = rom.u8(offset + ATTR_BLK_COUNT_AT);
    // A count above the maximum means that this is no such packet, so no rows are read.
    return rows > ATTR_BLK_MAX_SETS
               ? List()
               : byte_rows(rom, offset + ATTR_BLK_ROWS_AT, rows, ATTR_BLK_ROW_SIZE);
}

Bytes read_bg_map_attributes(const RomFile& rom, const LayoutProfile& layout, int packet) {
    constexpr int LARGEST = 1024; // of a half: 32 rows of 32 cells
    if (layout.bg_map_attributes_pointers <= 0) {
        return {};
    }
    // The tables stand in the reverse order of the packets.
    const int count = rom.u8(layout.pal_packet_pointers);
    // The table holds addresses as the Game Boy sees them in its switchable bank, so the packet's
    // offset is converted first: 0x1C123 becomes 0x4123. The bank is lost, which leaves only
    // packets of one bank to tell apart.
    const int address = RomFile::BANK_SIZE + packet % RomFile::BANK_SIZE;
    int place = 0;
    // If place reaches count, the packet is not in the table, and the test below answers with
    // nothing.
    while (place < count && rom.u16le(layout.pal_packet_pointers + 1 + place * 2) != address) {
        ++place;
    }
    // With 5 packets, the one at place 1 has its attributes at pointer 5 - 1 - 1 = 3.
    const int length_at =
        near_target(rom, layout.bg_map_attributes_pointers + (count - 1 - place) * 2);
    // The stored length is one less than the number of units, so 0 means one unit.
    const int length = (rom.u8(length_at) + 1) * BG_MAP_ATTRIBUTES_DMA_UNIT;
    if (place == count || length > LARGEST) {
        return {};
    }
    // The second half is found by a distance stored right after the length byte. Both halves have
    // the same length and are joined, the first one in front.
    const int second = length_at + BG_MAP_ATTRIBUTES_OFFSET_AT + rom.u16le(length_at + 1);
    Bytes attributes = rom.slice(length_at + BG_MAP_ATTRIBUTES_ROWS_AT, length);
    const ByteView more = rom.view(second, length);
    attributes.insert(attributes.end(), more.begin(), more.end());
    return attributes;
}

List read_oam_rows(const RomFile& rom, int offset, int count) {
    return byte_rows(rom, offset, count, OAM_ROW_SIZE);
}

TileIdList read_tile_id_list(const RomFile& rom, const LayoutProfile& layout, int row) {
    const int at = layout.tile_id_lists + row * TILE_ID_LIST_ROW_SIZE;
    // The lower half of the byte is the width, the upper half the height: 0x75 means 5 wide and 7
    // high, so 35 tile ids follow at the pointer's target.
    const int shape = rom.u8(at + 2);
    const Size size{shape & 15, shape >> 4};
    return {size, rom.slice(near_target(rom, at), size.width * size.height)};
}

namespace {

/// Rows up to the command that closes the set; a repetition does not. Empty if none comes.
List read_frameset(const RomFile& rom, int at) {
    constexpr int LONGEST = 64;
    List rows;
    // A row takes two bytes, and both must lie in the dump. The closing row counts towards the
    // limit, so it may be the 64th at the latest.
    for (; std::ssize(rows) < LONGEST && rom.in_bounds(at, 2); at += 2) {
        // Bytes that the table lists as commands become its negative values; other bytes are kept
        // as they are.
        const int first = rom.u8(at), command = value_for(ANIM_FRAME_ROWS, first, 0);
        rows.push_back(List{command < 0 ? command : first, rom.u8(at + 1)});
        // The repeat command is stored like the others, but reading goes on after it.
        if (command < 0 && first != ANIM_FRAME_REPEAT) {
            return rows;
        }
    }
    return {};
}

} // namespace

List read_animated_object_frames(const RomFile& rom, int table, int count) {
    List framesets;
    for (int set = 0; set < count; ++set) {
        List rows = read_frameset(rom, near_target(rom, table + set * 2));
        // A good set holds at least its closing row, so an empty one means a failure. One such set
        // discards the whole table.
        if (rows.empty()) {
            return {};
        }
        framesets.push_back(std::move(rows));
    }
    return framesets;
}

List read_animated_object_oam(const RomFile& rom, int table, int count) {
    constexpr int ROW_SIZE = 3;
    List sets;
    for (int set = 0; set < count; ++set) {
        // A row is a tile number and then a near pointer. The target starts with the number of
        // sprites, and their rows follow one byte later.
        const int row = table + set * ROW_SIZE, sprites = near_target(rom, row + 1);
        sets.push_back(Record{{"tile", rom.u8(row)},
                              {"sprites", read_oam_rows(rom, sprites + 1, rom.u8(sprites))}});
    }
    return sets;
}

} // namespace tavrel::Gen1Import
