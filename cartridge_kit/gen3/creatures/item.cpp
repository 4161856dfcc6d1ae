/*
 * Reads items.txt and writes the item table in the length that the edition's layout asks for.
 * read_items numbers the items and makes their names known, and write_items turns them into rows,
 * filling the numbers behind them with a stand-by item.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/creatures/descriptions.h"
#include "cartridge_kit/gen3/gen3_kit.h"

namespace tavrel {

namespace {

constexpr std::size_t NAME_BYTES = 14;

/// Where a kind of item is kept, and what it is used for outside.
struct Kind {
    std::string_view word;
    int pocket, use;
};
// The first three are pockets, the last three are uses outside.
constexpr int THINGS = 1, BALLS = 2, KEYS = 5, ON_ONE = 1, OUTSIDE = 2, NOWHERE = 4;
constexpr Kind KINDS[] = {{"ball", BALLS, NOWHERE},     {"key", KEYS, NOWHERE},
                          {"tool", KEYS, OUTSIDE},      {"case", KEYS, NOWHERE},
                          {"medicine", THINGS, ON_ONE}, {"treat", THINGS, ON_ONE},
                          {"outing", THINGS, OUTSIDE}};
constexpr Kind OTHER = {"thing", THINGS, NOWHERE};

struct Item {
    std::string name, description;
    int price = 0;
    Kind kind = OTHER;
};

/// What our country has, one after another from number 1; the numbers of its files are those of
/// 8-bit cartridges.
std::vector<Item> read_items(Gen3Kit& kit) {
    // Takes number 0, so that the first item of the file becomes number 1.
    std::vector<Item> items = {{"????????", "?????", 0}};
    const std::string file = "items.txt";
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] != "item" || words.size() < 5) {
            kit.complain(file, statement.line, "An item has a name, a number, a price and a kind.");
            continue;
        }
        const auto* kind = std::ranges::find(KINDS, words[4], &Kind::word);
        // The size before push_back is the number that the item is about to get. A refused
        // statement uses up no number, so those after it move up.
        kit.names.add("item", std::string(words[1]), static_cast<int>(items.size()));
        // A kind that KINDS doesn't list is no error: the item becomes a plain "thing".
        items.push_back({name_word(words[1]), read_description(kit, file, statement),
                         number_word(words[3]), kind == std::end(KINDS) ? OTHER : *kind});
    }
    return items;
}

} // namespace

void Gen3Topics::write_items(Gen3Kit& kit) {
    std::vector<Item> items = read_items(kit);
    kit.expect_text("first_item", items[1].name);
    // Has to be taken before the resize, as it tells our items from the fillers. The resize also
    // cuts off items beyond item_count.
    const std::size_t ours = items.size();
    items.resize(static_cast<std::size_t>(kit.layout.item_count),
                 {"ODDMENT", "Nobody knows what\nit is for.", 0});
    KitBlock table;
    for (std::size_t number = 0; number < items.size(); ++number) {
        const Item& item = items[number];
        kit.add_name(table, item.name, NAME_BYTES);
        // Fillers carry the number 0 in their row instead of their own place.
        table.add_words({number < ours ? static_cast<int>(number) : 0, item.price});
        table.add({0, 0}); // what it does when held
        table.add_pointer(kit.text_label(item.description));
        const int key = item.kind.pocket == KEYS ? 1 : 0;
        // A "tool" gives {1, 1, 5, 2} and "medicine" gives {0, 0, 1, 1}.
        table.add({key, key, item.kind.pocket, item.kind.use});
        table.add_long(0);
        table.add({item.kind.pocket == BALLS ? 2 : 0, 0, 0, 0});
        table.add_long(0);
        table.add_long(0);
    }
    kit.place_table("items", std::move(table));
}

} // namespace tavrel
