/*
 * Plays whole maps of the test cartridges through Gen3Field. Monkey presses random buttons and
 * calls for helpers on one map after another, and after each frame it checks that the player is
 * neither in a wall nor off the camera's centre. The other tests follow fixed routes with
 * wait_until, which advances frames until a condition holds. Both feed the field one frame at a
 * time, with the buttons held and, apart from them, those newly pressed.
 */
#include <gtest/gtest.h>

#include <functional>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/gen3/field/gen3_field.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// Somebody who presses whatever there is, and uses all that helpers can do.
class Monkey {
public:
    // The same start and seed lead to the same presses, so the map and seed in a failure's message
    // are enough to play it again.
    Monkey(const GameData& game, const Gen3Field::Start& start, unsigned seed)
        : field_(Gen3Field::open(game, start)), random_(seed) {}

    /// What went wrong; empty if nothing did.
    std::string play(int frames) {
        int locked = 0;
        // left starts at 0, so the first frame decides. When decide() returns 3, its buttons are
        // held for three frames, and the fourth chooses anew.
        for (int left = 0; frames > 0; --frames, --left) {
            const bool decides = left <= 0;
            if (decides) {
                left = decide();
            }
            const Cell before = field_->player_cell();
            // The buttons count as newly pressed only in the frame that chose them; in the frames
            // after it the second span is empty and they are merely held.
            field_->advance_frame(held_, std::span(held_.data(), decides ? held_.size() : 0));
            steps_ += field_->player_cell() != before ? 1 : 0;
            locked = field_->events().controls_locked ? locked + 1 : 0;
            if (locked > LONGEST_SCENE) {
                return "nothing moves at " + place();
            }
            if (is_in_a_wall()) {
                return "the player is inside a wall at " + place();
            }
            const Point on_screen = field_->player().object().pixel_position -
                                    field_->objects().camera().screen_origin();
            // While the controls are free the player has to stay at one spot of the screen,
            // however the map scrolls below. Frames with locked controls are left out of this
            // check.
            if (locked == 0 && on_screen != Point{112, 72}) {
                return "the camera has lost the player at " + place();
            }
        }
        return {};
    }

    int steps() const { return steps_; }

private:
    static constexpr int LONGEST_SCENE = 3000;

    /// For how many frames the next buttons are held.
    int decide() {
        using enum Button;
        constexpr Button WAYS[] = {UP, DOWN, LEFT, RIGHT};
        const Gen3Helper helper{25};
        held_ = {WAYS[random_.between(0, 3)]};
        // Nine of the sixteen draws do something special; the other seven only walk. Whether a
        // helper can do anything here is not asked first, so refusals are part of the test and
        // their result is dropped.
        switch (random_.between(0, 15)) {
            case 0:
                // The second is tried only if the first refuses, so at most one of the two begins.
                field_->surf(helper) || field_->climb_waterfall(helper);
                break;
            case 1:
                field_->cut(helper, 52) || field_->break_rock(helper);
                break;
            case 2:
                field_->open_secret_base(helper);
                break;
            case 3:
                field_->ride(random_.between(0, 1) ? Gen3PlayerState::FAST_BIKE
                                                   : Gen3PlayerState::TRICK_BIKE);
                break;
            case 4:
                // The flight leads to the map the player is on already, so it does not carry the
                // monkey off to another one.
                field_->fly(helper, {field_->map().id});
                break;
            case 5:
            case 6:
                // A takes the place of the direction, while B below is held together with it.
                held_ = {A};
                break;
            case 7:
            case 8:
                held_.push_back(B);
                break;
            default:
                break;
        }
        return random_.between(1, 60);
    }

