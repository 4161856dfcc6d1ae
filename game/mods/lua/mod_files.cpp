/*
 * Reads single files of a mod, from its pack if open found one, else from its folder. open must
 * come first, since it sets the folder and drops an earlier pack.
 */
#include "game/mods/lua/mod_files.h"

#include <algorithm>

#include "game/core/files/files.h"

namespace tavrel {

Result ModFiles::open(const VellModManifest& mod) {
    folder_ = mod.directory;
    pack_.reset();
    if (!mod.packed()) {
        return {};
    }
    const std::string name = text_of_path(mod.pack_path());
    std::error_code error;
    if (!std::filesystem::is_regular_file(mod.pack_path(), error)) {
        return Result::failure("missing_mod_pack", name);
    }
    pack_ = ArchiveReader::open(mod.pack_path());
    return pack_ ? Result() : Result::failure("mod_pack_unreadable", name);
}

std::optional<Bytes> ModFiles::read(const std::string& path) const {
    if (!is_inner_path(path)) {
        return std::nullopt;
    }
    if (pack_) {
        return pack_->read(path, MAX_BYTES);
    }
    std::error_code error;
    const std::filesystem::path file = std::filesystem::canonical(folder_ / path_of(path), error);
    const std::filesystem::path root = std::filesystem::canonical(folder_, error);
    // Compares whole path components, so a folder "ab" is not inside "a". The second canonical
    // call overwrites error, but a failed first one leaves file empty, which never begins with
    // root.
    const bool inside =
        !error && std::ranges::mismatch(root, file).in1 == root.end() && file != root;
    return inside && std::filesystem::is_regular_file(file, error) ? read_file(file, MAX_BYTES)
                                                                   : std::nullopt;
}

} // namespace tavrel
