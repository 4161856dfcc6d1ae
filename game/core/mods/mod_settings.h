#pragma once

#include <string>
#include <vector>

#include "game/core/result.h"

namespace tavrel {

/// The settings that mods let the player change, in the START menu and in the launcher. This class
/// itself stands in where there are no mods.
///
/// A refused change has a reason that VellModRefusal puts into words.
class ModSettings {
public:
    virtual ~ModSettings() = default;

    enum class Kind {
        LADDER, ///< one of a few values
        NUMBER, ///< within a range
        BUTTON, ///< does something when pressed, and keeps nothing
    };
    struct Setting {
        std::string key, label;
        Kind kind = Kind::LADDER;

        std::vector<std::string> labels; ///< LADDER: one for each value
        int index = 0;                   ///< LADDER: of the value that holds
        int number = 0;                  ///< NUMBER: that holds
        int minimum = 0, maximum = 0, step = 1;
        std::string press_label; ///< BUTTON

        /// What holds, as the player reads it.
        std::string shown() const;
    };

    /// Mods that have any settings.
    virtual std::vector<std::string> option_mod_ids() const { return {}; }
    virtual std::vector<Setting> options(const std::string& /*mod*/) const { return {}; }

    /// Mods sort their settings into categories, three levels deep at most.
    struct Entry {
        std::string label;
        std::string mod; ///< whose settings it opens; empty: a category
    };
    virtual std::vector<Entry> option_menu(const std::vector<std::string>& /*path*/) const {
        return {};
    }

    virtual Result set_option_index(const std::string& mod, const std::string& key, int index);
    virtual Result set_option(const std::string& mod, const std::string& key, const Value& value);

    /// One step up or down; the values of a ladder go round.
    virtual Result adjust_option(const std::string& mod, const std::string& key, int direction);
    virtual Result press_option(const std::string& mod, const std::string& key);
};

} // namespace tavrel
