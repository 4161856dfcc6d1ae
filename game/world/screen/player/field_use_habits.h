#pragma once

#include <string>
#include <string_view>

namespace tavrel {

class GameData;
struct WorldStage;

/// In what the two generations differ when a move or an item is used on the map.
struct FieldUseHabits {
    static const FieldUseHabits& of(const GameData& data);

    // What is said of a move. `user` is the member, or the player where a machine lends the move.

    std::string (*used)(const WorldStage& stage, int move, const std::string& user);
    std::string (*refused)(const WorldStage& stage, int move, std::string_view reason,
                           const std::string& user);
    std::string (*moves_boulders)(const WorldStage& stage, const std::string& user);
    int teleport_frames; ///< for which its line stands before it goes on by itself

    // What is seen

    bool flash_is_read;    ///< the player has read its line before it works
    bool flash_takes_time; ///< the screen turns white and comes back
    bool cut_is_scripted;  ///< the map's script shows how a tree falls

    // Items

    int silent_rope_frames; ///< of rest before an escape by rope; 0: it is told, and read
    int told_rod_frames;    ///< for which a line says that a rod is used; 0: nothing does
};

} // namespace tavrel
