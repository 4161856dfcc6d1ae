/*
 * Reads the animation, affine, image and part tables that sprites share and turns them into the
 * lists that the cache stores. Format tells read_sequence how a command of each kind is laid out
 * and checked; read_sequences follows a table's pointers and lists_of writes the result back as
 * lists. Tables that are kept land in maps under their offsets, which store uses as keys.
 * Animation and affine tables draw on one allowance of commands, so earlier reads can leave later
 * tables empty.
 */
#include "game/gen3/importer/world/sprite_tables.h"

#include <algorithm>
#include <optional>
#include <string>

#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/world/wrapping.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int ENTRY_BYTES = 8; ///< of a table of images, and of one of parts

/// How the sequences of a kind of command lie in the dump.
template <typename Command>
struct Format;

template <>
struct Format<Gen3FrameCommand> {
    static constexpr int BYTES = 4, LIMIT = Gen3SpriteFormat::SEQUENCE_LIMIT;

    static std::optional<Gen3FrameCommand> read(const RomFile& rom, int at) {
        const Gen3FrameCommand command{rom.u32le(at)};
        // A word whose top byte is set, such as 0x08001234, is no frame command; this stops a
        // sequence that has run into other data.
        return command.word >> 24 == 0 ? std::optional(command) : std::nullopt;
    }
    static Value value(const Gen3FrameCommand& command) { return command.word; }
};

template <>
struct Format<Gen3AffineCommand> {
    static constexpr int BYTES = 8, LIMIT = Gen3SpriteFormat::AFFINE_SEQUENCE_LIMIT;

    static std::optional<Gen3AffineCommand> read(const RomFile& rom, int at) {
        // The half-word at 2 is unsigned in a control command but a signed y in a step, so the
        // control is settled first. Bytes 4 to 7 matter only for a step, and the last two of them
        // must be zero.
        const Gen3AffineCommand control{rom.s16le(at), rom.u16le(at + 2)};
        if (control.control() != Gen3Control::SHOW) {
            return control;
        }
        const Gen3AffineCommand row{rom.s16le(at), rom.s16le(at + 2), rom.s8(at + 4),
                                    rom.u8(at + 5)};
        return rom.u16le(at + 6) == 0 ? std::optional(row) : std::nullopt;
    }
    static Value value(const Gen3AffineCommand& command) {
        return command.control() == Gen3Control::SHOW
                   ? List{command.x, command.y, command.rotation, command.duration}
                   : List{command.x, command.y};
    }
};

/// A sequence up to its end or to a jump, which must lead back into it; empty if it is broken or
/// longer than any.
template <typename Command>
std::vector<Command> read_sequence(const RomFile& rom, int at) {
    using Form = Format<Command>;
    std::vector<Command> sequence;
    for (; static_cast<int>(sequence.size()) < Form::LIMIT && rom.in_bounds(at, Form::BYTES);
         at += Form::BYTES) {
        const std::optional<Command> command = Form::read(rom, at);
        if (!command) {
            return {};
        }
        sequence.push_back(*command);
        const bool is_jump = command->control() == Gen3Control::JUMP;
        // The jump is already in the sequence, so its target has to be below the size: as fourth
        // command it is refused from target 4 on.
        if (is_jump && command->value() >= static_cast<int>(sequence.size())) {
            return {};
        }
        if (is_jump || command->control() == Gen3Control::END) {
            return sequence;
        }
    }
    // Neither an end nor a jump came within the limit and the dump, so the commands gathered so
    // far are dropped.
    return {};
}

/// Takes what it reads off the commands that are left; nothing when there are too few.
template <typename Command>
std::vector<std::vector<Command>> read_sequences(const RomFile& rom, int offset, int count,
                                                 std::int64_t& commands_left) {
    std::vector<std::vector<Command>> sequences;
    // With ALL, which is -1, the size never matches and the table goes on until a pointer or a
    // sequence fails. With a real count the same failure gives a shorter result, so the caller has
    // to compare sizes.
    while (static_cast<int>(sequences.size()) != count) {
        const int at = read_pointer(rom, offset, Format<Command>::BYTES);
        std::vector<Command> sequence =
            at < 0 ? std::vector<Command>() : read_sequence<Command>(rom, at);
        if (sequence.empty()) {
            break;
        }
        // Each sequence holds at least one command, so the allowance shrinks on every round. Once
        // negative it stays so, and later tables come back empty too.
        commands_left -= std::ssize(sequence);
        if (commands_left < 0) {
            return {};
        }
        sequences.push_back(std::move(sequence));
        offset += POINTER_SIZE;
    }
    return sequences;
}

template <typename Command>
List lists_of(const std::vector<std::vector<Command>>& sequences) {
    List list;
    for (const auto& sequence : sequences) {
        List& commands = list.emplace_back(List()).as_array();
        for (const Command& command : sequence) {
            commands.push_back(Format<Command>::value(command));
        }
    }
    return list;
}

