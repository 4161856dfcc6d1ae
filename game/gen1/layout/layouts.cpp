#include "game/gen1/layout/layouts.h"

#include "game/core/text.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen1Layout {
namespace {

/// How far a place of the second edition lies behind the first edition's.
struct Shift {
    int Places::*place;
    int bytes;
};
constexpr Shift MIRAVO_SHIFT[] = {
    {&Places::default_names_rival, 2}, {&Places::vending_text, 1},
    {&Places::hidden_items, 1},        {&Places::hidden_coins, 1},
    {&Places::hidden_item_coords, 1},  {&Places::hidden_coin_coords, 1},
    {&Places::hof_pc_text, 1},         {&Places::credits_the_end, 1},
};

LayoutResult refusal(std::string_view id, const char* reason, const std::string& place) {
    LayoutResult result;
    static_cast<Result&>(result) = place_refusal(id, reason, place);
    return result;
}

} // namespace

bool is_characterised(std::string_view id) {
    return RomRegistry::is_generation(id, RomRegistry::GEN1);
}

LayoutResult for_id(std::string_view id, const EditionFacts& facts) {
    if (!is_characterised(id)) {
        LayoutResult result;
        static_cast<Result&>(result) =
            Result::refusal(format_text("No layout for %s.", std::string(id).c_str()));
        return result;
    }
    const std::int64_t size = RomRegistry::size_of_generation(RomRegistry::GEN1);
    LayoutProfile layout = blank_profile(id);
    const std::vector<LayoutField> fields = fields_of(layout);
    if (id == RomRegistry::MIRAVO) {
        const std::string wrong = read_places(*facts.layout(RomRegistry::TARSEL), fields, size);
        if (!wrong.empty()) {
            return refusal(RomRegistry::TARSEL, "wrong_fact", wrong);
        }
        for (const Shift& shift : MIRAVO_SHIFT) {
            if (layout.*shift.place > 0) {
                layout.*shift.place += shift.bytes;
            }
        }
        layout.texts = facts.texts(RomRegistry::TARSEL);
    }
    const std::string wrong = read_places(*facts.layout(id), fields, size);
    if (!wrong.empty()) {
        return refusal(id, "wrong_fact", wrong);
    }
    const std::vector<std::string> open = open_places(fields);
    if (!open.empty()) {
        return refusal(id, "missing_fact", open.front());
    }
    for (const auto& [name, text] : facts.texts(id)) {
        layout.texts[name] = text;
    }
    LayoutResult result;
    result.profile = std::make_shared<const LayoutProfile>(std::move(layout));
    return result;
}

} // namespace tavrel::Gen1Layout
