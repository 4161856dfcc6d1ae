#pragma once

#include <algorithm>
#include <array>

namespace tavrel {

/// What can lie over the overworld. Each has a slot of its own, which is empty or holds its open
/// screen. OVERLAY_SLOTS tells how each is treated. A press goes to the first of them that takes
/// it.
enum class OverlaySlot {
    TOWN_MAP,
    LEVEL_MOVES,
    EVOLUTION,
    TRADE_ANIMATION,
    MAGNET_TRAIN,
    HATCH,
    NICKNAME,
    RIVAL_NAME,
    GEN1_NICKNAME,
    GLYVANE_PRINTER,
    DIPLOMA,
    GLYVANE_PUZZLE,
    SLOT_MACHINE,
    SURFING,
    CARD_FLIP,
    LINK,
    HALL_OF_FAME,
    CREDITS,
    PARTY,
    TAKEOVER,

    VELLDEX,
    TRAINER_CARD,
    MOD_PAGE,
    START_MENU,
    SERVICE,
    VELLGEAR,

    BATTLE,
    RESET_QUESTION,
    COUNT
};

/// How a slot's screen is treated.
struct OverlayTrait {
    enum Kind : unsigned {
        TAKES_PRESSES = 1,    ///< every one
        MAY_TAKE_PRESSES = 2, ///< or leaves them to others; it is asked after the texts on the map
        HEARS_RELEASES = 4,   ///< of buttons
        REPEATS = 8,          ///< a direction that is held counts as pressed again
        LEAVES_MAP = 16,      ///< the overworld is seen beside it
    };
};

struct OverlaySlotRow {
    static constexpr int LATE = 99;

    OverlaySlot slot;
    int turn; ///< of its frame; those that are LATE have theirs as they were opened
    unsigned traits;
};

/// Every slot, in their order. Whoever fills one listens to its screen and closes it.
inline constexpr auto OVERLAY_SLOTS = [] {
    using enum OverlaySlot;
    using enum OverlayTrait::Kind;
    constexpr int LATE = OverlaySlotRow::LATE;
    return std::to_array<OverlaySlotRow>({
        {TOWN_MAP, LATE, TAKES_PRESSES | HEARS_RELEASES}, // also over the index
        {LEVEL_MOVES, 3, TAKES_PRESSES | LEAVES_MAP},     // after an evolution
        {EVOLUTION, 2, TAKES_PRESSES},
        {TRADE_ANIMATION, 5, TAKES_PRESSES},
        {MAGNET_TRAIN, 6, TAKES_PRESSES},
        {HATCH, 7, TAKES_PRESSES},
        {NICKNAME, 8, TAKES_PRESSES | REPEATS},
        {RIVAL_NAME, LATE, TAKES_PRESSES | REPEATS},
        {GEN1_NICKNAME, LATE, TAKES_PRESSES},
        {GLYVANE_PRINTER, LATE, TAKES_PRESSES},
        {DIPLOMA, LATE, TAKES_PRESSES},
        {GLYVANE_PUZZLE, 9, TAKES_PRESSES | HEARS_RELEASES | REPEATS},
        {SLOT_MACHINE, 10, TAKES_PRESSES},
        {SURFING, 11, TAKES_PRESSES | HEARS_RELEASES},
        {CARD_FLIP, 12, TAKES_PRESSES},
        {LINK, 4, TAKES_PRESSES},
        {HALL_OF_FAME, LATE, TAKES_PRESSES},
        {CREDITS, LATE, TAKES_PRESSES | HEARS_RELEASES},
        {PARTY, LATE, TAKES_PRESSES},
        {TAKEOVER, 13, TAKES_PRESSES}, // a mod fights in the battle's place

        {VELLDEX, LATE, MAY_TAKE_PRESSES | HEARS_RELEASES | REPEATS},
        {TRAINER_CARD, LATE, MAY_TAKE_PRESSES},
        {MOD_PAGE, LATE, MAY_TAKE_PRESSES | REPEATS}, // after the credits
        {START_MENU, LATE, MAY_TAKE_PRESSES | LEAVES_MAP},
        {SERVICE, 0, MAY_TAKE_PRESSES}, // shops, PCs, the phone, and the menus of scripts
        {VELLGEAR, LATE, MAY_TAKE_PRESSES},

        {BATTLE, 1, 0},            // has all input while nothing lies over it
        {RESET_QUESTION, LATE, 0}, // over all others, which stand still meanwhile
    });
}();
static_assert(OVERLAY_SLOTS.size() == static_cast<std::size_t>(OverlaySlot::COUNT));
static_assert(std::ranges::all_of(OVERLAY_SLOTS, [](const OverlaySlotRow& row) {
    return &row == &OVERLAY_SLOTS[static_cast<std::size_t>(row.slot)];
}));

} // namespace tavrel
