/*
 * Finds the pictures that come with a mod and keeps copies of icons from the net. Paths are looked
 * up in the mod's folder, by the manifest's name or else by usual names. Files pass through
 * icon_texture, which decodes equal contents once; cached_icon takes the same way from an address
 * to its copy on disk. A caller asks wants_fetch, downloads by itself and hands the bytes to
 * cache_icon.
 */
#include "game/mods/packages/mod_art.h"

#include <span>

#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/mods/packages/mod_index.h"

namespace tavrel {

namespace {

// In order of preference: with both icon.png and icon.webp there, the first is taken.
constexpr const char* ICON_NAMES[] = {"icon.png", "icon.webp", "icon.jpg", "icon.jpeg"};
constexpr const char* THUMBNAIL_NAMES[] = {"thumbnail.webp", "thumb.webp", "thumbnail.png",
                                           "thumb.png", "thumbnail.jpg"};

std::filesystem::path locate(const VellModManifest& mod, const std::string& declared,
                             std::span<const char* const> names) {
    std::error_code error;
    const auto file = [&](const std::string& name) {
        const std::filesystem::path path = mod.directory / path_of(name);
        return std::filesystem::is_regular_file(path, error) ? path : std::filesystem::path();
    };
    if (!declared.empty()) {
        return file(declared);
    }
    for (const char* const name : names) {
        if (const std::filesystem::path path = file(name); !path.empty()) {
            return path;
        }
    }
    return {};
}

} // namespace

std::filesystem::path VellModArt::icon_path(const VellModManifest& mod) {
    return locate(mod, mod.icon, ICON_NAMES);
}

std::filesystem::path VellModArt::thumbnail_path(const VellModManifest& mod) {
    return locate(mod, mod.thumbnail, THUMBNAIL_NAMES);
}

SharedPicture VellModArt::icon_texture_from_bytes(ByteView bytes) const {
    if (bytes.empty() || bytes.size() > MAX_ICON_BYTES) {
        return nullptr;
    }
    auto picture = images_.decode(bytes, MAX_ICON_SIDE);
    return picture ? share(*std::move(picture)) : nullptr;
}

SharedPicture VellModArt::icon_texture(const std::filesystem::path& file) {
    const auto bytes = file.empty() ? std::nullopt : read_file(file, MAX_ICON_BYTES);
    if (!bytes) {
        return nullptr;
    }
    const std::string digest = sha256_of(*bytes);
    const auto known = decoded_.find(digest);
    // A failed decode is stored as null too, so the same broken bytes are not decoded again.
    return known != decoded_.end() ? known->second
                                   : decoded_[digest] = icon_texture_from_bytes(*bytes);
}

std::filesystem::path VellModArt::cache_path(const std::string& address) const {
    const auto* const bytes = reinterpret_cast<const std::uint8_t*>(address.data());
    // Hashing turns an address of any length, with slashes and the like, into a file name of at
    // most 32 characters.
    return cache_ / sha256_of({bytes, address.size()}).substr(0, 32);
}

SharedPicture VellModArt::cached_icon(const std::string& address) {
    return address.empty() ? nullptr : icon_texture(cache_path(address));
}

bool VellModArt::cache_icon(const std::string& address, ByteView bytes) const {
    // The size is checked first, so an icon that is too large creates neither folder nor file.
    return bytes.size() <= MAX_ICON_BYTES && make_folder(cache_) &&
           write_file(cache_path(address), bytes).ok;
}

bool VellModArt::wants_fetch(const std::string& address) const {
    std::error_code error;
    // Only presence counts: a copy that does not decode is still not fetched again.
    return VellModIndex::is_downloadable(address) &&
           !std::filesystem::exists(cache_path(address), error);
}

} // namespace tavrel
