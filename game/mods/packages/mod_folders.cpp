/*
 * Swaps mod folders by renaming them, with a hidden staging folder inside the mods folder. New
 * mods are laid down in its "new" part, and put() parks the replaced one in "old" until the new
 * one stands. clear() runs under the lock at construction, after changes and at destruction: it
 * returns parked mods whose place is empty, then deletes the staging folder.
 */
#include "game/mods/packages/mod_folders.h"

#include "game/core/files/files.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

constexpr const char* ON_THE_WAY = ".on-the-way"; ///< hidden folders are no mods

/// A link counts, wherever it leads.
bool is_there(const fs::path& path) {
    std::error_code error;
    return fs::exists(fs::symlink_status(path, error));
}

/// A path that nothing has taken.
fs::path vacant(fs::path path) {
    while (is_there(path)) {
        path += "_";
    }
    return path;
}

const fs::path& made(const fs::path& folder) {
    make_folder(folder);
    return folder;
}

Result move(const fs::path& from, const fs::path& to) {
    std::error_code error;
    fs::rename(from, to, error);
    return error ? Result::failure("could_not_write_mod_file", text_of_path(to)) : Result();
}

} // namespace

// The mods folder is made first because the lock is taken on it.
ModFolders::ModFolders(fs::path mods)
    : mods_(std::move(mods)),
      fresh_(mods_ / ON_THE_WAY / "new"),
      former_(mods_ / ON_THE_WAY / "old"),
      lock_(made(mods_)) {
    clear();
}

ModFolders::~ModFolders() {
    clear();
}

fs::path ModFolders::place_of(const std::string& name) const {
    return mods_ / path_of(name);
}

/// A mod that has left its place while nothing has taken it comes back.
void ModFolders::clear() {
    if (!ready() || !is_there(mods_ / ON_THE_WAY)) {
        return;
    }
    bool all_back = true;
    for (const fs::path& former : entries_of(former_)) {
        const fs::path place = mods_ / former.filename();
        // The move stands before `all_back`, so one failure does not keep the other mods from
        // coming back.
        all_back = (is_there(place) || move(former, place)) && all_back;
    }
    if (all_back) { // else it is all that is left of a mod
        std::error_code error;
        fs::remove_all(mods_ / ON_THE_WAY, error);
    }
}

fs::path ModFolders::make_fresh(const std::string& name) {
    const fs::path folder = fresh_ / path_of(name);
    std::error_code error;
    return make_folder(fresh_) && fs::create_directory(folder, error) ? folder : fs::path();
}

Result ModFolders::put(const std::string& name) {
    const fs::path fresh = fresh_ / path_of(name), former = former_ / path_of(name);
    if (!flush_folder(fresh) || !make_folder(former_)) {
        return Result::failure("could_not_write_mod_file", text_of_path(fresh));
    }
    // If the second move fails, the place is empty and clear() brings the former mod back.
    Result moved = is_there(place_of(name)) ? move(place_of(name), former) : Result();
    if (moved) {
        moved = move(fresh, place_of(name));
    }
    clear();
    return moved;
}

Result ModFolders::take_out(const std::string& name) {
    // What lies there never comes back.
    if (!make_folder(fresh_) || !move(place_of(name), vacant(fresh_ / path_of(name)))) {
        return Result::failure("could_not_remove_mod", name);
    }
    clear();
    return {};
}

Result ModFolders::move_behind(const std::string& name, const std::string& other) {
    // "a-lamp" behind "lamp" becomes "lamp (a-lamp)".
    return move(place_of(name), vacant(place_of(other + " (" + name + ")")));
}

void ModFolders::put_right(const fs::path& mods) {
    if (is_there(mods / ON_THE_WAY)) {
        const ModFolders cleared(mods);
    }
}

} // namespace tavrel
