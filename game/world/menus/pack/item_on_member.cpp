/*
 * Uses an item on a party member and shows what came of it. The party page picks the member,
 * use_on() applies the item through the host, and the answer leads to show_effect(), to a choice
 * of move or to refuse_on(). The save is thus changed before most of the effect is shown; only an
 * evolution due to a new level waits for its screen. Closing the party page and ending the use
 * come last, so they are passed along as a callback through messages, stats, moves and evolutions.
 */
#include "game/world/menus/pack/item_on_member.h"

#include "game/battle/rules/battle_items.h"
#include "game/battle/screen/menus/item_lines.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/growth/evolution.h"
#include "game/growth/item_roles.h"
#include "game/growth/stats.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/render/battle/battle_boxes.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_data.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/pack/move_teaching.h"
#include "game/world/menus/party/move_choice.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/menus/party/party_menu_habits.h"
#include "game/world/menus/talks/evolution_part.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_actions.h"

namespace tavrel {
namespace {

using Kind = ItemUse::Kind;

// Used by show_effect() for healing, revival and cured status.
constexpr int READING_FRAMES = 50; ///< in which no press takes a line away

/// The stats that a new level has brought, until a press. What was said of it still stands.
class LevelStats : public MenuPart {
public:
    // Takes the member by value, because calc_stats() works on it and the one in the save must not
    // be touched. The earlier text is set up as instant and visible, so it seems to have stayed on
    // the screen.
    LevelStats(MenuScreen& menu, Gen2SaveMon mon, const std::string& said,
               std::function<void()> read)
        : MenuPart(menu), speech_(menu.game().services, menu.data()), read_(std::move(read)) {
        speech_.instant = true;
        speech_.visible = true;
        speech_.show_text(said, false);
        calc_stats(mon, menu.data());
        texts_ = Gen2BattleBoxes::level_up_texts(menu.data(), mon.stats.value_or(StatValues{}));
    }

