/*
 * Follows the battle animation tables of a dump to the end of what they lead to, checks them on
 * the way, and keeps views of the bytes instead of decoding them. read_battle_anims runs the
 * readers one after another over a shared BattleAnimsRead and stops at the first refusal. Three of
 * the readers build a TableBank, which begins as the extent of the table, widen it with reach, and
 * store reached() as the final run. Addresses stay those of the bank, while the layout gives
 * offsets in the dump.
 */
#include "game/gen2/importer/world/battle_anim_reader.h"

#include <algorithm>
#include <vector>

#include "game/core/text.h"
#include "game/gen2/layout/layouts.h"
#include "game/gen2/script/battle_anim_script.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

constexpr int POINTER_SIZE = 2, WINDOW = RomFile::BANK_SIZE, WINDOW_END = 2 * RomFile::BANK_SIZE;

/// The animation of the plainest blow, which every edition has.
constexpr int PLAIN_BLOW = 1;
constexpr std::uint8_t PLAIN_BLOW_SCRIPT[] = {0xD1, 0x01, 0xE0, 0x01, 0x31, 0xD0, 0x08, 0x88, 0x38,
                                              0x00, 0x06, 0xD0, 0x01, 0x88, 0x38, 0x00, 0x10, 0xFF};

// Limits of a single walk from one start. The end code must be among the first 1024 commands or
// 256 steps, or the stream counts as endless.
constexpr int MAX_SCRIPT_COMMANDS = 1024, MAX_FRAMESET_STEPS = 256;

/// Codes of a frameset. Lower numbers, and a wait, take a second byte.
constexpr int OAM_DELETE = 0xFC, OAM_WAIT = 0xFD;

constexpr int FUNCTION_COUNT = 80, PALETTE_COUNT = 8;

/// A table in its bank, and how far what it leads to reaches. Addresses are those of the bank.
class TableBank {
public:
    // The offset in the dump becomes an address of the bank: with banks of $4000 bytes, offset
    // $C123 gives $4000 + $0123 = $4123. The reached run starts out as the table's own rows, so it
    // holds them even if nothing else is reached.
    TableBank(const RomFile& rom, int offset, int count, int row_size)
        : bank_(RomFile::bank_of(offset)),
          table_(WINDOW + offset % RomFile::BANK_SIZE),
          count_(count),
          first_(table_),
          end_(table_ + count * row_size),
          bytes_(rom.view(RomFile::linear(bank_, 0), RomFile::BANK_SIZE)) {}

    ByteView bytes() const { return bytes_; } ///< empty if the dump lacks some of the bank

    // Reads 0 outside the window. Inside it the length of bytes_ is not looked at, so the readers
    // refuse an empty bank before they come here.
    int byte(int address) const {
        return address >= WINDOW && address < WINDOW_END
                   ? bytes_[static_cast<std::size_t>(address - WINDOW)]
                   : 0;
    }
    int word(int address) const { return byte(address) | byte(address + 1) << 8; }
    int pointer(int row) const { return word(table_ + row * POINTER_SIZE); }
    int table() const { return table_; }

    // end is exclusive. The run can grow but not shrink, and bytes between two reached streams
    // belong to it.
    void reach(int first, int end) {
        first_ = std::min(first_, first);
        end_ = std::max(end_, end);
    }

    // With the table at $4100 to $4200 and a stream at $4080 to $4090, the run starts at $4080 and
    // is $180 bytes long. end_ is cut for a table whose rows cross the bank's end.
    BattleAnimTable reached() const {
        return {bank_, table_, first_, count_,
                bytes_.subspan(static_cast<std::size_t>(first_ - WINDOW),
                               static_cast<std::size_t>(std::min(end_, WINDOW_END) - first_))};
    }

private:
    // Declaration order is initialisation order: table_ must stand before first_ and end_, and
    // bank_ before bytes_.
    int bank_, table_, count_, first_, end_;
    ByteView bytes_;
};

