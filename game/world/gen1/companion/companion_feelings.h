#pragma once

#include <string_view>

#include "game/world/state/world_snapshot.h"

namespace tavrel {

/// What the companion thinks of its life: happiness grows slowly and stays, a mood passes after
/// some steps. An emotion that stands for one event hides the mood as long as that lasts.
class CompanionFeelings {
public:
    using Stored = Gen1ZumbrelRecord;

    const Stored& stored() const { return stored_; }
    void restore(const Stored& stored);

    /// One of the kinds by which the cartridge changes its happiness.
    void change(int kind);
    static bool concerns_all(int kind); ///< it takes part, whoever of the party is meant

    /// "caught", "rod_cast", "refused_stone" or "thunder".
    void set_mood(std::string_view event);
    void raise_mood_after_battle();

    /// The mood fades.
    void step();

private:
    Stored stored_; ///< of which only the feelings are used here
};

} // namespace tavrel
