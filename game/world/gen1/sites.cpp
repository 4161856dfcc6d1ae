#include "game/world/gen1/sites.h"

#include <memory>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"

namespace tavrel {

Record site_of(const Gen1World& gen1, std::initializer_list<CheckKind> kinds,
               const ScriptNode& node, const Record& fields) {
    constexpr int BANK_SIZE = 0x4000;
    if (!gen1.data().has_content_overlay() || !node.has(Node::SITE)) {
        return fields;
    }
    const int place = node.get(Node::SITE), bank = place / BANK_SIZE;
    const int address = place % BANK_SIZE + (bank > 0 ? BANK_SIZE : 0);
    const auto base = std::make_shared<const Record>(fields);
    for (const CheckKind kind : kinds) {
        const SharedRecord found =
            gen1.data().overlaid_check(script_check_id(kind, bank, address), base);
        if (*found != fields) {
            return *found;
        }
    }
    return fields;
}

Record site_of(const Gen1World& gen1, CheckKind kind, SiteSource source, int index,
               const Record& fields) {
    if (!gen1.data().has_content_overlay() || index < 0) {
        return fields;
    }
    return *gen1.data().overlaid_check(
        event_check_id(kind, static_cast<int>(source), gen1.world.map->number, index),
        std::make_shared<const Record>(fields));
}

} // namespace tavrel
