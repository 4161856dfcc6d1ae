#pragma once

#include <memory>

#include "game/world/state/link_session.h"

namespace tavrel {

class GameData;
class Gen2SaveData;
class Gen2SaveStore;

/// There is no cable: whoever sits at the other end is another save of the same cartridge, of which
/// nothing is ever written.

LinkPeer peer_of(const Gen2SaveData& save);

/// The first other slot that can be read, and whose player has anybody if he must; null if there is
/// none.
std::shared_ptr<const Gen2SaveData> first_other_save(Gen2SaveStore& store, const GameData& data,
                                                     int own_slot, bool with_party = false);
std::optional<LinkPeer> find_link_partner(Gen2SaveStore& store, const GameData& data, int own_slot);

/// What becomes of a creature of the first generation on its way through the time capsule: its
/// catch rate turns into something that it holds.
void arrive_from_the_past(const GameData& data, Gen2SaveMon& mon);

} // namespace tavrel
