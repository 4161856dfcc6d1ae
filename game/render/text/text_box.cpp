/*
 * Prints a text page by page, driven by two calls: advance_frame() for time and advance() for the
 * player's press. show_text() lays out the pages, and start_page() encodes one and sets all
 * counters back. After that step() does one thing a frame: scroll, wait, run sounds and pauses,
 * reveal a letter, or let the arrow blink. The state is mostly a count of cells shown, from which
 * glyphs() works out what is to be seen. Every visible change goes through redraw(), which drops
 * the picture; layer() draws it anew when it is next asked.
 */
#include "game/render/text/text_box.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "game/core/handheld.h"
#include "game/core/services.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/core/wrapped.h"
#include "game/import/codecs/vell_palette.h"
#include "game/input/input_gate.h"
#include "game/options/options.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/raster.h"

namespace tavrel {

namespace {

constexpr int RASTER_MAP_WIDTH = 256;

int count_cells(const std::vector<Bytes>& lines, std::size_t first_lines) {
    // Asking for more lines than there are counts them all.
    return std::accumulate(
        lines.begin(),
        lines.begin() + static_cast<std::ptrdiff_t>(std::min(first_lines, lines.size())), 0,
        [](int sum, const Bytes& line) { return sum + static_cast<int>(line.size()); });
}

} // namespace

Gen2TextBox::Gen2TextBox(const Services& services, const GameData& data)
    : visible(false),
      sound_(&services.sound),
      input_(&services.input),
      log_(&services.log),
      font_(Gen2Font::from_data(&data, &services.log)) {
    take_settings(services.options);
    sound_requested.listen([sound = sound_, &data](const TextBeat& beat) {
        sound->play_text_sound(beat.id, beat.cry, &data);
    });
}

void Gen2TextBox::take_settings(const Gen2Options& options) {
    set_frame_style(options.textbox_frame);
    letter_frames = options.text_delay_frames();
}

void Gen2TextBox::set_frame_style(int style) {
    // A font without frames would give 0, and the style could not be counted round that; hence at
    // least 1.
    const int count = std::max(font_ ? font_->frame_count() : Gen2Options::FRAME_COUNT, 1);
    const int known = wrapped(style, count);
    if (frame_style_ != known) {
        frame_style_ = known;
        redraw();
    }
}

void Gen2TextBox::set_palette(Palette four_colors) {
    if (four_colors != palette_) {
        palette_ = std::move(four_colors);
        redraw();
    }
}

void Gen2TextBox::set_field_opacity(double opacity) {
    // Held within range before the comparison, so 1.5 on a box that is already at 1 changes
    // nothing.
    const double held = std::clamp(opacity, 0.0, 1.0);
    if (held != field_opacity_) {
        field_opacity_ = held;
        redraw();
    }
}

void Gen2TextBox::set_raster_scx(std::vector<int> offsets) {
    raster_scx_ = std::move(offsets);
    redraw();
}

void Gen2TextBox::show_text(std::string_view text, bool blink_cursor) {
    if (log_) {
        Gen2TextLayout::refuse_unfilled(text, *log_);
    }
    pages_ =
        Gen2TextLayout::lay_out_pages(text, text_columns(), text_rows(),
                                      font_ ? font_->lettering() : Lettering::SECOND_GENERATION);
    // Matters only if the owner wants no cursor: then a text that ends by waiting for a button
    // brings its own arrow and answering sound. prompted_ keeps this for advance(), so that
    // set_blink_cursor() can later change the arrow without touching the sound.
    waits_itself_ = !blink_cursor && Gen2TextLayout::waits_at_end(text);
    blink_cursor_ = prompted_ = blink_cursor || waits_itself_;
    start_page(0);
}

void Gen2TextBox::set_blink_cursor(bool blink) {
    if (blink_cursor_ != blink) {
        blink_cursor_ = blink;
        redraw();
    }
}

void Gen2TextBox::start_page(std::size_t page) {
    // A page past the end is shown as an empty one, as happens with a text that has no pages.
    const TextPage shown = page < pages_.size() ? pages_[page] : TextPage();
    page_ = page;
    scroll_page_ = 0;
    scroll_lines_.clear();
    lines_.clear();
    for (const std::string& line : shown.lines) {
        lines_.push_back(font_ ? font_->encode(line) : Gen2Text::encode(line));
    }
    cells_ = count_cells(lines_, lines_.size());
    // Lines carried over from the page before stand at once. With one carried line of 18 cells and
    // a new one of 10, shown_ starts at 18 and ten letters are left to appear.
    shown_ = letter_frames <= 0 || instant
                 ? cells_
                 : count_cells(lines_, static_cast<std::size_t>(shown.carried));
    letter_wait_ = blink_ = pause_frames_ = 0;
    beats_.assign(shown.beats.begin(), shown.beats.end());
    sound_hold_ = false;
    paragraph_frames_ = page > 0 && shown.enter == PageEntry::PAGE ? PARAGRAPH_FRAMES : 0;
    redraw();
    // Sounds and pauses at the very start begin in this same frame. After a paragraph's wait they
    // must not come early, so step() gets to them once the wait is over.
    if (paragraph_frames_ == 0) {
        beats_hold();
    }
}

void Gen2TextBox::advance_frame() {
    // Letters and scrolling redraw by themselves. The comparison catches what changes without
    // them: the arrow's blinking, and the end of a pause or a sound.
    const bool revealing = is_revealing();
    step();
    // A question opens with the end of its text, which may be a pause or a sound.
    if (cursor_visible() != cursor_drawn_ || is_revealing() != revealing) {
        redraw();
    }
}

void Gen2TextBox::step() {
    // The order is the rule: each branch holds up those below it, and only one runs in a frame.
    // The frame that counts a wait down to 0 therefore shows no letter yet.
    if (is_scrolling()) {
        advance_scroll();
    } else if (paragraph_frames_ > 0) {
        --paragraph_frames_;
    } else if (pause_frames_ > 0) {
        --pause_frames_;
    } else if (beats_hold()) {
        return;
    } else if (shown_ < cells_) {
        reveal();
        // Run right after the letter, so that a sound starts in the frame in which its place in
        // the text is reached.
        beats_hold();
    } else if (next_enters(PageEntry::SCROLL_NOWAIT)) {
        begin_scroll();
    } else if (!pages_.empty()) {
        // Runs from 0 to 31; the arrow shows during the first 16 of these frames.
        blink_ = (blink_ + 1) % (2 * CURSOR_BLINK_FRAMES);
    }
}

/// The letters that may appear before the next sound or pause.
int Gen2TextBox::reach() const {
    // A beat's place is a count of cells: one at 5 comes after the fifth letter.
    return beats_.empty() ? cells_ : std::min(beats_.front().at, cells_);
}

// With letter_frames at 2 the wait goes to 1 and nothing appears, then to 2 and the letter does:
// one letter in two frames. While hurried, one appears in every frame and the wait is left as it
// was.
void Gen2TextBox::reveal() {
    // A letter that has waited for a while keeps its lead over the hurry of a held button.
    if (!accelerating() && ++letter_wait_ < letter_frames) {
        return;
    }
    letter_wait_ = accelerating() ? letter_wait_ : 0;
    ++shown_;
    // The letter after a pause or sound starts with a full wait of its own.
    if (shown_ >= reach()) {
        letter_wait_ = 0;
    }
    redraw();
}

/// Plays the sounds and begins the pause that the text has come to; true while one of them keeps
/// the letters waiting.
bool Gen2TextBox::beats_hold() {
    while (true) {
        // A sound that is waited for holds everything behind it. Without a sound port nothing can
        // be waited for, and the text goes on.
        if (sound_hold_ && sound_ && sound_->still_waiting(sound_watch_)) {
            return true;
        }
        sound_hold_ = false;
        if (beats_.empty() || beats_.front().at > shown_) {
            return false;
        }
        // Copied and taken out before anybody is told: a listener that starts another text
        // replaces the whole queue, and a later removal would take a beat of the new text.
        const TextBeat beat = beats_.front();
        beats_.pop_front();
        if (!beat.pause) {
            // Set before the signal; the next turn of the loop then asks whether the sound still
            // plays. Sounds that need no waiting let further beats at the same place run in this
            // frame.
            sound_hold_ = beat.wait;
            sound_watch_ = {};
            sound_requested(beat);
        } else if (!accelerating()) {
            pause_frames_ = Gen2TextStream::PAUSE_FRAMES;
            return true;
        }
    }
}

void Gen2TextBox::begin_scroll() {
    // Never 0, since a page comes before it; so it also serves as the sign that a scroll is
    // running.
    scroll_page_ = page_ + 1;
    scroll_lines_ = std::move(lines_);
    // The lines stand one row higher from the first frame on.
    scroll_rows_ = 1;
    scroll_frames_ = 0;
    lines_.clear();
    beats_.clear();
    // Without cells no letter is due while the old lines move.
    cells_ = shown_ = 0;
    redraw();
}

void Gen2TextBox::advance_scroll() {
    // One row up for 5 frames, two rows for 5 more, then the new page starts, 10 frames in all.
    // Two rows are one line spacing, so the second line has come to the first one's place, where a
    // carried line of the new page is drawn.
    if (++scroll_frames_ < SCROLL_STEP_FRAMES) {
        return;
    }
    scroll_frames_ = 0;
    if (scroll_rows_ == SCROLL_STEPS) {
        start_page(scroll_page_);
    } else {
        ++scroll_rows_;
        redraw();
    }
}

bool Gen2TextBox::advance() {
    if (pages_.empty()) {
        return false;
    }
    if (is_revealing()) {
        return true;
    }
    // A press between pages makes the sound unless the next page comes by itself; on the last page
    // it does so only if the text was prompted.
    if (next_page() ? !next_enters(PageEntry::SCROLL_NOWAIT) : prompted_) {
        prompt_answered(Gen2Sfx::SFX_READ_TEXT_2);
    }
    if (next_enters(PageEntry::SCROLL)) {
        begin_scroll();
        return true;
    }
    if (next_page()) {
        start_page(page_ + 1);
        return true;
    }
    // The lines stay until another text comes or the owner hides the box.
    pages_.clear();
    page_ = 0;
    // With no cells left the box no longer counts as revealing, while lines_ and shown_ stay, so
    // glyphs() still gives the last page.
    cells_ = 0;
    redraw();
    // Told last, when the box is already empty, so that a listener may start the next text from
    // here.
    finished();
    return false;
}

void Gen2TextBox::finish() {
    // During a scroll the box has no cells of its own; the page that follows must be started
    // first, or there would be nothing to complete.
    if (is_scrolling()) {
        start_page(scroll_page_);
    }
    paragraph_frames_ = pause_frames_ = 0;
    shown_ = cells_;
    beats_.clear();
    sound_hold_ = false;
    redraw();
}

bool Gen2TextBox::is_revealing() const {
    // Beats that are still to run count too, so a press cannot skip a pause or sound behind the
    // last letter.
    return is_scrolling() || paragraph_frames_ > 0 || shown_ < cells_ || sound_hold_ ||
           pause_frames_ > 0 || !beats_.empty();
}

bool Gen2TextBox::accelerating() const {
    return accelerated || (input_ && input_->text_accelerating());
}

int Gen2TextBox::frames_left() const {
    int frames = paragraph_frames_ + pause_frames_;
    if (is_scrolling()) {
        // At the start of a scroll this is (2 - 1 + 1) * 5 - 0 = 10.
        frames += (SCROLL_STEPS - scroll_rows_ + 1) * SCROLL_STEP_FRAMES - scroll_frames_;
    } else if (shown_ < cells_) {
        const int letters = cells_ - shown_;
        // Ten letters at 2 frames each, with no wait behind them, give 1 + 20 = 21; hurried, 1 +
        // 10 = 11.
        frames +=
            1 + (accelerating() ? letters : letters * std::max(letter_frames, 1) - letter_wait_);
    }
    return frames;
}

std::vector<std::string> Gen2TextBox::text_lines() const {
    std::vector<std::string> lines;
    for (const TextPage& page : pages_) {
        lines.insert(lines.end(), page.lines.begin(), page.lines.end());
    }
    return lines;
}

std::vector<std::string> Gen2TextBox::page_lines() const {
    return page_ < pages_.size() ? pages_[page_].lines : std::vector<std::string>();
}

Rect Gen2TextBox::occupied_rect() const {
    return visible && font_ ? Rect{place_.x, place_.y, size_.width * TILE, size_.height * TILE}
                            : Rect();
}

/// Of the four shades.
Palette Gen2TextBox::ink_colors(const Palette& asked) const {
    constexpr int COUNT = VellPalette::COLORS_PER_PIC;
    // A palette counts only with exactly four colours: first the one asked for, then the box's
    // own, then black on white.
    Palette colors = asked.size() == COUNT      ? asked
                     : palette_.size() == COUNT ? palette_
                                                : Palette{WHITE, WHITE, BLACK, BLACK};
    // The opacity replaces the alpha of whichever palette was chosen; the two ink colours stay
    // solid, so text can be read on a clear field.
    colors[0].a = colors[1].a = static_cast<float>(field_opacity_);
    colors[2].a = colors[3].a = 1;
    return colors;
}

bool Gen2TextBox::cursor_visible() const {
    return !pages_.empty() && !is_revealing() && blink_ < CURSOR_BLINK_FRAMES &&
           !next_enters(PageEntry::SCROLL_NOWAIT) && CURSOR_COLUMN < size_.width &&
           size_.height > 0 && (blink_cursor_ || next_page());
}

std::vector<Gen2TextBox::Glyph> Gen2TextBox::glyphs() const {
    std::vector<Glyph> glyphs;
    const auto add_lines = [&glyphs](const std::vector<Line>& lines, int rows_up, int most) {
        // Lines stand on rows 2 and 4. Two rows up they are on 0 and 2, and the first is no longer
        // drawn. The limit runs on across lines, which makes letters appear in reading order.
        int row = TEXT_TOP - rows_up;
        for (const Line& line : lines) {
            int column = TEXT_LEFT;
            for (const int code : line) {
                // What scrolls past the frame's upper edge is gone.
                if (row >= 1 && most-- > 0) {
                    glyphs.push_back({{column, row}, code});
                }
                ++column;
            }
            row += LINE_SPACING;
        }
    };
    if (is_scrolling()) {
        add_lines(scroll_lines_, scroll_rows_, std::numeric_limits<int>::max());
    } else {
        add_lines(lines_, 0, shown_);
    }
    if (cursor_visible()) {
        // On the bottom row, which belongs to the frame; compose() draws the box first, so the
        // arrow replaces a piece of its edge.
        glyphs.push_back({{CURSOR_COLUMN, size_.height - 1}, CURSOR_CODE});
    }
    return glyphs;
}

void Gen2TextBox::compose(PixelBuffer& into, Point at) const {
    if (!font_ || size_.width <= 0 || size_.height <= 0) {
        return;
    }
    font_->draw_box(frame_style_, into, at, size_);
    for (const Glyph& glyph : glyphs()) {
        font_->draw_code(glyph.code, into,
                         {at.x + glyph.cell.x * TILE, at.y + glyph.cell.y * TILE});
    }
}

Layer Gen2TextBox::layer(const Palette& four_colors) const {
    Layer layer;
    const Rect area = occupied_rect();
    if (area.empty()) {
        return layer;
    }
    // Kept between calls until redraw() drops it or other colours are asked for. The place is not
    // part of the picture, so moving the box needs no new drawing.
    if (!picture_ || drawn_in_ != four_colors) {
        drawn_in_ = four_colors;
        PixelBuffer shades(area.width, area.height);
        compose(shades, {});
        picture_ =
            share(VellRaster::scroll(Gen2PicImage::from_indices(shades, ink_colors(four_colors)),
                                     raster_scx_, RASTER_MAP_WIDTH));
    }
    layer.picture = picture_;
    layer.x = place_.x;
    layer.y = place_.y;
    return layer;
}

void Gen2TextBox::redraw() {
    picture_ = nullptr;
    // Remembered for advance_frame(), which redraws when the arrow's state differs from this.
    cursor_drawn_ = cursor_visible();
    redrawn();
}

} // namespace tavrel
