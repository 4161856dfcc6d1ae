#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

class ModEvents;
class ModMenus;
class ModSettings;
class ModViews;

/// One installed mod, as lists and reports show it.
struct ModStatus {
    std::string id;
    std::string version;
    int api_version = 0;
    bool enabled = false;
};

/// Why a mod did not load: one of ModHooks::failures().
struct ModRefusal {
    explicit ModRefusal(const Record& refusal);

    std::string mod; ///< its folder, or else its id
    std::string reason;
    std::string detail;
};

/// What the program asks of its mods. The mod host implements it; this class itself stands in where
/// there are none, and answers so.
class ModHooks {
public:
    virtual ~ModHooks() = default;

    /// The edition that mods are loaded for; empty for none in particular.
    virtual std::string target_game() const { return {}; }
    virtual void set_target_game(const std::string&) {}

    /// Takes another edition without loading anew; false if other mods would load for it, or if one
    /// has looked at the edition while it was loaded.
    virtual bool retarget_if_same_mod_set(const std::string&) { return true; }

    /// Looks through the mods folder; loads nothing.
    virtual std::vector<ModStatus> discover() { return {}; }

    /// Loads what discover() found, is enabled and supports the target; the loaded ids in order.
    virtual std::vector<std::string> load_discovered() { return {}; }

    /// Drops every mod with all that it brought.
    virtual void reset() {}

    /// What the last discover() found.
    virtual std::vector<ModStatus> manifests() const { return {}; }

    /// What was refused since then: "directory" or "id", "reason", "detail".
    virtual List failures() const { return {}; }

    /// The controls of loaded mods: "id", "key", "label", "name" (the input action), "default" (its
    /// bindings).
    virtual List actions() const { return {}; }

    // What mods bring, by topic; each has a header in game/core/mods.

    virtual ModMenus& menus();
    virtual ModSettings& settings();
    virtual ModEvents& events();
    virtual ModViews& views();

    /// What a room above core has to ask stands there, in a class whose functions answer as if
    /// there were no mods: `mods.of<WorldMods>().show_map()`.
    template <typename Questions>
    Questions& of() {
        static Questions NONE;
        auto* const answers = dynamic_cast<Questions*>(this);
        return answers ? *answers : NONE;
    }

    /// Notes that something a mod asked for cannot be.
    virtual void refuse(const std::string& /*mod*/, const std::string& /*reason*/,
                        const std::string& /*detail*/) {}
};

} // namespace tavrel
