#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "game/gen3/field/events/random.h"
#include "game/gen3/gen3_group.h"
#include "game/gen3/world/weather_format.h"

namespace tavrel {

class Gen3BerryTrees;

/// What a running field remembers of events. One record is shared by all its parts and goes on
/// through warps.
///
/// Ids of flags and variables count by their low 16 bits.
class Gen3EventData {
public:
    static constexpr int VARS_START = 0x4000; ///< below, a variable's id is itself the value
    static constexpr int TEMP_FLAGS = 32, TEMP_VARS = 16;

    // Variables with a fixed role.
    static constexpr int VAR_OBJ_GFX_ID_0 = 16400; ///< what objects with graphics 240 and up show
    static constexpr int VAR_ISLE_STEP_COUNTER = 16442; ///< steps on Vudavaz Erezez
    static constexpr int VAR_CURRENT_SECRET_BASE = 16468;
    static constexpr int VAR_FACING = 0x800C; ///< the player's, when somebody is talked to
    static constexpr int VAR_RESULT = 0x800D;
    static constexpr int VAR_LAST_TALKED = 0x800F; ///< the local id of who was talked to

    explicit Gen3EventData(std::string_view game_id);

    const std::string& game() const { return game_; } ///< the edition's id
    Gen3Group group() const { return group_; }

    bool flag_get(int flag) const;
    void flag_set(int flag); ///< but for flag 0, which is never set
    void flag_clear(int flag);

    int var_get(int id) const;
    void var_set(int id, int value); ///< keeps 16 bits; no variable, no change

    /// Forgets what holds for one map only.
    void clear_temp();

    void increment_stat(int stat);
    int stat(int stat) const;

    /// Whether boulders can be pushed.
    int strength_flag() const;

    Gen3Random random;
    std::shared_ptr<Gen3BerryTrees> berries; ///< made with the first object events

    Gen3Weather weather = Gen3Weather::NONE;
    int weather_cycle_stage = 0;

    std::vector<std::int64_t> secret_bases; ///< the player's own first
    std::int64_t current_secret_base = 0;

    bool controls_locked = false; ///< neither input nor events of the field while it is set
    std::uint16_t script_delay = 0;

private:
    std::string game_;
    Gen3Group group_;
    std::unordered_set<std::uint16_t> flags_;
    std::unordered_map<std::uint16_t, std::uint16_t> variables_;
    std::map<int, int> stats_;
};

} // namespace tavrel
