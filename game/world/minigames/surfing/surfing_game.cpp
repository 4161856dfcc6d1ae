/*
 * Runs the surfing game as one coroutine: the title, then a race loop, then a tidy-up of screen
 * and tempo. Each pass of the race loop calls play_part, which moves the course and the scroll as
 * the current part demands, and then lets the objects move, so the rider meets the water line
 * looked up in the same pass. Parts follow one another through go_on: reaching the beach leads to
 * the results, while running out of strength leads to a part that has none. Buttons are gathered
 * by press and release and read inside the loop.
 */
#include "game/world/minigames/surfing/surfing_game.h"

#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/screens/minigame_data.h"

namespace tavrel {
namespace {

constexpr int MUSIC = 153, MUSIC_BANK = 32;
constexpr int BEST_SCORE_CLIP = 33, OTHER_CLIP = 27;
constexpr int FULL_STRENGTH = 6000, USUAL_TEMPO = 117;
constexpr int CENTER = 88;
constexpr int OBJECTS_FROM = 15; ///< the first sprite of what moves by itself

enum Kind { START_SIGN = 2, OH_NO = 11 };
enum Behaviour { RIDES = 1, SLIDES = 2, BOUNCES = 3, CROSSES_TITLE = 4 };
enum { AMPLITUDE = 0, ANGLE = 1 }; ///< places among an object's values

constexpr int MARK = 4; ///< the sprite that tells how far the rider has come

/// The thousands first.
std::array<int, 4> digits_of(int number) {
    // 6000 gives 6, 0, 0, 0; a fifth digit would be dropped.
    return {number / 1000 % 10, number / 100 % 10, number / 10 % 10, number % 10};
}

} // namespace

std::unique_ptr<SurfingGame> SurfingGame::create(const GameData& data, Random& random,
                                                 const Visitor& visitor) {
    const Record& record = data.minigames().surfing();
    // A course is built here just to test the record. The constructor is private, which rules out
    // std::make_unique.
    return !record.empty() && SurfingCourse(record).sound()
               ? std::unique_ptr<SurfingGame>(new SurfingGame(data, random, visitor))
               : nullptr;
}

SurfingGame::SurfingGame(const GameData& data, Random& random, const Visitor& visitor)
    : Gen1Movie(data),
      record_(data.minigames().surfing()),
      random_(random),
      visitor_(visitor),
      tempos_(numbers_of(record_, "tempos")),
      sine_(Gen1AnimatedObjects::sine_of(record_)),
      course_(record_),
      objects_(record_, sprites) {
    // The callbacks keep this, so the game has to stay at one address; create puts it on the heap
    // and hands out the pointer alone.
    objects_.behaviour = [this](Object& object) { move_object(object); };
    rider_.play = [this](int effect) { sound.play_effect(effect); };
    rider_.spawn = [this](int kind, Point at) { objects_.spawn(kind, at); };
    rider_.swing = [this](int angle, int amplitude) { return swing(angle, amplitude); };
    lcd.cvk = true;
    take_colors("surfing");
    play(whole_game());
}

// The course of the game

MovieScene SurfingGame::whole_game() {
    set_palettes(0, 0, 0);
    co_await delay(4);
    transfer_to = MAP_0;
    co_await title();
    co_await race();
    set_palettes(0, 0, 0);
    objects_.remove_all();
    clear_sprites();
    // With this off, after_arrival leaves line_scy empty, so no line stays shifted.
    ripples_ = false;
    scroll_x = scroll_y = 0;
    window_y = WINDOW_OFF;
    tempo_ = -1;
    co_await delay(1);
}

MovieScene SurfingGame::title() {
    lcd.lcdc = 0;
    co_await delay(1);
    draw_title();
    co_await delay(3);
    lcd.lcdc = Gen1Lcd::LCDC_DEFAULT;
    transfer = true;
    co_await delay(3);
    set_palettes(NORMAL_PALETTE, NORMAL_PALETTE, 224);
    co_await delay(2);
    sound.play_music(MUSIC, MUSIC_BANK);
    // move_object sets title_over_ from within objects_.run; nothing else ends this loop.
    while (!title_over_) {
        objects_.run();
        co_await delay(1);
    }
}

MovieScene SurfingGame::race() {
    lcd.lcdc = 0;
    co_await delay(1);
    draw_course();
    strength_ = FULL_STRENGTH;
    co_await delay(5);
    lcd.lcdc = Gen1Lcd::LCDC_DEFAULT;
    set_palettes(NORMAL_PALETTE, NORMAL_PALETTE, 224);
    co_await delay(1);
    take_colors("surfing_title");
    co_await delay(6);
    while (!over_) {
        board_read_ = board_pause_ == 0;
        // A read sets the pause to 2 and after_arrival takes one off. With one arrival to a pass,
        // LEFT and RIGHT are read in every second pass, and the rider's turns are counted in these
        // samples.
        board_pause_ = board_read_ ? 2 : board_pause_;
        // Leaving here skips the counting, so best_score has changed only if ADD_RADNESS was
        // already done.
        if (visitor_.may_leave && pressed(Button::SELECT)) {
            break;
        }
        if (play_part()) {
            co_await delay(1);
            // Seen just once: play_part returns true in the pass that enters WAIT, but false while
            // its delay runs. Objects and clouds stand still until tell_best_score returns.
            if (part_ == Part::WAIT) {
                co_await tell_best_score();
            }
        }
        // The sprites below 15 are left to the digits, the mark and the clouds.
        objects_.run(OBJECTS_FROM);
        move_clouds();
        follow_tempo();
        co_await delay(1);
    }
}

MovieScene SurfingGame::tell_best_score() {
    co_await sound_end();
    if (visitor_.with_companion) {
        co_await play_clip(beaten_ ? BEST_SCORE_CLIP : OTHER_CLIP);
    }
    if (beaten_) {
        sound.play_effect(Gen1Sfx::SFX_GET_ITEM2_4_2);
        write_tiles("texts", "hi_score", {6, 8}, COLUMNS);
        rider_.cheer();
    }
}

void SurfingGame::go_on(Part part, int frames) {
    part_ = part;
    // Set even when no frames are given, so no delay carries over from the part before.
    delay_ = frames;
}

bool SurfingGame::play_part() {
    constexpr int BETWEEN_LINES = 64, LAST_WAIT = 128;
    // These parts act at once and do not use the countdown below; EXHAUSTED counts delay_ by
    // itself in drift.
    switch (part_) {
        case Part::START:
            objects_.spawn(START_SIGN, {224, 72});
            music_follows_ = true;
            go_on(Part::RACE);
            return false;
        case Part::RACE:
            advance_race();
            return false;
        case Part::SAIL_BACK:
            if (!course_.sail_back()) {
                rider_.come_home();
                go_on(Part::DRAW_RESULTS);
            }
            scroll_x = byte(course_.scroll_x());
            return false;
        case Part::DRAW_RESULTS:
            draw_results();
            go_on(Part::TELL_STRENGTH, 32);
            return false;
        case Part::EXHAUSTED:
            drift();
            return false;
        case Part::LEAVE:
            over_ = pressed(Button::A);
            return false;
        default:
            break;
    }
    if (delay_ > 0) {
        --delay_;
        // COAST is the one part that works while it waits: the sea runs on for its 192 frames, and
        // only then does the way back begin.
        if (part_ == Part::COAST) {
            sway();
            course_.look_under_rider();
            course_.coast();
            scroll_x = byte(course_.scroll_x());
            tempo_ = USUAL_TEMPO;
        }
        return false;
    }
    switch (part_) {
        case Part::COAST:
            course_.begin_return();
            scroll_x = byte(course_.scroll_x());
            rider_.be_carried();
            ripples_ = false;
            go_on(Part::SAIL_BACK);
            return false;
        case Part::TELL_STRENGTH:
            write_line(0);
            go_on(Part::TELL_RADNESS, BETWEEN_LINES);
            return false;
        case Part::TELL_RADNESS:
            write_line(1);
            go_on(Part::TELL_TOTAL, BETWEEN_LINES);
            return false;
        case Part::TELL_TOTAL:
            write_line(2);
            go_on(Part::ADD_STRENGTH, BETWEEN_LINES);
            return false;
        case Part::ADD_STRENGTH:
            // The true result makes race wait one frame more, so a step takes two. At 99 points a
            // step, a strength of 6000 would need 61 steps.
            if (count_into_total(strength_)) {
                go_on(Part::ADD_RADNESS, BETWEEN_LINES);
            }
            return true;
        case Part::ADD_RADNESS:
            if (count_into_total(radness_)) {
                // Compared before best_score is raised, or no total could beat it. An equal total
                // does not count as beaten.
                beaten_ = total_ > visitor_.best_score;
                visitor_.best_score = std::max(total_, visitor_.best_score);
                go_on(Part::WAIT, LAST_WAIT);
            }
            return true;
        default:
            go_on(Part::LEAVE);
            return false;
    }
}

// The race

void SurfingGame::advance_race() {
    constexpr int COAST_FRAMES = 192, EXHAUSTED_FRAMES = 128, SIGN_HEIGHT = 128, SIGN_ANGLE = 48;
    // The beach is tested before the strength, so a rider who gets there with nothing left has
    // still arrived.
    if (course_.sections() >= SurfingCourse::SECTIONS) {
        music_follows_ = false;
        go_on(Part::COAST, COAST_FRAMES);
        return;
    }
    if (strength_ == 0) {
        // Takes effect when the rider is next in his riding state; a jump, landing or crash runs
        // to its end first.
        rider_.exhausted = true;
        music_follows_ = false;
        go_on(Part::EXHAUSTED, EXHAUSTED_FRAMES);
        const int sign = objects_.spawn(OH_NO, {CENTER, 136});
        // Without a sign the race ends all the same; just the caption is missing.
        if (sign != Gen1AnimatedObjects::NONE) {
            Object& caption = objects_.object(sign);
            caption.y_offset = caption.values[AMPLITUDE] = SIGN_HEIGHT;
            caption.values[ANGLE] = SIGN_ANGLE;
        }
        return;
    }
    rolled_ = random_.byte();
    sail();
    if (course_.come_forward(rider_.speed())) {
        // 24 sections at two pixels each bring the mark from x = 80 to 32.
        sprites[MARK].x = byte(sprites[MARK].x - 2);
    }
    --strength_;
    for (std::size_t i = 0; const int digit : digits_of(strength_)) {
        sprites[i++].tile = byte(ZERO_TILE + digit);
    }
}

void SurfingGame::sail() {
    sway();
    course_.look_under_rider();
    course_.sail(rolled_);
    scroll_x = byte(course_.scroll_x());
}

/// Nobody rides any more, but the sea goes on.
void SurfingGame::drift() {
    // rolled_ keeps its last value here, since only advance_race asks for a new byte.
    sail();
    tempo_ = USUAL_TEMPO;
    // play_part returns before its own countdown, so the delay is counted here. Until it is 0, A
    // is not asked about.
    if (delay_ > 0) {
        --delay_;
    } else {
        over_ = pressed(Button::A);
    }
}

/// A ring of lines; those above it stay.
void SurfingGame::sway() {
    constexpr int FIRST = 16, END = 145;
    std::rotate(ripple_.begin() + FIRST, ripple_.begin() + FIRST + 1, ripple_.begin() + END);
}

void SurfingGame::follow_tempo() {
    // One step for each 128 of speed: 64 gives 0, 320 gives 2 and 512 gives 4. A pace beyond the
    // list leaves the tempo as it was.
    const auto pace = static_cast<std::size_t>((rider_.speed() & 1023) * 2 >> 8);
    if (music_follows_ && pace < tempos_.size()) {
        tempo_ = tempos_[pace];
    }
}

void SurfingGame::move_clouds() {
    const int way = rider_.speed() + cloud_way_;
    // The low byte stays behind as a fraction of a pixel. At speed 64 the clouds move one pixel in
    // every fourth call, at 512 two pixels in each.
    cloud_way_ = way & 0xFF;
    for (int cloud = FIRST_CLOUD; cloud < CLOUDS_END; ++cloud) {
        std::uint8_t& x = sprites[static_cast<std::size_t>(cloud)].x;
        x = byte(x + (way >> 8));
    }
}

/// True once all points are counted. Whoever has many hears it.
bool SurfingGame::count_into_total(int& points) {
    constexpr int MOST_AT_ONCE = 99, TOTAL_ROW = 6;
    const int moved = std::min(points, MOST_AT_ONCE);
    points -= moved;
    // The points shrink by the full amount even when the total is capped, so the counting still
    // comes to an end.
    total_ = std::min(total_ + moved, SurfingRider::MOST_POINTS);
    if (moved == MOST_AT_ONCE) {
        sound.play_effect(Gen1Sfx::SFX_PRESS_AB);
    }
    write_number(TOTAL_ROW, total_);
    // Only a step below 99 reports the end: 198 points take three calls, of 99, 99 and 0.
    return moved < MOST_AT_ONCE;
}

// What moves by itself

void SurfingGame::move_object(Object& object) {
    constexpr int SLIDE = 4, TITLE_END = 192;
    switch (object.behaviour) {
        case RIDES:
            rider_.advance(object, board_read_ && held(Button::LEFT),
                           board_read_ && held(Button::RIGHT));
            break;
        case SLIDES:
            // The byte wraps: from 224, 30 steps of 4 lead past 252 and 0 to 88. A start that is
            // no multiple of 4 would miss the center and never stop.
            object.x = byte(object.x + (object.x == CENTER ? 0 : SLIDE));
            break;
        case BOUNCES: {
            if (object.values[AMPLITUDE] == 0) {
                break;
            }
            const int height = swing(object.values[ANGLE]++, object.values[AMPLITUDE]);
            // The amplitude has to be even: an odd one would go from 1 to 255 and never meet the 0
            // that ends the bouncing.
            object.values[AMPLITUDE] = byte(object.values[AMPLITUDE] - 2);
            // Both halves of the swing point upward: a height of 10 becomes 246, which is -10 as a
            // byte, and a height of 246 stays as it is.
            object.y_offset = byte(height < 128 ? -height : height);
            break;
        }
        case CROSSES_TITLE:
            // Moves in every second call. From x = 88 and a count of 0, it reaches 192 in call
            // 208, and call 210 ends the title.
            if (object.values[AMPLITUDE]++ % 2 == 0) {
                break;
            }
            if (object.x == TITLE_END) {
                title_over_ = true;
                object.live = 0;
            } else {
                ++object.x;
            }
            break;
        default:
            break;
    }
}

int SurfingGame::swing(int angle, int amplitude) const {
    return Wave(sine_).sine(angle, amplitude);
}

// Buttons and frames

void SurfingGame::press(Button button) {
    held_[static_cast<std::size_t>(button)] = tapped_[static_cast<std::size_t>(button)] = true;
}

void SurfingGame::release(Button button) {
    held_[static_cast<std::size_t>(button)] = false;
}

/// Since any button was last asked about.
bool SurfingGame::pressed(Button button) {
    const auto place = static_cast<std::size_t>(button);
    // The snapshot covers all buttons, so asking about SELECT also uses up a fresh hold of A. A
    // tap of A is still reported until end_frame clears it, even if the button was released within
    // the frame.
    const Buttons before = std::exchange(held_before_, held_);
    return tapped_[place] || (held_[place] && !before[place]);
}

void SurfingGame::after_arrival() {
    constexpr int LINES = 144;
    course_.arrive(lcd);
    board_pause_ = std::max(board_pause_ - 1, 0);
    lcd.line_scy.clear();
    if (ripples_) {
        lcd.line_scy.assign(ripple_.begin(), ripple_.begin() + LINES);
    }
    lcd.line_lag = 1;
}

} // namespace tavrel