Result outside(const char* what) {
    return Result::refusal(format_text("Battle animation %s outside the cartridge.", what));
}

// Recognises the script table by one known body before anything is walked. The room for the whole
// body is checked first, since byte would read 0 past the window and report a false mismatch.
Result check_plain_blow(const TableBank& bank, int start) {
    if (start + std::ssize(PLAIN_BLOW_SCRIPT) > WINDOW_END) {
        return Result::refusal(format_text("Battle animation %d runs past the bank.", PLAIN_BLOW));
    }
    for (int i = 0; const int expected : PLAIN_BLOW_SCRIPT) {
        if (const int read = bank.byte(start + i); read != expected) {
            return Result::refusal(format_text(
                "Battle animation %d is not POUND's: byte %d is $%02X, expected $%02X.", PLAIN_BLOW,
                i, static_cast<unsigned>(read), static_cast<unsigned>(expected)));
        }
        ++i;
    }
    return {};
}

/// Follows a script up to its return, whatever it jumps over, and lists where it branches to.
Result walk_script(TableBank& bank, int start, std::vector<int>& branches) {
    const auto fault = [start](const char* what) {
        return Result::refusal(
            format_text("Battle animation body at $%04X %s", static_cast<unsigned>(start), what));
    };
    int at = start;
    for (int i = 0; i < MAX_SCRIPT_COMMANDS; ++i) {
        const Gen2BattleAnimScript::Command command =
            Gen2BattleAnimScript::decode_command(bank.bytes(), WINDOW, at);
        if (!command.ok) {
            return fault("runs past the bank.");
        }
        // Moves on before the test for a return, so that the run given to reach includes the
        // return itself.
        at += command.size;
        if (command.name == Gen2BattleAnimScript::RET) {
            bank.reach(start, at);
            return {};
        }
        // A negative target marks a command that does not branch. Targets are queued and not
        // followed here; the range check also keeps them valid as indexes into walked in
        // read_scripts.
        if (command.target >= 0) {
            if (!RomFile::is_banked(command.target)) {
                return fault(format_text("branches to $%04X, outside the bank.",
                                         static_cast<unsigned>(command.target))
                                 .c_str());
            }
            branches.push_back(command.target);
        }
    }
    return fault("never ends.");
}

// Works through a list of start addresses: the table's pointers seed it, walk_script adds the
// branch targets it meets, and the loop ends when no start is left.
Result read_scripts(const RomFile& rom, const LayoutProfile& layout, BattleAnimsRead& anims) {
    const int table = layout.battle_anims.scripts;
    if (!rom.in_bounds(table, BATTLE_ANIM_SCRIPT_COUNT * POINTER_SIZE)) {
        return outside("script table is");
    }
    std::vector<int> open;
    for (int script = 0; script < BATTLE_ANIM_SCRIPT_COUNT; ++script) {
        open.push_back(rom.u16le(table + script * POINTER_SIZE));
        if (!RomFile::is_banked(open.back())) {
            return Result::refusal(
                format_text("Battle animation %d points at $%04X, outside the bank.", script,
                            static_cast<unsigned>(open.back())));
        }
    }
    TableBank bank(rom, table, BATTLE_ANIM_SCRIPT_COUNT, POINTER_SIZE);
    if (bank.bytes().empty()) {
        return outside("bank is");
    }
    // Has to come before the loop, which takes addresses off open; until then open still lists the
    // scripts by number.
    if (Result known = check_plain_blow(bank, open[PLAIN_BLOW]); !known) {
        return known;
    }
    // One flag for each address of the bank, set for starts alone. A start that several scripts
    // share is thus walked once, and scripts that branch back to themselves or to each other come
    // to an end.
    std::vector<bool> walked(RomFile::BANK_SIZE);
    while (!open.empty()) {
        const int start = open.back();
        open.pop_back();
        if (const auto place = static_cast<std::size_t>(start - WINDOW); !walked[place]) {
            walked[place] = true;
            if (Result walk = walk_script(bank, start, open); !walk) {
                return walk;
            }
        }
    }
    anims.scripts = bank.reached();
    return {};
}

