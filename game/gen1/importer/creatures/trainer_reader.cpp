/*
 * Reads the parties, move choices, AI rows and class lists of the trainers out of the dump.
 * Parties are split by class first, and only then are special moves attached, since both ways of
 * doing so look parties up by class or by their has_levels flag. The layout decides between the
 * two ways. The tables by class give one entry for each class even where it is empty, on which the
 * callers' indexing depends.
 */
#include "game/gen1/importer/creatures/trainer_reader.h"

#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/trainers.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

std::vector<TrainerParty> read_class(const RomFile& rom, const LayoutProfile& layout, int at,
                                     int end) {
    std::vector<TrainerParty> parties;
    while (at < end) {
        // The first byte is either the level of the whole party or the mark that each member has
        // its own. So 11, a, b, 0 is two members at level 11, and mark, 11, a, 20, b, 0 is levels
        // 11 and 20.
        const int first = rom.u8(at++);
        TrainerParty party;
        party.has_levels = first == TRAINER_PARTY_LEVELS;
        while (at < end && rom.u8(at) != 0) {
            const int level = party.has_levels ? rom.u8(at++) : first;
            // The dump holds a creature index here; what is kept has gone through dex_of_index.
            party.members.push_back({level, dex_of_index(rom, layout, rom.u8(at++))});
        }
        // Steps over the closing 0 to the next party.
        ++at;
        parties.push_back(std::move(party));
    }
    return parties;
}

Record special_move(int member, int move, int lone) {
    // A lone above 0 numbers one of the leaders' moves, of which one is chosen; 0 marks a move
    // outside that choice.
    return {{"member", member}, {"slot", SPECIAL_MOVE_SLOT}, {"move", move}, {"lone", lone}};
}

// This move depends on the starter, so the record has a starter list of species and moves in place
// of a single move.
Record champion_move() {
    List by_starter;
    for (const Keyed<int>& starter : CHAMPION_STARTER_MOVES) {
        by_starter.push_back(Record{{"species", starter.key}, {"move", starter.value}});
    }
    return {{"member", CHAMPION_STARTER_MEMBER},
            {"slot", SPECIAL_MOVE_SLOT},
            {"starter", std::move(by_starter)},
            {"lone", 0}};
}

/// In the first two editions every party with levels of its own knows the leaders' moves, of which
/// a battle chooses one, and some classes have a move more.
void add_moves_by_class(const RomFile& rom, const LayoutProfile& layout,
                        std::vector<std::vector<TrainerParty>>& classes) {
    List lone;
    for (int row = 0; row < LONE_MOVE_COUNT; ++row) {
        const int at = layout.lone_moves + row * LONE_MOVE_SIZE;
        // The dump counts members from 0 and the record from 1: a byte of 1 is member 2.
        lone.push_back(special_move(rom.u8(at) + 1, rom.u8(at + 1), row + 1));
    }
    std::map<int, int> team;
    // A class named twice keeps its later move.
    for (int at = layout.team_moves; rom.in_bounds(at) && rom.u8(at) != TEAM_MOVE_END; at += 2) {
        team[rom.u8(at)] = rom.u8(at + 1);
    }
    for (int number = 1; std::vector<TrainerParty> & parties : classes) {
        List moves = lone;
        // A team move in the table takes precedence: the champion's two extra moves are added only
        // if RIVAL3_CLASS has no row there.
        if (const auto own = team.find(number); own != team.end()) {
            moves.push_back(special_move(TEAM_MOVE_MEMBER, own->second, 0));
        } else if (number == RIVAL3_CLASS) {
            moves.push_back(special_move(CHAMPION_BIRD_MEMBER, CHAMPION_BIRD_MOVE, 0));
            moves.push_back(champion_move());
        }
        for (TrainerParty& party : parties) {
            // Parties with one level for all are left without special moves.
            if (party.has_levels) {
                party.special_moves = moves;
            }
        }
        ++number;
    }
}

/// The third edition names single parties: class, party, then rows up to a 0.
void add_moves_by_party(const RomFile& rom, const LayoutProfile& layout,
                        std::vector<std::vector<TrainerParty>>& classes) {
    constexpr int END = 255, ROW_SIZE = 3;
    int at = layout.special_trainer_moves;
    while (rom.in_bounds(at) && rom.u8(at) != END) {
        // Both numbers count from 1. A 0 wraps round to a huge value, which the size test further
        // down turns away.
        const auto number = static_cast<std::size_t>(rom.u8(at)) - 1;
        const auto party = static_cast<std::size_t>(rom.u8(at + 1)) - 1;
        List moves;
        // The bytes 5, 2, 1, 3, 57, 0 give class 5's second party one row: member 1, slot 3, move
        // 57.
        for (at += 2; rom.in_bounds(at, ROW_SIZE) && rom.u8(at) != 0; at += ROW_SIZE) {
            moves.push_back(
                Record{{"member", rom.u8(at)}, {"slot", rom.u8(at + 1)}, {"move", rom.u8(at + 2)}});
        }
        ++at;
        // Rows for a party that does not exist are dropped only after they were read, so that at
        // still stands on the next entry.
        if (number < classes.size() && party < classes[number].size()) {
            classes[number][party].special_moves = std::move(moves);
        }
    }
}

} // namespace

std::vector<std::vector<TrainerParty>> read_trainer_parties(const RomFile& rom,
                                                            const LayoutProfile& layout) {
    // A class ends where the next one starts. The last has no pointer after it, so its end comes
    // from the layout.
    const auto start_of = [&](int number) {
        return number > TRAINER_CLASS_COUNT
                   ? layout.trainer_parties_end
                   : near_target(rom, layout.trainer_parties + (number - 1) * POINTER_SIZE);
    };
    std::vector<std::vector<TrainerParty>> classes;
    for (int number = 1; number <= TRAINER_CLASS_COUNT; ++number) {
        classes.push_back(read_class(rom, layout, start_of(number), start_of(number + 1)));
    }
    // A place above 0 means that the edition has the table by party.
    if (layout.special_trainer_moves > 0) {
        add_moves_by_party(rom, layout, classes);
    } else {
        add_moves_by_class(rom, layout, classes);
    }
    return classes;
}

std::vector<Bytes> read_move_choices(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<Bytes> choices;
    for (int at = layout.trainer_move_choices; std::ssize(choices) < TRAINER_CLASS_COUNT;) {
        choices.push_back(bytes_before(rom, at, 0, rom.size()));
        // The closing 0 is not in the list, hence the + 1: after 1, 3, 0 the next list is three
        // bytes on. An empty list still moves on by one.
        at += static_cast<int>(choices.back().size()) + 1;
    }
    return choices;
}

std::vector<TrainerAi> read_trainer_ai(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<TrainerAi> rows;
    for (int row = 0; row < TRAINER_CLASS_COUNT; ++row) {
        const int at = layout.trainer_ai_pointers + row * TRAINER_AI_ROW_SIZE;
        // A row is a count byte and a 16-bit address. The same address can mean another routine in
        // another edition, so the lookup takes the layout's id.
        rows.push_back({rom.u8(at), trainer_ai_routine(layout.id, rom.u16le(at + 1))});
    }
    return rows;
}

std::vector<int> read_class_list(const RomFile& rom, int offset) {
    constexpr int END = 255, MOST = 48;
    std::vector<int> classes;
    for (const int opponent : bytes_before(rom, offset, END, MOST)) {
        // The list names opponents, whose numbers lie OPPONENT_ID_OFFSET above those of the
        // classes.
        classes.push_back(opponent - OPPONENT_ID_OFFSET);
    }
    return classes;
}

} // namespace tavrel::Gen1Import
