/*
 * Checks when a game begun with one set of names may go on with another. Numbers that a save may
 * hold must keep their meaning, whether the former ones are known in full or just by their digest.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/script/script_names.h"
#include "game/core/files/digest.h"

namespace tavrel {
namespace {

ScriptNames names(std::initializer_list<const char*> events, int tea) {
    // Events are numbered from 1000 in the order in which they are added, so their order is part
    // of what is tested.
    ScriptNames names{1000};
    names.add("item", "TEA", tea);
    names.add("event", "the game's own", 1814);
    for (const char* event : events) {
        names.add_event(event);
    }
    return names;
}

TEST(ScriptNames, BegunGamesGoOnUnlessANumberChanges) {
    const std::string former = names({"met", "won"}, 20).numbers_in_saves();
    const std::string digest = sha1_of(bytes_of(former)); // all that older cartridges have
    // New events at the end leave the old numbers alone. If lost comes between, won moves from
    // 1001 to 1002, and a save would mean the wrong event.
    const struct {
        const char* what;
        ScriptNames names;
        bool go_on;
    } cases[] = {{"nothing changes", names({"met", "won"}, 20), true},
                 {"events are added", names({"met", "won", "lost", "slept"}, 20), true},
                 {"one comes between", names({"met", "lost", "won"}, 20), false},
                 {"one is gone", names({"met"}, 20), false},
                 {"an item has another number", names({"met", "won"}, 21), false}};
    for (const auto& [what, now, go_on] : cases) {
        EXPECT_EQ(now.keep_meaning_of(former), go_on) << what;
        // The digest tells nothing about what it was made from, yet added events must still be
        // accepted, so a plain comparison with the digest of the present numbers would not do.
        EXPECT_EQ(now.keep_meaning_of(digest), go_on) << what;
    }
    EXPECT_FALSE(names({"met"}, 20).keep_meaning_of("")) << "nobody knows";
}

} // namespace
} // namespace tavrel
