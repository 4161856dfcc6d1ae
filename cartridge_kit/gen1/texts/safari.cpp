/*
 * Places the labels, the battle menu and the texts of the safari game; the third edition gets its
 * additional texts from the same section.
 */
#include "cartridge_kit/gen1/texts/first_texts.h"

namespace tavrel {

void Gen1Topics::write_safari(Gen1Kit& kit) {
    KitBlock labels;
    labels.add(kit.string("/500"));
    labels.add(kit.string("BALL×"));
    kit.place("@safari_steps_labels", std::move(labels));
    kit.place("@safari_battle_menu_text", kit.rows("BALL×       BAIT\nTHROW ROCK  RUN"));

    FirstTexts texts(kit);
    // Positions in the section: text 0 serves every edition, 1 and 2 share a block, 3 stands
    // alone, and 4 to 8 are the lines. Other editions take LOW_COST texts, that is one.
    constexpr std::size_t LOW_COST = 1, ONE_BALL = 3, NAGS = 4, ALL = 9;
    const std::vector<SpokenText> said = texts.take("safari_game", kit.third() ? ALL : LOW_COST);
    texts.place_one("@safari_out_of_balls_text", "safari_game", said[0]);
    if (kit.third()) {
        KitBlock low_cost, lines, stubs;
        for (std::size_t text = LOW_COST; text < ONE_BALL; ++text) {
            FirstTexts::add(kit, low_cost, "safari_game", said[text]);
        }
        kit.place("@safari_low_cost_text", std::move(low_cost));
        texts.place_one("@safari_nag_text", "safari_game", said[ONE_BALL]);
        for (std::size_t text = NAGS; text < ALL; ++text) {
            const std::string label = "safari." + said[text].name;
            // Five pointers take ten bytes, and the stubs follow them in the same order.
            lines.add_near(label);
            stubs.mark(label);
            FirstTexts::add(kit, stubs, "safari_game", said[text]);
        }
        lines.add(stubs);
        kit.place("@safari_nag_lines", std::move(lines));
    }
}

} // namespace tavrel
