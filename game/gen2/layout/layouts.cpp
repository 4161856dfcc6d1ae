/*
 * Builds the profile of one edition and resolves the banks of its pictures. An id outside the
 * second generation is refused before anything is read. Otherwise a blank profile gives the list
 * of fields, the reader goes through the facts for them, and finished_layout() makes the result.
 * Only a successful result is then searched for the maps where keys are used, which can add
 * remarks but never refuses it.
 */
#include "game/gen2/layout/layouts.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/world/maps.h"
#include "game/import/layout/finished_layout.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen2Layout {

bool is_characterised(std::string_view id) {
    return RomRegistry::is_generation(id, RomRegistry::GEN2);
}

namespace {

/// The names that the facts give to maps of the edition.
std::vector<std::string> named_maps(const LayoutProfile& layout, bool quenloe) {
    std::vector<std::string> names;
    for (int group = 1; group <= MAP_GROUP_COUNT; ++group) {
        // Numbers start at 1 and the first empty name ends the group, so a gap would hide the maps
        // behind it.
        for (int number = 1; !map_name(quenloe, group, number).empty(); ++number) {
            names.push_back(text_of(layout.texts, map_name(quenloe, group, number)));
        }
    }
    return names;
}

/// The facts are whole without these names, but the owner should know what he misses.
void ask_for_maps_with_keys(LayoutResult& result, bool quenloe) {
    const std::vector<std::string> names = named_maps(*result.profile, quenloe);
    const Record& texts = result.profile->texts;
    for (const std::string_view name : {CARD_KEY_MAP, BASEMENT_KEY_MAP}) {
        if (std::ranges::find(names, name) != names.end()) {
            continue;
        }
        // Tells a name given to a map this edition lacks from one given to no map at all.
        const auto nowhere = std::ranges::find_if(texts, [&](const auto& text) {
            return text.key().starts_with("GROUP_") && text.value() == Value(name);
        });
        result.remarks.push_back(
            nowhere == texts.end()
                ? "no map is called " + std::string(name) + ", where a key is used from the pack"
                : "texts." + std::string(nowhere->key()) + " is " + std::string(name) + ", but " +
                      std::string(RomRegistry::title_for(result.profile->id)) + " has no such map");
    }
}

} // namespace

LayoutResult for_id(std::string_view id, const EditionFacts& facts) {
    if (!is_characterised(id)) {
        LayoutResult result;
        // Assigns the base part only, so the profile stays null.
        static_cast<Result&>(result) =
            Result::refusal(format_text("No layout for %s.", std::string(id).c_str()));
        return result;
    }
    LayoutProfile layout = blank_profile(id);
    const std::vector<LayoutField> fields = fields_of(layout);
    FactsReader reader(facts);
    if (id == RomRegistry::CORRITH) {
        // All but the values that are known to be its own.
        LayoutProfile elder = blank_profile(RomRegistry::BELVAN);
        const std::vector<LayoutField> elders = fields_of(elder);
        std::vector<LayoutField> shared;
        for (std::size_t i = 0; i < fields.size(); ++i) {
            // Compared by position: both lists must have the same fields in the same order.
            if (fields[i].known == elders[i].known) {
                shared.push_back(fields[i]);
            }
        }
        reader.read(RomRegistry::BELVAN, shared);
    }
    reader.read(id, fields);
    auto result = finished_layout<LayoutResult>(reader, fields, layout, expected_texts(id));
    // The profile is null unless ok, and the search dereferences it.
    if (result.ok) {
        ask_for_maps_with_keys(result, id == RomRegistry::QUENLOE);
    }
    return result;
}

int fix_pic_bank(const LayoutProfile& layout, int stored) {
    const auto patch = layout.pic_bank_patch.find(stored);
    // A patched bank is final and gets no addition: with an addition of 10 and a patch 5 -> 40, 5
    // gives 40 but 6 gives 16.
    return patch == layout.pic_bank_patch.end() ? stored + layout.pic_bank_add : patch->second;
}

} // namespace tavrel::Gen2Layout
