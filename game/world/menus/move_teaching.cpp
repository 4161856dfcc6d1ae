/*
 * Runs the talk in which a party member learns a move from a machine, from a tutor or from a list
 * of offers. Each entry point packs its own way of learning into a Lesson and tries it first with
 * slot -1. A "moveset_full" answer leads to ask_to_forget, and from there control passes between
 * the question, the list of moves and the question about stopping until the lesson ends. Each step
 * opens a menu part and goes on in its callback, so these callbacks carry a copy of the Lesson.
 */
#include "game/world/menus/move_teaching.h"

#include "game/core/gen2_sfx.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/growth/stored_mon.h"
#include "game/render/battle/battle_boxes.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/item_menu.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party_menu.h"
#include "game/world/rules/machines.h"

namespace tavrel {
namespace {

/// One move for one member. `learn` does it, given the slot that makes room, or -1.
struct Lesson {
    // Held by reference, so the screen must outlive the callbacks that carry a copy of the lesson.
    MenuScreen& menu;
    int member, move;
    std::function<Taught(int)> learn;
    // Handed to the message that ends the talk. It may be empty: begin() and teach_from_tutor()
    // use that to keep the party page for another choice.
    std::function<void()> then;

    int generation() const { return menu.data().generation(); }
    // Looks the member up in the save on each call, so the name and moves are current even in a
    // late callback. Neither the save nor the index is checked here.
    const Gen2SaveMon& pupil() const {
        return menu.game().save->party[static_cast<std::size_t>(member)];
    }
    std::string pupil_name() const { return display_name(pupil(), menu.data()); }
    std::string move_name(int number) const { return menu.data().moves().move(number).name; }
    LetterSpeed speed() const { return menu.gen1() ? LetterSpeed::OPTION : LetterSpeed::INSTANT; }

