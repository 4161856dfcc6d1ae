#pragma once

#include <deque>

#include "game/battle/animation/anim_player.h"
#include "game/battle/animation/gen1_anim_steps.h"

namespace tavrel {

/// Plays the first generation's animations: lists of subanimations, whose blocks of sprites are
/// shown one after the other, and of special effects, which are lists of steps.
class Gen1BattleAnimPlayer : public BattleAnimPlayer {
public:
    struct Call {
        int index = 0; ///< the animation's number less 1
        bool enemy_turn = false;
        int shakes = 0; ///< of a ball
    };

    /// Null without such an animation. The tables must outlive the player.
    static std::unique_ptr<Gen1BattleAnimPlayer> create(const Gen1BattleAnimTables& tables,
                                                        const Call& call);

    /// Plays steps and ends; null without any.
    static std::unique_ptr<Gen1BattleAnimPlayer> create(const Gen1BattleAnimTables& tables,
                                                        const Gen1AnimSteps& steps,
                                                        bool enemy_turn = false);

    bool advance_frame() override;
    bool finished() const override { return done_; }
    const std::vector<AnimTile>& tiles() const override { return tiles_; }

private:
    Gen1BattleAnimPlayer(const Gen1BattleAnimTables& tables, bool enemy_turn);

    // One after the other until one of them takes time.
    void go_on();
    void read_row();
    void play_subanimation();
    void finish_block();
    void apply(const Gen1AnimStep& step);

    void issue_sound();
    int load_tileset(int tileset); ///< answers how many frames that takes
    void begin_subanimation(int number);
    void draw_block(const Gen1BattleAnimTables::SubanimRow& row);
    void write_sprite(const AnimSprite& sprite);
    void clear_picture(Side side);
    void apply_to_picture(const Gen1AnimStep& step);
    void apply_to_lines(const Gen1AnimStep& step);

    Gen1AnimMoment moment() const { return {tables_, scene, sprites_}; }

    const Gen1BattleAnimTables& tables_;
    std::vector<AnimTile> tiles_;
    std::deque<Gen1AnimStep> steps_;
    bool steps_only_ = false, done_ = false;
    int address_ = 0; ///< of the next row
    int wait_ = 0;    ///< frames
    int sound_;       ///< of a move, until the picture comes that it belongs to
    int shakes_ = 0;

    std::vector<Gen1BattleAnimTables::SubanimRow> rows_; ///< of the subanimation
    std::size_t row_ = 0;                                ///< the next one
    int delay_ = 0, transform_ = 0;
    std::optional<int> shown_mode_;     ///< of a block that still has to be finished
    std::size_t write_ = 0, block_ = 0; ///< where sprites go on, and where the block began
};

} // namespace tavrel
