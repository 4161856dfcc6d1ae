/*
 * Plays written stories and short scripted scenes through a Journey, which runs the game on
 * imported cartridge data, and checks how they end. Most stories are text files: journeys()
 * gathers their names, game() or game_with() opens the data, and expect_end() reads a file and
 * plays it. Other tests pass their lines straight to play() and reach into the world state or the
 * save between calls. A journey goes on from where the last call left it, so the order of calls
 * within a test matters. Tests that listen or watch pass in a sound port or set after_frame, which
 * they do before the lines that count are played.
 */
#include <filesystem>

#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/audio/sound_desk.h"
#include "game/battle/screen/battle_screen.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_library.h"
#include "game/data/world/sound_data.h"
#include "game/growth/status.h"
#include "game/input/input_actions.h"
#include "game/input/vell_button.h"
#include "game/rom/edition_facts.h"
#include "game/save/save_data.h"
#include "game/save/save_store.h"
#include "game/world/catalogue/catalog.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/world_state.h"
#include "journey/journey.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// The stories of a folder, which ends with a slash; those of none lie beside this test.
std::vector<std::string> journeys(const std::string& folder = "") {
    // Only the folder itself is read, not the folders below it, so stories in "first/" turn up
    // only when that folder is asked for by name.
    std::vector<std::string> names;
    for (const auto& entry :
         std::filesystem::directory_iterator(std::filesystem::path(TAVREL_JOURNEYS) / folder)) {
        // The folder stays in front of the bare name: "first/" with to_the_lamp.txt gives
        // "first/to_the_lamp", which expect_end() can put between the root and ".txt" again.
        if (entry.path().extension() == ".txt") {
            names.push_back(folder + entry.path().stem().string());
        }
    }
    // A directory is listed in no promised order; sorting gives the tests the same order on every
    // machine.
    std::ranges::sort(names);
    return names;
}

// Folders, facts and library are gone when this returns, so the shared pointer is all that a
// caller has to hold on to.
std::shared_ptr<const GameData> open_cache(const RomCache& cache) {
    const Folders folders{std::filesystem::path()};
    const EditionFacts facts;
    return GameLibrary(folders, facts).open_cache(cache);
}

std::shared_ptr<const GameData> game(std::string_view edition) {
    return open_cache(imported_cartridge(edition));
}

/// The same with further places, which stand in a folder beside this test.
std::shared_ptr<const GameData> game_with(const std::string& annex, std::string_view edition) {
    // TAVREL_JOURNEYS has to be a string literal, since it is joined to the slash by the
    // preprocessor's neighbouring-literal rule. The annex is a path below that folder.
    const ImportedCountry imported = import_with_annex(edition, TAVREL_JOURNEYS "/" + annex);
    // An ASSERT cannot stand in a function that returns a value, so a failed import is reported
    // here and then handed on as null, which a caller can check before it builds a journey.
    EXPECT_TRUE(imported.ok) << imported.message;
    return imported.ok ? open_cache(imported.cache) : nullptr;
}

// Takes a journey that the caller has already fitted out with hooks, options or a sound port, and
// leaves it standing at the end of the story, so its state can be looked at afterwards.
void expect_end(Journey& journey, const std::string& story) {
    const std::string lines = read_story(std::filesystem::path(TAVREL_JOURNEYS) / (story + ".txt"));
    // An empty story is reported apart from the result, whatever play() makes of having no lines.
    EXPECT_NE(lines, "") << "nothing is told there";
    const Result end = journey.play(lines);
    EXPECT_TRUE(end.ok) << end.message;
}
void expect_end(std::string_view edition, const std::string& story) {
    Journey journey(game(edition));
    expect_end(journey, story);
}

/// Whom the player is fighting.
const BattleMon& enemy_of(const WorldStage& stage) {
    // Call this only while a fight is on the screen: the overlay is dereferenced unchecked, and
    // the cast throws if another kind of screen sits in that slot. The reference belongs to that
    // fight, so it must be fetched again for the next one.
    return dynamic_cast<const Gen2BattleScreen&>(*stage.overlays.host(OverlaySlot::BATTLE))
        .battle()
        .mon(Side::ENEMY);
}

// The parameter is the name of a story without its ending, as journeys() returns it; the suite is
// filled at the end of the file.
class Journeys : public testing::TestWithParam<std::string> {};

/// Every text file beside this test is played from its first line to its last.
TEST_P(Journeys, EndsWhereItShould) {
    expect_end(RomRegistry::QUENLOE, GetParam());
}

TEST(Story, GoesFromTheBedToTheOtherSideInTheOtherEditionsToo) {
    expect_end(RomRegistry::BELVAN, "the_other_side");
    expect_end(RomRegistry::CORRITH, "the_other_side");
}

/// The first generation numbers its maps in another way, and trainers there speak of themselves
/// only when asked again, so it has stories of its own.
TEST(Story, IsToldInTheFirstGeneration) {
    // Each story in "first/" is played in each edition of that generation, so a text there must
    // hold for all of them. What is true of one edition alone goes into a folder of its own, as
    // the frog's story below does.
    for (const std::string& edition : RomRegistry::ids_of_generation(RomRegistry::GEN1)) {
        for (const std::string& story : journeys("first/")) {
            SCOPED_TRACE(edition + ": " + story);
            expect_end(edition, story);
        }
    }
    expect_end(RomRegistry::OSTRIN, "ostrin/a_box_for_a_frog");
}

/// Magenta stands for a colour that nobody knows.
TEST(Story, HasAColourForWhateverIsSeen) {
    constexpr int EVERY = 40;
    constexpr Size SIZES[] = {{160, 144}, {288, 208}}; // also around what the handheld shows
    for (const auto& [edition, story] : {std::pair(RomRegistry::QUENLOE, "every_screen"),
                                         std::pair(RomRegistry::TARSEL, "first/to_the_lamp")}) {
        Journey journey(game(edition));
        // Set before the first line is played, so every picture that is looked at is drawn with
        // it.
        journey.services.options.screen_fill = true;
        std::ptrdiff_t frames = 0, unknown = 0;
        journey.after_frame = [&] {
            // Only every fortieth frame is flattened and counted. The size changes with each look:
            // frame 40 gives index 40 / 40 % 2 = 1, the larger one, frame 80 gives 0, the smaller,
            // and so on in turn.
            if (++frames % EVERY == 0) {
                const Picture seen =
                    flatten(journey.screen().frame(SIZES[frames / EVERY % std::size(SIZES)]));
                unknown += std::ranges::count(seen.pixels, pixel_of(MAGENTA));
            }
        };
        expect_end(journey, story);
        EXPECT_EQ(unknown, 0) << edition;
    }
}

