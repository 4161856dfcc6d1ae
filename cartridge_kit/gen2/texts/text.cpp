/*
 * Turns the texts of services.txt and battle.txt into blocks for the cartridge. One reader of
 * services.txt goes first to the writer of stubs and then to that of the menus; the battle texts
 * have a reader of their own. Since readers give out texts in the order of the file, the tables
 * and calls here must follow that order within a section. Some texts are also registered as facts
 * by which the program recognizes them.
 */
#include "cartridge_kit/gen2/texts/spoken_texts.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

/// Texts of a section of services.txt and the stubs that lead to them, one behind the other.
struct Stubs {
    // Rows of the same section continue where the one before stopped. The five for "mart" take 2,
    // 21, 2, 1 and 7 texts, 33 in all, so swapping two of them would give the stubs other texts.
    std::string_view section;
    // Rows with the same place fill one block together, so their distances have to rise from row
    // to row.
    const char* place;
    std::size_t count;        ///< of the section's next texts
    std::size_t distance = 0; ///< bytes from the place
    bool third = false;       ///< only the third edition has them
};

// clang-format off
constexpr Stubs STUBS[] = {
    {"mart",             "@mart_text",                     2},
    {"mart",             "@mart_text",                    21,  60},
    {"mart",             "@mart_text",                     2, 357},
    {"mart",             "@mart_text",                     1, 373},
    {"mart",             "@mart_text",                     7, 402},
    {"name rater",       "@name_rater_text",              10},
    {"move deleter",     "@move_deleter_text",             8},
    {"day care",         "@day_care_text",                20},
    {"day care",         "@day_care_not_yet_text",         1},
    {"day care",         "@day_care_egg_text",             5},
    {"day care",         "@day_care_left_with_text",       2},
    {"day care",         "@day_care_compatibility_text",   5},
    {"flundrel",         "@flundrel_measure_text",         1},
    {"flundrel",         "@flundrel_record_text",          1},
    {"lucky number",     "@lucky_number_text",             2},
    {"elevator",         "@elevator_text",                 1},
    {"photo studio",     "@photo_studio_text",             5},
    {"bank of mom",      "@mom_text",                     16},
    {"vell seer",        "@vell_seer_text",                8,   0, true},
    {"vell seer",        "@seer_advice_text",              5,   0, true},
    {"battle tower",     "@battle_tower_excuse_text",      1,   0, true},
    {"battle tower",     "@battle_tower_ready_text",       1,   0, true},
    {"battle tower",     "@battle_tower_rule_text",        6,   0, true},
    {"link",             "@link_cant_battle_text",         1},
    {"link",             "@link_abnormal_mon_text",        1},
    {"link",             "@link_ask_trade_text",           1},
    {"trade",            "@trade_sent_text",               1},
    {"trade",            "@trade_farewell_text",           2},
    {"trade",            "@trade_take_care_text",          1},
    {"trade",            "@trade_sends_text",              2},
    {"trade",            "@trade_will_trade_text",         2},
    {"mystery gift",     "@mystery_gift_text",             8},
    {"farelle prize",    "@farelle_prize_text",            6,   0, true},
    {"npc trade",        "@npc_trade_cable_text",          2},
    {"npc trade",        "@npc_trade_text",               15},
    {"npc trade newbie", "@npc_trade_newbie_text",         2,   0, true},
    {"bug contest",      "@bug_contest_text",              1},
    {"bug contest",      "@bug_contest_text",              2,  18},
    {"bug contest",      "@bug_contest_text",              2,  41},
    {"bug contest",      "@bug_contest_text",              1,  64},
};
// clang-format on

/// Texts by which the program knows a section.
struct Known {
    // Both must match: the heading of the section and the text's own name. A row that matches
    // nothing is passed over without complaint, so renaming a text in services.txt means renaming
    // it here too.
    std::string_view section, text;
    const char* fact;
};
constexpr Known KNOWN[] = {
    {"mart", "welcome", "mart_text.welcome"},
    {"name rater", "hello", "name_rater_text.hello"},
    {"move deleter", "intro", "move_deleter_text.intro"},
    {"day care", "man_intro", "day_care_text.man_intro"},
    {"flundrel", "measure", "special_text.flundrel"},
    {"lucky number", "match_party", "special_text.lucky_number"},
    {"photo studio", "which_mon", "special_text.photo_studio"},
    {"bank of mom", "leaving_1", "special_text.bank_of_mom"},
    {"vell seer", "see_all", "special_text.vell_seer"},
    {"farelle prize", "ask_which_prize", "special_text.farelle_prize"},
    {"mystery gift", "canceled", "special_text.mystery_gift"},
    {"bug contest", "first", "special_text.bug_contest"},
    {"trade", "take_good_care", "special_text.trade"},
    {"npc trade", "cable", "special_text.npc_trade"},
    {"npc trade newbie", "complete_4", "special_text.npc_trade_newbie"},
};

