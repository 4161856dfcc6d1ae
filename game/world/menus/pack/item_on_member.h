#pragma once

#include <string>

namespace tavrel {

class MenuScreen;
class PackMenu;
struct Gen2SaveMon;

/// One use of an item of the pack, from the choice of a member to what the player reads of it.
struct ItemInUse {
    MenuScreen& menu;
    PackMenu& pack;
    int item;
    bool registered; ///< by the SELECT button

    const Gen2SaveMon& member(int index) const;
    std::string name_of(int index) const;

    /// Back in the pack, or on the map.
    void end() const;
    void say_and_end(const std::string& text) const;

    /// What the player reads when it cannot be used.
    std::string refusal_text(const std::string& reason) const;
};

/// The player chooses on whom.
void use_on_member(const ItemInUse& use);

} // namespace tavrel
