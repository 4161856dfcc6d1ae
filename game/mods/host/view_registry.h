#pragma once

#include <array>
#include <functional>

#include "game/core/mods/mod_views.h"
#include "game/mods/host/mod_desk.h"
#include "game/mods/lua/mod_object.h"
#include "game/mods/packages/mod_state.h"

namespace tavrel {

/// The renderers that mods have registered, and the view that the user has chosen. A view may draw
/// the overworld, battles or both; where it has no renderer the program draws.
class ModViewRegistry : public ModViews {
public:
    enum Surface { WORLD, BATTLE };

    /// Makes a renderer out of what a mod's constructor gave; null if it cannot draw this game.
    using Wrap = std::function<std::unique_ptr<ModRenderer>(ModObject, Surface)>;

    ModViewRegistry(Gen2ModState& state, Wrap wrap) : state_(state), wrap_(std::move(wrap)) {}

    /// One renderer is made for a trial.
    Result add(Surface surface, const std::string& mod, const std::string& id,
               const ModObject& constructor, const std::string& label);
    void drop_mod(const std::string& mod);

    std::vector<std::string> view_ids() const override;
    std::string view_label(const std::string& id) const override;
    Surfaces view_surfaces(const std::string& id) const override;
    std::string selected_view() const override { return state_.selected_view(); }
    Result select_view(const std::string& id) override;
    std::unique_ptr<ModRenderer> create_world_renderer() override { return create(WORLD); }
    std::unique_ptr<ModRenderer> create_battle_renderer() override { return create(BATTLE); }

private:
    struct Renderer {
        ModObject constructor;
        std::string label;
    };
    std::unique_ptr<ModRenderer> create(Surface surface);

    Gen2ModState& state_;
    const Wrap wrap_;
    std::array<ModRegistry<Renderer>, 2> renderers_; ///< by Surface
};

} // namespace tavrel
