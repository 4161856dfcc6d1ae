/*
 * Turns shops.txt and travel.txt into the tables for shops, fruit trees, spawn points and flights
 * of a Gen2 cartridge, and then has the sounds written. write_world_services is the way in and
 * runs these steps in turn. Words from the text files become numbers by a look-up of their names,
 * so items, maps and landmarks have to be named beforehand. Finished blocks go to the kit under
 * labels that begin with "@".
 */
#include "cartridge_kit/gen2/country_file.h"
#include "cartridge_kit/gen2/world/world_maps.h"
#include "cartridge_kit/sound/sound_writer.h"
#include "cartridge_kit/terminators.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr std::size_t MOST_GOODS = 16;

/// The items that stand below a line.
KitBlock items_below(const CountryFile& file, const Statement& statement) {
    // One entry is added per word, however the words are spread over lines, so the size of the
    // result is the number of items. The limits on goods and trees rely on that.
    KitBlock items;
    for (const SourceLine& line : statement.below) {
        for (const std::string_view word : words_of(line.text)) {
            items.add(file.named(statement, "item", word));
        }
    }
    return items;
}

// Builds a list as count, items and end mark, so three items make five entries. The count comes
// from the finished item block and can't differ from what follows it.
KitBlock goods(const CountryFile& file, const Statement& shop) {
    const KitBlock items = items_below(file, shop);
    if (items.size() > MOST_GOODS) {
        file.complain(shop, format_text("a shop sells up to %zu things", MOST_GOODS));
    }
    KitBlock list;
    list.add(static_cast<int>(items.size()));
    list.add(items);
    list.add(END_OF_LIST);
    return list;
}

/// Goods with a price in each line.
KitBlock priced_goods(const CountryFile& file, const Statement& shop) {
    const std::vector<Statement> rows = statements_of(shop.below);
    KitBlock list;
    list.add(static_cast<int>(rows.size()));
    for (const Statement& row : rows) {
        const std::vector<std::string_view> words = words_of(row);
        if (words.size() != 2) {
            file.complain(row, "a line is \"NAME 450\"");
            continue;
        }
        list.add(file.named(row, "item", words[0]));
        // The item is a single byte but the price a word, because a price such as 450 is more than
        // a byte holds.
        list.add_word(file.number(row, words[1]));
    }
    list.add(END_OF_LIST);
    return list;
}

void write_shops(Gen2Kit& kit) {
    constexpr int SHOPS = 34;
    constexpr std::size_t TREES = 30;
    const CountryFile file(kit, "shops.txt");
    // A shop's number is its place here. A label that stays empty marks a number that shops.txt
    // doesn't use.
    std::vector<std::string> labels(SHOPS);
    std::vector<KitBlock> roofs;
    KitBlock lists;
    for (const Statement& statement : file.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "shop" && words.size() == 3) {
            const int number = file.number(statement, words[2]);
            if (number < 0 || number >= SHOPS) {
                file.complain(statement, "shops have numbers up to 33");
                continue;
            }
            std::string& label = labels[static_cast<std::size_t>(number)];
            label = "shop." + std::string(words[1]);
            kit.names.add("mart", std::string(words[1]), number);
            // The mark has to come right before the list, so that the label leads to its count.
            // When two shops claim one number, the table points to the later.
            lists.mark(label);
            lists.add(goods(file, statement));
        } else if (words[0] == "bargains") {
            kit.place("@bargain_mart", priced_goods(file, statement));
        } else if (words[0] == "roof") {
            // Kept back until the whole file is read, because the number of roof lists decides
            // whether they are placed.
            roofs.push_back(priced_goods(file, statement));
        } else if (words[0] == "fruit") {
            KitBlock trees = items_below(file, statement);
            if (trees.size() != TREES) {
                file.complain(statement,
                              format_text("there are %zu trees, not %zu", trees.size(), TREES));
            }
            kit.place("@fruit_trees", std::move(trees));
        } else {
            file.complain(statement, "nobody knows what this is");
        }
    }
    KitBlock table;
    // The table gets 34 entries whatever the file holds, as it is read by shop number. Numbers
    // without a shop lead to the list of shop 0, so that one must exist.
    for (const std::string& label : labels) {
        table.add_near(label.empty() ? labels[0] : label);
    }
    // The lists follow the pointers in the same block, which keeps them within reach of near
    // pointers.
    table.add(lists);
    kit.place("@mart_table", std::move(table));
    // Same form as the lists from goods(): a count of 2, the items 5 and 18, and the end mark.
    kit.place("@default_mart", Bytes{2, 5, 18, END_OF_LIST}); // whatever happens, these are sold
    if (kit.third() && roofs.size() == 2) {
        kit.place("@rooftop_mart_1", roofs[0]);
        kit.place("@rooftop_mart_2", roofs[1]);
    }
}

