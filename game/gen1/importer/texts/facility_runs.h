#pragma once

#include <span>
#include <string_view>

#include "game/gen1/layout/facility_texts.h"

namespace tavrel::Gen1Import {

/// A run of texts and what the game calls it.
struct FacilityRun {
    std::string_view name;
    const Gen1Layout::TextSlots* texts;
};

/// The runs of "special_text", in their order; an edition may lack some.
std::span<const FacilityRun> facility_runs();

} // namespace tavrel::Gen1Import
