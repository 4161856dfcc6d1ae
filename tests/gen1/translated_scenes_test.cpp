/*
 * Checks what the script translator makes of small pieces of assembly, written as strings with a
 * bar between one instruction and the next. A ScriptCase pairs a name and such code with the nodes
 * expected for it as JSON, or with "refused", and sometimes with values known beforehand.
 * ScriptCases::expect takes the whole array, and whatever a script refers to, such as a table or a
 * predefined routine, is put in before that call. In the JSON "at" is a byte offset from the start
 * of the script, and a branch on a flag keeps the path for the set flag under "then".
 */
#include "script_cases.h"

namespace tavrel {
namespace {

// The closing bar lets more code follow directly, so a script that ends with one of these texts
// has to add its own "ret".
const std::string HELLO = "ld hl, texts.hello | call print_text |";
const std::string BYE = "ld hl, texts.bye | call print_text |";
// Takes the species from register a, so the code in front has to load a last. There is no bar
// after "ret", hence this can only close a script.
const std::string JOIN =
    "ld [cur_party_species], a | ld a, 5 | ld [cur_enemy_level], a |"
    "call add_party_mon | ret";

TEST(TranslatedScenes, SomebodyWhomOnlyTheGameKnows) {
    // The offsets follow from instruction sizes. In the first case "ld a, 84" fills bytes 0 and 1,
    // so the store to player_starter is at 2; seven more instructions bring the call to 21. The
    // second case has two instructions fewer in front, five bytes in all, and its call is at 16.
    // There player_starter was not written by the script, and the species stored before it counts.
    // Once the script writes an unknown value to player_starter, or reads rival_starter instead,
    // nothing can be given and the script is refused.
    const ScriptCase cases[] = {
        {"the first friend joins, whom this script has named",
         "ld a, 84 | ld [player_starter], a | ld a, 3 | ld [cur_party_species], a |"
         "ld a, [player_starter] |" +
             JOIN,
         R"([{"op": "set_starter", "who": "player", "value": 84, "at": 2},
             {"op": "give_mirelk", "species": 25, "level": 5, "routine": "add_party_mon",
              "at": 21}])"},
        {"or another one before",
         "ld a, 84 | ld [cur_party_species], a | ld a, [player_starter] |" + JOIN,
         R"([{"op": "give_mirelk", "species": 25, "level": 5, "routine": "add_party_mon",
              "at": 16}])"},
        {"but nobody in place of whom only the game knows",
         "ld a, 84 | ld [cur_party_species], a | ld a, [which_trade] | ld [player_starter], a |"
         "ld a, [player_starter] |" +
             JOIN,
         "refused"},
        {"nor of somebody else",
         "ld a, 84 | ld [cur_party_species], a | ld a, [rival_starter] |" + JOIN, "refused"},
        {"the friends are named",
         "ld a, [player_starter] | ld [num_set_bits], a | call get_mon_name |"
         "ld a, [rival_starter] | ld [num_set_bits], a | call get_mon_name | ret",
         R"([{"op": "name_species", "from": "player_starter", "buffer": $name_buffer},
             {"op": "name_species", "from": "rival_starter", "buffer": $name_buffer}])"},
        {"others go without a name, and not with that of somebody else",
         "ld a, [player_x] | ld [num_set_bits], a | call get_mon_name | call get_item_name |" +
             HELLO + "ret",
         R"([{"op": "name_species", "buffer": $name_buffer},
             {"op": "name_species", "buffer": $name_buffer}, {"op": "text", "text": "Hello."}])"},
        {"a guide keeps his number when somebody talks",
         "ld a, 2 | ld [sprite_index_wram], a | ldh a, [text_id_hram] | ld [sprite_index_wram], a |"
         "ld a, 1 | ld [npc_movement_table], a | ret",
         R"([{"op": "npc_movement_script", "table": 1, "object": 1}])"},
        {"an object stays where it stands if nobody knows a better place",
         "ld a, 2 | ld [sprite_index_wram], a | ld a, 12 | ld [sprite_map_y], a |"
         "ld a, [player_x] | ld [sprite_map_x], a | call set_sprite_position |" +
             HELLO + "ret",
         R"([{"op": "text", "text": "Hello."}])"},
        {"whoever talks comes to the player",
         "ld a, [sprite_index_wram] | ldh [text_id_hram], a | swap a | ld [npc_sprite_offset], a |"
         "xor a | call predef | ld a, 1 | call predef | ld de, npc_movement_directions_2 |"
         "call move_sprite | ret",
         R"([{"op": "object_path", "perspective": 0, "y_adjust": 0,
              "object_from": $sprite_index_wram, "object_offset": -1}])"},
        {"a path from elsewhere", "ld a, [player_x] | swap a | ld [npc_sprite_offset], a | ret",
         "refused"},
        {"a number that nobody looks at",
         "ld a, [player_x] | ld b, a | dec b | swap a | ld c, a | ld a, c | or 3 | ld hl, "
         "event_flags | ld l, a |" +
             HELLO + "ret",
         R"([{"op": "text", "text": "Hello."}])"},
        {"the rival's ball, which has its place in a buffer",
         "ld a, 3 | ld [rival_starter_ball], a | ret",
         R"([{"op": "scratch", "address": $rival_starter_ball, "value": 3}])"},
    };
    // One fixture serves all cases of this test, though only some need the table or the predefined
    // routines.
    ScriptCases scripts;
    // Each of the 190 entries is 25, so number 84 in a script comes out as species 25 in
    // give_mirelk, while set_starter keeps the raw 84.
    scripts.kit.place("@dex_order", Bytes(190, 25));
    // The order counts: "call predef" picks the routine by the number in a, so "xor a" reaches the
    // first one and "ld a, 1" the second.
    scripts.add_predefined({"@calc_player_relative", "@find_path_to_player"});
    scripts.expect(cases);
}

