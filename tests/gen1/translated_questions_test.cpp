/*
 * Feeds short assembly scripts, their steps parted by bars, to a translator and holds the event
 * nodes it gives against JSON. The scripts ask something of a byte in memory and often change,
 * reload or copy it before a jump looks at the answer. An answer that has to outlive such a change
 * is expected as a flag_test node with a numbered snapshot, which a later branch names. Where the
 * answer is settled beforehand the question vanishes and one arm is left; some cases expect the
 * word refused instead of nodes.
 */
#include "script_cases.h"

namespace tavrel {
namespace {

const std::string HELLO = "ld hl, texts.hello | call print_text |";
const std::string SAYS_HELLO = R"([{"op": "text", "text": "Hello."}])";

/// Scripts that say hello when a condition holds: `asks` ends where the code jumps to "no" if not.
ScriptCase greets(const char* asks, const std::string& node, bool then = true) {
    const std::string hello = SAYS_HELLO, silent = "[]";
    // The greeting runs on into no:, whose ret serves both ways. The bytes behind it are a list of
    // two cells, y before x, with 255 as its end, for questions that load cells. The node comes
    // without its outer braces, which are added here; if it holds a closing and an opening brace
    // inside, it becomes two nodes, and then and else fall to the second.
    return {asks, std::string(asks) + "|" + HELLO + "no: | ret | cells: | byte 5, 7, 6, 7, 255",
            "[{" + node + R"(, "then": )" + (then ? hello : silent) + R"(, "else": )" +
                (then ? silent : hello) + "}]"};
}

// The jump, ret nz, comes after the store but depends on flags from before it. With facing 8, cp 8
// sets the zero flag, the first such row makes the byte 4, and the player must still be greeted;
// asking after the store would give the other answer. Hence the order flag_test, store, branch on
// snapshot 0.
TEST(TranslatedQuestions, KeepTheirAnswerWhenTheByteIsStored) {
    struct Case {
        // The stores are built of ld and set, which leave the flags alone; an and or a cp among
        // them would replace the answer that ret nz waits for.
        const char *asks, *stores;
        const char *question, *stored; ///< the nodes of both
        // False where the question holds on a clear zero flag, as after bit 7 or and a: ret nz
        // then leaves, and the greeting belongs to the else arm.
        bool equal = true;             ///< hello is for those of whom the question holds
    };
    // The at of set_starter is the offset of the storing instruction: ld a, [rival_starter] takes
    // 3 bytes, cp 177 and ld a, 177 take 2 each, so the store begins at 7. The last row gets its
    // answer in c, and its and a sets the zero flag when the event flag is clear, so its equal is
    // false.
    const Case cases[] = {
        {"ld hl, misc_flags | bit 7, [hl]", "set 7, [hl]",
         R"("op": "volatile_test", "name": "pushed_boulder")",
         R"("op": "volatile", "name": "pushed_boulder", "set": true)", false},
        {"ld a, [facing_direction] | cp 8", "ld a, 4 | ld [facing_direction], a",
         R"("op": "facing", "facing": 8)", R"("op": "player_facing", "facing": 4)"},
        {"ld a, [facing_direction] | cp 8", "ld a, 8 | ld [player_moving_direction], a",
         R"("op": "facing", "facing": 8)", R"("op": "player_facing", "facing": 4)"},
        {"ld a, [walk_bike_surf_state] | and a", "ld a, 1 | ld [walk_bike_surf_state], a",
         R"("op": "riding")", R"("op": "set_riding", "mode": 1)", false},
        {"ld a, [opponent_after_wrong_answer] | cp 3",
         "ld a, 3 | ld [opponent_after_wrong_answer], a",
         R"("op": "scratch_test", "address": $opponent_after_wrong_answer, "value": 3)",
         R"("op": "scratch", "address": $opponent_after_wrong_answer, "value": 3)"},
        {"ld a, [rival_starter] | cp 177", "ld a, 177 | ld [rival_starter], a",
         R"("op": "starter", "who": "rival", "value": 177)",
         R"("op": "set_starter", "who": "rival", "value": 177, "at": 7)"},
        {"ld a, [player_x] | bit 0, a", "ld a, 6 | ld [player_x], a",
         R"("op": "player_coord", "axis": 1, "value": 0, "test": "bit")",
         R"("op": "set_player_coord", "axis": 1, "value": 6)", false},
        {"ld a, [trainer_header_flag_bit] | ld c, a | ld b, 2 | ld hl, event_flags | xor a |"
         "call predef | ld a, c | and a",
         "ld hl, event_flags | set 1, [hl]",
         R"("op": "branch", "flag": 0, "index_source": $trainer_header_flag_bit,
            "index_offset": 0)",
         R"("op": "flag", "flag": 1, "set": true)", false},
    };
    std::vector<ScriptCase> scripts;
    for (const Case& c : cases) {
        const std::string arms = c.equal ? R"("then": )" + SAYS_HELLO + R"(, "else": [])"
                                         : R"("then": [], "else": )" + SAYS_HELLO;
        scripts.push_back(
            {c.asks, std::string(c.asks) + "|" + c.stores + "| ret nz |" + HELLO + "ret",
             R"([{"op": "flag_test", "snapshot": 0, "question": [{)" + std::string(c.question) +
                 "}]}, {" + c.stored + R"(}, {"op": "branch", "snapshot": 0, )" + arms + "}]"});
    }
    ScriptCases all;
    all.add_predefined({"@flag_action"});
    all.expect(scripts);
}

// The answer may wait in the flags, in a register or on the stack. A snapshot is expected where
// something in between could change what was asked about. Asking for item 6 changes nothing about
// item 5, so that case has a plain has_item. The last case compares an old copy of player_x only
// after the place has changed, and is refused.
TEST(TranslatedQuestions, KeepTheirAnswerWhereverItLies) {
    // The outer array is left open; UNLESS_KEPT closes it after the nodes that a case puts between
    // the two.
    const std::string HAS_FIVE = R"([{"op": "flag_test", "snapshot": 0, "question": [
        {"op": "has_item", "item": 5}]})";
    // The then arm is empty because the scripts that use this leave by ret nz when the kept answer
    // is yes.
    const std::string UNLESS_KEPT =
        R"({"op": "branch", "snapshot": 0, "then": [], "else": )" + SAYS_HELLO + "}]";
    // A screen row has 20 tiles, so tile_map + 21 is y 1, x 1, as entries_at says; b and c are the
    // height and width of the box.
    const std::string MENU =
        "ld hl, tile_map | ld b, 4 | ld c, 7 | call text_box_border | ld hl, tile_map + 21 |"
        "ld de, menus.rows | call place_string | call handle_menu_input |";
    const std::string MENU_NODE = R"({"op": "menu", "entries_at": {"y": 1, "x": 1},
        "box": {"y": 0, "x": 0, "width": 7, "height": 4}, "entries": ["TEA", "CAKE"],
        "labels": []})";
    // One cp answers two questions: for player_y and 5, snapshot 0 is the zero flag (exactly) and
    // snapshot 1 the carry flag (below), so 3 leaves by ret c, 5 by ret z, and 6 is greeted. After
    // inc a the zero flag tells whether the byte was 255, but the later cp 3 is about the byte
    // just stored: 2 becomes 3 and is greeted. A price is three bytes of two decimal digits each,
    // here 00, 05, 00 for 500.
    const ScriptCase cases[] = {
        {"a routine's answer about a flag that is set before anybody looks",
         "ld hl, event_flags | ld b, 2 | ld c, 3 | xor a | call predef | set 3, [hl] | ld a, c |"
         "and a | ret nz |" +
             HELLO + "ret",
         R"([{"op": "flag_test", "snapshot": 0, "flag": 3, "engine": false},
             {"op": "flag", "flag": 3, "set": true},
             {"op": "branch", "snapshot": 0, "then": [], "else": )" +
             SAYS_HELLO + "}]"},
        {"a comparison answers both flags",
         "ld a, [player_y] | cp 5 | ld a, 6 | ld [player_y], a | ret c | ret z |" + HELLO + "ret",
         R"([{"op": "flag_test", "snapshot": 0, "question": [
              {"op": "player_coord", "axis": 0, "value": 5, "test": "exactly"}]},
             {"op": "flag_test", "snapshot": 1, "question": [
              {"op": "player_coord", "axis": 0, "value": 5, "test": "below"}]},
             {"op": "set_player_coord", "axis": 0, "value": 6},
             {"op": "branch", "snapshot": 1, "then": [], "else": [
              {"op": "branch", "snapshot": 0, "then": [], "else": )" +
             SAYS_HELLO + "}]}]"},
        {"where he stood for another script",
         "ld a, [saved_coord_index] | cp 1 | ld a, 2 | ld [saved_coord_index], a | ret nz |" +
             HELLO + "ret",
         R"([{"op": "flag_test", "snapshot": 0, "question": [
              {"op": "saved_coord_index", "index": 1, "test": "exactly"}]},
             {"op": "flag_test", "snapshot": 1, "question": [
              {"op": "saved_coord_index", "index": 1, "test": "below"}]},
             {"op": "save_coord_index", "value": 2},
             {"op": "branch", "snapshot": 0, "then": )" +
             SAYS_HELLO + R"(, "else": []}])"},
        {"a text of the map may change anything",
         "ld hl, event_flags | bit 3, [hl] | push af | ld a, 4 | ldh [text_id_hram], a |"
         "call display_text_id | pop af | ret nz |" +
             HELLO + "ret",
         R"([{"op": "flag_test", "snapshot": 0, "flag": 3, "engine": false},
             {"op": "map_text", "text": 4},
             {"op": "branch", "snapshot": 0, "then": [], "else": )" +
             SAYS_HELLO + "}]"},
        {"a number that counts on from itself is what the byte holds by now",
         "ld a, [opponent_after_wrong_answer] | inc a | ld [opponent_after_wrong_answer], a |"
         "cp 3 | ret nz |" +
             HELLO + "ret",
         R"([{"op": "flag_test", "snapshot": 0, "question": [
              {"op": "scratch_test", "address": $opponent_after_wrong_answer, "value": 255}]},
             {"op": "scratch", "address": $opponent_after_wrong_answer,
              "from": $opponent_after_wrong_answer, "offset": 1},
             {"op": "scratch_test", "address": $opponent_after_wrong_answer, "value": 3,
              "then": )" +
             SAYS_HELLO + R"(, "else": []}])"},
        {"whether he had one before he is given it",
         "ld b, 5 | call is_item_in_bag | push af | ld bc, $0501 | call give_item | pop af |"
         "ret nz |" +
             HELLO + "ret",
         HAS_FIVE + R"(, {"op": "give_item", "item": 5, "count": 1, "at": 9}, )" + UNLESS_KEPT},
        {"how many he had, before one is taken",
         "ld b, 5 | ld a, 1 | call predef | push bc | ld a, 5 | ld [item_to_remove], a |"
         "ld b, remove_item_bank | ld hl, remove_item | call bankswitch | pop bc | ld a, b | and a "
         "|"
         "ret nz |" +
             HELLO + "ret",
         HAS_FIVE + R"(, {"op": "take_item", "item": 5}, )" + UNLESS_KEPT},
        {"a routine's answer, when it was asked for something else since",
         "ld b, 5 | ld a, 1 | call predef | push bc | ld b, 6 | ld a, 1 | call predef | pop bc |"
         "ld a, b | and a | ret nz |" +
             HELLO + "ret",
         R"([{"op": "has_item", "item": 5, "then": [], "else": )" + SAYS_HELLO + "}]"},
        {"whether he could pay, before he does",
         "xor a | ldh [money_hram], a | ldh [money_hram + 2], a | ld a, 5 |"
         "ldh [money_hram + 1], a | call has_enough_money | push af | ld hl, money_hram + 2 |"
         "ld de, player_money + 2 | ld c, 3 | ld a, 2 | call predef | pop af | ret c |" +
             HELLO + "ret",
         R"([{"op": "flag_test", "snapshot": 0, "question": [{"op": "has_money", "price": 500}]},
             {"op": "spend_money", "amount": 500, "at": 23},
             {"op": "branch", "snapshot": 0, "then": )" +
             SAYS_HELLO + R"(, "else": []}])"},
        {"code behind a printed text may change anything, too",
         "ld b, 5 | call is_item_in_bag | push af | ld hl, gives | call print_text | pop af |"
         "ret nz |" +
             HELLO +
             "ret | gives: | byte 8 | ld a, [event_flags] | bit 0, a | ret z | ld bc, $0501 |"
             "call give_item | ret",
         HAS_FIVE + R"(, {"op": "branch", "flag": 0, "then": [
              {"op": "give_item", "item": 5, "count": 1, "at": 31}], "else": []}, )" +
             UNLESS_KEPT},
        {"a flag that the leaving ship sets",
         "ld hl, event_flags | bit 3, [hl] | push af | call @ss_caledra_leaves | pop af | ret nz "
         "|" +
             HELLO + "ret | @ss_caledra_leaves: | set 3, [hl] | ret",
         R"([{"op": "flag_test", "snapshot": 0, "flag": 3, "engine": false},
             {"op": "flag", "flag": 3, "set": true}, {"op": "ss_caledra_leaves"}, )" +
             UNLESS_KEPT},
        {"the row of a menu that is not the last one",
         MENU + "bit 1, a | push af |" + MENU + "pop af | ret nz |" + HELLO + "ret",
         "[" + MENU_NODE +
             R"(, {"op": "flag_test", "snapshot": 0, "question": [{"op": "menu_cancel"}]}, )" +
             MENU_NODE + "," + UNLESS_KEPT},
        {"a copy of a place that the player has left",
         "ld a, [player_x] | ld b, a | ld a, 6 | ld [player_x], a | ld a, b | cp 5 | ret nz |" +
             HELLO + "ret",
         "refused"},
    };
    ScriptCases all;
    all.kit.place("menus.rows", all.kit.rows("TEA\nCAKE"), Place::in_bank(0));
    // The order gives the number that scripts load into a before call predef: 0, by xor a, for
    // @flag_action, 1 for @get_item_quantity, 2 for @sub_bcd. A name put in front would shift
    // them.
    all.add_predefined({"@flag_action", "@get_item_quantity", "@sub_bcd"});
    all.expect(cases);
}

