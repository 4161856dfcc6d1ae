/*
 * Lets a whole world move its people: by the clock, by trainers who walk up, by queued commands
 * and above all by script events. Applying an event settles the outcome at once, such as the final
 * cell of a walk, and leaves the steps to be played by later passes. Answers come back as replies,
 * named by type. Facings, positions and visibility are also kept apart from the loaded objects, by
 * map and index, because the objects are made anew when a map is loaded.
 */
#include <gtest/gtest.h>

#include "game/gen2/script/world_script.h"
#include "game/world/overworld/events/command_queues.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/people/trainer_approach.h"
#include "game/world/overworld/player/field_steps.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/script/script_event.h"
#include "game/world/state/world_state.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

// Wraps the rows the way a map's fields expect them. They are copied, since the elements of an
// initializer list are constant.
Record with_objects(std::initializer_list<Record> objects) {
    List rows;
    for (const Record& object : objects) {
        rows.push_back(object);
    }
    return {{"events", Record{{"objects", std::move(rows)}}}};
}

// The left four columns are grass that rustles and the right four are plain ground. The map is 8
// by 8 cells, so x 8 is off it.
std::vector<std::string> meadow() {
    return std::vector<std::string>(8, "wwww....");
}

TEST(ObjectClock, ShowsWhoIsThereNow) {
    SmallWorld country;
    country
        .map(HERE, meadow(),
             with_objects({{{"x", 1}, {"y", 1}, {"hour_1", 22}, {"hour_2", 4}},
                           {{"x", 2}, {"y", 1}, {"hour_2", 4}},
                           {{"x", 3}, {"y", 1}, {"event_flag", 50}}}))
        .open(HERE, {0, 0});
    const auto there = [&](int hour, int time) {
        // Activity is settled when the time is set, so it is set again even for an hour already
        // asked about, after anything else has changed.
        set_object_time(*country, hour, time);
        std::string shown;
        for (const Gen2WorldObject& object : country->objects) {
            shown += object.active ? 'x' : '-';
        }
        return shown;
    };
    EXPECT_EQ(there(22, 2), "xxx");
    // Hour 4 is still within 22 to 4, but time 0 is not the night the second one waits for.
    EXPECT_EQ(there(4, 0), "x-x");
    EXPECT_EQ(there(5, 3), "-xx") << "the dark counts as night";

    country->state->set_event_flag(50);
    // The flag is written straight to the state, so the masks are loaded again before the clock is
    // asked.
    load_object_masks(*country);
    EXPECT_EQ(there(12, 1), "---");
    // An object shown by a script appears in spite of its flag, but once it is deleted not even
    // that brings it back.
    country->object_overrides.shown[{HERE, 2}] = true;
    EXPECT_EQ(there(12, 1), "--x");
    country->objects[2].deleted = true;
    EXPECT_EQ(there(12, 1), "---");
    EXPECT_EQ(object_at(*country, {3, 1}), nullptr);
}

