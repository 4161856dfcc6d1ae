/*
 * Tests whether the places in a LayoutProfile fit a cartridge, by reading rows whose content is
 * known and comparing them. The known values are the constants here, those of Gen1Layout, or the
 * texts that the profile expects. Many checks read the first and the last entry of a table, so
 * that a right start with a wrong length or row size is noticed too. The checks share no state and
 * can run in any order; each returns an empty Result when all agrees, or a refusal that tells what
 * went wrong.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen1/importer/creatures/creature_reader.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/field/wild.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/moves.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/job/import_report.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

// What holds for every edition.
const std::vector FIRST_STATS = {45, 49, 49, 45, 65}, FIRST_TYPES = {22, 3};
constexpr int FIRST_CATCH_RATE = 45, FIRST_BASE_EXP = 64;
constexpr int FIRST_INDEX_DEX_NUMBER = 112;
const std::vector FIRST_MATCHUP = {21, 20, 20};
constexpr int FIRST_TM_MOVE = 5, LAST_HM_MOVE = 148;
constexpr int KEY_ITEM_FIRST_BYTE = 240;
constexpr int FIRST_SUPER_PALETTE = 22;

constexpr int NAME_CODES = 20; ///< of a name in a sequence, at most

// Callers take the count from the size of the constant they compare with, so a longer constant
// widens the check by itself.
std::vector<int> bytes_at(const RomFile& rom, int offset, int count) {
    std::vector<int> bytes;
    for (int i = 0; i < count; ++i) {
        bytes.push_back(rom.u8(offset + i));
    }
    return bytes;
}

// One wrong name is enough to refuse, and the message quotes both, so the reader sees which end of
// the table is off.
Result two_names(const char* what, const std::string& first, const std::string& last,
                 const ExpectedText& known_first, const ExpectedText& known_last) {
    return all_as_expected<std::string>({first, last}, {known_first, known_last})
               ? Result()
               : Result::refusal(format_text("%s names read '%s' and '%s'.", what, first.c_str(),
                                             last.c_str()));
}

} // namespace

// Names are stored by the cartridge's internal index, not by dex number, so the first and last dex
// numbers are translated first. The list from index_of_dex() is addressed by the dex number
// itself, hence 1 and SPECIES_COUNT rather than 0 and one less.
Result verify_species_names(const RomFile& rom, const LayoutProfile& layout) {
    const auto indexes = index_of_dex(rom, layout);
    const auto name = [&](int index) {
        return Gen1Text::decode(rom, species_name_offset(layout, index), NAME_LENGTH);
    };
    return two_names("Species", name(indexes[1]), name(indexes[SPECIES_COUNT]),
                     layout.text("first_species"), layout.text("last_species"));
}

// The dex number is tested first: if the place itself is wrong, the refusal says so instead of
// listing meaningless stats. The last species is looked up through base_stats_offset() as well,
// because a right first row does not prove that its row is found.
Result verify_base_stats(const RomFile& rom, const LayoutProfile& layout) {
    const int first = base_stats_offset(layout, 1);
    if (rom.u8(first + BASE_DEX_NO) != 1) {
        return Result::refusal("BaseStats row 1 does not carry dex number 1.");
    }
    const auto stats = bytes_at(rom, first + BASE_HP, std::ssize(FIRST_STATS));
    if (stats != FIRST_STATS) {
        return Result::refusal("BaseStats row 1 reads " + in_brackets(stats) + ".");
    }
    const auto types = bytes_at(rom, first + BASE_TYPE_1, std::ssize(FIRST_TYPES));
    if (types != FIRST_TYPES) {
        return Result::refusal("BaseStats row 1 types read " + in_brackets(types) + ".");
    }
    if (rom.u8(first + BASE_CATCH_RATE) != FIRST_CATCH_RATE ||
        rom.u8(first + BASE_EXP) != FIRST_BASE_EXP) {
        return Result::refusal("BaseStats row 1 catch rate or base experience is wrong.");
    }
    return rom.u8(base_stats_offset(layout, SPECIES_COUNT) + BASE_DEX_NO) == SPECIES_COUNT
               ? Result()
               : Result::refusal("Quibb's BaseStats row does not carry dex number 151.");
}

Result verify_move_names(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<std::string> names =
        Gen1Text::decode_sequence(rom, layout.move_names, MOVE_COUNT, NAME_CODES);
    // This must come before front() and back(), which may not be called on an empty vector. It
    // also ensures that the last name is not that of a shortened list.
    if (names.size() < MOVE_COUNT) {
        return Result::refusal(format_text("MoveNames holds %zu names.", names.size()));
    }
    return two_names("Move", names.front(), names.back(), layout.text("first_move"),
                     layout.text("last_move"));
}

// Each row opens on an animation number equal to the move's own, so the whole table can be checked
// without a list of known values. A wrong row size would let row 1 pass, but row 2 must then still
// open on 2.
Result verify_move_data(const RomFile& rom, const LayoutProfile& layout) {
    for (int move = 1; move <= MOVE_COUNT; ++move) {
        if (const int animation = rom.u8(move_offset(layout, move)); animation != move) {
            return Result::refusal(
                format_text("Moves row %d names animation %d.", move, animation));
        }
    }
    return {};
}

// Types are read by id, and the two ends of the range are 0 and 26.
Result verify_type_names(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LAST = 26;
    return two_names("Type", read_type_name(rom, layout, 0), read_type_name(rom, layout, LAST),
                     layout.text("first_type"), layout.text("last_type"));
}

// Compares the opening row only; the rows after it are not looked at.
Result verify_type_effects(const RomFile& rom, const LayoutProfile& layout) {
    const auto row = bytes_at(rom, layout.type_effects, std::ssize(FIRST_MATCHUP));
    return row == FIRST_MATCHUP ? Result()
                                : Result::refusal("TypeEffects opens on " + in_brackets(row) + ".");
}

// The list has to hold exactly ITEM_NAME_COUNT names, and it ends on a floor rather than an item.
// The size is tested first, so front() and back() are not reached when the count is wrong.
Result verify_item_names(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<std::string> names = read_item_names(rom, layout);
    if (names.size() == ITEM_NAME_COUNT &&
        all_as_expected<std::string>({names.front(), names.back()},
                                     {layout.text("first_item"), layout.text("last_floor")})) {
        return {};
    }
    // Only the first name is quoted, whichever test failed. If it looks right, the count or the
    // last name is what differs. An empty list is quoted as an empty name.
    return Result::refusal("Item names open on '" + (names.empty() ? "" : names.front()) + "'.");
}

// Looks at the first byte of the key item flags, then at two lists of usable items. The flags are
// reported in hexadecimal, so the expected 240 would appear there as $F0.
Result verify_item_attributes(const RomFile& rom, const LayoutProfile& layout) {
    if (const int flags = rom.u8(layout.key_item_flags); flags != KEY_ITEM_FIRST_BYTE) {
        return Result::refusal(
            format_text("KeyItemFlags opens on $%02X.", static_cast<unsigned>(flags)));
    }
    // What is known of one list: an item that has to be in it and its exact number of rows. The
    // place is a pointer to a member of Places, so one loop can read a different field of the
    // layout for each list.
    struct UsableItems {
        const char* name;
        LayoutNumber Places::*place;
        int known;
        std::size_t count;
    };
    constexpr UsableItems LISTS[] = {
        {"usable_items_party", &Places::usable_items_party, ITEM_MOON_STONE, 36},
        {"usable_items_close", &Places::usable_items_close, 29, 6},
    };
    for (const auto& [name, place, known, count] : LISTS) {
        const std::vector<int> items = read_usable_items(rom, layout.*place);
        // The message gives the count alone. If it is the expected 36 or 6, the known item was
        // missing.
        if (items.size() != count || std::ranges::find(items, known) == items.end()) {
            return Result::refusal(format_text("%s holds %zu rows.", name, items.size()));
        }
    }
    return {};
}

// The HM moves directly follow the TM moves in one table, so the last HM lies at the sum of both
// counts less 1. Reading both ends checks the start and the joint length.
Result verify_tmhm_moves(const RomFile& rom, const LayoutProfile& layout) {
    const int first = rom.u8(layout.tmhm_moves),
              last = rom.u8(layout.tmhm_moves + TM_COUNT + HM_COUNT - 1);
    return first == FIRST_TM_MOVE && last == LAST_HM_MOVE
               ? Result()
               : Result::refusal(
                     format_text("TechnicalMachines reads %d and %d at its ends.", first, last));
}

// The table is ordered by internal index and holds dex numbers. Its first byte is therefore the
// dex number of index 1, which is 112 and not 1.
Result verify_dex_order(const RomFile& rom, const LayoutProfile& layout) {
    const int first = rom.u8(layout.dex_order);
    return first == FIRST_INDEX_DEX_NUMBER
               ? Result()
               : Result::refusal(format_text("VelldexOrder opens on dex number %d.", first));
}

// Only the category is compared; the rest of the entry is not checked.
Result verify_dex_entries(const RomFile& rom, const LayoutProfile& layout) {
    const std::string category = read_dex_entry(rom, layout, 1).category;
    return category == layout.text("first_category")
               ? Result()
               : Result::refusal("The first Velldex entry is categorised '" + category + "'.");
}

// Checks two tables in a chain: the first must assign palette 22 to dex number 1, and palette 22
// must then hold the known colours. Entry 0 of the first table is not dex number 1, hence the step
// of one byte.
Result verify_palettes(const RomFile& rom, const LayoutProfile& layout) {
    if (const int palette = rom.u8(layout.mon_palettes + 1); palette != FIRST_SUPER_PALETTE) {
        return Result::refusal(
            format_text("Thornabel's MonsterPalettes row names palette %d.", palette));
    }
    // Layouts that have a place for cvk_base_palettes hold other values for the same palette, so
    // the expected four depend on it.
    const std::vector<int> known = layout.cvk_base_palettes > 0
                                       ? std::vector{32767, 12273, 6849, 3171}
                                       : std::vector{32703, 17236, 11913, 2115};
    std::vector<int> colours;
    for (const Value& colour : palette_row(rom, layout, FIRST_SUPER_PALETTE)) {
        colours.push_back(as_small_int(colour));
    }
    return colours == known ? Result()
                            : Result::refusal("PAL_GREENMON reads " + in_brackets(colours) + ".");
}

// Checks the slot chances, then the good rod's table, then the old rod, whose catch stands in
// program code instead of a table.
Result verify_wild_constants(const RomFile& rom, const LayoutProfile& layout) {
    for (int slot = 0; slot < WILD_SLOT_COUNT; ++slot) {
        const int row = layout.wild_chances + slot * WILD_CHANCE_SIZE, chance = rom.u8(row),
                  known = WILD_SLOT_CHANCES[static_cast<std::size_t>(slot)];
        // The second byte of a row is twice the slot number: slot 3 carries 6. The message shows
        // only the chances, so two equal numbers in it mean that this second byte was wrong.
        if (chance != known || rom.u8(row + 1) != slot * 2) {
            return Result::refusal(
                format_text("Wild slot %d wins on %d, not %d.", slot, chance, known));
        }
    }
    int at = layout.good_rod;
    for (const RodSlot& known : GOOD_ROD_SLOTS) {
        // A row is two bytes, level and internal index. The dex number is worked out from the
        // index, so the comparison also covers that translation.
        const RodSlot read{rom.u8(at), rom.u8(at + 1), dex_of_index(rom, layout, rom.u8(at + 1))};
        if (!(read == known)) {
            // The row number is recovered from the distance to the start: the third row lies 4
            // bytes on and is reported as row 2.
            return Result::refusal(format_text("GoodRodMons row %d reads level %d, index %d.",
                                               (at - layout.good_rod) / 2, read.level, read.index));
        }
        at += 2;
    }
    // The opcode that loads a 16-bit constant into BC. Its operand is stored low byte first, so
    // the species index for C comes at offset 1 and the level for B at offset 2.
    constexpr int LD_BC = 1;
    return rom.u8(layout.old_rod) == LD_BC && rom.u8(layout.old_rod + 2) == OLD_ROD_SLOT.level &&
                   dex_of_index(rom, layout, rom.u8(layout.old_rod + 1)) == OLD_ROD_SLOT.dex
               ? Result()
               : Result::refusal("ItemUseOldRod does not name a level 5 FLUNDREL.");
}

// Goes through every species, since each has its own pointer and one right picture says nothing
// about the next. The pointer comes from the base stats row, but pic_offset() also needs the
// internal index.
Result verify_pic_pointers(const RomFile& rom, const LayoutProfile& layout) {
    const auto indexes = index_of_dex(rom, layout);
    for (int dex = 1; dex <= SPECIES_COUNT; ++dex) {
        const int row = base_stats_offset(layout, dex);
        const int picture =
            pic_offset(rom, layout, row + BASE_FRONT_PIC, indexes[static_cast<std::size_t>(dex)]);
        // A negative result means that the pointer leads nowhere usable; it has to be refused
        // before the picture's first byte is read.
        if (picture < 0) {
            return Result::refusal(
                format_text("Species %d has no reachable front pic pointer.", dex));
        }
        // A picture opens on a byte with its size, and the base stats row repeats that byte. If
        // the two agree, the pointer very likely leads to the start of a picture.
        if (rom.u8(picture) != rom.u8(row + BASE_PIC_SIZE)) {
            return Result::refusal(
                format_text("Species %d's front pic does not open on its own size.", dex));
        }
    }
    return {};
}

} // namespace tavrel::Gen1Import
