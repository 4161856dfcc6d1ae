#pragma once

#include "game/core/record.h"

namespace tavrel {

struct PreparedBattle;
struct Result;
struct WorldScene;
struct WorldStage;

/// What the screen of the world tells mods of itself and asks them. This class itself stands in
/// where there are none.
class WorldMods {
public:
    virtual ~WorldMods() = default;

    /// From now on it is played there; leave_world() follows before it goes.
    virtual void enter_world(WorldStage&) {}
    virtual void leave_world() {}

    /// The map has changed, or the renderer.
    virtual void show_map() {}

    /// Once in every frame: what mods have put on the map moves, and what they asked for happens.
    virtual void advance_world() {}

    /// Adds those whom mods have put on the map.
    virtual void add_figures(WorldScene&) const {}

    /// Whether one of them took the player's A.
    virtual bool interact() { return false; }

    /// What came of a text that a mod had shown.
    virtual void text_ended(const Result&, bool /*accepted*/) {}

    /// Whether a mod plays this battle itself, on the world's screen; it has been taken out then.
    virtual bool take_battle(PreparedBattle&) { return false; }

    /// What came of a battle; an empty record if there was none.
    virtual void battle_ended(const Record& /*ended*/) {}

    /// Whether wild creatures stand on the map instead of hiding there, and whom the player meets
    /// on a cell: "species", "level" and "dvs".
    virtual bool shows_wild_creatures() const { return false; }
    virtual Record meet_wild_creature(int /*x*/, int /*y*/) { return {}; }

    /// What goes on when a repel ends, of those in the bag; 0 for nothing. "inventory" and
    /// "repels" (how many steps each lasts) hold numbers by item.
    virtual int repel_renewal_item(const Record& /*context*/) { return 0; }

    /// Whether the player runs while B is held. Ask only then.
    virtual bool runs_while_held() { return false; }
};

} // namespace tavrel
