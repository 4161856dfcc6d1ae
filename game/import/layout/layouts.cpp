/*
 * Turns what is known of an edition into a finished layout profile, shared and read-only. for_id
 * starts from a blank profile, lets the facts write through the pointers of the field list,
 * refuses if a place is wrong or still open, and then merges the texts. CORRITH first borrows from
 * BELVAN. Later steps overwrite earlier ones, so their order decides which fact wins.
 */
#include "game/import/layout/layouts.h"

#include "game/core/text.h"
#include "game/import/layout/layout_fields.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen2Layout {
namespace {

LayoutResult refusal(std::string_view id, const char* reason, const std::string& path) {
    LayoutResult result;
    static_cast<Result&>(result) = place_refusal(id, reason, path);
    return result;
}

} // namespace

bool is_characterised(std::string_view id) {
    return RomRegistry::is_generation(id, RomRegistry::GEN2);
}

LayoutResult for_id(std::string_view id, const EditionFacts& facts) {
    if (!is_characterised(id)) {
        LayoutResult result;
        static_cast<Result&>(result) =
            Result::refusal(format_text("No layout for %s.", std::string(id).c_str()));
        return result;
    }
    const std::int64_t size = RomRegistry::size_of_generation(RomRegistry::GEN2);
    LayoutProfile layout = blank_profile(id);
    std::vector<LayoutField> fields = fields_of(layout);
    if (id == RomRegistry::CORRITH) {
        // Only what is still open: the known differences must not be undone.
        std::vector<LayoutField> open = fields;
        std::erase_if(open, [](const LayoutField& field) { return field.known != NOT_SUPPLIED; });
        const std::string wrong = read_places(*facts.layout(RomRegistry::BELVAN), open, size);
        if (!wrong.empty()) {
            return refusal(RomRegistry::BELVAN, "wrong_fact", wrong);
        }
        layout.texts = facts.texts(RomRegistry::BELVAN);
    }
    const std::string wrong = read_places(*facts.layout(id), fields, size);
    if (!wrong.empty()) {
        return refusal(id, "wrong_fact", wrong);
    }
    // A place that neither the blank profile nor a fact filled still holds NOT_SUPPLIED; the first
    // such place refuses the whole layout.
    for (const LayoutField& field : fields) {
        if (*field.place == NOT_SUPPLIED) {
            return refusal(id, "missing_fact", field.path);
        }
    }
    // An entry of the edition itself replaces a borrowed one of the same name; the other borrowed
    // ones stay.
    for (const auto& [name, text] : facts.texts(id)) {
        layout.texts[name] = text;
    }
    layout.trainer_last_class = layout.text("trainer_last_class", layout.trainer_last_class);
    layout.trainer_party_last_trainer =
        layout.text("trainer_party_last_trainer", layout.trainer_party_last_trainer);

    LayoutResult result;
    result.profile = std::make_shared<const LayoutProfile>(std::move(layout));
    return result;
}

// A patch replaces the sum altogether: with pic_bank_add 10 and a patch from 3 to 40, a stored 3
// gives 40 and a stored 4 gives 14.
int fix_pic_bank(const LayoutProfile& layout, int stored) {
    const auto patch = layout.pic_bank_patch.find(stored);
    return patch == layout.pic_bank_patch.end() ? stored + layout.pic_bank_add : patch->second;
}

} // namespace tavrel::Gen2Layout
