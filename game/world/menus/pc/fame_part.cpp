/*
 * Shows the teams of the hall of fame one by one, each on a screen of its own, and closes when
 * there is no next one or the player leaves. The team's screen reports its end during its own
 * button handling, so the listener just notes it in ended_. advance_frame() acts on the note
 * later, when that screen can be replaced.
 */
#include "game/world/menus/pc/fame_part.h"

#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"

namespace tavrel {

FamePart::FamePart(MenuScreen& menu, std::function<void()> closed)
    : MenuPart(menu), closed_(std::move(closed)) {
    // With no team to show, the part closes on its first frame, not in the constructor.
    if (!show_next_team()) {
        ended_ = Ended::ALL;
    }
}

bool FamePart::show_next_team() {
    const Gen2SaveData* save = menu().game().save;
    const GameData& data = menu().data();
    const HallOfFameTeam* team = save ? shown_team(data, save->hall_of_fame, next_++) : nullptr;
    if (!team) {
        return false;
    }
    team_ = HallOfFameScreen::open(menu().game().services, data, team_pages(data, *team),
                                   HallOfFameScreen::Mode::MACHINE);
    if (!team_) {
        return false;
    }
    team_->closed.listen([this](bool left) { ended_ = left ? Ended::ALL : Ended::TEAM; });
    menu().redraw();
    return true;
}

bool FamePart::press(Button button) {
    if (ended_ == Ended::NO) {
        team_->handle_button(button);
        menu().redraw();
    }
    return true;
}

void FamePart::advance_frame() {
    if (ended_ == Ended::TEAM) {
        ended_ = show_next_team() ? Ended::NO : Ended::ALL;
    }
    if (ended_ == Ended::ALL) {
        MenuScreen& screen = menu();
        // Closing may destroy this part, so the callback and the menu are taken out beforehand.
        // Without a callback, the way back is a fade.
        const auto closed = std::move(closed_);
        if (!closed) {
            screen.fade_from_page();
        }
        screen.close(*this);
        if (closed) {
            closed();
        }
    }
}

std::vector<Layer> FamePart::layers(const MenuOver& /*over*/) const {
    return team_ ? team_->layers() : std::vector<Layer>();
}

} // namespace tavrel
