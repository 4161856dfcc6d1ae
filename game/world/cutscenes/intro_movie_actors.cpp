/*
 * Moves the figures of the opening film and lists what is to be drawn. spawn() and burst() add to
 * actors_; advance_frame() then goes through them in that order, moves them, steps their
 * framesets, drops those that are done and builds shown_ anew. Positions and offsets are bytes
 * that wrap at 256, which lets them hold negative offsets: y 108 with y_offset 246 makes 354, and
 * so 98.
 */
#include "game/world/cutscenes/intro_movie_actors.h"

#include "game/render/page/films/intro_movie_page.h"
#include "game/render/picture/object_painter.h"

namespace tavrel {

namespace {

using End = Frameset::End;

constexpr FigureFrame RUNNING_FRAMES[] = {{0, 3}, {1, 3}, {2, 3}, {3, 3}};
constexpr FigureFrame JUMPING_FRAMES[] = {{3, 3}, {0, 7}};
constexpr FigureFrame ZIBBET_FRAMES[] = {{4, 32}, {5, 7}, {6, 7}};
constexpr FigureFrame BLUPWEN_FRAMES[] = {{7, 3}};
constexpr FigureFrame UNFOLDING_FRAMES[] = {{11, 3}, {12, 3}, {13, 3}, {14, 7}, {15, 7}};
constexpr FigureFrame AWAY_FRAMES[] = {{16, 3}};

constexpr Frameset RUNNING{RUNNING_FRAMES, End::RESTART}, JUMPING{JUMPING_FRAMES},
    ZIBBET{ZIBBET_FRAMES}, BLUPWEN{BLUPWEN_FRAMES}, FOLDED{}, UNFOLDING{UNFOLDING_FRAMES},
    AWAY{AWAY_FRAMES};

/// Each arc is turned round for the side to which it flies.
constexpr FigureFrame ARCS[][3] = {
    {{8, 3, {true, true}}, {9, 3, {true, true}}, {10, 7, {true, true}}},
    {{8, 3, {false, true}}, {9, 3, {false, true}}, {10, 7, {false, true}}},
    {{8, 3}, {9, 3}, {10, 7}},
    {{8, 3, {true, false}}, {9, 3, {true, false}}, {10, 7, {true, false}}},
};
constexpr Frameset BURST[] = {
    {ARCS[0], End::DELETE}, {ARCS[1], End::DELETE}, {ARCS[2], End::DELETE}, {ARCS[3], End::DELETE}};
constexpr int FIRST_ARC = 8, NEXT_ARC = 16; ///< angles

} // namespace

void IntroMovieActors::spawn(Object object, Point at, int tile) {
    /// By object.
    static constexpr struct {
        Move move;
        const Frameset* frameset;
    } ROLES[] = {{Move::RUN, &RUNNING},
                 {Move::HOP, &ZIBBET},
                 {Move::HOP, &BLUPWEN},
                 {Move::UNFOLD, &FOLDED},
                 {Move::FALL, &AWAY}};
    // The enum's value is the index, so the rows must stay in the order of Object.
    const auto& [move, frameset] = ROLES[static_cast<int>(object)];
    // The actor keeps a pointer to its frameset, which therefore has to outlast it, as the
    // constants above do.
    actors_.push_back({.move = move,
                       .frameset = frameset,
                       .x = static_cast<std::uint8_t>(at.x),
                       .y = static_cast<std::uint8_t>(at.y),
                       .tile = tile,
                       .second_bank = move == Move::HOP});
}

void IntroMovieActors::burst(Point at) {
    // The arcs get angles 8, 24, 40 and 56 in the order of BURST, so the flips in ARCS depend on
    // that order.
    for (int angle = FIRST_ARC; const Frameset& arc : BURST) {
        actors_.push_back({.move = Move::FLY,
                           .frameset = &arc,
                           .x = static_cast<std::uint8_t>(at.x),
                           .y = static_cast<std::uint8_t>(at.y),
                           .angle = static_cast<std::uint8_t>(angle)});
        angle += NEXT_ARC;
    }
}

void IntroMovieActors::advance_frame(int counter, int timer) {
    int room = ObjectPainter::MOST_OBJECTS;
    std::erase_if(actors_, [&](Actor& actor) {
        // Room is tested before the move, so the actor that uses up the last of it still gets a
        // whole step. Those behind it stay in the list and are shown as they stood.
        if (room <= 0) {
            return false;
        }
        move(actor, counter, timer);
        if (!actor.place.advance(*actor.frameset)) {
            return true;
        }
        // An actor without a frame is not drawn and takes no room.
        if (actor.place.frame >= 0) {
            room -=
                Gen2IntroMoviePage::figures()[static_cast<std::size_t>(actor.place.shown.figure)]
                    .size();
        }
        return false;
    });
    shown_.clear();
    for (const Actor& actor : actors_) {
        if (actor.place.frame >= 0) {
            shown_.push_back({actor.place.shown.figure,
                              {static_cast<std::uint8_t>(actor.x + actor.x_offset + offset_x),
                               static_cast<std::uint8_t>(actor.y + actor.y_offset)},
                              actor.place.shown.flips,
                              actor.tile,
                              actor.second_bank});
        }
    }
}

void IntroMovieActors::move(Actor& actor, int counter, int timer) const {
    constexpr int HEIGHT = 32, HOP_END = 20, UNFOLDS_AT = 64;
    switch (actor.move) {
        case Move::RUN: // and jump, once the timer has been set
            // haldrith_jumps() sets the timer to 1 for the leap; until then the height stays as
            // spawned.
            if (timer != 0) {
                actor.angle += 2;
                actor.y_offset = wave_.sine(-actor.angle, HEIGHT);
                actor.show(JUMPING);
            }
            break;
        case Move::HOP:
            // Ten steps bring the angle to 20, and the figure keeps the height it has there.
            if (actor.angle < HOP_END) {
                actor.angle += 2;
                actor.y_offset = wave_.sine(-actor.angle, HEIGHT);
            }
            break;
        case Move::FLY:
            actor.y_offset = wave_.sine(actor.angle, actor.distance);
            actor.x_offset = wave_.cosine(actor.angle, actor.distance);
            // Grows after its use, so the arcs start from one point and are at 0, 3 and 6 in their
            // first frames.
            actor.distance += 3;
            break;
        case Move::UNFOLD:
            // Tested for equality: the counter has to be 64 in one of the calls, or the actor
            // keeps the frameset without frames.
            if (counter == UNFOLDS_AT) {
                actor.show(UNFOLDING);
            }
            break;
        case Move::FALL:
            // The byte comes round after 16 steps: 96 climbs to 240, goes on at 0 and returns to
            // 96.
            actor.y += 16;
            break;
    }
}

} // namespace tavrel
