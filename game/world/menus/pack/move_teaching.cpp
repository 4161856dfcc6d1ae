/*
 * Leads the talk in which a party member gets a move from a machine, a tutor or a list of moves on
 * offer. A `Lesson` says who learns what, how to do it and what comes afterwards, and it is copied
 * into each callback so that the talk outlives the function that began it. Learning is first tried
 * without a slot; if the moveset is full, the questions about forgetting and stopping pass the
 * lesson to each other until a move is replaced or the player gives up. Each caller brings its own
 * `learn` and its own continuation.
 */
#include "game/world/menus/pack/move_teaching.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/battle/battle_boxes.h"
#include "game/save/save_data.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/party/move_choice.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/rules/pack/machines.h"

namespace tavrel {
namespace {

/// One move for one member. `learn` does it, given the slot that makes room, or -1.
struct Lesson {
    MenuScreen& menu;
    // `member` is an index into the party of the save, which must exist and be long enough, as
    // `pupil` does not check it.
    int member, move;
    std::function<Taught(int)> learn;
    // Runs once a text of `say` has been read, whether the move was learned or not.
    std::function<void()> then;
    std::function<void(const std::string&)> last_text{}; ///< takes what is said at the end instead

    const Gen2MoveForget& talk() const { return Gen2MoveForget::of(menu.data()); }
    // Looked up anew at each call, so the moves and the name are those the party has at that
    // moment.
    const Gen2SaveMon& pupil() const {
        return menu.game().save->party[static_cast<std::size_t>(member)];
    }
    std::string pupil_name() const { return display_name(pupil(), menu.data()); }
    std::string move_name(int number) const { return menu.data().moves().move(number).name; }

    void say(const std::string& text) const { menu.open<MenuMessage>(text, then).end_silently(); }
    void learned(const std::string& before = {}) const {
        menu.party_changed();
        const std::string text = before + talk().learned_text(pupil_name(), move_name(move));
        // With `last_text` set, neither a message nor `then` follows here: the receiver takes over
        // the rest of the talk.
        last_text ? last_text(text) : say(text);
    }
};

// Declared ahead because this question and `ask_to_stop` lead to each other.
void ask_to_forget(const Lesson& lesson);

void ask_to_stop(const Lesson& lesson) {
    const std::string name = lesson.move_name(lesson.move);
    lesson.menu.open<MenuQuestion>(
        lesson.talk().stop_text(name),
        [lesson, name](bool yes) {
            // Yes gives the move up and ends the lesson; no returns to the question about
            // forgetting, so the talk can go round as often as the player likes.
            if (yes) {
                lesson.say(lesson.talk().did_not_learn_text(lesson.pupil_name(), name));
            } else {
                ask_to_forget(lesson);
            }
        },
        LetterSpeed::PACK);
}

void choose_forgotten(const Lesson& lesson) {
    const auto chosen = [lesson](const ForgetOption* gone) {
        // A null option means that no move was picked to be forgotten. That is not yet the end:
        // the player is asked whether to stop.
        if (!gone) {
            ask_to_stop(lesson);
            return;
        }
        const Taught taught = lesson.learn(gone->slot);
        if (taught) {
            // The text about the forgotten move goes in front of the one about the new move, with
            // a page break between them, so both are read in a single message.
            lesson.learned(lesson.talk().forgot_text(lesson.pupil_name(), gone->name) +
                           std::string(Gen2TextStream::PAGE_BREAK));
        } else {
            lesson.say(unsaved_or(taught.reason, "Can't teach that: " + taught.reason));
        }
    };
    // The options come from the moves the pupil has now, and a refusal for HM moves is set on the
    // choice as soon as it is open.
    lesson.menu
        .open<MoveChoice>(Gen2BattleBoxes::forget(lesson.menu.data()),
                          Gen2MoveForget::options(&lesson.menu.data(), lesson.pupil().moves),
                          lesson.talk().which_text(), chosen)
        .refuse_hms(lesson.talk().cant_forget_hm_text());
}

void ask_to_forget(const Lesson& lesson) {
    lesson.menu.open<MenuQuestion>(
        lesson.talk().ask_text(lesson.pupil_name(), lesson.move_name(lesson.move)),
        [lesson](bool yes) { yes ? choose_forgotten(lesson) : ask_to_stop(lesson); },
        LetterSpeed::PACK);
}

void begin(const Lesson& lesson, PartyMenu& party) {
    MenuScreen& menu = lesson.menu;
    const std::string name = lesson.pupil_name(), move = lesson.move_name(lesson.move);
    // -1 names no slot. The move is learned at once if there is room; otherwise the reason decides
    // which talk follows.
    const Taught taught = lesson.learn(-1);
    // An egg gets a sound and no text. Returning before the mark leaves the party open and
    // unmarked for another choice.
    if (taught.reason == refusals::CANNOT_TEACH_EGG) {
        menu.play(Gen2Sfx::SFX_WRONG, true); // over the click of the choice
        menu.hold_for_sound({});
        return;
    }
    party.mark(lesson.member);
    if (taught) {
        lesson.learned();
    } else if (taught.reason == refusals::MOVESET_FULL) {
        ask_to_forget(lesson);
    } else {
        const bool incompatible = taught.reason == refusals::NOT_COMPATIBLE;
        if (incompatible) {
            menu.play(Gen2Sfx::SFX_WRONG, true);
        }
        const bool known = taught.reason == refusals::ALREADY_KNOWS_MOVE;
        const std::string text =
            incompatible ? Gen2WorldTMHM::not_compatible_text(menu.data(), name, move)
            : known      ? Gen2WorldTMHM::knows_move_text(menu.data(), name, move)
                         : unsaved_or(taught.reason, "Can't teach that: " + taught.reason);
        // Where this holds, `then` is skipped, and for a machine it is `then` that closes the
        // party. With the habit set, a member who already knows the move leaves the list open for
        // the next try, while another refusal, such as a failed save, still ends the lesson.
        const bool asks_again =
            PackMenuHabits::of(menu.data()).machines_seek_pupils && (incompatible || known);
        menu.open<MenuMessage>(text,
                               [then = lesson.then, asks_again, &party] {
                                   // The mark is taken off first because `then` may close the
                                   // party, after which the reference must not be used.
                                   party.mark({});
                                   if (!asks_again) {
                                       then();
                                   }
                               })
            .end_silently();
    }
}

PartyMenu::Ask ask_for_pupil(const MenuScreen& menu, int move) {
    return {.prompt = party_prompt(menu, "use_tm", "Teach which <MRLK>?"),
            .quality = [&menu, move](const Gen2SaveMon& mon) {
                // An egg counts as unable whatever its species could learn.
                return able_quality(!mon.is_egg &&
                                    Gen2WorldTMHM::can_learn(menu.data(), mon.species, move));
            }};
}

/// Behind talks of moves where there is neither pack nor party.
class WhitePage : public MenuPart {
public:
    using MenuPart::MenuPart;

