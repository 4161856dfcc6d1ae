/*
 * Stores moves, machine moves, types and type matchups in the cache, with one step and one cache
 * key for each. Every step gathers its rows in full and hands them over in a single call at its
 * end; the steps share nothing but the job. Nothing is refused here: where a reader returns an
 * empty list, the step stores empty texts or an empty list.
 */
#include "game/gen2/importer/creatures/move_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

void import_moves(Gen2Job& job) {
    const std::vector<std::string> names =
        Gen2Text::decode_sequence(job.rom, job.layout.move_names, MOVE_COUNT, MAX_NAME_LENGTH);
    // Descriptions have a count of their own, apart from MOVE_COUNT, and the list is empty if one
    // of them is broken.
    const std::vector<std::string> descriptions =
        read_descriptions(job.rom, job.layout.move_descriptions, MOVE_DESCRIPTION_COUNT);
    // Either list may be shorter than the number of moves, so an index past its end gives an empty
    // string instead of an invalid access.
    const auto text_at = [](const std::vector<std::string>& texts, std::size_t index) {
        return index < texts.size() ? texts[index] : std::string();
    };

    List rows;
    for (int move = 1; move <= MOVE_COUNT; ++move) {
        // move_data_offset takes the move's number, counted from 1, whereas the text lists count
        // from 0: move 1 has its name at index 0.
        const int at = move_data_offset(job.layout, move);
        const auto index = static_cast<std::size_t>(move) - 1;
        rows.push_back(Record{{"number", move},
                              {"name", text_at(names, index)},
                              {"description", text_at(descriptions, index)},
                              {"effect", job.rom.u8(at + MOVE_EFFECT)},
                              {"power", job.rom.u8(at + MOVE_POWER)},
                              {"type", job.rom.u8(at + MOVE_TYPE)},
                              {"accuracy", job.rom.u8(at + MOVE_ACCURACY)},
                              {"pp", job.rom.u8(at + MOVE_PP)},
                              {"effect_chance", job.rom.u8(at + MOVE_EFFECT_CHANCE)}});
        job.progress("moves", move, MOVE_COUNT);
    }
    job.keep(RomCache::MOVES, std::move(rows));
}

void import_tmhm_moves(Gen2Job& job) {
    // The list holds bare move numbers, so the position is what ties a move to its machine and the
    // order must be kept.
    const std::vector<int> moves = read_tmhm_moves(job.rom, job.layout);
    job.keep(RomCache::TMHM_MOVES, List(moves.begin(), moves.end()));
}

void import_types(Gen2Job& job) {
    List rows;
    for (int type = 0; type < TYPE_COUNT; ++type) {
        rows.push_back(
            Record{{"number", type}, {"name", read_type_name(job.rom, job.layout, type)}});
        // Types count from 0, so one is added for the progress to end at TYPE_COUNT.
        job.progress("types", type + 1, TYPE_COUNT);
    }
    job.keep(RomCache::TYPES, std::move(rows));
}

void import_matchups(Gen2Job& job) {
    List rows;
    for (const Matchup& row : read_matchups(job.rom, job.layout)) {
        rows.push_back(Record{{"attacker", row.attacker},
                              {"defender", row.defender},
                              {"multiplier", row.multiplier},
                              {"negated_by_foresight", row.negated_by_foresight}});
    }
    job.keep(RomCache::MATCHUPS, std::move(rows));
}

} // namespace tavrel::Gen2Import
