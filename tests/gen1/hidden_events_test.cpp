/*
 * Composes small cartridges whose tables, texts and code lie at known places, and checks what the
 * translator makes of hidden events and of a trainer's header. HiddenPlaces fills a kit with the
 * tables that the tested routines look up; at() then adds one row, composes the cartridge and
 * translates that row for MAP. It places into the kit it holds, so each use takes a new
 * HiddenPlaces. The last test assembles code of its own instead.
 */
#include "game/gen1/translator/hidden_events.h"

#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/translator/map_texts.h"
#include "game/import/text/gen1_text.h"
#include "script_cases.h"

namespace tavrel {
namespace {

// ROW is the first byte of its bank: 0x30 * 0x4000 = 0xC0000.
constexpr int MAP = 7, BANK = 0x30, ROW = BANK * RomFile::BANK_SIZE;

/// A cartridge with all shared texts, each of which says its own name.
struct HiddenPlaces {
    HiddenPlaces() {
        KitBlock pointers;
        // Shared texts count from 1, so entry 0 stays unused. Numbers that TEXT_PREDEFS does not
        // name keep "text", which is what the bench guy's case expects.
        std::vector<std::string> names(Gen1Layout::TEXT_PREDEF_COUNT + 1, "text");
        for (const Gen1Layout::TextPredef& text : Gen1Layout::TEXT_PREDEFS) {
            names[static_cast<std::size_t>(text.first)] = text.name;
        }
        kit.place("header", Bytes(0x50), Place::at(0x100)); // its check values stay off the texts
        // The addresses are added in the order of the numbers, so the table's first row leads to
        // text 1. The underscores become spaces, hence "found hidden item" in the cases below.
        for (std::size_t number = 1; number < names.size(); ++number) {
            const std::string label = "shared." + std::to_string(number);
            std::ranges::replace(names[number], '_', ' ');
            kit.place(label, kit.text(names[number]), Place::in_bank(0));
            pointers.add_address(label);
        }
        kit.place("@text_predefs", std::move(pointers), Place::in_bank(0));
        // One byte is enough to give a routine an address of its own, by which a row can name it.
        for (const std::string_view routine : Gen1Layout::HIDDEN_TABLE_ROUTINES) {
            kit.place("@" + std::string(routine), Bytes(1));
        }
        kit.place("@start_slot_machine", Bytes(1));
        kit.place("@slots_text", kit.text("Play?"));
        // Rows are map, y and x, and 255 ends the table. The row for MAP is the second, so it
        // counts as 1, which the item's case shows as "hidden": 1.
        kit.place("@hidden_item_coords", Bytes{3, 9, 9, MAP, 5, 6, 255});
        // Here MAP has the first row, so the coins' flag is the base of their flags itself, 376.
        kit.place("@hidden_coin_coords", Bytes{MAP, 5, 6, 255});
        // Pairs of a map and a mask: 4 is bit 2, so the statue asks for badge 2.
        kit.place("@map_badge_flags", Bytes{1, 1, MAP, 4, 255});
        // The row for MAP holds facing 8 and shared text 3.
        kit.place("@bench_guy_texts", Bytes{MAP, 8, 3, 255});
        kit.place("@gym_trash_cans", Bytes(400));
    }

    /// What lies at y 5, x 6.
    Record at(const char* routine, int argument) {
        // A row is y, x, an argument of one byte and the far address of its routine.
        KitBlock row(Bytes{5, 6, static_cast<std::uint8_t>(argument)});
        row.add_far(routine);
        kit.place("row", std::move(row), Place::at(ROW));
        const ComposedCartridge cartridge = kit.compose();
        // An ASSERT needs a function that returns nothing, so this can only be an EXPECT.
        EXPECT_EQ(cartridge.message, "");
        const RomFile rom = RomFile::from_bytes(cartridge.dump, "tarsel");
        ScriptTranslator translator(rom, kit.layout);
        // Turned into a record here, while the ROM and the translator still exist.
        return Gen1Translator::hidden_event(translator, ROW, 2, MAP, {}).to_record();
    }

