#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/record.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Species, moves, items and abilities, as checks and steps both read them.
namespace tavrel::Gen3Import {

using Gen3Layout::LayoutProfile;

/// A name in a field of so many bytes.
std::string read_name(const RomFile& rom, int at, int size);

/// The text behind the pointer at an offset; nothing if it has no end.
std::optional<std::string> read_pointed_text(const RomFile& rom, int pointer);

/// The species index of each national number, from 1. Empty if two species share a number.
std::vector<int> species_by_number(const RomFile& rom, const LayoutProfile& layout);

/// A species without its pictures, by its index.
Record read_species(const RomFile& rom, const LayoutProfile& layout, int species);

/// Where the moves lie that a species learns by level, or -1.
int learnset_offset(const RomFile& rom, const LayoutProfile& layout, int species);

/// These moves; none if the list has no end.
List read_learnset(const RomFile& rom, const LayoutProfile& layout, int species);

/// What the index tells of a national number; nothing if a page has no end.
std::optional<Record> read_dex_entry(const RomFile& rom, const LayoutProfile& layout, int number);

/// Which types hurt which; none if a row is no such thing or the table has no end.
List read_matchups(const RomFile& rom, const LayoutProfile& layout);

} // namespace tavrel::Gen3Import
