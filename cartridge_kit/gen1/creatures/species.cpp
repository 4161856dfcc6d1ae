/*
 * Turns the population into the tables by which the game knows a species. Names, cries, growth and
 * entries have a row for each internal index from 1 to 190, while stats and palettes follow the
 * creature's number, and @dex_order leads from index to number. Pointers and lists meet through
 * labels that end in the creature's number, or in 0 for an index that belongs to nobody. The names
 * of moves must be known before this runs, and read_population must come before growth, which
 * looks up species by name.
 */
#include <algorithm>
#include <limits>
#include <numeric>

#include "cartridge_kit/gen1/creatures/population.h"
#include "cartridge_kit/gen1/graphics/first_colours.h"
#include "cartridge_kit/sound/creature_voice.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

constexpr int INDEXES = 190, LAST = 151, FIRST_MOVE = 33;

/// Every cartridge opens with these stats, two types, and how easily it is caught.
constexpr std::array FIRST_STATS = {45, 49, 49, 45, 65};
constexpr std::array FIRST_TYPES = {22, 3};
constexpr int FIRST_CATCH_RATE = 45, FIRST_EXPERIENCE = 64;

/// How much two colours differ; most in their hue.
float difference(const Color& a, const Color& b) {
    const auto grey = [](const Color& colour) {
        return 0.3F * colour.r + 0.59F * colour.g + 0.11F * colour.b;
    };
    // Lightness is taken out of blue and red before they are compared, so two greys that differ by
    // 0.4 get only 0.16 / 4 = 0.04, while a change of hue counts in full.
    const float light = grey(a) - grey(b), blue = a.b - b.b - light, red = a.r - b.r - light;
    return light * light / 4 + blue * blue + red * red;
}

/// The palette that comes nearest to a creature's own colours, unless another names it.
int palette_for(const Creature& creature, const std::vector<FirstPalette>& palettes) {
    constexpr int FIRST_PALETTE = 17, LAST_PALETTE = 29, KNOWN = 22; // see palette.cpp
    if (creature.number == 1) {
        return KNOWN;
    }
    int nearest = KNOWN;
    float least = std::numeric_limits<float>::max();
    for (int number = FIRST_PALETTE; number <= LAST_PALETTE; ++number) {
        const auto& [colours, creatures] = palettes[static_cast<std::size_t>(number)];
        if (std::ranges::find(creatures, creature.name) != creatures.end()) {
            return number;
        }
        const float apart = difference(colours[1], creature.colours[0]) +
                            difference(colours[2], creature.colours[1]);
        // KNOWN is left out of the contest, so nobody gets it merely for having similar colours.
        if (number != KNOWN && apart < least) {
            least = apart;
            nearest = number;
        }
    }
    return nearest;
}

/// The moves by number that a creature can do at level 1, and those that it learns.
struct Lessons {
    std::vector<int> known;
    std::vector<std::pair<int, int>> learnt;
};
Lessons lessons_of(const Gen1Kit& kit, const Creature& creature) {
    constexpr std::size_t MOST = 4;
    Lessons lessons;
    for (const Creature::Lesson& lesson : creature.lessons) {
        const int move = first_move_number(kit.names.find("move", lesson.move).value_or(0));
        if (move > 0 && lesson.level <= 1 && lessons.known.size() < MOST) {
            lessons.known.push_back(move);
        } else if (move > 0) {
            // A fifth move of level 1 lands here and is learnt at level 2. No level is below 2, so
            // none can be taken for the 0 that closes the list in add_growth.
            lessons.learnt.emplace_back(std::max(lesson.level, 2), move);
        }
    }
    if (lessons.known.empty()) {
        lessons.known.push_back(FIRST_MOVE);
    }
    return lessons;
}

// The order of the additions is the layout of the row, so none of them may move. The one special
// stat is the mean of two, rounded down: 65 and 80 give 72.
KitBlock stats_row(Gen1Kit& kit, const Creature& creature) {
    const auto [hp, attack, defence, speed, special, rest] = creature.stats;
    std::array stats = {hp, attack, defence, speed, (special + rest) / 2};
    auto types = creature.types;
    int caught = creature.catch_rate,
        experience = std::min(std::accumulate(stats.begin(), stats.end(), 0) / 2, 255);
    // This comes after the sum, so creature 1 gets 64 and not the 126 that half of its fixed stats
    // would give.
    if (creature.number == 1) {
        stats = FIRST_STATS;
        types = FIRST_TYPES;
        caught = FIRST_CATCH_RATE;
        experience = FIRST_EXPERIENCE;
    }
    KitBlock row;
    row.add(creature.number);
    for (const int stat : stats) {
        row.add(stat);
    }
    // Multiplying by 0x11 writes the picture's size into both halves of a byte: 7 tiles give 0x77.
    row.add({types[0], types[1], caught, experience, creature.picture_tiles * 0x11});
    row.add_address(picture_label(kit, creature, false));
    row.add_address(picture_label(kit, creature, true));
    std::vector<int> known = lessons_of(kit, creature).known;
    known.resize(4);
    for (const int move : known) {
        row.add(move);
    }
    // Who takes the shape of others is taught by nobody, and others learn whatever a machine has.
    const int all = creature.number == 132 ? 0 : 255;
    row.add({0, all, all, all, all, all, all, all & 127, 0});
    return row;
}

