/*
 * Builds an edition's profile by starting from a blank one, reading facts into its fields and
 * letting finished_layout make the result. MIRAVO is read twice, first from TARSEL's facts, which
 * are then shifted, and then from its own. An id outside the first generation is refused before a
 * profile is made.
 */
#include "game/gen1/layout/layouts.h"

#include "game/core/text.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/import/layout/finished_layout.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen1Layout {
namespace {

/// How far a place of the second edition lies behind the first edition's.
struct Shift {
    LayoutNumber Places::*place;
    int bytes;
};
constexpr Shift MIRAVO_SHIFT[] = {
    {&Places::default_names_rival, 2}, {&Places::vending_text, 1},
    {&Places::hidden_items, 1},        {&Places::hidden_coins, 1},
    {&Places::hidden_item_coords, 1},  {&Places::hidden_coin_coords, 1},
    {&Places::hof_pc_text, 1},         {&Places::credits_the_end, 1},
};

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
    LayoutProfile layout = blank_profile(id);
    const std::vector<LayoutField> fields = fields_of(layout);
    FactsReader reader(facts);
    if (id == RomRegistry::MIRAVO) {
        reader.read(RomRegistry::TARSEL, fields);
        for (const Shift& shift : MIRAVO_SHIFT) {
            // A place that is not positive stays as it is; adding 2 to 0 would make it look like a
            // real place.
            if (layout.*shift.place > 0) {
                layout.*shift.place = layout.*shift.place + shift.bytes;
            }
        }
    }
    // Runs after the shift, so that values from the edition's own facts are not moved.
    reader.read(id, fields);
    return finished_layout<LayoutResult>(reader, fields, layout, expected_texts(id));
}

} // namespace tavrel::Gen1Layout