    /// Doors count as walls until somebody comes out of them, and ledges are jumped over.
    bool is_in_a_wall() {
        const Cell cell = field_->player().object().current;
        // Somebody in the middle of a movement is not judged; the cell counts once the step or
        // jump is over.
        if (Gen3ObjectEvents::held_status(field_->player().object()) == Gen3Held::RUNNING) {
            return false;
        }
        const auto at_door = [&](const Gen3WarpEvent& warp) {
            // Warps are given in cells of the map, objects in cells of the grid, which has a
            // border around the map. CORNER leads from the one to the other.
            return warp.cell + Gen3MapGrid::CORNER == cell;
        };
        return field_->objects().camera().grid->collision_at(cell) != 0 &&
               std::ranges::none_of(field_->map().warps, at_door);
    }

    std::string place() {
        const MapId map = field_->map().id;
        const Cell cell = field_->player_cell();
        // Gives group/number,x,y, so "0/3,12,5" is cell (12, 5) of map 3 in group 0.
        return std::to_string(map.group) + "/" + std::to_string(map.number) + "," +
               std::to_string(cell.x) + "," + std::to_string(cell.y);
    }

    std::unique_ptr<Gen3Field> field_;
    Random random_;
    std::vector<Button> held_;
    int steps_ = 0;
};

/// Plays with a button held until something is so, or for too long.
bool wait_until(Gen3Field& field, const std::function<bool()>& so, Button held = Button::NONE) {
    constexpr int TOO_LONG = 1000;
    // The condition is looked at before each frame, so one that holds already costs no frame. It
    // may also do something itself, as the call to fly() below does, because nothing asks it again
    // after it returns true.
    for (int frame = 0; frame < TOO_LONG; ++frame) {
        if (so()) {
            return true;
        }
        // The button is newly pressed in the first frame and only held from then on.
        field.advance_frame({&held, 1}, {&held, frame == 0 ? 1U : 0U});
    }
    return false;
}

TEST(Gen3Field, LetsCreaturesHelp) {
    const TestGame game(imported_cartridge("thessol"));
    const Gen3Helper helper{25};
    const auto begin = [&](MapId map, Cell cell, Gen3Direction facing) {
        auto field = Gen3Field::open(*game, {map, cell, facing});
        field->advance_frame({}, {});
        return field;
    };

    const auto sea = begin({0, 2}, {5, 10}, SOUTH);
    const auto travels = [&] { return sea->player().body().travel.by; };
    ASSERT_TRUE(sea->surf(helper));
    EXPECT_FALSE(sea->surf(helper)) << "one thing at a time";
    EXPECT_TRUE(wait_until(*sea, [&] { return !sea->events().controls_locked; }));
    EXPECT_EQ(travels(), Gen3PlayerState::SURFING);
    EXPECT_EQ(sea->player_cell(), (Cell{5, 11}));
    EXPECT_FALSE(sea->ride(Gen3PlayerState::FAST_BIKE)) << "on the water";
    // UP leads from the water at y = 11 back over the shore at 10, where the player set out, to 9.
    // By then the player has to be on foot again.
    EXPECT_TRUE(wait_until(
        *sea, [&] { return sea->player_cell().y == 9; }, Button::UP));
    EXPECT_EQ(travels(), Gen3PlayerState::ON_FOOT);

    const auto road = begin({0, 3}, {12, 5}, NORTH);
    ASSERT_TRUE(road->cut(helper));
    EXPECT_TRUE(wait_until(
        *road, [&] { return road->player_cell().y == 4; }, Button::UP))
        << "the bush is gone";
    // The step to y = 4 may still be under way, so flying is asked for in each frame until it is
    // accepted.
    ASSERT_TRUE(wait_until(*road, [&] { return road->fly(helper, {{0, 1}, -1, {10, 8}}); }));
    // Both parts matter: the new map has to be there and the scene of landing over before the cell
    // is compared.
    EXPECT_TRUE(wait_until(
        *road, [&] { return road->map().id.number == 1 && !road->events().controls_locked; }));
    EXPECT_EQ(road->player_cell(), (Cell{10, 8}));
}

