#include "game/core/files/shared_file.h"

#include "game/core/files/files.h"
#include "game/core/files/folder_lock.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

constexpr std::chrono::seconds PATIENCE{1}; ///< with a program that hangs while it writes

fs::path name_for_unreadable(const fs::path& path) {
    std::error_code ignored;
    fs::path name = fs::path(path).concat(".unreadable");
    for (int number = 2; fs::exists(name, ignored); ++number) {
        name = fs::path(path).concat(".unreadable" + std::to_string(number));
    }
    return name;
}

} // namespace

Result change_json_file(const fs::path& path, Value fresh,
                        const std::function<void(Value&)>& change, JsonKeys keys) {
    make_folder(path.parent_path());
    const FolderLock alone(path.parent_path(), PATIENCE);
    std::optional<Value> file = read_json_file(path);
    fs::path kept;
    std::error_code ignored;
    if (!file || file->kind() != fresh.kind()) {
        // The user may want to mend what we could not read, so it is not written over.
        if (fs::is_regular_file(path, ignored)) {
            kept = name_for_unreadable(path);
            fs::rename(path, kept, ignored);
        }
        file = std::move(fresh);
    }
    change(*file);
    Result written = write_json_file(path, *file, keys);
    if (!written && !kept.empty()) {
        fs::rename(kept, path, ignored);
    }
    return written;
}

} // namespace tavrel
