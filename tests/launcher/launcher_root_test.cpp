#include "game/launcher/root/launcher_root.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/archive.h"
#include "game/core/files/files.h"
#include "game/core/files/folder_lock.h"
#include "game/core/json.h"
#include "game/data/game_data.h"
#include "tests/launcher/fake_desktop.h"
#include "tests/launcher/test_dumps.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
namespace fs = std::filesystem;

// Calling last plays the user's part: a path chooses a file, and nullopt closes the dialog without
// one. The titles are kept so that a test can also prove that no dialog was opened.
struct FakeDialogs : FileDialogs {
    Connection ask(const FileQuestion& question, Answer answer) override {
        questions.push_back(question.title);
        last = std::move(answer);
        return connect_work([] {});
    }
    std::vector<std::string> questions;
    Answer last;
};

// folder and facts come from TestDumps, a base, and so exist before the members that are built
// from them. Those members depend on one another in the order they are declared, and root comes
// last so that it is destroyed before what it uses.
struct LauncherRootTest : testing::Test, TestDumps {
    LauncherRootTest() {
        // Of these extra dumps, two have the full size of 2 << 20 = 2097152 bytes and get past the
        // size check. The one of 1000000 bytes is there to be refused by it.
        write("quenloe", 2 << 20, TestDumps::FAILS);
        write("strange", 2 << 20, "strange");
        write("short", 1'000'000, "short");
        open();
    }

    /// A new launcher, as after a restart.
    void open(Gen2Diagnostics& diagnostics) {
        // The new root is complete before the old one is destroyed, so for a moment both exist.
        // close_sheet reports whether there was a sheet to close, which lets go_back tell if that
        // step has been used up.
        root = std::make_unique<Gen2LauncherRoot>(
            LauncherWork{.folders = folders,
                         .facts = facts,
                         .library = library,
                         .importers = importers,
                         .settings = settings,
                         .session = session,
                         .diagnostics = diagnostics,
                         .log = log,
                         .mods = host},
            Gen2LauncherRoot::Surroundings{
                .desktop = desktop,
                .files = dialogs,
                .play_sound = [this](const char* name) { sounds.emplace_back(name); },
                .ask = [this](auto question) { sheet = std::move(question); },
                .close_sheet = [this] { return std::exchange(sheet, nullptr) != nullptr; },
                .quit = [this] { ++quits; }});
        // The stage and the pages are in place before open(); "shelf" and "mods" are the pages
        // that going back moves between.
        root->shelf().set_stage({960, 500});
        for (const char* page : {"shelf", "mods"}) {
            root->shell().add_page(page, page, page);
        }
        root->open();
    }
    void open() { open(diagnostics); }
    void run() {
        // A hundred steps of 0.02 make two seconds for the root and the shell, and the app runs
        // one frame with each step.
        for (int i = 0; i < 100; ++i) {
            root->advance(0.02);
            root->shell().advance(0.02);
            app.run_frames(1);
        }
    }
    void import(const std::string& name) {
        root->import_rom_path(dump(name));
        run();
    }
    std::vector<std::string> hints() const {
        std::vector<std::string> labels;
        for (const Shelf::Hint& hint : root->shelf().hints()) {
            labels.emplace_back(hint.label);
        }
        return labels;
    }
    static std::vector<std::string> labels(const std::vector<QuestionSheet::Button>& buttons) {
        std::vector<std::string> labels;
        for (const QuestionSheet::Button& button : buttons) {
            labels.push_back(button.label);
        }
        return labels;
    }
    // The cartridge must be on the shelf, since the result of the lookup is used unchecked.
    CacheState state(const std::string& id) const { return root->shelf().cartridge(id)->state(); }
    const LauncherStatus& status() const { return root->status(); }

