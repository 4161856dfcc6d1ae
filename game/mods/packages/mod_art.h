#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "game/core/files/folders.h"
#include "game/core/ports/images.h"
#include "game/mods/packages/mod_manifest.h"

namespace tavrel {

/// Icons of mods: those that came with them, and copies of those that sources show.
class VellModArt {
public:
    static constexpr std::size_t MAX_ICON_BYTES = 1048576;
    static constexpr int MAX_ICON_SIDE = 512;

    VellModArt(const Folders& folders, const Images& images)
        : cache_(folders.user / "mod_icon_cache"), images_(images) {}

    /// Empty if there is none. A name in the manifest counts alone.
    static std::filesystem::path icon_path(const VellModManifest& mod);
    static std::filesystem::path thumbnail_path(const VellModManifest& mod);

    // Null for what is no icon.

    SharedPicture icon_texture(const std::filesystem::path& file);
    SharedPicture icon_texture_from_bytes(ByteView bytes) const;

    /// The copy of an icon from the net.
    SharedPicture cached_icon(const std::string& address);
    bool cache_icon(const std::string& address, ByteView bytes) const;
    bool wants_fetch(const std::string& address) const; ///< there is no copy yet

private:
    std::filesystem::path cache_path(const std::string& address) const;

    const std::filesystem::path cache_;
    const Images& images_;
    std::map<std::string, SharedPicture> decoded_; ///< by digest: equal files share one picture
};

} // namespace tavrel