// Once ret z has left for one value, the rest of the script knows that the byte does not hold it,
// so the second question about the player's starter yields no node. This knowledge belongs to one
// byte and ends with a store to it, after which the question is expected again. In the last case
// ret z comes after the store but answers for the facing before it, so the new facing has to be
// asked for afresh.
TEST(TranslatedQuestions, WhatIsKnownOfOneSaysNothingOfTheOther) {
    const std::string ask_player = "ld a, [player_starter] | cp 176 |",
                      ask_rival = "ld a, [rival_starter] | cp 176 |",
                      ask_facing = "ld a, [facing_direction] | cp 4 |";
    // Nodes broken off before their else arm; then is empty because ret z leaves on a match. hello
    // completes the innermost node, and the case closes those around it.
    const std::string player = R"({"op": "starter", "who": "player", "value": 176, "then": [], )",
                      rival = R"({"op": "starter", "who": "rival", "value": 176, "then": [], )",
                      facing = R"({"op": "facing", "facing": 4, "then": [], )",
                      hello = R"("else": )" + SAYS_HELLO + "}";
    const ScriptCase cases[] = {
        {"the rival may have what the player has not",
         ask_player + "ret z |" + ask_rival + "ret z |" + ask_player + "ret z |" + HELLO + "ret",
         "[" + player + R"("else": [)" + rival + hello + "]}]"},
        {"the player chooses again",
         ask_player + "ret z | ld a, 177 | ld [player_starter], a |" + ask_player + "ret z |" +
             HELLO + "ret",
         "[" + player +
             R"("else": [{"op": "set_starter", "who": "player", "value": 177, "at": 8},)" + player +
             hello + "]}]"},
        {"he turns round",
         ask_facing + "ret z | ld a, 4 | ld [facing_direction], a |" + ask_facing + "ret z |" +
             HELLO + "ret",
         "[" + facing + R"("else": [{"op": "player_facing", "facing": 4},)" + facing + hello +
             "]}]"},
        {"a question from before the turn teaches nothing",
         ask_facing + "ld a, 4 | ld [facing_direction], a | ret z |" + ask_facing + "ret z |" +
             HELLO + "ret",
         R"([{"op": "flag_test", "snapshot": 0, "question": [{"op": "facing", "facing": 4}]},
             {"op": "player_facing", "facing": 4},
             {"op": "branch", "snapshot": 0, "then": [], "else": [)" +
             facing + hello + "]}]"},
    };
    ScriptCases().expect(cases);
}

// A number that the script has stored, or that a hidden event brings as its argument, settles a
// comparison during translation: 2 passes cp 2 and ret nz and leaves the bare greeting, 1 leaves
// an empty array. It stops counting when something else may have written the byte. After
// display_text_id, sprite_index_wram stands for whoever talks; after display_party_menu the 84
// stored before proves nothing, and the comparison is refused.
TEST(TranslatedQuestions, ANumberThatTheScriptHasSetIsCompared) {
    const std::string greet = HELLO + "ret",
                      look = "ld a, [sprite_index_wram] | cp 2 | ret nz |" + greet,
                      argument = "ld a, [which_trade] | cp 2 | ret nz |" + greet,
                      look_up = "ld hl, cells | call player_coords_in_array | ret nc |",
                      cells = "| cells: | byte 4, 5, 255";
    // The script compares with sprite 2, which is object 1: object numbers are one less than
    // sprite numbers.
    const std::string talking =
        R"({"op": "talking_to", "object": 1, "then": )" + SAYS_HELLO + R"(, "else": []})";
    // player_coords_in_array leaves the place of the matched cell in which_trade, so the hidden
    // argument 2 must not answer cp 2 there, and a coord_index question is expected. Storing 2 in
    // which_trade settles the comparison again, but the scratch node stays, since the byte does
    // change.
    const ScriptCase cases[] = {
        {"the second lever", "ld a, 2 | ld [sprite_index_wram], a |" + look, SAYS_HELLO},
        {"the first one", "ld a, 1 | ld [sprite_index_wram], a |" + look, "[]"},
        {"whoever has just spoken",
         "ld a, 2 | ld [sprite_index_wram], a | ld a, 4 | ldh [text_id_hram], a |"
         "call display_text_id |" +
             look,
         R"([{"op": "map_text", "text": 4}, )" + talking + "]"},
        {"whoever the player talks to",
         "ld a, 2 | ld [sprite_index_wram], a | ldh a, [text_id_hram] |"
         "ld [sprite_index_wram], a |" +
             look,
         "[" + talking + "]"},
        {"a hidden event asks for its argument", argument, SAYS_HELLO, {.hidden_argument = 2}},
        {"which is another one", argument, "[]", {.hidden_argument = 1}},
        {"or whether there is one",
         "ld a, [which_trade] | and a | ret nz |" + greet,
         SAYS_HELLO,
         {.hidden_argument = 0}},
        {"or hands it on, though it names no item",
         "ld a, [which_trade] | ld [item_to_remove], a |" + greet,
         SAYS_HELLO,
         {.hidden_argument = 0}},
        {"or for a bit of it",
         "ld a, [which_trade] | rrca | ret c |" + greet,
         "[]",
         {.hidden_argument = 1}},
        {"or keeps it",
         "ld a, [which_trade] | ld [saved_coord_index], a | ret",
         R"([{"op": "save_coord_index", "value": 1}])",
         {.hidden_argument = 1}},
        {"a cell's place in a list is no argument",
         look_up + argument + cells,
         R"([{"op": "player_in_array", "cells": [{"y": 4, "x": 5}], "else": [], "then": [
              {"op": "coord_index", "index": 2, "test": "exactly", "then": )" +
             SAYS_HELLO + R"(, "else": []}]}])",
         {.hidden_argument = 2}},
        {"until another number takes its place",
         look_up + "ld a, 2 | ld [which_trade], a |" + argument + cells,
         R"([{"op": "player_in_array", "cells": [{"y": 4, "x": 5}], "else": [], "then": [
              {"op": "scratch", "address": $which_trade, "value": 2},
              {"op": "text", "text": "Hello."}]}])"},
        {"a creature that was chosen from the party",
         "ld a, 84 | ld [cur_party_species], a | call display_party_menu |"
         "ld a, [cur_party_species] | cp 84 | ret nz |" +
             greet,
         "refused"},
    };
    ScriptCases().expect(cases);
}

