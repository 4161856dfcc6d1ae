#include "game/options/options_store.h"

#include <system_error>

#include "game/core/files/files.h"
#include "game/core/files/shared_file.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

/// Brings what has changed between two records into a third, at every depth.
void bring_changes(const Record& before, const Record& now, Record& into) {
    for (const auto& [key, value] : now) {
        const Value* const old = before.if_contains(key);
        Value* const there = into.if_contains(key);
        if (old && *old == value) {
            continue;
        }
        if (old && there && old->is_object() && value.is_object() && there->is_object()) {
            bring_changes(old->get_object(), value.get_object(), there->get_object());
        } else {
            into[key] = value;
        }
    }
    for (const auto& [key, value] : before) {
        if (!now.contains(key)) {
            into.erase(key);
        }
    }
}

/// Makes a file of an older format one of ours. What it says beside the settings stays.
///
/// Rules and touch buttons mean one thing in several ways, and two windows may have written half of
/// each: they are put in order every time, or a change would mean something else there.
void renew(Value& file) {
    Record& row = file.get_object();
    const bool is_old = int_of(row, "format_version") < Gen2Options::FORMAT_VERSION;
    for (const auto& [key, value] : Gen2Options::parse(file).to_dict()) {
        if (is_old || key == "rules" || key == "touch_layout") {
            row[key] = value;
        }
    }
}

} // namespace

Gen2OptionsStore::Gen2OptionsStore(const Folders& folders, File file)
    : path_(folders.user / (file == File::TEST ? "options_test.json" : "options.json")) {
    std::error_code ignored;
    const auto stored = read_json_file(path_);
    unreadable_ = !(stored && stored->is_object()) && fs::exists(path_, ignored);
    if (stored) {
        current_ = Gen2Options::parse(*stored);
    }
    stored_ = current_.to_dict();
}

Result Gen2OptionsStore::save() {
    const Record now = current_.to_dict();
    const auto change = [&](Value& file) {
        if (file.get_object().empty()) {
            file = now;
        } else {
            renew(file);
            bring_changes(stored_, now, file.get_object());
        }
    };
    Result written = change_json_file(path_, Record(), change, JsonKeys::SORT);
    if (written) {
        stored_ = now;
        unreadable_ = false;
    }
    return written;
}

} // namespace tavrel
