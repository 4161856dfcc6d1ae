#pragma once

#include <filesystem>
#include <string>

#include "game/core/files/folder_lock.h"
#include "game/core/result.h"

namespace tavrel {

/// Puts whole folders into the mods folder and takes them out. However the program ends on the way,
/// a mod is there as it was or as it is to be, and put_right() clears away what was left.
///
/// What is on its way lies in a folder of its own among the mods, which is none.
class ModFolders {
public:
    explicit ModFolders(std::filesystem::path mods);
    ~ModFolders();
    ModFolders(const ModFolders&) = delete;
    ModFolders& operator=(const ModFolders&) = delete;

    /// False while another window works there. Change nothing then.
    bool ready() const { return lock_.held(); }

    /// An empty folder where a new mod is laid down before it takes its place; no path if it cannot
    /// be made.
    std::filesystem::path make_fresh(const std::string& name);

    /// Brings it safely onto the disk and to its place, and takes away what was there.
    Result put(const std::string& name);

    /// Takes the whole mod away, or nothing of it. Links go themselves, not what they point at.
    Result take_out(const std::string& name);

    /// Names a mod so that it comes after another.
    Result move_behind(const std::string& name, const std::string& other);

    /// At the start of the program, before mods are looked for.
    static void put_right(const std::filesystem::path& mods);

private:
    std::filesystem::path place_of(const std::string& name) const;
    void clear();

    const std::filesystem::path mods_, fresh_, former_;
    const FolderLock lock_;
};

} // namespace tavrel
