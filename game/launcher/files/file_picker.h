#pragma once

#include <functional>
#include <memory>

#include "game/core/ports/desktop.h"
#include "game/core/ports/file_dialogs.h"
#include "game/launcher/files/browse_sheet.h"

namespace tavrel {

/// Lets the user choose a file in whatever suits the device: the system's dialog or, where there is
/// none or a pad is in use, the launcher's own browser.
class Gen2LauncherFilePicker : public FileDialogs {
public:
    /// Everything handed in must live longer.
    struct Parts {
        FileDialogs& system;
        const Desktop& desktop;

        /// Whether a pad is the device in use: the system's dialogs do not listen to those.
        std::function<bool()> pad_in_use;

        /// Puts the browser on the screen, which keeps it until it is closed.
        std::function<void(std::unique_ptr<Gen2BrowseSheet>)> show;

        /// What the browser showed last: for as long as the program runs, whatever page it lay
        /// over.
        std::filesystem::path& browsed;
    };
    explicit Gen2LauncherFilePicker(Parts parts) : parts_(std::move(parts)) {}

    Connection ask(const FileQuestion& question, Answer answer) override;

    /// What it is for the user of this machine, in words for a problem report.
    static std::string description(const FileDialogs& system, const Desktop& desktop);

    /// Every extension of the filters once.
    static std::vector<std::string> extensions(const FileQuestion& question);

    /// Whether one of the filters takes any file.
    static bool takes_all(const FileQuestion& question);

private:
    Connection browse(const FileQuestion& question, Answer answer);

    Parts parts_;
};

} // namespace tavrel