/// Rooms of the first generation for tests alone
constexpr const char* MUSEUM = "museum/rooms";

TEST(Story, LeadsToPlacesWithWhatOurCountryLacks) {
    // The places that are imported and the folders of stories told in them are named apart,
    // because they need not be the same: the museum's rooms lie in "museum/rooms", its stories in
    // "museum/". Within each pair one edition also plays the stories in "third/".
    struct Case {
        std::string places;
        std::string_view edition;
        std::vector<std::string> folders;
    };
    for (const Case& c : {Case{"fair", RomRegistry::BELVAN, {"fair/"}},
                          Case{"fair", RomRegistry::QUENLOE, {"fair/", "fair/third/"}},
                          Case{MUSEUM, RomRegistry::TARSEL, {"museum/"}},
                          Case{MUSEUM, RomRegistry::OSTRIN, {"museum/", "museum/third/"}}}) {
        const auto data = game_with(c.places, c.edition);
        ASSERT_TRUE(data);
        for (const std::string& folder : c.folders) {
            for (const std::string& story : journeys(folder)) {
                SCOPED_TRACE(std::string(c.edition) + ": " + story);
                // The import is done once for each case and shared, but each story gets a journey
                // of its own, so nothing that one story changes is carried into the next.
                Journey journey(data);
                expect_end(journey, story);
            }
        }
    }
}

TEST(Story, ABallForTheShrineGoesToTheBallMakerFirst) {
    const auto data = game_with("errand", RomRegistry::BELVAN);
    ASSERT_TRUE(data);
    Journey journey(data);
    ASSERT_TRUE(journey.play("begin 11/9 3 4").ok);
    EXPECT_EQ(offer_bc_ball(journey.screen().stage().world), "");
    // The same person is asked three times: the first talk ends with "Come back", the second with
    // "still checking", and only after the clock has moved on by 1440 does the answer become
    // "restless". At the shrine NO comes before YES, so a refusal must leave the offer open. The
    // last line checks that the fight ends on the cell where it began.
    const Result end = journey.play(R"(
        walk 4 6
        go down 1
        read Please take this
        read to the end
        walk 4 7 to 8/4
        walk 3 4
        go up 0
        press A
        read Come back
        read to the end
        press A
        read still checking
        read to the end
        save
        later 1440
        press A
        read restless
        read to the end
        walk 6 7 to 3/44
        walk 8 21
        go down 0
        press A
        answer NO
        press A
        answer YES
        fight
        is at 3/44 8 21)");
    EXPECT_TRUE(end.ok) << end.message;
    // The text can only tell where the player stands; that the errand has reached its last stage
    // is seen in the world state alone.
    EXPECT_EQ(journey.screen().stage().world.state->values().bc_ball_stage, BC_BALL_FINISHED);
}

TEST(Story, OneFriendAloneIsEnoughForTheRivalByTheLake) {
    // The way to the rival is borrowed from the full story and changed in a few places, so it does
    // not have to be written down a second time.
    std::string story =
        read_story(std::filesystem::path(TAVREL_JOURNEYS) / "first/to_the_first_badge.txt");
    // The pairs are applied in turn to the text as the earlier ones left it, and each changes only
    // the first match. Together they choose another friend, drop the teaching, and turn the catch
    // into two won fights, so nobody joins the party on the way.
    for (const auto& [told, instead] : std::initializer_list<std::pair<const char*, const char*>>{
             {"walk 10 18", "walk 6 18"},
             {"It is dry", "sparrow looks"},
             {"party PUDDLEPUP", "party HEDGELING"},
             {"teach PUDDLEPUP 53 57\n", ""},
             {"meet\ncatch\n", "meet\nwin\nmeet\nwin\n"}}) {
        // Without this stop, replace() would throw on a position of npos. It also names the
        // passage that is no longer in the story when the file has been edited.
        ASSERT_NE(story.find(told), std::string::npos) << told;
        story.replace(story.find(told), std::strlen(told), instead);
    }
    for (const std::string_view edition : {RomRegistry::TARSEL, RomRegistry::OSTRIN}) {
        Journey journey(game(edition));
        // The story is cut off just before this walk. Were the line not in the text, find() would
        // return npos and the whole story would be played.
        const Result end = journey.play(story.substr(0, story.find("walk 8 6 to 0/45")));
        EXPECT_TRUE(end.ok) << edition << ": " << end.message;
    }
}

/// New music ends all effects, and there is new music at the end of each of these ways.
TEST(Story, ASoundOfArrivalIsHeard) {
    for (const std::string way :
         {"begin 10/5 18 5\nteach KETTLIT 91\nwalk 18 3 to 3/52\nwait 60\nmenu mirelk\nwait 60\n"
          "press A\nwait 30\npress A\nwait 300\npress A",
          "begin 10/12 12 10\ngo down 0\npress A\nread Do you come along?\nanswer YES\n"
          "read to the end"}) {
        Gen2Options options;
        Log log;
        // Declared before the journey that uses it, so that it is destroyed after it.
        SoundDesk desk(options, log);
        Journey journey(game(RomRegistry::QUENLOE), desk);
        // The test itself steps the desk, once for each frame of the game, so music and effects
        // move on in time with what is played.
        journey.after_frame = [&desk] { desk.advance_driver_frame(); };
        const Result end = journey.play(way);
        EXPECT_TRUE(end.ok) << end.message;
        // Looked at right after the last line, so the effect must still be sounding then. Lines
        // added to the end of a way would give it time to run out.
        EXPECT_TRUE(desk.effect_playing()) << way;
    }
}

