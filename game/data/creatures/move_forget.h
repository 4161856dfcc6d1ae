#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/handheld.h"
#include "game/gen2/layout/creatures/creatures.h"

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
struct Gen2MoveForget {
    static const Gen2MoveForget& of(const GameData& data);

    static constexpr int HM_MOVES[] = {Gen2Layout::MOVE_CUT,      Gen2Layout::MOVE_FLY,
                                       Gen2Layout::MOVE_SURF,     Gen2Layout::MOVE_STRENGTH,
                                       Gen2Layout::MOVE_FLASH,    Gen2Layout::MOVE_WATERFALL,
                                       Gen2Layout::MOVE_WHIRLPOOL};

    int hm_moves;           ///< how many of them HMs teach, from the first on
    bool cursor_goes_round; ///< otherwise it stops at the ends

    // What is said, with %s for what the functions below put in.
    std::string_view ask, which, stop, did_not_learn, forgot, learned, cant_forget_hm;
    int poof_sound, learned_sound;
    bool poof_is_waited_for;

    bool is_hm_move(int move) const;

    /// One option per known move, up to the first free slot.
    static std::vector<ForgetOption> options(const GameData* data, std::span<const int> moves);

    int step_cursor(int cursor, int step, int count) const;

    std::string ask_text(std::string_view creature, std::string_view move) const;
    std::string which_text() const { return std::string(which); }
    std::string stop_text(std::string_view move) const;
    std::string did_not_learn_text(std::string_view creature, std::string_view move) const;
    std::string forgot_text(std::string_view creature, std::string_view move) const;
    std::string learned_text(std::string_view creature, std::string_view move) const;
    std::string cant_forget_hm_text() const { return std::string(cant_forget_hm); }
};

} // namespace tavrel
