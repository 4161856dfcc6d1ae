/*
 * Runs what takes the player several frames, as chains of methods. task_ points to the current
 * stage; step() calls it, and the stage either returns because something is still moving or does
 * its part and names the next one. Starters store what later stages need, such as helper_,
 * direction_ or boulder_, and take the player over; the last stages give it back and call end().
 * There is one task_ for all chains, so starting one replaces whatever it pointed to.
 */
#include "game/gen3/field/player/player_tasks.h"

#include <algorithm>
#include <iterator>

#include "game/core/numbers.h"
#include "game/gen3/field/places.h"
#include "game/gen3/world/behaviors.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

using Kind = Gen3Request::Kind;

/// What scripts let the player do on the field.
struct FieldMove {
    int effect;
    int statistic = -1;          ///< that counts it
    std::string_view sound = {}; ///< heard when nothing else shows it
};
constexpr FieldMove FIELD_MOVES[] = {
    {Gen3Effect::CUT_AROUND, 18},
    {Gen3Effect::CUT_TREE, 18, "m_cut"},
    {Gen3Effect::BREAK_ROCK, 19, "m_rock_throw"},
    {Gen3Effect::STRENGTH},
    {Gen3Effect::OPEN_CAVE},
    {Gen3Effect::OPEN_TREE},
    {Gen3Effect::OPEN_SHRUB},
};

constexpr bool opens_secret_base(int effect) {
    return effect == Gen3Effect::OPEN_CAVE || effect == Gen3Effect::OPEN_TREE ||
           effect == Gen3Effect::OPEN_SHRUB;
}

/// Where the strong open a sealed chamber, and what its entrance is made of.
constexpr MapId RUINS{24, 6};
constexpr int CHAMBER_OPENED = 2128;
constexpr Cell RUINS_SPOTS[] = {{16, 30}, {17, 30}, {18, 30}};
struct Block {
    Cell cell;
    int word;
};
constexpr Block CHAMBER_ENTRANCE[] = {{{14, 26}, 554},  {{15, 26}, 555}, {{16, 26}, 556},
                                      {{14, 27}, 3634}, {{15, 27}, 563}, {{16, 27}, 3636}};

constexpr int JUMPS_ON_MAT = 2, TURNS_ON_MAT = 4;

} // namespace

// The task goes before the runners, so a banner that a stage starts can already run in the same
// frame.
void Gen3PlayerTasks::step(Gen3Requests& requests) {
    if (task_) {
        (this->*task_)(requests);
    }
    for (const auto* runner : {&body_.objects.runners.bird, &body_.objects.runners.banner}) {
        if (*runner) {
            (*runner)->run_task(requests);
        }
    }
}

// What all tasks are made of.

void Gen3PlayerTasks::take_over() {
    // Two separate locks: prevent_step keeps the player from stepping by itself, controls_locked
    // belongs to the event data. Field moves give them back at different times.
    body_.prevent_step = body_.events().controls_locked = true;
}

void Gen3PlayerTasks::let_go() {
    body_.prevent_step = body_.events().controls_locked = false;
}

void Gen3PlayerTasks::pose() {
    body_.look_like(Gen3PlayerState::FIELD_MOVE);
    body_.object().anim.start(0);
    body_.act_alone(Gen3Action::RESTART_ANIM);
}

// Boulders.

void Gen3PlayerTasks::push(int boulder, Gen3Direction direction) {
    // Nothing moves yet. This is called in the middle of a collision test, and begin_push() waits
    // for both objects to be free.
    boulder_ = boulder;
    direction_ = direction;
    take_over();
    task_ = &Gen3PlayerTasks::begin_push;
}

void Gen3PlayerTasks::begin_push(Gen3Requests& requests) {
    Gen3Object& boulder = body_.objects.object(boulder_);
    // A finished movement would still count as overridden, so it is cleared first; otherwise the
    // wait below might not end.
    Gen3ObjectEvents::clear_held_if_finished(boulder);
    if (is_moving() || Gen3ObjectEvents::is_overridden(boulder)) {
        return;
    }
    body_.act_alone(Gen3Action::STEP, direction_);
    body_.objects.hold(boulder, gen3_action(body_.group, Gen3Action::CREEP, direction_));
    body_.objects.start_effect_sprite(boulder, Gen3Effect::DUST, -1, false, requests);
    requests.push_back(Gen3Request::sound("m_strength"));
    task_ = &Gen3PlayerTasks::end_push;
}

