/*
 * Carries out the use of an item, chosen in the pack or registered, and leads the player through
 * what follows. The item's data decides the path: a field move, a machine, a member to choose, a
 * use without a member, or a use on the map. A Use is copied into each callback along the way, and
 * its end knows whether to go back to the pack or to leave the menu. For a member the save is
 * changed first and the pages tell of it afterwards, except that an evolution due by level is made
 * only once the player has let it run.
 */
#include "game/world/menus/item_use_menu.h"

#include "game/battle/screen/item_lines.h"
#include "game/core/gen1_sfx.h"
#include "game/core/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/items.h"
#include "game/growth/evolution.h"
#include "game/growth/stats.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/battle/battle_boxes.h"
#include "game/save/save_data.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/evolution_part.h"
#include "game/world/menus/item_menu.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/move_teaching.h"
#include "game/world/menus/party_menu.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/decorations.h"
#include "game/world/rules/inventory.h"
#include "game/world/rules/machines.h"
#include "game/world/rules/pack_actions.h"
#include "game/world/rules/pack_texts.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using Kind = ItemUse::Kind;

/// One use of an item, from the choice of a member to what the player reads of it.
struct Use {
    MenuScreen& menu;
    PackMenu& pack;
    int item;
    bool registered;

    // The save must be there and the index must lie within the party; choose_member turns away a
    // missing save and an empty party before any index is asked for.
    const Gen2SaveMon& member(int index) const {
        return menu.game().save->party[static_cast<std::size_t>(index)];
    }
    std::string name_of(int index) const { return display_name(member(index), menu.data()); }

    /// Back in the pack, or on the map.
    void end() const {
        // A registered item closes the whole menu. Otherwise the pack is reloaded, as the use may
        // have changed what it lists.
        if (registered) {
            menu.leave();
        } else {
            pack.reload();
        }
    }
    void say_and_end(const std::string& text) const {
        // The callback takes a copy of the Use, since the message is read after the function that
        // owns this one has returned.
        menu.open<MenuMessage>(text, [use = *this] { use.end(); });
    }
};

/// The stats that a new level has brought, until a press.
class LevelStats : public MenuPart {
public:
    LevelStats(MenuScreen& menu, Gen2SaveMon mon, std::function<void()> read)
        : MenuPart(menu), speech_(menu.game().services, menu.data()), read_(std::move(read)) {
        speech_.visible = true; // nobody speaks, but the box stands
        // mon was passed by value, so the stats are worked out on a copy and the saved member is
        // left alone.
        calc_stats(mon, menu.data());
        const StatValues stats = mon.stats.value_or(StatValues{});
        texts_ = Gen2BattleBoxes::level_up_texts(
            {stats[Stat::ATTACK], stats[Stat::DEFENSE], stats[Stat::SPEED], stats[Stat::SP_ATTACK],
             stats[Stat::SP_DEFENSE]},
            menu.gen1());
    }

    bool press(Button button) override {
        if (button == Button::A || button == Button::B) {
            // The callback is moved out first, because closing this part may destroy it along with
            // its fields. After the close only the local copy is touched, and the next page opens
            // with this one gone.
            const auto read = std::move(read_);
            menu().close(*this);
            read();
        }
        return true;
    }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        const MenuPart* below = menu().below(*this);
        // The part below is asked to draw itself with this empty speech box, and the stats go on
        // top. Without page data only the stats box is missing.
        std::vector<Layer> layers =
            below ? below->layers({.speech = &speech_}) : std::vector<Layer>{};
        if (const auto page = Gen2MenuPage::from_data(menu().data(), menu().frame_style())) {
            layers.push_back(page->layer(Gen2BattleBoxes::level_up(menu().gen1()),
                                         {.extras = texts_}, menu().palette()));
        }
        return layers;
    }

private:
    Gen2TextBox speech_;
    std::function<void()> read_;
    std::vector<MenuContent::Extra> texts_;
};

// The order of the tests matters. Two first-generation reasons have their own text, but only from
// the pack; then registered items and items used on the map get one general line whatever the
// reason; only what is left is told the reason itself.
std::string refusal_text(const Use& use, const std::string& reason) {
    const MenuScreen& menu = use.menu;
    if (menu.gen1() && !use.registered) {
        if (reason == "cannot_get_off") {
            return pack_text(menu, "cannot_get_off");
        }
        if (reason == "no_cycling_here") {
            return pack_text(menu, "no_cycling");
        }
    }
    if (use.registered ||
        Gen2WorldPack::field_use_kind(menu.data(), use.item) == Gen2WorldPack::FIELD_CLOSE) {
        return pack_text(menu, "hollick_no_time");
    }
    if (reason == "item_has_no_effect") {
        return menu.gen1() ? menu.data().texts().special_text("item_use", "no_effect")
                           : "It won't have any effect.";
    }
    return reason == "insufficient_item_quantity" ? "You have none of those."
           : reason == "repel_still_in_effect"    ? "The REPEL used\nearlier is still\nin effect."
           : reason == "used_on_egg"              ? "That can't be used\non an EGG."
                                                  : "Can't use that here: " + reason;
}

