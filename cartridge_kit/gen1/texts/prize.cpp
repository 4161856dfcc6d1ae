/*
 * Writes the counters where coins buy prizes. Each counter gets a list of numbers and a list of
 * costs, reached through two pointers, while prizes with a level also go to one list of levels
 * that the counters share.
 */
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

struct Prize {
    const char* name;
    int coins, level;
};
struct Counter {
    const char* kind; ///< as names.find() knows it
    Prize prizes[3];
};
constexpr Counter COUNTERS[] = {
    {"species", {{"FIZZCAT", 180, 9}, {"FLITTERN", 500, 8}, {"GLOAMLET", 1200, 17}}},
    {"species", {{"LULLAMB", 2800, 18}, {"KNITTEN", 5500, 25}, {"MIMICLAY", 9999, 26}}},
    {"item", {{"TM23", 3300, 0}, {"TM15", 5500, 0}, {"TM50", 7700, 0}}},
};

} // namespace

void Gen1Topics::write_prizes(Gen1Kit& kit) {
    KitBlock pointers, lists, levels;
    for (const Counter& counter : COUNTERS) {
        KitBlock entries, costs;
        for (const auto& [name, coins, level] : counter.prizes) {
            const int number = kit.names.find(counter.kind, name).value_or(0);
            if (number == 0) {
                kit.complain("Nobody knows the prize " + std::string(name) + ".");
            }
            // An unknown prize still adds its 0, so that the counter keeps three entries in step
            // with its costs.
            entries.add(number);
            for (const int pair : {coins / 100, coins % 100}) { // two digits a byte
                // 1200 becomes 0x12 0x00, and 9999 is the most that two bytes hold this way.
                costs.add(pair / 10 << 4 | pair % 10);
            }
            if (level > 0) {
                levels.add({number, level});
            }
        }
        // counter must stay a reference into COUNTERS, or this difference would not be its
        // position.
        const std::string label = "prizes." + std::to_string(&counter - COUNTERS);
        pointers.add_near(label);
        pointers.add_near(label + ".costs");
        lists.mark(label);
        lists.add(entries);
        lists.add(END_OF_TEXT);
        lists.mark(label + ".costs");
        lists.add(costs);
        lists.add(END_OF_TEXT);
    }
    pointers.add(lists);
    kit.place("@prize_menus", std::move(pointers));
    kit.place("@prize_mon_levels", std::move(levels));
}

} // namespace tavrel
