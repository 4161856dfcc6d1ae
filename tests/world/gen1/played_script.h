#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/world/gen1/gen1_map_scripts.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "tests/world/small_world.h"

namespace tavrel {

/// A meadow of the first generation whose scripts are written as they are stored, and a player who
/// answers whatever they ask:
///
///     PlayedScript play;
///     play.text(1, R"({"script": [{"op": "text", "text": "Hello!"}]})");
///     play.person({2, 1}, 1);
///     play.open({2, 2});
///     EXPECT_EQ(play.talk(), "Hello!");
class PlayedScript {
public:
    static constexpr MapId HERE{0, 12}, HOUSE{0, 37};

    explicit PlayedScript(std::string_view edition = "tarsel");

    SmallWorld country;
    TestMap here{HERE, std::vector<std::string>(8, std::string(8, '.'))},
        house{HOUSE, {"......", "......", "......", "......"}};

    void text(int id, std::string_view stored); ///< of the meadow, counted from 1
    ObjectEvent& person(Cell cell, int text);
    void open(Cell cell, int facing = FACING_UP);

    /// What the next yes or no, menus and requests are answered with. Without an answer it is a yes
    /// and the answer of a player who wins.
    std::deque<int> choices;
    std::function<void(const RuntimeRequest&, RuntimeAnswer&)> answer;

    /// Everything that is said and asked, one after the other with " / " between.
    std::string talk();
    std::string look_around(); ///< as after a step
    std::string run(std::string_view nodes);

    Overworld& world() { return *country; }
    Gen2WorldState& state() { return *country->state; }
    const ScriptMemory& memory() const { return scripts_->memory(); }

private:
    std::string play(ScriptResults results);

    const Gen1MapScripts* scripts_ = nullptr;
};

} // namespace tavrel
