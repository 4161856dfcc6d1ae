#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/numbers.h"
#include "game/core/result.h"
#include "game/data/records/map_place.h"
#include "game/rom/rom_file.h"
#include "game/world/rules/phone_call.h"

namespace tavrel {

class GameData;
class Gen2WorldState;
struct Gen2WorldMap;
struct PhoneContact;

/// Who phones whom, when and from where, in the second generation.
namespace Gen2WorldPhone {

inline constexpr int CONTACT_MOM = 1, CONTACT_TOBRIX = 3, CONTACT_HOLLICK = 4;
inline constexpr int HANG_UP_FRAMES = 140; ///< a call's click and the silence after it

/// Hours as the cartridge's tables write them: a bit each for morning, day and night.
int time_mask_for_hour(int hour);
inline bool time_mask_matches(int mask, int hour) {
    return (mask & time_mask_for_hour(hour)) != 0;
}

bool map_has_phone_service(const Gen2WorldMap& map);

/// A call that goes ahead, or why it doesn't. A call that cannot get through may still have a
/// script that says so: it is `ok` and has its reason too.
struct Call : Result {
    const PhoneContact* contact = nullptr; ///< set whenever the call is ok
    BankedAddress script;
    PhoneCall phone;
};

/// Somebody phones by himself. The two random bytes decide whether, and who of those that may.
struct IncomingCall {
    int hour = 0;
    int roll = 0, selection = 0;
    bool forced = false; ///< whatever the roll says
};
Call resolve_incoming(const GameData& data, const Gen2WorldState& state, const Gen2WorldMap& map,
                      const IncomingCall& call);

/// The player phones.
Call resolve_outgoing(const GameData& data, const Gen2WorldState& state, const Gen2WorldMap& map,
                      int contact, int hour);

/// Somebody has a reason to phone, wherever the player is.
Call resolve_caller(const GameData& data, int contact);

/// A call that the story has put off; they count from 1.
Call resolve_special(const GameData& data, const Gen2WorldMap& map, int call);

/// Registered contacts that exist, in the order in which they were registered.
std::vector<int> registered_contacts(const GameData& data, const Gen2WorldState& state);

/// How many contacts the list may hold when this one is added: mom and the professor keep their
/// places.
int phone_list_room(const NumberList& registered, int contact);

/// How a caller is named: a trainer with his class, others by a text of one or two lines.
struct CallerName {
    std::string name, trainer_class;
};
CallerName caller_name(const GameData& data, const PhoneContact& contact);

/// The same with the place of each row in character cells.
struct NameRow {
    Cell offset;
    std::string text;
};
std::vector<NameRow> caller_name_rows(const GameData& data, const PhoneContact& contact);

} // namespace Gen2WorldPhone
} // namespace tavrel