TEST(Story, WhoeverGrumblesDoesItInTheirOwnVoice) {
    // Notes each sound and then passes it on to the silent port, so the game gets the same answer
    // as it would without the listener.
    struct Ears : SilentPort {
        SoundResult play(const Sound& sound) override {
            heard.push_back(sound);
            return SilentPort::play(sound);
        }
        std::vector<Sound> heard;
    } ears;
    const auto data = game(RomRegistry::QUENLOE);
    Journey journey(data, ears);
    EXPECT_TRUE(journey.play("begin 24/3 4 28\nteach KETTLIT 45\nmeet\npick FIGHT").ok);
    // Whatever was heard on the way into the fight, a cry included, must not count as the grumble.
    ears.heard.clear();
    EXPECT_TRUE(journey.play("pick GRUMBLE\nread used GRUMBLE\nwait 60").ok);
    const int species = journey.screen().stage().save()->party[0].species;
    const int voice = data->sounds().cry(species).index;
    // Kind and index are compared together, since an index by itself could just as well belong to
    // a sound of another kind.
    EXPECT_TRUE(std::ranges::any_of(ears.heard, [&](const Sound& sound) {
        return sound.kind == SoundKind::CRY && sound.index == voice;
    }));
}

/// Also tells whether the game has waited for a sound.
struct Patience : SoundDesk {
    using SoundDesk::SoundDesk;
    // Both ways of asking whether a sound is still going on are passed through noted(), with the
    // desk's own answer unchanged.
    bool still_waiting(SoundWatch& watch, bool music) override {
        return noted(SoundDesk::still_waiting(watch, music));
    }
    bool still_waiting_on_channel(SoundWatch& watch, int channel, int sound) override {
        return noted(SoundDesk::still_waiting_on_channel(watch, channel, sound));
    }
    bool noted(bool waits) {
        // Once true, this stays true through later answers of false, until the reader takes it and
        // sets it back. Several questions may be asked before anybody looks.
        waited |= waits;
        return waits;
    }
    bool waited = false;
};

TEST(Story, IsHeardWithoutComplaint) {
    struct Case {
        std::string_view edition;
        const char* story;
        bool alarming = false; ///< somebody is nearly beaten there
    };
    for (const auto& [edition, story, alarming] :
         {Case{RomRegistry::QUENLOE, "a_long_fight"},
          Case{RomRegistry::QUENLOE, "small_trades", true},
          Case{RomRegistry::TARSEL, "first/a_long_fight"},
          Case{RomRegistry::TARSEL, "first/once_more", true},
          Case{RomRegistry::OSTRIN, "ostrin/a_leaf_for_two"}}) {
        SCOPED_TRACE(story);
        Gen2Options options;
        Log log;
        std::string complaints;
        // Everything above or below plain information is gathered as text, so that a failing
        // comparison with the empty string prints the lines themselves.
        log.add_sink([&](LogLevel level, const std::string& line) {
            complaints += level == LogLevel::INFO ? "" : line + "\n";
        });
        Patience desk(options, log);
        Journey journey(game(edition), desk);
        // Reads the note and clears it in one go, so each answer covers only the time since the
        // last one. Without the clearing, a single wait would count for the rest of the story.
        journey.waits_for_sound = [&desk] { return std::exchange(desk.waited, false); };
        int frames = 0, silent = 0, alarmed = 0;
        journey.after_frame = [&] {
            desk.advance_driver_frame();
            ++frames;
            silent += desk.music_playing() ? 0 : 1;
            // The alarm is counted in frames; one frame is enough to make it count as heard.
            alarmed += desk.low_health_alarm();
        };
        expect_end(journey, story);
        EXPECT_EQ(complaints, "");
        // Checked in both directions: the alarm must sound in the stories marked for it and must
        // stay silent in all the others.
        EXPECT_EQ(alarmed > 0, alarming);
        // Whole numbers are divided here: 5,005 frames give a bound of 500, so at most 499 of them
        // may be without music.
        EXPECT_LT(silent, frames / 10) << "there is music nearly everywhere";
    }
}

TEST(Story, WhoeverHasTheBestCatchOfTheDayIsCalledFirst) {
    Journey journey(game(RomRegistry::QUENLOE));
    ASSERT_TRUE(
        journey.play("begin 10/14 6 6\ngo right 0\npress A\nanswer YES\nread to the end").ok);
    constexpr int LACEWINK = 48;
    // The catch is written into the state once the contest has begun, so that no throw has to
    // succeed first.
    journey.screen().stage().world.state->set(
        &WorldValues::contest_mon,
        ContestMon{.species = LACEWINK, .level = 40, .hp = 200, .max_hp = 200, .dvs = 0xFFFF});
    const Result called =
        journey.play("menu quit\npress A\nwait 60\nread winner is PLAYER\nread LACEWINK");
    EXPECT_TRUE(called.ok) << called.message;
}

TEST(Story, WhoeverIsCaughtLaterMayStandForTheOneBefore) {
    constexpr int MOST_THROWS = 20;
    // A weak first catch, put in by hand below, so that the question of switching comes up with
    // the very next one that is caught.
    constexpr ContestMon FIRST{.species = 1, .level = 2, .hp = 10, .max_hp = 10};
    for (const std::string answer : {"YES", "NO"}) {
        Journey journey(game(RomRegistry::QUENLOE));
        const Result begun = journey.play(
            "begin 10/14 6 6\ngo right 0\npress A\nanswer YES\nread to the end\nwalk 10 3\nmeet");
        ASSERT_TRUE(begun.ok) << begun.message;
        const Gen2WorldState& state = *journey.screen().stage().world.state;
        journey.screen().stage().world.state->set(&WorldValues::contest_mon, FIRST);
        bool caught = false;
        // A throw can fail, which is no fault of the story, so it is repeated up to twenty times.
        // The loop stops at the throw after which the text speaks of the switch, and the answer
        // below is given to that question.
        for (int throws = 0; throws < MOST_THROWS && !caught; ++throws) {
            caught = journey.play("pick PARKBALL\nread Switch").ok;
        }
        const Result ended = journey.play("pick " + answer + "\nread to the end\ngo down 1");
        EXPECT_TRUE(ended.ok) << ended.message;
        // With NO the species must still be 1, with YES it must have changed. This works only as
        // long as the one met here is of another species than FIRST.
        EXPECT_EQ(state.values().contest_mon.species == FIRST.species, answer == "NO");
    }
}

