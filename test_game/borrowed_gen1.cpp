/*
 * Makes texts and tile sheets for the first generation from two constant tables. gen1_words()
 * regroups its table into nested records and needs no cache. gen1_sheets() cuts runs of tiles out
 * of sheets in the given cache and sets them side by side in new sheets, returned under the names
 * that RomCache::tile() gives them. Neither function keeps state, so they can be called in any
 * order.
 */
#include "test_game/borrowed_gen1.h"

#include <algorithm>
#include <string_view>

#include "game/render/picture/tile_strip.h"

namespace tavrel {
namespace {

/// A run of tiles of another sheet.
struct Piece {
    // Both numbers count tiles of the named sheet: first 1 and count 6 mean its tiles 1 to 6.
    std::string_view sheet;
    int first, count;
};

struct Sheet {
    std::string_view name;
    Piece pieces[3]; ///< those without tiles are none
};
// Pieces are laid down in the order given: battle_hud_1 is enemy_hud 0 to 3, then battle_font 0,
// then enemy_hud 5, six tiles in all. The new battle_font starts with tile 1 of its source, so its
// tiles sit one place earlier than there.
constexpr Sheet SHEETS[] = {
    {"battle_font", {{"battle_font", 1, 11}}},
    {"battle_hud_1", {{"enemy_hud", 0, 4}, {"battle_font", 0, 1}, {"enemy_hud", 5, 1}}},
    {"battle_hud_2", {{"enemy_hud", 1, 6}}},
    {"battle_balls", {{"ball_icons", 0, 4}}},
    {"stats_p", {{"stats_tiles", 14, 1}}},
};

struct Words {
    std::string_view run, name, text;
};
// The pair of run and name has to be unique, since a later line with the same pair would replace
// the earlier text. What stands in angle brackets is passed on as it is; nothing here fills it in.
constexpr Words WORDS[] = {
    {"pc", "accessed_tobrixs", "TOBRIX's machine\nhums a greeting."},
    {"pc", "accessed_someones", "Somebody's machine\nhums a greeting."},
    {"pc", "accessed_mine", "<PLAYER>'s shelf\nslides open."},
    {"players_pc", "what_do_you_want", "What shall it be?"},
    {"players_pc", "what_to_deposit", "What goes on the\nshelf?"},
    {"players_pc", "deposit_how_many", "How many go there?"},
    {"players_pc", "item_was_stored", "<RAM_CF4B> lies\non the shelf."},
    {"players_pc", "nothing_to_deposit", "Your bag is empty."},
    {"players_pc", "no_room_to_store", "The shelf is full."},
    {"players_pc", "what_to_withdraw", "What do you take?"},
    {"players_pc", "withdraw_how_many", "How many do you\ntake?"},
    {"players_pc", "withdrew_item", "You take\n<RAM_CF4B>."},
    {"players_pc", "nothing_stored", "The shelf is empty."},
    {"players_pc", "cant_carry_more", "Your bag is full."},
    {"players_pc", "what_to_toss", "What goes away?"},
    {"players_pc", "toss_how_many", "How many go away?"},
    {"toss", "threw_away", "Gone is\n<RAM_CF4B>."},
    {"toss", "ok_to_toss", "Let go of\n<RAM_CF4B>?"},
    {"toss", "too_important", "That is worth too\nmuch."},
    {"tobrixs_pc", "what", "Yes?"},
    {"tobrixs_pc", "cant_deposit_last", "Somebody has to\nstay with you."},
    {"tobrixs_pc", "box_full", "This box is full."},
    {"tobrixs_pc", "no_mon", "Nobody lives here."},
    {"tobrixs_pc", "cant_take_mon", "Your party is full."},
    {"tobrixs_pc", "mon_was_stored", "<RAM_CF4B> moves\ninto box <RAM_CF4C>."},
    {"tobrixs_pc", "mon_is_taken_out", "<RAM_CF4B> is out.\nTake <RAM_CF4B>."},
    {"tobrixs_pc_2", "once_released", "Let <RAM_CF4B> go\nfor good?"},
    {"tobrixs_pc_2", "mon_was_released", "<RAM_CF4B> is free.\nBye, <RAM_CF4B>!"},
    {"tobrixs_pc_unhappy", "unhappy", "<RAM_CF4B> turns\naway from you."},
    {"tobrixs_pc_sleeping", "no_response", "It sleeps and does\nnot hear you."},
    {"change_box", "warning", "Another box means\nsaving. All right?"},
    {"choose_box", "choose", "Which box?"},
    {"print_box", "no_mon", "Nobody lives here."},
    {"hollicks_pc", "accessed", "HOLLICK's machine\nhums a greeting."},
    {"hollicks_pc", "get_rated", "Shall I look at\nyour index?"},
    {"hollicks_pc", "closed", "The line is closed."},
    {"hof_pc", "accessed", "The LEAGUE's machine\nhums a greeting."},
    {"vending", "greeting", "A machine full of\ncold drinks!"},
    {"vending", "no_money", "Your purse is too\nlight."},
    {"vending", "here_you_go", "Out rolls\n<RAM_CF4B>!"},
    {"vending", "bag_full", "Your bag is full."},
    {"vending", "not_thirsty", "Not thirsty!"},
    {"prizes", "require_coin_case", "Without a case for\ncoins? No, no."},
    {"prizes", "exchange", "Coins make prizes!"},
    {"prizes", "which_prize", "Which one?"},
    {"prizes_2", "so_you_want", "<RAM_CF4B>\nit is?"},
    {"prizes_2", "need_more_coins", "You lack coins."},
    {"prizes_2", "bag_full", "Your bag is full."},
    {"prizes_2", "oh_fine_then", "As you like."},
    {"mart", "welcome", "Look around! What\nshall it be?"},
    {"mart", "buy_intro", "Take your pick."},
    {"mart", "final_price", "<RAM_CF4B>?\nThat makes ¥<NUM_FF9F>."},
    {"mart", "thanks", "Here it is. Good\nday!"},
    {"mart", "no_money", "That is too little."},
    {"mart", "pack_full", "Your bag is full."},
    {"mart", "sell_intro", "What have you got?"},
    {"mart", "sell_price", "That is worth\n¥<NUM_FF9F>."},
    {"mart", "bag_empty", "You have nothing."},
    {"mart", "cant_buy", "Nobody wants that."},
    {"mart", "come_again", "Come again!"},
    {"mart", "ask_more", "Anything else?"},
    {"party_menu", "normal", "Who is it?"},
    {"party_menu", "item_use", "For whom is it?"},
    {"party_menu", "battle", "Who goes out?"},
    {"party_menu", "use_tm", "Who shall learn it?"},
    {"party_menu", "swap", "Change with whom?"},
    {"item_use", "not_time", "<PLAYER>! There is a\ntime for that."},
    {"item_use", "not_yours", "It is not yours."},
    {"item_use", "no_effect", "Nothing happens."},
    {"item_use", "no_cycling", "Not on wheels here."},
    {"start_menu", "cannot_use_items", "No items here."},
    {"start_menu", "cannot_get_off", "Stay on it here."},
    {"field_move", "not_healthy_enough", "It is too weak."},
    {"coin_case", "coins", "Coins:\n<NUM_D5A4>"},
    {"safari_labels", "steps", "/500"},
    {"safari_labels", "balls", "BALL×"},
    {"elevator", "which_floor", "Up or down?"},
};

} // namespace

Record gen1_words() {
    Record runs;
    for (const Words& words : WORDS) {
        // The first line of a run finds a new value and turns it into an object; later lines add
        // to that object. The three pc lines thus become one record with three texts.
        Value& run = runs[words.run];
        (run.is_object() ? run.get_object() : run.emplace_object())[words.name] = words.text;
    }
    return runs;
}

std::map<std::string, Bytes> gen1_sheets(const RomCache& country) {
    std::map<std::string, Bytes> made;
    for (const Sheet& sheet : SHEETS) {
        // The number of tiles is needed before anything is copied, because it sets both the size
        // of the sheet and the length of its pixel rows.
        int tiles = 0;
        for (const Piece& piece : sheet.pieces) {
            tiles += piece.count;
        }
        Bytes& shades = made[RomCache::tile(sheet.name)];
        // The new bytes are zero, and a tile that its source does not hold stays that way.
        shades.resize(static_cast<std::size_t>(tiles) * TileStrip::TILE_PIXELS);
        // Counts on across the pieces, so that each starts where the one before it ended.
        int at = 0;
        for (const Piece& piece : sheet.pieces) {
            // Read from the cache and not from made, so the battle_font built here does not change
            // what battle_hud_1 takes from the sheet of that name.
            const Bytes source = country.read_indices(RomCache::tile(piece.sheet));
            const TileStrip strip(source);
            // The target place advances even for a missing tile, which keeps the later ones where
            // they belong.
            for (int tile = piece.first; tile < piece.first + piece.count; ++tile, ++at) {
                for (int y = 0; y < TILE && strip.holds(tile); ++y) {
                    // The tiles lie in a single line, so one pixel row of the sheet is tiles *
                    // TILE long. With tiles of 8 pixels, row 2 of the last tile of battle_hud_1
                    // starts at 2 * 6 * 8 + 5 * 8 = 136.
                    std::ranges::copy(
                        strip.row(tile, y),
                        shades.begin() + std::ptrdiff_t{y} * tiles * TILE + at * TILE);
                }
            }
        }
    }
    return made;
}

} // namespace tavrel
