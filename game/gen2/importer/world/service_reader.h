#pragma once

#include "game/core/result.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/rom_file.h"

/// What the world offers besides its maps, as the dump holds it. Every table is proved while it is
/// read; the first fault leaves nothing of it.
namespace tavrel::Gen2Import {

struct ServiceRead : Result {
    Value section;      ///< as the cache keeps it
    SectionBytes bytes; ///< what its rows name

    static ServiceRead refusal(std::string message) {
        return {Result::refusal(std::move(message)), {}, {}};
    }
};

using ServiceReader = ServiceRead(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

// mart_reader.cpp
ServiceReader read_marts, read_fruit_trees, read_spawns;
// phone_reader.cpp
ServiceReader read_phone;
// sound_reader.cpp
ServiceReader read_sounds;

} // namespace tavrel::Gen2Import