TEST(TranslatedScenes, YesOrNoWithoutAnAnswerHere) {
    // Asks without looking at the answer. What becomes of the question depends on the code behind
    // it.
    const std::string ask = "call yes_no_choice |";
    // YES is row 0 of the menu, so after "and a" the zero flag means YES, and a "ret nz" behind
    // this leaves on NO.
    const std::string look = "ld a, [current_menu_item] | and a |";
    // Two nodes without the brackets around them, so that the cases can put others behind. Both
    // arms are empty because nothing in the script depends on the answer.
    const std::string question = R"({"op": "text", "text": "Hello."}, {"op": "choice", "yes": [],
                                     "no": []})";
    const std::string goodbye = R"({"op": "text", "text": "Goodbye."})";
    // A question that nobody looks at still leaves its node where it was asked. If a map text or a
    // printed text comes between asking and looking, the look becomes a second choice with
    // "answered", which does not ask the player again. After two questions the look belongs to the
    // later one: the first keeps empty arms and the second gets the goodbye under "yes".
    const ScriptCase cases[] = {
        {"whoever has called this text looks at it", HELLO + ask + "ret", "[" + question + "]"},
        {"it is asked where it stands",
         HELLO + ask + BYE + "ld a, [event_flags] | bit 0, a | jr nz, out |" + HELLO + "out: | ret",
         "[" + question + "," + goodbye + R"(, {"op": "branch", "flag": 0, "then": [],
              "else": [{"op": "text", "text": "Hello."}]}])"},
        {"another text comes first",
         HELLO + ask + "ld a, 4 | ldh [text_id_hram], a | call display_text_id |" + look +
             "ret nz |" + BYE + "ret",
         "[" + question + R"(, {"op": "map_text", "text": 4},
             {"op": "choice", "answered": true, "yes": [)" +
             goodbye + R"(], "no": []}])"},
        {"another question comes first", HELLO + ask + BYE + ask + look + "ret nz |" + BYE + "ret",
         "[" + question + "," + goodbye + R"(, {"op": "choice", "yes": [)" + goodbye +
             R"(], "no": []}])"},
        {"it was in a printed text",
         "ld hl, asks | call print_text |" + look + "ret nz |" + BYE + "ret | asks: | byte 8 |" +
             HELLO + ask + "ret",
         "[" + question + R"(, {"op": "choice", "answered": true, "yes": [)" + goodbye +
             R"(], "no": []}])"},
    };
    ScriptCases().expect(cases);
}

