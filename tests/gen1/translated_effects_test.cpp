/*
 * Translates short machine code scripts into nodes and compares these with their stored form:
 * first writes to memory, then calls of routines, then what the third edition adds. Each test
 * gives the kit the places that its cases name and calls expect last, which assembles the scripts,
 * composes one cartridge and translates each script from its own start. A name must therefore be
 * placed before expect runs. A case marked "refused" passes only if the translator returns no
 * nodes at all, not even for the readable part of the script.
 */
#include "script_cases.h"

namespace tavrel {
namespace {

// The address of a store decides which node it becomes. In event_flags each bit is a flag, so or 4
// sets flag 2, and a 0 written to the whole byte clears flags 0 to 7. In sprite_state_data, 308 is
// 256 + 3 * 16 + 4 and 57 is 3 * 16 + 9. Both belong to slot 3, which is object 2 in the nodes,
// and the stored 10 becomes y 6, since 4 is taken off.
TEST(TranslatedEffects, StoresMeanWhatTheyWriteTo) {
    // When a flag changes between its test and the jump, flag_test keeps the old answer as a
    // snapshot and the later branch asks that snapshot. A branch on the flag itself would see the
    // new value. With and 3 and cp 1, flag 0 must be set and flag 1 clear, hence "clear": [1].
    // With and $FB any of the seven remaining bits makes the result nonzero, hence flag 0 and the
    // six others under "either".
    const ScriptCase cases[] = {
        {"bits put into a byte of flags", "ld a, [event_flags] | or 4 | ld [event_flags], a | ret",
         R"([{"op": "flag", "flag": 2, "set": true}])"},
        {"bits taken out of it, which were asked for",
         "ld a, [event_flags] | and $FB | ld [event_flags], a | ret",
         R"([{"op": "flag_test", "snapshot": 0, "flag": 0, "engine": false,
              "either": [1, 3, 4, 5, 6, 7]},
             {"op": "flag", "flag": 2, "set": false}])"},
        {"a flag that changes between its test and the jump",
         "ld hl, event_flags | bit 1, [hl] | set 1, [hl] | jr nz, out | ld hl, texts.hello |"
         "call print_text | out: | ret",
         R"([{"op": "flag_test", "snapshot": 0, "flag": 1, "engine": false},
             {"op": "flag", "flag": 1, "set": true},
             {"op": "branch", "snapshot": 0, "then": [],
              "else": [{"op": "text", "text": "Hello."}]}])"},
        {"flags compared with a pattern before they change",
         "ld hl, event_flags | ld a, [event_flags] | and 3 | cp 1 | set 0, [hl] | jr z, out |"
         "ld hl, texts.hello | call print_text | out: | ret",
         R"([{"op": "flag_test", "snapshot": 0, "flag": 0, "engine": false, "all": [],
              "clear": [1]},
             {"op": "flag", "flag": 0, "set": true},
             {"op": "branch", "snapshot": 0, "then": [],
              "else": [{"op": "text", "text": "Hello."}]}])"},
        {"the state of this map once, that of another",
         "ld a, 3 | ld [cur_map_script], a | ld [cur_map_script], a | ld [map_scripts + 17], a |"
         "ret",
         R"([{"op": "set_map_script", "byte": -1, "value": 3},
             {"op": "set_map_script", "byte": 17, "value": 3}])"},
        {"both, if it is another's first",
         "ld a, 3 | ld [map_scripts + 17], a | ld [cur_map_script], a | ret",
         R"([{"op": "set_map_script", "byte": 17, "value": 3},
             {"op": "set_map_script", "byte": -1, "value": 3}])"},
        {"a state that only the game knows",
         "ld a, [saved_npc_movement_index] | ld [cur_map_script], a | ret", "refused"},
        {"where the player stands, for a later script",
         "ld hl, cells | call player_coords_in_array | ret nc | ld a, [which_trade] | inc a |"
         "ld [saved_npc_movement_index], a | ret | cells: | byte 4, 5, 255",
         R"([{"op": "player_in_array", "cells": [{"y": 4, "x": 5}], "then": [
              {"op": "scratch", "address": $saved_npc_movement_index, "from": "coord_index",
               "offset": 1}], "else": []}])"},
        {"a warp",
         "ld a, 9 | ld [warp_destination_map], a | ld a, 2 | ld [destination_warp_id], a | ret",
         R"([{"op": "warp_to", "map": 9, "warp": 2}])"},
        {"a warp to nowhere", "ld a, 2 | ld [destination_warp_id], a | ret", "refused"},
        {"another table of texts",
         "ld hl, $5432 | ld a, l | ld [cur_map_text_ptr], a | ld a, h |"
         "ld [cur_map_text_ptr + 1], a | ret",
         R"([{"op": "text_table", "table": 21554},
             {"op": "store_byte", "name": "cur_map_text_ptr_high", "value": 84}])"},
        {"a random can with the lock",
         "ld a, [random_add] | and 14 | srl a | ld [first_lock_trash_can], a | ret",
         R"([{"op": "store_byte", "name": "first_lock_trash_can", "random": true, "mask": 14,
              "shift": 1}])"},
        {"a wild creature, whatever comes first",
         "ld a, 5 | ld [cur_enemy_level], a | ld a, 84 | ld [cur_opponent], a | ret",
         R"([{"op": "wild_battle", "species": 25, "level": 5, "at": 7}])"},
        {"the rival, by what he started with, and what he says later",
         "ld a, 225 | ld [cur_opponent], a | ld a, [rival_starter] | add a, 2 | ld [trainer_no], a "
         "|"
         "ld hl, texts.hello | ld de, texts.bye | call save_end_battle_text | ret",
         R"([{"op": "trainer_battle", "class": 25, "number": 2, "number_from": "rival_starter",
              "end_texts": {"won": "Hello.", "lost": "Goodbye."}}])"},
        {"how many steps the safari lasts",
         "ld a, 2 | ld [safari_steps], a | ld a, $76 | ld [safari_steps + 1], a | ret",
         R"([{"op": "safari_steps", "steps": 630}])"},
        {"an object's place and facing",
         "ld a, 10 | ld [sprite_state_data + 308], a | ld a, 8 | ld [sprite_state_data + 57], a |"
         "ret",
         R"([{"op": "object_position", "object": 2, "axis": "y", "value": 6},
             {"op": "object_facing", "object": 2, "facing": 8}])"},
        {"a number in the code, while A holds something else",
         "ld a, [event_flags] | or 4 | ld hl, event_flags | ld [hl], 0 | ret",
         R"([{"op": "flag", "flag": 0, "set": false}, {"op": "flag", "flag": 1, "set": false},
             {"op": "flag", "flag": 2, "set": false}, {"op": "flag", "flag": 3, "set": false},
             {"op": "flag", "flag": 4, "set": false}, {"op": "flag", "flag": 5, "set": false},
             {"op": "flag", "flag": 6, "set": false}, {"op": "flag", "flag": 7, "set": false}])"},
        {"what nobody knows", "ld a, 1 | ld [$DFFF], a | ret", "refused"},
        {"a flag that was another when A was read",
         "ld a, [event_flags] | ld hl, event_flags | set 1, [hl] | bit 1, a | ret z |"
         "ld hl, texts.hello | call print_text | ret",
         "refused"},
        {"a part of a byte is not all of it",
         "ld a, [player_x] | and 6 | cp 2 | jr z, out | ld hl, texts.hello | call print_text |"
         "out: | ret",
         "refused"},
        {"only when the map has just been entered",
         "ld hl, map_script_flags | bit 5, [hl] | res 5, [hl] | ret z | ld hl, texts.hello |"
         "call print_text | ret",
         R"([{"op": "text", "text": "Hello."}])",
         {},
         32},
    };
    // Some values above are put together from two bytes: the safari lasts 2 * 256 + 118 = 630
    // steps, and $5432 is table 21554, whose high byte 84 also stays as a store of its own. The
    // wild battle stands at 7, the offset of the store to cur_opponent, after instructions of 2, 3
    // and 2 bytes. A store to the warp's number alone is refused, as no map is known for it.
    ScriptCases scripts;
    // All 190 entries hold 25, so the creature 84 becomes species 25 and so would its neighbours.
    // The rival's class 25 does not come from here: his 225 lies beyond the table and is 200 more
    // than the class.
    scripts.kit.place("@dex_order", Bytes(190, 25));
    // The last case passes 32 as its load mask, which is bit 5 of map_script_flags. The translator
    // then takes that bit as set, so the ret z is never followed and the text stands without a
    // test around it. Refusals matter as much as nodes here: in the case where A was read before
    // set 1, [hl], bit 1, a asks for the old flag, and a node that reads the flag afterwards would
    // answer differently.
    scripts.expect(cases);
}

