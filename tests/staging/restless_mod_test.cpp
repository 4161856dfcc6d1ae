/*
 * Plays random situations with a Lua mod that answers at random, calls back, loops or fills
 * memory, and checks that the game keeps its pace and its save. The script gets its settings and a
 * table of callable methods put in front, is written out as a mod and is found there when the game
 * begins. Each step is timed, and at the end the game is saved and loaded with the mod's overlays
 * reset. The same seed feeds the script and the C++ Random.
 */
#include "restless_mod.h"

#include <cstdlib>
#include <ctime>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/mods/api/mod_apis.h"
#include "game/save/save_store.h"
#include "staged_edition.h"
#include "staging/situation.h"
#include "staging/staged_game.h"

namespace tavrel {
namespace {

struct Mood {
    const char* name;
    int loops, fills, calls, lists; ///< of a thousand calls
};
// The script compares one draw from 1 to 1000 with running sums. For "never ends", 1 to 5 loops
// and 6 to 105 calls back. A sum above 980 would eat into the draws that raise errors.
constexpr Mood MOODS[] = {
    {"answers anything", 0, 0, 0, 0},    {"changes everything", 0, 0, 600, 0},
    {"never ends", 5, 0, 100, 0},        {"wants it all", 0, 5, 100, 0},
    {"answers at length", 0, 0, 0, 300},
};

// The locals must come first, because the script below them uses their names. It finds a list in
// METHODS by the leading letters of tostring(thing), so the API names have to match those.
std::string script_of(const Mood& mood, int seed) {
    std::string script =
        format_text("local SEED, LOOPS, FILLS, CALLS, LISTS = %d, %d, %d, %d, %d\n", seed,
                    mood.loops, mood.fills, mood.calls, mood.lists);
    script += "local METHODS = {";
    for (const ModApi* const api : mod_apis()) {
        script += std::string(api->name) + " = {";
        for (const ModTopic& topic : api->topics) {
            for (const ModMethod& method : topic.methods) {
                // The comma after the last name does no harm, as Lua allows one at the end of a
                // table.
                script += '"' + std::string(method.name) + "\", ";
            }
        }
        script += "}, ";
    }
    return script + "}\n" + std::string(RESTLESS_MOD);
}

/// Many more with TAVREL_RESTLESS_MODS=1000.
int seeds() {
    const char* const asked = std::getenv("TAVREL_RESTLESS_MODS");
    // Without the variable, one seed is played in each mood.
    return asked ? static_cast<int>(number_of_text(asked, 1)) : 1;
}

class RestlessMods : public StagedEdition {
protected:
    void play(const Mood& mood, int seed);
    void expect_readable(StagedGame& game);
};

/// Goes through some situations with such a mod, and presses buttons at random.
void RestlessMods::play(const Mood& mood, int seed) {
    constexpr int SCENES = 16, SCENES_PER_GAME = 8, FRAMES = 60;
    StagedGame game(data, library, silence);
    const std::filesystem::path mod = game.journey.services.folders.user / "mods/restless";
    make_folder(mod);
    write_file(mod / "mod.json", std::string_view(R"({"id": "restless", "version": "1.0.0", )"
                                                  R"("api_version": 60, "entry": "main.lua"})"));
    write_file(mod / "main.lua", script_of(mood, seed));

    Random random(static_cast<std::uint64_t>(seed));
    const std::vector<Situation> all = situations();
    std::clock_t longest = 0, whole = 0;
    for (int scene = 0; scene < SCENES; ++scene) {
        const Situation& situation = all[random.draw() % all.size()];
        SCOPED_TRACE(situation.name);
        if (scene % SCENES_PER_GAME == 0) { // by then it may have been stopped
            // Begins at scenes 0 and 8. A failed assertion leaves only this function, so the next
            // mood is still played.
            ASSERT_TRUE(game.begin());
        }
        game.show(situation.name);
        for (int frame = 0; frame < FRAMES; ++frame) {
            // By the standard this clock counts processor time, so waiting on a busy machine
            // should not add to it.
            const std::clock_t start = std::clock();
            if (random.between(0, 7) == 0) {
                game.journey.press(ALL_BUTTONS[random.between(0, 7)]);
            } else {
                game.frames(1);
            }
            if (frame % 4 == 0) {
                // The sizes take turns: frame 0 is small, frame 4 large, frame 8 small again.
                game.journey.screen().frame(frame % 8 == 0 ? Size{160, 144} : Size{480, 432});
            }
            const std::clock_t took = std::clock() - start;
            longest = std::max(longest, took);
            whole += took;
        }
    }
    // Even a mod in an endless loop has to be cut off before one step takes a second.
    EXPECT_LT(longest, CLOCKS_PER_SEC);
    // 16 scenes of 60 steps are 960 steps, which at 60 a second may take 16 seconds together.
    EXPECT_LT(whole, SCENES * FRAMES * CLOCKS_PER_SEC / 60) << "slower than the handheld";
    expect_readable(game);
}

/// The game that was played can be saved, and opens without the mod or names it.
void RestlessMods::expect_readable(StagedGame& game) {
    ASSERT_TRUE(game.begin()); // situations may teach what no game does
    game.frames(60);
    TestServices& services = game.journey.services;
    Gen2SaveStore store(services.folders.user / "slots", services.clock, services.log);
    // A copy that outlives the journey ended below, and whose slot tells what to load.
    Gen2SaveData save = game.save();
    const Result saved = store.save(save, *data);
    EXPECT_TRUE(saved) << saved.message;
    game.journey.end();
    // What the mod laid over the library is taken off, so that loading has to do without it.
    library.content_overlay()->reset();
    library.text_overlay()->reset();
    const Gen2SaveStore::Loading loaded = store.load_result(save.slot, *data);
    EXPECT_TRUE(loaded || loaded.needs == "restless") << loaded.message;
}

TEST_P(RestlessMods, DoNotStopTheGame) {
    for (int seed = 1; seed <= seeds(); ++seed) {
        for (const Mood& mood : MOODS) {
            SCOPED_TRACE(format_text("%s, seed %d", mood.name, seed));
            play(mood, seed);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Editions, RestlessMods, testing::Values("ostrin", "quenloe"));

} // namespace
} // namespace tavrel
