/*
 * Places the texts that lie in runs, with the distances between neighbours given by a table.
 * write_texts walks over RUNS, takes as many texts from a section as the run has offsets, and lets
 * write_run put them into one block. There FirstTexts::add decides by the room up to the next text
 * whether a stub or the words go in, and add_more lays plain strings and prices between or behind
 * the texts. The mart is handled apart, as its greeting is placed by itself in bank 0.
 */
#include "cartridge_kit/gen1/texts/first_texts.h"

namespace tavrel {

namespace {

enum Editions { ALL, THIRD };

/// Texts that lie at fixed distances from each other, with code between them.
struct Run {
    const char* section; ///< of our texts
    const char* place;
    Editions editions;
    // Offsets from the place, in ascending order: the room of a text is the next offset minus its
    // own, which would wrap around to a huge number if the next were smaller.
    std::vector<int> at;
};
// clang-format off
const Run RUNS[] = {
    {"vellcenter", "@vellcenter_text", ALL, {0, 5, 11, 16, 21}},
    {"cable_club", "@cable_club_text", ALL, {0, 5, 10, 15, 21, 26, 31}},
    {"elevator", "@elevator_text", ALL, {0}},
    {"vending", "@vending_text", ALL, {0, 58, 63, 68, 73}},
    {"prizes", "@prize_text", ALL, {0, 6, 11}},
    {"prizes_2", "@prize_text_2", ALL, {0, 5, 11, 17}},
    {"pick_up_item", "@found_item_text", ALL, {0, 6}},
    {"item_use", "@item_use_text", ALL, {0, 5, 10, 25, 30}},
    {"bicycle", "@bicycle_text", ALL, {0, 10}},
    {"vell_flute", "@vell_flute_text", ALL, {0, 5, 10}},
    {"safari_battle", "@safari_battle_text", ALL, {0, 5}},
    {"trainer_ai", "@trainer_ai_text", ALL, {0, 195}},
    {"safari", "@safari_game_over_text", ALL, {0, 5}},
    {"safari_item", "@safari_item_text", ALL, {0, 5}},
    {"start_menu", "@start_menu_text", ALL, {0, 5}},
    {"field_move", "@field_move_text", ALL, {0, 35, 66, 94, 114, 135}},
    {"strength", "@strength_text", ALL, {0, 21, 45, 76}},
    {"cut", "@cut_text", ALL, {0, 29}},
    {"surf", "@surf_text", ALL, {0, 17}},
    {"coin_case", "@coin_case_text", ALL, {0}},
    {"party_menu", "@party_menu_text", ALL, {0, 5, 10, 15, 20}},
    {"toss", "@toss_text", ALL, {0, 5, 10}},
    {"pc", "@pc_text", ALL, {0, 5, 10, 15}},
    {"players_pc", "@players_pc_text", ALL, {0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60, 65}},
    {"tobrixs_pc", "@tobrixs_pc_text", ALL, {0, 5, 15, 20, 25, 30, 35, 40}},
    {"tobrixs_pc_2", "@tobrixs_pc_release_text", ALL, {0, 5}},
    {"tobrixs_pc_sleeping", "@tobrixs_pc_sleeping_text", THIRD, {0}},
    {"tobrixs_pc_unhappy", "@tobrixs_pc_unhappy_text", THIRD, {0}},
    {"hollicks_pc", "@hollicks_pc_text", ALL, {0, 5, 11}},
    {"hof_pc", "@hof_pc_text", ALL, {0}},
    {"hall_of_fame", "@hof_dex_text", ALL, {0, 5}},
    {"change_box", "@change_box_text", ALL, {0}},
    {"choose_box", "@choose_box_text", ALL, {0}},
    {"hollicks_aide", "@hollicks_aide_text", ALL, {0, 5, 10, 15, 20, 26}},
    {"evolution", "@evolution_text", ALL, {0, 5, 10, 15}},
    {"stone_refusal", "@stone_refusal_text", THIRD, {0}},
    {"vellcenter_zumbrel", "@vellcenter_zumbrel_text", THIRD, {0}},
    {"print_box", "@print_box_text", THIRD, {0}},
    {"trade_anim", "@trade_anim_text", ALL, {0, 23, 28, 54, 59, 73, 96, 101}},
    {"link", "@link_text", ALL, {0, 5, 10}},
    {"link_version", "@link_version_text", THIRD, {0}},
    {"trade_center", "@trade_center_text", ALL, {0}},
    {"just_a_moment", "@just_a_moment_text", ALL, {0}},
    {"colosseum2", "@colosseum2_text", THIRD, {0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60, 65, 70, 75}},
    {"day_care", "@day_care_text", ALL, {0, 5, 10, 15, 20, 25, 30, 35, 40, 44, 49, 54, 59, 64, 69}},
    {"speech", "@intro_text", ALL, {0, 5, 15, 20, 25}},
    {"names", "@intro_name_text", ALL, {0, 72}},
    {"slots", "@slots_text", ALL, {0, 31, 56, 77, 85, 104, 119, 151, 167}},
    {"npc_trade", "@npc_trade_cable_text", ALL, {0, 5}},
};
// clang-format on
const Run MART = {"mart", "@mart_text", ALL, {0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50}};

/// What else lies in a run: plain strings, and what the drinks machine sells.
void add_more(Gen1Kit& kit, const std::string& place, KitBlock& run) {
    // Offsets in the run, as in Run::at. In the trade center the first string directly follows the
    // stub at 0 and has 17 bytes before the second begins.
    constexpr std::size_t MENU = 5, PRICES = 103, COMPLETED = 5, CANCELED = 22;
    const auto put = [&run](std::size_t at, const Bytes& bytes) {
        // Grows the block first where it ends too early, as for the prices at 103, since the last
        // vending text ends at 78. Inside the run the bytes are just overwritten.
        run.fill_to(at + bytes.size());
        std::ranges::copy(bytes, run.bytes.begin() + static_cast<std::ptrdiff_t>(at));
    };
    if (place == "@trade_center_text") {
        put(COMPLETED, kit.string("That's done!"));
        put(CANCELED, kit.string("No trade today!"));
    } else if (place == "@vending_text") {
        put(MENU, kit.rows("WELL WATER\nFIZZ\nPEAR JUICE\nCANCEL"));
        put(PRICES, {60, 0, 0x02, 0, 61, 0, 0x03, 0, 62, 0, 0x03, 0x50});
    }
}

void write_run(Gen1Kit& kit, const Run& run, std::span<const SpokenText> texts) {
    KitBlock block;
    for (std::size_t i = 0; i < run.at.size(); ++i) {
        const auto at = static_cast<std::size_t>(run.at[i]);
        // From 5 to 11 leaves 6 bytes, enough for a stub; from 40 to 44, in the day care, leaves
        // 4, so that text must fit as it is. The last text has no neighbour and gets room for a
        // stub.
        const std::size_t room = i + 1 < run.at.size() ? run.at[i + 1] - at : FirstTexts::STUB;
        block.fill_to(at);
        FirstTexts::add(kit, block, run.section, texts[i], room);
    }
    add_more(kit, run.place, block);
    kit.place(run.place, std::move(block));
}

} // namespace

void Gen1Topics::write_texts(Gen1Kit& kit) {
    FirstTexts texts(kit);
    for (const Run& run : RUNS) {
        // On other editions, the texts of a run for the third are not even taken.
        if (run.editions == ALL || kit.third()) {
            write_run(kit, run, texts.take(run.section, run.at.size()));
        }
    }
    // Twelve texts for eleven offsets: the first is the greeting, and subspan(1) lines the others
    // up with MART.at.
    const std::vector<SpokenText> mart = texts.take(MART.section, MART.at.size() + 1);
    write_run(kit, MART, std::span(mart).subspan(1));
    texts.place_one("@mart_greeting", "mart", mart.front(), Place::in_bank(0));
    texts.close();
}

} // namespace tavrel
