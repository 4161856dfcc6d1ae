#pragma once

#include <optional>
#include <span>

#include "game/core/random.h"
#include "game/render/host/scatter_wipe.h"
#include "game/render/picture/wave.h"
#include "game/render/world/draw_rows.h"

namespace tavrel {

/// How the overworld makes room for a battle: a ball for a trainer, flashes, then black from all
/// sides. It draws nothing itself: wipe() goes into the WorldLook of each frame.
///
///     Gen2BattleTransition transition(odds, ball, random, wave);
///     while (!transition.finished()) { transition.advance_frame(); ... }
class Gen2BattleTransition {
public:
    static constexpr int STRONGER_MARGIN = 3; ///< levels by which a foe scares the party's first

    /// What the foe is like decides the way.
    struct Odds {
        bool trainer = false, stronger = false;
        bool cave = false;
        bool darkness = false; ///< nothing flashes there
    };

    /// The square tile of which the ball is made, and the colours that come with it.
    struct Ball {
        Bytes tile;
        Palette palette;
    };

    Gen2BattleTransition(const Odds& odds, Ball ball, Random& random, Wave wave = {});

    /// Ways of the first generation. A cave has its own.
    static Gen2BattleTransition first_generation(const Odds& odds);

    /// Once a frame; false when it has ended and rested in the dark.
    bool advance_frame();
    bool finished() const { return finished_; } ///< the battle opens in this frame

    const BattleWipe& wipe() const { return wipe_; }

private:
    using Step = void (Gen2BattleTransition::*)();
    struct Ways; ///< the steps of each
    struct Wedge;
    struct End; ///< how the last one leaves the screen
    static const End GEN1_END, GEN2_END;
    struct Arm {
        int step, length;
    };

    Gen2BattleTransition(const Odds& odds, std::span<const Step> way, const End& end);

    void next();
    void rest(int frames) { delay_ += frames; }
    void finish(int frames = 0);
    void blacken(int index);
    void blacken(int x, int y);
    void draw(const Wedge& wedge);

    void init();
    void draw_ball();
    void flash();
    void clear_the_scene(); ///< but for those who fight
    void wave();
    void zoom();
    void spin();
    void scatter();

    void gen1_init();
    void gen1_flash();
    void gen1_circle();
    void gen1_double_circle();
    void gen1_stripes();
    void gen1_spiral_in();
    void gen1_spiral_out();
    void gen1_squeeze();

    std::span<const Step> way_;
    const End* end_;
    std::size_t step_ = 0;
    Odds odds_;
    Ball ball_;
    Wave wave_;
    BattleWipe wipe_;
    int counter_ = 0, delay_ = 0;
    bool next_pending_ = false, finished_ = false;
    int swing_ = 0; ///< of the wave, which grows faster and faster
    std::optional<ScatterWipe> scatter_;
    std::vector<Arm> arms_;          ///< of the spiral, the next one last
    int cursor_ = 0, direction_ = 0; ///< of both spirals
};

} // namespace tavrel
