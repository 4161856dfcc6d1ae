#pragma once

#include <vector>

#include "game/battle/screen/menus/battle_menus.h"
#include "game/render/battle/battle_annotations.h"

namespace tavrel {

/// Tells mods what is about to be shown, and gives back what they have made of it.
BattleEvent told_to_mods(BattleCore& core, BattleEvent event);

/// Tells them of a catch, once it has been told to the player.
void tell_mods_of_catch(const BattleCore& core, int ball, const BattleHost::Throw& thrown);

/// What mods write over the battle's picture. They are asked again when something has changed of
/// what they know, and after every event: what they have learned by it may be a part of the notes.
class BattleNotes {
public:
    BattleNotes(const BattleCore& core, const BattleMenus& menus) : core_(core), menus_(menus) {}

    void draw(ScreenHost& host);

private:
    Record snapshot() const;

    const BattleCore& core_;
    const BattleMenus& menus_;
    Record asked_; ///< the snapshot for which the notes were made
    int events_told_ = 0;
    std::vector<BattleNote> notes_;
    SharedPicture text_, field_;
};

} // namespace tavrel
