#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/handheld.h"

namespace tavrel {

class GameData;

/// A move that may have to make room.
struct ForgetOption {
    int slot = 0, move = 0;
    std::string name;
    bool forgettable = true; ///< HM moves stay
};

/// The talk in which a creature with four moves is offered a fifth: its rules and its texts, with
/// their page, pause and sound marks. Screens run it.
///
/// Ask; on yes show the list under "which", on no ask whether to stop. A forgettable move gives way
/// with "forgot" and "learned", an HM move is refused and the list stays.
namespace Gen2MoveForget {

/// CUT, FLY, SURF, STRENGTH, FLASH, WATERFALL and WHIRLPOOL; the last two are no HMs in the first
/// generation.
inline constexpr int HM_MOVES[] = {15, 19, 57, 70, 148, 127, 250};
inline constexpr int GEN1_HM_MOVE_COUNT = 5;

bool is_hm_move(int move, int generation = 2);

/// One option per known move, up to the first free slot.
std::vector<ForgetOption> options(const GameData* data, std::span<const int> moves);

/// Where the cursor goes. It stops at the ends in the first generation and wraps in the second.
int step_cursor(int cursor, int step, int count, int generation);

std::string ask_text(std::string_view creature, std::string_view move, int generation = 2);
std::string which_text(int generation = 2);
std::string stop_text(std::string_view move, int generation = 2);
std::string did_not_learn_text(std::string_view creature, std::string_view move,
                               int generation = 2);

/// `ostrin`: the third first-generation edition waits for the sound.
std::string forgot_text(std::string_view creature, std::string_view move, int generation = 2,
                        bool ostrin = false);
std::string learned_text(std::string_view creature, std::string_view move, int generation = 2);
std::string cant_forget_hm_text(int generation = 2);

} // namespace Gen2MoveForget

} // namespace tavrel
