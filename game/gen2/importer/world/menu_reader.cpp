/*
 * Finds the menus that scripts load and decodes them from the ROM. search() walks a script and
 * notes in met_ where each menu's header lies and how the menu is shown; section() then reads
 * every menu noted so far, so all scripts should be searched first. How a menu is shown decides
 * its format: "2d" takes its strings through a pointer, anything else is read as one column with
 * its strings in place. A menu whose options cannot be decoded stays in the section with a
 * "decode_error", while one that lies outside the ROM is left out.
 */
#include "game/gen2/importer/world/menu_reader.h"

#include <algorithm>

#include "game/gen2/script/script_opcodes.h"
#include "game/gen2/script/world_script.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Import {

namespace {

// DATA_BYTES is a fixed window, not a length found in the ROM, so the stored data may run on past
// the menu's own end.
constexpr int HEADER_BYTES = 8, DATA_BYTES = 256;
constexpr int MAX_OPTIONS = 32, MAX_OPTION_BYTES = 64; ///< with its end

// Bits of the first data byte: 160 is CURSOR and WRAP together.
constexpr int DISABLE_B = 1, ENABLE_SELECT = 2, PLACE_TITLE = 16, WRAP = 32, CURSOR = 128;

/// What is said of strings that end outside of their data, or not soon enough.
struct Faults {
    const char *outside, *endless;
};
// The first pair is for strings inside the data window, the second for strings anywhere in the
// dump.
constexpr Faults IN_DATA = {"menu string is outside the data", "menu string has no terminator"};
constexpr Faults IN_DUMP = {"menu strings run off the cartridge",
                            "menu strings have an invalid terminator"};

/// Reads strings one after another; `at` then stands behind the last. Answers what is wrong, or
/// null.
const char* read_strings(ByteView data, std::size_t& at, int count, const Faults& faults,
                         const CartridgeWords& words, List& strings) {
    for (int i = 0; i < count; ++i) {
        if (at >= data.size()) {
            return faults.outside;
        }
        // The search stops after MAX_OPTION_BYTES or at the end of the data, whichever is nearer.
        // As the terminator counts, a string has at most 63 bytes before it.
        const ByteView rest =
            data.subspan(at, std::min<std::size_t>(MAX_OPTION_BYTES, data.size() - at));
        const auto end = std::ranges::find(rest, Gen2Text::TERMINATOR);
        if (end == rest.end()) {
            return faults.endless;
        }
        strings.push_back(Value(Gen2Text::decode(rest, 0, MAX_OPTION_BYTES, words)));
        // Steps over the terminator as well: from 10, with the end found at 5, the next string
        // begins at 16.
        at += static_cast<std::size_t>(end - rest.begin()) + 1;
    }
    return nullptr;
}

void add_flags(Record& menu, int flags) {
    menu["wrap"] = (flags & WRAP) != 0;
    menu["cursor"] = (flags & CURSOR) != 0;
    menu["disable_b"] = (flags & DISABLE_B) != 0;
    menu["enable_select"] = (flags & ENABLE_SELECT) != 0;
}

/// One column, whose options follow in the data; a title may stand behind them.
void read_vertical_menu(ByteView data, const CartridgeWords& words, Record& menu) {
    const int flags = data[0], count = data[1];
    menu["data_flags"] = flags;
    menu["kind"] = "vertical";
    menu["items"] = count;
    add_flags(menu, flags);
    // What was set above stays in the menu beside the error. A count of 0 passes and gives an
    // empty list of options.
    if (count > MAX_OPTIONS) {
        menu["decode_error"] = "vertical menu has too many items";
        return;
    }
    List options, title;
    std::size_t at = 2;
    if (const char* fault = read_strings(data, at, count, IN_DATA, words, options)) {
        menu["decode_error"] = fault;
        return;
    }
    menu["options"] = std::move(options);
    // A byte of offset comes before the title's text. A title that cannot be read is just left
    // out, since the options are good without it.
    if ((flags & PLACE_TITLE) != 0 && at < data.size()) {
        const int offset = data[at++];
        if (!read_strings(data, at, 1, IN_DATA, words, title)) {
            menu["title_offset"] = offset;
            menu["title"] = std::move(title[0]);
        }
    }
}

/// Several columns, whose options lie elsewhere.
void read_2d_menu(const RomFile& rom, ByteView data, int data_at, Record& menu) {
    // Both dimensions share a byte: $23 is 2 rows of 3 columns, so six strings are read.
    const int flags = data[0], rows = data[1] >> 4, columns = data[1] & 15;
    menu["data_flags"] = flags;
    menu["kind"] = "2d";
    menu["dimensions"] = data[1];
    menu["rows"] = rows;
    menu["columns"] = columns;
    menu["spacing"] = data[2];
    add_flags(menu, flags);
    // Each side can be 0 to 15, so the product may be 0 or as much as 225; both ends need the
    // check.
    if (rows * columns < 1 || rows * columns > MAX_OPTIONS) {
        menu["decode_error"] = "2D menu dimensions are invalid";
        return;
    }
    const BankedAddress strings = rom.far_pointer(data_at + 3),
                        routine = rom.far_pointer(data_at + 6);
    if (!RomFile::is_banked(strings.address)) {
        menu["decode_error"] = "2D menu strings pointer is invalid";
        return;
    }
    List options;
    // Here the position counts from the start of the whole dump, not from the menu's data.
    auto at = static_cast<std::size_t>(RomFile::linear(strings));
    if (const char* fault =
            read_strings(rom.bytes(), at, rows * columns, IN_DUMP, rom.words(), options)) {
        menu["decode_error"] = fault;
        return;
    }
    menu["options"] = std::move(options);
    menu["strings_pointer"] = Record{{"bank", strings.bank}, {"address", strings.address}};
    // Address 0 means that there is no routine, and the key is left out.
    if (routine.address != 0) {
        menu["function_pointer"] = Record{{"bank", routine.bank}, {"address", routine.address}};
    }
}

/// The menu whose header lies at a place; empty if the dump lacks any of it.
Record read_menu(const RomFile& rom, BankedAddress place, const List& uses) {
    const int at = rom.target(place), data_address = rom.u16le(at + 5);
    const int data_at = rom.target({place.bank, data_address});
    // A data address of 0 is a valid menu without data: it is kept, but gets no "kind". Any other
    // address must yield bytes, or the menu is dropped. The data is looked up in the header's own
    // bank.
    const ByteView data = data_address == 0 ? ByteView() : rom.view(data_at, DATA_BYTES);
    if (!rom.in_bounds(at, HEADER_BYTES) || (data_address != 0 && data.empty())) {
        return {};
    }
    Record menu{{"bank", place.bank},
                {"address", place.address},
                {"flags", rom.u8(at)},
                {"top", rom.u8(at + 1)},
                {"left", rom.u8(at + 2)},
                {"bottom", rom.u8(at + 3)},
                {"right", rom.u8(at + 4)},
                {"data_bank", place.bank},
                {"data_address", data_address},
                {"default", rom.u8(at + 7)},
                {"uses", uses},
                {"data", number_list(data)}};
    // If scripts show the same menu both ways, "2d" wins.
    if (!data.empty() && std::ranges::find(uses, Value("2d")) != uses.end()) {
        read_2d_menu(rom, data, data_at, menu);
    } else if (!data.empty()) {
        read_vertical_menu(data, rom.words(), menu);
    }
    return menu;
}

} // namespace

