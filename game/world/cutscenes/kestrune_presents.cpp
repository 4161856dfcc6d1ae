/*
 * Steps the studio film a frame at a time and leaves the figures, the words and the colour state
 * for view() to hand over. Actors live in ten fixed slots, and move_actors() rebuilds the shown
 * list from them. One of two scripts, chosen by the edition, times the words and ends the film.
 * Scripts and actors meet in shared fields: the hopping figure raises scene_, the star sets
 * star_done_, and the logo reads timer_. Once leaving_ is set both stand still, and a short tail
 * runs until finished_.
 */
#include "game/world/cutscenes/kestrune_presents.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using End = Frameset::End;

constexpr Point CENTRE{88, 84}, SPARKLE_CENTRE{88, 88};
constexpr std::uint8_t OFF_SCREEN = 160; ///< below the last line, which is above the first
constexpr int LAST_PICTURE_FRAMES = 4, BLANK_FRAMES = 16;

constexpr FigureFrame MORVIP[] = {{0, 12}, {1, 1}, {2, 1},  {1, 4},  {0, 12},
                                  {1, 12}, {2, 4}, {3, 32}, {4, 3},  {5, 3},
                                  {6, 4},  {7, 4}, {8, 4},  {9, 10}, {10, 7}};
constexpr FigureFrame STAR[] = {{PresentsView::STAR, 3}, {PresentsView::STAR, 3, {false, true}}};
constexpr int FIRST = PresentsView::SPARKLE;
constexpr FigureFrame SPARKLE[] = {{FIRST, 2}, {FIRST + 1, 2}, {FIRST + 2, 2}, {FIRST + 1, 2}};
constexpr FigureFrame LOGO[] = {{PresentsView::LOGO, 8}};
/// By kind.
constexpr Frameset FRAMESETS[] = {
    {MORVIP, End::STAY}, {STAR, End::RESTART}, {SPARKLE, End::RESTART}, {LOGO, End::STAY}};

// A speed above 5 would overflow the 16-bit radius in fly(): 6 adds up to 74496 before the sparkle
// stops.
constexpr struct {
    std::uint8_t angle, speed; ///< pixels a frame
} SPARKLES[] = {{0, 3},  {8, 4},  {4, 3},  {12, 2}, {16, 2}, {24, 3}, {20, 4}, {28, 3},
                {32, 2}, {40, 2}, {36, 3}, {44, 4}, {48, 4}, {56, 3}, {52, 2}, {60, 4}};
constexpr int SPARKLE_SLOWS = 16;

} // namespace

Gen2KestrunePresents::Gen2KestrunePresents(std::string_view edition, Wave wave)
    : quenloe_(edition == RomRegistry::QUENLOE), wave_(wave) {
    if (quenloe_) {
        spawn({.kind = Kind::MORVIP, .at = CENTRE, .y = OFF_SCREEN, .height = 96, .angle = 48});
    }
}

// Marks the end and nothing more. The next advance_frame() starts the tail, so a film that is cut
// short leaves in the same way as one that ran out.
bool Gen2KestrunePresents::cancel() {
    if (finished_ || leaving_) {
        return false;
    }
    leaving_ = true;
    return true;
}

void Gen2KestrunePresents::advance_frame() {
    if (finished_) {
        return;
    }
    ++frame_;
    if (leaving_) {
        // Zero means that the tail has not begun, so the first pass sets 20. The last figures stay
        // while 20 to 17 are left, the screen is blank from 16 to 1, and the 20th pass finishes.
        if (end_frames_ == 0) {
            end_frames_ = LAST_PICTURE_FRAMES + BLANK_FRAMES;
            words_ = 0;
            fade_step_ = -1;
        }
        if (end_frames_ <= BLANK_FRAMES) {
            shown_.clear();
        }
        finished_ = --end_frames_ == 0;
    } else if (quenloe_) {
        advance_quenloe();
        move_actors();
    } else {
        // The actors go first here, so whatever the script spawns is first seen one frame later.
        move_actors();
        advance_others();
    }
}

