/*
 * Translates scripts that prepare memory and registers and then call routines of the game, and
 * holds the nodes against JSON. In the first test a node takes its fields from what the script
 * stored before the call: a known number is written out, while a byte known only during play is
 * named as the source. In the second, a routine becomes a node of its own kind, filled from tables
 * and texts placed in the kit. Blocks and predefined routines have to be in place before expect
 * runs the cases.
 */
#include "game/import/text/gen1_text.h"
#include "script_cases.h"

namespace tavrel {
namespace {

// A node is only as complete as the bytes stored so far. When money_hram holds 00 and 15 but its
// third byte is not written, the text shows a placeholder; once 00 follows, the digits 001500 give
// 1500.
TEST(TranslatedRoutines, ReadWhatScriptsLeaveForThem) {
    // Numbers in the nodes follow from addresses. event_flags + 2 begins at flag 2 * 8 = 16, and
    // two bytes of $FF set 16 flags; event_flags + 10 begins at 80. Sprite 3 is object 2, and
    // object_offset -1 says the same of a sprite known only during play. fill_memory leaves hl
    // behind the last byte, so the $FF written there ends the 4 steps. tile_map + 41 is two rows
    // of 20 tiles and one more: y 2, x 1.
    const ScriptCase cases[] = {
        {"a sum in a text, once all of it is written",
         "xor a | ldh [money_hram], a | ld a, $15 | ldh [money_hram + 1], a | ld hl, sums.price |"
         "call print_text | xor a | ldh [money_hram + 2], a | ld hl, sums.price | call print_text |"
         "ret",
         R"([{"op": "text", "text": "<NUM_FF9F>"}, {"op": "text", "text": "1500"}])"},
        {"a bubble over whoever talks",
         "ld a, [sprite_index_wram] | ld [emotion_bubble_sprite], a | ld a, 1 |"
         "ld [which_emotion_bubble], a | ld a, 11 | call predef | ret",
         R"([{"op": "emote", "kind": 1, "object_from": $sprite_index_wram,
              "object_offset": -1}])"},
        {"a species that is known", "ld a, 84 | ld [num_set_bits], a | call get_mon_name | ret",
         R"([{"op": "name_species", "species": 25, "buffer": $name_buffer}])"},
        {"an item's name, a species', a copy",
         "ld a, 3 | ld [num_set_bits], a | call get_item_name | call copy_to_string_buffer |"
         "ld a, [player_starter] | ld [num_set_bits], a | call get_mon_name | ret",
         R"([{"op": "name_item", "buffer": $name_buffer, "item": 3},
             {"op": "copy_name", "from": $name_buffer, "to": $string_buffer},
             {"op": "name_species", "from": "player_starter", "buffer": $name_buffer}])"},
        {"a creature that joins, once",
         "ld a, 84 | ld [cur_party_species], a | ld a, 5 | ld [cur_enemy_level], a |"
         "call add_party_mon | call add_party_mon | ret",
         "refused"},
        {"a fossil that was chosen before",
         "ld a, [fossil_mon] | ld b, a | ld c, 30 | call give_mirelk | ret",
         R"([{"op": "give_mirelk", "from": "fossil_mon", "level": 30, "at": 6,
              "buffer": $name_buffer}])"},
        {"somebody's guide, the wind of a path to the player",
         "ld a, 2 | ld [npc_movement_table], a | ld a, 3 | ld [sprite_index_wram], a | ld a, 1 |"
         "swap a | ld [npc_sprite_offset], a | ld a, 7 | call predef | ld a, 8 | call predef |"
         "ld a, 1 | ldh [text_id_hram], a | ld de, npc_movement_directions_2 | call move_sprite |"
         "ret",
         R"([{"op": "npc_movement_script", "table": 2, "object": 2},
             {"op": "object_path", "object": 0, "target": 0, "perspective": 0, "y_adjust": 0}])"},
        {"steps that fill the buffer, and their end",
         "ld hl, npc_movement_directions_2 | ld a, $80 | ld bc, 4 | call fill_memory |"
         "ld a, $FF | ld [hl], a | ld a, 2 | ldh [text_id_hram], a |"
         "ld de, npc_movement_directions_2 | call move_sprite | ret",
         R"([{"op": "object_move", "object": 1, "moves": [],
              "fill": {"direction": 2, "count": 4}}])"},
        {"the object that talks comes and goes",
         "ld hl, toggleable_list | ld a, [sprite_index_wram] | ld b, a | again: | ld a, [hl+] |"
         "cp b | ld a, [hl+] | jr nz, again | ld [toggleable_index], a | ld a, 2 | call predef |"
         "ret",
         R"([{"op": "toggle_object", "object_from": $sprite_index_wram, "object_offset": -1,
              "hidden": true}])"},
        {"many flags at once",
         "ld a, $FF | ld bc, 2 | ld hl, event_flags + 2 | call fill_memory | ret",
         R"([{"op": "flag_range", "first": 16, "count": 16, "set": true}])"},
        {"a flag whose number only the game knows",
         "ld hl, event_flags + 10 | ld a, [trainer_header_flag_bit] | add a, 3 | ld c, a |"
         "ld b, 2 | ld a, 4 | call predef | ld a, c | and a | jr nz, out | ld hl, texts.hello |"
         "call print_text | out: | ret",
         R"([{"op": "branch", "flag": 80, "index_source": $trainer_header_flag_bit,
              "index_offset": 3, "then": [], "else": [{"op": "text", "text": "Hello."}]}])"},
        {"how many of an item",
         "ld b, 6 | ld a, 9 | call predef | ld a, b | and a | ret z | ld hl, texts.hello |"
         "call print_text | ret",
         R"([{"op": "has_item", "item": 6, "then": [{"op": "text", "text": "Hello."}],
              "else": []}])"},
        {"an item is taken by a routine far away",
         "ld a, 12 | ld [item_to_remove], a | ld b, remove_item_bank | ld hl, remove_item |"
         "call bankswitch | ret",
         R"([{"op": "take_item", "item": 12}])"},
        {"the music is left to its end",
         "again: | ld a, [channel_sound_ids] | and a | jr nz, again | ld a, [map_music_sound_id] |"
         "call play_music | ret",
         R"([{"op": "sound", "what": "wait", "music": true}, {"op": "sound", "what": "map_music"}])"},
        {"arrows spin the player",
         "ld a, [player_y] | ld b, a | ld a, [player_x] | ld c, a | ld hl, arrows |"
         "call decode_arrow_movement | cp 255 | jr z, out | call start_simulating_joypad | ret |"
         "out: | ret | arrows: | byte 5, 7 | word path | byte 255 | path: |"
         "byte $40, 2, $FF, 0",
         R"([{"op": "arrow_movement", "then": [], "else": [],
              "cells": [{"y": 5, "x": 7, "moves": [{"direction": 1, "steps": 2}]}]}])"},
        {"a starter by the ball that was chosen",
         "ld a, [which_trade] | ld [rival_starter], a | ret",
         R"([{"op": "set_starter", "who": "rival", "scratch": $which_trade, "at": 3}])"},
        {"drinks, picked from the bag and offered",
         "call pick | ld hl, tile_map | ld b, 2 | ld c, 9 | call text_box_border | call show |"
         "call handle_menu_input | ld hl, filtered_bag_items | ld a, [current_menu_item] |"
         "ld d, 0 | ld e, a | add hl, de | ld a, [hl] | cp 61 | jr nz, out | ld hl, texts.hello |"
         "call print_text | out: | ret |"
         "pick: | xor a | ld [filtered_bag_count], a | ld de, filtered_bag_items | ld hl, drinks |"
         "ret | drinks: | byte 60, 61, 0 |"
         "show: | ld hl, filtered_bag_items | ld hl, tile_map + 41 | ret",
         R"([{"op": "menu", "box": {"y": 0, "x": 0, "width": 9, "height": 2}, "filter": [60, 61],
              "entries_at": {"y": 2, "x": 1}, "labels": []},
             {"op": "menu_item", "item": 61, "then": [{"op": "text", "text": "Hello."}],
              "else": []}])"},
        {"a guard steps aside by where the player stands",
         "call aside | ret | aside: | ld hl, rows | ld a, [sprite_index_wram] | dec a | swap a |"
         "ret | rows: | byte 1, 2 | word up | byte 2, 2 | word up | byte 3, 2 | word up |"
         "byte 4, 2 | word up | byte 0, 0 | word rows | up: | byte $40, $FF",
         R"([{"op": "object_coord_move", "object_from": $sprite_index_wram, "object_offset": -1,
              "rows": [{"y": 1, "x": 2, "moves": [1]}, {"y": 2, "x": 2, "moves": [1]},
                       {"y": 3, "x": 2, "moves": [1]}, {"y": 4, "x": 2, "moves": [1]}]}])"},
        {"doors that open with a card",
         "ld hl, doors | call check | ret | check: | push hl | ld hl, card_key_door | ret |"
         "doors: | byte 3, 4, 255",
         R"([{"op": "card_key_doors", "cells": [{"y": 3, "x": 4}]}])"},
        {"a stage of its own for a wait that the credits keep themselves",
         "ld a, 10 | call predef | ld c, 40 | call delay_frames | ret",
         R"([{"op": "hall_of_fame"}])"},
        {"the first friend, of whom all is told",
         "ld a, 84 | ld [cur_party_species], a | ld a, 12 | call predef | ret",
         R"([{"op": "velldex", "species": 25, "whole": true}])"},
    };
    ScriptCases scripts;
    Gen1Kit& kit = scripts.kit;
    // A table of 190 entries that are each 25, so the 84 that scripts load as a creature becomes
    // species 25 in the nodes.
    kit.place("@dex_order", Bytes(190, 25));
    // The number's address stands low byte first, 0x9F, 0xFF for $FF9F, which is also what the
    // placeholder shows; 3 covers the three bytes from money_hram on.
    kit.place("sums.price", Bytes{Gen2TextStream::TX_BCD, 0x9F, 0xFF, 3, Gen1Text::TERMINATOR},
              Place::in_bank(0));
    // Scripts choose a routine by its place in this list, counted from 0: 2 is @hide_object, 4
    // @flag_action, 9 @get_item_quantity, 12 @starter_dex. New names belong at the end, or the
    // numbers in the scripts no longer fit.
    scripts.add_predefined({"@pick_up_item", "@sub_bcd", "@hide_object", "@replace_tile_block",
                            "@flag_action", "@elevator_floor_menu", "@hollicks_aide",
                            "@calc_player_relative", "@find_path_to_player", "@get_item_quantity",
                            "@hall_of_fame_pc", "@emotion_bubble", "@starter_dex"});
    scripts.expect(cases);
}

