#pragma once

#include <string>
#include <vector>

#include "game/battle/rules/battle.h"
#include "game/core/random.h"
#include "test_game/test_game.h"

namespace tavrel {

/// A cartridge in memory whose moves have every effect there is, for battles between anybody.
TestGame tournament_game(std::string_view edition);

/// One of its moves. All numbers together have every effect.
Record tournament_move(int move, bool gen1);

/// Plays whole battles: random parties, kinds of battle and rules, random choices of the player,
/// and the enemy as its generation thinks. The seed decides everything.
class Tournament {
public:
    Tournament(const GameData& data, std::uint64_t seed);

    /// Plays one battle to its end and counts its turns. What cannot be stands in problems().
    void play();

    /// A battle to be played by somebody else; it lives no longer than this.
    std::unique_ptr<Battle> random_battle();

    int turns() const { return turns_; }

    /// Battles given up after thousands of turns. Enemies of the first generation spend no PP: one
    /// that is faster and only sings keeps its foe asleep for ever.
    int stalemates() const { return stalemates_; }

    const std::vector<std::string>& problems() const { return problems_; }

    /// All that has happened, as mods would see it. Only kept when asked for.
    std::string transcript;
    bool keeps_transcript = false;

private:
    Party random_party(int size);
    void set_scene(Battle& battle);
    BattleAction player_action();
    BattleAction enemy_action();
    BattleEvents answer_question();
    void look_at(const BattleEvents& events);
    void complain(const std::string& what);

    bool chance(int percent) { return choices_.between(1, 100) <= percent; }

    const GameData& data_;
    Random choices_; ///< of parties and players
    Random random_;  ///< the battle's own
    Gen2Rules rules_;
    std::unique_ptr<Battle> battle_;
    int turns_ = 0;
    int stalemates_ = 0;
    PerSide<bool> down_; ///< has fainted and nobody has come
    std::vector<std::string> problems_;
};

} // namespace tavrel