TEST(Gen3Field, GivesEachWeatherItsColours) {
    const TestGame game(imported_cartridge("hadrune"));
    const auto field = Gen3Field::open(*game, {{3, 3}, {9, 9}});
    const auto colours_in = [&](Gen3Weather weather) {
        field->weather().set(static_cast<int>(weather));
        // Colours are still on the move while the weather changes or builds up, so they are read
        // only when both have ended.
        EXPECT_TRUE(wait_until(*field, [&] {
            return !field->weather().is_changing() && !field->weather().is_building();
        }));
        const int palette = field->weather().sprites().at(0).sprite.part.palette;
        // Sprite palettes follow the ground's from OBJ_OFFSET on. The colours are copied out,
        // because the next weather changes the same palette.
        const auto first = field->objects().stage().palette->faded.begin() +
                           Gen3Palette::OBJ_OFFSET + palette * Gen3Palette::PALETTE_COLORS;
        return std::vector(first, first + Gen3Palette::PALETTE_COLORS);
    };
    const auto rain = colours_in(Gen3Weather::RAIN);
    EXPECT_NE(colours_in(Gen3Weather::SANDSTORM), rain);
    // Rain has to look the same the second time, with nothing left over from the sandstorm.
    EXPECT_EQ(colours_in(Gen3Weather::RAIN), rain);
}

TEST(Gen3Field, IsStoppedByTrainers) {
    const TestGame game(imported_cartridge("hadrune"));
    const auto field = Gen3Field::open(*game, {{3, 3}, {9, 9}, EAST});
    EXPECT_TRUE(wait_until(
        *field, [&] { return field->events().controls_locked; }, Button::RIGHT));
    EXPECT_EQ(field->player_cell().x, 12);
    // No button is held here, so the scene has to come to its end by itself.
    EXPECT_TRUE(wait_until(*field, [&] { return !field->events().controls_locked; }));
    EXPECT_TRUE(wait_until(
        *field, [&] { return field->player_cell().x == 14; }, Button::RIGHT))
        << "nobody comes twice";
}

/// A cell that somebody could stand on, near the middle.
Cell free_cell(const GameData& game, const Gen3Map& map) {
    const auto camera = Gen3FieldCamera::open(game.gen3_field(), map.id, {0, 0});
    for (int i = 0; i < map.width * map.height; ++i) {
        // Begins halfway through the cells and wraps round at the end, so each cell is tried once.
        // On a map of 20 by 10 the first place is 100, which is cell (0, 5); on one of 3 by 3 it
        // is 4, the cell (1, 1). If none fits, the result is (0, 0).
        const int place = (i + map.width * map.height / 2) % (map.width * map.height);
        const Cell cell{place % map.width, place / map.width};
        const Cell on_grid = cell + Gen3MapGrid::CORNER;
        if (camera->grid->collision_at(on_grid) == 0 && camera->grid->elevation_at(on_grid) == 3) {
            return cell;
        }
    }
    return {};
}

/// By hand, --gtest_shuffle --gtest_repeat=N presses other buttons in each round, in all editions.
TEST(Gen3Field, BearsWhateverIsPressed) {
    // The shuffle flag serves as the sign of a run by hand. Without it the seed is 1, so that an
    // ordinary run presses the same buttons every time.
    const bool by_hand = GTEST_FLAG_GET(shuffle);
    const unsigned seed =
        by_hand ? static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()) : 1;
    std::vector editions{"pellisk", "hadrune", "thessol"};
    if (by_hand) {
        editions.insert(editions.end(), {"falvik", "wenthal"});
    }
    for (const char* id : editions) {
        const TestGame game(imported_cartridge(id));
        int steps = 0;
        for (const auto& [map, row] : game->gen3_field().maps()) {
            Monkey monkey(*game, {map, free_cell(*game, row)}, seed);
            EXPECT_EQ(monkey.play(by_hand ? 3000 : 300), "")
                << id << ", " << map.group << "/" << map.number << ", seed " << seed;
            steps += monkey.steps();
        }
        // A player who stood still all the time would pass the checks in play(), so the steps over
        // all maps of an edition have to add up as well.
        EXPECT_GT(steps, 1000) << "nobody gets anywhere in " << id;
    }
}

} // namespace
} // namespace tavrel
