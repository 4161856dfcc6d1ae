/*
 * Passes the making and changing of saves on to the mods that registered for it, and ties each
 * run's settings to its save. When another save is activated, the old one is ended first, the
 * mods' overlays are cleared, the settings are bound, and only then are the mods told to build
 * their changes again.
 */
#include "game/mods/host/save_providers.h"

#include "game/core/text.h"
#include "game/data/game_library.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/mods/api/mod_apis.h"
#include "game/save/save_data.h"

namespace tavrel {

Result ModSaveProviders::add(const std::string& mod, const ModObject& provider) {
    if (!provider || provider.offers("draw")) {
        return Result::failure("invalid_save_provider", mod);
    }
    const auto missing = provider.missing({"save_created", "save_activated", "save_deactivated"});
    if (!missing.empty()) {
        return Result::failure("save_provider_missing_methods",
                               mod + ": " + join_texts(missing, ", "));
    }
    if (providers_.find(mod)) {
        return Result::failure("duplicate_save_provider", mod);
    }
    // The mod's name serves as the id too, which limits each mod to one provider.
    providers_.add(mod, mod, provider);
    return {};
}

void ModSaveProviders::tell(const std::string& operation,
                            const std::shared_ptr<Gen2SaveData>& save) {
    // A copy, as scripts may change the registry while they are called.
    const auto providers = providers_.entries;
    for (const auto& provider : providers) {
        provider.what.ask(operation, {ModHandle{&MOD_SAVE_API, save}}); // nil for none
    }
}

/// Mods that follow the saves make their changes anew for each. Creatures and things of their own
/// stay: saves hold them.
void ModSaveProviders::clear_overlays() {
    for (const auto& provider : providers_.entries) {
        library_.content_overlay()->clear_since_kept(provider.mod);
        library_.text_overlay()->clear_owner(provider.mod);
    }
}

void ModSaveProviders::created(const std::shared_ptr<Gen2SaveData>& save,
                               const std::vector<std::string>& with_settings) {
    if (save) {
        save->run_options = options_.snapshot(with_settings);
    }
    tell("save_created", save);
}

void ModSaveProviders::activate(const std::shared_ptr<Gen2SaveData>& save,
                                const std::vector<std::string>& with_settings) {
    // Compares the pointers, so activating the same save again skips the farewell but does all the
    // rest.
    if (active_ && active_ != save) { // else the mods were only loaded anew
        tell("save_deactivated", nullptr);
    }
    clear_overlays();
    options_.bind_run(nullptr);
    // Only a save without settings gets a snapshot; others keep what their run began with.
    if (save && save->run_options.empty()) {
        save->run_options = options_.snapshot(with_settings);
    }
    options_.bind_run(save);
    // Set before the mods are told, so active() already gives the new save during
    // "save_activated".
    active_ = save;
    tell("save_activated", save);
}

} // namespace tavrel
