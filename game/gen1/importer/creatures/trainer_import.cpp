/*
 * Joins what is known of each trainer class into one record and keeps the list under
 * RomCache::TRAINERS. Names, parties, move choices, AI rows and songs are read first, each as a
 * list with class 1 at place 0, and then put together by the same i. That shared order is what
 * holds them together: a list that skipped a class would shift all that follow.
 */
#include "game/gen1/importer/creatures/trainer_reader.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/trainers.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// The song by which each class is met; 0 for none.
std::vector<int> read_trainer_music(const RomFile& rom, const LayoutProfile& layout) {
    // Both lists hold class numbers, not opponent bytes, so they compare directly with number.
    const std::vector<int> evil = read_class_list(rom, layout.evil_trainer_list),
                           female = read_class_list(rom, layout.female_trainer_list);
    const auto [evil_song, female_song, male_song] = MEET_TRAINER_MUSIC_KEYS;
    std::vector<int> songs;
    for (int number = 1; number <= TRAINER_CLASS_COUNT; ++number) {
        // The order settles overlaps: a rival class has no song even if listed, a class in both
        // lists gets the evil song, and one in neither gets the male song.
        songs.push_back(lists(RIVAL_CLASSES, number) ? 0
                        : lists(evil, number)        ? layout.*evil_song
                        : lists(female, number)      ? layout.*female_song
                                                     : layout.*male_song);
    }
    return songs;
}

Record party_record(const TrainerParty& party) {
    List members;
    for (const PartyMember& member : party.members) {
        // Item and moves are fixed values, not read from the dump; the moves that a party does
        // have beyond the usual stand in special_moves.
        members.push_back(Record{
            {"level", member.level}, {"species", member.species}, {"item", 0}, {"moves", List()}});
    }
    Record row{{"name", ""}, {"type", 0}, {"party", std::move(members)}};
    // The field exists only where there are such moves.
    if (!party.special_moves.empty()) {
        row["special_moves"] = party.special_moves;
    }
    return row;
}

} // namespace

void import_trainers(Gen1Job& job) {
    constexpr int LONGEST = 20, REWARD_AT = 2, REWARD_BYTES = 2; // the last two digits are 0
    const RomFile& rom = job.rom;
    std::vector<std::string> names =
        Gen1Text::decode_sequence(rom, job.layout.trainer_names, TRAINER_CLASS_COUNT, LONGEST);
    // Missing names become empty, so names[i] exists for each class.
    names.resize(TRAINER_CLASS_COUNT);
    const auto parties = read_trainer_parties(rom, job.layout);
    const std::vector<Bytes> choices = read_move_choices(rom, job.layout);
    const std::vector<TrainerAi> ai = read_trainer_ai(rom, job.layout);
    const std::vector<int> songs = read_trainer_music(rom, job.layout);

    List classes;
    for (std::size_t i = 0; i < parties.size(); ++i) {
        List trainers;
        for (const TrainerParty& party : parties[i]) {
            trainers.push_back(party_record(party));
        }
        // The reward lies within the class's row of the picture table: for class 4, i is 3 and it
        // starts at trainer_pics + 3 * TRAINER_PIC_SIZE + 2.
        const int reward =
            job.layout.trainer_pics + static_cast<int>(i) * TRAINER_PIC_SIZE + REWARD_AT;
        classes.push_back(
            Record{{"number", i + 1},
                   {"name", names[i]},
                   {"attributes", Record{{"base_reward", read_decimal(rom, reward, REWARD_BYTES)},
                                         {"ai_layers", number_list(choices[i])},
                                         {"ai_count", ai[i].count},
                                         {"ai_routine", ai[i].routine}}},
                   {"trainers", std::move(trainers)},
                   {"encounter_music", songs[i]}});
    }
    job.keep(RomCache::TRAINERS, std::move(classes));
}

} // namespace tavrel::Gen1Import
