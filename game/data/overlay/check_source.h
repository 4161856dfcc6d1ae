#pragma once

#include <cstdint>
#include <string_view>

#include "game/core/record.h"
#include "game/data/overlay/check_ids.h"
#include "game/rom/rom_file.h"

namespace tavrel {

/// Tells whoever gives something what mods have made of it. The catalogue of the world implements
/// it, which knows far more.
class CheckSource {
public:
    virtual ~CheckSource() = default;

    /// The check that a command belongs to without giving anything: one that shows a gift's
    /// picture, or asks its price. Null if there is none in that role.
    virtual SharedRecord linked(CheckRole role, int bank, int address) const = 0;

    /// First generation: of the rows at one place of the dump the one with these values, since
    /// several scripts may share a routine. Null if there is none.
    virtual SharedRecord gen1_site(CheckKind kind, BankedAddress at,
                                   const Record& values) const = 0;

    /// The same for a place that one of the row's fields names, such as "ask_address".
    virtual SharedRecord gen1_linked(CheckKind kind, std::string_view field, BankedAddress at,
                                     const Record& values) const = 0;

    /// The same for whatever on a map shows a check's values before it is taken.
    virtual SharedRecord gen1_shown(CheckKind kind, int map, const Record& values) const = 0;
};

} // namespace tavrel
