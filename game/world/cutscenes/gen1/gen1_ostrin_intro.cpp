/*
 * Plays the third edition's introduction as a row of shots on the hardware of the movie that owns
 * it. play() loads the tiles and then awaits the shots in order until left_ is set. Most shots
 * draw a new picture in cut() and let time go by in wait_passes(). A pass runs the animated
 * objects, waits and asks whether the player wants to leave; that answer in left_ ends every loop.
 * Wavy lines and cloud tiles are only noted by the shots, and after_arrival() brings them to the
 * hardware.
 */
#include "game/world/cutscenes/gen1/gen1_ostrin_intro.h"

#include <algorithm>
#include <numeric>

#include "game/data/reading.h"
#include "game/world/cutscenes/gen1/gen1_opening.h"

namespace tavrel {

namespace {

constexpr int MUSIC = 220;
constexpr int NORMAL = 228, FIRST_RUN_OBJECTS = 0xC4, SCENE_OBJECTS = 0xE0;
// Counted in passes, except for LAST_FRAMES. A pass of the surfing shot lasts two frames, so its
// 88 take 176.
constexpr int SHOT = 128, FIRST_SHOT = 130, SURFING = 88, FLICKERING = 40, LAST_FRAMES = 64;
// Where the runners appear and where move() brings objects to a halt.
constexpr Point MIDDLE{88, 88};

// Kinds of objects
constexpr int RUNS_FIRST = 1, RUNS_SECOND = 2, RUNS_THIRD = 3, SURFS = 5, RISES = 6, JUMPS = 7,
              SPEED_BAR = 8, COMES_CLOSE = 9, BOLT = 10;

// Sprite slots that get the second palette after each run of the objects.
constexpr int SURFING_SPRITES[] = {8, 14, 16, 18, 19};
constexpr int RISING_SPRITES[] = {18, 19, 20, 25, 26, 28};

constexpr int CLOUD_TILE = 352, CLOUD_TILES = 4;
constexpr int SHEET_COLUMNS = 16;

} // namespace

// The order matters beyond the story: flash() goes on with the picture and objects of
// come_close(), and the two shots after it with the object that flash() spawned.
const Gen1OstrinIntro::Shot Gen1OstrinIntro::SHOTS[] = {
    &Gen1OstrinIntro::run_first,     &Gen1OstrinIntro::fly_by,    &Gen1OstrinIntro::run_second,
    &Gen1OstrinIntro::surf,          &Gen1OstrinIntro::run_third, &Gen1OstrinIntro::rise,
    &Gen1OstrinIntro::come_close,    &Gen1OstrinIntro::flash,     &Gen1OstrinIntro::flicker,
    &Gen1OstrinIntro::fade_and_hold,
};

Gen1OstrinIntro::Gen1OstrinIntro(Gen1Opening& movie)
    : movie_(movie),
      tables_(record_of(movie.tables_, "ostrin")),
      sine_(Gen1AnimatedObjects::sine_of(tables_)),
      wave_(sine_),
      objects_(tables_, movie.sprites) {
    // The hook captures this, so the object must stay at its address while objects_ is in use.
    objects_.behaviour = [this](Gen1AnimatedObjects::Object& object) { move(object); };
}

Bytes Gen1OstrinIntro::bytes_of(std::string_view key) const {
    return byte_list_of(tables_, key);
}

MovieScene Gen1OstrinIntro::play() {
    co_await load();
    // The first look at the buttons comes after loading, so the player cannot leave before the
    // tiles are in.
    left_ = movie_.asked_to_leave();
    for (const Shot shot : SHOTS) {
        if (left_) {
            break;
        }
        co_await (this->*shot)();
    }
    // Reached after the last shot as well as after leaving early: the picture ends white and the
    // lines stand still, whichever shot was running.
    movie_.set_palettes(0, 0, 0);
    lines_move_ = false;
}

MovieScene Gen1OstrinIntro::load() {
    movie_.scroll_x = movie_.scroll_y = 0;
    movie_.cells = CellMap(1);
    movie_.cells.fill({0, 4, CellMap::COLUMNS, 10}, 0);
    movie_.transfer = true;
    movie_.transfer_to = Gen1Opening::MAP_0;
    co_await movie_.cells_shown();
    // From here on the shots write straight into map 0. With transfer left on, the cells would
    // overwrite their pictures.
    movie_.transfer = false;
    co_await movie_.copy_tiles("ostrin_intro_gfx_2", 0, 0, 255);
    co_await movie_.copy_tiles("ostrin_intro_gfx_1", 256, 0, 128);
    movie_.set_colors("generic");
    movie_.sound.play_music(MUSIC);
    co_await movie_.delay(1);
}

// The time of the shots.

/// Objects move and are drawn; then the player may leave.
MovieScene Gen1OstrinIntro::pass(int frames) {
    // The order counts: the objects are drawn first, then the palette bit is added, because a run
    // may write the attributes anew, and only then does the frame pass in which the sprites
    // arrive.
    objects_.writes_attributes = !surfing_;
    objects_.run();
    for (const int slot : second_palette_) {
        movie_.sprites[static_cast<std::size_t>(slot)].attributes |= 1;
    }
    co_await movie_.delay(frames);
    left_ = movie_.asked_to_leave();
}

MovieScene Gen1OstrinIntro::wait_passes(int timer, std::function<void()> work) {
    // A timer of 130 counts from 129 to 0, which makes 130 passes. The count is a member so that
    // the work of a shot can read it; the work is held by value and so lives as long as this
    // coroutine.
    for (timer_ = timer - 1; timer_ >= 0 && !left_; --timer_) {
        if (work) {
            work();
        }
        co_await pass(surfing_ ? 2 : 1);
    }
}

/// The pass in which the object of the shot goes.
MovieScene Gen1OstrinIntro::end_shot(bool object_goes) {
    if (!left_) {
        // Shots whose objects are still needed by the next one pass false.
        if (object_goes) {
            objects_.remove(current_);
        }
        co_await pass();
    }
}

/// A white moment, then a new picture.
MovieScene Gen1OstrinIntro::cut(std::string_view colors, int dark_frames,
                                std::function<void()> draw) {
    // White first, then the hardware goes off and the shot draws directly. lines_move_ is cleared
    // before draw() because surf() sets it in there. The palettes come back last, when colours,
    // scrolling and window are in place, so no half-made picture is seen.
    movie_.set_palettes(0, 0, 0);
    co_await movie_.delay(2);
    movie_.lcd.lcdc &= ~Gen1Lcd::LCDC_ON;
    lines_move_ = false;
    draw();
    co_await movie_.delay(dark_frames);
    movie_.set_colors(std::string(colors));
    movie_.lcd.lcdc = Gen1Lcd::LCDC_DEFAULT;
    co_await movie_.delay(1);
    movie_.scroll_x = movie_.scroll_y = 0;
    movie_.window_y = Gen1Opening::WINDOW_OFF;
    movie_.set_palettes(NORMAL, NORMAL, SCENE_OBJECTS);
    co_await pass();
}

// The shots.

MovieScene Gen1OstrinIntro::run_first() {
    // Needs no cut, since load() has left the bars on the screen.
    spawn(RUNS_FIRST, MIDDLE);
    movie_.scroll_x = movie_.scroll_y = 0;
    movie_.window_y = Gen1Opening::WINDOW_OFF;
    movie_.set_palettes(NORMAL, NORMAL, FIRST_RUN_OBJECTS);
    co_await pass();
    co_await wait_passes(FIRST_SHOT);
    co_await end_shot();
}

MovieScene Gen1OstrinIntro::fly_by() {
    // Column 20 is the first one to the right of the screen, so the picture is hidden until
    // scrolling brings it in.
    static constexpr Point PICTURE{20, 6};
    constexpr int SIDE = 6, FIRST_TILE = 144, SCROLLED = 104, STEP = 4;
    co_await cut("beach", 6, [this] {
        movie_.lcd.fill_map(0, 0);
        draw_picture(PICTURE, {SIDE, SIDE}, FIRST_TILE);
        movie_.lcd.fill_attributes(0, PICTURE, SIDE, SIDE, 1);
        for (const Bytes& bar : byte_lists_of(list_of(tables_, "speed_bars"))) {
            // Entries without exactly three bytes are skipped. The third is the speed that move()
            // adds to x, and it may be stored only if the object was really spawned.
            if (bar.size() == 3) {
                spawn(SPEED_BAR, {bar[0], bar[1]});
                if (current_ != Gen1AnimatedObjects::NONE) {
                    objects_.object(current_).values[0] = bar[2];
                }
            }
        }
    });
    co_await wait_passes(SHOT, [this] {
        // Stops after 104 / 4 = 26 passes. The test is for equality, so the distance must stay a
        // multiple of the step.
        if (movie_.scroll_x != SCROLLED) {
            movie_.scroll_x = static_cast<std::uint8_t>(movie_.scroll_x + STEP);
        }
    });
    objects_.remove_all();
    co_await end_shot();
}

MovieScene Gen1OstrinIntro::run_second() {
    co_await cut("generic", 5, [this] {
        // Takes back the attributes that fly_by() gave to the same cells.
        movie_.lcd.fill_attributes(0, {20, 6}, 6, 6, 0);
        draw_bars();
        spawn(RUNS_SECOND, MIDDLE);
    });
    co_await wait_passes(SHOT);
    co_await end_shot();
}

MovieScene Gen1OstrinIntro::surf() {
    constexpr int FOAM = 32, SEA = 16, SCROLL = 2;
    co_await cut("beach", 6, [this] {
        const std::vector<int> sine = numbers_of(tables_, "sine");
        // Repeats the sine table over all lines. With an empty table the loop does not run, which
        // also avoids a division by zero.
        for (std::size_t line = 0; line < sea_.size() && !sine.empty(); ++line) {
            sea_[line] = static_cast<std::uint8_t>(sine[line % sine.size()]);
        }
        lines_move_ = true;
        fill_rows(0, 3, 0);
        Bytes foam(Gen1Lcd::MAP_SIDE);
        for (std::size_t column = 0; column < foam.size(); ++column) {
            foam[column] = static_cast<std::uint8_t>(FOAM + column % 2);
        }
        movie_.lcd.write_map(0, {0, 3}, Gen1Lcd::MAP_SIDE, 1, foam);
        fill_rows(4, 24, SEA);
        spawn(SURFS, {248, 64});
        // From now on a pass takes two frames and the objects leave the attributes alone.
        surfing_ = true;
        second_palette_ = SURFING_SPRITES;
    });
    co_await wait_passes(SURFING, [this] {
        movie_.scroll_x = static_cast<std::uint8_t>(movie_.scroll_x + SCROLL);
        // The wave moves on by one line with each pass; the flag tells after_arrival() to fetch
        // it.
        std::rotate(sea_.begin(), sea_.begin() + 1, sea_.end());
        lines_changed_ = true;
    });
    // Cleared even when the player leaves, and before end_shot(), so that its pass writes
    // attributes again.
    surfing_ = false;
    second_palette_ = {};
    co_await end_shot();
}

MovieScene Gen1OstrinIntro::run_third() {
    co_await cut("generic", 5, [this] {
        draw_bars();
        spawn(RUNS_THIRD, MIDDLE);
    });
    co_await wait_passes(SHOT);
    co_await end_shot();
}

MovieScene Gen1OstrinIntro::rise() {
    static constexpr Point GROUND[] = {{0, 8}, {12, 4}, {3, 7}};
    constexpr int SKY = 2, SKY_ROWS = 8;
    co_await cut("beach", 6, [this] {
        movie_.lcd.fill_map(0, 0);
        fill_rows(0, SKY_ROWS, SKY);
        const List& maps = list_of(tables_, "tilemaps");
        // Maps and places are paired, and the shorter list decides how many are drawn.
        for (std::size_t i = 0; i < std::min(maps.size(), std::size(GROUND)); ++i) {
            const Record& map = as_record(maps[i]);
            movie_.lcd.write_map(0, GROUND[i], small_int_of(map, "columns"),
                                 small_int_of(map, "rows"), byte_list_of(map, "ids"));
        }
        spawn(RISES, {88, 152});
        second_palette_ = RISING_SPRITES;
    });
    co_await wait_passes(SHOT, [this] {
        if (timer_ % 8 == 0) {
            // Changes the clouds every eight passes: timer 120 has the bit 8 set and gives tile 4,
            // timer 112 does not and gives tile 0.
            clouds_ = (timer_ & 8) != 0 ? CLOUD_TILES : 0;
        }
    });
    second_palette_ = {};
    co_await end_shot();
}

MovieScene Gen1OstrinIntro::come_close() {
    co_await cut("generic", 5, [this] {
        draw_bars();
        draw_picture({5, 6}, {12, 8}, 4);
        for (const auto& [cell, tile] :
             {std::pair(Point{4, 6}, 3), {Point{4, 7}, 116}, {Point{5, 13}, 0}}) {
            movie_.lcd.write_map(0, cell, 1, 1, Bytes{static_cast<std::uint8_t>(tile)});
        }
        spawn(COMES_CLOSE, {88, 96});
    });
    co_await wait_passes(SHOT);
    // The bolt joins the object that came close, and both stay for flash().
    spawn(BOLT, {88, 104});
    co_await end_shot(false);
}

MovieScene Gen1OstrinIntro::flash() {
    for (const int order : bytes_of("pal_flash")) {
        // The last palette loses its lower four bits, so its two lowest colours become shade 0:
        // 0xE4 would give 0xE0.
        movie_.set_palettes(order, order, order & 0xF0);
        co_await pass();
        if (left_) {
            co_return;
        }
    }
    // The hardware stays on here, so the bars come back through the cells in three frames. No pass
    // runs meanwhile, hence the sprites are cleared by hand.
    objects_.remove_all();
    movie_.clear_sprites();
    movie_.cells = CellMap(1);
    movie_.cells.fill({0, 4, CellMap::COLUMNS, 10}, 0);
    movie_.transfer = true;
    movie_.transfer_to = Gen1Opening::MAP_0;
    co_await movie_.cells_shown();
    movie_.transfer = false;
    movie_.lcd.bgp = movie_.lcd.obp0 = NORMAL;
    spawn(JUMPS, MIDDLE);
    co_await pass();
}

MovieScene Gen1OstrinIntro::flicker() {
    co_await wait_passes(FLICKERING, [this] {
        // Happens at timers 36, 32 and so on to 0, ten times in all, so an uninterrupted flicker
        // ends on the palettes it began with. The background flips only its lowest colour, 0xE4 to
        // 0xE7, the objects all four, 0xE4 to 0x1B.
        if (timer_ % 4 == 0) {
            movie_.lcd.bgp ^= 3;
            movie_.lcd.obp0 ^= 0xFF;
        }
    });
}

MovieScene Gen1OstrinIntro::fade_and_hold() {
    movie_.lcd.bgp = movie_.lcd.obp0 = NORMAL;
    for (const int order : bytes_of("pal_fade")) {
        movie_.lcd.bgp = movie_.lcd.obp0 = order;
        co_await pass();
        if (left_) {
            co_return;
        }
    }
    co_await pass();
    if (!left_) {
        // These frames run in one piece: the buttons are not looked at until the pass after them.
        co_await movie_.delay(LAST_FRAMES);
        co_await pass();
    }
}

// What is drawn, and what moves.

void Gen1OstrinIntro::fill_rows(int first, int count, int tile) {
    // Rows are filled over the whole width of the map, so scrolling sideways never shows an edge.
    const Bytes ids(static_cast<std::size_t>(count * Gen1Lcd::MAP_SIDE),
                    static_cast<std::uint8_t>(tile));
    movie_.lcd.write_map(0, {0, first}, Gen1Lcd::MAP_SIDE, count, ids);
}

void Gen1OstrinIntro::draw_bars() {
    fill_rows(0, 4, 1);
    fill_rows(4, 10, 0);
    fill_rows(14, 4, 1);
}

/// A picture from a sheet that is sixteen tiles wide.
void Gen1OstrinIntro::draw_picture(Point at, Size size, int first_tile) {
    for (int row = 0; row < size.height; ++row) {
        Bytes ids(static_cast<std::size_t>(size.width));
        // Each row starts sixteen tiles after the last: from tile 144, the second row begins at
        // 160. The ids are bytes, so the picture must end by tile 255.
        std::iota(ids.begin(), ids.end(),
                  static_cast<std::uint8_t>(first_tile + SHEET_COLUMNS * row));
        movie_.lcd.write_map(0, {at.x, at.y + row}, size.width, 1, ids);
    }
}

void Gen1OstrinIntro::spawn(int kind, Point at) {
    // Only the latest object is remembered, so end_shot() can remove just that one; a shot with
    // several uses remove_all().
    current_ = objects_.spawn(kind, at);
}

void Gen1OstrinIntro::move(Gen1AnimatedObjects::Object& object) const {
    enum { FROM_RIGHT = 2, FROM_LEFT, FROM_BELOW, PASSES };
    constexpr int BOB = 8;
    switch (object.behaviour) {
        case FROM_RIGHT:
            // Steps of 4 hit x = 88 only from a start that differs by a multiple of 4; from 248 it
            // takes 40 passes. Any other start would wrap around for ever.
            object.x = static_cast<std::uint8_t>(object.x - (object.x != MIDDLE.x ? 4 : 0));
            break;
        case FROM_LEFT:
            object.x = static_cast<std::uint8_t>(object.x + (object.x != MIDDLE.x ? 4 : 0));
            if (object.x != MIDDLE.x) {
                object.y = static_cast<std::uint8_t>(object.x + 1);
            }
            break;
        case FROM_BELOW:
            // Climbs by 2 until y is 88, which takes 32 passes from 152. Then values[0] becomes 1
            // for good and the object bobs, with values[1] as the phase.
            if (object.values[0] == 0 && object.y != MIDDLE.y) {
                object.y = static_cast<std::uint8_t>(object.y - 2);
                break;
            }
            object.values[0] = 1;
            object.y_offset = wave_.sine(object.values[1]++, BOB);
            break;
        case PASSES:
            object.x = static_cast<std::uint8_t>(object.x + object.values[0]);
            break;
    }
}

void Gen1OstrinIntro::after_arrival() {
    constexpr int FIRST_LINE = 16, MOVING_LINES = 112;
    if (std::exchange(lines_changed_, false)) {
        std::copy_n(sea_.begin() + FIRST_LINE, MOVING_LINES, lines_.begin() + FIRST_LINE);
    }
    // A value of -1 means that nothing is waiting, so a change of clouds is loaded once.
    if (clouds_ >= 0) {
        movie_.lcd.load_tiles(CLOUD_TILE, movie_.sheet("ostrin_intro_clouds"), clouds_,
                              CLOUD_TILES);
        clouds_ = -1;
    }
    // Built anew in each frame, so the offsets vanish by themselves as soon as a shot stops moving
    // its lines.
    movie_.lcd.line_scy.clear();
    movie_.lcd.line_lag = lines_move_ ? 1 : 0;
    if (lines_move_) {
        movie_.lcd.line_scy.assign(lines_.begin(), lines_.begin() + Gen1Lcd::HEIGHT);
    }
}

} // namespace tavrel
