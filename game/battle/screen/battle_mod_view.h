#pragma once

#include <memory>

#include "game/battle/screen/battle_core.h"
#include "game/battle/screen/show/battle_picture.h"
#include "game/core/mods/mod_renderer.h"
#include "game/core/signal.h"

namespace tavrel {

struct InputEvent;

/// Draws a battle: the program itself, or a mod whose view the user has chosen. A mod gets one
/// record of everything that is seen.
class BattleModView {
public:
    /// All that is handed in must live longer.
    BattleModView(BattleCore& core, Gen2BattlePicture& built_in);

    void show(const BattleView& view, ScreenHost& host);
    bool handle_input(const InputEvent& event); ///< whether the mod took it

private:
    void renew();
    void tell(const char* operation, List arguments);
    Record record_of(const BattleView& view) const;

    BattleCore& core_;
    Gen2BattlePicture& built_in_;
    std::unique_ptr<ModRenderer> renderer_; ///< null: the program draws
    Connection changed_;
    bool outdated_ = false; ///< another view was chosen, perhaps by the renderer while it works
    Record told_;           ///< what it knows, by operation
    SharedPicture picture_;
};

} // namespace tavrel