TEST(TranslatedScenes, OneQuestionAfterTheOther) {
    // The first piece leaves the answer in a, and the second asks anew and overwrites
    // current_menu_item. A case therefore has to save a in between, on the stack or in b. The
    // third piece relies on the zero flag: "ret nz" leaves on NO, and only YES sets flag 3.
    const std::string ask = HELLO + "call yes_no_choice | ld a, [current_menu_item] |",
                      again = BYE + "call yes_no_choice |",
                      sets = "ret nz | ld hl, event_flags | set 3, [hl] | ret";
    const std::string hello = R"({"op": "text", "text": "Hello."})",
                      goodbye = R"({"op": "text", "text": "Goodbye."})",
                      unheard = R"({"op": "choice", "yes": [], "no": []})",
                      flag = R"({"op": "flag", "flag": 3, "set": true})";
    // Both arguments are nodes joined by commas without brackets, and an empty string gives an
    // empty arm.
    const auto asks = [](const std::string& yes, const std::string& no) {
        return R"({"op": "choice", "yes": [)" + yes + R"(], "no": [)" + no + "]}";
    };
    // The goodbye and the second question are spoken whatever the first answer was, so they stand
    // in both arms. Flag 3 is set only under "yes", since the first answer is the one tested at
    // the end.
    const std::string first_counts =
        "[" + hello + "," + asks(goodbye + "," + unheard + "," + flag, goodbye + "," + unheard) +
        "]";
    // Where "ret nz" has already ended the NO path, the later test of b is decided and adds no
    // further node. With "call z" the second question is asked only while flag 0 is clear, so it
    // appears just under "else", within the arms of the answered first one. In the menu case
    // tile_map + 21 is row 1, column 1, as a screen row has 20 tiles, and "cp 1" asks for the
    // second entry. The last case tests processor flags that come out of print_text, which tell
    // nothing.
    const ScriptCase cases[] = {
        {"the stack holds the first answer", ask + "and a | push af |" + again + "pop af |" + sets,
         first_counts},
        {"a register does", ask + "ld b, a |" + again + "ld a, b | and a |" + sets, first_counts},
        {"what is known of it stays known",
         ask + "ld b, a | and a | ret nz |" + again + "ld a, b | and a |" + sets,
         "[" + hello + "," + asks(goodbye + "," + unheard + "," + flag, "") + "]"},
        {"only some are asked again",
         ask + "ld b, a |" + BYE +
             "ld hl, event_flags | bit 0, [hl] | call z, yes_no_choice | ld a, b | and a |" + sets,
         "[" + hello + "," + unheard + "," + goodbye + R"(, {"op": "branch", "flag": 0,
              "then": [{"op": "choice", "answered": true, "yes": [)" +
             flag + R"(], "no": []}], "else": [{"op": "choice", "answered": true, "yes": [)" +
             unheard + "," + flag + R"(], "no": [)" + unheard + "]}]}]"},
        {"a text of the map may ask as well",
         ask +
             "ld b, a | ld a, 4 | ldh [text_id_hram], a | call display_text_id | ld a, b |"
             "and a |" +
             sets,
         "[" + hello + "," +
             asks(R"({"op": "map_text", "text": 4}, )" + flag, R"({"op": "map_text", "text": 4})") +
             "]"},
        {"or code behind a printed one",
         ask + "and a | push af | ld hl, asks | call print_text | pop af |" + sets +
             "| asks: | byte 8 |" + BYE + "call yes_no_choice | and a | ret",
         first_counts},
        {"what is said in a routine comes before the look at the answer",
         HELLO + "call yes_no_choice | call says | ld a, [current_menu_item] | and a |" + sets +
             "| says: |" + BYE + "ret",
         "[" + hello + "," + asks(goodbye + "," + flag, goodbye) + "]"},
        {"the row of a menu is no answer",
         "ld hl, tile_map | ld b, 4 | ld c, 7 | call text_box_border | ld hl, tile_map + 21 |"
         "ld de, menus.rows | call place_string | call handle_menu_input |"
         "ld a, [current_menu_item] | ld b, a |" +
             again + "ld a, b | cp 1 |" + sets,
         R"([{"op": "menu", "box": {"y": 0, "x": 0, "width": 7, "height": 4},
              "entries_at": {"y": 1, "x": 1}, "entries": ["TEA", "CAKE"], "labels": []}, )" +
             goodbye + R"(, {"op": "menu_row", "row": 1, "then": [)" + unheard + "," + flag +
             R"(], "else": [)" + unheard + "]}]"},
        {"flags that a text's code has left behind answer nothing",
         "ld hl, asks | call print_text |" + sets +
             "| asks: | byte 8 | ld a, [event_flags] |"
             "bit 0, a | ret",
         "refused"},
    };
    ScriptCases scripts;
    // The menu script loads this label into de for place_string; the two lines become the entries
    // TEA and CAKE.
    scripts.kit.place("menus.rows", scripts.kit.rows("TEA\nCAKE"), Place::in_bank(0));
    scripts.expect(cases);
}

