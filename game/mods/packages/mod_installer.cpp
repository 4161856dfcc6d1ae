/*
 * Installs mods from zip archives and removes them together with their settings. install_zip() and
 * install_bytes() open the archive and hand it to install(), which finds the mod's root and checks
 * its manifest before anything is written. put() then unpacks into a staging folder of ModFolders,
 * switches the mod off if its code still needs consent, and moves it into place. places_of() and
 * place_for() connect an id with folders, whose names may differ from it; uninstall() relies on
 * the former. Changes to the mods folder are made while ModFolders holds its lock.
 */
#include "game/mods/packages/mod_installer.h"

#include <algorithm>
#include <set>

#include "game/core/files/archive.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/mods/packages/mod_folders.h"
#include "game/mods/packages/mod_manifest.h"
#include "game/mods/packages/mod_options.h"
#include "game/mods/packages/mod_state.h"

namespace tavrel {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view SIDECAR = "__MACOSX"; ///< some systems add it to their archives
constexpr std::uint64_t MAX_MANIFEST_BYTES = 1 << 20;

std::string joined(const std::string& prefix, std::string_view name) {
    return prefix.empty() ? std::string(name) : prefix + "/" + std::string(name);
}

bool belongs_to_mod(const std::string& entry, const std::string& prefix) {
    // The slash after the prefix matters: with the prefix "lamp", "lamp-old/a" is not part of the
    // mod.
    return entry != SIDECAR && !entry.starts_with(std::string(SIDECAR) + "/") &&
           (prefix.empty() || entry.starts_with(prefix + "/"));
}

/// The place of an entry below the mod's folder; empty if it would lie elsewhere.
std::string safe_path(const std::string& entry, const std::string& prefix) {
    // The cut relies on belongs_to_mod() having accepted the entry. With the prefix "lamp",
    // "lamp/code/a" becomes "code/a".
    const std::string path = prefix.empty() ? entry : entry.substr(prefix.size() + 1);
    const std::vector<std::string> parts = split_text(path, '/');
    const bool stays = is_inner_path(path) && std::ranges::find(parts, ".") == parts.end();
    return stays ? path : std::string();
}

Result check_start(const fs::path& archive) {
    const std::string name = text_of_path(archive);
    std::error_code error;
    if (!fs::is_regular_file(archive, error)) {
        return Result::failure("archive_not_found", name);
    }
    std::FILE* const file = std::fopen(archive.c_str(), "rb");
    char magic[2] = {};
    // Zip files start with the letters PK. A file that cannot be opened or has fewer than two
    // bytes is refused here as well.
    const bool zip =
        file && std::fread(magic, 1, 2, file) == 2 && magic[0] == 'P' && magic[1] == 'K';
    if (file) {
        std::fclose(file);
    }
    return zip ? Result() : Result::failure("not_a_zip", name);
}

/// Unpacks the mod's files, as many as their number and size allow.
Result unpack(const ArchiveReader& archive, const std::string& prefix, const fs::path& folder,
              int& files) {
    // The budget covers the whole mod, not a single file. With a limit of 100, a first file of 60
    // leaves 40, and one of 50 is then refused as too large.
    std::uint64_t left = Gen2ModInstaller::MAX_BYTES;
    for (const ArchiveReader::Entry& entry : archive.entries()) {
        // Folder entries are skipped because folders are made for the files in them; an empty
        // folder in the archive is therefore not created.
        if (entry.name.ends_with('/') || !belongs_to_mod(entry.name, prefix)) {
            continue;
        }
        const std::string path = safe_path(entry.name, prefix);
        if (path.empty()) {
            return Result::failure("unsafe_archive_entry", entry.name);
        }
        const std::optional<Bytes> bytes = archive.read(entry.name, left);
        if (!bytes) {
            // A failed read has two causes: the entry claims more than what is left of the budget,
            // or its data is damaged.
            return entry.size > left
                       ? Result::failure("archive_too_large", std::to_string(entry.size))
                       : Result::failure("archive_unreadable", entry.name);
        }
        left -= bytes->size();
        const fs::path target = folder / path_of(path);
        if (!make_folder(target.parent_path())) {
            return Result::failure("could_not_create_mod_directory",
                                   text_of_path(target.parent_path()));
        }
        // Flushing can wait because ModFolders::put() flushes the whole folder before moving it
        // into place.
        if (!write_file(target, *bytes, Flush::LATER)) {
            return Result::failure("could_not_write_mod_file", text_of_path(target));
        }
        ++files;
    }
    return files > 0 ? Result() : Result::failure("archive_is_empty");
}

} // namespace

