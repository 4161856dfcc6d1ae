#include "game/mods/host/mod_desk.h"

#include "game/rom/rom_registry.h"

namespace tavrel {

int ModDesk::generation() const {
    return RomRegistry::generation_for(target_game);
}

Result ModDesk::refuse(const std::string& mod, const Result& refusal) {
    Record row = refusal.to_record();
    row["id"] = mod;
    failures.push_back(std::move(row));
    return refusal;
}

} // namespace tavrel