TEST(Story, WhoeverWasThawedStillRoamsTomorrow) {
    Journey journey(game(RomRegistry::QUENLOE));
    const Result thawed = journey.play(
        "begin 3/55 9 3\ngo down 0\npress A\nanswer YES\n"
        "read to the end\nsave\npress A\nread shape of a");
    EXPECT_TRUE(thawed.ok) << thawed.message;
    const std::vector<Roamer>& roamers =
        journey.screen().stage().world.state->values().roaming_mons;
    // Entries with species 0 are passed over as empty, and at least two others have to remain.
    EXPECT_GT(std::ranges::count_if(roamers, [](const Roamer& one) { return one.species > 0; }), 1);
}

TEST(Story, WhoeverRoamsKeepsItsWoundsAndItsNature) {
    constexpr int BEAST = 243;
    constexpr MapId ROAD{24, 3};
    const auto data = game(RomRegistry::QUENLOE);
    const std::string meet = "meet " + data->creatures().species(BEAST).name;
    Journey journey(data);
    ASSERT_TRUE(journey.play("begin 24/3 3 28").ok);
    WorldStage& stage = journey.screen().stage();
    // Replaces the whole list, so the beast on this road is the only one that can be met. It comes
    // in by value, which lets its map be changed without touching the caller's copy. The comma
    // expression makes the change report true.
    const auto roams_here = [&](Roamer beast) {
        beast.map = ROAD;
        stage.world.state->change(
            [&beast](WorldValues& values) { return values.roaming_mons = {beast}, true; });
    };
    // Asks the stage again at each call, because the second meeting is a different fight with a
    // different enemy object.
    const auto enemy = [&stage]() -> const BattleMon& { return enemy_of(stage); };
    // Only species and level are given here; health and nature are read from the first fight and
    // serve as the measure for the second.
    roams_here({.species = BEAST, .level = 30});
    ASSERT_TRUE(journey.play(meet).ok);
    const int healthy = enemy().hp, nature = enemy().dvs;
    const Result fled = journey.play("pick FIGHT\npick BUMP\nread to the end\ngo up 1");
    ASSERT_TRUE(fled.ok) << fled.message;

    // A copy, since roams_here() overwrites the list that this entry comes from.
    const Roamer hurt = stage.world.state->values().roaming_mons.at(0);
    // After the fight the beast has moved off to another map, which is why it has to be put back
    // on the road before it can be met again.
    EXPECT_NE(hurt.map, ROAD);
    roams_here(hurt);
    ASSERT_TRUE(journey.play(meet).ok);
    EXPECT_EQ(enemy().hp, hurt.hp);
    // Equal health passes as well, since the one BUMP need not have hurt it.
    EXPECT_LE(enemy().hp, healthy);
    EXPECT_EQ(enemy().dvs, nature);
}

TEST(Story, ABetterRodBringsUpOlderFish) {
    constexpr int MOST_TRIES = 20;
    // The lines differ because in one edition the rods lie two pockets to the right when the pack
    // is first opened, and in the other they need no turning of pockets.
    for (const auto& [edition, place, to_the_rods] :
         {std::tuple(RomRegistry::QUENLOE,
                     "begin 24/3 10 17\ngo left 0\nown 58 1\nown 59 1\nown 61 1",
                     "press RIGHT 2\n"),
          std::tuple(RomRegistry::TARSEL,
                     "begin 0/12 10 17\ngo left 0\nown 76 1\nown 77 1\nown 78 1", "")}) {
        // Carried from rod to rod: starting from 0 the first one passes with any level, and if it
        // brings up a fish of level 10, the next rod needs 11 or more.
        int level = 0;
        for (const std::string rod : {"OLD ROD", "GOOD ROD", "BEST ROD"}) {
            SCOPED_TRACE(std::string(edition) + " " + rod);
            // A new journey for each rod, since the last one ended in the middle of a fight.
            Journey journey(game(edition));
            ASSERT_TRUE(journey.play(place).ok);
            bool bites = false;
            for (int tries = 0; tries < MOST_TRIES && !bites; ++tries) {
                const std::string pocket = tries == 0 ? to_the_rods : ""; // it opens there again
                const Result cast =
                    journey.play("menu pack\n" + pocket + "pick " + rod + "\npick USE");
                ASSERT_TRUE(cast.ok) << cast.message;
                // A cast without a bite makes this play fail, which is expected and only leads to
                // another try. The cast itself, checked above, must work every time.
                bites = journey.play("read hooked").ok;
            }
            ASSERT_TRUE(bites);
            const int bitten = enemy_of(journey.screen().stage()).level;
            EXPECT_GT(bitten, level);
            level = bitten;
        }
    }
}

TEST(Story, ATradeOfTheFirstGenerationIsKeptAtOnce) {
    const auto data = game(RomRegistry::TARSEL);
    Journey journey(data);
    expect_end(journey, "first/swap_on_the_wire");
    TestServices& services = journey.services;
    // A second store on the same folder reads what has really been written, rather than what the
    // journey still holds in memory. Comparing it with the living party then shows that the trade
    // is in both.
    Gen2SaveStore store(services.folder.path() / "slots", services.clock, services.log);
    const auto kept = store.load_result(0, *data);
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept.save->party, journey.screen().stage().save()->party);
}

TEST(Story, HasACompanionInTheThirdEditionOfTheFirstGeneration) {
    Journey journey(game(RomRegistry::OSTRIN));
    expect_end(journey, "ostrin/a_leaf_for_two");
    const WorldStage& stage = journey.screen().stage();
    const Gen1Companion& companion = *stage.world.companion;
    EXPECT_TRUE(companion.visible());
    EXPECT_TRUE(companion.is_next_to(stage.world.player.cell));

    // Turns the player towards the companion, so that the presses of A below are meant for it.
    ASSERT_TRUE(journey.play("wait 20\ngo right 0").ok);
    // Three waits in a row cover every remainder: 120, 121 and 122 leave 0, 1 and 2 when divided
    // by three. Whichever frame the picture looks at, the second press must close it.
    for (const char* frame : {"120", "121", "122"}) { // the picture looks at one press in three
        ASSERT_TRUE(journey.play("press A\nwait " + std::string(frame)).ok);
        EXPECT_TRUE(stage.gen1_shows.companion) << "it answers";
        ASSERT_TRUE(journey.play("press A\nwait 60").ok);
        EXPECT_FALSE(stage.gen1_shows.companion) << frame;
    }
    // One step at the end shows that the player can move again after the last picture has closed.
    ASSERT_TRUE(journey.play("go left 1").ok);
}

