#include "game/options/options_store.h"

#include <system_error>

#include "game/core/files.h"

namespace tavrel {

namespace fs = std::filesystem;

Gen2OptionsStore::Gen2OptionsStore(const Folders& folders, File file)
    : path_(folders.user / (file == File::TEST ? "options_test.json" : "options.json")) {
    std::error_code ignored;
    const auto stored = read_json_file(path_);
    unreadable_ = !(stored && stored->is_object()) && fs::exists(path_, ignored);
    if (stored) {
        current_ = Gen2Options::parse(*stored);
    }
}

Result Gen2OptionsStore::save() {
    if (unreadable_) {
        // The user may want to mend what we could not read, so it is not written over.
        std::error_code ignored;
        fs::rename(path_, fs::path(path_).concat(".unreadable"), ignored);
        unreadable_ = false;
    }
    make_folder(path_.parent_path());
    return write_json_file(path_, Value(current_.to_dict()), JsonKeys::SORT);
}

} // namespace tavrel
