#pragma once

#include <filesystem>
#include <span>
#include <string>

#include "game/core/bytes.h"
#include "game/core/files/folders.h"
#include "game/core/result.h"
#include "game/mods/packages/mod_origins.h"

namespace tavrel {

namespace refusals {
inline constexpr char ALREADY_INSTALLED[] = "already_installed",
                      ARCHIVE_HAS_NO_MANIFEST[] = "archive_has_no_manifest";
} // namespace refusals

class ArchiveReader;
class Gen2ModState;
class VellModOptions;

/// Puts mods that come as a zip archive into the mods folder, and takes mods out again. What it has
/// done counts once the mods are loaded anew.
class Gen2ModInstaller {
public:
    static constexpr int MAX_ENTRIES = 2048;
    static constexpr std::uint64_t MAX_BYTES = std::uint64_t{64} << 20; ///< of all files together

    /// All of it must live longer.
    Gen2ModInstaller(const Folders& folders, Gen2ModState& state, VellModOptions& options);

    struct Installed : Result {
        std::string id{}, name{}, version{};
        bool replaced = false; ///< there was one of that id
        int files = 0;
    };

    /// Everything is checked first. Whatever goes wrong, a mod that was there before stays.
    /// `expected_id`: only this mod will do. A new one from a source is switched off until the user
    /// has agreed to it.
    Installed install_zip(const std::filesystem::path& archive, bool replace = false,
                          const std::string& expected_id = {}, ModOrigin origin = {});
    Installed install_bytes(ByteView archive, bool replace = false,
                            const std::string& expected_id = {}, ModOrigin origin = {});

    struct Removed : Result {
        bool removed = false; ///< false: there was none
    };

    /// Takes away a mod, or only one of its folders, and forgets its settings unless a copy is left
    /// or could not be removed. A folder without a mod is its own name.
    Removed uninstall(const std::string& id, const std::string& folder = {});

    /// The folder of an archive that holds the mod, empty for its top.
    struct Root : Result {
        std::string prefix{};
    };
    static Root locate_root(std::span<const std::string> entries);

    const ModOrigins origins;

private:
    Installed install(const ArchiveReader& archive, bool replace, const std::string& expected_id,
                      ModOrigin origin);
    Result put(const ArchiveReader& archive, const std::string& prefix, ModOrigin origin,
               Installed& mod, bool replace);
    std::vector<std::string> places_of(const std::string& id) const;
    std::string place_for(const std::string& id) const;

    const std::filesystem::path folder_;
    Gen2ModState& state_;
    VellModOptions& options_;
};

} // namespace tavrel
