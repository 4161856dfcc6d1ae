/*
 * Runs the title picture of three editions and decides what follows it. One edition begins with an
 * entrance in which the picture slides together; the others go straight to the timer, under a
 * flapping bird with its trail. The timer scene loads the countdown, and the main scene lowers it
 * until a button combination or its end sets the answer. The countdown also paces the trails, so
 * it has to be updated before fly() runs. view() and line_offsets() read this state and change
 * nothing.
 */
#include "game/world/cutscenes/title_scene.h"

#include <algorithm>
#include <initializer_list>

#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr FigureFrame BELVAN_BIRD[] = {{0, 10}, {1, 9}, {2, 10}, {3, 10}, {2, 9}, {4, 10}};
constexpr FigureFrame CORRITH_BIRD[] = {{1, 3}, {0, 7}, {1, 7}, {2, 7}, {2, 7},
                                        {3, 7}, {3, 7}, {2, 7}, {1, 3}};
constexpr FigureFrame BELVAN_TRAIL[] = {{0, 1}, {1, 1}}, CORRITH_TRAIL[] = {{0, 32}};
// Indexed by belvan_, so false must come first. An edition that is neither Quenloe nor Belvan gets
// the Corrith bird.
constexpr Frameset BIRDS[] = {{CORRITH_BIRD, Frameset::End::RESTART},
                              {BELVAN_BIRD, Frameset::End::RESTART}};
constexpr Frameset TRAILS[] = {{CORRITH_TRAIL}, {BELVAN_TRAIL, Frameset::End::RESTART}};

/// Where the Belvan bird leaves sparkles, by its picture and a bit of the countdown.
constexpr Point NOWHERE{-1, -1};
constexpr Point BELVAN_SPAWNS[][2] = {{{92, 80}, NOWHERE},    {{92, 104}, {92, 88}},
                                      {{92, 104}, {92, 120}}, {{92, 136}, {92, 120}},
                                      {NOWHERE, {92, 120}},   {NOWHERE, {92, 88}}};

constexpr int BELVAN_COUNTDOWN = 84 * 60 + 16, COUNTDOWN = 73 * 60 + 36;
constexpr int ENTRANCE_SCROLL = 112, ENTRANCE_STEP = 4, ENTRANCE_LINES = 80, LINES = 144;
constexpr int EMBLEM_START = 222, EMBLEM_END = 22, EMBLEM_ROWS = 5, EMBLEM_COLUMNS = 6;
constexpr int NOTICE_OFF = 144, NOTICE_LINE = 136;
constexpr int HALDRITH_BASES[] = {128, 136, 0, 8}, HALDRITH_FIRST_TILE = 128;
constexpr Rect HALDRITH{6, 12, 8, 6}; ///< in cells
constexpr Point BIRD{88, 96}, CORRITH_SPAWN{88, 124};
constexpr int MOST_TRAILS = 9, TRAIL_END = 164;
constexpr int CLOUD_FIRST_LINE = 95, CLOUD_LINES = 40;
constexpr int BYTE = 0xFF;

bool all_held(std::span<const Button> held, std::initializer_list<Button> wanted) {
    return std::ranges::all_of(wanted,
                               [&](Button button) { return std::ranges::count(held, button) > 0; });
}

} // namespace

Gen2TitleScene::Gen2TitleScene(std::string_view edition, Wave wave)
    : quenloe_(edition == RomRegistry::QUENLOE),
      belvan_(edition == RomRegistry::BELVAN),
      wave_(wave),
      scene_(quenloe_ ? Scene::ENTRANCE : Scene::TIMER),
      scroll_x_(quenloe_ ? ENTRANCE_SCROLL : 0),
      emblem_y_(EMBLEM_START) {}

void Gen2TitleScene::advance_frame(std::span<const Button> held) {
    if (finished()) {
        return;
    }
    ++frame_;
    // The Belvan clouds move one pixel in eight frames, the Corrith clouds one in each.
    if (!quenloe_ && (!belvan_ || frame_ % 8 == 0)) {
        --clouds_;
    }
    if (scene_ == Scene::ENTRANCE) {
        enter();
    } else if (scene_ == Scene::TIMER) {
        countdown_ = belvan_ ? BELVAN_COUNTDOWN : COUNTDOWN;
        scene_ = Scene::MAIN;
    } else {
        count_down(held);
    }
    if (!quenloe_) {
        fly();
    } else if (const int running = haldrith_frame_++; running % 8 == 0) {
        haldrith_base_ = static_cast<std::uint8_t>(HALDRITH_BASES[running / 8 % 4]);
    }
}

// Both motions take 28 frames: 112 falls to 0 by fours, and the emblem goes from 222 over the wrap
// at 256 to 22 by twos. The 29th call moves on to the timer.
void Gen2TitleScene::enter() {
    if (scroll_x_ == 0) {
        scene_ = Scene::TIMER;
        return;
    }
    scroll_x_ = std::max(scroll_x_ - ENTRANCE_STEP, 0);
    if (emblem_y_ != EMBLEM_END) {
        emblem_y_ = static_cast<std::uint8_t>(emblem_y_ + 2);
    }
}

// Other held buttons do not spoil a combination. The three-button ones are tested first, so they
// win when START or A is down as well.
void Gen2TitleScene::count_down(std::span<const Button> held) {
    if (countdown_ <= 0) {
        answer_ = Answer::RESTART;
        return;
    }
    --countdown_;
    if (all_held(held, {Button::UP, Button::B, Button::SELECT})) {
        answer_ = Answer::DELETE_SAVE_DATA;
    } else if (all_held(held, {Button::DOWN, Button::B, Button::SELECT})) {
        answer_ = Answer::RESET_CLOCK;
    } else if (all_held(held, {Button::START}) || all_held(held, {Button::A})) {
        answer_ = Answer::MAIN_MENU;
    }
}