    Folders folders = folder.folders();
    Launch launch{{}, {}, false};
    Log log;
    FixedClock clock;
    Gen2OptionsStore settings{folders};
    GameLibrary library{folders, facts};
    RomImport importers = import_into(folders);
    ActiveRules rules;
    ModHooks mods;
    Gen2ModHost host{{folders, log, library, settings.current()}};
    SaveSlots saves;
    DeferredCalls deferred;
    App app{deferred};
    Gen2Diagnostics diagnostics{launch, folders, clock, log, "1"};
    Gen2GameRuntime session{
        {launch, folders, facts, log, settings, rules, mods, saves, app, nullptr, {}, {}}};
    FakeDialogs dialogs;
    FakeDesktop desktop;
    std::vector<std::string> sounds;
    std::unique_ptr<QuestionSheet> sheet;
    int quits = 0;
    std::unique_ptr<Gen2LauncherRoot> root;
};

TEST_F(LauncherRootTest, ImportsADumpAndFindsItAgain) {
    EXPECT_THAT(hints(), ElementsAre("Add cartridge"));
    root->shelf().press_selected();
    EXPECT_THAT(dialogs.questions, ElementsAre("Choose a cartridge dump"));
    // The import begins inside this call, so the toast can be read without a single advance.
    dialogs.last(dump("corrith"));

    const ToastModel& toast = *root->shell().toast();
    EXPECT_EQ(toast.heading(), "Verifying cartridge...");
    EXPECT_EQ(toast.detail(), "corrith.vkc");
    EXPECT_TRUE(toast.progress_shown());
    EXPECT_THAT(hints(), IsEmpty());
    int reports = 0;
    QObject::connect(&root->shell(), &ShellModel::layersWanted, [&] { ++reports; });
    std::vector<std::string> headings;
    std::vector<double> progress;
    // Steps the root alone and notes a heading when it changes, together with the progress shown
    // at that moment, so both lists share their indexes.
    while (root->busy()) {
        root->advance(0.02);
        if (headings.empty() || headings.back() != status().title) {
            headings.push_back(status().title);
            progress.push_back(toast.progress());
        }
    }
    EXPECT_THAT(headings, ElementsAre("Verifying cartridge...", "Checking table layout...",
                                      "World Maps, 1/3", "World Maps, 2/3", "Import complete."));
    // Index 3 belongs to "World Maps, 2/3", and two of three are 66.7 percent.
    EXPECT_NEAR(progress[3], 66.7, 0.1);
    EXPECT_EQ(status().detail, "251 species are ready.");
    EXPECT_FALSE(toast.progress_shown());
    EXPECT_EQ(reports, 1) << "of what was seen of the message";
    EXPECT_EQ(root->shelf().selected_id(), "corrith") << "the shelf turns to it";
    EXPECT_THAT(sounds, testing::Contains("insert"));
    run();
    EXPECT_THAT(hints(), ElementsAre("Play", "Options"));

    open();
    EXPECT_EQ(root->shelf().selected_id(), "corrith") << "there is nothing else to play";
    import("belvan");
    // Two cartridges can be played now and belvan was imported last, so the new shelf needs the
    // record of this launch to turn to corrith.
    root->play("corrith");
    open();
    EXPECT_EQ(root->shelf().selected_id(), "corrith") << "the last played";
    EXPECT_EQ(state("corrith"), CacheState::USABLE);
    EXPECT_EQ(state("belvan"), CacheState::USABLE);
}

TEST_F(LauncherRootTest, OffersToImportAgainWhatIsNotWhole) {
    import("belvan");
    // One missing file is enough: play looks at the cache first, finds it damaged and opens a
    // sheet instead of the game.
    fs::remove(library.directory("belvan") / "pics.json");
    root->play("belvan");
    EXPECT_EQ(state("belvan"), CacheState::DAMAGED);
    ASSERT_TRUE(sheet);
    EXPECT_THAT(sheet->content.texts[0].words, HasSubstr("is gone or cannot be read"));
    EXPECT_THAT(labels(sheet->content.actions), ElementsAre("Import again"));

    // prepare() begins a cache, and nothing here finishes it. The next start must not take such a
    // folder for a usable one.
    RomCache(library.directory("corrith")).prepare(); // and then the program was killed
    open();
    EXPECT_EQ(state("corrith"), CacheState::INCOMPLETE);
}

