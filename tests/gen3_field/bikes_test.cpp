/*
 * Rides the bikes of several editions over small maps drawn with letters and checks what the keys
 * lead to. Rider draws the track, puts the player on a bike and lets two idle frames pass. After
 * that a test holds keys for counted frames and compares cells, frames per cell, sounds or the
 * movements that tricks() collects. Speed, facing and position carry over from one call on a Rider
 * to the next, so a frame count changed in one place shifts what the later lines of that test see.
 */
#include "game/gen3/field/player/bikes/bike.h"

#include "tests/gen3_field/avatar_fixture.h"

namespace tavrel {
namespace {

namespace Key = Gen3Key;
using Sounds = std::vector<std::string_view>;
using State = Gen3PlayerState;
using Frames = std::vector<int>;

/// On a bike, with rails, a bumpy slope and the road that pulls south.
class Rider : public PlayedField {
public:
    Rider(std::string_view edition, State bike, std::vector<std::string> rows)
        : PlayedField(edition, track(std::move(rows))) {
        avatar->change_to(bike);
        press(0, 2);
    }

    /// The movements that the keys lead to, by name.
    std::vector<Gen3Action> tricks(int keys, int frames) {
        // The player's action number is matched against the named actions, whose numbers lie four
        // in a row from the SOUTH one, one for each direction. A name is added only when it
        // differs from the last in the list, so 12 frames of riding give a single RIDE_CURRENT,
        // while an action that comes back after another is listed again.
        std::vector<Gen3Action> all;
        for (int i = 0; i < frames; ++i) {
            frame(keys);
            for (int name = 0; name <= static_cast<int>(Gen3Action::REVEAL); ++name) {
                const auto action = static_cast<Gen3Action>(name);
                const int first = this->action(action, SOUTH);
                if (player().movement_action >= first && player().movement_action < first + 4 &&
                    first >= 0 && (all.empty() || all.back() != action)) {
                    all.push_back(action);
                    break;
                }
            }
        }
        return all;
    }

private:
    static TestFieldMap track(std::vector<std::string> rows) {
        TestFieldMap map({0, 0}, std::move(rows));
        map.letters['|'] = {.behavior = 213};
        map.letters['-'] = {.behavior = 214};
        map.letters['b'] = {.behavior = 209};
        map.letters['d'] = {.behavior = 208};
        map.letters['c'] = {.behavior = 39};
        return map;
    }
};

TEST(Gen3FastBike, GetsUpSpeedAndRollsOn) {
    Rider rider("thessol", State::FAST_BIKE, {"@..............", "..............."});
    rider.press(Key::RIGHT, 8);
    EXPECT_EQ(rider.paces(Key::RIGHT, 5), (Frames{16, 8, 4, 4, 4}));
    EXPECT_FALSE(rider.avatar->accepts_field_buttons()) << "too fast to talk";
    EXPECT_EQ(rider.paces(Key::DOWN, 0).size(), 0U);
    EXPECT_EQ(rider.cell().y, 1) << "a moving bike turns on the way";
    rider.press(0, 80);

    const Cell start = rider.cell();
    // Eight frames to turn round, then three cells at 16, 8 and 4 frames: 36 in all.
    rider.press(Key::LEFT, 8 + 16 + 8 + 4);
    EXPECT_EQ(rider.cell(), start - (Cell{3, 0}));
    // Without keys the bike slows through the same steps backwards. Three more cells are passed,
    // from 3 to 6, though two paces are listed.
    EXPECT_EQ(rider.paces(0, 3, 60), (Frames{4, 8}));
    EXPECT_EQ(rider.cell(), start - (Cell{6, 0})) << "the last takes 16 again";
}

TEST(Gen3FastBike, StopsAtWallsButNotAtLedges) {
    Rider rider("falvik", State::FAST_BIKE, {"@...>.....#"});
    rider.press(Key::RIGHT, 8);
    rider.paces(Key::RIGHT, 2);
    // The ledge lies at x = 4, so the bike jumps from 3 to 5. The pace of 4 afterwards shows that
    // the jump keeps the speed, since a start from standstill would take 16.
    EXPECT_EQ(rider.paces(Key::RIGHT, 3), (Frames{15, 17, 4}));
    EXPECT_EQ(rider.sounds(), (Sounds{"ledge"}));
    rider.press(Key::RIGHT, 20);
    // The ledge is not listed again because the call to sounds() above has already handed it out.
    EXPECT_EQ(rider.sounds(), (Sounds{"wall_hit"}));
    EXPECT_EQ(rider.cell(), (Cell{9, 0}));
    EXPECT_TRUE(rider.avatar->accepts_field_buttons());
}

TEST(Gen3FastBike, IsHeldByRails) {
    Rider rider("falvik", State::FAST_BIKE,
                {".@.", ".|.", ".|.", ".|.", ".|.", ".|.", ".|.", ".|."});
    rider.paces(Key::DOWN, 2);
    // Plain ground lies on both sides, so it is the rail and no wall that keeps LEFT from working.
    // The rail goes on to y = 7, so the stop at 6 comes from lost speed, not from the edge of the
    // map.
    rider.press(Key::LEFT, 80);
    EXPECT_EQ(rider.cell(), (Cell{1, 6})) << "it rolls to a stop along the rail";
    EXPECT_EQ(rider.player().facing, SOUTH);
}

TEST(Gen3FastBike, CountsWhatItHitsInAChallenge) {
    for (const std::string_view edition : {"thessol", "wenthal"}) {
        Rider rider(edition, State::FAST_BIKE, {"@#"});
        rider.press(Key::RIGHT, 30);
        rider.avatar->cycling_challenge().on = true;
        // 1760 frames leave time for 110 bumps of 16 frames, yet 100 are expected: the count ends
        // there in thessol. In wenthal the same ride counts nothing.
        rider.press(Key::RIGHT, 16 * 110);
        EXPECT_EQ(rider.avatar->cycling_challenge().collisions, edition == "thessol" ? 100 : 0);
    }
}

TEST(Gen3TrickBike, DoesItsTricks) {
    using enum Gen3Action;
    struct Case {
        const char* what;
        // The first keys bring the bike into the state to start from and are not recorded; tricks
        // and end describe what the second keys do after that.
        int first_keys, first_frames;
        int keys, frames;
        std::vector<Gen3Action> tricks;
        Cell end;
    };
    const Case cases[] = {
        {"rides", 0, 1, Key::DOWN, 12, {RIDE_CURRENT}, {3, 4}},
        {"turns, but late", 0, 1, Key::LEFT, 7, {FACE}, {3, 2}},
        {"and then rides", 0, 1, Key::LEFT, 8, {FACE, RIDE_CURRENT}, {2, 2}},
        {"raises its wheel", 0, 1, Key::B, 20, {WHEELIE_RISE, WHEELIE_FACE}, {3, 2}},
        {"and hops", Key::B, 40, Key::B, 40, {WHEELIE_FACE, WHEELIE_HOP_IN_PLACE}, {3, 2}},
        {"hops on",
         Key::B,
         80,
         Key::B | Key::DOWN,
         30,
         {WHEELIE_HOP_IN_PLACE, WHEELIE_HOP},
         {3, 4}},
        {"lowers it", Key::B, 20, 0, 20, {WHEELIE_LOWER, FACE}, {3, 2}},
        {"rides on one", Key::B, 20, Key::B | Key::DOWN, 16, {WHEELIE_RIDE}, {3, 4}},
        {"and comes down on the way",
         Key::B | Key::DOWN,
         12,
         Key::DOWN,
         16,
         {WHEELIE_RIDE, WHEELIE_RIDE_DOWN, RIDE_CURRENT},
         {3, 6}},
        {"raises it on the way",
         Key::DOWN,
         6,
         Key::B | Key::DOWN,
         16,
         {WHEELIE_RIDE_UP, WHEELIE_RIDE},
         {3, 5}},
        {"jumps aside", 0, 1, Key::B | Key::LEFT, 16, {JUMP}, {2, 2}},
        {"turns in the air", 0, 1, Key::B | Key::UP, 16, {JUMP_TURN_AWAY}, {3, 2}},
        {"but not with more buttons", 0, 1, Key::B | Key::A | Key::UP, 5, {FACE}, {3, 2}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // A new Rider for each case, so that no raised wheel or leftover speed reaches the next
        // one. It starts at (3, 2) and looks south.
        Rider rider("thessol", State::TRICK_BIKE,
                    {".......", ".......", "...@...", ".......", ".......", ".......", "......."});
        rider.press(c.first_keys, c.first_frames);
        EXPECT_EQ(rider.tricks(c.keys, c.frames), c.tricks);
        EXPECT_EQ(rider.cell(), c.end);
    }

    Rider hopper("thessol", State::TRICK_BIKE, {"@.>..#"});
    hopper.press(Key::B, 80);
    // From 0 a hop leads to 1, the far hop over the ledge at 2 leads to 3, and another hop to 4.
    // With the wall at 5 it can then only hop in place.
    EXPECT_EQ(hopper.tricks(Key::B | Key::RIGHT, 100),
              (std::vector{WHEELIE_HOP_IN_PLACE, WHEELIE_HOP, WHEELIE_HOP_FAR, WHEELIE_HOP,
                           WHEELIE_HOP_IN_PLACE}));
    EXPECT_EQ(hopper.cell(), (Cell{4, 0})) << "over the ledge and up to the wall";

    Rider rider("falvik", State::TRICK_BIKE, {"...", ".@.", "..."});
    rider.press(Key::B | Key::LEFT, 16);
    EXPECT_EQ(rider.player().facing, SOUTH) << "it looks the old way";
    EXPECT_EQ(rider.sounds(), (Sounds{"bike_hop"}));
    // Two idle frames bring the movement direction back from the jump to the side. UP then lies
    // behind the rider, which makes the next jump a turn in the air.
    rider.press(0, 2);
    EXPECT_EQ(rider.player().movement_direction, SOUTH);
    rider.press(Key::B | Key::UP, 16);
    EXPECT_EQ(rider.player().facing, NORTH);
}

TEST(Gen3TrickBike, StaysOnItsWheelOnABumpySlope) {
    Rider rider("thessol", State::TRICK_BIKE, {"@", "b", "b", "b", "b"});
    rider.press(Key::DOWN, 20);
    EXPECT_EQ(rider.cell(), (Cell{0, 0})) << "it has to hop there";
    rider.press(0, 40);
    rider.press(Key::B, 60);
    rider.press(Key::B | Key::DOWN, 40);
    const Cell here = rider.cell();
    EXPECT_GT(here.y, 0);
    // On plain ground letting go of B lowers the wheel, as in the case "lowers it". Here the wheel
    // stays up and the bike stays where it is.
    EXPECT_EQ(rider.tricks(0, 30).back(), Gen3Action::WHEELIE_FACE);
    EXPECT_EQ(rider.cell(), here);
    rider.avatar->stop_for_script();
    EXPECT_GE(rider.player().anim.anim_num, 20);
}

TEST(Gen3SlopeBike, RollsSouth) {
    Rider rider("hadrune", State::FAST_BIKE,
                {"..", "dd", "dd", "dd", "dd", "dd", "dd", "dd", "dd", "@."});
    rider.press(Key::UP, 8);
    // On level ground the paces would fall to 8 and 4; uphill no speed is gained.
    EXPECT_EQ(rider.paces(Key::UP, 5), (Frames{16, 16, 16, 16, 16})) << "hard work";
    rider.press(Key::B, 40);
    // The cell is noted after 40 frames of braking, when a step begun before has ended, so that
    // the second 40 test the standstill alone.
    const Cell here = rider.cell();
    rider.press(Key::B, 40);
    EXPECT_EQ(rider.cell(), here) << "the brake holds";
    const Frames down = rider.paces(0, 3);
    EXPECT_EQ(down, (Frames{5, 5, 5})) << "it looks ahead between two cells";
    rider.press(Key::RIGHT, 40);
    EXPECT_EQ(rider.cell().x, 1);
}

TEST(Gen3SlopeBike, CrossesCrackedIceSlower) {
    Rider rider("wenthal", State::FAST_BIKE, {"@.cc.."});
    rider.press(Key::RIGHT, 3);
    // The two paces of 8 match the two cells of ice, and the 6 is the quicker pace of plain
    // ground.
    EXPECT_EQ(rider.paces(Key::RIGHT, 3), (Frames{8, 8, 6}));
}

} // namespace
} // namespace tavrel
