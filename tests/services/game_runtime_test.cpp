/*
 * Runs the game session against fake mods, saves, windows and a second display, and checks what it
 * selects, loads and resets. The fakes record what the session asks of them, and the tests compare
 * those records with the session's own answers. The fixture holds the parts a session is built
 * from, so a test prepares them first and then calls start(). The selected game and slot decide
 * which save the mods see and which rules are in force. A change of screen shows after the app has
 * run a frame.
 */
#include "services/game_runtime.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/save/save_mods.h"
#include "tests/input/fake_hardware.h"

namespace tavrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct FakeMods : ModHooks, SaveMods {
    std::string target_game() const override { return target; }
    void set_target_game(const std::string& id) override { target = id; }
    // same_set decides the outcome: either the target moves without a load, or it stays and the
    // session has to load the mods again.
    bool retarget_if_same_mod_set(const std::string& id) override {
        if (same_set) {
            target = id;
        }
        return same_set;
    }
    std::vector<ModStatus> discover() override { return {{"one", "1.0.0", 60, true}}; }
    std::vector<std::string> load_discovered() override {
        ++loads;
        return {"one"};
    }
    // Mod two failed to load, while mod one, which load_discovered() does return, was refused a
    // single item. The session words the two differently.
    List failures() const override {
        return {Record{{"id", "two"}, {"reason", "missing_dependency"}, {"detail", "one"}},
                Record{{"id", "one"}, {"reason", "unknown_item"}, {"detail", "300"}}};
    }
    void refuse(const std::string& mod, const std::string& reason, const std::string&) override {
        refused.push_back(mod + " " + reason);
    }
    void activate_save(const std::shared_ptr<Gen2SaveData>& save) override { active = save; }

    std::string target;
    std::vector<std::string> refused;
    bool same_set = true;
    int loads = 0;
    std::shared_ptr<Gen2SaveData> active;
};

struct FakeSaves : SaveSlots {
    // Makes a new object on each successful call, so a changed pointer proves that the session
    // read the slot again. Null stands for a save that cannot be read.
    std::shared_ptr<Gen2SaveData> load(const std::string& game_id, int slot) override {
        ++loads;
        if (slot == BROKEN) {
            return nullptr;
        }
        auto save = std::make_shared<Gen2SaveData>();
        save->game_id = game_id;
        save->slot = slot;
        return save;
    }
    // A slot's first reset gives 1, since the map starts a new entry at 0. The game is ignored.
    int bump_reset_count(const std::string&, int slot) override { return ++resets[slot]; }

    static constexpr int BROKEN = 9;
    int loads = 0;
    std::map<int, int> resets;
};

struct FakeWindows : Windows {
    void set_mode(WindowMode wanted) override { mode = wanted; }
    void set_title(const std::string&) override {}
    void set_frame_cap(int frames_per_second) override { cap = frames_per_second; }
    std::unique_ptr<PictureWindow> open_picture_window(const std::string&, Size) override {
        return nullptr;
    }
    WindowMode mode = WindowMode::WINDOW;
    int cap = 0;
};

/// Remembers which save it was to show when it was last drawn.
struct FakeDisplay : SecondDisplay {
    // The reference leads to the test's own pointer, which must outlive the display. set_world()
    // just keeps the save and refresh() passes it on, so the test can tell being handed a save
    // from drawing it.
    explicit FakeDisplay(const Gen2SaveData*& seen) : seen_(seen) {}
    void set_world(const GameData*, Gen2WorldAPI*, Gen2SaveData* save) override { save_ = save; }
    void refresh(double) override { seen_ = save_; }

private:
    const Gen2SaveData*& seen_;
    const Gen2SaveData* save_ = nullptr;
};

class NamedScreen : public Screen {
public:
    NamedScreen(std::string name, bool claims) : name_(std::move(name)), claims_(claims) {}
    void advance_frame() override {}
    ScreenFrame frame(Size area) override { return {area.width, area.height}; }
    // True means that the screen deals with the reset itself, and the session leaves it alone.
    bool claim_soft_reset() override { return claims_; }
    std::string_view name() const override { return name_; }

private:
    std::string name_;
    bool claims_;
};

