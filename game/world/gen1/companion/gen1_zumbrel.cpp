/*
 * Keeps the companion on the player's heels and gives it a life of its own when he stands still.
 * Calls about steps, warps and scripts mostly just leave notes, such as spawn_, trail_ and
 * looks_up_, and pass() acts on them once per pass according to doing_. A step moves body_.cell to
 * its goal at once while the pixels catch up, so the trail fits the cell even halfway. Movement
 * scripts work on the same body through advance_movement().
 */
#include "game/world/gen1/companion/gen1_zumbrel.h"

#include <cstdlib>
#include <utility>

#include "game/core/random.h"
#include "game/gen1/layout/field/companion.h"
#include "game/world/gen1/companion/companion_spawn.h"
#include "game/world/overworld/view.h"

namespace tavrel {

namespace {

constexpr int FACING_STRIDE = 4; ///< how the first generation counts facings
constexpr int BYTE = 256;

// Passes times pixels must make up the distance: 8 by 2 and 4 by 4 are both one cell of 16. A hop
// takes 8 passes of 4 pixels, which is two cells.
constexpr int WALK_PASSES = 8, RUN_PASSES = 4, WALK_PIXELS = 2, RUN_PIXELS = 4;
constexpr int RUN_FROM = 3; ///< steps behind
constexpr int LOOK_AROUND_PASSES = 32, REST_PASSES = 16;

/// A hop about on the spot, pass by pass: to the left and back, then to the right.
constexpr Point BOUNCES[] = {{0, 0},   {-1, -2}, {-2, -4}, {-3, -2}, {-4, 0}, {-3, -2},
                             {-2, -4}, {-1, -2}, {0, 0},   {1, -2},  {2, -4}, {3, -2},
                             {4, 0},   {3, -2},  {2, -4},  {1, -2},  {0, 0}};

} // namespace

// The player's steps

void Gen1Zumbrel::on_player_step(Cell direction, bool hop, bool rides) {
    if (spawn_ == SPAWN_ABOVE) { // the nurse's counter, which the player leaves
        spawn_ = SPAWN_ON_PLAYER;
    }
    // Steps it cannot see or follow leave no trail.
    if (!out_of_sight() && !rides) {
        trail_.add(direction, hop);
    }
}

void Gen1Zumbrel::on_surf_ended() {
    spawn_ = SPAWN_ON_PLAYER_DOWN;
    step_hidden_ = true;
}

bool Gen1Zumbrel::stands_in_front(Cell player, Cell direction) const {
    CompanionBody there;
    there.cell = player + direction;
    there.align();
    // Pixels are compared, not cells, since the cell is already ahead while it is still walking
    // there.
    return visible() && body_.pixel == there.pixel;
}

bool Gen1Zumbrel::blocks_step(bool b_held) {
    // Noted even if the step is not blocked; the next pass makes it look up.
    looks_up_ = true;
    // A count of 3 blocks twice and lets the third try through. With B held the count does not go
    // down.
    return following_ && !b_held && collision_passes_ > 0 && --collision_passes_ > 0;
}

// Changes of map

void Gen1Zumbrel::on_warp(bool from_outside, bool to_last_map, int destination, int map_left,
                          int player_facing) {
    spawn_ = spawn_after_warp(
        {from_outside, to_last_map, destination, map_left, player_facing / FACING_STRIDE});
}

void Gen1Zumbrel::on_connection(Cell shift) {
    crossing_ = true;
    spawn_ = SPAWN_BEHIND;
    // Cell and pixels shift by the same distance, so a step under way goes on across the border
    // without a jump. The trail holds directions and needs no change.
    body_.cell += shift;
    body_.move(shift, CELL_PIXELS);
}

void Gen1Zumbrel::schedule_after_map_load(const CompanionView& view) {
    const int player_facing = view.facing / FACING_STRIDE;
    if (std::exchange(crossing_, false)) {
        // Usually it is just there. If not, it catches up at once, so that its way fits again.
        const Cell behind =
            spawn_cell(std::exchange(spawn_, SPAWN_ON_PLAYER), view.cell, player_facing);
        // The trail ends at the player's cell, so after a correction it has to be laid anew from
        // the new cell. A companion that has yet to appear still does so.
        if (std::exchange(body_.cell, behind) != behind) {
            body_.align();
            trail_.lead(body_.cell, view.cell);
            doing_ = doing_ == Doing::APPEAR ? doing_ : Doing::FOLLOW;
        }
        body_.facing = player_facing;
        return;
    }
    // A warp leaves nothing of the old map: place, trail and doings start afresh, and the first
    // pass that can show it chooses the cell from spawn_.
    following_ = true;
    body_ = {};
    trail_.clear();
    doing_ = Doing::APPEAR;
    passes_ = 0;
    body_.facing = spawn_facing(spawn_, player_facing, computed_facing(view));
}

void Gen1Zumbrel::set_hidden(bool hidden) {
    hidden_ = hidden;
    // Hiding is seen at once, but showing it again is left to the next draw().
    body_.look.hidden |= hidden;
}

// Scripts

void Gen1Zumbrel::act(std::string_view what, int value, const CompanionView& view) {
    if (what == "following") {
        following_ = value != 0;
    } else if (what == "drawing") {
        drawing_ = value != 0;
        body_.look.hidden |= !drawing_;
    } else if (what == "spawn_state") {
        // Taken up by the next pass in which it appears, not now.
        spawn_ = value;
    } else if (what == "schedule_spawn") {
        schedule_after_map_load(view);
    } else if (what == "emote") {
        emote_ = value;
        emote_frames_ = Gen1Layout::EMOTE_FRAMES;
    } else if (what == "turn_away") {
        body_.facing = opposite_facing(view.facing / FACING_STRIDE);
    } else if (what == "face") {
        // The division comes first: 12 becomes 3, which is right. The look is set here as well, so
        // that it is seen without a pass.
        body_.facing = value / FACING_STRIDE & 3;
        body_.look = {body_.facing, 0, false};
    }
}

bool Gen1Zumbrel::tick_emote() {
    // True just once, in the frame in which the count reaches 0; while no emote runs the count
    // stays at 0.
    if (emote_frames_ == 0 || --emote_frames_ > 0) {
        return false;
    }
    emote_ = -1;
    return true;
}

void Gen1Zumbrel::start_movement(const Bytes& script, bool refresh) {
    movement_.start(script, refresh);
}

void Gen1Zumbrel::advance_movement(const CompanionView& view) {
    if (movement_.running() && !movement_.advance(body_)) {
        overrun_ = 1;
        if (movement_.refreshes()) {
            // The script may have led it to another cell, from which the old trail would miss the
            // player.
            trail_.lead(body_.cell, view.cell);
        }
    }
}

int Gen1Zumbrel::facing_toward(Cell player) const {
    constexpr int SAME_CELL = 255;
    const int facing = companion_facing(body_.cell, player, -1);
    // Multiples of 4 as the player's facing has them, so left is 8; 255 cannot be mistaken for one
    // of them.
    return facing < 0 ? SAME_CELL : facing * FACING_STRIDE;
}

// Feelings

void Gen1Zumbrel::set_party(bool alive, bool /*surfing*/, bool /*ailing*/, bool /*asleep*/) {
    alive_ = alive;
}

void Gen1Zumbrel::modify_happiness(int kind, bool of_starter) {
    // For a gym leader or a long walk it is enough that it is alive; other kinds must be meant for
    // it.
    if (CompanionFeelings::concerns_all(kind) ? alive_ : of_starter) {
        feelings_.change(kind);
    }
}

void Gen1Zumbrel::raise_mood_after_battle() {
    if (alive_) {
        feelings_.raise_mood_after_battle();
    }
}

void Gen1Zumbrel::count_step(bool coin) {
    constexpr int WALKING = 6;
    // Counts down as a byte does, from 0 to 255, so the coin matters once in 256 steps. The mood
    // fades with every step.
    steps_ = (steps_ + BYTE - 1) % BYTE;
    if (steps_ == 0 && coin) {
        modify_happiness(WALKING, false);
    }
    feelings_.step();
}

// What is seen of it

bool Gen1Zumbrel::is_next_to(Cell cell) const {
    const Cell way = cell - body_.cell;
    // Its own cell counts as well, but diagonal ones do not.
    return std::abs(way.x) + std::abs(way.y) <= 1;
}

Cell Gen1Zumbrel::grass_cell() const {
    constexpr int FEET = 2, CELL_SHIFT = 4;
    // Taken from the pixels, so that the grass changes during the step. The two pixels added make
    // x = 30 belong to column 2 already.
    return {(body_.pixel.x + FEET) >> CELL_SHIFT, body_.pixel.y >> CELL_SHIFT};
}

Gen1ZumbrelRecord Gen1Zumbrel::stored() const {
    Gen1ZumbrelRecord stored = feelings_.stored();
    // The flags say what is off, so none set means that it follows and is drawn.
    stored.flags = (following_ ? 0 : Gen1ZumbrelRecord::FLAG_NOT_FOLLOWING) |
                   (drawing_ ? 0 : Gen1ZumbrelRecord::FLAG_NO_DRAW);
    stored.spawn_state = spawn_;
    return stored;
}

void Gen1Zumbrel::restore(const Gen1ZumbrelRecord& stored) {
    feelings_.restore(stored);
    following_ = (stored.flags & Gen1ZumbrelRecord::FLAG_NOT_FOLLOWING) == 0;
    drawing_ = (stored.flags & Gen1ZumbrelRecord::FLAG_NO_DRAW) == 0;
    hidden_ = step_hidden_ = crossing_ = false;
    spawn_ = stored.spawn_state;
    // Only one that waits somewhere has a place of its own to return to. FOLLOW keeps the next
    // pass from placing it by spawn_ instead.
    if (!following_ && stored.waits) {
        body_.cell = stored.waits->cell;
        body_.facing = stored.waits->facing & 3;
        body_.align();
        doing_ = Doing::FOLLOW;
    }
}

// Passes

int Gen1Zumbrel::computed_facing(const CompanionView& view) const {
    const auto newest = trail_.newest();
    // With two steps or more it looks the way the player went last, otherwise straight at him.
    return trail_.size() >= 2
               ? newest->facing
               : companion_facing(body_.cell, view.cell, view.facing / FACING_STRIDE);
}

void Gen1Zumbrel::draw(const CompanionView& view) {
    // While text is shown it would cover the player if it stood on his cell.
    if (!drawing_ || (view.font_loaded && !view.spinning && body_.cell == view.cell)) {
        hide();
    } else if (view.spinning) {
        // It spins along with the player's picture: 9 is facing 2 with frame 1.
        body_.look = {view.player_image / FACING_STRIDE % 4, view.player_image % FACING_STRIDE,
                      false};
    } else {
        body_.look = {body_.facing, view.font_loaded ? 0 : body_.frame, false};
    }
}

bool Gen1Zumbrel::advance(const CompanionView& view, Random& random) {
    const CompanionBody before = body_;
    pass(view, random);
    return body_.looks_other_than(before);
}

void Gen1Zumbrel::pass(const CompanionView& view, Random& random) {
    if (out_of_sight() || view.riding) {
        hide();
        // Once it may be seen again, it is placed anew instead of catching up on the way it
        // missed.
        doing_ = Doing::APPEAR;
        return;
    }
    if (doing_ == Doing::APPEAR && !looks_up_) {
        const int player_facing = view.facing / FACING_STRIDE;
        // The cell has to come first, as the facing may be worked out from it.
        body_.cell = spawn_cell(spawn_, view.cell, player_facing);
        body_.facing = spawn_facing(spawn_, player_facing, computed_facing(view));
        hide();
        // A spawn state serves once; after that it comes out of the player.
        spawn_ = SPAWN_ON_PLAYER;
    }
    const Cell away = body_.cell - view.cell;
    if (std::abs(away.y) > 4 || away.x < -4 || away.x > 5) { // off the screen
        hide();
        // Its step, its counts and a pending look up wait until it is back on the screen.
        return;
    }
    body_.in_grass = grows_at_ && grows_at_(grass_cell());
    if (std::exchange(looks_up_, false)) {
        look_up(view);
    } else if (view.font_loaded || !following_) {
        stand(view);
    } else if (doing_ == Doing::APPEAR) {
        appear(view);
    } else if (doing_ == Doing::FOLLOW) {
        follow(view, random);
    } else if (plays()) {
        play(view);
    } else {
        walk(view);
    }
}

void Gen1Zumbrel::appear(const CompanionView& view) {
    // One step from its cell to the player starts the trail; it is taken when he moves on. It
    // stays hidden for this pass.
    trail_.lead(body_.cell, view.cell);
    body_.align();
    hide();
    doing_ = Doing::FOLLOW;
}

/// Whatever it was up to ends here.
void Gen1Zumbrel::look_up(const CompanionView& view) {
    constexpr int IN_GRASS_PASSES = 128;
    if (doing_ > Doing::FOLLOW) {
        // The cell is already the goal of a broken off step, so this finishes the step at a stroke
        // and undoes any bounce.
        body_.align();
        doing_ = Doing::FOLLOW;
    }
    // idle() counts down before it compares, so 0 stands for a rest of 256 passes.
    passes_ = body_.in_grass ? IN_GRASS_PASSES : 0;
    if (!following_) {
        body_.facing = opposite_facing(view.facing / FACING_STRIDE);
    }
    body_.stand_still();
    draw(view);
}

void Gen1Zumbrel::stand(const CompanionView& view) {
    body_.stand_still();
    draw(view);
    // In the middle of the player's step the pixels are left where they are, so it does not jump
    // ahead of him.
    if (view.walk_counter == 0 || plays()) {
        body_.align();
    }
    doing_ = Doing::FOLLOW;
    passes_ = 0;
    // Laid anew in every pass, so that it can set off rightly from wherever it or the player has
    // been put.
    trail_.lead(body_.cell, view.cell);
}

void Gen1Zumbrel::follow(const CompanionView& view, Random& random) {
    const auto next = trail_.next();
    if (!next) {
        idle(view, random);
        return;
    }
    body_.facing = next->facing;
    step_ = direction_of(next->facing);
    // next() has already taken a step away, so it runs if three more are waiting.
    doing_ = next->hop ? Doing::HOP : trail_.size() >= RUN_FROM ? Doing::RUN : Doing::WALK;
    passes_ = doing_ == Doing::RUN ? RUN_PASSES : WALK_PASSES;
    // The whole distance at once; walk() brings the pixels after it, beginning with this very
    // pass.
    body_.cell += step_ * (next->hop ? 2 : 1);
    walk(view);
}

void Gen1Zumbrel::walk(const CompanionView& view) {
    constexpr int HAPPY = 80, HAPPY_FRAME_PASSES = 2, FRAME_PASSES = 5;
    body_.move(step_, doing_ == Doing::WALK ? WALK_PIXELS : RUN_PIXELS);
    // Its legs move faster when it is happy: a new frame every 2 passes from 80 on, every 5 below.
    body_.walk_on(feelings_.stored().happiness < HAPPY ? FRAME_PASSES : HAPPY_FRAME_PASSES);
    draw(view);
    if (--passes_ <= 0) {
        body_.facing = computed_facing(view);
        doing_ = Doing::FOLLOW;
        passes_ = 0;
    }
}

void Gen1Zumbrel::idle(const CompanionView& view, Random& random) {
    if (body_.cell == view.cell) {
        hide();
        return;
    }
    passes_ = (passes_ + BYTE - 1) % BYTE;
    if (passes_ == 0) {
        // Fewer than two steps are left here, so the newest is the one that parts it from the
        // player. A hop means that he is two cells away, and it plays until he goes on.
        if (const auto newest = trail_.newest(); newest && newest->hop) {
            begin_play(view, newest->facing, random.byte());
            return;
        }
        passes_ = LOOK_AROUND_PASSES;
        // A roll of 13 gives 3, and each facing is equally likely.
        body_.facing = random.byte() / FACING_STRIDE % 4;
    }
    body_.stand_still();
    draw(view);
}

void Gen1Zumbrel::begin_play(const CompanionView& view, int hop_facing, int roll) {
    struct Play {
        Doing what;
        int passes;
    };
    // The passes of the first play must equal the number of bounces, since play() counts through
    // them with passes_. Marching changes frames six times, shuffling four, and a spin makes four
    // quarter turns, back to where it began.
    constexpr Play PLAYS[] = {{Doing::HOP_ABOUT, static_cast<int>(std::size(BOUNCES))},
                              {Doing::MARCH, 48},
                              {Doing::SHUFFLE, 32},
                              {Doing::SPIN, 32}};
    const Play& chosen = PLAYS[roll % std::size(PLAYS)];
    doing_ = chosen.what;
    passes_ = chosen.passes;
    bounce_ = {};
    if (doing_ == Doing::HOP_ABOUT) {
        body_.facing = hop_facing;
    }
    play(view);
}

void Gen1Zumbrel::play(const CompanionView& view) {
    constexpr int CHANGE_PASSES = 8;
    const bool hops = doing_ == Doing::HOP_ABOUT;
    const bool disturbed = view.walk_counter != 0;
    if (hops) {
        // From 17 passes left to 1 the index runs from 0 to 16. If the player moves, the zero
        // offset takes it back to its place.
        const Point to = disturbed ? Point{} : BOUNCES[std::size(BOUNCES) - passes_];
        // Only the difference to the last bounce is added, so that the offsets do not pile up.
        body_.pixel = {body_.pixel.x + to.x - bounce_.x, body_.pixel.y + to.y - bounce_.y};
        bounce_ = to;
    } else if (!disturbed) {
        if (doing_ == Doing::MARCH) {
            body_.walk_on(CHANGE_PASSES);
        } else if (++body_.frame_passes >= CHANGE_PASSES) {
            body_.frame_passes = 0;
            if (doing_ == Doing::SPIN) {
                body_.facing = quarter_turn(body_.facing);
            } else {
                body_.frame ^= 1;
            }
        }
        draw(view);
    }
    if (disturbed || --passes_ == 0) {
        doing_ = Doing::FOLLOW;
        // A short rest in idle(), after which it may play again; a step that is due does not wait
        // for it.
        passes_ = REST_PASSES;
    }
}

} // namespace tavrel