TEST_F(LauncherRootTest, AsksForNoDumpOfWhatAnotherWindowHasImported) {
    import("belvan");
    const fs::path cache = library.directory("belvan"), elsewhere = folder.path() / "elsewhere";
    // Moving the cache away before the restart makes the shelf see the cartridge as missing.
    // Moving it back behind the shelf's back has the same effect as an import in another window.
    fs::rename(cache, elsewhere);
    open();
    root->shelf().focus_game("belvan");
    run();
    ASSERT_EQ(state("belvan"), CacheState::MISSING);
    fs::rename(elsewhere, cache);
    // Forgets the sounds of the first import, so that the one expected below can come from this
    // press alone.
    sounds.clear();
    // The press looks at the disk again before it asks for a file. Finding the cache whole, it
    // puts the cartridge in and leaves playing to the next press.
    root->shelf().press_selected();
    run();
    EXPECT_THAT(dialogs.questions, IsEmpty());
    EXPECT_THAT(sounds, ElementsAre("insert"));
    EXPECT_THAT(hints(), ElementsAre("Play", "Options")) << "the next press plays";
}

TEST_F(LauncherRootTest, DeletesNothingThatIsBeingImported) {
    import("belvan");
    root->manage("belvan");
    // Holds the lock on the folder of all caches until the test ends. The sheet was opened before
    // that, so the check has to happen when its button is pressed.
    const FolderLock importing(folders.user / "rom_cache"); // another window
    // Button 1 is "Delete cache", after "Open cache folder".
    sheet->press(1);
    EXPECT_THAT(status().detail, HasSubstr("Another tavrel is importing"));
    EXPECT_EQ(state("belvan"), CacheState::USABLE);
}

TEST_F(LauncherRootTest, TellsOfACrashOnce) {
    const TemporaryFolder other;
    const Folders crashed = other.folders();
    // The object dies at the end of this statement and leaves its mark in the folder, from which
    // next_run concludes that the session ended badly.
    std::make_unique<Gen2Diagnostics>(launch, crashed, clock, log, "1"); // never shuts down
    Gen2Diagnostics next_run{launch, crashed, clock, log, "1"};
    // Breaks the settings as well, to show that two pieces of news share one message: the crash
    // takes the title and the settings go into the detail.
    write_file(settings.path(), "{\"theme");
    // The store reads its file when it is built. It is rebuilt in the same place because the
    // session and the mod host were given this very object.
    std::destroy_at(&settings);
    std::construct_at(&settings, folders);
    open(next_run);
    EXPECT_EQ(status().title, "The last session ended unexpectedly.");
    EXPECT_THAT(status().detail, HasSubstr("Your settings could not be read."));
    EXPECT_TRUE(settings.save());
    // The root is new but next_run is the same object, so it is there that the news must count as
    // told.
    open(next_run);
    EXPECT_EQ(status().title, "");
}

TEST_F(LauncherRootTest, TellsOfAModThatHungTheProgramOnce) {
    // Leaves the note that a mod was running when the program stopped; reload() then reads it back
    // as the next start would and switches lamp off.
    host.state.note_hanging("lamp", true);
    host.state.reload();
    open();
    EXPECT_EQ(status().title, "A mod hung the program the last time.");
    EXPECT_THAT(status().detail, HasSubstr("lamp is off now"));
    open();
    EXPECT_EQ(status().title, "");
    // The message is gone after one start, but the mod stays off until somebody turns it on.
    EXPECT_FALSE(host.state.is_enabled("lamp"));
}

