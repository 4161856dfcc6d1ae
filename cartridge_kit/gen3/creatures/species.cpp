/*
 * Writes the species tables of a Gen3 cartridge: names and stats, number translations, lessons and
 * evolutions, and the index. write_species builds one Population and hands it to the writers,
 * which read from it by species number. Building it also registers the species names that the
 * evolutions look up. Names of moves and items must be known before, because a missing one is
 * replaced silently.
 */
#include <algorithm>
#include <numeric>

#include "cartridge_kit/gen3/creatures/population.h"
#include "cartridge_kit/gen3/creatures/wide_types.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr int SPECIES = Population::SPECIES, FIRST = 1, LAST = SPECIES - 1;
constexpr int INDEX = 386; ///< entries of the index, behind an empty one
constexpr std::size_t NAME_BYTES = 11, CATEGORY_BYTES = 12;

/// Programs know a cartridge by the numbers of its first species and by the sizes of the first and
/// the last in the index.
constexpr int FIRST_INFO[] = {45, 49, 49, 45, 65, 65, 12, 3, 45, 64};
struct KnownSize {
    int number, height, weight;
};
constexpr KnownSize KNOWN_SIZES[] = {{1, 7, 69}, {INDEX, 17, 608}};

// 277 to 410 become 1 to 134, and the last species gets 151. The older ones follow from 203 on, so
// species 1 is 203 and 251 is 453.
int regional(int species) {
    constexpr int FIRST_NEW = 277, FIRST_OLD = 203;
    return species == LAST        ? 151
           : species >= FIRST_NEW ? species - FIRST_NEW + 1
                                  : FIRST_OLD + species - 1;
}

void write_info(Gen3Kit& kit, const Population& population) {
    constexpr std::size_t ROW_BYTES = 28;
    constexpr int ABILITIES = 10;
    KitBlock names, table;
    // Starts at 0, so a species finds its row at its own number.
    for (int species = 0; species < SPECIES; ++species) {
        const Creature& creature = population.at(species);
        kit.add_name(names, species == 0 ? "??????????" : creature.name, NAME_BYTES);
        const int sum = std::accumulate(creature.stats.begin(), creature.stats.end(), 0);
        KitBlock row;
        if (species == FIRST) {
            for (const int number : FIRST_INFO) {
                row.add(number);
            }
        } else {
            for (const int stat : creature.stats) {
                row.add(stat);
            }
            // The last value grows with the sum of the stats but has to fit in a byte: a sum of
            // 318 gives 636 / 5 = 127, and from 638 on it stays at 255.
            row.add({wide_type(creature.types[0]), wide_type(creature.types[1]),
                     creature.catch_rate, std::min(sum * 2 / 5, 255)});
        }
        // One point for the best of its stats, in two bits for each.
        const auto best = std::ranges::max_element(creature.stats) - creature.stats.begin();
        // The product comes before the shift: if the third stat is best, best is 2 and the word is
        // 1 << 4 = 16. Among equal stats the first one wins.
        row.add_words({1 << 2 * best, 0, 0});
        // The ability runs from 1 to 10 and so is never 0, which means none: species 10 gets 1 and
        // species 19 gets 10.
        row.add({127, 20, 70, 3, 7, 7, 1 + species % ABILITIES, 0, 0, species % 10});
        row.fill_to(ROW_BYTES);
        table.add(row);
    }
    kit.place_table("species_names", std::move(names));
    kit.place_table("species_info", std::move(table));
    kit.expect_text("first_species", population.at(FIRST).name);
    kit.expect_text("last_species", population.at(LAST).name);
}

void write_numbers(Gen3Kit& kit) {
    KitBlock national, regions;
    // Unlike the info table, these start at species 1, so a species is found at its number less
    // one.
    for (int species = FIRST; species <= LAST; ++species) {
        national.add_word(Population::national(species));
        regions.add_word(regional(species));
    }
    kit.place_table("species_to_national", std::move(national));
    kit.place_table("species_to_tolquay", std::move(regions));
}

