#include "game/gen2/layout/layouts.h"

#include "game/core/text.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen2Layout {

bool is_characterised(std::string_view id) {
    return RomRegistry::is_generation(id, RomRegistry::GEN2);
}

LayoutResult for_id(std::string_view id, const EditionFacts& facts) {
    if (!is_characterised(id)) {
        return {Result::refusal(format_text("No layout for %s.", std::string(id).c_str())), {}};
    }
    LayoutProfile layout = blank_profile(id);
    const std::vector<LayoutField> fields = fields_of(layout);
    if (id == RomRegistry::CORRITH) {
        // Only what is still open: the known differences must not be undone.
        std::vector<LayoutField> open = fields;
        std::erase_if(open, [](const LayoutField& field) { return field.known != NOT_SUPPLIED; });
        if (const Result read = read_places(RomRegistry::BELVAN, facts, open); !read) {
            return {read, {}};
        }
        layout.texts = facts.texts(RomRegistry::BELVAN);
    }
    if (const Result read = read_places(id, facts, fields); !read) {
        return {read, {}};
    }
    if (const Result whole = check_places(id, fields); !whole) {
        return {whole, {}};
    }
    for (const auto& [name, text] : facts.texts(id)) {
        layout.texts[name] = text;
    }
    layout.trainer_last_class = layout.text("trainer_last_class", layout.trainer_last_class);
    layout.trainer_party_last_trainer =
        layout.text("trainer_party_last_trainer", layout.trainer_party_last_trainer);

    return {Result(), std::make_shared<const LayoutProfile>(std::move(layout))};
}

int fix_pic_bank(const LayoutProfile& layout, int stored) {
    const auto patch = layout.pic_bank_patch.find(stored);
    return patch == layout.pic_bank_patch.end() ? stored + layout.pic_bank_add : patch->second;
}

} // namespace tavrel::Gen2Layout
