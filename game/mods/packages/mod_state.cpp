#include "game/mods/packages/mod_state.h"

#include <algorithm>

#include "game/core/files/files.h"

namespace tavrel {

Gen2ModState::Gen2ModState(const Folders& folders, LaunchMods launch_mods)
    : path_(folders.user / "mods_disabled.json"), launch_mods_(std::move(launch_mods)) {
    reload();
}

void Gen2ModState::reload() {
    disabled_.clear();
    view_ = BUILT_IN_VIEW;
    const std::optional<Value> file = launch_mods_ ? std::nullopt : read_json_file(path_);
    if (!file) {
        return;
    }
    const Record& row = as_record(*file);
    if (const std::string view = text_of(row, "view"); !view.empty()) {
        view_ = view;
    }
    for (const Value& id : list_of(row, "disabled")) {
        disabled_.insert(as_text(id));
    }
    disabled_.erase("");
}

bool Gen2ModState::is_enabled(const std::string& id) const {
    const bool asked_for = !launch_mods_ || launch_mods_->empty() ||
                           std::ranges::find(*launch_mods_, id) != launch_mods_->end();
    return asked_for && !disabled_.contains(id);
}

bool Gen2ModState::set_enabled(const std::string& id, bool on) {
    return !id.empty() && set_all_enabled({id}, on);
}

bool Gen2ModState::set_all_enabled(const std::vector<std::string>& ids, bool on) {
    std::set<std::string> before = disabled_;
    for (const std::string& id : ids) {
        if (on) {
            disabled_.erase(id);
        } else if (!id.empty()) {
            disabled_.insert(id);
        }
    }
    if (!write()) {
        disabled_ = std::move(before);
        return false;
    }
    return true;
}

bool Gen2ModState::forget(const std::string& id) {
    return disabled_.erase(id) == 0 || write();
}

bool Gen2ModState::set_selected_view(const std::string& id) {
    if (id.empty()) {
        return false;
    }
    std::string before = std::exchange(view_, id);
    if (!write()) {
        view_ = std::move(before);
        return false;
    }
    return true;
}

bool Gen2ModState::write() const {
    const Record file{{"disabled", List(disabled_.begin(), disabled_.end())}, {"view", view_}};
    return launch_mods_ || write_json_file(path_, file).ok;
}

} // namespace tavrel