/// What a species becomes and learns.
void add_growth(Gen1Kit& kit, KitBlock& lists, const Creature& creature) {
    // Two lists lie back to back, and each needs its closing 0 even if the creature never changes
    // or learns nothing. A target without a known name is reported and left out, and the rest
    // still follows.
    for (const Creature::Change& change : creature.changes) {
        const auto target = kit.names.find("species", change.into);
        if (!target) {
            kit.complain(creature.name + " becomes " + change.into + ", whom nobody knows.");
        } else if (change.how == "traded") {
            lists.add({3, 1, *target});
        } else {
            lists.add({1, change.level, *target});
        }
    }
    lists.add(0);
    for (const auto& [level, move] : lessons_of(kit, creature).learnt) {
        lists.add({level, move});
    }
    lists.add(0);
}

// The entry holds only the address and bank of its text, so the text is placed by itself and need
// not share a bank with the entries.
void add_entry(Gen1Kit& kit, KitBlock& entries, const Creature& creature) {
    constexpr int NEXT_ROW = 0x4E, NEXT_PAGE = 0x49, FAR_TEXT = 0x17;
    const std::string text = "species.text." + std::to_string(creature.number);
    entries.add(kit.string(creature.kind));
    entries.add({creature.feet, creature.inches});
    entries.add_word(creature.tenths);
    entries.add(FAR_TEXT);
    entries.add_address(text);
    entries.add_bank(text);

    Bytes pages;
    for (const std::string& page : creature.pages) {
        // Letters are turned into code one at a time because a line break becomes a command
        // instead. The last byte of each letter's code is left off, so that no letter brings an
        // end of its own into the text.
        for (const char letter : page) {
            if (letter != '\n') {
                const Bytes code = kit.string(std::string(1, letter));
                pages.insert(pages.end(), code.begin(), code.end() - 1);
            } else {
                pages.push_back(NEXT_ROW);
            }
        }
        pages.push_back(NEXT_PAGE);
    }
    pages.back() = END_OF_TEXT;
    kit.place(text, std::move(pages));
}

} // namespace

void Gen1Topics::write_species(Gen1Kit& kit) {
    const std::vector<Creature> population = read_population(kit);
    // These pointers lead into population, which must stay as it is while they are used. An index
    // that stays null belongs to nobody, and the loop below starts at 1.
    std::vector<const Creature*> by_index(INDEXES + 1);
    for (const Creature& creature : population) {
        by_index[static_cast<std::size_t>(Gen1Kit::index_of(creature.number))] = &creature;
    }
    kit.expect_text("first_species", population.front().name);
    kit.expect_text("last_species", population.back().name);
    kit.expect_text("first_category", by_index[1]->kind);

    const CountrySounds& sounds = CountrySounds::ours();
    if (!sounds) {
        return kit.complain(sounds.message);
    }
    KitBlock names, order, growth, lists, entries, texts, cries;
    for (std::size_t index = 1; index <= INDEXES; ++index) {
        const Creature* creature = by_index[index];
        const std::string number = std::to_string(creature ? creature->number : 0);
        names.add_field(kit.string(creature ? creature->name : "NOBODY"), 10, 0x50);
        order.add(creature ? creature->number : 0);
        growth.add_near("species.growth." + number);
        entries.add_near("species.entry." + number);
        const CreatureVoice voice = first_voice_of(creature ? *creature : plain_creature(), sounds);
        cries.add({std::max(voice.cry, 0), voice.pitch, voice.length});
    }
    for (const Creature& creature : population) {
        const std::string number = std::to_string(creature.number);
        lists.mark("species.growth." + number);
        add_growth(kit, lists, creature);
        texts.mark("species.entry." + number);
        add_entry(kit, texts, creature);
    }
    // All gaps share these two: no changes and no lessons, then an entry with an empty kind, zeros
    // for its sizes and an end where FAR_TEXT would stand.
    lists.mark("species.growth.0");
    lists.add({0, 0});
    texts.mark("species.entry.0");
    texts.add({0x50, 0, 0, 0, 0, 0x50});
    // The lists go behind their pointers in the same block, so that both lie in one bank.
    growth.add(lists);
    entries.add(texts);
    kit.place("@species_names", std::move(names));
    kit.place("@dex_order", std::move(order));
    kit.place("@cries", std::move(cries));
    kit.place("@evos_moves", std::move(growth), Place::in_bank(kit.layout.evos_moves_bank));
    kit.place("@dex_entries", std::move(entries), Place::in_bank(kit.layout.dex_entries_bank));

    KitBlock stats, palettes;
    palettes.add(25); // for nobody
    const std::vector<FirstPalette> colours = read_first_colours(kit);
    for (const Creature& creature : population) {
        // On the third cartridge the last row follows the other 150 and is only marked there. On
        // the others it is a place of its own, and the table stops after 150 rows.
        if (creature.number == LAST && !kit.third()) {
            kit.place("@quibb_base_stats", stats_row(kit, creature)); // apart from the others
        } else {
            if (creature.number == LAST) {
                stats.mark("@quibb_base_stats");
            }
            stats.add(stats_row(kit, creature));
        }
        palettes.add(palette_for(creature, colours));
    }
    kit.place("@base_stats", std::move(stats));
    kit.place("@mon_palettes", std::move(palettes));
}

} // namespace tavrel
