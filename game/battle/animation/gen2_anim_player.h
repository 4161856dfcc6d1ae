#pragma once

#include <deque>

#include "game/battle/animation/anim_player.h"
#include "game/battle/animation/bg_effect.h"
#include "game/gen2/script/battle_anim_script.h"

namespace tavrel {

/// Plays the second generation's animations: a script that starts objects and effects.
class Gen2BattleAnimPlayer : public BattleAnimPlayer {
public:
    static constexpr int MAX_EFFECTS = 5;

    /// What the battle tells an animation, such as a number of hits or a ball's wobbles.
    struct Call {
        int animation = 0;
        bool enemy_turn = false;
        int param = 0;
        std::deque<int> wobbles{};
    };

    /// Null without such an animation. The tables must outlive the player.
    static std::unique_ptr<Gen2BattleAnimPlayer> create(const BattleAnimTables& tables, Call call);

    bool advance_frame() override;
    bool finished() const override { return script_.finished(); }
    bool failed() const { return script_.failed(); }

    const std::vector<AnimTile>& tiles() const override { return tiles_.tiles(); }
    const AnimObjects& objects() const { return objects_; }
    const std::array<AnimBgEffect, MAX_EFFECTS>& effects() const { return effects_; }

private:
    Gen2BattleAnimPlayer(const BattleAnimTables& tables, Call call, int address);

    void run(const Gen2BattleAnimScript::Command& command);
    void cue(const Gen2BattleAnimScript::Command& command);
    void start_effect(ByteView operands);
    void end();

    const BattleAnimTables& tables_;
    Gen2BattleAnimScript script_;
    AnimTiles tiles_;
    AnimObjects objects_;
    std::array<AnimBgEffect, MAX_EFFECTS> effects_;
    bool keeps_sprites_ = false;
};

} // namespace tavrel
