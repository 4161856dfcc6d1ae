/*
 * Takes a thrown ball from the throw to the last question after a catch. throw_ball refuses it,
 * lets a trainer block it, or passes the host's result to settle, which queues the lines and
 * starts the flight. From there go_on moves step_ forward, running through several steps in one
 * call where there is nothing to show. PAGE and NAMING stand still until a callback sets the next
 * step and resumes the battle. throw_ and ball_ carry the result between these calls.
 */
#include "game/battle/screen/show/battle_capture.h"

#include <algorithm>

#include "game/battle/rules/battle_experience.h"
#include "game/battle/rules/battle_hooks.h"
#include "game/battle/rules/questions.h"
#include "game/battle/screen/battle_mods.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int MUSIC_CAPTURE = 76;
// Higher ball numbers share the last look: ball 12 flies with param 5, while the animation's item
// stays 12.
constexpr int LAST_BALL_LOOK = 5; ///< the animation knows five balls

constexpr std::string_view DODGED = "It dodged the\nthrown BALL!\uE000This #MON\ncan't be caught!";

} // namespace

std::string BattleCapture::throw_ball(int ball) {
    if (!core_.is_wild()) {
        block(ball);
        return "";
    }
    // Asked before the host throws, so a refusal comes back with no line said and no step set.
    if (std::string refusal = core_.host.throw_refusal(); !refusal.empty()) {
        return refusal;
    }
    const BattleHost::Throw result = core_.host.throw_ball(ball);
    if (!result.ok) {
        // A full storage outranks the host's own refusal text; the last sentence serves when the
        // host gives neither.
        return result.storage_full       ? std::string(core_.words.box_full)
               : !result.refusal.empty() ? result.refusal
                                         : "The capture could not be completed.";
    }
    core_.say(core_.texts.used_item(core_.order.player_name, ball), false);
    settle(result, ball);
    return "";
}

// Turns the host's answer into lines, the next step and an animation. The animation has after_text
// set, so the ball flies once the line about the used item has been printed.
void BattleCapture::settle(const BattleHost::Throw& result, int ball) {
    throw_ = result;
    // Species 0 means that the host named none. It is filled in here because go_on and draw read
    // throw_.species later.
    if (throw_.species == 0) {
        throw_.species = core_.battle.enemy().persistent_species();
    }
    ball_ = ball;
    // The count also picks one of the broke_free lines, so it is held to 0..3.
    const int wobbles = std::clamp(result.wobbles, 0, 3);
    const std::string species = core_.texts.species_name(throw_.species);
    if (result.caught) {
        core_.lines.push_back(filled(core_.words.caught, {species}) +
                              Gen2TextStream::sound_token(core_.habits.caught_sound));
    } else {
        core_.lines.emplace_back(
            result.dodged ? DODGED : core_.words.broke_free[static_cast<std::size_t>(wobbles)]);
    }
    // A throw that ends the battle without a catch also starts at INDEX; the page, the experience
    // and the nickname each test caught and are passed over.
    step_ = result.caught || result.ends_battle ? Step::INDEX : Step::TURN;

    BattleAnimation animation{.index = BattleAnimation::THROW_BALL,
                              .param = std::min(ball, LAST_BALL_LOOK),
                              .lead = 20,
                              .after_text = true,
                              .item = ball,
                              .dodged = result.dodged};
    // One entry per wobble, then the ending: 2 wobbles and an escape give NEXT, NEXT, ESCAPED; no
    // wobbles leave the ending alone.
    animation.wobbles.assign(static_cast<std::size_t>(wobbles), Gen2BattleAnimScript::WOBBLE_NEXT);
    animation.wobbles.push_back(result.caught ? Gen2BattleAnimScript::WOBBLE_CAUGHT
                                              : Gen2BattleAnimScript::WOBBLE_ESCAPED);
    core_.animator.begin(std::move(animation));
}

// The host's throw_ball is not called here, so the ball is reported as used by hand. Only ball_
// and step_ are set, which is what the TURN step needs; throw_ keeps its old value.
void BattleCapture::block(int ball) {
    core_.lines = {"The trainer\nblocked the BALL!", "Don't be a thief!"};
    core_.animator.begin(
        {.index = BattleAnimation::THROW_BALL, .lead = core_.habits.thief_frames, .item = ball});
    core_.host.item_used(ball, -1);
    ball_ = ball;
    step_ = Step::TURN;
}

void BattleCapture::line_shown() {
    // Empty lines mean that the last one has been taken for display. Earlier lines, escapes and
    // blocked balls end here.
    if (!throw_.caught || step_ != Step::INDEX || !core_.lines.empty()) {
        return;
    }
    if (core_.habits.catching_has_music) {
        core_.stage.queue_sound({.after_text = true, .music = 0});
        core_.stage.queue_sound({.frames = 1, .music = MUSIC_CAPTURE});
    }
    // Mods are told whether or not this game has music for a catch.
    tell_mods_of_catch(core_, ball_, throw_);
}

// The step is set before resuming, so that go_on finds the next one instead of the waiting step.
void BattleCapture::answered(Step next) {
    step_ = next;
    core_.resume();
}

