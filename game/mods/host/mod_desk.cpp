/*
 * Notes what is refused or advised to mods: shortened, without repeats and up to a limit for each
 * mod.
 */
#include "game/mods/host/mod_desk.h"

#include "game/core/text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

/// A mod may find something new to be refused each time, and tell it at length.
constexpr std::size_t MAX_CHARACTERS = 1000;

int ModDesk::generation() const {
    return RomRegistry::generation_for(target_game);
}

Result ModDesk::refuse(const std::string& mod, const Result& refusal) {
    // The shortened copy is for the list alone; the caller gets the refusal back uncut.
    Result told = refusal;
    told.detail = first_characters(refusal.detail, MAX_CHARACTERS);
    Record row = told.to_record();
    row["id"] = mod;
    const auto is_its_own = [&](const Value& failure) {
        // Rows count towards the limit of the mod whose id they carry, so one noisy mod does not
        // crowd out another.
        return value_of(as_record(failure), "id") == row.at("id");
    };
    if (static_cast<std::size_t>(std::ranges::count_if(failures, is_its_own)) < ENOUGH &&
        std::ranges::find(failures, Value(row)) == failures.end()) {
        failures.push_back(std::move(row));
    }
    return refusal;
}

void ModDesk::advise(const std::string& mod, const std::string& advice) {
    const std::string line = first_characters(advice, MAX_CHARACTERS);
    std::set<std::string>& told = advised[mod];
    // insert() comes last, so advice given before there is a log is not taken for told.
    if (log && told.size() < ENOUGH && told.insert(line).second) {
        log(mod, line);
    }
}

} // namespace tavrel
