/*
 * Gives scripts the host's methods for settings and bindable controls. A row of the table holds a
 * method's name, its form and help for the manual, and a lambda that reads its arguments from the
 * call and passes them, with the mod's id, to the host's setting rows or buttons. What comes back
 * goes out through answer() or answer_fields(). Registrations pass through told() first, so a
 * refusal reaches the host as well as the script, while set_option leaves its refusal to the
 * script alone.
 */
#include <cmath>

#include "game/input/input_actions.h"
#include "game/mods/api/host_topics.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/mod_host.h"

namespace tavrel {

namespace {

// Takes the places of the two arguments, which count from 1, and reads the keys from the call
// itself. Two controls held fully cancel out: 1 - 1 = 0.
double axis(const ModCall& call, int negative, int positive) {
    const ModButtons& buttons = host(call).buttons;
    return buttons.strength(call.mod(), call.text(positive)) -
           buttons.strength(call.mod(), call.text(negative));
}

/// Whoever misspells a key would look for it in vain.
void advise_on_bindings(ModCall& call, const Record& control) {
    const Value& wanted = value_of(control, "default");
    const std::string name = "control " + text_of(control, "key") + ": ";
    // Null passes without a word, so a control may come without a default.
    if (!wanted.is_null() && !has_form(wanted, FieldForm::ROWS)) {
        host(call).desk.advise(
            call.mod(), name + "\"default\" has to be " + std::string(name_of(FieldForm::ROWS)));
    }
    for (const Value& binding : as_list(wanted)) {
        if (!VellInputActions::sanitize_binding(binding)) {
            host(call).desk.advise(
                call.mod(), name + "nothing can be bound to " + boost::json::serialize(binding));
        }
    }
}

constexpr ModMethod SETTINGS[] = {
    {"register_option", "(setting) -> result",
     "setting: key, label and kind. \"ladder\": values, perhaps labels and default. \"number\": "
     "minimum, maximum, step, default. \"button\": press_label. A save keeps the settings with "
     "which it began; the launcher's count for new games.",
     [](ModCall& call) {
         const Record setting = call.record(1);
         answer_fields(call, told(call, host(call).setting_rows.add(call.mod(), setting)),
                       {{"id", call.mod()}, {"key", text_of(setting, "key")}});
     }},
    {"option", "(key) -> value", "What holds now; nil for a button.",
     [](ModCall& call) { call.answer(host(call).setting_rows.option(call.mod(), call.text(1))); }},
    {"set_option", "(key, value) -> result", "",
     [](ModCall& call) {
         const std::string key = call.text(1);
         ModSettingRows& rows = host(call).setting_rows;
         // Stored before the index and value below are read back, so that the answer shows what
         // holds after the call. On a refusal answer_fields() leaves those fields out.
         const Result stored = rows.set_option(call.mod(), key, call.value(2));
         answer_fields(call, stored,
                       {{"id", call.mod()},
                        {"key", key},
                        {"index", rows.option_index(call.mod(), key)},
                        {"value", rows.option(call.mod(), key)}});
     }},
    {"register_action", "(control) -> result",
     "A control that the player can bind: key, label and default, a list of bindings like "
     "{kind=\"key\", code=\"J\"}, {kind=\"pad_button\", code=\"x\"} or {kind=\"pad_axis\", "
     "code=\"right_x\", sign=-1}; those of pads stand under Pads, below. "
     "\"dropped\" counts those that the game already uses.",
     [](ModCall& call) {
         const Record control = call.record(1);
         const ModButtons::Added added = host(call).buttons.add(call.mod(), control);
         advise_on_bindings(call, control);
         // A control can be registered and still lose some of its defaults. The desk is told of
         // that here as a refusal of its own, while the answer carries the outcome of add() and
         // the count.
         if (added.dropped > 0) {
             host(call).desk.refuse(call.mod(),
                                    Result::failure("action_default_taken", added.drops));
         }
         answer_fields(
             call, told(call, added),
             {{"id", call.mod()}, {"key", text_of(control, "key")}, {"dropped", added.dropped}});
     }},
    {"action_held", "(key) -> flag", "",
     [](ModCall& call) { call.answer(host(call).buttons.held(call.mod(), call.text(1))); }},
    {"action_strength", "(key) -> number", "From 0 to 1.",
     [](ModCall& call) { call.answer(host(call).buttons.strength(call.mod(), call.text(1))); }},
    {"action_axis", "(negative, positive) -> number", "Two controls as one axis, from -1 to 1.",
     [](ModCall& call) { call.answer(axis(call, 1, 2)); }},
    {"action_vector", "(left, right, up, down) -> {x, y}", "Four controls as a stick.",
     [](ModCall& call) {
         const double x = axis(call, 1, 2), y = axis(call, 3, 4);
         // At least 1, so that a stick at rest is not divided by zero and a light push keeps its
         // strength: (0.5, 0) stays as it is. Two full axes are cut to the circle: (1, 1) has
         // length 1.41 and becomes about (0.71, 0.71).
         const double length = std::max(std::hypot(x, y), 1.0);
         call.answer(List{x / length, y / length});
     }},
};

} // namespace

// Set while compiling, so HOST_TOPICS can copy it at startup in whatever order the files are
// initialised.
constinit const std::span<const ModMethod> HOST_SETTINGS{SETTINGS};

} // namespace tavrel
