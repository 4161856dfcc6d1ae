/*
 * Turns the trainer table into rows, with party, class name, palette and base money looked up in
 * their own tables, and draws the pictures into one atlas. A trainer's header is checked first,
 * since its numbers then serve as indices into the strides, classes and pictures. A broken header,
 * item or party member comes back as nothing and passes up until read_trainers makes it a refusal
 * with the trainer's number. The money and picture tables are proved after the rows have been
 * read, so the rows count only if the whole result is a success.
 */
#include "game/gen3/importer/creatures/trainer_reader.h"

#include <optional>

#include "game/core/text.h"
#include "game/gen3/codecs/gen3_text.h"
#include "game/gen3/importer/creatures/picture_reader.h"
#include "game/gen3/layout/moves.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/layout/species.h"
#include "game/gen3/layout/trainers.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

// Where things lie in a trainer's record.
constexpr int TYPE_AT = 0, CLASS_AT = 1, MUSIC_AT = 2, PICTURE_AT = 3, NAME_AT = 4, ITEMS_AT = 16,
              DOUBLE_AT = 24, AI_AT = 28, PARTY_SIZE_AT = 32, PARTY_AT = 36;
// FEMALE is the top bit of the music byte, so 131 means female with music 3. Four items of two
// bytes each fill 16 to 23, right up to DOUBLE_AT.
constexpr int FEMALE = 128, ITEMS = 4;

constexpr int COORDS_SIZE = 4, LARGE_PIC_BYTES = 2 * PIC_BYTES;
// A class is one byte and 255 marks the end, so a table that names each class once has at most 256
// rows, its end included.
constexpr int MONEY_END = 255, MONEY_ROWS = 256;

// Does not check the class. read_trainer compares it with the count first, and read_trainers has
// by then proved that each class name ends.
int class_name_at(const LayoutProfile& layout, int trainer_class) {
    return layout.trainer_class_names + trainer_class * TRAINER_CLASS_NAME_SIZE;
}

/// So many words, or nothing if one of them is not below the limit.
std::optional<List> read_words(const RomFile& rom, int at, int count, int limit) {
    List words;
    for (int i = 0; i < count; ++i) {
        const int word = rom.u16le(at + 2 * i);
        // One bad word spoils the whole list. A count of 0 gives an empty list, which is not the
        // same as nothing: a member without moves of its own is still sound.
        if (word >= limit) {
            return std::nullopt;
        }
        words.push_back(word);
    }
    return words;
}

std::optional<Record> read_member(const RomFile& rom, const LayoutProfile& layout, int at,
                                  int type) {
    constexpr int MAX_IV = 255, MAX_LEVEL = 100, MOVES = 4;
    const int iv = rom.u16le(at), level = rom.u8(at + 2);
    // From here on the species is a national number, so the range below is that of the national
    // dex and not of the word in the dump.
    const int species = national_number(rom, layout, rom.u16le(at + 4));
    const bool has_item = (type & PARTY_HELD_ITEM) != 0;
    const int item = has_item ? rom.u16le(at + 6) : 0;
    // The item is there only if the type says so, and the moves close up when it is missing: they
    // lie at 8, 10, 12 and 14 behind an item, at 6, 8, 10 and 12 without one.
    const auto moves = read_words(rom, at + (has_item ? 8 : 6),
                                  (type & PARTY_CUSTOM_MOVES) != 0 ? MOVES : 0, MOVES_COUNT);
    if (iv > MAX_IV || level < 1 || level > MAX_LEVEL || species < 1 ||
        species > NATIONAL_DEX_COUNT || item >= layout.item_count || !moves) {
        return std::nullopt;
    }
    return Record{
        {"species", species}, {"level", level}, {"iv", iv}, {"item", item}, {"moves", *moves}};
}

/// Nothing if a member is broken.
std::optional<List> read_party(const RomFile& rom, const LayoutProfile& layout, int trainer,
                               int type) {
    const int size = rom.u8(trainer + PARTY_SIZE_AT);
    // Needs a type below the number of strides, which read_trainer has checked before it calls.
    const int stride = PARTY_STRIDES[static_cast<std::size_t>(type)];
    // The pointer is read for all members at once, size times stride bytes; a negative place means
    // that it did not hold.
    const int members = read_pointer(rom, trainer + PARTY_AT, size * stride);
    if (size < 1 || size > TRAINER_PARTY_LIMIT || members < 0) {
        return std::nullopt;
    }
    List party;
    for (int i = 0; i < size; ++i) {
        auto member = read_member(rom, layout, members + i * stride, type);
        if (!member) {
            return std::nullopt;
        }
        party.push_back(std::move(*member));
    }
    return party;
}

