/*
 * Turns types.txt into a chart of type against type and puts type names and chart into the
 * cartridge. The reader turns signs into rows of attacker, defender and tenths, using the numbers
 * that the file gives its types. The writer brings the ordinary rows to a fixed count, so that the
 * marker behind them keeps its offset, and lets the seen_through rows follow that marker.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/creatures/type_chart.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/terminators.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr std::size_t CHART_ROWS = 108;
constexpr int FORESIGHT = 254;

struct Sign {
    std::string_view letter;
    int tenths;
};
// Any other word yields no row at all, so a pairing without an effect takes no room in the chart.
constexpr Sign SIGNS[] = {{"+", 20}, {"-", 5}, {"0", 0}, {"o", 0}};

} // namespace

TypeChart read_type_chart(KitCartridge& kit) {
    TypeChart chart;
    chart.names.fill("???");
    chart.names[TypeChart::BIRD] = "BIRD"; // every cartridge has a type that nothing belongs to
    std::vector<std::vector<std::string_view>> types;
    const std::vector<SourceLine> lines = kit.country("types.txt");
    const std::vector<Statement> statements = statements_of(lines);
    for (const Statement& statement : statements) {
        const std::vector<std::string_view> words = words_of(statement);
        const int number = words.size() > 2 ? number_word(words[2]) : -1;
        // The table must be square: with 17 statements, each needs 20 words, three in front and 17
        // signs.
        if (words.size() != statements.size() + 3 || number < 0 || number >= TypeChart::TYPES) {
            kit.complain("types.txt", statement.line,
                         "A type has a name, a number and a sign for each type.");
            continue;
        }
        chart.names[static_cast<std::size_t>(number)] = words[1];
        chart.numbers.push_back(number);
        types.push_back({words.begin() + 3, words.end()});
    }
    for (std::size_t type = 0; type < types.size(); ++type) {
        // Column i belongs to the i-th accepted statement, so chart.numbers turns both indexes
        // into type numbers.
        for (std::size_t i = 0; i < std::min(types.size(), types[type].size()); ++i) {
            const std::string_view letter = types[type][i];
            if (const auto* sign = std::ranges::find(SIGNS, letter, &Sign::letter);
                sign != std::end(SIGNS)) {
                (letter == "o" ? chart.seen_through : chart.rows)
                    .push_back({chart.numbers[type], chart.numbers[i], sign->tenths});
            }
        }
    }
    return chart;
}

void write_types(Gen2Kit& kit) {
    TypeChart types = read_type_chart(kit);
    std::vector<TypeChart::Row>& rows = types.rows;
    // The filling below needs at least one row, for rows.end() - 1, and at least one type, for the
    // remainder.
    if (rows.empty() || rows.size() > CHART_ROWS) {
        kit.complain(format_text("types.txt has %zu signs, and there is room for %zu.", rows.size(),
                                 CHART_ROWS));
        return;
    }
    // What is left over speaks of the type that nothing belongs to.
    while (rows.size() < CHART_ROWS) {
        // Goes in before the last row, which therefore stays last. With 17 types and 100 rows, the
        // first filler names numbers[15], since 100 % 17 is 15, and the third starts again at
        // numbers[0].
        rows.insert(rows.end() - 1,
                    {TypeChart::BIRD, types.numbers[rows.size() % types.numbers.size()], 5});
    }
    kit.expect_text("first_type", types.names.front());
    kit.expect_text("last_type", types.names.back());

    KitBlock pointers, texts, chart;
    for (int number = 0; const std::string& name : types.names) {
        const std::string label = "types.name." + std::to_string(number++);
        pointers.add_near(label);
        texts.mark(label);
        texts.add(kit.string(name));
    }
    // The names join the block of their pointers, so that both are placed together.
    pointers.add(texts);
    kit.place("@type_names", std::move(pointers));

    for (const auto& [attacker, defender, tenths] : rows) {
        chart.add({attacker, defender, tenths});
    }
    chart.add(FORESIGHT);
    for (const auto& [attacker, defender, tenths] : types.seen_through) {
        chart.add({attacker, defender, tenths});
    }
    chart.add(END_OF_LIST);
    kit.place("@type_matchups", std::move(chart));
}

} // namespace tavrel
