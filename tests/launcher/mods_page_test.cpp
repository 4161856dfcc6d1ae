/*
 * Plays a user of the launcher's mods page: mods are followed, downloaded, switched on, updated
 * and removed through a ModsModel, in some tests by key, click or touch on the page itself. A
 * request stays open until the test answers it with http.send or http.fail, so the state in
 * between can be checked. A question to the user lands in `sheet`, and the test runs one of its
 * actions to go on. What came of it is read from status(), lines() and the host's loaded mods.
 */
#include "game/launcher/mods/mods_model.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "fake_http.h"
#include "game/core/files/files.h"
#include "launcher_window.h"
#include "test_dumps.h"
#include "tests/full_disk.h"
#include "walk.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* FEED = "https://ada.example/index.json";

// Members are built from top to bottom and torn down in reverse. The model uses the host, the
// session and http, so it stands last and goes first; `sheet` stands above it because the ask
// callback writes there.
struct ModsPageTest : testing::Test, TestDumps {
    ~ModsPageTest() override { // the window's folder outlives a test
        // Whatever the mods code writes to the user folder belongs in this list, or the next test
        // would find it. Names that do not exist are no error for remove_all.
        for (const char* const name : {"mods", "mod_indexes.json", "mod_index_cache",
                                       "mod_origins.json", "mods_disabled.json"}) {
            fs::remove_all(folders.user / name);
        }
    }

    // An index with one mod. Only the version varies and the download address stays the same, so
    // the archive a test sends decides what really gets installed.
    static std::string feed(const std::string& version) {
        return R"({"schema_version": 1, "name": "Lamps", "mods": [{"id": "lamp", "name": "Lamp",)"
               R"( "version": ")" +
               version + R"(", "download": "https://ada.example/lamp.zip"}]})";
    }
    std::string archive(const std::string& version) const {
        return read_text_file(pack_mod(version)).value_or("");
    }
    std::string lines() const {
        std::string lines;
        for (const QVariant& group : model.groups()) {
            for (const QVariant& row : group.toMap()["rows"].toList()) {
                lines += row.toMap()["line"].toString().toStdString() + "\n";
            }
        }
        return lines;
    }
    // Answers the open question by the label of a button. The sheet must be careful exactly when
    // the picked button is the DANGER one, so a harmless button on a careful sheet fails here. A
    // failed ASSERT ends just this helper, not the test that called it.
    void answer(const std::string& title, const std::string& named, const std::string& label) {
        ASSERT_TRUE(sheet);
        EXPECT_EQ(sheet->content.title, title);
        EXPECT_THAT(sheet->content.texts[0].words, HasSubstr(named));
        // Emptied before the action runs, because an action may raise the next question through
        // the same `sheet`. The local keeps the old one alive meanwhile.
        const auto asked = std::exchange(sheet, {});
        const auto& actions = asked->content.actions;
        const auto action = std::ranges::find(actions, label, &QuestionSheet::Button::label);
        ASSERT_NE(action, actions.end());
        EXPECT_EQ(asked->careful(), action->variant == Gen2LauncherTheme::DANGER);
        action->run();
    }
    // Writes a mod straight into the mods folder, past the installer and any source, so it counts
    // as nobody's own. Its version is 1.0.0, which makes a feed with 1.1.0 an update. The session
    // has to reload before it is loaded.
    void put(const std::string& id, std::string_view script = IDLE_SCRIPT) const {
        const fs::path mod = folders.user / "mods" / id;
        make_folder(mod);
        write_file(
            mod / "mod.json",
            R"({"version": "1.0.0", "api_version": 60, "entry": "main.lua", "id": ")" + id + "\"}");
        write_file(mod / "main.lua", script);
    }
    void show(int width = 960, int height = 720) {
        open_page(width, height);
        window.settle();
    }
    // Leaves out the settling that show() adds, for a test that looks while the rows are still
    // being made.
    void open_page(int width, int height) {
        LauncherWindow::open(width, height);
        session.reload_mods();
        model.refresh();
        window.show(
            "PointSpace {"
            "    id: screen;"
            "    property QtObject model;"
            "    Gen2ModsPage { mods: screen.model; anchors.fill: parent }"
            "}",
            {{"model", QVariant::fromValue<QObject*>(&model)}});
    }
    std::string status() const { return model.status().toStdString(); }

    LauncherWindow& window = LauncherWindow::open();
    const Folders& folders = window.folders;
    FakeHttp http;
    Launch launch{{}, {}, false};
    GameLibrary library{folders, facts};
    Gen2ModHost host{{folders, window.log, library, window.settings.current()}};
    ActiveRules rules;
    SaveSlots saves;
    DeferredCalls deferred;
    App app{deferred};
    Gen2GameRuntime session{{launch,
                             folders,
                             facts,
                             window.log,
                             window.settings,
                             rules,
                             host,
                             saves,
                             app,
                             nullptr,
                             {},
                             {}}};
    std::unique_ptr<QuestionSheet> sheet;
    ModsModel model{{.folders = folders,
                     .host = host,
                     .session = session,
                     .http = http,
                     .images = window.platform.images(),
                     .player_launch = true,
                     .ask = [this](auto question) { sheet = std::move(question); },
                     .play_sound = [](const char*) {},
                     .choose_archive = [] {}}};
};