Gen2ModInstaller::Gen2ModInstaller(const Folders& folders, Gen2ModState& state,
                                   VellModOptions& options)
    : origins(folders), folder_(folders.user / "mods"), state_(state), options_(options) {}

Gen2ModInstaller::Root Gen2ModInstaller::locate_root(std::span<const std::string> entries) {
    const std::string manifest = VellModManifest::FILENAME;
    // A manifest at the top settles it: the prefix stays empty, and manifests in subfolders are
    // not looked at.
    if (std::ranges::find(entries, manifest) != entries.end()) {
        return {};
    }
    std::vector<std::string> roots;
    std::set<std::string> others;
    for (const std::string& entry : entries) {
        const std::vector<std::string> parts = split_text(entry, '/');
        // Only a manifest exactly one folder down marks a root; "a/b/" followed by its name has
        // three parts and does not count.
        if (parts.size() == 2 && parts[1] == manifest && !parts[0].empty() &&
            std::ranges::find(roots, parts[0]) == roots.end()) {
            roots.push_back(parts[0]);
        }
        // The names of other JSON files near the top go into the refusal, sorted and without
        // repeats, so a misnamed manifest shows up there.
        if (parts.size() <= 2 && entry.ends_with(".json")) {
            others.insert(parts.back());
        }
    }
    if (roots.size() == 1) {
        return {{}, roots[0]};
    }
    return roots.empty()
               ? Root{Result::failure(refusals::ARCHIVE_HAS_NO_MANIFEST,
                                      join_texts(std::vector(others.begin(), others.end()), ", "))}
               : Root{Result::failure("archive_holds_more_than_one_folder",
                                      join_texts(roots, ", "))};
}

Gen2ModInstaller::Installed Gen2ModInstaller::install_zip(const fs::path& path, bool replace,
                                                          const std::string& expected_id,
                                                          ModOrigin origin) {
    if (const Result start = check_start(path); !start) {
        return {start};
    }
    const auto archive = ArchiveReader::open(path);
    return archive ? install(*archive, replace, expected_id, std::move(origin))
                   : Installed{Result::failure("archive_unreadable", text_of_path(path))};
}

Gen2ModInstaller::Installed Gen2ModInstaller::install_bytes(ByteView download, bool replace,
                                                            const std::string& expected_id,
                                                            ModOrigin origin) {
    const auto archive = ArchiveReader::open(download);
    return archive ? install(*archive, replace, expected_id, std::move(origin))
                   : Installed{Result::failure("archive_unreadable")};
}

Gen2ModInstaller::Installed Gen2ModInstaller::install(const ArchiveReader& archive, bool replace,
                                                      const std::string& expected_id,
                                                      ModOrigin origin) {
    if (archive.entries().size() > MAX_ENTRIES) {
        return {
            Result::failure("archive_too_many_entries", std::to_string(archive.entries().size()))};
    }
    std::vector<std::string> names;
    for (const ArchiveReader::Entry& entry : archive.entries()) {
        names.push_back(entry.name);
    }
    const Root root = locate_root(names);
    if (!root) {
        return {root};
    }
    const std::string entry = joined(root.prefix, VellModManifest::FILENAME);
    // The manifest has its own, smaller limit and is read before any file is unpacked.
    const std::optional<Bytes> text = archive.read(entry, MAX_MANIFEST_BYTES);
    const std::optional<Value> file = text ? parse_json(text_of_bytes(*text)) : std::nullopt;
    if (!file || !file->is_object()) {
        return {Result::failure("invalid_manifest", entry)};
    }
    const auto reading = VellModManifest::from_dictionary(file->get_object(), folder_);
    if (!reading) {
        return {reading};
    }
    const VellModManifest& mod = *reading.manifest;
    // An empty `expected_id` accepts whatever mod the archive holds.
    if (!expected_id.empty() && mod.id != expected_id) {
        return {Result::failure("unexpected_mod_id", mod.id + ", expected " + expected_id)};
    }
    Installed installed{{}, mod.id, mod.name, mod.version};
    // put() fills in `files` and `replaced`. If it fails, only the failure is returned, without
    // the mod's details.
    const Result put = this->put(archive, root.prefix, std::move(origin), installed, replace);
    return put ? installed : Installed{put};
}

