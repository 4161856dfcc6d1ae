#pragma once

#include <filesystem>

#include "game/core/files/folders.h"
#include "game/core/result.h"
#include "game/options/options.h"

namespace tavrel {

/// Keeps the one settings record and its file.
class Gen2OptionsStore {
public:
    enum class File { PLAYER, TEST }; ///< scripted runs have a file of their own

    /// Reads the file. One that is missing gives the defaults, and nothing is written before the
    /// first save().
    explicit Gen2OptionsStore(const Folders& folders, File file = File::PLAYER);
    Gen2OptionsStore(const Gen2OptionsStore&) = delete;
    Gen2OptionsStore& operator=(const Gen2OptionsStore&) = delete;

    const std::filesystem::path& path() const { return path_; }

    /// Whether there is a file that could not be understood. save() keeps it beside the new one, as
    /// "options.json.unreadable", or with a number if there is one already.
    bool unreadable() const { return unreadable_; }

    /// The record that everybody shares; it stays where it is for the store's life.
    Gen2Options& current() { return current_; }

    /// Writes what has changed since the last time into the file as it stands now: another window
    /// may have changed something else. Editors call it after every change.
    Result save();

private:
    std::filesystem::path path_;
    Gen2Options current_;
    Record stored_; ///< as this window has read or written it last
    bool unreadable_ = false;
};

} // namespace tavrel
