/*
 * Translates the texts and scripts of each map in the composed country and fails on anything the
 * translator does not understand. The test adds a table with one row of pointers per map;
 * MapReading follows a row and gathers the translated nodes of that map in one list. The test then
 * searches the list for unknown nodes and counts gifts and battles, while refusals from all maps
 * collect in one log that is reported at the end.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen1/world/first_country.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/translator/map_texts.h"
#include "game/gen1/translator/translator.h"
#include "game/import/text/gen1_text.h"

namespace tavrel {
namespace {

/// Everything that happens on one map, read as the import reads it.
class MapReading {
public:
    // A row holds two far pointers of three bytes each, bank first: the texts at +0 and the script
    // at +3. The bank at +3 is not read, so both must lie in the same bank. texts_ becomes an
    // offset into the dump, while script_ stays an address within the bank, as translate() takes
    // it.
    MapReading(ScriptTranslator& translator, int row) : translator_(translator) {
        const RomFile& rom = translator.rom;
        bank_ = rom.u8(row);
        texts_ = Gen1Layout::banked(bank_, rom.u16le(row + 1));
        script_ = rom.u16le(row + 4);
    }

    void read_texts(int count) {
        const RomFile& rom = translator_.rom;
        for (int number = 1; number <= count; ++number) {
            translator_.label("text " + std::to_string(number));
            // Texts are numbered from 1 and their pointers take two bytes, so text 3 has its
            // pointer at texts_ + 4.
            const int text = Gen1Layout::banked(bank_, rom.u16le(texts_ + (number - 1) * 2));
            const int header = Gen1Translator::routine_operand(rom, bank_, text,
                                                               translator_.layout.talk_to_trainer);
            // A negative operand means that the text does not start a trainer's talk. A trainer's
            // words come from the header instead, so there is no stream to decode and the loop
            // moves on.
            if (header >= 0) {
                const auto trainer = Gen1Translator::trainer_header(translator_, bank_, header);
                EXPECT_NE(trainer.before.words, "");
                EXPECT_NE(trainer.end.words, "");
                add(trainer.after.script);
                continue;
            }
            const DecodedText read = Gen1Text::decode_stream(rom, text);
            // A stream that breaks off because a script begins is no failure; that script is
            // translated next, from the byte where decoding stopped.
            EXPECT_TRUE(read.ok || read.reason == "text_script") << number << read.reason;
            if (read.stop) {
                Gen1Translator::KnownValues known;
                known.map_text = number;
                add(translator_.translate(
                    bank_, Gen1Layout::address_of(static_cast<int>(read.bytes)), known));
            }
        }
    }

    void read_script() {
        // The script is translated once under each mask and both results are kept, so a gift or
        // battle found in both passes counts twice.
        for (const int mask : {0, 32}) {
            translator_.label("map script");
            add(translator_.translate(bank_, script_, {}, mask));
        }
        const NodePtr table = find_node(
            nodes, [](const ScriptNode& node) { return node.op == NodeOp::MAP_SCRIPT_TABLE; });
        // ASSERT leaves read_script() but not the test: the nodes gathered so far are still
        // examined.
        ASSERT_TRUE(table);
        const int states = Gen1Layout::banked(bank_, table->get(Node::TABLE));
        // A null pointer ends the table of states. State 2, for example, has its pointer at states
        // + 4.
        for (int state = 0; translator_.rom.u16le(states + state * 2) != 0; ++state) {
            translator_.label("state " + std::to_string(state));
            add(translator_.translate(bank_, translator_.rom.u16le(states + state * 2)));
        }
    }

    NodeList nodes;

private:
    void add(const NodeList& more) { nodes.insert(nodes.end(), more.begin(), more.end()); }

    ScriptTranslator& translator_;
    int bank_, texts_, script_;
};

TEST(Gen1MapScripts, AllOfOurCountryIsTranslated) {
    for (const char* id : {"tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        Gen1Kit kit(id);
        write_gen1(kit);
        const FirstCountry country(kit);
        KitBlock rows;
        for (const FirstMap& map : country.maps()) {
            // The order matters: MapReading expects the texts before the script, and the two far
            // pointers make the six bytes by which row advances below.
            rows.add_far("maps." + map.map.name + ".texts");
            rows.add_far("maps." + map.map.name + ".script");
        }
        constexpr int ROWS = 0x3000;
        kit.place("test.rows", std::move(rows), Place::at(ROWS));
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_EQ(cartridge.message, "");

        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        ScriptTranslator translator(rom, kit.layout);
        ScriptTranslator::WalkLog log;
        translator.log = &log;
        int row = ROWS, gifts = 0, battles = 0;
        for (const FirstMap& map : country.maps()) {
            SCOPED_TRACE(map.map.name);
            translator.label(map.map.number, "");
            MapReading reading(translator, row);
            row += 6;
            reading.read_texts(static_cast<int>(map.texts.size()));
            reading.read_script();
            each_node(reading.nodes, [&](const ScriptNode& node) {
                EXPECT_NE(node.op, NodeOp::UNKNOWN);
                gifts += node.op == NodeOp::GIVE_ITEM;
                battles += node.op == NodeOp::TRAINER_BATTLE;
            });
        }
        // Each refusal carries the map and row that were set through label() before the
        // translation, which is how a failure can be traced to its text or state.
        for (const auto& refusal : log.refusals) {
            ADD_FAILURE() << "map " << refusal.map << ", " << refusal.row << ": code "
                          << refusal.code << " at " << refusal.at;
        }
        EXPECT_GT(gifts, 5);
        EXPECT_GT(battles, 5);
    }
}

} // namespace
} // namespace tavrel
