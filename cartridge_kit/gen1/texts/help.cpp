#include "cartridge_kit/gen1/creatures/population.h"
#include "cartridge_kit/gen1/texts/first_texts.h"
#include "game/gen1/layout/script/opcodes.h"

namespace tavrel {

namespace {

constexpr std::uint8_t RUNS_CODE = 8, RETURN = 0xC9; ///< a text that goes on as machine code

/// Texts that answer the rows of a menu, and the table that leads to them.
void place_replies(Gen1Kit& kit, const char* place, std::span<const SpokenText> texts) {
    KitBlock table, replies;
    for (const SpokenText& text : texts) {
        const std::string label = "help." + text.name;
        table.add_near(label);
        replies.mark(label);
        FirstTexts::add(kit, replies, "help", text);
    }
    table.add(replies);
    kit.place(place, std::move(table));
}

/// Four species that follow one another by their internal numbers.
void place_friends(Gen1Kit& kit) {
    constexpr int FIRST = 61, ADD_A = 0xC6;
    std::string names;
    const std::vector<Creature> population = read_population(kit);
    for (int index = FIRST; index < FIRST + 4; ++index) {
        const auto creature = std::ranges::find(
            population, index, [](const Creature& one) { return Gen1Kit::index_of(one.number); });
        names += creature->name + "\n";
    }
    kit.place("@tobrixs_mon_list_text", kit.rows(names + "CANCEL"));
    kit.place("@tobrixs_species_add", Bytes{ADD_A, FIRST, RETURN});
}

} // namespace

/// Menus that explain something. Scripts show one by printing a text that runs code.
void Gen1Topics::write_help(Gen1Kit& kit) {
    for (const std::string place :
         {"@link_cable_help", "@school_blackboard", "@tobrixs_mirelk_list", "@town_map_text"}) {
        KitBlock menu(Bytes{RUNS_CODE, RETURN});
        menu.mark("hidden." + place); // for signs
        menu.add(Gen1Layout::SCRIPT_LD_HL);
        menu.add_near(place);
        menu.add(Gen1Layout::SCRIPT_JP);
        menu.add_word(kit.layout.print_text);
        kit.place(place, std::move(menu));
    }
    if (kit.annex.empty() || !kit.third()) { // there somebody sings
        KitBlock song(Bytes{RUNS_CODE, RETURN});
        if (kit.third()) { // where scripts go on once it has been sung
            song.mark("@bawlinet_tail");
            song.add(RETURN);
        }
        kit.place("@bawlinet_text", std::move(song));
    }
    kit.place("@how_to_link_text", kit.rows("HOW TO LINK\nCOLOSSEUM\nTRADE CENTER\nSTOP READING"));
    // The cursor stands on the first cell of these rows, not beside them.
    kit.place("@status_ailment_text_1", kit.rows(" SLP\n PSN\n PAR"));
    kit.place("@status_ailment_text_2", kit.rows(" BRN\n FRZ\n QUIT"));
    place_friends(kit);
    kit.place("@bench_guy_texts", Bytes{255}); // in our centre nobody sits down

    FirstTexts texts(kit);
    const auto place_next = [&](const char* place) {
        texts.place_one(place, "help", texts.take("help", 1).front());
    };
    constexpr std::size_t PAGES = 3, WORDS = 5;
    place_next("@link_cable_help_text_1");
    place_next("@link_cable_help_text_2");
    place_replies(kit, "@link_cable_info_texts", texts.take("help", PAGES));
    place_next("@school_blackboard_text_1");
    place_next("@school_blackboard_text_2");
    place_replies(kit, "@blackboard_status_pointers", texts.take("help", WORDS));
    place_next("@tobrixs_list_text_1");
    place_next("@tobrixs_list_text_2");
    texts.close();
}

} // namespace tavrel
