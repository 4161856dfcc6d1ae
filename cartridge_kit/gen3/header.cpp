/*
 * Fills in the part of the cartridge header that names the game: title, code, maker and version,
 * chosen by the kit's id.
 */
#include <map>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

void Gen3Topics::write_header(Gen3Kit& kit) {
    struct Known {
        std::string_view code;
        int version;
    };
    static const std::map<std::string_view, Known> CODES = {
        {RomRegistry::FALVIK, {"KTFA", 2}},  {RomRegistry::PELLISK, {"KTPA", 2}},
        {RomRegistry::HADRUNE, {"KRHA", 1}}, {RomRegistry::WENTHAL, {"KRWA", 1}},
        {RomRegistry::THESSOL, {"KRTA", 0}},
    };
    constexpr std::size_t TITLE_LETTERS = 12;
    // Throws for an id that is not listed.
    const Known& known = CODES.at(kit.id());
    KitBlock header;
    header.add_field(bytes_of("OUR COUNTRY"), TITLE_LETTERS, 0);
    header.add(bytes_of(known.code));
    header.add(bytes_of("00")); // nobody made it
    header.add(0x96);           // every cartridge has this byte here
    // Counted from the block's start, which lies at 0xA0, so the version comes to 0xBC.
    header.fill_to(0x1C);
    header.add({known.version, 0});
    kit.place("header", std::move(header), Place::at(0xA0));
}

} // namespace tavrel
