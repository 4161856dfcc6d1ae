#pragma once

#include <string_view>

#include "game/core/record.h"
#include "game/world/gen1/resolution.h"

namespace tavrel {

/// What stands on the maps of the first generation to serve the player.

/// What a text with the number of a facility does; nothing for other texts. Counters tell by
/// `text_id`, from 1, which of a map's they are.
Steps facility_steps(Gen1World& gen1, const Record& text, int text_id = 0);

/// Whether the player may come back from a facility with another bag or purse.
bool changes_belongings(int command);

step::Text facility_text(const Gen1World& gen1, std::string_view run, std::string_view name,
                         bool press = true);

Steps nurse_steps(Gen1World& gen1);

/// The man who looks after one creature.
Steps day_care_steps(Gen1World& gen1);

/// Somebody who exchanges creatures. Nothing if the cartridge has no such trade.
Steps trade_steps(Gen1World& gen1, const ScriptNode& node);

} // namespace tavrel
