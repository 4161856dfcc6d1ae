#pragma once

#include <string>
#include <vector>

#include "game/options/options.h"

namespace tavrel {

/// One row of the settings page. Most edit a field of the settings, by the number of its choice.
struct SettingEntry {
    enum class Kind {
        HELP,   ///< only its text
        CHOICE, ///< one of a list
        SWITCH, ///< choices 0 and 1 are off and on
        LEVEL,  ///< a number with a bar
        PART,   ///< a part of the page with a model of its own, named by its text
    };

    /// What a change asks for, besides being stored.
    enum class Effect { NONE, THEME, INPUT, CARTRIDGES };

    Kind kind = Kind::HELP;
    std::string text; ///< the setting's name, or the help
    std::string glyph;
    std::vector<std::string> choices;

    /// The number of the choice that the settings hold; 0 for a value that is none of them.
    int (*get)(const Gen2Options&) = nullptr;
    void (*set)(Gen2Options&, int) = nullptr;
    Effect effect = Effect::NONE;
};

struct SettingSection {
    std::string id, label, glyph;
    std::vector<SettingEntry> entries;
};

/// The whole page, from top to bottom.
const std::vector<SettingSection>& setting_sections();

/// "windowed" becomes "Windowed".
std::string capitalised(std::string_view identifier);

} // namespace tavrel
