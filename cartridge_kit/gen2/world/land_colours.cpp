/*
 * Reads the country's colours and writes them as blocks of packed palettes: for the land at each
 * time of day, for the roofs and for all that moves. ColourBook reads the text once and keeps each
 * palette by place and name; the writers then ask it for names in a fixed order. That order is all
 * that tells the palettes apart, since the blocks hold no names. A palette that is missing brings
 * a complaint and is written as zeros, so that those behind it keep their places.
 */
#include <algorithm>
#include <array>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/world/world_maps.h"
#include "cartridge_kit/land/walkers.h"
#include "cartridge_kit/tile_sheets.h"
#include "game/import/codecs/vell_palette.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

// YELLOW and ROOF are slots, which means places in NAMES: 4 is "light" and 6 is "roof".
constexpr int SLOTS = 8, YELLOW = 4, ROOF = 6;
constexpr int GROUPS = 27, NO_ROOF = 255;

/// Four colours by the name of their time and place, then by what they are for.
using Colours = std::array<int, 4>;
using Palettes = std::map<std::string, std::map<std::string, Colours, std::less<>>, std::less<>>;
// A slot's number is its place in this list, so the order must stay as it is. The words are also
// the names by which land/colours.txt gives the colours.
constexpr const char* NAMES[SLOTS] = {"stone", "bloom", "green", "water",
                                      "light", "path",  "roof",  "paper"};

int colour_at(std::string_view word) {
    return VellPalette::to_packed(colour_word(word));
}

/// Reads land/colours.txt, and the roofs in it.
class ColourBook {
public:
    explicit ColourBook(Gen2Kit& kit) : kit_(kit), lines_(kit.country("land/colours.txt")) {
        for (const Statement& section : statements_of(lines_)) {
            for (const Statement& row : statements_of(section.below)) {
                const std::vector<std::string_view> words = words_of(row);
                // A row for a roof has a group, a style and four colours, which makes six words.
                // Elsewhere a row is a name and four colours, which makes five.
                if (section.text == "roofs" && words.size() == 6) {
                    roofs_.push_back({number_word(words[0]),
                                      std::string(words[1]),
                                      {colour_at(words[2]), colour_at(words[3]),
                                       colour_at(words[4]), colour_at(words[5])}});
                } else if (words.size() == 5) {
                    palettes_[std::string(section.text)][std::string(words[0])] = {
                        colour_at(words[1]), colour_at(words[2]), colour_at(words[3]),
                        colour_at(words[4])};
                } else {
                    kit.complain("land/colours.txt", row.line,
                                 "Four colours stand behind each name.");
                }
            }
        }
    }

    const Colours& find(std::string_view place, std::string_view name) {
        // Static, because a reference to it is returned and has to outlive the call.
        static const Colours NONE{};
        const auto section = palettes_.find(place);
        if (section != palettes_.end()) {
            if (const auto colours = section->second.find(name); colours != section->second.end()) {
                return colours->second;
            }
        }
        kit_.complain("land/colours.txt: There are no colours for " + std::string(name) + " in " +
                      std::string(place) + ".");
        return NONE;
    }

    /// Palettes from the slot `first` on.
    void add(KitBlock& block, std::string_view place, int first, int count) {
        // Each slot adds four words, so all eight make 32. The range from first to first + count
        // must stay within NAMES.
        for (int slot = first; slot < first + count; ++slot) {
            add(block, find(place, NAMES[slot]));
        }
    }
    static void add(KitBlock& block, const Colours& colours) {
        for (const int colour : colours) {
            block.add_word(colour);
        }
    }

    struct Roof {
        int group;
        std::string style;
        Colours colours;
    };
    const std::vector<Roof>& roofs() const { return roofs_; }

private:
    Gen2Kit& kit_;
    const std::vector<SourceLine> lines_;
    Palettes palettes_;
    std::vector<Roof> roofs_;
};

