/*
 * Sends real key, mouse, wheel, touch and drop events to the whole launcher and checks what stands
 * on the screen afterwards, mostly by the words of visible items and of the focused control. The
 * fixture builds the screen anew for each test on the one shared window, which has just been put
 * back to default options. A test sends input, lets the pictures run or settle, and then asks the
 * window, the shelf or the shell model. Focus can be read right after a key, because press() runs
 * a few pictures itself; movements need settle() and imports need wait_for_import().
 */
#include "game/launcher/root/launcher_screen.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QDropEvent>
#include <QMimeData>

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/pressable.h"
#include "game/launcher/settings/setting_rows.h"
#include "game/launcher/shelf/cartridge_face.h"
#include "launcher_window.h"
#include "platform/main_window.h"
#include "test_dumps.h"
#include "walk.h"

namespace tavrel {
namespace {

/// The launcher in a real window.
struct LauncherScreenTest : testing::Test, TestDumps {
    LauncherScreenTest() {
        qputenv("HOME", text_of_path(folder.path()).c_str()); // where the file browser opens
        // The members are built by now, so these four pictures draw the new screen before a test
        // sends its first input.
        window.run();
    }

    ~LauncherScreenTest() override { diagnostics.shut_down(); } // no crash for the next to tell of

    /// Where each test begins.
    LauncherWindow& at_the_first_cartridge(LauncherWindow& opened) {
        // Has to come after open(), which resets the options, and before the screen is built, so
        // that the shelf opens on this cartridge. The tests count on it: one step to the right of
        // tarsel is miravo.
        opened.settings.current().last_played = "tarsel";
        return opened;
    }

    Shelf& shelf() { return screen.root().shelf(); }
    // Runs one picture at a time while the launcher is busy, 200 at the most, so an import that
    // never ends cannot hang the test. settle() afterwards lets the shelf and the status message
    // come to rest.
    void wait_for_import() {
        for (int i = 0; i < 200 && screen.root().busy(); ++i) {
            window.run(1);
        }
        window.settle();
    }

