#include "game/battle/screen/menus/battle_switching.h"

#include <algorithm>

#include "game/battle/rules/entrances.h"
#include "game/battle/rules/questions.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/growth/held_item.h"
#include "game/growth/status.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/render/battle/battle_boxes.h"
#include "game/render/menu/list_cursor.h"

namespace tavrel {

namespace {

constexpr const char* ACTIONS[] = {"SWITCH", "STATS", "CANCEL"};
constexpr int SWITCH = 0, STATS = 1;

} // namespace

BattleSwitching::BattleSwitching(BattleCore& core, BattleEntrance& entrance)
    : core_(core),
      entrance_(entrance),
      page_(Gen2PartyPage::from_data(core.data, core.services.options.textbox_frame)) {}

std::vector<PartyRow> BattleSwitching::rows() const {
    std::vector<PartyRow> rows;
    for (const BattleMon& mon : core_.battle.party(Side::PLAYER).mons()) {
        rows.push_back(
            {.name = mon.display_name(),
             .species = mon.persistent_species(),
             .level = mon.level,
             .hp = mon.hp,
             .max_hp = mon.max_hp(),
             .status = mon.is_fainted() ? "FNT" : std::string(Gen2Status::abbreviation(mon.status)),
             .item = mon.item,
             .mail = Gen2HeldItem::is_mail(mon.item)});
    }
    for (const BattleOrder::Egg& egg : core_.order.eggs) {
        rows.insert(rows.begin() + std::min(egg.place, static_cast<int>(rows.size())),
                    {.name = egg.name, .egg = true});
    }
    return rows;
}

int BattleSwitching::row_of(int battler) const {
    int row = battler;
    for (const BattleOrder::Egg& egg : core_.order.eggs) {
        row += egg.place <= row ? 1 : 0;
    }
    return row;
}

int BattleSwitching::members() const {
    return core_.battle.party(Side::PLAYER).size() + static_cast<int>(core_.order.eggs.size());
}

int BattleSwitching::battler() const {
    for (int battler = 0; battler < core_.battle.party(Side::PLAYER).size(); ++battler) {
        if (row_of(battler) == cursor_) {
            return battler;
        }
    }
    return -1;
}

// Questions.

void BattleSwitching::ask(std::string_view question, std::function<void(bool)> answered,
                          const Gen2MenuBox& box) {
    question_box_ = box;
    core_.say(question);
    choice_ = YesNo();
    answered_ = std::move(answered);
    stage_ = Stage::QUESTION;
}

bool BattleSwitching::ask_about_offer() {
    const int incoming = core_.battle.pending_switch_offer;
    if (incoming < 0 || open()) {
        return incoming >= 0;
    }
    const BattleNames names = core_.names();
    const std::string mon = core_.battle.party(Side::ENEMY)[incoming].display_name();
    ask(filled(core_.words.about_to_change, {names.enemy_trainer, mon, names.player}),
        [this](bool yes) {
            if (yes) {
                pick(Reason::OFFER);
            } else {
                core_.play(answer_switch_offer(core_.battle));
            }
        });
    return true;
}

bool BattleSwitching::replace_the_fallen() {
    Battle& battle = core_.battle;
    if (open()) {
        return true;
    }
    if (asking_use_next(battle)) {
        ask("Use next #MON?", [this](bool yes) {
            // Without an answer of its own the list opens next.
            core_.play(answer_use_next(core_.battle, yes));
        });
        return true;
    }
    if (must_replace(battle, Side::PLAYER)) {
        pick(Reason::REPLACE);
        return true;
    }
    if (!must_replace(battle, Side::ENEMY)) {
        return false;
    }
    entrance_.show_enemy_balls();
    BattleEvents events = replace_fallen(battle);
    if (events.empty() && battle.pending_switch_offer < 0) {
        return false;
    }
    core_.play(std::move(events));
    return true;
}

// The list.

void BattleSwitching::pick(Reason reason) {
    reason_ = reason;
    stage_ = Stage::PICK;
    cursor_ = remembered_ < members() ? remembered_ : 0;
    core_.box.visible = false;
    core_.awaits_press = false; // a refusal has been read, and over the cable no page is due
    if (page_) {
        page_->reset(rows(), cursor_);
    }
}

void BattleSwitching::close() {
    stage_ = Stage::NONE;
    core_.say("");
}

void BattleSwitching::handle_button(Button button) {
    switch (stage_) {
        case Stage::QUESTION:
            if (core_.box.has_text_left()) {
                if (VellButton::reads_on(button)) {
                    core_.box.advance();
                }
            } else if (choice_.press(button) == YesNo::ANSWERED) {
                core_.click();
            }
            break;
        case Stage::PICK:
            press_in_list(button);
            break;
        case Stage::ACTION:
            press_in_actions(button);
            break;
        case Stage::REFUSED:
            if (VellButton::reads_on(button) && !core_.box.advance()) {
                reason_ == Reason::ITEM ? cancel() : pick(reason_);
            }
            break;
        case Stage::NONE:
            break;
    }
}

void BattleSwitching::press_in_list(Button button) {
    if (button == Button::UP || button == Button::DOWN) {
        cursor_ = stepped_row(cursor_, button, members() + 1, true);
        return;
    }
    if (!VellButton::reads_on(button)) {
        return;
    }
    core_.click();
    remembered_ = cursor_ < members() ? cursor_ : remembered_;
    if (button == Button::B || cursor_ == members()) {
        cancel();
    } else if (reason_ == Reason::PLAYER) {
        stage_ = Stage::ACTION;
        action_ = SWITCH;
    } else if (reason_ != Reason::ITEM) {
        confirm();
    } else if (battler() < 0) {
        refuse("That can't be used\non an EGG.");
    } else {
        commit(battler());
    }
}

void BattleSwitching::press_in_actions(Button button) {
    if (button == Button::UP || button == Button::DOWN) {
        action_ = stepped_row(action_, button, static_cast<int>(std::size(ACTIONS)));
    } else if (button == Button::B) {
        core_.click();
        stage_ = Stage::PICK;
    } else if (button == Button::A) {
        core_.click();
        stage_ = Stage::PICK;
        if (action_ == SWITCH) {
            confirm();
        } else if (action_ == STATS) {
            core_.host.show_stats(
                cursor_, [this](int place) { cursor_ = std::clamp(place, 0, members() - 1); });
        } else {
            cancel();
        }
    }
}

void BattleSwitching::confirm() {
    const Battle& battle = core_.battle;
    const Party& party = battle.party(Side::PLAYER);
    const int chosen = battler();
    if (chosen == party.active && !party[chosen].is_fainted()) {
        refuse(filled(core_.words.already_out, {party[chosen].display_name()}));
    } else if (reason_ == Reason::PLAYER && switch_blocked(battle)) {
        refuse(core_.texts.line({.type = BattleEventType::SWITCH_BLOCKED, .side = Side::PLAYER},
                                core_.text_context()));
    } else if (chosen < 0) {
        refuse("An EGG can't\nbattle!");
    } else if (party[chosen].is_fainted()) {
        refuse(core_.words.fainted_refuses);
    } else {
        commit(chosen);
    }
}

void BattleSwitching::refuse_item(int battler, std::string_view text) {
    pick(Reason::ITEM);
    cursor_ = row_of(battler);
    refuse(text);
}

void BattleSwitching::refuse(std::string_view text) {
    stage_ = Stage::REFUSED;
    core_.say(text);
}

void BattleSwitching::cancel() {
    if (reason_ == Reason::BATON_PASS || reason_ == Reason::REPLACE) {
        core_.sounds.effect(Gen2Sfx::SFX_WRONG, true); // over the click of the press
        return;
    }
    close();
    if (reason_ == Reason::OFFER) {
        core_.play(answer_switch_offer(core_.battle));
    } else if (reason_ == Reason::ITEM) {
        target_chosen(-1);
    } else {
        core_.goes_on = true; // back to the menu
    }
}

void BattleSwitching::commit(int index) {
    close();
    switch (reason_) {
        case Reason::PLAYER:
            core_.take_turn(BattleAction::switch_to(index));
            break;
        case Reason::OFFER:
            core_.play(answer_switch_offer(core_.battle, index));
            break;
        case Reason::ITEM:
            target_chosen(index);
            break;
        case Reason::BATON_PASS:
            core_.play(pass_to(core_.battle, index));
            break;
        case Reason::REPLACE:
            entrance_.show_enemy_balls();
            core_.play(replace_fallen(core_.battle, index));
            break;
    }
}

void BattleSwitching::advance_frame() {
    if (stage_ == Stage::QUESTION) {
        const std::optional<bool> yes = choice_.advance_frame();
        if (!yes) {
            return;
        }
        stage_ = Stage::NONE;
        core_.awaits_press = false; // the answer was the press
        const auto answered = std::exchange(answered_, nullptr);
        answered(*yes);
    } else if (covers_screen() && stage_ != Stage::ACTION && page_) {
        page_->advance(cursor_); // under the menu over it the icons hold still
    }
}

// Drawing.

bool BattleSwitching::covers_screen() const {
    return stage_ != Stage::NONE && stage_ != Stage::QUESTION;
}

std::string BattleSwitching::prompt() const {
    const bool item = reason_ == Reason::ITEM, own = reason_ == Reason::PLAYER;
    if (core_.habits.cartridge_has_refusals) {
        const std::string& text = core_.data.texts().special_text("party_menu", own    ? "normal"
                                                                                : item ? "item_use"
                                                                                       : "battle");
        if (!text.empty()) {
            return text;
        }
    }
    return own ? "Choose a #MON." : item ? "Use on which <MRLK>?" : "Which <MRLK>?";
}

void BattleSwitching::draw(ScreenHost& host) const {
    if (stage_ == Stage::QUESTION && core_.menus && !core_.box.has_text_left()) {
        host.display(core_.menus->layer(
            question_box_, {.items = YesNo::options(), .cursor = choice_.cursor()}, core_.ink));
    }
    if (!covers_screen() || !page_) {
        return;
    }
    const bool refused = stage_ == Stage::REFUSED;
    host.display({page_->render(
        {.cursor = refused ? -1 : cursor_, .held = refused ? cursor_ : -1, .prompt = prompt()})});
    if (stage_ == Stage::ACTION && core_.menus) {
        const Gen2MenuBox box = Gen2MenuBox::from_coords(
            11, 11, 19, 17,
            Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING);
        host.display(core_.menus->layer(
            box, {.items = {std::begin(ACTIONS), std::end(ACTIONS)}, .cursor = action_}));
    }
}

} // namespace tavrel
