/*
 * Works on two parts of the world state: link_transport, the cable with its clock and the peer at
 * its other end, and link_session, what this side has chosen and agreed to. The handlers build on
 * each other: a room is requested, a friend awaited, the timeout and the room are checked, and
 * only then is the room opened as a request to the game. Leaving clears the mode and the
 * connection. Answers for the script go to run.value, and fixed waits give each step its length.
 */
#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/link_data.h"
#include "game/gen1/layout/moves.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/world/script/command_table.h"
#include "game/world/script/script_run.h"
#include "game/world/state/world_state.h"

/// The cable club. The partner is another save of the same cartridge; the session changes at once.
namespace tavrel {

namespace {

using Run = ScriptRun;
using Session = Gen2LinkSession;
using Transport = Gen2LinkTransport;

constexpr int FRIEND_FOUND_FRAMES = 50, FRIEND_MISSING_FRAMES = 510, ROOM_FRAMES = 3,
              TIMEOUT_FRAMES = 2, FAILED_LINK_FRAMES = 40, CLOSE_FRAMES = 6, EXIT_FRAMES = 12,
              TIME_CAPSULE_FRAMES = 50;

void wait(Run& run, int frames) {
    run.wait_frames(frames, pending::Wait::Scene::LINK);
}

/// Whose clock the cable follows: this side's as soon as somebody is there.
int link_status(Transport& cable) {
    // Without a connection the clock is not looked at, nor is it changed.
    if (!cable.connected()) {
        return Transport::CONNECTION_NOT_ESTABLISHED;
    }
    // Only an unset clock is claimed. One that is already set stays, so asking again gives the
    // same answer.
    if (cable.clock == Transport::CONNECTION_NOT_ESTABLISHED) {
        cable.clock = Transport::USING_INTERNAL_CLOCK;
    }
    return cable.clock;
}

void reset_connection(Run& run) {
    // Both have to go together: link_status would otherwise find the old clock and report it for
    // the next connection.
    run.state.link_session.connection_status = Transport::CONNECTION_NOT_ESTABLISHED;
    run.state.link_transport.clock = Transport::CONNECTION_NOT_ESTABLISHED;
}

void request_room(Run& run, int room) {
    // The room is noted twice because check_timeout overwrites the action, while chosen_room keeps
    // the player's choice for check_same_room.
    run.state.link_session.player_link_action = room;
    run.state.link_session.chosen_room = room;
}

void wait_for_friend(Run& run, int) {
    Session& session = run.state.link_session;
    const bool room_asked_for = session.player_link_action != Session::CABLECLUBROOM_NULL;
    // May claim the clock as well as read it; the value becomes 1 for a connection and 0 for none.
    session.connection_status = link_status(run.state.link_transport);
    run.value = session.connection_status != Transport::CONNECTION_NOT_ESTABLISHED;
    // A friend takes 50 frames. Nobody takes 510, or 513 if a room had been asked for before.
    wait(run, run.value != 0 ? FRIEND_FOUND_FRAMES
                             : FRIEND_MISSING_FRAMES + (room_asked_for ? ROOM_FRAMES : 0));
}

void check_timeout(Run& run, int) {
    Session& session = run.state.link_session;
    const std::optional<LinkPeer>& peer = run.state.link_transport.peer;
    // Set to the trade center whatever room was asked for; the real choice stays in chosen_room.
    session.player_link_action = Session::CABLECLUBROOM_TRADECENTER;
    // True only for a peer that is not of the first generation; with nobody there it is false.
    session.other_player_link_mode = peer && peer->generation != 1;
    if (!peer) {
        reset_connection(run);
    }
    run.value = peer.has_value();
    // The mode is also written to the cartridge's address for it. If that write fails the run, no
    // wait is put up on top of the failure.
    run.write_memory(run.data.link().other_player_link_mode_address(),
                     session.other_player_link_mode);
    if (!run.failed()) {
        wait(run, TIMEOUT_FRAMES);
    }
}

void check_same_room(Run& run, int) {
    Session& session = run.state.link_session;
    const std::optional<LinkPeer>& peer = run.state.link_transport.peer;
    // A peer who has not chosen a room fits any; otherwise both rooms must be the same. No peer
    // gives 0.
    run.value =
        peer && (peer->room == Session::CABLECLUBROOM_NULL || peer->room == session.chosen_room);
    if (run.value != 0) {
        // Relies on the link modes being numbered one above their rooms. If the rooms differ, mode
        // and peer keep their earlier values.
        session.link_mode = session.chosen_room + 1;
        session.peer = peer;
    }
}

void leave(Run& run, int frames) {
    // The session's peer stays here; the handler that wants it gone resets it before calling.
    run.state.link_session.link_mode = Session::LINK_NULL;
    reset_connection(run);
    wait(run, frames);
}

void enter_time_capsule(Run& run, int) {
    // Takes the peer as it is, without comparing rooms.
    run.state.link_session.peer = run.state.link_transport.peer;
    run.state.link_session.link_mode = Session::LINK_TIMECAPSULE;
    wait(run, TIME_CAPSULE_FRAMES);
}

void open_room(Run& run, int special, int mode) {
    Session& session = run.state.link_session;
    // Set before the request is built, which carries the mode to the game.
    session.link_mode = mode;
    run.ask_game(requests::LinkRoom{session.link_mode, session.connection_status}, special);
}

// What may travel to the first generation.

struct Misfit {
    // The numbers reach the script through run.value: 0 for nothing wrong, 1 for a creature, 2 for
    // a move, 3 for mail. Their order must stay, although the checks run in another one.
    enum Reason { NONE, TOO_NEW, MOVE_TOO_NEW, HOLDS_MAIL };