TEST_F(ModsPageTest, AModComesFromASourceAndIsKeptNew) {
    EXPECT_FALSE(model.follow("http://ada.example"));
    ASSERT_TRUE(model.follow("https://ada.example"));
    EXPECT_TRUE(model.busy());
    http.send(feed("1.0.0"));
    EXPECT_FALSE(model.busy());
    EXPECT_EQ(status(), "Lamps lists 1 mod.");
    EXPECT_EQ(lines(), "lamp  1.0.0  Not installed\n");

    model.download("lamp");
    model.download("lamp"); // one at a time
    http.fail();
    EXPECT_EQ(status(), "Lamp could not be downloaded (HTTP 0).");
    model.download("lamp");
    http.send("no archive");
    EXPECT_THAT(status(), HasSubstr("Lamp was not installed: "));
    model.download("lamp");
    http.send(archive("1.0.0"));
    EXPECT_EQ(status(), "Installed Lamp.");
    EXPECT_EQ(lines(), "lamp  1.0.0\n");
    // Installed does not mean running: a mod fresh from a source stays off until the user has
    // agreed.
    answer("Run Lamp?", "ada.example", "Leave it off");
    EXPECT_TRUE(host.loaded().empty()) << "it waits";
    model.enable("lamp", true);
    EXPECT_TRUE(host.loaded().empty());
    {
        // The disk is full only within this block. The agreement has to be written down to count,
        // so the question comes again afterwards.
        const FullDisk disk(100); // too small for what the user agrees to
        answer("Run Lamp?", "ada.example", "Switch it on");
        EXPECT_THAT(status(), HasSubstr("could not be written"));
    }
    model.enable("lamp", true);
    answer("Run Lamp?", "ada.example", "Switch it on");
    EXPECT_EQ(status(), "Lamp is on.");
    EXPECT_EQ(host.loaded().size(), 1U);

    model.update(); // there is none: it looks for some
    // With nothing known to update, the call above turned into a fresh look at the sources. What
    // it finds is announced but not fetched.
    http.send(feed("1.1.0"));
    EXPECT_EQ(status(), "1 mod update is available. Choose its download button to install.");
    EXPECT_EQ(lines(), "lamp  1.0.0  1.1.0 available\n");
    model.read(FEED);
    http.send(feed("1.1.0"));
    EXPECT_EQ(status(), "Lamps lists 1 mod.  1 can be updated.");
    // Now 1.1.0 is known from the index, so the same call downloads it and runs it without a new
    // question.
    model.update();
    http.send(archive("1.1.0"));
    EXPECT_EQ(status(), "Updated 1 mod.");
    EXPECT_EQ(model.updates(), 0);
    EXPECT_EQ(host.loaded().at("lamp"), "1.1.0") << "its source is known";
    model.read(FEED);
    http.fail();
    EXPECT_THAT(status(), HasSubstr("Showing the copy saved"));
    model.update();
    http.fail();
    EXPECT_EQ(status(), "1 source could not be read.");

    const std::string zip = "https://ada.example/lamp.zip";
    std::vector<std::string> asked;
    for (const HttpRequest& request : http.requests) {
        asked.push_back(request.address);
    }
    // Each entry is one step above: the follow, three downloads (failed, no archive, installed),
    // the look for updates, the explicit read, the download of 1.1.0, the failed read and the
    // failed update. That makes 9; a request from the doubled download would be a tenth.
    EXPECT_THAT(asked, ElementsAre(FEED, zip, zip, zip, FEED, FEED, zip, FEED, FEED));
    model.enable("lamp", false);
    EXPECT_TRUE(host.loaded().empty());
    model.remove("lamp");
    EXPECT_FALSE(sheet) << "it can be had again";
    EXPECT_EQ(lines(), "lamp  1.1.0  Not installed\n");
}

