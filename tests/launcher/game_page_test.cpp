/*
 * Checks that a finger on an on-screen button reaches the running game as that button, and that
 * the mouse pointer vanishes while it rests over a game. Touches pass from the window through its
 * input to an App whose screen is a Listener, while the pointer's rest is measured by the window's
 * ticks. The window is taken by reference, so the first test puts back the touch mode and the
 * picture it has set.
 */
#include "game/launcher/play/game_page.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "launcher_window.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

/// Remembers what was pressed.
struct Listener : Screen {
    // The list belongs to the test, because the App takes over the screen and the test keeps no
    // other hold on it.
    explicit Listener(std::vector<Button>& heard) : heard(heard) {}
    void advance_frame() override {}
    ScreenFrame frame(Size area) override { return {area.width, area.height}; }
    bool handle_button(Button button) override {
        heard.push_back(button);
        return true;
    }
    std::vector<Button>& heard;
};

TEST(GamePage, FingersPressTheButtonsBelowAGame) {
    LauncherWindow& window = LauncherWindow::open(390, 844);
    Gen2Options& options = window.settings.current();
    options.touch_mode = Gen2Options::TOUCH_ALWAYS;
    window.input.apply_options();
    DeferredCalls deferred;
    App app(deferred);
    std::vector<Button> heard;
    app.change_screen([&] { return std::make_unique<Listener>(heard); });
    const Connection buttons = window.input.lead_to(app);
    {
        GamePage page(app, window.input, options, window.platform, window.kit.display());
        window.platform.picture = [&](Size area) { return page.frame(area); };
        window.run();
        for (const QVariant& shape : page.shapes()) {
            const QVariantMap row = shape.toMap();
            if (row["label"] == "A") {
                // A shape gives its upper left corner and its size, so half the size is added to
                // reach the middle.
                const QPointF middle(row["x"].toReal() + row["width"].toReal() / 2,
                                     row["y"].toReal() + row["height"].toReal() / 2);
                EXPECT_GT(middle.y(), 844 / 2) << "below the picture";
                window.touch(QEventPoint::Pressed, middle);
                window.touch(QEventPoint::Released, middle);
            }
        }
        // The picture refers to page, so it has to go before page does at the end of this block.
        window.platform.picture = nullptr;
    }
    EXPECT_THAT(heard, ElementsAre(Button::A));
    options.touch_mode = Gen2Options::TOUCH_AUTO;
    window.input.apply_options();
}

TEST(GamePage, HidesAPointerThatRests) {
    // At 60 pictures a second this is about 2.17 seconds, and the 60 pictures used below are one
    // second.
    constexpr int OVER_TWO_SECONDS = 130; // pictures
    LauncherWindow& window = LauncherWindow::open();
    MainWindow& shown = window.platform.window();
    DeferredCalls deferred;
    App app(deferred);
    // Optional, so that the page can end while the window goes on ticking; the check in the tick
    // handler is needed for the same reason.
    std::optional<GamePage> game;
    game.emplace(app, window.input, window.settings.current(), window.platform,
                 window.kit.display());
    const Connection ticking = window.platform.ticked.connect([&](double seconds) {
        if (game) {
            game->advance(seconds);
        }
    });
    const auto shape_after = [&](int pictures) {
        window.run(pictures);
        return shown.cursor().shape();
    };
    const auto send = [&](QEvent::Type type) {
        QEvent event(type);
        QCoreApplication::sendEvent(&shown, &event);
    };
    // With the pointer outside the picture its rest does not count, however long it lasts.
    send(QEvent::Leave);
    EXPECT_EQ(shape_after(OVER_TWO_SECONDS), Qt::ArrowCursor) << "it rests on the title bar";
    window.move({200, 100});
    EXPECT_EQ(shape_after(60), Qt::ArrowCursor);
    EXPECT_EQ(shape_after(OVER_TWO_SECONDS), Qt::BlankCursor);
    window.move({100, 100});
    // No picture is run here: the movement itself must bring the pointer back, not the next tick.
    EXPECT_EQ(shape_after(0), Qt::ArrowCursor);
    EXPECT_EQ(shape_after(OVER_TWO_SECONDS), Qt::BlankCursor);
    send(QEvent::FocusOut);
    EXPECT_EQ(shape_after(0), Qt::ArrowCursor) << "the user turns to something else";
    EXPECT_EQ(shape_after(OVER_TWO_SECONDS), Qt::BlankCursor);
    // Losing the focus after the pointer has left must not start the count again.
    send(QEvent::Leave);
    send(QEvent::FocusOut);
    EXPECT_EQ(shape_after(OVER_TWO_SECONDS), Qt::ArrowCursor) << "there again";
    window.move({100, 100});
    EXPECT_EQ(shape_after(OVER_TWO_SECONDS), Qt::BlankCursor);
    game.reset();
    EXPECT_EQ(shape_after(0), Qt::ArrowCursor) << "the launcher is there again";
}

} // namespace
} // namespace tavrel