/// Where one arrives. Cartridges know these numbers by where they lie on their maps.
struct Spot {
    int x, y;
};
// The place in this list is the spawn number, so the order matters. Its 28 entries also set how
// many places travel.txt can name: 0 to 27.
constexpr Spot SPOTS[] = {{3, 3},   {5, 3},   {5, 6},   {23, 26}, {13, 26}, {19, 22}, {11, 2},
                          {9, 6},   {5, 6},   {9, 30},  {29, 10}, {19, 28}, {11, 12}, {9, 6},
                          {13, 6},  {29, 4},  {31, 26}, {11, 74}, {15, 10}, {23, 44}, {15, 28},
                          {13, 22}, {23, 28}, {15, 14}, {21, 29}, {21, 30}, {23, 20}, {6, 2}};

/// The number behind each place to fly to.
constexpr std::size_t FLIGHTS[] = {14, 15, 16, 18, 20, 22, 21, 19, 23, 24, 25, 26,
                                   2,  3,  4,  5,  7,  6,  8,  10, 9,  11, 12, 13};

void write_arrivals(Gen2Kit& kit) {
    const CountryFile file(kit, "travel.txt");
    struct Place {
        int map = 0, landmark = 1;
    };
    // Places that travel.txt leaves out use the large meadow, where even a far spot such as {11,
    // 74} has to exist. The maps must have their names by now, or this becomes map 0.
    const int wide = kit.names.find("map", LARGE_MEADOW).value_or(0);
    std::vector<Place> places(std::size(SPOTS), Place{wide});
    for (const Statement& statement : file.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        // A negative number turns into a huge one here, so the single upper bound below refuses it
        // too.
        const auto number = static_cast<std::size_t>(file.number(statement, words[0]));
        if (words.size() < 2 || number >= places.size()) {
            file.complain(statement, "a line is \"14 fenmouth FENMOUTH\"");
            continue;
        }
        places[number].map = file.named(statement, "map", words[1]);
        if (words.size() > 2) {
            places[number].landmark = file.named(statement, "landmark", words[2]);
        }
    }
    KitBlock spawns, flights;
    for (std::size_t i = 0; i < places.size(); ++i) {
        // A map number holds two bytes: 0x1803 is written as 24 and 3. For "14 fenmouth FENMOUTH"
        // the spot is SPOTS[14], which is {13, 6}.
        spawns.add({places[i].map >> 8, places[i].map & 0xFF, SPOTS[i].x, SPOTS[i].y});
    }
    // The end is as wide as a row, four bytes.
    spawns.add({END_OF_LIST, END_OF_LIST, END_OF_LIST, END_OF_LIST});
    for (const std::size_t number : FLIGHTS) {
        // FLIGHTS gives the order of the rows, so the first pairs the landmark of place 14 with
        // the number 14.
        flights.add({places[number].landmark, static_cast<int>(number)});
    }
    flights.add(END_OF_LIST);
    kit.place("@spawn_points", std::move(spawns));
    kit.place("@flypoints", std::move(flights));
}

} // namespace

void write_world_services(Gen2Kit& kit) {
    write_shops(kit);
    write_arrivals(kit);
    write_sounds(kit);
}

} // namespace tavrel
