/*
 * Writes the pictures of people, things and creatures that stand on the maps or in the party's
 * list, and of the effects shown around them. The three writers do not depend on each other: each
 * reads its own drawings, places them under labels and writes a table that points to these.
 * Numbers without a drawing borrow the first one, so the tables for sprites and icons keep their
 * full length. The names of the species must be known beforehand, because the icons are assigned
 * by them.
 */
#include <algorithm>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/land/walkers.h"
#include "cartridge_kit/tile_sheets.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int TILE_BYTES = 16;
constexpr int SPECIES = 251, ICONS = 38, ICON_TILES = 8;

/// People and things with their pictures. Numbers that nobody has look like the first of them.
void write_sprites(Gen2Kit& kit) {
    const std::vector<Walker> walkers = read_walkers(kit);
    const int count = kit.third() ? 102 : 95;
    KitBlock records;
    // The first walker stands in for missing numbers below, so there must be one.
    if (walkers.empty()) {
        return;
    }
    for (const Walker& walker : walkers) {
        // The pictures of a walker lie one behind the other under a single label, since its record
        // has one address and one size for them.
        KitBlock pictures;
        for (const PixelBuffer& picture : walker.pictures) {
            pictures.add(VellTiles::encode_tiles(picture));
        }
        kit.place("walkers." + walker.name, std::move(pictures));
    }
    for (int number = 1; number <= count; ++number) {
        const auto found = std::ranges::find(walkers, number, &Walker::number);
        const Walker& walker = found == walkers.end() ? walkers.front() : *found;
        // A walking one says half its size: the steps are there besides.
        const int pictures = std::min<int>(static_cast<int>(walker.pictures.size()), 3);
        records.add_address("walkers." + walker.name);
        // Pictures are two tiles wide. Three of them, 16 pixels high, give 3 * 16 / 8 * 2 * 16 =
        // 192 bytes. With six pictures the size is the same, as no more than three are counted.
        records.add(pictures * walker.pictures[0].height / TILE * 2 * TILE_BYTES);
        records.add_bank("walkers." + walker.name);
        // Kinds are counted from 0 here and from 1 in the cartridge.
        records.add({static_cast<int>(walker.kind) + 1, walker.colours});
    }
    kit.place("@overworld_sprites", std::move(records));
}

/// Creatures in the party's list. Whoever has no icon looks like the first of them.
void write_icons(Gen2Kit& kit) {
    const std::vector<CreatureIcon> drawn = read_icons(kit);
    if (drawn.empty()) {
        return;
    }
    // Species and icons are numbered from 1, so both lists are reached with the number less one.
    std::vector<int> of_species(SPECIES, drawn[0].number);
    std::vector<PixelBuffer> icons(ICONS, drawn[0].picture);
    for (const CreatureIcon& icon : drawn) {
        if (icon.number < 1 || icon.number > ICONS) {
            kit.complain("icons.txt", icon.line, format_text("There are %d icons.", ICONS));
            continue;
        }
        icons[static_cast<std::size_t>(icon.number) - 1] = icon.picture;
        for (const std::string& creature : icon.creatures) {
            const auto species = kit.names.find("species", creature);
            if (!species) {
                kit.complain("icons.txt", icon.line,
                             format_text("Nobody is called %s.", creature.c_str()));
                continue;
            }
            // If several icons name the same creature, the last one counts.
            of_species[static_cast<std::size_t>(*species) - 1] = icon.number;
        }
    }
    KitBlock block;
    for (const int icon : of_species) {
        block.add(icon);
    }
    for (int entry = 0; entry <= ICONS; ++entry) {
        // There is one entry more than there are icons, and entries 0 and 1 both point to the
        // first picture. Entry 3 points (3 - 1) * 8 * 16 = 256 bytes behind the label. This holds
        // as long as each icon is drawn with exactly eight tiles.
        block.add_near("@overworld_icons", std::max(entry - 1, 0) * ICON_TILES * TILE_BYTES);
    }
    // The label is set behind the species and the addresses, where the pictures begin that those
    // addresses count from.
    block.mark("@overworld_icons");
    for (const PixelBuffer& icon : icons) {
        block.add(VellTiles::encode_tiles(icon));
    }
    kit.place("walkers.icons", std::move(block));
}

/// What hangs over heads, lies under feet or shows while something is done with a tree.
void write_effects(Gen2Kit& kit) {
    struct Emote {
        const char* name;
        int tile; ///< of video memory
    };
    constexpr Emote EMOTES[] = {{"shock", 0xF8}, {"question", 0xF8},     {"happy", 0xF8},
                                {"sad", 0xF8},   {"heart", 0xF8},        {"bolt", 0xF8},
                                {"sleep", 0xF8}, {"fish", 0xF8},         {"shadow", 0xFC},
                                {"rod", 0xFC},   {"boulder_dust", 0xFE}, {"grass_rustle", 0xFE}};
    struct Sheet {
        const char* name;
        bool third_only = false;
    };
    constexpr Sheet SHEETS[] = {
        {"headbutt_tree_gfx"},    {"cut_tree_gfx"},     {"cut_grass_gfx"},     {"tovan_fish_gfx"},
        {"nerra_fish_gfx", true}, {"heal_machine_gfx"}, {"thyrwen_gfx", true}, {"held_item_icons"}};
    const TileSheets sheets = read_tile_sheets(kit, "effects.txt");
    const auto tiles_of = [&](std::string_view name) {
        const auto sheet = sheets.find(name);
        if (sheet == sheets.end()) {
            kit.complain("effects.txt: There is no " + std::string(name) + ".");
            // Empty tiles are returned so that the label is still placed and the record that
            // points to it can be resolved.
            return Bytes();
        }
        return VellTiles::encode_tiles(sheet->second);
    };
    constexpr int VIDEO_MEMORY = 0x8000;
    KitBlock records;
    for (const Emote& emote : EMOTES) {
        const std::string label = std::string("walkers.") + emote.name;
        Bytes tiles = tiles_of(emote.name);
        records.add_address(label);
        // The size in bytes must be written before the tiles are moved away below.
        records.add(std::ssize(tiles));
        records.add_bank(label);
        // Tile 0xF8 lies at 0x8000 + 0xF8 * 16 = 0x8F80.
        records.add_word(VIDEO_MEMORY + emote.tile * TILE_BYTES);
        kit.place(label, std::move(tiles));
    }
    kit.place("@emotes", std::move(records));
    for (const Sheet& sheet : SHEETS) {
        if (kit.third() || !sheet.third_only) {
            kit.place("@" + std::string(sheet.name), tiles_of(sheet.name));
        }
    }
}

} // namespace

void write_walkers(Gen2Kit& kit) {
    write_sprites(kit);
    write_icons(kit);
    write_effects(kit);
}

} // namespace tavrel
