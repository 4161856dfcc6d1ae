#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/world/wide_script.h"

namespace tavrel {

/// The scripts that every cartridge has: how people and signs speak, how battles begin, and what
/// happens when a way opens.
void Gen3Topics::write_standard_scripts(Gen3Kit& kit) {
    constexpr int BATTLES = 5, END = 2, NPC = 2, SIGN = 3, BOX = 4;
    const std::string file = "wide/standard.txt";
    place_wide_scripts(kit, "standard", kit.country(file), {});
    KitBlock table;
    for (int i = 0; i < kit.layout.standard_script_count; ++i) {
        table.add_pointer(i == NPC    ? "standard.person"
                          : i == SIGN ? "standard.board"
                          : i == BOX  ? "standard.box"
                                      : "standard.nothing");
    }
    kit.place_table("standard_scripts", std::move(table));
    for (int i = 0; i < BATTLES; ++i) {
        kit.place_table("trainer_battle_scripts." + std::to_string(i), Bytes{END});
    }
    for (const Gen3Layout::NamedPlace& script : kit.layout.native_scripts) {
        KitBlock code;
        code.add(5); // goes on elsewhere
        code.add_pointer("standard." + std::string(script.name));
        kit.place_table("native_scripts." + std::string(script.name), std::move(code));
    }
}

} // namespace tavrel