TEST(TrainerApproach, WalksUpAndLooks) {
    // Of two equal ways the one across goes first, otherwise the longer one: (-1, 2) is walked
    // down twice and then left.
    EXPECT_EQ(trainer_approach_path({0, 0}, {1, 1}), (std::vector<Cell>{RIGHT, DOWN}));
    EXPECT_EQ(trainer_approach_path({0, 0}, {-1, 2}), (std::vector<Cell>{DOWN, DOWN, LEFT}));
    // A facing settles a tie the other way, up or down before left or right, and looks down when
    // both cells are the same.
    EXPECT_EQ(facing_toward({5, 5}, {7, 7}), FACING_DOWN);
    EXPECT_EQ(facing_toward({5, 5}, {3, 4}), FACING_LEFT);
    EXPECT_EQ(facing_toward({5, 5}, {5, 5}), FACING_DOWN);

    SmallWorld country;
    country
        .map(HERE, meadow(),
             with_objects(
                 {{{"x", 4}, {"y", 5}, {"object_type", 2}, {"movement", 7}}, {{"x", 1}, {"y", 1}}}))
        .open(HERE, {4, 2});
    // There are two objects, so index 2 is one too many. A diagonal is no direction, and the
    // second object lacks the type of a trainer.
    EXPECT_EQ(start_trainer_approach(*country, 2, UP, 3).reason, "invalid_trainer_object");
    EXPECT_EQ(start_trainer_approach(*country, 1, {1, 1}, 3).reason, "invalid_trainer_direction");
    EXPECT_EQ(start_trainer_approach(*country, 1, UP, 3).reason, "not_a_trainer");
    // At a distance of 1 the trainer is next to the player already and has no step to take.
    EXPECT_TRUE(trainer_approach_plan(*country, 0, UP, 1).path.empty());

    const TrainerApproach plan = start_trainer_approach(*country, 0, UP, 3);
    // From y 5 to the player on y 2 are three cells, and the last is the player's own, so two
    // steps are taken and he stops on y 3.
    ASSERT_EQ(plan.path, (std::vector<Cell>{UP, UP}));
    EXPECT_TRUE(country->objects[0].emote_visible);
    for (const Cell step : plan.path) {
        ASSERT_TRUE(advance_trainer_approach_step(*country, 0, step).ok);
    }
    // This comes after the last step: it hides the bubble and turns the two towards each other.
    finish_trainer_approach(*country, 0);
    EXPECT_EQ(country->objects[0].cell, (Cell{4, 3}));
    EXPECT_EQ(country->objects[0].facing, FACING_UP);
    EXPECT_EQ(country->player.facing, FACING_DOWN);
    EXPECT_FALSE(country->objects[0].emote_visible);
}

TEST(CommandQueues, KnowABoulderInItsPit) {
    SmallWorld country;
    Record fields = with_objects({{{"x", 2}, {"y", 0}, {"movement", 25}}});
    fields["events"].as_object()["warps"] = List{Record{{"x", 2}, {"y", 0}}};
    country.cartridge().section(
        RomCache::WORLD_COMMAND_QUEUES,
        Record{{Gen2WorldScript::pointer_key(3, 0x4000),
                Record{{"type", 2},
                       {"rows", List{Record{{"warp", 1}, {"object", 2}, {"script", 0x4100}}}}}}});
    country.map(HERE, {"..P.", "...."}, fields).open(HERE, {0, 0});
    Gen2WorldObject& boulder = country->objects[0];
    EXPECT_FALSE(stone_queue_script(*country, boulder)) << "nothing is armed";
    // The same queue may be written more than once. It takes a slot each time until none is left.
    for (int i = 0; i < CommandQueue::CAPACITY; ++i) {
        EXPECT_TRUE(write_command_queue(*country, 3, 0x4000));
    }
    EXPECT_FALSE(write_command_queue(*country, 3, 0x4000));
    ASSERT_TRUE(stone_queue_script(*country, boulder));
    EXPECT_EQ(*stone_queue_script(*country, boulder), (BankedAddress{3, 0x4100}));
    // The boulder's cell is still that of the warp, but it has not arrived while a step is
    // running.
    boulder.start_step(RIGHT, 16);
    EXPECT_FALSE(stone_queue_script(*country, boulder)) << "it is still sliding";

    EXPECT_TRUE(delete_command_queue(*country, CommandQueue::STONE_TABLE));
    // One deletion frees one slot, the first of that type, and the others stay where they are.
    EXPECT_EQ(command_queue_types(*country), (std::array<int, 4>{0, 2, 2, 2}));
    EXPECT_FALSE(delete_command_queue(*country, 7));
}

/// What a script's events bring about, by their types.
std::vector<std::string> apply(SmallWorld& country, std::vector<ScriptEvent> events) {
    std::vector<std::string> replies;
    for (const ScriptEvent& reply : apply_script_events(*country, events)) {
        replies.emplace_back(reply.type());
    }
    return replies;
}

