/*
 * Plays a card game as a state machine that is stepped once a frame. A round goes from DEDUCT
 * through CHOOSE, BET and CHECK to TABULATE, and AGAIN asks for another. advance() carries out the
 * timed steps, while the answers of the player move the game on from its prompts. Texts, sounds
 * and music are queued as events for the caller to fetch. The count of deals selects the cards in
 * the deck, lights the lamp and tells when to shuffle.
 */
#include "game/world/minigames/card_flip.h"

#include <algorithm>
#include <utility>

#include "game/core/random.h"
#include "game/core/sound/gen2_music.h"
#include "game/core/sound/gen2_sfx.h"

namespace tavrel {
namespace {

constexpr int DECK = 24, DEALS = 12, COST = 3, CREATURES = 4;
constexpr int DEAL_FRAMES = 20, TOGGLE_FRAMES = 4, FLASH_STEPS = 5, PAYOUT_FRAMES = 2;
constexpr int MUSIC_NONE = 0;
using Gen2Music::MUSIC_GAME_CORNER;

/// What happens while two cards are dealt and one is picked.
enum DealStep { FIRST_CARD, SECOND_CARD, BOTH_LIE, HIGHLIGHT, FLASH };

} // namespace

Gen2CardFlip::Gen2CardFlip(ByteView board, int coins, Random& random)
    : random_(random), table_(board), coins_(std::clamp(coins, 0, MAX_COINS)) {
    events_ = {{MinigameEvent::Kind::MUSIC, MUSIC_NONE},
               {MinigameEvent::Kind::MUSIC, MUSIC_GAME_CORNER}};
    say("play_with_three_coins", Prompt::YES_NO);
}

bool Gen2CardFlip::advance() {
    if (over_) {
        return false;
    }
    // CHOOSE is missing here because the frame has to keep jumping between the two cards while the
    // player decides.
    if (waits_ || prompt_ == Prompt::YES_NO || prompt_ == Prompt::PRESS) {
        return true;
    }
    // A delay of 4 passes three calls and acts on the fourth; a delay of 0 acts at once.
    if (delay_ > 0 && --delay_ > 0) {
        return true;
    }
    switch (state_) {
        case State::CHOOSE:
            advance_deal();
            break;
        case State::CHECK:
            turn_card();
            break;
        case State::TABULATE:
            pay_coin();
            break;
        case State::QUIT:
            over_ = true;
            break;
        default:
            break;
    }
    return !over_;
}

void Gen2CardFlip::sound_ended() {
    // A sound that was put off starts now and is waited for in turn. Taking it out of next_sound_
    // lets the game go on when that one ends.
    waits_ = next_sound_ >= 0;
    if (waits_) {
        play(std::exchange(next_sound_, -1));
    }
}

void Gen2CardFlip::say(std::string_view text, Prompt prompt) {
    events_.push_back({.kind = MinigameEvent::Kind::TEXT, .text = text});
    text_blinks_ = text == "not_enough_coins" || text == "shuffled";
    prompt_ = prompt;
}

void Gen2CardFlip::play(int sound, bool wait) {
    events_.push_back({MinigameEvent::Kind::SOUND, sound});
    waits_ |= wait;
}

// Holds the game twice: until the sound before has ended, then until this one has.
void Gen2CardFlip::play_between_waits(int sound) {
    next_sound_ = sound;
    waits_ = true;
}

/// Each card but the first takes the first free place that is drawn; what remains is the first's.
void Gen2CardFlip::shuffle() {
    deck_.fill(0);
    const auto free = [this](int place) {
        return place < DECK && deck_[static_cast<std::size_t>(place)] == 0;
    };
    // Stops at card 1, because 0 marks a free place and is also the card that is left over.
    for (int card = DECK - 1; card > 0; --card) {
        // The mask gives 0 to 31, and places from 24 on or already taken are refused. If no draw
        // succeeds, the first free place is used.
        const auto drawn = draw_until([this] { return random_.byte() & 31; }, free);
        const auto place = drawn ? deck_.begin() + *drawn : std::ranges::find(deck_, 0);
        *place = card;
    }
    deals_ = 0;
    turned_up_.fill(false);
}

void Gen2CardFlip::answer_yes_no(bool yes) {
    if (prompt_ != Prompt::YES_NO) {
        return;
    }
    prompt_ = Prompt::NONE;
    if (!yes) {
        // The state tells the first question from the later ones: ASK needs a shuffled deck, AGAIN
        // goes on with the one in use.
        quit();
    } else if (state_ == State::ASK) {
        shuffle();
        begin_deal();
    } else {
        go_on_dealing();
    }
}

void Gen2CardFlip::go_on_dealing() {
    // Two cards a deal use up the 24 cards in 12 deals.
    if (++deals_ < DEALS) {
        const int number = face_up_ / CREATURES;
        // The numbers form pairs, 0 with 1, 2 with 3 and so on, and the partner is the same
        // creature with the other number. Card 9 has number 2 and partner 13; card 5 has number 1
        // and partner 1.
        const int other = face_up_ + (number % 2 == 0 ? CREATURES : -CREATURES);
        table_.mark_discarded(face_up_, turned_up_[static_cast<std::size_t>(other)]);
        begin_deal();
        return;
    }
    table_.renew();
    shuffle();
    // The state is still AGAIN, so dismissing this text begins the next deal.
    say("shuffled", Prompt::PRESS);
}

void Gen2CardFlip::dismiss_text() {
    if (prompt_ != Prompt::PRESS) {
        return;
    }
    prompt_ = Prompt::NONE;
    switch (state_) {
        case State::TABULATE:
            ask_again();
            break;
        case State::AGAIN:
            begin_deal();
            break;
        default:
            // What remains is DEDUCT, where the coins did not suffice.
            quit();
            break;
    }
}

void Gen2CardFlip::begin_deal() {
    state_ = State::DEDUCT;
    if (coins_ < COST) {
        say("not_enough_coins", Prompt::PRESS);
        return;
    }
    coins_ -= COST;
    play(Gen2Sfx::SFX_TRANSACTION, true);
    state_ = State::CHOOSE;
    deal_step_ = FIRST_CARD;
    // With no delay the first step follows as soon as the sound of paying has ended.
    delay_ = 0;
    card_framed_ = cursor_visible_ = false;
    table_.clear_cards();
    table_.light_lamp(deals_);
}

void Gen2CardFlip::advance_deal() {
    switch (deal_step_) {
        case FIRST_CARD:
            deal_step_ = SECOND_CARD;
            delay_ = DEAL_FRAMES;
            break;
        case SECOND_CARD:
            table_.lay_face_down(0);
            deal_step_ = BOTH_LIE;
            delay_ = DEAL_FRAMES;
            break;
        case BOTH_LIE:
            table_.lay_face_down(1);
            // This resets the prompt to NONE, so it must come before highlight(), which opens
            // CHOOSE.
            say("choose_a_card");
            deal_step_ = HIGHLIGHT;
            chosen_ = 0;
            highlight();
            break;
        case HIGHLIGHT:
            chosen_ ^= 1;
            highlight();
            break;
        case FLASH:
            if (flashes_ == 0) {
                begin_bet();
                break;
            }
            // Counting from 5, the frame is off at 4, on at 3, off at 2, on at 1 and off at 0. The
            // step after that begins the bet.
            card_framed_ = --flashes_ % 2 != 0;
            delay_ = TOGGLE_FRAMES;
            break;
        default:
            break;
    }
}

void Gen2CardFlip::highlight() {
    play(Gen2Sfx::SFX_KINESIS);
    card_framed_ = true;
    delay_ = TOGGLE_FRAMES;
    prompt_ = Prompt::CHOOSE;
}

void Gen2CardFlip::press_a() {
    if (prompt_ == Prompt::CHOOSE) {
        prompt_ = Prompt::NONE;
        chosen_ ^= 1; // the hand is late: it takes the card that would be next
        play(Gen2Sfx::SFX_SLOT_MACHINE_START);
        card_framed_ = true;
        deal_step_ = FLASH;
        flashes_ = FLASH_STEPS;
        delay_ = TOGGLE_FRAMES;
    } else if (prompt_ == Prompt::BET) {
        prompt_ = Prompt::NONE;
        state_ = State::CHECK;
        play_between_waits(Gen2Sfx::SFX_CHOOSE_A_CARD);
    }
}

void Gen2CardFlip::begin_bet() {
    state_ = State::BET;
    card_framed_ = false;
    cursor_visible_ = true;
    table_.take_away(chosen_ ^ 1);
    say("place_your_bet", Prompt::BET);
}

void Gen2CardFlip::move_cursor(Button direction) {
    if (prompt_ != Prompt::BET) {
        return;
    }
    // The bet is kept from round to round, so the cursor starts where it was left.
    const Point next = CardFlipBets::moved(bet_, direction);
    if (next != bet_) {
        bet_ = next;
        play(Gen2Sfx::SFX_VELLBALLS_PLACED_ON_TABLE);
    }
}

void Gen2CardFlip::turn_card() {
    // The two cards of a deal are neighbours in the deck: with 3 deals done, the choice of card 1
    // reads place 7.
    face_up_ = deck_[static_cast<std::size_t>(2 * deals_ + chosen_)];
    turned_up_[static_cast<std::size_t>(face_up_)] = true;
    table_.lay_face_up(chosen_, face_up_);
    state_ = State::TABULATE;
    to_pay_ = CardFlipBets::payout(bet_, face_up_);
    // A win opens no prompt yet, so that the coins are paid out first; pay_coin() opens it after
    // the last one.
    if (to_pay_ > 0) {
        say("yeah");
        play(Gen2Sfx::SFX_2ND_PLACE, true);
    } else {
        play(Gen2Sfx::SFX_WRONG, true);
        say("darn", Prompt::PRESS);
    }
}

void Gen2CardFlip::pay_coin() {
    // With a full coin case the rest of the prize is still counted down, silently, so the round
    // ends in the usual way.
    if (coins_ < MAX_COINS) {
        ++coins_;
        play(Gen2Sfx::SFX_PAY_DAY);
    }
    delay_ = PAYOUT_FRAMES;
    if (--to_pay_ <= 0) {
        prompt_ = Prompt::PRESS;
    }
}

void Gen2CardFlip::ask_again() {
    state_ = State::AGAIN;
    card_framed_ = cursor_visible_ = false;
    say("play_again", Prompt::YES_NO);
}

// The game is not over yet here: advance() ends it only after both waits, so the last sound can
// play out.
void Gen2CardFlip::quit() {
    state_ = State::QUIT;
    card_framed_ = cursor_visible_ = false;
    delay_ = 0;
    play_between_waits(Gen2Sfx::SFX_QUIT_SLOTS);
}

CardFlipView Gen2CardFlip::view() const {
    CardFlipView view{.cells = table_.cells(), .slots = table_.slots(), .coins = coins_};
    if (card_framed_) {
        view.framed_card = chosen_;
    }
    if (cursor_visible_) {
        view.bet = bet_;
    }
    return view;
}

} // namespace tavrel