void write_roofs(Gen2Kit& kit, const ColourBook& book) {
    constexpr std::size_t STYLES = 5;
    const TileSheets sheets = read_tile_sheets(kit, "land/roofs.txt");
    std::vector<std::string> styles;
    KitBlock tiles;
    // Names and tiles are gathered in the same pass, so a style's place in the one is also the
    // number of its roof in the other.
    for (const auto& [name, sheet] : sheets) {
        styles.push_back(name);
        tiles.add(VellTiles::encode_tiles(sheet));
    }
    // Nine tiles of 16 bytes are 144, so the five roofs together must have 720 bytes.
    if (styles.size() != STYLES || tiles.size() != STYLES * 144) {
        kit.complain("land/roofs.txt: There must be five roofs of nine tiles.");
    }
    std::vector<int> groups(GROUPS, NO_ROOF);
    // Nobody has a roof elsewhere, but the game asks for its colours.
    std::vector<Colours> colours(GROUPS,
                                 book.roofs().empty() ? Colours() : book.roofs()[0].colours);
    for (const ColourBook::Roof& roof : book.roofs()) {
        const auto style = std::ranges::find(styles, roof.style);
        // Group and style are both tested before they serve as an index or a number. If a group
        // has two rows, the later one stays.
        if (roof.group < 0 || roof.group >= GROUPS || style == styles.end()) {
            kit.complain("land/colours.txt: There is no roof " + roof.style + ".");
            continue;
        }
        // The distance from the first style is the number of the roof: the third name gives 2, and
        // its tiles begin at 2 * 144 = 288.
        groups[static_cast<std::size_t>(roof.group)] = static_cast<int>(style - styles.begin());
        colours[static_cast<std::size_t>(roof.group)] = roof.colours;
    }
    KitBlock words;
    for (const Colours& each : colours) {
        ColourBook::add(words, each);
    }
    // One byte for each of the 27 groups: the number of a style, or 255 for a group that no row
    // gave a roof.
    kit.place("@map_group_roofs", Bytes(groups.begin(), groups.end()));
    kit.place("@roof_tiles", std::move(tiles));
    kit.place("@roof_palettes", std::move(words));
}

/// Everything that moves over the land.
void write_walker_colours(Gen2Kit& kit, ColourBook& book) {
    KitBlock people, party, machine;
    for (const char* time : {"people morning", "people day", "people night", "people dark"}) {
        // All names are gone through for one time before the next begins. With n names, the
        // palette of name i at night, the third time, is therefore number 2 * n + i.
        for (const std::string_view name : walker_colours()) {
            ColourBook::add(people, book.find(time, name));
        }
    }
    ColourBook::add(party, book.find("party", "first"));
    ColourBook::add(party, book.find("party", "second"));
    ColourBook::add(machine, book.find("machine", "lamps"));
    kit.place("@overworld_sprite_palettes", std::move(people));
    kit.place("@party_menu_ob_palettes", std::move(party));
    kit.place("@heal_machine_palette", std::move(machine));
}

} // namespace

void write_land_colours(Gen2Kit& kit) {
    ColourBook book(kit);
    KitBlock block;
    // Four times of eight palettes, eight for indoors and two for the sea make 42 palettes, or 168
    // words.
    for (const char* place : {"morning", "day", "night", "dark"}) {
        book.add(block, place, 0, SLOTS);
    }
    book.add(block, "indoors", 0, SLOTS - 1);
    book.add(block, "indoors", SLOTS - 1, 1); // nobody reads this one
    ColourBook::add(block, book.find("sea", "day"));
    ColourBook::add(block, book.find("sea", "night"));
    kit.place("@world_palette_offset", std::move(block));

    if (kit.third()) {
        // Houses of the third edition have colours of their own; so could five other places.
        constexpr int HOUSES = 3, MANSION = 5, SETS = 6;
        for (int set = 0; set < SETS; ++set) {
            KitBlock own;
            // Only set 3 has the colours of houses; the other five repeat those of "indoors".
            const char* place = set == HOUSES ? "houses" : "indoors";
            book.add(own, place, 0, SLOTS);
            // Set 5 is longer than the rest: a ninth palette, that of the roof, follows its eight.
            if (set == MANSION) {
                book.add(own, place, ROOF, 1);
            }
            kit.place("@special_map_palettes." + std::to_string(set), std::move(own));
        }
        KitBlock yellow;
        // Just the slot "light", which is four words.
        book.add(yellow, "indoors", YELLOW, 1);
        kit.place("@mansion_palette_yellow", std::move(yellow));
    }
    write_roofs(kit, book);
    write_walker_colours(kit, book);
}

} // namespace tavrel
