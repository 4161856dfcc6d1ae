/*
 * Checks that the offsets a layout gives for the Battle Tower lead to plausible data in the
 * cartridge. verify_battle_tower() runs one check per group of tables and hands back the first
 * refusal it meets. The checks test that a table lies inside the cartridge before they read it,
 * then look at value ranges, fixed bytes or names that the layout's facts foretell. They share no
 * state and change nothing, so their order decides only which refusal is reported first.
 */
#include "game/core/text.h"
#include "game/gen2/importer/creatures/battle_tower_reader.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/import/job/import_report.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Offsets in bytes from the start of one creature's record.
constexpr int MON_SPECIES = 0, MON_LEVEL = 31;

// Keys of the expected texts in the order of the menu's rows: check_menus() pairs them by index.
constexpr const char* CHOICES[] = {"battle_tower.first_choice", "battle_tower.second_choice",
                                   "battle_tower.last_choice"};
// Stops the build when the number of rows changes and the list of keys does not follow.
static_assert(std::size(CHOICES) == BATTLETOWER_CHALLENGE_MENU_ROWS);

Result check_trainers(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.battle_tower.trainers,
                       BATTLETOWER_NUM_UNIQUE_TRAINERS * BATTLETOWER_TRAINER_ROW_BYTES)) {
        return Result::refusal("BattleTowerTrainers is outside the cartridge.");
    }
    for (int row = 0; row < BATTLETOWER_NUM_UNIQUE_TRAINERS; ++row) {
        const int number = read_tower_trainer(rom, layout, row).trainer_class;
        // Classes count from 1, and the highest number is itself allowed: with 5 classes, 1 to 5
        // pass while 0 and 6 are refused.
        if (number < 1 || number > layout.trainer_classes) {
            return Result::refusal(
                format_text("BattleTowerTrainers row %d has class %d, outside 1..%d.", row, number,
                            int{layout.trainer_classes}));
        }
    }
    // Who they are is known from the facts alone.
    for (const auto& [row, fact] :
         {std::pair(0, "battle_tower.first_trainer"),
          {BATTLETOWER_NUM_UNIQUE_TRAINERS - 1, "battle_tower.last_trainer"}}) {
        // The first row shows that the table starts where the layout says. The last shows that the
        // row size holds too: if it were one byte off, row 0 would still fit, but row 10 would be
        // read ten bytes astray.
        const ExpectedText expected = layout.text(fact);
        const std::string name = read_tower_trainer(rom, layout, row).name;
        // Refused apart from a wrong name, so that the message points to the edition's facts and
        // not to the cartridge. It must come first, as an empty expectation would match an empty
        // name.
        if (expected.value().empty()) {
            return Result::refusal(
                format_text("The facts of this edition lack the text %s.", fact));
        }
        if (name != expected) {
            return Result::refusal(
                format_text("BattleTowerTrainers row %d is \"%s\", expected \"%s\".", row,
                            name.c_str(), expected.c_str()));
        }
    }
    return {};
}

Result check_creatures(const RomFile& rom, const LayoutProfile& layout) {
    // Covers the groups, the creatures in each and their bytes as one block, so the loops below
    // need no test of their own.
    if (!rom.in_bounds(
            layout.battle_tower.mons,
            BATTLETOWER_LEVEL_GROUPS * BATTLETOWER_NUM_UNIQUE_MON * BATTLETOWER_MON_BYTES)) {
        return Result::refusal("BattleTowerMons runs past the cartridge.");
    }
    for (int group = 0; group < BATTLETOWER_LEVEL_GROUPS; ++group) {
        for (int index = 0; index < BATTLETOWER_NUM_UNIQUE_MON; ++index) {
            const int at = battle_tower_mon_offset(layout, group, index);
            // Only these two bytes of a record are looked at; its moves and other values are not
            // checked.
            const int species = rom.u8(at + MON_SPECIES), level = rom.u8(at + MON_LEVEL);
            if (species < 1 || species > SPECIES_COUNT) {
                return Result::refusal(
                    format_text("BattleTowerMons %d/%d is species %d.", group, index, species));
            }
            // Each group has one level, ten above that of the group before: group 0 must hold
            // level 10, group 2 level (2 + 1) * 10 = 30. A wrong record size tends to show here,
            // since the byte read drifts further with every record.
            if (const int expected = (group + 1) * 10; level != expected) {
                return Result::refusal(
                    format_text("BattleTowerMons %d/%d is level %d, expected %d.", group, index,
                                level, expected));
            }
        }
    }
    return {};
}

