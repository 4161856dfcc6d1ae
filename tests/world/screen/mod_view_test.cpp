/*
 * Lets a mod take over the drawing of the world, take a button and offer another repel, and checks
 * what the game shows and keeps. A Meadow holds the country and the Mods object that a PlayedWorld
 * goes on using, so it is declared before the game. To change the view, a test sets chosen, calls
 * view_changed() and runs frames until the change is done. What a Painter is told goes into the
 * record in Mods, which stays readable when the renderer is replaced.
 */
#include "game/world/screen/mod_view.h"

#include <utility>

#include <gtest/gtest.h>

#include "game/core/mods/mod_views.h"
#include "game/save/new_game.h"
#include "game/world/screen/battles/wild_meetings.h"
#include "game/world/screen/world_mods.h"
#include "game/world/state/world_state.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

constexpr Pixel PINK{255, 0, 255, 255};

/// Paints a corner of the program's own picture.
struct Painter : ModRenderer {
    explicit Painter(Record& told) : told(told) {}

    bool uses_hardware_viewport() const override { return true; }
    bool offers(std::string_view operation) const override { return operation != "set_draw_list"; }
    // Keeps the latest arguments under the operation's name, so a later call replaces them. True
    // comes back for world input alone, and that is how the pressed button counts as taken.
    Value tell(std::string_view operation, const List& arguments) override {
        told[operation] = arguments;
        return operation == "handle_world_input";
    }
    // Changes one pixel in a copy of the program's picture. Pixel 0 then tells who drew, and the
    // other pixels tell whether the program's picture came through whole.
    SharedPicture draw(Size, const OwnPicture& built_in) override {
        Picture picture = built_in.whole();
        picture.pixels[0] = PINK;
        return share(std::move(picture));
    }
    Record& told;
};

struct Mods : ModHooks, ModViews, WorldMods {
    ModViews& views() override { return *this; }
    // Null leaves the drawing to the program, so a game starts with its own view until chosen is
    // set.
    std::unique_ptr<ModRenderer> create_world_renderer() override {
        return chosen ? std::make_unique<Painter>(told) : nullptr;
    }
    // Names item 20 as the next repel if the game lists it among those at hand, and 0, no item,
    // otherwise.
    int repel_renewal_item(const Record& context) override {
        return has(record_of(context, "repels"), "20") ? 20 : 0;
    }
    bool chosen = false;
    Record told;
};

struct Meadow : SmallWorld {
    Meadow() {
        map({1, 1}, {"....", "....", "....", "...."});
        cartridge().item(20, {{"name", "REPEL"}, {"pocket", 1}}).species(1);
    }
    Mods mods;
};

TEST(ModView, DrawsTheWorldOnceItIsChosen) {
    Meadow meadow;
    PlayedWorld game(meadow, {1, 1}, {1, 1}, {}, &meadow.mods);
    const Picture own = game.look();
    EXPECT_NE(own.pixels[0], PINK);

    meadow.mods.chosen = true;
    meadow.mods.view_changed("pink");
    game.frames(100); // behind a cover
    const Picture changed = game.look();
    EXPECT_EQ(changed.pixels[0], PINK);
    EXPECT_EQ(changed.pixels[1], own.pixels[1]);
    EXPECT_EQ(meadow.mods.told["set_fade"], Value({228, false}));
    EXPECT_TRUE(meadow.mods.told.contains("refresh"));

    const InputEvent pressed = InputEvent::pad_button(PadButton::Y, true);
    EXPECT_TRUE(mod_takes_input(game.stage().mod_view, pressed));
    const List told = list_of(meadow.mods.told, "handle_world_input");
    ASSERT_EQ(told.size(), 1);
    EXPECT_EQ(text_of(as_record(told[0]), "kind"), "pad_button");
}

TEST(ModView, DrawsNoMoreThanTheWindowShowsWhileTheMapIsSeenFromAfar) {
    Meadow meadow;
    PlayedWorld game(meadow, {1, 1}, {1, 1}, {}, &meadow.mods);
    const auto map = [&game] {
        game.fill_window();
        return game.stage().picture.layers.at(0);
    };
    map();
    game.send({.kind = InputKind::MOUSE_WHEEL, .value = -1});
    const Layer own = map();
    EXPECT_EQ(own.scale, 2);

    meadow.mods.chosen = true;
    meadow.mods.view_changed("pink");
    game.frames(100);
    const Layer changed = map();
    EXPECT_EQ(changed.scale, 2);
    Picture picture = *changed.picture;
    // The exchange checks for the pink pixel and puts the program's own back in one go, so the
    // comparison below can cover the whole picture.
    EXPECT_EQ(std::exchange(picture.pixels[0], own.picture->pixels[0]), PINK);
    EXPECT_EQ(picture, *own.picture);
}

TEST(ModView, ChangesOnlyBetweenTheCallsOfItsRenderer) {
    struct Restless : Painter {
        Restless(Record& told, ModViews& views) : Painter(told), views(views) {}
        ~Restless() override { EXPECT_FALSE(drawing) << "it is freed while it draws"; }
        SharedPicture draw(Size size, const OwnPicture& built_in) override {
            drawing = true;
            // Two changes are announced within one draw. Were they obeyed at once, the renderer
            // would be freed in the middle of its own method.
            for (const char* const view : {"pink", "gen2"}) {
                views.view_changed(view);
            }
            drawing = false;
            return Painter::draw(size, built_in);
        }
        ModViews& views;
        bool drawing = false;
    };
    struct RestlessMods : Mods {
        std::unique_ptr<ModRenderer> create_world_renderer() override {
            ++made;
            return std::make_unique<Restless>(told, *this);
        }
        int made = 0;
    } mods;
    Meadow meadow;
    PlayedWorld game(meadow, {1, 1}, {1, 1}, {}, &mods);
    game.look();
    game.frames(100);
    game.look();
    // The first renderer announces two changes and is replaced once for both. What the second
    // announces in the last look has not been acted on yet, or there would be a third.
    EXPECT_EQ(mods.made, 2);
}

TEST(ModView, MayOfferAnotherRepel) {
    Meadow meadow;
    Random random;
    auto save = create_new_game(meadow.data(), 0, "NERA", random);
    ASSERT_TRUE(save);
    PlayedWorld game(meadow, {1, 1}, {1, 1}, std::make_shared<Gen2SaveData>(*save), &meadow.mods);
    Gen2WorldState& state = *game.world().state;
    state.apply_changes({.items = {{20, 1}}});
    state.passing.repel_expired = true;
    EXPECT_TRUE(offer_repel_renewal(game.stage()));
    // Presses A through the words and the question until the repel works. The limit ends the loop
    // if it never does.
    for (int press = 0; press < 200 && state.values().repel_steps == 0; ++press) {
        game.press(Button::A);
    }
    EXPECT_GT(state.values().repel_steps, 0) << game.stage().notes.back();
    EXPECT_EQ(state.item_quantity(20), 0);
}

} // namespace
} // namespace tavrel
