/*
 * Runs the bag from its opening to the turn that an item costs, as a small state machine driven by
 * button presses and frames. A picked item is thrown as a ball, used at once, or used on a member
 * that the switching menu asks for, with one of its moves if need be. The item takes effect on the
 * battle right away; its events are kept until the turn is taken. Texts lie over whichever stage
 * is open, and while one is being read no button reaches the stage below. A refusal leads back to
 * where the choice was made.
 */
#include "game/battle/screen/menus/battle_bag.h"

#include "game/battle/rules/battle_items.h"
#include "game/battle/screen/menus/item_lines.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/item_roles.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/render/battle/battle_boxes.h"
#include "game/render/menu/scrolling_menu.h"

namespace tavrel {

namespace {

constexpr int ON_ONE = 5; ///< used on a member
constexpr int RESULT_FRAMES = 50;

} // namespace

BattleBag::BattleBag(BattleCore& core, BattleSwitching& switching)
    : core_(core),
      switching_(switching),
      pack_(core),
      list_(Gen2MartPage::from_data(core.data, core.services.options.textbox_frame)) {
    // The callback holds this, so the bag must stay where it was built. It closes before it
    // chooses, because choosing may open another stage that a later close would shut again. Item 0
    // just closes, except in a lesson, where choose takes the lesson's ball whatever was picked.
    pack_.chosen = [this](int item) {
        close();
        if (item != 0 || core_.lesson) {
            choose(item);
        }
    };
}

std::string BattleBag::text_or(std::string_view run, std::string_view key,
                               std::string_view words) const {
    // The cartridge's own text goes first; the built-in words serve when it has no refusals or the
    // lookup finds nothing.
    const std::string own = core_.habits.cartridge_has_refusals
                                ? core_.texts.special_text(run, key, core_.names())
                                : std::string();
    return own.empty()
               ? filled(core_.data.words().in(words), {}, {{"<PLAYER>", core_.order.player_name}})
               : own;
}

void BattleBag::open_bag() {
    if (!allows_bag_items(core_.battle)) {
        core_.say(text_or("link_battle", "items", "Items can't be\nused here."));
        return;
    }
    const std::size_t before = rows_.size();
    rows_ = core_.lesson ? core_.lesson->bag : core_.host.bag();
    stage_ = bag_ = pack_.open(rows_) ? Stage::PACK : Stage::LIST;
    if (bag_ == Stage::LIST) {
        const int count = static_cast<int>(rows_.size());
        // With three rows and the cursor on the last, 2, using that up leaves two rows; 2 is now
        // CANCEL, and the cursor goes to 0. Left by CANCEL at 3 with nothing used up, it goes back
        // to 2. In an empty bag it is 0, the only entry there is.
        if (cursor_ >= count) { // never on CANCEL: what lay there is used up, or he left by it
            cursor_ = rows_.size() < before ? 0 : std::max(count - 1, 0);
        }
        scroll_to_cursor();
        describe();
    }
}

void BattleBag::scroll_to_cursor() {
    // The one entry more than there are rows is CANCEL.
    scroll_ = Gen2BattleBoxes::list_scrolled(scroll_, cursor_, static_cast<int>(rows_.size()) + 1,
                                             Gen2MartPage::GEN1_CURSOR_ROWS);
}

void BattleBag::describe() {
    const auto row = static_cast<std::size_t>(cursor_);
    const bool at_once = core_.habits.descriptions_stand_at_once;
    core_.say(row < rows_.size() ? row_description(core_.data, rows_[row].item) : "", !at_once);
    if (at_once) {
        core_.box.finish();
    }
}

void BattleBag::close() {
    stage_ = Stage::NONE;
    core_.say("");
    core_.goes_on = true;
}

void BattleBag::speak(std::deque<std::string> texts, std::function<void()> read) {
    texts_ = std::move(texts);
    read_ = std::move(read);
    go_on_speaking();
}

void BattleBag::go_on_speaking() {
    if (!texts_.empty()) {
        core_.say(texts_.front());
        texts_.pop_front();
        return;
    }
    core_.awaits_press = false;
    // read_ is emptied before it is called, as the callback may speak again; clearing it
    // afterwards would wipe out the new one. It also marks that a text is up, so speak must never
    // get an empty function.
    std::exchange(read_, nullptr)();
}

void BattleBag::handle_button(Button button) {
    const bool reads = VellButton::reads_on(button);
    if (speaks()) {
        // The next text comes only when the box has nothing more of this one to go on to. Other
        // buttons are swallowed.
        if (reads && !core_.box.advance()) {
            go_on_speaking();
        }
        return;
    }
    switch (stage_) {
        case Stage::PACK:
            pack_.handle_button(button);
            break;
        case Stage::LIST:
            press_in_list(button);
            break;
        case Stage::MOVE:
            press_in_moves(button);
            break;
        case Stage::RESULT:
            // The result can't be read away while the bar runs or the hold lasts. A bitter item
            // gets one more text first, and the exchange keeps it from coming twice.
            if (reads && !bar_ && hold_ == 0) {
                if (std::exchange(bitter_, false)) {
                    speak({"It looks bitter…"}, [this] { clear_and_take_turn(); });
                } else {
                    clear_and_take_turn();
                }
            }
            break;
        case Stage::FLUTE:
        case Stage::NONE:
            break;
    }
}

void BattleBag::press_in_list(Button button) {
    const Point way = VellButton::vector(button);
    // Both axes are added up, so left and right step through the list as up and down do. The
    // cursor stops at either end.
    const int entries = static_cast<int>(rows_.size()) + 1, step = way.x + way.y;
    if (step != 0) {
        const ListPosition before{cursor_, scroll_};
        cursor_ = std::clamp(cursor_ + step, 0, entries - 1);
        scroll_to_cursor();
        Gen2ScrollingMenu::after_press(core_.services.input, core_.data, before,
                                       {cursor_, scroll_});
        describe();
    } else if (VellButton::reads_on(button)) {
        core_.click();
        if (button == Button::B || cursor_ == entries - 1) {
            close();
        } else {
            choose(rows_[static_cast<std::size_t>(cursor_)].item);
        }
    }
}

void BattleBag::press_in_moves(Button button) {
    const int entries = static_cast<int>(move_slots_.size());
    // Adding entries keeps the sum from going negative: with four moves, up from 0 gives (0 - 1 +
    // 4) % 4 = 3. There is at least one entry, since choose_target doesn't open this stage for an
    // empty list.
    move_cursor_ = (move_cursor_ + VellButton::vector(button).y + entries) % entries;
    if (button == Button::A) {
        use(item_, target_, move_slots_[static_cast<std::size_t>(move_cursor_)]);
    } else if (button == Button::B) {
        stage_ = Stage::NONE;
        switching_.pick(BattleSwitching::Reason::ITEM);
    }
}

void BattleBag::choose(int item) {
    stage_ = Stage::NONE;
    item_ = core_.lesson ? core_.lesson->ball : item;
    // Without a target, refuse leads back to the bag and not to the party.
    target_ = -1;
    if (core_.lesson || is_ball(core_.data, item)) {
        // The stage is already NONE, so after a throw the bag is closed; a refusal opens it again.
        // throw_ball has to be set before this, as calling an empty std::function throws.
        if (const std::string refusal = throw_ball(item_); !refusal.empty()) {
            refuse(refusal);
        }
        return;
    }
    if (core_.data.items().item(item).battle_menu != ON_ONE ||
        item_role(core_.data, item).kind == ItemRole::Kind::CURE_CONFUSION) {
        use(item, -1, -1);
        return;
    }
    switching_.target_chosen = [this](int target) { choose_target(target); };
    switching_.pick(BattleSwitching::Reason::ITEM);
}

void BattleBag::choose_target(int target) {
    if (target < 0) {
        open_bag();
        return;
    }
    target_ = target;
    move_slots_.clear();
    if (asks_for_move_slot(core_.battle, item_, target)) {
        const BattleMon& mon = core_.battle.party(Side::PLAYER)[target];
        for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
            // Empty slots are left out, so a row in this menu isn't a slot; move_slots_ leads from
            // one to the other.
            if (mon.persistent_move(slot) != 0) {
                move_slots_.push_back(slot);
            }
        }
    }
    if (move_slots_.empty()) {
        use(item_, target, -1);
        return;
    }
    move_cursor_ = 0;
    stage_ = Stage::MOVE;
    core_.say(core_.words.which_pp, false);
}