TEST_F(LauncherRootTest, SaysWhyAnImportStopped) {
    struct Case {
        const char *file, *detail;
    };
    // The cases fail at different stages: no file, a wrong size, a known cartridge that is not on
    // the shelf, and an import that breaks off while writing.
    const Case cases[] = {
        {"gone", "No file at "},
        {"short", "That file is 1000000 bytes; a supported cartridge is "},
        {"falvik",
         "Falvik is a dev cartridge. Settings > Advanced > Dev cartridges puts it on the "
         "shelf."},
        {"quenloe", "Could not write maps.\nWhat else is wrong is named in the log: 1."},
    };
    std::string told;
    // Ends each line with a line break, so that a search can span two lines and prove that one
    // follows the other.
    log.add_sink([&](LogLevel, const std::string& line) { told += line + "\n"; });
    for (const Case& c : cases) {
        import(c.file);
        EXPECT_EQ(status().title, "Import stopped.");
        EXPECT_THAT(status().detail, HasSubstr(c.detail));
        EXPECT_EQ(sounds.back(), "error");
        EXPECT_FALSE(root->busy());
    }
    // The message counts one further problem, and the log must name exactly that one right after
    // it.
    EXPECT_THAT(told, HasSubstr("named in the log: 1.\n[import] A name is another one.\n"));
    import("strange");
    EXPECT_THAT(status().detail, HasSubstr("Unrecognised ROM (sha1 "));
    EXPECT_THAT(status().detail, testing::Not(HasSubstr("facts"))) << "they are all there";
    EXPECT_THAT(told, HasSubstr("\n[import] header checksum MISMATCH\n"))
        << "what it says of itself";

    // Without facts no dump can be recognised, so the message changes from the hash alone to the
    // files that would supply them and the folder they belong in.
    facts = EditionFacts();
    import("strange");
    EXPECT_THAT(status().detail,
                testing::ContainsRegex("belvan.json if .*\ncorrith.json if .*\nquenloe.json if "));
    EXPECT_THAT(status().detail, HasSubstr(text_of_path(folder.path() / "editions")));
    import("falvik");
    // For a dev cartridge the setting is the thing to mention, and naming .json files would lead
    // the user astray.
    EXPECT_THAT(status().detail, HasSubstr("need Settings > Advanced > Dev cartridges"));
    EXPECT_THAT(status().detail, testing::Not(HasSubstr(".json")));

    const fs::path file = folder.path() / "editions" / "belvan.json";
    make_folder(file.parent_path());
    write_file(file, "{\"sha1\": \"85");
    facts = EditionFacts(folders);
    import("strange");
    EXPECT_THAT(status().detail, HasSubstr(text_of_path(file) + " cannot be read: line 1 "));

    // It is read anew each time.
    const auto strange = read_file(dump("strange"));
    // Gives belvan the hash of the strange dump, which makes that dump count as Belvan. facts is
    // not built again here, so the import has to notice the change by itself.
    write_file(file, R"({"sha1": ")" + sha1_of(*strange) + "\"}");
    import("strange");
    EXPECT_EQ(status().title, "Import complete.");
    EXPECT_EQ(state("belvan"), CacheState::USABLE);

    // What has been imported stays, whatever becomes of the file.
    for (const char* now : {"{", "{\"sha1\": \"0123456789abcdef0123456789abcdef01234567\"}"}) {
        // The first text cannot be parsed; the second can, but its hash fits none of the dumps.
        // Either way the strange dump is refused again, while the cache made from it remains
        // usable and the session can still select the game.
        write_file(file, now);
        import("strange");
        EXPECT_EQ(status().title, "Import stopped.");
        EXPECT_EQ(state("belvan"), CacheState::USABLE);
        EXPECT_TRUE(session.select_game("belvan"));
    }
}

TEST_F(LauncherRootTest, SaysThatTheSettingsCouldNotBeRead) {
    const fs::path file = settings.path();
    write_file(file, "{\"theme");
    std::destroy_at(&settings);
    std::construct_at(&settings, folders);
    open();
    EXPECT_EQ(status().title, "Your settings could not be read.");
    EXPECT_TRUE(settings.save());
    // Saving must not cost the user the file that could not be read. concat adds the ending to the
    // whole name, so it lies beside the settings under their name plus ".unreadable".
    EXPECT_TRUE(fs::exists(fs::path(file).concat(".unreadable")));
}