    bool press(Button button) override {
        if (button == Button::A || button == Button::B) {
            // Moved out before closing, since closing may destroy this part and its callback with
            // it. Nothing of the object is used afterwards.
            const auto read = std::move(read_);
            menu().close(*this);
            read();
        }
        // Other buttons are taken as well, so they do not reach the parts below.
        return true;
    }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        std::vector<Layer> layers = over_menu(menu(), *this, {.speech = &speech_});
        // Without page data the stats box is left out, and the speech still shows.
        if (const auto page = Gen2MenuPage::from_data(menu().data(), menu().frame_style())) {
            layers.push_back(page->layer(Gen2BattleBoxes::level_up(menu().data()),
                                         {.extras = texts_}, menu().palette()));
        }
        return layers;
    }

private:
    Gen2TextBox speech_;
    std::function<void()> read_;
    std::vector<MenuContent::Extra> texts_;
};

std::string stat_name(Stat stat) {
    switch (stat) {
        case Stat::HP:
            return "HEALTH";
        case Stat::ATTACK:
            return "ATTACK";
        case Stat::DEFENSE:
            return "DEFENSE";
        case Stat::SPEED:
            return "SPEED";
        // Whatever is not named above shares the one word.
        default:
            return "SPECIAL";
    }
}

const PartyMenuHabits& habits_of(const ItemInUse& use) {
    return PartyMenuHabits::of(use.menu.data());
}

/// What the player reads of an effect on a member.
std::string result_text(const ItemInUse& use, const ItemUse& effect, const std::string& name) {
    const GameData& data = use.menu.data();
    switch (effect.kind) {
        case Kind::RESTORE_PP:
            return "PP was restored.";
        case Kind::PP_UP:
            return data.moves().move(effect.move).name + "'s PP\nincreased.";
        case Kind::VITAMIN:
            return name + "'s\n" + stat_name(effect.stat) + " rose.";
        // Medicine borrows the battle's line for the same effect. If there is none, the text falls
        // back to the item's name and " was used."
        default: {
            ItemEffect medicine;
            medicine.healed = effect.healed;
            medicine.status_cleared = effect.status_cleared;
            medicine.revived = effect.kind == Kind::REVIVE;
            const std::string line = item_line(data, use.item, name, medicine);
            return line.empty() ? data.items().item(use.item).name + " was used." : line;
        }
    }
}

/// For an evolution that an item brings about.
EvolutionPlan evolution_of(const ItemInUse& use, int index, int target, bool can_cancel) {
    // Reads the member as it is now. For an evolution still to come that gives the old species and
    // name; for one already done, show_evolution() has to put them back.
    const Gen2SaveMon& mon = use.member(index);
    return {.index = index,
            .old_species = mon.species,
            .new_species = target,
            .level = mon.level,
            .evolving_name = use.name_of(index),
            .statused = mon.hp <= 0 ||
                        Gen2Status::has(mon.status, Gen2Status::FREEZE | Gen2Status::SLEEP_MASK),
            .shiny = Gen2Stats::is_shiny(mon.dvs),
            .can_cancel = can_cancel};
}

/// One that has happened, then the moves of the new species.
void show_evolution(const ItemInUse& use, PartyMenu& party, int index, const EvolutionDone& done,
                    std::function<void()> then) {
    EvolutionPlan plan = evolution_of(use, index, done.new_species, false);
    // The save already holds the new species here, so both old values come from the record of the
    // evolution.
    plan.old_species = done.old_species;
    plan.evolving_name = done.evolving_name;
    use.menu.party_changed();
    const auto show = [use, &party, plan, index, moves = done.move_offers, then] {
        party.reload();
        use.menu.open<EvolutionPart>(
            plan, [use, index, moves, then](bool) { offer_moves(use.menu, index, moves, then); });
    };
    // A sound of 0 means the edition has none, and the evolution starts at once. Otherwise it
    // waits until the sound is over.
    if (const int sound = habits_of(use).evolving_sound; sound != 0) {
        use.menu.play_own(sound);
        use.menu.hold_for_sound(show);
    } else {
        show();
    }
}

/// One that a new level has made due, unless the player stops it.
void evolve_by_level(const ItemInUse& use, PartyMenu& party, int index, int target,
                     std::function<void()> then) {
    // Unlike an evolution by item, this one is stored only after its screen has closed without
    // being stopped.
    use.menu.open<EvolutionPart>(
        evolution_of(use, index, target, true), [use, &party, index, target, then](bool stopped) {
            // Stopping is turned into a failure, so it takes the same way out as a refused
            // evolution: no moves are offered and `then` runs.
            const auto grown = stopped ? MemberEvolution{Result::failure("stopped")}
                                       : evolve_member(use.menu.host(), index, target);
            if (!grown) {
                then();
                return;
            }
            use.menu.party_changed();
            party.reload();
            offer_moves(use.menu, index, grown.done.move_offers, then);
        });
}

void refuse_on(const ItemInUse& use, PartyMenu& party, int index, const std::string& reason) {
    MenuScreen& menu = use.menu;
    std::string text = use.refusal_text(reason);
    // Replaces the usual refusal text with one that names the member. The companion may be absent,
    // and then only the cry and the text remain.
    if (reason == refusals::STARTER_REFUSES) {
        constexpr int REFUSING_CLIP = 27;
        menu.game().services.sound.play_zumbrel_clip(
            menu.data().sounds().gen1_zumbrel_cry(REFUSING_CLIP));
        if (Gen1Companion* companion = menu.host().companion) {
            companion->set_mood("refused_stone");
        }
        text = filled(menu.data().texts().special_text("stone_refusal", "refusing"),
                      {use.name_of(index)});
    } else if (const int sound = habits_of(use).refused_stone_sound;
               sound != 0 && Gen2Evolution::is_stone(menu.data(), use.item)) {
        menu.play_own(sound);
    }
    party.mark(index);
    menu.open<MenuMessage>(text,
                           [use, &party] {
                               // A refusal ends the whole use: the page is closed first, then the
                               // pack is refreshed or the menu left.
                               use.menu.close(party);
                               use.end();
                           })
        .end_silently();
}

/// New moves come first, then the evolution that the level has made due.
void show_level(const ItemInUse& use, PartyMenu& party, int index, const ItemUse& effect,
                const std::function<void()>& back) {
    const PartyMenuHabits& habits = habits_of(use);
    const std::string text = filled(habits.new_level, {use.name_of(index), effect.level});
    party.reload();
    // An empty list of moves passes straight on to the evolution. `back` runs on each path, after
    // the evolution or in place of it, so the page is closed once.
    const auto grow = [use, &party, index, effect, back] {
        offer_moves(use.menu, index, effect.move_offers, [use, &party, index, effect, back] {
            if (effect.evolution) {
                evolve_by_level(use, party, index, effect.evolution->target, back);
            } else {
                back();
            }
        });
    };
    use.menu.open<MenuMessage>(
        text + Gen2TextStream::sound_token(habits.level_sound),
        [use, index, text, grow] { use.menu.open<LevelStats>(use.member(index), text, grow); });
}

/// The page shows the party as it was before until a text tells of the effect; a new level stands
/// there at once.
void show_effect(const ItemInUse& use, PartyMenu& party, int index, const ItemUse& effect) {
    MenuScreen& menu = use.menu;
    // Last step of each path below. The page has to be closed here, as ending the use deals only
    // with the pack or the whole menu.
    const std::function<void()> back = [use, &party] {
        use.menu.close(party);
        use.end();
    };
    menu.party_changed();
    // Asked before the kind, so an item that brought about an evolution shows that and no line of
    // its own.
    if (effect.evolved) {
        show_evolution(use, party, index, *effect.evolved, back);
        return;
    }
    if (effect.kind == Kind::RARE_CANDY) {
        show_level(use, party, index, effect, back);
        return;
    }
    // A revival runs the HP bar even if no healed amount was reported.
    const bool heals = effect.healed > 0 || effect.kind == Kind::REVIVE;
    std::function<void()> read = back;
    // Puts one more message between the result and the end. A bitter item that heals 50 HP thus
    // gives the sound, the running bar, the result, the remark, and only then closes the page.
    if (effect.bitter) {
        read = [&menu, &party, back] {
            party.mark(-1);
            menu.open<MenuMessage>("It looks bitter…", back).end_silently();
        };
    }
    // Held back until the bar has run, because show_anew() is what lets the page show the new
    // state. The text is made now, while `effect` is at hand.
    const auto tell = [&menu, &party, index, read,
                       text = result_text(use, effect, use.name_of(index)),
                       waits = heals || effect.status_cleared != 0] {
        party.show_anew(index);
        menu.open<MenuMessage>(text, read).end_silently();
        if (waits) {
            menu.hold(READING_FRAMES, {});
        }
    };
    if (heals) {
        menu.play(Gen2Sfx::SFX_POTION, true);
        // Returns before the code below, so healing neither marks the member here nor plays the
        // second sound.
        party.run_hp(index, tell);
        return;
    }
    if (effect.status_cleared == 0) {
        party.mark(index);
    }
    // Raised PP is silent in some editions; the other effects that get this far are always heard.
    if (effect.kind != Kind::PP_UP || habits_of(use).raised_pp_is_heard) {
        menu.play(Gen2Sfx::SFX_FULL_HEAL, true);
    }
    tell();
}

// Declared early because choosing a move calls this again with a slot, and this opens that choice.
void use_on(const ItemInUse& use, PartyMenu& party, int index, int move_slot = -1);

/// Items that restore or raise PP want to know of which move.
void choose_move(const ItemInUse& use, PartyMenu& party, int index) {
    MenuScreen& menu = use.menu;
    auto moves = Gen2MoveForget::options(&menu.data(), use.member(index).moves);
    // A member without moves has nothing to restore, so it is refused here and no empty list is
    // opened.
    if (moves.empty()) {
        refuse_on(use, party, index, refusals::ITEM_HAS_NO_EFFECT);
        return;
    }
    const bool raises = item_role(menu.data(), use.item).kind == ItemRole::Kind::PP_UP;
    const std::string_view question = raises ? habits_of(use).raise_pp : habits_of(use).restore_pp;
    menu.open<MoveChoice>(Gen2BattleBoxes::raised_moves(), std::move(moves), std::string(question),
                          [use, &party, index](const ForgetOption* move) {
                              // Null means that the player backed out. Nothing has been used, and
                              // the party page is still open for another choice.
                              if (move) {
                                  use_on(use, party, index, move->slot);
                              }
                          });
}

void use_on(const ItemInUse& use, PartyMenu& party, int index, int move_slot) {
    MenuScreen& menu = use.menu;
    // The first call passes slot -1. An item that needs a move answers MOVE_SLOT_REQUIRED, the
    // player picks one, and a second call brings its slot, for example 2 for the third move.
    const ItemUse effect = use_item(menu.host(), use.item, {index, move_slot});
    if (effect) {
        show_effect(use, party, index, effect);
    } else if (effect.reason == refusals::MOVE_SLOT_REQUIRED) {
        choose_move(use, party, index);
    } else if (effect.reason == refusals::PP_MAXED_OUT) {
        // Relies on this reason coming only with a real slot, since -1 would index far outside the
        // moves.
        const int move = use.member(index).moves[static_cast<std::size_t>(move_slot)];
        menu.open<MenuMessage>(menu.data().moves().move(move).name + "'s PP\nis maxed out.",
                               [use, &party, index] { choose_move(use, party, index); });
    } else {
        refuse_on(use, party, index, effect.reason);
    }
}

/// Of stones the player sees whom they would change.
std::function<std::string(const Gen2SaveMon&)> stone_quality(const ItemInUse& use) {
    const GameData& data = use.menu.data();
    // An empty function tells the page that there is nothing to say about each member.
    if (!Gen2Evolution::is_stone(data, use.item)) {
        return {};
    }
    return [&data, item = use.item, rules = use.menu.host().rules](const Gen2SaveMon& mon) {
        // The conversion can fail, and the result is tested before it is read; such a member
        // counts as not able.
        const auto battler = SaveBattleAdapter::to_battle_mon(data, rules, mon);
        return able_quality(battler && Gen2Evolution::item_evolution(*battler, item));
    };
}

} // namespace