void BattleBag::use(int item, int target, int move_slot) {
    stage_ = Stage::NONE;
    target_ = target;
    // The battle is changed here and not in the turn that follows, so hp read from now on already
    // includes the healing.
    BagItemResult result = use_bag_item(core_.battle, item, target, move_slot);
    core_.refresh_panels();
    if (!result) {
        refuse(result.reason == refusals::ITEM_NOT_USABLE_HERE
                   ? text_or("item_use", "not_time",
                             "<PROFESSOR>: <PLAYER>!\nThis isn't the\uE001time to use that!")
                   : text_or("item_use", "no_effect", "It won't have any effect."));
        return;
    }
    // The host has to hear of it before use_on_battler opens the bag again, which reads the rows
    // anew.
    if (result.spent) {
        core_.host.item_used(item, target);
    }
    events_ = std::move(result.events);
    if (result.kind == BagItemResult::Kind::PARTY_ITEM) {
        show_result(result);
    } else if (result.kind == BagItemResult::Kind::FLUTE) {
        play_flute(result.woken);
    } else {
        use_on_battler();
    }
}

/// The player is back where he chose, and reads why.
void BattleBag::refuse(std::string_view text) {
    // Chosen for a member, the item is refused in the party menu; otherwise the bag is shown again
    // as it was, PACK or LIST.
    if (target_ >= 0) {
        switching_.refuse_item(target_, text);
        return;
    }
    stage_ = bag_;
    speak({std::string(text)}, [this] {
        if (bag_ == Stage::LIST) {
            describe();
        } else {
            core_.say("");
        }
    });
}