// A site in these cases is an offset from the script's start, and which instruction it marks
// depends on the node. For give_item it is 7, the jump after the call, since 2 + 2 + 3 bytes come
// before it; has_money has 12 for the same reason. For spend_money at 25 and the aide at 12 it is
// the call of predef itself. The price is written as decimal digits, two to a byte, so the bytes
// 0, 5, 0 mean 500.
TEST(TranslatedEffects, RoutinesBecomeWhatThePlayerSees) {
    // A simulated walk is read from the highest counted button down to the first, so the button
    // written last is walked first. The bytes $40, 2, $20, 1 fill the places 0 to 2 with $40, $40,
    // $20, which gives one step in direction 2 and then two in direction 1. The buttons $80, $40,
    // $20 and $10 are the directions 0, 1, 2 and 3. An object's moves keep their written order
    // instead: $40, $40, $80 become 1, 1, 2.
    const ScriptCase cases[] = {
        {"a question",
         "ld hl, texts.hello | call print_text | call yes_no_choice | ld a, [current_menu_item] |"
         "and a | jr nz, no | ld hl, texts.bye | call print_text | no: | ret",
         R"([{"op": "text", "text": "Hello."}, {"op": "choice",
              "yes": [{"op": "text", "text": "Goodbye."}], "no": []}])"},
        {"a gift that may not fit into the bag",
         "ld b, 12 | ld c, 2 | call give_item | jr nc, full | ld hl, texts.hello |"
         "call print_text | ret | full: | ld hl, texts.bye | call print_text | ret",
         R"([{"op": "give_item", "item": 12, "count": 2, "at": 7,
              "ok": [{"op": "text", "text": "Hello."}],
              "full": [{"op": "text", "text": "Goodbye."}]}])"},
        {"a price, asked for and paid",
         "xor a | ldh [money_hram], a | ldh [money_hram + 2], a | ld a, 5 |"
         "ldh [money_hram + 1], a | call has_enough_money | jr nc, rich | ret | rich: |"
         "ld hl, money_hram + 2 | ld de, player_money + 2 | ld c, 3 | ld a, 1 | call predef | ret",
         R"([{"op": "has_money", "price": 500, "at": 12,
              "then": [{"op": "spend_money", "amount": 500, "at": 25}], "else": []}])"},
        {"somebody hides", "ld a, 42 | ld [toggleable_index], a | ld a, 2 | call predef | ret",
         R"([{"op": "toggle_object", "index": 42, "hidden": true}])"},
        {"a block of the map changes",
         "ld a, $31 | ld [new_tile_block], a | ld b, 2 | ld c, 5 | ld a, 3 | call predef | ret",
         R"([{"op": "replace_block", "block": 49, "y": 2, "x": 5}])"},
        {"a flag by its number",
         "ld hl, event_flags + 10 | ld b, 1 | ld c, 3 | ld a, 4 | call predef | ret",
         R"([{"op": "flag", "flag": 83, "set": true}])"},
        {"an elevator",
         "ld hl, floors | call load_item_list | ld hl, warps | ld a, 5 | call predef | ret |"
         "floors: | byte 2, 86, 87, 255 | warps: | byte 0, 122, 1, 123",
         R"([{"op": "elevator", "floors": [{"floor": 86, "warp": 0, "map": 122},
                                           {"floor": 87, "warp": 1, "map": 123}]}])"},
        {"the professor's aide",
         "ld a, 30 | ld [item_to_remove], a | ld a, 7 | ld [hollicks_aide_reward], a | ld a, 6 |"
         "call predef | ld a, [item_to_remove] | cp 1 | jr nz, out | ld hl, texts.hello |"
         "call print_text | out: | ret",
         R"([{"op": "hollicks_aide", "requirement": 30, "item": 7, "at": 12,
              "got": [{"op": "text", "text": "Hello."}], "other": []}])"},
        {"sounds and waits",
         "ld a, $90 | call play_sound_wait | ld c, 30 | call delay_frames | call fade_out_black |"
         "ld a, 84 | call play_cry | ld c, 2 | ld a, 190 | call play_music | ret",
         R"([{"op": "sound", "what": "sound", "index": 144, "wait": true},
             {"op": "delay", "frames": 30}, {"op": "fade", "fade": "fade_out_black"},
             {"op": "sound", "what": "cry", "index": 25},
             {"op": "sound", "what": "music", "index": 190, "bank": 2}])"},
        {"an object turns and walks",
         "ld a, 3 | ldh [text_id_hram], a | ld a, 8 | ldh [sprite_facing_hram], a |"
         "call set_sprite_facing_delay | ld de, path | call move_sprite | ret | path: |"
         "byte $40, $40, $80, $FF",
         R"([{"op": "object_facing", "object": 2, "facing": 8}, {"op": "delay", "frames": 6},
             {"op": "object_move", "object": 2, "moves": [1, 1, 2]}])"},
        {"its last step follows from a flag",
         "ld a, 3 | ldh [text_id_hram], a | ld de, path | call move_sprite |"
         "ld a, [event_flags] | bit 0, a | jr nz, left | ld a, $C0 | jr go | left: | ld a, $80 |"
         "go: | ld [npc_movement_directions + 1], a | ret | path: | byte 0, $E0, $FF",
         R"([{"op": "branch", "flag": 0,
              "then": [{"op": "object_move", "object": 2, "moves": [0, 2]}],
              "else": [{"op": "object_move", "object": 2, "moves": [0, 3]}]}])"},
        {"a step that is never filled in",
         "ld a, 3 | ldh [text_id_hram], a | ld de, path | call move_sprite | ret | path: |"
         "byte 0, $E0, $FF",
         "refused"},
        {"the player is led",
         "ld hl, simulated_joypad_end | ld de, path | call decode_rle | dec a |"
         "ld [simulated_joypad_index], a | call start_simulating_joypad | ret | path: |"
         "byte $40, 2, $20, 1, $FF",
         R"([{"op": "walk", "moves": [{"direction": 2, "steps": 1},
                                      {"direction": 1, "steps": 2}]}])"},
        {"the walk begins before it is written",
         "call start_simulating_joypad | ld a, $10 | ld [simulated_joypad_end], a | ld a, 1 |"
         "ld [simulated_joypad_index], a | ret",
         R"([{"op": "walk", "moves": [{"direction": 3, "steps": 1}]}])"},
        {"the buttons, the start, their number",
         "ld a, $10 | ld [simulated_joypad_end], a | call start_simulating_joypad | ld a, 1 |"
         "ld [simulated_joypad_index], a | ret",
         R"([{"op": "walk", "moves": [{"direction": 3, "steps": 1}]}])"},
        {"the start, all buttons at once",
         "ld a, 2 | ld [simulated_joypad_index], a | call start_simulating_joypad |"
         "ld hl, simulated_joypad_end | ld a, $10 | ld b, 0 | ld c, 2 | call fill_memory | ret",
         R"([{"op": "walk", "moves": [{"direction": 3, "steps": 2}]}])"},
        {"the start, one button after the other",
         "ld a, 2 | ld [simulated_joypad_index], a | call start_simulating_joypad | ld a, $10 |"
         "ld [simulated_joypad_end + 1], a | ld a, $40 | ld [simulated_joypad_end], a | ret",
         R"([{"op": "walk", "moves": [{"direction": 3, "steps": 1},
                                      {"direction": 1, "steps": 1}]}])"},
        {"the start, and then a moment without a button, which nobody can read",
         "ld a, 2 | ld [simulated_joypad_index], a | call start_simulating_joypad | ld a, $10 |"
         "ld [simulated_joypad_end], a | xor a | ld [simulated_joypad_end + 1], a | ret",
         "refused"},
        {"the start, and a button fewer than it waits for",
         "ld a, 2 | ld [simulated_joypad_index], a | call start_simulating_joypad | ld a, $10 |"
         "ld [simulated_joypad_end], a | ret",
         "refused"},
        {"the start, and a button that nobody counts",
         "call start_simulating_joypad | ld a, $10 | ld [simulated_joypad_end], a | ret", "[]"},
        {"a button that nobody counts, and the start",
         "ld a, $10 | ld [simulated_joypad_end], a | call start_simulating_joypad | ret",
         "refused"},
        {"the start, all buttons at once, their number once more",
         "ld a, 1 | ld [simulated_joypad_index], a | call start_simulating_joypad |"
         "ld hl, simulated_joypad_end | ld de, path | call decode_rle | dec a |"
         "ld [simulated_joypad_index], a | ret | path: | byte $40, 2, $FF",
         R"([{"op": "walk", "moves": [{"direction": 1, "steps": 2}]}])"},
        {"as many steps as the cell says",
         "ld hl, cells | call player_coords_in_array | ret nc | ld a, [which_trade] | inc a |"
         "ld b, 0 | ld c, a | ld a, $80 | ld hl, simulated_joypad_end | call fill_memory |"
         "call start_simulating_joypad | ret | cells: | byte 4, 4, 255",
         R"([{"op": "player_in_array", "cells": [{"y": 4, "x": 4}], "then": [
              {"op": "walk", "moves": [{"direction": 0, "steps": 0}], "steps_offset": 1}],
              "else": []}])"},
        {"a menu",
         "ld hl, tile_map + 51 | ld b, 4 | ld c, 7 | call text_box_border |"
         "ld hl, tile_map + 73 | ld de, menus.rows | call place_string | call handle_menu_input |"
         "bit 1, a | jr nz, out | ld a, [current_menu_item] | cp 1 | jr z, out |"
         "ld hl, texts.hello | call print_text | out: | ret",
         R"([{"op": "menu", "box": {"y": 2, "x": 11, "width": 7, "height": 4},
              "entries_at": {"y": 3, "x": 13}, "entries": ["TEA", "CAKE"], "labels": []},
             {"op": "menu_cancel", "then": [], "else": [{"op": "menu_row", "row": 1, "then": [],
               "else": [{"op": "text", "text": "Hello."}]}]}])"},
        {"a list whose rows answer",
         "ld hl, items | call load_item_list | call display_list_menu | jr c, done |"
         "ld hl, answers | ld a, [cur_item] | sub 201 | ret | done: | ld hl, texts.bye |"
         "call print_text | ret | items: | byte 2, 202, 201 | answers: |"
         "word texts.hello, texts.bye",
         R"([{"op": "list_menu", "rows": [{"item": 202, "text": "Goodbye."},
                                          {"item": 201, "text": "Hello."}],
              "done": [{"op": "text", "text": "Goodbye."}]}])"},
        {"the map's states",
         "ld a, [map_scripts + 17] | ld hl, $5000 | call call_function_in_table |"
         "ld [map_scripts + 17], a | ret",
         R"([{"op": "map_script_table", "table": 20480, "byte": 17}])"},
        {"one state, known by its number",
         "ld a, 1 | ld hl, states | call call_function_in_table | ld hl, texts.bye |"
         "call print_text | ret | first: | ret | second: | ld hl, texts.hello | call print_text |"
         "ret | states: | word first, second",
         R"([{"op": "text", "text": "Hello."}])"},
        {"a place where one of the drinks is taken by the map's own routine",
         "call take | ret | take: | ld hl, bag_items | ld a, [hl+] | cp 255 | cp 60 |"
         "jp remove_item_from_inventory",
         R"([{"op": "take_item", "item": 60}])"},
        {"a text with code behind it, in a routine",
         "call say | ld hl, texts.bye | call print_text | ret | say: | ld hl, code.text |"
         "jp print_text",
         R"([{"op": "text", "text": "Hello."}, {"op": "flag", "flag": 3, "set": true},
             {"op": "text", "text": "Goodbye."}])"},
        {"the game begins anew", "call init | ld hl, texts.hello | call print_text | ret",
         R"([{"op": "reset_game"}])"},
    };
    // Start, buttons and count of a walk may come in different orders, so the translator has to
    // wait for all of them. A count of 2 with a single button written is refused, and so is an
    // empty button among the counted ones. A button without a count gives no nodes if it follows
    // the start, but a refusal if it comes before. Where the count is written twice, as 1 and then
    // as 2, the later one holds.
    ScriptCases scripts;
    // Positions on the screen are split by a row of 20 tiles: 51 is 2 * 20 + 11, so the box is at
    // y 2, x 11, and 73 is 3 * 20 + 13. For the list, sub 201 turns item 202 into 1 and item 201
    // into 0, which pick the second and the first text of the answers. The elevator pairs floors
    // and warps by their order, with the warp before the map in each pair.
    Gen1Kit& kit = scripts.kit;
    // The cry of 84 is looked up in this table and becomes index 25. Sounds and music keep the
    // numbers that the script loads, so $90 stays 144.
    kit.place("@dex_order", Bytes(190, 25));
    // The menu case loads this address into DE, so the name must exist before its script is
    // assembled. The two lines become the two entries of the menu.
    kit.place("menus.rows", kit.rows("TEA\nCAKE"), Place::in_bank(0));
    // Scripts put a routine's number into A before they call predef, and the number is the
    // position in this list. @pick_up_item takes 0, so sub_bcd is 1, hide_object 2 and the aide 6.
    // A change of order would make the cases call other routines.
    scripts.add_predefined({"@pick_up_item", "@sub_bcd", "@hide_object", "@replace_tile_block",
                            "@flag_action", "@elevator_floor_menu", "@hollicks_aide"});
    // This text belongs to the case in which a routine prints and then runs code. Its nodes must
    // show the text, the flag and, after the return, the goodbye of the caller.
    KitBlock text;
    text.add_text_stub("texts.hello", KitBlock::GEN1_FAR_TEXT);
    text.bytes.back() = 8; // in place of the end
    // The address is fixed so that the code can be placed right behind the text. From 0x3F00 the
    // five bytes of the stub reach up to 0x3F04, and the 8 is the last of them.
    kit.place("code.text", std::move(text), Place::at(0x3F00));
    // The translator goes on here after the byte 8, and set 3, [hl] becomes flag 3. If the stub
    // grew or shrank, this address would have to move with it.
    scripts.place("code", "ld hl, event_flags | set 3, [hl] | ret", Place::at(0x3F05));
    // Some cases also check where a script stops. After the call of init only reset_game is left,
    // and after the jump through the table of states the goodbye is missing, because the chosen
    // state's ret ends the script.
    scripts.expect(cases);
}