/// A class without a row of its own has what the end row says.
int money_of(const RomFile& rom, const LayoutProfile& layout, int trainer_class) {
    // The first row that names the class or the end wins. With the rows 3:10, 5:20 and 255:4,
    // class 5 gets 20 and class 9 gets 4.
    for (int row = 0; row < MONEY_ROWS; ++row) {
        const int at = layout.trainer_money + 2 * row;
        if (rom.u8(at) == trainer_class || rom.u8(at) == MONEY_END) {
            return rom.u8(at + 1);
        }
    }
    // Reached only if no row matched and none was the end; check_money refuses a table without an
    // end.
    return 0;
}

List palette_of(const RomFile& rom, const LayoutProfile& layout, int picture) {
    const Bytes colors = read_packed(rom, layout.trainer_palettes + picture * PIC_ENTRY_SIZE);
    return colors.size() == PALETTE_BYTES ? read_colors(colors) : List();
}

/// Nothing for a trainer who is broken anywhere.
std::optional<Record> read_trainer(const RomFile& rom, const LayoutProfile& layout,
                                   const Gen3Text& text, int number) {
    const int at = layout.trainers + number * TRAINER_SIZE;
    const int type = rom.u8(at + TYPE_AT), trainer_class = rom.u8(at + CLASS_AT);
    const int picture = rom.u8(at + PICTURE_AT);
    if (!rom.in_bounds(at, TRAINER_SIZE) || type >= static_cast<int>(PARTY_STRIDES.size()) ||
        trainer_class >= layout.trainer_class_count || picture >= layout.trainer_pic_count ||
        !text.ends_within(rom.bytes(), at + NAME_AT, TRAINER_NAME_SIZE) ||
        rom.u8(at + DOUBLE_AT) > 1) {
        return std::nullopt;
    }
    const auto items = read_words(rom, at + ITEMS_AT, ITEMS, layout.item_count);
    auto party = read_party(rom, layout, at, type);
    if (!items || !party) {
        return std::nullopt;
    }
    const int coords = layout.trainer_coords + picture * COORDS_SIZE;
    // The size given here is what the picture's row states, which can be twice what the picture
    // unpacks to. The music is given without its top bit, which has become "female".
    return Record{
        {"number", number},
        {"name", text.decode(rom.bytes(), at + NAME_AT, TRAINER_NAME_SIZE)},
        {"class", trainer_class},
        {"class_name",
         text.decode(rom.bytes(), class_name_at(layout, trainer_class), TRAINER_CLASS_NAME_SIZE)},
        {"type", type},
        {"female", (rom.u8(at + MUSIC_AT) & FEMALE) != 0},
        {"encounter_music", rom.u8(at + MUSIC_AT) & ~FEMALE},
        {"picture", picture},
        {"palette", palette_of(rom, layout, picture)},
        {"pic_size", rom.u16le(layout.trainer_pics + picture * PIC_ENTRY_SIZE + POINTER_SIZE)},
        {"pic_coordinates", Record{{"size", rom.u8(coords)}, {"y_offset", rom.u8(coords + 1)}}},
        {"items", *items},
        {"double_battle", rom.u8(at + DOUBLE_AT) != 0},
        {"ai_flags", rom.u32le(at + AI_AT)},
        {"base_money", money_of(rom, layout, trainer_class)},
        {"party", std::move(*party)}};
}

Result check_money(const RomFile& rom, const LayoutProfile& layout) {
    for (int row = 0; row < MONEY_ROWS; ++row) {
        const int at = layout.trainer_money + 2 * row;
        if (!rom.in_bounds(at, 2)) {
            return Result::refusal("Trainer money table leaves the dump.");
        }
        // Asked before the range of classes, since the 255 of the end row would otherwise be taken
        // for an invalid class.
        if (rom.u8(at) == MONEY_END) {
            return {};
        }
        if (rom.u8(at) >= layout.trainer_class_count) {
            return Result::refusal(
                format_text("Trainer money row %d names an invalid class.", row));
        }
    }
    return Result::refusal("Trainer money table has no end.");
}

