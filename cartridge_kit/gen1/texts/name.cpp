/*
 * Writes the menus and keyboards for choosing names, and three groups of texts that are found
 * through pointer tables: ratings, trade talk and shared texts. The groups are built alike:
 * pointers go into one block and marked stubs into another, which is then joined on behind, so
 * that the pointers reach the stubs by label and the table keeps its fixed offsets. A single
 * FirstTexts gives out the three sections before it is closed.
 */
#include "cartridge_kit/gen1/texts/first_texts.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

/// Letters to write names with, then the label that changes their case. The last key ends a name.
void add_keyboard(Gen1Kit& kit, KitBlock& keys, std::string_view letters, std::string_view label) {
    constexpr std::size_t KEYS = 45, LABEL = 11;
    constexpr int SIGNS[] = {0x7F, 0xF1, 0x9A, 0x9B, 0x9C, 0x9D, 0x9E, 0x9F, 0xE1, 0xE2,
                             0xE3, 0xE6, 0xE7, 0xEF, 0xF5, 0xF3, 0xF2, 0xF4, 0xF0};
    KitBlock board;
    board.add_field(kit.string(letters), letters.size(), END_OF_TEXT);
    for (const int sign : SIGNS) {
        board.add(sign);
    }
    // 26 letters and 19 signs make the 45 keys, so an alphabet of another length is reported here.
    // With the 11 bytes of the label, a keyboard takes 56.
    if (board.size() != KEYS) {
        kit.complain("A keyboard has 45 keys.");
    }
    board.add_field(kit.string(label), LABEL, END_OF_TEXT);
    keys.add(board);
}

/// The ratings of the index. What was seen and caught stands right before their table.
void write_ratings(Gen1Kit& kit, FirstTexts& texts) {
    constexpr int ROWS = 16, ALL = 152;
    const std::vector<SpokenText> said = texts.take("ratings", ROWS + 1);
    KitBlock table, stubs;
    FirstTexts::add(kit, table, "ratings", said[0]);
    table.mark("@dex_ratings");
    for (int row = 1; row <= ROWS; ++row) {
        const std::string label = "ratings." + std::to_string(row);
        // The limits run 10, 20 and so on to 150, then 152. With its pointer, a row takes three
        // bytes.
        table.add(row < ROWS ? 10 * row : ALL);
        table.add_near(label);
        stubs.mark(label);
        FirstTexts::add(kit, stubs, "ratings", said[static_cast<std::size_t>(row)]);
    }
    table.add(stubs);
    kit.place("ratings", std::move(table));
}

/// Three ways to talk about a trade, five texts each.
void write_trade_talk(Gen1Kit& kit, FirstTexts& texts) {
    constexpr int SETS = 3, TEXTS = 5;
    const std::vector<SpokenText> said = texts.take("trades", std::size_t{SETS} * TEXTS);
    KitBlock sets, pointers, stubs;
    for (int set = 0; set < SETS; ++set) {
        const std::string label = "trades.set." + std::to_string(set);
        sets.add_near(label);
        pointers.mark(label);
        // The three pointers to the sets take 6 bytes and the pointers of a set take 10, so set 1
        // starts at 16 and leads to texts 5 to 9.
        for (int text = set * TEXTS; text < (set + 1) * TEXTS; ++text) {
            const SpokenText& words = said[static_cast<std::size_t>(text)];
            pointers.add_near("trades." + words.name);
            stubs.mark("trades." + words.name);
            FirstTexts::add(kit, stubs, "trades", words);
        }
    }
    sets.add(pointers);
    sets.add(stubs);
    kit.place("@trade_text_pointers", std::move(sets));
}

/// Texts that any map may show by number. They lie in the first bank, which the processor sees all
/// the time.
void write_shared_texts(Gen1Kit& kit, FirstTexts& texts) {
    struct Number {
        std::size_t first, third;
    };
    // Pairs with the texts of the section by position, so both must keep the same order.
    constexpr Number NUMBERS[] = {{1, 1},   {2, 2},   {12, 14}, {13, 15}, {36, 38}, {37, 39},
                                  {38, 40}, {40, 42}, {41, 43}, {42, 44}, {43, 45}, {44, 46},
                                  {50, 52}, {51, 53}, {59, 61}, {61, 63}, {62, 64}, {20, 20},
                                  {21, 21}, {22, 22}, {23, 23}, {24, 24}, {25, 25}};
    constexpr std::size_t FIRST_COUNT = 66, THIRD_COUNT = 68;
    const std::vector<SpokenText> said = texts.take("predefs", std::size(NUMBERS) + 1);
    // The section has one text more than there are pairs in NUMBERS. That last one must be named
    // "other", because numbers without a text of their own lead to its label.
    std::vector<std::string> labels(kit.third() ? THIRD_COUNT : FIRST_COUNT, "predefs.other");
    KitBlock table, stubs;
    for (std::size_t i = 0; i < said.size(); ++i) {
        const std::string label = "predefs." + said[i].name;
        stubs.mark(label);
        FirstTexts::add(kit, stubs, "predefs", said[i]);
        if (i < std::size(NUMBERS)) {
            const std::size_t number = kit.third() ? NUMBERS[i].third : NUMBERS[i].first;
            // Numbers count from 1. The third text has number 12, or 14 on the third edition, and
            // so goes to labels[11] or labels[13].
            labels[number - 1] = label;
            kit.names.add("shared text", said[i].name, static_cast<int>(number));
        }
    }
    for (const std::string& label : labels) {
        table.add_near(label);
    }
    table.add(stubs);
    kit.place("@text_predefs", std::move(table), Place::in_bank(0));
}

} // namespace

void Gen1Topics::write_names(Gen1Kit& kit) {
    kit.expect_text("new_name", "NEW NAME");
    kit.place("@default_names_player", kit.rows("NEW NAME\nROBIN\nALEX\nKIM"));
    kit.place("@default_names_rival", kit.rows("NEW NAME\nMILO\nFINN\nOTTO"));

    KitBlock keys;
    add_keyboard(kit, keys, "abcdefghijklmnopqrstuvwxyz", "UPPER CASE");
    add_keyboard(kit, keys, "ABCDEFGHIJKLMNOPQRSTUVWXYZ", "lower case");
    kit.place("@intro_alphabet", std::move(keys));

    FirstTexts texts(kit);
    write_ratings(kit, texts);
    write_trade_talk(kit, texts);
    write_shared_texts(kit, texts);
    texts.close();
}

} // namespace tavrel
