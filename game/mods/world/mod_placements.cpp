/*
 * Answers mods' questions about patched placements from a progression that is built on first use
 * and kept for the same game data. Both questions pass through progression(), which gives null
 * without data.
 */
#include "game/mods/world/mod_placements.h"

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

// A key that is no number becomes -1 and is skipped, as is a value that is no object.
Gen2WorldProgression::Patches patches_of(const Record& row) {
    Gen2WorldProgression::Patches patches;
    for (const auto& [check, fields] : row) {
        const std::int64_t number = number_of_text(check, -1);
        if (number >= 0 && fields.is_object()) {
            patches[number] = fields.get_object();
        }
    }
    return patches;
}

} // namespace

const Gen2WorldProgression* ModPlacements::progression(
    const std::shared_ptr<const GameData>& data) {
    // Compares the object itself, so other game data builds a new progression and ends pointers to
    // the old one. The weak pointer does not keep the data alive.
    if (data && data_.lock() != data) {
        const ModBudget::Free read_for_all(budget_);
        progression_ = std::make_unique<const Gen2WorldProgression>(*data);
        data_ = data;
    }
    return data ? progression_.get() : nullptr;
}

Record ModPlacements::validate(const std::shared_ptr<const GameData>& data, const Record& patches) {
    const Gen2WorldProgression* asked = progression(data);
    const PlacementVerdict unknown{.reason = "missing_catalog"};
    return (asked ? asked->validate(patches_of(patches)) : unknown).to_record();
}

Record ModPlacements::reachable(const std::shared_ptr<const GameData>& data, const Record& patches,
                                const Record& held) {
    List checks;
    if (const Gen2WorldProgression* asked = progression(data)) {
        const HeldThings things{numbers_of(held, "items"), numbers_of(held, "badges")};
        for (const std::int64_t check : asked->reachable(patches_of(patches), things)) {
            checks.emplace_back(check);
        }
    }
    // Without data the list is empty, which reads as nothing reached.
    return {{"reached", std::move(checks)}};
}

} // namespace tavrel