// Only who asks until one says YES gives up some time.
TEST(TranslatedScenes, ATextMayAskTwiceHoweverLateInAScript) {
    // All of them lie in the first byte of event_flags, where the bit number is also the flag
    // number. An instruction "bit 8" does not exist, so a larger count would need another address.
    constexpr int FLAGS = 8;
    std::string code, nodes, end;
    // The three strings grow together. Each round opens a branch whose "else" is left unfinished
    // in nodes and adds the matching "}]" to end, so the expected list for the last path has to
    // stand between them, eight levels deep.
    for (int flag = 0; flag < FLAGS; ++flag) {
        code += "ld a, [event_flags] | bit " + std::to_string(flag) + ", a | ret nz |";
        nodes +=
            R"([{"op": "branch", "flag": )" + std::to_string(flag) + R"(, "then": [], "else": )";
        end += "}]";
    }
    // Flag 9 is bit 1 of the second byte, 8 + 1, which the script sets through event_flags + 1.
    const std::string asked = R"({"op": "text", "text": "Hello."}, {"op": "choice",
        "yes": [{"op": "flag", "flag": 9, "set": true}], "no": []})";
    // "jp print_text" returns to the caller of pull, so the second call follows whichever answer
    // was given. The two questions stand side by side: the second is not copied into the arms of
    // the first, and the "ret nz" ends only the code of the text.
    const ScriptCase cases[] = {
        {"the same question for two levers",
         code +
             "call pull | call pull | ret | pull: | ld hl, asks | jp print_text | asks: | byte 8 "
             "|" +
             HELLO +
             "call yes_no_choice | and a | ret nz | ld hl, event_flags + 1 | set 1, [hl] | ret",
         nodes + "[" + asked + "," + asked + "]" + end},
    };
    ScriptCases().expect(cases);
}

TEST(TranslatedScenes, WhoHasReadTheWordsNeedsNoOtherPress) {
    // Without a "press" key the box waits as usual. The call to disable_waiting reaches back to
    // the text already said, except where wait_for_button came in between.
    const ScriptCase cases[] = {
        {"the last ones wait for nobody", HELLO + "call disable_waiting | ret",
         R"([{"op": "text", "text": "Hello.", "press": false}])"},
        {"unless the script itself has waited",
         HELLO + "call wait_for_button |"
                 "call disable_waiting | ret",
         R"([{"op": "text", "text": "Hello."}])"},
    };
    ScriptCases().expect(cases);
}

// Where these routines begin, only their place tells what they do.
TEST(TranslatedScenes, RoutinesThatAreKnownAsAWholeBehindConditions) {
    // Leaves hl at event_flags, which the "set 3, [hl]" of the cases still needs.
    const std::string ask = "ld hl, event_flags | bit 0, [hl] | jr nz, out |";
    const std::string leaves = R"([{"op": "branch", "flag": 0, "then": [], "else": [
        {"op": "flag", "flag": 3, "set": true}, {"op": "ss_caledra_leaves"}]}])";
    // The second variant puts a condition in front that is already decided: "xor a" sets the zero
    // flag, so "ret nz" never returns and the nodes have to stay the same.
    for (const std::string between : {"", "xor a | ret nz |"}) {
        // The "set 3, [hl]" at the label still gives its flag node. The "ld sp, hl" behind it
        // leaves no unknown node, because the routine is recognised by the label's place.
        const ScriptCase cases[] = {
            {"the ship leaves",
             ask + between + "@ss_caledra_leaves: | set 3, [hl] | ld sp, hl | out: | ret", leaves},
        };
        ScriptCases().expect(cases);
    }
}

