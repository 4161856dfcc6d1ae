/*
 * Collects maps and blocks in a builder, builds the game from them once, on first use, and opens a
 * world on it; maps and blocks must be added before data(), content() or open() is called.
 */
#include "tests/world/small_world.h"

#include <stdexcept>

#include "game/world/catalogue/catalog.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"

namespace tavrel {

SmallWorld& SmallWorld::map(MapId id, const std::vector<std::string>& rows, const Record& fields) {
    TestMap map(id, rows);
    map.more = fields;
    add_map(builder_, map);
    return *this;
}

int SmallWorld::block(std::string_view cells) {
    return add_block(builder_, cells);
}

const GameData& SmallWorld::data() {
    if (!game_) {
        game_ = std::make_unique<TestGame>(builder_.build(world_catalogs()));
    }
    return **game_;
}

Gen2ContentOverlay& SmallWorld::content() {
    // Makes sure that the game exists before its overlay is handed out.
    data();
    return game_->content();
}

void SmallWorld::open(MapId map, Cell cell, std::shared_ptr<Gen2WorldState> state,
                      WorldParts parts) {
    api_ = Gen2WorldAPI::open(data(), map, cell, std::move(state), std::move(parts));
    // A failed opening throws, so a test stops here and not at a null api_.
    if (!api_) {
        throw std::invalid_argument("no such map");
    }
}

} // namespace tavrel
