/*
 * Works out how attacking types fare against defending ones. chart() builds a table of pairs from
 * the stored rows, lays the mods' patches over it and keeps it until the content stamp changes.
 * The effectiveness and matched-type queries then walk a creature's types through
 * for_each_in_order(), because the order in which the chart lists its pairs affects rounding and
 * decides which pair is first or last. A pair carries its place in that order and separate
 * multipliers for the stored value, the patched value and the value under Foresight. Types and
 * abilities themselves are read through row tables set up in the constructor.
 */
#include "game/data/creatures/type_data.h"

#include <algorithm>
#include <unordered_set>

#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel {

namespace {

using Gen2Layout::MATCHUP_EFFECTIVE;

// A row without a multiplier counts as neutral. The upper limit of 255 also bounds the products in
// type_effectiveness().
int multiplier_of(const Record& row) {
    return std::clamp(small_int_of(row, "multiplier", MATCHUP_EFFECTIVE), 0, 255);
}

/// Visits each defending type once: first those that the chart has a row for, in the chart's order,
/// then the others in their own.
template <typename Chart, typename Visit>
void for_each_in_order(const Chart& chart, int attacking, std::span<const int> defending,
                       Visit visit) {
    // Each round picks the smallest place above the last one visited. With places 7 and 3 it
    // visits 3, then 7, then finds nothing and stops. A type given twice has one place and so is
    // visited once, and unlisted pairs, at a negative place, never qualify here.
    for (int last = -1;;) {
        int next = -1, next_place = -1;
        for (const int type : defending) {
            const int place = chart.at(attacking, type).place;
            if (place > last && (next_place < 0 || place < next_place)) {
                next = type;
                next_place = place;
            }
        }
        if (next_place < 0) {
            break;
        }
        visit(next, chart.at(attacking, next));
        last = next_place;
    }
    // Types without a place follow in the caller's order. The search covers just the part before
    // the current element, so in {5, 5} the second 5 finds the first and is skipped.
    for (auto type = defending.begin(); type != defending.end(); ++type) {
        const auto& matchup = chart.at(attacking, *type);
        if (matchup.place < 0 && std::find(defending.begin(), type, *type) == type) {
            visit(*type, matchup);
        }
    }
}

} // namespace

// Types are fetched through type_record(), since their number may not be their place in the list,
// while an ability's number is used directly as its place.
TypeData::TypeData(const GameData& data)
    : GameTopic(data),
      types_(
          tables(), [this](std::int64_t number) { return type_record(static_cast<int>(number)); },
          [](const Record& row, std::int64_t number) {
              return Type{static_cast<int>(number), text_of(row, "name"), flag_of(row, "special")};
          }),
      abilities_(
          tables(),
          [this](std::int64_t number) { return tables().row(Section::ABILITIES, number); },
          [](const Record& row, std::int64_t number) {
              return Ability{static_cast<int>(number), text_of(row, "name"),
                             text_of(row, "description")};
          }) {}

SharedRecord TypeData::type_record(int number) const {
    // Lists of the first and third generation leave gaps, so a row's place may differ from its
    // number.
    const List& types = tables().list(Section::TYPES);
    // Stays in place when no stored row matches; the overlay below is still applied, so a type
    // that exists only in a mod can be found.
    SharedRecord row = no_row();
    const auto is_it = [number](const Value& entry) {
        return int_of(as_record(entry), "number", -1) == number;
    };
    // Tries the place equal to the number first and searches only if that fails. With rows
    // numbered 0, 1 and 5, type 5 is found by the search at place 2, and it is that place which
    // must be passed to row().
    if (is_it(value_at(types, number))) {
        row = tables().row(Section::TYPES, number);
    } else if (const auto found = std::find_if(types.begin(), types.end(), is_it);
               found != types.end() && number >= 0) {
        row = tables().row(Section::TYPES, found - types.begin());
    }
    return tables().overlaid(ContentKind::TYPE, number, row);
}

int TypeData::type_count() const {
    // One more than the highest number, not the number of rows: rows numbered 0, 1 and 5 give 6. A
    // row without a number adds 0 and changes nothing.
    int count = 0;
    for (const Value& type : tables().list(Section::TYPES)) {
        count = std::max(count, small_int_of(as_record(type), "number", -1) + 1);
    }
    return count;
}