Result Gen2ModInstaller::put(const ArchiveReader& archive, const std::string& prefix,
                             ModOrigin origin, Installed& mod, bool replace) {
    // The lock is taken before places_of() looks, so the answer still holds when the folders are
    // moved. On an early return the destructor deletes what was unpacked so far.
    ModFolders folders(folder_);
    if (!folders.ready()) {
        return Result::failure("mods_in_use");
    }
    const std::vector<std::string> places = places_of(mod.id);
    mod.replaced = !places.empty();
    if (mod.replaced && !replace) {
        return Result::failure(refusals::ALREADY_INSTALLED, mod.id);
    }
    const std::string place = place_for(mod.id);
    const fs::path fresh = folders.make_fresh(place);
    if (fresh.empty()) {
        return Result::failure("could_not_create_mod_directory", text_of_path(folder_));
    }
    if (Result unpacked = unpack(archive, prefix, fresh, mod.files); !unpacked) {
        return unpacked;
    }
    // Its code must not run unasked, even if the program ends now.
    origin.held = mod.version;
    const bool waits = !origin.feed.empty() && !origin.agreed;
    // Both are read before they are overwritten, so that a failed installation can restore them.
    const bool was_on = state_.is_enabled(mod.id);
    const ModOrigin before = origins.of(mod.id);
    Result put;
    // If either write fails, the mod does not go into place: it could otherwise run without
    // consent.
    if (waits && !(state_.set_enabled(mod.id, false) && origins.store(mod.id, origin))) {
        put = Result::failure("could_not_write_mod_file", text_of_path(state_.path()));
    }
    put = put ? folders.put(place) : put;
    if (put) {
        // For a mod that need not wait, this is the first time the origin is stored, so a failed
        // installation leaves the earlier record untouched.
        origins.store(mod.id, origin);
        // Of several copies all but the new one are the user's own: those that would be found
        // before it move behind it. A single one was replaced, whatever its folder was called.
        for (const std::string& former : places) {
            // With a single copy in "my-lamp" and the new one in "lamp", "my-lamp" is removed.
            // With copies in "a-lamp" and "my-lamp", "a-lamp" sorts before "lamp" and becomes
            // "lamp (a-lamp)", while "my-lamp" stays.
            if (places.size() == 1 && former != place) {
                folders.take_out(former);
            } else if (former < place) {
                folders.move_behind(former, place);
            }
        }
    } else if (waits) {
        // This also undoes the case where switching off succeeded but storing the origin did not.
        state_.set_enabled(mod.id, was_on);
        origins.store(mod.id, before);
    }
    return put;
}

/// The folders that hold a mod: some are laid there by hand, under any name. A broken one has only
/// its name.
std::vector<std::string> Gen2ModInstaller::places_of(const std::string& id) const {
    std::vector<std::string> places;
    for (const fs::path& folder : entries_of(folder_)) {
        const std::string name = text_of_path(folder.filename());
        const auto reading = VellModManifest::read(folder);
        // Names with a leading dot are passed over, which keeps the staging folder of ModFolders
        // out.
        if (!name.starts_with('.') && reading && reading.manifest->id == id) {
            places.push_back(name);
        }
    }
    std::error_code error;
    // With no readable copy, a folder named like the id still counts, provided place_for() finds
    // no other mod in it. The link itself is tested, so one that leads nowhere counts too.
    if (places.empty() && place_for(id) == id &&
        fs::exists(fs::symlink_status(folder_ / path_of(id), error))) {
        places.push_back(id);
    }
    return places;
}

/// The folder for a mod: that of its name, unless another mod was laid there.
std::string Gen2ModInstaller::place_for(const std::string& id) const {
    std::string place = id;
    for (;;) {
        const auto there = VellModManifest::read(folder_ / path_of(place));
        // A missing or unreadable folder may be used, so a broken one is replaced. If "lamp" holds
        // a mod with another id, the next try is "lamp_".
        if (!there || there.manifest->id == id) {
            return place;
        }
        place += "_";
    }
}

Gen2ModInstaller::Removed Gen2ModInstaller::uninstall(const std::string& id,
                                                      const std::string& folder) {
    // The id is used as a folder name below, so it must be a single part that stays inside the
    // mods folder.
    if (!is_inner_path(id) || id == "." || id.find('/') != std::string::npos) {
        return {Result::failure("invalid_id", id)};
    }
    ModFolders folders(folder_);
    if (!folders.ready()) {
        return {Result::failure("mods_in_use")};
    }
    bool removed = false;
    for (const std::string& place : places_of(id)) {
        // Without a folder name, all copies go. The first failure ends the loop and leaves the
        // settings as they are, though earlier copies may already be gone.
        if (folder.empty() || place == folder) {
            if (const Result gone = folders.take_out(place); !gone) {
                return {gone};
            }
            removed = true;
        }
    }
    if (places_of(id).empty()) { // else a copy that was off would run
        state_.forget(id);
        options_.forget(id);
        origins.forget(id);
    }
    // A mod that was not there is no failure: `removed` is false, and leftover settings for its id
    // have been forgotten all the same.
    return {{}, removed};
}

} // namespace tavrel