// What a routine answers is not always asked by the script. Neither printer case tests the outcome
// of the page, so what follows the call is repeated in both arms. It makes no difference that one
// of them reaches @print_diploma by a jump out of its own routine, since that ret leads back to
// the script.
TEST(TranslatedEffects, TheThirdEditionHasACompanionAndAPrinter) {
    // The byte 63 ends a movement and is kept among its bytes. A list that holds only 64 has no
    // such end and is refused. The 8 in B is the side on which the companion must stand, and it
    // becomes the facing. For happiness, cp 101 with jr c makes "below" 101, with the jump's
    // target as the "then" arm.
    const ScriptCase cases[] = {
        {"it walks if it stands on that side",
         "ld hl, path | ld b, 8 | call @try_apply_zumbrel_movement | ret | path: |"
         "byte 1, 32, 17, 5, 6, 63",
         R"([{"op": "zumbrel_movement", "bytes": [1, 32, 17, 5, 6, 63], "facing": 8,
              "refresh": true}])"},
        {"a movement without an end",
         "ld hl, path | ld b, 8 | call @try_apply_zumbrel_movement | ret | path: | byte 64",
         "refused"},
        {"it is happy enough",
         "ld a, [zumbrel_happiness] | cp 101 | jr c, out | ld hl, texts.hello | call print_text |"
         "out: | ret",
         R"([{"op": "zumbrel_test", "what": "happiness", "below": 101, "then": [],
              "else": [{"op": "text", "text": "Hello."}]}])"},
        {"what somebody says depends on it",
         "call @jadreth_granny_thresholds | call print_text | ret",
         R"([{"op": "zumbrel_text", "texts": [{"below": 100, "text": "Goodbye."},
                                              {"below": 0, "text": "Hello."}]}])"},
        {"a page is printed", "call @print_diploma | ld hl, texts.hello | call print_text | ret",
         R"([{"op": "printer", "page": "diploma", "then": [{"op": "text", "text": "Hello."}],
              "else": [{"op": "text", "text": "Hello."}]}])"},
        {"a page is printed, and the routine returns by itself",
         "call print | ld hl, texts.hello | call print_text | ret | print: | jp @print_diploma",
         R"([{"op": "printer", "page": "diploma", "then": [{"op": "text", "text": "Hello."}],
              "else": [{"op": "text", "text": "Hello."}]}])"},
    };
    ScriptCases scripts("ostrin");
    // The cases reach both routines by a plain call or jump, which sees only the first bank and
    // the one that is switched in. They must therefore lie in the bank of the scripts. One byte is
    // enough, since the translator knows them by their place.
    for (const char* routine : {"@try_apply_zumbrel_movement", "@print_diploma"}) {
        scripts.kit.place(routine, Bytes(1), Place::in_bank(ScriptCases::BANK));
    }
    // Unlike the two routines above, this one needs real code, because its table is found through
    // the address that it loads into DE. Each row is a limit and a text, so 100 with texts.bye
    // becomes "below": 100 with "Goodbye.", and the row with 0 comes last.
    scripts.place("granny",
                  "@jadreth_granny_thresholds: | ld de, limits | ret | limits: |"
                  "word 100, texts.bye, 0, texts.hello",
                  Place::in_bank(ScriptCases::BANK));
    // The scripts are assembled with the names known at this moment, including the label that the
    // granny's code defines. Her code must therefore be placed before this call.
    scripts.expect(cases);
}

} // namespace
} // namespace tavrel
