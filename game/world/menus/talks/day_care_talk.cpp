/*
 * Leads the talks at the day-care: leaving a creature, paying to have it back, taking an egg and
 * reading the signs. `talk_at_day_care` picks the slot and the scene from the role, and each scene
 * is a chain of small methods that pass the next step on as a callback. The callbacks copy the
 * talk, because the one made there may be gone by the time they run. What must last between steps
 * therefore lives in the world state and the save, which are written out after each deposit,
 * return or egg.
 */
#include "game/core/log.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/text/number_text.h"
#include "game/import/text/text_filling.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/menus/talks/service_talks.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Role = requests::DayCare::Role;
using Gen2WorldDayCare::Retrieved;

/// The man and the lady who look after creatures, and the signs in front of their house.
struct DayCareTalk : ScriptTalk {
    // Whose guest the talk is about. Outside it stays with the man, whose flags also tell of the
    // egg.
    int slot = WorldValues::SLOT_MAN;

    void at_counter() const {
        const bool lady = slot == WorldValues::SLOT_LADY;
        // Sets the flag as well as reading it, so it is called once and its result kept. It comes
        // before the test for a guest, so that a visit to fetch one counts too.
        const bool met = meet(lady);
        if (guest(slot)) {
            return offer_back();
        }
        // The longer introduction, with the egg, is for a first meeting. Under the Quenloe profile
        // the man leaves it out even then, while the lady does not.
        const bool plain = met || (!lady && menu.data().is_quenloe_profile());
        ask(lady ? (plain ? "lady_intro" : "lady_intro_egg")
                 : (plain ? "man_intro" : "man_intro_egg"),
            [*this](bool yes) { yes ? ask_whom() : finish("come_again"); });
    }

    void outside() const {
        if (!(state().values().day_care_man & DAY_CARE_MAN_HAS_EGG)) {
            return end_with("not_yet", {}, 0);
        }
        ask("found_an_egg",
            [*this](bool yes) { yes ? take_egg() : end_with("ill_keep_it", {}, 0); });
    }

    void at_sign() const {
        const auto& mon = guest(slot);
        // With nobody lodged here the sign says nothing.
        if (!mon) {
            return end();
        }
        const bool lady = slot == WorldValues::SLOT_LADY;
        // Opened directly and not through `say`, because the arrow has to be held back: the text
        // prints, the creature cries, and only when the sound is over does the arrow appear.
        MenuMessage& words = menu.open<MenuMessage>(
            text(lady ? "left_with_lady" : "left_with_man", name_of(*mon)),
            [*this] { tell_liking(); }, LetterSpeed::OPTION);
        words.show_arrow(false);
        words.when_printed([*this, &words] {
            cry(*guest(slot));
            menu.hold_for_sound([&words] { words.show_arrow(true); });
        });
    }

private:
    Gen2WorldState& state() const { return menu.host().state(); }
    Gen2SaveData& save() const { return *menu.game().save; }
    const std::optional<Gen2SaveMon>& guest(int which) const {
        return day_care_mon(state(), which);
    }

    /// Whether the player has been here before.
    bool meet(bool lady) const {
        constexpr int MET = 128;
        bool met = false;
        state().change([&](WorldValues& values) {
            auto& flags = lady ? values.day_care_lady : values.day_care_man;
            // Read before the next line sets it, or each visit would look like a repeated one.
            met = (flags & MET) != 0;
            flags = flags | MET;
            // Tells whether anything was altered: false if the flag already stood.
            return !met;
        });
        return met;
    }

    void finish(std::string_view first) const {
        // This is the closing line itself; without the test it would be said twice.
        if (first == "come_again") {
            end_with(first);
        } else {
            say(first, [*this] { end_with("come_again"); });
        }
    }

    // Leaving a creature

    void ask_whom() const {
        // A lone creature cannot be left, as the player would have none.
        if (save().party.size() < 2) {
            return finish("only_one_mon");
        }
        say("which_one", [*this] { choose_member([*this](int index) { leave(index); }, true); });
    }

    void leave(int index) const {
        // A negative index means that nobody was chosen. It is caught first, so the rules for
        // refusing see real members only.
        const std::string_view refusal =
            index < 0 ? "oh_fine_then"
                      : Gen2WorldDayCare::deposit_refusal(menu.data(), save(), index);
        if (!refusal.empty()) {
            return finish(refusal);
        }
        // The order counts: breeding is set up once the new guest is in its slot, and saving comes
        // last so that it holds both. From here on `index` no longer stands for this creature, so
        // its cry and name come from the slot.
        Gen2WorldDayCare::deposit(state(), save(), slot, index);
        breed();
        keep();
        say(
            "ill_raise",
            [*this] {
                cry(*guest(slot));
                listen([*this] { end_with("come_back_later"); });
            },
            name_of(*guest(slot)));
    }

    void breed() const {
        Gen2WorldDayCare::init_breeding(state(), menu.data(), save(), menu.game().random);
    }

