#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/battle/screen/menus/battle_order.h"
#include "game/input/button.h"

namespace tavrel {

class GameData;

/// Somebody shows how to catch: in the cartridge's own rhythm buttons are pressed in the player's
/// place, and the pack is the teacher's.
class CatchingLesson {
public:
    CatchingLesson(const GameData& data, std::string_view tutor);

    std::string teacher_name;
    std::vector<BattleHost::BagRow> bag;
    int ball = 0; ///< thrown whatever is chosen

    /// What waits for a button.
    enum class Scene : std::uint8_t { NONE, TEXT, MENU, PACK };

    /// One frame of the handheld; the button that is pressed in it.
    Button advance_frame(Scene scene);

    /// The player's buttons do nothing.
    bool holds_pad(Scene scene) const;

private:
    struct Press {
        Scene scene;
        int frame; ///< counted from 1 when the scene begins
        Button button;
    };
    int last_frame(Scene scene) const; ///< of what is pressed; 0 for nothing

    std::vector<Press> presses_;
    Scene scene_ = Scene::NONE;
    int frame_ = 0;
};

} // namespace tavrel
