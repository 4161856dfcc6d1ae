/*
 * Drives App and its queue of deferred calls with screens that note when they are made, run and
 * destroyed, and compares the notes with the expected order. A change of screen asked for during a
 * frame waits until the frame is over and the deferred calls have run. Closing runs the deferred
 * calls too. The last test checks how LogFile names its files and when its lines reach the disk.
 */
#include "services/app.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/files.h"
#include "game/core/files/folders.h"
#include "services/log_file.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Notes what happens to it and can ask for its successor from inside a callback.
class NotedScreen : public Screen {
public:
    NotedScreen(std::string name, std::vector<std::string>& notes, std::function<void()> on_frame)
        : name_(std::move(name)), notes_(notes), on_frame_(std::move(on_frame)) {
        notes_.push_back(name_ + " made");
    }
    ~NotedScreen() override { notes_.push_back(name_ + " gone"); }
    void advance_frame() override {
        notes_.push_back(name_ + " frame");
        if (on_frame_) {
            on_frame_();
        }
        notes_.push_back(name_ + " frame done");
    }
    ScreenFrame frame(Size area) override { return {area.width, area.height}; }

private:
    std::string name_;
    std::vector<std::string>& notes_;
    std::function<void()> on_frame_;
};

TEST(App, ReplacesTheScreenWhenTheFrameHasEnded) {
    // Declared before the app, so that a screen destroyed along with the app can still write its
    // last note.
    std::vector<std::string> notes;
    DeferredCalls deferred;
    App app(deferred);
    const auto screen = [&](std::string name, std::function<void()> on_frame = {}) {
        // The name and the callback are copied because the factory may run after this call has
        // returned.
        return [&, name, on_frame] { return std::make_unique<NotedScreen>(name, notes, on_frame); };
    };
    app.change_screen(screen("first", [&] {
        deferred.later([&] { notes.push_back("put off"); });
        // The next request replaces this one before its factory has run, so "never made" is not
        // among the notes.
        app.change_screen(screen("never"));
        app.change_screen(screen("second"));
    }));
    app.run_frames(2);
    EXPECT_THAT(
        notes, ElementsAre("first made", "first frame", "first frame done", "put off", "first gone",
                           "second made", "second frame", "second frame done"));
}

TEST(App, ClosesWithWhatWasPutOffWhileTheScreenStood) {
    std::vector<std::string> notes;
    DeferredCalls deferred;
    App app(deferred);
    const auto open = [&] {
        app.change_screen([&] { return std::make_unique<NotedScreen>("screen", notes, nullptr); });
    };
    open();
    deferred.later([&] {
        notes.push_back("put off");
        // A screen asked for during closing is not made: the notes hold a single "screen made".
        open();
    });
    app.close();
    EXPECT_THAT(notes, ElementsAre("screen made", "put off", "screen gone"));
    EXPECT_EQ(app.screen(), nullptr);
}

TEST(App, LeavesNothingPutOffWhenItCloses) {
    DeferredCalls deferred;
    App app(deferred);
    int ended = 0;
    // A std::function, since the lambda has to call itself by name. end(5) puts off end(4) and so
    // on down to end(0), six calls in all, and one close() has to run the whole chain.
    std::function<void(int)> end = [&](int owned) {
        ++ended;
        if (owned > 0) {
            deferred.later([&, owned] { end(owned - 1); });
        }
    };
    deferred.later([&] { end(5); });
    app.close();
    EXPECT_EQ(ended, 6);
    EXPECT_TRUE(deferred.empty());
}

TEST(LogFile, KeepsEveryRunApartAndEveryLineAtOnce) {
    const TemporaryFolder home;
    const FixedClock clock(1'000'000'000); // 2001-09-09, 01:46:40
    Log log;
    const LogFile first(log, home.path() / "logs", clock);
    log.warning("save", "Slot 3 was refused");
    EXPECT_EQ(first.path().filename(), "2001-09-09T01-46-40.log");
    // Read while the log file is still open, so the line cannot have waited for the closing.
    EXPECT_EQ(read_text_file(first.path()), "01:46:40 warning [save] Slot 3 was refused\n");

    const LogFile second(log, home.path() / "logs", clock);
    EXPECT_EQ(second.path().filename(), "2001-09-09T01-46-40-2.log");

    // first.path() is a file, so no folder can be made beneath it.
    const LogFile nowhere(log, first.path() / "logs", clock);
    EXPECT_TRUE(nowhere.path().empty());
}

} // namespace
} // namespace tavrel
