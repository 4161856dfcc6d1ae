/*
 * Draws one sheet with the footprints of all 256 creature slots and places it with one bit per
 * pixel. The text file says which sketch belongs to which creatures; the creature list then says
 * which name owns which slot. Slots that no creature claims take the plain creature's name.
 */
#include "cartridge_kit/creatures.h"
#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int SIDE = 2 * TILE;

/// The print of each creature by its name, as country/footprints.txt tells it.
std::map<std::string, std::string, std::less<>> read_prints(Gen2Kit& kit, const SketchBook& signs) {
    std::map<std::string, std::string, std::less<>> prints;
    const std::vector<SourceLine> lines = kit.country("footprints.txt");
    for (const Statement& statement : statements_of(lines)) {
        if (!signs.find(statement.text)) {
            kit.complain("footprints.txt", statement.line, "Nobody has drawn this print.");
            continue;
        }
        for (const SourceLine& line : statement.below) {
            for (const std::string_view name : words_of(line.text)) {
                // A creature named under several prints keeps the last one.
                prints[std::string(name)] = statement.text;
            }
        }
    }
    return prints;
}

} // namespace

void write_footprints(Gen2Kit& kit) {
    constexpr int SLOTS = 256, TO_A_ROW = 8;
    const SketchBook signs(kit, "signs.sketch.txt");
    const auto prints = read_prints(kit, signs);
    std::vector<std::string> owners(SLOTS, plain_creature().name);
    for (const Creature& creature : read_creatures(kit)) {
        // Numbers count from 1 and slots from 0, so a number has to lie between 1 and 256.
        owners[static_cast<std::size_t>(creature.number) - 1] = creature.name;
    }
    // Eight prints side by side: their upper tiles lie before all the lower ones.
    PixelBuffer sheet(TO_A_ROW * SIDE, SLOTS / TO_A_ROW * SIDE);
    for (int slot = 0; slot < SLOTS; ++slot) {
        const auto print = prints.find(owners[static_cast<std::size_t>(slot)]);
        // Prints from the file were looked up in signs while reading, so only a missing "paw" can
        // give null here, and the slot then stays blank.
        const Sketch* sketch = signs.find(print == prints.end() ? "paw" : print->second);
        if (sketch) {
            // Slot 10 goes to column 2 of row 1, which is pixel 32, 16.
            sheet.blit(sketch->front(SIDE), slot % TO_A_ROW * SIDE, slot / TO_A_ROW * SIDE);
        }
    }
    kit.place("@velldex.footprints", VellTiles::encode_tiles(sheet, VellTiles::TileOrder::ROWS, 1));
}

} // namespace tavrel
