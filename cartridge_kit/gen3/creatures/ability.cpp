/*
 * Reads wide/abilities.txt and writes two tables, one of names in fixed width and one of pointers
 * to descriptions. Both have 78 entries in the order of the numbers, so one number finds its entry
 * in either.
 */
#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/core/text.h"

namespace tavrel {

void Gen3Topics::write_abilities(Gen3Kit& kit) {
    constexpr std::size_t ABILITIES = 78, NAME_BYTES = 13;
    struct Ability {
        std::string name = "HABIT", description = "It has no name for it.";
    };
    // Numbers that the file leaves free keep the default name and sentence, so there are no gaps
    // in the tables.
    std::vector<Ability> abilities(ABILITIES);
    abilities.front() = {"-------", "No special ability."};
    const std::string file = "wide/abilities.txt";
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        // A statement without exactly three words gets number 0, which the test below refuses
        // because 0 is kept for having no ability. Valid numbers are 1 to 77.
        const int number = words.size() == 3 ? number_word(words[2]) : 0;
        if (words[0] != "ability" || number < 1 || number >= std::ssize(abilities) ||
            statement.below.empty()) {
            kit.complain(file, statement.line, "An ability has a name, a number and a sentence.");
            continue;
        }
        // Just the first line below the statement becomes the description. A number given twice
        // keeps its later ability, though both names stay known.
        abilities[static_cast<std::size_t>(number)] = {name_word(words[1]),
                                                       statement.below.front().text};
        kit.names.add("ability", std::string(words[1]), number);
    }
    KitBlock names, descriptions;
    for (const Ability& ability : abilities) {
        kit.add_name(names, ability.name, NAME_BYTES);
        descriptions.add_pointer(kit.text_label(ability.description));
    }
    kit.place_table("ability_names", std::move(names));
    kit.place_table("ability_descriptions", std::move(descriptions));
    kit.expect_text("first_ability", abilities[1].name);
    kit.expect_text("last_ability", abilities.back().name);
}

} // namespace tavrel