void Gen2KestrunePresents::spawn(const Actor& actor) {
    // With all ten slots taken the new actor is dropped. Sparkles meet this limit, as they come
    // every second frame and last longer than 32.
    const auto free = std::ranges::find_if_not(actors_, &std::optional<Actor>::has_value);
    if (free != actors_.end()) {
        *free = actor;
    }
}

void Gen2KestrunePresents::move_actors() {
    constexpr int BYTE = 0xFF;
    shown_.clear();
    for (std::optional<Actor>& actor : actors_) {
        if (!actor) {
            continue;
        }
        const bool stays = move(*actor);
        actor->place.advance(FRAMESETS[static_cast<int>(actor->kind)]);
        const FigureFrame& frame = actor->place.shown;
        // Offsets are bytes, so ten pixels up is stored as 246. The mask undoes that: 84 + 246 =
        // 330, and 330 & 255 = 74.
        shown_.push_back({frame.figure,
                          {(actor->at.x + actor->x) & BYTE, (actor->at.y + actor->y) & BYTE},
                          frame.flips});
        if (!stays) {
            actor.reset();
        }
    }
}

bool Gen2KestrunePresents::move(Actor& actor) {
    switch (actor.kind) {
        case Kind::MORVIP:
            hop(actor);
            return true;
        case Kind::STAR:
            return circle(actor);
        case Kind::SPARKLE:
            return fly(actor);
        case Kind::LOGO:
            change_logo();
            return true;
    }
    return false;
}

/// It falls in, hops once more, pauses, and takes another colour.
void Gen2KestrunePresents::hop(Actor& morvip) {
    constexpr int LOWER = 48, PAUSE = 32, CHANGE = 64, FRAMES_PER_COLOUR = 4;
    switch (morvip.step) {
        case 0:
            morvip.step = 1;
            break;
        case 1:
            // The height goes 96, 48, 0, one bounce each time it drops. It has to start as a
            // multiple of LOWER, or it would wrap past 0 and the hops would not end here.
            if (morvip.height == 0) {
                morvip.step = 2;
                morvip.angle = 0;
                play_effect(Gen2Sfx::SFX_MORVIP_POP_UP);
                break;
            }
            morvip.y = wave_.sine(morvip.angle | Wave::HALF, morvip.height);
            if (morvip.angle-- % Wave::HALF == 0) {
                morvip.height -= LOWER;
                play_effect(Gen2Sfx::SFX_MORVIP_BOUNCE);
            }
            break;
        case 2:
            if (morvip.angle < PAUSE) {
                ++morvip.angle;
            } else {
                morvip.step = 3;
                morvip.angle = 0;
                play_effect(Gen2Sfx::SFX_MORVIP_TRANSFORM);
            }
            break;
        case 3:
            // From here the angle is just a counter. 64 frames give the fade steps 0 to 15, and
            // the 65th raises scene_, which advance_quenloe() waits for.
            if (morvip.angle == CHANGE) {
                morvip.step = 4;
                ++scene_;
            } else {
                fade_step_ = morvip.angle++ / FRAMES_PER_COLOUR;
            }
            break;
        default:
            break;
    }
}

// The height is the radius of a spiral and loses 2 a frame, so 128 lasts 64 frames and the 65th
// reports the star done. An odd start would miss 0.
bool Gen2KestrunePresents::circle(Actor& star) {
    if (star.height == 0) {
        star_done_ = true;
        return false;
    }
    // Lowering turn from 0 gives 255, which acts on the byte angle as -1. Each further multiple
    // adds one more, so the star circles faster as it closes in.
    if (star.height % Wave::HALF == 0) {
        --star.turn;
    }
    star.x = wave_.cosine(star.angle, star.height);
    star.y = wave_.sine(star.angle, star.height);
    star.height -= 2;
    star.angle += star.turn;
    return true;
}

