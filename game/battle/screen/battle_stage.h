#pragma once

#include <deque>
#include <optional>

#include "game/battle/screen/battle_view.h"
#include "game/battle/screen/screen_habits.h"
#include "game/battle/screen/show/battle_sounds.h"
#include "game/growth/stats.h"
#include "game/render/battle/bars.h"
#include "game/render/picture/pic_animation.h"

namespace tavrel {

struct Battle;
struct BattleEvent;

/// What stands on the battle's screen, and what moves there by itself: bars, battlers that sink,
/// trainers that walk, pictures that come to life, sounds that follow each other.
///
/// The battle's events say what becomes of it; each frame moves everything a step. Animations of
/// moves have a player of their own, the BattleAnimator.
class BattleStage {
public:
    BattleStage(const GameData& data, BattleSounds& sounds);

    /// As it is at rest. HP and EXP are what the bars run to; look() shows them on their way.
    BattleView view;

    /// What a new level has made of the battler; shown in a box of its own.
    std::optional<StatValues> level_up;

    /// Whose status box an animation hides.
    Side hidden_panel = Side::NONE;

    BattleView look() const;

    /// Takes over names, forms and bars of whoever is on the field. Nobody's status box is shown.
    void set_up(const Battle& battle);

    /// The opening slide begins; the battlers' places are empty till then.
    void begin_intro();
    bool intro_running() const { return intro_.has_value(); }

    // Bars.

    void set_hp(Side side, int hp, int max_hp);         ///< at once
    void run_hp_bar(Side side, int from, int from_max); ///< to what has been set
    int drawn_hp(Side side) const;
    void set_status(Side side, int status); ///< Gen2Status
    void set_exp(int pixels);
    void run_exp_bar(int from, std::vector<int> targets);
    bool exp_bar_paused() const { return exp_bar_ && exp_bar_->paused(); }
    void resume_exp_bar() { exp_bar_->resume(); }
    bool hp_bars_running() const { return hp_bars_[Side::PLAYER] || hp_bars_[Side::ENEMY]; }

    /// True once for every level at which the EXP bar stops.
    bool take_level_reached();

    // Battlers and trainers.

    void begin_faint(Side side, const BattleEvent* cry = nullptr);
    void begin_slide(Side side); ///< the trainer leaves
    void begin_trainer_return(); ///< the enemy's comes back to have the last word
    bool fainting() const { return !faints_.empty(); }

    /// A ball will bring somebody: the place is empty, and the other picture stands as it did.
    void clear_entering(Side side);

    void appear(Side side);
    void disappear(Side side);

    /// The enemy's picture comes to life and cries. False if it does not move.
    bool begin_front_picture(Gen2PicAnimation::Kind kind);

    /// The first generation's ghost shows what it is.
    void begin_unveiling();

    // Sounds in their order, each after its waits.

    struct QueuedSound {
        bool after_last = false; ///< waits for the one before
        bool after_text = false;
        int frames = 0;
        int effect = 0, gen1_sound = 0;
        std::optional<int> music{};
        int cry = 0, clip = -1;
        Side side = Side::NONE;
    };
    void queue_sound(QueuedSound sound) { queue_.push_back(std::move(sound)); }

    /// One frame of everything. `text_prints`: letters are appearing.
    bool advance_frame(bool text_prints);

    /// Whether something moves that the battle waits for.
    bool running() const;

    /// The player's battler is nearly beaten, as its bar shows.
    bool low_health() const;

private:
    struct Faint {
        Side side;
        int step = 0, delay = 0;
        std::optional<QueuedSound> cry; ///< when it has sunk
    };
    struct Slide {
        Side side;
        bool incoming = false;
        int step = 0, delay = 0;
    };

    bool advance_intro();
    bool advance_bars();
    bool advance_faint();
    bool advance_sounds(bool text_prints);
    bool advance_slide();
    void show_returning(int columns);
    bool advance_front_picture();
    bool advance_unveiling();
    void stamp_front_picture();
    void play(const QueuedSound& sound);

    const GameData& data_;
    BattleSounds& sounds_;
    const ScreenHabits& habits_;
    bool trainer_battle_ = false, short_bars_off_by_one_ = false;

    std::optional<Gen2BattleIntro> intro_;
    PerSide<std::optional<Gen2HpBarAnimation>> hp_bars_;
    std::optional<Gen2ExpBarAnimation> exp_bar_;
    bool level_reached_ = false;
    std::deque<Faint> faints_;
    std::deque<Slide> slides_;
    PerSide<int> steps_aside_{}; ///< of each trainer
    std::deque<QueuedSound> queue_;
    SoundWatch watch_;
    std::optional<Gen2PicAnimation> front_picture_;

    struct Unveiling {
        int frame = 0, shades = 228;
    };
    std::optional<Unveiling> unveiling_;
};

} // namespace tavrel
