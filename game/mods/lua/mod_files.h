#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "game/core/files/archive.h"
#include "game/core/result.h"
#include "game/mods/packages/mod_manifest.h"

namespace tavrel {

/// The files that a mod came with, for reading: its folder, or the pack in it.
class ModFiles {
public:
    static constexpr std::uint64_t MAX_BYTES = 16 << 20; ///< of one file

    /// Opens the pack, if there is one: "missing_mod_pack", "mod_pack_unreadable".
    Result open(const VellModManifest& mod);

    /// Nothing for a path that is not there or leads out of the mod, also by way of a link.
    std::optional<Bytes> read(const std::string& path) const;

private:
    std::filesystem::path folder_;
    std::optional<ArchiveReader> pack_;
};

} // namespace tavrel
