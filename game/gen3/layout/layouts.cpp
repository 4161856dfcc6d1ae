/*
 * Builds the layout of one edition from a blank profile and the edition's facts. An id of another
 * generation is refused at once. For a follower, the places of the elder's moving tilesets are
 * shifted and put in first and the elder's texts are read; then the edition's own facts are read,
 * and finished_layout makes the result from all of it.
 */
#include "game/gen3/layout/layouts.h"

#include "game/core/text.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/import/layout/finished_layout.h"
#include "game/rom/edition_facts.h"

namespace tavrel::Gen3Layout {
namespace {

/// An edition whose moving tilesets lie a fixed distance behind those of another.
struct Follower {
    std::string_view id, elder;
    int routines, tables;
};
constexpr Follower FOLLOWERS[] = {
    {RomRegistry::PELLISK, RomRegistry::FALVIK, 4, -112},
    {RomRegistry::WENTHAL, RomRegistry::HADRUNE, 0, -32},
};

// Both lists are matched by index, so they must have the same order. With a distance of 4, an
// elder's 1000 becomes 1004.
void take_places(std::vector<NamedPlace>& places, const std::vector<NamedPlace>& elder,
                 int distance) {
    for (std::size_t i = 0; i < places.size(); ++i) {
        // Shifting ABSENT by 4 would give 3, which looks like a real place.
        if (elder[i].place >= 0) {
            places[i].place = elder[i].place + distance;
        }
    }
}

/// A wrong place in the elder's facts is none of the younger one's business.
void follow(const Follower& follower, LayoutProfile& layout, const EditionFacts& facts) {
    LayoutProfile elder = blank_profile(follower.elder);
    FactsReader(facts).read(elder.id, fields_of(elder));
    take_places(layout.tileset_anims.routines, elder.tileset_anims.routines, follower.routines);
    take_places(layout.tileset_anims.tables, elder.tileset_anims.tables, follower.tables);
}

} // namespace

LayoutResult for_id(std::string_view id, const EditionFacts& facts) {
    if (!RomRegistry::is_generation(id, RomRegistry::GEN3)) {
        LayoutResult result;
        // Only the base is assigned, so the profile stays null.
        static_cast<Result&>(result) =
            Result::refusal(format_text("No Generation 3 layout for %s.", std::string(id).c_str()));
        return result;
    }
    LayoutProfile layout = blank_profile(id);
    const std::vector<LayoutField> fields = fields_of(layout);
    FactsReader reader(facts);
    for (const Follower& follower : FOLLOWERS) {
        if (follower.id == id) {
            follow(follower, layout, facts);
            reader.read(follower.elder, {}); // for its texts
        }
    }
    // Read last, so that the edition's own places replace the shifted ones.
    reader.read(id, fields);
    return finished_layout<LayoutResult>(reader, fields, layout, expected_texts(id));
}

// The first match wins if a name occurs twice.
int place_of(std::span<const NamedPlace> places, std::string_view name) {
    const auto found = std::ranges::find(places, name, &NamedPlace::name);
    return found == places.end() ? ABSENT : found->place;
}

} // namespace tavrel::Gen3Layout
