#pragma once

#include <QImage>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "game/core/files/folders.h"
#include "game/core/result.h"

namespace tavrel {

/// The pictures that users have chosen for their cartridges, one PNG file each in their folder.
/// They outlive the cartridge's cache.
class VellCartridgeArt {
public:
    static constexpr int STORED_SIDE = 1201; ///< the longer side of a stored picture, at most
    static constexpr std::uintmax_t MAX_SOURCE_BYTES = 12 << 20;
    static constexpr std::int64_t MAX_SOURCE_PIXELS = 64 << 20;

    /// Of a JPEG, with each scan: those that come in steps have ten, and some a few more.
    static constexpr std::int64_t MAX_SCANNED_PIXELS = 12 * MAX_SOURCE_PIXELS;

    explicit VellCartridgeArt(const Folders& folders) : root_(folders.user / "cartridge_art") {}

    std::filesystem::path path_for(std::string_view game_id) const;
    bool has_custom_art(std::string_view game_id) const;

    /// A null image where there is none, or none that can be read.
    QImage texture_for(std::string_view game_id);

    /// Takes a PNG, WebP or JPEG file: checks it, shrinks it and keeps it in place of an earlier
    /// one, which a refusal leaves alone. refusal_text() words the reason.
    Result adopt(std::string_view game_id, const std::filesystem::path& source);

    /// Whether there was a picture to take away.
    bool revert(std::string_view game_id);

    static std::string refusal_text(std::string_view reason);

private:
    std::filesystem::path root_;
    std::map<std::string, QImage, std::less<>> textures_; ///< by the digest of their file
};

/// A smaller picture without the flicker and blur of taking single pixels: Lanczos resampling.
QImage shrunk(const QImage& image, QSize size);

} // namespace tavrel
