#include "game/battle/screen/menus/battle_bag.h"

#include "game/battle/rules/battle_items.h"
#include "game/battle/screen/menus/item_lines.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/growth/item_roles.h"
#include "game/render/battle/battle_boxes.h"

namespace tavrel {

namespace {

constexpr int ON_ONE = 5; ///< used on a member
constexpr int RESULT_FRAMES = 50;

} // namespace

BattleBag::BattleBag(BattleCore& core, BattleSwitching& switching)
    : core_(core), switching_(switching), pack_(core) {
    pack_.chosen = [this](int item) {
        close();
        if (item != 0 || core_.lesson) {
            choose(item);
        }
    };
}

std::string BattleBag::text_or(std::string_view run, std::string_view key,
                               std::string_view words) const {
    // The first generation's cartridges have their own.
    const std::string& own = core_.data.texts().special_text(run, key);
    return filled(core_.gen1() && !own.empty() ? std::string_view(own) : words, {},
                  {{"<PLAYER>", core_.order.player_name}});
}

void BattleBag::open_bag() {
    if (!allows_bag_items(core_.battle)) {
        core_.say(text_or("link_battle", "items", "Items can't be\nused here."));
        return;
    }
    rows_ = core_.lesson ? core_.lesson->bag : core_.host.bag();
    if (pack_.open(rows_)) {
        stage_ = Stage::PACK;
        return;
    }
    cursor_ = std::min(cursor_, static_cast<int>(rows_.size()));
    stage_ = Stage::LIST;
    describe();
}

void BattleBag::describe() {
    const bool cancel = cursor_ == static_cast<int>(rows_.size());
    core_.say(
        cancel ? ""
               : core_.data.items().item(rows_[static_cast<std::size_t>(cursor_)].item).description,
        core_.gen1());
    if (!core_.gen1()) {
        core_.box.finish(); // there it stands at once
    }
}

void BattleBag::close() {
    stage_ = Stage::NONE;
    core_.say("");
    core_.goes_on = true;
}

void BattleBag::handle_button(Button button) {
    if (stage_ == Stage::PACK) {
        pack_.handle_button(button);
        return;
    }
    const int step = button == Button::UP ? -1 : button == Button::DOWN ? 1 : 0;
    if (stage_ == Stage::LIST) {
        const int entries = static_cast<int>(rows_.size()) + 1;
        if (step != 0) {
            cursor_ = std::clamp(cursor_ + step, 0, entries - 1);
            scroll_ = Gen2BattleBoxes::list_scrolled(scroll_, cursor_, entries);
            describe();
        } else if (button == Button::B || (button == Button::A && cursor_ == entries - 1)) {
            core_.click();
            close();
        } else if (button == Button::A) {
            core_.click();
            choose(rows_[static_cast<std::size_t>(cursor_)].item);
        }
    } else if (stage_ == Stage::MOVE) {
        const int entries = static_cast<int>(move_slots_.size());
        move_cursor_ = (move_cursor_ + step + entries) % entries;
        if (button == Button::A) {
            use(item_, target_, move_slots_[static_cast<std::size_t>(move_cursor_)]);
        } else if (button == Button::B) {
            stage_ = Stage::NONE;
            open_bag();
        }
    } else if (stage_ == Stage::RESULT && (button == Button::A || button == Button::B) && !bar_ &&
               hold_ == 0) {
        take_turn();
    }
}

void BattleBag::choose(int item) {
    stage_ = Stage::NONE;
    item_ = core_.lesson ? core_.lesson->ball : item;
    if (core_.lesson || is_ball(core_.data, item)) {
        throw_ball(item_);
        return;
    }
    if (core_.data.items().item(item).battle_menu != ON_ONE ||
        item_role(core_.data, item).kind == ItemRole::Kind::CURE_CONFUSION) {
        use(item, -1, -1);
        return;
    }
    switching_.target_chosen = [this](int target) {
        if (target < 0) {
            open_bag();
            return;
        }
        target_ = target;
        move_slots_.clear();
        if (asks_for_move_slot(core_.data, item_)) {
            const BattleMon& mon = core_.battle.party(Side::PLAYER)[target];
            for (int slot = 0; slot < static_cast<int>(mon.moves.size()); ++slot) {
                move_slots_.push_back(slot);
            }
        }
        if (move_slots_.empty()) {
            use(item_, target, -1);
            return;
        }
        move_cursor_ = 0;
        stage_ = Stage::MOVE;
        core_.say(
            core_.gen1() ? "Restore PP of\nwhich technique?" : "Restore the PP of\nwhich move?",
            false);
    };
    switching_.pick(BattleSwitching::Reason::ITEM);
}

void BattleBag::use(int item, int target, int move_slot) {
    stage_ = Stage::NONE;
    BagItemResult result = use_bag_item(core_.battle, item, target, move_slot);
    core_.refresh_panels();
    if (!result) {
        refuse(result.reason);
        return;
    }
    if (result.spent) {
        core_.host.item_used(item, target);
    }
    events_ = std::move(result.events);
    if (result.kind == BagItemResult::Kind::PARTY_ITEM) {
        show_result(result);
        return;
    }
    if (result.kind == BagItemResult::Kind::FLUTE) {
        core_.lines.push_back(
            result.woken == 0
                ? text_or("vell_flute", "no_effect", "Played the #\nFLUTE.")
                : text_or("vell_flute", "had_effect", "<PLAYER> played the\n# FLUTE."));
        if (result.woken > 0) {
            core_.lines.push_back(text_or("vell_flute", "woke_up", "All sleeping\n#MON woke up."));
        }
    } else {
        core_.sounds.effect(Gen2Sfx::SFX_FULL_HEAL);
        core_.lines.push_back(filled(core_.gen1() ? "%s used\n%s!" : "%s used the\n%s.",
                                     {core_.order.player_name, core_.texts.item_name(item)}));
    }
    take_turn();
}

void BattleBag::refuse(std::string_view reason) {
    core_.say(reason == "item_not_usable_here"
                  ? text_or("item_use", "not_time",
                            "HOLLICK: <PLAYER>!\nThis isn't the\uE001time to use that!")
                  : text_or("item_use", "no_effect", "It won't have any effect."));
    core_.goes_on = true; // and the menu opens again
}

void BattleBag::show_result(const BagItemResult& result) {
    const BattleMon& mon = core_.battle.party(Side::PLAYER)[result.target];
    target_ = result.target;
    const int healed = result.effect.healed.value_or(0);
    bar_.reset();
    if (healed > 0) {
        bar_.emplace(mon.hp - healed, mon.hp, mon.max_hp());
        core_.sounds.effect(Gen2Sfx::SFX_POTION);
    } else {
        core_.sounds.effect(Gen2Sfx::SFX_FULL_HEAL);
    }
    result_ = result.effect.pp_restored.value_or(0) > 0
                  ? "PP was restored."
                  : item_line(core_.data, item_, mon.display_name(), result.effect);
    if (result.effect.bitter.value_or(false)) {
        core_.lines.push_back("It looks bitter…");
    }
    hold_ = RESULT_FRAMES;
    stage_ = Stage::RESULT;
    core_.box.visible = false;
    core_.stage.set_hp(Side::PLAYER, core_.battle.player().hp, core_.battle.player().max_hp());
    if (switching_.page()) {
        switching_.page()->reset(switching_.rows());
    }
}

void BattleBag::take_turn() {
    stage_ = Stage::NONE;
    if (!core_.box.visible) {
        core_.say("");
    }
    core_.take_turn(BattleAction::use_item(item_), std::exchange(events_, {}));
}

void BattleBag::advance_frame() {
    if (stage_ != Stage::RESULT) {
        return;
    }
    if (bar_) {
        bar_->advance_frame();
        if (bar_->finished()) {
            bar_.reset();
        }
    } else if (hold_ > 0) {
        --hold_;
    }
}

void BattleBag::draw(ScreenHost& host) const {
    if (stage_ == Stage::NONE || !core_.menus) {
        return;
    }
    if (stage_ == Stage::PACK) {
        pack_.draw(host);
        return;
    }
    if (stage_ == Stage::RESULT) {
        if (switching_.page()) {
            const int running = bar_ ? switching_.row_of(target_) : -1;
            host.display({switching_.page()->render({.held = running,
                                                     .prompt = bar_ ? "" : result_,
                                                     .speech = true,
                                                     .running = running,
                                                     .running_hp = bar_ ? bar_->hp() : 0})});
        }
        return;
    }
    MenuContent content;
    if (stage_ == Stage::MOVE) {
        const BattleMon& mon = core_.battle.party(Side::PLAYER)[target_];
        for (const int slot : move_slots_) {
            content.items.push_back(
                core_.texts.move_name(mon.moves[static_cast<std::size_t>(slot)].move));
        }
        content.cursor = move_cursor_;
        host.display(core_.menus->layer(Gen2BattleBoxes::raised_moves(), content));
        return;
    }
    const int entries = static_cast<int>(rows_.size()) + 1;
    for (int i = scroll_; i < std::min(scroll_ + Gen2BattleBoxes::LIST_ROWS, entries); ++i) {
        if (i + 1 == entries) {
            content.items.push_back("CANCEL");
            break;
        }
        const BattleHost::BagRow& row = rows_[static_cast<std::size_t>(i)];
        content.items.push_back(core_.texts.item_name(row.item));
        content.extras.push_back({format_text("×%2d", row.quantity), {16, 4 + 2 * (i - scroll_)}});
    }
    content.cursor = cursor_ - scroll_;
    host.display(core_.menus->layer(Gen2BattleBoxes::list(scroll_, entries), content));
}

} // namespace tavrel