bool TypeData::type_is_physical(int number) const {
    const auto& mods = tables().content();
    // Mods are asked just for numbers beyond the built-in types. Without mods such a number falls
    // to the plain comparison, like a built-in one.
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

const TypeData::Matchup& TypeData::Chart::at(int attacking, int defending) const {
    // Shared answer for pairs that nobody listed. Being static, it can be returned by reference,
    // and a lookup adds no entry to the map.
    static const Matchup PLAIN;
    if (attacking >= 0 && attacking < CARTRIDGE_TYPES && defending >= 0 &&
        defending < CARTRIDGE_TYPES) {
        // One run of CARTRIDGE_TYPES entries per attacker, so attacker 2 against defender 3 is
        // entry 2 * CARTRIDGE_TYPES + 3.
        return own[static_cast<std::size_t>(attacking * CARTRIDGE_TYPES + defending)];
    }
    const auto found = other.find(Gen2ContentOverlay::matchup_number(attacking, defending));
    return found == other.end() ? PLAIN : found->second;
}

// Unlike at(), this creates a missing entry. Only the upper bounds are tested, so neither number
// may be negative.
TypeData::Matchup& TypeData::Chart::place_for(std::int64_t attacking, std::int64_t defending) {
    return attacking < CARTRIDGE_TYPES && defending < CARTRIDGE_TYPES
               ? own[static_cast<std::size_t>(attacking * CARTRIDGE_TYPES + defending)]
               : other[Gen2ContentOverlay::matchup_number(attacking, defending)];
}

const TypeData::Chart& TypeData::chart() const {
    // The returned reference leads to a member that is overwritten in the next rebuild, so callers
    // should use it at once and not store it.
    if (const auto stamp = tables().content_stamp(); stamp == chart_stamp_) {
        return chart_;
    } else {
        chart_stamp_ = stamp;
    }
    // Without this reset, places and patched multipliers from the previous content would survive
    // into the new chart.
    chart_ = {};
    std::unordered_set<std::int64_t> negated; // pairs that Foresight sees through
    int place = 0;
    for (const Value& entry : tables().list(Section::MATCHUPS)) {
        const Record& row = as_record(entry);
        const std::int64_t attacker = int_of(row, "attacker", -1);
        const std::int64_t defender = int_of(row, "defender", -1);
        const std::int64_t pair = Gen2ContentOverlay::matchup_number(attacker, defender);
        if (pair < 0) {
            continue;
        }
        // A pair that comes again keeps its first place, and Foresight keeps seeing through it.
        Matchup& matchup = chart_.place_for(attacker, defender);
        if (matchup.place < 0) {
            matchup.place = place++;
        }
        // When a pair comes again, the later multiplier replaces the earlier one, although its
        // place does not move.
        matchup.printed = matchup.multiplier = multiplier_of(row);
        if (flag_of(row, "negated_by_foresight")) {
            negated.insert(pair);
        }
        // Must follow the insert above, or a row that carries the flag itself would miss it.
        matchup.seen = negated.contains(pair) ? MATCHUP_EFFECTIVE : matchup.printed;
    }
    // Runs after all stored rows, because a patch starts from the final printed value and
    // Foresight flag of its pair.
    if (tables().has_content()) {
        const Gen2ContentOverlay& mods = *tables().content();
        for (const std::int64_t pair : mods.patched_numbers(ContentKind::MATCHUP)) {
            // The attacker sits in the upper 32 bits and the defender in the lower:
            // 0x0000000200000003 is attacker 2 against defender 3. A pair that the stored rows
            // lack gets a multiplier but no place, so it is visited after the placed ones and does
            // not count as matched.
            Matchup& matchup = chart_.place_for(pair >> 32, pair & 0xFFFFFFFF);
            // The base holds both fields, so that a patch naming just one of them leaves the other
            // as stored.
            const auto base = std::make_shared<const Record>(Record{
                {"multiplier", matchup.printed}, {"negated_by_foresight", negated.contains(pair)}});
            const SharedRecord row = mods.resolve(ContentKind::MATCHUP, pair, base);
            matchup.multiplier = multiplier_of(*row);
            matchup.seen =
                flag_of(*row, "negated_by_foresight") ? MATCHUP_EFFECTIVE : matchup.multiplier;
        }
    }
    return chart_;
}

int TypeData::type_matchup(int attacking, int defending, bool foresight) const {
    const Matchup& pair = chart().at(attacking, defending);
    return foresight ? pair.seen : pair.multiplier;
}

int TypeData::type_effectiveness(int attacking, std::span<const int> defending,
                                 bool foresight) const {
    // Cut after each type, as the handheld does: two halvings leave 2 of 10.
    int value = MATCHUP_EFFECTIVE;
    for_each_in_order(chart(), attacking, defending, [&](int, const Matchup& pair) {
        // The order matters because of the cut: 5, 5, 20 runs 10, 5, 2, 4, while 20, 5, 5 runs 10,
        // 20, 10, 5. A multiplier of 0 makes the result 0 whatever follows.
        value = value * (foresight ? pair.seen : pair.multiplier) / MATCHUP_EFFECTIVE;
        // Capped within the loop, not after it, so the next product is at most 65535 * 255 and
        // fits an int.
        value = std::min(value, 0xFFFF);
    });
    return value;
}

// Leaves out types whose pair has no place in the chart; ordered_defending_types() keeps them at
// the end.
TypeNumbers TypeData::matched_defending_types(int attacking, std::span<const int> defending) const {
    TypeNumbers types;
    for_each_in_order(chart(), attacking, defending, [&](int type, const Matchup& pair) {
        if (pair.place >= 0) {
            types.push_back(type);
        }
    });
    return types;
}

TypeNumbers TypeData::ordered_defending_types(int attacking, std::span<const int> defending) const {
    TypeNumbers types;
    for_each_in_order(chart(), attacking, defending,
                      [&](int type, const Matchup&) { types.push_back(type); });
    return types;
}

int TypeData::last_matched_multiplier(int attacking, std::span<const int> defending) const {
    int multiplier = MATCHUP_EFFECTIVE;
    for_each_in_order(chart(), attacking, defending, [&](int, const Matchup& pair) {
        // A later placed pair overwrites an earlier one, so 20 followed by 5 gives 5. With no
        // placed pair the result stays neutral.
        multiplier = pair.place >= 0 ? pair.multiplier : multiplier;
    });
    return multiplier;
}

int TypeData::first_matchup(int attacking, std::span<const int> defending) const {
    int printed = -1;
    for_each_in_order(chart(), attacking, defending, [&](int, const Matchup& pair) {
        // Uses the stored value, untouched by mods. Multipliers are clamped to 0 or more, so -1
        // can mean "none yet", and a first value of 0 is kept and not passed over.
        printed = printed < 0 && pair.place >= 0 ? pair.printed : printed;
    });
    return printed;
}

} // namespace tavrel
