#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/core/mods/mod_renderer.h"
#include "game/mods/lua/mod_object.h"
#include "game/mods/view/mod_canvas.h"

namespace tavrel {

/// A mod's renderer as the screens use it.
class ScriptRenderer : public ModRenderer {
public:
    /// What a renderer is handed at first, by operation, such as "set_world".
    using Handles = std::vector<std::pair<std::string, ModHandle>>;

    ScriptRenderer(ModObject renderer, std::shared_ptr<const GameData> data,
                   std::weak_ptr<WorldStage> stage, Handles handles);

    /// False if it answered set_battle_data() with false: it cannot draw this game.
    bool is_ready() const { return ready_; }

    bool uses_hardware_viewport() const override { return hardware_; }
    bool offers(std::string_view operation) const override;
    Value tell(std::string_view operation, const List& arguments) override;
    SharedPicture draw(Size size, const OwnPicture& built_in) override;

private:
    const ModObject renderer_;
    const Handles handles_;
    const std::shared_ptr<ModCanvas> canvas_ = std::make_shared<ModCanvas>();
    const bool hardware_;
    bool ready_ = true;
};

} // namespace tavrel
