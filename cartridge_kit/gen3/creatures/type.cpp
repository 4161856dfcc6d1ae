/*
 * Writes the names of the types and the chart of their matchups for the third generation. A type's
 * new number is its place in TYPES, which wide_type finds from the 8-bit number. The names are
 * stored in that same order, and the chart's rows pass through wide_type on their way in.
 */
#include <algorithm>
#include <string_view>

#include "cartridge_kit/gen2/creatures/type_chart.h"
#include "cartridge_kit/gen3/creatures/wide_types.h"
#include "cartridge_kit/gen3/gen3_kit.h"

namespace tavrel {

namespace {

constexpr int NOBODY = 6; ///< the 8-bit type that nothing belongs to
constexpr std::size_t NAME_BYTES = 7;
constexpr int FORESIGHT = 254, END = 255;

struct Type {
    int narrow; ///< its number on 8-bit cartridges
    std::string_view name;
};
constexpr Type TYPES[] = {
    {0, "NORMAL"}, {1, "FIGHT"},   {2, "FLYING"},  {3, "POISON"},   {4, "GROUND"},  {5, "ROCK"},
    {7, "BUG"},    {8, "GHOST"},   {9, "STEEL"},   {NOBODY, "???"}, {20, "FIRE"},   {21, "WATER"},
    {22, "GRASS"}, {23, "ELECTR"}, {24, "PSYCHC"}, {25, "ICE"},     {26, "DRAGON"}, {27, "DARK"}};

void add_rows(KitBlock& chart, const std::vector<TypeChart::Row>& rows) {
    for (const auto& [attacker, defender, tenths] : rows) {
        chart.add({wide_type(attacker), wide_type(defender), tenths});
    }
}

} // namespace

int wide_type(int type) {
    // FIRE, 20 before, stands in row 10 and so becomes 10. A number that no row has gives 18, the
    // length of the list.
    const auto* found = std::ranges::find(TYPES, type, &Type::narrow);
    return static_cast<int>(found - TYPES);
}

void Gen3Topics::write_types(Gen3Kit& kit) {
    KitBlock names, matchups;
    for (const Type& type : TYPES) {
        kit.add_name(names, type.name, NAME_BYTES);
    }
    kit.place_table("type_names", std::move(names));
    kit.expect_text("first_type", TYPES[0].name);
    kit.expect_text("last_type", TYPES[std::size(TYPES) - 1].name);

    const TypeChart chart = read_type_chart(kit);
    add_rows(matchups, chart.rows);
    // Both markers go in as they are, past wide_type: this one parts the plain rows from
    // seen_through, the other closes the table.
    matchups.add({FORESIGHT, FORESIGHT, 0});
    add_rows(matchups, chart.seen_through);
    matchups.add({END, END, 0});
    kit.place_table("type_effectiveness", std::move(matchups));
}

} // namespace tavrel
