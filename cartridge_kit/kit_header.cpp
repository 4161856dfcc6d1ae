#include "cartridge_kit/kit_header.h"

#include "game/rom/rom_registry.h"

namespace tavrel {

void write_header(KitCartridge& kit, std::string_view title) {
    constexpr int ENTRY = 0x100, TITLE = 0x134, TITLE_LENGTH = 15;
    const bool color = kit.generation() == RomRegistry::GEN2;
    if (title.size() > TITLE_LENGTH) {
        kit.complain("The header has no room for the title " + std::string(title) + ".");
    }
    KitBlock header;
    header.add({0x00, 0xC3, 0x50, 0x01}); // run on at 0x150
    header.fill_to(TITLE - ENTRY);
    header.add_field(bytes_of(title), TITLE_LENGTH, 0);
    header.add({
        color ? 0x80 : 0x00, // runs on both models, in colour on the newer
        'T', 'V',            // who made it
        0x03,                // talks to the television adapter
        color ? 0x10 : 0x13, // hardware with a battery, and with a clock
        color ? 0x06 : 0x05, // 2 MiB or 1 MiB
        0x03,                // 32 KiB of battery memory
        0x01, 0x33, 0x00,    // sold abroad; the maker stands above; first revision
        0x00, 0x00, 0x00,    // check values
        0x18, 0xFE,          // 0x150: nothing runs here, so stay
    });
    kit.place("header", std::move(header), Place::at(ENTRY));
}

} // namespace tavrel
