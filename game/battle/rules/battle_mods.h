#pragma once

namespace tavrel {

class BattleHooks;

/// Where what loaded mods change about battles is found. This class itself stands in where there
/// are none.
class BattleMods {
public:
    virtual ~BattleMods() = default;
    virtual BattleHooks* battle_hooks() { return nullptr; } ///< null: they change nothing
};

} // namespace tavrel
