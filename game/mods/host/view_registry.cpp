/*
 * Keeps mod renderers in one table per surface and turns the chosen id into a live one. add()
 * builds a trial object to test the constructor, then stores the constructor with a label, not the
 * object. create() looks up the current choice in state_ and builds a fresh renderer from that
 * constructor. An id found in both tables is one view that covers both surfaces.
 */
#include "game/mods/host/view_registry.h"

#include "game/core/text.h"

namespace tavrel {

namespace {

// Indexed by Surface, so the rows keep the order of that enum. draw is absent because add() tests
// it first, with an error of its own.
const std::vector<std::string> OPERATIONS[] = {
    {"set_world", "set_time_of_day", "refresh", "refresh_animation"},
    {"set_battle_data", "set_view", "refresh"},
};

} // namespace

Result ModViewRegistry::add(Surface surface, const std::string& mod, const std::string& id,
                            const ModObject& constructor, const std::string& label) {
    if (id.empty() || !constructor.is_function()) {
        return Result::failure("invalid_renderer");
    }
    const ModObject trial = constructor.make("renderer");
    if (!trial) {
        return Result::failure("renderer_not_instantiable", id);
    }
    if (!trial.offers("draw")) {
        return Result::failure("renderer_not_a_display_object", id);
    }
    if (const auto missing = trial.missing(OPERATIONS[surface]); !missing.empty()) {
        return Result::failure("renderer_missing_methods", id + ": " + join_texts(missing, ", "));
    }
    // The search covers this surface alone: an id added for WORLD can be added for BATTLE too, but
    // not twice for either.
    if (id == BUILT_IN || renderers_[surface].find(id)) {
        return Result::failure("duplicate_renderer", id);
    }
    renderers_[surface].add(mod, id, {constructor, label.empty() ? id : label});
    return {};
}

void ModViewRegistry::drop_mod(const std::string& mod) {
    for (auto& surface : renderers_) {
        surface.drop_mod(mod);
    }
}

std::vector<std::string> ModViewRegistry::view_ids() const {
    std::vector<std::string> ids{BUILT_IN};
    for (const auto& surface : renderers_) {
        for (const auto& entry : surface.entries) {
            if (std::ranges::find(ids, entry.id) == ids.end()) {
                ids.push_back(entry.id);
            }
        }
    }
    return ids;
}

std::string ModViewRegistry::view_label(const std::string& id) const {
    for (const auto& surface : renderers_) {
        if (const Renderer* const renderer = surface.find(id)) {
            return renderer->label;
        }
    }
    return ModViews::view_label(id);
}

ModViews::Surfaces ModViewRegistry::view_surfaces(const std::string& id) const {
    const bool own = id == BUILT_IN;
    return {own || renderers_[WORLD].find(id), own || renderers_[BATTLE].find(id)};
}

Result ModViewRegistry::select_view(const std::string& id) {
    const Surfaces surfaces = view_surfaces(id);
    if (!surfaces.world && !surfaces.battle) {
        return Result::failure("unknown_renderer", id);
    }
    // Read before the write, since selected_view() answers from the same state_. Choosing the
    // current view again is written but sends no signal.
    const std::string before = selected_view();
    if (!state_.set_selected_view(id)) {
        return Result::failure("view_not_written", id);
    }
    if (before != id) {
        view_changed(id);
    }
    return {};
}

// BUILT_IN has no entry in the tables, so the object stays empty, offers nothing, and the answer
// is null.
std::unique_ptr<ModRenderer> ModViewRegistry::create(Surface surface) {
    const Renderer* const chosen = renderers_[surface].find(selected_view());
    const ModObject renderer = chosen ? chosen->constructor.make("renderer") : ModObject();
    return renderer.offers("draw") ? wrap_(renderer, surface) : nullptr;
}

} // namespace tavrel
