/*
 * Runs the map reader on small scripts written as assembly text and compares what it finds.
 * SmallMaps composes the text into a dump, opens it as a RomFile and sets up a ScriptTranslator
 * for it. Tests of states make a MapDraft from the addresses of a script and its texts and pass it
 * to read_scripts; where maps set each other's states, reach_states_set_elsewhere follows once
 * every draft is read. The tests of holes and doors call dungeon_holes and card_key_doors
 * directly.
 */
#include "game/gen1/importer/world/map_reader.h"

#include "game/gen1/layout/maps.h"
#include "tests/gen1/script_cases.h"

namespace tavrel::Gen1Import {
namespace {

using namespace Gen1Layout;

/// Scripts in machine code, and maps that lead to them.
class SmallMaps {
public:
    explicit SmallMaps(std::string code) {
        // The code has to be placed before compose, which turns the kit into the dump that the
        // RomFile and then the translator are built from.
        scripts_.place("maps", std::move(code), Place::at(RomFile::linear(BANK, START)));
        const ComposedCartridge cartridge = scripts_.kit.compose();
        EXPECT_EQ(cartridge.message, "");
        rom_.emplace(RomFile::from_bytes(cartridge.dump, scripts_.kit.id()));
        translator.emplace(*rom_, scripts_.kit.layout);
    }

    // START is 0x4000, the address at which the Game Boy shows a switchable bank, so the code
    // begins with the first byte of bank 0x30.
    static constexpr int BANK = 0x30, START = RomFile::BANK_SIZE;

    /// Scripts begin with a jump, one behind the other, in front of the words for their texts.
    MapDraft map(int index, int texts_at = START) {
        MapDraft map;
        map.number = index;
        map.bank = BANK;
        // A jump takes three bytes: map 1 begins at START + 3, and the words behind three jumps at
        // START + 9.
        map.script = START + index * 3;
        map.texts_at = texts_at;
        return map;
    }

    const RomFile& rom() const { return *rom_; }
    const LayoutProfile& layout() const { return scripts_.kit.layout; }