TEST_F(ModsPageTest, ASourceReplacesWhatIsNotItsOwnOnlyIfTheUserAgrees) {
    Gen2ModInstaller(folders, host.state, host.stored_options).install_zip(pack_mod("1.0.0"));
    session.reload_mods();
    ASSERT_TRUE(model.follow("https://ada.example"));
    http.send(feed("1.2.0"));
    EXPECT_EQ(host.loaded().size(), 1U) << "what is there already is not asked about";
    model.remove("lamp");
    // Its origin is unknown, so unlike a source's own mod it is deleted only after a question.
    answer("Delete mod", "a file or an unknown source", "Delete");
    Gen2ModInstaller(folders, host.state, host.stored_options).install_zip(pack_mod("1.0.0"));
    session.reload_mods();
    model.refresh();

    model.update();
    EXPECT_FALSE(model.busy());
    // The mod was running, so the wording says that the new one will run at once. Agreeing here
    // covers that, and it is loaded without a second question.
    answer("Replace mod", "would replace it and run at once.", "Replace");
    // The index promised 1.2.0 but the archive holds 1.1.0. The archive decides what counts as
    // installed, and 1.2.0 is no longer offered, or the same archive would be fetched again and
    // again.
    http.send(archive("1.1.0"));
    EXPECT_EQ(host.loaded().at("lamp"), "1.1.0");
    EXPECT_EQ(lines(), "lamp  1.1.0\n") << "the archive has no newer one";

    model.follow("https://bob.example");
    http.send(feed("1.3.0"));
    model.unfollow(FEED);
    // The mod still belongs to the first source although that is no longer followed. Taking it
    // from the second replaces another's mod, so the question names the old source.
    model.download("lamp");
    answer("Replace mod", FEED, "Replace");
    http.send(archive("1.3.0"));
    model.download("lamp");
    EXPECT_FALSE(sheet);
    http.fail();
}

TEST_F(ModsPageTest, AnUpdateMayLeaveOutWhatIsNotTheSourcesOwn) {
    const auto both = [](const std::string& version) {
        std::string list;
        for (const std::string id : {"lamp", "torch"}) {
            list += (list.empty() ? "" : ", ") + (R"({"id": ")" + id) +
                    R"(", "download": "https://ada.example/)" + id + R"(.zip", "version": ")" +
                    version + "\"}";
        }
        return R"({"schema_version": 1, "mods": [)" + list + "]}";
    };
    // This torch is not the source's own, while lamp below comes from the source. Both get an
    // update to 1.1.0, but only torch needs the question.
    put("torch");
    session.reload_mods();
    ASSERT_TRUE(model.follow("https://ada.example"));
    http.send(both("1.0.0"));
    model.download("lamp");
    http.send(archive("1.0.0"));
    model.read(FEED);
    http.send(both("1.1.0"));
    // Drops whatever the download may have asked, so that a sheet seen after update() is surely
    // its own.
    sheet.reset();
    model.update();
    ASSERT_TRUE(sheet);
    ASSERT_EQ(sheet->content.actions.size(), 2U);
    EXPECT_EQ(sheet->content.actions[1].label, "Update only the others");
    std::exchange(sheet, nullptr)->act(1);
    // One archive is enough to end the work, which shows that torch was not fetched.
    http.send(archive("1.1.0"));
    EXPECT_FALSE(model.busy());
    EXPECT_EQ(lines(), "lamp  1.1.0\ntorch  1.0.0  1.1.0 available\n");
}

TEST_F(ModsPageTest, WhatReplacesAModThatDidNotRunWaitsForTheUser) {
    const fs::path list = folders.user / "mods_disabled.json";
    model.follow("https://ada.example");
    http.send(feed("1.2.0"));
    for (const bool broken : {false, true}) {
        SCOPED_TRACE(broken ? "nobody could read it" : "it was off");
        put("lamp");
        if (broken) {
            write_file(folders.user / "mods/lamp/mod.json", std::string_view("{"));
        } else {
            host.state.set_enabled("lamp", false);
        }
        session.reload_mods();
        model.refresh();
        model.download("lamp");
        // The full stop matters: a running mod gets "would replace it and run at once.", which
        // this text would not match.
        answer("Replace mod", "would replace it.", "Replace");
        http.send(archive("1.2.0"));
        // The list of switched-off mods must not be all that holds the new mod back. Without it, a
        // reload still may not run what the user has not agreed to.
        fs::remove(list); // as if it were lost
        session.reload_mods();
        EXPECT_TRUE(host.loaded().empty());
        // In the unreadable case the question about running is open already; for the mod that was
        // off, switching it on brings the question.
        if (!broken) {
            model.enable("lamp", true);
        }
        answer("Run Lamp?", "ada.example", "Leave it off");
        model.remove("lamp");
    }
}

