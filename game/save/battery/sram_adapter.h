#pragma once

#include <string_view>

#include "game/rom/edition_facts.h"
#include "game/save/save_data.h"

namespace tavrel {

/// The battery files of real cartridges, 32 KiB each, as readers of cartridges write them and other
/// programs take them. Importing makes a save of one; exporting writes a save into a copy of the
/// user's own file and leaves every byte that it does not know as it was.
///
/// Of the second generation's files only player and party come across, of the first generation's
/// the whole game. Nothing that is handed in is changed.
///
/// One odd record refuses no file: what can be set right is, and the rest is left out. An export
/// writes only what is other than in the file.
namespace Gen2SramAdapter {

inline constexpr int SRAM_SIZE = 32768;

/// `copy` says which of the file's two copies was sound: "primary" or "backup".
struct Imported : Result {
    Gen2SaveData save;
    Bytes raw; ///< the file, with a damaged copy restored from the other one
    std::string_view copy = "primary";
    std::vector<std::string> left_out; ///< a sentence for each thing that did not come along
};
struct Exported : Result {
    Bytes raw;
    std::string_view copy = "primary";
    std::vector<std::string> letters; ///< who holds one whose text did not come along
};

Imported import_bytes(const EditionFacts& facts, const GameData& data, int slot, ByteView file);
Exported export_bytes(const EditionFacts& facts, const GameData& data, const Gen2SaveData& save,
                      ByteView file);

// For both generations' halves.

/// Whether the file can belong to this cartridge and slot.
Result check_file(const EditionFacts& facts, const GameData& data, int slot, ByteView file);

/// Whether the save is sound, and every creature in it is one that a cartridge can name: mods'
/// species, items and moves are not.
Result check_save(const GameData& data, const Gen2SaveData& save);

} // namespace Gen2SramAdapter

} // namespace tavrel