// @link_cable_help is a single byte here with no code behind it, so the rows, prompt and replies
// of its node come from the blocks placed under the related names. @ss_caledra_leaves does have
// code: its set 3, [hl] uses the caller's hl and gives a flag node in front of the ship's own.
TEST(TranslatedRoutines, SomeAreKnownAsAWhole) {
    ScriptCases scripts;
    Gen1Kit& kit = scripts.kit;
    const int bank = ScriptCases::BANK;
    Bytes gates;
    // The first two bytes are x and y of a gate, and 0x5F is the block 95 expected while the
    // gate's flag is clear. The counter is a std::uint8_t because a list in braces does not let an
    // int variable narrow to a byte.
    for (std::uint8_t gate = 1; gate <= 6; ++gate) {
        gates.insert(gates.end(), {gate, 2, 0x5F, 0});
    }
    kit.place("@gym_gate_coords", gates);
    kit.place("names.first", kit.string("FIRSTBADGE"), Place::in_bank(0));
    kit.place("names.second", kit.string("OTHERBADGE"), Place::in_bank(0));
    KitBlock names;
    names.add_address("names.first");
    names.add_address("names.second");
    kit.place("@route23_badge_texts", std::move(names));
    // The rows count the badges downwards. c starts at 2 and is lowered before y is compared, so y
    // 20 goes with 1, that is flag 32 + 1 = 33 and the second name, and y 10 with 0, flag 32 and
    // the first name; the 32 comes from event_flags + 4. e rises meanwhile and numbers the texts 1
    // and 2. 35 and 14 become past_y and past_x.
    scripts.place("guards",
                  "@route23_default_script: | ld hl, rows | ld a, [player_y] | ld b, a | ld e, 0 |"
                  "ld c, 2 | again: | ld a, [hl+] | cp 255 | ret z | inc e | dec c | cp b |"
                  "jr nz, again | cp 35 | ret nc | cp 14 | ret nc | ld hl, event_flags + 4 | ret |"
                  "rows: | byte 20, 10, 255",
                  Place::in_bank(bank));
    // Joins rows into one string. Each kit.string ends in a terminator, which the loop turns into
    // NEXT_LINE so that reading goes on; the last one is put back afterwards. At least one row is
    // needed, as back() must have a byte to write to.
    const auto string_rows = [&](std::initializer_list<const char*> rows) {
        KitBlock block;
        for (const char* row : rows) {
            block.add(kit.string(row));
            block.bytes.back() = Gen1Text::NEXT_LINE;
        }
        block.bytes.back() = Gen1Text::TERMINATOR;
        return block;
    };
    kit.place("@link_cable_help", Bytes{8}, Place::in_bank(bank));
    kit.place("@link_cable_help_text_1", kit.text("Cables!"));
    kit.place("@link_cable_help_text_2", kit.text("Which one?"));
    kit.place("@how_to_link_text", string_rows({"RED", "BLUE", "LONG", "NONE"}));
    // Three replies serve four rows: the last row, NONE, is the one that quits, and its reply in
    // the node is empty.
    KitBlock replies;
    replies.add_address("texts.hello");
    replies.add_address("texts.bye");
    replies.add_address("texts.hello");
    kit.place("@link_cable_info_texts", std::move(replies));
    kit.place("@bawlinet_text", Bytes{8}, Place::at(RomFile::linear(bank, 0x40FF)));
    scripts.place("ship", "@ss_caledra_leaves: | set 3, [hl] | ret", Place::in_bank(bank));
    std::string gate_nodes;
    // Counts down because the node of gate 6 is expected first, with flag 680 + 6 = 686 and x 6.
    // Gate 1 comes last and takes no comma, which would spoil the JSON.
    for (int gate = 6; gate >= 1; --gate) {
        // Broken off after the block key so that both arms can share it: 14 is added for a set
        // flag, 95 for a clear one.
        const std::string block = R"([{"op": "replace_block", "redraw": true, "y": 2, "x": )" +
                                  std::to_string(gate) + R"(, "block": )";
        gate_nodes += R"({"op": "branch", "flag": )" + std::to_string(680 + gate) +
                      R"(, "then": )" + block + R"(14}], "else": )" + block + "95}]}" +
                      (gate > 1 ? "," : "");
    }
    // The ship's routine is entered in two ways: after jp nothing follows its node, while call
    // comes back to the script, whose next text is expected behind it.
    const ScriptCase cases[] = {
        {"gates of a gym", "call update_gym_gates | ret", "[" + gate_nodes + "]"},
        {"the first box begins a song, with which the event ends",
         "ld hl, texts.hello | call print_text | ld hl, texts.bye | call print_text | ret",
         R"([{"op": "text", "text": "Hello."}, {"op": "bawlinet", "object": 2}])"},
        {"a menu that explains", "ld hl, @link_cable_help | call print_text | ret",
         R"([{"op": "text", "text": "Cables!"},
             {"op": "help_menu", "box": {"x": 0, "y": 0, "width": 13, "height": 8},
              "rows": [{"text": "RED", "at": [2, 2], "cursor": [1, 2]},
                       {"text": "BLUE", "at": [2, 4], "cursor": [1, 4]},
                       {"text": "LONG", "at": [2, 6], "cursor": [1, 6]},
                       {"text": "NONE", "at": [2, 8], "cursor": [1, 8]}],
              "grid": [[0, 1, 2, 3]], "prompt": "Which one?", "quit": [3],
              "replies": ["Hello.", "Goodbye.", "Hello.", ""]}])"},
        {"the ship leaves", "ld hl, event_flags | jp @ss_caledra_leaves",
         R"([{"op": "flag", "flag": 3, "set": true}, {"op": "ss_caledra_leaves"}])"},
        {"the ship leaves, and whoever saw it goes on",
         "ld hl, event_flags | call @ss_caledra_leaves | ld hl, texts.bye | call print_text | ret",
         R"([{"op": "flag", "flag": 3, "set": true}, {"op": "ss_caledra_leaves"},
             {"op": "text", "text": "Goodbye."}])"},
        {"guards ask for badges", "jp @route23_default_script",
         R"([{"op": "badge_guards", "past_y": 35, "past_x": 14, "rows": [
              {"y": 20, "text": 1, "flag": 33, "badge": "OTHERBADGE"},
              {"y": 10, "text": 2, "flag": 32, "badge": "FIRSTBADGE"}]}])"},
    };
    scripts.expect(cases);
}

} // namespace
} // namespace tavrel
