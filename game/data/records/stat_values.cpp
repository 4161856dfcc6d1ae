/*
 * Translates between stats and their keys, and stores an optional set of six stats as a record,
 * where an empty record stands for no set.
 */
#include "game/data/records/stat_values.h"

namespace tavrel {

namespace {

// Must keep the order of Stat, since both lookups use the enum's value as the index here.
constexpr std::string_view STAT_KEYS[] = {"hp",        "attack",     "defense",  "speed",
                                          "sp_attack", "sp_defense", "accuracy", "evasion"};

} // namespace

std::string_view stat_key(Stat stat) {
    return STAT_KEYS[static_cast<std::size_t>(stat)];
}

std::optional<Stat> stat_of_key(std::string_view key) {
    const auto* found = std::ranges::find(STAT_KEYS, key);
    if (found == std::end(STAT_KEYS)) {
        return std::nullopt;
    }
    return static_cast<Stat>(found - STAT_KEYS);
}

Value to_stored(const std::optional<StatValues>& stats) {
    Record row;
    if (stats) {
        for (const Stat stat : ALL_STATS) {
            row.emplace(stat_key(stat), (*stats)[stat]);
        }
    }
    return row;
}

void read_stored(const Value& stored, std::optional<StatValues>& field) {
    const Record& row = as_record(stored);
    field.reset();
    // A row with at least one key yields a set, in which each lacking stat is MISSING_STAT.
    if (!row.empty()) {
        field.emplace();
        for (const Stat stat : ALL_STATS) {
            (*field)[stat] = small_int_of(row, stat_key(stat), MISSING_STAT);
        }
    }
}

} // namespace tavrel
