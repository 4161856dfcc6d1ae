/*
 * Translates small printing scripts and compares the resulting operations with JSON. The texts,
 * goods and menu rows are placed in the kit under the names that the scripts use, and expect then
 * runs the cases. This has to happen in that order, since the scripts refer to those names.
 */
#include "game/import/text/gen1_text.h"
#include "script_cases.h"

namespace tavrel {
namespace {

constexpr int STRING = 0x00, PROMPT = 0x58; ///< a text waits for a button where it ends

TEST(PrintedTexts, KeepWhatTheyAskOfThePlayer) {
    // Storing 1 in do_not_wait turns into "press": false, but only for a text that does not wait
    // by itself: one ending in PROMPT reports "prompt" instead.
    const std::string hurry = "ld a, 1 | ld [do_not_wait], a | ret";
    // The screen is 20 tiles wide, so tile_map + 22 is row 1, column 2, and tile_map + 28 is row
    // 1, column 8. Registers b and c give the height 4 and the width 12 of the box.
    const ScriptCase cases[] = {
        {"words that wait for nobody", "ld hl, texts.hello | call print_text |" + hurry,
         R"([{"op": "text", "text": "Hello.", "press": false}])"},
        {"words that wait for a button by themselves",
         "ld hl, texts.asks | call print_text |" + hurry,
         R"([{"op": "text", "text": "Read me", "prompt": true}])"},
        {"a shop with its goods", "ld hl, texts.shop | call print_text | ret",
         R"([{"op": "facility", "command": 254, "items": [4, 20]}])"},
        {"a menu with prices",
         "ld hl, tile_map | ld b, 4 | ld c, 12 | call text_box_border |"
         "ld hl, tile_map + 22 | ld de, menus.drinks | call place_string |"
         "ld hl, tile_map + 28 | ld de, menus.prices | call place_string |"
         "call handle_menu_input | ret",
         R"([{"op": "menu", "box": {"y": 0, "x": 0, "width": 12, "height": 4},
              "entries_at": {"y": 1, "x": 2}, "entries": ["TEA", "MILK"],
              "labels": [{"y": 1, "x": 8, "rows": ["200", "350"]}]}])"},
    };
    ScriptCases scripts;
    Gen1Kit& kit = scripts.kit;
    Bytes asks = Gen1Text::encode("Read me");
    asks.insert(asks.begin(), STRING);
    asks.push_back(PROMPT);
    kit.place("texts.asks", std::move(asks), Place::in_bank(0));
    // The shop's command, the number of goods, the two goods and the end byte; only the command
    // and the goods appear in the result.
    kit.place("texts.shop", Bytes{254, 2, 4, 20, 255}, Place::in_bank(0));
    kit.place("menus.drinks", kit.rows("TEA\nMILK"), Place::in_bank(0));
    kit.place("menus.prices", kit.rows("200\n350"), Place::in_bank(0));
    scripts.expect(cases);
}

} // namespace
} // namespace tavrel