TEST_F(LauncherRootTest, AReimportWantsItsOwnCartridgeOnce) {
    import("belvan");
    root->manage("belvan");
    // Action 0 is "Re-import", which ties the next file to belvan. A valid dump of another game is
    // refused then, and corrith stays missing.
    sheet->act(0);
    dialogs.last(dump("corrith"));
    run();
    EXPECT_EQ(status().detail, "That dump is Corrith, not Belvan.");
    EXPECT_EQ(state("belvan"), CacheState::USABLE);
    EXPECT_EQ(state("corrith"), CacheState::MISSING);

    root->manage("belvan");
    sheet->act(0);
    // Closing the dialog must also drop the tie to belvan. If it lasted, the corrith dump given to
    // quenloe's place below would be refused like the one before.
    dialogs.last(std::nullopt); // thought better of it
    root->insert("quenloe");
    dialogs.last(dump("corrith"));
    run();
    EXPECT_EQ(state("corrith"), CacheState::USABLE) << "any dump fills any empty place";
}

TEST_F(LauncherRootTest, LooksAfterACartridge) {
    root->manage("belvan");
    // Without a cache there is no folder to open or delete, so the button for the art comes first.
    // Once the cache exists it moves to third place, and tests that press by number depend on
    // this.
    EXPECT_THAT(labels(sheet->content.buttons), ElementsAre("Use your own art"));
    EXPECT_THAT(labels(sheet->content.actions), ElementsAre("Import"));

    import("belvan");
    root->manage("belvan");
    EXPECT_THAT(labels(sheet->content.buttons),
                ElementsAre("Open cache folder", "Delete cache", "Use your own art"));
    EXPECT_THAT(labels(sheet->content.actions), ElementsAre("Re-import"));
    // The desktop remembers the folder it was to open, and the manifest inside proves that it is
    // the cache itself.
    sheet->press(0);
    EXPECT_TRUE(fs::exists(desktop.opened / RomCache::MANIFEST));
    // A cache folder is named by game and hash, so one made from another hash lies beside the
    // current one. Deleting has to remove both.
    const fs::path elder = RomCache::directory_for(folders, "belvan", "01234567");
    make_folder(elder);
    sheet->press(1);
    run();
    EXPECT_FALSE(fs::exists(desktop.opened));
    EXPECT_FALSE(fs::exists(elder)) << "it would be on the shelf at the next start";
    EXPECT_EQ(status().title, "Removed the Belvan cache.");
    EXPECT_EQ(state("belvan"), CacheState::MISSING);
    EXPECT_THAT(sounds, testing::Contains("eject"));
}

TEST_F(LauncherRootTest, AnOutdatedCartridgeAsksForItsFile) {
    import("belvan");
    // The path is worked out from the id and its hash, the same way the cache was placed.
    const fs::path manifest =
        RomCache::directory_for(folders, "belvan", facts.sha1_for("belvan")) / RomCache::MANIFEST;
    // Replaces the manifest with one of another format version, which makes the cache stale rather
    // than damaged and leads to different words in the sheet.
    ASSERT_TRUE(write_file(manifest, std::string_view(R"({"format_version": 7})")).ok);
    // Clears any earlier sheet, so that the one found below must come from play.
    sheet.reset();
    root->play("belvan"); // the shelf has not looked since
    EXPECT_EQ(state("belvan"), CacheState::STALE);
    ASSERT_TRUE(sheet);
    EXPECT_EQ(sheet->content.texts[0].words,
              "This version reads cartridges differently. Import your file again to play.");
    EXPECT_EQ(sheet->content.texts[1].words, "Your saved games are not affected.");
    // The sheet explains first; the file dialog waits for its button.
    EXPECT_THAT(dialogs.questions, IsEmpty());
    sheet->act(0);
    dialogs.last(dump("belvan"));
    run();
    EXPECT_EQ(state("belvan"), CacheState::USABLE);
}