// Stats without a case of their own, such as SP_ATTACK, read as SPECIAL.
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
        default:
            return "SPECIAL";
    }
}

/// What the player reads of an effect on a member.
std::string result_text(const Use& use, const ItemUse& effect, const std::string& name) {
    const GameData& data = use.menu.data();
    switch (effect.kind) {
        case Kind::RARE_CANDY:
            // The sound is a token at the end of the text, which is why show_effect plays none of
            // its own for this kind.
            return name + (use.menu.gen1() ? " grew\nto level " : " grew to\nlevel ") +
                   std::to_string(effect.level) + "!" +
                   Gen2TextStream::sound_token(use.menu.gen1() ? Gen1Sfx::SFX_LEVEL_UP
                                                               : Gen2Sfx::SFX_DEX_FANFARE_50_79);
        case Kind::RESTORE_PP:
            return "PP was restored.";
        case Kind::PP_UP:
            return data.moves().move(effect.move).name + "'s PP\nincreased.";
        case Kind::VITAMIN:
            return name + "'s\n" + stat_name(effect.stat) + " rose.";
        default: {
            // The effect is put into the form that item_line takes, so that its wording can be
            // used here. If it has no line for the item, a plain "was used" stands in.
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
EvolutionPlan evolution_of(const Use& use, int index, int target, bool can_cancel) {
    const Gen2SaveMon& mon = use.member(index);
    // Reads the member as it is in the save at this moment, so a caller that comes after the
    // change must put the old values back. Of the status conditions only freezing and sleep count
    // as statused, and so does having no HP.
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
void show_evolution(const Use& use, PartyMenu& party, int index, const EvolutionDone& done,
                    std::function<void()> then) {
    // The species in the save is already the new one here, so the old species and name come from
    // the record of the evolution. It can no longer be stopped, hence the false.
    EvolutionPlan plan = evolution_of(use, index, done.new_species, false);
    plan.old_species = done.old_species;
    plan.evolving_name = done.evolving_name;
    use.menu.party_changed();
    party.reload();
    use.menu.open<EvolutionPart>(plan, [use, index, moves = done.move_offers, then](bool) {
        offer_moves(use.menu, index, moves, then);
    });
}

/// One that a new level has made due, unless the player stops it.
void evolve_by_level(const Use& use, PartyMenu& party, int index, int target,
                     std::function<void()> then) {
    use.menu.open<EvolutionPart>(
        evolution_of(use, index, target, true), [use, &party, index, target, then](bool stopped) {
            // The save is changed only here, after the scene has ended without a stop. A stop is
            // turned into a failed result, so that it shares the path of a refused evolution: no
            // moves are offered and then is called.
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

// Builds the pages from the last to the first, since each needs the callback of the one after it:
// back ends the use, read is what follows the message, and tell opens the message.
void show_effect(const Use& use, PartyMenu& party, int index, const ItemUse& effect) {
    MenuScreen& menu = use.menu;
    const std::string name = use.name_of(index);
    const std::function<void()> back = [use, &party] {
        use.menu.close(party);
        use.end();
    };
    menu.party_changed();
    // An evolution brought about by the item replaces the usual message and sound, and leads to
    // back after its moves.
    if (effect.evolved) {
        show_evolution(use, party, index, *effect.evolved, back);
        return;
    }
    std::function<void()> read = back;
    if (effect.bitter) {
        read = [&menu, back] { menu.open<MenuMessage>("It looks bitter…", back); };
    } else if (effect.kind == Kind::RARE_CANDY) {
        // New moves come first, then the evolution that the level has made due.
        const std::function<void()> grow = [use, &party, index, effect, back] {
            offer_moves(use.menu, index, effect.move_offers, [use, &party, index, effect, back] {
                if (effect.evolution) {
                    evolve_by_level(use, party, index, effect.evolution->target, back);
                } else {
                    back();
                }
            });
        };
        // The whole run for a level gained is the message, the new stats, the moves offered, the
        // evolution if one is due, and then back. The member is read when the message has been
        // read.
        read = [use, index, grow] { use.menu.open<LevelStats>(use.member(index), grow); };
    }
    const std::string text = result_text(use, effect, name);
    const auto tell = [&menu, text, read] { menu.open<MenuMessage>(text, read); };
    // With HP restored, the message waits until the bar has run. Other effects have no bar, so the
    // page is reloaded and the message opens at once.
    if (effect.healed > 0) {
        menu.play(Gen2Sfx::SFX_POTION, true);
        party.run_hp(index, tell);
        return;
    }
    if (effect.kind != Kind::RARE_CANDY) {
        menu.play(Gen2Sfx::SFX_FULL_HEAL, true);
    }
    party.reload();
    tell();
}

// A slot of -1 means that no move has been chosen yet.
void use_on(const Use& use, PartyMenu& party, int index, int move_slot = -1);

/// Items that restore or raise PP want to know of which move.
void choose_move(const Use& use, PartyMenu& party, int index) {
    const auto moves = Gen2MoveForget::options(&use.menu.data(), use.member(index).moves);
    std::vector<std::string> names;
    for (const ForgetOption& move : moves) {
        names.push_back(move.name);
    }
    use.menu.open<MenuChoice>(
        Gen2BattleBoxes::raised_moves(), names, [use, &party, index, moves](int chosen) {
            if (chosen >= 0) {
                // The chosen row is turned into the slot that its option carries, and the item is
                // tried again with it. A negative choice does nothing, which leaves the party page
                // open for another pick.
                use_on(use, party, index, moves[static_cast<std::size_t>(chosen)].slot);
            }
        });
}

void use_on(const Use& use, PartyMenu& party, int index, int move_slot) {
    MenuScreen& menu = use.menu;
    // The item is tried without asking for a move first. If the host answers that it needs one,
    // choose_move asks and comes back here with a slot, so items that need no move never show the
    // list.
    const ItemUse effect = use_item(menu.host(), use.item, {index, move_slot});
    if (effect) {
        show_effect(use, party, index, effect);
    } else if (effect.reason == "move_slot_required") {
        choose_move(use, party, index);
    } else if (effect.reason == "pp_maxed_out") {
        const int move = use.member(index).moves[static_cast<std::size_t>(move_slot)];
        // After this message the moves are listed again, so the player can pick another one
        // without choosing the member anew.
        menu.open<MenuMessage>(menu.data().moves().move(move).name + "'s PP\nis maxed out.",
                               [use, &party, index] { choose_move(use, party, index); });
    } else {
        party.mark(index);
        // Any other refusal ends the use: the party page closes, and then the pack or the map
        // follows.
        menu.open<MenuMessage>(refusal_text(use, effect.reason), [use, &party] {
            use.menu.close(party);
            use.end();
        });
    }
}

void choose_member(const Use& use) {
    MenuScreen& menu = use.menu;
    if (!menu.game().save || menu.game().save->party.empty()) {
        use.say_and_end(pack_text(menu, "no_mon"));
        return;
    }
    PartyMenu::Ask ask{.prompt = menu.gen1()
                                     ? menu.data().texts().special_text("party_menu", "item_use")
                                     : "Use on which <MRLK>?"};
    // Backing out of the choice must also leave the menu when the item was registered, as the
    // player did not come from the pack.
    if (use.registered) {
        ask.cancelled = [&menu] { menu.leave(); };
    }
    menu.open<PartyMenu>(std::move(ask),
                         [use](PartyMenu& party, int member) { use_on(use, party, member); });
}

void use_on_map(const Use& use) {
    MenuScreen& menu = use.menu;
    // The item is used before the menu closes, so a refusal can still be read here. On success the
    // result travels with the exit, held by a shared pointer that is moved into it.
    auto done = std::make_shared<FieldItemUse>(use_field_item(menu.host(), menu.world(), use.item));
    if (!*done) {
        use.say_and_end(refusal_text(use, done->reason));
        return;
    }
    done->registered = use.registered;
    menu.leave({.kind = MenuExit::FIELD_ITEM, .item = use.item, .used = std::move(done)});
}

/// A number as texts have it, with blanks before it.
std::string right_aligned(int number, std::size_t cells) {
    const std::string digits = std::to_string(number);
    // Taking the smaller of the two sizes keeps the unsigned subtraction from wrapping: 42 in 4
    // cells gets two blanks, while 12345 in 4 cells gets none and is kept whole.
    return std::string(cells - std::min(cells, digits.size()), ' ') + digits;
}

/// Items that only say something; empty for all others.
std::string words_of(const Use& use) {
    using namespace Gen2TextStream;
    constexpr int BLUE_CARD = 116;
    MenuScreen& menu = use.menu;
    const WorldValues& values = menu.world().state->values();
    // The coin case has a number for each generation, so it is tested before the first generation
    // is sent off below.
    if (use.item == (menu.gen1() ? Gen1Layout::ITEM_COIN_CASE : Gen2WorldPack::ITEM_COIN_CASE)) {
        return fill_marker(pack_text(menu, "coin_case"), NUMBER_MARKER,
                           right_aligned(values.coins, 4));
    }
    // First-generation items stop here, so their numbers are not compared with the ones tested
    // further down.
    if (menu.gen1()) {
        return use.item == Gen1Layout::ITEM_HOLLICKS_PARCEL
                   ? menu.data().texts().special_text("item_use", "not_yours")
                   : "";
    }
    if (use.item == BLUE_CARD) {
        const std::string& text = menu.data().texts().menu_text("blue_card");
        // The data may have no text for the card, in which case a built-in one with the same
        // marker is filled. A balance of 7 takes two cells, as a blank and the digit.
        return fill_marker(text.empty() ? "You now have\n<NUM_> points." : text, NUMBER_MARKER,
                           right_aligned(values.miravo_card_balance, 2));
    }
    // Trophies count from 0, so only a negative number means that the item holds none. This branch
    // does more than give words: it marks the trophy as owned and takes one of the item away, so
    // the function must be called once for each use.
    if (const int trophy = Gen2WorldPack::trophy_in(use.item); trophy >= 0) {
        // It stands in the player's room from now on.
        Gen2WorldState& state = *menu.world().state;
        Gen2WorldDecoration::set_owned_by_flag(menu.data(), state, trophy);
        Gen2WorldInventory(menu.data(), state).change_item_quantity(use.item, -1);
        const std::string& text = menu.data().texts().menu_text("sent_trophy_home");
        return text.empty() ? "There was a trophy\ninside!"
                            : fill_all_markers(text, RAM_MARKER, menu.world().player.name);
    }
    return {};
}

/// Items that need nobody: they say something, or keep the weak away.
void use_alone(const Use& use) {
    MenuScreen& menu = use.menu;
    // An empty text means that the item has nothing to say, and the use goes on. The words are
    // kept in a variable because asking twice could take a second item.
    if (const std::string words = words_of(use); !words.empty()) {
        use.say_and_end(words);
        return;
    }
    // These two leave the menu for a screen of their own, and use_item is not called for them.
    if (menu.gen1() &&
        (use.item == Gen1Layout::ITEM_TOWN_MAP || use.item == Gen1Layout::ITEM_VELLDEX)) {
        menu.leave(
            {use.item == Gen1Layout::ITEM_TOWN_MAP ? MenuExit::TOWN_MAP : MenuExit::VELLDEX});
        return;
    }
    const ItemUse effect = use_item(menu.host(), use.item);
    if (!effect) {
        use.say_and_end(refusal_text(use, effect.reason));
        return;
    }
    menu.play(Gen2Sfx::SFX_FULL_HEAL);
    const std::string item = menu.data().items().item(use.item).name;
    use.say_and_end(menu.world().player.name +
                    (menu.gen1() ? " used\n" + item + "!" : " used the\n" + item + "."));
}

} // namespace

void use_item_from(MenuScreen& menu, PackMenu& pack, int item, bool registered) {
    const Use use{menu, pack, item, registered};
    const GameData& data = menu.data();
    // Field moves and machines are told apart before the kind of field use is looked at, so an
    // item that has either does not reach the switch. A move of 0 means none.
    if (const int move = data.items().item(item).field_move; move > 0) {
        menu.leave({MenuExit::FIELD_MOVE, move, item});
        return;
    }
    if (Gen2WorldTMHM::move_for_item(data, item) > 0) {
        teach_from_machine(menu, pack, item);
        return;
    }
    switch (Gen2WorldPack::field_use_kind(data, item)) {
        case Gen2WorldPack::FIELD_PARTY:
            return choose_member(use);
        case Gen2WorldPack::FIELD_CURRENT:
            return use_alone(use);
        case Gen2WorldPack::FIELD_CLOSE:
            return use_on_map(use);
        default:
            return use.say_and_end(pack_text(menu, "hollick_no_time"));
    }
}

std::unique_ptr<MenuScreen> open_registered_item(const MenuWorld& game) {
    auto screen = std::make_unique<MenuScreen>(game);
    // The pack is opened even for a registered item, since use_item_from works with a pack and the
    // item has to be selected in it.
    PackMenu& pack = screen->open<PackMenu>();
    const int item = Gen2WorldBagHost::registered_item(screen->data(), *screen->world().state);
    // Either no registered item or a failed selection leads to the message instead of a use.
    if (item > 0 && pack.select(item)) {
        use_item_from(*screen, pack, item, true);
    } else {
        screen->open<MenuMessage>(std::string(Gen2WorldPack::MAY_REGISTER_TEXT));
    }
    // The screen may already have been told to leave by now, for instance when the item was used
    // on the map, so its exit can be set before it is ever shown.
    return screen;
}

} // namespace tavrel
