/*
 * Turns the trades of the country into a table of fixed size, leaving out those with a species
 * that has no name here. The species must therefore have their names before this runs.
 */
#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/terminators.h"
#include "game/gen1/layout/trades.h"

namespace tavrel {

namespace {

/// "trade GIVEN for ASKED called NICKNAME ... speaking 0": empty if this cartridge does not know
/// them both.
KitBlock trade_record(Gen1Kit& kit, const Statement& statement) {
    constexpr int MANNERS = 3;
    std::map<std::string_view, std::string_view> said;
    const std::vector<std::string_view> words = words_of(statement);
    // Words are taken in twos, keyword and value, so their order in the line is free. A keyword
    // said twice keeps its last value.
    for (std::size_t i = 0; i + 1 < words.size(); i += 2) {
        said[words[i]] = words[i + 1];
    }
    const auto given = kit.names.find("species", said["trade"]),
               asked = kit.names.find("species", said["for"]);
    KitBlock record;
    if (given && asked) {
        // The record has the asked species first, the reverse of the line. The remainder keeps the
        // manner below 3: speaking 4 becomes 1.
        record.add({*asked, *given, number_word(said["speaking"]) % MANNERS});
        record.add_field(kit.string(name_word(said["called"])), Gen1Layout::TRADE_NAME_LENGTH,
                         END_OF_TEXT);
    }
    return record;
}

} // namespace

/// The game has more trades than our country: the first ones are offered again.
void Gen1Topics::write_trades(Gen1Kit& kit) {
    constexpr std::size_t SIZE =
        std::size_t{Gen1Layout::TRADE_COUNT} * Gen1Layout::TRADE_RECORD_SIZE;
    const std::vector<SourceLine> lines = kit.country("trades.txt");
    KitBlock table;
    for (const Statement& statement : statements_of(lines)) {
        table.add(trade_record(kit, statement));
    }
    if (table.size() == 0) {
        return kit.complain("trades.txt: Nobody whom this cartridge knows is traded.");
    }
    // Each round doubles the table, so three records become six, then twelve, and the surplus is
    // cut off below. An empty table would never grow, which is why it is turned away above.
    while (table.size() < SIZE) {
        table.add(KitBlock(table));
    }
    table.bytes.resize(SIZE);
    kit.place("@trade_mons", std::move(table));
    KitBlock owner;
    owner.add_field(kit.string("TRAINER"), Gen1Layout::TRADE_NAME_LENGTH, END_OF_TEXT);
    kit.place("@trade_ot_name", std::move(owner));
}

} // namespace tavrel
