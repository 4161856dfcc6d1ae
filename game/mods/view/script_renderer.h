#pragma once

#include <memory>

#include "game/core/mods/mod_renderer.h"
#include "game/mods/lua/mod_object.h"
#include "game/mods/view/mod_canvas.h"

namespace tavrel {

/// A mod's renderer as the screens use it.
class ScriptRenderer : public ModRenderer {
public:
    /// `world`: what the overworld's renderer is told of; an empty handle for battles.
    ScriptRenderer(ModObject renderer, std::shared_ptr<const GameData> data, ModHandle world);

    bool uses_hardware_viewport() const override { return hardware_; }
    bool offers(std::string_view operation) const override;
    Value tell(std::string_view operation, const List& arguments) override;
    SharedPicture draw(Size size, const std::function<Picture()>& built_in) override;

private:
    const ModObject renderer_;
    const ModHandle world_;
    const std::shared_ptr<ModCanvas> canvas_ = std::make_shared<ModCanvas>();
    const bool hardware_;
};

} // namespace tavrel
