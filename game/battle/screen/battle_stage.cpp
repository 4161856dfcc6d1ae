/*
 * Keeps the battle's picture at rest in view and lets short movements run on top of it. Setters
 * write the end state at once, and look() lays the steps reached so far over a copy of view. So
 * set_hp() has to come before run_hp_bar(), which runs to what was set. advance_frame() moves
 * everything one step, and running() tells whether the battle has to wait. Faints, slides and
 * sounds stand in queues of which only the front is under way.
 */
#include "game/battle/screen/battle_stage.h"

#include <algorithm>

#include "game/battle/rules/battle.h"
#include "game/core/handheld.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/growth/stats.h"
#include "game/growth/status.h"
#include "game/render/picture/front_picture.h"

namespace tavrel {

namespace {

constexpr TileCell ENEMY_PLACE{12, 0};

/// Until a trainer is gone.
int steps_out(Side side) {
    return side == Side::PLAYER ? BattleTileMap::PLAYER_SLIDE_STEPS
                                : BattleTileMap::ENEMY_SLIDE_STEPS;
}

} // namespace

BattleStage::BattleStage(const GameData& data, BattleSounds& sounds)
    : data_(data), sounds_(sounds), habits_(ScreenHabits::of(data)) {
    view.map = BattleTileMap::with_battlers(habits_.large_back);
}

void BattleStage::set_up(const Battle& battle) {
    trainer_battle_ = battle.is_trainer_battle;
    short_bars_off_by_one_ = battle.rules.reproduces(Quirk::SHORT_HP_BAR_NUMBER_OFF_BY_ONE);
    for (const Side side : SIDES) {
        const BattleMon& mon = battle.mon(side);
        BattleView::Battler& battler = view.battlers[side];
        battler = {};
        battler.species = mon.species;
        battler.form = glyvane_form_of(mon);
        battler.shiny = Gen2Stats::is_shiny(mon.dvs);
        battler.gender = mon.gender();
        battler.panel = {.name = mon.display_name(),
                         .level = mon.level,
                         .gender = std::string(BattleMon::gender_glyph(mon.gender())),
                         .hp = mon.hp,
                         .max_hp = mon.max_hp()};
        // Comes after the panel has been assigned as a whole, which would wipe the status text.
        set_status(side, mon.status);
    }
}

BattleView BattleStage::look() const {
    BattleView now = view;
    for (const Side side : SIDES) {
        BattleView::Battler& battler = now.battlers[side];
        battler.panel.hp = drawn_hp(side);
        battler.panel_visible &= side != hidden_panel;
        if (intro_) {
            battler.offset.x += intro_->offset(side);
        } else if (now.shows_person(side)) {
            // Trainers walk off to opposite sides: 3 steps put the player's at -3 * TILE and the
            // enemy's at +3 * TILE.
            battler.offset.x += (side == Side::PLAYER ? -TILE : TILE) * steps_aside_[side];
            battler.walked_off = steps_aside_[side] == steps_out(side);
        }
        // Only the front of faints_ has taken steps, so a battler that waits behind it is still
        // drawn in its place.
        if (const auto faint = std::ranges::find(faints_, side, &Faint::side);
            faint != faints_.end()) {
            battler.offset.y += faint->step * TILE;
        }
    }
    if (exp_bar_) {
        now.exp_pixels = exp_bar_->pixels();
    }
    if (intro_) {
        now.grayscale = true;
        now.scroll_x = intro_->offsets();
        now.intro_sprites = intro_->sprites();
    }
    if (unveiling_) {
        now.enemy_shades = unveiling_->shades;
    }
    return now;
}

void BattleStage::begin_intro() {
    intro_.emplace(data_);
    view.map = BattleTileMap::with_battlers(habits_.large_back);
    view.map.clear_intro_box();
    steps_aside_ = {};
}

// Bars.

int BattleStage::drawn_hp(Side side) const {
    return hp_bars_[side] ? hp_bars_[side]->hp() : view.battlers[side].panel.hp;
}

void BattleStage::set_hp(Side side, int hp, int max_hp) {
    BattlerPanel& panel = view.battlers[side].panel;
    // A bar on its way to other values would end at the wrong number, so it is dropped. Setting
    // the same values again lets it run on.
    if (panel.hp != hp || panel.max_hp != max_hp) {
        hp_bars_[side].reset();
    }
    panel.hp = hp;
    panel.max_hp = max_hp;
}

void BattleStage::run_hp_bar(Side side, int from, int from_max) {
    const BattlerPanel& panel = view.battlers[side].panel;
    // A changed maximum would alter the bar's scale on the way, so then the new value simply
    // stands. With from at 40 and 25 set, the bar runs from 40 down to 25.
    if (panel.max_hp != from_max || panel.hp == from) {
        return;
    }
    const Gen2HpBarAnimation bar(from, panel.hp, panel.max_hp, short_bars_off_by_one_);
    if (!bar.finished()) {
        hp_bars_[side] = bar;
    }
}

void BattleStage::set_status(Side side, int status) {
    view.battlers[side].status = status;
    view.battlers[side].panel.status = Gen2Status::abbreviation(status);
}

void BattleStage::set_exp(int pixels) {
    pixels = std::clamp(pixels, 0, EXP_BAR_PIXELS);
    if (pixels != view.exp_pixels) {
        exp_bar_.reset();
    }
    view.exp_pixels = pixels;
}

void BattleStage::run_exp_bar(int from, std::vector<int> targets) {
    exp_bar_.emplace(from, std::move(targets));
    if (exp_bar_->finished()) {
        exp_bar_.reset();
    }
}

bool BattleStage::take_level_reached() {
    // Ask after each frame: while the bar exists, advance_bars() writes the flag anew, and a level
    // nobody asked about may be lost.
    return std::exchange(level_reached_, false);
}

bool BattleStage::low_health() const {
    const BattlerPanel& panel = view.battlers[Side::PLAYER].panel;
    // Goes by the HP the bar shows, so the alarm waits until the falling bar gets there. An empty
    // bar is not low, and a maximum of 0 is ruled out before bar_pixels() is called.
    const int hp = drawn_hp(Side::PLAYER);
    return hp > 0 && panel.max_hp > 0 &&
           data_.palettes().hp_bar_palette_index(bar_pixels(hp, panel.max_hp)) == 2;
}

// Battlers and trainers.

void BattleStage::appear(Side side) {
    BattleView::Battler& battler = view.battlers[side];
    view.map.stamp(side, habits_.large_back);
    battler.picture_visible = true;
    battler.offset = {};
    battler.scale = 1;
}

void BattleStage::disappear(Side side) {
    view.map.clear_battler(side, habits_.large_back);
    view.battlers[side].picture_visible = false;
}

void BattleStage::clear_entering(Side side) {
    const BattleTileMap before = view.map;
    view.map = BattleTileMap::with_battlers(habits_.large_back);
    view.map.copy_battler(before, opponent_of(side), habits_.large_back);
    // Both queues are emptied for either side, or a leftover step would go on changing the new
    // map. Sounds already queued are kept.
    faints_.clear();
    slides_.clear();
    steps_aside_ = {};
    // Called for what it resets, the offset and the scale; disappear() then empties the place
    // again.
    appear(side);
    disappear(side);
}

void BattleStage::begin_faint(Side side, const BattleEvent* cry) {
    Faint& faint = faints_.emplace_back(Faint{side, 0, BattleTileMap::FAINT_STEP_FRAMES, {}});
    if (cry != nullptr) {
        faint.cry = {.cry = cry->species, .clip = cry->zumbrel_clip, .side = side};
    }
}

void BattleStage::begin_slide(Side side) {
    slides_.push_back({side, false, 0, BattleTileMap::SLIDE_STEP_FRAMES});
}

void BattleStage::begin_trainer_return() {
    view.battlers[Side::ENEMY].panel_visible = false;
    view.battlers[Side::ENEMY].picture_visible = true;
    show_returning(1);
    slides_.push_back({Side::ENEMY, true, 1, 4});
}

void BattleStage::show_returning(int columns) {
    view.map.result_trainer_step(columns);
    steps_aside_[Side::ENEMY] = steps_out(Side::ENEMY) - columns;
}

bool BattleStage::begin_front_picture(Gen2PicAnimation::Kind kind) {
    const BattleView::Battler& enemy = view.battlers[Side::ENEMY];
    const auto animation = data_.pictures().pic_animation(enemy.species, enemy.form);
    // Without data for this species and form an empty animation is tried. One that is finished at
    // once is dropped before it touches the map, and false tells the caller that nothing will
    // move.
    front_picture_.emplace(animation.value_or(PictureAnimation()), kind);
    if (front_picture_->finished()) {
        front_picture_.reset();
        return false;
    }
    stamp_front_picture();
    return true;
}

void BattleStage::stamp_front_picture() {
    const auto box = front_picture_->box();
    if (box.empty()) {
        return;
    }
    constexpr int SIDE = Gen2PicImage::FRONTPIC_TILES;
    for (int column = 0; column < SIDE; ++column) {
        for (int row = 0; row < SIDE; ++row) {
            // The box is stored column by column: column 2, row 3 is entry 2 * SIDE + 3.
            view.map.set(ENEMY_PLACE.x + column, ENEMY_PLACE.y + row,
                         box[static_cast<std::size_t>(column * SIDE + row)]);
        }
    }
    view.enemy_animated = true;
}

void BattleStage::begin_unveiling() {
    unveiling_ = Unveiling();
}

// Frames.

bool BattleStage::running() const {
    // A paused EXP bar is left out, since it stands until a button is pressed; callers ask for it
    // through exp_bar_paused().
    return intro_ || hp_bars_running() || (exp_bar_ && !exp_bar_->paused()) || !faints_.empty() ||
           !slides_.empty() || !queue_.empty() || front_picture_ || unveiling_;
}

bool BattleStage::advance_frame(bool text_prints) {
    // With |= every part is called whatever the earlier ones returned; with || the first that
    // moved would hold up the rest for this frame.
    bool moved = advance_intro();
    moved |= advance_bars();
    moved |= advance_faint();
    moved |= advance_sounds(text_prints);
    moved |= advance_slide();
    moved |= advance_front_picture();
    moved |= advance_unveiling();
    return moved;
}

bool BattleStage::advance_intro() {
    if (!intro_ || !intro_->advance_frame()) {
        return false;
    }
    if (intro_->finished()) {
        intro_.reset();
        appear(Side::PLAYER);
    }
    return true;
}

bool BattleStage::advance_bars() {
    bool moved = false;
    for (const Side side : SIDES) {
        if (auto& bar = hp_bars_[side]) {
            moved |= bar->advance_frame();
            if (bar->finished()) {
                bar.reset();
            }
        }
    }
    if (exp_bar_) {
        moved |= exp_bar_->advance_frame();
        // A stretch that ends with more to come is a level; the end of the last one is not. This
        // has to be read before a finished bar is dropped.
        level_reached_ = exp_bar_->segment_finished() && !exp_bar_->finished();
        if (exp_bar_->finished()) {
            exp_bar_.reset();
        }
    }
    return moved;
}

bool BattleStage::advance_faint() {
    if (faints_.empty()) {
        return false;
    }
    Faint& faint = faints_.front();
    if (--faint.delay > 0) {
        return true;
    }
    faint.delay = BattleTileMap::FAINT_STEP_FRAMES;
    view.map.faint_step(faint.side);
    if (++faint.step < BattleTileMap::FAINT_STEPS) {
        return true;
    }
    // Copied, because faint refers into the deque and is gone after pop_front().
    const Side side = faint.side;
    if (faint.cry) {
        queue_sound(*faint.cry);
    }
    faints_.pop_front();
    view.battlers[side].panel_visible = false;
    view.battlers[side].picture_visible = false;
    if (habits_.trainers_battlers_thud && side == Side::ENEMY && trainer_battle_) {
        queue_sound({.after_last = true, .gen1_sound = Gen1Sfx::SFX_FAINT_FALL});
        queue_sound({.after_last = true, .gen1_sound = Gen1Sfx::SFX_FAINT_THUD});
        // This entry plays nothing. It keeps the queue, and with it running(), busy until the thud
        // has ended.
        queue_sound({.after_last = true});
    }
    return true;
}

bool BattleStage::advance_sounds(bool text_prints) {
    if (queue_.empty()) {
        return false;
    }
    // Sounds without waits start together in one frame; the first that must wait stops the loop,
    // and those behind it keep their order.
    while (!queue_.empty()) {
        QueuedSound& next = queue_.front();
        if ((next.after_last && sounds_.waiting(watch_)) || (next.after_text && text_prints)) {
            break;
        }
        // Counted only after the other waits are over. With frames at 2, the sound sits out two
        // frames and plays in the third.
        if (next.frames > 0) {
            --next.frames;
            break;
        }
        const QueuedSound sound = std::move(next);
        queue_.pop_front();
        watch_ = {};
        play(sound);
    }
    return true;
}

void BattleStage::play(const QueuedSound& sound) {
    // An entry plays one thing at most, the first that is set in this order. Music is an optional,
    // so its number may be 0; the others take 0 for unset.
    if (sound.effect != 0) {
        sounds_.effect(sound.effect, true);
    } else if (sound.music) {
        sounds_.music(*sound.music);
    } else if (sound.cry != 0) {
        sounds_.cry(sound.side, sound.cry, sound.clip);
    } else if (sound.gen1_sound != 0) {
        sounds_.own_effect(sound.gen1_sound);
    }
}

bool BattleStage::advance_slide() {
    if (slides_.empty()) {
        return false;
    }
    Slide& slide = slides_.front();
    if (--slide.delay > 0) {
        return true;
    }
    if (slide.incoming) {
        // From step 1 a column follows every 4 frames, so all 6 are there after 20; the trainer
        // then stands for 44 more, and the slide ends on frame 64.
        constexpr int COLUMNS = 6, LAST_WORD = 44;
        if (slide.step == COLUMNS) {
            slides_.pop_front();
            return true;
        }
        ++slide.step;
        slide.delay = slide.step == COLUMNS ? LAST_WORD : 4;
        show_returning(slide.step);
        return true;
    }
    slide.delay = BattleTileMap::SLIDE_STEP_FRAMES;
    view.map.slide_step(slide.side);
    steps_aside_[slide.side] = ++slide.step;
    if (slide.step == steps_out(slide.side)) {
        view.battlers[slide.side].picture_visible = false;
        slides_.pop_front();
    }
    return true;
}

bool BattleStage::advance_front_picture() {
    if (!front_picture_) {
        return false;
    }
    if (front_picture_->advance() != Gen2PicAnimation::Cue::NONE) {
        sounds_.cry(Side::ENEMY, view.battlers[Side::ENEMY].species);
    }
    stamp_front_picture();
    if (front_picture_->finished()) {
        front_picture_.reset();
        // Undoes what stamp_front_picture() has just set, so it must come after it; the still
        // picture goes back into the map.
        view.enemy_animated = false;
        view.map.stamp(Side::ENEMY, habits_.large_back);
    }
    return true;
}

bool BattleStage::advance_unveiling() {
    // It flashes, fades away, and comes back as what it is.
    constexpr int STEP_FRAMES = 10, FLASHES = 8, FADE_OUT = 3, LENGTH = 153;
    if (!unveiling_) {
        return false;
    }
    Unveiling& now = *unveiling_;
    ++now.frame;
    if (now.frame % STEP_FRAMES == 0) {
        const int step = now.frame / STEP_FRAMES;
        // Steps 1 to 8 flip the top bit, from 228 to 100 and back; being even in number, they end
        // on 228.
        if (step <= FLASHES) {
            now.shades ^= 128;
        } else if (step <= FLASHES + FADE_OUT) {
            // Each step pushes two bits out at the top: 228, 144, 64, 0. At 0, on frame 110, the
            // special picture is taken away.
            now.shades = now.shades << 2 & 0xFF;
            if (now.shades == 0) {
                view.special_pic.clear();
            }
        } else {
            // The same way back: shifts of 6, 4, 2 and 0 bits give 0, 64, 144 and 228 on frames
            // 120 to 150. max() keeps the shift from going below 0.
            now.shades = 228 << 2 * std::max(4 - (step - FLASHES - FADE_OUT), 0) & 0xFF;
        }
    }
    if (now.frame >= LENGTH) {
        unveiling_.reset();
    }
    return true;
}

} // namespace tavrel
