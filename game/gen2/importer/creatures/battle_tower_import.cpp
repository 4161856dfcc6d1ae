/*
 * Reads the battle tower's tables out of a ROM and stores them in the cache as one record under
 * RomCache::BATTLE_TOWER. import_battle_tower is the step that drives this, and it returns before
 * reading when the layout has no tower. The readers for a trainer, the level rows and the
 * challenge menu need just a ROM and a layout, so they can be called without a job. The helpers in
 * the unnamed namespace turn their results and the remaining tables into lists and records. A
 * doubtful menu text is reported through the job and still stored.
 */
#include "game/gen2/importer/creatures/battle_tower_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

// A row is a name of fixed width with the class byte right behind it, so the width of the name is
// also the offset of the class. The index is not checked here; trainer_rows keeps it below
// BATTLETOWER_NUM_UNIQUE_TRAINERS.
TowerTrainer read_tower_trainer(const RomFile& rom, const LayoutProfile& layout, int index) {
    const int at =
        record_offset(layout.battle_tower.trainers, index, BATTLETOWER_TRAINER_ROW_BYTES);
    return {Gen2Text::decode(rom, at, BATTLETOWER_TRAINER_NAME_BYTES),
            rom.u8(at + BATTLETOWER_TRAINER_NAME_BYTES)};
}

std::vector<std::string> read_tower_levels(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<std::string> rows;
    for (int row = 0; row < BATTLETOWER_LEVEL_ROWS; ++row) {
        const int at =
            record_offset(layout.battle_tower.level_strings, row, BATTLETOWER_LEVEL_ROW_BYTES);
        rows.push_back(Gen2Text::decode(rom, at, BATTLETOWER_LEVEL_ROW_BYTES));
    }
    return rows;
}

std::vector<std::string> read_challenge_menu_rows(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int WINDOW = 256, FLAGS_AND_COUNT = 2;
    // This test has to come before the sum below: an offset of -1 plus the two header bytes would
    // give 1, which looks like a place in the ROM.
    if (layout.battle_tower.challenge_menu < 0) {
        return {};
    }
    // The view starts past the flags and the count, so the first string lies at 0 within it, and
    // decoding is held to WINDOW bytes.
    return Gen2Text::decode_sequence(
        rom.view(layout.battle_tower.challenge_menu + FLAGS_AND_COUNT, WINDOW), 0,
        BATTLETOWER_CHALLENGE_MENU_ROWS, WINDOW, rom.words());
}

namespace {

List texts(const std::vector<std::string>& texts) {
    return List(texts.begin(), texts.end());
}

List trainer_rows(const RomFile& rom, const LayoutProfile& layout) {
    List rows;
    for (int index = 0; index < BATTLETOWER_NUM_UNIQUE_TRAINERS; ++index) {
        const TowerTrainer trainer = read_tower_trainer(rom, layout, index);
        rows.push_back(Record{{"name", trainer.name}, {"class", trainer.trainer_class}});
    }
    return rows;
}

/// By level group; the cache moves what stands under "bytes" into a file beside.
List creature_rows(const RomFile& rom, const LayoutProfile& layout) {
    List groups;
    for (int group = 0; group < BATTLETOWER_LEVEL_GROUPS; ++group) {
        List creatures;
        // A creature's place is told by its position alone: groups[2][5] is index 5 of group 2,
        // and the record itself carries neither number.
        for (int index = 0; index < BATTLETOWER_NUM_UNIQUE_MON; ++index) {
            creatures.push_back(
                Record{{"bytes", number_list(rom.view(battle_tower_mon_offset(layout, group, index),
                                                      BATTLETOWER_MON_BYTES))}});
        }
        groups.push_back(std::move(creatures));
    }
    return groups;
}

Record speech(const RomFile& rom, const LayoutProfile& layout) {
    Record kinds;
    for (int kind = 0; const std::string_view name : BATTLETOWER_TEXT_KINDS) {
        // Gathers one kind of text from all trainers of one gender. It holds kind by reference, so
        // it must run before kind is counted up at the end of the pass.
        const auto said_by = [&](bool female, int trainers) {
            List said;
            for (int trainer = 0; trainer < trainers; ++trainer) {
                said.push_back(Value(read_hollick_text(
                    rom, battle_tower_text_offset(layout, female, trainer, kind))));
            }
            return said;
        };
        kinds[name] = Record{{"male", said_by(false, BATTLETOWER_MALE_TEXTS)},
                             {"female", said_by(true, BATTLETOWER_FEMALE_TEXTS)}};
        ++kind;
    }
    return kinds;
}

Record menu_text(Gen2Job& job, const LayoutProfile::BattleTower::Text& text) {
    const RomFile& rom = job.rom;
    Record record;
    // The order must match BATTLETOWER_MENU_TEXT_ORDER, since the loop pairs the two by index. The
    // assertion compares their lengths and would not notice two entries swapped.
    const int offsets[] = {text.what_level, text.party_mon_tops_this_level, text.uber_restriction,
                           text.cancel_challenge};
    static_assert(std::size(offsets) == BATTLETOWER_MENU_TEXT_ORDER.size());
    for (std::size_t i = 0; i < std::size(offsets); ++i) {
        // A different first byte suggests that the offset points into a text instead of at its
        // start. This is reported but does not stop the import.
        if (rom.u8(offsets[i]) != TEXT_MACRO_START) {
            job.wonder("The tower's text " + std::string(BATTLETOWER_MENU_TEXT_ORDER[i]) +
                       " begins in the middle");
        }
        // A text that cannot be read becomes an empty string, so its key is present all the same.
        record[BATTLETOWER_MENU_TEXT_ORDER[i]] =
            read_text_at(rom, offsets[i], HOLLICK_TEXT_MAX_BYTES).value_or(std::string());
    }
    return record;
}

} // namespace

void import_battle_tower(Gen2Job& job) {
    if (!has_battle_tower(job.layout)) {
        return;
    }
    const LayoutProfile::BattleTower& tower = job.layout.battle_tower;
    // Both class tables hold one byte for each class and are read to this length; with 10 classes
    // that would be 9 bytes from each.
    const int listed_classes = trainer_class_count(job.layout) - 1; // not the last one
    const auto bytes_of_classes = [&](int table) {
        return number_list(job.rom.view(table, listed_classes));
    };
    job.keep(RomCache::BATTLE_TOWER,
             Record{{"trainers", trainer_rows(job.rom, job.layout)},
                    {"mons", creature_rows(job.rom, job.layout)},
                    {"class_genders", bytes_of_classes(tower.class_genders)},
                    {"class_sprites", bytes_of_classes(tower.class_sprites)},
                    {"texts", speech(job.rom, job.layout)},
                    {"level_rows", texts(read_tower_levels(job.rom, job.layout))},
                    {"menu_rows", texts(read_challenge_menu_rows(job.rom, job.layout))},
                    {"menu_text", menu_text(job, tower.text)}});
}

} // namespace tavrel::Gen2Import
