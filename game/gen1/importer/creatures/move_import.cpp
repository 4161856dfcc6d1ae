/*
 * Reads the moves, the types, the type matchups and the moves of the machines, each by a step of
 * its own that ends in job.keep. The steps share nothing but the job and can run in any order.
 * Moves and types carry their own number in the record, while the machines' moves are a plain run
 * of numbers told apart by position.
 */
#include "game/gen1/layout/moves.h"

#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

void import_moves(Gen1Job& job) {
    constexpr int LONGEST = 20;
    const RomFile& rom = job.rom;
    std::vector<std::string> names =
        Gen1Text::decode_sequence(rom, job.layout.move_names, MOVE_COUNT, LONGEST);
    // A name table that decodes short is filled up with empty names, so that the lookup by move -
    // 1 stays within the list.
    names.resize(MOVE_COUNT);
    List moves;
    for (int move = 1; move <= MOVE_COUNT; ++move) {
        // The raw effect byte is kept as gen1_effect and also picks the chance, 0 for an effect
        // not in the table; move_effect needs the move too.
        const int row = move_offset(job.layout, move), effect = rom.u8(row + MOVE_EFFECT);
        moves.push_back(Record{{"number", move},
                               {"name", names[static_cast<std::size_t>(move) - 1]},
                               {"effect", move_effect(move, effect)},
                               {"gen1_effect", effect},
                               {"effect_chance", value_for(SIDE_EFFECT_CHANCES, effect, 0)},
                               {"power", move_power(move, rom.u8(row + MOVE_POWER))},
                               {"type", rom.u8(row + MOVE_TYPE)},
                               {"accuracy", rom.u8(row + MOVE_ACCURACY)},
                               {"pp", rom.u8(row + MOVE_PP)}});
        job.progress("moves", move, MOVE_COUNT);
    }
    job.keep(RomCache::MOVES, std::move(moves));
}

void import_types(Gen1Job& job) {
    List types;
    for (int type = 0; type < TYPE_COUNT; ++type) {
        // Numbers that are no real type are skipped, so a type's place in the list can differ from
        // its number.
        if (is_real_type(type)) {
            types.push_back(Record{{"number", type},
                                   {"name", read_type_name(job.rom, job.layout, type)},
                                   {"special", is_special_type(type)}});
        }
    }
    job.keep(RomCache::TYPES, std::move(types));
}

void import_matchups(Gen1Job& job) {
    const RomFile& rom = job.rom;
    List matchups;
    int row = job.layout.type_effects;
    // The bounds are tested before the byte is read, so a table without an end byte stops at the
    // end of the dump.
    for (; rom.in_bounds(row, TYPE_EFFECT_SIZE) && rom.u8(row) != TYPE_EFFECT_END;
         row += TYPE_EFFECT_SIZE) {
        matchups.push_back(Record{{"attacker", rom.u8(row)},
                                  {"defender", rom.u8(row + 1)},
                                  {"multiplier", rom.u8(row + 2)}});
    }
    // The loop has two ways out. If the row no longer fits, no end was found and what was gathered
    // is dropped.
    if (!rom.in_bounds(row, TYPE_EFFECT_SIZE)) {
        matchups.clear();
    }
    job.keep(RomCache::MATCHUPS, std::move(matchups)); // none: the import ends
}

void import_tmhm_moves(Gen1Job& job) {
    job.keep(RomCache::TMHM_MOVES, numbers_at(job.rom, job.layout.tmhm_moves, TM_COUNT + HM_COUNT));
}

} // namespace tavrel::Gen1Import
