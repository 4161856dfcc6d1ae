#pragma once

#include <string>

#include "game/options/rules.h"

namespace tavrel {

/// A rule set as the settings page words it.
struct RulesSnapshot {
    /// The mode that the quirks amount to, whatever was chosen, and how many are reproduced.
    std::string summary;

    /// "Back to Current": what was chosen, without the quirks set apart.
    std::string back;
};

RulesSnapshot rules_snapshot(const Gen2Rules& rules);

} // namespace tavrel
