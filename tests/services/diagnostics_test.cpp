/*
 * Checks how the log folder is listed and pruned, then the diagnostics object: its mark for a
 * crashed run, its tail of log lines, the summary and the zipped report. The tests work in
 * temporary folders with a fixed time, so names, ages and dates can be compared exactly. The mark
 * is a small file that outlives the object, which is how one run learns how the run before it
 * ended. Log lines reach the diagnostics through the shared Log and end up in the tail, the counts
 * and the report.
 */
#include "services/diagnostics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "game/core/files/archive.h"
#include "game/core/files/files.h"
#include "game/data/game_library.h"
#include "services/game_runtime.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

constexpr std::int64_t NOW = 1'700'000'000; // 2023-11-14 22:13:20
constexpr std::int64_t DAY = 86'400;

// The age is set last because writing the file would bring its time back to the present. A failed
// ASSERT leaves just this helper, and the calling test goes on.
void write_log(const fs::path& path, std::size_t size, std::int64_t days_old) {
    ASSERT_TRUE(write_file(path, std::string(size, 'x')));
    const std::chrono::sys_seconds time{std::chrono::seconds(NOW - days_old * DAY)};
    fs::last_write_time(path, std::chrono::file_clock::from_sys(time));
}

std::vector<std::string> names(const LogFolder& logs) {
    std::vector<std::string> names;
    for (const fs::path& path : logs.log_files()) {
        names.push_back(path.filename());
    }
    return names;
}

// The live log comes first although it is nine days old. b.LOG and a.log are equally old, so the
// name decides, the later letter first. The extension counts in capitals too, while a text file
// and a folder called d.log are left out.
TEST(LogFolder, ListsTheLiveLogFirstThenTheNewest) {
    const TemporaryFolder folder;
    write_log(folder.path() / "a.log", 1, 3);
    write_log(folder.path() / "b.LOG", 1, 3);
    write_log(folder.path() / "c.log", 1, 2);
    write_log(folder.path() / "live.log", 1, 9);
    write_log(folder.path() / "notes.txt", 1, 0);
    fs::create_directory(folder.path() / "d.log");
    const LogFolder logs(folder.path(), folder.path() / "live.log");
    EXPECT_THAT(names(logs), ElementsAre("live.log", "c.log", "b.LOG", "a.log"));
}

