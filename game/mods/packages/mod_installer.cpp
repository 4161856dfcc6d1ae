#include "game/mods/packages/mod_installer.h"

#include <algorithm>
#include <set>

#include "game/core/files/archive.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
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
    return entry != SIDECAR && !entry.starts_with(std::string(SIDECAR) + "/") &&
           (prefix.empty() || entry.starts_with(prefix + "/"));
}

/// The place of an entry below the mod's folder; empty if it would lie elsewhere.
std::string safe_path(const std::string& entry, const std::string& prefix) {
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
    std::uint64_t left = Gen2ModInstaller::MAX_BYTES;
    for (const ArchiveReader::Entry& entry : archive.entries()) {
        if (entry.name.ends_with('/') || !belongs_to_mod(entry.name, prefix)) {
            continue;
        }
        const std::string path = safe_path(entry.name, prefix);
        if (path.empty()) {
            return Result::failure("unsafe_archive_entry", entry.name);
        }
        const std::optional<Bytes> bytes = archive.read(entry.name, left);
        if (!bytes) {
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
        if (!write_file(target, *bytes, Flush::LATER)) {
            return Result::failure("could_not_write_mod_file", text_of_path(target));
        }
        ++files;
    }
    return files > 0 ? Result() : Result::failure("archive_is_empty");
}

/// Links are taken away themselves, never what they point at.
bool remove_folder(const fs::path& folder) {
    std::error_code error;
    fs::remove_all(folder, error);
    return !fs::exists(fs::symlink_status(folder, error));
}

} // namespace

Gen2ModInstaller::Gen2ModInstaller(const Folders& folders, Gen2ModState& state,
                                   VellModOptions& options)
    : folder_(folders.user / "mods"),
      staging_(folders.user / "mod_import_staging.zip"),
      state_(state),
      options_(options) {}

Gen2ModInstaller::Root Gen2ModInstaller::locate_root(std::span<const std::string> entries) {
    const std::string manifest = VellModManifest::FILENAME;
    if (std::ranges::find(entries, manifest) != entries.end()) {
        return {};
    }
    std::vector<std::string> roots;
    std::set<std::string> others;
    for (const std::string& entry : entries) {
        const std::vector<std::string> parts = split_text(entry, '/');
        if (parts.size() == 2 && parts[1] == manifest && !parts[0].empty() &&
            std::ranges::find(roots, parts[0]) == roots.end()) {
            roots.push_back(parts[0]);
        }
        if (parts.size() <= 2 && entry.ends_with(".json")) {
            others.insert(parts.back());
        }
    }
    if (roots.size() == 1) {
        return {{}, roots[0]};
    }
    return roots.empty()
               ? Root{Result::failure("archive_has_no_manifest",
                                      join_texts(std::vector(others.begin(), others.end()), ", "))}
               : Root{Result::failure("archive_holds_more_than_one_folder",
                                      join_texts(roots, ", "))};
}

Gen2ModInstaller::Installed Gen2ModInstaller::install_zip(const fs::path& path, bool replace,
                                                          const std::string& expected_id) {
    if (const Result start = check_start(path); !start) {
        return {start};
    }
    const auto archive = ArchiveReader::open(path);
    if (!archive) {
        return {Result::failure("archive_unreadable", text_of_path(path))};
    }
    if (archive->entries().size() > MAX_ENTRIES) {
        return {
            Result::failure("archive_too_many_entries", std::to_string(archive->entries().size()))};
    }
    std::vector<std::string> names;
    for (const ArchiveReader::Entry& entry : archive->entries()) {
        names.push_back(entry.name);
    }
    const Root root = locate_root(names);
    if (!root) {
        return {root};
    }
    const std::string entry = joined(root.prefix, VellModManifest::FILENAME);
    const std::optional<Bytes> text = archive->read(entry, MAX_MANIFEST_BYTES);
    const std::optional<Value> file = text ? parse_json(text_of_bytes(*text)) : std::nullopt;
    if (!file || !file->is_object()) {
        return {Result::failure("invalid_manifest", entry)};
    }
    const auto reading = VellModManifest::from_dictionary(file->get_object(), folder_);
    if (!reading) {
        return {reading};
    }
    const VellModManifest& mod = *reading.manifest;
    if (!expected_id.empty() && mod.id != expected_id) {
        return {Result::failure("unexpected_mod_id", mod.id + ", expected " + expected_id)};
    }
    const fs::path target = folder_ / mod.id;
    std::error_code error;
    const bool there = fs::exists(fs::symlink_status(target, error));
    if (there && !replace) {
        return {Result::failure("already_installed", mod.id)};
    }

    // Beside its place, under names that are no mods; then the folders change places.
    const fs::path fresh = folder_ / ("." + mod.id + ".new"),
                   old = folder_ / ("." + mod.id + ".old");
    remove_folder(fresh);
    remove_folder(old);
    Installed installed{{}, mod.id, mod.name, mod.version, there};
    Result result = make_folder(fresh)
                        ? unpack(*archive, root.prefix, fresh, installed.files)
                        : Result::failure("could_not_create_mod_directory", text_of_path(fresh));
    if (result && there) {
        fs::rename(target, old, error);
        result = error ? Result::failure("could_not_write_mod_file", text_of_path(target)) : result;
    }
    if (result) {
        fs::rename(fresh, target, error);
        if (error) {
            result = Result::failure("could_not_write_mod_file", text_of_path(target));
            fs::rename(old, target, error);
        }
    }
    remove_folder(fresh);
    if (fs::exists(fs::symlink_status(target, error))) {
        remove_folder(old); // else it is all that is left of the mod
    }
    return result ? installed : Installed{result};
}

Gen2ModInstaller::Installed Gen2ModInstaller::install_bytes(ByteView archive, bool replace,
                                                            const std::string& expected_id) {
    if (!write_file(staging_, archive, Flush::LATER)) {
        return {Result::failure("could_not_stage_archive", text_of_path(staging_))};
    }
    Installed installed = install_zip(staging_, replace, expected_id);
    std::error_code error;
    fs::remove(staging_, error);
    return installed;
}

Gen2ModInstaller::Removed Gen2ModInstaller::uninstall(const std::string& id) {
    if (!is_inner_path(id) || id == "." || id.find('/') != std::string::npos) {
        return {Result::failure("invalid_id", id)};
    }
    state_.forget(id);
    options_.forget(id);
    const fs::path folder = folder_ / path_of(id);
    std::error_code error;
    if (!fs::exists(fs::symlink_status(folder, error))) {
        return {};
    }
    return remove_folder(folder) ? Removed{{}, true}
                                 : Removed{Result::failure("could_not_remove_mod", id)};
}

} // namespace tavrel
