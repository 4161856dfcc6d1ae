#pragma once

#include <functional>
#include <memory>

#include "game/mods/host/mod_desk.h"
#include "game/mods/lua/mod_object.h"
#include "game/mods/packages/mod_options.h"

namespace tavrel {

class GameLibrary;
class Gen2SaveData;

/// Mods that follow the saves: they are told when one is made, and when another is played.
class ModSaveProviders {
public:
    ModSaveProviders(GameLibrary& library, VellModOptions& options)
        : library_(library), options_(options) {}

    Result add(const std::string& mod, const ModObject& provider);
    void drop_mod(const std::string& mod) { providers_.drop_mod(mod); }

    /// `with_settings`: the mods whose settings a new run keeps.
    void created(const std::shared_ptr<Gen2SaveData>& save,
                 const std::vector<std::string>& with_settings);
    void activate(const std::shared_ptr<Gen2SaveData>& save,
                  const std::vector<std::string>& with_settings);

    const std::shared_ptr<Gen2SaveData>& active() const { return active_; }

private:
    void tell(const std::string& operation, const std::shared_ptr<Gen2SaveData>& save);
    void clear_overlays();

    GameLibrary& library_;
    VellModOptions& options_;
    ModRegistry<ModObject> providers_; ///< by their mod
    std::shared_ptr<Gen2SaveData> active_;
};

} // namespace tavrel