TEST_F(LauncherRootTest, NothingElseHappensDuringAnImportOrALaunch) {
    // Its name is how the test recognises that the launch has reached this screen and no other.
    struct EmptyScreen : Screen {
        void advance_frame() override {}
        ScreenFrame frame(Size) override { return {}; }
        std::string_view name() const override { return "saves"; }
    };
    import("belvan");
    root->manage("belvan");
    // Keeps a sheet from before the import, whose buttons can still be pressed while the root is
    // busy. Moving it out also empties sheet, so a new one opened by manage or go_back would show.
    const std::unique_ptr<QuestionSheet> open_sheet = std::move(sheet);
    const auto try_everything = [&] {
        const LauncherStatus before = status();
        const std::size_t questions = dialogs.questions.size();
        root->play("belvan");
        root->insert("corrith");
        root->manage("belvan");
        root->drop({dump("corrith")});
        root->go_back();
        open_sheet->press(1); // deletes the cache
        open_sheet->act(0);
        // The status is compared as a whole: a refused action may not even leave a message over
        // the one that reports the progress.
        EXPECT_EQ(status(), before);
        EXPECT_EQ(dialogs.questions.size(), questions);
        EXPECT_FALSE(sheet);
    };
    // There has been no advance yet, so all the attempts fall into the running import.
    root->import_rom_path(dump("belvan"));
    try_everything();
    run();
    EXPECT_EQ(status().title, "Import complete.");

    // Supplies the screen that the launch ends in, so that no real game has to start.
    session.save_screen = [] { return std::make_unique<EmptyScreen>(); };
    root->play("belvan");
    // The choice is recorded as soon as play is called, before the launch has run its course.
    EXPECT_EQ(settings.current().last_played, "belvan");
    EXPECT_EQ(session.selected_game_id(), "belvan");
    try_everything();
    run();
    ASSERT_TRUE(app.screen());
    // The launch arrives as if nothing had been tried in between, and the cache that the old sheet
    // was told to delete was there to play from.
    EXPECT_EQ(app.screen()->name(), "saves");
}

TEST_F(LauncherRootTest, SaysHonestlyWhatCannotBePlayed) {
    settings.current().dev_cartridges = true;
    // The shelf has to be built anew for the setting to put falvik on it.
    open();
    root->play("falvik");
    EXPECT_EQ(status().title, "Falvik is not playable yet.");
    EXPECT_FALSE(root->busy());
}

TEST_F(LauncherRootTest, TakesTheFirstUsefulFileThatIsDropped) {
    // Neither is of use: the first has no ending that counts, and the second is a folder.
    root->drop({folder.path() / "notes.txt", folder.path()});
    EXPECT_EQ(status().title, "Nothing to import there.");
    EXPECT_EQ(status().detail, "Drop a cartridge dump or a mod .zip.");
    // The ending counts in capitals too, and the first useful name wins even if it then fails.
    // mod.ZIP does not exist, so the mod is refused, and the dump after it is not tried instead.
    root->drop({folder.path() / "notes.txt", folder.path() / "mod.ZIP", dump("belvan")});
    EXPECT_FALSE(root->busy());
    EXPECT_EQ(status().title, "That mod was not installed.");
    const fs::path packed = folder.path() / "belvan.zip";
    ArchiveWriter archive(packed);
    // Four bytes are no cartridge, so here the name inside the archive is enough to tell.
    archive.add("dumps/Belvan.VKC", Bytes(4));
    ASSERT_TRUE(archive.finish());
    root->drop({packed});
    EXPECT_EQ(status().title, "That archive holds a cartridge dump.");
    ArchiveWriter unknown(packed); // its ending says nothing, but its size does
    unknown.add("my game.bin", Bytes(2 << 20));
    ASSERT_TRUE(unknown.finish());
    root->drop({packed});
    EXPECT_EQ(status().title, "That archive holds a cartridge dump.");

    const fs::path notes = folder.path() / "notes.txt";
    ASSERT_TRUE(write_file(notes, std::string_view("x")).ok);
    // Among several files one has to look useful by its name or size, and a text of one byte does
    // neither.
    root->drop({notes, notes});
    EXPECT_EQ(status().title, "Nothing to import there.");
    // A file dropped alone is tried whatever it is called, so the user hears what is wrong with
    // it.
    root->drop({notes});
    run();
    EXPECT_THAT(status().detail, testing::StartsWith("That file is 1 bytes"));
    // The new name says nothing, but the full size lets the file be chosen before corrith, which
    // comes later and therefore stays missing. The contents then decide that it is Belvan.
    fs::rename(dump("belvan"), folder.path() / "my game.bin");
    root->drop({notes, folder.path() / "my game.bin", dump("corrith")});
    run();
    EXPECT_EQ(state("belvan"), CacheState::USABLE);
    EXPECT_EQ(state("corrith"), CacheState::MISSING);
}

