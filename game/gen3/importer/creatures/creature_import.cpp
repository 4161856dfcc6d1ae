/*
 * Turns the ROM's creature tables into lists of records and hands each list to the job under its
 * cache key. The species must be kept before their pictures are imported, because import_pictures
 * takes the list back from the job. Species and their pictures are long steps that can pause on
 * the way; the others run through in one call. Texts without an end become empty strings here,
 * since refusing them is left to the checks.
 */
#include "game/gen3/importer/creatures/creature_reader.h"
#include "game/gen3/importer/creatures/picture_reader.h"
#include "game/gen3/importer/creatures/trainer_reader.h"
#include "game/gen3/importer/import_steps.h"
#include "game/gen3/layout/moves.h"
#include "game/gen3/layout/species.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

LongStep import_species(Gen3Job& job) {
    List rows;
    // The order is that of the national numbers, not of the indexes in the ROM, so number n ends
    // up at place n - 1. If two species share a number, the loop has nothing to run over and an
    // empty list is kept.
    for (const int species : species_by_number(job.rom, job.layout)) {
        Record row = read_species(job.rom, job.layout, species);
        add_picture_fields(job.rom, job.layout, species, row);
        rows.push_back(std::move(row));
        job.progress("species", static_cast<int>(rows.size()), NATIONAL_DEX_COUNT);
        co_await job.pause();
    }
    job.keep(RomCache::SPECIES, std::move(rows));
}

// No coroutine itself: it passes on the one from import_pictures. That one holds references to the
// job and its layout, so both must outlive it.
LongStep import_pics(Gen3Job& job) {
    return import_pictures(job, job.layout);
}

void import_trainers(Gen3Job& job) {
    if (job.trainers.empty()) { // which a test may leave unchecked
        // The reader fills the job's own list. On failure the step stops before anything is kept
        // or a picture is written.
        if (const Result read = read_trainers(job.rom, job.layout, job.trainers); !read) {
            job.fail(read);
            return;
        }
    }
    // This moves the list out of the job, so its contents cannot be relied on afterwards.
    job.keep(RomCache::TRAINERS, std::move(job.trainers));
    import_trainer_pictures(job, job.layout);
}

void import_moves(Gen3Job& job) {
    List moves;
    // Move 0 is left out, which makes MOVES_COUNT - 1 both the last move and the total for the
    // progress.
    for (int move = 1; move < MOVES_COUNT; ++move) {
        const int row = move_offset(job.layout, move);
        const auto byte = [&](int at) { return job.rom.u8(row + at); };
        // Priority is the one signed byte: read like the others, 0xFF would come out as 255 and
        // not as -1.
        moves.push_back(
            Record{{"number", move},
                   {"name", read_name(job.rom, move_name_offset(job.layout, move), MOVE_NAME_SIZE)},
                   {"effect", byte(MOVE_EFFECT)},
                   {"power", byte(MOVE_POWER)},
                   {"type", byte(MOVE_TYPE)},
                   {"accuracy", byte(MOVE_ACCURACY)},
                   {"pp", byte(MOVE_PP)},
                   {"effect_chance", byte(MOVE_EFFECT_CHANCE)},
                   {"target", byte(MOVE_TARGET)},
                   {"priority", job.rom.s8(row + MOVE_PRIORITY)},
                   {"flags", byte(MOVE_FLAGS)}});
        job.progress("moves", move, MOVES_COUNT - 1);
    }
    job.keep(RomCache::MOVES, std::move(moves));
}

void import_types(Gen3Job& job) {
    List types;
    // Type 0 is kept, so a type's number is also its place in the list.
    for (int type = 0; type < TYPE_COUNT; ++type) {
        types.push_back(
            Record{{"number", type},
                   {"name", read_name(job.rom, type_name_offset(job.layout, type), TYPE_NAME_SIZE)},
                   {"special", is_special_type(type)}});
    }
    job.keep(RomCache::TYPES, std::move(types));
}

void import_matchups(Gen3Job& job) {
    // A faulty table arrives as an empty list and is kept as that; verify_matchups is what refuses
    // it.
    job.keep(RomCache::MATCHUPS, read_matchups(job.rom, job.layout));
}

void import_items(Gen3Job& job) {
    const RomFile& rom = job.rom;
    List items;
    for (int item = 1; item < job.layout.item_count; ++item) {
        const int row = item_offset(job.layout, item);
        // Rows that name item 0 are marked as unused but not dropped, so item n stays at place n -
        // 1.
        items.push_back(
            Record{{"number", item},
                   {"name", read_name(rom, row, ITEM_NAME_SIZE)},
                   {"unused", rom.u16le(row + ITEM_ID) == 0},
                   {"price", rom.u16le(row + ITEM_PRICE)},
                   {"hold_effect", rom.u8(row + ITEM_HOLD_EFFECT)},
                   {"hold_effect_parameter", rom.u8(row + ITEM_HOLD_EFFECT_PARAM)},
                   {"description", read_pointed_text(rom, row + ITEM_DESCRIPTION).value_or("")},
                   {"importance", rom.u8(row + ITEM_IMPORTANCE)},
                   {"registrability", rom.u8(row + ITEM_REGISTRABILITY)},
                   {"pocket", rom.u8(row + ITEM_POCKET)},
                   {"type", rom.u8(row + ITEM_TYPE)},
                   {"battle_usage", rom.u8(row + ITEM_BATTLE_USAGE)},
                   {"secondary_id", rom.u8(row + ITEM_SECONDARY_ID)}});
    }
    job.keep(RomCache::ITEMS, std::move(items));
}

void import_abilities(Gen3Job& job) {
    List abilities;
    for (int ability = 0; ability < ABILITY_COUNT; ++ability) {
        // This is where the pointer lies, not the text; read_pointed_text follows it.
        const int description = ability_description_pointer(job.layout, ability);
        abilities.push_back(Record{
            {"number", ability},
            {"name",
             read_name(job.rom, ability_name_offset(job.layout, ability), ABILITY_NAME_SIZE)},
            {"description", read_pointed_text(job.rom, description).value_or("")}});
    }
    job.keep(RomCache::ABILITIES, std::move(abilities));
}

} // namespace tavrel::Gen3Import
