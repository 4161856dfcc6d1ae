#include "game/data/creatures/type_data.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/import/layout/creatures/types.h"

namespace tavrel {

namespace {

using Gen2Layout::MATCHUP_EFFECTIVE;

int multiplier_of(const Record& row) {
    return std::clamp(small_int_of(row, "multiplier", MATCHUP_EFFECTIVE), 0, 255);
}

std::int64_t key_of(std::int64_t attacking, std::int64_t defending) {
    return Gen2ContentOverlay::matchup_number(attacking, defending);
}

bool holds(const std::vector<int>& types, int type) {
    return std::find(types.begin(), types.end(), type) != types.end();
}

} // namespace

int TypeData::type_count() const {
    return static_cast<int>(tables().list(Section::TYPES).size());
}

std::string TypeData::type_name(int number) const {
    // Lists of the first and third generation leave gaps, so a row's place may differ from its
    // number.
    const List& types = tables().list(Section::TYPES);
    SharedRecord row = no_row();
    const auto is_it = [number](const Value& entry) {
        return int_of(as_record(entry), "number", -1) == number;
    };
    if (is_it(value_at(types, number))) {
        row = tables().row(Section::TYPES, number);
    } else if (const auto found = std::find_if(types.begin(), types.end(), is_it);
               found != types.end() && number >= 0) {
        row = tables().row(Section::TYPES, found - types.begin());
    }
    return text_of(*tables().overlaid(ContentKind::TYPE, number, row), "name");
}

bool TypeData::type_is_physical(int number) const {
    const auto& mods = tables().content();
    return number >= Gen2Layout::TYPE_COUNT && mods ? mods->type_is_physical(number)
                                                    : number < Gen2Layout::SPECIAL_TYPES_START;
}

std::vector<int> TypeData::mod_type_numbers() const {
    const auto& mods = tables().content();
    return mods ? mods->defined_numbers(ContentKind::TYPE) : std::vector<int>();
}

int TypeData::ability_count() const {
    return static_cast<int>(tables().list(Section::ABILITIES).size());
}

const Record& TypeData::ability(int index) const {
    return record_at(tables().list(Section::ABILITIES), index);
}

const TypeData::Chart& TypeData::chart() const {
    if (const auto stamp = tables().content_stamp(); stamp == chart_stamp_) {
        return chart_;
    } else {
        chart_stamp_ = stamp;
    }
    chart_.clear();
    std::unordered_map<std::int64_t, bool> negated;
    int place = 0;
    for (const Value& entry : tables().list(Section::MATCHUPS)) {
        const Record& row = as_record(entry);
        const std::int64_t key = key_of(int_of(row, "attacker", -1), int_of(row, "defender", -1));
        if (key < 0) {
            continue;
        }
        // A pair that comes again keeps its first place, and Foresight keeps seeing through it.
        Matchup& matchup = chart_.try_emplace(key, Matchup{.place = place++}).first->second;
        matchup.printed = multiplier_of(row);
        matchup.multiplier = matchup.printed;
        matchup.in_chart = true;
        negated[key] |= flag_of(row, "negated_by_foresight");
        matchup.seen = negated[key] ? MATCHUP_EFFECTIVE : matchup.printed;
    }
    if (tables().has_content()) {
        const Gen2ContentOverlay& mods = *tables().content();
        for (const std::int64_t key : mods.patched_numbers(ContentKind::MATCHUP)) {
            Matchup& matchup = chart_[key];
            const auto base = std::make_shared<const Record>(
                Record{{"multiplier", matchup.printed}, {"negated_by_foresight", negated[key]}});
            const SharedRecord row = mods.resolve(ContentKind::MATCHUP, key, base);
            matchup.multiplier = multiplier_of(*row);
            matchup.seen =
                flag_of(*row, "negated_by_foresight") ? MATCHUP_EFFECTIVE : matchup.multiplier;
        }
    }
    return chart_;
}

const TypeData::Matchup& TypeData::matchup(int attacking, int defending) const {
    static const Matchup PLAIN;
    const Chart& pairs = chart();
    const auto found = pairs.find(key_of(attacking, defending));
    return found == pairs.end() ? PLAIN : found->second;
}

int TypeData::type_matchup(int attacking, int defending, bool foresight) const {
    const Matchup& pair = matchup(attacking, defending);
    return foresight ? pair.seen : pair.multiplier;
}

std::vector<int> TypeData::matched_defending_types(int attacking,
                                                   std::span<const int> defending) const {
    std::vector<int> types;
    for (const int type : defending) {
        if (matchup(attacking, type).in_chart && !holds(types, type)) {
            types.push_back(type);
        }
    }
    std::sort(types.begin(), types.end(), [&](int a, int b) {
        return matchup(attacking, a).place < matchup(attacking, b).place;
    });
    return types;
}

std::vector<int> TypeData::ordered_defending_types(int attacking,
                                                   std::span<const int> defending) const {
    std::vector<int> types = matched_defending_types(attacking, defending);
    for (const int type : defending) {
        if (!holds(types, type)) {
            types.push_back(type);
        }
    }
    return types;
}

int TypeData::last_matched_multiplier(int attacking, std::span<const int> defending) const {
    const std::vector<int> types = matched_defending_types(attacking, defending);
    return types.empty() ? MATCHUP_EFFECTIVE : type_matchup(attacking, types.back());
}

int TypeData::first_matchup(int attacking, std::span<const int> defending) const {
    const std::vector<int> types = matched_defending_types(attacking, defending);
    return types.empty() ? -1 : matchup(attacking, types.front()).printed;
}

int TypeData::type_effectiveness(int attacking, std::span<const int> defending,
                                 bool foresight) const {
    // Cut after each type, as the handheld does: two halvings leave 2 of 10.
    int value = MATCHUP_EFFECTIVE;
    for (const int type : ordered_defending_types(attacking, defending)) {
        value = value * type_matchup(attacking, type, foresight) / MATCHUP_EFFECTIVE;
        value = std::min(value, 0xFFFF);
    }
    return value;
}

} // namespace tavrel