void Gen3PlayerTasks::end_push(Gen3Requests& requests) {
    Gen3Object& boulder = body_.objects.object(boulder_);
    // Player and boulder move at the same time, and both must be done before either is cleared.
    if (is_moving() || Gen3ObjectEvents::held_status(boulder) == Gen3Held::RUNNING) {
        return;
    }
    Gen3ObjectEvents::clear_held(body_.object());
    Gen3ObjectEvents::clear_held(boulder);
    // What the landing brings is requested while the player is still held, and let_go() follows.
    const Gen3Requests landing = body_.objects.boulder_landing(boulder);
    requests.insert(requests.end(), landing.begin(), landing.end());
    let_go();
    end();
}

// Off the water.

void Gen3PlayerTasks::dismount(Gen3Direction direction, Gen3Requests& requests) {
    direction_ = direction;
    take_over();
    // Changed at once, so that the player no longer counts as surfing in a collision test. Its
    // looks follow in land(), after the jump.
    body_.travel.by = Gen3PlayerState::ON_FOOT;
    if (body_.group == Gen3Group::HAWE) {
        body_.objects.freeze_except_player();
    }
    requests.push_back({Kind::RESTORE_FIELD_MUSIC});
    task_ = &Gen3PlayerTasks::jump_ashore;
    // Run directly as well, so the jump can begin in the frame in which the shore was met. If the
    // player is still moving, step() tries again.
    jump_ashore(requests);
}

void Gen3PlayerTasks::jump_ashore(Gen3Requests&) {
    if (!is_moving()) {
        body_.bob(Gen3Bob::JUST_MON);
        body_.act_alone(Gen3Action::JUMP_OFF, direction_);
        task_ = &Gen3PlayerTasks::land;
    }
}

void Gen3PlayerTasks::land(Gen3Requests& requests) {
    if (is_moving()) {
        return;
    }
    Gen3Object& player = body_.object();
    body_.look_like(Gen3PlayerState::ON_FOOT);
    body_.act_alone(Gen3Action::FACE, player.facing);
    let_go();
    if (body_.group == Gen3Group::HAWE) {
        body_.objects.unfreeze_all();
        requests.push_back({Kind::REFRESH_HELP_CONTEXT});
    }
    // The creature stays on the water until the player has landed. The pointer must be cleared
    // along with it, since bob() takes any pointer that is set for a living sprite.
    body_.objects.destroy_effect_sprite(player.field_effect_sprite);
    player.field_effect_sprite = nullptr;
    end();
}

// Onto the water.

void Gen3PlayerTasks::surf(const Gen3Helper& helper, Gen3Requests& requests) {
    helper_ = helper;
    take_over();
    // Stays in the set through all stages of the chain, until begin_surfing() takes it out.
    body_.objects.stage().task_effects.insert(Gen3Effect::SURF);
    requests.push_back({Kind::SURF_MUSIC});
    task_ = &Gen3PlayerTasks::turn_to_water;
}

void Gen3PlayerTasks::turn_to_water(Gen3Requests&) {
    body_.objects.freeze_except_player();
    body_.travel.by = Gen3PlayerState::SURFING;
    // Worked out before the jump is given, because jump_onto_water() places the blob after giving
    // it.
    water_ = body_.ahead(body_.object().movement_direction);
    task_ = &Gen3PlayerTasks::pose_for_surfing;
}

void Gen3PlayerTasks::pose_for_surfing(Gen3Requests&) {
    if (!is_moving()) {
        pose();
        task_ = &Gen3PlayerTasks::show_surfer;
    }
}

void Gen3PlayerTasks::show_surfer(Gen3Requests& requests) {
    if (!is_moving()) {
        body_.show_helper(helper_, true, requests);
        task_ = &Gen3PlayerTasks::jump_onto_water;
    }
}

void Gen3PlayerTasks::jump_onto_water(Gen3Requests&) {
    // This stage waits for the banner to go, not for a movement.
    if (body_.is_helper_shown()) {
        return;
    }
    Gen3Object& player = body_.object();
    body_.look_like(Gen3PlayerState::SURFING);
    body_.act_alone(Gen3Action::JUMP_ON, player.movement_direction);
    player.field_effect_sprite = body_.objects.start_surf_blob(player, water_);
    task_ = &Gen3PlayerTasks::begin_surfing;
}

void Gen3PlayerTasks::begin_surfing(Gen3Requests& requests) {
    if (is_moving()) {
        return;
    }
    // From now on a current may carry the player off without a step of its own: moving ground
    // leaves a settled player alone.
    body_.travel.settled = false;
    body_.act_alone(Gen3Action::FACE, body_.object().movement_direction);
    body_.bob(Gen3Bob::PLAYER_AND_MON);
    body_.objects.unfreeze_all();
    let_go();
    body_.objects.stage().task_effects.erase(Gen3Effect::SURF);
    if (body_.group == Gen3Group::HAWE) {
        requests.push_back({Kind::REFRESH_HELP_CONTEXT});
    }
    end();
}

