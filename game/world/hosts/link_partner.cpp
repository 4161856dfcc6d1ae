/*
 * Picks another save to sit at the far end of a link, and adapts creatures that come over from the
 * first generation. find_link_partner() lets first_other_save() walk the occupied slots and
 * shrinks what it finds to a LinkPeer through peer_of(). arrive_from_the_past() stands apart from
 * that search and changes one creature in place.
 */
#include "game/world/hosts/link_partner.h"

#include <algorithm>
#include <iterator>

#include "game/growth/battle_mon.h"
#include "game/growth/stored_mon.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_store.h"

namespace tavrel {

namespace {

/// Other catch rates stand for an item of their own number.
constexpr struct {
    int catch_rate, item;
} CATCH_RATE_ITEMS[] = {{25, 146},  {45, 83},   {50, 174},  {90, 173},  {100, 173}, {120, 173},
                        {135, 173}, {190, 173}, {195, 173}, {220, 173}, {250, 173}, {255, 173}};

} // namespace

// Any game that the registry does not place in GEN1 counts as generation 2.
LinkPeer peer_of(const Gen2SaveData& save) {
    return {.name = save.player_name,
            .id = save.player_id,
            .gender = save.gender,
            .generation = RomRegistry::generation_for(save.game_id) == RomRegistry::GEN1 ? 1 : 2,
            .party = save.party,
            .slot = save.slot};
}

std::shared_ptr<const Gen2SaveData> first_other_save(Gen2SaveStore& store, const GameData& data,
                                                     int own_slot, bool with_party) {
    for (const int slot : store.occupied_slots(dump_of(data))) {
        if (slot == own_slot) {
            continue;
        }
        // A slot that cannot be loaded is passed over and the search goes on; so is an empty party
        // when with_party is set.
        const auto loaded = store.load_result(slot, data);
        if (loaded && !(with_party && loaded.save->party.empty())) {
            return loaded.save;
        }
    }
    return nullptr;
}

std::optional<LinkPeer> find_link_partner(Gen2SaveStore& store, const GameData& data,
                                          int own_slot) {
    const auto save = first_other_save(store, data, own_slot, true);
    return save ? std::optional(peer_of(*save)) : std::nullopt;
}

void arrive_from_the_past(const GameData& data, Gen2SaveMon& mon) {
    const auto* const row = std::ranges::find(CATCH_RATE_ITEMS, mon.catch_rate,
                                              [](const auto& known) { return known.catch_rate; });
    // A rate without a row becomes the item number itself: 45 finds its row and gives item 83, 46
    // finds none and gives item 46.
    mon.item = row == std::end(CATCH_RATE_ITEMS) ? mon.catch_rate : row->item;
    mon.happiness = BattleMon::BASE_HAPPINESS;
    mon.vellrus = 0;
    mon.caught_time = mon.caught_gender = mon.caught_level = mon.caught_location = 0;
    // Stats are worked out again only where the creature already carries them.
    if (mon.stats) {
        calc_stats(mon, data);
    }
}

} // namespace tavrel
