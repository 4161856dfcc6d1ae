/*
 * Plain records that carry the preparation and outcome of battles, and changes to the party, from
 * scripts to whoever applies or logs them. Each event pairs a fixed NAME with a fields function
 * that hands its members, under their keys, to a visitor. Because self is deduced, the same
 * function serves for reading a const event and for filling a mutable one. A new member has to be
 * added to fields as well, or visitors will not see it.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/world/script/battle_request.h"

namespace tavrel::requests {
// Declared without its values, which is enough to hold one by value because a scoped enum is an
// int unless told otherwise. The full definition must keep that underlying type.
enum class Selection;
}

/// Battles as scripts prepare and end them, and what happens to the party beside them.
namespace tavrel::events {

// The setup is an open Record, so its keys are not fixed by this type.
struct BattleSetupChanged {
    static constexpr std::string_view NAME = "battle_setup_changed";
    Record setup;
    static void fields(auto& self, auto&& field) { field("setup", self.setup); }
};

struct BattleMapReload {
    static constexpr std::string_view NAME = "battle_map_reload_requested";
    bool tutorial = false;
    static void fields(auto& self, auto&& field) { field("tutorial", self.tutorial); }
};

// Carries the action's number together with the flag it concerns and the script value. The commas
// in fields run the calls from left to right, so visitors meet the keys in this order.
struct TrainerFlagAction {
    static constexpr std::string_view NAME = "trainer_flag_action";
    int action = 0, event_flag = 0, script_value = 0;
    static void fields(auto& self, auto&& field) {
        field("action", self.action), field("event_flag", self.event_flag),
            field("script_value", self.script_value);
    }
};

// Holds only the place of the script, not its content; whoever handles the event has to read it
// there.
struct TrainerTalkAfter {
    static constexpr std::string_view NAME = "trainer_talk_after_requested";
    int bank = 0, address = 0;
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address);
    }
};

struct TrainerApproachCompleted {
    static constexpr std::string_view NAME = "trainer_approach_completed";
    int object_index = 0;
    static void fields(auto& self, auto&& field) { field("object_index", self.object_index); }
};

// Has nothing to tell but its name; the empty fields lets generic code treat it like the others.
struct CatchTutorialCompleted {
    static constexpr std::string_view NAME = "catch_tutorial_completed";
    static void fields(auto&, auto&&) {}
};

// The outcome is NONE until the sender sets it.
struct BattleCompleted {
    static constexpr std::string_view NAME = "battle_completed";
    BattleOutcome outcome = BattleOutcome::NONE;
    static void fields(auto& self, auto&& field) { field("outcome", self.outcome); }
};

struct BattleCaptured {
    static constexpr std::string_view NAME = "battle_captured";
    static void fields(auto&, auto&&) {}
};

// Both marks are false by default, which describes an ordinary defeat; a battle that may be lost
// has to say so.
struct BattleLost {
    static constexpr std::string_view NAME = "battle_lost";
    bool can_lose = false, battle_tower = false;
    static void fields(auto& self, auto&& field) {
        field("can_lose", self.can_lose), field("battle_tower", self.battle_tower);
    }
};

// The recovery is visited as one nested value under a single key.
struct Blackout {
    static constexpr std::string_view NAME = "blackout";
    BattleRecovery recovery;
    static void fields(auto& self, auto&& field) { field("recovery", self.recovery); }
};

// The message is kept as raw bytes, not as decoded text, and the event owns its copy.
struct PartyMailGiven {
    static constexpr std::string_view NAME = "party_mail_given";
    int slot = 0, item = 0;
    Bytes message;
    int species = 0;
    static void fields(auto& self, auto&& field) {
        field("slot", self.slot), field("item", self.item), field("message", self.message),
            field("species", self.species);
    }
};

struct PartyMemberRemoved {
    static constexpr std::string_view NAME = "party_member_removed";
    int slot = 0;
    // The braces give the value 0, as no enumerator can be named while the enum is only declared.
    requests::Selection routine = {};
    static void fields(auto& self, auto&& field) {
        field("slot", self.slot), field("routine", self.routine);
    }
};

// Carries the kind of change and not an amount, so the receiver has to work out the new happiness.
struct PartyHappinessChanged {
    static constexpr std::string_view NAME = "party_happiness_changed";
    int slot = 0, happiness_kind = 0;
    static void fields(auto& self, auto&& field) {
        field("slot", self.slot), field("happiness_kind", self.happiness_kind);
    }
};

/// A request was answered. Battles and approaches have events of their own.
struct RequestCompleted {
    static constexpr std::string_view NAME = "runtime_request_completed";
    std::string kind;
    // Open Records on both sides let one event serve requests of different shapes; kind tells how
    // to read them.
    Record request, result;
    static void fields(auto& self, auto&& field) {
        field("kind", self.kind), field("request", self.request), field("result", self.result);
    }
};

} // namespace tavrel::events
