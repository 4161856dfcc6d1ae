/*
 * Checks the frame around the launcher's pages: its measures, page changes, backdrop, messages and
 * battery reading, then the same shell on a window, walked by keys, pad and mouse. The plain tests
 * advance the models by hand. The window tests find items by their text, and those that show their
 * own QML replace it before their local ShellModel goes out of scope.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "game/core/files/files.h"
#include "game/launcher/gallery/gallery.h"
#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/shell/battery.h"
#include "game/launcher/shell/shell.h"
#include "launcher_window.h"

namespace tavrel {
namespace {

constexpr double FRAME = 1.0 / 60;

// Height makes a view compact as well as width: 1000 by 500 is compact although it is wide.
// Whether tabs carry words depends on their number too: four fit into 700, six do not.
TEST(Shell, LaysItselfOutForItsView) {
    struct Case {
        const char* what;
        SizeF view;
        int pages;
        bool compact, names_tabs;
        double side, top, band;
    };
    const Case cases[] = {
        {"a desktop", {1100, 800}, 4, false, true, 30, 14, 72},
        {"one page needs no tabs", {1100, 800}, 1, false, false, 30, 14, 72},
        {"a phone held sideways", {1000, 500}, 4, true, false, 16, 8, 60},
        {"a tablet held upright", {700, 900}, 4, true, true, 16, 8, 72},
        {"more tabs than fit with words", {700, 900}, 6, true, false, 16, 8, 72},
        {"a phone held upright", {600, 900}, 4, true, false, 16, 8, 72},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(ShellLayout::of(c.view, c.pages),
                  (ShellLayout{c.compact, c.names_tabs, c.side, c.top, c.band}));
    }
}

TEST(Shell, StepsThroughItsPagesAndLeadsHome) {
    ShellModel shell;
    shell.add_page("shelf", "Play", "shelf");
    shell.step_page(1);
    EXPECT_EQ(shell.current(), "shelf");
    EXPECT_FALSE(shell.adds_back({}));
    shell.add_page("mods", "Mods", "mods");
    shell.add_page("about", "About", "about");
    std::vector<std::string> seen;
    shell.page_selected.listen([&](const QString& name) { seen.push_back(name.toStdString()); });
    shell.step_page(-1);
    shell.step_page(1);
    shell.step_page(1);
    shell.select("none");
    shell.select("mods");
    // Steps wrap round: back from shelf is about, then come shelf and mods. The unknown name tells
    // nobody, while selecting the current page tells once more, so listeners have to bear repeats.
    EXPECT_THAT(seen, testing::ElementsAre("about", "shelf", "mods", "mods"));
    // The actions are those the page answers itself; the shell adds its own way back unless cancel
    // is among them or the first page is shown.
    EXPECT_TRUE(shell.adds_back({"accept", "menu"}));
    EXPECT_FALSE(shell.adds_back({"cancel"})) << "the page answers itself";
    shell.select("shelf");
    EXPECT_FALSE(shell.adds_back({}));
}

TEST(Shell, FadesItsArtAndCoversItselfBetweenScreens) {
    ShellModel shell;
    const SharedPicture first = share(Picture(160, 144, {255, 0, 0, 255}));
    const SharedPicture second = share(Picture(160, 144, {0, 255, 0, 255}));
    const auto wait = [&](double seconds) {
        for (int i = 0; i < std::lround(seconds / FRAME); ++i) {
            shell.advance(FRAME);
        }
    };
    shell.set_backdrop_art(first, true);
    wait(0.225);
    EXPECT_NEAR(shell.art_share(), 0.5, 0.05);
    wait(0.3);
    EXPECT_EQ(shell.art_share(), 1);
    shell.set_backdrop_art(second, true);
    wait(0.225);
    // Half way through, the old picture lies below and the new one above at half opacity. The
    // scale is the larger of 320 / 160 = 2 and 400 / 144, about 2.78, so the picture is some 444
    // wide and starts left of the window.
    const ScreenFrame between = shell.frame({320, 400});
    ASSERT_EQ(between.layers.size(), 2U);
    EXPECT_EQ(between.layers[0].picture, first);
    EXPECT_NEAR(between.layers[1].opacity, 0.5, 0.05);
    EXPECT_NEAR(between.layers[1].scale * 144, 400, 0.01) << "it covers the window";
    EXPECT_LT(between.layers[1].x, 0);
    shell.set_backdrop_art(nullptr);
    wait(0.5);
    EXPECT_EQ(shell.art_share(), 0);
    EXPECT_TRUE(shell.frame({320, 400}).layers.empty());

    std::vector<double> covers;
    bool covered = false;
    // Cover grows by a quarter every two frames. The callback does not come before cover is 1, so
    // what it changes is hidden, and it has run by the ninth frame.
    shell.flash([&] { covered = true; });
    for (int i = 0; i < 8; ++i) {
        EXPECT_FALSE(covered);
        shell.advance(FRAME);
        covers.push_back(shell.cover());
    }
    shell.advance(FRAME);
    EXPECT_TRUE(covered);
    EXPECT_THAT(covers, testing::ElementsAre(0.25, 0.25, 0.5, 0.5, 0.75, 0.75, 1, 1));
}

TEST(Toast, LeavesByItselfUnlessItMatters) {
    ToastModel toast;
    const auto stays = [&](double seconds) {
        toast.advance(seconds);
        return toast.shown();
    };
    toast.show_message("success", "Done.");
    EXPECT_TRUE(stays(3));
    // Starts the time anew: 3 seconds into the second message, 6 have passed in all and it still
    // shows; a fourth ends it.
    toast.show_message("success", "Done again.");
    EXPECT_TRUE(stays(3)) << "each message has its own time";
    EXPECT_FALSE(stays(1));
    toast.show_message("busy", "Working...");
    // Progress above 100 is capped, and it is gone once the busy message has been replaced.
    toast.set_progress(true, 250);
    EXPECT_EQ(toast.progress(), 100);
    EXPECT_TRUE(stays(100));
    toast.show_message("info", "Well.");
    EXPECT_FALSE(stays(4));
    EXPECT_FALSE(toast.progress_shown());
    toast.show_message("error", "No.");
    EXPECT_TRUE(stays(100));
    toast.show_message("info", "");
    EXPECT_FALSE(toast.shown());
}

// A charged battery reads as charging. Text without a usable number before its first percent sign
// gives no reading, and neither does a number far too long.
TEST(Battery, UnderstandsWhatSystemsTell) {
    using battery::parse_pmset;
    using battery::parse_windows;
    using Reading = std::optional<BatteryReading>;
    const Reading none;
    EXPECT_EQ(parse_pmset(" -InternalBattery-0 (id=1)\t87%; charging; 1:10 remaining"),
              (Reading{{87, true}}));
    EXPECT_EQ(parse_pmset("100%; Charged; 0:00"), (Reading{{100, true}}));
    EXPECT_EQ(parse_pmset("45%; discharging; 3:00"), (Reading{{45, false}}));
    for (const char* const odd : {"", "%", "no battery", "x% 4%", "99999999999999%"}) {
        EXPECT_EQ(parse_pmset(odd), none) << odd;
    }
    EXPECT_EQ(parse_windows("55 1\r\n"), (Reading{{55, false}}));
    EXPECT_EQ(parse_windows("  100  2 "), (Reading{{100, true}}));
    EXPECT_EQ(parse_windows("full 2"), none);
    EXPECT_EQ(parse_windows("55"), none);

    const TemporaryFolder folder;
    // A folder without batteries gives no reading. A capacity of 120 is capped at 100, the line
    // end is ignored, and Full counts as charging.
    EXPECT_EQ(battery::read_supplies(folder.path()), none);
    make_folder(folder.path() / "BAT1");
    write_file(folder.path() / "BAT1/capacity", std::string_view("120\n"));
    write_file(folder.path() / "BAT1/status", std::string_view("Full\n"));
    EXPECT_EQ(battery::read_supplies(folder.path()), (Reading{{100, true}}));
}

TEST(ShellOnTheWindow, IsWalkedWithKeys) {
    LauncherWindow& window = LauncherWindow::open(1000, 700);
    Gallery gallery(window.platform, window.kit);
    window.run();
    ShellModel& shell = gallery.shell();
    EXPECT_EQ(window.focused(), "Primary");
    EXPECT_TRUE(window.find("Enter")) << "the hint's badge is the key's";
    window.press(Qt::Key_Up);
    EXPECT_EQ(window.focused(), "Controls") << "up from the page is its tab";
    window.press(Qt::Key_Right);
    EXPECT_EQ(window.focused(), "Messages");
    EXPECT_EQ(shell.current(), "controls") << "moving along the tabs selects nothing";
    window.press(Qt::Key_Down);
    EXPECT_EQ(window.focused(), "Primary");
    window.press(Qt::Key_PageUp);
    EXPECT_EQ(shell.current(), "sheets");
    EXPECT_EQ(window.focused(), "Question");
    window.press(Qt::Key_Return);
    // Lets the sheet finish opening, since the next key is there to show that an open sheet holds
    // the page.
    window.settle();
    window.press(Qt::Key_PageDown);
    EXPECT_EQ(shell.current(), "sheets") << "a sheet is open";
    // Two presses are needed: the first closes the sheet, the second leads to the first page.
    window.press(Qt::Key_Escape);
    window.settle();
    EXPECT_EQ(shell.current(), "sheets") << "the key closed the sheet";
    window.press(Qt::Key_Escape);
    EXPECT_EQ(shell.current(), "controls");

    // Badges are the keyboard's; a mouse needs none, and moves no focus.
    window.click(*window.find("Messages"));
    EXPECT_EQ(shell.current(), "messages");
    EXPECT_TRUE(window.find("Back"));
    EXPECT_FALSE(window.find("Esc"));
    EXPECT_EQ(window.focused(), "Messages");
    window.press(Qt::Key_F5);
    EXPECT_TRUE(window.find("Esc"));
    window.platform.input().dispatch(InputEvent::pad_button(PadButton::B, true));
    window.platform.input().dispatch(InputEvent::pad_button(PadButton::B, false));
    window.run();
    EXPECT_EQ(shell.current(), "controls");
    EXPECT_TRUE(window.find("A")) << "and a pad has letters of its own";

    // A direction that is held goes on by itself.
    window.platform.input().dispatch(InputEvent::pad_button(PadButton::RIGHT, true));
    window.run(2);
    EXPECT_EQ(window.focused(), "Neutral");
    // Held this long, the direction repeats and the focus leaves Neutral behind, so it is lit no
    // more. The release below ends the repeating.
    window.run(40);
    EXPECT_EQ(window.find("Neutral")->property("lit"), false);
    window.platform.input().dispatch(InputEvent::pad_button(PadButton::RIGHT, false));

    // The next shell starts covered, and uncovers itself.
    bool covered = false;
    shell.flash([&] { covered = true; });
    window.settle();
    EXPECT_TRUE(covered);
    // The cover lives on beyond the shell that flashed: the next one on the same kit begins at 1
    // and settles to 0.
    ShellModel next(&window.kit);
    EXPECT_EQ(next.cover(), 1);
    window.settle();
    EXPECT_EQ(next.cover(), 0);
}

TEST(ShellOnTheWindow, ItsFirstPageUsesTheWholeWidth) {
    LauncherWindow& window = LauncherWindow::open(1000, 700);
    const Gallery gallery(window.platform, window.kit);
    window.run();
    EXPECT_EQ(LauncherWindow::middle_of(*window.find("Plain")).y(),
              LauncherWindow::middle_of(*window.find("Well")).y())
        << "the cards stand beside each other";
}

TEST(Shell, FollowsTheWidthOfItsWindowInEitherForm) {
    LauncherWindow& window = LauncherWindow::open();
    ShellModel shell(&window.kit);
    QQuickItem* const all =
        window.show("Gen2LauncherShell { Gen2LauncherPage { name: \"home\"; objectName: name } }",
                    {{"model", QVariant::fromValue(&shell)}});
    for (const double width : {700, 780, 1000, 1300}) {
        all->setSize({width, 720});
        // Below 820 the narrow margin holds: 780 gives 780 - 32 + 16 = 764, while 1000 gives 1000
        // - 60 + 16 = 956. One shell is resized across that limit, so it has to change its form
        // without being built again.
        const double margin = width < 820 ? 16 : 30;
        EXPECT_EQ(window.find("home")->width(), width - 2 * margin + 16);
    }
    // Takes the shell off the window while its model, a local of this test, still lives.
    window.show("Item {}");
}

TEST(Shell, ShowsAMessageThatIsOlderThanItsPage) {
    LauncherWindow& window = LauncherWindow::open();
    ShellModel shell(&window.kit);
    // Comes before show(), so the page has to find the message in the model; it cannot have heard
    // it arrive.
    shell.toast()->show_message("error", "The last session ended unexpectedly.");
    window.show("Gen2LauncherShell { Gen2LauncherPage { name: \"home\" } }",
                {{"model", QVariant::fromValue(&shell)}});
    EXPECT_TRUE(window.find("The last session ended unexpectedly."));
    window.show("Item {}"); // the shell goes first
}

TEST(Shell, ANoticeCoversNothingThatHasTheFocus) {
    LauncherWindow& window = LauncherWindow::open();
    ShellModel shell(&window.kit);
    window.show(R"(
        Gen2LauncherShell {
            Gen2LauncherPage {
                name: "only"
                Gen2LauncherScroll {
                    anchors.fill: parent
                    Repeater { model: 20; Gen2LauncherButton { text: "Row " + index } }
                    BottomSpace {}
                }
            }
        })",
                {{"model", QVariant::fromValue(&shell)}});
    window.settle();
    while (window.focused() != "Row 19") {
        window.press(Qt::Key_Down);
    }
    window.settle();
    shell.toast()->show_message("success", "Saved.");
    window.settle();
    const QQuickItem& row = *window.find("Row 19");
    // Compares in the scene's coordinates: the lower edge of the last row has to lie above the
    // message's upper edge.
    EXPECT_LT(row.mapToScene({0, row.height()}).y(), window.find("Saved.")->mapToScene({0, 0}).y());
    window.show("Item {}");
}

} // namespace
} // namespace tavrel
