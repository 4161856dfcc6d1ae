/*
 * Tests the launcher's file browser, first alone on a temporary folder, then behind the file
 * picker that chooses between it and the system's dialogs. In the picker tests a question goes
 * through picker.ask and either stays with the fake dialogs or hands a browse sheet to the
 * fixture. The test then drives that sheet and reads what arrives in answers. The picker sees the
 * fixture's members as they are at the moment of asking, so a test sets dialogs.exist,
 * desktop.mouse or pad first. The last test puts the sheet into a launcher window to try its keys.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/files.h"
#include "game/core/files/folders.h"
#include "game/launcher/files/file_picker.h"
#include "game/launcher/kit/open_sheet.h"
#include "tests/launcher/fake_desktop.h"
#include "tests/launcher/launcher_window.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
namespace fs = std::filesystem;

// Both spellings of a root are expected to work whatever system runs the test. An empty parent
// means there is no way further up, as for "/", "C:/" and a bare "C:". A trailing slash is no
// level of its own, so "/home/" goes up to "/".
TEST(BrowseSheet, KnowsTheWayUpOnEverySystem) {
    struct Case {
        const char *path, *root, *parent;
    };
    const Case cases[] = {
        {"/home/user/.local/share", "/", "/home/user/.local"},
        {"/home", "/", "/"},
        {"/home/", "/", "/"},
        {"/", "/", ""},
        {"C:/Users/x/AppData", "C:/", "C:/Users/x"},
        {"C:/Users", "C:/", "C:/"},
        {"C:/", "C:/", ""},
        {"C:", "C:/", ""},
        {"", "", ""},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Gen2BrowseSheet::volume_root(c.path), c.root) << c.path;
        EXPECT_EQ(Gen2BrowseSheet::parent_of(c.path), c.parent) << c.path;
    }
}

// file() makes the folders in between, so "zoo/x.vk" brings zoo into being as well.
struct FilesTest : testing::Test {
    fs::path file(const std::string& name) {
        const fs::path path = folder.path() / name;
        make_folder(path.parent_path());
        EXPECT_TRUE(write_file(path, std::string_view("x"), Flush::LATER).ok);
        return path;
    }

    TemporaryFolder folder;
};

TEST_F(FilesTest, ListsFoldersFirstAndOnlyWhatIsAskedFor) {
    // The names are chosen for their edges: "b.VKC" must match vkc in spite of its case, "vk" has
    // no ending at all, and the two names that begin with a dot must stay out even when all files
    // are wanted.
    for (const char* name : {"b.VKC", "a.vk", "notes.txt", "vk", ".hidden.vk", "zoo/x.vk",
                             "Animals/x.txt", ".cache/x.vk"}) {
        file(name);
    }
    const auto names = [](Gen2BrowseSheet& sheet) {
        std::vector<std::string> names;
        for (const QVariant& row : sheet.row_list()) {
            names.push_back(row.toMap()["name"].toString().toStdString());
        }
        return names;
    };
    Gen2BrowseSheet sheet({"Choose", {"vk", "vkc"}, ""}, folder.path());
    EXPECT_THAT(names(sheet), ElementsAre("Animals", "zoo", "a.vk", "b.VKC"));
    // Row 0 is Animals, which is listed although it holds nothing but x.txt; inside it the note
    // has to explain the empty list.
    sheet.press(0);
    EXPECT_EQ(sheet.directory(), folder.path() / "Animals");
    EXPECT_EQ(sheet.note(), "No folder here, and no file that ends in .vk, .vkc.");
    // A folder that does not exist leaves the sheet where it was.
    sheet.go_to(folder.path() / "gone");
    EXPECT_EQ(sheet.directory(), folder.path() / "Animals");
    sheet.goUp();
    EXPECT_EQ(sheet.directory(), folder.path());

    // The fourth value lets other files through, so notes.txt and the bare "vk" join the list.
    Gen2BrowseSheet all({"Choose", {"vk", "vkc"}, "", true}, folder.path());
    EXPECT_THAT(names(all), ElementsAre("Animals", "zoo", "a.vk", "b.VKC", "notes.txt", "vk"));

    // The list stops at 400 rows and the note counts the rest: 450 - 400 = 50.
    for (int i = 0; i < 450; ++i) {
        file("many/" + std::to_string(i) + ".vk");
    }
    sheet.go_to(folder.path() / "many");
    EXPECT_EQ(sheet.row_list().size(), 400);
    EXPECT_EQ(sheet.note(), "50 more, not listed.");
}

// With exist unset, ask returns an empty connection, which tells the picker that there are no
// system dialogs. available() knows nothing until the first question, so a description made before
// that has to name both ways.
struct FakeDialogs : FileDialogs {
    Connection ask(const FileQuestion&, Answer answer) override {
        ++asked;
        if (exist) {
            last = std::move(answer);
            return connect_work([] {});
        }
        return {};
    }
    std::optional<bool> available() const override {
        return asked > 0 ? std::optional(exist) : std::nullopt;
    }
    bool exist = true;
    int asked = 0;
    Answer last;
};

struct FilePickerTest : FilesTest {
    Connection ask(bool save = false) {
        // A question that is given up is recorded as "nothing", so a test can tell it from one
        // that was never answered. The filter without endings admits any file.
        return picker.ask(
            {"Choose", save, "slot.json", {{"Save", {"json", "sav"}}, {"All", {}}}},
            [this](const auto& path) { answers.push_back(path ? path->filename() : "nothing"); });
    }

    FakeDialogs dialogs;
    FakeDesktop desktop;
    bool pad = false;
    std::unique_ptr<Gen2BrowseSheet> sheet;
    std::vector<fs::path> answers;
    fs::path browsed;
    // The picker stays the last member: it is given the ones above, so they must be built before
    // it and destroyed after it.
    Gen2LauncherFilePicker picker{{dialogs, desktop, [this] { return pad; },
                                   [this](auto shown) { sheet = std::move(shown); }, browsed}};
};

TEST_F(FilePickerTest, TakesTheDialogThatSuitsTheDevice) {
    struct Case {
        const char* what;
        bool dialogs, mouse, pad, browses;
        const char* described;
    };
    constexpr const char *SYSTEM = "the system picker, through the engine",
                         *OWN = "the launcher's own browser, opening at /";
    EXPECT_THAT(Gen2LauncherFilePicker::description(dialogs, desktop),
                testing::StartsWith("the system picker if there is one, else"));
    // The pad case browses although the description names the system picker, because description()
    // is given the dialogs and the desktop but not the pad. The first case has already asked once,
    // so available() has an answer for the cases after it.
    const Case cases[] = {
        {"a desktop", true, true, false, false, SYSTEM},
        {"a desktop without dialogs of its own", false, true, false, true, OWN},
        {"a touch screen alone", true, false, false, true, OWN},
        {"a pad in hand", true, true, true, true, SYSTEM},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        dialogs.exist = c.dialogs;
        desktop.mouse = c.mouse;
        pad = c.pad;
        sheet.reset();
        const Connection asked = ask();
        EXPECT_TRUE(asked.connected());
        EXPECT_EQ(sheet != nullptr, c.browses);
        EXPECT_THAT(Gen2LauncherFilePicker::description(dialogs, desktop),
                    testing::StartsWith(c.described));
    }
    // Endings are gathered over all filters in order of appearance, and the second "vk" is
    // dropped.
    EXPECT_THAT(
        Gen2LauncherFilePicker::extensions({.filters = {{"", {"vk", "sav"}}, {"", {"vk"}}}}),
        ElementsAre("vk", "sav"));
    EXPECT_FALSE(Gen2LauncherFilePicker::takes_all({.filters = {{"", {"vk"}}}}));
    EXPECT_TRUE(Gen2LauncherFilePicker::takes_all({.filters = {{"", {"vk"}}, {"All files"}}}));
}

TEST_F(FilePickerTest, TheBrowserAnswersOnceAndRemembersItsFolder) {
    dialogs.exist = false;
    file("saves/slot.json");
    Connection asked = ask();
    sheet->go_to(folder.path() / "saves");
    sheet->closed();
    // Closing twice must not answer twice.
    sheet->closed();
    EXPECT_THAT(answers, ElementsAre("nothing"));
    EXPECT_EQ(browsed, folder.path() / "saves") << "for other pages' browsers, too";

    asked = ask();
    EXPECT_EQ(sheet->directory(), folder.path() / "saves");
    // Choosing the file is the answer, so the closing that follows adds no "nothing".
    sheet->press(0);
    sheet->closed();
    EXPECT_THAT(answers, ElementsAre("nothing", "slot.json"));

    asked = ask();
    int closes = 0;
    QObject::connect(sheet.get(), &Gen2BrowseSheet::finished, [&] { ++closes; });
    // Once the connection has ended the sheet still finishes, but answers stays at two.
    asked.end(); // who asked has gone
    sheet->closed();
    EXPECT_EQ(closes, 1);
    EXPECT_EQ(answers.size(), 2U);
}

TEST_F(FilePickerTest, AsksBeforeAFileIsReplaced) {
    dialogs.exist = false;
    file("slot.json");
    const Connection asked = ask(true);
    int questions = 0;
    QObject::connect(sheet.get(), &Gen2BrowseSheet::replaceAsked, [&] { ++questions; });
    sheet->go_to(folder.path());
    // The suggested name is slot.json, which exists, so saving under it asks. Pressing the row of
    // that file asks as well, which makes two questions and still no answer until replace().
    sheet->saveHere();
    sheet->press(0);
    EXPECT_EQ(questions, 2);
    EXPECT_TRUE(answers.empty());
    sheet->replace();
    EXPECT_THAT(answers, ElementsAre("slot.json"));
}

TEST_F(FilePickerTest, ASecondEnterReplacesNoFile) {
    dialogs.exist = false;
    file("slot.json");
    const Connection asked = ask(true);
    sheet->go_to(folder.path());
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show("PointSpace { }");
    open_sheet(*page, "tavrel/launcher/files/Gen2BrowseSheet.qml", std::move(sheet));
    window.settle();
    EXPECT_EQ(window.focused(), "slot.json");
    // The first Return presses the row and brings up the question; the second lands on whatever
    // has the focus then, and that must not be the button that replaces.
    for (int i = 0; i < 2; ++i) {
        window.press(Qt::Key_Return);
        window.settle();
    }
    EXPECT_TRUE(answers.empty());
    // Takes the page with the sheet off the window, which the test does not own.
    window.show("Item { }");
}

} // namespace
} // namespace tavrel
