#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/mods/mod_renderer.h"
#include "game/core/result.h"
#include "game/core/signal.h"

namespace tavrel {

/// The ways to draw the game: the program's own, and those of mods. This class itself stands in
/// where there are no mods.
class ModViews {
public:
    static constexpr const char *BUILT_IN = "gen2", *BUILT_IN_LABEL = "VKC 2D";

    virtual ~ModViews() = default;

    virtual std::vector<std::string> view_ids() const { return {BUILT_IN}; }
    virtual std::string view_label(const std::string& id) const;

    struct Surfaces {
        bool world = true, battle = true;
    };
    /// What a view draws; the program draws the rest.
    virtual Surfaces view_surfaces(const std::string& /*id*/) const { return {}; }

    virtual std::string selected_view() const { return BUILT_IN; }
    virtual Result select_view(const std::string& id);

    /// Null where the program draws by itself.
    virtual std::unique_ptr<ModRenderer> create_world_renderer() { return nullptr; }
    virtual std::unique_ptr<ModRenderer> create_battle_renderer() { return nullptr; }

    Signal<std::string> view_changed; ///< make your renderer anew
};

} // namespace tavrel