struct GameRuntimeTest : testing::Test {
    GameRuntimeTest() {
        for (const char* id : {"belvan", "corrith"}) {
            // Each game gets a digest of its own, forty times 1 or 2. A game without facts, such
            // as quenloe, cannot be selected.
            facts.add(id, {{"sha1", std::string(40, id[0] == 'b' ? '1' : '2')}});
        }
        log.add_sink([this](LogLevel, const std::string& line) { lines.push_back(line); });
    }

    // Each call builds a new session on the same fixture, so launch arguments and settings must be
    // set before it. The null pointer means there are no windows to manage.
    std::unique_ptr<Gen2GameRuntime> start() {
        auto session = std::make_unique<Gen2GameRuntime>(Gen2GameRuntime::Parts{
            launch, folders, facts, log, settings, rules, mods, saves, app, nullptr, {}, {}});
        session->save_screen = [] { return std::make_unique<NamedScreen>("saves", true); };
        return session;
    }
    void open(const std::string& name, bool claims) {
        app.change_screen([=] { return std::make_unique<NamedScreen>(name, claims); });
        // One frame is run so that the new screen is in place before the test goes on.
        app.run_frames(1);
    }

    TemporaryFolder folder;
    Folders folders = folder.folders();
    Launch launch{{}, {}, false};
    EditionFacts facts;
    Log log;
    std::vector<std::string> lines;
    Gen2OptionsStore settings{folders};
    ActiveRules rules;
    FakeMods mods;
    FakeSaves saves;
    DeferredCalls deferred;
    App app{deferred};
};

TEST_F(GameRuntimeTest, KeepsOneRecordForTheSelectedSlot) {
    const auto session = start();
    EXPECT_FALSE(session->select_save_slot("belvan", 99));
    EXPECT_FALSE(session->select_save_slot("quenloe", 1)) << "nobody knows its dump";
    EXPECT_FALSE(session->has_selected_game());
    ASSERT_TRUE(session->select_save_slot("belvan", 1));
    const auto save = session->selected_save();
    EXPECT_EQ(mods.active, save);
    // Choosing the same game again keeps the slot and its record. Choosing the slot again reads a
    // new record, and choosing another game drops both.
    ASSERT_TRUE(session->select_game("belvan"));
    EXPECT_EQ(session->selected_save(), save);
    session->reload_selected_save();
    EXPECT_NE(session->selected_save(), save);
    const auto played = session->selected_save();
    session->select_save_slot("belvan", 1);
    EXPECT_NE(session->selected_save(), played) << "a game goes on from what was saved";
    ASSERT_TRUE(session->select_game("corrith"));
    EXPECT_EQ(session->selected_save_slot(), -1);
    EXPECT_EQ(session->selected_save(), nullptr);
    EXPECT_EQ(mods.active, nullptr) << "what a mod stores now is no part of the old run";

    session->select_save_slot("belvan", FakeSaves::BROKEN);
    // Leaves out the loads made while the slot was being selected. Each of the two calls below
    // then has to try once more.
    saves.loads = 0;
    EXPECT_EQ(session->selected_save(), nullptr);
    EXPECT_EQ(session->selected_save(), nullptr);
    EXPECT_EQ(saves.loads, 2) << "a slot that could not be read is tried again";
    EXPECT_EQ(session->count_soft_reset(), -1);
}

TEST_F(GameRuntimeTest, PutsTheSavesRulesInForce) {
    const auto session = start();
    // With no save selected the rules follow the settings. This quirk is off under qol and on
    // under vanilla, which is how the checks tell the two apart.
    settings.current().rules->set_mode("qol");
    EXPECT_FALSE(rules.hardware(Quirk::METAL_POWDER_OVERFLOW)) << "edits count at once";
    // The fake save brings no rules of its own, so the run takes a copy of the settings' qol
    // rules. The switch to vanilla reaches it when the run is left for another game.
    session->select_save_slot("belvan", 0);
    settings.current().rules->set_mode("vanilla");
    EXPECT_FALSE(rules.hardware(Quirk::METAL_POWDER_OVERFLOW)) << "the run keeps its copy";
    EXPECT_EQ(session->selected_save()->run_rules, rules.active());
    session->select_game("corrith");
    EXPECT_TRUE(rules.hardware(Quirk::METAL_POWDER_OVERFLOW));
}

