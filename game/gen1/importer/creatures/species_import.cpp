/*
 * Gathers what the dump knows of each species into one record and keeps them all under
 * RomCache::SPECIES. Two numberings meet here: import_species counts by dex number and
 * index_of_dex gives the creature index that goes with it. Base stats and palette are found by the
 * number; name, dex entry, picture bank, evolutions and learnset by the index. Passing one for the
 * other reads another species' data without an error.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen1/importer/creatures/creature_reader.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/moves.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

// The base stats hold a 16-bit address without a bank; the bank follows from the species' index.
// An address that is not banked gives -1 in place of an offset.
int pic_offset(const RomFile& rom, const LayoutProfile& layout, int pointer, int index) {
    const int address = rom.u16le(pointer);
    return RomFile::is_banked(address) ? RomFile::linear(pic_bank(layout, index), address) : -1;
}

EvosMoves read_evos_moves(const RomFile& rom, const LayoutProfile& layout, int index) {
    constexpr int MOST_BYTES = 128, ANY_ITEM = 255;
    EvosMoves result;
    // The pointer table starts with index 1, hence the - 1.
    int at = pointer_target(rom, layout, &Places::evos_moves, &Places::evos_moves_bank, index - 1);
    int read = 0;
    // Evolutions and learnset share one budget: read counts the bytes of both, so data that never
    // closes stops after about MOST_BYTES.
    while (read < MOST_BYTES) {
        const int method = rom.u8(at), size = value_for(EVOLVE_SIZES, method, 0);
        // A 0 closes the evolutions and is stepped over, which leaves the learnset next. A method
        // of unknown size also ends them, but its byte is not skipped.
        if (size == 0) {
            at += method == 0 ? 1 : 0;
            break;
        }
        // The parameter is the second byte of a row and the target its last: at + 2 in a row of 3
        // bytes, at + 3 in one of 4, whose third byte is not kept. The target is stored as an
        // index and turned into a dex number.
        result.evolutions.push_back(
            Record{{"method", method},
                   {"parameter", method == EVOLVE_TRADE ? ANY_ITEM : rom.u8(at + 1)},
                   {"target", dex_of_index(rom, layout, rom.u8(at + size - 1))}});
        at += size;
        read += size;
    }
    // Pairs of level and move run up to a 0 in the place of a level.
    for (; read < MOST_BYTES && rom.u8(at) != 0; at += 2, read += 2) {
        result.learnset.push_back(Record{{"level", rom.u8(at)}, {"move", rom.u8(at + 1)}});
    }
    return result;
}

namespace {

Record read_species(const RomFile& rom, const LayoutProfile& layout, int number, int index) {
    const int row = base_stats_offset(layout, number);
    // One special value serves three fields below: special, sp_attack and sp_defense. The picture
    // size packs two numbers in a byte, so $76 becomes front_tiles 7 and 6.
    const int special = rom.u8(row + BASE_SPECIAL), size = rom.u8(row + BASE_PIC_SIZE);
    List moves;
    for (int slot = 0; slot < BASE_MOVE_COUNT; ++slot) {
        // Empty slots hold 0 and are left out, so the list can be shorter than BASE_MOVE_COUNT.
        if (const int move = rom.u8(row + BASE_MOVES + slot); move > 0) {
            moves.push_back(move);
        }
    }
    EvosMoves growth = read_evos_moves(rom, layout, index);
    const DexEntry entry = read_dex_entry(rom, layout, index);
    const int palette = rom.u8(mon_palette_offset(layout, number));
    return {{"number", number},
            {"index", index},
            {"name", Gen1Text::decode(rom, species_name_offset(layout, index), NAME_LENGTH)},
            {"stats", Record{{"hp", rom.u8(row + BASE_HP)},
                             {"attack", rom.u8(row + BASE_ATTACK)},
                             {"defense", rom.u8(row + BASE_DEFENSE)},
                             {"speed", rom.u8(row + BASE_SPEED)},
                             {"special", special},
                             {"sp_attack", special},
                             {"sp_defense", special}}},
            {"types", numbers_at(rom, row + BASE_TYPE_1, 2)},
            {"catch_rate", rom.u8(row + BASE_CATCH_RATE)},
            {"base_exp", rom.u8(row + BASE_EXP)},
            {"growth_rate", rom.u8(row + BASE_GROWTH_RATE)},
            {"tmhm", numbers_at(rom, row + BASE_TMHM, BASE_TMHM_BYTES)},
            {"starting_moves", std::move(moves)},
            {"evolutions", std::move(growth.evolutions)},
            {"learnset", std::move(growth.learnset)},
            {"front_tiles", List{size >> 4, size & 15}},
            {"pic_offsets", Record{{"front", pic_offset(rom, layout, row + BASE_FRONT_PIC, index)},
                                   {"back", pic_offset(rom, layout, row + BASE_BACK_PIC, index)}}},
            {"dex", Record{{"category", entry.category},
                           {"height", entry.height},
                           {"weight", entry.weight},
                           {"pages", List(entry.pages.begin(), entry.pages.end())}}},
            {"palette", Record{{"super", palette}, {"colors", palette_row(rom, layout, palette)}}}};
}

bool learns_sound_moves(const Record& species) {
    constexpr int LAST_LEVEL = 100;
    // An empty learnset passes, since all_of holds for no rows. Levels 1 and 100 both count as
    // sound.
    return std::ranges::all_of(list_of(species, "learnset"), [](const Value& row) {
        const int level = small_int_of(as_record(row), "level"),
                  move = small_int_of(as_record(row), "move");
        return level >= 1 && level <= LAST_LEVEL && move >= 1 && move <= MOVE_COUNT;
    });
}

} // namespace

void import_species(Gen1Job& job) {
    const auto indexes = index_of_dex(job.rom, job.layout);
    List species;
    int strange = 0;
    for (int number = 1; number <= SPECIES_COUNT; ++number) {
        // The index list is asked by dex number itself, not by number - 1, so it needs
        // SPECIES_COUNT + 1 entries.
        species.push_back(
            read_species(job.rom, job.layout, number, indexes[static_cast<std::size_t>(number)]));
        strange += learns_sound_moves(as_record(species.back())) ? 0 : 1;
        job.progress("species", number, SPECIES_COUNT);
    }
    // Odd learnsets are counted and reported once, and the species are kept as read.
    if (strange > 0) {
        job.wonder(format_text("%d species learn what is no move, or at no level", strange));
    }
    job.keep(RomCache::SPECIES, std::move(species));
}

} // namespace tavrel::Gen1Import
