/*
 * Flies a player out of a field and into one and checks the positions in the air, the sounds, the
 * colours and the state in which the player ends. Flown gives its flight to the runners of the
 * objects and keeps a pointer to start it with. fly() then runs frames until the objects no longer
 * report the effect as active, noting the position after each.
 */
#include "game/gen3/field/effects/flight.h"

#include "game/gen3/world/effects.h"
#include "tests/gen3_field/avatar_fixture.h"

namespace tavrel {
namespace {

using State = Gen3PlayerState;
using Sounds = std::vector<std::string_view>;

/// A player on land or, with a `~` for the start, on the water.
struct Flown {
    explicit Flown(std::string_view edition, char start = '@') : field(edition, shore(start)) {
        if (start == '~') {
            field.avatar->change_to(State::SURFING);
        }
        // The runners own the flight from here on; the plain pointer holds only while nobody
        // replaces it there.
        auto made = std::make_unique<Gen3Flight>(field.objects, *field.avatar);
        flight = made.get();
        field.objects.runners.bird = std::move(made);
    }
    static TestFieldMap shore(char start) {
        TestFieldMap map({0, 0}, {"...", ".@.", "..."});
        if (start == '~') {
            map.letters['@'] = {.behavior = 21, .elevation = 1};
        }
        return map;
    }

    /// The frames of one way; colours move on as the owner of a field lets them.
    int fly(int effect) {
        EXPECT_TRUE(flight->start({.effect = effect}, field.told));
        EXPECT_TRUE(field.objects.field_effect_active(effect));
        int frames = 0;
        // The limit turns a flight that never ends into a failed EXPECT_LT(frames, 200) instead of
        // a test that hangs.
        while (field.objects.field_effect_active(effect) && ++frames < 1000) {
            // A step that update_fade() makes at the end of one frame is there for transfer() at
            // the start of the next, so this order has to stay.
            field.objects.stage().palette->transfer();
            field.frame(0);
            field.objects.stage().palette->update_fade();
            places.push_back(field.player().screen_position);
        }
        return frames;
    }

    PlayedField field;
    Gen3Flight* flight;
    std::vector<std::optional<Point>> places; ///< where the player hung, frame by frame
};

TEST(Gen3Flight, CarriesThePlayerOff) {
    for (const std::string_view edition : {"thessol", "hadrune"}) {
        SCOPED_TRACE(edition);
        Flown flown(edition);
        // Every colour begins white, so a black one at the end can only come from the fade.
        flown.field.objects.stage().palette->unfaded.fill(0x7FFF);
        const int frames = flown.fly(Gen3Effect::FLY_OUT);
        EXPECT_GT(frames, 18 + 16 + 32);
        EXPECT_LT(frames, 200);
        EXPECT_EQ(flown.field.sounds(), (Sounds{"m_fly"}));
        EXPECT_TRUE(flown.field.avatar->body().prevent_step) << "until it arrives somewhere";
        EXPECT_EQ(flown.field.objects.stage().palette->faded[1], 0) << "it is dark";
        // The position is empty until the bird has the player, and on the way in empty again after
        // landing. The lambdas below must therefore test it before they read x.
        ASSERT_TRUE(flown.places.back());
        EXPECT_FALSE(flown.places.front());

        // All the way over the left edge.
        const auto first = std::ranges::find_if(flown.places, [](const auto& at) { return !!at; });
        EXPECT_GT((*first)->x, 0);
        EXPECT_TRUE(
            std::ranges::any_of(flown.places, [](const auto& at) { return at && at->x < 0; }));
    }
}

TEST(Gen3Flight, SetsThePlayerDown) {
    for (const std::string_view edition : {"thessol", "hadrune"}) {
        for (const char start : {'@', '~'}) {
            SCOPED_TRACE(std::string(edition) + start);
            Flown flown(edition, start);
            const int frames = flown.fly(Gen3Effect::FLY_IN);
            EXPECT_GT(frames, 17 + 18 + 27 + 15);
            EXPECT_LT(frames, 200);
            EXPECT_TRUE(flown.places.front());
            EXPECT_GT(flown.places.front()->x, 240) << "it comes in from the right";
            EXPECT_FALSE(flown.places.back());
            EXPECT_FALSE(flown.field.avatar->body().prevent_step);
            EXPECT_EQ(flown.field.player().facing, SOUTH);
            EXPECT_EQ(flown.field.cell(), (Cell{1, 1}));
            EXPECT_TRUE(flown.field.objects.sprites().pics.empty());
            // Landing restores the way of travel with its graphics, 2 on the water and 0 on foot,
            // although the player has hung from a bird in between.
            EXPECT_EQ(flown.field.player().graphics_id, start == '~' ? 2 : 0);
            EXPECT_EQ(flown.field.avatar->body().travel.by,
                      start == '~' ? State::SURFING : State::ON_FOOT);
        }
    }
}

TEST(Gen3Flight, LeavesTheWaterBehind) {
    for (const std::string_view edition : {"thessol", "hadrune"}) {
        Flown flown(edition, '~');
        ASSERT_TRUE(flown.field.player().field_effect_sprite);
        flown.fly(Gen3Effect::FLY_OUT);
        // The editions differ: after the way out hadrune still has the sprite that surfing
        // attached, and thessol has dropped it.
        EXPECT_EQ(flown.field.player().field_effect_sprite != nullptr, edition == "hadrune");
    }
}

} // namespace
} // namespace tavrel