TEST_F(ModsPageTest, ASourceThatIsFollowedMeanwhileIsReadToo) {
    model.update();
    EXPECT_EQ(status(), "There is no source to ask. Add one under Sources.");
    model.follow("https://ada.example");
    model.follow("https://bob.example");
    model.follow("https://eve.example");
    model.unfollow("https://eve.example/index.json");
    // The model stays busy until a third answer, although two sources are left by now.
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(model.busy());
        http.send(feed("1.0.0"));
    }
    EXPECT_FALSE(model.busy());
    for (const QVariant& source : model.sources()) {
        EXPECT_THAT(source.toMap()["line"].toString().toStdString(), HasSubstr("1 mod  read"));
    }
    model.follow("https://eve.example");
    http.fail();
    // With no copy saved from an earlier read, a failure leaves the source unread, but it stays in
    // the list.
    EXPECT_EQ(model.sources().back().toMap()["line"], "Not read yet");
}

TEST_F(ModsPageTest, HundredsOfModsStopNoWindow) {
    std::string list;
    for (int i = 0; i < 40; ++i) {
        const std::string id = "lamp" + std::to_string(i);
        list += std::string(i == 0 ? "" : ", ") + R"({"download": "https://x/a.zip", "id": ")" +
                id + R"(", "icon": "https://x/)" + id + "\"}";
    }
    model.follow("https://ada.example");
    http.send(R"({"schema_version": 1, "mods": [)" + list + "]}");
    // Not show(): settling would finish all the rows and hide that only the first ones are made at
    // once.
    open_page(960, 720);
    EXPECT_TRUE(window.find("lamp9")) << "those that are seen come at once";
    EXPECT_FALSE(window.find("lamp39"));
    window.run(40);
    EXPECT_TRUE(window.find("lamp39"));

    int lists = 0;
    QObject::connect(&model, &ModsModel::changed, [&] { ++lists; });
    const Bytes icon = window.platform.images().encode_png(Picture(8, 8, {1, 2, 3, 255}));
    // Request 0 was the index and is answered. The bound is read anew each time, since an answer
    // may lead to further requests.
    for (std::size_t answered = 1; answered < http.requests.size(); ++answered) {
        http.send(std::string(icon.begin(), icon.end()));
    }
    // If each icon announced itself, 40 icons would mean 40 rebuilt lists, so the answers have to
    // be gathered into a few signals.
    EXPECT_LE(lists, 6) << "each shows all of them anew";
    for (const QVariant& row : model.groups()[0].toMap()["rows"].toList()) {
        EXPECT_NE(row.toMap()["icon"], "");
    }
}

TEST_F(ModsPageTest, ASwitchKeepsTheFocus) {
    put("lamp");
    show();
    for (const int key : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Right, Qt::Key_Right}) {
        window.press(key);
    }
    EXPECT_EQ(window.focused(), "Open lamp");
    window.press(Qt::Key_Left);
    window.press(Qt::Key_Left);
    // No key moves the focus between the rounds. If redrawing the list lost it, the second Return
    // would miss the switch.
    for (const bool on : {false, true, false}) {
        window.press(Qt::Key_Return);
        window.settle();
        EXPECT_EQ(host.loaded().contains("lamp"), on);
    }
    window.press(Qt::Key_Right);
    window.press(Qt::Key_Return);
    ASSERT_TRUE(sheet);
    EXPECT_TRUE(sheet->careful());
    sheet->act(0);
    window.settle();
    EXPECT_TRUE(window.find("lamp was removed."));
    EXPECT_THAT(window.complaints, testing::IsEmpty());
}

