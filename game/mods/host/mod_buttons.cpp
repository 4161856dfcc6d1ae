/*
 * Registers buttons for mods and turns input events into action_changed signals. add() checks a
 * row and keeps those default bindings that the game's own controls leave free. Once attach() has
 * given a map, follow() and let_go() ask it about the rows by their names. down_ links the two:
 * follow() notes a told press there, and let_go() tells the end of just those.
 */
#include "game/mods/host/mod_buttons.h"

#include "game/core/text.h"
#include "game/input/input_actions.h"
#include "game/input/keys.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"

namespace tavrel {

namespace {

std::string name_of(const Binding& binding) {
    return binding.kind == BindingKind::KEY ? std::string(keys::name(binding.code))
                                            : "a pad's button";
}

} // namespace

ModButtons::Added ModButtons::add(const std::string& mod, const Record& fields) {
    Row row{.key = text_of(fields, "key"), .label = text_of(fields, "label")};
    // The mod is part of the id, so two mods may both have a key "jump": "a/jump" and "b/jump" do
    // not clash.
    const std::string id = mod + "/" + row.key;
    if (row.key.empty()) {
        return {Result::failure("invalid_action", mod)};
    }
    if (row.label.empty()) {
        return {Result::failure("action_missing_label", id)};
    }
    if (rows_.find(id)) {
        return {Result::failure("duplicate_action", id)};
    }
    row.name = VellInputActions::mod_action_name(mod, row.key);
    std::vector<std::string> taken;
    for (const Binding& binding : VellInputActions::sanitize_list(value_of(fields, "default"))) {
        // A default that the game uses is left out but does not refuse the row: with two defaults,
        // one of them taken, the row gets one binding and dropped is 1.
        const Button button = VellInputActions::button_bound_to(options_.controls, binding);
        if (button == Button::NONE) {
            row.bindings.push_back(binding);
        } else {
            taken.push_back(name_of(binding) + " is " + std::string(VellButton::label(button)));
        }
    }
    rows_.add(mod, id, std::move(row));
    return {{},
            static_cast<int>(taken.size()),
            taken.empty() ? "" : id + ": " + join_texts(taken, ", ")};
}

List ModButtons::actions() const {
    List actions;
    for (const auto& entry : rows_.entries) {
        const Row& row = entry.what;
        actions.push_back(Record{{"id", entry.mod},
                                 {"key", row.key},
                                 {"label", row.label},
                                 {"name", row.name},
                                 {"default", VellInputActions::to_list(row.bindings)}});
    }
    return actions;
}

bool ModButtons::follow(const InputEvent& event) {
    if (map_ == nullptr) {
        return false;
    }
    // The first row that matches, in order of registration, takes the event; a later one with the
    // same binding is not told.
    for (const auto& entry : rows_.entries) {
        const bool pressed = map_->presses(event, entry.what.name);
        if (pressed || map_->releases(event, entry.what.name)) {
            if (pressed) {
                down_.insert(entry.id);
            } else {
                down_.erase(entry.id);
            }
            action_changed(std::string(entry.mod), std::string(entry.what.key), pressed);
            return true;
        }
    }
    return false;
}

void ModButtons::let_go(const InputEvent& event) {
    if (down_.empty()) {
        return;
    }
    // A copy, since a listener may register or drop rows while it is told.
    const auto rows = rows_.entries;
    for (const auto& entry : rows) {
        if (down_.contains(entry.id) && map_ != nullptr && map_->releases(event, entry.what.name)) {
            down_.erase(entry.id);
            action_changed(entry.mod, entry.what.key, false);
        }
    }
}

// An unknown key and a missing map both count as not held.
bool ModButtons::held(const std::string& mod, const std::string& key) const {
    const Row* const row = rows_.find(mod + "/" + key);
    return row && map_ && map_->held(row->name);
}

double ModButtons::strength(const std::string& mod, const std::string& key) const {
    const Row* const row = rows_.find(mod + "/" + key);
    return row && map_ ? map_->strength(row->name) : 0.0;
}

} // namespace tavrel
