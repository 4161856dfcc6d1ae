#pragma once

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen2Import {

/// Finds the menus that map scripts open.
///
///     MenuCollector menus(rom);
///     menus.search(script, bank);
///     job.write_json(RomCache::WORLD_MENUS, menus.section(), ...);
///
/// A script does not say what its menu looks like, only where it lies and, a command later, which
/// of the two kinds it is; so every script is searched before any menu is read. Nothing fails: a
/// menu that cannot be read says so in its "decode_error", and one that the dump lacks is left out.
class MenuCollector {
public:
    explicit MenuCollector(RomFile rom);

    /// Searches the straight run of a script's commands.
    void search(ByteView script, int bank);

    /// The menus by pointer_key(), in the order in which they were first met.
    Record section() const;

private:
    const RomFile rom_;
    const bool third_; ///< numbers its script commands otherwise
    Record met_;       ///< bank, address and "uses" of each
};

} // namespace tavrel::Gen2Import
