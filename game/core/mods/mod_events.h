#pragma once

#include <string>

#include "game/core/record.h"

namespace tavrel {

/// What mods hear of the running game, and the lines they say in a battle. This class itself stands
/// in where there are no mods.
class ModEvents {
public:
    virtual ~ModEvents() = default;

    /// WORLD: what scripts did, told apart by "status". BATTLE: the battle's events, by "type".
    enum class Channel { WORLD, BATTLE };

    /// Whether anybody hears it. Ask first: making a record costs more than nobody's silence.
    virtual bool is_heard(Channel) const { return false; }

    /// Tells all who listen, and gives back what shall count: a mod may have changed it, but never
    /// its kind.
    virtual Record publish(Channel, Record event) { return event; }

    /// Mods may say something only while a battle is shown.
    virtual void set_battle_messages_open(bool) {}

    /// The next line, as wide as the text box at most; empty for none.
    virtual std::string take_battle_message() { return {}; }
};

} // namespace tavrel
