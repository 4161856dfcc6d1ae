/*
 * Keeps the party page: it turns the saved party into rows, moves a cursor over them and reports
 * the chosen member to its opener's callback. The page stays open after a choice, so an opener can
 * ask a second question on it through ask_aside(), whose answers then go to the aside's callback.
 * rows_ is a copy of the save, so a change to the party shows after reload() or show_anew();
 * run_hp() relies on that copy being old. Presses are swallowed while an HP bar runs.
 */
#include "game/world/menus/party/party_menu.h"

#include <algorithm>
#include <utility>

#include "game/core/services.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/growth/battle_mon.h"
#include "game/growth/held_item.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/options/rules.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/party_menu_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/companion.h"

namespace tavrel {

std::vector<PartyRow> party_rows(std::span<const Gen2SaveMon> party, const GameData& data) {
    std::vector<PartyRow> rows;
    for (const Gen2SaveMon& mon : party) {
        PartyRow& row = rows.emplace_back();
        row.name = display_name(mon, data);
        row.species = mon.species;
        row.level = mon.level;
        row.hp = mon.hp;
        row.max_hp = mon.is_egg ? 0 : max_hp(mon, data);
        // The egg is tested first, so one with 0 HP does not read FNT.
        row.status = mon.is_egg    ? ""
                     : mon.hp <= 0 ? "FNT"
                                   : std::string(Gen2Status::abbreviation(mon.status));
        row.egg = mon.is_egg;
        row.item = mon.item;
        row.mail = Gen2HeldItem::is_mail(mon.item);
    }
    return rows;
}

std::string party_prompt(const MenuScreen& menu, std::string_view name, const char* words) {
    return Wording{"party_menu", name, words}.in(menu.data());
}

std::string able_quality(bool able) {
    return able ? "ABLE" : "NOT ABLE";
}

std::string gender_quality(const GameData& data, const Gen2SaveMon& mon) {
    switch (BattleMon::gender_for(data, mon.species, mon.dvs)) {
        case Gender::MALE:
            return "♂…MALE";
        case Gender::FEMALE:
            return "♀…FEMALE";
        default:
            return "…UNKNOWN";
    }
}

PartyMenu::PartyMenu(MenuScreen& menu, Ask ask, Chosen chosen)
    : MenuPart(menu),
      ask_(std::move(ask)),
      chosen_(std::move(chosen)),
      habits_(PartyMenuHabits::of(menu.data())),
      page_(Gen2PartyPage::from_data(menu.data(), menu.frame_style())) {
    // The remembered place counts from 1: 3 gives index 2, while 0 gives -1 and so the first row.
    // A place beyond the present party also falls back to the first.
    const int remembered = menu.world().menus.party_cursor - 1;
    cursor_ = remembered >= 0 && remembered < std::ssize(menu.game().save->party) ? remembered : 0;
    reload();
}

void PartyMenu::reload() {
    rows_ = rows();
    cursor_ = std::clamp(cursor_, 0, row_count() - 1);
    if (page_) {
        page_->reset(rows_, cursor_);
    }
    menu().redraw();
}

void PartyMenu::show_anew(int member) {
    const auto at = static_cast<std::size_t>(member);
    rows_[at] = rows()[at];
    if (page_) {
        page_->set_row(member, rows_[at]);
    }
    menu().redraw();
}

std::vector<PartyRow> PartyMenu::rows() const {
    const std::vector<Gen2SaveMon>& party = menu().game().save->party;
    std::vector<PartyRow> rows = party_rows(party, menu().data());
    for (std::size_t i = 0; ask_.quality && i < rows.size(); ++i) {
        rows[i].quality = ask_.quality(party[i]);
    }
    // The companion's row is hidden and not removed, since row i must stay party[i].
    const int sleeping = sleeping_companion_slot(menu().world());
    if (sleeping >= 0 && sleeping < std::ssize(rows)) {
        rows[static_cast<std::size_t>(sleeping)].hidden = true;
    }
    return rows;
}

/// The last row leaves the page.
int PartyMenu::row_count() const {
    const bool cancel_row =
        aside_ ? aside_->cancel_row : !ask_.for_pack || habits_.pack_can_be_cancelled;
    // Three members and the last row make 4, so the cursor runs from 0 to 3. An empty party still
    // counts 1, as press() divides by this and reload() clamps to one less.
    return std::max(members() + (cancel_row ? 1 : 0), 1);
}

// Hands out the cursor itself, which the page on top may then move. followed_ makes the next
// press() here store the new place.
int& PartyMenu::shown_member() {
    followed_ = true;
    return cursor_;
}

void PartyMenu::remember_member() {
    if (cursor_ < members()) {
        menu().world().menus.party_cursor = cursor_ + 1;
    }
}

void PartyMenu::ask_aside(Aside aside) {
    aside_ = std::move(aside);
    menu().redraw();
}

void PartyMenu::end_aside() {
    aside_.reset();
    mark_.reset();
    menu().redraw();
}

// Buttons

bool PartyMenu::press(Button button) {
    if (bar_) {
        return true;
    }
    if (std::exchange(followed_, false)) {
        remember_member();
    }
    if (button == Button::A || button == Button::B) {
        remember_member();
        const auto act = [this, button] { button == Button::A ? choose() : cancel(); };
        menu().play(Gen2Sfx::SFX_READ_TEXT_2, habits_.choice_is_heard_out);
        habits_.choice_is_heard_out ? menu().hold_for_sound(act) : act();
        return true;
    }
    const int step = VellButton::vector(button).y;
    // Adding the row count before % keeps a step up from row 0 from going negative: with 4 rows,
    // (0 - 1 + 4) % 4 is 3.
    cursor_ = (cursor_ + step + row_count()) % row_count();
    return step != 0;
}

// A sleeping companion gets a message and then counts as a cancel. An aside without a last row,
// such as a swap, takes it like any other member.
void PartyMenu::choose() {
    if (cursor_ >= members()) {
        cancel();
    } else if (cursor_ == sleeping_companion_slot(menu().world()) &&
               (!aside_ || aside_->cancel_row)) {
        menu().open<MenuMessage>(
            menu().data().texts().special_text("tobrixs_pc_sleeping", "no_response"),
            [this] { cancel(); }, LetterSpeed::OPTION);
    } else if (aside_) {
        const auto chosen = aside_->chosen; // it may end the question
        chosen(cursor_);
    } else {
        chosen_(*this, cursor_);
    }
}

void PartyMenu::cancel() {
    if (aside_) {
        const auto chosen = aside_->chosen;
        chosen(-1);
        return;
    }
    // Taken out before close(), since this part may be gone when it is called.
    const auto cancelled = std::move(ask_.cancelled);
    menu().close(*this);
    if (cancelled) {
        cancelled();
    }
}

// Frames

void PartyMenu::run_hp(int member, std::function<void()> then) {
    // The save must already hold the new HP while the row still holds the old: with 30 in the row
    // and 12 in the save, the bar runs from 30 to 12. A reload() in between would leave it nothing
    // to run.
    const int now = menu().game().save->party[static_cast<std::size_t>(member)].hp;
    const PartyRow& before = rows_[static_cast<std::size_t>(member)];
    const bool off_by_one =
        menu().game().services.rules.hardware(Quirk::SHORT_HP_BAR_NUMBER_OFF_BY_ONE);
    bar_ = RunningBar{Gen2HpBarAnimation(before.hp, now, before.max_hp, off_by_one), member,
                      std::move(then)};
    menu().redraw();
}

void PartyMenu::move_icons() {
    if (bar_) {
        if (bar_->animation.advance_frame()) {
            menu().redraw();
        }
        if (bar_->animation.finished()) {
            // bar_ is emptied before then() is called, so then() can start another bar, and the
            // member's row is up to date by that time.
            const RunningBar ended = *std::exchange(bar_, {});
            show_anew(ended.member);
            ended.then();
        }
    } else if (page_ && page_->advance(cursor_, mark_.value_or(-1))) {
        menu().redraw();
    }
}

void PartyMenu::advance_waiting(bool covered) {
    if (!bar_ && !still_ && !(covered && ask_.for_pack)) {
        move_icons();
    }
}

// Pictures

std::vector<Layer> PartyMenu::layers(const MenuOver& over) const {
    if (!page_) {
        return {};
    }
    const bool covered = over.speech || over.choice || bar_;
    Gen2PartyPage::Look look;
    look.cursor = covered ? -1 : cursor_;
    // The hollow arrow goes to the mark first, then to the cursor when something covers a page not
    // opened for the pack, then to the running bar's member. With a choice open on row 2 and no
    // mark, cursor is -1 and held is 2.
    look.held = mark_ ? *mark_ : !ask_.for_pack && covered ? cursor_ : bar_ ? bar_->member : -1;
    look.prompt = over.speech || (over.choice && !habits_.prompt_stays) ? ""
                  : aside_                                              ? aside_->prompt
                                                                        : ask_.prompt;
    look.cancel = !aside_ || aside_->cancel_row;
    look.quality = ask_.quality && (ask_.for_pack || !habits_.only_pack_sees_who_can);
    if (bar_) {
        look.running = bar_->member;
        look.running_hp = bar_->animation.hp();
    }
    std::vector<Layer> layers{{page_->render(look)}};
    add_over(layers, menu(), over);
    return layers;
}

} // namespace tavrel
