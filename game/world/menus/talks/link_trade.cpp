/*
 * Drives a trade over the cable, from choosing in two lists to starting the movie. step_ decides
 * which handler gets a button and what layers() draws; BUSY ignores buttons while timed holds run
 * the next part. An offer goes through make_offer(), the generation's consider_offer(), the
 * question, begin_trade() and trade(); complete() and cancel() both lead back to the lists. The
 * partner's party is a copy that shrinks with each trade.
 */
#include "game/world/menus/talks/link_trade.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/hosts/link_partner.h"
#include "game/world/hosts/trades.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/stats_view.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// How long each step takes, in both generations.
using namespace Gen1Layout;

enum Footer { STATS, TRADE };

// own() returns a reference, so the empty party has to outlive the call.
const std::vector<Gen2SaveMon> NOBODY;

} // namespace

// The peer is copied, since trades remove creatures from its party. Without a peer that party is
// empty. The page is held by reference and must outlive this part.
LinkTrade::LinkTrade(MenuScreen& menu, const Gen2LinkPage& page, ShowTrade show, Manner manner)
    : MenuPart(menu),
      page_(page),
      show_(std::move(show)),
      manner_(std::move(manner)),
      partner_(menu.world().state->link_transport.peer.value_or(LinkPeer())),
      box_(menu.game().services, menu.data()) {
    box_.prompt_answered.listen([this](int effect) { this->menu().play(effect); });
    box_.redrawn.listen([this] { this->menu().redraw(); });
    view_.player.name = menu.game().save ? menu.game().save->player_name : "";
    view_.partner.name = partner_.name;
    // Done once on the copy, before the lists are first shown. Both conditions must hold: a
    // partner of another generation, or another kind of link, brings creatures as they are.
    if (menu.world().state->link_session.link_mode == Gen2LinkSession::LINK_TIMECAPSULE &&
        partner_.generation == RomRegistry::GEN1) {
        for (Gen2SaveMon& mon : partner_.party) {
            arrive_from_the_past(menu.data(), mon);
        }
    }
    back_to_lists();
}

const std::vector<Gen2SaveMon>& LinkTrade::own() const {
    return menu().game().save ? menu().game().save->party : NOBODY;
}

// What is seen.

std::vector<Layer> LinkTrade::layers(const MenuOver& over) const {
    // Lists and cursors are filled in here from the current state, so view_ need not be kept in
    // step with them.
    Gen2LinkPage::Trade view = view_;
    const auto names = [this](const std::vector<Gen2SaveMon>& mons) {
        std::vector<std::string> listed;
        for (const Gen2SaveMon& mon : mons) {
            listed.push_back(species_name(mon, menu().data()));
        }
        return listed;
    };
    view.player.species = names(own());
    view.partner.species = names(partner_.party);
    view.in_partners_list = in_partners_;
    view.index = row_;
    view.held = step_ != Step::LISTS;
    if (on_cancel_) {
        using Arrow = Gen2LinkPage::Arrow;
        view.cancel = step_ == Step::LISTS ? Arrow::SOLID : Arrow::HOLLOW;
    }
    if (step_ == Step::QUESTION || step_ == Step::REFUSAL) {
        view.box = &box_;
    }
    // The answers appear when the text has run out, the same test by which press_in_question()
    // starts to take UP, DOWN and a decision.
    if (step_ == Step::QUESTION && !box_.has_text_left()) {
        view.confirm = refuses_;
    }
    std::vector<Layer> layers{
        {share(Gen2PicImage::from_indices(page_.trade(view), Gen2MenuPage::ink()))}};
    add_over(layers, menu(), over);
    return layers;
}

void LinkTrade::advance_frame() {
    if (step_ == Step::QUESTION || step_ == Step::REFUSAL) {
        const bool speaking = box_.has_text_left();
        box_.advance_frame();
        if (box_.has_text_left() != speaking) { // then the answers show
            menu().redraw();
        }
    }
}

