/*
 * Tables that say, for each set of rules, why a target turns down a status and which line it gets.
 * A reader walks a table from the top, considers only the rows of the status in question, and
 * stops at the first that holds. Row order is therefore behaviour: it decides the message when
 * several reasons apply, and whether the one random question is reached.
 */
#pragma once

#include <array>
#include <cstdint>

#include "game/battle/rules/battle_event.h"
#include "game/growth/status.h"

namespace tavrel {

/// A reason why a battler does not take a status that a move is there for, and what is told.
struct StatusRefusal {
    enum class Question : std::uint8_t {
        // The very ailment that the move would bring.
        ALREADY,
        // Any ailment at all, so where ALREADY stands above it, this catches only the different
        // ones.
        AFFLICTED,
        MISSED,
        // The only question that may draw a random byte.
        COMPUTER,
        SUBSTITUTE,
        TYPE,
        IMMUNE
    };

    static constexpr int CONFUSION = 0; ///< where all others are bits of the status

    // Selects the rows that belong together; it is compared for equality.
    int status;
    Question question;
    BattleEventType line;
};

namespace StatusRefusals {

inline constexpr int CONFUSION = StatusRefusal::CONFUSION;
using Question = StatusRefusal::Question;

inline constexpr BattleEventType ALREADY = BattleEventType::STATUS_ALREADY;
inline constexpr BattleEventType DIDNT_AFFECT = BattleEventType::STATUS_DIDNT_AFFECT;
inline constexpr BattleEventType NO_EFFECT = BattleEventType::NO_EFFECT;
inline constexpr BattleEventType FAILED = BattleEventType::MOVE_FAILED;

/// Asked from the top; the first that holds is the answer. One question draws.
inline constexpr StatusRefusal FIRST_GENERATION[] = {
    {CONFUSION, Question::SUBSTITUTE, FAILED},
    {CONFUSION, Question::MISSED, FAILED},
    {CONFUSION, Question::ALREADY, FAILED},

    {Gen2Status::SLEEP_MASK, Question::ALREADY, ALREADY},
    {Gen2Status::SLEEP_MASK, Question::AFFLICTED, DIDNT_AFFECT},
    {Gen2Status::SLEEP_MASK, Question::MISSED, DIDNT_AFFECT},

    {Gen2Status::POISON, Question::SUBSTITUTE, DIDNT_AFFECT},
    {Gen2Status::POISON, Question::AFFLICTED, DIDNT_AFFECT},
    {Gen2Status::POISON, Question::TYPE, DIDNT_AFFECT},
    {Gen2Status::POISON, Question::MISSED, DIDNT_AFFECT},

    {Gen2Status::PARALYSIS, Question::AFFLICTED, DIDNT_AFFECT},
    {Gen2Status::PARALYSIS, Question::IMMUNE, NO_EFFECT},
    {Gen2Status::PARALYSIS, Question::MISSED, DIDNT_AFFECT},
};
// COMPUTER rows occur only in this table, and a substitute also stops sleep and paralysis here. A
// poisoned target facing sleep passes ALREADY, may use a byte for COMPUTER, and is then turned
// down by AFFLICTED. Swapping those two rows would save the byte and change the random sequence.
inline constexpr StatusRefusal SECOND_GENERATION[] = {
    {CONFUSION, Question::ALREADY, ALREADY},
    {CONFUSION, Question::SUBSTITUTE, DIDNT_AFFECT},
    {CONFUSION, Question::MISSED, DIDNT_AFFECT},

    {Gen2Status::SLEEP_MASK, Question::ALREADY, ALREADY},
    {Gen2Status::SLEEP_MASK, Question::MISSED, DIDNT_AFFECT},
    {Gen2Status::SLEEP_MASK, Question::COMPUTER, DIDNT_AFFECT},
    {Gen2Status::SLEEP_MASK, Question::AFFLICTED, DIDNT_AFFECT},
    {Gen2Status::SLEEP_MASK, Question::SUBSTITUTE, DIDNT_AFFECT},

    {Gen2Status::POISON, Question::IMMUNE, NO_EFFECT},
    {Gen2Status::POISON, Question::TYPE, NO_EFFECT},
    {Gen2Status::POISON, Question::ALREADY, ALREADY},
    {Gen2Status::POISON, Question::AFFLICTED, DIDNT_AFFECT},
    {Gen2Status::POISON, Question::COMPUTER, DIDNT_AFFECT},
    {Gen2Status::POISON, Question::SUBSTITUTE, DIDNT_AFFECT},
    {Gen2Status::POISON, Question::MISSED, DIDNT_AFFECT},

    {Gen2Status::PARALYSIS, Question::ALREADY, ALREADY},
    {Gen2Status::PARALYSIS, Question::IMMUNE, NO_EFFECT},
    {Gen2Status::PARALYSIS, Question::COMPUTER, DIDNT_AFFECT},
    {Gen2Status::PARALYSIS, Question::AFFLICTED, DIDNT_AFFECT},
    {Gen2Status::PARALYSIS, Question::MISSED, DIDNT_AFFECT},
    {Gen2Status::PARALYSIS, Question::SUBSTITUTE, DIDNT_AFFECT},
};

} // namespace StatusRefusals

} // namespace tavrel
