#pragma once

#include <string_view>

#include "game/core/files/folders.h"
#include "game/core/result.h"
#include "game/rom/edition_facts.h"

namespace tavrel {

/// Reads all files of facts anew. An edition that has been imported stays playable, from the dump
/// that it was imported from, also if its file is gone by now, broken, or names another dump.
void renew_facts(EditionFacts& facts, const Folders& folders);

/// The facts that a program starts with.
EditionFacts read_facts(const Folders& folders);

/// Removes all that an edition was ever imported from. An elder dump left behind would be what it
/// is played from at the next start.
Result remove_imported(std::string_view id, const Folders& folders);

} // namespace tavrel
