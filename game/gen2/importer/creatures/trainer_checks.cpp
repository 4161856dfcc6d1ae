/*
 * Checks the trainer tables of a ROM against its layout: class names, palettes, pictures, parties,
 * attributes, DVs and encounter music. The verify functions do not depend on each other, and each
 * returns a refusal for the first fault it meets. They combine limits that hold for all classes
 * with exact values known of the first class, and in places of a middle or the last one. Helpers
 * for palettes and pictures return a text that is empty when the entry can be right.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/creatures/trainer_reader.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/gen2/layout/layouts.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_palette.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// What is known of class 1 in every edition.
constexpr ClassAttributes FIRST_ATTRIBUTES = {.base_reward = 25,
                                              .ai_move_weights = AI_BASIC | AI_SETUP | AI_SMART |
                                                                 AI_AGGRESSIVE | AI_CAUTIOUS |
                                                                 AI_STATUS | AI_RISKY,
                                              .ai_item_switch = CONTEXT_USE | SWITCH_SOMETIMES};
// Both belong to class 1, like the attributes above.
constexpr int FIRST_DVS = 0x9A77, FIRST_MUSIC = 55;

/// Level and species of its first trainer's party.
constexpr std::pair<int, int> FIRST_PARTY[] = {{7, 16}, {9, 17}};

/// A class whose name is the same in every edition.
constexpr int MIDDLE_CLASS = 22;

// A picture is a square of tiles with 16 bytes to a tile. This is the least that its data must
// decompress to.
constexpr int PICTURE_BYTES = TRAINER_PIC_TILES * TRAINER_PIC_TILES * 16;

// The tracks that any class may use; the search goes through them one by one, so their order does
// not matter.
constexpr int ENCOUNTER_MUSIC_TRACKS[] = {10, 11, 12, 31, 39, 55, 56, 57, 58, 59};

/// Why an entry of the palette table cannot be one; empty if it can.
std::string palette_fault(const RomFile& rom, const LayoutProfile& layout, int entry) {
    const int at = trainer_palette_offset(layout, entry);
    if (!rom.in_bounds(at, VellPalette::PAIR_BYTES)) {
        return format_text("Trainer palette %d is past the end.", entry);
    }
    // An entry is a pair of colours, stored one after the other.
    const int first = rom.u16le(at), second = rom.u16le(at + VellPalette::COLOR_BYTES);
    // A colour uses 15 bits, so bit 15 must be clear. Joining the two with OR tests both at once:
    // $7FFF and $8000 give $FFFF, which fails.
    if ((first | second) & 0x8000) {
        return format_text("Trainer palette %d has bit 15 set ($%04X, $%04X).", entry, first,
                           second);
    }
    // One colour may be black, but two zeros are taken for empty space and not for a palette.
    return first == 0 && second == 0 ? format_text("Trainer palette %d is blank.", entry)
                                     : std::string();
}

// Follows the far pointer of a class picture and describes what is wrong with it. The pointer is
// checked for all classes, the picture data for two.
std::string picture_fault(const RomFile& rom, const LayoutProfile& layout, int number) {
    const BankedAddress stored = rom.far_pointer(trainer_pic_pointer_offset(layout, number));
    // Switched banks show up in the second bank-sized window of the address space, so an address
    // below or above it cannot belong to a picture.
    if (stored.address < RomFile::BANK_SIZE || stored.address >= 2 * RomFile::BANK_SIZE) {
        return format_text("Trainer pic %d points at $%04X, outside the banked window.", number,
                           stored.address);
    }
    // The bank as stored is not the one to read from; fix_pic_bank gives that one, and only then
    // can the place in the dump be worked out.
    const int at = RomFile::linear(fix_pic_bank(layout, stored.bank), stored.address);
    if (!rom.in_bounds(at)) {
        return format_text("Trainer pic %d points past the dump.", number);
    }
    // The first and the last picture are decompressed as samples of the table's two ends.
    if (number == 1 || number == layout.trainer_classes) {
        const int bytes = static_cast<int>(Gen2Lz().decompress(rom.bytes(), at).size());
        if (bytes < PICTURE_BYTES) {
            return format_text("Trainer pic %d decompressed to %d bytes, wanted %d.", number, bytes,
                               PICTURE_BYTES);
        }
    }
    return {};
}

} // namespace

// Checks names first, then palettes, then pictures. The names confirm the number of classes on
// which the later loops depend.
Result verify_trainers(const RomFile& rom, const LayoutProfile& layout) {
    const int count = layout.trainer_classes;
    const auto names =
        Gen2Text::decode_sequence(rom, layout.trainer_class_names, count, MAX_NAME_LENGTH);
    // The middle class is looked up below even if the layout has fewer classes, so there must be
    // enough names for both numbers.
    if (static_cast<int>(names.size()) < std::max(count, MIDDLE_CLASS)) {
        return Result::refusal(format_text("Trainer class names ran out after %zu.", names.size()));
    }
    const std::pair<int, ExpectedText> known[] = {
        {1, layout.text("first_trainer_class")},
        {MIDDLE_CLASS, layout.text("middle_trainer_class")},
        {count, layout.text("trainer_last_class")},
    };
    for (const auto& [number, expected] : known) {
        // Classes count from 1, the names from 0.
        const std::string& name = names[static_cast<std::size_t>(number) - 1];
        if (name != expected) {
            return Result::refusal(format_text("Trainer class %d: expected %s, read %s.", number,
                                               expected.c_str(), name.c_str()));
        }
    }
    // The palette table has an entry 0 ahead of class 1, so it holds one entry more than there are
    // classes.
    for (int entry = 0; entry <= count; ++entry) {
        if (std::string fault = palette_fault(rom, layout, entry); !fault.empty()) {
            return Result::refusal(std::move(fault));
        }
    }
    // The entry after the last must fail as a palette, which shows that the table ends where the
    // layout says. With 60 classes, entries 0 to 60 are palettes and entry 61, the 62nd, must not
    // be one.
    if (palette_fault(rom, layout, count + 1).empty()) {
        return Result::refusal(format_text(
            "Trainer palette table has a %dth entry; it should end at %d.", count + 2, count + 1));
    }
    // Pictures have no entry 0, so this loop starts at 1.
    for (int number = 1; number <= count; ++number) {
        if (std::string fault = picture_fault(rom, layout, number); !fault.empty()) {
            return Result::refusal(std::move(fault));
        }
    }
    return {};
}

// Reads all parties, then compares the total, which classes are empty, and the first trainer of
// the first and the last class.
Result verify_trainer_parties(const RomFile& rom, const LayoutProfile& layout) {
    const TrainerParties parties = read_trainer_parties(rom, layout);
    // The parties carry their own result, so a refusal from the reader is passed on as it is.
    if (!parties.ok) {
        return parties;
    }
    // The test for no classes also protects the calls of front() and back() further down.
    if (parties.total != layout.trainer_party_total || parties.classes.empty()) {
        return Result::refusal(format_text("Read %d trainers, expected %d.", parties.total,
                                           int{layout.trainer_party_total}));
    }
    // The class number runs beside the list and goes up at the end of the body.
    for (int number = 1; const auto& trainers : parties.classes) {
        const bool stays_empty = number == EMPTY_TRAINER_CLASS;
        // Refuses both ways: trainers in the class that should have none, and none in a class that
        // should have some.
        if (trainers.empty() != stays_empty) {
            return Result::refusal(format_text("Trainer class %d has %zu trainers; expected %s.",
                                               number, trainers.size(),
                                               stays_empty ? "none" : "at least one"));
        }
        ++number;
    }
    // Taking the first trainer needs a class with trainers in it. The loop above has made sure of
    // that, as long as EMPTY_TRAINER_CLASS is not this class.
    const Trainer& first = parties.classes.front().front();
    const ExpectedText first_name = layout.text("first_trainer");
    if (first.name != first_name) {
        return Result::refusal(format_text("Trainer class 1's first trainer: expected %s, read %s.",
                                           first_name.c_str(), first.name.c_str()));
    }
    // Compares level and species of each member, in order, and the size of the party as well:
    // exactly two members, species 16 at level 7 and species 17 at level 9.
    if (!std::ranges::equal(first.party, FIRST_PARTY, {}, [](const PartyMember& member) {
            return std::pair(member.level, member.species);
        })) {
        return Result::refusal("Skyvald's party does not match what is known of it.");
    }
    // The last class must have a trainer too, which again rests on the loop above.
    const std::string& last_name = parties.classes.back().front().name;
    const ExpectedText known_last = layout.text("trainer_party_last_trainer");
    if (last_name != known_last) {
        return Result::refusal(
            format_text("Last trainer class's first trainer: expected %s, read %s.",
                        known_last.c_str(), last_name.c_str()));
    }
    return {};
}

// Looks for flag bits without a meaning in all classes, then compares class 1 in full.
Result verify_trainer_attributes(const RomFile& rom, const LayoutProfile& layout) {
    for (int number = 1; number <= layout.trainer_classes; ++number) {
        // The whole entry must lie in the dump before it is read.
        if (!rom.in_bounds(trainer_attributes_offset(layout, number), TRAINER_ATTRIBUTES_SIZE)) {
            return Result::refusal(format_text("Trainer attributes %d is past the end.", number));
        }
        const ClassAttributes read = read_trainer_attributes(rom, layout, number);
        // Keeps the bits outside the mask; if any is left, the value is not a set of known flags.
        // With a mask of $007F, a value of $0081 would leave $0080.
        if (read.ai_move_weights & ~AI_MOVE_WEIGHTS_MASK) {
            return Result::refusal(
                format_text("Trainer attributes %d: AI move weights $%04X use undefined bits.",
                            number, read.ai_move_weights));
        }
        if (read.ai_item_switch & ~AI_ITEM_SWITCH_MASK) {
            return Result::refusal(
                format_text("Trainer attributes %d: item/switch flags $%04X use undefined bits.",
                            number, read.ai_item_switch));
        }
    }
    if (read_trainer_attributes(rom, layout, 1) != FIRST_ATTRIBUTES) {
        return Result::refusal("Trainer class 1's attributes do not match what is known of it.");
    }
    return {};
}

// Compares the first and the last class, which fixes both the start of the table and its entry
// size.
Result verify_trainer_dvs(const RomFile& rom, const LayoutProfile& layout) {
    const int last = layout.trainer_classes;
    // The last entry is the furthest one, so if it fits, those before it do too.
    if (!rom.in_bounds(trainer_dvs_offset(layout, last), TRAINER_DVS_SIZE)) {
        return Result::refusal("Trainer DVs table is past the end.");
    }
    // The value of class 1 is the same in all editions, while the last one comes from the layout.
    const std::pair<int, int> known[] = {{1, FIRST_DVS}, {last, layout.trainer_dvs_last}};
    for (const auto& [number, expected] : known) {
        const int dvs = read_trainer_dvs(rom, layout, number);
        if (dvs != expected) {
            return Result::refusal(format_text(
                "Trainer class %d's DVs: expected $%04X, read $%04X.", number, expected, dvs));
        }
    }
    return {};
}

Result verify_trainer_encounter_music(const RomFile& rom, const LayoutProfile& layout) {
    // There is one byte for each class and one more for entry 0.
    if (!rom.in_bounds(layout.trainer_encounter_music, layout.trainer_classes + 1)) {
        return Result::refusal("Trainer encounter music table is past the end.");
    }
    // Entry 0 is checked as well, though it belongs to no class.
    for (int number = 0; number <= layout.trainer_classes; ++number) {
        const int music = rom.u8(trainer_encounter_music_offset(layout, number));
        // Reaching the end of the list means that the byte is not one of the known tracks.
        if (std::ranges::find(ENCOUNTER_MUSIC_TRACKS, music) == std::end(ENCOUNTER_MUSIC_TRACKS)) {
            return Result::refusal(format_text(
                "Trainer class %d's encounter music $%02X is no encounter track.", number, music));
        }
    }
    // A table shifted by a few bytes could still hold nothing but valid tracks, so the exact track
    // of class 1 is compared too.
    if (rom.u8(trainer_encounter_music_offset(layout, 1)) != FIRST_MUSIC) {
        return Result::refusal(
            "Trainer class 1's encounter music does not match what is known of it.");
    }
    return {};
}

} // namespace tavrel::Gen2Import
