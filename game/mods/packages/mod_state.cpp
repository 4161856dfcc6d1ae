/*
 * Keeps the disabled mods, those that hung and the chosen view in two places: decided_, which
 * answers the queries, and a JSON file. A change is a small function that store applies to
 * whatever the file holds at that moment, and that decide then repeats on decided_. With a launch
 * list the file is left alone, and changes live in memory only.
 */
#include "game/mods/packages/mod_state.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/files/shared_file.h"

namespace tavrel {

Gen2ModState::Decisions Gen2ModState::Decisions::from(const Record& row) {
    Decisions decided;
    // An empty view leaves the default, BUILT_IN_VIEW, in place.
    if (const std::string view = text_of(row, "view"); !view.empty()) {
        decided.view = view;
    }
    const auto read = [&](std::set<std::string>& ids, std::string_view key) {
        for (const Value& id : list_of(row, key)) {
            ids.insert(as_text(id));
        }
        ids.erase("");
    };
    read(decided.disabled, "disabled");
    read(decided.hanging, "hanging");
    return decided;
}

Record Gen2ModState::Decisions::to_record() const {
    Record row{{"disabled", List(disabled.begin(), disabled.end())}, {"view", view}};
    if (!hanging.empty()) {
        row["hanging"] = List(hanging.begin(), hanging.end());
    }
    return row;
}

Gen2ModState::Gen2ModState(const Folders& folders, LaunchMods launch_mods)
    : path_(folders.user / "mods_disabled.json"), launch_mods_(std::move(launch_mods)) {
    reload();
}

void Gen2ModState::reload() {
    if (!launch_mods_) {
        // If nothing can be read, the defaults apply: no mod is off and the built-in view is
        // chosen.
        const std::optional<Value> file = read_json_file(path_);
        decided_ = file ? Decisions::from(as_record(*file)) : Decisions();
    }
}

bool Gen2ModState::is_enabled(const std::string& id) const {
    const bool asked_for = !launch_mods_ || launch_mods_->empty() ||
                           std::ranges::find(*launch_mods_, id) != launch_mods_->end();
    return asked_for && !decided_.disabled.contains(id) && !decided_.hanging.contains(id);
}

bool Gen2ModState::set_enabled(const std::string& id, bool on) {
    return !id.empty() && set_all_enabled({id}, on);
}

bool Gen2ModState::set_all_enabled(const std::vector<std::string>& ids, bool on) {
    return decide([&](Decisions& decided) {
        for (const std::string& id : ids) {
            // Switching a mod either way clears its hanging mark, so afterwards only the disabled
            // set decides.
            decided.hanging.erase(id);
            if (on) {
                decided.disabled.erase(id);
            } else if (!id.empty()) {
                decided.disabled.insert(id);
            }
        }
    });
}

void Gen2ModState::hold_back(const std::string& id) {
    if (!launch_mods_) {
        // Goes into memory alone. Later writes start from the file's content, not from decided_,
        // so this never reaches the file, and reload drops it.
        decided_.disabled.insert(id);
    }
}

bool Gen2ModState::forget(const std::string& id) {
    // A mod listed in neither set needs no write and counts as success.
    return (!decided_.disabled.contains(id) && !decided_.hanging.contains(id)) ||
           set_enabled(id, true);
}

bool Gen2ModState::set_selected_view(const std::string& id) {
    return !id.empty() && decide([&](Decisions& decided) { decided.view = id; });
}

void Gen2ModState::note_hanging(const std::string& id, bool hangs) const {
    // Calls store rather than decide, so decided_ stays untouched and is_enabled gives the same
    // answer until the file is read again.
    store([&](Decisions& stored) {
        if (hangs) {
            stored.hanging.insert(id);
        } else {
            stored.hanging.erase(id);
        }
    });
}

/// Makes a decision here and in the file, or in neither.
bool Gen2ModState::decide(const std::function<void(Decisions&)>& change) {
    // The file goes first, so a failed write leaves memory as it was. The change runs twice, on
    // two different objects, and must not use itself up.
    if (!store(change)) {
        return false;
    }
    change(decided_);
    return true;
}

bool Gen2ModState::store(const std::function<void(Decisions&)>& change) const {
    return launch_mods_ || change_json_file(path_, Record(), [&](Value& file) {
               Decisions stored = Decisions::from(file.get_object());
               change(stored);
               file = stored.to_record();
           });
}

} // namespace tavrel
