#include <cctype>
#include <string_view>

#include "cartridge_kit/gen3/gen3_kit.h"

namespace tavrel {

namespace {

/// Grounds on which one swims: seas, ponds, falls and currents.
void write_waters(Gen3Kit& kit) {
    constexpr int WATERS[] = {16, 17, 18, 19, 21, 26, 80, 81, 82, 83};
    constexpr std::size_t BEHAVIOURS = 256;
    Bytes marks(BEHAVIOURS);
    for (const int water : WATERS) {
        marks[static_cast<std::size_t>(water)] = kit.is(Gen3Group::HAWE) ? 1 : 2;
    }
    kit.place_table("surfable_behaviors", std::move(marks));
}

} // namespace

/// How objects move by themselves: whether they stray, and where they look at first.
void Gen3Topics::write_movements(Gen3Kit& kit) {
    write_waters(kit);
    // Down, up, left or right; a small letter is for those who stray.
    constexpr std::string_view WAYS =
        "DDdudlr"                  // wanderers
        "UDLRDD"                   // those who stand
        "DLUUDDDDUDDD"             // who look about and turn
        "udlr"                     // to and fro
        "urdluldrlurdruldudlrudlr" // along a route
        "udlrDDudlrD"              // copies, disguises, burials
        "DULRDULRDULRDDULR";       // steps on the spot
    constexpr std::string_view DIRECTIONS = "?DULR";
    const auto count = static_cast<std::size_t>(kit.layout.movement_type_count);
    KitBlock table;
    for (const char way : WAYS.substr(0, count)) {
        table.add(std::islower(way) ? 1 : 0);
    }
    for (const char way : WAYS.substr(0, count)) {
        table.add(static_cast<int>(DIRECTIONS.find(static_cast<char>(std::toupper(way)))));
    }
    kit.place_table("movement_types", std::move(table));
}

} // namespace tavrel