TEST_F(ModsPageTest, TapsThatFollowTheOneOnAModPressNothingOnItsPage) {
    put("lamp");
    show(390, 844);
    window.tap(*window.find("lamp"));
    window.settle();
    // Only a first visit tells where Delete will lie. The page is then shown anew, so that the
    // taps start from the list.
    const QPointF place = LauncherWindow::middle_of(*window.find("Delete"));
    show(390, 844);
    // The first tap opens the mod's page, and the next two land where Delete now is. Using run(6)
    // instead of settle() keeps them close together.
    for (int tap = 0; tap < 3; ++tap) {
        window.touch(QEventPoint::Pressed, place);
        window.touch(QEventPoint::Released, place);
        window.run(6);
    }
    EXPECT_TRUE(window.find("Delete"));
    EXPECT_FALSE(sheet);
}

TEST_F(ModsPageTest, KeysLeadToEveryControl) {
    put("lamp");
    put("lantern", R"(return {register = function(self, host)
        host:register_option({key = "light", label = "LIGHT", values = {1, 2, 3}})
    end})");
    put("torch");
    model.follow("https://ada.example");
    // Gives lamp an update and the Sources view a row, so that their controls have to be reached
    // as well.
    http.send(feed("1.1.0"));
    for (const auto& [width, height] : WINDOW_SIZES) {
        SCOPED_TRACE(std::to_string(width) + "x" + std::to_string(height));
        show(width, height);
        EXPECT_THAT(walk(window), testing::IsEmpty());
        window.click(*window.find("lantern"));
        window.settle();
        EXPECT_THAT(walk(window), testing::IsEmpty()) << "one mod";
        window.press(Qt::Key_Escape);
        show(width, height);
        window.click(*window.find("Sources"));
        window.settle();
        EXPECT_THAT(walk(window), testing::IsEmpty()) << "sources";
    }
}

TEST_F(ModsPageTest, DownLeadsToNoTrashAndARemovalToACard) {
    for (const char* const id : {"lamp", "lantern", "torch"}) {
        put(id);
    }
    show();
    window.press(Qt::Key_Right);
    window.press(Qt::Key_Right);
    EXPECT_EQ(window.focused(), "Sources");
    // Down moves along the cards and passes over the remove buttons, so a hurried Return opens a
    // mod instead of deleting it.
    for (const char* const next : {"Open lamp", "Open lantern", "Open torch"}) {
        window.press(Qt::Key_Down);
        EXPECT_EQ(window.focused(), next);
    }
    window.press(Qt::Key_Left);
    EXPECT_EQ(window.focused(), "Remove torch");
    window.press(Qt::Key_Up);
    EXPECT_EQ(window.focused(), "Open lantern");
    window.press(Qt::Key_Left);
    window.press(Qt::Key_Return);
    ASSERT_TRUE(sheet);
    sheet->act(0);
    window.settle();
    EXPECT_EQ(window.focused(), "Open torch") << "which has come to its place";
}

TEST_F(ModsPageTest, ABrokenModSaysWhyWhereItStands) {
    put("lamp", "return nonsense(");
    show();
    ASSERT_FALSE(model.refusals().empty());
    const QVariantMap lamp = model.groups()[0].toMap()["rows"].toList()[0].toMap();
    EXPECT_FALSE(lamp["reason"].toString().isEmpty());
    EXPECT_EQ(lamp["reason"], model.refusals()[0].toMap()["text"]);
}

TEST_F(ModsPageTest, WhyAModIsNotLoadedComesBeforeWhatItTriedInVain) {
    put("lamp", R"(return {register = function(self, host)
        for i = 1, 30 do host:patch_content("species", 1000 + i, {}) end
        error("no oil")
    end})");
    show();
    const QVariantMap lamp = model.groups()[0].toMap()["rows"].toList()[0].toMap();
    EXPECT_THAT(lamp["reason"].toString().toStdString(), HasSubstr("no oil"));
    const QVariantList refusals = model.refusals();
    // There are 31 messages: 30 failed patches and the error that stopped the mod, which came
    // last. The error is moved to the front, 20 patches follow and one line sums up the rest: 1 +
    // 20 + 1 = 22, with 30 - 20 = 10 left to the log.
    ASSERT_EQ(refusals.size(), 22);
    EXPECT_EQ(refusals.front().toMap()["text"], lamp["reason"]);
    EXPECT_EQ(refusals.back().toMap()["text"], "The log lists 10 more.");
    window.complaints.clear(); // they were logged, too
}