void write_growth(Gen3Kit& kit, const Population& population) {
    constexpr int SLOTS = 5, EVERYONES_MOVE = 33, END = 0xFFFF;
    // Turns the way of changing into the cartridge's number for it. The time of day matters just
    // for "happy"; a word not listed counts as change by level, 4.
    const auto how = [](const Creature::Change& change) {
        return change.how == "happy"    ? change.time == "day"     ? 2
                                          : change.time == "night" ? 3
                                                                   : 1
               : change.how == "traded" ? 5
               : change.how == "item"   ? 7
               : change.how == "strong" ? 8
               : change.how == "even"   ? 9
               : change.how == "tough"  ? 10
                                        : 4;
    };
    KitBlock lessons, changes;
    for (int species = 0; species < SPECIES; ++species) {
        const Creature& creature = population.at(species);
        KitBlock list;
        for (const Creature::Lesson& lesson : creature.lessons) {
            const auto move = kit.names.find("move", lesson.move);
            // Level and move share a word, the move in the lower nine bits: level 7 with move 33
            // is 7 * 512 + 33 = 3617. Move numbers must stay below 512, and the highest, 354,
            // does.
            list.add_word(lesson.level << 9 | move.value_or(EVERYONES_MOVE));
        }
        if (creature.lessons.empty()) {
            // A creature without lessons still learns one move at level 1, written as 545.
            list.add_word(1 << 9 | EVERYONES_MOVE);
        }
        list.add_word(END);
        lessons.add_pointer(kit.label_of("lessons", std::move(list.bytes)));

        KitBlock slots;
        for (const Creature::Change& change : creature.changes) {
            const auto target = kit.names.find("species", change.into);
            const auto item = kit.names.find("item", change.item);
            // The second word means an item or a level, depending on the way. An item that isn't
            // known falls back to the level.
            slots.add_words({how(change), item.value_or(change.level), target.value_or(0), 0});
        }
        // One change is four words, or eight bytes, and a species has room for five. Unused slots
        // are zeros, which keeps the rows equally long.
        slots.fill_to(SLOTS * 8);
        changes.add(slots);
    }
    kit.place_table("learnsets", std::move(lessons));
    kit.place_table("evolutions", std::move(changes));
}

void write_index(Gen3Kit& kit, const Population& population) {
    // Holds pointers into the population, which outlives it. Index numbers that no species claims
    // show the plain creature.
    std::vector<const Creature*> index(INDEX + 1, &plain_creature());
    for (int species = FIRST; species <= LAST; ++species) {
        // Species 252 to 276 share the number 0, so they overwrite one another in the entry that
        // stands for nobody.
        index[static_cast<std::size_t>(Population::national(species))] = &population.at(species);
    }
    KitBlock table;
    for (int number = 0; number <= INDEX; ++number) {
        const Creature& creature = *index[static_cast<std::size_t>(number)];
        // Tenths of a metre and of a kilogram.
        KnownSize size = {number, (creature.feet * 12 + creature.inches) * 254 / 1000,
                          creature.tenths * 454 / 1000};
        for (const KnownSize& known : KNOWN_SIZES) {
            size = known.number == number ? known : size;
        }
        KitBlock entry;
        kit.add_name(entry, creature.kind, CATEGORY_BYTES);
        entry.add_words({size.height, size.weight});
        for (int page = 0; page < kit.layout.dex_pages; ++page) {
            // With a single page in the layout, both parts of the text are joined so that nothing
            // is left out.
            const std::string text = kit.layout.dex_pages == 1
                                         ? creature.pages[0] + "\n" + creature.pages[1]
                                         : creature.pages[static_cast<std::size_t>(page)];
            entry.add_pointer(kit.text_label(text));
        }
        // The five words that follow take the last 10 bytes of the entry, whatever its size and
        // number of pages in this edition.
        entry.fill_to(static_cast<std::size_t>(kit.layout.dex_entry_size) - 10);
        entry.add_words({256, 0, 256, 0, 0}); // as large as life, and so is the player beside it
        table.add(entry);
    }
    kit.place_table("dex_entries", std::move(table));
    kit.expect_text("first_category", index[1]->kind);
    kit.expect_text("last_category", index.back()->kind);
}

} // namespace

void Gen3Topics::write_species(Gen3Kit& kit) {
    // Comes first, since write_growth can find the targets of evolutions only once their names are
    // registered.
    const Population population(kit);
    write_info(kit, population);
    write_numbers(kit);
    write_growth(kit, population);
    write_index(kit, population);
}

} // namespace tavrel
