/*
 * Walks the trainer parties of a dump and reads the fixed-size tables of attributes and DVs for a
 * class. Parties have no length field, so a cursor passes from read_group() to read_trainer() to
 * read_member(), each leaving it just behind what it consumed. The pointer of the following class
 * marks where a class has to end, which also proves that the walk stayed in step. A failure below
 * comes back as an empty optional, and the group and class levels add the offset and the class
 * number to the message.
 */
#include "game/gen2/importer/creatures/trainer_reader.h"

#include <optional>

#include "game/core/text.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/gen2/layout/format_rules.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// Reads on from `at`, which then stands behind the member.
std::optional<PartyMember> read_member(const RomFile& rom, std::int64_t& at, int type) {
    // Level and species take two bytes, and the party type decides how many more follow. Testing
    // the whole size here covers each read below.
    const int size = 2 + trainer_mon_extra_size(type);
    if (!rom.in_bounds(at, size)) {
        return std::nullopt;
    }
    PartyMember member{rom.u8(at), rom.u8(at + 1), 0, {}};
    // Level and species both start at 1, so a 0 in either means that the cursor is not on a real
    // member.
    if (member.level < 1 || member.level > MAX_LEVEL || member.species < 1 ||
        member.species > SPECIES_COUNT) {
        return std::nullopt;
    }
    // The end is fixed before the cursor moves. Whatever the optional item leaves up to it is
    // moves, so a type without moves never enters the loop.
    const std::int64_t end = at + size;
    at += 2;
    if (type == TRAINER_MON_ITEM || type == TRAINER_MON_ITEM_MOVES) {
        member.item = rom.u8(at++);
    }
    for (; at < end; ++at) {
        member.moves.push_back(rom.u8(at));
        // Move 0 is accepted as an empty slot; only numbers above the last move are refused.
        if (member.moves.back() > MOVE_COUNT) {
            return std::nullopt;
        }
    }
    return member;
}

/// The same for a whole trainer.
std::optional<Trainer> read_trainer(const RomFile& rom, std::int64_t& at) {
    const std::int64_t name = at;
    // The cursor now stands behind the terminator, on the byte that gives the party type. That is
    // why the test below looks for the terminator one byte back.
    at = Gen2Text::terminated_end(rom.bytes(), name, MAX_NAME_LENGTH);
    // A name that runs on counts whatever comes next as its end.
    if (!rom.in_bounds(at) || rom.u8(at - 1) != Gen2Text::TERMINATOR ||
        rom.u8(at) > TRAINER_MON_ITEM_MOVES) {
        return std::nullopt;
    }
    // Braced initialisers run from left to right, so the type is read and stepped over after the
    // name is decoded.
    Trainer trainer{Gen2Text::decode(rom, name, MAX_NAME_LENGTH), rom.u8(at++), {}};
    while (rom.in_bounds(at) && rom.u8(at) != TRAINER_PARTY_END) {
        auto member = read_member(rom, at, trainer.type);
        // The limit is tested after a further member has been read. A party of exactly the maximum
        // passes, and one more refuses the whole trainer.
        if (!member || trainer.party.size() == MAX_TRAINER_PARTY_SIZE) {
            return std::nullopt;
        }
        trainer.party.push_back(std::move(*member));
    }
    // The loop stops at the end mark or at the end of the dump, and the bounds test tells which.
    // The increment steps over the mark, to the next trainer or the end of the group.
    if (!rom.in_bounds(at++) || trainer.party.empty()) {
        return std::nullopt;
    }
    return trainer;
}

struct TrainerGroup : Result {
    std::vector<Trainer> trainers;
};

/// The trainers from an offset up to another one, or without that up to a 0 byte.
TrainerGroup read_group(const RomFile& rom, std::int64_t at, std::optional<int> end) {
    TrainerGroup group;
    // With an end given, the walk has to land on it exactly. Two classes with the same address
    // give an empty group, because the cursor is at the end from the start.
    while (end ? at != *end : rom.u8(at) != 0) {
        if (end && at > *end) {
            return {Result::refusal("a trainer's own party walked past the next class."), {}};
        }
        if (group.trainers.size() == MAX_TRAINERS_PER_CLASS) {
            return {Result::refusal("more trainers than any real class carries."), {}};
        }
        // read_trainer() moves the cursor even when it fails, so the start is saved for the
        // message.
        const auto start = static_cast<unsigned>(at);
        auto trainer = read_trainer(rom, at);
        if (!trainer) {
            return {Result::refusal(format_text("a trainer at $%X did not parse.", start)), {}};
        }
        group.trainers.push_back(std::move(*trainer));
    }
    return group;
}

TrainerParties refusal(std::string message) {
    return {Result::refusal(std::move(message)), {}, 0};
}

} // namespace

TrainerParties read_trainer_parties(const RomFile& rom, const LayoutProfile& layout) {
    const int count = trainer_class_count(layout);
    // The pointers are only two bytes wide. Each of them is taken to lie in the bank of the party
    // table itself.
    const int bank = RomFile::bank_of(layout.trainer_parties);
    std::vector<int> addresses;
    // All pointers are collected first because the end of a class is the start of the next.
    for (int number = 1; number <= count; ++number) {
        const int at = trainer_party_pointer_offset(layout, number);
        if (!rom.in_bounds(at, TRAINER_PARTY_POINTER_SIZE)) {
            return refusal(format_text("Trainer party pointer %d is past the end.", number));
        }
        addresses.push_back(rom.u16le(at));
    }

    TrainerParties parties;
    for (std::size_t i = 0; i < addresses.size(); ++i) {
        const int number = static_cast<int>(i) + 1, address = addresses[i];
        if (address < RomFile::BANK_SIZE || address >= 2 * RomFile::BANK_SIZE) {
            return refusal(
                format_text("Trainer class %d's party points at $%04X, outside the banked window.",
                            number, address));
        }
        std::optional<int> end;
        // The last class has no successor, so its end stays unset and read_group() looks for a 0
        // byte instead.
        if (i + 1 < addresses.size()) {
            if (addresses[i + 1] < address) {
                return refusal(
                    format_text("Trainer class %d's party pointer goes backwards.", number));
            }
            end = RomFile::linear(bank, addresses[i + 1]);
        }
        TrainerGroup group = read_group(rom, RomFile::linear(bank, address), end);
        if (!group.ok) {
            return refusal(format_text("Trainer class %d: %s", number, group.message.c_str()));
        }
        parties.total += static_cast<int>(group.trainers.size());
        parties.classes.push_back(std::move(group.trainers));
    }
    return parties;
}

ClassAttributes read_trainer_attributes(const RomFile& rom, const LayoutProfile& layout,
                                        int trainer_class) {
    const int at = trainer_attributes_offset(layout, trainer_class);
    return {rom.u8(at + ATTR_ITEM1), rom.u8(at + ATTR_ITEM2), rom.u8(at + ATTR_BASE_REWARD),
            rom.u16le(at + ATTR_AI_MOVE_WEIGHTS), rom.u16le(at + ATTR_AI_ITEM_SWITCH)};
}

int read_trainer_dvs(const RomFile& rom, const LayoutProfile& layout, int trainer_class) {
    const int at = trainer_dvs_offset(layout, trainer_class);
    // The first byte is the high one, unlike the words read with u16le(): $12 followed by $34
    // gives $1234.
    return rom.u8(at) << 8 | rom.u8(at + 1);
}

} // namespace tavrel::Gen2Import