void write_services(Gen2Kit& kit, SpokenTexts& services) {
    // A place can be filled by several rows, so blocks are gathered here and placed after the
    // loop, once each. They are placed in the order of their names, not in that of STUBS.
    std::map<std::string, KitBlock> blocks; // by place
    KitBlock texts;
    for (const Stubs& stubs : STUBS) {
        // Skipped before anything is taken. The sections of such rows belong to the third edition
        // alone, so their counters stay at 0 elsewhere and close() does not report them.
        if (stubs.third && !kit.third()) {
            continue;
        }
        KitBlock& block = blocks[stubs.place];
        // The gap up to the row's distance is filled before its first stub. For
        // "@bug_contest_text" one stub goes to byte 0, two start at 18, two at 41 and one at 64.
        block.fill_to(stubs.distance);
        for (const SpokenText& text : services.take(stubs.section, stubs.count)) {
            // The stub and the text meet through this label, for example "texts.mart.welcome".
            // Names therefore have to differ within a section.
            const std::string label = "texts." + std::string(stubs.section) + "." + text.name;
            block.add_text_stub(label);
            texts.mark(label);
            texts.add(kit.text(text.text));
            for (const Known& known : KNOWN) {
                if (known.section == stubs.section && known.text == text.name) {
                    // Only the opening is compared, up to a line break or a marker, because what
                    // follows is filled in by the game.
                    kit.expect_text(known.fact, opening_of(text.text));
                }
            }
        }
    }
    for (auto& [place, block] : blocks) {
        kit.place(place, std::move(block));
    }
    kit.place("texts.services", std::move(texts));
}

void write_menu(Gen2Kit& kit, SpokenTexts& services) {
    constexpr std::size_t ROWS = 9, PACK = 14, THIRD_PACK = 16;
    const std::vector<SpokenText> menu = services.take("start menu", ROWS);
    KitBlock descriptions;
    for (const SpokenText& text : menu) {
        descriptions.add(kit.rows(text.text));
    }
    kit.place("@menu_text.descriptions", std::move(descriptions));
    // front() and back() are valid even if the section is too short, since take() always returns
    // nine texts and makes up the missing ones as empty.
    kit.expect_text("menu_text.first", menu.front().text);
    kit.expect_text("menu_text.last", menu.back().text);

    // Texts marked for other editions were dropped while reading, so these counts hold for what is
    // left.
    for (const SpokenText& text : services.take("pack", kit.third() ? THIRD_PACK : PACK)) {
        // The name in the file decides the place: the same string serves with an @ as the label
        // and without it as the fact.
        const std::string place = "menu_text." + text.name;
        kit.place("@" + place, kit.text(text.text));
        kit.expect_text(place, opening_of(text.text));
    }
}

/// They follow one another without a gap, but for a forgotten byte in the third edition.
void write_battle(Gen2Kit& kit) {
    constexpr std::size_t COUNT = 189, THIRD_COUNT = 193, GAP = 59;
    SpokenTexts battle(kit, "battle.txt");
    KitBlock texts;
    std::size_t number = 0;
    for (const SpokenText& text : battle.take("battle", kit.third() ? THIRD_COUNT : COUNT)) {
        // The number is compared before it is raised, so the extra byte comes after 59 texts and
        // before the 60th. In the other editions the left side is false and nothing is counted.
        if (kit.third() && number++ == GAP) {
            texts.add(END_OF_TEXT);
        }
        texts.add(kit.text(text.text));
        if (text.name == "CriticalHitText") {
            kit.expect_text("battle_text.CriticalHitText", text.text);
        }
    }
    // Marked after the last text, so the label stands for the first byte behind them all.
    texts.mark("@battle_text.end");
    kit.place("@battle_text.start", std::move(texts));
    battle.close();
}

} // namespace

void write_texts(Gen2Kit& kit) {
    SpokenTexts services(kit, "services.txt");
    write_services(kit, services);
    write_menu(kit, services);
    write_battle(kit);
    // Closing has to wait for the menus: before write_menu their sections would still have a
    // counter of 0, and texts left over in them would go unreported.
    services.close();
}

} // namespace tavrel
