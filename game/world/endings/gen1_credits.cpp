/*
 * Plays the first generation's credits as a chain of phases, each with a count of frames in left_.
 * When the count runs out, advance_frame starts the next phase, and next_screen reads the script
 * up to the command that ends a screen. That command, kept in command_, decides on the fade, the
 * length of the wait and whether a creature slides by. What is seen lies in view_, which the
 * phases change step by step.
 */
#include "game/world/endings/gen1_credits.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/render/page/cells/cartridge_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int OPEN_FRAMES = 100, LEAD_FRAMES = 128, BEFORE_SLIDE_FRAMES = 9;
constexpr int FADE_STEP_FRAMES = 5, SLIDE_STEP = 8, LAST_FRAMES = 600;
constexpr int FADE_ORDERS[] = {0xC0, 0xD0, 0xE0, 0xF0}, FADES = std::size(FADE_ORDERS);
// Equal to the first order of the fade, so a fade begins with just what stood there before.
constexpr int BANDS_ALONE = FADE_ORDERS[0], SHAPES = 0xFC;
constexpr int OSTRIN_WAITS_LONGER = 12;

constexpr Rect MIDDLE = CreditsPage::GEN1_MIDDLE;
// The bands lie wholly outside MIDDLE, so clearing the middle for a new screen leaves them
// standing.
constexpr Rect BANDS[] = {{0, 0, CellMap::COLUMNS, MIDDLE.y},
                          {0, MIDDLE.y + MIDDLE.height, CellMap::COLUMNS, 4}};

/// Six letters of two cells each.
constexpr int THE_END[2][12] = {{96, 127, 98, 127, 100, 127, 127, 100, 127, 102, 127, 104},
                                {97, 127, 99, 127, 101, 127, 127, 101, 127, 103, 127, 105}};

int wait_after(int command) {
    switch (command) {
        case Gen1Layout::CREDITS_TEXT_FADE_MON:
            return 90;
        case Gen1Layout::CREDITS_TEXT_MON:
            return 110;
        case Gen1Layout::CREDITS_TEXT_FADE:
            return 120;
        default:
            return 140;
    }
}

} // namespace

Gen1Credits::Gen1Credits(const GameData& data)
    : cinema_(data.cinema()),
      lettering_(Lettering::of(data)),
      ostrin_(data.id() == RomRegistry::OSTRIN),
      script_(cinema_.credits_script(), Gen1Layout::CREDITS_THE_END),
      mons_(cinema_.credits_mons()),
      left_(OPEN_FRAMES) {}

void Gen1Credits::go_to(Phase phase, int frames) {
    phase_ = phase;
    left_ = frames;
}

// True on the last frame of the opening: after 99 of the 100 frames left_ is 1, and the bands and
// the music wait there for the sound.
bool Gen1Credits::holds_for_sound() const {
    return !ostrin_ && phase_ == Phase::OPEN && left_ <= 1;
}

bool Gen1Credits::may_finish(std::span<const Button> held) const {
    // The last page must have stood its 600 frames. A button held down since earlier counts as
    // well as a new press.
    return phase_ == Phase::DONE && left_ == 0 &&
           (std::ranges::count(held, Button::A) > 0 || std::ranges::count(held, Button::B) > 0);
}

Credits::Cue Gen1Credits::advance_frame(std::span<const Button> /*held*/) {
    // The slide counts its own frames and may start the next screen itself, so it must not reach
    // the countdown below, which would take a frame from the new phase.
    if (phase_ == Phase::SLIDE) {
        slide();
        return Cue::NONE;
    }
    if (phase_ == Phase::FADE) {
        // Of 20 frames each order gets five: left_ 20 to 16 gives step 0, 15 to 11 step 1, and 5
        // to 1 step 3.
        const int step = (FADES * FADE_STEP_FRAMES - left_) / FADE_STEP_FRAMES;
        view_.order = FADE_ORDERS[std::min(step, FADES - 1)];
    }
    // Stops at 0, since DONE goes on being called and may_finish waits for exactly 0.
    left_ = std::max(left_ - 1, 0);
    if (left_ > 0) {
        return Cue::NONE;
    }
    switch (phase_) {
        case Phase::OPEN:
            open_bands();
            return Cue::MUSIC;
        case Phase::LEAD:
            next_screen();
            break;
        case Phase::FADE:
            if (command_ == Gen1Layout::CREDITS_THE_END) {
                go_to(Phase::DONE, LAST_FRAMES);
            } else {
                start_wait();
            }
            break;
        case Phase::WAIT:
            if (command_ == Gen1Layout::CREDITS_TEXT_FADE_MON ||
                command_ == Gen1Layout::CREDITS_TEXT_MON) {
                go_to(Phase::BEFORE_SLIDE, BEFORE_SLIDE_FRAMES);
            } else {
                next_screen();
            }
            break;
        case Phase::BEFORE_SLIDE:
            start_slide();
            break;
        case Phase::BEFORE_END:
            write_the_end();
            break;
        case Phase::SLIDE:
        case Phase::DONE:
            break;
    }
    return Cue::NONE;
}