TEST(Story, ACompanionIsSeenWhereItStands) {
    Journey journey(game(RomRegistry::OSTRIN));
    ASSERT_TRUE(journey.play("begin 0/0 9 14 BROLLYFROG\ngo down 2\nwait 30").ok);
    const Overworld& world = journey.screen().stage().world;
    Gen1Companion& companion = *world.companion;
    // The upper left corner of the player's cell within a picture of 160 by 144.
    constexpr Point PLAYER{64, 60};
    constexpr int CELL = 16;
    const auto seen = [&] {
        // The companion is hidden by hand and not by the game, so the stage is told to draw again
        // before the frame is taken.
        journey.screen().stage().redraw = true;
        return flatten(journey.screen().frame({160, 144}));
    };
    const Picture together = seen();
    companion.set_hidden(true);
    // No line is played between the two pictures, so whatever differs comes from hiding the
    // companion.
    const Picture alone = seen();
    const Cell beside = companion.cell() - world.player.cell;
    // The distance in cells is turned into pixels from the player's corner: a companion one cell
    // above, at (0, -1), belongs in the square that starts at (64, 44).
    const Rect place{PLAYER.x + beside.x * CELL, PLAYER.y + beside.y * CELL, CELL, CELL};
    int drawn = 0;
    for (int y = 0; y < together.height; ++y) {
        for (int x = 0; x < together.width; ++x) {
            if (together.at(x, y) != alone.at(x, y)) {
                ++drawn;
                EXPECT_TRUE(place.contains({x, y})) << x << " " << y;
            }
        }
    }
    // Without a lower bound, two equal pictures would pass the loop above. More than 256 / 4 = 64
    // pixels have to differ.
    EXPECT_GT(drawn, CELL * CELL / 4);
}

TEST(Story, ACompanionThatWasLeftAloneComesAlongAgain) {
    Journey journey(game_with(MUSEUM, RomRegistry::OSTRIN));
    ASSERT_TRUE(
        journey.play("begin 0/90 5 6 BROLLYFROG\ngo up 2\nwalk 4 6\nwait 10\ngo right 0").ok);
    const Gen1Companion& companion = *journey.screen().stage().world.companion;
    // Has to hold first, or the last check would pass even if talking to it changed nothing.
    EXPECT_FALSE(companion.following());
    ASSERT_TRUE(journey.play("press A\nwait 400\ngo up 2").ok);
    EXPECT_TRUE(companion.following());
}

TEST(Story, ACompanionThatIsPoisonedIsHeardWhenItFaints) {
    // Only counts the clips and drops their bytes, since one party member's faint is told by
    // number alone.
    struct Ears : SilentPort {
        SoundResult play_zumbrel_clip(ByteView) override {
            ++clips;
            return {};
        }
        int clips = 0;
    } ears;
    Journey journey(game(RomRegistry::OSTRIN), ears);
    ASSERT_TRUE(journey.play("begin 0/0 9 14 BROLLYFROG").ok);
    // This beginning puts the companion third in the party; the name read below would give it away
    // if it stood elsewhere.
    Gen2SaveMon& companion = journey.screen().stage().save()->party[2];
    companion.status = Gen2Status::POISON;
    // With one point left, the first harm done by the poison is also the last.
    companion.hp = 1;
    // Clips played since the beginning are forgotten, so that exactly one, that of the faint, may
    // remain at the end.
    ears.clips = 0;
    const Result fainted = journey.play("go down 4\nread BROLLYFROG fainted\nread to the end");
    EXPECT_TRUE(fainted.ok) << fainted.message;
    EXPECT_EQ(ears.clips, 1);
}

TEST(Story, WhoHasNoPlaceInThePartyIsSentOnByName) {
    // The way to the ball is written out for each edition, because the menus of a fight are built
    // differently.
    for (const auto& [edition, place, ball] :
         {std::tuple(RomRegistry::QUENLOE, "begin 24/3 4 28",
                     "pick PACK\npress RIGHT\npick CROWN BALL\npick USE\n"),
          std::tuple(RomRegistry::TARSEL, "begin 0/12 3 28", "pick ITEM\npick CROWN BALL\n")}) {
        Journey journey(game(edition));
        ASSERT_TRUE(journey.play(place).ok);
        std::vector<Gen2SaveMon>& party = journey.screen().stage().save()->party;
        // Fills the party with copies of its first member, so the one caught next has to go into a
        // box.
        party.resize(Gen2SaveData::MAX_PARTY, party.front());
        const Result named = journey.play("own 1 1\nsave\nmeet\n" + std::string(ball) +
                                          "pick YES\nread NICKNAME\npress A 3\n"
                                          "press START\npress A\nread AAA was\nback\nsave");
        EXPECT_TRUE(named.ok) << edition << ": " << named.message;
        // Three presses of A on the naming page spell AAA. Exactly one with that name may be in
        // the first box: none would mean it was lost or sent on unnamed, two that it was stored
        // twice.
        EXPECT_EQ(std::ranges::count(journey.screen().stage().save()->boxes[0].mons, "AAA",
                                     &Gen2SaveMon::nickname),
                  1);
    }
}

TEST(Story, NobodyIsPutWhereThereIsNoRoom) {
    Journey journey(game(RomRegistry::QUENLOE));
    const std::string computer = "go up 0\npress A 3\npick TOBRIX'S PC\n";
    const auto play = [&journey](const std::string& lines) {
        const Result end = journey.play(lines);
        EXPECT_TRUE(end.ok) << end.message;
    };
    play("begin 10/6 9 4\nwalk 9 3");
    Gen2SaveData& save = *journey.screen().stage().save();
    // A copy, because the resize further down may move the party to other memory.
    const Gen2SaveMon somebody = save.party.front();
    save.boxes[0].mons.assign(Gen2SaveBox::CAPACITY, somebody);
    play(computer + "pick DEPOSIT\nread Choose a\npress A\npick DEPOSIT\nread BOX is full\nback");
    // The refused deposit must leave both of them in the party.
    EXPECT_EQ(save.party.size(), 2U);

    save.party.resize(Gen2SaveData::MAX_PARTY, somebody);
    play(computer +
         "pick WITHDRAW\nread Choose a\npress A\npick WITHDRAW\nread party's full\nback");
    // A move is tried as well, since it takes another path through the computer than depositing
    // and withdrawing do.
    play(computer +
         "pick MOVE\npick YES\npick YES\nread Choose a\npress A\npick MOVE\npress LEFT\npress A\n"
         "read no room\nback");
    // Party and box are both still exactly full, so no refusal has lost or doubled anybody.
    EXPECT_EQ(save.party.size(), Gen2SaveData::MAX_PARTY);
    EXPECT_EQ(save.boxes[0].mons.size(), Gen2SaveBox::CAPACITY);
}

