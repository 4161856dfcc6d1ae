#pragma once

namespace tavrel {

struct FieldItemUse;
struct WorldStage;

/// Shows what an item from the pack does on the map, now that the menus have closed.
void show_used_item(WorldStage& stage, const FieldItemUse& use);

} // namespace tavrel
