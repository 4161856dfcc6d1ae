#pragma once

#include <set>

#include "game/core/result.h"
#include "game/core/signal.h"
#include "game/input/action_map.h"
#include "game/mods/host/mod_desk.h"

namespace tavrel {

class Gen2Options;

/// Buttons of their own that mods have registered. The input binds them like the handheld's.
class ModButtons {
public:
    explicit ModButtons(const Gen2Options& options) : options_(options) {}

    struct Added : Result {
        int dropped = 0;     ///< default bindings that the game already uses
        std::string drops{}; ///< in words
    };
    /// "key", "label", "default" (a list of bindings).
    Added add(const std::string& mod, const Record& fields);
    void drop_mod(const std::string& mod) {
        rows_.drop_mod(mod);
        down_.clear();
    }

    List actions() const; ///< see ModHooks::actions()

    /// Tells whether an event presses or lets go a control; whether it does.
    bool follow(const InputEvent& event);
    void let_go(const InputEvent& event); ///< only the end of a press that was told

    /// The map in which the input has bound them. Until then nothing is held.
    void attach(const ActionMap* map) { map_ = map; }

    bool held(const std::string& mod, const std::string& key) const;
    double strength(const std::string& mod, const std::string& key) const; ///< 0 to 1

    Signal<std::string, std::string, bool> action_changed; ///< mod, key, pressed

private:
    struct Row {
        std::string key, label, name;
        Bindings bindings;
    };

    const Gen2Options& options_;
    const ActionMap* map_ = nullptr;
    ModRegistry<Row> rows_;      ///< by "mod/key"
    std::set<std::string> down_; ///< those of which a press was told, likewise
};

} // namespace tavrel
