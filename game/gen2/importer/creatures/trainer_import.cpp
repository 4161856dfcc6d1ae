/*
 * Joins the cartridge's separate trainer tables into one row for each trainer class and keeps the
 * list as the TRAINERS section of the cache. Class names and parties are read for all classes up
 * front, while palette, attributes, DVs and encounter music are looked up class by class inside
 * the loop. The class number, counted from 1, ties the tables together. Two helpers turn the
 * reader's structs into records.
 */
#include "game/gen2/importer/creatures/trainer_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Party members keep their order. The moves are an empty list where the party type carries none,
// and the item is then 0 or the byte that was read.
Record trainer_row(const Trainer& trainer) {
    List party;
    for (const PartyMember& member : trainer.party) {
        party.push_back(Record{{"level", member.level},
                               {"species", member.species},
                               {"item", member.item},
                               {"moves", List(member.moves.begin(), member.moves.end())}});
    }
    return {{"name", trainer.name}, {"type", trainer.type}, {"party", std::move(party)}};
}

Record attribute_row(const ClassAttributes& attributes) {
    return {{"item1", attributes.item1},
            {"item2", attributes.item2},
            {"base_reward", attributes.base_reward},
            {"ai_move_weights", attributes.ai_move_weights},
            {"ai_item_switch", attributes.ai_item_switch}};
}

} // namespace

void import_trainers(Gen2Job& job) {
    const int count = trainer_class_count(job.layout);
    const std::vector<std::string> names =
        Gen2Text::decode_sequence(job.rom, job.layout.trainer_class_names, count, MAX_NAME_LENGTH);
    const TrainerParties parties = read_trainer_parties(job.rom, job.layout);

    List rows;
    for (int number = 1; number <= count; ++number) {
        // Class numbers start at 1 but both vectors at 0, so class 1 is found at index 0.
        const auto index = static_cast<std::size_t>(number) - 1;
        const int colours = trainer_palette_offset(job.layout, number);
        List trainers;
        // After a refused read `classes` is empty, so indexing it would run out of range. The rows
        // are then still written, with an empty list of trainers.
        if (parties.ok) {
            for (const Trainer& trainer : parties.classes[index]) {
                trainers.push_back(trainer_row(trainer));
            }
        }
        // The name falls back to an empty string if fewer names than classes were decoded. The
        // palette is two words, the second two bytes behind the first.
        rows.push_back(Record{
            {"number", number},
            {"name", index < names.size() ? names[index] : std::string()},
            {"palette", List{job.rom.u16le(colours), job.rom.u16le(colours + 2)}},
            {"trainers", std::move(trainers)},
            {"attributes", attribute_row(read_trainer_attributes(job.rom, job.layout, number))},
            {"dvs", read_trainer_dvs(job.rom, job.layout, number)},
            {"encounter_music", job.rom.u8(trainer_encounter_music_offset(job.layout, number))}});
        job.progress("trainers", number, count);
    }
    job.keep(RomCache::TRAINERS, std::move(rows));
}

} // namespace tavrel::Gen2Import