TEST(ScriptEffects, WalkPeopleAlongTheirMovement) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects({{{"x", 4}, {"y", 5}}, {{"x", 1}, {"y", 1}}}))
        .open(HERE, {4, 2});
    // step right, jump right, step right (off the map), hide the emote, step down, end
    const Bytes movement{15, 51, 15, 83, 12, 71};
    EXPECT_EQ(apply(country, {{events::ObjectMovement{0, 0, 0, movement}, HERE}}),
              (std::vector<std::string>{"movement_blocked"}));
    Gen2WorldObject& walker = country->objects[0];
    // From (4, 5) he steps to x 5 and jumps two cells to 7. The step to x 8 leaves the map and is
    // dropped, and the last one leads down to y 6.
    EXPECT_EQ(walker.cell, (Cell{7, 6})) << "the blocked step was left out";
    EXPECT_EQ(country->object_overrides.facings.at({HERE, 0}), FACING_DOWN);
    // The other one on the map, who has no part in the movement, is held still meanwhile.
    EXPECT_TRUE(country->objects[1].frozen);
    int passes = 0;
    while (walker.tick_step()) {
        ++passes;
    }
    // A step takes 8 passes and a jump 16. The blocked step takes none, and neither does hiding
    // the bubble.
    EXPECT_EQ(passes, 8 + 16 + 8);

    // The step down stands behind the removal and is not walked any more.
    EXPECT_EQ(apply(country, {{events::ObjectMovement{0, 0, 0, Bytes{73, 12, 71}}, HERE}}),
              (std::vector<std::string>{"object_deleted"}));
    EXPECT_EQ(walker.cell, (Cell{7, 6})) << "who is gone walks no further";
    // The first fails because 99 is no movement byte, the second because its map is not the one
    // the player is on.
    EXPECT_EQ(apply(country, {{events::PlayerMovement{0, 0, Bytes{99}}, HERE},
                              {events::ObjectMovement{0, 0, 0, Bytes{71}}, THERE}}),
              (std::vector<std::string>{"movement_failed", "movement_failed"}));
}

TEST(ScriptEffects, WhoIsLedKeepsBehindHisGuide) {
    struct Case {
        const char* what;
        Bytes movement;
        // One cell apart is the rule. A jump covers two cells at once, so the gap may grow to 3
        // there and has to close again.
        double apart = 1; ///< at the most
    };
    const Case cases[] = {
        {"ever faster", {11, 15, 19, 71}},
        {"ever slower", {19, 15, 11, 71}},
        {"who waits on the way", {15, 69, 15, 79, 20, 19, 71}},
        {"who looks back", {15, 2, 15, 71}},
        {"who jumps", {15, 51, 15, 55, 11, 71}, 3},
    };
    constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;
    for (const Case& c : cases) {
        // The follower is once the player and once an object. Both stand on (0, 5), right behind
        // the guide, so the same limits fit either.
        for (const int follower : {PLAYER, 1}) {
            SCOPED_TRACE(c.what);
            SmallWorld country;
            country.map(HERE, meadow(), with_objects({{{"x", 1}, {"y", 5}}, {{"x", 0}, {"y", 5}}}))
                .open(HERE, {0, 5});
            const Gen2WorldObject &guide = country->objects[0], &led = country->objects[1];
            const PlayerStep& step = country->step;
            // The follow event comes first, because the movement is laid out for guide and
            // follower together when it is applied.
            apply(country, {{events::ObjectFollow{follower, 0, true}, HERE},
                            {events::ObjectMovement{0, 0, 0, c.movement}, HERE}});
            while (scripted_movement_in_progress(*country)) {
                // The cell is already the end of the walk, so the offset of the steps still to
                // come is added to find where the guide is now.
                const double ahead = guide.cell.x + guide.step_offset_cells().x;
                const double behind =
                    follower == PLAYER
                        ? country->player.cell.x + step_behind_cells(step.queue, step.direction,
                                                                     step.remaining, step.total)
                                                       .x
                        : led.cell.x + led.step_offset_cells().x;
                ASSERT_GE(ahead - behind, 1);
                ASSERT_LE(ahead - behind, c.apart);
                // Player and objects are moved by separate calls, and one of each keeps them in
                // step. Leaving one out would tear the two apart.
                advance_player_step_pass(*country);
                advance_scripted_steps_pass(*country);
            }
        }
    }
}

