#pragma once

#include <vector>

#include "game/core/picture.h"

namespace tavrel {

/// The fades, wipes and slides with which a new game begins, as a queue that is stepped once in
/// every handheld frame. It draws nothing: screens take the order of their colours and the column
/// of their picture from it.
///
///     fades.clear();
///     fades.push_fade_in_black();
///     fades.sync(); // the first picture shows the first step already
class Gen2IntroPresentation {
public:
    static constexpr int PLAIN_ORDER = 0xE4; ///< colours as they are; see fade_palette()
    static constexpr int HOME_COLUMN = 6, ASIDE_COLUMN = 13, GEN1_ASIDE_COLUMN = 12; ///< cells

    // Each adds to the end of the queue.

    void push_delay(int frames);
    void push_fade_out_black(); ///< in 32 frames, and back
    void push_fade_in_black();
    void push_fade_out_white(); ///< in 24 frames, and back; the same in both generations
    void push_fade_in_white();

    /// A creature's picture appears out of the dark, or behind a window that moves away.
    void push_fade_in_picture();
    void push_wipe_in_picture();

    /// The player's picture makes room for a menu, and comes back.
    void push_move_picture(bool aside);
    void push_gen1_move_picture(bool aside);

    /// First generation: a picture comes in from the right.
    void push_gen1_enter_picture();

    // Running. Order and column stay as the last step left them, also for the next queue.

    void clear();
    void sync();          ///< the values of a step that has not begun; no frame passes
    void advance_frame(); ///< nothing happens at the end
    bool finished() const { return step_ >= steps_.size(); }
    int frames_left() const;

    int order() const { return order_; }
    int column() const { return column_; }

    /// The left edge of the window in a frame of the wipe.
    static int wipe_edge(int frame);

private:
    static constexpr int KEEP = -1;
    struct Step {
        int order, column, frames;
    };
    void push_orders(std::initializer_list<int> orders, int frames);
    void push_columns(int from, int to, int frames);

    std::vector<Step> steps_;
    std::size_t step_ = 0;
    int frame_ = 0; ///< of the step
    int order_ = PLAIN_ORDER, column_ = HOME_COLUMN;
};

} // namespace tavrel
