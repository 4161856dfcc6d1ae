#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/core/signal.h"

namespace tavrel {

struct FileFilter {
    std::string description;             ///< "Cartridge save"
    std::vector<std::string> extensions; ///< "sav"; none: all files
};

struct FileQuestion {
    std::string title;
    bool save = false;          ///< a place to write to instead of a file to read
    std::string suggested_name; ///< when saving
    std::vector<FileFilter> filters;
};

/// Lets the user choose a file while the program goes on.
class FileDialogs {
public:
    /// The chosen path, or nothing if the user thought better of it.
    using Answer = std::function<void(std::optional<std::filesystem::path>)>;

    virtual ~FileDialogs() = default;

    /// Opens a dialog. It answers once and never before ask() has returned; ending the connection
    /// closes it without an answer. A new question takes the place of one still open, which answers
    /// with nothing.
    ///
    /// An unconnected answer: there is no dialog here, and nothing was asked.
    [[nodiscard]] virtual Connection ask(const FileQuestion& question, Answer answer) = 0;

    /// Whether there are dialogs here, as the questions so far have shown.
    virtual std::optional<bool> available() const { return {}; }
};

} // namespace tavrel
