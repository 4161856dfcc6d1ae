#include "cartridge_kit/gen2/world/world_maps.h"

namespace tavrel {

namespace {

/// The numbers by which the game itself calls some of them; those of the first two editions and of
/// the third. Maps may call the others by name: "jumpstd nurse".
struct StandardScript {
    const char* name;
    int number, third;
};
constexpr StandardScript SCRIPTS[] = {
    {"nurse", 0, 0},     {"incense", 5, 5}, {"shelf", 6, 6},          {"wall_map", 7, 7},
    {"window", 8, 8},    {"tv", 9, 9},      {"bookshelf", 3, 3},      {"radio", 11, 11},
    {"boulder", 14, 14}, {"rock", 15, 15},  {"contest_over", 22, 22}, {"pc", 43, 49},
};

} // namespace

void name_standard_scripts(Gen2Kit& kit) {
    for (const StandardScript& script : SCRIPTS) {
        kit.names.add("std", script.name, kit.third() ? script.third : script.number);
    }
}

void write_standard_scripts(Gen2Kit& kit) {
    const int count = kit.third() ? 52 : 46, bank = kit.third() ? 47 : 64;
    std::vector<std::string> names(static_cast<std::size_t>(count), "nothing");
    for (const StandardScript& script : SCRIPTS) {
        names[static_cast<std::size_t>(kit.third() ? script.third : script.number)] = script.name;
    }
    KitBlock table;
    for (const std::string& name : names) {
        table.add_far("standard." + name);
    }
    kit.place("standard_scripts", std::move(table), Place::at(BankedAddress{bank, 0x4000}));
    kit.place_scripts("standard", kit.country("standard.txt"));
}

} // namespace tavrel
