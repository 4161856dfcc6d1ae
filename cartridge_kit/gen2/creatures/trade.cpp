/*
 * Turns the lines of trades.txt into the table of trades, one record of 32 bytes each. Every value
 * is found by the keyword before it, so the parts of a line may come in any order. Species and
 * items must be known to the kit beforehand.
 */
#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/terminators.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr std::size_t TRADES = 6, THIRD_TRADES = 7;
constexpr std::size_t NAME_FIELD = 11;

/// The record of a trade; empty if its line cannot be read.
KitBlock trade_record(Gen2Kit& kit, const Statement& statement, int owner_id) {
    // Gives the word after the first `before`, or an empty one if the keyword is missing or ends
    // the line.
    const auto said = [words = words_of(statement)](std::string_view before) {
        for (std::size_t i = 0; i + 1 < words.size(); ++i) {
            if (words[i] == before) {
                return words[i + 1];
            }
        }
        return std::string_view();
    };
    const auto given = kit.names.find("species", said("trade"));
    const auto asked = kit.names.find("species", said("for"));
    const auto item = kit.names.find("item", said("holding"));
    constexpr int WOMAN = 3;
    // A line ending in "woman" needs no number in the third edition. The others read the number
    // after "speaking" from the same line.
    const int speech =
        kit.third() && statement.text.ends_with(" woman") ? WOMAN : number_word(said("speaking"));
    if (!given || !asked || !item || speech < 0) {
        return {};
    }
    const std::string_view wanted = said("wants");
    KitBlock record;
    record.add({speech, *asked, *given});
    record.add_field(kit.string(name_word(said("called"))), NAME_FIELD, END_OF_TEXT);
    record.add({0x96, 0x66, *item}); // how strong it is, and what it holds
    record.add_word(owner_id);
    record.add_field(kit.string(name_word(said("from"))), NAME_FIELD, END_OF_TEXT);
    // Anything but male or female, also no wish at all, becomes 0.
    record.add({wanted == "male" ? 1 : wanted == "female" ? 2 : 0, 0});
    return record;
}

} // namespace

void write_trades(Gen2Kit& kit) {
    constexpr int FIRST_OWNER = 31507;
    const std::vector<SourceLine> lines = kit.country("trades.txt");
    std::vector<Statement> trades = statements_of(lines);
    if (trades.size() != THIRD_TRADES) {
        kit.complain(format_text("trades.txt must have %zu trades.", THIRD_TRADES));
    }
    // The file serves all editions: outside the third, the seventh trade is dropped here.
    trades.resize(kit.third() ? THIRD_TRADES : TRADES);
    KitBlock table;
    for (int owner = FIRST_OWNER; const Statement& statement : trades) {
        // The owner's number rises even if a record fails, so later trades keep theirs: 31507 to
        // 31513.
        const KitBlock record = trade_record(kit, statement, owner++);
        if (record.size() == 0) {
            kit.complain("trades.txt", statement.line, "Nobody can trade like this.");
        }
        table.add(record);
    }
    kit.place("@world_trades", std::move(table));
}

} // namespace tavrel
