/*
 * Reads moves.txt into a MoveBook and writes the names, data, descriptions and machines of the
 * moves. read_moves leaves the numbers that the file does not use without a name, and write_moves
 * has fill_free_numbers put copies there before anything is written. Names are registered with the
 * kit while reading, so other topics can refer to moves by them. The machines are filled by the
 * way, from words on the lines of the moves they teach.
 */
#include "cartridge_kit/gen2/creatures/move_book.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen2/creatures/descriptions.h"

namespace tavrel {

namespace {

constexpr std::size_t NAME_LETTERS = 12;

/// What a move does besides hurting, as moves.txt calls it. Those that "may" do so need a chance.
struct Effect {
    std::string_view word;
    int number;
};
// clang-format off
constexpr Effect EFFECTS[] = {
    {"sleep", 1},               {"may_poison", 2},         {"drain", 3},
    {"may_burn", 4},            {"may_freeze", 5},         {"may_paralyze", 6},
    {"burst", 7},               {"attack_up", 10},         {"defence_up", 11},
    {"speed_up", 12},           {"special_up", 13},        {"evasion_up", 16},
    {"never_misses", 17},       {"attack_down", 18},       {"defence_down", 19},
    {"speed_down", 20},         {"accuracy_down", 23},     {"evasion_down", 24},
    {"rampage", 27},            {"chase_off", 28},         {"many_hits", 29},
    {"may_flinch", 31},         {"heal", 32},              {"toxic", 33},
    {"light_screen", 35},       {"one_hit", 38},           {"charge_wind", 39},
    {"halve", 40},              {"fixed_damage", 41},      {"trap", 42},
    {"focus", 47},              {"recoil", 48},            {"confuse", 49},
    {"attack_up_2", 50},        {"defence_up_2", 51},      {"speed_up_2", 52},
    {"special_defence_up_2", 54}, {"attack_down_2", 58},   {"defence_down_2", 59},
    {"reflect", 65},            {"poison", 66},            {"paralyze", 67},
    {"may_lower_attack", 68},   {"may_lower_defence", 69}, {"may_lower_speed", 70},
    {"may_lower_special_defence", 72}, {"may_lower_accuracy", 73}, {"sky_attack", 75},
    {"may_confuse", 76},        {"substitute", 79},        {"rage", 81},
    {"mimic", 82},              {"metronome", 83},         {"leech_seed", 84},
    {"nothing", 85},            {"level_damage", 87},      {"sketch", 95},
    {"sleep_talk", 97},         {"first_strike", 103},     {"steal", 105},
    {"burning_wheel", 108},     {"protect", 111},          {"spikes", 112},
    {"sandstorm", 115},         {"rollout", 117},          {"fury_cutter", 119},
    {"attract", 120},           {"friendship", 121},       {"safeguard", 124},
    {"magnitude", 126},         {"baton_pass", 127},       {"rapid_spin", 129},
    {"morning_heal", 132},      {"day_heal", 133},         {"night_heal", 134},
    {"rain", 136},              {"sun", 137},              {"may_raise_defence", 138},
    {"may_raise_attack", 139},  {"may_raise_all", 140},    {"skull_bash", 145},
    {"twister", 146},           {"earthquake", 147},       {"future", 148},
    {"gust", 149},              {"charge_sun", 151},       {"thunder", 152},
    {"teleport", 153},          {"everyone", 154},         {"fly_or_dig", 155},
    {"curl", 156},
};
// clang-format on

/// Machines in their order: 50 TMs, 7 HMs and what the tutor of the third edition teaches.
struct MachineKind {
    std::string_view word;
    // The first counts from 1 through all kinds together, so HM 1 is machine 51 and TUTOR 1 is
    // machine 58.
    int first, count;
};
constexpr MachineKind MACHINES[] = {{"TM", 1, 50}, {"HM", 51, 7}, {"TUTOR", 58, 3}};
// 50 + 7 machines, and 3 more with the tutor.
constexpr int MACHINE_COUNT = 57, THIRD_MACHINE_COUNT = 60;

/// What a machine teaches that no move speaks of. Everyone knows it.
constexpr int PLAIN_MOVE = 33;

/// Reads a line of the file; returns what is wrong with it.
const char* read_move(KitCartridge& kit, const Statement& statement, MoveBook& book) {
    const std::vector<std::string_view> words = words_of(statement);
    if (words[0] != "move" || words.size() < 7) {
        return "A move has a name, a number, a type, power, accuracy and uses.";
    }
    const int number = number_word(words[2]);
    const auto type = type_word(words[3]);
    // The range comes from the book, whose array the number indexes below. The type is tested here
    // because it is dereferenced further down.
    if (words[1].size() > NAME_LETTERS || number < 1 || number > std::ssize(book.moves) || !type) {
        return "This name, number or type cannot be.";
    }
    KitMove& move = book.moves[static_cast<std::size_t>(number) - 1];
    move = {name_word(words[1]),
            read_description(kit, "moves.txt", statement),
            *type,
            number_word(words[4]),
            number_word(words[5]),
            number_word(words[6])};
    kit.names.add("move", std::string(words[1]), number);
    // After the seven fixed words, effects, chances and machines may come in any order. Of two
    // effects the later one counts.
    for (std::size_t i = 7; i < words.size(); ++i) {
        const auto* effect = std::ranges::find(EFFECTS, words[i], &Effect::word);
        // A machine takes two words. The test below steps on to the second and makes sure that it
        // exists before reading it, while kind still belongs to the first.
        const auto* kind = std::ranges::find(MACHINES, words[i], &MachineKind::word);
        if (effect != std::end(EFFECTS)) {
            move.effect = effect->number;
        } else if (words[i].ends_with('%')) {
            // The sign is cut off, so "30%" gives 30.
            move.chance = number_word(words[i].substr(0, words[i].size() - 1));
        } else if (kind == std::end(MACHINES) || ++i == words.size() || number_word(words[i]) < 1 ||
                   number_word(words[i]) > kind->count) {
            return "No effect or machine is called that.";
        } else {
            // "HM 3" is 51 + 3 - 1 = 53 and lands at index 52. If two moves claim one machine, the
            // later line wins.
            const int machine = kind->first + number_word(words[i]) - 1;
            book.machines[static_cast<std::size_t>(machine) - 1] = number;
        }
    }
    return nullptr;
}

} // namespace

MoveBook read_moves(KitCartridge& kit) {
    MoveBook book;
    // This has to come before reading, which overwrites the machines that a move names.
    book.machines.fill(PLAIN_MOVE);
    const std::vector<SourceLine> lines = kit.country("moves.txt");
    for (const Statement& statement : statements_of(lines)) {
        if (const char* fault = read_move(kit, statement, book)) {
            kit.complain("moves.txt", statement.line, fault);
        }
    }
    return book;
}

void fill_free_numbers(std::span<KitMove> moves) {
    // Whoever uses this number is gone from the screen, whatever it does.
    constexpr std::size_t LEAVES_NOBODY = 153;
    constexpr int BURST = 7, MODEST = 70;
    // Candidates come from this copy, so a number filled a moment ago is never copied again and
    // repeated always names a move of the file.
    const std::vector<KitMove> own(moves.begin(), moves.end());
    // Kept from one free number to the next, so the copies go round the fitting moves instead of
    // repeating the first.
    std::size_t next = 0;
    for (std::size_t i = 0; i < moves.size(); ++i) {
        // Which moves fit depends on the number being filled: 153 takes only a burst, the others a
        // move without effect whose power is 1 to 70.
        const auto fits = [&](const KitMove& move) {
            return i + 1 == LEAVES_NOBODY
                       ? move.effect == BURST
                       : move.effect == 0 && move.power > 0 && move.power <= MODEST;
        };
        // Numbers with a name skip this loop. If only indexes 2 and 4 fit, the first free number
        // copies 2, the second 4, and the third comes round to 2 again.
        while (moves[i].name.empty()) {
            if (!own[next].name.empty() && fits(own[next])) {
                moves[i] = own[next];
                // Numbers count from 1, so index 2 is remembered as 3.
                moves[i].repeated = static_cast<int>(next) + 1;
            }
            next = (next + 1) % own.size();
        }
    }
}

void write_moves(Gen2Kit& kit) {
    MoveBook book = read_moves(kit);
    fill_free_numbers(book.moves);
    kit.expect_text("first_move", book.moves.front().name);
    // The last number may be a filled one, so this has to follow fill_free_numbers.
    kit.expect_text("last_move", book.moves.back().name);

    // Turns percent into parts of 255, rounded down: 100 gives 255, 50 gives 127, 30 gives 76.
    const auto share = [](int percent) { return percent * 255 / 100; };
    KitBlock names, data;
    std::vector<std::string> descriptions;
    for (int number = 1; const KitMove& move : book.moves) {
        names.add(kit.string(move.name));
        // Seven bytes a move, which begin with its own number.
        data.add({number++, move.effect, move.power, move.type, share(move.accuracy), move.uses,
                  share(move.chance)});
        descriptions.push_back(move.description);
    }
    kit.place("@move_names", std::move(names));
    kit.place("@move_data", std::move(data));
    // Copied moves have the same description as their model, and description_table stores equal
    // texts once.
    kit.place("@move_descriptions", description_table(kit, "moves", descriptions));

    KitBlock machines;
    // The tutor's moves stand behind the machines, so the other editions simply stop earlier.
    for (int i = 0; i < (kit.third() ? THIRD_MACHINE_COUNT : MACHINE_COUNT); ++i) {
        machines.add(book.machines[static_cast<std::size_t>(i)]);
    }
    // The 0 closes the list; no move has that number.
    machines.add(0);
    kit.place("@tmhm_moves", std::move(machines));
}

} // namespace tavrel