void BattleBag::use_on_battler() {
    core_.sounds.effect(Gen2Sfx::SFX_FULL_HEAL);
    std::string used = core_.texts.used_item(core_.order.player_name, item_);
    // Here the events go along with the turn and are played there. In the other way they are
    // turned into texts below, and the turn gets none.
    if (!core_.habits.items_are_told_in_the_pack) {
        core_.lines.push_back(std::move(used));
        take_turn();
        return;
    }
    // All of it is told while the pack is open, and nothing of it played.
    core_.told = core_.battle.annotation_state();
    std::deque<std::string> texts{std::move(used)};
    // Taking the events out leaves nothing for take_turn to pass on, so what is read here isn't
    // played a second time.
    for (const BattleEvent& event : std::exchange(events_, {})) {
        if (std::string line = core_.texts.line(event, core_.text_context()); !line.empty()) {
            texts.push_back(std::move(line));
        }
    }
    open_bag(); // without what was used
    speak(std::move(texts), [this] { clear_and_take_turn(); });
}

void BattleBag::play_flute(int woken) {
    stage_ = Stage::FLUTE;
    // With nobody woken, the turn follows the text. Otherwise reading it starts the tune,
    // advance_frame waits for its end, and only the text after that leads to the turn.
    if (woken == 0) {
        speak({text_or("vell_flute", "no_effect", "Played the #\nFLUTE.")},
              [this] { take_turn(); });
    } else {
        speak({text_or("vell_flute", "had_effect", "<PLAYER> played the\n# FLUTE.")},
              [this] { tune_.emplace(); });
    }
}

void BattleBag::show_result(const BagItemResult& result) {
    const BattleMon& mon = core_.battle.party(Side::PLAYER)[result.target];
    target_ = result.target;
    const int healed = result.effect.healed.value_or(0);
    bar_.reset();
    if (healed > 0) {
        // The healing is already in mon.hp, so the bar starts below it: at 45 after a gain of 20,
        // it runs from 25 to 45.
        bar_.emplace(mon.hp - healed, mon.hp, mon.max_hp(),
                     core_.battle.rules.reproduces(Quirk::SHORT_HP_BAR_NUMBER_OFF_BY_ONE));
        core_.sounds.effect(Gen2Sfx::SFX_POTION);
    } else {
        core_.sounds.effect(Gen2Sfx::SFX_FULL_HEAL);
    }
    bitter_ = result.effect.bitter.value_or(false);
    stage_ = Stage::RESULT;
    core_.box.visible = false;
    core_.stage.set_hp(Side::PLAYER, core_.battle.player().hp, core_.battle.player().max_hp());
    if (switching_.page()) {
        switching_.page()->reset(switching_.rows(), switching_.row_of(target_));
    }
    if (result.effect.pp_restored.value_or(0) > 0) {
        // This text goes through speak, which takes the turn itself, so neither the hold nor the
        // bitter text comes into play.
        speak({"PP was restored."}, [this] { clear_and_take_turn(); });
    } else {
        result_ = item_line(core_.data, item_, mon.display_name(), result.effect);
        // The hold is set now but counts only once the bar is gone, as advance_frame does one
        // thing at a time. With no bar there is nothing to wait for, and the text comes at once.
        hold_ = RESULT_FRAMES;
        if (!bar_) {
            tell_result();
        }
    }
}