// The id is asked of rom_, because the parameter has been moved from by then. This needs rom_ to
// be declared before third_.
MenuCollector::MenuCollector(RomFile rom)
    : rom_(std::move(rom)), third_(rom_.id() == RomRegistry::QUENLOE) {}

// Goes straight through the commands and follows no jumps. It ends at the first command that
// cannot be decoded or that the script does not continue after.
void MenuCollector::search(ByteView script, int bank) {
    List* uses = nullptr; // of the menu that was loaded last
    std::int64_t at = 0;
    while (true) {
        const ScriptCommand command = Gen2WorldScript::command_at(script, at, third_);
        if (!command.ok) {
            return;
        }
        const std::string_view use = command.name == "verticalmenu" ? "vertical"
                                     : command.name == "2dmenu"     ? "2d"
                                                                    : "";
        if (command.opcode == Gen2WorldScript::LOADMENU) {
            // Forgotten at every load, even one with an unusable address, so that a later command
            // is not credited to an earlier menu. It also means that no pointer into met_ is used
            // after a new entry goes in.
            uses = nullptr;
            if (RomFile::is_banked(command.address)) {
                // Scripts that load the same header share one entry, and their uses are gathered
                // there without duplicates.
                Value& menu = met_[Gen2WorldScript::pointer_key(bank, command.address)];
                if (menu.is_null()) {
                    menu = {{"bank", bank}, {"address", command.address}, {"uses", List()}};
                }
                uses = &menu.as_object().at("uses").as_array();
            }
        } else if (uses && !use.empty() && std::ranges::find(*uses, Value(use)) == uses->end()) {
            uses->push_back(Value(use));
        }
        if (!Gen2WorldScript::continues_after(command.opcode, third_)) {
            return;
        }
        at += command.width;
    }
}

Record MenuCollector::section() const {
    Record menus;
    for (const auto& [key, entry] : met_) {
        const Record& met = as_record(entry);
        // Nothing decoded is kept between calls; each call reads the ROM anew from the places in
        // met_.
        Record menu = read_menu(rom_, {small_int_of(met, "bank"), small_int_of(met, "address")},
                                list_of(met, "uses"));
        if (!menu.empty()) {
            menus[key] = std::move(menu);
        }
    }
    return menus;
}

} // namespace tavrel::Gen2Import
