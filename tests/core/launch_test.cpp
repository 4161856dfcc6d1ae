/*
 * Checks how a command line is split into the program's own options and the arguments behind a
 * bare --, and when a start counts as a player's.
 */
#include "game/core/files/launch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tavrel {
namespace {

using testing::ElementsAre;

TEST(Launch, TellsPlayersFromScriptsAndOwnArgumentsFromTheUsers) {
    const char* player[] = {"tavrel", "--home", "/tmp/a", "--clock=10:30", "--", "-s", "--mods"};
    const Launch launch = Launch::from(7, player, false);
    EXPECT_THAT(launch.user_arguments, ElementsAre("-s", "--mods"));
    EXPECT_TRUE(launch.is_player_launch()) << "an argument for a mod decides nothing";
    EXPECT_EQ(launch.value_of("--home"), "/tmp/a");
    EXPECT_EQ(launch.value_of("--clock"), "10:30");
    // An option's name has to match whole, so a mere prefix of --clock finds nothing and gives an
    // empty text.
    EXPECT_EQ(launch.value_of("--cloc"), "");

    const char* script[] = {"tavrel", "--script"};
    EXPECT_FALSE(Launch::from(2, script, false).is_player_launch());
    // With a count of 1 the --script entry is out of reach, so here the third parameter alone
    // rules out a player.
    EXPECT_FALSE(Launch::from(1, script, true).is_player_launch());
}

} // namespace
} // namespace tavrel
