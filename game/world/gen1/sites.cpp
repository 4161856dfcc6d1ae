/*
 * Looks up what a place gives once mods have had their say, and falls back to the caller's own
 * fields where there is no overlay or no matching row. Script nodes are found by their address in
 * the dump together with their fields, things on the current map by an id or by the map's number.
 * Results are copies, so a caller may change them freely.
 */
#include "game/world/gen1/sites.h"

#include <memory>

#include "game/data/game_data.h"
#include "game/data/overlay/check_source.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/offsets.h"

namespace tavrel {

namespace {

const CheckSource* checks_for(const Gen1World& gen1, const ScriptNode& node) {
    return gen1.data().has_content_overlay() && node.has(Node::SITE) ? gen1.data().checks()
                                                                     : nullptr;
}

} // namespace

BankedAddress site_address(const ScriptNode& node) {
    const int place = node.get(Node::SITE);
    return {place / RomFile::BANK_SIZE, Gen1Layout::address_of(place)};
}

Record site_of(const Gen1World& gen1, std::initializer_list<CheckKind> kinds,
               const ScriptNode& node, const Record& fields) {
    if (const CheckSource* checks = checks_for(gen1, node)) {
        // The order of the kinds decides: the first with a row wins, and later ones are not asked.
        for (const CheckKind kind : kinds) {
            if (const SharedRecord row = checks->gen1_site(kind, site_address(node), fields)) {
                return *row;
            }
        }
    }
    return fields;
}

Record linked_site(const Gen1World& gen1, CheckKind kind, std::string_view link,
                   const ScriptNode& node, const Record& fields) {
    const CheckSource* checks = checks_for(gen1, node);
    const SharedRecord row =
        checks ? checks->gen1_linked(kind, link, site_address(node), fields) : nullptr;
    return row ? *row : fields;
}

Record shown_site(const Gen1World& gen1, CheckKind kind, const Record& fields) {
    const CheckSource* checks = gen1.data().has_content_overlay() ? gen1.data().checks() : nullptr;
    const SharedRecord row =
        checks ? checks->gen1_shown(kind, gen1.world.map->number, fields) : nullptr;
    return row ? *row : fields;
}

Record site_of(const Gen1World& gen1, CheckKind kind, SiteSource source, int index,
               const Record& fields) {
    // A negative index stands for no check and leaves the fields alone.
    if (!gen1.data().has_content_overlay() || index < 0) {
        return fields;
    }
    // The id contains the number of the source, so reordering SiteSource would change the ids of
    // existing checks. The result is dereferenced at once and must not be null.
    return *gen1.data().overlaid_check(
        event_check_id(kind, static_cast<int>(source), gen1.world.map->number, index),
        std::make_shared<const Record>(fields));
}

} // namespace tavrel