TEST_F(LauncherRootTest, AsksBeforeItReplacesAMod) {
    int changes = 0;
    root->mods_changed.listen([&] { ++changes; });
    const auto version = [&] {
        // Looks through the installed mods again, so that the version is the one on disk and not
        // one remembered from before.
        host.discover();
        return host.manifest("lamp")->version;
    };
    root->drop({pack_mod("1.0.0")});
    EXPECT_EQ(status().title, "Installed Lamp.");
    EXPECT_FALSE(sheet);
    // The same mod in another version is held back until the sheet is answered: the count stays at
    // 1 and the old version stays in place.
    root->drop({pack_mod("2.0.0")});
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(version(), "1.0.0");
    ASSERT_TRUE(sheet);
    // Agreeing installs the archive that was dropped, without a second drop.
    sheet->act(0);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(version(), "2.0.0");
}

TEST_F(LauncherRootTest, GoesBackStepByStep) {
    root->insert("belvan");
    // A dialog that has answered is no longer a step. If it still counted, the first go_back below
    // would be spent on it and the order would be off by one.
    dialogs.last(std::nullopt); // closed without the way back
    root->insert("belvan");
    root->shell().select("mods");
    root->manage("belvan");
    // Four things are open now, and each call undoes one: the dialog, the sheet, the mods page,
    // and at last the program, which asks before it quits.
    root->go_back();
    EXPECT_TRUE(sheet) << "the file dialog goes first";
    root->go_back();
    EXPECT_FALSE(sheet);
    EXPECT_EQ(root->shell().current(), "mods");
    root->go_back();
    EXPECT_EQ(root->shell().current(), "shelf");
    root->go_back();
    ASSERT_TRUE(sheet);
    EXPECT_EQ(sheet->content.title, "Quit tavrel");
    sheet->act(0);
    EXPECT_EQ(quits, 1);
}

TEST_F(LauncherRootTest, DressesACartridge) {
    QImage image(20, 30, QImage::Format_RGB32);
    image.fill(Qt::green);
    const fs::path picture = folder.path() / "own.png";
    ASSERT_TRUE(image.save(QString::fromStdString(text_of_path(picture))));
    root->manage("belvan");
    // belvan has not been imported, so button 0 is the one for the art.
    sheet->press(0);
    EXPECT_THAT(dialogs.questions, ElementsAre("Choose cartridge art"));
    // Kept from before the choice, since a change of this number is how the shelf shows that the
    // picture is another one.
    const int art = root->shelf().cartridge("belvan")->art();
    dialogs.last(picture);
    EXPECT_EQ(status().title, "Belvan is wearing your own art.");
    EXPECT_NE(root->shelf().cartridge("belvan")->art(), art);
    root->manage("belvan");
    // With a picture in use a second button appears that takes it off again.
    sheet->press(1);
    EXPECT_EQ(status().title, "Belvan is wearing its own art again.");
    root->manage("belvan");
    // Back to one button, as at the start, since there is no picture left to take off.
    EXPECT_EQ(sheet->content.buttons.size(), 1U);
}

} // namespace
} // namespace tavrel