TEST(Story, WhoeverSavesWhereOneMustRideStillRides) {
    Journey journey(game_with(MUSEUM, RomRegistry::TARSEL));
    const Result kept = journey.play("begin 0/55 9 5\nwalk 13 4 to 0/27\nsave");
    ASSERT_TRUE(kept.ok) << kept.message;
    // Read after the save, which must not put the player back on foot.
    EXPECT_EQ(journey.screen().stage().world.player.mode, MovementMode::BIKE);
}

TEST(Story, WhatNobodyCanCarryWaits) {
    Journey journey(game_with(MUSEUM, RomRegistry::TARSEL));
    const auto play = [&journey](const std::string& lines) {
        const Result end = journey.play(lines);
        EXPECT_TRUE(end.ok) << end.message;
    };
    // Fetched anew at each use, because each "begin" below starts over and a reference kept from
    // before might no longer be the current save.
    const auto belongings = [&]() -> Gen2SaveData& { return *journey.screen().stage().save(); };

    play("begin 0/72 3 3\ngo up 0\npress A\nanswer YES\npick HEDGELING");
    play("read good hands\nread to the end");
    const Gen2SaveMon somebody = belongings().party.front();
    belongings().party.resize(Gen2SaveData::MAX_PARTY, somebody);
    // The first gift was taken while there was room; with a full party the next one must be
    // refused in words.
    play("save\ngo up 0\npress A\nread no room");

    play("begin 0/52 7 8\nown 41 1\nwalk 2 4\ngo up 0\npress A\npick SHELL PRINT");
    play("read to the end\nwalk 13 5 to 0/53");
    belongings().party.resize(Gen2SaveData::MAX_PARTY, somebody);
    play("save\nwalk 0 5 to 0/52\nwalk 2 4\ngo up 0");
    std::vector<Gen2SaveMon>& box = belongings().boxes.front().mons;
    // The same talk is held twice, first with a full box and then with an empty one, while the
    // party stays full. The single member left in the box at the end can only come from the second
    // round: had the first already handed it over, there would be nothing left to give.
    for (const std::size_t full : {Gen2SaveBox::CAPACITY, 0}) {
        box.assign(full, somebody);
        play("press A\nread woke up\nanswer NO\nread to the end");
    }
    EXPECT_EQ(box.size(), 1U);

    std::string pockets;
    // Twenty different things, one of each, use up the places in the bag; more of a single kind
    // would share one place.
    for (int thing = 21; thing <= 40; ++thing) {
        pockets += format_text("own %d 1\n", thing);
    }
    play("begin 0/12 2 21\nwalk 3 21\ngo up 0\n" + pockets + "press A\nread no room");
    // Giving away the only one of thing 21 frees a place, and the same find can then be picked up,
    // so the refusal has not used it up.
    play("read to the end\nown 21 -1\npress A\nread PLAYER found");
}

// Ends just inside the park. What is left of steps and balls can be changed only after this, once
// the walk has begun.
constexpr const char* INTO_THE_PARK =
    "begin 0/156 7 9\ngo right 0\npress A\nanswer YES\nread to the end\nwalk 6 11 to 0/217";

TEST(Story, AWalkInTheParkEndsAfterTheLastStepOrBall) {
    const auto data = game(RomRegistry::TARSEL);
    // Each pair names the counter that is about to run out and the lines that use it up; the other
    // counter keeps the value it got at the entrance.
    for (const auto& [left, way] :
         {std::pair{&WorldValues::safari_steps, "go down 2\nread a cow bell"},
          std::pair{&WorldValues::safari_balls, "walk 10 3\nmeet\npress A 30"}}) {
        Journey journey(data);
        const Result in = journey.play(INTO_THE_PARK);
        ASSERT_TRUE(in.ok) << in.message;
        journey.screen().stage().world.state->set(left, Natural(1));
        const Result out = journey.play(std::string(way) +
                                        "\nread was your walk\nread was the bell\n"
                                        "read to the end\nsave\nis at 0/156");
        EXPECT_TRUE(out.ok) << out.message;
    }
}

TEST(Story, PoisonCarriesOneHomeFromThePark) {
    for (const std::string_view edition : {RomRegistry::TARSEL, RomRegistry::OSTRIN}) {
        Journey journey(game(edition));
        const Result in = journey.play(INTO_THE_PARK);
        ASSERT_TRUE(in.ok) << in.message;
        // The whole party is made to faint, because anyone left standing would let the walk go on.
        for (Gen2SaveMon& mon : journey.screen().stage().save()->party) {
            mon.status = Gen2Status::POISON;
            mon.hp = 1;
        }
        const Result home = journey.play(
            "save\ngo down 4\nread HEDGELING fainted\nread HEDGEROW fainted\n"
            "read Nobody is left\nread to the end\nis at 0/0");
        EXPECT_TRUE(home.ok) << home.message;
        // Being carried home must end the walk as well, not merely move the player: no park balls
        // may be left over.
        EXPECT_EQ(journey.screen().stage().world.state->values().safari_balls, 0);
    }
}

TEST(Story, TheBestRideIsKept) {
    Journey journey(game(RomRegistry::OSTRIN));
    const Result ridden = journey.play(
        "begin 0/3 7 16 BROLLYFROG\ngo right 0\npress A\nanswer YES\nwait 300\nshows surfing\n"
        "press A\nwait 6000\npress A\nwait 60\nsave");
    ASSERT_TRUE(ridden.ok) << ridden.message;
    const Gen1Bytes& bytes = journey.screen().stage().world.state->values().gen1_bytes;
    EXPECT_GT(bytes.of("surf_hi_score_high"), 0);
}

