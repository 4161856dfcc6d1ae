#include <algorithm>
#include <array>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

/// Every cartridge has a type that nothing belongs to, and numbers without a type.
constexpr int TYPES = 28, BIRD = 6;

constexpr std::size_t CHART_ROWS = 108;
constexpr int FORESIGHT = 254, END = 255;

struct Sign {
    std::string_view letter;
    int tenths;
};
constexpr Sign SIGNS[] = {{"+", 20}, {"-", 5}, {"0", 0}, {"o", 0}};

struct Type {
    std::string name;
    int number;
    std::vector<std::string> against;
};

std::vector<Type> read_types(Gen2Kit& kit) {
    std::vector<Type> types;
    const std::vector<SourceLine> lines = kit.country("types.txt");
    const std::vector<Statement> statements = statements_of(lines);
    for (const Statement& statement : statements) {
        const std::vector<std::string_view> words = words_of(statement);
        const int number = words.size() > 2 ? number_word(words[2]) : -1;
        if (words.size() != statements.size() + 3 || number < 0 || number >= TYPES) {
            kit.complain("types.txt", statement.line,
                         "A type has a name, a number and a sign for each type.");
            continue;
        }
        types.push_back({std::string(words[1]), number, {words.begin() + 3, words.end()}});
    }
    return types;
}

} // namespace

void write_types(Gen2Kit& kit) {
    const std::vector<Type> types = read_types(kit);
    std::array<std::string, TYPES> names;
    names.fill("???");
    names[BIRD] = "BIRD";

    std::vector<std::array<int, 3>> rows, seen_through;
    for (const Type& type : types) {
        names[static_cast<std::size_t>(type.number)] = type.name;
        for (std::size_t i = 0; i < std::min(types.size(), type.against.size()); ++i) {
            const std::string& letter = type.against[i];
            if (const auto* sign = std::ranges::find(SIGNS, letter, &Sign::letter);
                sign != std::end(SIGNS)) {
                (letter == "o" ? seen_through : rows)
                    .push_back({type.number, types[i].number, sign->tenths});
            }
        }
    }
    if (rows.empty() || rows.size() > CHART_ROWS) {
        kit.complain(format_text("types.txt has %zu signs, and there is room for %zu.", rows.size(),
                                 CHART_ROWS));
        return;
    }
    // What is left over speaks of the type that nothing belongs to.
    while (rows.size() < CHART_ROWS) {
        rows.insert(rows.end() - 1, {BIRD, types[rows.size() % types.size()].number, 5});
    }
    kit.expect_text("first_type", names.front());
    kit.expect_text("last_type", names.back());

    KitBlock pointers, texts, chart;
    for (int number = 0; const std::string& name : names) {
        const std::string label = "types.name." + std::to_string(number++);
        pointers.add_near(label);
        texts.mark(label);
        texts.add(kit.string(name));
    }
    pointers.add(texts);
    kit.place("@type_names", std::move(pointers));

    for (const auto& [attacker, defender, tenths] : rows) {
        chart.add({attacker, defender, tenths});
    }
    chart.add(FORESIGHT);
    for (const auto& [attacker, defender, tenths] : seen_through) {
        chart.add({attacker, defender, tenths});
    }
    chart.add(END);
    kit.place("@type_matchups", std::move(chart));
}

} // namespace tavrel