    void say(const std::string& text) const { menu.open<MenuMessage>(text, then, speed()); }
    // `before` joins the same message, so forgetting and learning are read in one go and `then` is
    // passed on just once.
    void learned(const std::string& before = {}) const {
        menu.party_changed();
        say(before + Gen2MoveForget::learned_text(pupil_name(), move_name(move), generation()));
    }
};

// Declared early because this question and ask_to_stop() lead to each other.
void ask_to_forget(const Lesson& lesson);

void ask_to_stop(const Lesson& lesson) {
    const std::string name = lesson.move_name(lesson.move);
    lesson.menu.open<MenuQuestion>(
        Gen2MoveForget::stop_text(name, lesson.generation()),
        [lesson, name](bool yes) {
            if (yes) {
                lesson.say(Gen2MoveForget::did_not_learn_text(lesson.pupil_name(), name,
                                                              lesson.generation()));
            } else {
                // Answering no goes back to the first question, so the player can go round until a
                // move is given up or the lesson is.
                ask_to_forget(lesson);
            }
        },
        lesson.speed());
}

void choose_forgotten(const Lesson& lesson) {
    // Names are pushed in the order of these options, so the row chosen below is also an index
    // into `moves`.
    const auto moves = Gen2MoveForget::options(&lesson.menu.data(), lesson.pupil().moves);
    std::vector<std::string> names;
    for (const ForgetOption& move : moves) {
        names.push_back(move.name);
    }
    lesson.menu.open<MenuChoice>(
        Gen2BattleBoxes::forget(lesson.menu.gen1()), names, [lesson, moves](int chosen) {
            // Backing out of the list does not end the lesson by itself; the player still has to
            // confirm it.
            if (chosen < 0) {
                ask_to_stop(lesson);
                return;
            }
            const ForgetOption& gone = moves[static_cast<std::size_t>(chosen)];
            // Nothing has been changed yet at this point, so the same list can simply be opened
            // again after the message.
            if (!gone.forgettable) {
                lesson.menu.open<MenuMessage>(
                    Gen2MoveForget::cant_forget_hm_text(lesson.generation()),
                    [lesson] { choose_forgotten(lesson); }, lesson.speed());
                return;
            }
            // Second try, now with a slot to overwrite. The option's own slot is passed and not
            // the row number. A refusal here ends the talk with its reason.
            const Taught taught = lesson.learn(gone.slot);
            if (taught) {
                lesson.learned(
                    Gen2MoveForget::forgot_text(lesson.pupil_name(), gone.name, lesson.generation(),
                                                lesson.menu.data().id() == RomRegistry::OSTRIN) +
                    "\uE000");
            } else {
                lesson.say("Can't teach that: " + taught.reason);
            }
        });
}

void ask_to_forget(const Lesson& lesson) {
    lesson.menu.open<MenuQuestion>(
        Gen2MoveForget::ask_text(lesson.pupil_name(), lesson.move_name(lesson.move),
                                 lesson.generation()),
        [lesson](bool yes) { yes ? choose_forgotten(lesson) : ask_to_stop(lesson); },
        lesson.speed());
}

void begin(const Lesson& lesson, PartyMenu& party) {
    MenuScreen& menu = lesson.menu;
    const std::string name = lesson.pupil_name(), move = lesson.move_name(lesson.move);
    // The first try doubles as the check: it either teaches the move at once or gives the reason
    // that picks the branch below.
    const Taught taught = lesson.learn(-1);
    if (taught) {
        party.reload();
        lesson.learned();
    } else if (taught.reason == "moveset_full") {
        ask_to_forget(lesson);
    } else if (taught.reason == "cannot_teach_egg") {
        // An egg gets the sound alone, without a message, and `then` is not called from this
        // branch.
        menu.play(Gen2Sfx::SFX_WRONG);
        menu.hold_for_sound({});
    } else {
        // These two reasons have wordings of their own; another reason is shown as it stands,
        // after "Can't teach that: ".
        const bool incompatible = taught.reason == "not_compatible";
        if (incompatible) {
            menu.play(Gen2Sfx::SFX_WRONG);
        }
        const bool known = taught.reason == "already_knows_move";
        const std::string text =
            incompatible ? Gen2WorldTMHM::not_compatible_text(name, move, lesson.generation())
            : known      ? Gen2WorldTMHM::knows_move_text(name, move, lesson.generation())
                         : "Can't teach that: " + taught.reason;
        // The first generation goes on to ask for another pupil.
        menu.open<MenuMessage>(
            text, menu.gen1() && (incompatible || known) ? std::function<void()>() : lesson.then,
            lesson.speed());
    }
}

void open_pupils(MenuScreen& menu, int move, PartyMenu::Chosen chosen,
                 std::function<void()> cancelled = {}) {
    PartyMenu::Ask ask{
        .prompt = menu.gen1() ? menu.data().texts().special_text("party_menu", "use_tm")
                              : "Teach which <MRLK>?",
        .able = [&menu, move](const Gen2SaveMon& mon) {
            // Eggs are ruled out first, whatever their species could learn.
            return !mon.is_egg && Gen2WorldTMHM::can_learn(menu.data(), mon.species, move);
        }};
    ask.cancelled = std::move(cancelled);
    menu.open<PartyMenu>(std::move(ask), std::move(chosen));
}

} // namespace

void teach_from_machine(MenuScreen& menu, PackMenu& pack, int item) {
    menu.open<MenuQuestion>(
        Gen2WorldTMHM::teach_prompt(menu.data(), item), [&menu, &pack, item](bool yes) {
            if (!yes) {
                return;
            }
            // Without a party there is nobody to pick, and the lesson indexes the party unchecked.
            if (!menu.game().save || menu.game().save->party.empty()) {
                menu.open<MenuMessage>(pack_text(menu, "no_mon"));
                return;
            }
            const int move = Gen2WorldTMHM::move_for_item(menu.data(), item);
            open_pupils(menu, move, [&menu, &pack, item, move](PartyMenu& party, int member) {
                begin({menu, member, move,
                       [&menu, item, member](int slot) {
                           return teach_tm_hm(menu.host(), item, member, slot);
                       },
                       [&menu, &party, &pack] {
                           // The page is closed first, then the pack is read again, since teaching
                           // may have changed what it holds.
                           menu.close(party);
                           pack.reload();
                       }},
                      party);
            });
        });
}

void teach_from_tutor(MenuScreen& menu, int move, std::function<void(bool)> done) {
    const auto chosen = [&menu, move, done](PartyMenu& party, int member) {
        const auto learned = [&menu, move, member, done] {
            const auto& moves = menu.game().save->party[static_cast<std::size_t>(member)].moves;
            // `then` also follows a refusal or a lesson given up, so the member's moves decide
            // whether this was a success. Otherwise `done` is left to a later choice or to
            // cancelling the page.
            if (std::ranges::find(moves, move) != moves.end()) {
                done(true);
            }
        };
        // Whoever knows it already is not taught again; the player may choose another one.
        const auto& known = menu.game().save->party[static_cast<std::size_t>(member)].moves;
        // Must be read before begin(), which may teach the move; afterwards a fresh pupil would
        // look like one that knew it already.
        const bool knows = std::ranges::find(known, move) != known.end();
        begin({menu, member, move,
               [&menu, move, member](int slot) {
                   return teach_tutor_move(menu.host(), member, move, slot);
               },
               knows ? std::function<void()>() : learned},
              party);
    };
    open_pupils(menu, move, chosen, [done] { done(false); });
}

void offer_moves(MenuScreen& menu, int member, std::vector<int> moves, std::function<void()> then) {
    if (moves.empty()) {
        then();
        return;
    }
    const int move = moves.front();
    moves.erase(moves.begin());
    // Carries the rest of the list. With moves 33 and 45, this call deals with 33 and `next` holds
    // only 45; the call after that holds an empty list, and the one after that runs `then`.
    const std::function<void()> next = [&menu, member, moves = std::move(moves), then] {
        offer_moves(menu, member, moves, then);
    };
    const Lesson lesson{
        menu, member, move,
        [&menu, member, move](int slot) { return learn_move(menu.host(), member, move, slot); },
        next};
    // Does not go through begin(), as there is no party page to reload and a refusal is passed
    // over without a message.
    const Taught taught = lesson.learn(-1);
    if (taught) {
        lesson.learned();
    } else if (taught.reason == "moveset_full") {
        ask_to_forget(lesson);
    } else {
        next(); // it knows the move, or cannot learn any
    }
}

} // namespace tavrel
