/*
 * Decodes a companion's data into lists and records: its reactions, mood and happiness tables,
 * clip lengths, picture scripts and walks to the nurse. read_zumbrel is the way in and calls the
 * other readers, which mostly find their data through tables of addresses that entry() resolves.
 * In both kinds of script, command_of finds the command for a code, and the command's size tells
 * how far to step to the next one. verify_walks_to_nurse decodes the walks with the same reader as
 * the import, so a change to that reader affects both.
 */
#include <algorithm>
#include <map>
#include <span>

#include "game/core/text.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/companion_moves.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/translator/translator.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

// Closes two kinds of table in two ways: read_limits keeps the row that opens with it, while
// read_pairs stops in front of it when given it as the end byte.
constexpr int LAST_ROW = 255;

/// Where an entry of a table of addresses leads: all of them into the companion's own bank.
int entry(const RomFile& rom, int table, int index) {
    return banked(ZUMBREL_BANK, rom.u16le(table + index * POINTER_SIZE));
}

// The result points into the table passed in and is null for a code that is not listed.
const CompanionCommand* command_of(std::span<const CompanionCommand> commands, int code) {
    const auto found = std::ranges::find(commands, code, &CompanionCommand::command);
    return found == commands.end() ? nullptr : &*found;
}

int argument_at(const RomFile& rom, int at, int size) {
    // Sizes other than 1 and 2 give 0 without touching the ROM, so a command without an argument
    // can pass through here.
    return size == 2 ? rom.u16le(at) : size == 1 ? rom.u8(at) : 0;
}

/// How it answers: words, voice, pictures and movements, one after the other.
List read_emotion(const RomFile& rom, int at) {
    constexpr int NO_CLIP = 255;
    List rows;
    while (rom.in_bounds(at) && rom.u8(at) != ZUMBREL_EMOTION_END) {
        const CompanionCommand* command = command_of(ZUMBREL_EMOTION_COMMANDS, rom.u8(at++));
        // The code's byte is already passed, so an unknown code costs one byte and the next byte
        // is tried as a command.
        if (!command) {
            continue;
        }
        const int argument = argument_at(rom, at, command->size);
        // Words and movements lie elsewhere, behind the address in the argument. Reading them does
        // not move the offset, which needs only the argument's size.
        at += command->size;
        Record row{{"cmd", command->name}};
        if (command->name == "text") {
            row["text"] = facility_text(rom, banked(ZUMBREL_BANK, argument));
        } else if (command->name == "movement") {
            row["bytes"] = Gen1Translator::zumbrel_movement(rom, banked(ZUMBREL_BANK, argument));
        } else if (command->size > 0) {
            row["value"] = argument;
        }
        // A pcm command with argument 255 leaves no row. Its bytes have been passed all the same,
        // so the next command is read from the right place.
        if (command->name != "pcm" || argument != NO_CLIP) {
            rows.push_back(std::move(row));
        }
    }
    return rows;
}

/// Rows up to the one that is there for all higher values.
List read_limits(const RomFile& rom, int at, int size) {
    List rows;
    for (bool last = false; !last && rom.in_bounds(at); at += size) {
        // The flag is set before the row is stored, so the closing row is kept: rows that open
        // with 100, 200 and 255 give three rows.
        last = rom.u8(at) == LAST_ROW;
        rows.push_back(numbers_at(rom, at, size));
    }
    return rows;
}

/// Rows of two bytes before one that opens with the end byte.
List read_pairs(const RomFile& rom, int at, int end) {
    List rows;
    // Only the first byte of a pair is compared, so the end value may appear as a second byte
    // without cutting the list short.
    for (; rom.in_bounds(at) && rom.u8(at) != end; at += 2) {
        rows.push_back(numbers_at(rom, at, 2));
    }
    return rows;
}

/// A script of the picture. It jumps by rows here, not by addresses.
List read_picture_script(const RomFile& rom, int at) {
    List rows;
    // Tells which row the command at a ROM offset became, so that a jump's address can be turned
    // into a row number.
    std::map<int, int> row_at;
    while (rom.in_bounds(at)) {
        const int index = static_cast<int>(rows.size()), code = rom.u8(at);
        const CompanionCommand* known = command_of(ZUMPIC_COMMANDS, code);
        // An unknown code is read as the first command of the table. It still makes a row, so each
        // command that is read has a row number.
        const CompanionCommand& command = known ? *known : ZUMPIC_COMMANDS.front();
        // The offset of the code itself is noted, as that is where a jump would lead; then the
        // offset moves on to the argument.
        row_at[at++] = index;
        Record row{{"cmd", command.name}};
        bool ends = code == ZUMPIC_RET;
        if (code == ZUMPIC_JUMP) {
            const auto target = row_at.find(banked(ZUMBREL_BANK, rom.u16le(at)));
            // Only commands read so far are known. In row 5, a jump to the command of row 2 gives
            // 2 and ends the script, since what follows is not reached by running on. A jump to an
            // offset not yet read gives 6, the next row, and reading goes on.
            row["to"] = target == row_at.end() ? index + 1 : target->second;
            ends = target != row_at.end() && target->second < index;
        } else if (command.name == "object") {
            // The byte after the frameset is not kept, which is why the tile is read at + 2.
            row["frameset"] = rom.u8(at);
            row["tile"] = rom.u8(at + 2);
            row["x"] = rom.u8(at + 3);
            row["y"] = rom.u8(at + 4);
        } else if (command.size > 0) {
            row["value"] = argument_at(rom, at, command.size);
        }
        rows.push_back(std::move(row));
        if (ends) {
            break;
        }
        at += command.size;
    }
    return rows;
}

