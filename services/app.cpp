#include "services/app.h"

#include <utility>

namespace tavrel {

namespace {
constexpr int DEEPEST_END = 100; // a call that puts itself off for ever must not keep us
} // namespace

void App::change_screen(MakeScreen make) {
    next_ = std::move(make);
    if (!screen_ && !busy_) {
        open_next();
    }
}

void App::close() {
    busy_ = true; // whoever asks for another screen now comes too late
    deferred_.run();
    screen_.reset();
    // What goes now may put off the end of what it owned, and that again.
    for (int depth = 0; depth < DEEPEST_END && !deferred_.empty(); ++depth) {
        deferred_.run();
    }
    next_ = nullptr;
}

void App::tick(double seconds, double speed) {
    const int frames = clock_.tick(seconds, speed);
    const int screens = screens_opened_;
    // What the old screen still owed is not the new one's: that shows its first frame first.
    for (int i = 0; i < frames && screens_opened_ == screens; ++i) {
        run_frames(1);
    }
    if (screen_) {
        screen_->show_between(clock_.remainder());
    }
}

void App::run_frames(int count) {
    for (int i = 0; i < count; ++i) {
        if (screen_) {
            screen_->advance_frame();
        }
        deferred_.run();
        open_next();
    }
}

void App::open_next() {
    // A new screen may ask for the next one while it is made.
    busy_ = true;
    while (next_) {
        const MakeScreen make = std::exchange(next_, nullptr);
        screen_.reset();
        screen_ = make();
        ++screens_opened_;
        screen_changed();
    }
    busy_ = false;
}

ScreenFrame App::frame(Size area) const {
    return screen_ ? screen_->frame(area) : ScreenFrame{area.width, area.height};
}

} // namespace tavrel