TEST(LogFolder, KeepsWhatIsRecentSmallAndFew) {
    constexpr std::size_t MEGABYTE = 1 << 20;
    struct Case {
        const char* what;
        std::vector<std::pair<std::size_t, int>> logs; // size and age, newest first
        std::size_t kept;
    };
    // Of twelve logs of 1 MB 8 stay, and of twelve tiny ones 10. The newest log stays whatever its
    // age or size: one of two that are 31 days old survives, and a 9 MB log uses up the whole
    // allowance, so that both small ones behind it go.
    const Case cases[] = {
        {"too much", std::vector(12, std::pair(MEGABYTE, 1)), 8},
        {"too many", std::vector(12, std::pair(std::size_t{1}, 1)), 10},
        {"too old", {{1, 31}, {1, 31}}, 1},
        {"one that is too large", {{9 * MEGABYTE, 0}, {1, 1}, {1, 2}}, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const TemporaryFolder folder;
        for (std::size_t i = 0; i < c.logs.size(); ++i) {
            // Names run z, y, x and so on, because among logs of equal age the later letter is
            // listed first. The first row is therefore the newest, in each case.
            write_log(folder.path() / (std::string(1, static_cast<char>('z' - i)) + ".log"),
                      c.logs[i].first, c.logs[i].second);
        }
        const LogFolder logs(folder.path(), {});
        EXPECT_EQ(logs.prune(NOW), static_cast<int>(c.logs.size() - c.kept));
        EXPECT_EQ(names(logs).size(), c.kept);
        EXPECT_EQ(names(logs).front(), "z.log");
    }
    EXPECT_EQ(LogFolder("/no/such/folder", {}).prune(NOW), 0);
}

struct DiagnosticsTest : testing::Test {
    // Each call stands for a new start of the program in the same folder. An object that is
    // destroyed without shut_down() leaves the mark of an unfinished run behind.
    std::unique_ptr<Gen2Diagnostics> make() {
        return std::make_unique<Gen2Diagnostics>(launch, folders, clock, log, "0.1.0");
    }

    TemporaryFolder folder;
    Folders folders = folder.folders();
    Launch launch{{}, {}, false};
    FixedClock clock{NOW};
    Log log;
};

TEST_F(DiagnosticsTest, KnowsWhetherTheLastRunCrashed) {
    const fs::path marker = folder.path() / "logs" / "session.json";
    EXPECT_FALSE(make()->previous_session_crashed());
    EXPECT_EQ(read_text_file(marker),
              "{\"clean\":false,\"started\":1700000000,\"version\":\"0.1.0\"}");
    // This argument makes the run a scripted one. It still reads the mark, but its shut_down()
    // does not clear it, so the player's run after it finds the crash as well.
    launch.arguments = {"-s"};
    {
        const auto scripted = make();
        EXPECT_TRUE(scripted->previous_session_crashed());
        scripted->shut_down();
    }
    launch.arguments.clear();
    {
        const auto player = make();
        EXPECT_TRUE(player->previous_session_crashed()) << "scripted runs leave the mark alone";
        EXPECT_TRUE(player->take_crash_notice());
        EXPECT_FALSE(player->take_crash_notice());
        EXPECT_THAT(player->report(), HasSubstr("the previous session ended unexpectedly"));
        player->shut_down();
    }
    {
        // This object marks its run as unfinished and is destroyed without shut_down(). If the
        // second one cleared that mark on its way out, the check after this block would find no
        // crash.
        const auto running = make();
        const auto second = make();
        EXPECT_FALSE(second->previous_session_crashed()) << "the first one still runs";
        second->shut_down();
    }
    EXPECT_TRUE(make()->previous_session_crashed()) << "the second one left the mark alone";
    // Text that cannot be parsed, a value that is not an object and an object without "clean" are
    // not taken for a crash.
    for (const char* text : {"", "{", "[false]", "{\"started\": 1}", "{\"clean\": true}"}) {
        EXPECT_FALSE(Gen2Diagnostics::unclean_marker(text)) << text;
    }
}

TEST_F(DiagnosticsTest, KeepsTheLastLinesFromAnyThread) {
    const auto diagnostics = make();
    log.info("a", "  first \n");
    // Blanks at the end are cut, but those at the start stay: the separating space and the
    // message's own two make three.
    EXPECT_THAT(diagnostics->tail(), ElementsAre("22:13:20 print   [a]   first"));
    log.warning("a", std::string(2000, 'x'));
    // The time (8), the level (7) and two spaces make 17. The other 1000 include the "[a] " tag,
    // so 996 of the 2000 letters are kept.
    EXPECT_EQ(diagnostics->tail()[1].size(), 17U + 1000);
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            for (int line = 0; line < 100; ++line) {
                log.error("thread", "line");
            }
        });
    }
    for (std::thread& thread : threads) {
        thread.join();
    }
    // Four threads with 100 lines each. The counts go on past what the tail can hold, which is 200
    // of the 402 lines logged here.
    EXPECT_EQ(diagnostics->error_count(), 400);
    EXPECT_EQ(diagnostics->warning_count(), 1);
    EXPECT_EQ(diagnostics->tail().size(), 200U);
}