Result read_sine(const RomFile& rom, const LayoutProfile& layout, BattleAnimsRead& anims) {
    anims.sine = rom.view(layout.battle_anims.sine, BATTLE_ANIM_SINE_BYTES);
    if (anims.sine.empty()) {
        return outside("sine table is");
    }
    for (int i = 0; const int read : anims.sine) {
        const int word = BATTLE_ANIM_SINE_WAVE[static_cast<std::size_t>(i / 2)];
        // Words lie low byte first: a wave word of $0019 is expected as $19 at an even index and
        // $00 at the next.
        const int expected = i % 2 == 0 ? word & 0xFF : word >> 8;
        if (read != expected) {
            return Result::refusal(
                format_text("Battle animation sine table byte %d is $%02X, expected $%02X.", i,
                            static_cast<unsigned>(read), static_cast<unsigned>(expected)));
        }
        ++i;
    }
    return {};
}

// Follows two-byte steps up to a one-byte end code. $FC, $FE and $FF end the stream, $FD is a wait
// and goes on, and a lower code has to be the number of an OAM set.
Result walk_frameset(TableBank& bank, int start) {
    const auto at_start = [start](const char* what) {
        return Result::refusal(
            format_text("Frameset stream at $%04X %s", static_cast<unsigned>(start), what));
    };
    int at = start;
    for (int step = 0; step < MAX_FRAMESET_STEPS; ++step, at += 2) {
        // A step whose second byte would lie past the bank is caught here on the next round, since
        // at moves by two.
        if (at >= WINDOW_END) {
            return at_start("runs past the bank.");
        }
        const int code = bank.byte(at);
        if (code >= OAM_DELETE && code != OAM_WAIT) {
            bank.reach(start, at + 1);
            return {};
        }
        if (code >= BATTLE_ANIM_OAM_SET_COUNT && code != OAM_WAIT) {
            return at_start(format_text("names OAM set %d, past the table.", code).c_str());
        }
    }
    return at_start("never ends.");
}

Result read_framesets(const RomFile& rom, const LayoutProfile& layout, BattleAnimsRead& anims) {
    const int table = layout.battle_anims.framesets;
    if (!rom.in_bounds(table, BATTLE_ANIM_FRAMESET_COUNT * POINTER_SIZE)) {
        return outside("frameset table is");
    }
    TableBank bank(rom, table, BATTLE_ANIM_FRAMESET_COUNT, POINTER_SIZE);
    if (bank.bytes().empty()) {
        return outside("frameset bank is");
    }
    for (int frameset = 0; frameset < BATTLE_ANIM_FRAMESET_COUNT; ++frameset) {
        const int start = bank.pointer(frameset);
        if (!RomFile::is_banked(start)) {
            return Result::refusal(format_text("Frameset %d points at $%04X, outside the bank.",
                                               frameset, static_cast<unsigned>(start)));
        }
        if (Result walk = walk_frameset(bank, start); !walk) {
            return walk;
        }
    }
    anims.framesets = bank.reached();
    return {};
}

Result read_oam_sets(const RomFile& rom, const LayoutProfile& layout, BattleAnimsRead& anims) {
    const int table = layout.battle_anims.oam_sets;
    if (!rom.in_bounds(table, BATTLE_ANIM_OAM_SET_COUNT * BATTLE_ANIM_OAM_SET_SIZE)) {
        return outside("OAM table is");
    }
    TableBank bank(rom, table, BATTLE_ANIM_OAM_SET_COUNT, BATTLE_ANIM_OAM_SET_SIZE);
    if (bank.bytes().empty()) {
        return outside("OAM bank is");
    }
    for (int set = 0; set < BATTLE_ANIM_OAM_SET_COUNT; ++set) {
        const int row = bank.table() + set * BATTLE_ANIM_OAM_SET_SIZE;
        const int sprites = bank.byte(row + 1), start = bank.word(row + 2);
        const int end = start + sprites * BATTLE_ANIM_OAM_SPRITE_SIZE;
        if (sprites == 0) {
            return Result::refusal(format_text("OAM set %d holds no sprites.", set));
        }
        // start has no upper test of its own: with at least one sprite, a start at or past
        // WINDOW_END puts end beyond it too.
        if (start < WINDOW || end > WINDOW_END) {
            return Result::refusal(
                format_text("OAM set %d points at $%04X for %d sprites, outside the bank.", set,
                            static_cast<unsigned>(start), sprites));
        }
        bank.reach(start, end);
    }
    anims.oam_sets = bank.reached();
    return {};
}

