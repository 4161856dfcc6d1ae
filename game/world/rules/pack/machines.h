#pragma once

#include <span>
#include <string>
#include <string_view>

namespace tavrel {

class GameData;

/// TMs and HMs, which teach moves. Machines count from 1, the TMs first.
namespace Gen2WorldTMHM {

/// By the item's number alone: items behind the last machine count too.
bool is_tm_hm(const GameData& data, int item);
bool is_hm(const GameData& data, int item);

/// 0 for what is no machine.
int number_for_item(const GameData& data, int item);
int item_for_number(const GameData& data, int number);
int move_for_item(const GameData& data, int item);

bool can_learn(const GameData& data, int species, int move);

/// Whether an HM taught one of the moves, so that it cannot be forgotten.
bool knows_hm_move(const GameData& data, std::span<const int> moves);

// What is said; the marks are those of Gen2TextStream.

std::string teach_prompt(const GameData& data, int item); ///< empty for what teaches nothing
std::string not_compatible_text(const GameData& data, std::string_view creature,
                                std::string_view move);
std::string knows_move_text(const GameData& data, std::string_view creature, std::string_view move);

} // namespace Gen2WorldTMHM
} // namespace tavrel