TEST(Story, KnowsTheFirstFriendInTheFirstGeneration) {
    constexpr Cell FRIEND{14, 12}; // only when the lamp burns
    constexpr int PUDDLEPUP = 7;
    Journey journey(game(RomRegistry::TARSEL));
    ASSERT_TRUE(journey.play("begin\nwalk 5 0 to 0/37\nwalk 4 7 to 0/0").ok);
    const Overworld& world = journey.screen().stage().world;
    // Checked before the choice, so the friend's place is known to be empty until the story has
    // brought somebody there.
    EXPECT_FALSE(object_at(world, FRIEND));
    const Result chosen = journey.play("walk 10 18\ngo up 0\npress A\nanswer YES\nanswer NO");
    ASSERT_TRUE(chosen.ok) << chosen.message;
    EXPECT_EQ(world.state->values().starter_species, PUDDLEPUP);
    const TestGame tarsel(imported_cartridge(RomRegistry::TARSEL));
    // The catalogue is built from the cartridge without any journey, so it must find all three by
    // itself and not only the one chosen above.
    EXPECT_EQ(Gen2WorldCatalog::build(*tarsel)->possible_starters().size(), 3U);
}

TEST(Story, ThePhoneWaitsUntilNobodySpeaks) {
    Journey journey(game(RomRegistry::QUENLOE));
    bool rings = false, interrupts = false;
    // Looks after every frame and keeps what it has seen, so a single frame in which the phone
    // rings while a script is running is enough to fail the test.
    journey.after_frame = [&] {
        const Overworld& world = journey.screen().stage().world;
        rings |= phone_ring_active(world);
        interrupts |= phone_ring_active(world) && script_busy(world);
    };
    expect_end(journey, "a_call_from_home");
    // Makes the next check mean something: a phone that never rings could not interrupt anybody.
    EXPECT_TRUE(rings);
    EXPECT_FALSE(interrupts);
}

TEST(Story, NobodyLeavesInTheMiddleOfASentence) {
    constexpr Cell PAINTER{14, 16}; // until the evening
    Journey journey(game(RomRegistry::QUENLOE));
    // The clock moves on while the text is still open, so the painter's time runs out in the
    // middle of the talk.
    ASSERT_TRUE(journey.play("begin 24/4 13 16\ngo right 0\npress A\nlater 720").ok);
    const Overworld& world = journey.screen().stage().world;
    EXPECT_TRUE(object_at(world, PAINTER));
    // Once the text has been read to its end, the next small move of the clock is enough to let
    // the painter go.
    ASSERT_TRUE(journey.play("read to the end\nlater 1").ok);
    EXPECT_FALSE(object_at(world, PAINTER));
}

TEST(Story, TheAtticCallsWhenABoxIsFull) {
    Journey journey(game(RomRegistry::QUENLOE));
    ASSERT_TRUE(journey.play("begin 24/3 4 28\nown 1 1").ok);
    WorldStage& stage = journey.screen().stage();
    Gen2SaveData& save = *stage.save();
    const Gen2SaveMon somebody = save.party.front();
    save.party.resize(Gen2SaveData::MAX_PARTY, somebody);
    // One place is left and the party is full, so the next catch goes into the box and fills it.
    save.boxes[0].mons.assign(Gen2SaveBox::CAPACITY - 1, somebody);
    // Without this number in the phone there would be nobody to call. The change reports whatever
    // set() returns.
    stage.world.state->change([](WorldValues& values) {
        return values.phone_contacts.set(Gen2WorldPhone::CONTACT_TOBRIX, true);
    });
    const Result called = journey.play("meet\ncatch\nread box is full\nread to the end");
    EXPECT_TRUE(called.ok) << called.message;
}

TEST(Story, ANumberThatWasDeletedComesBack) {
    constexpr int ATTIC = Gen2WorldPhone::CONTACT_TOBRIX;
    Journey journey(game(RomRegistry::QUENLOE));
    ASSERT_TRUE(journey
                    .play("begin 2/5 2 4\ngo up 0\npress A\nanswer FURNITURE\n"
                          "read to the end")
                    .ok);
    Gen2WorldState& state = *journey.screen().stage().world.state;
    // The number must have been given once before its deletion can be tried.
    ASSERT_TRUE(state.has_phone_contact(ATTIC));
    state.change([](WorldValues& values) { return values.phone_contacts.set(ATTIC, false); });
    const Result again =
        journey.play("press A\nanswer FURNITURE\nread THE ATTIC\nanswer YES\nread to the end");
    EXPECT_TRUE(again.ok) << again.message;
    EXPECT_TRUE(state.has_phone_contact(ATTIC));
}

TEST(Story, OneCallTellsOfTheHiccups) {
    Journey journey(game(RomRegistry::QUENLOE));
    ASSERT_TRUE(journey.play("begin 10/6 4 4").ok);
    WorldStage& stage = journey.screen().stage();
    stage.save()->party[0].vellrus = 0x12;
    // The save was changed behind the stage's back, so the party that the stage works with is
    // brought up to date before anything is played.
    refresh_party(stage);
    stage.world.state->change([](WorldValues& values) {
        return values.phone_contacts.set(Gen2WorldPhone::CONTACT_HOLLICK, true);
    });
    // The call is expected on the next map, after some waiting. The two steps at the end show that
    // the player is free to walk on once it is over.
    const Result told = journey.play(
        "go up 0\npress A\nanswer YES\nread to the end\nwalk 4 7 to 10/5\n"
        "wait 100\nread the hiccups\nread to the end\ngo down 2");
    EXPECT_TRUE(told.ok) << told.message;
}

TEST(Story, TheHostSellsNoCoinsThatDontFitIntoTheCase) {
    Journey journey(game(RomRegistry::QUENLOE));
    ASSERT_TRUE(journey.play("begin 10/15 6 4\ngo right 0\npress A\nread to the end").ok);
    Gen2WorldState& state = *journey.screen().stage().world.state;
    // exchange() sets the coins and returns the old number, so the lambda reports true only if the
    // number was really different.
    state.change([](WorldValues& values) { return std::exchange(values.coins, 9950) != 9950; });
    const Result full = journey.play("press A\nread case is full\nread to the end");
    EXPECT_TRUE(full.ok) << full.message;
    // One coin less makes the difference: at 9950 the host refuses, at 9949 the offer is made.
    // Together they pin down the exact limit.
    state.change([](WorldValues& values) { return std::exchange(values.coins, 9949) != 9949; });
    const Result fits = journey.play("press A\nread Would you\nanswer NO");
    EXPECT_TRUE(fits.ok) << fits.message;
}

