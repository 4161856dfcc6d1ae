#pragma once

#include "game/battle/animation/gen1_anim_player.h"
#include "game/battle/animation/gen2_anim_player.h"
#include "game/battle/screen/battle_stage.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel {

/// Something to be shown: a move, a status, a ball, somebody who comes or goes.
struct BattleAnimation {
    static constexpr int THROW_BALL = 256, SEND_OUT = 257, RETURN = 258, AFTER = 270;

    int index = 0; ///< a move's number, or one of the battle's own
    int param = 0;
    int after_anim = 0; ///< how the other side takes it; 0: nothing
    bool enemy_turn = false;
    int effectiveness = Gen2Layout::MATCHUP_EFFECTIVE;
    bool restore_user_pic = false;
    PerSide<bool> off_field{};
    int lead = 3;            ///< frames before it, and 7 more
    bool after_text = false; ///< once the line has been printed

    // A thrown ball.
    int item = 0;
    std::deque<int> wobbles{}; ///< then how it ends
    bool dodged = false;

    static BattleAnimation of(const BattleEvent& event);
    Side user() const { return enemy_turn ? Side::ENEMY : Side::PLAYER; }
};

/// Plays what a battle shows at length: each animation is a plan of steps that wait for frames, for
/// the text, for sounds, or for the cartridge's own animation to end.
class BattleAnimator {
public:
    BattleAnimator(const GameData& data, BattleStage& stage, BattleSounds& sounds);

    bool scenes_on = true; ///< the user wants to see moves
    bool wild_battle = true;

    /// Replaces whatever was planned.
    void begin(BattleAnimation animation);

    // Single steps, with which other events are shown.

    void wait_for_sound();
    void wait(int frames);
    void shake_screen(int amplitude);         ///< first generation
    void play_effect(int number, int frames); ///< waits for its end, then so many frames
    void appear(Side side, bool doll);
    void disappear(Side side);

    bool running() const { return player_ || !plan_.empty() || delay_ > 0; }
    bool advance_frame(bool text_prints);

    /// What animations left on the screen goes.
    void clear_sprites();

    /// The view with the running animation over it.
    BattleView look() const;

private:
    struct Step {
        enum Kind : std::uint8_t {
            DELAY,
            WAIT_TEXT,
            WAIT_SOUND,
            SCRIPT,
            APPLYING, ///< first generation: a hit is felt
            SHAKE,
            HIDE_PANEL,
            RESTORE_PANEL,
            HIT_SOUND,
            EFFECT,
            SEND_OUT,
            RETREAT,
            APPEAR,
        } kind;
        int value = 0;
        int shakes = 0;
        std::optional<bool> enemy_turn{};
        SoundWatch watch{};
    };

    void plan_move();
    void plan_gen1_send_out();
    void plan_gen1_throw();
    void run_steps(bool text_prints = false);
    bool run(Step& step, bool text_prints); ///< true if the plan waits now
    bool start_script(const Step& step);
    bool start(std::unique_ptr<BattleAnimPlayer> player);
    void finish_script();
    void follow_cues();
    void take_size(Side side, const BattleTileMap::SizeStep& step);
    int gen1_row(int index, bool enemy_turn) const;
    void add(Step step) { plan_.push_back(std::move(step)); }
    void only(Step step);

    const GameData& data_;
    BattleStage& stage_;
    BattleSounds& sounds_;
    std::optional<BattleAnimTables> gen2_;
    std::optional<Gen1BattleAnimTables> gen1_;

    BattleAnimation now_;
    std::deque<Step> plan_;
    int delay_ = 0;
    std::unique_ptr<BattleAnimPlayer> player_;
    bool small_picture_staged_ = false;
};

} // namespace tavrel