    Reason reason = NONE;
    // Points into the party that was searched and is valid only as long as that party.
    const PartySummary::Member* member = nullptr;
    // Filled in for MOVE_TOO_NEW only.
    int move = 0;
};

Misfit find_misfit(const Run& run, const PartySummary& party) {
    // Moves count from 1, so MOVE_COUNT itself is still an old one.
    constexpr int FIRST_NEW_MOVE = Gen1Layout::MOVE_COUNT + 1;
    const std::vector<int> mail = run.data.household().mail_items();
    // Three passes over the whole party, not one, so the kind of trouble outranks the place. If
    // the first member holds mail and the third is an egg, the egg is reported.
    for (const auto& member : party.members) {
        if (member.egg || member.species >= Gen2Layout::QUESSALY_SPECIES) {
            return {Misfit::TOO_NEW, &member};
        }
    }
    for (const auto& member : party.members) {
        if (std::ranges::find(mail, member.held_item) != mail.end()) {
            return {Misfit::HOLDS_MAIL, &member};
        }
    }
    for (const auto& member : party.members) {
        // Reached only when no creature is too new and nobody holds mail. The first new move found
        // is named together with its owner.
        for (const int move : member.moves) {
            if (move >= FIRST_NEW_MOVE) {
                return {Misfit::MOVE_TOO_NEW, &member, move};
            }
        }
    }
    return {};
}

void check_time_capsule(Run& run, int special) {
    // Without a party the value stays as it was, and no buffer is set.
    const PartySummary* party = run.party({{"special", special}});
    if (!party) {
        return;
    }
    const Misfit misfit = find_misfit(run, *party);
    run.value = misfit.reason;
    if (misfit.reason == Misfit::MOVE_TOO_NEW) {
        // The move has a buffer of its own, because the text may name both the move and the
        // creature.
        run.set_text_buffer(Gen2Layout::STRING_BUFFER_2, run.data.moves().move(misfit.move).name,
                            "time_capsule_move");
    }
    // Null when everybody may travel; the buffers then keep their former words.
    if (misfit.member) {
        run.set_text_buffer(
            Gen2Layout::STRING_BUFFER_1,
            misfit.member->egg ? "EGG" : run.data.creatures().species(misfit.member->species).name,
            "time_capsule_mon");
    }
}

constexpr SpecialRow LINK_SPECIALS[] = {
    {1, [](Run& run, int) { request_room(run, Session::CABLECLUBROOM_TRADECENTER); }},
    {2, wait_for_friend},
    {3, check_timeout},
    {5, check_same_room},
    {6, [](Run& run, int) { wait(run, FAILED_LINK_FRAMES); }},
    {7, [](Run& run, int) { leave(run, CLOSE_FRAMES); }},
    {8,
     [](Run& run, int) {
         // Cleared first, so that leaving this way also forgets who was at the other end.
         run.state.link_session.peer.reset();
         leave(run, EXIT_FRAMES);
     }},
    {9, [](Run& run, int) { request_room(run, Session::CABLECLUBROOM_COLOSSEUM); }},
    {10, [](Run& run, int) { request_room(run, Session::CABLECLUBROOM_NULL); }},
    {11, check_time_capsule},
    {12, enter_time_capsule},
    {13, [](Run& run, int special) { open_room(run, special, Session::LINK_TRADECENTER); }},
    {14, [](Run& run, int special) { open_room(run, special, Session::LINK_COLOSSEUM); }},
    {15, [](Run& run, int special) { open_room(run, special, Session::LINK_TIMECAPSULE); }},
    {16,
     [](Run& run, int) {
         // Asking can settle the matter: if the clock is still unset on a live connection, this
         // side takes the internal one and the value is 0.
         run.value = link_status(run.state.link_transport) == Transport::USING_EXTERNAL_CLOCK;
     }},
    {88, [](Run& run, int special) { run.ask_game(requests::LinkRecord{}, special); }},
    {160, [](Run& run, int) { run.value = 0; }}, // nobody has that adapter
};

} // namespace

std::span<const SpecialRow> script_table::link_specials() {
    return LINK_SPECIALS;
}

} // namespace tavrel
