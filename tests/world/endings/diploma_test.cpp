/*
 * Opens the diploma, its second page, the photo of a creature and the high score form, and
 * compares them as flattened pictures. No stored image is needed: the pictures are collected in a
 * list and have to differ from one another, so a name, score or letter that does not reach the
 * paper shows up as two equal pictures. The buttons that close a form are tried with and without
 * printing.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/save/game_time.h"
#include "game/world/endings/diploma_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

TEST(Diploma, AWaitingPrinterIsGivenUpWithB) {
    TestServices with;
    const TestGame game(imported_cartridge("quenloe"));
    std::vector<Picture> looks;
    for (const bool printing : {false, true}) {
        const auto diploma = DiplomaScreen::open(with.services, *game, "ANNA", printing);
        ASSERT_TRUE(diploma);
        looks.push_back(flatten(diploma->frame({160, 144})));
        int closed = 0;
        diploma->closed.listen([&] { ++closed; });
        diploma->handle_button(Button::A);
        // A closes the plain diploma but not the one that is printing, which waits for B. The
        // plain one signals once more on B, hence its count of 2.
        EXPECT_EQ(closed, printing ? 0 : 1);
        diploma->handle_button(Button::B);
        EXPECT_EQ(closed, printing ? 1 : 2);
    }
    EXPECT_NE(looks[0], looks[1]);
    const auto second_page = DiplomaScreen::open(with.services, *game, "ANNA", false);
    VellGameTime played;
    played.hours = 12;
    second_page->turn_page(with.services, *game, played);
    EXPECT_NE(flatten(second_page->frame({160, 144})), looks[0]);
    const auto photo =
        DiplomaScreen::open_photo(with.services, *game, {.species = 1, .level = 5, .hp = 3});
    ASSERT_TRUE(photo);
    EXPECT_NE(flatten(photo->frame({160, 144})), looks[1]);
    for (const int dvs : {0, 0x2222, 0x4444}) { // three letters of one creature
        const auto letter =
            DiplomaScreen::open_photo(with.services, *game, {.species = 201, .dvs = dvs});
        looks.push_back(flatten(letter->frame({160, 144})));
        // The picture has just been added to the list, so a count of 1 means that it equals none
        // of the earlier ones.
        EXPECT_EQ(std::ranges::count(looks, looks.back()), 1) << dvs;
    }
    EXPECT_FALSE(DiplomaScreen::open(with.services, *TestGameBuilder().build(), "ANNA", false));
}

TEST(Diploma, FirstGenerationPrintsFormsOfItsOwn) {
    TestServices with;
    const Gen2SaveMon mon{.species = 1, .moves = {1}, .level = 100, .original_trainer = "ANNA"};
    const TestGame game = TestGameBuilder::on_country("ostrin").build();
    std::vector<Picture> looks;
    // ASSERT_TRUE needs a function that returns nothing, and when it fails it leaves only this
    // lambda; the test itself goes on with the next form.
    const auto look = [&](const std::unique_ptr<DiplomaScreen>& form) {
        ASSERT_TRUE(form);
        looks.push_back(flatten(form->frame({160, 144})));
        EXPECT_EQ(std::ranges::count(looks, looks.back()), 1);
    };
    look(DiplomaScreen::open(with.services, *game, "ANNA", false));
    look(DiplomaScreen::open(with.services, *game, "BO", false));
    look(DiplomaScreen::open(with.services, *game, "ANNA", true));
    const auto frame = looks.back().pixels.begin() + 5 * 8 * 160; // round what the printer says
    EXPECT_NE(std::count(frame, frame + 8 * 160, *frame), 8 * 160);
    look(DiplomaScreen::open_high_score(with.services, *game, "ANNA", 0x1234, false));
    // The scores differ in their last digit only, and that must be enough to change the picture.
    look(DiplomaScreen::open_high_score(with.services, *game, "ANNA", 0x1235, false));
    look(DiplomaScreen::open_photo(with.services, *game, mon));

    const TestGame wordless = TestGameBuilder::on_country("tarsel").build();
    EXPECT_TRUE(DiplomaScreen::open(with.services, *wordless, "ANNA", false));
    // This edition has a diploma but no printing form, so open gives nothing when printing is
    // asked for.
    EXPECT_FALSE(DiplomaScreen::open(with.services, *wordless, "ANNA", true));
}

} // namespace
} // namespace tavrel
