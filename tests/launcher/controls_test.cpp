/*
 * Shows small QML pages in a launcher window and works them as a player would, with keys, mouse,
 * finger and pad, then asks which control has the focus, what the page has counted and where
 * things are drawn. The pages report through properties that their handlers change, which is how
 * the tests see presses that should not have happened. Time passes by pictures: run lets a number
 * of them go by, and settle is called where something opens, closes or scrolls and must come to
 * rest before it is measured.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/scroll_pane.h"
#include "launcher_window.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

TEST(Controls, AreReachedAndPressedWithKeysMouseAndFinger) {
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(R"(
        Row {
            property var pressed: []
            spacing: 20
            Gen2LauncherButton { text: "One"; onClicked: parent.pressed.push("one") }
            Gen2LauncherButton { text: "Off"; enabled: false; onClicked: parent.pressed.push("off") }
            Gen2LauncherButton { text: "Two"; onClicked: parent.pressed.push("two") }
        })");
    const auto pressed = [&] {
        return page->property("pressed").toStringList().join(' ').toStdString();
    };
    // The first button has the focus before any key is pressed.
    EXPECT_EQ(window.focused(), "One");
    window.press(Qt::Key_Right);
    EXPECT_EQ(window.focused(), "Two") << "a disabled button is passed over";
    EXPECT_TRUE(window.find("Two")->property("lit").toBool());
    window.hold(Qt::Key_Return, 5);
    EXPECT_EQ(pressed(), "two") << "holding a key presses once";

    QQuickItem* const one = window.find("One");
    window.move(LauncherWindow::middle_of(*one));
    EXPECT_TRUE(one->property("lit").toBool());
    // Of these three clicks one counts: a right click does not press, and neither does a click on
    // a disabled button.
    window.click(*one, Qt::RightButton);
    window.click(*one);
    window.click(*window.find("Off"));
    EXPECT_EQ(pressed(), "two one");
    // A place away from the buttons, so that the light has to go out again.
    window.move({900, 700});
    EXPECT_FALSE(one->property("lit").toBool()) << "nothing stays lit behind a mouse";
    window.tap(*window.find("Two"));
    window.tap(*window.find("Two"));
    EXPECT_EQ(pressed(), "two one two two") << "quick taps count one by one";
    EXPECT_FALSE(window.find("Two")->property("lit").toBool());
    window.press(Qt::Key_Left);
    EXPECT_EQ(window.focused(), "One") << "keys go on from what was touched last";
}

TEST(Controls, AMouseThatLiesStillLightsNothingUp) {
    LauncherWindow& window = LauncherWindow::open();
    window.show(R"(
        Item {
            Gen2LauncherButton { text: "One"; onClicked: two.visible = true }
            Gen2LauncherButton { id: two; text: "Two"; x: 200; visible: false }
        })");
    // The mouse waits where the second button will appear. Becoming visible beneath it must not
    // count as pointing at it, so the light stays with the focus until the mouse really moves, if
    // only by one.
    window.move({210, 10});
    window.press(Qt::Key_Return);
    EXPECT_FALSE(window.find("Two")->property("lit").toBool()) << "it came below the mouse";
    EXPECT_TRUE(window.find("One")->property("lit").toBool());
    window.move({211, 10});
    EXPECT_TRUE(window.find("Two")->property("lit").toBool());
}

TEST(Tip, ShowsWhileThePointerRests) {
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(R"(
        PointSpace {
            Gen2LauncherButton { x: 100; y: 100; glyph: "folder"; tip: "Open the folder" }
        })");
    // Pictures run one by one and stop as soon as the tip is there. The number is a limit: after
    // one picture there must be no tip yet, and by 200 there must be.
    const auto shows_within = [&](int pictures) {
        for (int i = 0; i < pictures && !window.find("Open the folder"); ++i) {
            window.run(1);
        }
        return window.find("Open the folder") != nullptr;
    };
    window.move({110, 110});
    EXPECT_FALSE(shows_within(1));
    EXPECT_TRUE(shows_within(200));
    EXPECT_GT(page->mapFromItem(window.find("Open the folder"), {0, 0}).y(), 140) << "below it";
    window.move({600, 600});
    EXPECT_FALSE(window.find("Open the folder"));
}

TEST(SettingRow, StepsCyclesAndOpensItsList) {
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(R"(
        PointSpace {
            property string told
            function tell(what) { told += what + " " }
            Column {
                width: 400
                spacing: 10
                LevelRow { width: 400; label: "Volume"; level: 9; onMoved: level => tell(level) }
                SwitchRow { width: 400; label: "Fill"; on: true; onSwitched: on => tell(on) }
                SettingRow {
                    width: 400; label: "Window"; choices: ["Small", "Large", "Whole"]; index: 1
                    onPicked: index => tell(index)
                }
            }
        })");
    // Reading also clears, so each expectation sees just what was told since the one before. The
    // space after each word keeps neighbours apart, and the last one is trimmed away.
    const auto told = [&] {
        const QString all = page->property("told").toString();
        page->setProperty("told", "");
        return all.trimmed().toStdString();
    };
    for (const int key : {Qt::Key_Right, Qt::Key_Right, Qt::Key_Return, Qt::Key_Left}) {
        window.press(key);
    }
    EXPECT_EQ(told(), "10 0") << "right stops at the end, a press goes round, left stops again";
    window.press(Qt::Key_Down);
    // The switch starts on: the press turns it off, and right turns it on again.
    window.press(Qt::Key_Return);
    window.press(Qt::Key_Right);
    EXPECT_EQ(told(), "false true");
    window.press(Qt::Key_Down);
    // The list opens on the current choice, index 1. One step down from there is "Whole", so the
    // next press tells 2.
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(window.focused(), "Large") << "a second press changes nothing";
    window.press(Qt::Key_Down);
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(told(), "2");
    EXPECT_EQ(window.focused(), "Window") << "the sheet gives the focus back";
    // The other choices must be gone too, or the sheet would merely have lost the focus.
    EXPECT_FALSE(window.find("Small"));
}

TEST(NumberField, APadTakesHoldOfItAndPassesByOtherwise) {
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(R"(
        PointSpace {
            property int value: first.value
            property int exits: 0
            ActionKey { action: "cancel"; onPressed: exits += 1 }
            Row {
                spacing: 10
                NumberField { id: first; objectName: "first"; value: 5 }
                SwitchRow { width: 200; label: "Badge"; steps: false }
                SwitchRow { width: 200; label: "Other"; steps: false }
            }
        })");
    const auto press = [&](PadButton button) {
        // A pad button goes in through the platform's input and not as a Qt key. Press and release
        // both arrive before the next picture.
        window.platform.input().dispatch(InputEvent::pad_button(button, true));
        window.platform.input().dispatch(InputEvent::pad_button(button, false));
        window.run();
    };
    press(PadButton::RIGHT);
    press(PadButton::RIGHT);
    EXPECT_EQ(window.focused(), "Other") << "rows side by side are passed by too";
    press(PadButton::LEFT);
    press(PadButton::LEFT);
    // A takes hold of the number, after which the directions change it instead of moving the
    // focus: up adds ten and left takes one away, 5 + 10 - 1 = 14. B lets go.
    for (const PadButton button : {PadButton::A, PadButton::UP, PadButton::LEFT, PadButton::B}) {
        press(button);
    }
    EXPECT_EQ(page->property("value"), 14);
    EXPECT_EQ(page->property("exits"), 0) << "B has let go of the number only";
    // Now that the number is let go, right moves on again and leaves the value alone, and the next
    // B reaches the page's own key.
    press(PadButton::RIGHT);
    EXPECT_EQ(window.focused(), "Badge");
    press(PadButton::B);
    EXPECT_EQ(page->property("exits"), 1);
}

TEST(NumberField, ItsArrowsAreWideAndGoOnWhileHeld) {
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(R"(
        Item {
            property alias value: number.value
            property alias typed: number.text
            NumberField { id: number; x: 100; y: 100; value: 5; to: 999999 }
        })");
    const QPointF more = window.find("5")->mapToScene({134, 21}); // where its arrow is drawn
    const auto press = [&](QPointF place, int pictures) {
        window.touch(QEventPoint::Pressed, place);
        window.run(pictures);
        window.touch(QEventPoint::Released, place);
        return page->property("value").toInt();
    };
    EXPECT_EQ(press(more, 1), 6);
    // A touch need not hit the drawn arrow: 28 to the right and 21 down still counts up. From 54
    // to the left and 20 up it counts down, so 7 goes back to 6.
    EXPECT_EQ(press(more + QPointF(28, 21), 1), 7);
    EXPECT_EQ(press(more + QPointF(-54, -20), 1), 6);
    // From 6 a single step would give 7. More than 8 after 60 pictures means that the arrow
    // repeats while the finger stays down.
    EXPECT_GT(press(more, 60), 8);
    page->setProperty("typed", "40");
    EXPECT_EQ(press(more, 1), 41) << "what has just been typed counts";
    page->setProperty("value", 999999);
    // The number already stands at its upper end, where one more would not show. What would show
    // here is a step down.
    EXPECT_EQ(press(QPointF(100 + 60, 100 + 21), 1), 999999) << "its last digit is no arrow";
}

TEST(Box, ItsLinesAreAlikeOnAllSides) {
    LauncherWindow& window = LauncherWindow::open(1920, 1080); // one and a half pixels for a point
    window.show(R"(
        PointSpace {
            Rectangle { anchors.fill: parent }
            Box { x: 11; y: 10; width: 102; height: 40; radius: 0; fill: "white"; border: "black" }
        })");
    window.settle();
    const QImage picture = window.platform.window().grabWindow();
    // Counts whole black pixels along one row. A line smeared over its neighbours leaves grey
    // ones, which do not count, so 2 means sharp as well as equally thick.
    const auto black = [&picture](int from, int to) {
        int pixels = 0;
        for (int x = from; x < to; ++x) {
            pixels += picture.pixelColor(x, 45) == QColor(Qt::black);
        }
        return pixels;
    };
    // At one and a half pixels a point the left edge lies at 11 * 1.5 = 16.5 and the right one at
    // 113 * 1.5 = 169.5, both between two pixels. The box reaches from row 15 to row 75, so row 45
    // crosses its sides and neither its top nor its bottom.
    EXPECT_EQ(black(10, 90), 2);
    EXPECT_EQ(black(90, 180), 2);
}

TEST(NumberField, TakesDigitsInEveryLanguage) {
    // Holds the default language of the process, which the loop changes. It is put back at the end
    // so that later tests do not run in another one.
    const QLocale before;
    for (const auto& [language, typed] : {std::pair{"de_DE", "1.234"}, {"en_US", "1,234"}}) {
        // Set before the page is made, so that the field is created in the new language. The same
        // number is grouped by a point in one and by a comma in the other; read the wrong way, it
        // would be a fraction of about 1.2.
        QLocale::setDefault(QLocale(language));
        LauncherWindow& window = LauncherWindow::open();
        QQuickItem* const page = window.show(
            "PointSpace { property alias value: n.value; NumberField { id: n; to: 9999 } }");
        window.click(*window.find("0"));
        window.type(typed);
        window.press(Qt::Key_Return);
        EXPECT_EQ(page->property("value"), 1234) << language;
    }
    QLocale::setDefault(before);
}

TEST(NumberField, CountsAsItStandsWhenTypingIsOver) {
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(
        "PointSpace { property alias value: n.value; NumberField { id: n; to: 2147483647 } }");
    window.click(*window.find("0"));
    window.type("2147483646");
    // Digits do not count while they are being typed. The number becomes the value when the typing
    // is finished, here from outside and below with Return.
    EXPECT_EQ(page->property("value"), 0);
    window.kit.input().finishTyping();
    EXPECT_EQ(page->property("value"), 2147483646);
    // The new digit replaces the number. Put behind it, the digit would make 21474836467, which is
    // beyond the field's end and beyond an int.
    window.type("7");
    window.press(Qt::Key_Return);
    EXPECT_EQ(page->property("value"), 7) << "it keeps the focus";
}

TEST(Hint, NoLineCrossesItsBadgeInALargeWindow) {
    LauncherWindow& window = LauncherWindow::open(1600, 900);
    QQuickItem* const page = window.show(R"(
        PointSpace {
            property alias place: hint.y
            Gen2LauncherHint { id: hint; x: 20; action: "cancel" }
        })");
    // Four neighbouring places, because a seam between two parts of the badge may show at one
    // fraction of a pixel and not at another.
    for (int place = 20; place < 24; ++place) {
        page->setProperty("place", place);
        window.run();
        const QQuickItem& badge = *window.find("Esc")->parentItem();
        const QPointF middle = LauncherWindow::middle_of(badge);
        const int x = static_cast<int>(badge.mapToScene({6, 0}).x()); // left of the letters
        const Picture picture = window.platform.snapshot();
        // Walks down a column beside the letters, from four pixels above the middle to just short
        // of four below, and compares each pixel with the one above it. A line across the badge
        // would make two neighbours differ.
        for (int y = static_cast<int>(middle.y()) - 4; y < middle.y() + 4; ++y) {
            EXPECT_EQ(picture.at(x, y), picture.at(x, y - 1)) << place << " " << y;
        }
    }
}

TEST(Sheet, KeepsKeysAndPointersAndGivesTheFocusBack) {
    LauncherWindow& window = LauncherWindow::open(800, 600);
    QQuickItem* const page = window.show(R"(
        PointSpace {
            id: page
            property int closed: 0
            Gen2LauncherButton { text: "Below"; onClicked: Sheets.open(outer, page) }
            Component {
                id: outer
                Gen2LauncherSheet {
                    title: "Outer"
                    onClosed: ++page.closed
                    Item { implicitHeight: 900; implicitWidth: 1 }
                    actions: Gen2LauncherButton { text: "More"; onClicked: Sheets.open(inner, page) }
                }
            }
            Component { id: inner; Gen2LauncherSheet { title: "Inner"; onClosed: ++page.closed } }
        })");
    const auto closed = [&] { return page->property("closed").toInt(); };
    window.press(Qt::Key_Return);
    window.settle();
    // A body too high for the screen scrolls; what stands below it stays in view.
    const QQuickItem* const more = window.find("More");
    ASSERT_TRUE(more);
    EXPECT_LT(more->mapToScene({0, more->height()}).y(), 600 - 24);
    // At first no control has the focus, and down scrolls the tall body. The focus reaches the
    // button when the text is at its end; twelve presses are the limit, so a sheet that stays put
    // fails instead of looping.
    for (int i = 0; i < 12 && window.focused().empty(); ++i) {
        window.press(Qt::Key_Down);
    }
    EXPECT_EQ(window.focused(), "More") << "past the end of the text";
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(window.focused(), "Close") << "there is nothing else in it";
    // With a single control in the sheet, Tab has to come back to it and must not slip out to the
    // sheet or the page below.
    window.press(Qt::Key_Tab);
    EXPECT_EQ(window.focused(), "Close");
    // The inner sheet closes and the outer one stays, with the focus back on the button that
    // opened the inner one.
    window.press(Qt::Key_Escape);
    window.settle();
    EXPECT_EQ(closed(), 1) << "one at a time";
    EXPECT_EQ(window.focused(), "More");
    // The button lies under the open sheet. Had the click reached it, it would have opened the
    // sheet again, and "Outer" would still be found.
    window.click(*window.find("Below"));
    window.settle();
    EXPECT_EQ(closed(), 2) << "a press beside it closes it, and reaches nothing below";
    EXPECT_FALSE(window.find("Outer"));
    EXPECT_EQ(window.focused(), "Below");
    // With no sheet left there is nothing to close, and the call says so.
    EXPECT_FALSE(window.kit.input().close_top_sheet());
}

TEST(Sheet, ShowsWhatIsChosenToEveryDevice) {
    LauncherWindow& window = LauncherWindow::open(800, 600);
    window.show(R"(
        PointSpace {
            id: page
            Gen2LauncherButton { text: "Choose"; onClicked: Sheets.open(list, page) }
            Component {
                id: list
                Gen2LauncherSheet {
                    landing: chosen
                    Item { implicitHeight: 900; implicitWidth: 1 }
                    Gen2LauncherButton { id: chosen; text: "Chosen" }
                    Item { implicitHeight: 900; implicitWidth: 1 }
                }
            }
        })");
    // Opening by key, by mouse and by finger must end alike. The sheet is opened afresh each time,
    // and a failure prints the place in this list.
    const std::function<void()> ways[] = {[&] { window.press(Qt::Key_Return); },
                                          [&] { window.click(*window.find("Choose")); },
                                          [&] { window.tap(*window.find("Choose")); }};
    for (const auto& open : ways) {
        open();
        window.settle();
        const QQuickItem* const chosen = window.find("Chosen");
        ASSERT_TRUE(chosen) << &open - ways;
        // A filler of 900 stands above the button, so in a window 600 high it is out of sight
        // unless the sheet scrolls to its landing.
        EXPECT_LT(LauncherWindow::middle_of(*chosen).y(), 600) << &open - ways;
        window.kit.input().close_top_sheet();
        window.run(60); // or the next press counts as this one's second
    }
}

TEST(Scroll, FollowsKeysWheelAndFinger) {
    LauncherWindow& window = LauncherWindow::open(600, 500);
    QQuickItem* const page = window.show(R"(
        Gen2LauncherScroll {
            id: pane; property int taps: 0
            Repeater {
                model: 20
                Gen2LauncherButton {
                    required property int index
                    text: "Row " + index
                    Layout.preferredHeight: 50
                    onClicked: ++pane.taps
                }
            }
            BottomSpace {}
        })");
    auto* const pane = qobject_cast<ScrollPane*>(page);
    ASSERT_TRUE(pane);
    // The finger goes up by way in two equal steps and also 30 to the left, which must neither
    // scroll the pane nor turn a tap into a drag. It rests before it lifts, so that no speed is
    // left to carry the list on.
    const auto drag = [&](double way) {
        const QPointF start = LauncherWindow::middle_of(*window.find("Row 1"));
        window.touch(QEventPoint::Pressed, start);
        window.touch(QEventPoint::Updated, start - QPointF(30, way / 2));
        window.touch(QEventPoint::Updated, start - QPointF(30, way));
        window.run(12); // it rests
        window.touch(QEventPoint::Released, start - QPointF(30, way));
        window.settle();
    };
    drag(11);
    EXPECT_EQ(pane->offset(), 0);
    EXPECT_EQ(page->property("taps").toInt(), 1) << "hardly moved: a tap";
    // The steps end at 7 and at 14. The first is still too short for a drag, the second makes it
    // one and counts from 7, so the pane moves by 14 - 7 = 7. The same drag again brings it to 14.
    drag(14);
    EXPECT_EQ(pane->offset(), 7) << "from the movement that made it a drag";
    EXPECT_EQ(page->property("taps").toInt(), 1) << "a drag presses nothing";

    // A touch that the system takes over is no finger that is still there.
    window.touch(QEventPoint::Pressed, {300, 100}, 1);
    window.cancel_touch();
    drag(14);
    EXPECT_EQ(pane->offset(), 14);
    drag(-40);

    window.wheel({300, 250}, -3);
    EXPECT_GT(pane->offset(), 200);
    // Far more than is needed to get back, so the offset has to stop at 0 and not go below it.
    window.wheel({300, 250}, 30);
    EXPECT_EQ(pane->offset(), 0);
    for (int i = 0; i < 12; ++i) {
        window.press(Qt::Key_Down);
    }
    window.settle();
    QQuickItem* const focused = window.find(QString::fromStdString(window.focused()));
    ASSERT_TRUE(focused);
    // The lowest 72 are taken up by the hints. A focused row that ended in there would be covered,
    // though it lies within the window.
    EXPECT_LT(focused->mapToScene({0, focused->height()}).y(), 500 - 72)
        << "the focus stays in view, above the hints";

    struct Step {
        double height, from;
        int way;
        bool repeated;
        double to;
    };
    // At height 500 a first press moves by 210 and a repeated one by 50. At height 300 a repeated
    // one moves by 40, so going up from 100 ends at 60. From 990 the step is cut short at 1000,
    // the end given as the last argument.
    for (const Step& step : {Step{500, 0, 1, false, 210}, Step{500, 0, 1, true, 50},
                             Step{300, 100, -1, true, 60}, Step{300, 990, 1, false, 1000}}) {
        EXPECT_EQ(ScrollPane::stepped(step.from, step.way, step.repeated, step.height, 1000),
                  step.to);
    }
}

TEST(Field, APadGoesOnFromItWithA) {
    LauncherWindow& window = LauncherWindow::open();
    window.show(R"(
        PointSpace {
            Column {
                spacing: 10
                Field { objectName: "name" }
                Gen2LauncherButton { text: "Rename" }
            }
        })");
    window.settle();
    // Press and release come as two events. Together they must move on by one control and not
    // press the button that they arrive at.
    for (const bool pressed : {true, false}) {
        window.platform.input().dispatch(InputEvent::pad_button(PadButton::A, pressed));
    }
    EXPECT_EQ(window.focused(), "Rename");
}

TEST(Field, TakesLettersThatAreBoundToButtons) {
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(R"(
        PointSpace {
            property alias words: field.text
            Column {
                spacing: 10
                Field { id: field; objectName: "field" }
                Gen2LauncherButton { text: "Next" }
            }
            ActionKey { action: "menu"; onPressed: field.text = "stolen" }
        })");
    EXPECT_EQ(window.find("field")->cursor().shape(), Qt::IBeamCursor);
    window.click(*window.find("field"));
    // These keys also stand for buttons elsewhere in the launcher. If one of them got past the
    // field as the menu key, the handler above would overwrite the text with "stolen".
    window.type("wasdc ");
    EXPECT_EQ(page->property("words").toString(), "wasdc ");
    // Down writes nothing, so it still leads out of the field while letters stay in it.
    window.press(Qt::Key_Down);
    EXPECT_EQ(window.focused(), "Next");
}

TEST(Field, AFingerThatSlidesOnScrollsAndDoesNotEdit) {
    LauncherWindow& window = LauncherWindow::open(600, 300);
    QQuickItem* const page = window.show(R"(
        Gen2LauncherScroll {
            Gen2LauncherButton { text: "First" }
            Field { objectName: "field" }
            Item { implicitHeight: 600 }
        })");
    const QPointF place = LauncherWindow::middle_of(*window.find("field"));
    window.touch(QEventPoint::Pressed, place);
    // The finger starts on the field and slides in steps of 10, enough to become a drag. From then
    // on the pane has the touch, so lifting the finger must not put the focus into the field.
    for (int way = 10; way <= 40; way += 10) {
        window.touch(QEventPoint::Updated, place - QPointF(0, way));
    }
    window.touch(QEventPoint::Released, place - QPointF(0, 40));
    window.settle();
    EXPECT_GT(page->property("offset").toDouble(), 0);
    EXPECT_EQ(window.focused(), "First");
    // The pane goes back to its top and a picture passes, so the tap meets the field where the
    // slide began. The same finger without the slide does give it the focus.
    page->setProperty("offset", 0);
    window.run();
    window.tap(*window.find("field"));
    EXPECT_EQ(window.focused(), "field");
}

} // namespace
} // namespace tavrel