    Gen1Kit kit{"tarsel"};
};

TEST(HiddenEvents, AreMadeFromTheTablesOfTheirRoutines) {
    struct Case {
        const char* routine;
        int argument;
        const char* event;
    };
    // The coins' argument 59 + 40 is the coin item plus 40, which stands for 20 coins. The item's
    // flag is set only in the "ok" branch, so a full bag leaves the item where it is.
    const Case cases[] = {
        {"@hidden_items", 12,
         R"({"y": 5, "x": 6, "hidden_item": 12, "hidden_item_flag": 265, "script": [
             {"op": "branch", "flag": 265, "engine": true, "then": [], "else": [
              {"op": "name_item", "item": 12, "hidden": 1},
              {"op": "text", "text": "found hidden item", "press": false},
              {"op": "give_item", "item": 12, "count": 1, "hidden": 1,
               "ok": [{"op": "flag", "flag": 265, "engine": true, "set": true},
                      {"op": "sound", "what": "sound", "index": 137, "wait": true},
                      {"op": "sound", "what": "wait", "wait": true}],
               "full": [{"op": "text", "text": "hidden item bag full"}]}]}]})"},
        {"@hidden_coins", 59 + 40,
         R"({"y": 5, "x": 6, "script": [{"op": "has_item", "item": 69, "else": [], "then": [
             {"op": "branch", "flag": 376, "engine": true, "then": [], "else": [
              {"op": "add_coins", "amount": 20},
              {"op": "flag", "flag": 376, "engine": true, "set": true},
              {"op": "has_coins", "coins": 9999, "test": "exactly",
               "then": [{"op": "text", "text": "dropped hidden coins"}],
               "else": [{"op": "text", "text": "found hidden coins"}]}]}]}]})"},
        {"@start_slot_machine", 254,
         R"({"y": 5, "x": 6, "script": [{"op": "text", "text": "slots out to lunch"}]})"},
        {"@gym_statues", 0,
         R"({"y": 5, "x": 6, "script": [{"op": "facing", "facing": 4, "else": [], "then": [
             {"op": "badge", "badge": 2, "then": [{"op": "text", "text": "gym statue badge"}],
              "else": [{"op": "text", "text": "gym statue"}]}]}]})"},
        {"@bench_guy_text", 0,
         R"({"y": 5, "x": 6, "script": [{"op": "facing", "facing": 8, "else": [],
             "then": [{"op": "text", "text": "text"}]}]})"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.routine);
        const Value event = HiddenPlaces().at(c.routine, c.argument);
        // Compared as JSON values, so neither spaces nor the order of keys count.
        EXPECT_EQ(event, boost::json::parse(c.event)) << boost::json::serialize(event);
    }
}

TEST(HiddenEvents, ASlotMachineAsksFromBothSides) {
    const Record event = HiddenPlaces().at("@start_slot_machine", 0);
    const NodeList nodes = nodes_from(list_of(event, "script"));
    ASSERT_EQ(nodes.size(), 1u);
    int machines = 0;
    // The script has a single node at the top; the machines lie in its branches, so the nodes have
    // to be walked. The comparison adds 1 for a machine with lucky index 3 and 0 for another node.
    each_node(nodes, [&](const ScriptNode& node) {
        machines += node.op == NodeOp::SLOT_MACHINE && node.get(Node::LUCKY_INDEX) == 3;
    });
    EXPECT_EQ(machines, 2);
}

TEST(MapTexts, ATrainerHasAHeaderBehindItsText) {
    Gen1Kit kit("tarsel");
    // Names that the assembled code uses but does not define. The third byte of the event flags
    // and bit 3 from the header make event 2 * 8 + 3 = 19, and the header's $40 gives the sight
    // range 4.
    MachineNumbers numbers = {{"talk_to_trainer", kit.layout.talk_to_trainer},
                              {"flag_byte", kit.layout.event_flags + 2}};
    // The header's address is loaded before a jump to the call, so the search for the operand has
    // to follow the jr and not read straight on.
    const MachineCode code = assemble_machine_code(
        "trainer",
        read_lines("byte 8\nld hl, header\njr talk\nnop\ntalk:\ncall talk_to_trainer\n"
                   "header:\nbyte 3, $40\nword flag_byte, texts.before, texts.after, "
                   "texts.end\nbyte 0, 0\n"),
        numbers);
    ASSERT_EQ(code.message, "");
    kit.place("trainer", code.block, Place::at(ROW));
    // The header holds words without a bank, so the texts must lie in the same bank as the code.
    kit.place("texts.before", kit.text("Fight me!"), Place::in_bank(BANK));
    kit.place("texts.end", kit.text("I lost."), Place::in_bank(BANK));
    Bytes after = kit.text("Again?"); // and then code, which sets event 0
    // Replaces the text's own last byte, so that reading goes on to the 8 and the code behind it.
    after.back() = Gen1Text::TERMINATOR;
    // The code loads hl with $D747, sets bit 0 there and returns; the translator has to give this
    // as flag 0 in "after_script".
    after.insert(after.end(), {8, 0x21, 0x47, 0xD7, 0xCB, 0xC6, 0xC9});
    kit.place("texts.after", after, Place::in_bank(BANK));
    const ComposedCartridge cartridge = kit.compose();
    ASSERT_EQ(cartridge.message, "");
    const RomFile rom = RomFile::from_bytes(cartridge.dump, "tarsel");
    ScriptTranslator translator(rom, kit.layout);
    const int header = Gen1Translator::routine_operand(rom, BANK, ROW, kit.layout.talk_to_trainer);
    // A place at or before the code's start cannot be the header, so nothing is read from it.
    ASSERT_GT(header, ROW);
    const Value read = Gen1Translator::trainer_header(translator, BANK, header).to_record();
    EXPECT_EQ(read, boost::json::parse(R"({"event_flag": 19, "sight_range": 4,
        "before": "Fight me!", "after": "Again?", "end": "I lost.",
        "after_script": [{"op": "text", "text": "Again?"},
                         {"op": "flag", "flag": 0, "set": true}]})"))
        << boost::json::serialize(read);
}

} // namespace
} // namespace tavrel
