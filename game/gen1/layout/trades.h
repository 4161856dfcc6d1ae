#pragma once

#include <array>
#include <string_view>

/// Trades with people in the first generation's world.
namespace tavrel::Gen1Layout {

/// Species asked and offered (internal indexes), dialogue set, nickname. All share one first
/// trainer.
inline constexpr int TRADE_COUNT = 10;
inline constexpr int TRADE_RECORD_SIZE = 14;
inline constexpr int TRADE_NAME_LENGTH = 11;

/// Where in memory the texts look for the two species' names.
inline constexpr int TRADE_GIVE_NAME = 0xCD13;
inline constexpr int TRADE_RECEIVE_NAME = 0xCD1E;

/// Species of the third edition that evolve as they arrive.
inline constexpr std::array TRADE_EVOLUTION_DEX = {64, 75, 67, 93};

/// Whether a creature evolves as it arrives. The third edition goes by the number in the index; the
/// first two go by the name, as the cartridge spells it.
bool trade_evolves(std::string_view id, int dex, std::string_view name);

} // namespace tavrel::Gen1Layout
