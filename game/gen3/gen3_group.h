#pragma once

#include <string_view>

#include "game/rom/rom_registry.h"

namespace tavrel {

/// The third generation's editions by the cartridge that they are variants of. Whoever has rules
/// that differ makes this once from the edition's id and asks it from then on.
enum class Gen3Group {
    FP,     ///< Falvik and Pellisk
    HAWE,   ///< Hadrune and Wenthal
    THESSOL ///< a later version of FP: what is said of Tolquay holds for both
};

/// FP for an id of another generation.
constexpr Gen3Group gen3_group(std::string_view id) {
    return id == RomRegistry::THESSOL                                 ? Gen3Group::THESSOL
           : id == RomRegistry::HADRUNE || id == RomRegistry::WENTHAL ? Gen3Group::HAWE
                                                                      : Gen3Group::FP;
}

/// Whether the edition plays in Tolquay: all but Hadrune and Wenthal do.
constexpr bool is_tolquay(Gen3Group group) {
    return group != Gen3Group::HAWE;
}

} // namespace tavrel