    /// Else whoever is lost afterwards could be had back here by closing the window.
    void keep() const {
        // A failed save is logged and the talk goes on, with the change still standing in memory.
        if (const Result kept = keep_party_and_world(menu.host()); !kept) {
            menu.game().services.log.error("world", "Could not save the day-care: " + kept.message);
        }
    }

    // Taking it back

    void offer_back() const {
        const Gen2SaveMon& mon = *guest(slot);
        const int growth = Gen2WorldDayCare::level_growth(menu.data(), mon);
        const int price = Gen2WorldDayCare::price_to_retrieve(growth);
        // Both ways of asking end here. Having it at hand lets a creature that has not grown skip
        // the talk about its levels.
        const auto pay_if = [*this, price](bool yes) { yes ? pay(price) : finish("oh_fine_then"); };
        // Without growth there is one question and then the payment. With growth, yes leads to
        // `ask_price`, which names the levels and the price before `pay` runs.
        if (growth == 0) {
            return ask("back_already", pay_if, name_of(mon));
        }
        ask(
            "are_we_geniuses",
            [*this, growth, price, pay_if](bool yes) {
                yes ? ask_price(growth, price, pay_if) : finish("oh_fine_then");
            },
            name_of(mon));
    }

    void ask_price(int growth, int price, const std::function<void(bool)>& answered) const {
        const std::string words = text("has_grown", name_of(*guest(slot)));
        // The fillings go in by order, growth first and then price, so the text must have its gaps
        // in that order.
        ask_text(filled(words, {Filling::digits(padded_number(growth, 3)),
                                Filling::digits(padded_number(price, 4))}),
                 answered);
    }

    void pay(int price) const {
        // Money and room are tested before anything moves, so either refusal leaves the guest, the
        // party and the purse as they were.
        if (state().money() < price) {
            return finish("not_enough_money");
        }
        if (save().party.size() >= Gen2SaveData::MAX_PARTY) {
            return finish("have_no_room");
        }
        const auto back = Gen2WorldDayCare::retrieve(state(), save(), menu.data(), slot);
        // Nothing is charged if no creature came back.
        if (!back) {
            return finish("come_again");
        }
        state().change([&](WorldValues& values) {
            // With one guest gone there is no pair left. The flag stands in the man's value even
            // when the lady's guest leaves, and the mask keeps his other flags, such as the one
            // set by `meet`.
            values.day_care_man = values.day_care_man & ~DAY_CARE_MAN_COMPATIBLE;
            return true;
        });
        // Paid before `keep`, so that the saved game has both the returned creature and the lower
        // sum.
        state().apply_changes({.money = {{WorldValues::YOUR_MONEY, state().money() - price}}});
        keep();
        menu.play(Gen2Sfx::SFX_TRANSACTION, true);
        listen([*this, back = *back] { hand_over(back); });
    }

    void hand_over(const Retrieved& back) const {
        // A copy, since the steps below run later and should not hang on a place in the party.
        const Gen2SaveMon mon = member(back.party_index);
        say("perfect_heres_your_mon", [*this, mon] {
            cry(mon);
            listen([*this, mon] {
                say(
                    "got_back", [*this] { finish("come_again"); }, name_of(mon));
            });
        });
    }

    // The egg

    void take_egg() const {
        // A negative result means that no egg was handed over. This ending passes 1, while the
        // other endings outside pass 0.
        if (Gen2WorldDayCare::give_egg(state(), save()) < 0) {
            return end_with("no_room_for_egg", {}, 1);
        }
        // Set up again once the egg is out, and before saving, so that the saved game holds the
        // new start.
        breed();
        keep();
        tell("received_egg", [*this] {
            constexpr int FANFARE = 120;
            menu.play(Gen2Sfx::SFX_GET_EGG);
            menu.hold(FANFARE, [*this] { end_with("take_good_care", {}, 0); });
        });
    }

    // The signs

    void tell_liking() const {
        const auto& man = guest(WorldValues::SLOT_MAN);
        const auto& lady = guest(WorldValues::SLOT_LADY);
        // It takes two guests to get along, so with one the sign ends after naming it.
        if (!man || !lady) {
            return end();
        }
        const int liking = Gen2WorldDayCare::compatibility(menu.data(), *man, *lady);
        // The sign has already named its own guest, so the name here is the other one's: at the
        // man's sign, the lady's.
        say(
            Gen2WorldDayCare::compatibility_text_key(liking), [*this] { end(); },
            name_of(slot == WorldValues::SLOT_MAN ? *lady : *man));
    }
};

} // namespace

void talk_at_day_care(MenuScreen& menu, Role role) {
    // The second sign goes with the lady. Every other role, OUTSIDE included, takes the man's
    // slot.
    const bool lady = role == Role::LADY || role == Role::MON2;
    const DayCareTalk talk{{menu, "day_care"},
                           lady ? WorldValues::SLOT_LADY : WorldValues::SLOT_MAN};
    switch (role) {
        case Role::OUTSIDE:
            return talk.outside();
        case Role::MON1:
        case Role::MON2:
            return talk.at_sign();
        default:
            return talk.at_counter();
    }
}

} // namespace tavrel