Result check_trainer_pictures(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.trainer_coords, layout.trainer_pic_count * COORDS_SIZE)) {
        return Result::refusal("Trainer coordinates leave the dump.");
    }
    // A picture's row holds pointer, size and tag, a palette's row only pointer and tag. What is
    // read as the size below is therefore the tag in a palette's row, and says_size keeps it from
    // being compared.
    const struct {
        const char* key;
        int place, tag_at;
        std::size_t unpacked;
        bool says_size;
    } tables[] = {{"trainer_pics", layout.trainer_pics, 6, PIC_BYTES, true},
                  {"trainer_palettes", layout.trainer_palettes, 4, PALETTE_BYTES, false}};
    for (const auto& table : tables) {
        for (int picture = 0; picture < layout.trainer_pic_count; ++picture) {
            const int row = table.place + picture * PIC_ENTRY_SIZE;
            // Each row carries its own number as its tag, so a table that is off by a row is
            // noticed at its first entry.
            if (!rom.in_bounds(row, PIC_ENTRY_SIZE) || rom.u16le(row + table.tag_at) != picture) {
                return Result::refusal(
                    format_text("%s row %d has an invalid tag.", table.key, picture));
            }
            const int size = rom.u16le(row + POINTER_SIZE);
            // A picture may state PIC_BYTES or twice that, but has to unpack to PIC_BYTES either
            // way.
            if (read_packed(rom, row).size() != table.unpacked ||
                (table.says_size && size != PIC_BYTES && size != LARGE_PIC_BYTES)) {
                return Result::refusal(
                    format_text("%s row %d has an invalid size.", table.key, picture));
            }
        }
    }
    return {};
}

} // namespace

Result read_trainers(const RomFile& rom, const LayoutProfile& layout, List& rows) {
    if (!rom.in_bounds(layout.trainers, layout.trainer_count * TRAINER_SIZE)) {
        return Result::refusal("Trainers leaves the dump.");
    }
    const Gen3Text text(layout.id);
    // Done once for all classes, so that reading a trainer need not look for the end of the class
    // name again.
    for (int i = 0; i < layout.trainer_class_count; ++i) {
        if (!text.ends_within(rom.bytes(), class_name_at(layout, i), TRAINER_CLASS_NAME_SIZE)) {
            return Result::refusal(format_text("Trainer class %d has no name end.", i));
        }
    }
    for (int number = 1; number < layout.trainer_count; ++number) {
        auto trainer = read_trainer(rom, layout, text, number);
        if (!trainer) {
            return Result::refusal(
                format_text("Trainer %d has an invalid header or party.", number));
        }
        // Rows read before a broken trainer stay in the list, even though the result is then a
        // refusal.
        rows.push_back(std::move(*trainer));
    }
    if (const Result money = check_money(rom, layout); !money) {
        return money;
    }
    const Result pictures = check_trainer_pictures(rom, layout);
    return pictures ? Result::success("Trainers verified.") : pictures;
}

Value read_trainer_palettes(const RomFile& rom, const LayoutProfile& layout) {
    List palettes;
    for (int picture = 0; picture < layout.trainer_pic_count; ++picture) {
        // A palette that fails is an empty list and still takes its place, so that the index stays
        // the picture's number.
        palettes.push_back(palette_of(rom, layout, picture));
    }
    return palettes;
}

void import_trainer_pictures(ImportJob& job, const LayoutProfile& layout) {
    Atlas atlas = VellTiles::new_atlas(PIC_TILES, layout.trainer_pic_count);
    for (int picture = 0; picture < layout.trainer_pic_count; ++picture) {
        const Bytes unpacked = read_packed(job.rom, layout.trainer_pics + picture * PIC_ENTRY_SIZE);
        // The place in the atlas is the picture's number, the same that a trainer's row holds. The
        // size is not looked at here; check_trainer_pictures is what proves it.
        VellTiles::blit_pic(picture_frame(unpacked), atlas, picture);
    }
    job.write_atlas("trainers", atlas.pixels, VellTiles::atlas_record(atlas), "trainer atlas");
}

} // namespace tavrel::Gen3Import