// A byte of event_flags holds eight flags, and a is a copy of it from one moment. A new load
// replaces an earlier mask, so and 3, a reload and and a ask for flags 0 to 7. After set 1, [hl]
// the copy is still right about flag 0, so and 1 is translated. Asking the old copy for bit 1
// after that flag was written is refused.
TEST(TranslatedQuestions, FlagsAreThoseThatAHoldsByNow) {
    const std::string flags = "ld a, [event_flags] |", hello = "| ret z |" + HELLO + "ret";
    // The parameter hides the outer string of the same name: here it is the JSON that picks the
    // flags, not assembly. flag and either together ask whether at least one is set, so an empty
    // either leaves a single flag.
    const auto branch = [](const std::string& flags) {
        return R"({"op": "branch", )" + flags + R"(, "then": )" + SAYS_HELLO + R"(, "else": []})";
    };
    // In the second case and 3 keeps bits 0 and 1, and cp 1 matches flag 0 set with flag 1 clear,
    // which flag, all and clear spell out. ret z leaves on that match, so the greeting is in the
    // else arm.
    const ScriptCase cases[] = {
        {"all of them, though some were asked for before",
         flags + "and 3 |" + flags + "and a" + hello,
         "[" + branch(R"("flag": 0, "either": [1, 2, 3, 4, 5, 6, 7])") + "]"},
        {"a pattern of the rest", flags + "and 12 |" + flags + "and 3 | cp 1" + hello,
         R"([{"op": "branch", "flag": 0, "all": [], "clear": [1], "then": [], "else": )" +
             SAYS_HELLO + "}]"},
        {"one that is left, while another changes",
         flags + "ld hl, event_flags | set 1, [hl] | and 1" + hello,
         R"([{"op": "flag", "flag": 1, "set": true}, )" + branch(R"("flag": 0, "either": [])") +
             "]"},
        {"one that has changed in a copy",
         flags + "ld b, a | push bc | or 2 | ld [event_flags], a | pop bc | ld a, b | bit 1, a" +
             hello,
         "refused"},
        {"a number in the code changes it as well",
         flags + "ld hl, event_flags | ld [hl], 0 | bit 1, a" + hello, "refused"},
    };
    ScriptCases().expect(cases);
}

