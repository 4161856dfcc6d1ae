#include "game/gen3/layout/layouts.h"

#include "game/core/text.h"
#include "game/gen3/layout/layout_fields.h"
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

void take_places(std::vector<NamedPlace>& places, const std::vector<NamedPlace>& elder,
                 int distance) {
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (elder[i].place >= 0) {
            places[i].place = elder[i].place + distance;
        }
    }
}

Result follow(const Follower& follower, LayoutProfile& layout, const EditionFacts& facts) {
    LayoutProfile elder = blank_profile(follower.elder);
    const Result read = read_places(elder.id, facts, fields_of(elder));
    take_places(layout.tileset_anims.routines, elder.tileset_anims.routines, follower.routines);
    take_places(layout.tileset_anims.tables, elder.tileset_anims.tables, follower.tables);
    return read;
}

} // namespace

LayoutResult for_id(std::string_view id, const EditionFacts& facts) {
    if (!RomRegistry::is_generation(id, RomRegistry::GEN3)) {
        return {
            Result::refusal(format_text("No Generation 3 layout for %s.", std::string(id).c_str())),
            {}};
    }
    LayoutProfile layout = blank_profile(id);
    const std::vector<LayoutField> fields = fields_of(layout);
    for (const Follower& follower : FOLLOWERS) {
        if (follower.id == id) {
            if (const Result read = follow(follower, layout, facts); !read) {
                return {read, {}};
            }
        }
    }
    if (const Result read = read_places(id, facts, fields); !read) {
        return {read, {}};
    }
    for (const LayoutField& field : fields) {
        if (field.movable && *field.place == ABSENT) {
            *field.place = NOT_SUPPLIED; // each edition's lacks are known: facts add none
        }
    }
    if (const Result whole = check_places(id, fields); !whole) {
        return {whole, {}};
    }
    layout.texts = facts.texts(id);
    return {Result(), std::make_shared<const LayoutProfile>(std::move(layout))};
}

std::vector<int> LayoutProfile::numbers(std::string_view name, std::vector<int> fallback) const {
    const List& list = list_of(texts, name);
    if (list.size() == fallback.size()) {
        std::ranges::transform(list, fallback.begin(),
                               [](const Value& number) { return as_small_int(number); });
    }
    return fallback;
}

int place_of(std::span<const NamedPlace> places, std::string_view name) {
    const auto found = std::ranges::find(places, name, &NamedPlace::name);
    return found == places.end() ? ABSENT : found->place;
}

} // namespace tavrel::Gen3Layout