// True means that something is being shown, asked or awaited; false leaves the battle to the
// caller, which also happens in a safari turn and while growth is still being told. Steps set
// step_ before they act, since the recursive calls and the callbacks rely on it.
bool BattleCapture::go_on() {
    const int species = throw_.species;
    const std::string name = core_.texts.species_name(species);
    switch (step_) {
        case Step::NONE:
        case Step::DONE:
            return false;
        case Step::PAGE:
        case Step::NAMING:
            return true; // the world answers
        case Step::TURN:
            // Reset before the turn is taken, so that this throw cannot spend a second one.
            step_ = Step::NONE;
            if (core_.is_safari()) {
                return false; // the foe only answers
            }
            core_.take_turn(BattleAction::use_item(ball_));
            return true;
        case Step::INDEX: {
            step_ = Step::CONTEST;
            // The page is for a first catch only: a known species, a tutorial, a player without an
            // index or an escape goes straight to CONTEST.
            if (!throw_.caught || core_.order.tutorial || throw_.known || !core_.order.has_index) {
                return go_on();
            }
            core_.say(filled(core_.words.new_page, {name}) +
                      Gen2TextStream::sound_token(core_.habits.new_page_sound));
            step_ = Step::ENTRY;
            return true;
        }
        case Step::ENTRY:
            // PAGE comes before the call, so a callback that sets CONTEST is not overwritten
            // afterwards. If the host shows no page, the steps simply go on.
            step_ = Step::PAGE;
            if (core_.host.show_index_entry(species, [this] { answered(Step::CONTEST); })) {
                return true;
            }
            step_ = Step::CONTEST;
            return go_on();
        case Step::CONTEST:
            step_ = Step::EXPERIENCE;
            if (!throw_.contest) {
                return go_on();
            }
            // A contest catch ends here, without experience or nickname. replaces_ stays empty
            // unless an earlier catch is held and the player answers the question.
            step_ = Step::DONE;
            finished_ = true;
            if (throw_.held.species == 0) {
                core_.say("Caught " + name + "!");
                return true;
            }
            hud_ = Gen2BattleHud::from_data(core_.data);
            switching_.ask(
                "You already caught\na " + core_.texts.species_name(throw_.held.species) +
                    ".\uE000Switch #MON?",
                [this](bool yes) {
                    replaces_ = yes;
                    core_.goes_on = true;
                },
                Gen2MenuBox::yes_no());
            return true;
        case Step::EXPERIENCE:
            step_ = Step::GROWTH;
            if (throw_.caught && !core_.order.tutorial &&
                core_.battle.hooks.awards_catch_experience()) {
                core_.play(award_capture_experience(core_.battle));
                return true;
            }
            return go_on();
        case Step::GROWTH:
            // step_ stays at GROWTH, so each later call tests again until the pending events are
            // told and no move waits to be learned.
            if (!core_.pending.empty() || pending_learn(core_.battle) != nullptr) {
                return false; // that first
            }
            step_ = Step::NICKNAME;
            return go_on();
        case Step::NICKNAME:
            // The species name stands as the nickname unless the player chooses another.
            nickname_ = name;
            step_ = Step::NAMING;
            if (throw_.caught && !core_.order.tutorial &&
                core_.host.ask_nickname(species, [this](std::string chosen) {
                    nickname_ = std::move(chosen);
                    finished_ = true;
                    answered(Step::DONE);
                })) {
                return true;
            }
            step_ = Step::DONE;
            finished_ = true;
            return false;
    }
    return false;
}

void BattleCapture::draw(ScreenHost& host) const {
    // The boxes appear only once the question's text has no pages left; hud_ is loaded just before
    // that question is asked.
    if (!hud_ || !switching_.asks() || core_.box.has_pages_left() || !core_.menus) {
        return;
    }
    constexpr int WIDTH = 15, HEIGHT = 6;
    PixelBuffer page(ScreenHost::WIDTH, 2 * HEIGHT * TILE);
    const auto draw_box = [&](int row, std::string_view title, int species, int level, int max_hp) {
        const std::string name = core_.texts.species_name(species);
        core_.menus->draw(page, Gen2MenuBox::from_coords(0, row, WIDTH - 1, row + HEIGHT - 1, 0),
                          {.extras = {{name, {1, row + 2}},
                                      {"HEALTH", {5, row + 4}},
                                      {format_text("%3d", max_hp), {11, row + 4}}}});
        // The title lies over the box's top border, so its cells are blanked first. The font
        // counts them, because a token such as <MRLK> is not as wide as its letters in the string.
        const int title_cells = hud_->font().cells_of(title);
        page.blit(PixelBuffer(title_cells * TILE, TILE), 2 * TILE, row * TILE);
        hud_->font().draw_text(title, page, {2 * TILE, row * TILE});
        const int letters = hud_->font().cells_of(name);
        // The level follows the name: one of 5 cells starts in column 1 and puts the level in
        // column 6.
        hud_->draw_level(page, {1 + letters, row + 2}, level);
    };
    const BattleMon& caught = core_.battle.mon(Side::ENEMY);
    draw_box(0, " STOCK <MRLK> ", throw_.held.species, throw_.held.level, throw_.held.max_hp);
    draw_box(HEIGHT, " THIS <MRLK>  ", throw_.species, caught.level, caught.max_hp());
    host.display({share(Gen2PicImage::from_indices(page, Gen2MenuPage::ink()))});
}

} // namespace tavrel