    // Each button is reported as handled, so nothing happens on the page itself.
    bool press(Button /*button*/) override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers{Layer::solid(WHITE, {0, 0, 160, 144})};
        add_over(layers, menu(), over);
        return layers;
    }
};

} // namespace

void teach_from_machine(MenuScreen& menu, PackMenu& pack, int item) {
    menu.open<MenuQuestion>(
        Gen2WorldTMHM::teach_prompt(menu.data(), item), [&menu, &pack, item](bool yes) {
            if (!yes) {
                return;
            }
            // Asked after the yes, so the prompt appears even with nobody to teach.
            if (!menu.game().save || menu.game().save->party.empty()) {
                menu.open<MenuMessage>(pack_text(menu, &PackWords::no_creatures));
                return;
            }
            const int move = Gen2WorldTMHM::move_for_item(menu.data(), item);
            PartyMenu::Ask ask = ask_for_pupil(menu, move);
            ask.for_pack = true;
            // Cancelling returns to the item menu of the row under the cursor. `item` gives null
            // on the last row, so the cursor must still stand on an item here.
            ask.cancelled = [&menu, &pack] { open_item_menu(menu, pack, *pack.item()); };
            const auto chosen = [&menu, &pack, item, move](PartyMenu& party, int member) {
                // `learn` passes the slot on to the machine's rules. The continuation closes the
                // party first and then has the pack rebuild its rows from the items as they are
                // now.
                begin({menu, member, move,
                       [&menu, item, member](int slot) {
                           return teach_tm_hm(menu.host(), item, member, slot);
                       },
                       [&menu, &party, &pack] {
                           menu.close(party);
                           pack.reload();
                       }},
                      party);
            };
            menu.open<PartyMenu>(std::move(ask), chosen);
        });
}

void teach_from_tutor(MenuScreen& menu, int move, std::function<void(const std::string&)> done) {
    PartyMenu::Ask ask = ask_for_pupil(menu, move);
    // The empty text is how `done` learns that nobody was taught; after a success it gets the
    // closing text through `last_text`.
    ask.cancelled = [done] { done({}); };
    menu.open<PartyMenu>(std::move(ask), [&menu, move, done](PartyMenu& party, int member) {
        // Whoever does not learn it makes way for another.
        begin({menu, member, move,
               [&menu, move, member](int slot) {
                   return teach_tutor_move(menu.host(), member, move, slot);
               },
               [&party] { party.mark({}); }, done},
              party);
    });
}

void teach_level_moves(MenuScreen& menu, int member, std::vector<int> moves) {
    // Opened first so that it lies beneath the messages and questions that follow.
    menu.open<WhitePage>();
    offer_moves(menu, member, std::move(moves), [&menu] { menu.leave(); });
}

void offer_moves(MenuScreen& menu, int member, std::vector<int> moves, std::function<void()> then) {
    // Also the end of the recursion, so `then` runs exactly here, and at once if there was nothing
    // to offer.
    if (moves.empty()) {
        then();
        return;
    }
    const int move = moves.front();
    moves.erase(moves.begin());
    // Holds the moves still to come. With moves 10 and 20 the first call offers 10 and keeps 20;
    // `next` then offers 20 and keeps an empty list, whose call runs `then`.
    const std::function<void()> next = [&menu, member, moves = std::move(moves), then] {
        offer_moves(menu, member, moves, then);
    };
    const Lesson lesson{
        menu, member, move,
        [&menu, member, move](int slot) { return learn_move(menu.host(), member, move, slot); },
        next};
    // A success or a full moveset leads to a talk that ends in `next`; other refusals go there
    // directly without a word to the player.
    const Taught taught = lesson.learn(-1);
    if (taught) {
        lesson.learned();
    } else if (taught.reason == refusals::MOVESET_FULL) {
        ask_to_forget(lesson);
    } else {
        next(); // it knows the move, or cannot learn any
    }
}

} // namespace tavrel
