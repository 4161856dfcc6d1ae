#pragma once

#include <memory>

#include "game/mods/lua/mod_budget.h"
#include "game/world/catalogue/progression.h"

namespace tavrel {

class GameData;

/// What mods ask before they place things elsewhere. The cartridge is read at the first question,
/// and again only after it was imported anew.
class ModPlacements {
public:
    explicit ModPlacements(ModBudget& budget) : budget_(budget) {}

    /// `patches` are fields by the number of a check. Without a cartridge nothing can be reached.
    Record validate(const std::shared_ptr<const GameData>& data, const Record& patches);

    /// `held` may name "items" and "badges".
    Record reachable(const std::shared_ptr<const GameData>& data, const Record& patches,
                     const Record& held);

private:
    const Gen2WorldProgression* progression(const std::shared_ptr<const GameData>& data);

    ModBudget& budget_;
    std::weak_ptr<const GameData> data_;
    std::unique_ptr<const Gen2WorldProgression> progression_;
};

} // namespace tavrel