bool LinkTrade::press(Button button) {
    switch (step_) {
        case Step::LISTS:
            press_in_lists(button);
            break;
        case Step::FOOTER:
            press_in_footer(button);
            break;
        case Step::QUESTION:
            press_in_question(button);
            break;
        case Step::REFUSAL:
            if ((button == Button::A || button == Button::B) && !box_.advance()) {
                cancel();
            }
            break;
        case Step::BUSY:
            break;
    }
    return true;
}

// The lists: the player's above the partner's, and CANCEL below. An empty one is passed over.

void LinkTrade::back_to_lists() {
    step_ = Step::LISTS;
    view_.message.clear();
    view_.blank = view_.waiting = false;
    view_.footer = view_.partner_choice = -1;
    // Goes to the same place again, so that a row beyond the end of a changed list is pulled back
    // and an empty list is passed over.
    go_to(in_partners_, row_);
}

void LinkTrade::go_to(bool partners, int row) {
    in_partners_ = partners;
    if (list().empty()) {
        in_partners_ = !partners;
    }
    on_cancel_ = list().empty();
    // The inner max keeps the upper bound at 0 for an empty list, where -1 would put it below the
    // lower one. A row past the end means the last: 6 in a list of four becomes 3.
    row_ = std::clamp(row, 0, std::max(static_cast<int>(list().size()) - 1, 0));
}

void LinkTrade::press_in_lists(Button button) {
    constexpr int LAST = Gen2SaveData::MAX_PARTY;
    if (on_cancel_) {
        if (button == Button::A) {
            leave();
        } else if (button == Button::UP) {
            go_to(true, LAST);
        } else if (manner_.cursor_goes_round) {
            go_to(false, 0);
        }
        return;
    }
    const bool last = row_ + 1 == static_cast<int>(list().size());
    if (button == Button::A && in_partners_) {
        // Remembered after the stats are closed, as make_offer() takes it for the partner's
        // choice.
        partner_row_ = row_;
        look_at(partner_.party, row_);
    } else if (button == Button::A) {
        step_ = Step::FOOTER;
        view_.footer = STATS;
    } else if (button == Button::UP && row_ > 0) {
        --row_;
    } else if (button == Button::UP && in_partners_ && !own().empty()) {
        go_to(false, LAST);
    } else if (button == Button::UP) {
        on_cancel_ = manner_.cursor_goes_round;
    } else if (button == Button::DOWN && !last) {
        ++row_;
    } else if (button == Button::DOWN && !in_partners_ && !partner_.party.empty()) {
        go_to(true, 0);
    } else if (button == Button::DOWN) {
        on_cancel_ = true;
    }
}

void LinkTrade::press_in_footer(Button button) {
    if (button == Button::LEFT || button == Button::RIGHT) {
        view_.footer = button == Button::LEFT ? STATS : TRADE;
    } else if (button == Button::B) {
        back_to_lists();
    } else if (button == Button::A && view_.footer == STATS) {
        // The lists come back first, so they are what takes buttons once the stats are closed.
        back_to_lists();
        look_at(own(), row_);
    } else if (button == Button::A) {
        view_.footer = -1;
        step_ = Step::BUSY;
        make_offer();
    }
}

void LinkTrade::look_at(const std::vector<Gen2SaveMon>& mons, int row) {
    // Kept in members, which last beyond this call while the view is open.
    looked_at_ = mons;
    looked_row_ = row;
    menu().open<StatsView>(looked_at_, looked_row_);
}

void LinkTrade::leave() {
    step_ = Step::BUSY;
    wait([this] { menu().leave(); });
}

// An offer.

void LinkTrade::wait(Then next) {
    view_.waiting = true;
    menu().redraw();
    menu().hold(TRADE_WAITING_FRAMES, [this, next = std::move(next)] {
        // Cleared before next(), which may set it again, as cancel() does where the box is to
        // stay.
        view_.waiting = false;
        next();
    });
}