// Field moves.

bool Gen3PlayerTasks::use_move(int effect, const Gen3Helper& helper) {
    // An unknown effect, or one of the secret bases in the HAWE group, gives false before anything
    // is changed. The statistic is counted here at the start, not when the move is carried out.
    const auto move = std::ranges::find(FIELD_MOVES, effect, &FieldMove::effect);
    if (move == std::end(FIELD_MOVES) ||
        (body_.group == Gen3Group::HAWE && opens_secret_base(effect))) {
        return false;
    }
    if (move->statistic >= 0) {
        body_.events().increment_stat(move->statistic);
    }
    effect_ = effect;
    helper_ = helper;
    take_over();
    body_.objects.stage().task_effects.insert(effect);
    task_ = &Gen3PlayerTasks::pose_for_move;
    return true;
}

void Gen3PlayerTasks::pose_for_move(Gen3Requests& requests) {
    if (is_moving()) {
        return;
    }
    if (Gen3Places::is_underwater(body_.objects.camera().map().type)) { // nobody poses there
        body_.show_helper(helper_, false, requests);
        task_ = &Gen3PlayerTasks::lower_arm;
    } else {
        pose();
        task_ = &Gen3PlayerTasks::show_after_pose;
    }
}

void Gen3PlayerTasks::show_after_pose(Gen3Requests& requests) {
    if (!is_moving()) {
        body_.show_helper(helper_, false, requests);
        task_ = &Gen3PlayerTasks::lower_arm;
    }
}

void Gen3PlayerTasks::lower_arm(Gen3Requests&) {
    if (body_.is_helper_shown()) {
        return;
    }
    Gen3Object& player = body_.object();
    // Back to the way of travelling, so somebody on a bike sits on it again after the pose.
    body_.look_like(body_.travel.by);
    if (is_straight(player.facing)) {
        // Animations are counted from SOUTH, which has number 0. For a facing that is not
        // straight, none is started.
        player.anim.start(player.facing - SOUTH);
    }
    task_ = &Gen3PlayerTasks::carry_out_move;
}

void Gen3PlayerTasks::carry_out_move(Gen3Requests& requests) {
    Gen3FieldRunners& runners = body_.objects.runners;
    const Gen3FieldRunner::Start start{
        .effect = effect_, .player = body_.slot, .on_bike = body_.on_bike()};
    body_.objects.stage().task_effects.erase(effect_);
    // Just one of the two locks falls here. controls_locked is left to whoever goes on: the
    // cutter, the runner of secret bases, or the script that SCRIPT_ENABLE wakes.
    body_.prevent_step = false;
    end();
    if (effect_ == Gen3Effect::STRENGTH) {
        use_strength(requests);
    } else if (effect_ == Gen3Effect::CUT_AROUND) {
        // The cutter unlocks the controls, unless there is none.
        if (!Gen3FieldRunners::start(runners.cut_grass, start, requests)) {
            body_.events().controls_locked = false;
        }
    } else if (!opens_secret_base(effect_) ||
               !Gen3FieldRunners::start(runners.secret_power, start, requests)) {
        const FieldMove& move = *std::ranges::find(FIELD_MOVES, effect_, &FieldMove::effect);
        if (!move.sound.empty()) {
            requests.push_back(Gen3Request::sound(move.sound));
        }
        requests.push_back({Kind::SCRIPT_ENABLE});
    }
}

void Gen3PlayerTasks::use_strength(Gen3Requests& requests) {
    Gen3EventData& events = body_.events();
    // The chamber opens once, in the FP group, on that map and from one of the three spots, such
    // as {17, 30}. Anywhere else the script simply goes on.
    if (body_.group != Gen3Group::FP || events.flag_get(CHAMBER_OPENED) ||
        body_.objects.camera().map_id() != RUINS ||
        std::ranges::find(RUINS_SPOTS, body_.object().current) == std::end(RUINS_SPOTS)) {
        requests.push_back({Kind::SCRIPT_ENABLE});
        return;
    }
    for (const Block& block : CHAMBER_ENTRANCE) {
        body_.objects.camera().grid->set_metatile_id(block.cell, block.word);
    }
    events.flag_set(CHAMBER_OPENED);
    // No script is enabled in this case, so the controls have to be unlocked here.
    events.controls_locked = false;
    requests.push_back(Gen3Request::sound("bang"));
}

// Waterfalls.

void Gen3PlayerTasks::climb_waterfall(const Gen3Helper& helper) {
    helper_ = helper;
    take_over();
    body_.objects.stage().task_effects.insert(Gen3Effect::CLIMB_WATERFALL);
    task_ = &Gen3PlayerTasks::show_climber;
}

