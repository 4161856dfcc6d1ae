#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/random.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/player/move_result.h"

namespace tavrel {

/// Walks through a world frame by frame, as a player with a hand on the buttons does, and notes
/// what happens on the way. Texts are read at once and fights are not fought.
class WorldWalker {
public:
    explicit WorldWalker(Overworld& world, std::uint64_t seed = 1);

    /// "u3 r" goes three cells up and one to the right, whatever that takes. Ends early where the
    /// way is blocked, or when the player is suddenly elsewhere.
    void walk(std::string_view way);

    /// One frame with a direction held, or none.
    void frame(Cell held = {});

    /// Lets the player stand until nothing moves him and no script runs.
    void rest();

    /// "warp 24/4", "over the edge to 24/3", "hop", "met 25", "seen"; emptied by asking.
    std::vector<std::string> take_story();

    int frames() const { return frames_; }

private:
    void pass(Cell held);
    void land(const MoveResult& move);
    void arrive(const char* how);
    bool busy() const;

    Overworld& world_;
    Random random_;
    std::optional<MoveResult> step_;
    std::vector<std::string> story_;
    int frames_ = 0;
};

} // namespace tavrel
