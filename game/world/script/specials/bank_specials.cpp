/*
 * Leads the talk about savings as a chain of questions, where each answer's step starts the next
 * part. visit_mom is the way in: the first time it asks whether to save at all, later it goes by
 * way of a yes-or-no question to a menu, from there to the dial, and on to move_money. Balances
 * and flags are written to run.staged. The wording is looked up under "bank_of_mom", and a missing
 * text fails the run and ends the chain.
 */
#include "game/core/sound/gen2_sfx.h"
#include "game/data/records/menu_box.h"
#include "game/world/script/command_table.h"
#include "game/world/script/script_run.h"
#include "game/world/state/world_values.h"

/// Mom keeps part of the player's money, if she is asked to.
namespace tavrel {

namespace {

using Run = ScriptRun;
using Dial = requests::MomBankDial;

constexpr int SPECIAL = 34;

void say(Run& run, std::string_view name, Run::Step then = {}) {
    run.say_special("bank_of_mom", name, SPECIAL, std::move(then));
}

void do_what_you_can(Run& run) {
    say(run, "just_do_what_you_can");
}

void ask(Run& run, std::string_view name, Run::Picked then) {
    // The text is fetched before anything is asked, so a missing one leaves no question open.
    if (std::string question = run.special_text("bank_of_mom", name, SPECIAL); !run.failed()) {
        run.ask({.command = "bank_of_mom", .text = std::move(question), .printed = false},
                std::move(then), Run::Cancel::COUNTS);
    }
}

void set_saving(Run& run, bool saving) {
    // Replaces the whole value and does not add to it: MOM_ACTIVE is set with either answer, and
    // no other bit but the saving one survives.
    run.staged.mom_savings_flags = MOM_ACTIVE | (saving ? MOM_SAVING_SOME_MONEY : 0);
}

// Money changes hands.

struct Way {
    int from, to; ///< accounts
    std::string_view request, too_little, no_room, done;
};
// Indexed by the dial's mode, so the rows must keep the order of its values. The first leads from
// the wallet to Mom, the second back.
constexpr Way WAYS[] = {
    {WorldValues::YOUR_MONEY, WorldValues::MOMS_MONEY, "store_money",
     "insufficient_funds_in_wallet", "not_enough_room_in_bank", "stored_money"},
    {WorldValues::MOMS_MONEY, WorldValues::YOUR_MONEY, "take_money", "havent_saved_that_much",
     "not_enough_room_in_wallet", "taken_money"},
};

// Declared ahead because the dial and move_money call each other: a refused amount opens the dial
// again.
void open_dial(Run& run, Dial::Mode mode);

void move_money(Run& run, Dial::Mode mode, int amount) {
    const Way& way = WAYS[static_cast<int>(mode)];
    // Zero is also what an answer without an amount becomes, so both end the talk here.
    if (amount <= 0) {
        return do_what_you_can(run);
    }
    // Both balances are read before either is written; the sums below rest on these two values.
    const int source = run.money(way.from), target = run.money(way.to);
    const Run::Step again = [mode](Run& r) { open_dial(r, mode); };
    if (source < amount) {
        return say(run, way.too_little, again);
    }
    // The limit itself is still allowed. With 100 missing to MAX_MONEY, 100 go in and 101 are
    // refused.
    if (target + amount > Run::MAX_MONEY) {
        return say(run, way.no_room, again);
    }
    // Moving 500 from 3000 to an account with 1000 leaves 2500 and 1500. The events below tell the
    // same numbers, with false for the account that pays and true for the one that receives.
    run.staged.money.set(way.from, source - amount);
    run.staged.money.set(way.to, target + amount);
    run.emit(events::MoneyChanged{way.from, amount, source - amount, false});
    run.emit(events::MoneyChanged{way.to, amount, target + amount, true});
    // The closing words wait for the sound to end.
    run.play({.kind = requests::Sound::SOUND, .address = Gen2Sfx::SFX_TRANSACTION, .wait = true},
             [done = way.done](Run& r) { say(r, done); });
}

void open_dial(Run& run, Dial::Mode mode) {
    // The balances are read when the request has been said and the dial opens, so a second try
    // shows them as they are then.
    say(run, WAYS[static_cast<int>(mode)].request, [mode](Run& r) {
        r.ask_game(
            Dial{mode, r.money(WorldValues::MOMS_MONEY), r.money(WorldValues::YOUR_MONEY)}, SPECIAL,
            [mode](Run& dialled, const RuntimeRequest& request, const RuntimeAnswer& answer) {
                dialled.tell_completed(request, answer);
                move_money(dialled, mode, answer.amount.value_or(0));
            });
    });
}

// The talk.

void ask_about_saving(Run& run) {
    // Row 0 is yes; any other row counts as no and switches saving off.
    ask(run, "save_money", [](Run& r, int row) {
        set_saving(r, row == 0);
        row == 0 ? say(r, "start_saving_money") : do_what_you_can(r);
    });
}

void offer_services(Run& run) {
    enum { GET, SAVE, CHANGE, CANCEL };
    // Fetched ahead of the menu, which is not opened if the words are missing.
    std::string question = run.special_text("bank_of_mom", "what_do_you_want_to_do", SPECIAL);
    if (run.failed()) {
        return;
    }
    run.offer(
        {.command = "bank_of_mom",
         .options = {"GET", "SAVE", "CHANGE", "CANCEL"},
         .header = {.flags = Gen2MenuBox::STATICMENU_CURSOR,
                    .left = 0,
                    .top = 0,
                    .right = 10,
                    .bottom = 9},
         .text = std::move(question),
         .printed = false},
        [](Run& r, int row) {
            switch (row) {
                case GET:
                    return open_dial(r, Dial::Mode::WITHDRAW);
                case SAVE:
                    return open_dial(r, Dial::Mode::DEPOSIT);
                case CHANGE:
                    return ask_about_saving(r);
                // Covers CANCEL and every row that is not one of the three above.
                default:
                    return do_what_you_can(r);
            }
        },
        Run::Cancel::COUNTS);
}

void talk_about_money(Run& run) {
    ask(run, "is_this_about_your_money",
        [](Run& r, int row) { row == 0 ? offer_services(r) : do_what_you_can(r); });
}

void visit_mom(Run& run, int) {
    // The flag tells a first visit from a later one; once it is set, the opening question does not
    // come again.
    if ((run.mom_savings_flags() & MOM_ACTIVE) != 0) {
        return talk_about_money(run);
    }
    // Staged before the question is put, so the visit counts even while the answer is open. The
    // answer then replaces the value through set_saving.
    run.staged.mom_savings_flags = run.mom_savings_flags() | MOM_ACTIVE;
    ask(run, "leaving_1", [](Run& r, int row) {
        set_saving(r, row == 0);
        // Both answers end with these words: after yes they follow "leaving_2", after no they come
        // at once.
        const auto wish_well = [](Run& later) { say(later, "leaving_3"); };
        row == 0 ? say(r, "leaving_2", wish_well) : wish_well(r);
    });
}

constexpr SpecialRow BANK_SPECIALS[] = {{SPECIAL, visit_mom}};

} // namespace

std::span<const SpecialRow> script_table::bank_specials() {
    return BANK_SPECIALS;
}

} // namespace tavrel
