/*
 * Plays battle animations as a queue of steps, frame by frame. begin() and the single-step calls
 * fill the queue, and run_steps() works through it until a step needs time, either as a delay or
 * as a script in player_. advance_frame() then counts down the delay or moves the script on, and
 * returns to the queue when that is over. A running script works on its own copy of the screen;
 * follow_cues() and finish_script() bring the results back to the shared stage, and look() lays
 * the script's state over the stage for drawing.
 */
#include "game/battle/screen/show/battle_animator.h"

#include <algorithm>

#include "game/battle/rules/battle_event.h"
#include "game/battle/rules/residuals.h"
#include "game/core/handheld.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/items.h"

namespace tavrel {

namespace {

// Indices below MOVES are moves and can be looked up in the move data; those from MOVES on are
// other scenes. DROPS_DOLL is the param with which SUBSTITUTE takes the doll away.
constexpr int MOVES = 256, SUBSTITUTE = 164, DROPS_DOLL = 1;
constexpr int FIRST_STATUS = BattleAnim::CONFUSED, LAST_STATUS = BattleAnim::IN_NIGHTMARE;
constexpr int BURNED = BattleAnim::BURN, POISONED = BattleAnim::POISON, FROZEN = BattleAnim::FREEZE,
              PARALYZED = BattleAnim::PARALYSIS;
constexpr int PANEL_FRAMES = 4;

/// How the first generation shows that a move was felt: by what follows it, without and with an
/// effect besides the damage.
struct Felt {
    int after_anim, plain, with_effect;
};
// After an after_anim of 4, a move without a further effect plays 1 and one with an effect plays
// 2. Values that have no row here play nothing.
constexpr Felt FELT[] = {{1, 4, 5}, {4, 1, 2}, {2, 6, 6}, {5, 3, 3}};

} // namespace

// The lead is added to the 7 frames in begin(): a called move waits 1 + 7 = 8 frames, another one
// 3 + 7 = 10.
BattleAnimation BattleAnimation::of(const BattleEvent& event) {
    return {.index = event.index,
            .param = event.param,
            .after_anim = std::clamp(event.after_anim, 0, 0xFF), // a byte, whatever a mod writes
            .enemy_turn = event.enemy_turn,
            .effectiveness = event.effectiveness,
            .restore_user_pic = event.restore_user_pic,
            .off_field = event.off_field,
            .lead = event.called ? 1 : 3};
}

BattleAnimator::BattleAnimator(const GameData& data, BattleStage& stage, BattleSounds& sounds)
    : data_(data),
      stage_(stage),
      sounds_(sounds),
      gen2_(BattleAnimTables::of(data)),
      gen1_(Gen1BattleAnimTables::of(data)) {}

void BattleAnimator::begin(BattleAnimation animation) {
    now_ = std::move(animation);
    plan_.clear();
    clear_sprites();
    stage_.view.party_balls.clear();
    stage_.view.party_border.clear();
    // The return is only the shrinking picture. Each step brings its own frames, so the delays and
    // sound waits of the other animations are left out.
    if (gen1_ && now_.index == BattleAnimation::RETURN) {
        for (int step = 0; step < std::ssize(BattleTileMap::RETREAT_STEPS); ++step) {
            add({Step::RETREAT, step});
        }
        run_steps();
        return;
    }
    if (now_.after_text) {
        add({Step::WAIT_TEXT});
    }
    add({Step::DELAY, now_.lead + 7});
    if (now_.index < MOVES) {
        plan_move();
    } else {
        add({Step::WAIT_SOUND});
        add({Step::HIT_SOUND});
        if (gen1_ && now_.index == BattleAnimation::SEND_OUT) {
            plan_gen1_send_out();
        } else if (gen1_ && now_.index == BattleAnimation::THROW_BALL) {
            plan_gen1_throw();
        } else {
            add({Step::SCRIPT, now_.index});
        }
    }
    add({Step::DELAY, 3});
    add({Step::WAIT_SOUND});
    // Without tables of either generation no script can bring out the picture of a battler sent
    // out, so it is shown directly.
    if (now_.restore_user_pic || (now_.index == BattleAnimation::SEND_OUT && !gen1_ && !gen2_)) {
        add({Step::APPEAR});
    }
    // The first look at WAIT_TEXT takes the text to be still printing; later looks get the real
    // state from advance_frame().
    run_steps(now_.after_text);
}

void BattleAnimator::plan_move() {
    // The first generation has no scene for a doll that only makes way for its owner's move.
    const bool doll_steps_aside = gen1_ && now_.index == SUBSTITUTE && now_.param != 0;
    if (scenes_on && !doll_steps_aside) {
        if (!gen1_) {
            add({Step::HIDE_PANEL});
        }
        add({Step::SCRIPT, now_.index});
        add({Step::DELAY, 1});
        if (!gen1_) {
            add({Step::RESTORE_PANEL});
        }
    } else if (now_.index == SUBSTITUTE) {
        // This happens while planning, so the doll changes at once and not after the queued delay.
        // Param 1 removes it, any other value puts it up.
        stage_.view.battlers[now_.user()].substitute = now_.param != DROPS_DOLL;
    }
    if (now_.after_anim == 0) {
        return;
    }
    add({Step::WAIT_SOUND});
    add({Step::HIT_SOUND});
    if (!gen1_) {
        // The scenes for how a hit was felt are numbered from AFTER on, so after_anim is the
        // distance from there.
        add({Step::SCRIPT, BattleAnimation::AFTER + now_.after_anim});
        return;
    }
    const auto* felt = std::ranges::find(FELT, now_.after_anim, &Felt::after_anim);
    if (felt != std::end(FELT)) {
        const bool has_effect = data_.moves().move(now_.index).effect != 0;
        add({Step::APPLYING, has_effect ? felt->with_effect : felt->plain});
    }
}

void BattleAnimator::plan_gen1_send_out() {
    if (now_.param == 1) {
        add({Step::EFFECT, Gen2Sfx::SFX_SHINE});
        add({Step::DELAY, 40});
        return;
    }
    // The cloud is played with the turn reversed, for the player's battler only; the override
    // holds for this step, while the growing picture still follows now_.
    if (!now_.enemy_turn) {
        add({.kind = Step::SCRIPT, .value = Gen1Layout::ANIM_ID_POOF, .enemy_turn = true});
    }
    for (int step = 0; step < std::ssize(BattleTileMap::SEND_OUT_STEPS); ++step) {
        add({Step::SEND_OUT, step});
    }
}

void BattleAnimator::plan_gen1_throw() {
    if (!wild_battle) {
        add({Step::SCRIPT, Gen1Layout::ANIM_ID_TOSS});
        add({Step::SCRIPT, Gen1Layout::ANIM_ID_BLOCKBALL});
        return;
    }
    // The last wobble tells the outcome and the ones before it are shakes: three entries make two
    // shakes. The size is made signed before 1 is taken off, so an empty list gives 0 and doesn't
    // wrap round.
    const bool caught =
        !now_.wobbles.empty() && now_.wobbles.back() == Gen2BattleAnimScript::WOBBLE_CAUGHT;
    const int shakes = std::max(static_cast<int>(now_.wobbles.size()) - 1, 0);
    add({Step::SCRIPT, now_.item == Gen1Layout::ITEM_VELL_BALL    ? Gen1Layout::ANIM_ID_TOSS
                       : now_.item == Gen1Layout::ITEM_GREAT_BALL ? Gen1Layout::ANIM_ID_GREATTOSS
                                                                  : Gen1Layout::ANIM_ID_ULTRATOSS});
    if (now_.dodged) {
        return;
    }
    add({Step::SCRIPT, Gen1Layout::ANIM_ID_POOF});
    // A ball that fails without a shake ends with the cloud. The picture was not hidden yet, so
    // there is nothing to show again.
    if (!caught && shakes == 0) {
        return;
    }
    add({Step::SCRIPT, Gen1Layout::ANIM_ID_HIDEPIC});
    // A catch with no shakes counted still shakes once.
    add({Step::SCRIPT, Gen1Layout::ANIM_ID_SHAKE, std::max(shakes, 1)});
    // The battler breaks out: HIDEPIC above has to be undone, or it would stay unseen.
    if (!caught) {
        add({Step::SCRIPT, Gen1Layout::ANIM_ID_POOF});
        add({Step::SCRIPT, Gen1Layout::ANIM_ID_SHOWPIC});
    }
}

// Single steps.

void BattleAnimator::only(Step step) {
    // Whatever was still queued is dropped, here and in play_effect().
    plan_.clear();
    add(std::move(step));
    run_steps();
}

void BattleAnimator::wait_for_sound() {
    only({Step::WAIT_SOUND});
}

void BattleAnimator::wait(int frames) {
    only({Step::DELAY, frames});
}

void BattleAnimator::shake_screen(int amplitude) {
    // start() reads the item, the turn and off_field from now_, so the last animation's values are
    // cleared first. Without first generation tables the step does nothing.
    now_ = {};
    only({Step::SHAKE, amplitude});
}

void BattleAnimator::play_effect(int number, int frames) {
    plan_.clear();
    add({Step::EFFECT, number});
    add({Step::WAIT_SOUND});
    add({Step::DELAY, frames});
    run_steps();
}

void BattleAnimator::appear(Side side, bool doll) {
    stage_.view.battlers[side].substitute = doll;
    stage_.appear(side);
}

void BattleAnimator::disappear(Side side) {
    stage_.disappear(side);
}

void BattleAnimator::clear_sprites() {
    stage_.view.sprites.clear();
    stage_.view.tiles.clear();
}

// Playing.

void BattleAnimator::run_steps(bool text_prints) {
    // Steps that take no time run one after another within the same frame.
    while (!plan_.empty()) {
        Step step = std::move(plan_.front());
        plan_.pop_front();
        if (run(step, text_prints)) {
            return;
        }
    }
}

// True means that the step takes time and the queue has to pause; false lets the next step run at
// once.
bool BattleAnimator::run(Step& step, bool text_prints) {
    const Side user = now_.user();
    switch (step.kind) {
        case Step::DELAY:
            delay_ = step.value;
            return delay_ > 0;
        case Step::WAIT_TEXT:
        case Step::WAIT_SOUND:
            if (step.kind == Step::WAIT_TEXT ? text_prints : sounds_.waiting(step.watch)) {
                // Looked at in every second frame.
                plan_.push_front(std::move(step));
                // The step goes back to the front of the queue. One frame counts the delay down to
                // 0, and the next one looks again.
                delay_ = 1;
                return true;
            }
            return false;
        case Step::SCRIPT:
            return start_script(step);
        case Step::APPLYING:
            return gen1_ && start(Gen1BattleAnimPlayer::create(
                                *gen1_, Gen1AnimEffects::applying(step.value), now_.enemy_turn));
        case Step::SHAKE:
            return gen1_ && start(Gen1BattleAnimPlayer::create(
                                *gen1_, Gen1AnimEffects::shake_screen(step.value)));
        case Step::HIDE_PANEL:
        case Step::RESTORE_PANEL:
            stage_.hidden_panel = step.kind == Step::HIDE_PANEL ? user : Side::NONE;
            delay_ = PANEL_FRAMES;
            return true;
        case Step::HIT_SOUND:
            // Only these two kinds of after_anim are heard as a hit; for others the queued step
            // passes silently.
            if (now_.after_anim == 1 || now_.after_anim == 4) {
                sounds_.hit(now_.effectiveness);
            }
            return false;
        case Step::EFFECT:
            sounds_.effect(step.value, true);
            return false;
        case Step::SEND_OUT: {
            // The map and the battler's picture are changed together, so both ways of drawing show
            // the same size.
            const auto& size = BattleTileMap::SEND_OUT_STEPS[static_cast<std::size_t>(step.value)];
            stage_.view.map.send_out_step(user, size, !wild_battle);
            take_size(user, size);
            return delay_ > 0;
        }
        case Step::RETREAT: {
            const auto& size = BattleTileMap::RETREAT_STEPS[static_cast<std::size_t>(step.value)];
            stage_.view.map.retreat_step(size);
            take_size(Side::PLAYER, size);
            return delay_ > 0;
        }
        case Step::APPEAR:
            appear(user, false);
            return false;
    }
    return false;
}

// Size 0 hides the picture, but the scale is still worked out from 1, so it never becomes zero. A
// size of half the box's side gives a scale of 0.5. The offset goes from tiles to pixels.
void BattleAnimator::take_size(Side side, const BattleTileMap::SizeStep& step) {
    BattleView::Battler& battler = stage_.view.battlers[side];
    battler.picture_visible = step.size > 0;
    battler.scale =
        static_cast<double>(std::max(step.size, 1)) / BattleTileMap::box(side, true).side;
    battler.offset = {1.0 * step.at.x * TILE, 1.0 * step.at.y * TILE};
    delay_ = step.frames;
}

// Finds the first generation's row for an index, -1 if there is none. Moves count from 1 and rows
// from 0, so move 1 is row 0. Of the statuses, only the four that hurt or hold a battler have a
// row on the enemy's turn, and on the player's only poison.
int BattleAnimator::gen1_row(int index, bool enemy_turn) const {
    if (index >= FIRST_STATUS && index <= LAST_STATUS) {
        const bool hurts =
            index == BURNED || index == POISONED || index == FROZEN || index == PARALYZED;
        return !hurts              ? -1
               : enemy_turn        ? Gen1Layout::ANIM_ID_ENEMY_HUD_SHAKE - 1
               : index == POISONED ? Gen1Layout::ANIM_ID_SHAKE_SCREEN - 1
                                   : -1;
    }
    return index < MOVES ? index - 1 : -1;
}

bool BattleAnimator::start_script(const Step& step) {
    // A step may name its own turn; without one, the animation's turn holds.
    const bool enemy_turn = step.enemy_turn.value_or(now_.enemy_turn);
    if (gen1_) {
        return start(Gen1BattleAnimPlayer::create(
            *gen1_, {gen1_row(step.value, enemy_turn), enemy_turn, step.shakes}));
    }
    return gen2_ && start(Gen2BattleAnimPlayer::create(
                        *gen2_, {step.value, enemy_turn, now_.param, now_.wobbles}));
}

// False if there is no player, so that the queue goes on without the scene. The script starts from
// the stage's map and from who is visible there; position and scale begin with the player's own
// values and reach the stage through follow_cues().
bool BattleAnimator::start(std::unique_ptr<BattleAnimPlayer> player) {
    if (!player) {
        return false;
    }
    player_ = std::move(player);
    player_->scene.item = now_.item;
    Gen2BattleAnimBackground& screen = player_->scene.background;
    screen.map = stage_.view.map;
    for (const Side side : SIDES) {
        const bool seen = stage_.view.battlers[side].picture_visible;
        screen.battlers[side].visible = seen;
        // Without scenes, or once stopped, the first generation's flyers are seen and out of reach.
        player_->scene.off_field[side] = now_.off_field[side] && !seen;
    }
    return true;
}

// Visibility, position and scale were already copied in each frame by follow_cues(), so only the
// map and the sprites are left to take over. They have to be fetched before the player is
// destroyed, and keep the last picture standing during the steps that follow.
void BattleAnimator::finish_script() {
    stage_.view.map = player_->scene.background.map;
    stage_.view.sprites = player_->sprites();
    stage_.view.tiles = player_->tiles();
    player_.reset();
}

bool BattleAnimator::advance_frame(bool text_prints) {
    if (!running()) {
        return false;
    }
    if (delay_ > 0) {
        --delay_;
        return true;
    }
    // When the script ends, the queue goes on within the same frame, so no empty frame lies
    // between two scripts.
    if (player_) {
        if (player_->advance_frame()) {
            follow_cues();
            if (!player_->finished()) {
                return true;
            }
        }
        finish_script();
    }
    run_steps(text_prints);
    return true;
}

void BattleAnimator::follow_cues() {
    using Type = AnimCue::Type;
    const Side user = now_.user();
    BattleView::Battler& battler = stage_.view.battlers[user];
    for (const AnimCue& cue : player_->cues()) {
        switch (cue.type) {
            case Type::SOUND:
                sounds_.animation_effect(cue.number, cue.panning);
                break;
            case Type::CRY:
                sounds_.animation_cry(user, battler.species, cue.number);
                break;
            case Type::RAISE_SUB:
            case Type::DROP_SUB:
                battler.substitute = cue.type == Type::RAISE_SUB;
                break;
            case Type::MINIMIZE:
                // The small picture is only made ready here; it shows with the next
                // UPDATE_ACTOR_PIC. The exchange there uses it up, and a battler that is already
                // small stays small.
                small_picture_staged_ = true;
                break;
            case Type::UPDATE_ACTOR_PIC:
                battler.minimized |= std::exchange(small_picture_staged_, false);
                break;
            case Type::MINIMIZE_NOW:
                battler.minimized = true;
                break;
            case Type::MOVE_SOUND: {
                const int move = cue.number + 1; // animations count them from 0
                // Only a first generation script may send this cue, since gen1_ is used unchecked.
                // A move without a sound stays silent.
                if (const auto sound = gen1_->move_sound(move)) {
                    sounds_.move_sound(*sound, move, battler.species);
                }
                break;
            }
            case Type::GEN1_SOUND:
                sounds_.own_effect(cue.number);
                break;
            case Type::HIDE_PICTURE:
            case Type::CLEAR_SCREEN:
                break; // for the trade machine
        }
    }
    // Done in every frame the script advances, after its cues, so the stage agrees with the script
    // even if that was the last one.
    for (const Side side : SIDES) {
        const Gen2BattleAnimBackground::Battler& now = player_->scene.background.battlers[side];
        stage_.view.battlers[side].picture_visible = now.visible;
        stage_.view.battlers[side].offset = now.shift;
        stage_.view.battlers[side].scale = now.scale;
    }
}

// While a script runs, its map, palettes and sprites replace the stage's, which stay as they were
// until finish_script(). The window's movement is added to the battlers' offsets and not stored on
// the stage, so it can't pile up from frame to frame.
BattleView BattleAnimator::look() const {
    BattleView view = stage_.look();
    if (!player_) {
        return view;
    }
    const Gen2BattleAnimBackground& screen = player_->scene.background;
    view.map = screen.map;
    for (const Side side : SIDES) {
        const PointF moved = screen.window_offset(side);
        view.battlers[side].offset.x += moved.x;
        view.battlers[side].offset.y += moved.y;
    }
    view.bg_palette_maps = screen.bg_palette_maps;
    view.ob_palette_maps = screen.ob_palette_maps;
    view.obp0 = screen.obp0;
    // Horizontal scrolling that the stage already has goes before the script's; the vertical is
    // taken from the script in any case.
    if (view.scroll_x.empty()) {
        view.scroll_x = screen.scrolled_lines(Gen2BattleAnimBackground::SCX);
    }
    view.scroll_y = screen.scrolled_lines(Gen2BattleAnimBackground::SCY);
    view.sprites = player_->sprites();
    view.tiles = player_->tiles();
    return view;
}

} // namespace tavrel
