#include <algorithm>

#include "cartridge_kit/gen1/world/first_world.h"
#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "cartridge_kit/gen2/screens/screen_art.h"
#include "cartridge_kit/land/walkers.h"
#include "cartridge_kit/tile_book.h"
#include "cartridge_kit/tile_sheets.h"
#include "game/core/handheld.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/species.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

constexpr int SIDE = 2 * TILE;

/// A quarter of the bubble in which creatures travel along the cable. It is an icon of its own.
constexpr std::size_t BUBBLE_ICON = 14;

/// The third edition's companion has the one behind it, and looks there as it does on maps.
constexpr std::size_t COMPANION_ICON = 15;
constexpr std::string_view COMPANION = "BROLLYFROG";

PixelBuffer companion_icon(Gen1Kit& kit) {
    constexpr std::size_t IN_A_HOP = 3;
    const std::vector<PixelBuffer> pictures = read_companion(kit);
    PixelBuffer icon(SIDE, 2 * SIDE);
    icon.blit(pictures[0], 0, 0);
    icon.blit(pictures[IN_A_HOP], 0, SIDE);
    return icon;
}

PixelBuffer bubble(KitCartridge& kit) {
    PixelBuffer quarter =
        cut(ScreenArt(kit).scene("bubble", {2 * SIDE, 2 * SIDE}), {0, 0, SIDE, SIDE});
    for (std::uint8_t& shade : quarter.pixels) {
        shade = shade == 0 ? 0 : 2; // the movie shows the light one as white
    }
    PixelBuffer icon(SIDE, 2 * SIDE);
    icon.blit(quarter, 0, 0);
    icon.blit(quarter, 0, SIDE);
    return icon;
}

/// Creatures in the party's list. There are fourteen; whoever has none looks like the first.
void write_icons(Gen1Kit& kit) {
    std::map<int, std::size_t> dex_of;
    for (std::size_t dex = 1; dex <= SPECIES_COUNT; ++dex) {
        dex_of[Gen1Kit::index_of(static_cast<int>(dex))] = dex;
    }
    std::vector<PixelBuffer> icons;
    std::vector<std::size_t> of_species(SPECIES_COUNT + 2);
    for (const CreatureIcon& icon : read_icons(kit)) {
        bool known = false;
        for (const std::string& name : icon.creatures) {
            const auto species = kit.names.find("species", name);
            if (species && icons.size() < BUBBLE_ICON) {
                of_species[dex_of[*species]] = icons.size();
                known = true;
            }
        }
        if (known) {
            icons.push_back(icon.picture);
        }
    }
    if (icons.empty()) {
        return kit.complain("icons.txt: There is nobody whom this cartridge knows.");
    }
    icons.resize(MON_ICON_NYBBLES, icons.front());
    icons[BUBBLE_ICON] = bubble(kit);
    if (const auto companion = kit.names.find("species", COMPANION); companion && kit.third()) {
        icons[COMPANION_ICON] = companion_icon(kit);
        of_species[dex_of[*companion]] = COMPANION_ICON;
    }
    KitBlock species;
    for (std::size_t dex = 1; dex <= SPECIES_COUNT; dex += 2) {
        species.add(static_cast<int>(of_species[dex] << 4 | of_species[dex + 1]));
    }
    kit.place("@mon_icon_species", std::move(species));

    // A picture's two frames lie apart. Each copy loads one icon, the last all that are left.
    const int copies = mon_icon_header_count(kit.id()) / 2;
    KitBlock headers;
    for (int frame = 0; frame < 2; ++frame) {
        const std::string label = "icons.frame." + std::to_string(frame);
        Bytes tiles;
        for (const PixelBuffer& icon : icons) {
            const Bytes own = VellTiles::encode_tiles(cut(icon, {0, frame * SIDE, SIDE, SIDE}));
            tiles.insert(tiles.end(), own.begin(), own.end());
        }
        kit.place(label, std::move(tiles));
        for (int copy = 0; copy < copies; ++copy) {
            const int tile = copy * MON_ICON_FRAME_TILES;
            headers.add_address(label, tile * VellTiles::TILE_BYTES);
            headers.add(copy < copies - 1 ? MON_ICON_FRAME_TILES : MON_ICON_FRAME_OFFSET - tile);
            headers.add_bank(label);
            headers.add_word(MON_ICON_VRAM_AT +
                             (frame * MON_ICON_FRAME_OFFSET + tile) * VellTiles::TILE_BYTES);
        }
    }
    kit.place("@mon_icons", std::move(headers));
}

/// What hangs over heads and stands on the healing machine. The program knows three of these sheets
/// by how they begin, so the first rows of their pictures stay as they are.
void write_effects(Gen1Kit& kit) {
    constexpr const char* EMOTES[] = {"question", "happy", "sad", "heart", "bolt", "sleep", "fish"};
    const TileSheets own = read_tile_sheets(kit, "first/tiles.txt"),
                     shared = read_tile_sheets(kit, "effects.txt");
    const auto tiles = [&kit](const TileSheets& sheets, const char* name) {
        return VellTiles::encode_tiles(tile_strip(kit, sheets, name));
    };
    KitBlock emotes(tiles(own, "shock"));
    for (int sheet = 1; sheet < kit.layout.emote_sheets; ++sheet) {
        emotes.add(tiles(shared, EMOTES[sheet - 1]));
    }
    kit.place("@shock_emote_gfx", std::move(emotes));
    kit.place("@smoke_gfx", tiles(own, "smoke"));

    KitBlock machine(tiles(own, "healer"));
    for (const HealMachineSprite& sprite : HEAL_MACHINE_OAM) {
        machine.add(
            {sprite.y, sprite.x, sprite.tile, sprite.mirrored ? HEAL_MACHINE_OAM_XFLIP : 0});
    }
    kit.place("@heal_machine_gfx", std::move(machine));
    kit.place("@town_map_bird", tiles(own, "smoke")); // nothing shows it
}

} // namespace

void Gen1Topics::write_small_pictures(Gen1Kit& kit) {
    write_icons(kit);
    write_effects(kit);
}

} // namespace tavrel
