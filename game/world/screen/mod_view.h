#pragma once

#include <memory>
#include <vector>

#include "game/core/mods/mod_renderer.h"

namespace tavrel {

class ScreenHost;
struct InputEvent;
struct WorldLook;
struct WorldScene;
struct WorldStage;

/// A mod draws the overworld, if the user has chosen its view.
struct ModView {
    std::unique_ptr<ModRenderer> renderer; ///< null: the program draws

    /// At the window's own pixels; zoom and places between pixels mean nothing then.
    bool native() const { return renderer && !renderer->uses_hardware_viewport(); }

    Record told; ///< what it knows, by operation

    /// How far beyond the picture it draws those whom it is told of.
    int reach_pixels = 0;
};

/// Takes the chosen view, at first and whenever another is chosen.
void renew_world_renderer(WorldStage& stage);

/// The tiles that move by themselves have moved.
void tell_of_moved_tiles(ModView& view);

/// The mod's picture of the map.
std::vector<Layer> draw_by_mod(WorldStage& stage, const ScreenHost& host, const WorldScene& scene,
                               const WorldLook& look);

/// An event that nobody else wanted; whether the mod did.
bool mod_takes_input(ModView& view, const InputEvent& event);

/// Chooses the view after this one.
void cycle_view(WorldStage& stage);

} // namespace tavrel