TEST(Story, AnswersNoMachineInTheGameHall) {
    Journey journey(game(RomRegistry::QUENLOE));
    const Result end = journey.play(
        "begin 10/15 6 4\ngo right 0\npress A\nread to the end\nwalk 5 7\n"
        "go up 0\npress A\nwait 60\nshows card flip\nanswer NO");
    // This story is meant to fail: the answer NO is given to a machine's page and not to a
    // question, and the message has to say so.
    EXPECT_NE(end.message.find("a page is open"), std::string::npos) << end.message;
}

/// Long lists go on while a direction is held, more slowly once they move; in short menus every
/// step is a press.
TEST(Story, AHeldDirectionGoesOnInLongLists) {
    struct Case {
        std::string way;
        int presses; ///< in half a second
        std::string_view edition = RomRegistry::QUENLOE;
    };
    // The ways build on one another: "boxes" goes on from "computer", and the cases below add
    // their last lines to these.
    const std::string shop = "begin 10/5 7 14\nwalk 7 13 to 10/7\nwalk 1 4\ngo up 0\npress A\n",
                      computer = "begin 10/6 9 4\nwalk 9 3\ngo up 0\npress A 3\n",
                      boxes = computer + "pick TOBRIX'S PC\n",
                      party = "begin 24/3 4 28\nmenu mirelk";
    for (const Case& c :
         {Case{"begin 24/3 4 28\npress START", 1},
          Case{"begin 24/3 4 28\nmenu pack", 5},
          Case{"begin 24/3 4 28\nmenu option", 5},
          Case{party, 1},
          Case{party + "\npick KETTLIT\npick STATS\nwait 100", 1},
          Case{party + "\npick KETTLIT\npick MOVE\nwait 100", 1},
          Case{"begin 24/3 4 28\nmeet\npick FIGHT", 1},
          Case{"begin 24/3 4 28\nmeet\npick PACK", 5},
          Case{shop, 1},
          Case{shop + "pick BUY\nwait 60", 3},
          Case{shop + "own 7 1\npick SELL", 5},
          Case{boxes, 1},
          Case{boxes + "pick CHANGE BOX", 3},
          Case{boxes + "pick CHANGE BOX\npress A\npick NAME\nwait 60", 5},
          Case{boxes + "pick DEPOSIT", 5},
          Case{boxes + "pick DEPOSIT\npress A\npick STATS\nwait 100", 5},
          Case{computer + "pick PLAYER's PC\npick TAKE OUT\nwait 60", 5},
          Case{"begin 24/12 1 1\ngo up 0\npress A\nwait 100", 5},
          Case{"begin 24/5 8 3\ngo up 0\npress A\nanswer PRIZES\nwait 100", 3},
          Case{"begin 10/14 4 4\nown 85 3\nwalk 3 5\ngo up 0\npress A\nread along\nwait 60", 5},
          Case{"begin 0/1 14 15\npress START", 2, RomRegistry::TARSEL}}) {
        SCOPED_TRACE(c.way);
        Journey journey(game(c.edition));
        const Result there = journey.play(c.way);
        EXPECT_TRUE(there.ok) << there.message;
        TestServices& services = journey.services;
        // The keys are bound first, because the listener below can only make sense of an event
        // through these bindings.
        VellInputActions::install(services.actions, services.options.controls);
        // Every arriving event is followed here, so the actions know which direction is held, even
        // if the gate then keeps the event from the screen.
        services.chain.arrived.listen(
            [&](const InputEvent& event) { services.actions.follow(event); });
        // Stands in the stage before the screen. An event that it holds back is neither counted
        // nor pressed.
        const Connection gate = services.chain.attach(
            InputStage::RUNTIME,
            [&](const InputEvent& event) { return services.input.holds_back(event); });
        int presses = 0;
        const Connection screen =
            services.chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
                // The press is also handed to the journey, so the menu really moves and can change
                // its pace once it does.
                journey.press(VellButton::pressed_in(services.actions, event));
                ++presses;
                return true;
            });
        // The key goes down and is never let go, so all further presses come from holding it.
        services.chain.dispatch(InputEvent::key(keys::DOWN, true));
        for (int tick = 0; tick < 30; ++tick) {
            // Repeats arise here as time passes. The first press counts too: a result of 1 means
            // that nothing was repeated, 5 means four repeats.
            services.input.advance(InputGate::FRAME_SECONDS);
        }
        EXPECT_EQ(presses, c.presses);
    }
}

TEST(Story, AnAreaGivesOneCatchAndPoisonTakesForGoodWhereOnePlaysSo) {
    constexpr int SURE_BALL = 1;
    Journey journey(game(RomRegistry::QUENLOE));
    ASSERT_TRUE(journey.play("begin 24/3 5 4\nown 1 3").ok);
    auto& rules = journey.screen().stage().save()->run_rules;
    // The save gets its own copy of the rules, so setting the challenge leaves those of the
    // options as they were.
    rules = journey.services.options.rules->duplicate_rules();
    rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    const Result caught = journey.play("save\nmeet\ncatch");
    ASSERT_TRUE(caught.ok) << caught.message;
    WorldStage& stage = journey.screen().stage();
    EXPECT_FALSE(journey.play("meet\ncatch").ok);
    // Three balls were given and the first catch used one. The second try in the same area must
    // fail before a ball leaves the bag, so two remain.
    EXPECT_EQ(stage.world.state->item_quantity(SURE_BALL), 2) << "none is thrown in vain";

    std::vector<Gen2SaveMon>& party = stage.save()->party;
    const std::size_t count = party.size();
    party[0].status = Gen2Status::POISON;
    party[0].hp = 1;
    refresh_party(stage);
    // The result is left unread on purpose, since the faint may break the walk off before its
    // goal. The next lines go on from wherever it stopped.
    journey.play("walk 5 12");
    const Result lost = journey.play("read for good\nread to the end");
    EXPECT_TRUE(lost.ok) << lost.message;
    // The fainted one is taken out of the party altogether, not merely left in it without health.
    EXPECT_EQ(party.size(), count - 1);
}

// The story's name becomes the test's name, where only letters, digits and underscores are
// allowed. So files beside this test must be named that way, and stories from folders, which carry
// a slash, cannot be listed here.
INSTANTIATE_TEST_SUITE_P(Told, Journeys, testing::ValuesIn(journeys()),
                         [](const auto& info) { return info.param; });

} // namespace
} // namespace tavrel
