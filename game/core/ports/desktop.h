#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "game/core/screen_frame.h"

namespace tavrel {

/// The machine, as a problem report names it. What is not known is empty.
struct MachineFacts {
    std::string toolkit;      ///< name and version of what draws the windows
    std::string system;       ///< "Debian GNU/Linux 12"
    std::string architecture; ///< "x86_64"
    std::string locale;       ///< "en_GB"
    std::string renderer;     ///< how pictures are drawn: "opengl", "software"
    std::string adapter;      ///< the video adapter
};

/// The screen on which the program's window lies.
struct DisplayFacts {
    Size size;        ///< in its own pixels
    RectF safe_area;  ///< the part that no notch or system bar covers, in pixels
    double scale = 1; ///< its pixels per unit of the interface
    double dots_per_inch = 96;
    int screens = 1; ///< how many there are
};

/// What the system around the window offers.
class Desktop {
public:
    virtual ~Desktop() = default;

    virtual MachineFacts machine() const = 0;
    virtual DisplayFacts display() const = 0;
    virtual bool has_mouse() const = 0;

    virtual std::string clipboard() const = 0;
    virtual void set_clipboard(const std::string& text) = 0;

    /// Hands a web address or a folder to the system's own program for it; false if it refuses.
    /// Anything but an http or https address and an existing folder is refused here.
    virtual bool open_address(const std::string& address) = 0;
    virtual bool open_folder(const std::filesystem::path& folder) = 0;

    /// Opens the folder of a file and, where the system can, points to the file in it.
    virtual void show_file(const std::filesystem::path& file) { open_folder(file.parent_path()); }

    /// The user's folder for downloads, if there is one.
    virtual std::optional<std::filesystem::path> downloads_folder() const = 0;
};

} // namespace tavrel