// Follows single bits and both flags through arithmetic. rrca moves bit 0 into the carry flag and
// add a, a moves bit 7, so doing it twice reaches flag 1 or flag 6. inc, dec and bit keep the
// carry flag, and an answer lying there survives them; inc and dec rewrite the zero flag, so a cp
// from before is lost. Once rotated, event flags are no longer in their places, and testing bit 7
// or writing the byte back is refused.
TEST(TranslatedQuestions, PartsOfAByteAndTheCarryFlag) {
    // The cells are those that greets places behind its script. look_up closes its own node and
    // opens the next, and is expected where the script goes on to read the cell's place from
    // which_trade.
    const std::string cells = R"("cells": [{"y": 5, "x": 7}, {"y": 6, "x": 7}])",
                      in_list = R"("op": "player_in_array", )" + cells,
                      look_up = R"("op": "coord_lookup", )" + cells + "}, {";
    // Sums are carried back to the byte: after dec a, cp 1 holds when saved_coord_index was 2. and
    // 7 on the badges keeps value and mask, 7 and 7 for all three, 0 and 7 for none, while and 4
    // leaves one bit and becomes a flag. Known numbers are settled: 4 against cp 5 sets the carry
    // flag, so ret nc does not leave and the greeting follows; 5 does not set it, and the array is
    // empty. rrca clears the zero flag, so ret z behind it never leaves.
    const ScriptCase cases[] = {
        greets("ld a, [obtained_badges] | and 7 | cp 7 | jr nz, no",
               R"("op": "badges_byte", "value": 7, "mask": 7)"),
        greets("ld a, [obtained_badges] | and 7 | jr nz, no",
               R"("op": "badges_byte", "value": 0, "mask": 7)"),
        greets("ld a, [obtained_badges] | and 4 | jr z, no",
               R"("op": "branch", "flag": 37, "engine": true)"),
        greets("ld a, [player_y] | and a | jr nz, no",
               R"("op": "player_coord", "axis": 0, "value": 0, "test": "exactly")"),
        greets("ld a, [player_x] | rrca | jr nc, no",
               R"("op": "player_coord", "axis": 1, "value": 0, "test": "bit")"),
        greets("ld a, [player_x] | add a, a | jr nc, no",
               R"("op": "player_coord", "axis": 1, "value": 7, "test": "bit")"),
        greets("ld hl, cells | call player_coords_in_array | ld a, [which_trade] | dec a |"
               "jr nc, no",
               look_up + in_list),
        greets(
            "ld hl, cells | call player_coords_in_array | ld a, [which_trade] | cp 2 | jr nz, no",
            look_up + R"("op": "coord_index", "index": 2, "test": "exactly")"),
        greets("ld hl, cells | call player_coords_in_array | ld b, 2 | dec b | inc h | jr nc, no",
               in_list),
        {"a zero flag that counting has changed",
         "ld a, [player_x] | cp 5 | ld hl, cells | inc h | dec b | jr z, no |" + HELLO +
             "no: | ret | cells: | byte 0",
         "refused"},
        greets("ld hl, cells | call player_coords_in_array | ld hl, event_flags | bit 1, [hl] |"
               "jr nc, no",
               in_list),
        {"a rotation never gives zero", "ld a, [player_x] | rrca | ret z |" + HELLO + "ret",
         SAYS_HELLO},
        greets("ld a, [event_flags] | rrca | rrca | jr nc, no", R"("op": "branch", "flag": 1)"),
        greets("ld a, [event_flags] | add a, a | add a, a | jr nc, no",
               R"("op": "branch", "flag": 6)"),
        {"bits that a rotation has moved", "ld a, [event_flags] | rrca | bit 7, a | ret z | ret",
         "refused"},
        {"nor are they written back", "ld a, [event_flags] | add a, a | ld [event_flags], a | ret",
         "refused"},
        {"a known number turns", "ld a, 2 | rrca | ld [map_scripts + 17], a | ret",
         R"([{"op": "set_map_script", "byte": 17, "value": 1}])"},
        greets("ld a, [obtained_badges] | ld b, a | ld a, 3 | and b | jr nz, no",
               R"("op": "badges_byte", "value": 0, "mask": 3)"),
        greets("ld a, [walk_bike_surf_state] | ld b, a | ld a, 1 | and b | jr z, no",
               R"("op": "riding")"),
        {"a bit that a facing never has",
         "ld a, [facing_direction] | ld b, a | ld a, 1 | and b | ret nz |" + HELLO + "ret",
         SAYS_HELLO},
        {"what two bytes have in common",
         "ld a, [player_x] | ld b, a | ld a, [player_y] | and b | ret z | ret", "refused"},
        greets("ld a, [saved_coord_index] | dec a | cp 1 | jr nz, no",
               R"("op": "saved_coord_index", "index": 2, "test": "exactly")"),
        greets("ld a, [saved_coord_index] | inc a | dec a | jr nz, no",
               R"("op": "saved_coord_index", "index": 0, "test": "exactly")"),
        {"a state is not the one before it",
         "ld a, [saved_coord_index] | inc a | ld [map_scripts + 17], a | ret", "refused"},
        {"an AND leaves nothing in the carry flag",
         "ld a, [player_x] | and a | ret c |" + HELLO + "ret", SAYS_HELLO},
        {"a known number may be too small", "ld a, 4 | cp 5 | ret nc |" + HELLO + "ret",
         SAYS_HELLO},
        {"or large enough", "ld a, 5 | cp 5 | ret nc |" + HELLO + "ret", "[]"},
    };
    ScriptCases().expect(cases);
}

} // namespace
} // namespace tavrel