TEST_F(GameRuntimeTest, HandsANewGameToTheOpeningOnce) {
    const auto session = start();
    session->select_save_slot("belvan", 0);
    // Drops the selected slot and holds the new game's slot, name and challenge until they are
    // taken. A second take returns an empty record, so the opening cannot start twice from one
    // request.
    session->begin_new_game("belvan", 4, "Second try", "hard");
    EXPECT_EQ(session->count_soft_reset(), -1) << "the old slot has no part in the opening";
    const Gen2GameRuntime::PendingNewGame pending = session->take_pending_new_game();
    EXPECT_EQ(pending, (Gen2GameRuntime::PendingNewGame{4, "Second try", "hard"}));
    EXPECT_EQ(session->take_pending_new_game(), Gen2GameRuntime::PendingNewGame{});

    EXPECT_EQ(mods.active, nullptr);

    const auto save = std::make_shared<Gen2SaveData>();
    // The challenge goes into the rules of this run and not into the settings. Withdrawing the
    // save takes it away from the mods and brings the settings' rules back.
    session->announce_new_save(save, pending.challenge);
    EXPECT_TRUE(rules.active()->is_hard());
    EXPECT_FALSE(settings.current().rules->is_hard());
    EXPECT_EQ(mods.active, save);
    session->withdraw_new_save();
    EXPECT_EQ(mods.active, nullptr);
    EXPECT_FALSE(rules.active()->is_hard());
    // A challenge called "easy" is not known and falls back to "vanilla".
    session->begin_new_game("belvan", 5, "", "easy");
    EXPECT_EQ(session->take_pending_new_game().challenge, "vanilla");
}

TEST_F(GameRuntimeTest, TheChordResetsUnlessTheScreenSeesToIt) {
    const auto session = start();
    InputChain chain;
    FakeHardware hardware;
    Gen2InputRuntime input(chain, hardware, settings, mods, log);
    session->attach_input(input);
    session->select_save_slot("belvan", 3);
    open("launcher", true);
    // The launcher claims the reset, so the chord neither replaces the screen nor adds to the
    // slot's count, which is still 1 after the next press.
    input.gate().reset_chord_pressed();
    app.run_frames(1);
    EXPECT_EQ(app.screen()->name(), "launcher");
    open("world", false);
    input.gate().reset_chord_pressed();
    app.run_frames(1);
    EXPECT_EQ(app.screen()->name(), "saves");
    EXPECT_EQ(session->selected_save()->reset_count, 1);
    open("world", false);
    session->restart(); // a script's own reset
    app.run_frames(1);
    EXPECT_EQ(app.screen()->name(), "saves");
    // restart() opens the saves like the chord does but is not counted, so the number stays where
    // the chord left it.
    EXPECT_EQ(saves.resets[3], 1);
}

TEST_F(GameRuntimeTest, LoadsModsAnewOnlyWhereTheSetDiffers) {
    const auto session = start();
    // The first load takes place while the session is built, before a game has been chosen.
    EXPECT_EQ(mods.loads, 1);
    EXPECT_THAT(lines, ElementsAre("[session] Mod two was not loaded: missing_dependency (one)",
                                   "[session] Mod one was refused something: unknown_item (300)"));
    // Retargeting is enough here, as the set is the same. The second choice does not load either,
    // since belvan is the target already. With corrith both the game and the set differ, and the
    // mods are loaded again.
    session->select_game("belvan");
    mods.same_set = false;
    session->select_game("belvan");
    EXPECT_EQ(mods.loads, 1);
    session->select_game("corrith");
    EXPECT_EQ(mods.loads, 2);
    EXPECT_EQ(mods.target, "corrith");
}

