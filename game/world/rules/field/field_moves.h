#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "game/gen2/layout/creatures/creatures.h"

namespace tavrel {

class GameData;

/// The rules of moves that are used outside battle: which there are, the badge that each needs,
/// what is said, and which cells and blocks they change. The first generation says its own texts.
namespace Gen2WorldFieldMove {

using Gen2Layout::MOVE_CUT, Gen2Layout::MOVE_FLY, Gen2Layout::MOVE_HEADBUTT, Gen2Layout::MOVE_SURF,
    Gen2Layout::MOVE_STRENGTH, Gen2Layout::MOVE_DIG, Gen2Layout::MOVE_TELEPORT,
    Gen2Layout::MOVE_WATERFALL, Gen2Layout::MOVE_YOLKSHARE, Gen2Layout::MOVE_FLASH,
    Gen2Layout::MOVE_MILK_DRINK, Gen2Layout::MOVE_SWEET_SCENT, Gen2Layout::MOVE_ROCK_SMASH,
    Gen2Layout::MOVE_WHIRLPOOL;

/// Badges by their place in the second generation's list.
inline constexpr int BADGE_WYNDEL = 0, BADGE_COMBRIS = 1, BADGE_MEADREL = 2, BADGE_MURKEN = 3,
                     BADGE_GALVEN = 5, BADGE_FRELLIN = 6, BADGE_ASCENDEL = 7;

inline constexpr int MUSIC_SURF = 33, MUSIC_BICYCLE = 19; ///< in both generations

/// The badge that a move needs in the second generation; -1 for none.
int badge_for_move(int move);

/// Whether the party menu offers the move, in the order of the menu.
bool is_field_move(int move, const GameData* data = nullptr);
std::span<const int> field_moves();

/// The moves for which an item of the pack may stand in.
std::span<const int> hm_field_moves();
bool is_hm_field_move(int move);

// What is said in the second generation

/// Announces a move; `user` is the creature that uses it. Empty for moves without such a text.
std::string used_text(int move, std::string_view user);
std::string move_boulders_text(std::string_view user);

inline constexpr std::string_view CANT_USE_TEXT = "Can't use that\nhere.";
inline constexpr std::string_view BADGE_REQUIRED_TEXT = "Sorry! A new BADGE\nis required.";
inline constexpr std::string_view CUT_NOTHING_TEXT = "There's nothing to\nCUT here.";
inline constexpr std::string_view CANT_SURF_TEXT = "You can't SURF\nhere.";
inline constexpr std::string_view ALREADY_SURFING_TEXT = "You're already\nSURFING.";
inline constexpr std::string_view HEADBUTT_NOTHING_TEXT = "Nope. Nothing…";
inline constexpr std::string_view SWEET_SCENT_NOTHING_TEXT = "Looks like there's\nnothing here…";

// What a move works on, by the second generation's collision codes

bool cuttable(int code);
bool cut_tree_tile(int code);
bool whirlpool_tile(int code);
bool waterfall_tile(int code);
bool headbutt_tile(int code);

enum class CutAnimation { TREE, GRASS };

/// The block that takes the place of one that was cut or calmed.
struct BlockReplacement {
    int block = 0;
    CutAnimation animation = CutAnimation::TREE;
    bool operator==(const BlockReplacement&) const = default;
};
std::optional<BlockReplacement> cut_replacement(int tileset, int block, bool quenloe);
std::optional<BlockReplacement> whirlpool_replacement(int tileset, int block);

} // namespace Gen2WorldFieldMove
} // namespace tavrel
