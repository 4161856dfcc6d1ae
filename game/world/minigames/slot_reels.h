#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/random.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/render/page/games/slot_machine_page.h"
#include "game/world/minigames/minigame_event.h"

namespace tavrel {

/// What is on the reels. A symbol is the first of its picture's tiles.
namespace SlotSymbol {
inline constexpr int NONE = -1, SEVEN = 0, BALL = 4, CHERRY = 8, ZUMBREL = 12, TURPLASH = 16,
                     ASTROPE = 20;
} // namespace SlotSymbol

/// What a reel does whenever a symbol has come to its place.
enum class ReelAction {
    REST,
    SPIN,
    STOPPING,

    // A was pressed: each stops where the machine lets it.
    STOP_FIRST,
    STOP_SECOND,
    STOP_THIRD,

    // The second one stops in vain, then races on until sevens lie beside each other.
    PAUSE_SECOND,
    WAIT_SECOND,
    RACE_SECOND,

    // The third one stops in vain, then creeps on.
    PAUSE_THIRD,
    CREEP,

    // Creatures roll onto it, and each knocks it on by a symbol.
    CALL_ROLLERS,
    AWAIT_ROLLER,
    END_KNOCK,

    // Somebody throws eggs at it until sevens lie in a line.
    CALL_LAYER,
    AWAIT_LAYER,
    AWAIT_EGG,
    RACE_THIRD,
};

struct SlotReel {
    static constexpr int SYMBOLS = Gen2Layout::SLOTS_REEL_SIZE;
    static constexpr int STOPS_PUT_OFF = 4;

    /// Three symbols from the bottom up; none of a strip that is too short.
    using Window = std::optional<std::array<int, 3>>;

    Bytes strip; ///< its symbols, and the first three again
    int x = 0;   ///< of its objects

    ReelAction action = ReelAction::REST;
    int position = SYMBOLS - 1; ///< on the strip, from which the next symbols come
    int distance = 0, speed = 0;
    int put_off = 0; ///< symbols by which the stop may still be put off
    int counter = 0; ///< of the action
    int looked = 0;  ///< symbols since it looks for something
    std::array<int, 4> symbols{}, y{};

    Window window() const { return window_at(position); }
    Window window_at(int position) const;
    void place_symbols();
};

/// The reels of a round and who helps them.
class SlotReels {
public:
    static constexpr int REELS = Gen2Layout::SLOTS_REELS;

    SlotReels(const std::array<Bytes, REELS>& strips, Random& random);

    // Of the round. The machine is rigged: a line stands only if it is of the chosen symbol.
    int bet = 0;
    int chosen = SlotSymbol::NONE;

    void start();        ///< all of them
    void stop(int reel); ///< A was pressed
    bool rests(int reel) const { return at(reel).action == ReelAction::REST; }
    void keep_window(int reel) { stopped_[static_cast<std::size_t>(reel)] = at(reel).window(); }

    /// One frame of the reels and of those who help.
    void advance();
    std::vector<MinigameEvent> take_events() { return std::exchange(events_, {}); }

    /// The symbol of the line that was made, or NONE. A new round forgets it.
    int line() const { return line_; }
    void forget_lines();

    /// Frames for which the whole machine stands still.
    int take_pause() { return std::exchange(pause_, 0); }
    bool take_wait() { return std::exchange(wait_, false); } ///< for the sound that plays

    void show(SlotMachineView& view) const;

private:
    /// What the third reel and its helpers tell each other.
    enum class Word {
        NONE,
        ROLLER_LANDED,
        ROLLERS_GONE,
        LAYER_READY,
        LAY,
        LAYING,
        EGG_LANDED,
        DONE
    };

    struct Roller {
        enum Phase { NEXT, FALL, ROLL } phase = NEXT;
        int to_come = 0;
        int angle = 0, x = 0, y = 0;
        int sway = 0, shake = 0;
        int frames = 0;
    };
    struct Layer {
        enum Phase { WALK, WAIT, LAY } phase = WALK;
        int countdown = 0;
        int x = 0;
        int frames = 0;
        bool has_laid = false;
    };
    struct Egg {
        int counter = 0;
        int x = 108, rise = 0;
    };

    SlotReel& at(int reel) { return reels_[static_cast<std::size_t>(reel)]; }
    const SlotReel& at(int reel) const { return reels_[static_cast<std::size_t>(reel)]; }
    int roll() { return random_.byte(); }
    void play(int sound) { events_.push_back({MinigameEvent::Kind::SOUND, sound}); }

    ReelAction second_stop();
    ReelAction third_stop();
    ReelAction stop_of(int reel);

    void spin(SlotReel& reel);
    void act(SlotReel& reel);
    void halt(SlotReel& reel);
    bool puts_off(SlotReel& reel) const;
    void stop_first(SlotReel& reel);
    void stop_second(SlotReel& reel);
    void stop_third(SlotReel& reel);
    void pause_third(SlotReel& reel, ReelAction next);
    void creep(SlotReel& reel);
    void await_roller(SlotReel& reel);
    void race_third(SlotReel& reel);

    bool pair_made();
    int line_made(const SlotReel::Window& third);
    int count_rollers();

    void advance_roller();
    void advance_layer();
    void advance_egg();

    Random& random_;
    std::array<SlotReel, REELS> reels_;
    std::array<SlotReel::Window, REELS> stopped_;
    int line_ = SlotSymbol::NONE;
    int pair_ = SlotSymbol::NONE;
    bool pair_of_sevens_ = false;

    Word word_ = Word::NONE;
    std::optional<Roller> roller_;
    std::optional<Layer> layer_;
    std::optional<Egg> egg_;

    int pause_ = 0;
    bool wait_ = false;
    std::vector<MinigameEvent> events_;
};

} // namespace tavrel
