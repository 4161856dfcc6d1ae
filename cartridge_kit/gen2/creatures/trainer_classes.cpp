/*
 * Reads trainers.txt into a list of classes whose place is their number less one. Each class
 * statement picks its slot, read_line takes in the lines below it, and read_trained_creature reads
 * each member of a party; it is also open to other files, whose name it takes for its complaints.
 * Faults are reported and reading goes on. Species, items and moves must be known to the kit
 * before.
 */
#include "cartridge_kit/gen2/creatures/trainer_classes.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

// Also the highest class number of each edition.
constexpr std::size_t CLASSES = 66, THIRD_CLASSES = 67;
constexpr std::size_t NAME_LETTERS = 12;

/// How cleverly a class fights: which of ten considerations choose its moves, and when it uses
/// items and sends in others.
struct Wits {
    std::string_view word;
    int thoughts, habits;
};
constexpr Wits WITS[] = {{"simple", 0x001, 0x00}, {"clever", 0x01D, 0x42}, {"master", 0x3D3, 0x44}};

using Words = std::vector<std::string_view>;

/// A line below a class; false if it says nothing.
bool read_line(Gen2Kit& kit, const Statement& statement, KitTrainerClass& trainers) {
    const Words words = words_of(statement);
    const std::string_view what = words[0];
    if (what == "trainer" && words.size() == 2) {
        KitTrainer trainer{name_word(words[1]), {}};
        for (const SourceLine& line : statement.below) {
            trainer.party.push_back(read_trained_creature(kit, "trainers.txt", line));
        }
        trainers.trainers.push_back(std::move(trainer));
        // The trainer has been moved into the list, so the party is checked there. The trainer
        // stays in the class even if the answer is false, which happens for an empty party or a
        // creature left at level 0.
        const auto& party = trainers.trainers.back().party;
        return !party.empty() && std::ranges::none_of(party, [](const TrainedCreature& creature) {
            return creature.level == 0;
        });
    }
    if (what == "colours" && words.size() == 3) {
        trainers.colours = {colour_word(words[1]), colour_word(words[2])};
    } else if (what == "prize" && words.size() == 2) {
        trainers.prize = number_word(words[1]);
    } else if (what == "music" && words.size() == 2) {
        trainers.music = number_word(words[1]);
    } else if (what == "walks" && words.size() == 2) {
        trainers.walker = words[1];
    } else if (what == "wits" && words.size() == 2) {
        const auto* wits = std::ranges::find(WITS, words[1], &Wits::word);
        if (wits == std::end(WITS)) {
            return false;
        }
        trainers.thoughts = wits->thoughts;
        trainers.habits = wits->habits;
    } else if (what == "carries" && words.size() > 1 && words.size() <= 3) {
        // At most three words came through, so the index stays within the two places for items.
        for (std::size_t i = 1; i < words.size(); ++i) {
            trainers.items[i - 1] = kit.names.find("item", words[i]).value_or(0);
        }
        return trainers.items[0] > 0;
    } else {
        return false;
    }
    return true;
}

} // namespace

// Reads from left to right, and `kind` tells what the next name is: first a species, after "holds"
// an item, after "knows" moves. In a line like "<species> 12 holds <item> knows <move> <move>", 12
// is the level. The first unknown word brings a complaint and a blank creature instead of a half
// read one.
TrainedCreature read_trained_creature(Gen2Kit& kit, const std::string& file,
                                      const SourceLine& line) {
    constexpr std::size_t MOST_MOVES = 4;
    const Words words = words_of(line.text);
    const auto fail = [&](std::string_view word) {
        kit.complain(file, line.number,
                     format_text("Nobody knows what %s is.", std::string(word).c_str()));
        return TrainedCreature();
    };
    TrainedCreature creature;
    std::string_view kind = "species";
    for (const std::string_view word : words) {
        if (word == "holds" || word == "knows") {
            kind = word == "holds" ? "item" : "move";
            continue;
        }
        const int level = number_word(word);
        // A number is a level only after the species and before "holds" or "knows", and only from
        // 1 to 100. Elsewhere it is looked up as a name.
        if (kind == "species" && creature.species > 0 && level > 0 && level <= 100) {
            creature.level = level;
            continue;
        }
        const auto number = kit.names.find(kind, word);
        // With four moves known, any further name fails, so the item belongs before the moves.
        if (!number || creature.moves.size() == MOST_MOVES) {
            return fail(word);
        }
        if (kind == "move") {
            creature.moves.push_back(*number);
        } else {
            (kind == "item" ? creature.item : creature.species) = *number;
        }
    }
    return creature;
}

std::vector<KitTrainerClass> read_trainer_classes(Gen2Kit& kit) {
    // There is room for the third edition's classes in any case, so that class 67 can be read
    // without complaint. The list is cut to 66 at the end for the others.
    std::vector<KitTrainerClass> classes(THIRD_CLASSES);
    const auto complain = [&kit](const Statement& statement, const char* fault) {
        kit.complain("trainers.txt", statement.line, fault);
    };
    const std::vector<SourceLine> lines = kit.country("trainers.txt");
    for (const Statement& statement : statements_of(lines)) {
        const Words words = words_of(statement);
        const int number = words.size() > 2 ? number_word(words[2]) : 0;
        // The order of these checks matters: a number above 0 proves that there are at least three
        // words, so words[1] exists.
        if (words[0] != "class" || number < 1 || number > std::ssize(classes) ||
            words[1].size() > NAME_LETTERS) {
            complain(statement, "A class has a name and a number.");
            continue;
        }
        KitTrainerClass& trainers = classes[static_cast<std::size_t>(number) - 1];
        trainers.name = name_word(words[1]);
        trainers.woman = words.back() == "woman";
        // Classes may share a name. Scripts then get the number of the one that comes first in the
        // file.
        if (!kit.names.find("class", words[1])) {
            kit.names.add("class", std::string(words[1]), number);
        }
        for (const Statement& line : statements_of(statement.below)) {
            if (!read_line(kit, line, trainers)) {
                complain(line, "This says nothing about a class.");
            }
        }
    }
    classes.resize(kit.third() ? THIRD_CLASSES : CLASSES);
    return classes;
}

} // namespace tavrel
