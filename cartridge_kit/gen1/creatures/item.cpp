/*
 * Writes the item tables of the first generation: names, prices, key flags, the prices of TMs and
 * two lists of what can be used. Shared prices are read first, then the generation's own list,
 * which may take a price from them or name another. Item names are registered with the kit on the
 * way. The tables are written in order of number, so an item has the same place in names, prices
 * and flags.
 */
#include <algorithm>
#include <array>
#include <map>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr std::size_t ITEMS = 83;

/// The floors of elevators, whose names lie behind those of the items.
constexpr const char* FLOORS[] = {"B2F", "B1F", "1F", "2F", "3F",  "4F",  "5F",
                                  "6F",  "7F",  "8F", "9F", "10F", "11F", "B4F"};

/// What is used on a creature, and what closes the bag first.
constexpr std::initializer_list<int> FOR_PARTY = {
    10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 32, 33, 34, 35, 36, 37, 38, 39,
    40, 47, 52, 53, 54, 60, 61, 62, 65, 66, 67, 68, 79, 80, 81, 82, 83, 255};
// Both lists end with 255, which lies beyond the items, and it is written along with them.
constexpr std::initializer_list<int> CLOSING = {29, 71, 73, 76, 77, 78, 255};

/// A TM costs so many thousands; two of them share a byte.
constexpr std::size_t TM_PAIRS = 25;
// A 3 in each half of the byte, so every TM costs 3000; 25 bytes serve 50 of them.
constexpr std::uint8_t TM_PRICES = 0x33;

// Numbers that the file leaves out keep these values, so the tables have no gaps.
struct Item {
    std::string name = "ODDMENT";
    int price = 0;
    bool key = false;
};

/// What things cost on all cartridges, by name.
std::map<std::string, int, std::less<>> read_prices(Gen1Kit& kit) {
    std::map<std::string, int, std::less<>> prices;
    const std::vector<SourceLine> lines = kit.country("items.txt");
    for (const Statement& item : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(item);
        // The second word is the name and the fourth the price. Shorter statements are passed
        // over, and of two with the same name emplace keeps the first.
        if (words.size() > 3) {
            prices.emplace(words[1], number_word(words[3]));
        }
    }
    return prices;
}

/// Two digits a byte, the highest first.
void add_price(KitBlock& prices, int price) {
    // A price of 9800 gives the pairs 0, 98 and 0, written as 0x00, 0x98, 0x00. Three bytes hold
    // up to 999999.
    for (const int unit : {10000, 100, 1}) {
        const int pair = price / unit % 100;
        prices.add(pair / 10 << 4 | pair % 10);
    }
}

// Numbers run on from the first: HM01 to HM05 are 196 to 200, and TM01 to TM50 are 201 to 250.
void add_machines(Gen1Kit& kit, const char* kind, int first, int count) {
    for (int machine = 1; machine <= count; ++machine) {
        kit.names.add("item", format_text("%s%02d", kind, machine), first + machine - 1);
    }
}

} // namespace

void Gen1Topics::write_items(Gen1Kit& kit) {
    constexpr const char* FILE = "first/items.txt";
    const auto usual = read_prices(kit);
    std::array<Item, ITEMS> items;
    const std::vector<SourceLine> lines = kit.country(FILE);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words.size() == 3 && words[1] == "is") {
            // Gives a second name to something already registered, so that must come earlier. If
            // the kit does not know it, the new name gets 0.
            kit.names.add("item", std::string(words[0]),
                          kit.names.find("item", words[2]).value_or(0));
            continue;
        }
        const int number = number_word(words[0]);
        const auto shared = words.size() == 2 ? usual.find(words[1]) : usual.end();
        // A third word is the price; without one the shared price counts. If there is neither, -1
        // makes the check below refuse the item.
        const int price = words.size() > 2        ? number_word(words[2])
                          : shared != usual.end() ? shared->second
                                                  : -1;
        // The price is tested before the length of the name, since a statement of one word has
        // price -1 and no words[1] to look at.
        if (number < 1 || number > std::ssize(items) || price < 0 || words[1].size() > 12) {
            kit.complain(FILE, statement.line, "An item has a number, a name and a price.");
            continue;
        }
        items[static_cast<std::size_t>(number) - 1] = {name_word(words[1]), price,
                                                       words.back() == "key"};
        // Registered as the file spells it, while the table holds what name_word makes of it.
        kit.names.add("item", std::string(words[1]), number);
    }
    add_machines(kit, "HM", 196, 5);
    add_machines(kit, "TM", 201, 50);
    kit.expect_text("first_item", items.front().name);
    kit.expect_text("last_floor", FLOORS[std::size(FLOORS) - 1]);

    KitBlock names, prices;
    // One bit an item, rounded up: 83 items need 11 bytes.
    Bytes keys((ITEMS + 7) / 8);
    for (std::size_t i = 0; i < items.size(); ++i) {
        names.mark("items." + std::to_string(i + 1));
        names.add(kit.string(items[i].name));
        add_price(prices, items[i].price);
        // The lowest bit comes first: item 10 has index 9 and so bit 1 of the second byte.
        keys[i / 8] |= static_cast<std::uint8_t>(items[i].key << i % 8);
    }
    for (const char* floor : FLOORS) {
        names.add(kit.string(floor));
    }
    kit.place("@item_names", std::move(names));
    kit.place("@item_prices", std::move(prices));
    kit.place("@key_item_flags", std::move(keys));
    kit.place("@tm_prices", Bytes(TM_PAIRS, TM_PRICES));
    for (const auto& [place, list] :
         {std::pair("@usable_items_party", FOR_PARTY), std::pair("@usable_items_close", CLOSING)}) {
        KitBlock block;
        block.add(list);
        kit.place(place, std::move(block));
    }
}

} // namespace tavrel
