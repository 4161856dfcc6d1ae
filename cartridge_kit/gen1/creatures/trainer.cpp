/*
 * Reads the classes of trainers from the country's file and writes them as tables that run in
 * step, one row for each class number. read_first_trainers starts with every class at its
 * defaults, lets the file's lines change them, and gives a party to any class still without one,
 * so write_trainers needs no case for gaps. Species must have names before parties are read, and
 * the pictures are named only by label here.
 */
#include <algorithm>
#include <array>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/creatures/trainer_classes.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

constexpr const char* FILE_NAME = "first/trainers.txt";

/// The considerations by which a class chooses its moves.
struct Wits {
    std::string_view word;
    Bytes layers;
};
const Wits WITS[] = {{"simple", {1}}, {"clever", {1, 3}}, {"master", {1, 2, 3}}};

/// What a class does in battle besides using moves, by its routine in both makes of cartridge.
struct Habit {
    std::string_view word;
    FirstTrainerClass::Habit routine;
};
const Habit HABITS[] = {{"swaps", {0x65E9, 0x667F}},
                        {"cures", {0x6614, 0x66AA}},
                        {"heals", {0x6664, 0x66FA}},
                        {"braces", {0x6670, 0x6706}}};
constexpr int HABIT_COUNT = 3; ///< so many times with each creature

using Words = std::vector<std::string_view>;

/// "11 PEBBLET COBBLOCK" or "PEBBLET 12 COBBLOCK 14".
bool read_party(const Gen1Kit& kit, const Words& words, FirstTrainerClass::Party& party) {
    // A number in front decides the form. "11 PEBBLET COBBLOCK" gives 11, so reading starts at
    // word 2 and both members get level 11. "PEBBLET 12 COBBLOCK 14" starts at word 1 and takes
    // the number behind each name; a last name without one gets level 0 and the party is refused.
    party.shared_level = number_word(words[1]);
    for (std::size_t i = party.shared_level > 0 ? 2 : 1; i < words.size(); ++i) {
        const int species = kit.names.find("species", words[i]).value_or(0);
        const int level = party.shared_level > 0 ? party.shared_level
                          : i + 1 < words.size() ? number_word(words[++i])
                                                 : 0;
        if (species == 0 || level < 1) {
            return false;
        }
        party.members.emplace_back(level, species);
    }
    return !party.members.empty();
}

// Applies one line to its class. False makes the caller report the line and go on with the next,
// so a bad line does not end the class.
bool read_line(const Gen1Kit& kit, const Words& words, FirstTrainerClass& trainers) {
    if (words.size() < 2) {
        return false;
    }
    if (words[0] == "party") {
        return read_party(kit, words, trainers.parties.emplace_back());
    }
    if (words[0] == "looks") {
        trainers.looks = words[1];
    } else if (words[0] == "prize") {
        trainers.prize = number_word(words[1]);
    } else if (words[0] == "wits") {
        const auto* wits = std::ranges::find(WITS, words[1], &Wits::word);
        if (wits == std::end(WITS)) {
            return false;
        }
        trainers.layers = wits->layers;
    } else if (words[0] == "habit") {
        const auto* habit = std::ranges::find(HABITS, words[1], &Habit::word);
        if (habit == std::end(HABITS)) {
            return false;
        }
        trainers.habit = habit->routine;
    } else {
        return false;
    }
    return true;
}

// An opponent's number is 200 plus that of the class. 255 in the place of the shared level says
// that each member brings its own.
constexpr int OPPONENTS = 200, OWN_LEVELS = 255;

} // namespace