TEST_F(DiagnosticsTest, SumsUpWhatIsRunning) {
    struct Mods : ModHooks {
        std::vector<ModStatus> discover() override { return manifests(); }
        std::vector<std::string> load_discovered() override { return {"one"}; }
        std::vector<ModStatus> manifests() const override {
            // The summary tells three states apart: one is switched on and returned by
            // load_discovered(), so it is "running"; two is switched on but not loaded, so it is
            // "on"; three leaves the flag at its default and is "off".
            return {{"one", "1.0.0", 60, true}, {"two", "0.2.0", 31, true}, {"three", "3", 60}};
        }
        List failures() const override { return {Record{{"directory", "four"}}}; }
    } mods;
    DeferredCalls deferred;
    App app(deferred);
    EditionFacts facts;
    facts.add("quenloe", {{"sha1", std::string(40, 'a')}});
    GameLibrary library(folders, facts);
    Gen2OptionsStore settings(folders);
    settings.current().rules->set_mode("qol");
    ActiveRules rules;
    SaveSlots saves;
    // Made before the session, so that warnings logged while the session is set up are counted.
    const auto diagnostics = make();
    Gen2GameRuntime session(
        {launch, folders, facts, log, settings, rules, mods, saves, app, nullptr, {}, {}});
    session.select_game("quenloe");
    // 7265 seconds: 22:13:20 becomes 00:14:25 on the next day, and the uptime drops the last 5
    // seconds to read 2h 01m.
    clock.advance(2 * 3600 + 65);
    diagnostics->start({.library = &library,
                        .session = &session,
                        .mods = &mods,
                        .settings = &settings,
                        .rules = &rules,
                        .file_picker = [] { return "as they like"; }},
                       app);
    const std::string summary = diagnostics->summary();
    EXPECT_THAT(summary, StartsWith("tavrel diagnostics\nGenerated  2023-11-15 00:14:25 UTC+00:00\n"
                                    "Build      0.1.0 (alpha), ?, "));
    for (const char* line : {
             "Files      as they like\n",
             "Session    up 2h 01m, 0 errors, 1 warning\n\nCartridges\n",
             "\n  Quenloe   missing      (selected)\n",
             "\n  Tarsel    missing    \n",
             "\nMods  3 installed, 1 running\n"
             "  one                      1.0.0      api 60  running\n"
             "  two                      0.2.0      api 31  on\n"
             "  three                    3          api 60  off\n"
             "  refused four: unknown ()\n",
             "  display    windowed, 0 fps, zoom 0, screen fill, light\n"
             "  play       speed normal, text 1, mono, touch auto\n"
             "  volume     music 7, effects 7\n"
             "  rules      qol, changed: metal_powder_overflow\n",
         }) {
        EXPECT_THAT(summary, HasSubstr(line));
    }
    // start() does not log the summary itself; it follows once the app has run a frame.
    EXPECT_THAT(diagnostics->tail().back(), Not(HasSubstr("tavrel diagnostics")));
    app.run_frames(1);
    EXPECT_THAT(diagnostics->tail().back(), HasSubstr("tavrel diagnostics"));
}

TEST_F(DiagnosticsTest, PacksAReportWithTheLogs) {
    const auto diagnostics = make();
    write_log(folder.path() / "logs" / "old.log", 5, 1);
    log.info("a", "hello");
    // What an interrupted report leaves behind. The next report written to the same folder clears
    // it away, although its name carries another date.
    const fs::path killed =
        folder.path() / "new" / "tavrel-report-2023-11-13T09-00-00.zip.part.Xy1";
    ASSERT_TRUE(make_folder(killed.parent_path()));
    ASSERT_TRUE(write_file(killed, "half"));
    const Gen2Diagnostics::Bundle bundle = diagnostics->write_bundle(folder.path() / "new");
    ASSERT_TRUE(bundle.result);
    EXPECT_FALSE(fs::exists(killed));
    EXPECT_EQ(bundle.path, folder.path() / "new" / "tavrel-report-2023-11-14T22-13-20.zip");
    // These are report.txt and logs/old.log. The session.json mark lies in the same logs folder
    // but is not packed.
    EXPECT_EQ(bundle.files, 2);
    const auto archive = ArchiveReader::open(bundle.path);
    ASSERT_TRUE(archive);
    EXPECT_THAT(std::string(text_of_bytes(*archive->read("report.txt"))),
                HasSubstr("\n\nRecent log\n  22:13:20 print   [a] hello\n"));
    EXPECT_EQ(archive->read("logs/old.log")->size(), 5U);

    // A folder that does not exist is not created for the report, which goes to the default place
    // instead.
    const auto elsewhere = diagnostics->write_bundle(folder.path() / "missing" / "new");
    ASSERT_TRUE(elsewhere.result);
    EXPECT_EQ(elsewhere.path.parent_path(), folder.path());
    EXPECT_FALSE(fs::exists(folder.path() / "missing"));
}

TEST_F(DiagnosticsTest, SaysWhenNoReportCouldBeWritten) {
    const auto diagnostics = make();
    // Something stands where the archive would go.
    fs::create_directory(folder.path() / "tavrel-report-2023-11-14T22-13-20.zip");
    // With a file inside, the folder cannot be replaced by a file of the same name.
    write_file(folder.path() / "tavrel-report-2023-11-14T22-13-20.zip" / "x", "");
    const Gen2Diagnostics::Bundle bundle = diagnostics->write_bundle();
    EXPECT_FALSE(bundle.result);
    EXPECT_EQ(bundle.result.message, "The report file could not be created.");
    EXPECT_TRUE(bundle.path.empty());
}

} // namespace
} // namespace tavrel
