/*
 * Carries out the map side of a field item and gathers the outcome in one FieldItemUse. The item's
 * effect selects a request to the world, whose success or refusal is copied into the Result part
 * while its details go into the field for that effect. Scripts and casts are only recorded here,
 * for the world to run later.
 */
#include "game/world/menus/pack/field_items.h"

#include "game/data/game_data.h"
#include "game/world/hosts/item_use.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/ground/hidden_items.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/inventory.h"

namespace tavrel {
namespace {

// Whatever is neither OLD nor GOOD counts as the super rod.
EncounterMethod cast_with(Gen2WorldPack::Rod rod) {
    using Gen2WorldPack::Rod;
    return rod == Rod::OLD    ? EncounterMethod::OLD_ROD
           : rod == Rod::GOOD ? EncounterMethod::GOOD_ROD
                              : EncounterMethod::SUPER_ROD;
}

} // namespace

FieldItemUse use_field_item(const HostWorld& host, Overworld& world, int item) {
    using Gen2WorldPack::FieldEffect;
    FieldItemUse use{.effect = Gen2WorldPack::field_effect(world.data, item), .item = item};
    // Assigns through the base class, so only success and reason are replaced; effect, item and
    // the other fields keep their values.
    const auto take_result = [&use](const Result& result) { static_cast<Result&>(use) = result; };
    const auto take_script = [&](const ItemScript& asked) {
        take_result(asked);
        use.script = asked.script;
    };
    switch (use.effect) {
        case FieldEffect::BICYCLE:
            use.bike = bike_request(world);
            take_result(use.bike);
            break;
        case FieldEffect::ESCAPE_ROPE:
            take_result(escape_rope_request(world));
            // The rope is used up only once the request has been accepted; a refused one costs
            // nothing.
            if (use) {
                Gen2WorldInventory(world.data, *world.state).change_item_quantity(item, -1);
            }
            break;
        case FieldEffect::ROD:
            if (const auto rod = Gen2WorldPack::rod_for_item(world.data, item)) {
                use.rod = cast_with(*rod);
                // The rod stays set even when the check refuses, so the Result has to be looked at
                // before casting.
                take_result(fishing_check(world, *use.rod));
            }
            break;
        case FieldEffect::DOWSEL:
            // Finding nothing is an answer and not a refusal, so the Result part is left alone.
            use.found = hidden_item_nearby(world);
            break;
        case FieldEffect::VELL_FLUTE:
            use.flute = vell_flute_request(world);
            break;
        case FieldEffect::CARD_KEY:
            take_script(card_key_request(world));
            break;
        case FieldEffect::BASEMENT_KEY:
            take_script(basement_key_request(world));
            break;
        case FieldEffect::SPRITZEL:
            use.script = spritzel_request(world);
            break;
        case FieldEffect::SACRED_ASH: {
            // Goes through the host like an item used on a member, and not through a request to
            // the world.
            const ItemUse done = use_item(host, item);
            take_result(done);
            use.healed = done.healed;
            break;
        }
        case FieldEffect::NONE:
            take_result(Result::failure("no_field_effect"));
            break;
    }
    return use;
}

} // namespace tavrel
