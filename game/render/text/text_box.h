#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/handheld.h"
#include "game/core/screen_frame.h"
#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/data/text/text_layout.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;
class Gen2Options;
class InputGate;
struct Services;

/// Prints cartridge text as the handheld does: letter by letter in a framed box, lines that scroll
/// up, pauses, sounds at their place in the text, and an arrow that blinks while it waits.
///
/// The owner steps it once in every handheld frame and gives it the presses of the continue button.
/// A screen shows its layer(); a page that draws everything itself composes it into its own buffer
/// and listens to `redrawn`.
class Gen2TextBox {
public:
    static constexpr int STANDARD_COLUMNS = 20, STANDARD_ROWS = 6, STANDARD_TOP = 12; // cells
    static constexpr int TEXT_LEFT = 1, TEXT_TOP = 2, LINE_SPACING = 2;
    static constexpr int CURSOR_CODE = 238, CURSOR_COLUMN = 18, CURSOR_BLINK_FRAMES = 16;
    static constexpr int SCROLL_STEPS = 2, SCROLL_STEP_FRAMES = 5;
    static constexpr int PARAGRAPH_FRAMES = 20;

    /// A box without font, settings and sound: it counts and answers, but shows nothing.
    Gen2TextBox() = default;

    /// The cartridge's font and sounds, and the user's frame and speed. All of it must outlive the
    /// box, which is hidden at first.
    Gen2TextBox(const Services& services, const GameData& data);

    // How it behaves.

    bool visible = true;
    int letter_frames = 2;    ///< for each letter, one while A or B is held; 0: whole pages at once
    bool instant = false;     ///< the same, whatever the speed
    bool accelerated = false; ///< as if A were always held

    /// Frame and speed as the user has them now.
    void take_settings(const Gen2Options& options);

    // How it looks.

    void set_place(Point corner) { place_ = corner; } ///< in pixels; at first the screen's bottom
    void set_frame_style(int style);                  ///< counted round the font's frames
    void set_palette(Palette four_colors);            ///< anything else restores black on white
    const Palette& palette() const { return palette_; }
    void set_field_opacity(double opacity); ///< of the two lighter shades

    /// Shifts each line of the picture, on a map of 256 columns.
    void set_raster_scx(std::vector<int> offsets);

    /// Starts a text. Without the cursor its last page waits without an arrow, and the answer makes
    /// no sound, unless the text itself ends by waiting for a button.
    void show_text(std::string_view text, bool blink_cursor = true);
    void set_blink_cursor(bool blink); ///< the arrow alone

    /// One handheld frame.
    void advance_frame();

    /// A press of the continue button. False if the box is empty, or now is: the last page has been
    /// read. While letters appear the press is taken and nothing happens.
    bool advance();

    /// Shows the rest of the page at once. Its sounds are left out.
    void finish();

    bool is_revealing() const;
    bool has_pages_left() const { return page_ + 1 < pages_.size(); }
    bool has_text_left() const {
        return is_revealing() || has_pages_left() || (waits_itself_ && !pages_.empty());
    }
    bool is_scrolling() const { return scroll_page_ > 0; }

    /// Frames until the page stands, not counting waits for sounds.
    int frames_left() const;

    std::vector<std::string> text_lines() const; ///< of all pages
    std::vector<std::string> page_lines() const;
    int text_columns() const { return size_.width - 2; }
    int text_rows() const { return (size_.height - 1 - TEXT_TOP) / LINE_SPACING + 1; }

    /// What it covers of the screen; empty while it is hidden or has no font.
    Rect occupied_rect() const;

    bool cursor_visible() const;

    struct Glyph {
        Point cell; ///< within the box
        int code;
        bool operator==(const Glyph&) const = default;
    };
    std::vector<Glyph> glyphs() const;

    /// Draws the box into a page of shades.
    void compose(PixelBuffer& into, Point at) const;

    /// The box on its place; a layer without a picture while it is hidden or has no font. Four
    /// colours take the place of its own: so it fades with what it belongs to.
    Layer layer(const Palette& four_colors = {}) const;

    Signal<> finished;                       ///< the last page has been read
    Signal<int> prompt_answered;             ///< a press was answered by this sound effect
    Signal<const TextBeat&> sound_requested; ///< the text has come to a sound
    Signal<> redrawn;                        ///< it looks different now

private:
    using Line = Bytes; // of character codes

    void step();
    void start_page(std::size_t page);
    bool beats_hold();
    void reveal();
    void begin_scroll();
    void advance_scroll();
    void redraw();
    bool accelerating() const;
    Palette ink_colors(const Palette& asked) const;
    int reach() const;
    const TextPage* next_page() const { return has_pages_left() ? &pages_[page_ + 1] : nullptr; }
    bool next_enters(PageEntry entry) const { return next_page() && next_page()->enter == entry; }

    SoundPort* sound_ = nullptr;
    const InputGate* input_ = nullptr;
    Log* log_ = nullptr;

    std::shared_ptr<const Gen2Font> font_;
    Size size_{STANDARD_COLUMNS, STANDARD_ROWS};
    Point place_{0, STANDARD_TOP* TILE};
    int frame_style_ = 0;
    Palette palette_;
    double field_opacity_ = 1;
    std::vector<int> raster_scx_;
    mutable SharedPicture picture_; ///< null: to be drawn when somebody looks
    mutable Palette drawn_in_;      ///< what layer() was asked for then

    std::vector<TextPage> pages_;
    std::size_t page_ = 0;
    std::vector<Line> lines_; ///< of the page
    int cells_ = 0;           ///< of the page
    int shown_ = 0;           ///< cells
    int letter_wait_ = 0;     ///< frames that the next letter has waited
    int paragraph_frames_ = 0, pause_frames_ = 0;
    std::deque<TextBeat> beats_; ///< of the page, not yet run
    bool sound_hold_ = false;
    SoundWatch sound_watch_;

    std::vector<Line> scroll_lines_;
    std::size_t scroll_page_ = 0; ///< the page that follows; 0 while nothing scrolls
    int scroll_rows_ = 0, scroll_frames_ = 0;

    int blink_ = 0; ///< frames into the arrow's period
    bool cursor_drawn_ = false;
    bool blink_cursor_ = true, prompted_ = true;
    bool waits_itself_ = false; ///< the text wants a press that its owner does not ask for
};

} // namespace tavrel