    // The order of the members matters: they are built from top to bottom, and the later ones are
    // given the earlier ones. This one is a reference to the shared window, which outlives the
    // fixture, while the screen is destroyed before the library, session and diagnostics it was
    // given.
    LauncherWindow& window = at_the_first_cartridge(LauncherWindow::open());
    Launch launch{{}, {}, false};
    FixedClock clock;
    GameLibrary library{window.folders, facts};
    const RomImport importers = import_into(window.folders);
    Gen2ModHost host{{window.folders, window.log, library, window.settings.current()}};
    ActiveRules rules;
    SaveSlots saves;
    DeferredCalls deferred;
    App app{deferred};
    Gen2Diagnostics diagnostics{launch, window.folders, clock, window.log, "1"};
    Gen2GameRuntime session{{launch,
                             window.folders,
                             facts,
                             window.log,
                             window.settings,
                             rules,
                             window.mods,
                             saves,
                             app,
                             nullptr,
                             {},
                             {}}};
    LauncherScreen screen{{.folders = window.folders,
                           .facts = facts,
                           .library = library,
                           .importers = importers,
                           .settings = window.settings,
                           .session = session,
                           .diagnostics = diagnostics,
                           .log = window.log,
                           .mods = host},
                          window.input,
                          window.mods,
                          window.platform,
                          window.kit};
    // Taken as soon as the screen exists and before the constructor's body lets pictures pass, so
    // it holds what the launcher shows first.
    const Picture first_picture = window.platform.snapshot();
};

// Nothing may slide, fade or jump in after the start: the first picture has to equal the one after
// settling.
TEST_F(LauncherScreenTest, OpensWithThePictureThatStays) {
    window.settle();
    const Picture later = window.platform.snapshot();
    // Pixels lie row by row, so this skips the top 60 rows, where the time may change between the
    // two pictures. In a picture 960 wide that is 60 * 960 = 57600 pixels.
    const std::ptrdiff_t below_clock = std::ptrdiff_t{60} * later.width;
    // Given both ends of both ranges, std::equal also fails when the pictures differ in size.
    EXPECT_TRUE(std::equal(first_picture.pixels.begin() + below_clock, first_picture.pixels.end(),
                           later.pixels.begin() + below_clock, later.pixels.end()));
}

TEST_F(LauncherScreenTest, KeysAloneLeadFromAnEmptyShelfToACartridgeAndItsOptions) {
    // The cartridge on the shelf is not imported yet, so Return leads to the file browser instead
    // of a game.
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_TRUE(window.find("Choose a cartridge dump"));
    EXPECT_EQ(window.focused(), "belvan.vkc");
    window.press(Qt::Key_Up);
    EXPECT_EQ(window.focused(), "Up") << "which lies below all rows";
    // However many rows lie between, the key is repeated until the dump has the focus again.
    while (window.focused() != "belvan.vkc") {
        window.press(Qt::Key_Up);
    }
    window.press(Qt::Key_Return);
    wait_for_import();
    EXPECT_TRUE(window.find("Import complete."));
    EXPECT_EQ(shelf().selected_id(), "belvan");

    window.press(Qt::Key_C);
    window.settle();
    EXPECT_TRUE(window.find("This cartridge is imported and verified."));
    EXPECT_EQ(window.focused(), "Open cache folder");
    window.press(Qt::Key_Escape);
    window.settle();
    EXPECT_FALSE(window.find("Open cache folder"));
    // Right turns the shelf from belvan to corrith only if closing the options gave the focus back
    // to it.
    window.press(Qt::Key_Right);
    EXPECT_EQ(shelf().selected_id(), "corrith") << "the shelf has the focus back";
}

// Two Page Downs reach the settings, Down and Return open the section Application, and two Ups
// pass the section above it and end on the tab. Down must then lead to Application, the open
// section, and not to the first one in the list.
TEST_F(LauncherScreenTest, DownFromTheTabsComesBackToTheSectionThatIsOpen) {
    for (const int key : {Qt::Key_PageDown, Qt::Key_PageDown, Qt::Key_Down, Qt::Key_Return,
                          Qt::Key_Up, Qt::Key_Up}) {
        window.press(key);
    }
    EXPECT_EQ(window.focused(), "Settings");
    window.press(Qt::Key_Down);
    EXPECT_EQ(window.focused(), "Application");
}

TEST_F(LauncherScreenTest, EveryPageOpens) {
    constexpr std::pair<const char*, const char*> PAGES[] = {
        {"shelf", "Tarsel"},
        {"mods", "No mods yet. Install a .zip, or read a source to browse what it lists."},
        {"settings", "Theme"},
        {"about", "This build"}};
    ShellModel& shell = screen.root().shell();
    // A page that is added to the shell fails here until it has a row in the table, so none goes
    // unopened.
    EXPECT_EQ(shell.pages().size(), std::ssize(PAGES));
    for (const auto& [page, words] : PAGES) {
        shell.select(page);
        window.settle();
        EXPECT_EQ(shell.current(), page);
        EXPECT_TRUE(window.find(words)) << page;
    }
    // Pages can open and still log a warning or an error; those lines gather in complaints, which
    // open() emptied.
    EXPECT_THAT(window.complaints, testing::IsEmpty());
}

// Each Escape goes one step outwards: from the row Theme to its section, from the section to the
// shelf, and from the shelf to the question whether to quit.
TEST_F(LauncherScreenTest, EscapeLeadsOutStepByStep) {
    window.press(Qt::Key_PageDown);
    window.press(Qt::Key_PageDown);
    window.press(Qt::Key_Right);
    EXPECT_EQ(window.focused(), "Theme");
    EXPECT_TRUE(window.find("Sections"));
    window.press(Qt::Key_Escape);
    EXPECT_EQ(window.focused(), "Appearance") << "left and right change what the rows hold";
    window.press(Qt::Key_Escape);
    EXPECT_EQ(screen.root().shell().current(), "shelf");
    window.press(Qt::Key_Escape);
    window.settle();
    EXPECT_TRUE(window.find("Quit tavrel"));
}

TEST_F(LauncherScreenTest, ButtonsStayWhereTheyWereDraggedWhenTheWindowCloses) {
    screen.root().shell().select("settings");
    screen.settings().select_section("controls");
    window.settle();
    window.kit.input().focus(static_cast<Pressable*>(window.find("Arrange on-screen buttons")));
    window.press(Qt::Key_Return);
    window.settle();
    const QPointF a = LauncherWindow::middle_of(*window.find("touch A"));
    // The finger moves the button 100 points to the left and lifts, and no picture passes before
    // the closing is claimed, so the new place has to be kept without further steps by the user.
    window.touch(QEventPoint::Pressed, a);
    window.touch(QEventPoint::Updated, a + QPointF(-100, 0));
    window.touch(QEventPoint::Released, a + QPointF(-100, 0));
    EXPECT_FALSE(screen.claim_closing({}));
    // A new store shares nothing with window.settings but the folder, so a changed layout seen
    // here must have been saved and not just held in memory.
    EXPECT_FALSE(Gen2OptionsStore(window.folders).current().touch_layout.is_default());
    window.settings.current().touch_layout = {};
}

TEST_F(LauncherScreenTest, ALongErrorBeginsInsideTheSmallestWindow) {
    // Calling open() again keeps the screen of the fixture and only resets the window's state and
    // size, so the same launcher now has to fit into 320 by 288.
    LauncherWindow::open(320, 288);
    screen.root().show_status(
        {LauncherStatus::Kind::ERROR, "Import stopped.", std::string(2000, 'x')});
    window.settle();
    const QQuickItem* heading = window.find("Import stopped.");
    ASSERT_TRUE(heading);
    // The 2000 letters need far more height than 288. A message centred by its full height would
    // begin above the upper edge, with its heading at a negative y.
    EXPECT_GT(LauncherWindow::middle_of(*heading).y(), 10);
}

TEST_F(LauncherScreenTest, KeysReachAnErrorThatCoversTheCartridge) {
    // Used twice, because the first error is dismissed by its button and the second by Escape.
    const auto fail = [&] {
        screen.root().show_status({LauncherStatus::Kind::ERROR, "It did not work."});
        window.settle();
    };
    const ToastModel& toast = *screen.root().shell().toast();
    fail();
    window.press(Qt::Key_Down);
    EXPECT_EQ(window.focused(), "Dismiss");
    window.press(Qt::Key_Up);
    EXPECT_EQ(window.focused(), "") << "the shelf has no words of its own";
    window.press(Qt::Key_Down);
    window.press(Qt::Key_Return);
    EXPECT_FALSE(toast.shown());
    // With the error gone the keys belong to the shelf again, so Right turns it from tarsel to
    // miravo.
    window.press(Qt::Key_Right);
    EXPECT_EQ(shelf().selected_id(), "miravo");

    fail();
    EXPECT_TRUE(window.find("Dismiss")) << "the hint of the key";
    // The error uses up this Escape. If the key also reached the page below, the question whether
    // to quit would open.
    window.press(Qt::Key_Escape);
    EXPECT_FALSE(toast.shown());
    EXPECT_FALSE(window.find("Dismiss"));
    EXPECT_FALSE(window.find("Quit tavrel"));
}

TEST_F(LauncherScreenTest, ALongTextIsReadInBothDirections) {
    LauncherWindow::open(844, 390);
    // From the shelf, the first page, Page Up goes round to the last one, about.
    window.press(Qt::Key_PageUp);
    window.settle();
    // The heading's height in the window, which falls as the text scrolls on. find() asks whether
    // an item is visible and not where it lies, so the heading is still found above the upper
    // edge.
    const auto top = [&] { return window.find("This build")->mapToScene({0, 0}).y(); };
    const double start = top();
    for (int i = 0; i < 12; ++i) {
        window.press(Qt::Key_Down);
    }
    window.settle();
    // Twelve presses have to move the text by more than the window's height of 390, so that its
    // later parts can be read.
    EXPECT_LT(top(), start - 390);
    int ups = 0;
    // Goes up until the tab has the focus, with 20 presses as the limit. Needing more than 3 shows
    // that the text scrolls back piece by piece before the focus leaves it.
    for (; window.focused() != "About" && ups < 20; ++ups) {
        window.press(Qt::Key_Up);
    }
    window.settle();
    EXPECT_GT(ups, 3) << "page by page";
    EXPECT_GE(top(), start) << "the tab comes after the text's beginning";
}

TEST_F(LauncherScreenTest, MouseWheelAndFingerTurnTheShelf) {
    const QPointF middle = LauncherWindow::middle_of(*window.find("Tarsel"));
    window.wheel(middle, -1);
    window.settle();
    EXPECT_EQ(shelf().selected_id(), "miravo");

    // The distance between two neighbours on the shelf; ostrin lies one place to the right of
    // miravo.
    const double stride = shelf().cartridge("ostrin")->place().area.centre().x -
                          shelf().cartridge("miravo")->place().area.centre().x;
    window.mouse(QEvent::MouseButtonPress, middle);
    // A drag of 0.7 strides is past the halfway point, so on release the shelf goes on to the next
    // cartridge and does not fall back. With a stride of 300 the pointer moves 210.
    window.mouse(QEvent::MouseMove, middle - QPointF(stride * 0.7, 0));
    // mouse() sends the event and lets no picture pass, so the shelf needs this to follow.
    window.run();
    EXPECT_FALSE(shelf().cartridge("miravo")->in_the_middle()) << "it follows the pointer";
    window.mouse(QEvent::MouseButtonRelease, middle - QPointF(stride * 0.7, 0));
    window.settle();
    EXPECT_EQ(shelf().selected_id(), "ostrin");

    // With ostrin in the middle, miravo lies one stride to its left, and that is where the finger
    // taps.
    const QPointF side = middle - QPointF(stride, 0);
    window.touch(QEventPoint::Pressed, side);
    window.touch(QEventPoint::Released, side);
    window.settle();
    EXPECT_EQ(shelf().selected_id(), "miravo");
    EXPECT_FALSE(window.find("Choose a cartridge dump")) << "a tap at the side only turns";
    EXPECT_FALSE(shelf().cartridge("miravo")->hovered()) << "no finger rests on it";
}

/// Of those that are seen.
std::vector<const CartridgeFace*> faces_below(const QQuickItem& item) {
    std::vector<const CartridgeFace*> faces;
    for (const QQuickItem* const child : item.childItems()) {
        if (const auto* const face = qobject_cast<const CartridgeFace*>(child);
            face && face->isVisible()) {
            faces.push_back(face);
        }
        // The search goes on below each child, whether or not it is a face or visible. In Qt an
        // item below a hidden one is not visible either, so nothing hidden gets into the list.
        std::ranges::copy(faces_below(*child), std::back_inserter(faces));
    }
    return faces;
}

// A face drawn between pixels or scaled would look blurred, so its edges must meet whole pixels of
// the device at each of these sizes. The odd width matters: the middle of 1621 is 810.5.
TEST_F(LauncherScreenTest, PicturesThatRestOnTheShelfLieOnWholePixels) {
    for (const auto& [width, height] :
         {WindowSize{360, 420}, {960, 720}, {1621, 900}, {2000, 1130}}) {
        SCOPED_TRACE(width);
        LauncherWindow::open(width, height);
        window.settle();
        const double ratio = window.platform.window().effectiveDevicePixelRatio();
        const auto faces = faces_below(*window.platform.window().contentItem());
        EXPECT_EQ(faces.size(), 3U);
        for (const CartridgeFace* const face : faces) {
            const QRectF scene = face->mapRectToScene(face->area());
            // Turns points into device pixels. At a ratio of 1.5 an edge at 100 lands on pixel
            // 150, while one at 101 lands on 151.5, half a pixel off and far over the limit of
            // 0.01.
            const QRectF area(ratio * scene.topLeft(), ratio * scene.size());
            const QRect whole = area.toRect();
            // The image has as many pixels as the area it fills, so it is drawn one to one.
            EXPECT_EQ(whole.size(), face->image(Fade::NONE).size());
            EXPECT_LT((QRectF(whole).topLeft() - area.topLeft()).manhattanLength(), 0.01);
            // The corner is taken from a QRectF because QRect::bottomRight() lies one pixel short
            // of the true edge.
            EXPECT_LT((QRectF(whole).bottomRight() - area.bottomRight()).manhattanLength(), 0.01);
        }
    }
}

TEST_F(LauncherScreenTest, ADumpIsDroppedOnTheWindow) {
    // The events hold just a pointer to this data, so it is declared before them and outlives
    // them.
    QMimeData files;
    files.setUrls({QUrl::fromLocalFile(QString::fromStdString(text_of_path(dump("corrith"))))});
    const QPointF point(400, 400);
    QDragEnterEvent enter(point.toPoint(), Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&window.platform.window(), &enter);
    EXPECT_TRUE(enter.isAccepted());
    // The sign belongs to the time between the enter event and the drop; the drop takes it away
    // and starts the import at once.
    EXPECT_TRUE(window.find("Drop it here to import it."));
    QDropEvent drop(point, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&window.platform.window(), &drop);
    EXPECT_FALSE(window.find("Drop it here to import it."));
    EXPECT_TRUE(screen.root().busy());
    wait_for_import();
    EXPECT_EQ(shelf().selected_id(), "corrith");
    EXPECT_TRUE(shelf().selected_cartridge()->imported());
}

TEST_F(LauncherScreenTest, KeysLeadToEveryControlOfEveryPage) {
    for (const auto& [width, height] : WINDOW_SIZES) {
        SCOPED_TRACE(std::to_string(width) + "x" + std::to_string(height));
        LauncherWindow::open(width, height);
        for (const char* const page : {"shelf", "mods", "about", "settings"}) {
            screen.root().shell().select(page);
            window.settle();
            EXPECT_THAT(walk(window), testing::IsEmpty()) << page;
        }
        // The loop above ends with "settings", so that page is open while its sections take their
        // turns.
        for (const SettingSection& section : setting_sections()) {
            screen.settings().setProperty("section", QString::fromStdString(section.id));
            window.settle();
            EXPECT_THAT(walk(window), testing::IsEmpty()) << section.id;
        }
    }
}

TEST_F(LauncherScreenTest, EveryControlOfEveryPageCanBePressed) {
    const auto press_all_of = [&](const char* page, const std::string& section = "") {
        // The way to the page is handed over as a function, so press_all() can go there as often
        // as it needs, even after a press has led elsewhere.
        const auto complaints = press_all(window, [&] {
            screen.root().shell().select(page);
            screen.settings().setProperty("section", QString::fromStdString(section));
            window.run();
        });
        EXPECT_THAT(complaints, testing::IsEmpty()) << page << " " << section;
    };
    for (const char* const page : {"shelf", "mods", "about"}) {
        press_all_of(page);
    }
    for (const SettingSection& section : setting_sections()) {
        press_all_of("settings", section.id);
    }
}

TEST_F(LauncherScreenTest, KeysLeadToEveryButtonOfAQuestion) {
    // The cartridge is imported first, so that there is a cache the question can offer to delete.
    screen.root().import_rom_path(dump("belvan"));
    wait_for_import();
    screen.root().manage("belvan");
    window.settle();
    // Makes sure that the question is open; otherwise the walk would go over the bare shelf and
    // prove nothing.
    ASSERT_TRUE(window.find("Delete cache"));
    EXPECT_THAT(walk(window), testing::IsEmpty());
}

// Lays the page out wide, shrinks the window in one step and checks that the parts of a line still
// share one height.
TEST_F(LauncherScreenTest, LinesKeepTheirPlacesInAWindowThatIsSuddenlySmall) {
    window.platform.window().resize(1366, 768);
    screen.root().shell().select("settings");
    screen.settings().setProperty("section", "controls");
    window.settle();
    window.platform.window().resize(700, 500);
    window.settle();
    const auto height_of = [this](const char* text) {
        const QQuickItem* const item = window.find(text);
        // An absent text counts as -1. Should the sentence and the parts all be absent, -1 is
        // compared with -1 + 60 = 59, and the test still fails.
        return item ? LauncherWindow::middle_of(*item).y() : -1;
    };
    const double above =
        height_of("Keyboard, controller and the on-screen buttons all press the same eight.");
    for (const char* const part : {"Up", "Up, W   Pad: D-pad up, Left stick up", "Change"}) {
        // The name, the keys and the button of the first line have their middles 60 below the
        // sentence's, give or take 2: for a sentence at 150, between 208 and 212.
        EXPECT_NEAR(height_of(part), above + 60, 2) << part;
    }
}

TEST_F(LauncherScreenTest, TheKeyOfPlayIsNamedWhileItPlays) {
    const auto badge = [&] {
        return window.find("Add cartridge")->property("badge").toString().toStdString();
    };
    EXPECT_EQ(badge(), "Enter");
    window.press(Qt::Key_Up);
    EXPECT_EQ(window.focused(), "Play") << "a tab";
    // Enter would now press the tab, so the button on the shelf may not claim that key until the
    // focus is back.
    EXPECT_EQ(badge(), "");
    window.press(Qt::Key_Down);
    EXPECT_EQ(badge(), "Enter");
}

TEST_F(LauncherScreenTest, KeysAloneInstallAModFromItsFile) {
    pack_mod("1.0.0");
    screen.root().shell().select("mods");
    window.settle();
    window.press(Qt::Key_C);
    window.settle();
    while (window.focused() != "lamp.zip") {
        const std::string before = window.focused();
        window.press(Qt::Key_Down);
        // When Down no longer moves the focus the end of the list is reached, and the test stops
        // here instead of looping for ever.
        ASSERT_NE(window.focused(), before);
    }
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_TRUE(window.find("Installed Lamp."));
    EXPECT_TRUE(std::filesystem::exists(window.folders.user / "mods/lamp/main.lua"));
    // The shared window keeps its folders from test to test and open() resets no files, so the mod
    // would still be installed for the next one.
    std::filesystem::remove_all(window.folders.user / "mods");
}

TEST_F(LauncherScreenTest, ADoubleTapOnAFolderPressesNothingInIt) {
    make_folder(folder.path() / "inner" / "deep");
    window.press(Qt::Key_Return);
    window.settle();
    const QQuickItem* const inner = window.find("inner");
    ASSERT_TRUE(inner);
    const QPointF place = LauncherWindow::middle_of(*inner);
    // The first tap opens the folder and six pictures later the second lands close by, on whatever
    // has come to lie there. If it pressed something, the browser would have gone into "deep" and
    // no longer list it.
    for (const QPointF& tap : {place, place + QPointF(20, 5)}) {
        window.touch(QEventPoint::Pressed, tap);
        window.touch(QEventPoint::Released, tap);
        window.run(6);
    }
    EXPECT_TRUE(window.find("deep"));
}

TEST_F(LauncherScreenTest, QuickClicksGoUpAFolderEach) {
    // The innermost folder is never entered; it gives "deeper" something to hold.
    make_folder(folder.path() / "inner" / "deep" / "deeper" / "deepest");
    window.press(Qt::Key_Return);
    for (const char* const name : {"inner", "deep", "deeper"}) {
        window.settle();
        ASSERT_TRUE(window.find(name));
        window.click(*window.find(name));
        // A long pause, so that the click on the next folder is not taken for the second half of a
        // double click.
        window.run(60);
    }
    // Here the clicks follow each other after six pictures, and each has to count: from deeper to
    // deep, to inner and to the folder that lists "inner". With one of them lost, the browser
    // would show "deep" instead.
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(window.find("Up"));
        window.click(*window.find("Up"));
        window.run(6);
    }
    EXPECT_TRUE(window.find("inner"));
}

} // namespace
} // namespace tavrel
