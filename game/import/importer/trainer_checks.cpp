/*
 * Checks the tables of attributes, DVs and encounter music that are kept per trainer class. Each
 * check makes sure of the bounds before it reads, and returns an empty Result or a refusal for the
 * first thing that does not fit. Classes count from 1; the music alone has an entry 0 as well.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/import/importer/layout_checks.h"
#include "game/import/layout/trainer_offsets.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// What is known of class 1 in every edition.
constexpr int FIRST_REWARD = 25, FIRST_DVS = 0x9A77, FIRST_MUSIC = 55;
// Compared as a whole, so a missing bit is refused as well as one too many.
constexpr int FIRST_MOVE_WEIGHTS =
    AI_BASIC | AI_SETUP | AI_SMART | AI_AGGRESSIVE | AI_CAUTIOUS | AI_STATUS | AI_RISKY;
constexpr int FIRST_ITEM_SWITCH = CONTEXT_USE | SWITCH_SOMETIMES;

constexpr int ENCOUNTER_MUSIC_TRACKS[] = {10, 11, 12, 31, 39, 55, 56, 57, 58, 59};

} // namespace

Result verify_trainer_attributes(const RomFile& rom, const LayoutProfile& layout) {
    for (int number = 1; number <= layout.trainer_classes; ++number) {
        const int at = trainer_attributes_offset(layout, number);
        if (!rom.in_bounds(at, TRAINER_ATTRIBUTES_SIZE)) {
            return Result::refusal(format_text("Trainer attributes %d is past the end.", number));
        }
        const int weights = rom.u16le(at + ATTR_AI_MOVE_WEIGHTS);
        const int item_switch = rom.u16le(at + ATTR_AI_ITEM_SWITCH);
        // What remains are bits outside the mask: if the mask were $00FF, weights of $0103 would
        // leave $0100 and be refused.
        if (weights & ~AI_MOVE_WEIGHTS_MASK) {
            return Result::refusal(
                format_text("Trainer attributes %d: AI move weights $%04X use undefined bits.",
                            number, weights));
        }
        if (item_switch & ~AI_ITEM_SWITCH_MASK) {
            return Result::refusal(
                format_text("Trainer attributes %d: item/switch flags $%04X use undefined bits.",
                            number, item_switch));
        }
    }
    // A shifted table might show defined bits by chance, so class 1 is also held against its exact
    // values.
    const int first = trainer_attributes_offset(layout, 1);
    if (rom.u8(first + ATTR_ITEM1) != 0 || rom.u8(first + ATTR_ITEM2) != 0 ||
        rom.u8(first + ATTR_BASE_REWARD) != FIRST_REWARD ||
        rom.u16le(first + ATTR_AI_MOVE_WEIGHTS) != FIRST_MOVE_WEIGHTS ||
        rom.u16le(first + ATTR_AI_ITEM_SWITCH) != FIRST_ITEM_SWITCH) {
        return Result::refusal("Trainer class 1's attributes do not match what is known of it.");
    }
    return {};
}

Result verify_trainer_dvs(const RomFile& rom, const LayoutProfile& layout) {
    const int last = layout.trainer_classes;
    // The last entry lies furthest back, so the earlier ones are within bounds if it is.
    if (!rom.in_bounds(trainer_dvs_offset(layout, last), TRAINER_DVS_SIZE)) {
        return Result::refusal("Trainer DVs table is past the end.");
    }
    const std::pair<int, int> known[] = {{1, FIRST_DVS}, {last, layout.trainer_dvs_last}};
    for (const auto& [number, expected] : known) {
        const int at = trainer_dvs_offset(layout, number);
        // The high byte comes first here, unlike in u16le(): 9A 77 reads as $9A77.
        const int dvs = rom.u8(at) << 8 | rom.u8(at + 1);
        if (dvs != expected) {
            return Result::refusal(format_text(
                "Trainer class %d's DVs: expected $%04X, read $%04X.", number, expected, dvs));
        }
    }
    return {};
}

Result verify_trainer_encounter_music(const RomFile& rom, const LayoutProfile& layout) {
    // One byte more than there are classes, because the table begins with an entry for class 0.
    if (!rom.in_bounds(layout.trainer_encounter_music, layout.trainer_classes + 1)) {
        return Result::refusal("Trainer encounter music table is past the end.");
    }
    for (int number = 0; number <= layout.trainer_classes; ++number) {
        const int music = rom.u8(trainer_encounter_music_offset(layout, number));
        if (std::ranges::find(ENCOUNTER_MUSIC_TRACKS, music) == std::end(ENCOUNTER_MUSIC_TRACKS)) {
            return Result::refusal(format_text(
                "Trainer class %d's encounter music $%02X is no encounter track.", number, music));
        }
    }
    // A table read one entry off can still hold valid tracks; the known track of class 1 helps to
    // notice that.
    if (rom.u8(trainer_encounter_music_offset(layout, 1)) != FIRST_MUSIC) {
        return Result::refusal(
            "Trainer class 1's encounter music does not match what is known of it.");
    }
    return {};
}

} // namespace tavrel::Gen2Import