Result check_classes(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::BattleTower& tower = layout.battle_tower;
    // Both tables have one entry less than the layout counts classes: for 10 classes, entries 0 to
    // 8 are read.
    const int count = layout.trainer_classes - 1;
    for (const auto& [key, table] : {std::pair("class_genders", tower.class_genders),
                                     {"class_sprites", tower.class_sprites}}) {
        // An entry is a single byte, so the count is also the size. Both tables must pass before
        // the loop below reads them side by side.
        if (!rom.in_bounds(table, count)) {
            return Result::refusal(
                format_text("The Battle Tower %s table is outside the cartridge.", key));
        }
    }
    for (int entry = 0; entry < count; ++entry) {
        if (rom.u8(tower.class_genders + entry) > 1) {
            return Result::refusal(
                format_text("TowerClassGenders entry %d is not MALE or FEMALE.", entry));
        }
        if (rom.u8(tower.class_sprites + entry) == 0) {
            return Result::refusal(format_text("BTTrainerClassSprites entry %d is zero.", entry));
        }
    }
    return {};
}

Result check_texts(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::BattleTower& tower = layout.battle_tower;
    // Every text of either gender has one stub for each kind: 2 male and 3 female texts of 3 kinds
    // would make 15. The cast keeps the product signed, like the loop's counter.
    constexpr int STUBS = (BATTLETOWER_MALE_TEXTS + BATTLETOWER_FEMALE_TEXTS) *
                          static_cast<int>(BATTLETOWER_TEXT_KINDS.size());
    if (!rom.in_bounds(tower.trainer_text, STUBS * TEXT_FAR_STUB_BYTES)) {
        return Result::refusal("The Battle Tower text stubs run past the cartridge.");
    }
    for (int stub = 0; stub < STUBS; ++stub) {
        const int at = record_offset(tower.trainer_text, stub, TEXT_FAR_STUB_BYTES);
        // A stub must open with the far-text command and close with the end mark in its last byte.
        // The bytes between them are not followed, so this proves the stub's shape, not the text
        // it leads to.
        if (rom.u8(at) != Gen2TextStream::TX_FAR ||
            rom.u8(at + TEXT_FAR_STUB_BYTES - 1) != Gen2TextStream::TX_END) {
            return Result::refusal(
                format_text("Battle Tower text stub %d is not a text_far.", stub));
        }
    }
    if (!rom.in_bounds(tower.level_strings, BATTLETOWER_LEVEL_ROWS * BATTLETOWER_LEVEL_ROW_BYTES)) {
        return Result::refusal("Strings_L10ToL100 is outside the cartridge.");
    }
    // Comparing the last string is enough to notice a wrong start or row size, as an error in the
    // size adds up over the rows.
    const std::string last = read_tower_levels(rom, layout).back();
    const ExpectedText expected = layout.text("battle_tower.last_level");
    if (last != expected) {
        return Result::refusal(format_text("Strings_L10ToL100 ends on \"%s\", expected \"%s\".",
                                           last.c_str(), expected.c_str()));
    }
    return {};
}

Result check_menus(const RomFile& rom, const LayoutProfile& layout) {
    const int menu = layout.battle_tower.challenge_menu;
    // The row count is the menu's second byte. The bounds test stands first because the byte may
    // be read only if both lie in the cartridge.
    if (!rom.in_bounds(menu, 2) || rom.u8(menu + 1) != BATTLETOWER_CHALLENGE_MENU_ROWS) {
        return Result::refusal("The challenge menu does not have three rows.");
    }
    const std::vector<std::string> rows = read_challenge_menu_rows(rom, layout);
    for (std::size_t i = 0; i < std::size(CHOICES); ++i) {
        // The loop runs over the expected choices, not the rows found. A row that is lacking is
        // compared as an empty text instead of being read past the end of the list.
        const std::string row = i < rows.size() ? rows[i] : "";
        const ExpectedText expected = layout.text(CHOICES[i]);
        if (row != expected) {
            // The message counts rows from 1, so index 0 is reported as row 1.
            return Result::refusal(
                format_text("Row %zu of the challenge menu is \"%s\", not \"%s\".", i + 1,
                            row.c_str(), expected.c_str()));
        }
    }
    return {};
}

} // namespace

Result verify_battle_tower(const RomFile& rom, const LayoutProfile& layout) {
    // An edition without the tower is no failure. The test has to come first, since the checks
    // take the tower's offsets for granted.
    if (!has_battle_tower(layout)) {
        return Result::success("The cartridge has no Battle Tower.");
    }
    for (const auto& check :
         {check_trainers, check_creatures, check_classes, check_texts, check_menus}) {
        // The checks report success with a default Result, so that must have `ok` set for the loop
        // to reach the next one. Their refusals are passed on unchanged.
        if (Result result = check(rom, layout); !result.ok) {
            return result;
        }
    }
    return Result::success("Battle Tower tables, texts and menus verified.");
}

} // namespace tavrel::Gen2Import