void Gen3PlayerTasks::show_climber(Gen3Requests& requests) {
    if (Gen3ObjectEvents::clear_held_if_finished(body_.object()) != Gen3Held::RUNNING) {
        body_.show_helper(helper_, false, requests);
        task_ = &Gen3PlayerTasks::begin_climb;
    }
}

void Gen3PlayerTasks::begin_climb(Gen3Requests&) {
    if (!body_.is_helper_shown()) {
        body_.act_alone(Gen3Action::CREEP, NORTH);
        task_ = &Gen3PlayerTasks::climb;
    }
}

void Gen3PlayerTasks::climb(Gen3Requests&) {
    if (Gen3ObjectEvents::clear_held_if_finished(body_.object()) == Gen3Held::RUNNING) {
        return;
    }
    // Decided anew after each finished step. With two cells of waterfall the player makes three
    // steps: begin_climb() gives the one onto the lower cell, this gives one onto the upper cell
    // and one off it, and the next check ends the climb.
    if (body_.object().current_behavior == Gen3Behavior::WATERFALL) {
        body_.act_alone(Gen3Action::CREEP, NORTH);
        return;
    }
    let_go();
    body_.objects.stage().task_effects.erase(Gen3Effect::CLIMB_WATERFALL);
    end();
}

// The mats of secret bases.

void Gen3PlayerTasks::jump_on_mat(Gen3Requests& requests) {
    turns_ = 0;
    task_ = &Gen3PlayerTasks::jump_in_place;
    jump_in_place(requests);
}

void Gen3PlayerTasks::jump_in_place(Gen3Requests& requests) {
    // This chain doesn't call take_over(), so controls_locked is left as it is and this flag alone
    // holds the player.
    body_.prevent_step = true;
    if (is_moving()) {
        return;
    }
    requests.push_back(Gen3Request::sound("ledge"));
    body_.act_alone(Gen3Action::JUMP_IN_PLACE, body_.object().facing);
    // The first jump brings the count to 1, the second to 2, and the task ends as the second
    // begins, without waiting for the landing.
    if (++turns_ == JUMPS_ON_MAT) {
        body_.prevent_step = false;
        settles_next = true;
        end();
    }
}

void Gen3PlayerTasks::spin_on_mat(Gen3Requests& requests) {
    turns_ = 0;
    // The way the player came onto the mat. Rounds are counted by it, and the player leaves
    // against it.
    direction_ = body_.object().movement_direction;
    take_over();
    requests.push_back(Gen3Request::sound("warp_in"));
    task_ = &Gen3PlayerTasks::turn_on_mat;
    turn_on_mat(requests);
}

void Gen3PlayerTasks::turn_on_mat(Gen3Requests&) {
    constexpr Gen3Direction NEXT[] = {SOUTH, WEST, EAST, NORTH, SOUTH};
    if (is_moving()) {
        return;
    }
    const Gen3Direction facing = body_.object().facing;
    // A facing that is not straight uses the NOWHERE entry, so the index stays inside the table.
    const Gen3Direction next = NEXT[is_straight(facing) ? facing : NOWHERE];
    body_.act_alone(Gen3Action::FACE, next);
    // Counts rounds, not single turns: it goes up when the player looks the way it came in. After
    // the fourth round it turns on until it looks back, so that it can walk off facing forward.
    turns_ += next == direction_ ? 1 : 0;
    task_ = turns_ >= TURNS_ON_MAT && next == opposite(direction_) ? &Gen3PlayerTasks::leave_mat
                                                                   : &Gen3PlayerTasks::wait_on_mat;
}

void Gen3PlayerTasks::wait_on_mat(Gen3Requests&) {
    constexpr Gen3Action PAUSES[] = {Gen3Action::WAIT_1, Gen3Action::WAIT_1, Gen3Action::WAIT_2,
                                     Gen3Action::WAIT_4, Gen3Action::WAIT_8};
    if (!is_moving()) {
        // The spin slows down as rounds add up: with 0 or 1 counted it pauses for WAIT_1, with 3
        // for WAIT_4, with 4 for WAIT_8. The minimum keeps the index within the five entries.
        body_.act_alone(PAUSES[std::min(turns_, TURNS_ON_MAT)]);
        task_ = &Gen3PlayerTasks::turn_on_mat;
    }
}

void Gen3PlayerTasks::leave_mat(Gen3Requests&) {
    if (!is_moving()) {
        body_.act_alone(Gen3Action::WALK_SLOW, opposite(direction_));
        // The player is given back as soon as the walk off the mat has been ordered, not when it
        // is done.
        let_go();
        end();
    }
}

} // namespace tavrel