void Gen2TitleScene::fly() {
    bird_angle_ = static_cast<std::uint8_t>(bird_angle_ + (belvan_ ? 1 : -1));
    bird_.advance(BIRDS[belvan_]);
    // Trails move before a new one is added, so that one stays fresh until the next frame, and
    // view() leaves it out until then. The bird must have advanced already, as its frame picks the
    // spawn point.
    move_trails();
    spawn_trail();
}

void Gen2TitleScene::move_trails() {
    std::erase_if(trails_, [](const Trail& trail) { return trail.dead; });
    for (Trail& trail : trails_) {
        if (trail.fresh) {
            trail.fresh = false;
            if (belvan_) {
                // Spreads neighbours over four starting angles: 0, 16, 32 and 48. Number 6 gives 2
                // << 4 = 32.
                trail.angle = static_cast<std::uint8_t>((trail.number & 3) << 4);
            }
        }
        if (!belvan_) {
            // Changes every 16 counts and sets both the pace and the width of the wave: 0 turns by
            // 7 with a swing of 3, and 3 turns by 10 with a swing of 6.
            const int swing = countdown_ >> 4 & 3;
            trail.angle = static_cast<std::uint8_t>(trail.angle + swing + 7);
            trail.lift = wave_.sine(trail.angle, swing + 3);
        }
        if (trail.at.x >= TRAIL_END) {
            trail.dead = true; // it is seen once more
        } else {
            trail.at.x += 4;
            if (belvan_) {
                trail.at.y = (trail.at.y + 1) & BYTE;
                trail.angle = static_cast<std::uint8_t>(trail.angle + 3);
                trail.lift = wave_.sine(trail.angle, 2);
            }
        }
        trail.place.advance(TRAILS[belvan_]);
    }
}

void Gen2TitleScene::spawn_trail() {
    // Trails marked dead are still in the list until the next frame, but they do not count against
    // the limit.
    if (countdown_ % 4 != 0 || std::ranges::count(trails_, false, &Trail::dead) >= MOST_TRAILS) {
        return;
    }
    // The table needs a row for each of the bird's six frames. As the countdown is a multiple of 4
    // here, its bit 2 alternates the column: 5056 takes the first, 5052 the second.
    const Point at = belvan_ ? BELVAN_SPAWNS[bird_.frame][countdown_ & 4 ? 1 : 0] : CORRITH_SPAWN;
    if (at == NOWHERE) {
        return;
    }
    if (++trail_number_ == 0) {
        trail_number_ = 1;
    }
    trails_.push_back({.at = at, .number = trail_number_});
}

std::vector<int> Gen2TitleScene::line_offsets() const {
    std::vector<int> offsets;
    if (!quenloe_) {
        offsets.assign(CLOUD_FIRST_LINE + CLOUD_LINES, 0);
        std::fill_n(offsets.begin() + CLOUD_FIRST_LINE, CLOUD_LINES, clouds_);
    } else if (scene_ == Scene::ENTRANCE && scroll_x_ != 0) {
        offsets.assign(LINES, 0);
        // Even lines come from one side and odd lines from the other. The offset runs one step
        // ahead of the scroll, so a scroll of 4 already gives 0.
        for (int line = 0; line < ENTRANCE_LINES; ++line) {
            const int offset = scroll_x_ - ENTRANCE_STEP;
            offsets[static_cast<std::size_t>(line)] = line % 2 == 0 ? offset : -offset;
        }
    }
    return offsets;
}

TitleView Gen2TitleScene::view() const {
    using Sprite = TitleView::Sprite;
    TitleView view{.line_offsets = line_offsets(), .scroll_x = scroll_x_};
    if (!quenloe_) {
        for (const Trail& trail : trails_) {
            if (!trail.fresh) {
                view.sprites.push_back({.kind = Sprite::TRAIL,
                                        .at = {trail.at.x, (trail.at.y + trail.lift) & BYTE},
                                        .tile = trail.place.shown.figure,
                                        .palette = 1});
            }
        }
        const int lift = wave_.sine(bird_angle_, belvan_ ? 2 : 8);
        view.sprites.push_back({.kind = Sprite::BIRD,
                                .at = {BIRD.x, (BIRD.y + lift) & BYTE},
                                .tile = bird_.shown.figure});
        return view;
    }
    view.scroll_y = 8;
    view.window_y = scene_ == Scene::ENTRANCE ? NOTICE_OFF : NOTICE_LINE;
    // Each sprite is two tiles high, hence the row step of 16 and the even tile numbers. Number 7
    // stands at x 72 in the second row with tile 14.
    for (int i = 0; i < EMBLEM_ROWS * EMBLEM_COLUMNS; ++i) {
        view.sprites.push_back(
            {.kind = Sprite::EMBLEM,
             .at = {64 + 8 * (i % EMBLEM_COLUMNS), (emblem_y_ + 16 * (i / EMBLEM_COLUMNS)) & BYTE},
             .tile = 2 * i,
             .behind = true});
    }
    // Turns the base into an offset from tile 128: bases 128, 136, 0 and 8 give 0, 8, 128 and 136.
    // Tiles lie 16 to a row, so two pictures, each 8 wide, sit side by side.
    const int first = (haldrith_base_ - HALDRITH_FIRST_TILE) & BYTE;
    for (int row = 0; row < HALDRITH.height; ++row) {
        for (int column = 0; column < HALDRITH.width; ++column) {
            view.haldrith.push_back(
                {{HALDRITH.x + column, HALDRITH.y + row}, first + 16 * row + column});
        }
    }
    return view;
}

} // namespace tavrel