TEST(TranslatedScenes, ATextIsHandedOver) {
    const std::string sets = "ld hl, event_flags | set 3, [hl] |";
    // With behind_text the script counts as code behind a text, and a text address left in hl at
    // "ret" is then said next.
    const ScriptTranslator::KnownValues text{.behind_text = true};
    // A handed-over text stays in hl across a routine of the script's own, so check only decides
    // which one is said: flag 0 clear gives zero and returns with the hello. After delay_3, or
    // after a routine recognised by its code, hl is no longer taken for a text. In the second case
    // the inner text has handed its choice over already, and the "ret" of the script must not say
    // it again.
    const ScriptCase cases[] = {
        {"one that cannot be read says nothing, but all before it holds",
         sets + "ld hl, odd | ret | odd: | byte 0, $80, $50, 8 | ld sp, hl",
         R"([{"op": "flag", "flag": 3, "set": true}])", text},
        {"one that was handed over inside another text is said once",
         "ld hl, outer | call print_text | ret | outer: | byte 8 | ld a, [event_flags] |"
         "bit 0, a | ld hl, texts.hello | ret nz | ld hl, texts.bye | ret",
         R"([{"op": "branch", "flag": 0, "then": [{"op": "text", "text": "Hello."}],
              "else": [{"op": "text", "text": "Goodbye."}]}])",
         text},
        {"a routine of its own looks at something meanwhile",
         "ld hl, texts.hello | call check | ret z | ld hl, texts.bye | ret |"
         "check: | ld a, [event_flags] | bit 0, a | ret",
         R"([{"op": "branch", "flag": 0, "then": [{"op": "text", "text": "Goodbye."}],
              "else": [{"op": "text", "text": "Hello."}]}])",
         text},
        {"one of the cartridge's leaves nothing of it", "ld hl, texts.hello | call delay_3 | ret",
         R"([{"op": "delay", "frames": 3}])", text},
        {"nor does one that is known by its code",
         "ld hl, texts.hello | call doors | ret | doors: | ldh a, [unlocked_orvex_doors] | ret",
         "[]", text},
    };
    ScriptCases().expect(cases);
}

TEST(TranslatedScenes, NumbersThatAreCounted) {
    // Two bytes are counted, which makes 16 flags. The condition in asks has to return when the
    // greeting is not wanted and brings no bar at its end.
    const auto count = [](const std::string& list, const std::string& asks) {
        return "ld hl, " + list + "| ld b, 2 | call count_set_bits | ld a, [num_set_bits] |" +
               asks + "|" + HELLO + "ret";
    };
    // Takes the inside of a node without braces. The greeting goes under "then", since the scripts
    // return early when the count does not fit.
    const auto greets = [](const std::string& node) {
        return "[{" + node + R"(, "then": [{"op": "text", "text": "Hello."}], "else": []}])";
    };
    // "ret c" after "cp 8" lets 8 and more pass and needs no "test", while "ret nz" lets only 8
    // pass and becomes "exactly". The address decides which count it is: event_flags + 3 starts at
    // flag 3 * 8 = 24. In the first case "dec a" on the index found gives the offset -1, and 255
    // ends the list of cells, which has y before x. A value put into num_set_bits without counting
    // is refused.
    const ScriptCase cases[] = {
        {"the cell before the one that was found",
         "ld hl, cells | call player_coords_in_array | ld a, [which_trade] | dec a |"
         "ld [saved_coord_index], a | ret | cells: | byte 4, 5, 255",
         R"([{"op": "coord_lookup", "cells": [{"y": 4, "x": 5}]},
             {"op": "save_coord_index", "value": -1, "offset": -1}])"},
        {"badges", count("obtained_badges", "cp 8 | ret c"),
         greets(R"("op": "badge_count", "count": 8)")},
        {"all badges", count("obtained_badges", "cp 8 | ret nz"),
         greets(R"("op": "badge_count", "count": 8, "test": "exactly")")},
        {"switches", count("event_flags + 3", "cp 5 | ret nz"),
         greets(R"("op": "flag_count", "first": 24, "flags": 16, "count": 5, "test": "exactly")")},
        {"no switch", count("event_flags", "and a | ret nz"),
         greets(R"("op": "flag_count", "first": 0, "flags": 16, "count": 0, "test": "exactly")")},
        {"nobody counts where a creature's number lies",
         "ld a, [player_starter] | ld [num_set_bits], a | ld a, [num_set_bits] | cp 9 | ret nz |" +
             HELLO + "ret",
         "refused"},
        {"wherever else, species", count("$D2F7", "cp 9 | ret nz"),
         greets(R"("op": "dex_count", "count": 9, "test": "exactly")")},
    };
    ScriptCases().expect(cases);
}

} // namespace
} // namespace tavrel
