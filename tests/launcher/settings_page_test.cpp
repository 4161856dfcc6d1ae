/*
 * Works the launcher's settings and about pages like a user, with keys, clicks, touch and pad, in
 * the shared test window. The settings tests change something on the page and then look at
 * options(), the live values, or at stored(), the options file read again from disk. The about
 * tests build an AboutModel of their own, with a fake network and in one case a fake desktop, and
 * check what the model asks of them. A page must be taken down before a model that is local to its
 * test, because the window stays.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "fake_desktop.h"
#include "fake_http.h"
#include "game/core/files/files.h"
#include "game/input/input_actions.h"
#include "game/launcher/about/about_model.h"
#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/pressable.h"
#include "game/launcher/settings/setting_rows.h"
#include "game/launcher/settings/settings_model.h"
#include "launcher_window.h"
#include "services/diagnostics.h"

namespace tavrel {
namespace {

/// The page alone in a real window.
struct SettingsPageTest : testing::Test {
    SettingsPageTest() { show(); }

    void show() { show(settings); }
    // The page counts as compact below a width of 820: 390 is compact, while 844 and 960 are not.
    // Taking the model as an argument lets a test show one of its own.
    void show(SettingsModel& shown) {
        window.show(
            "PointSpace {"
            "    id: screen;"
            "    property QtObject model;"
            "    Gen2SettingsPage { settings: screen.model; anchors.fill: parent; compact: width < "
            "820 }"
            "}",
            {{"model", QVariant::fromValue<QObject*>(&shown)}});
    }

    void open(const char* section) {
        window.click(*window.find(section));
        window.settle();
    }

    Gen2Options& options() { return window.settings.current(); }
    // Reads the file anew with each call, so it proves what was written and not what is in memory.
    // A file that cannot be read is parsed as an empty Value.
    Gen2Options stored() {
        return Gen2Options::parse(read_json_file(window.settings.path()).value_or(Value()));
    }

    SettingsModel::Parts with(ModHooks& mods) const {
        return {.folders = window.folders,
                .settings = window.settings,
                .input = window.input,
                .mods = mods,
                .chain = window.platform.input(),
                .hardware = window.platform.input_hardware()};
    }

    LauncherWindow& window = LauncherWindow::open();
    SettingsModel settings{with(window.mods)};
};

TEST_F(SettingsPageTest, EveryChangeCountsAndIsWrittenAtOnce) {
    bool themed = false;
    settings.appearance_changed.listen([&] { themed = true; });
    // No button confirms the change: the second Right switches the theme, which tells the listener
    // and writes the file.
    window.press(Qt::Key_Right);
    window.press(Qt::Key_Right);
    EXPECT_EQ(stored().ui_theme, "dark");
    EXPECT_TRUE(themed);
    EXPECT_TRUE(window.find("Saved."));

    open("Application");
    window.click(*window.find("Window"));
    window.settle();
    window.tap(*window.find("Borderless"));
    window.settle();
    EXPECT_EQ(stored().video_mode, "borderless");
}

TEST_F(SettingsPageTest, ALevelFollowsThePointerOnItsBar) {
    open("Application");
    const QQuickItem& row = *window.find("Music volume");
    // 20 in from the right edge and 14 above the lower one, which is on the bar near its full end.
    const QPointF end = row.mapToScene({row.width() - 20, row.height() - 14});
    window.mouse(QEvent::MouseButtonPress, end);
    window.mouse(QEvent::MouseButtonRelease, end);
    EXPECT_EQ(options().music_volume, 10);
    window.mouse(QEvent::MouseButtonPress, end);
    // Ends at width - 20 - width = -20, left of the row. The drag goes on outside it, and the
    // level stops at 0.
    window.mouse(QEvent::MouseMove, end - QPointF(row.width(), 0));
    window.mouse(QEvent::MouseButtonRelease, end - QPointF(row.width(), 0));
    EXPECT_EQ(options().music_volume, 0);
}

TEST_F(SettingsPageTest, SaysWhenTheFileCannotBeWritten) {
    std::filesystem::remove(window.settings.path());
    // A folder that is not empty takes the place of the file, so writing fails. clearQuirks()
    // serves here to make the model write; the same call succeeds once the folder is gone.
    std::filesystem::create_directories(window.settings.path() / "in the way");
    settings.clearQuirks();
    EXPECT_TRUE(window.find("The options file could not be written."));
    std::filesystem::remove_all(window.settings.path());
    settings.clearQuirks();
    EXPECT_TRUE(window.find("Saved."));
}

TEST_F(SettingsPageTest, KeysAloneBindAKey) {
    open("Controls");
    window.press(Qt::Key_Right); // from the rail, where the click has left the focus
    while (window.focused() != "Change") {
        window.press(Qt::Key_Up);
    }
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(window.focused(), "Add a key or button");
    EXPECT_TRUE(window.find("Esc"));
    window.press(Qt::Key_Return);
    EXPECT_TRUE(window.find("Tap a key or a controller button. Hold one to cancel."));
    EXPECT_FALSE(window.find("Esc")) << "it closes nothing now";
    // While the sheet waits for a key, Esc is a key like any other. It is bound here although B
    // has it as well, and the sheet only says so.
    window.press(Qt::Key_Escape);
    EXPECT_TRUE(window.find("Also on B.")) << "it is bound and does not close the sheet";
    window.press(Qt::Key_Return);
    // Pressed and not let go: run(60) is long enough to count as holding, which cancels. The
    // release at the end keeps P from staying down in the shared platform.
    window.platform.input().dispatch(InputEvent::key(keys::P, true));
    window.run(60);
    EXPECT_FALSE(window.find("Add a key or button")) << "a held key closes the sheet";
    EXPECT_EQ(window.focused(), "Change");
    window.platform.input().dispatch(InputEvent::key(keys::P, false));
}

TEST_F(SettingsPageTest, OnAPhoneKeysLeadFromTheRailToTheFirstControl) {
    LauncherWindow::open(390, 844);
    show();
    window.press(Qt::Key_Right);
    window.press(Qt::Key_Right);
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(settings.section(), "controls");
    EXPECT_TRUE(window.find("Controls")) << "the rail shows no names";
    window.press(Qt::Key_Down);
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_TRUE(window.find("Add a key or button"));
    EXPECT_TRUE(window.find("D-pad up")) << "not of one further down";
}

TEST_F(SettingsPageTest, ASecondPressInHasteIsNotMeantForTheSheet) {
    open("Controls");
    const Bindings before = options().controls[Button::UP];
    const QPointF change = LauncherWindow::middle_of(*window.find("Change"));
    // Nothing settles between the two clicks, so the second one comes while the sheet has only
    // just opened.
    for (int click = 0; click < 2; ++click) {
        window.mouse(QEvent::MouseButtonPress, change);
        window.mouse(QEvent::MouseButtonRelease, change);
        window.run(12);
    }
    EXPECT_TRUE(window.find("Add a key or button")) << "a press beside it would have closed it";
    window.press(Qt::Key_Escape);
    window.settle();
    // The same with keys: the second Return finds the focus on "Add a key or button" and must not
    // start the waiting for a key.
    window.press(Qt::Key_Return);
    window.press(Qt::Key_Return);
    EXPECT_EQ(window.focused(), "Add a key or button");
    EXPECT_FALSE(window.find("Tap a key or a controller button. Hold one to cancel."));
    EXPECT_EQ(options().controls[Button::UP], before);
}

TEST_F(SettingsPageTest, AnExplanationIsScrolledIntoSightWithItsRow) {
    open("Application");
    window.press(Qt::Key_Right);
    while (window.focused() != "Frame rate") {
        const std::string before = window.focused();
        window.press(Qt::Key_Down);
        // Ends the loop if Down no longer moves the focus; otherwise it would run forever.
        ASSERT_NE(window.focused(), before);
    }
    window.settle();
    for (const SettingSection& section : setting_sections()) {
        if (section.id == "app") {
            const QQuickItem* const help =
                window.find(QString::fromStdString(section.entries.back().text));
            ASSERT_TRUE(help);
            // The window is 720 high, so the lower edge of the section's last explanation must lie
            // above 720 - 72 = 648.
            EXPECT_LT(help->mapToScene({0, help->height()}).y(), 720 - 72);
        }
    }
}

TEST_F(SettingsPageTest, RemovingABindingLeavesTheFocusOnTheNext) {
    open("Controls");
    window.click(*window.find("Change"));
    window.settle();
    const Bindings before = options().controls[Button::UP];
    // The focus starts on the button below the bindings. With the 4 bindings expected here, line
    // runs 4, 3, 2: three steps up, which is the second binding.
    for (std::size_t line = before.size(); line > 1; --line) {
        window.press(Qt::Key_Up); // to the second from above
    }
    window.press(Qt::Key_Return);
    window.settle();
    // No key in between: the focus has moved to what was the third binding, so this removes it,
    // and the first and fourth remain.
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_THAT(stored().controls[Button::UP], testing::ElementsAre(before[0], before[3]));
}

TEST_F(SettingsPageTest, ButtonsAreDraggedAndStoredWhenTheSheetCloses) {
    open("Controls");
    window.click(*window.find("Arrange on-screen buttons"));
    window.settle();
    const auto place = [&] { return LauncherWindow::middle_of(*window.find("touch A")); };
    const QPointF a = place();
    window.touch(QEventPoint::Pressed, a);
    window.touch(QEventPoint::Updated, a + QPointF(-100, 0));
    window.touch(QEventPoint::Released, a + QPointF(-100, 0));
    EXPECT_NEAR(place().x(), a.x() - 100, 1);
    // The drag is seen at once, but the file keeps the usual layout until the sheet closes.
    EXPECT_TRUE(stored().touch_layout.is_default());
    window.press(Qt::Key_Escape);
    window.settle();
    EXPECT_FALSE(window.find("Arrange the buttons"));
    // Anchors are fractions of the window, so the place is divided by the width of 960. The
    // tolerance of 0.002 is about 2 pixels.
    EXPECT_NEAR(stored().touch_layout.anchor(Orientation::LANDSCAPE, VellTouchLayout::GROUP_A).x,
                (a.x() - 100) / 960, 0.002);
}

TEST_F(SettingsPageTest, KeysReachTheWholeToolbar) {
    for (const auto& [width, height] : {std::pair(960, 720), std::pair(844, 390)}) {
        LauncherWindow::open(width, height);
        settings.setProperty("section", "controls");
        show();
        QMetaObject::invokeMethod(window.find("Arrange on-screen buttons"), "click");
        window.settle();
        // Collects the names that have the focus before each of three presses. With three controls
        // the set is complete only if the presses lead from one to the next without a stop or a
        // way out of the toolbar.
        const auto walked = [&](int key) {
            std::set<std::string> names;
            for (int press = 0; press < 3; ++press) {
                names.insert(window.focused());
                window.press(key);
            }
            return names;
        };
        // Brings the focus into the toolbar; the names it passes do not matter.
        walked(Qt::Key_Up);
        const std::set<std::string> all = {"Size", "Opacity", "Done"};
        EXPECT_EQ(walked(Qt::Key_Down), all) << width;
        EXPECT_EQ(walked(Qt::Key_Up), all) << width;
        window.press(Qt::Key_Escape);
        window.settle();
    }
}

/// However many ways lead there: a pad's A accepts, and what is full takes no more.
TEST_F(SettingsPageTest, AButtonBoundToADirectionStillAccepts) {
    const auto press = [&](PadButton button) {
        window.platform.input().dispatch(InputEvent::pad_button(button, true));
        window.platform.input().dispatch(InputEvent::pad_button(button, false));
        window.settle();
    };
    // Put straight into the options, so the input has to be told by apply_options(). The pad's A
    // now also means up, and it still has to accept.
    options().controls[Button::UP].push_back(
        {BindingKind::PAD_BUTTON, static_cast<int>(PadButton::A), 0});
    window.input.apply_options();
    open("Controls");
    window.press(Qt::Key_Right);
    while (window.focused() != "Change") {
        window.press(Qt::Key_Up);
    }
    press(PadButton::A);
    ASSERT_EQ(window.focused(), "Add a key or button");
    for (int more = 0; more < 6 && window.focused() == "Add a key or button"; ++more) {
        press(PadButton::A);
        // Another button in each round, counted on from SHARE, so that the rounds add different
        // bindings until no more fit.
        press(static_cast<PadButton>(static_cast<int>(PadButton::SHARE) + more));
    }
    EXPECT_FALSE(window.find("Add a key or button")->isEnabled());
    press(PadButton::A);
    EXPECT_FALSE(window.find("Add a key or button")) << "the focus had gone to what closes";
}

TEST_F(SettingsPageTest, AButtonMayLieWhereTheToolbarWas) {
    LauncherWindow::open(844, 390);
    settings.setProperty("section", "controls");
    show();
    QMetaObject::invokeMethod(window.find("Arrange on-screen buttons"), "click"); // far below
    window.settle();
    const auto place = [&] { return LauncherWindow::middle_of(*window.find("touch A")); };
    const auto drag = [&](QPointF to) {
        const QPointF from = place();
        window.touch(QEventPoint::Pressed, from);
        window.touch(QEventPoint::Updated, to);
        window.touch(QEventPoint::Released, to);
        window.settle();
        EXPECT_LT(QLineF(place(), to).length(), 2);
    };
    const QPointF toolbar = LauncherWindow::middle_of(*window.find("Size"));
    drag(toolbar);
    const QQuickItem& size = *window.find("Size");
    EXPECT_FALSE(size.contains(size.mapFromScene(toolbar))) << "it makes way";
    drag({700, 200});
    EXPECT_EQ(LauncherWindow::middle_of(size), toolbar) << "and comes back";
    window.click(*window.find("Done"));
    window.settle();
    EXPECT_FALSE(window.find("touch A"));
}

TEST_F(SettingsPageTest, SizeAndOpacityOfTheButtonsGoBackWithTheControls) {
    const auto press = [&](const char* words, int key) {
        // The cast is unchecked, so `words` must belong to a Pressable that is on the page.
        window.kit.input().focus(static_cast<Pressable*>(window.find(words)));
        window.press(key);
        window.settle();
    };
    // Makes the bindings differ from the usual ones; otherwise the last check could hold without
    // the reset doing anything for them.
    options().controls[Button::A].clear();
    open("Controls");
    press("Arrange on-screen buttons", Qt::Key_Return);
    press("Size", Qt::Key_Right);
    press("Opacity", Qt::Key_Left);
    window.press(Qt::Key_Escape);
    const VellTouchLayout usual, layout = stored().touch_layout;
    EXPECT_GT(layout.scale, usual.scale);
    EXPECT_LT(layout.opacity, usual.opacity);
    press("Reset controls", Qt::Key_Return);
    EXPECT_TRUE(stored().touch_layout.is_default());
    EXPECT_TRUE(VellInputActions::is_default(stored().controls));
}

TEST_F(SettingsPageTest, ControlsOfModsAreBoundAndShownAsOneLikes) {
    struct : ModHooks {
        List actions() const override {
            return {Record{{"name", "mod_lamp_light"}, {"label", "LAMP"}}};
        }
    } mods;
    // A second model, with hooks of the test's own. The hooks are declared first, so they outlive
    // it.
    SettingsModel lit(with(mods));
    show(lit);
    open("Controls");
    window.click(*window.find("Mod buttons on screen"));
    EXPECT_TRUE(stored().touch_layout.mod_buttons_shown);
    // The last three keys open the sheet of the mod's action, start the waiting and give the key
    // to bind.
    for (const int key : {Qt::Key_F5, Qt::Key_Up, Qt::Key_Return, Qt::Key_Return, Qt::Key_L}) {
        window.press(key);
        window.settle();
    }
    // Kept apart from the game's own controls, under the name of the action and not its label.
    EXPECT_EQ(stored().mod_controls["mod_lamp_light"], (Bindings{{BindingKind::KEY, keys::L, 0}}));
    window.press(Qt::Key_Escape);
    window.settle();
    EXPECT_TRUE(window.find("L")) << "beside its name";
    window.show("Item { }"); // the page goes before what it shows
}

TEST_F(SettingsPageTest, BugsAreChosenOneByOneAndGoBackTogether) {
    // Asks the file each time. The check is about Quirk{0} and the click about the first quirk
    // listed, so the two must be the same.
    const auto reproduced = [&] { return stored().rules->reproduces(Quirk{0}); };
    const bool usual = options().rules->reproduces(Quirk{0});
    open("Gameplay");
    window.click(*window.find("Which bugs..."));
    window.settle();
    window.click(*window.find(settings.quirks()[0].toMap()["title"].toString()));
    window.settle();
    EXPECT_EQ(reproduced(), !usual);
    window.click(*window.find("Back to Current"));
    window.settle();
    EXPECT_EQ(reproduced(), usual);
    // With nothing changed any more there is nothing to go back to, so the button disappears.
    EXPECT_FALSE(window.find("Back to Current"));
}

TEST(AboutModel, AsksForUpdatesOneAtATime) {
    LauncherWindow& window = LauncherWindow::open();
    FakeHttp http;
    EditionFacts facts;
    bool busy = true;
    std::vector<std::string> told;
    AboutModel about({.options = window.settings.current(),
                      .facts = facts,
                      .desktop = window.platform.desktop(),
                      .http = http,
                      .project = {"https://code.example/owner/name", ""},
                      .busy = [&] { return busy; },
                      .tell = [&](const LauncherStatus& status) { told.push_back(status.title); }});
    // While busy() is true no request is made. The second call makes the only one, and the third
    // is turned away while that is open.
    about.checkForUpdates();
    busy = false;
    about.checkForUpdates();
    ASSERT_EQ(http.requests.size(), 1U);
    EXPECT_GT(http.requests[0].max_seconds, 0);
    about.checkForUpdates();
    EXPECT_EQ(told.back(), "The update check could not start.");
    EXPECT_EQ(about.update(), "Checking...");

    http.send(R"({"tag_name": "v99"})");
    EXPECT_EQ(about.update_tone(), "accent");
    EXPECT_EQ(told.back(), about.update().toStdString());
    about.checkForUpdates();
    http.fail();
    EXPECT_EQ(about.update(), "The check did not reach the network.");
}

TEST(AboutPage, AProblemIsReportedWithItsDetails) {
    LauncherWindow& window = LauncherWindow::open();
    FakeDesktop desktop;
    FakeHttp http;
    const EditionFacts facts;
    const FixedClock clock;
    const Launch launch{{}, {}, false};
    Gen2Diagnostics diagnostics(launch, window.folders, clock, window.log, "1");
    AboutModel about({.options = window.settings.current(),
                      .facts = facts,
                      .desktop = desktop,
                      .http = http,
                      .diagnostics = &diagnostics,
                      .project = {"https://code.example/owner/name", ""}});
    window.show(
        "PointSpace {"
        "    id: screen;"
        "    property QtObject model;"
        "    Gen2AboutPage { about: screen.model; anchors.fill: parent }"
        "}",
        {{"model", QVariant::fromValue<QObject*>(&about)}});
    const auto press = [&](const char* words) {
        window.click(*window.find(words));
        window.settle();
    };
    press("Report a bug");
    press("Copy the details");
    EXPECT_EQ(desktop.copied, diagnostics.summary());
    press("Save a report file");
    EXPECT_EQ(desktop.opened, window.folders.user);
    const std::string saved = about.report().toStdString();
    ASSERT_TRUE(saved.starts_with("Saved ")) << saved;
    // "Saved " has 6 characters and the rest is the path. remove() gives true only if the file was
    // there, so this both checks and tidies up.
    EXPECT_TRUE(std::filesystem::remove(saved.substr(6)));
    press("Open an issue on GitHub");
    EXPECT_TRUE(desktop.address.starts_with("https://code.example/owner/name/issues"));
    diagnostics.shut_down();
    window.show("Item { }"); // the page goes before what it shows
}

} // namespace
} // namespace tavrel
