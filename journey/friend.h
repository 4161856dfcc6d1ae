#pragma once

#include <optional>
#include <string_view>

#include "game/core/result.h"
#include "game/data/records/gen2_save_mon.h"

namespace tavrel {

class GameData;
class Gen2Rules;
class Gen2SaveStore;
struct TestServices;

inline constexpr int YOUNG = 4; ///< a level

/// A creature of the species with that name, if there is one.
std::optional<Gen2SaveMon> young(const GameData& data, const Gen2Rules& rules,
                                 std::string_view species, int level = YOUNG);

/// Lays another game beside the one in slot 0. Its player, MIRA, has a creature of that species and
/// sits at the other end of the cable.
Result add_friend(Gen2SaveStore& store, TestServices& services, const GameData& data,
                  std::string_view species);

} // namespace tavrel
