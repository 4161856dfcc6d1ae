/*
 * Lists the party and lets the player pick a member, whom it reports through a callback while the
 * menu stays open. The rows are a copy made from the save, so a change to the party shows after
 * reload(). The HP bar makes use of that: it runs from the HP in the old row to that in the save,
 * and the rows are read again when it arrives. Input is ignored while the bar runs.
 */
#include "game/world/menus/party_menu.h"

#include <algorithm>

#include "game/core/gen2_sfx.h"
#include "game/growth/held_item.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {

std::vector<PartyRow> party_rows(std::span<const Gen2SaveMon> party, const GameData& data) {
    std::vector<PartyRow> rows;
    for (const Gen2SaveMon& mon : party) {
        PartyRow& row = rows.emplace_back();
        row.name = display_name(mon, data);
        row.species = mon.species;
        row.level = mon.level;
        row.hp = mon.hp;
        // An egg gets no max HP and no status, whatever its stored values are.
        row.max_hp = mon.is_egg ? 0 : max_hp(mon, data);
        row.status = mon.is_egg    ? ""
                     : mon.hp <= 0 ? "FNT"
                                   : std::string(Gen2Status::abbreviation(mon.status));
        row.egg = mon.is_egg;
        row.item = mon.item;
        row.mail = Gen2HeldItem::is_mail(mon.item);
    }
    return rows;
}

PartyMenu::PartyMenu(MenuScreen& menu, Ask ask, Chosen chosen)
    : MenuPart(menu),
      ask_(std::move(ask)),
      chosen_(std::move(chosen)),
      page_(Gen2PartyPage::from_data(menu.data(), menu.frame_style())) {
    // The remembered place counts from 1, so 0 becomes -1 and falls back to the first row. So does
    // a place beyond a party that has shrunk: 3 with two members gives index 2, which is out of
    // range.
    const int remembered = menu.world().menus.party_cursor - 1;
    cursor_ = remembered >= 0 && remembered < std::ssize(menu.game().save->party) ? remembered : 0;
    reload();
}

void PartyMenu::reload() {
    rows_ = rows();
    if (page_) {
        page_->reset(rows_, cursor_);
    }
    menu().redraw();
}

std::vector<PartyRow> PartyMenu::rows() const {
    const std::vector<Gen2SaveMon>& party = menu().game().save->party;
    std::vector<PartyRow> rows = party_rows(party, menu().data());
    // Without an `able` test the loop does not run, and the rows carry no verdict.
    for (std::size_t i = 0; ask_.able && i < rows.size(); ++i) {
        rows[i].quality = ask_.able(party[i]) ? "ABLE" : "NOT ABLE";
    }
    return rows;
}

bool PartyMenu::press(Button button) {
    if (bar_) {
        return true;
    }
    if (button == Button::A || button == Button::B) {
        // The row behind the last member is CANCEL; standing on it leaves the remembered place as
        // it was.
        if (cursor_ < std::ssize(rows_)) {
            menu().world().menus.party_cursor = cursor_ + 1;
        }
        const auto act = [this, button] {
            button == Button::A&& cursor_ < std::ssize(rows_) ? choose() : cancel();
        };
        menu().play(Gen2Sfx::SFX_READ_TEXT_2, !menu().gen1());
        // Outside gen1 the choice waits for the sound of the press; in gen1 it follows at once.
        menu().gen1() ? act() : menu().hold_for_sound(act);
        return true;
    }
    // CANCEL counts as one more row outside gen1. With six members there are seven, and a step of
    // -1 from row 0 gives (0 - 1 + 7) % 7 = 6, which is CANCEL.
    const int count = static_cast<int>(rows_.size()) + (menu().gen1() ? 0 : 1);
    cursor_ = (cursor_ + VellButton::vector(button).y + count) % count;
    return VellButton::is_direction(button);
}

void PartyMenu::choose() {
    chosen_(*this, cursor_);
}

void PartyMenu::cancel() {
    // The callback is moved out first, since closing may destroy this part and its fields.
    const auto cancelled = std::move(ask_.cancelled);
    menu().close(*this);
    if (cancelled) {
        cancelled();
    }
}

// Must be called after the save has the new HP but before reload(), or the old row no longer holds
// the HP to start from. Otherwise the caller passes it in `from`.
void PartyMenu::run_hp(int member, std::function<void()> then, int from) {
    const PartyRow& before = rows_[static_cast<std::size_t>(member)];
    const int now = menu().game().save->party[static_cast<std::size_t>(member)].hp;
    bar_ = RunningBar{Gen2HpBarAnimation(from < 0 ? before.hp : from, now, before.max_hp), member,
                      std::move(then)};
    marked_ = member;
}

void PartyMenu::advance_frame() {
    constexpr int READING_FRAMES = 50;
    if (!bar_) {
        if (page_) {
            page_->advance(cursor_);
            menu().redraw();
        }
        return;
    }
    if (bar_->animation.advance_frame()) {
        menu().redraw();
    }
    if (bar_->animation.finished()) {
        // Resetting bar_ destroys the callback it holds, so that is moved out beforehand. The rows
        // are fresh by the time it is called.
        const auto then = std::move(bar_->then);
        bar_.reset();
        marked_ = -1;
        reload();
        then();
        menu().hold(READING_FRAMES, {});
    }
}

std::vector<Layer> PartyMenu::layers(const MenuOver& over) const {
    if (!page_) {
        return {};
    }
    Gen2PartyPage::Look look;
    // The cursor is hidden by -1 while somebody speaks or a bar runs.
    look.cursor = over.speech || bar_ ? -1 : cursor_;
    look.held = marked_;
    look.prompt = over.speech ? "" : ask_.prompt;
    look.quality = static_cast<bool>(ask_.able);
    look.hp_of_held = bar_ ? bar_->animation.hp() : -1;
    std::vector<Layer> layers{{page_->render(look)}};
    add_over(layers, menu(), over);
    return layers;
}

} // namespace tavrel