/// Tables under their offsets.
template <typename Tables, typename ToList>
Record keyed(const Tables& tables, ToList to_list) {
    Record row;
    row.reserve(tables.size());
    for (const auto& [offset, table] : tables) {
        row[std::to_string(offset)] = to_list(table);
    }
    return row;
}

} // namespace

SpriteTables::FrameSequences SpriteTables::read_anims(int offset, int count) {
    return read_sequences<Gen3FrameCommand>(rom_, offset, count, commands_left_);
}

const SpriteTables::FrameSequences& SpriteTables::anims(int offset) {
    // The entry is made before reading, so an empty table is remembered too and not tried again.
    // References into a std::map stay valid while other tables are added.
    const auto [place, is_new] = anims_.try_emplace(offset);
    if (is_new) {
        place->second = read_anims(offset);
    }
    return place->second;
}

const SpriteTables::AffineSequences& SpriteTables::affine_anims(int offset) {
    const auto [place, is_new] = affine_anims_.try_emplace(offset);
    if (is_new) {
        place->second = read_sequences<Gen3AffineCommand>(rom_, offset, ALL, commands_left_);
    }
    return place->second;
}

const std::vector<SpriteTables::Image>& SpriteTables::images(int offset, int highest) {
    std::vector<Image>& table = images_[offset];
    // Reading resumes behind what is there: with three images kept and 5 asked for, entries 3 to 5
    // are read, the first at offset + 24. A highest of -1 reads nothing. When an entry fails the
    // table stays short, which the caller sees only from its size.
    while (static_cast<int>(table.size()) <= highest) {
        const int at = offset + static_cast<int>(table.size()) * ENTRY_BYTES;
        const int size = rom_.u16le(at + POINTER_SIZE);
        const int data = read_pointer(rom_, at, size, 1);
        if (!rom_.in_bounds(at, ENTRY_BYTES) || size == 0 || size % VkaTiles::TILE_BYTES != 0 ||
            data < 0) {
            break;
        }
        table.emplace_back(data, size);
        image_bytes_.keep(data, rom_.view(data, size));
    }
    return table;
}

bool SpriteTables::keep_subsprites(int offset) {
    if (subsprites_.contains(offset)) {
        return true;
    }
    const bool is_wide = layout_.group == Gen3Group::FP; // places of 16 bits
    const int part_bytes = is_wide ? 8 : 4;
    List tables;
    for (int i = 0; i < Gen3SpriteFormat::SUBSPRITE_TABLES; ++i) {
        const int entry = offset + i * ENTRY_BYTES;
        const int count = rom_.u8(entry);
        const int parts = read_pointer(rom_, entry + POINTER_SIZE, count * part_bytes, 2);
        // A null pointer has to go with a count of zero; either without the other breaks the set.
        const bool is_null = rom_.u32le(entry + POINTER_SIZE) == 0;
        if (!rom_.in_bounds(entry, ENTRY_BYTES) || count > Gen3SpriteFormat::SUBSPRITE_LIMIT ||
            (count == 0) != is_null || (count > 0 && parts < 0)) {
            return false;
        }
        List& table = tables.emplace_back(List()).as_array();
        for (int part = 0; part < count; ++part) {
            const int at = parts + part * part_bytes;
            // The attributes fill the second half of a part. 0x8054 gives shape 0, size 1, tile
            // offset 5 and priority 2.
            const int bits = rom_.u16le(at + part_bytes / 2);
            table.push_back(Record{{"x", is_wide ? rom_.s16le(at) : rom_.s8(at)},
                                   {"y", is_wide ? rom_.s16le(at + 2) : rom_.s8(at + 1)},
                                   {"shape", bits & 3},
                                   {"size", bits >> 2 & 3},
                                   {"tile_offset", bits >> 4 & 1023},
                                   {"priority", bits >> 14}});
        }
    }
    // Stored only when all tables have passed, so a set that is found here later is a whole one.
    subsprites_[offset] = std::move(tables);
    return true;
}

int SpriteTables::highest_image(const FrameSequences& sequences) {
    int highest = -1;
    for (const Gen3FrameSequence& sequence : sequences) {
        for (const Gen3FrameCommand& command : sequence) {
            // Read as signed, a code of 0xFFFF is -1 and cannot raise the maximum.
            highest = std::max(highest, signed16(command.code()));
        }
    }
    return highest;
}

void SpriteTables::store(Record& members) const {
    members["sprite_anims"] = keyed(anims_, lists_of<Gen3FrameCommand>);
    members["sprite_images"] = keyed(images_, [](const std::vector<Image>& table) {
        List list;
        for (const auto& [data, size] : table) {
            list.push_back(List{data, size});
        }
        return list;
    });
    members["subsprite_tables"] = keyed(subsprites_, [](const List& tables) { return tables; });
    members["affine_anims"] = keyed(affine_anims_, lists_of<Gen3AffineCommand>);
    members["step_anims"] = keyed(steps_, [](const std::array<int, 4>& positions) {
        return List(positions.begin(), positions.end());
    });
}

List to_list(const SpriteTables::FrameSequences& sequences) {
    return lists_of(sequences);
}

} // namespace tavrel::Gen3Import
