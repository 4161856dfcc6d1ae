/*
 * Drives the shared test platform through its real window and event loop: what is drawn, how keys,
 * fingers and focus travel through the input chain, how windows change their size and state, and
 * what the desktop, image and dialog services answer. Tests set `platform.picture` to supply
 * frames, attach to stages of platform.input() to watch events, and use run_pictures() or
 * wait_until() to let time pass. As all of them use one platform, a test has to take back a
 * callback that refers to its own variables before it ends.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QGuiApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QQmlComponent>
#include <QScreen>
#include <QTest>
#include <clocale>

#include "platform/main_window.h"
#include "platform/screen_fit.h"
#include "test_platform.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

constexpr Pixel RED{255, 0, 0, 255}, GREEN{0, 255, 0, 255}, BLUE{0, 0, 255, 255};

/// The largest difference of any channel.
int difference(const Picture& a, const Picture& b) {
    if (a.size() != b.size()) {
        // More than two channels can ever differ, so pictures of unlike size fail whatever the
        // tolerance.
        return 256;
    }
    int most = 0;
    for (std::size_t i = 0; i < a.pixels.size(); ++i) {
        const Pixel p = a.pixels[i], q = b.pixels[i];
        // Alpha is not compared.
        most = std::max({most, std::abs(p.r - q.r), std::abs(p.g - q.g), std::abs(p.b - q.b)});
    }
    return most;
}

QWindow* window_titled(const QString& title) {
    const QWindowList windows = QGuiApplication::topLevelWindows();
    const auto found =
        std::ranges::find_if(windows, [&](QWindow* window) { return window->title() == title; });
    return found == windows.end() ? nullptr : *found;
}

TEST(Window, ShowsAFrameAsFlattenComposesIt) {
    Platform& platform = test_platform();
    // Rows follow each other in `pixels`, four to a row: index 1 is column 1 of row 0, index 6
    // column 2 of row 1, and index 11 the last corner.
    Picture dots(4, 3, RED);
    dots.pixels[1] = GREEN;
    dots.pixels[6] = Pixel{};
    dots.pixels[11] = BLUE;
    const SharedPicture picture = share(dots);
    const auto compose = [&](Size area) {
        ScreenFrame frame{area.width, area.height, {40, 50, 60, 255}};
        // Covers a half-covered background, scaling, a clipped picture, one at half opacity and
        // one that begins outside the area at the left and the top.
        frame.layers = {
            Layer::solid({0.2F, 0.4F, 0.6F, 1}, {10, 10, 200, 100}),
            {.picture = picture, .x = 30, .y = 20, .scale = 16},
            {.picture = picture, .x = 120, .y = 20, .scale = 16, .clip = {136, 0, 40, 60}},
            {.picture = picture, .x = 30, .y = 90, .scale = 8, .opacity = 0.5},
            {.picture = picture, .x = -9, .y = -9, .scale = 8},
        };
        return frame;
    };
    platform.picture = compose;
    platform.run_pictures(3);
    const Picture seen = platform.snapshot();
    // The same function feeds the window and flatten(), for the same size. A difference of 2
    // leaves room for rounding when colours are blended.
    EXPECT_LE(difference(seen, flatten(compose(seen.size()))), 2);

    // A small frame is enlarged by a whole factor, in the middle.
    platform.picture = [&](Size) {
        ScreenFrame frame{4, 3, BLUE};
        frame.layers = {{.picture = picture}};
        return frame;
    };
    platform.run_pictures(3);
    const Picture large = platform.snapshot();
    const Size size = large.size();
    // A window of 1280 by 720 would give min(320, 240) = 240, with 160 free at the left and
    // nothing above.
    const int factor = std::min(size.width / 4, size.height / 3);
    const int left = (size.width - 4 * factor) / 2, top = (size.height - 3 * factor) / 2;
    // Column 1 begins exactly here, and one pixel to the left must still be red: the enlarged edge
    // is sharp and nothing is blended.
    EXPECT_EQ(large.at(left + factor, top), GREEN);
    EXPECT_EQ(large.at(left + factor - 1, top), RED);
    // The last pixel of column 2 in row 1, where the picture is transparent and the frame's
    // background shows.
    EXPECT_EQ(large.at(left + 3 * factor - 1, top + 2 * factor - 1), BLUE) << "the clear pixel";
    // The callback refers to `picture`, which goes away with this test, while the platform lives
    // on.
    platform.picture = nullptr;
}

TEST(Window, OpensNoLargerThanTheFreeArea) {
    test_platform();
    QWindow window;
    // Only the width exceeds the screen, so the height must come through unchanged.
    window.resize(5000, 100);
    new ScreenFit(window);
    window.setFlag(Qt::FramelessWindowHint);
    window.show(); // Wayland shows it so before it fills the screen
    ASSERT_TRUE(wait_until([&] { return window.isExposed(); }));
    window.showFullScreen();
    window.setFlag(Qt::FramelessWindowHint, false);
    window.showNormal();
    window.resize(5000, 100); // the display of this test forgets what a window was before
    ASSERT_TRUE(wait_until([&] { return window.width() < 5000; }));
    // The frame counts too: window and borders together fill the free width.
    EXPECT_EQ(window.frameGeometry().width(), window.screen()->availableSize().width());
    EXPECT_EQ(window.height(), 100);
    // The fitting happens once. A later size beyond the screen is left alone.
    window.resize(6000, 100);
    QCoreApplication::processEvents();
    EXPECT_EQ(window.width(), 6000) << "the user may make it as large as he likes";
}

TEST(Window, LeavesRoomForPanelsThatNobodyTellsOf) {
    constexpr int HANDHELD = 144;
    const struct {
        QSize screen;
        QMargins frame; // as Qt draws it; none where the system does
        int times;      // as large as the handheld is the game
    } SCREENS[] = {
        {{1280, 800}, {3, 30, 3, 3}, 5}, {{1280, 800}, {}, 5},           {{1366, 768}, {}, 4},
        {{1024, 600}, {3, 30, 3, 3}, 3}, {{640, 360}, {0, 90, 0, 0}, 1},
    };
    for (const auto& row : SCREENS) {
        const QSize room = ScreenFit::room(row.screen, row.frame, false);
        // Whole multiples show whether enough was kept back: 768 rows would hold 144 five times,
        // but 4 are expected, so at least 49 rows have to stay free. On the screen of 800 without
        // a frame at most 80 may, or the fifth would be lost.
        EXPECT_EQ(room.height() / HANDHELD, row.times) << row.screen.height();
        EXPECT_LE(room.height() + row.frame.top() + row.frame.bottom(), row.screen.height());
        // With the last argument true, nothing but the frame is taken off.
        EXPECT_EQ(ScreenFit::room(row.screen, row.frame, true), row.screen.shrunkBy(row.frame));
    }
}

TEST(Platform, LeavesNumbersLettersAndSortingAsTheyAreEverywhere) {
    test_platform();
    for (const int category : {LC_NUMERIC, LC_COLLATE}) {
        // With a null pointer setlocale() only tells the current setting and changes nothing.
        EXPECT_STREQ(std::setlocale(category, nullptr), "C");
    }
    EXPECT_STREQ(std::setlocale(LC_CTYPE, nullptr), "C.UTF-8") << "messages keep their umlauts";
    std::setlocale(LC_CTYPE, "C"); // as Qt does on Wayland, to the letters of whoever types
    // The most bytes that one character may take. More than 1 means that multibyte text still
    // works after the change above.
    EXPECT_GT(MB_CUR_MAX, 1U);
    std::setlocale(LC_CTYPE, "C.UTF-8");
}

/// Presses and releases a key as the window system would.
void tap(Platform& platform, int linux_code, Qt::Key key, const char* text) {
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        // Window systems with XKB number keys 8 above the Linux codes, so A, 30 on Linux, arrives
        // as 38.
        QKeyEvent event(type, key, Qt::NoModifier, static_cast<quint32>(linux_code + 8), 0, 0,
                        text);
        // Delivered at once, without the event queue, so its effects can be checked right after
        // tap() returns.
        QCoreApplication::sendEvent(&platform.window(), &event);
    }
}

TEST(Window, LeadsKeysToTheRuntimeThenTheFocusedFieldThenTheScreen) {
    Platform& platform = test_platform();
    platform.run_pictures(1);
    QQmlComponent component(&platform.pages());
    component.setData("import QtQuick\nTextInput { focus: true }", QUrl());
    const std::unique_ptr<QObject> made(component.create());
    auto* const field = qobject_cast<QQuickItem*>(made.get());
    ASSERT_TRUE(field) << component.errorString().toStdString();
    // This only places the field in the window; `made` still owns it and removes it at the end of
    // the test.
    field->setParentItem(platform.window().contentItem());
    platform.window().requestActivate();
    // An item gets the active focus only in an active window, so the test waits before it asks for
    // it.
    ASSERT_TRUE(wait_until([&] { return platform.window().isActive(); }));
    field->forceActiveFocus();

    std::vector<int> held_back{keys::S}, reached_screen;
    const Connection runtime =
        platform.input().attach(InputStage::RUNTIME, [&](const InputEvent& event) {
            // True keeps an event from the stages after this one, here for S alone.
            return std::find(held_back.begin(), held_back.end(), event.code) != held_back.end();
        });
    const Connection screen =
        platform.input().attach(InputStage::SCREEN, [&](const InputEvent& event) {
            if (event.pressed) {
                reached_screen.push_back(event.code);
            }
            return true;
        });
    constexpr int LINUX_A = 30, LINUX_S = 31, LINUX_F5 = 63;
    tap(platform, LINUX_A, Qt::Key_Q, "q"); // a French keyboard
    tap(platform, LINUX_S, Qt::Key_S, "s");
    tap(platform, LINUX_F5, Qt::Key_F5, "");
    // The q was typed and got no further than the field, the s was held back before it, and F5,
    // for which the field has no use, went on to the screen.
    EXPECT_EQ(field->property("text").toString(), "q");
    EXPECT_THAT(reached_screen, ElementsAre(keys::F5));

    // An injected press is no event of Qt's: the field must not see one a second time.
    const Connection repeating =
        platform.input().attach(InputStage::RUNTIME, [&](const InputEvent& event) {
            // The action dispatched here comes through this same handler. It is not a key, so the
            // condition also ends the recursion.
            if (event.kind == InputKind::KEY && event.pressed) {
                platform.input().dispatch(InputEvent::of_action("gen2_a", true));
            }
            return false;
        });
    tap(platform, LINUX_A, Qt::Key_Q, "q");
    EXPECT_EQ(field->property("text").toString(), "qq");
    // The 0 is the code of the action, which passed the field by; the key itself stayed in the
    // field.
    EXPECT_THAT(reached_screen, ElementsAre(keys::F5, 0));
}

TEST(Window, LetsGoWhatIsHeldWhenAnotherWindowTakesTheFocus) {
    Platform& platform = test_platform();
    std::vector<InputEvent> seen;
    const Connection screen = platform.input().attach(
        InputStage::SCREEN, [&](const InputEvent& event) { return seen.push_back(event), true; });
    // It carries no scan code, so the key has to be known by Qt's own name for it.
    QKeyEvent press(QEvent::KeyPress, Qt::Key_F5, Qt::NoModifier);
    QCoreApplication::sendEvent(&platform.window(), &press);
    QFocusEvent away(QEvent::FocusOut);
    QCoreApplication::sendEvent(&platform.window(), &away);
    InputEvent lost = InputEvent::key(keys::F5, false);
    // The release that the user never made is marked as lost, which the comparison below takes
    // into account.
    lost.lost = true;
    EXPECT_THAT(seen, ElementsAre(InputEvent::key(keys::F5, true), lost));
}

TEST(Window, LeadsFingersToThePageBelowThemOrElseToTheScreen) {
    Platform& platform = test_platform();
    platform.run_pictures(1);
    QQmlComponent component(&platform.pages());
    component.setData(
        "import QtQuick\n"
        "MouseArea { property int presses; width: 50; height: 50; onPressed: ++presses }",
        QUrl());
    const std::unique_ptr<QObject> made(component.create());
    auto* const button = qobject_cast<QQuickItem*>(made.get());
    ASSERT_TRUE(button) << component.errorString().toStdString();
    button->setParentItem(platform.window().contentItem());

    std::vector<int> fingers;
    const Connection screen =
        platform.input().attach(InputStage::SCREEN, [&](const InputEvent& event) {
            if (event.kind == InputKind::TOUCH && event.pressed) {
                fingers.push_back(event.code);
            }
            // The screen only looks on and takes nothing.
            return false;
        });
    QPointingDevice* const device = QTest::createTouchDevice();
    // The area is 50 wide: fingers at 200 and 210 miss it, those at 20 and 30 are both on it.
    for (const int x : {200, 20}) {
        // The sequence is sent when the temporary object ends with its statement, so press and
        // release reach the window as separate events.
        QTest::touchEvent(&platform.window(), device).press(0, {x, 20}).press(1, {x + 10, 20});
        QTest::touchEvent(&platform.window(), device).release(0, {x, 20}).release(1, {x + 10, 20});
    }
    EXPECT_THAT(fingers, ElementsAre(0, 1)) << "the button kept the second pair";
    // Two fingers lay on the area, but it counts a single press.
    EXPECT_EQ(button->property("presses").toInt(), 1);
}

TEST(Window, LetsGoOfThePicturesOfAMovingPage) {
    Platform& platform = test_platform();
    // Weak pointers, since the test must not keep alive the pictures whose end it wants to see.
    std::vector<std::weak_ptr<const Picture>> shown;
    platform.picture = [&](Size area) {
        const SharedPicture next = share(Picture(16, 14, RED));
        shown.push_back(next);
        return ScreenFrame{area.width, area.height, {}, {{.picture = next}}};
    };
    platform.run_pictures(40);
    platform.picture = nullptr;
    // Makes sure that enough pictures were asked for, or the small number below would prove
    // nothing.
    EXPECT_GT(shown.size(), 30U);
    // A few may still be in use for the picture on the screen and those under way, but the number
    // must not grow with the 40 that were drawn.
    EXPECT_LT(std::ranges::count_if(shown, [](const auto& picture) { return !picture.expired(); }),
              10);
}

TEST(Window, DrawsNothingAnewThatLooksTheSame) {
    Platform& platform = test_platform();
    platform.run_pictures(1);
    int ticks = 0, drawn = 0;
    bool moves = false;
    const Connection counting = platform.ticked.connect([&](double) { ++ticks; });
    // Counts the pictures that really reached the window, not the calls of `platform.picture`.
    const auto swapped = QObject::connect(&platform.window(), &QQuickWindow::frameSwapped,
                                          &platform.window(), [&] { ++drawn; });
    platform.picture = [&](Size area) {
        // A new object at each call, with equal pixels while nothing moves, so likeness has to be
        // found in the content and not in the pointer. Once `moves` is set, the colour changes
        // with every tick.
        const SharedPicture anew = share(Picture(16, 14, moves && ticks % 2 == 0 ? RED : GREEN));
        return ScreenFrame{area.width, area.height, {}, {{.picture = anew}}};
    };
    // Returns how many pictures were shown while more than `count` ticks passed. It starts `ticks`
    // anew, which the colours above depend on too.
    const auto drawn_in = [&](int count) {
        const int before = drawn;
        ticks = 0;
        EXPECT_TRUE(wait_until([&] { return ticks > count; }));
        return drawn - before;
    };
    // Up to 20 rounds for settling; the first round without a picture ends them.
    for (int i = 0; i < 20 && drawn_in(30) > 0; ++i) { // it gets to know its display
    }
    EXPECT_EQ(drawn_in(30), 0);
    moves = true;
    EXPECT_GT(drawn_in(30), 10) << "and each change, as fast as the machine can";
    // The window outlives this test, and the handler writes to the local `drawn`.
    QObject::disconnect(swapped);
    platform.picture = nullptr;
}

TEST(Window, TicksOnWhileNobodyLooks) {
    Platform& platform = test_platform();
    platform.run_pictures(1);
    int ticks = 0, pictures = 0;
    const Connection counting = platform.ticked.connect([&](double) { ++ticks; });
    platform.picture = [&](Size area) {
        ++pictures;
        return ScreenFrame{area.width, area.height};
    };
    platform.window().hide();
    EXPECT_TRUE(wait_until([&] { return ticks > 5; }));
    // One picture may have been under way when the window was hidden; after that the ticks go on
    // without asking for frames.
    EXPECT_LE(pictures, 1);
    platform.picture = nullptr;
}

TEST(Window, StaysMaximisedBelowTheFullScreen) {
    MainWindow& window = test_platform().window();
    // Each round goes from window to full screen to borderless and back, so the state to return to
    // must be remembered across two changes and not be overwritten by the second.
    for (const QWindow::Visibility before : {QWindow::Maximized, QWindow::Windowed}) {
        window.setVisibility(before);
        window.set_mode(WindowMode::WINDOW);
        EXPECT_EQ(window.visibility(), before);
        window.set_mode(WindowMode::FULL_SCREEN);
        EXPECT_EQ(window.visibility(), QWindow::FullScreen);
        window.set_mode(WindowMode::BORDERLESS);
        EXPECT_EQ(window.visibility(), QWindow::FullScreen);
        // Both modes fill the screen; the missing frame is what tells borderless from the other,
        // and it must come back with the window.
        EXPECT_TRUE(window.flags().testFlag(Qt::FramelessWindowHint));
        window.set_mode(WindowMode::WINDOW);
        EXPECT_EQ(window.visibility(), before);
        EXPECT_FALSE(window.flags().testFlag(Qt::FramelessWindowHint));
    }
}

TEST(Window, AsksAgainWhereTheWishBeforeIsAnswered) {
    test_platform().run_pictures(1);
    MainWindow& window = test_platform().window();
    // Sets the state and reports it as a change that came from outside. Running the event loop
    // afterwards lets a reaction that was put off take place.
    const auto change_to = [&](Qt::WindowState state) { // as the window system does
        window.setWindowStates(state);
        QWindowStateChangeEvent changed(Qt::WindowNoState);
        QCoreApplication::sendEvent(&window, &changed);
        QCoreApplication::processEvents();
    };
    window.set_mode(WindowMode::FULL_SCREEN);
    window.set_mode(WindowMode::WINDOW);
    // The late answer to the first of two quick wishes. The window was asked for last, so the full
    // screen must not stay.
    change_to(Qt::WindowFullScreen);
    EXPECT_EQ(window.visibility(), QWindow::Windowed);
    // The same change once more, but now no wish is open, so it counts as the user's own.
    change_to(Qt::WindowFullScreen);
    EXPECT_EQ(window.visibility(), QWindow::FullScreen) << "the user wants it so";
    window.set_mode(WindowMode::FULL_SCREEN);
    // This answer fits the wish and settles it, so the change after the pause is again the user's
    // and is kept.
    change_to(Qt::WindowFullScreen);
    QTest::qWait(150); // nobody is faster
    change_to(Qt::WindowNoState);
    EXPECT_EQ(window.visibility(), QWindow::Windowed) << "and so, soon after the answer";
    // Later tests use the same window and should find it as a plain one.
    window.set_mode(WindowMode::WINDOW);
}

TEST(Window, FurtherWindowsTellWhereInTheirPictureTheyArePressed) {
    Platform& platform = test_platform();
    platform.run_pictures(1);
    const auto second = platform.windows().open_picture_window("second", {400, 400});
    ASSERT_TRUE(second);
    second->show({200, 100, RED});
    std::vector<PointF> points;
    second->pressed.listen([&](PointF point) { points.push_back(point); });
    QWindow* const window = window_titled("second");
    ASSERT_TRUE(window);
    // The mapping depends on the window's real size, so the press waits until it is on the screen.
    ASSERT_TRUE(wait_until([&] { return window->isExposed(); }));
    // Twice as large, with a band of 100 above and below.
    QMouseEvent press(QEvent::MouseButtonPress, {20, 120}, {20, 120}, Qt::LeftButton,
                      Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(window, &press);
    // A picture of 200 by 100 in a window of 400 by 400 is drawn at 400 by 200. Across, 20 / 2 =
    // 10; down, (120 - 100) / 2 = 10.
    EXPECT_THAT(points, ElementsAre(PointF{10, 10}));
}

TEST(Window, KeysPlayOnWhereverTheSystemSendsThem) {
    Platform& platform = test_platform();
    const auto second = platform.windows().open_picture_window("beside", {400, 400});
    std::vector<InputEvent> seen;
    // Attached to the platform's one input chain, not to the second window: keys pressed there
    // must arrive here as well.
    const Connection screen = platform.input().attach(
        InputStage::SCREEN, [&](const InputEvent& event) { return seen.push_back(event), true; });
    QTest::keyClick(window_titled("beside"), Qt::Key_F5);
    EXPECT_THAT(seen,
                ElementsAre(InputEvent::key(keys::F5, true), InputEvent::key(keys::F5, false)));
    QTest::keyPress(window_titled("beside"), Qt::Key_Plus);
    // The event also carries the character that was typed, beside the code of the key.
    EXPECT_EQ(seen.back().sign, U'+');
}

TEST(Window, AFurtherWindowMayCloseWhileItIsPressed) {
    Platform& platform = test_platform();
    auto second = platform.windows().open_picture_window("passing", {400, 400});
    QWindow* const window = window_titled("passing");
    ASSERT_TRUE(window);
    ASSERT_TRUE(wait_until([&] { return window->isExposed(); }));
    // The handler destroys the object whose signal is just being sent, so the code that sends it
    // must not touch that object afterwards.
    second->pressed.listen([&](PointF) { second.reset(); });
    QTest::mousePress(window, Qt::LeftButton, {}, {20, 120});
    EXPECT_FALSE(second);
    // The object is gone at once, but the window behind it may need the event loop to disappear.
    // `window` must not be used from here on.
    EXPECT_TRUE(wait_until([] { return window_titled("passing") == nullptr; }));
}

TEST(Desktop, OpensWebAddressesAndFoldersOnly) {
    Desktop& desktop = test_platform().desktop();
    // Other schemes, an https address without a host, an empty text and a bare word are all
    // refused.
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "https://", "", "x"}) {
        EXPECT_FALSE(desktop.open_address(address)) << address;
    }
    // It exists, but it is a file and no folder.
    EXPECT_FALSE(desktop.open_folder("/etc/passwd"));
    desktop.set_clipboard("tavrel 0.1.87");
    EXPECT_EQ(desktop.clipboard(), "tavrel 0.1.87");
    EXPECT_EQ(desktop.machine().renderer, "software");
}

TEST(Images, KeepTheirPixelsAndTheirLimit) {
    const Images& images = test_platform().images();
    Picture picture(3, 2, RED);
    // A faint colour at half opacity shows whether pixels are kept as they are: multiplied by
    // alpha and back in whole numbers, the 1 would become 2.
    picture.pixels[4] = Pixel{1, 2, 3, 128};
    const Bytes file = images.encode_png(picture);
    // The limit is for the longer side: 3 by 2 passes with 3, though it has six pixels, and fails
    // with 2.
    EXPECT_EQ(images.decode(file, 3), picture);
    EXPECT_FALSE(images.decode(file, 2));
    // Half a file must give no picture at all, not one with its lower part empty.
    EXPECT_FALSE(images.decode(ByteView(file).first(file.size() / 2), 3));
    // Small enough for the limit, and still refused for its format.
    EXPECT_FALSE(images.decode(bytes_of("<svg width='1' height='1'/>"), 3));
    EXPECT_TRUE(images.encode_png({}).empty());
}

TEST(FileDialogs, AskNothingWhereTheSystemHasNone) {
    // Set before the dialogs are asked for, so that a style which cannot be loaded is in force
    // when they are.
    qputenv("QT_QUICK_CONTROLS_STYLE", "not.installed"); // desktops name theirs
    Platform& platform = test_platform();
    platform.run_pictures(1);
    const Picture before = platform.snapshot();
    int answers = 0;
    // Asked twice, to see that the first attempt does not stand in the way of the next.
    for (int i = 0; i < 2; ++i) {
        const Connection asked = platform.file_dialogs().ask(
            {.title = "Choose", .filters = {{"Cartridge save", {"sav"}}}},
            [&](const auto&) { ++answers; });
        // An unconnected result tells the caller that no answer will come; the callback must not
        // be called in that case.
        EXPECT_FALSE(asked.connected());
        platform.run_pictures(2);
    }
    EXPECT_EQ(answers, 0);
    EXPECT_EQ(platform.snapshot(), before) << "nothing is left in the window";
}

} // namespace
} // namespace tavrel
