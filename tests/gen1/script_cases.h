#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <span>
#include <string>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/machine_code/machine_assembler.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/translator/translator.h"

namespace tavrel {

/// A script in machine code, and the nodes that it becomes.
struct ScriptCase {
    const char* what;
    std::string code;  ///< lines, separated by "|"; they know the layout's names
    std::string nodes; ///< as they are stored; "refused" for a script that cannot be read
    ScriptTranslator::KnownValues known = {};
    int load_mask = 0;
};

/// Several scripts on one cartridge, with texts in the first bank that all of them may print:
/// texts.hello and texts.bye.
class ScriptCases {
public:
    explicit ScriptCases(std::string_view id = "tarsel") : kit(id) {
        for (const auto& [name, words] :
             {std::pair("texts.hello", "Hello."), std::pair("texts.bye", "Goodbye.")}) {
            kit.place(name, kit.text(words), Place::in_bank(0));
        }
    }

    static constexpr int BANK = 0x30; ///< where the scripts lie

    Gen1Kit kit; ///< for whatever else the scripts need

    void expect(std::span<const ScriptCase> cases) {
        constexpr int SIZE = 0x100;
        int address = RomFile::BANK_SIZE;
        for (const ScriptCase& c : cases) {
            place("script" + std::to_string(address), c.code,
                  Place::at(RomFile::linear(BANK, address)));
            address += SIZE;
        }
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_EQ(cartridge.message, "");
        const RomFile rom = RomFile::from_bytes(cartridge.dump, kit.id());
        ScriptTranslator translator(rom, kit.layout);
        address = RomFile::BANK_SIZE;
        for (const ScriptCase& c : cases) {
            SCOPED_TRACE(c.what);
            log = {};
            translator.log = &log;
            const auto nodes = translator.try_translate(BANK, address, c.known, c.load_mask);
            address += SIZE;
            if (!nodes || c.nodes == "refused") {
                EXPECT_EQ(nodes ? boost::json::serialize(to_list(*nodes)) : "refused", c.nodes)
                    << refusals();
                continue;
            }
            // Compared as records, whose order does not matter; shown as texts.
            const Value expected = boost::json::parse(fill_numbers(c.nodes));
            Value read = to_list(*nodes);
            count_sites_from(read, RomFile::linear(BANK, address - SIZE));
            if (read != expected) {
                ADD_FAILURE() << boost::json::serialize(read) << "\ninstead of\n"
                              << boost::json::serialize(expected) << refusals();
            }
        }
    }

    ScriptTranslator::WalkLog log; ///< of the last script

    void place(const std::string& file, std::string code, Place where) {
        std::ranges::replace(code, '|', '\n');
        const MachineCode machine = assemble_machine_code(file, read_lines(code), kit.numbers());
        ASSERT_EQ(machine.message, "");
        kit.place(file, machine.block, std::move(where));
    }

    /// Routines that scripts call by their number, from 0.
    void add_predefined(std::initializer_list<const char*> routines) {
        KitBlock rows;
        for (const char* routine : routines) {
            kit.place(routine, Bytes(1));
            rows.add_far(routine);
        }
        kit.place("@predef_pointers", std::move(rows));
    }

private:
    /// "$name" stands for the number of a place.
    std::string fill_numbers(std::string text) const {
        const MachineNumbers all = kit.numbers();
        for (auto at = text.find('$'); at != std::string::npos; at = text.find('$', at)) {
            const auto end =
                text.find_first_not_of("abcdefghijklmnopqrstuvwxyz_0123456789", at + 1);
            text.replace(at, end - at, std::to_string(all.at(text.substr(at + 1, end - at - 1))));
        }
        return text;
    }

    /// Places in the dump stand in the cases as distances from the script's start.
    static void count_sites_from(Value& value, int start) {
        if (value.is_array()) {
            for (Value& entry : value.as_array()) {
                count_sites_from(entry, start);
            }
        } else if (value.is_object()) {
            for (auto& [key, entry] : value.as_object()) {
                if (key == "at" && entry.is_int64()) {
                    entry = entry.as_int64() - start;
                } else {
                    count_sites_from(entry, start);
                }
            }
        }
    }

    std::string refusals() const {
        std::string text;
        for (const auto& refusal : log.refusals) {
            text += "\nrefused at " + std::to_string(refusal.at % RomFile::BANK_SIZE % 0x100) +
                    ", code " + std::to_string(refusal.code);
        }
        return text;
    }
};

} // namespace tavrel
