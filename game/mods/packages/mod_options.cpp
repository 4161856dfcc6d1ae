/*
 * Holds the settings of mods in two layers: the rows of the file, read by reload, and those of the
 * save being played, if one is bound. While one is bound, store writes only to it; otherwise
 * change writes the file and then the copy in memory.
 */
#include "game/mods/packages/mod_options.h"

#include "game/core/files/files.h"
#include "game/core/files/shared_file.h"
#include "game/save/save_data.h"

namespace tavrel {

namespace {

void drop(Record& row, const std::string& key) {
    if (const auto entry = row.find(key); entry != row.end()) {
        row.stable_erase(entry);
    }
}

Record& entry_of(Record& row, const std::string& key) {
    Value& entry = row[key];
    return entry.is_object() ? entry.get_object() : entry.emplace_object();
}

} // namespace

VellModOptions::VellModOptions(const Folders& folders, File file)
    : path_(folders.user / "mod_options.json"), file_(file) {
    reload();
}

void VellModOptions::reload() {
    run_.reset();
    stored_.clear();
    const std::optional<Value> file =
        file_ == File::USED ? read_json_file(path_) : std::optional<Value>();
    if (!file) {
        return;
    }
    for (const auto& entry : record_of(as_record(*file), "options")) {
        if (!as_record(entry.value()).empty()) {
            stored_[entry.key()] = entry.value();
        }
    }
}

const Record& VellModOptions::values_for(const std::string& mod) const {
    // The choice is made for a whole mod, not key by key: once the save has a row for it, the
    // stored row is not consulted, even for a key that the save lacks.
    return record_of(run_ && has(run_->run_options, mod) ? run_->run_options : stored_, mod);
}

Value VellModOptions::value(const std::string& mod, const std::string& key) const {
    return value_of(values_for(mod), key);
}

Record VellModOptions::snapshot(const std::vector<std::string>& mods) const {
    Record values;
    for (const std::string& mod : mods) {
        if (const Record& row = values_for(mod); !row.empty()) {
            values[mod] = row;
        }
    }
    return values;
}

bool VellModOptions::store(const std::string& mod, const std::string& key, const Value& value) {
    if (mod.empty() || key.empty()) {
        return false;
    }
    if (run_) {
        Record& run = run_->run_options;
        if (!has(run, mod)) {
            run[mod] = record_of(stored_, mod); // from now on the save answers for all of them
        }
        entry_of(run, mod)[key] = value;
        return true;
    }
    return change([&](Record& values) { entry_of(values, mod)[key] = value; });
}

bool VellModOptions::forget(const std::string& mod) {
    if (run_) {
        drop(run_->run_options, mod);
    }
    // The file's row goes even while a save is played. A mod without one needs no write and counts
    // as forgotten.
    return !has(stored_, mod) || change([&](Record& values) { drop(values, mod); });
}

/// Changes the values here and in the file, or in neither.
bool VellModOptions::change(const std::function<void(Record& values)>& change) {
    const auto store = [&](Value& file) { change(entry_of(file.get_object(), "options")); };
    // The file comes first, so a failed write leaves stored_ as it was. With a file in use the
    // change runs twice, on the file's rows and on stored_, and must do the same both times.
    if (file_ == File::USED && !change_json_file(path_, Record(), store, JsonKeys::SORT)) {
        return false;
    }
    change(stored_);
    return true;
}

} // namespace tavrel