Record read_tile_map(const RomFile& rom, int at) {
    // A map that opens with the keep code has no size behind it, so it becomes a map of 0 rows and
    // 0 columns.
    const bool empty = rom.u8(at) == ZUMPIC_TILE_KEEP;
    const int rows = empty ? 0 : rom.u8(at), columns = empty ? 0 : rom.u8(at + 1);
    const int first = at + 2, count = rows * columns;
    // If the tiles would run past the end of the ROM, the size is kept but the list of tiles is
    // empty.
    return {{"rows", rows},
            {"columns", columns},
            {"tiles", rom.in_bounds(first, count) ? numbers_at(rom, first, count) : List()}};
}

// Calls come strictly in order from 0. read_walks_to_nurse depends on this, since its callback
// carries an offset from one call to the next.
template <typename Read>
List each_of(int count, Read read) {
    List list;
    for (int index = 0; index < count; ++index) {
        list.push_back(read(index));
    }
    return list;
}

Record read_pictures(const RomFile& rom, const LayoutProfile& layout) {
    const auto tiles = [&](int set) {
        const int count = rom.u8(layout.zumpic_gfx_headers + set * ZUMPIC_GFX_HEADER_SIZE);
        // The header's first byte is a count of tiles unless it is the mark for a compressed
        // picture, whose count is fixed.
        return count == ZUMPIC_COMPRESSED ? ZUMPIC_PIC_TILES : count;
    };
    return {
        {"scripts", each_of(ZUMPIC_SCRIPTS,
                            [&](int script) {
                                return read_picture_script(
                                    rom, entry(rom, layout.zumpic_scripts, script));
                            })},
        {"framesets", each_of(ZUMPIC_FRAMESETS,
                              [&](int set) {
                                  return read_pairs(rom, entry(rom, layout.zumpic_framesets, set),
                                                    ZUMPIC_FRAMESET_END);
                              })},
        {"tilemaps", each_of(ZUMPIC_TILEMAPS,
                             [&](int map) {
                                 return read_tile_map(rom, entry(rom, layout.zumpic_tilemaps, map));
                             })},
        {"gfx", each_of(ZUMPIC_GFX, tiles)},
        {"thunderbolt", read_pairs(rom, layout.zumpic_thunderbolt, LAST_ROW)}};
}

/// From below the player, from his left and from his right, one behind the other.
List read_walks_to_nurse(const RomFile& rom, const LayoutProfile& layout) {
    int at = layout.zumbrel_nurse_movements;
    return each_of(NURSE_MOVEMENTS, [&](int) {
        List walk = Gen1Translator::zumbrel_movement(rom, at);
        // No table gives the start of each walk, so the length of one leads to the next. This
        // works only while the list holds every byte of the walk, its end byte included.
        at += static_cast<int>(walk.size());
        return walk;
    });
}

} // namespace

Value read_zumbrel(const RomFile& rom, const LayoutProfile& layout) {
    // A negative offset stands for a layout without the companion, and the result is then an empty
    // record.
    if (layout.zumbrel_emotion_table < 0) {
        return Record();
    }
    const auto clip_length = [&](int clip) {
        const int row = layout.zumbrel_cries + clip * ZUMBREL_CRY_ROW_SIZE;
        // A row is one byte of bank and two of address. The clip it leads to opens with its length
        // as two bytes, low byte first.
        return rom.u16le(banked(rom.u8(row), rom.u16le(row + 1)));
    };
    return Record{
        {"emotions", each_of(ZUMBREL_EMOTIONS,
                             [&](int emotion) {
                                 return read_emotion(
                                     rom, entry(rom, layout.zumbrel_emotion_table, emotion));
                             })},
        {"moods", read_limits(rom, layout.zumbrel_mood_table, 2)},
        {"happiness", read_limits(rom, layout.zumbrel_happiness_table, ZUMBREL_HAPPINESS_ROW)},
        {"cries", each_of(ZUMBREL_CRIES, clip_length)},
        {"zumpic", read_pictures(rom, layout)},
        {"nurse_movements", read_walks_to_nurse(rom, layout)}};
}

Result verify_walks_to_nurse(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int ANCHOR = 0, LOOK_UP = 54;
    if (layout.zumbrel_nurse_movements < 0) {
        return Result::success();
    }
    const auto holds = [](const Value& walk) {
        const List& bytes = as_list(walk);
        // The size is tested first, so that the two opening bytes and the end byte exist and are
        // three different places.
        return bytes.size() >= 3 && int_at(bytes, 0) == ANCHOR && int_at(bytes, 1) == LOOK_UP &&
               int_at(bytes, std::ssize(bytes) - 1) == ZUMBREL_MOVEMENT_END;
    };
    // One bad walk refuses them all, because the walks after it start from its length and can no
    // longer be relied on.
    return std::ranges::all_of(read_walks_to_nurse(rom, layout), holds)
               ? Result::success()
               : Result::refusal(format_text(
                     "ZumbrelWalksToNurseSunnel's movement data does not decode at $%05X.",
                     static_cast<unsigned>(layout.zumbrel_nurse_movements)));
}

} // namespace tavrel::Gen1Import
