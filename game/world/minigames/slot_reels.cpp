/*
 * Turns the reels of a round and steers where they stop, so that it ends as chosen. stop() gives a
 * reel its action, advance() moves the reels and then the helpers, and act() carries an action on
 * only when a symbol has come to its place. The third reel and its helpers talk through the single
 * word_, and line_ holds the line found last. The order of a round matters: bet and chosen come
 * before the stops, and the windows of the first and second reel must be kept before the third
 * stops.
 */
#include "game/world/minigames/slot_reels.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"

namespace tavrel {
namespace {

constexpr int SYMBOL_PIXELS = 16;
// In pixels a frame. Each must divide SYMBOL_PIXELS, as a reel acts only when its distance is a
// multiple of that. At 4 a symbol takes four frames, at 16 just one.
constexpr int CREEP_SPEED = 1, SPEED = 4, RACE_SPEED = 8, DROP_SPEED = 16;
constexpr int REEL_X[] = {48, 80, 112};
constexpr int STOP_FRAMES = 3, PAUSE_FRAMES = 16, WAIT_SECOND_FRAMES = 32;
constexpr int CREEPS = 16, DROPS = 17;

/// A line over the reels, by the rows that it crosses and the bet that it needs. Of several the
/// last one counts.
struct SlotLine {
    int bet, first, second, third;
};
// Rows count from the bottom: both diagonals need three coins, the bottom and top rows two, the
// middle row one. The middle row comes last and so outranks the others.
constexpr SlotLine LINES[] = {{3, 0, 1, 2}, {3, 2, 1, 0}, {2, 0, 0, 0}, {2, 2, 2, 2}, {1, 1, 1, 1}};

/// Whether it goes on looking for what it must show. A reel that lacks it gives up after a turn.
bool looks_on(SlotReel& reel) {
    return ++reel.looked < SlotReel::SYMBOLS;
}

bool shows(const SlotReel::Window& window, int symbol) {
    return window && std::ranges::count(*window, symbol) > 0;
}

} // namespace

SlotReel::Window SlotReel::window_at(int from) const {
    // place_symbols() has already moved the position on by one, so the lowest symbol in sight lies
    // one before it: position 5 shows strip places 4, 5 and 6. The symbols repeated at the strip's
    // end spare the upper two from wrapping.
    const auto bottom = static_cast<std::size_t>(((from == 0 ? SYMBOLS : from) - 1) & 15);
    if (bottom + 3 > strip.size()) {
        return std::nullopt;
    }
    return std::array<int, 3>{strip[bottom], strip[bottom + 1], strip[bottom + 2]};
}

void SlotReel::place_symbols() {
    constexpr int LOWEST = 80;
    for (std::size_t i = 0; i < symbols.size(); ++i) {
        // Four symbols are placed for a window of three; the fourth is the one that comes in from
        // above. A strip that is too short gives 0 instead of being read past its end.
        const auto place = static_cast<std::size_t>(position) + i;
        symbols[i] = place < strip.size() ? strip[place] : 0;
        y[i] = LOWEST - SYMBOL_PIXELS * static_cast<int>(i);
    }
    position = (position + 1) % SYMBOLS;
}

SlotReels::SlotReels(const std::array<Bytes, REELS>& strips, Random& random) : random_(random) {
    for (std::size_t i = 0; i < REELS; ++i) {
        reels_[i].strip = strips[i];
        reels_[i].x = REEL_X[i];
        reels_[i].place_symbols();
    }
}

void SlotReels::start() {
    for (SlotReel& reel : reels_) {
        reel.action = ReelAction::SPIN;
        reel.put_off = SlotReel::STOPS_PUT_OFF;
    }
}

// The action begins only when the next symbol is in place. It is picked now, though, from what the
// earlier reels show.
void SlotReels::stop(int reel) {
    at(reel).looked = 0;
    at(reel).action = stop_of(reel);
}

void SlotReels::forget_lines() {
    line_ = pair_ = SlotSymbol::NONE;
    pair_of_sevens_ = false;
}

ReelAction SlotReels::stop_of(int reel) {
    return reel == 0 ? ReelAction::STOP_FIRST : reel == 1 ? second_stop() : third_stop();
}

ReelAction SlotReels::second_stop() {
    constexpr int CHANCE = 80;
    // The first reel must already stand with a seven in its kept window. The dice are rolled only
    // if teasing is possible at all; 80 of the 256 bytes then do it.
    const bool may_tease = bet >= 2 &&
                           (chosen == SlotSymbol::SEVEN || chosen == SlotSymbol::NONE) &&
                           shows(stopped_[0], SlotSymbol::SEVEN);
    return may_tease && roll() < CHANCE ? ReelAction::PAUSE_SECOND : ReelAction::STOP_SECOND;
}

ReelAction SlotReels::third_stop() {
    /// The least numbers rolled.
    struct Chances {
        int plain, creep, rollers;
    };
    constexpr Chances FOR_SEVENS = {180, 120, 60}, OTHERS = {160, 80, 0};
    if (!pair_of_sevens_) {
        return ReelAction::STOP_THIRD;
    }
    // The bands are tried from the top. A roll of 100 calls the rollers if sevens are chosen, but
    // otherwise creeps. The layer comes only for chosen sevens, as no roll is below the 0 of the
    // others.
    const Chances& chances = chosen == SlotSymbol::SEVEN ? FOR_SEVENS : OTHERS;
    const int rolled = roll();
    return rolled >= chances.plain     ? ReelAction::STOP_THIRD
           : rolled >= chances.creep   ? ReelAction::PAUSE_THIRD
           : rolled >= chances.rollers ? ReelAction::CALL_ROLLERS
                                       : ReelAction::CALL_LAYER;
}

bool SlotReels::pair_made() {
    const SlotReel::Window& first = stopped_[0];
    const SlotReel::Window second = at(1).window();
    pair_ = SlotSymbol::NONE;
    pair_of_sevens_ = false;
    if (!first || !second) {
        return false;
    }
    for (const SlotLine& line : LINES) {
        const int symbol = (*first)[static_cast<std::size_t>(line.first)];
        if (bet >= line.bet && symbol == (*second)[static_cast<std::size_t>(line.second)]) {
            pair_ = symbol;
            // pair_ keeps only the last line that matches, while this stays true if any of them
            // has sevens. third_stop() reads it later.
            pair_of_sevens_ |= symbol == SlotSymbol::SEVEN;
        }
    }
    return pair_ != SlotSymbol::NONE;
}

// Needs the kept windows of the first two reels. The result also stays in line_, so each way of
// stopping the third reel calls this before it halts.
int SlotReels::line_made(const SlotReel::Window& third) {
    line_ = SlotSymbol::NONE;
    if (!stopped_[0] || !stopped_[1] || !third) {
        return line_;
    }
    for (const SlotLine& line : LINES) {
        const int symbol = (*stopped_[0])[static_cast<std::size_t>(line.first)];
        if (bet >= line.bet && symbol == (*stopped_[1])[static_cast<std::size_t>(line.second)] &&
            symbol == (*third)[static_cast<std::size_t>(line.third)]) {
            line_ = symbol;
        }
    }
    return line_;
}

void SlotReels::advance() {
    for (SlotReel& reel : reels_) {
        spin(reel);
    }
    advance_roller();
    advance_layer();
    advance_egg();
}

void SlotReels::spin(SlotReel& reel) {
    // A standing reel stays at a multiple and so acts in every frame. Counters therefore count
    // frames while it stands and symbols while it moves.
    if (reel.distance % SYMBOL_PIXELS == 0) {
        act(reel);
    }
    if (reel.speed == 0) {
        return;
    }
    reel.distance = (reel.distance + reel.speed) & 0xFF;
    if (reel.distance % SYMBOL_PIXELS == 0) {
        reel.place_symbols();
        return;
    }
    for (int& y : reel.y) {
        y = (y + reel.speed) & 0xFF;
    }
}

void SlotReels::act(SlotReel& reel) {
    switch (reel.action) {
        case ReelAction::REST:
            break;
        case ReelAction::SPIN:
            reel.speed = SPEED;
            break;
        case ReelAction::STOPPING:
            if (reel.counter == 0) {
                reel.action = ReelAction::REST;
            } else {
                --reel.counter;
            }
            break;
        case ReelAction::STOP_FIRST:
            stop_first(reel);
            break;
        case ReelAction::STOP_SECOND:
            stop_second(reel);
            break;
        case ReelAction::STOP_THIRD:
            stop_third(reel);
            break;
        case ReelAction::PAUSE_SECOND:
            // pair_made() must run first, since it is what brings pair_of_sevens_ up to date.
            if (pair_made() && pair_of_sevens_) {
                halt(reel);
                break;
            }
            play(Gen2Sfx::SFX_STOP_SLOT);
            reel.action = ReelAction::WAIT_SECOND;
            reel.counter = WAIT_SECOND_FRAMES;
            reel.speed = 0;
            break;
        case ReelAction::WAIT_SECOND:
            if (reel.counter > 0) {
                --reel.counter;
                break;
            }
            play(Gen2Sfx::SFX_THROW_BALL);
            reel.action = ReelAction::RACE_SECOND;
            reel.speed = RACE_SPEED;
            break;
        case ReelAction::RACE_SECOND:
            if ((pair_made() && pair_of_sevens_) || !looks_on(reel)) {
                halt(reel);
            }
            break;
        case ReelAction::PAUSE_THIRD:
            pause_third(reel, ReelAction::CREEP);
            break;
        case ReelAction::CREEP:
            creep(reel);
            break;
        case ReelAction::CALL_ROLLERS:
            pause_third(reel, ReelAction::AWAIT_ROLLER);
            break;
        case ReelAction::AWAIT_ROLLER:
            await_roller(reel);
            break;
        case ReelAction::END_KNOCK:
            // The knock at 8 pixels a frame has taken two frames, just one symbol. The word is
            // cleared so that the same roller does not knock again.
            word_ = Word::NONE;
            reel.action = ReelAction::AWAIT_ROLLER;
            reel.speed = 0;
            break;
        case ReelAction::CALL_LAYER:
            pause_third(reel, ReelAction::AWAIT_LAYER);
            break;
        case ReelAction::AWAIT_LAYER:
            // After a miss race_third() has left LAYER_READY here, so the next egg is asked for
            // without a new walk.
            if (word_ != Word::NONE) {
                reel.action = ReelAction::AWAIT_EGG;
                word_ = Word::LAY;
            }
            break;
        case ReelAction::AWAIT_EGG:
            if (word_ == Word::EGG_LANDED) {
                reel.action = ReelAction::RACE_THIRD;
                reel.speed = DROP_SPEED;
                // The reel moves one symbol in this very frame and 16 more while the counter runs
                // down, so its window is first checked after 17.
                reel.counter = DROPS - 1;
            }
            break;
        case ReelAction::RACE_THIRD:
            race_third(reel);
            break;
    }
}

void SlotReels::halt(SlotReel& reel) {
    reel.speed = 0;
    reel.action = ReelAction::STOPPING;
    reel.counter = STOP_FRAMES - 1;
}

bool SlotReels::puts_off(SlotReel& reel) const {
    // With nothing chosen a stop is never put off. Otherwise each call uses up one of the symbols
    // granted by start().
    if (chosen == SlotSymbol::NONE || reel.put_off == 0) {
        return false;
    }
    --reel.put_off;
    return true;
}

void SlotReels::stop_first(SlotReel& reel) {
    if (!puts_off(reel) || shows(reel.window(), chosen)) {
        halt(reel);
    }
}

void SlotReels::stop_second(SlotReel& reel) {
    if ((pair_made() && pair_ == chosen) || !puts_off(reel)) {
        halt(reel);
    }
}

/// A line of anything but the chosen symbol never stands.
void SlotReels::stop_third(SlotReel& reel) {
    const int line = line_made(reel.window());
    if (line == SlotSymbol::NONE) {
        // Without a line it may go on only while put-offs are left. A wrong line moves it on even
        // without any, until it has looked for a whole turn.
        if (!puts_off(reel)) {
            halt(reel);
        }
    } else if (line == chosen || !looks_on(reel)) {
        halt(reel);
    } else {
        reel.put_off = std::max(reel.put_off - 1, 0);
    }
}

/// It seems to have lost, and the whole machine holds its breath.
void SlotReels::pause_third(SlotReel& reel, ReelAction next) {
    // Any line, even the chosen one, is let pass, so that the reel seems to stop on a loss. The
    // count of looks then starts again for the next action.
    if (line_made(reel.window()) != SlotSymbol::NONE && looks_on(reel)) {
        return;
    }
    play(Gen2Sfx::SFX_STOP_SLOT);
    pause_ = PAUSE_FRAMES;
    word_ = Word::NONE;
    reel.action = next;
    reel.looked = 0;
    reel.counter = CREEPS;
    reel.speed = next == ReelAction::CREEP ? CREEP_SPEED : 0;
    if (next == ReelAction::AWAIT_ROLLER) {
        roller_ = Roller{.to_come = count_rollers()};
    } else if (next == ReelAction::AWAIT_LAYER) {
        layer_ = Layer();
    }
}

void SlotReels::creep(SlotReel& reel) {
    // At one pixel a frame, 16 symbols go by unchecked; the window counts from the 17th on, after
    // 272 frames.
    if (reel.counter > 0) {
        --reel.counter;
        play(Gen2Sfx::SFX_GOT_SAFARI_BALLS);
        return;
    }
    const int line = line_made(reel.window());
    const bool there =
        chosen == SlotSymbol::SEVEN ? line == SlotSymbol::SEVEN : line == SlotSymbol::NONE;
    if (there || !looks_on(reel)) {
        halt(reel);
        wait_ = true;
    } else {
        play(Gen2Sfx::SFX_GOT_SAFARI_BALLS);
    }
}

void SlotReels::await_roller(SlotReel& reel) {
    if (word_ == Word::ROLLERS_GONE) {
        // The knocks have moved the reel, so the line is looked up anew. It is not compared with
        // the chosen symbol: the reel stands where the last knock left it.
        line_made(reel.window());
        halt(reel);
    } else if (word_ == Word::ROLLER_LANDED) {
        reel.action = ReelAction::END_KNOCK;
        reel.speed = RACE_SPEED;
    }
}

void SlotReels::race_third(SlotReel& reel) {
    if (reel.counter > 0) {
        --reel.counter;
        return;
    }
    if (line_made(reel.window()) == SlotSymbol::SEVEN || !looks_on(reel)) {
        word_ = Word::DONE;
        halt(reel);
    } else {
        reel.speed = 0;
        reel.action = ReelAction::AWAIT_LAYER;
        word_ = Word::LAYER_READY;
    }
}

} // namespace tavrel