/// It is seen on this side and on the other by turns.
bool Gen2KestrunePresents::fly(Actor& sparkle) {
    if (sparkle.speed == 0) {
        return false;
    }
    // Speed 3 is spawned as 768. Losing 16 a frame, it carries the sparkle for 48 frames and about
    // 73 pixels, and the 49th ends it.
    const int radius = sparkle.radius >> 8;
    sparkle.x = wave_.cosine(sparkle.angle, radius);
    sparkle.y = wave_.sine(sparkle.angle, radius);
    sparkle.radius += sparkle.speed;
    sparkle.speed -= SPARKLE_SLOWS;
    sparkle.angle ^= Wave::HALF;
    return true;
}

// Rotates the register right by two bits: 0x24 becomes 0x09, 0x42 and then 0x90, where it rests.
// The timer falls from 128, so the changes come at 128, 112 and 96.
void Gen2KestrunePresents::change_logo() {
    constexpr int LAST = 0x90, PERIOD = 16;
    if (logo_register_ != LAST && timer_ % PERIOD == 0) {
        logo_register_ = static_cast<std::uint8_t>(logo_register_ >> 2 | logo_register_ << 6);
        logo_order_ = logo_register_;
    }
}

// count_up(32) is false 32 times and true on the 33rd call. It then clears the timer for the next
// scene. The end must fit in a byte.
bool Gen2KestrunePresents::count_up(int end) {
    if (timer_ < end) {
        ++timer_;
        return false;
    }
    timer_ = 0;
    return true;
}

void Gen2KestrunePresents::advance_quenloe() {
    constexpr int TO_NAME = 32, TO_PRESENTS = 64, TO_END = 128;
    switch (scene_) {
        case 1:
            if (count_up(TO_NAME)) {
                words_ = 1;
                ++scene_;
                play_effect(Gen2Sfx::SFX_KESTRUNE_PRESENTS);
            }
            break;
        case 2:
            if (count_up(TO_PRESENTS)) {
                words_ = 2;
                ++scene_;
            }
            break;
        case 3:
            leaving_ = count_up(TO_END);
            break;
        default:
            break; // the shape-shifter ends the first scene itself
    }
}

void Gen2KestrunePresents::advance_others() {
    constexpr int WAIT = 128, NAME_AT = 63;
    switch (scene_) {
        case 0:
            spawn({.kind = Kind::STAR, .at = CENTRE, .height = 128});
            play_effect(Gen2Sfx::SFX_KESTRUNE_LOGO_BC);
            ++scene_;
            break;
        case 1:
            if (star_done_) {
                spawn({.kind = Kind::LOGO, .at = CENTRE});
                // Has to be set together with the spawn, because the logo's first move reads the
                // timer before this script runs again.
                timer_ = WAIT;
                ++scene_;
            }
            break;
        case 2:
            if (timer_ == 0) {
                timer_ = WAIT;
                ++scene_;
                break;
            }
            if (timer_ == NAME_AT) {
                words_ = 1;
            }
            sparkle(timer_--);
            break;
        case 3:
            words_ = 2;
            timer_ = WAIT;
            ++scene_;
            break;
        case 4:
            if (timer_ == 0) {
                ++scene_;
            } else {
                --timer_;
            }
            break;
        default:
            leaving_ = true;
    }
}

void Gen2KestrunePresents::sparkle(int timer) {
    if (timer % 2 == 0) {
        // Timer 128 picks entry 64 % 16 = 0, 126 picks 15 and 124 picks 14, so the table is walked
        // backwards.
        const auto& [angle, speed] = SPARKLES[timer / 2 % static_cast<int>(std::size(SPARKLES))];
        spawn({.kind = Kind::SPARKLE,
               .at = SPARKLE_CENTRE,
               .angle = angle,
               .speed = static_cast<std::uint16_t>(speed << 8)});
    }
}

PresentsView Gen2KestrunePresents::view() const {
    return {shown_, words_, fade_step_, logo_order_};
}

} // namespace tavrel
