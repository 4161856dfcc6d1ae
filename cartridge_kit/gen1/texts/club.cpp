/*
 * Places the strings and texts of the link club: the menus, the results and, on the third edition,
 * the cups with their rules. Strings that share a place are joined in one block without padding,
 * so the length of one decides where the next begins. Spoken texts go through FirstTexts, which
 * hands them out in the order of the spots.
 */
#include "cartridge_kit/gen1/texts/first_texts.h"

namespace tavrel {

namespace {

/// Plain strings, one to a place.
struct Line {
    const char* place;
    const char* text;
};
constexpr Line LINES[] = {
    {"@please_wait_string", "PLEASE WAIT!"},
    {"@cancel_string", "CANCEL"},
    {"@stats_trade_string", "STATS     TRADE"},
    {"@waiting_string", "Waiting...!"},
};
constexpr Line THIRD_LINES[] = {
    {"@cup_view_rules_string", "VIEW\nRULES"},
    {"@cup_rows_string", "MOOR CUP\nREED CUP\nPOND CUP\nCANCEL"},
};
constexpr const char* CUPS[] = {
    "L50 to L55, and no\nmore than 155\ntogether.",
    "L15 to L20, and no\nmore than 50\ntogether.",
    "L25 to L30, and no\nmore than 80\ntogether.",
};

// Stands in the order of the texts in the section link_battle, for place_each() pairs them by
// position.
constexpr FirstTexts::Spot LINK_BATTLE[] = {
    {"@link_battle_defeated_text"}, {"@link_battle_lost_text"}, {"@link_battle_items_text"},
    {"@rival1_win_text"},           {"@blacked_out_text"},      {"@blacked_out_map_text"},
};

} // namespace

void Gen1Topics::write_club(Gen1Kit& kit) {
    kit.expect_text("link_menu_first_row", "TRADE CENTER");
    kit.place("@link_menu_rows",
              kit.rows(kit.third() ? "TRADE CENTER\nCOLOSSEUM\nCOLOSSEUM2\nCANCEL"
                                   : "TRADE CENTER\nCOLOSSEUM\nCANCEL"));
    for (const Line& line : LINES) {
        kit.place(line.place, kit.string(line.text));
    }
    KitBlock results; // each at its distance from the first
    for (const char* result : {"YOU WIN", "YOU LOSE", "  DRAW"}) {
        results.add(kit.string(result));
    }
    kit.place("@link_result_strings", std::move(results));

    FirstTexts texts(kit);
    texts.place_each("link_battle", LINK_BATTLE);
    if (kit.third()) {
        for (const Line& line : THIRD_LINES) {
            kit.place(line.place, kit.rows(line.text));
        }
        // The rules differ in length, so they lie at unequal distances, and a change to one moves
        // those behind it.
        KitBlock cups;
        for (const char* rules : CUPS) {
            cups.add(kit.rows(rules));
        }
        kit.place("@cup_rules_strings", std::move(cups));
    }
}

} // namespace tavrel