TEST_F(ModsPageTest, AThousandMistakesTakeNoThousandRows) {
    put("lamp", R"(return {register = function(self, host)
        for i = 1, 900 do host:patch_content("species", 1000 + i, {name = "LAMP"}) end
    end})");
    put("torch", R"(return {register = function(self, host) host:register_page("", {}) end})");
    show();
    // Rows are limited for each mod, not for the whole: lamp's 900 mistakes get rows 0 to 19,
    // torch's single one still gets row 20, and row 21 sums up 900 - 20 = 880.
    ASSERT_EQ(model.mistakes().size(), 22);
    EXPECT_EQ(model.mistakes()[20].toMap()["name"], "torch");
    EXPECT_EQ(model.mistakes()[21].toMap()["text"], "The log lists 880 more.");
    EXPECT_TRUE(window.find("The log lists 880 more."));
    window.complaints.clear(); // they were logged, too
}

TEST_F(ModsPageTest, SettingsShowWhatHolds) {
    put("lamp", R"(return {register = function(self, host)
        host:register_option({key = "light", label = "LIGHT", values = {1, 2, 3}})
        host:register_option({key = "reset", label = "RESET", kind = "button"})
        host:register_option({key = "oil", label = "OIL", kind = "number", maximum = 50})
        host:listen("option_changed", function(mod, key)
            if key == "reset" then
                host:set_option("light", 1)
                host:set_option("oil", 0)
            end
        end)
        host:request_notice({})
        host:register_world_renderer("lamp", function()
            local function nothing() end
            return {draw = nothing, set_world = nothing, refresh = nothing,
                    set_time_of_day = nothing, refresh_animation = nothing}
        end)
    end})");
    show();
    EXPECT_TRUE(model.refusals().empty());
    EXPECT_EQ(model.mistakes().size(), 1);
    EXPECT_TRUE(window.find("Loaded, but with mistakes"));
    window.complaints.clear(); // it was logged, too

    window.click(*window.find("lamp"));
    window.settle();
    // Asks the model anew each time. Rows follow the order of registration: 0 is light, 1 reset, 2
    // oil.
    const auto setting = [&](int row, const char* key) {
        return model.mod()["settings"].toList()[row].toMap()[key].toInt();
    };
    for (const char* const view : {"lamp", "gen2"}) {
        window.click(*window.find("Overworld only"));
        window.settle();
        EXPECT_EQ(host.views().selected_view(), view);
    }
    window.click(*window.find("LIGHT"));
    window.settle();
    window.click(*window.find("3"));
    window.settle();
    EXPECT_EQ(setting(0, "index"), 2);
    EXPECT_TRUE(window.find("3"));
    for (int step = 0; step < 9 && window.focused() != "Go"; ++step) {
        window.press(Qt::Key_Down);
    }
    window.press(Qt::Key_Return);
    window.settle();
    // The button only tells the mod, whose listener sets light back to 1, at index 0. The page
    // must take up a change it did not make itself.
    EXPECT_EQ(setting(0, "index"), 0);
    EXPECT_FALSE(window.find("3"));
    EXPECT_EQ(window.focused(), "Go");
    window.press(Qt::Key_Down);

    // The number is typed but not confirmed; leaving the page has to store it all the same.
    window.type("7");
    QQuickItem* page = window.find("OIL");
    // Climbs from the label to the item that declares showList(). indexOfMethod gives -1 for those
    // without it, and the climb ends at null if there is none.
    while (page && page->metaObject()->indexOfMethod("showList()") < 0) {
        page = page->parentItem();
    }
    ASSERT_TRUE(page);
    QMetaObject::invokeMethod(page, "showList"); // as Esc does
    EXPECT_EQ(setting(2, "number"), 7);
    EXPECT_THAT(window.complaints, testing::IsEmpty());
}

TEST_F(ModsPageTest, ASourceThatIsDroppedLeavesTheFocusOnTheNext) {
    for (const char* const address : {"https://ada.example", "https://bob.example"}) {
        model.follow(address);
        http.send(feed("1.0.0"));
    }
    show();
    window.click(*window.find("Sources"));
    window.settle();
    for (const int key : {Qt::Key_F5, Qt::Key_Down, Qt::Key_Down, Qt::Key_Right}) {
        window.press(key); // past the field for an address
    }
    EXPECT_EQ(window.focused(), "Stop following this source");
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(model.sources().size(), 1);
    // A second Return in haste would read the other source again, not drop it too.
    EXPECT_EQ(window.focused(), "Read this source again");
}

} // namespace
} // namespace tavrel