    std::optional<ScriptTranslator> translator;

private:
    ScriptCases scripts_;
    // Optional because the RomFile can only be made inside the constructor, after the dump has
    // been composed.
    std::optional<RomFile> rom_;
};

TEST(Gen1MapReader, FollowsStatesThroughMapsAndTexts) {
    // Breaks off in the middle of an instruction; whoever uses it adds the number of the state
    // byte and the closing bracket.
    const std::string run = "call execute_map_script | ld [map_scripts + ";
    // Map 0 keeps its state in byte 5 and map 2 in byte 6. State 0 of map 0 sets 2, which reaches
    // says; nothing sets 1, so nobody stays unreached. State 3, waits, is set only by the script
    // of map 1, and waits in turn sets state 1 of map 2.
    SmallMaps maps(
        "jp first | jp second | jp third |"
        "texts: | word texts.hello, texts.hello, texts.hello, texts.bye |"
        "first: | ld de, states | ld a, [map_scripts + 5] |" +
        run +
        "5], a | ret |"
        "second: | ld a, 3 | ld [map_scripts + 5], a | ret |"
        "states: | word goes_on, nobody, says, waits, 255 |"
        "goes_on: | ld a, 2 | ld [map_scripts + 5], a | ret |"
        "nobody: | ret |"
        "says: | ld a, 4 | ldh [text_id_hram], a | call display_text_id | ret |"
        "waits: | ld a, 1 | ld [map_scripts + 6], a | ret |"
        "third: | ld de, others | ld a, [map_scripts + 6] |" +
        run +
        "6], a | ret |"
        "others: | word last, last, 255 | last: | ret");
    std::vector<MapDraft> drafts = {maps.map(0, SmallMaps::START + 9), maps.map(1), maps.map(2)};
    for (MapDraft& draft : drafts) {
        read_scripts(*maps.translator, draft);
    }
    EXPECT_EQ(drafts[0].state_byte, 5);
    EXPECT_EQ(drafts[0].reached, (std::vector{true, false, true, false}));
    ASSERT_EQ(drafts[0].texts.size(), 4u) << "a state says the last one";
    EXPECT_EQ(text_of(drafts[0].texts[3].row, "text"), "Goodbye.");
    // Needs all drafts read first. It must also carry on from states it has just reached: map 1
    // opens waits on map 0, and only then does the second state of map 2 open.
    reach_states_set_elsewhere(*maps.translator, drafts);
    EXPECT_EQ(drafts[0].reached, (std::vector{true, false, true, true}));
    EXPECT_EQ(drafts[2].reached, (std::vector{true, true}))
        << "by a state that was reached just now";
}

// Nobody on the map speaks this trainer's text, but a script does.
TEST(Gen1MapReader, ATrainersStatesAreReached) {
    SmallMaps maps(
        "jp script | texts: | word trainer |"
        "script: | ld de, states | ld a, [map_scripts + 5] | call execute_map_script |"
        "ld [map_scripts + 5], a | ret |"
        "states: | word says, fights, ends, waits, 255 |"
        "says: | ld a, 1 | ldh [text_id_hram], a | call display_text_id | ret |"
        "fights: | ret | ends: | ret | waits: | ret |"
        "trainer: | byte 8 | ld hl, header | call talk_to_trainer |"
        "header: | byte 3, $40 | word event_flags, texts.hello, texts.hello, texts.bye |"
        "byte 0, 0");
    MapDraft draft = maps.map(0, SmallMaps::START + 3);
    read_scripts(*maps.translator, draft);
    // State 0 shows text 1, which calls talk_to_trainer. No instruction here stores 1 or 2, so
    // fights and ends count as reached through that call alone; nothing leads to waits.
    EXPECT_EQ(draft.reached, (std::vector{true, true, true, false}));
}

// Behind the second row lies code.
TEST(Gen1MapReader, AMapMaySpeakFromAnotherTable) {
    SmallMaps maps(
        "jp script | own: | word texts.hello, texts.hello, texts.hello |"
        "script: | ld hl, others | ld a, l | ld [cur_map_text_ptr], a | ld de, states |"
        "ld a, [map_scripts + 5] | call execute_map_script | ld [map_scripts + 5], a | ret |"
        "states: | word says, waits, 255 |"
        "says: | ld a, 3 | ldh [text_id_hram], a | call display_text_id | ret | waits: | ret |"
        "others: | word texts.bye, asks |"
        "asks: | byte 8 | ld a, 1 | ld [map_scripts + 5], a | jp text_script_end");
    MapDraft draft = maps.map(0, SmallMaps::START + 3);
    read_scripts(*maps.translator, draft);
    ASSERT_EQ(draft.alternate_texts.size(), 1u);
    const TextRows& texts = draft.alternate_texts.begin()->second;
    // State 0 asks for text 3, but the table at others has only two rows before the code of asks
    // begins, so the reader has to stop there and not read instructions as addresses.
    ASSERT_EQ(texts.size(), 2u);
    EXPECT_EQ(text_of(texts[0].row, "text"), "Goodbye.");
    EXPECT_EQ(draft.reached, (std::vector{true, true})) << "which only the other table's text sets";
}

TEST(Gen1MapReader, AMapsScriptsKnowWhereTheyAre) {
    // The draft has number 0, so the comparison is settled while reading: the early return is
    // dropped, and neither a branch nor a test shows up in the results below.
    const std::string ask = "ld a, [cur_map] | cp 0 | ret nz |";
    SmallMaps maps(
        "jp script | texts: | word asks | script: | ld de, states | ld a, [map_scripts + 5] |"
        "call execute_map_script | ld [map_scripts + 5], a | ret | states: | word says, 255 |"
        "says: |" +
        ask +
        "ld a, 1 | ldh [text_id_hram], a | call display_text_id | ret |"
        "asks: | byte 8 |" +
        ask + "ld hl, texts.hello | ret");
    MapDraft draft = maps.map(0, SmallMaps::START + 3);
    read_scripts(*maps.translator, draft);
    ASSERT_TRUE(draft.states[0]);
    EXPECT_EQ(boost::json::serialize(to_list(*draft.states[0])), R"([{"op":"map_text","text":1}])");
    ASSERT_EQ(draft.texts.size(), 1u);
    EXPECT_EQ(boost::json::serialize(to_list(draft.texts[0].script)),
              R"([{"op":"text","text":"Hello."}])");
}

TEST(Gen1MapReader, FindsWhereOneFalls) {
    // The store to which_dungeon_warp is what marks a routine as one for holes; the last case
    // jumps to a routine without it and finds none. The piece ends with the label cells, so the
    // bytes must follow it directly.
    const std::string fall = "fall: | xor a | ld [which_dungeon_warp], a | ret | cells: |";
    struct Case {
        std::string code;
        const char* holes;
    };
    // Cells are pairs of y and x up to 255. In the second case the routine's answer is compared
    // with the number of the hole, counted from 1: the first cell jumps and keeps 10, the second
    // falls through and gets 11. Without a stored destination it is -1.
    const Case cases[] = {
        {"ld a, 161 | ld [dungeon_warp_destination], a | ld hl, cells | jp fall |" + fall +
             "byte 4, 5, 6, 7, 255",
         R"([{"y":4,"x":5,"destination":161},{"y":6,"x":7,"destination":161}])"},
        {"ld hl, cells | call fall | cp 2 | ld a, 10 | jr nz, other | ld a, 11 |"
         "other: | ld [dungeon_warp_destination], a | ret |" +
             fall + "byte 4, 5, 6, 7, 255",
         R"([{"y":4,"x":5,"destination":10},{"y":6,"x":7,"destination":11}])"},
        {"ld hl, cells | jp fall |" + fall + "byte 4, 5, 255",
         R"([{"y":4,"x":5,"destination":-1}])"},
        {"ld hl, cells | jp elsewhere | elsewhere: | ret | cells: | byte 4, 5, 255", "[]"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.holes);
        SmallMaps maps(c.code);
        EXPECT_EQ(boost::json::serialize(
                      dungeon_holes(maps.rom(), maps.layout(), maps.map(0), SmallMaps::START + 40)),
                  c.holes);
    }
}

TEST(Gen1MapReader, KeepsDoorsThatACardOpens) {
    // Builds a door as the reader leaves it: a branch on a flag whose first side is empty and
    // whose second side replaces a block. The replacement goes in front of whatever inner holds.
    const auto door = [](int flag, NodeList inner) {
        inner.insert(inner.begin(), make_node(NodeOp::REPLACE_BLOCK,
                                              {{Node::X, flag}, {Node::Y, 2}, {Node::BLOCK, 84}}));
        return make_test(NodeOp::BRANCH, {{Node::FLAG, flag}}, {}, std::move(inner));
    };
    // There are two doors either way. Two marked cells match them and both are kept; with three
    // marked cells one door is unaccounted for, and the result is empty rather than partial.
    for (const int cells : {2, 3}) {
        MapDraft map;
        const List marked(static_cast<std::size_t>(cells));
        map.callbacks = {{32,
                          {make_node(NodeOp::CARD_KEY_DOORS, {{Node::CELLS, marked}}), door(7, {}),
                           door(8, {})}}};
        EXPECT_EQ(card_key_doors(map).size(), cells == 2 ? 2u : 0u) << "all of them, or none";
        // card_key_doors changes the map it is given: the marking node is removed even when no
        // doors are returned, which leaves two of the three nodes.
        EXPECT_EQ(map.callbacks[0].nodes.size(), 2u) << "the mark is not for the game";
    }
}

} // namespace
} // namespace tavrel::Gen1Import
