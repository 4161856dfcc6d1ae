/*
 * Walks a player through a hall with rotating gates, or asks the gates directly, and checks when a
 * step pushes a gate, when a wall blocks it and which way it points afterwards. Nothing can be
 * pushed until load has run. Asking turns nothing, while a real step turns the gate and leaves a
 * request behind.
 */
#include "game/gen3/field/player/rotating_gates.h"

#include "tests/gen3_field/avatar_fixture.h"

namespace tavrel {
namespace {

namespace Key = Gen3Key;
using Gates = Gen3RotatingGates;

/// The hall of Thessol where gate 7 stands alone: its centre is the upper left corner of cell (6,
/// 3), and two long arms point south and west at first.
TestFieldMap hall(Cell start) {
    TestFieldMap map({12, 1}, std::vector<std::string>(30, std::string(20, '.')));
    map.rows[static_cast<std::size_t>(start.y)][static_cast<std::size_t>(start.x)] = '@';
    return map;
}
constexpr int GATE = 7;

TEST(Gen3RotatingGates, TurnForWhoWalksAgainstThem) {
    PlayedField field("thessol", hall({5, 5}));
    Gen3RotatingGates& gates = field.avatar->gates();
    EXPECT_FALSE(gates.ask(on_grid({5, 2}), NORTH).push) << "there are none yet";
    gates.load(true);
    EXPECT_EQ(gates.orientation(GATE), 2);
    EXPECT_EQ(gates.orientation(GATE - 1), 0);
    // The cell asked about is the one being entered: the step from (5, 3) north to (5, 2) crosses
    // the arm that points west.
    EXPECT_TRUE(gates.ask(on_grid({5, 2}), NORTH).push);
    EXPECT_FALSE(gates.ask(on_grid({5, 2}), NORTH, true).push);

    // The first step begins after 8 frames and a step takes 16, so 40 frames lead from (5, 5) to
    // (5, 3), along the arm that points south. Of the next 17, sixteen cross the other arm to (5,
    // 2) and the last begins the step to (5, 1).
    field.press(Key::UP, 8 + 2 * 16);
    EXPECT_FALSE(field.heard(Gen3Request::Kind::ROTATE_GATE)) << "along it";
    field.press(Key::UP, 17);
    EXPECT_EQ(field.cell(), (Cell{5, 1}));
    const Gen3Request* turned = find_request(field.told, Gen3Request::Kind::ROTATE_GATE);
    ASSERT_TRUE(turned);
    EXPECT_EQ(turned->gate, GATE);
    // The request tells the orientation before the turn, while the gates already hold the new one.
    EXPECT_EQ(turned->orientation, 2);
    EXPECT_EQ(turned->rotation, 2);
    EXPECT_EQ(gates.orientation(GATE), 3) << "clockwise";
    EXPECT_EQ(gates.orientation(GATE - 1), 0) << "they share a variable";

    gates.load(false);
    EXPECT_EQ(gates.orientation(GATE), 3);
    gates.load(true);
    EXPECT_EQ(gates.orientation(GATE), 2);
}

TEST(Gen3RotatingGates, StandStillAgainstAWall) {
    // Only where its two arms sweep, inside and outside, may there be none.
    int stopping = 0;
    // The 16 places are the 4 by 4 cells around the centre, from (4, 1) to (7, 4).
    for (int place = 0; place < 16; ++place) {
        const Cell wall{4 + place % 4, 1 + place / 4};
        TestFieldMap map = hall({5, 4});
        map.rows[static_cast<std::size_t>(wall.y)][static_cast<std::size_t>(wall.x)] = '#';
        PlayedField field("thessol", map);
        field.avatar->gates().load(true);
        stopping += field.avatar->gates().ask(on_grid({5, 2}), NORTH).blocked ? 1 : 0;
    }
    EXPECT_EQ(stopping, 4);

    TestFieldMap map = hall({5, 3});
    map.rows[2][4] = '#';
    PlayedField field("thessol", map);
    field.avatar->gates().load(true);
    field.press(Key::UP, 40);
    EXPECT_EQ(field.cell(), (Cell{5, 3}));
    EXPECT_TRUE(field.sounds().empty()) << "nobody bumps into a gate";
    EXPECT_EQ(field.avatar->gates().orientation(GATE), 2);
}

TEST(Gen3RotatingGates, StandNowhereElse) {
    // Edition and map must both fit: hadrune keeps the map {12, 1} of the hall, and thessol is
    // given another map.
    for (const std::string_view edition : {"hadrune", "thessol"}) {
        TestFieldMap map = hall({5, 5});
        map.events.id = edition == "thessol" ? MapId{12, 2} : MapId{12, 1};
        PlayedField field(edition, map);
        field.avatar->gates().load(true);
        EXPECT_FALSE(field.avatar->gates().ask(on_grid({5, 2}), NORTH).push);
    }
}

} // namespace
} // namespace tavrel
