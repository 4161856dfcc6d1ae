#pragma once

#include <initializer_list>

#include "game/core/record.h"
#include "game/data/overlay/check_ids.h"
#include "game/gen1/nodes/script_node.h"
#include "game/rom/rom_file.h"
#include "game/world/gen1/script_memory.h"

namespace tavrel {

/// The number of a prize among a place's checks.
constexpr int prize_index(int menu, int row) {
    return menu << 4 | row;
}

/// Where in the dump a node comes from.
BankedAddress site_address(const ScriptNode& node);

/// What a place of the cartridge gives, with the changes of mods. `fields` are the cartridge's own
/// values; without changes they come back as they are.

/// A node of a script, by its place in the dump and by what it gives. The first kind of which there
/// is such a check counts.
Record site_of(const Gen1World& gen1, std::initializer_list<CheckKind> kinds,
               const ScriptNode& node, const Record& fields);

/// A node that belongs to a check without giving anything: it asks or takes the price, or remembers
/// the choice. `link` is the field of the check's row that names such nodes.
Record linked_site(const Gen1World& gen1, CheckKind kind, std::string_view link,
                   const ScriptNode& node, const Record& fields);

/// What the current map shows of a check before it is taken.
Record shown_site(const Gen1World& gen1, CheckKind kind, const Record& fields);

/// Something on the current map.
enum class SiteSource { OBJECT, HIDDEN, TEXT, PRIZE };
Record site_of(const Gen1World& gen1, CheckKind kind, SiteSource source, int index,
               const Record& fields);

} // namespace tavrel