Result read_sheets(const RomFile& rom, const LayoutProfile& layout, BattleAnimsRead& anims) {
    const int table = layout.battle_anims.object_gfx;
    if (!rom.in_bounds(table, BATTLE_ANIM_GFX_COUNT * BATTLE_ANIM_GFX_SIZE)) {
        return outside("graphics table is");
    }
    for (int number = 0; BattleAnimSheet & sheet : anims.sheets) {
        const int row = table + number * BATTLE_ANIM_GFX_SIZE;
        sheet = {rom.u8(row), rom.far_pointer(row + 1)};
        // Rows for which is_anim_sheet is false are stored too, but with their pointers unchecked.
        if (is_anim_sheet(number) && !rom.in_bounds(RomFile::linear(sheet.at))) {
            return Result::refusal(
                format_text("Battle animation graphics %d point outside the cartridge.", number));
        }
        ++number;
    }
    return {};
}

Result read_objects(const RomFile& rom, const LayoutProfile& layout, BattleAnimsRead& anims) {
    constexpr int SIZE = BATTLE_ANIM_OBJECT_SIZE, COUNT = BATTLE_ANIM_OBJECT_COUNT;
    const int table = layout.battle_anims.objects;
    if (!rom.in_bounds(table, COUNT * SIZE)) {
        return outside("object table is");
    }
    struct Limit {
        int byte, count;
        const char *what, *where;
    };
    // Byte within the object row, then an exclusive limit. Objects refer to framesets and graphics
    // by number, so a value within the limit has a row in that table.
    constexpr Limit LIMITS[] = {{2, BATTLE_ANIM_FRAMESET_COUNT, "frameset", "past the table."},
                                {3, FUNCTION_COUNT, "callback", "past the table."},
                                {4, PALETTE_COUNT, "palette", "past the eight."},
                                {5, BATTLE_ANIM_GFX_COUNT, "graphics", "past the table."}};
    for (int object = 0; object < COUNT; ++object) {
        for (const auto& [byte, count, what, where] : LIMITS) {
            if (const int read = rom.u8(table + object * SIZE + byte); read >= count) {
                return Result::refusal(format_text("Battle animation object %d names %s %d, %s",
                                                   object, what, read, where));
            }
        }
    }
    // Nothing is followed from an object row, so the run is the table alone: table and address are
    // equal.
    const int address = WINDOW + table % RomFile::BANK_SIZE;
    anims.objects = {RomFile::bank_of(table), address, address, COUNT,
                     rom.view(table, COUNT * SIZE)};
    return {};
}

} // namespace

BattleAnimsRead read_battle_anims(const RomFile& rom, const LayoutProfile& layout) {
    BattleAnimsRead anims;
    if (!is_characterised(layout.id)) {
        anims.ok = false;
        anims.message = format_text("No battle animation layout for %s.", rom.id().c_str());
        return anims;
    }
    for (const auto& reader :
         {read_scripts, read_sine, read_framesets, read_oam_sets, read_sheets, read_objects}) {
        if (Result read = reader(rom, layout, anims); !read) {
            // Replaces the Result part alone. What earlier readers stored stays in anims, so
            // callers have to look at ok first.
            static_cast<Result&>(anims) = std::move(read);
            return anims;
        }
    }
    return anims;
}

} // namespace tavrel::Gen2Import
