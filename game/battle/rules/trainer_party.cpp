/*
 * Turns a stored trainer into a party ready to fight. The rules settle DVs, stat experience and
 * levels, each stored row becomes a battler, and special rows then overwrite single moves. That
 * last step works on the finished battlers, so it comes after they are created and before
 * Party::create takes them over.
 */
#include "game/battle/rules/trainer_party.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/options/rules.h"

namespace tavrel {

namespace {

constexpr int WITH_MOVES = 1; ///< bit of a party's type

// The pair with species 0 is the fallback and may stand anywhere in the list. With the pairs (0,
// 5) and (7, 9), starter 7 gives 9 and starter 3 gives 5. Without a match or a fallback the answer
// is 0.
int move_by_starter(const SpecialMove& row, int starter) {
    int otherwise = 0;
    for (const auto& [species, move] : row.by_starter) {
        if (species == starter && species != 0) {
            return move;
        }
        if (species == 0) {
            otherwise = move;
        }
    }
    return otherwise;
}

StatExp trained_by(const Gen2Rules& rules) {
    const Record trained = rules.trainer_stat_exp();
    return {small_int_of(trained, "hp"), small_int_of(trained, "attack"),
            small_int_of(trained, "defense"), small_int_of(trained, "speed"),
            small_int_of(trained, "special")};
}

} // namespace

void apply_special_moves(std::span<BattleMon> members, std::span<const SpecialMove> rows,
                         const TrainerPartyContext& context) {
    for (const SpecialMove& row : rows) {
        // Rows count members and slots from 1, so 0 or a number past the end marks a row to skip.
        const bool exists = row.member >= 1 && row.member <= static_cast<int>(members.size()) &&
                            row.slot >= 1 && row.slot <= BattleMon::MAX_MOVES;
        if (!exists || (row.lone != SpecialMove::ALWAYS && row.lone != context.lone_attack)) {
            continue;
        }
        BattleMon& member = members[static_cast<std::size_t>(row.member - 1)];
        // Fills the gap up to the wanted slot: two known moves and a row for slot 4 add two slots,
        // and slot 3 stays blank.
        while (!member.has_slot(row.slot - 1)) {
            member.moves.push_back({});
        }
        MoveSlot& slot = member.moves[static_cast<std::size_t>(row.slot - 1)];
        slot.move = row.by_starter.empty() ? row.move : move_by_starter(row, context.rival_starter);
        // Only a slot whose PP stand at 0 gets the new move's number; any other keeps what it had.
        if (slot.pp == 0) {
            slot.pp = member.data->moves().move(slot.move).pp;
        }
    }
}

std::optional<Party> build_trainer_party(const GameData& data, int trainer_class, int index,
                                         const Gen2Rules& rules,
                                         const TrainerPartyContext& context) {
    const TrainerParty* stored = data.trainers().trainer_party(trainer_class, index);
    if (stored == nullptr) {
        return std::nullopt;
    }
    const int dvs = rules.trainer_dvs(data.trainers().trainer_class(trainer_class).dvs);
    const StatExp stat_exp = trained_by(rules);
    std::vector<BattleMon> members;
    for (const TrainerMon& row : stored->party) {
        const int level = rules.trainer_level(row.level);
        std::vector<int> moves = row.moves;
        std::erase(moves, 0);
        // Uses the level after the rules have changed it, so a raised trainer also knows later
        // moves. A party whose type has the bit keeps its own list, even an empty one.
        if (moves.empty() && (stored->type & WITH_MOVES) == 0) {
            moves = data.creatures().moves_at_level(row.species, level);
        }
        auto member =
            BattleMon::create(data, rules, row.species, level, moves, dvs, stat_exp, row.item);
        // One member that cannot be created gives up the whole party instead of sending a shorter
        // one.
        if (!member) {
            return std::nullopt;
        }
        members.push_back(std::move(*member));
    }
    apply_special_moves(members, stored->special_moves, context);
    return Party::create(std::move(members));
}

} // namespace tavrel
