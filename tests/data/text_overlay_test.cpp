/*
 * Checks that a patched text replaces the cartridge's own, found by run and name, only where the
 * cartridge has one that is not empty, and that each text has a single owner. A refused patch
 * gives a reason and a detail and leaves the stored text alone.
 */
#include "game/data/overlay/text_overlay.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

TEST(TextOverlay, ReplacesTextsThatExist) {
    Gen2TextOverlay overlay;
    EXPECT_TRUE(overlay.patch("menu", "save", "a", "KEEP"));
    EXPECT_EQ(overlay.resolve("menu", "save", "SAVE"), "KEEP");
    EXPECT_EQ(overlay.resolve("menu", "save", ""), "") << "the cartridge has no such text";
    EXPECT_EQ(overlay.resolve("menu", "exit", "EXIT"), "EXIT");
    EXPECT_EQ(overlay.resolve("mart", "save", "SAVE"), "SAVE");
}

TEST(TextOverlay, GivesEachTextOneOwner) {
    Gen2TextOverlay overlay;
    ASSERT_TRUE(overlay.patch("menu", "save", "a", "KEEP"));
    ASSERT_TRUE(overlay.patch("menu", "exit", "b", "LEAVE"));
    struct Case {
        const char *run, *name, *owner, *text, *reason, *detail;
    };
    const std::string endless(Gen2TextOverlay::MAX_TEXT + 1, 'A');
    // The detail is run and name joined by a space, so an empty run gives " save". The duplicate
    // needs the patch above, by which "a" already holds "menu save".
    const Case cases[] = {
        {"", "save", "a", "X", "invalid_text_key", " save"},
        {"menu", "", "a", "X", "invalid_text_key", "menu "},
        {"menu", "bag", "a", "", "empty_text", "menu bag"},
        {"menu", "save", "b", "X", "duplicate_text", "menu save"},
        {"menu", "save", "a", endless.c_str(), "text_too_long", "menu save"},
    };
    for (const Case& c : cases) {
        const TextPatchResult result = overlay.patch(c.run, c.name, c.owner, c.text);
        EXPECT_EQ(result.reason, c.reason);
        EXPECT_EQ(result.detail, c.detail);
    }
    // The same owner may patch its text again, where "b" was refused.
    EXPECT_TRUE(overlay.patch("menu", "save", "a", "STORE"));
    EXPECT_EQ(overlay.resolve("menu", "save", "SAVE"), "STORE");

    overlay.clear_owner("a");
    EXPECT_EQ(overlay.resolve("menu", "save", "SAVE"), "SAVE");
    EXPECT_EQ(overlay.resolve("menu", "exit", "EXIT"), "LEAVE");
    overlay.clear_owner("b");
    EXPECT_TRUE(overlay.is_empty());
}

} // namespace
} // namespace tavrel