void BattleBag::tell_result() {
    core_.say(result_);
    core_.box.finish();
}

void BattleBag::clear_and_take_turn() {
    core_.say("");
    take_turn();
}

void BattleBag::take_turn() {
    stage_ = Stage::NONE;
    // The events are moved out, so that the next item starts without them.
    core_.take_turn(BattleAction::use_item(item_), std::exchange(events_, {}));
}

void BattleBag::advance_frame() {
    if (tune_) {
        if (!core_.sounds.flute_sounds(*tune_)) {
            // The tune goes before the text is spoken; left in place, it would be asked about
            // again in the next frame.
            tune_.reset();
            speak({text_or("vell_flute", "woke_up", "All sleeping\n#MON woke up.")},
                  [this] { take_turn(); });
        }
    } else if (bar_) {
        bar_->advance_frame();
        if (bar_->finished()) {
            bar_.reset();
            tell_result();
        }
    } else if (hold_ > 0) {
        --hold_;
    }
}

void BattleBag::draw(ScreenHost& host) const {
    switch (stage_) {
        case Stage::PACK:
            pack_.draw(host);
            break;
        case Stage::LIST:
            draw_list(host);
            break;
        case Stage::MOVE:
            draw_moves(host);
            break;
        case Stage::RESULT:
            draw_result(host);
            break;
        case Stage::FLUTE:
        case Stage::NONE:
            break;
    }
    // A text over the list or the flute isn't drawn here, as those stages don't cover the screen.
    if (stage_ == Stage::RESULT || (speaks() && covers_screen())) {
        host.display(core_.box.layer());
    }
}

void BattleBag::draw_list(ScreenHost& host) const {
    if (!list_) {
        return;
    }
    Gen2MartPage::Gen1List list{.cursor = cursor_ - scroll_};
    const int count = static_cast<int>(rows_.size());
    // The loop runs up to and including count, since that row is CANCEL: with two items, i = 2 is
    // shown without name or quantity.
    for (int i = scroll_; i <= count && i < scroll_ + Gen2MartPage::GEN1_LIST_HEIGHT; ++i) {
        ListRow& shown = list.rows.emplace_back();
        shown.cancel = i == count;
        if (i < count) {
            const BattleHost::BagRow& row = rows_[static_cast<std::size_t>(i)];
            shown.name = core_.texts.item_name(row.item);
            if (is_counted(core_.data, row.item)) {
                shown.quantity = row.quantity;
            }
        }
    }
    for (const PagePanel& panel : list_->gen1_pack(list)) {
        host.display(core_.ink.empty() ? panel.layer() : panel.layer(core_.ink));
    }
}

void BattleBag::draw_moves(ScreenHost& host) const {
    if (!switching_.page() || !core_.menus) {
        return;
    }
    host.display({switching_.page()->render({.held = switching_.row_of(target_), .speech = true})});
    host.display(core_.box.layer());
    const BattleMon& mon = core_.battle.party(Side::PLAYER)[target_];
    MenuContent content{.cursor = move_cursor_};
    for (const int slot : move_slots_) {
        content.items.push_back(core_.texts.move_name(mon.persistent_move(slot)));
    }
    host.display(core_.menus->layer(Gen2BattleBoxes::raised_moves(), content));
}

/// What was asked stays there while the bar runs; then it says what the item has done.
void BattleBag::draw_result(ScreenHost& host) const {
    if (switching_.page()) {
        const int running = bar_ ? switching_.row_of(target_) : -1;
        host.display({switching_.page()->render({.held = running,
                                                 .prompt = bar_ ? switching_.prompt() : "",
                                                 .speech = !bar_,
                                                 .running = running,
                                                 .running_hp = bar_ ? bar_->hp() : 0})});
    }
}

} // namespace tavrel