std::vector<FirstTrainerClass> read_first_trainers(Gen1Kit& kit) {
    constexpr std::size_t CLASSES = 47;
    std::vector<FirstTrainerClass> classes(CLASSES);
    const std::vector<SourceLine> lines = kit.country(FILE_NAME);
    for (const Statement& statement : statements_of(lines)) {
        const Words words = words_of(statement);
        const int number = words.size() > 2 ? number_word(words[2]) : 0;
        if (words[0] != "class" || number < 1 || number > std::ssize(classes)) {
            kit.complain(FILE_NAME, statement.line, "A class has a name and a number.");
            continue;
        }
        // A second statement with the same number goes on with the same class: its parties are
        // added to those already there, while its name and looks replace the earlier ones.
        FirstTrainerClass& trainers = classes[static_cast<std::size_t>(number) - 1];
        trainers.name = name_word(words[1]);
        trainers.looks = words[1];
        trainers.woman = words.back() == "woman";
        // Several numbers may share a name, and the name then stands for the first of them.
        if (!kit.names.find("class", words[1])) {
            kit.names.add("class", std::string(words[1]), number);
        }
        for (const Statement& line : statements_of(statement.below)) {
            if (!read_line(kit, words_of(line), trainers)) {
                kit.complain(FILE_NAME, line.line, "This says nothing about a class.");
            }
        }
    }
    for (FirstTrainerClass& trainers : classes) {
        // Two creatures' worth of numbers make one here: shared level 2, then a single member,
        // number 12. Without any party the label of a class would fall on the parties of the next.
        if (trainers.parties.empty()) {
            trainers.parties.push_back({2, {{2, Gen1Kit::index_of(12)}}});
        }
    }
    return classes;
}

void Gen1Topics::write_trainers(Gen1Kit& kit) {
    const std::vector<FirstTrainerClass> classes = read_first_trainers(kit);
    kit.expect_text("first_trainer_class", classes.front().name);

    KitBlock names, pictures, pointers, parties, choices, habits, women;
    for (std::size_t i = 0; i < classes.size(); ++i) {
        const FirstTrainerClass& trainers = classes[i];
        names.add(kit.string(trainers.name));
        pictures.add_address("person." + trainers.looks);
        // The prize is written with a decimal digit in each half of the byte: 35 becomes 0x35.
        // This holds from 0 to 99.
        pictures.add({0, trainers.prize / 10 << 4 | trainers.prize % 10, 0});

        const std::string label = "trainers.class." + std::to_string(i + 1);
        pointers.add_near(label);
        parties.mark(label);
        for (const FirstTrainerClass::Party& party : trainers.parties) {
            // Members follow as bare species, or as level and species after 255. The 0 that closes
            // a party cannot be mistaken for a member, since read_party refuses species 0 and
            // levels below 1.
            parties.add(party.shared_level > 0 ? party.shared_level : OWN_LEVELS);
            for (const auto& [level, species] : party.members) {
                if (party.shared_level <= 0) {
                    parties.add(level);
                }
                parties.add(species);
            }
            parties.add(0);
        }
        choices.add(ByteView(trainers.layers));
        choices.add(0);
        habits.add(HABIT_COUNT);
        habits.add_word(kit.third() ? trainers.habit.third : trainers.habit.first);
        if (trainers.woman) {
            // The list holds opponents, not classes: i = 0 gives 201 and the last class 247, which
            // still fits a byte.
            women.add(OPPONENTS + static_cast<int>(i) + 1);
        }
    }
    // The label lies on the end mark behind the last party. The parties then join their pointers
    // in one block, which keeps both in the same bank.
    parties.mark("@trainer_parties_end");
    parties.add(END_OF_LIST);
    pointers.add(parties);
    women.add(END_OF_LIST);
    kit.place("@trainer_names", std::move(names));
    kit.place("@trainer_pics", std::move(pictures));
    kit.place("@trainer_parties", std::move(pointers));
    kit.place("@trainer_move_choices", std::move(choices));
    kit.place("@trainer_ai_pointers", std::move(habits));
    kit.place("@female_trainer_list", std::move(women), Place::in_bank(0));
    constexpr std::uint8_t SMUGGLER = OPPONENTS + 30;
    kit.place("@evil_trainer_list", Bytes{SMUGGLER, END_OF_LIST}, Place::in_bank(0));

    // Leaders have a move of their own: which member, and what it does.
    if (kit.third()) {
        KitBlock moves;
        moves.add({34, 1, 2, 4, 88, 0, END_OF_LIST}); // class, party, then member, place, move
        kit.place("@special_trainer_moves", std::move(moves));
    } else {
        KitBlock leaders;
        // Eight pairs of member and move, without an end mark, unlike @team_moves below.
        leaders.add({1, 88, 1, 52, 1, 85, 1, 72, 1, 92, 1, 94, 1, 53, 1, 90});
        kit.place("@lone_moves", std::move(leaders));
        kit.place("@team_moves", Bytes{47, 56, END_OF_LIST});
    }
}

} // namespace tavrel