TEST(ScriptEffects, PeopleVanishAndSpinInTheirPlaceAmongTheSteps) {
    SmallWorld country;
    country
        .map(HERE, meadow(),
             with_objects({{{"x", 4}, {"y", 5}}, {{"x", 4}, {"y", 1}}, {{"x", 1}, {"y", 1}}}))
        .open(HERE, {4, 2});
    // Looks the object up each time, because a reference taken before the events might not survive
    // the loading of the objects.
    const auto object = [&](std::size_t index) -> const Gen2WorldObject& {
        return country->objects[index];
    };
    const auto pass = [&](int passes) {
        for (; passes > 0; --passes) {
            advance_scripted_steps_pass(*country);
        }
    };
    // step down, remove; dig for 4 passes, hide, sleep 3, show its bubble, sleep 3, hide it
    apply(country, {{events::ObjectMovement{0, 0, 0, Bytes{12, 73, 71}}, HERE},
                    {events::ObjectMovement{1, 0, 0, Bytes{79, 4, 61, 64, 84, 64, 83, 71}}, HERE},
                    {events::ObjectFacing{2, FACING_UP}, HERE}}); // the objects are loaded again
    EXPECT_TRUE(object(0).active && object(1).active);
    EXPECT_EQ(object(1).step_kind, StepKind::STEP_DIG);
    // After 4 passes the digging is over and the second one hides, while the first is halfway
    // through a step of 8 passes.
    pass(4);
    EXPECT_TRUE(object(0).active);
    EXPECT_FALSE(object(1).active);
    pass(3);
    EXPECT_TRUE(object(1).emote_visible);
    EXPECT_TRUE(scripted_movement_in_progress(*country));
    // That makes 10 passes in all: 4 + 3 + 3 for the second one, and the 8 of the first are over
    // too, so he is now removed.
    pass(3);
    EXPECT_FALSE(object(1).emote_visible);
    EXPECT_TRUE(object(0).deleted);
    EXPECT_FALSE(scripted_movement_in_progress(*country));
    // Setting the clock decides anew who is shown, and neither of those hidden by a movement may
    // return by it.
    set_object_time(*country, 12, 1);
    EXPECT_FALSE(object(0).active || object(1).active);

    // whirl away, hide
    apply(country, {{events::PlayerMovement{0, 0, Bytes{76, 61, 71}}, HERE}});
    EXPECT_EQ(country->step.remaining, 16);
    while (advance_player_step_pass(*country)) {
        // The player vanishes with the last pass and not before, though the whole movement was
        // applied at the start.
        EXPECT_EQ(country->player_object->deleted, !country->step.in_progress());
    }
}

