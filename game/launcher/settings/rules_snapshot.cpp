/*
 * Words a rule set for the settings page, from its mode and from the state of its single quirks.
 */
#include "game/launcher/settings/rules_snapshot.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/launcher/settings/setting_rows.h"

namespace tavrel {

namespace {

std::string description(std::string_view mode) {
    if (mode == Gen2Rules::MODE_CURRENT) {
        return "what this port ships";
    }
    if (mode == Gen2Rules::MODE_VANILLA) {
        return "every one of them reproduced, cartridge for cartridge";
    }
    // Any mode besides the three named ones is worded as the user's own mix.
    return mode == Gen2Rules::MODE_QOL ? "every one of them corrected" : "your own picks";
}

} // namespace

RulesSnapshot rules_snapshot(const Gen2Rules& rules) {
    const std::string_view mode = rules.mode_of();
    // Each flag is asked for its state instead of deriving the number from the mode, so a quirk
    // set apart changes the count.
    const auto on = std::ranges::count_if(Gen2Rules::FLAGS, [&](const Gen2Rules::Flag& flag) {
        return rules.reproduces(flag.quirk);
    });
    return {format_text("%s: %s. %d of %d bugs reproduced.", capitalised(mode).c_str(),
                        description(mode).c_str(), static_cast<int>(on), Gen2Rules::FLAG_COUNT),
            "Back to " + capitalised(rules.mode())};
}

} // namespace tavrel
