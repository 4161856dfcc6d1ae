#include "game/launcher/play/game_page.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "launcher_window.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

/// Remembers what was pressed.
struct Listener : Screen {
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
                const QPointF middle(row["x"].toReal() + row["width"].toReal() / 2,
                                     row["y"].toReal() + row["height"].toReal() / 2);
                EXPECT_GT(middle.y(), 844 / 2) << "below the picture";
                window.touch(QEventPoint::Pressed, middle);
                window.touch(QEventPoint::Released, middle);
            }
        }
        window.platform.picture = nullptr;
    }
    EXPECT_THAT(heard, ElementsAre(Button::A));
    options.touch_mode = Gen2Options::TOUCH_AUTO;
    window.input.apply_options();
}

} // namespace
} // namespace tavrel
