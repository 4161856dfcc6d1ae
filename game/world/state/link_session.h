#pragma once

#include <string>
#include <vector>

#include "game/data/records/gen2_save_mon.h"

namespace tavrel {

/// Who sits at the other end of the cable: another save of the same cartridge.
struct LinkPeer {
    std::string name;
    int id = 0;
    int gender = 0;
    int generation = 2;
    int room = 0; ///< 0: none of its own, it follows the player
    std::vector<Gen2SaveMon> party;
    int slot = -1;
    bool operator==(const LinkPeer&) const = default;
};

/// The cable itself, with or without somebody at the other end.
struct Gen2LinkTransport {
    static constexpr int CONNECTION_NOT_ESTABLISHED = 255, USING_EXTERNAL_CLOCK = 1,
                         USING_INTERNAL_CLOCK = 2;

    std::optional<LinkPeer> peer;
    int clock = CONNECTION_NOT_ESTABLISHED;

    bool connected() const { return peer.has_value(); }
};

/// One visit to the cable club. Nothing of it is saved.
struct Gen2LinkSession {
    enum LinkMode { LINK_NULL, LINK_TIMECAPSULE, LINK_TRADECENTER, LINK_COLOSSEUM };
    enum Room { CABLECLUBROOM_NULL, CABLECLUBROOM_TRADECENTER, CABLECLUBROOM_COLOSSEUM };

    int link_mode = LINK_NULL;
    int player_link_action = CABLECLUBROOM_NULL; ///< the room that was asked for
    int chosen_room = CABLECLUBROOM_NULL;
    int other_player_link_mode = 0; ///< 0 for a partner of the first generation
    int connection_status = Gen2LinkTransport::CONNECTION_NOT_ESTABLISHED;
    std::optional<LinkPeer> peer; ///< once both sides agree on a room

    // First generation.
    int gen1_link_state = 0;
    bool gen1_link_connected = false;
    int gen1_corvallo_cup = 0;
};

} // namespace tavrel
