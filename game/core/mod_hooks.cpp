#include "game/core/mod_hooks.h"

#include <algorithm>

#include "game/core/mods/mod_events.h"
#include "game/core/mods/mod_menus.h"
#include "game/core/mods/mod_settings.h"
#include "game/core/mods/mod_views.h"

namespace tavrel {

// The folder names the mod, without it the id, and without both a question mark.
ModRefusal::ModRefusal(const Record& refusal)
    : mod(text_of(refusal, "directory", text_of(refusal, "id", "?"))),
      reason(text_of(refusal, "reason", "unknown")),
      detail(text_of(refusal, "detail")) {}

ModMenus& ModHooks::menus() {
    // Made at the first call and shared by all ModHooks that do not override this, as are the
    // three below.
    static ModMenus NONE;
    return NONE;
}

ModSettings& ModHooks::settings() {
    static ModSettings NONE;
    return NONE;
}

ModEvents& ModHooks::events() {
    static ModEvents NONE;
    return NONE;
}

ModViews& ModHooks::views() {
    static ModViews NONE;
    return NONE;
}

// A ladder shows the label at its index; an index outside the labels, such as -1, gives an empty
// text.
std::string ModSettings::Setting::shown() const {
    switch (kind) {
        case Kind::NUMBER:
            return std::to_string(number);
        case Kind::BUTTON:
            return press_label;
        case Kind::LADDER:
            break;
    }
    return index >= 0 && index < static_cast<int>(labels.size()) ? labels[index] : std::string();
}

Result ModSettings::set_option_index(const std::string&, const std::string& key, int) {
    return Result::failure("unknown_option", key);
}

Result ModSettings::set_option(const std::string&, const std::string& key, const Value&) {
    return Result::failure("unknown_option", key);
}

Result ModSettings::adjust_option(const std::string&, const std::string& key, int) {
    return Result::failure("unknown_option", key);
}

Result ModSettings::press_option(const std::string&, const std::string& key) {
    return Result::failure("unknown_option", key);
}

std::string ModViews::view_label(const std::string& id) const {
    return id == BUILT_IN ? BUILT_IN_LABEL : "";
}

Result ModViews::select_view(const std::string& id) {
    return id == BUILT_IN ? Result() : Result::failure("unknown_renderer", id);
}

double ModRenderer::interface_opacity() {
    return uses_hardware_viewport() || !offers("interface_opacity")
               ? 1.0
               : std::clamp(as_real(tell("interface_opacity"), 1.0), 0.0, 1.0);
}

} // namespace tavrel
