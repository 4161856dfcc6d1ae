/*
 * Moves the actors of the opening movie frame by frame in their shared places. The movie puts an
 * actor into a free place with spawn; advance_frame then finds its movement in ROLES by the number
 * of its object, so that table must keep the order of the enum. A movement changes the actor's
 * position and its small memory, and answers false in its last frame. Actors and scenes meet in
 * two things: the common offsets, which follow the scrolling background, and cue, which one actor
 * sets and others or a scene wait for.
 */
#include "game/world/cutscenes/belvan_corrith_actors.h"

#include <algorithm>

#include "game/render/page/films/belvan_corrith_intro_page.h"

namespace tavrel {

namespace {

using End = Frameset::End;

constexpr TileFlips MIRRORED{.x = true};
// Positions are bytes, so whoever goes left passes 0, continues at 255 and comes to 208. The mark
// is compared with ==: an actor that moves by 2 must have an even x, or it would step over the
// mark.
constexpr int OFF_SCREEN = 208; ///< how far left an actor swims or runs

// The figures named in these lists are indices into Gen2BelvanCorrithIntroPage::figures(), so both
// have to change together.
constexpr FigureFrame BUBBLE_FRAMES[] = {{0, 8}, {1, 8}};
constexpr FigureFrame CLAMRIT_FRAMES[] = {{2, 8}, {3, 8}};
constexpr FigureFrame FLUNDREL_FRAMES[] = {{4, 1, MIRRORED}, {5, 1, MIRRORED}};
constexpr FigureFrame GONDRAVE_FRAMES[] = {{6, 7}, {7, 7}, {8, 7}, {6, 7}};
constexpr FigureFrame NOTE_FRAMES[] = {{9, 8}}, INVISIBLE_FRAMES[] = {{10, 8}};
constexpr FigureFrame SINGING_FRAMES[] = {{11, 25, MIRRORED}, {13, 9}, {11, 25}, {13, 9}};
constexpr FigureFrame SHOCKED_FRAMES[] = {{12, 32}};
constexpr FigureFrame RUNNING_FRAMES[] = {{14, 4}, {15, 5}, {17, 4}};
constexpr FigureFrame WAITING_FRAMES[] = {{15, 8}}, LEAPING_FRAMES[] = {{16, 32}};
constexpr FigureFrame WAGGING_FRAMES[] = {{18, 3}, {19, 3}, {20, 3}, {19, 3}};
constexpr FigureFrame STILL_TAIL_FRAMES[] = {{18, 31}};
constexpr FigureFrame FIREBALL_FRAMES[] = {{21, 1}, {22, 1}, {23, 1}};
constexpr FigureFrame FENNISA_FRAMES[] = {{24, 24}}, EMBRISK_FRAMES[] = {{25, 24, MIRRORED}},
                      GNASHLET_FRAMES[] = {{26, 24}};

constexpr Frameset BUBBLE{BUBBLE_FRAMES, End::RESTART}, CLAMRIT{CLAMRIT_FRAMES, End::RESTART},
    FLUNDREL{FLUNDREL_FRAMES, End::RESTART}, GONDRAVE{GONDRAVE_FRAMES, End::RESTART},
    NOTE{NOTE_FRAMES}, INVISIBLE_NOTE{INVISIBLE_FRAMES}, SINGING{SINGING_FRAMES, End::RESTART},
    SHOCKED{SHOCKED_FRAMES}, RUNNING{RUNNING_FRAMES, End::RESTART}, WAITING{WAITING_FRAMES},
    LEAPING{LEAPING_FRAMES}, WAGGING{WAGGING_FRAMES, End::RESTART}, STILL_TAIL{STILL_TAIL_FRAMES},
    FIREBALL{FIREBALL_FRAMES, End::DELETE}, FENNISA{FENNISA_FRAMES, End::DELETE},
    EMBRISK{EMBRISK_FRAMES, End::DELETE}, GNASHLET{GNASHLET_FRAMES, End::DELETE};

} // namespace

/// By object.
const BelvanCorrithActors::Role BelvanCorrithActors::ROLES[] = {
    {&BUBBLE, &BelvanCorrithActors::bubble},
    {&CLAMRIT, &BelvanCorrithActors::clamrit},
    {&FLUNDREL, &BelvanCorrithActors::flundrel},
    {&GONDRAVE, &BelvanCorrithActors::gondrave},
    {&NOTE, &BelvanCorrithActors::note},
    {&INVISIBLE_NOTE, &BelvanCorrithActors::note},
    {&SINGING, &BelvanCorrithActors::bawlinet},
    {&RUNNING, &BelvanCorrithActors::zumbrel},
    {&WAGGING, &BelvanCorrithActors::zumbrel_tail},
    {&FIREBALL, &BelvanCorrithActors::fireball},
    {&FENNISA, &BelvanCorrithActors::starter},
    {&EMBRISK, &BelvanCorrithActors::starter},
    {&GNASHLET, &BelvanCorrithActors::starter},
};

// The numbering starts anew as well, so the phases and directions taken from an actor's number are
// the same each time.
void BelvanCorrithActors::clear() {
    actors_.fill(std::nullopt);
    spawned_ = 0;
}

void BelvanCorrithActors::spawn(Object object, Point at) {
    // One that is gone has been shown for the last time, so its place can be taken before the next
    // frame empties it.
    const auto place = std::ranges::find_if(
        actors_, [](const std::optional<Actor>& actor) { return !actor || actor->gone; });
    if (place == actors_.end()) {
        return;
    }
    // After 255 the count goes on with 1, since numbers start there.
    if (++spawned_ == 0) {
        spawned_ = 1;
    }
    *place = Actor{.object = object,
                   .number = spawned_,
                   .x = static_cast<std::uint8_t>(at.x),
                   .y = static_cast<std::uint8_t>(at.y),
                   .frameset = ROLES[static_cast<int>(object)].frameset};
}

void BelvanCorrithActors::advance_frame() {
    const auto act = [this](Actor& actor) -> const Frameset& {
        // An actor in its last frame still gives its frameset and is drawn once more; its place is
        // emptied when the next frame begins.
        actor.gone = !(this->*ROLES[static_cast<int>(actor.object)].move)(actor);
        return *actor.frameset;
    };
    // The sum is cut to a byte, which lets actors start beyond an edge. A FLUNDREL spawned at y
    // 232 while offset_y is 128 gives 360, so it appears at 104, give or take its own wave.
    const auto at = [this](const Actor& actor) {
        return Point{static_cast<std::uint8_t>(actor.x + actor.x_offset + offset_x),
                     static_cast<std::uint8_t>(actor.y + actor.y_offset + offset_y)};
    };
    shown_ = act_for_a_frame(actors_, Gen2BelvanCorrithIntroPage::figures(), act, at);
}

// Rises by one pixel in each of 64 frames and sways by up to 8 to either side.
bool BelvanCorrithActors::bubble(Actor& actor) {
    constexpr int LIFE = 64;
    if (actor.second++ >= LIFE) {
        return false;
    }
    --actor.y_offset;
    actor.first += 2;
    actor.x_offset = wave_.sine(actor.first, 8);
    return true;
}

/// Three of them sit on the ground, until the view has left them behind.
bool BelvanCorrithActors::clamrit(Actor& actor) {
    constexpr int BELOW_SCREEN = 176;
    // The one spawned at y 144 goes when offset_y reaches 32, the one at 112 when it reaches 64.
    // The cast keeps the sum in a byte, like the position that is drawn.
    return static_cast<std::uint8_t>(offset_y + actor.y) < BELOW_SCREEN;
}

bool BelvanCorrithActors::flundrel(Actor& actor) {
    constexpr int WAY = 240;
    if (actor.step == 0) {
        actor.step = 1;
        // Four phases by turns, so that a shoal doesn't bob in step: numbers 4 to 7 give 0, 16, 32
        // and 48.
        actor.first = static_cast<std::uint8_t>((actor.number & 3) << 4);
    }
    // Tested before the next step, so the byte stops at 240, after 120 moves, and doesn't wrap
    // round.
    if (actor.x_offset >= WAY) {
        return false;
    }
    actor.x_offset += 2;
    actor.y_offset = wave_.sine(++actor.first, 8);
    return true;
}

/// It comes, looks round, and swims on. It moves in every second frame.
bool BelvanCorrithActors::gondrave(Actor& actor) {
    constexpr int STOP = 88, PAUSE = 176;
    // The beat runs on through the pause, so the bobbing doesn't stop while the actor stays in
    // place.
    const int beat = actor.first++;
    actor.y_offset = wave_.sine(beat, 4);
    if (actor.step == 1) {
        if (actor.second == 0) {
            actor.step = 2;
        } else {
            --actor.second;
        }
    } else if (beat % 2 == 0) {
        // Spawned at x 192 it halts at 87, stays until the 176 frames are counted down, and then
        // goes on past 0 to 208. There it gives the cue that gondrave_surfs waits for.
        if (actor.step == 0 && actor.x < STOP) {
            actor.step = 1;
            actor.second = PAUSE;
        } else if (actor.step == 2 && actor.x == OFF_SCREEN) {
            cue = true;
            return false;
        } else {
            --actor.x;
        }
    }
    return true;
}

bool BelvanCorrithActors::note(Actor& actor) {
    constexpr int WAY = 128;
    if (actor.step == 0) {
        actor.step = 1;
        // Neighbouring numbers start 32 apart in the wave.
        actor.first = static_cast<std::uint8_t>((actor.number & 1) << 5);
    }
    if (actor.x_offset >= WAY) {
        return false;
    }
    ++actor.x_offset;
    actor.first += 2;
    actor.y_offset = wave_.sine(actor.first, 4);
    // The climb comes in bursts, as it hangs on one bit of the wave: with an offset of 2 or 3 the
    // note rises, with 0, 1 or 4 it doesn't.
    if ((actor.y_offset & 2) != 0) {
        --actor.y;
    }
    return true;
}

/// The singer flees once the mascot has come.
bool BelvanCorrithActors::bawlinet(Actor& actor) {
    if (actor.step == 0) {
        if (!cue) {
            return true;
        }
        actor.step = 1;
        // It doesn't return here, so the flight begins in the same frame as the shock.
        actor.show(SHOCKED);
    }
    if (actor.x == OFF_SCREEN) {
        return false;
    }
    actor.x -= 2;
    return true;
}

// Shared by the mascot and its tail, which start at the same point and so stop in the same frame:
// from x 192 that takes 64 steps. Both must keep the same pause, or they would leap apart.
void BelvanCorrithActors::run_in(Actor& actor, const Frameset& waiting) {
    constexpr int STOP = 128, PAUSE = 48;
    if (actor.x != STOP) {
        --actor.x;
        return;
    }
    actor.step = 1;
    actor.second = PAUSE;
    actor.show(waiting);
}

/// The mascot runs in, waits, leaps, and runs after the singer. Its tail is an actor of its own.
bool BelvanCorrithActors::zumbrel(Actor& actor) {
    constexpr int LANDING = 80;
    switch (actor.step) {
        case 0:
            run_in(actor, WAITING);
            break;
        case 1:
            if (actor.second != 0) {
                --actor.second;
                break;
            }
            actor.step = 2;
            actor.show(LEAPING);
            break;
        case 2:
            actor.first += 4;
            actor.y_offset = wave_.sine(actor.first, 4);
            // From 128 to 80 the leap takes 12 steps of 4. LANDING must be a whole number of such
            // steps away from the stop, or the test would miss it and the cue wouldn't come at
            // that point.
            if (actor.x != LANDING) {
                actor.x -= 4;
                break;
            }
            cue = true;
            actor.step = 3;
            break;
        default:
            if (actor.x == OFF_SCREEN) {
                return false;
            }
            actor.x -= 2;
    }
    return true;
}

bool BelvanCorrithActors::zumbrel_tail(Actor& actor) {
    constexpr int WAGS_AT = 32;
    switch (actor.step) {
        case 0:
            run_in(actor, STILL_TAIL);
            break;
        case 1:
            if (actor.second == 0) {
                // The pause starts at 48, so the tail is still for 16 frames before it wags.
                actor.step = 2;
            } else if (actor.second-- == WAGS_AT) {
                actor.show(WAGGING);
            }
            break;
        default:
            actor.first += 4;
            actor.y_offset = wave_.sine(actor.first, 4);
            if (actor.x == OFF_SCREEN) {
                return false;
            }
            // The tail has no landing of its own; the mascot's cue is what slows it from 4 to 2.
            actor.x -= cue ? 2 : 4;
    }
    return true;
}

/// They fly off to eight sides by turns.
bool BelvanCorrithActors::fireball(Actor& actor) {
    if (actor.step == 0) {
        actor.step = 1;
        // Bits 0 and 1 choose a quarter and bit 2 the side between, so numbers 0 to 7 give 0, 16,
        // 32, 48, 8, 24, 40 and 56. Number 5, for example, gives 8 + 16 = 24.
        actor.first =
            static_cast<std::uint8_t>(((actor.number & 4) << 1) + ((actor.number & 3) << 4));
        return true;
    }
    actor.x -= 4;
    // The distance starts at 0 and grows by 8 a frame. The movement itself has no end; the
    // frameset does, with End::DELETE.
    actor.y_offset = wave_.sine(actor.first, actor.second);
    actor.x_offset = wave_.cosine(actor.first, actor.second);
    actor.second += 8;
    return true;
}

/// It leaps up from a lower corner; the second one from the other side.
bool BelvanCorrithActors::starter(Actor& actor) {
    constexpr int START = 48, LANDING = 60, HEIGHT = 144;
    if (actor.step == 0) {
        actor.step = 1;
        actor.first = START;
        // Sine and cosine get separate angles, and only the second differs for EMBRISK, which
        // mirrors the leap. The first runs from 48 to 58 in six moves; then the actor rests until
        // its frameset ends.
        actor.second = actor.object == Object::EMBRISK ? Wave::QUARTER : START;
    } else if (actor.first < LANDING) {
        actor.y_offset = wave_.sine(actor.first, HEIGHT);
        actor.x_offset = wave_.cosine(actor.second, HEIGHT);
        actor.first += 2;
        actor.second += 2;
    }
    return true;
}

} // namespace tavrel
