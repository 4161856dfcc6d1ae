/*
 * Plain structs that report what a script has done or asks for: items, money, coins, script
 * memory, phone, texts, swarms and the clock. Each pairs a constant NAME with a static fields()
 * that hands a visitor one key and one member at a time, so generic code can walk an event without
 * knowing its type. The structs hold only data and share no state; whoever builds one fills in its
 * values. A new member stays invisible to such a walk until fields() lists it too.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/core/record.h"
#include "game/world/script/script_request.h"

/// What scripts give, take and remember. The values themselves are kept when the script ends.
namespace tavrel::events {

struct ItemChanged {
    static constexpr std::string_view NAME = "item_changed";
    // The three counts are neighbours of the same type, so a positional initializer in another
    // order still compiles and swaps them silently.
    int item = 0, quantity = 0, total = 0;
    bool give = false;
    // `self` is deduced, so one list serves a const event that is read and a mutable one that is
    // filled. `field` is called once per member and therefore never forwarded. In this header it
    // must take int, bool, std::string and Record.
    static void fields(auto& self, auto&& field) {
        // The comma operator fixes the sequence: item, quantity, total, give. The strings are the
        // outward keys, so renaming a member is harmless while renaming a key is not.
        field("item", self.item), field("quantity", self.quantity), field("total", self.total),
            field("give", self.give);
    }
};

struct ItemChangeRejected {
    static constexpr std::string_view NAME = "item_change_rejected";
    int item = 0, quantity = 0, available = 0;
    std::string reason;
    static void fields(auto& self, auto&& field) {
        field("item", self.item), field("quantity", self.quantity),
            field("available", self.available), field("reason", self.reason);
    }
};

struct MoneyChanged {
    static constexpr std::string_view NAME = "money_changed";
    int account = 0, amount = 0, balance = 0;
    bool give = false;
    static void fields(auto& self, auto&& field) {
        field("account", self.account), field("amount", self.amount),
            field("balance", self.balance), field("give", self.give);
    }
};

struct CoinsChanged {
    static constexpr std::string_view NAME = "coins_changed";
    int amount = 0, balance = 0;
    bool give = false;
    static void fields(auto& self, auto&& field) {
        field("amount", self.amount), field("balance", self.balance), field("give", self.give);
    }
};

struct ScriptMemoryChanged {
    static constexpr std::string_view NAME = "script_memory_changed";
    int address = 0, value = 0;
    static void fields(auto& self, auto&& field) {
        field("address", self.address), field("value", self.value);
    }
};

struct SwarmChanged {
    static constexpr std::string_view NAME = "swarm_changed";
    bool active = false;
    int kind = 0;
    MapId map;
    static void fields(auto& self, auto&& field) {
        // The map is flattened into two numbers, so a visitor needs no case for MapId: group 3,
        // number 7 arrives as map_group = 3 and map_number = 7. requests::Swarm uses the same two
        // keys.
        field("active", self.active), field("kind", self.kind), field("map_group", self.map.group),
            field("map_number", self.map.number);
    }
};

struct PhoneContactChanged {
    static constexpr std::string_view NAME = "phone_contact_changed";
    int contact = 0;
    // Two flags rather than one, so that an event can also say that neither happened, which is the
    // default.
    bool added = false, removed = false;
    int result = 0;
    static void fields(auto& self, auto&& field) {
        field("contact", self.contact), field("added", self.added), field("removed", self.removed),
            field("result", self.result);
    }
};

struct PhoneNumberResult {
    static constexpr std::string_view NAME = "phone_number_result";
    int contact = 0;
    bool accepted = false;
    int result = 0;
    static void fields(auto& self, auto&& field) {
        field("contact", self.contact), field("accepted", self.accepted),
            field("result", self.result);
    }
};

struct PhoneCallStarted {
    static constexpr std::string_view NAME = "phone_call_started";
    PhoneCall call;
    // Passes the visitor straight on, so the call's keys stand at the top level and not under
    // "call". A member added here needs a key that PhoneCall doesn't use.
    static void fields(auto& self, auto&& field) { PhoneCall::fields(self.call, field); }
};

struct PhoneHangup {
    static constexpr std::string_view NAME = "phone_hangup";
    int frames = 0;
    static void fields(auto& self, auto&& field) { field("frames", self.frames); }
};

struct SpecialPhoneCallChanged {
    static constexpr std::string_view NAME = "special_phone_call_changed";
    int call_id = 0;
    static void fields(auto& self, auto&& field) { field("call_id", self.call_id); }
};

/// What a caller talks of.
struct PhoneSpecial {
    // The key says "requested" although the type's name doesn't; look the event up by this string.
    static constexpr std::string_view NAME = "phone_special_requested";
    int special = 0;
    std::string kind;
    int species = 0;
    std::string value;
    int script_value = 0;
    static void fields(auto& self, auto&& field) {
        field("special", self.special), field("kind", self.kind), field("species", self.species),
            field("value", self.value), field("script_value", self.script_value);
    }
};

/// A name or number that the next texts show.
struct TextBufferChanged {
    static constexpr std::string_view NAME = "text_buffer_changed";
    int buffer = 0;
    std::string value, kind;
    // Visited as one value under "details", so names inside it can't clash with "buffer", "value"
    // or "kind".
    Record details;
    static void fields(auto& self, auto&& field) {
        field("buffer", self.buffer), field("value", self.value), field("kind", self.kind),
            field("details", self.details);
    }
};

/// A script wants an amount or a name for its next texts.
struct TextValueRequested {
    static constexpr std::string_view NAME = "text_value_requested";
    std::string value_kind;
    int account = 0, value = 0, string_buffer = 0;
    static void fields(auto& self, auto&& field) {
        field("value_kind", self.value_kind), field("account", self.account);
        field("value", self.value), field("string_buffer", self.string_buffer);
    }
};

struct MenuLoaded {
    static constexpr std::string_view NAME = "menu_loaded";
    int bank = 0, address = 0;
    static void fields(auto& self, auto&& field) {
        field("bank", self.bank), field("address", self.address);
    }
};

struct TextClosed {
    static constexpr std::string_view NAME = "text_closed";
    // Empty but needed: generic code can call fields() on this event like on the others, and the
    // visitor is simply never called.
    static void fields(auto&, auto&&) {}
};

/// Everything that the script changed, as it was kept.
struct StateChanged {
    static constexpr std::string_view NAME = "state_changed";
    // Three separate records, each under its own key, so the same name may occur in flags and in
    // scenes without one hiding the other.
    Record flags, scenes, runtime;
    static void fields(auto& self, auto&& field) {
        field("flags", self.flags), field("scenes", self.scenes), field("runtime", self.runtime);
    }
};

struct WorldClockChanged {
    static constexpr std::string_view NAME = "world_clock_changed";
    int day = 0, hour = 0, minute = 0;
    static void fields(auto& self, auto&& field) {
        field("day", self.day), field("hour", self.hour), field("minute", self.minute);
    }
};

struct DstChanged {
    static constexpr std::string_view NAME = "dst_changed";
    bool enabled = false;
    static void fields(auto& self, auto&& field) { field("enabled", self.enabled); }
};

struct RoamingMonsInitialized {
    static constexpr std::string_view NAME = "roaming_mons_initialized";
    int special = 0, count = 0;
    static void fields(auto& self, auto&& field) {
        field("special", self.special), field("count", self.count);
    }
};

} // namespace tavrel::events
