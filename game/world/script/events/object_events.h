/*
 * Records by which a script moves, turns, shows and hides the objects on a map and the player.
 * Objects are named by their index, and the player has events of his own for walking and turning,
 * which therefore need no index. Each event only states what is wanted and is applied elsewhere,
 * in the order the script gave. As with the other events, the fields function is the one list of
 * members that visitors see.
 */
#pragma once

#include <optional>
#include <string_view>

#include "game/core/bytes.h"
#include "game/data/records/map_place.h"

/// What scripts do to the people and things on a map, and to the player who stands among them.
namespace tavrel::events {

/// The player walks as the cartridge's movement at the address says, or as the given bytes do.
struct PlayerMovement {
    static constexpr std::string_view NAME = "player_movement_requested";
    int bank = 0, address = 0;
    // If set, these bytes are the movement and the address is not needed. Empty bytes are still a
    // given movement, unlike nullopt.
    std::optional<Bytes> movement = {};
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address), field("movement", self.movement);
    }
};

// The same choice as for the player, between a place in the cartridge and bytes in the event, with
// the index of the one who walks.
struct ObjectMovement {
    static constexpr std::string_view NAME = "object_movement_requested";
    int object_index = 0, bank = 0, address = 0;
    std::optional<Bytes> movement = {};
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("bank", self.bank),
            field("address", self.address), field("movement", self.movement);
    }
};

// A fixed direction, while PlayerFaceObject leaves it to be worked out from where the target
// stands.
struct PlayerFacing {
    static constexpr std::string_view NAME = "player_facing_requested";
    int facing = 0;
    static void fields(auto& self, auto&& field) { field("facing", self.facing); }
};

struct PlayerFaceObject {
    static constexpr std::string_view NAME = "player_face_object";
    // The one who is looked at; the one who turns is the player.
    int target_index = 0;
    static void fields(auto& self, auto&& field) { field("target_index", self.target_index); }
};

struct ObjectFacing {
    static constexpr std::string_view NAME = "object_facing";
    int object_index = 0, facing = 0;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("facing", self.facing);
    }
};

// Needs no direction, since it depends on where both stand when the event is applied.
struct ObjectFacePlayer {
    static constexpr std::string_view NAME = "object_face_player";
    int object_index = 0;
    static void fields(auto& self, auto&& field) { field("object_index", self.object_index); }
};

// The first index is the one who turns, the second the one he looks at. Swapping them turns the
// wrong person.
struct ObjectFaceObject {
    static constexpr std::string_view NAME = "object_face_object";
    int object_index = 0, target_index = 0;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("target_index", self.target_index);
    }
};

// Sets a cell given by the script, whereas ObjectWritePosition keeps the one the object has
// reached.
struct ObjectPosition {
    static constexpr std::string_view NAME = "object_position";
    int object_index = 0;
    Cell cell;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("cell", self.cell);
    }
};

/// The object keeps the cell that it stands on.
struct ObjectWritePosition {
    static constexpr std::string_view NAME = "object_write_position";
    int object_index = 0;
    static void fields(auto& self, auto&& field) { field("object_index", self.object_index); }
};

// Shows or hides the object only; the event flag has its own event below, so that a change can be
// made without the other.
struct ObjectVisibility {
    static constexpr std::string_view NAME = "object_visibility";
    int object_index = 0;
    bool active = false;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("active", self.active);
    }
};

/// The event flag that hides the object is set or cleared, if the script ends well.
struct ObjectEventFlag {
    static constexpr std::string_view NAME = "object_event_flag";
    int object_index = 0;
    bool active = false;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("active", self.active);
    }
};

// Gives just the index and no flag, so it does not say whether the object stays away later.
struct ObjectDeleted {
    static constexpr std::string_view NAME = "object_deleted";
    int object_index = 0;
    static void fields(auto& self, auto&& field) { field("object_index", self.object_index); }
};

/// A duration of 0 stays until it is taken away.
struct ObjectEmote {
    static constexpr std::string_view NAME = "object_emote";
    // An emote of -1 names no picture, as is enough when one is taken away with visible false.
    int object_index = 0, emote_id = -1;
    bool visible = false;
    int duration = 0;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("emote_id", self.emote_id),
            field("visible", self.visible), field("duration", self.duration);
    }
};

// Names only the emote and no object, as showing it is the work of ObjectEmote.
struct EmoteLoaded {
    static constexpr std::string_view NAME = "emote_loaded";
    int emote_id = 0;
    static void fields(auto& self, auto&& field) { field("emote_id", self.emote_id); }
};

/// The object walks behind the target.
struct ObjectFollow {
    static constexpr std::string_view NAME = "object_follow";
    // The follower comes first, then the one who leads.
    int object_index = 0, target_index = 0;
    bool exact = false;
    static void fields(auto& self, auto&& field) {
        field("object_index", self.object_index), field("target_index", self.target_index),
            field("exact", self.exact);
    }
};

// Has no index, so it cannot end the following of one chosen object.
struct ObjectStopFollow {
    static constexpr std::string_view NAME = "object_stop_follow";
    static void fields(auto&, auto&&) {}
};

// Maps a variable sprite number to a real one; it names no object, so it is not tied to a single
// one on the map.
struct VariableSpriteChanged {
    static constexpr std::string_view NAME = "variable_sprite_changed";
    int variable_sprite = 0, sprite = 0;
    static void fields(auto& self, auto&& field) {
        field("variable_sprite", self.variable_sprite), field("sprite", self.sprite);
    }
};

} // namespace tavrel::events
