/*
 * Writes the names of the types and the chart of what each does to another, both cut down from the
 * chart that read_type_chart gives. Names are reached by number through pointers, while the chart
 * is a plain list of rows up to an end mark.
 */
#include <algorithm>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/creatures/type_chart.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

void Gen1Topics::write_types(Gen1Kit& kit) {
    constexpr int TYPES = 27, STEEL = 9, WATER = 21, FIRE = 20;
    const TypeChart types = read_type_chart(kit);
    kit.expect_text("first_type", types.names.front());
    kit.expect_text("last_type", types.names[TYPES - 1]);

    KitBlock pointers, names;
    for (std::size_t type = 0; type < TYPES; ++type) {
        const std::string label = "types.name." + std::to_string(type);
        pointers.add_near(label);
        names.mark(label);
        names.add(kit.string(types.names[type]));
    }
    pointers.add(names);
    kit.place("@type_names", std::move(pointers), Place::in_bank(kit.layout.type_names_bank));

    std::vector<TypeChart::Row> rows = types.rows;
    // These rows are kept apart in the chart that was read; here they become ordinary ones, and
    // they must join before the filter below to pass through it too.
    rows.insert(rows.end(), types.seen_through.begin(), types.seen_through.end());
    // A row goes if either side is steel or has a number above 26, for which no name is written.
    std::erase_if(rows, [](const TypeChart::Row& row) {
        return row.attacker == STEEL || row.defender == STEEL || row.attacker >= TYPES ||
               row.defender >= TYPES;
    });
    // Every cartridge begins with what water does to fire.
    std::stable_partition(rows.begin(), rows.end(), [](const TypeChart::Row& row) {
        return row.attacker == WATER && row.defender == FIRE;
    });
    KitBlock chart;
    for (const auto& [attacker, defender, tenths] : rows) {
        chart.add({attacker, defender, tenths});
    }
    chart.add(END_OF_LIST);
    kit.place("@type_effects", std::move(chart));
}

} // namespace tavrel
