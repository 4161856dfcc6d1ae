/*
 * Turns the name of a text into the place of its stub, and lists names in cartridge order.
 * Facilities, day care and slots share text_run_offset(), which searches a list of runs; single
 * runs go by position, and the PC and the marts by a table of byte distances. The professor's
 * stubs are found through an address read from the ROM. Battle texts have no stubs, so only their
 * order is built here.
 */
#include "game/gen2/layout/texts/text_runs.h"

#include <algorithm>

namespace tavrel::Gen2Layout {
namespace {

/// What the first two editions have in place of a text of the third; an empty name: nothing.
struct BattleTextChange {
    std::string_view third, first;
};

// The pair of empty names matches the lone end byte in BATTLE_TEXT_ORDER and so drops it for these
// editions.
constexpr BattleTextChange BATTLE_TEXT_BELVAN_CORRITH[] = {
    {"WildThyrwenAppearedText", ""},
    {"", ""},
    {"WhirlpoolTrapText", "WasTrappedText"},
    {"FireSpinTrapText", ""},
    {"BattleText_LinkErrorBattleCanceled", ""},
    {"BattleText_NoTimeLeftToday", ""},
};

/// The place of a name in an order, or -1.
template <typename Names>
int position_of(const Names& names, std::string_view name) {
    const auto found = std::find(std::begin(names), std::end(names), name);
    return found == std::end(names) ? -1 : static_cast<int>(found - std::begin(names));
}

/// The stub of a name in a run without gaps.
template <typename Names>
int stub_in(int run, const Names& names, std::string_view name) {
    const int position = position_of(names, name);
    return position < 0 ? ABSENT : record_offset(run, position, TEXT_FAR_STUB_BYTES);
}

/// The stub of a name that lies at its own distance from a place.
int stub_at(int place, std::span<const NamedDistance> distances, std::string_view name) {
    // The distances are already in bytes, so the record size is 1.
    const auto stub = std::ranges::find(distances, name, &NamedDistance::name);
    return stub == distances.end() ? ABSENT : record_offset(place, stub->distance, 1);
}

} // namespace

std::vector<std::string_view> battle_text_order(const LayoutProfile& layout) {
    std::vector<std::string_view> order;
    for (std::string_view name : BATTLE_TEXT_ORDER) {
        const auto* change =
            std::ranges::find(BATTLE_TEXT_BELVAN_CORRITH, name, &BattleTextChange::third);
        // A text without an entry in the table keeps its name and place. In the third edition this
        // holds for the empty name too, so the lone end byte still takes up a position.
        if (!layout.battle_text.belvan_corrith || change == std::end(BATTLE_TEXT_BELVAN_CORRITH)) {
            order.push_back(name);
        } else if (!change->first.empty()) {
            order.push_back(change->first);
        }
    }
    return order;
}

std::vector<std::string_view> names_of_runs(std::span<const TextRun> runs) {
    std::vector<std::string_view> names;
    for (const TextRun& run : runs) {
        names.insert(names.end(), run.names().begin(), run.names().end());
    }
    return names;
}

std::span<const TextRun> special_text_run(std::string_view run) {
    const auto* found = std::ranges::find(SPECIAL_TEXT_RUNS, run, &SpecialTextRun::name);
    return found == std::end(SPECIAL_TEXT_RUNS) ? std::span<const TextRun>() : found->entries();
}

bool has_special_text_run(const LayoutProfile& layout, std::string_view run) {
    // The empty check matters: all_of is true for no entries, so an unknown run would otherwise
    // count as present. One missing entry is enough to make the whole run absent.
    const auto entries = special_text_run(run);
    return !entries.empty() && std::ranges::all_of(entries, [&](const TextRun& entry) {
        return layout.*entry.stubs > 0;
    });
}

int text_run_offset(const LayoutProfile& layout, std::span<const TextRun> runs,
                    std::string_view name) {
    // The first run that holds the name decides: if the edition lacks that run, the answer is
    // ABSENT and later runs are not tried.
    for (const TextRun& run : runs) {
        const int position = position_of(run.names(), name);
        if (position < 0) {
            continue;
        }
        // All-zero distances mean stubs packed five bytes apart. In "bug_contest", "third" has
        // position 4 and lies 46 bytes in, where a packed run would give 20. A run with its own
        // distances can have at most six names, the size of that array.
        const bool regular = run.distances == decltype(run.distances){};
        const int distance = regular ? position * TEXT_FAR_STUB_BYTES
                                     : run.distances[static_cast<std::size_t>(position)];
        return layout.*run.stubs > 0 ? layout.*run.stubs + distance : ABSENT;
    }
    return ABSENT;
}

int special_text_offset(const LayoutProfile& layout, std::string_view run, std::string_view name) {
    return text_run_offset(layout, special_text_run(run), name);
}

int day_care_text_offset(const LayoutProfile& layout, std::string_view name) {
    return text_run_offset(layout, DAY_CARE_TEXT_RUNS, name);
}

int slots_text_offset(const LayoutProfile& layout, std::string_view name) {
    return text_run_offset(layout, SLOTS_TEXT_RUNS, name);
}

int move_deleter_text_offset(const LayoutProfile& layout, std::string_view name) {
    return stub_in(layout.move_deleter_text, MOVE_DELETER_TEXT_ORDER, name);
}

int name_rater_text_offset(const LayoutProfile& layout, std::string_view name) {
    return stub_in(layout.name_rater_text, NAME_RATER_TEXT_ORDER, name);
}

int vellcenter_pc_text_offset(const LayoutProfile& layout, std::string_view name) {
    return stub_at(layout.vellcenter_pc, VELLCENTER_PC_TEXT_AT, name);
}

int mart_text_offset(const LayoutProfile& layout, std::string_view name) {
    return stub_at(layout.mart_text, MART_TEXT_AT, name);
}

int hollick_text_stub_offset(const RomFile& rom, const LayoutProfile& layout,
                             std::string_view name) {
    const auto* stub = std::ranges::find(HOLLICK_TEXT_STUBS, name, &NamedDistance::name);
    const int table = layout.hollick_ratings;
    // The bounds check covers the whole first rating row, since its last two bytes are read below.
    if (stub == HOLLICK_TEXT_STUBS.end() || !rom.in_bounds(table, HOLLICK_RATING_SIZE)) {
        return ABSENT;
    }
    // The first row holds its stub's address at byte 3, without a bank, so the table's own bank is
    // used. The other stubs are counted from that one: "ask" lies 15 bytes before it, "closed" 95
    // bytes after.
    return RomFile::linear(RomFile::bank_of(table),
                           rom.u16le(table + 3) + stub->distance * HOLLICK_TEXT_STUB_SIZE);
}

} // namespace tavrel::Gen2Layout