void LinkTrade::make_offer() {
    wait([this] {
        const int count = static_cast<int>(partner_.party.size());
        // The partner offers whoever was looked at last, or the top one if nobody was. An empty
        // party gives -1, which consider_offer() has to turn away, as trade() needs a real choice.
        view_.partner_choice = count == 0 ? -1 : std::clamp(partner_row_, 0, count - 1);
        consider_offer();
    });
}

// Needs a valid row_ in the player's list, which holds because the footer that starts an offer
// opens only there. incoming points into the partner's party and is good until trade() erases from
// it.
LinkTrade::Offer LinkTrade::offered() const {
    const int choice = view_.partner_choice;
    const Gen2SaveMon* incoming =
        choice < 0 ? nullptr : &partner_.party[static_cast<std::size_t>(choice)];
    return {species_name(own()[static_cast<std::size_t>(row_)], menu().data()),
            incoming ? species_name(*incoming, menu().data()) : "", incoming};
}

void LinkTrade::ask(const std::string& question, bool hurried) {
    step_ = Step::QUESTION;
    refuses_ = false;
    box_.take_settings(menu().game().services.options);
    box_.accelerated = hurried;
    box_.show_text(question, false);
}

void LinkTrade::refuse(const std::string& text) {
    step_ = Step::REFUSAL;
    view_.partner_choice = -1;
    box_.take_settings(menu().game().services.options);
    box_.show_text(text);
}

void LinkTrade::press_in_question(Button button) {
    const bool a = button == Button::A, b = button == Button::B;
    if (box_.has_text_left()) {
        if (a || b) {
            box_.advance();
        }
    } else if (button == Button::UP || button == Button::DOWN) {
        refuses_ = button == Button::DOWN;
    } else if (b || (a && refuses_)) {
        cancel();
    } else if (a) {
        // BUSY keeps a second A from starting the trade twice. begin_trade() comes after the wait,
        // whose end would otherwise clear the waiting box it may set.
        step_ = Step::BUSY;
        wait([this] {
            begin_trade();
            menu().hold(TRADE_CENTER_DELAY_FRAMES, [this] { trade(); });
        });
    }
}

void LinkTrade::cancel(bool waits) {
    step_ = Step::BUSY;
    view_.partner_choice = -1;
    view_.blank = false;
    say(manner_.canceled);
    const auto rest = [this] { menu().hold(TRADE_CANCELED_FRAMES, [this] { back_to_lists(); }); };
    if (!waits) {
        rest();
        return;
    }
    wait([this, rest] {
        // wait() has just cleared this; where the manner says so, the box stays up until
        // back_to_lists().
        view_.waiting = manner_.waiting_stays;
        rest();
    });
}

void LinkTrade::say(std::string_view words) {
    view_.message = split_text(words, '\n');
    view_.message_spacing = 1;
}

void LinkTrade::say_completed(Then next) {
    say(manner_.completed);
    menu().hold(TRADE_COMPLETED_FRAMES, std::move(next));
}

void LinkTrade::trade() {
    const auto choice = partner_.party.begin() + view_.partner_choice;
    const auto done = Trades::commit_link_trade(menu().host(), row_, *choice, partner_.name,
                                                menu().world().state->link_session.link_mode);
    if (!done) {
        cancel(manner_.refusals_wait);
        return;
    }
    // Only after the commit, which is given the creature through choice.
    partner_.party.erase(choice);
    // If the last of three was looked at and traded, row 2 becomes row 1.
    partner_row_ =
        std::clamp(partner_row_, 0, std::max(static_cast<int>(partner_.party.size()) - 1, 0));
    menu().party_changed();
    // Comes before the movie, so a generation that saves here has tried to do so even if the game
    // is stopped during it.
    keep_trade();
    view_ = {.blank = true, .player = {view_.player.name, {}}, .partner = {partner_.name, {}}};
    show_(done.scene, [this] { complete(); });
}

} // namespace tavrel