TEST_F(GameRuntimeTest, TheLauncherSetsWhatIsTheUsersOwn) {
    const auto session = start();
    session->select_save_slot("belvan", 2);
    const auto played = session->selected_save();
    // Going back to the shelf must clear the target whether the mods can be retargeted or have to
    // be loaded again.
    for (const bool same_set : {true, false}) {
        SCOPED_TRACE(same_set);
        mods.same_set = same_set;
        session->back_to_shelf();
        EXPECT_EQ(mods.target, "");
        session->reload_mods();
        EXPECT_EQ(mods.target, "");
        EXPECT_EQ(mods.active, nullptr);
        EXPECT_THAT(mods.refused, Contains("one unknown_item")) << "it is still told";
        session->select_game("belvan");
        EXPECT_EQ(mods.target, "belvan");
        EXPECT_EQ(session->selected_save_slot(), -1) << "the page of saves begins at the latest";
    }
    // No slot is selected any more, so the record played before must not come back.
    EXPECT_NE(session->selected_save(), played);
}

TEST_F(GameRuntimeTest, ScriptedRunsLoadModsOnlyWhenAsked) {
    // A scripted run leaves the mods alone unless --mods is among the user's own arguments. Alone
    // it loads what is installed; with a list, a name that matches no mod is reported.
    launch.arguments = {"--script", "walk"};
    EXPECT_THAT(start()->loaded_mods(), IsEmpty());
    EXPECT_THAT(lines.back(),
                HasSubstr("Mods: 1 installed, none loaded. Pass --mods to run them."));
    launch.user_arguments = {"--mods"};
    EXPECT_THAT(start()->loaded_mods(), ElementsAre("one"));
    launch.user_arguments = {"--mods=one,tow"};
    start();
    EXPECT_THAT(lines, Contains("[session] Mod tow was not loaded: there is none"));

    // The option has to match exactly but may stand at any place, and the first one wins:
    // "--mods=a,,b," gives a and b without the empty names, and the "--mods" after it changes
    // nothing.
    const struct {
        std::vector<std::string> arguments;
        // No value means that the option was not given; an empty list means that it was given
        // without names.
        std::optional<std::vector<std::string>> ids;
    } cases[] = {
        {{"--mod", "mods"}, {}},
        {{"x", "--mods"}, std::vector<std::string>{}},
        {{"--mods="}, std::vector<std::string>{}},
        {{"--mods=a,,b,", "--mods"}, std::vector<std::string>{"a", "b"}},
        {{"--mods", "--mods=a"}, std::vector<std::string>{}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Gen2GameRuntime::check_mods_in(c.arguments), c.ids) << c.arguments[0];
    }
}

TEST_F(GameRuntimeTest, ThePlayersWindowsAreAsTheSettingsSay) {
    FakeWindows windows;
    std::string attached;
    const Gen2SaveData* seen = nullptr;
    Gen2Options& options = settings.current();
    // The session applies these while it is built, so they are set first. A later change waits for
    // apply_display_options().
    options.video_mode = "fullscreen";
    options.max_fps = 30;
    options.second_screen = "window";
    Gen2GameRuntime session({launch,
                             folders,
                             facts,
                             log,
                             settings,
                             rules,
                             mods,
                             saves,
                             app,
                             &windows,
                             {},
                             [&](const std::string& mode) {
                                 attached = mode;
                                 return std::make_unique<FakeDisplay>(seen);
                             }});
    EXPECT_EQ(windows.mode, WindowMode::FULL_SCREEN);
    EXPECT_EQ(windows.cap, 30);
    options.video_mode = "borderless";
    session.apply_display_options();
    EXPECT_EQ(windows.mode, WindowMode::BORDERLESS);

    EXPECT_EQ(attached, "window");
    Gen2SaveData save;
    session.set_second_screen_world(nullptr, nullptr, &save);
    // The tick redraws the second display, and that is when the save reaches seen.
    session.tick(0.1);
    EXPECT_EQ(seen, &save);
}

} // namespace
} // namespace tavrel
