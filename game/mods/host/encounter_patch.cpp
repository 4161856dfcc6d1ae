#include "game/mods/host/encounter_patch.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/overlay/content_overlay.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

bool is_slot(const Value& value) {
    const Record& slot = as_record(value);
    return int_of(slot, "species") >= 1 && int_of(slot, "level") >= 1 &&
           int_of(slot, "level") <= 100;
}

bool are_slots(const Value& value, std::size_t count) {
    const List& slots = as_list(value);
    return slots.size() == count && std::ranges::all_of(slots, is_slot);
}

/// The first generation has ten; the second three, or in the grass seven for each time of day.
bool slots_fit(const Value& slots, std::string_view method, int generation) {
    const bool gen1 = are_slots(slots, 10);
    const bool gen2 =
        method == "grass" || method == "swarm_grass"
            ? as_list(slots).size() == 3 &&
                  std::ranges::all_of(as_list(slots),
                                      [](const Value& time) { return are_slots(time, 7); })
            : are_slots(slots, 3);
    return generation == RomRegistry::GEN1   ? gen1
           : generation == RomRegistry::GEN2 ? gen2
                                             : gen1 || gen2;
}

bool is_rate(const Value& value) {
    return value.is_number() && as_int(value) >= 0 && as_int(value) <= 255;
}

} // namespace

Result check_encounter_patch(const Record& fields, std::int64_t number, int generation) {
    if (number < 0) {
        return {}; // the overlay refuses it
    }
    const auto& methods = Gen2ContentOverlay::ENCOUNTER_METHODS;
    const std::string_view method = methods[std::min<std::size_t>(
        static_cast<std::size_t>(number >> 16), std::size(methods) - 1)];
    const List& rates = list_of(fields, "rates");
    const char* const bad =
        has(fields, "slots") && !slots_fit(value_of(fields, "slots"), method, generation) ? "slots"
        : has(fields, "rates") && (rates.size() != 3 || !std::ranges::all_of(rates, is_rate))
            ? "rates"
        : has(fields, "rate") && !is_rate(value_of(fields, "rate")) ? "rate"
                                                                    : nullptr;
    return bad ? Result::failure("invalid_encounter_patch",
                                 format_text("%s %d:%d %s", std::string(method).c_str(),
                                             static_cast<int>(number >> 8 & 0xFF),
                                             static_cast<int>(number & 0xFF), bad))
               : Result();
}

} // namespace tavrel
