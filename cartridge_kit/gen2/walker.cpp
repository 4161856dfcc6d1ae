/*
 * Encodes the pictures of walkers, party icons and small effects as tiles and writes the tables
 * that lead to them. Three writers run one after the other, each reading its own source through
 * the kit and placing its own blocks. Tables refer to pictures by label or by offset, so a missing
 * picture is replaced by another or leaves an empty block, and the tables keep their full length.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/world_maps.h"
#include "cartridge_kit/land/walkers.h"
#include "cartridge_kit/tile_sheets.h"
#include "game/core/text.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int TILE = 8, TILE_BYTES = 16;
constexpr int SPECIES = 251, ICONS = 38, ICON_TILES = 8;

/// People and things with their pictures. Numbers that nobody has look like the first of them.
void write_sprites(Gen2Kit& kit) {
    const std::vector<Walker> walkers = read_walkers(kit);
    const int count = kit.third() ? 102 : 95;
    KitBlock records;
    // The loop below falls back on the first walker, so without one there is nothing to build and
    // no table is placed.
    if (walkers.empty()) {
        return;
    }
    for (const Walker& walker : walkers) {
        KitBlock pictures;
        for (const PixelBuffer& picture : walker.pictures) {
            pictures.add(VellTiles::encode_tiles(picture));
        }
        kit.place("walkers." + walker.name, std::move(pictures));
    }
    for (int number = 1; number <= count; ++number) {
        // Numbers start at 1, and the table needs an entry for each up to the count, whether or
        // not a walker has it.
        const auto found = std::ranges::find(walkers, number, &Walker::number);
        const Walker& walker = found == walkers.end() ? walkers.front() : *found;
        // A walking one says half its size: the steps are there besides.
        const int pictures = std::min<int>(static_cast<int>(walker.pictures.size()), 3);
        records.add_address("walkers." + walker.name);
        // Worked from left to right in bytes, two tiles to a row: three pictures 16 pixels high
        // give 48 / 8 = 6 rows, 12 tiles, 192 bytes. Six such pictures give 192 as well, because
        // of the limit above.
        records.add(pictures * walker.pictures[0].height / TILE * 2 * TILE_BYTES);
        records.add_bank("walkers." + walker.name);
        records.add({static_cast<int>(walker.kind) + 1, walker.colours});
    }
    kit.place("@overworld_sprites", std::move(records));
}

/// Two pictures, one below the other. Who is drawn once bends the knees in the second.
PixelBuffer read_icon(std::span<const SourceLine> rows) {
    constexpr int SIDE = 16;
    const std::vector<PixelBuffer> drawn = read_small_pictures(rows);
    // One or two drawings, the first 16 pixels high; anything else returns an empty buffer, which
    // write_icons takes as the sign of a fault.
    if (drawn.empty() || drawn.size() > 2 || drawn[0].height != SIDE) {
        return {};
    }
    PixelBuffer icon(SIDE, 2 * SIDE);
    icon.blit(drawn[0], 0, 0);
    if (drawn.size() == 2) {
        icon.blit(drawn[1], 0, SIDE);
    } else {
        // Rows 0 to 13 move down by one pixel, to 17 to 30, and row 15 stays at the bottom, at 31.
        // Row 14 is dropped: that is the bend, with the feet in place.
        icon.blit(drawn[0], {0, 0, SIDE, SIDE - 2}, 0, SIDE + 1);
        icon.blit(drawn[0], {0, SIDE - 1, SIDE, 1}, 0, 2 * SIDE - 1);
    }
    return icon;
}

/// Creatures in the party's list: icons.txt says who looks like what.
void write_icons(Gen2Kit& kit) {
    // One more than there are icons, so that numbers from 1 serve as indexes. In the list below, 0
    // means that no icon names the species.
    std::vector<PixelBuffer> icons(ICONS + 1);
    std::vector<int> of_species(SPECIES, 0);
    const std::vector<SourceLine> lines = kit.country("icons.txt");
    int first = 0;
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        const int number = words.size() > 1 ? number_word(words[1]) : 0;
        const PixelBuffer drawn = read_icon(statement.below);
        if (words[0] != "icon" || number < 1 || number > ICONS || drawn.pixels.empty()) {
            kit.complain(
                format_text("icons.txt, line %d: An icon has a number up to %d and two "
                            "pictures, or one.",
                            statement.line, ICONS));
            continue;
        }
        // The first valid icon in the file, whatever its number. It stands in for icons and
        // species that have none.
        first = first == 0 ? number : first;
        icons[static_cast<std::size_t>(number)] = drawn;
        for (std::size_t i = 2; i < words.size(); ++i) {
            const auto species = kit.names.find("species", words[i]);
            if (!species) {
                kit.complain(format_text("icons.txt, line %d: Nobody is called %s.", statement.line,
                                         std::string(words[i]).c_str()));
                continue;
            }
            // Species count from 1, the list from 0. If two icons name the same species, the later
            // one wins.
            of_species[static_cast<std::size_t>(*species) - 1] = number;
        }
    }
    KitBlock block;
    for (const int icon : of_species) {
        block.add(icon == 0 ? first : icon);
    }
    for (int entry = 0; entry <= ICONS; ++entry) {
        // 39 entries for 38 icons: 0 and 1 both lead to the first. An icon has 8 * 16 = 128 bytes,
        // so entry 2 is at 128 and entry 38 at 4736.
        block.add_near("@overworld_icons", std::max(entry - 1, 0) * ICON_TILES * TILE_BYTES);
    }
    block.mark("@overworld_icons");
    for (int number = 1; number <= ICONS; ++number) {
        const PixelBuffer& icon = icons[static_cast<std::size_t>(number)];
        // A missing icon is filled in rather than left out, or the offsets above would miss those
        // after it.
        block.add(VellTiles::encode_tiles(
            icon.pixels.empty() ? icons[static_cast<std::size_t>(first)] : icon));
    }
    kit.place("walkers.icons", std::move(block));
}

/// What hangs over heads, lies under feet or shows while something is done with a tree.
void write_effects(Gen2Kit& kit) {
    struct Emote {
        const char* name;
        int tile; ///< of video memory
    };
    // Emotes with the same tile share one spot in video memory. From 0xF8 there are four tiles up
    // to 0xFC, and from there two up to 0xFE.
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
        // The size is read before the tiles are moved into the kit below.
        records.add(std::ssize(tiles));
        records.add_bank(label);
        // Tile 0xF8 gives 0x8000 + 0xF80 = 0x8F80, and 0xFE gives 0x8FE0.
        records.add_word(VIDEO_MEMORY + emote.tile * TILE_BYTES);
        kit.place(label, std::move(tiles));
    }
    kit.place("@emotes", std::move(records));
    for (const Sheet& sheet : SHEETS) {
        // The edition is checked before the sheet is looked up, so the first two editions do not
        // complain of a missing one that they never use.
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