TEST(ScriptEffects, OutliveALoadOfTheMap) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects({{{"x", 4}, {"y", 5}}, {{"x", 1}, {"y", 1}}}))
        .map(THERE, meadow(), with_objects({{{"x", 3}, {"y", 3}}}))
        .open(HERE, {1, 3});
    // Events for the other map cannot touch a loaded object. A facing is kept for later, but
    // looking at the player does nothing there, since he is elsewhere.
    apply(country, {{events::ObjectPosition{0, {2, 2}}, HERE},
                    {events::ObjectFacePlayer{0}, HERE},
                    {events::ObjectVisibility{1, false}, HERE},
                    {events::ObjectFacing{0, FACING_RIGHT}, THERE},
                    {events::ObjectFacePlayer{0}, THERE},
                    {events::ObjectVisibility{-1, false}, HERE}});
    EXPECT_EQ(country->objects[0].cell, (Cell{2, 2}));
    // The player on (1, 3) is one cell left and one cell down from (2, 2), and such a tie is
    // settled by looking down.
    EXPECT_EQ(country->objects[0].facing, FACING_DOWN);
    EXPECT_FALSE(country->objects[1].active);
    EXPECT_EQ(country->object_overrides.facings.at({THERE, 0}), FACING_RIGHT);
    // Index -1 is the player, who is hidden in the same way as anybody else.
    EXPECT_TRUE(country->player_object->deleted);

    // An event that cannot be carried out gives a failure of its own kind and does not keep the
    // later ones from being handled.
    EXPECT_EQ(apply(country, {{events::VariableSpriteChanged{239, 5}, HERE},
                              {events::ObjectWritePosition{9}, HERE},
                              {events::MapBlockChanged{2, 2, 250}, HERE}}),
              (std::vector<std::string>{"variable_sprite_change_failed", "object_change_failed",
                                        "map_change_failed"}));
}

TEST(ScriptEffects, TwoWhoSpeakLookAtEachOther) {
    SmallWorld country;
    country
        .map(HERE, meadow(),
             with_objects(
                 {{{"x", 4}, {"y", 5}, {"movement", 6}}, {{"x", 1}, {"y", 5}, {"movement", 6}}}))
        .open(HERE, {4, 2});
    EXPECT_EQ(apply(country, {{events::ObjectFaceObject{0, 1}, HERE},
                              {events::ObjectFaceObject{1, 0}, HERE},
                              {events::ObjectWritePosition{0}, HERE}}),
              (std::vector<std::string>{"object_position_written"}));
    // They stand in the same row, at x 4 and x 1. Turning gives no reply; only the written
    // position does.
    EXPECT_EQ(country->objects[0].facing, FACING_LEFT);
    EXPECT_EQ(country->objects[1].facing, FACING_RIGHT);
}

TEST(ScriptEffects, AGuideWhoHasJustAppearedIsFollowed) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects({{{"x", 4}, {"y", 5}}})).open(HERE, {4, 2});
    apply(country, {{events::ObjectVisibility{0, false}, HERE}});
    // Both events come in one call, so the guide has to be present by the time the second is
    // handled, not just after the whole batch.
    apply(country,
          {{events::ObjectVisibility{0, true}, HERE}, {events::ObjectFollow{-1, 0, true}, HERE}});
    EXPECT_TRUE(country->follow);
}

TEST(FieldSteps, RustleTheGrassOnce) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects({{{"x", 2}, {"y", 2}}, {{"x", 6}, {"y", 6}}}))
        .open(HERE, {0, 0});
    // The cell is moved by hand first, because starting a step only sets the way towards the cell
    // he already has.
    country->player.cell += RIGHT;
    start_player_step(*country, RIGHT, 8);
    country->objects[0].start_step(UP, 16);
    country->objects[1].start_step(UP, 16);
    // The number at the end is one less than the passes of the step: 7 of 8 and 15 of 16. The
    // object on (6, 6) stands on plain ground and is missing.
    EXPECT_EQ(take_grass_rustles(*country),
              (std::vector<GrassRustle>{{-1, {1, 0}, 7}, {0, {2, 2}, 15}}));
    // Taking the rustles marks them as seen, so the same step does not rustle twice.
    EXPECT_TRUE(take_grass_rustles(*country).empty());

    country->objects[0].set_emote(0, true, 2);
    // The bubble lasts two frames, and only the frame in which it goes reports a change.
    EXPECT_FALSE(advance_emotes_frame(*country));
    EXPECT_TRUE(advance_emotes_frame(*country));
}

} // namespace
} // namespace tavrel