void Gen1Credits::open_bands() {
    for (const Rect& band : BANDS) {
        view_.map.fill(band, CreditsPage::BLACK_CELL);
    }
    view_.order = BANDS_ALONE;
    go_to(Phase::LEAD, LEAD_FRAMES);
}

void Gen1Credits::next_screen() {
    using namespace Gen1Layout;
    constexpr Point NOTICE{2, 7};
    view_.map.fill(MIDDLE, CellMap::BLANK);
    for (int line = 0;;) {
        const int command = script_.next();
        if (command == CREDITS_COPYRIGHT) {
            view_.sheet = CreditsView::Sheet::COPYRIGHT;
            for (Point cell = NOTICE; const Bytes& row : cinema_.credits_copyright_rows()) {
                view_.map.put(cell, row);
                cell.y += CREDITS_LINE_ROWS;
            }
        } else if (command == CREDITS_THE_END) {
            go_to(Phase::BEFORE_END, ostrin_ ? 24 : 16);
            return;
        } else if (command > CREDITS_COPYRIGHT) {
            command_ = command;
            if (command == CREDITS_TEXT_FADE || command == CREDITS_TEXT_FADE_MON) {
                go_to(Phase::FADE, FADES * FADE_STEP_FRAMES);
            } else {
                // Without a fade view_.order isn't touched, so the text appears at once in the
                // order that is already set.
                start_wait();
            }
            return;
        } else {
            // The first line goes to row 6, the second to row 8, the third to row 10.
            const int row = CREDITS_FIRST_ROW + CREDITS_LINE_ROWS * line++;
            put_cartridge_text(view_.map, {cinema_.credits_string_column(command), row},
                               cinema_.credits_string(command), lettering_, CREDITS_LINE_ROWS);
        }
    }
}

void Gen1Credits::start_wait() {
    go_to(Phase::WAIT, wait_after(command_) + (ostrin_ ? OSTRIN_WAITS_LONGER : 0));
}

void Gen1Credits::start_slide() {
    // When the list is used up the slide still runs its full length, with mon 0, the value that
    // also stands between slides.
    view_.mon = next_mon_ < mons_.size() ? mons_[next_mon_++] : 0;
    view_.order = SHAPES;
    go_to(Phase::SLIDE, ostrin_ ? 28 : 27);
}

void Gen1Credits::slide() {
    view_.scroll += SLIDE_STEP;
    // With 27 frames the scroll reaches 216 and is set back in the same call, so 208 is the last
    // value shown.
    if (--left_ == 0) {
        view_.mon = view_.scroll = 0;
        view_.order = BANDS_ALONE;
        next_screen();
    }
}

void Gen1Credits::write_the_end() {
    constexpr Point CORNER{4, 8};
    view_.map.fill(MIDDLE, CellMap::BLANK);
    view_.sheet = CreditsView::Sheet::THE_END;
    for (int row = 0; row < 2; ++row) {
        for (int column = 0; column < 12; ++column) {
            view_.map.set({CORNER.x + column, CORNER.y + row}, THE_END[row][column]);
        }
    }
    // Set only here, after the pause, so that the end of the coming fade leads to DONE and not to
    // another wait.
    command_ = Gen1Layout::CREDITS_THE_END;
    go_to(Phase::FADE, FADES * FADE_STEP_FRAMES);
}

} // namespace tavrel
