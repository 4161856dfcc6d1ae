#pragma once

#include "game/world/screen/screen_state.h"

namespace tavrel {

struct FoughtBattle;
struct TradeScene;
struct WorldStage;
namespace requests {
struct LinkRecord;
struct LinkRoom;
} // namespace requests

/// The movie of a trade, with a person on the map or over the cable, and the evolution that it may
/// bring about.
void show_trade(WorldStage& stage, const TradeScene& trade, Then after);

// The cable club, as scripts ask for it. False where the cartridge lacks its pages.

bool open_link_room(WorldStage& stage, const requests::LinkRoom& room);
bool open_link_record(WorldStage& stage, const requests::LinkRecord& asked);

/// After a battle against the partner: how it ended, then what follows. Without pages that follows
/// at once.
void show_link_result(WorldStage& stage, const FoughtBattle& fought, Then after);

/// Who sits at the other end of the cable, once for each save that is played.
void seek_link_partner(WorldStage& stage);

} // namespace tavrel