const Gen2SaveMon& ItemInUse::member(int index) const {
    return menu.game().save->party[static_cast<std::size_t>(index)];
}

std::string ItemInUse::name_of(int index) const {
    return display_name(member(index), menu.data());
}

void ItemInUse::end() const {
    if (registered) {
        menu.leave();
    } else {
        pack.reload();
    }
}

void ItemInUse::say_and_end(const std::string& text) const {
    menu.open<MenuMessage>(text, [use = *this] { use.end(); });
}

std::string ItemInUse::refusal_text(const std::string& reason) const {
    const bool works_elsewhere =
        Gen2WorldPack::field_use_kind(menu.data(), item) == Gen2WorldPack::FIELD_CLOSE ||
        reason == refusals::PARTY_MEMBER_REQUIRED; // keys, which only doors and lifts ask for
    if (!is_unsaved(reason) && (registered || works_elsewhere)) {
        return pack_text(menu, reason == refusals::CANNOT_GET_OFF    ? &PackWords::cannot_get_off
                               : reason == refusals::NO_CYCLING_HERE ? &PackWords::no_cycling
                                                                     : &PackWords::not_now);
    }
    if (reason == refusals::ITEM_HAS_NO_EFFECT) {
        return pack_text(menu, &PackWords::no_effect);
    }
    // Reached by refusals from the pack that the checks above let through. A reason without words
    // of its own is shown after "Can't use that here: ".
    return reason == refusals::INSUFFICIENT_ITEM_QUANTITY ? "You have none of those."
           : reason == refusals::REPEL_STILL_IN_EFFECT
               ? "The REPEL used\nearlier is still\nin effect."
           : reason == refusals::USED_ON_EGG ? "That can't be used\non an EGG."
                                             : unsaved_or(reason, "Can't use that here: " + reason);
}

void use_on_member(const ItemInUse& use) {
    MenuScreen& menu = use.menu;
    // use_on() and what follows index the party unchecked, so an empty one has to be turned away
    // here.
    if (!menu.game().save || menu.game().save->party.empty()) {
        use.say_and_end(pack_text(menu, &PackWords::no_creatures));
        return;
    }
    PartyMenu::Ask ask{.prompt = party_prompt(menu, "item_use", PROMPT_USE_ON_WHICH),
                       .quality = stone_quality(use),
                       .for_pack = true};
    ask.cancelled = [use] {
        if (use.registered) {
            use.menu.leave();
        } else {
            // Cancelling goes one step back, to the item's own menu. This needs the pack to be on
            // an item still, as the row is read without a check.
            open_item_menu(use.menu, use.pack, *use.pack.item());
        }
    };
    menu.open<PartyMenu>(std::move(ask),
                         [use](PartyMenu& party, int member) { use_on(use, party, member); });
}

} // namespace tavrel
