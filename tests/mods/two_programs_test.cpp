/*
 * Forks two processes that write to one home folder at once, then checks in the parent that
 * neither lost anything the other wrote. Both run the same number of rounds, with mods, feeds and
 * a volume of their own but one saved game in common. Each child hands its number of failures back
 * as its exit status. The parent waits for both children before it reads the results from the
 * folder.
 */
#include <sys/wait.h>
#include <unistd.h>

#include "game/mods/packages/mod_index.h"
#include "game/mods/packages/mod_options.h"
#include "game/mods/packages/mod_origins.h"
#include "game/mods/packages/mod_state.h"
#include "game/options/options_store.h"
#include "tests/save/save_fixture.h"

namespace tavrel {
namespace {

/// Two programs use one home at the same time, as fast as they can.
struct TwoPrograms : SaveFixture {
    static constexpr int ROUNDS = 10;

    static std::string mod(bool first, int round) {
        return (first ? "lamp" : "oil") + std::to_string(round);
    }
    static std::string source(bool first, int round) {
        return "https://example.org/" + mod(first, round) + ".json";
    }

    /// Decides something of its own everywhere and plays the common game; how often that failed.
    int play(bool first) {
        // The stores are opened once, before the first round, so what they hold can fall behind
        // the other program's writes. Saving has to cope with that.
        const Folders home = folder.folders();
        Gen2OptionsStore settings(home);
        Gen2ModState state(home);
        VellModOptions options(home);
        VellModIndex sources(home, clock);
        const ModOrigins origins(home);
        int failures = 0;
        for (int round = 0; round < ROUNDS; ++round) {
            // Each program has one of the two volumes to itself. The last round is 9, which leaves
            // 9 % 5 = 4 there.
            Gen2Options& current = settings.current();
            (first ? current.music_volume : current.sfx_volume) = round % 5;
            failures += !settings.save();
            failures += !state.set_enabled(mod(first, round), false);
            failures += !options.store(mod(first, round), "light", round);
            failures += !sources.follow(source(first, round));
            failures += !origins.store(mod(first, round), {.feed = source(first, round)});
            failures += !play_on();
        }
        return failures;
    }

    /// The game goes on from what is stored, until nobody else was quicker.
    bool play_on() {
        for (;;) {
            const auto loaded = store.load_result(save.slot, *game);
            if (!loaded) {
                return false;
            }
            // Counts up from a freshly loaded save in each attempt. If the other program has
            // stored 8 since we loaded 7, our save is refused as CHANGED_ELSEWHERE, and the next
            // attempt loads 8 and stores 9.
            ++loaded.save->reset_count;
            const Result saved = store.save(*loaded.save, *game);
            if (saved.reason != Gen2SaveStore::CHANGED_ELSEWHERE) {
                return saved.ok;
            }
        }
    }
};

TEST_F(TwoPrograms, LoseNothingOfEachOther) {
    // The game must be stored before the fork, because play_on() fails when there is nothing to
    // load.
    ASSERT_TRUE(store.save(save, *game));
    pid_t programs[2];
    for (const bool first : {true, false}) {
        pid_t& program = programs[first];
        program = ::fork();
        ASSERT_GE(program, 0);
        // The child leaves by _exit, so it never returns into GoogleTest and the parent alone
        // reports. Six possible failures in each of ten rounds make 60 at most, which fits into
        // the eight bits of an exit status.
        if (program == 0) {
            ::_exit(play(first));
        }
    }
    for (const pid_t program : programs) {
        int ended = 0;
        ASSERT_EQ(::waitpid(program, &ended, 0), program);
        EXPECT_EQ(ended, 0) << "every write has succeeded";
    }

    Gen2OptionsStore settings(folder.folders());
    EXPECT_EQ(settings.current().music_volume, (ROUNDS - 1) % 5);
    EXPECT_EQ(settings.current().sfx_volume, (ROUNDS - 1) % 5);
    const Gen2ModState state(folder.folders());
    const VellModOptions options(folder.folders());
    for (int round = 0; round < ROUNDS; ++round) {
        for (const bool first : {true, false}) {
            EXPECT_FALSE(state.is_enabled(mod(first, round))) << mod(first, round);
            EXPECT_EQ(options.value(mod(first, round), "light"), round) << mod(first, round);
        }
    }
    EXPECT_EQ(VellModIndex(folder.folders(), clock).followed().size(), 2U * ROUNDS);
    EXPECT_EQ(ModOrigins(folder.folders()).all().size(), 2U * ROUNDS);
    // Both programs raised the same counter ten times, so one overwritten save would leave it
    // below 20.
    EXPECT_EQ(store.load_result(save.slot, *game).save->reset_count, 2 * ROUNDS);
}

} // namespace
} // namespace tavrel
