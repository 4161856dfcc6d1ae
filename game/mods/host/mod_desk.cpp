#include "game/mods/host/mod_desk.h"

#include "game/rom/rom_registry.h"

namespace tavrel {

/// A mod may find something new to be refused each time.
constexpr std::size_t ENOUGH = 1000;

int ModDesk::generation() const {
    return RomRegistry::generation_for(target_game);
}

Result ModDesk::refuse(const std::string& mod, const Result& refusal) {
    Record row = refusal.to_record();
    row["id"] = mod;
    if (failures.size() < ENOUGH && std::ranges::find(failures, Value(row)) == failures.end()) {
        failures.push_back(std::move(row));
    }
    return refusal;
}

void ModDesk::advise(const std::string& mod, const std::string& advice) {
    if (log && advised.size() < ENOUGH && advised.insert(mod + ": " + advice).second) {
        log(mod, advice);
    }
}

} // namespace tavrel
