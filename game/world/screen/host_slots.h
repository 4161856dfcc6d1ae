#pragma once

namespace tavrel {

/// What can lie over the overworld. Each has a slot of its own, which is empty or holds its open
/// screen.
enum class HostSlot {
    BATTLE,
    TAKEOVER, ///< a mod fights in the battle's place
    SERVICE,  ///< shops, PCs, the phone, and the menus of scripts
    START_MENU,
    LEVEL_MOVES,
    PARTY,
    VELLDEX,
    VELLGEAR,
    TOWN_MAP, ///< also over the two before it
    TRAINER_CARD,
    MOD_PAGE,
    HALL_OF_FAME,
    CREDITS,
    LINK,
    EVOLUTION,
    TRADE_ANIMATION,
    MAGNET_TRAIN,
    HATCH,
    NICKNAME,
    NAME_RATER,
    RIVAL_NAME,
    GEN1_NICKNAME,
    MOVE_DELETER,
    MOVE_TUTOR,
    DAY_CARE,
    GLYVANE_PUZZLE,
    GLYVANE_PRINTER,
    DIPLOMA,
    SLOT_MACHINE,
    SURFING,
    CARD_FLIP,
    MAIL,
    RESET_QUESTION, ///< over all others, which stand still
};
inline constexpr int HOST_SLOTS = static_cast<int>(HostSlot::RESET_QUESTION) + 1;

/// Who gets its frame first. All others follow, the start menu among them.
inline constexpr HostSlot STEPPED_FIRST[] = {
    HostSlot::SERVICE,   HostSlot::BATTLE,          HostSlot::EVOLUTION,    HostSlot::LEVEL_MOVES,
    HostSlot::LINK,      HostSlot::TRADE_ANIMATION, HostSlot::MAGNET_TRAIN, HostSlot::HATCH,
    HostSlot::NICKNAME,  HostSlot::NAME_RATER,      HostSlot::MOVE_DELETER, HostSlot::MOVE_TUTOR,
    HostSlot::DAY_CARE,  HostSlot::GLYVANE_PUZZLE,  HostSlot::SLOT_MACHINE, HostSlot::SURFING,
    HostSlot::CARD_FLIP, HostSlot::TAKEOVER,
};

/// Who hides the overworld: all but the start menu and the moves that are learned after a battle.
constexpr bool covers_the_map(HostSlot slot) {
    return slot != HostSlot::START_MENU && slot != HostSlot::LEVEL_MOVES;
}

/// Who takes every press while it is open; the first of them that is.
inline constexpr HostSlot TAKE_EVERY_PRESS[] = {
    HostSlot::TOWN_MAP,     HostSlot::LEVEL_MOVES,
    HostSlot::EVOLUTION,    HostSlot::TRADE_ANIMATION,
    HostSlot::MAGNET_TRAIN, HostSlot::HATCH,
    HostSlot::NICKNAME,     HostSlot::NAME_RATER,
    HostSlot::RIVAL_NAME,   HostSlot::GEN1_NICKNAME,
    HostSlot::MOVE_TUTOR,   HostSlot::MOVE_DELETER,
    HostSlot::DAY_CARE,     HostSlot::GLYVANE_PRINTER,
    HostSlot::DIPLOMA,      HostSlot::GLYVANE_PUZZLE,
    HostSlot::SLOT_MACHINE, HostSlot::SURFING,
    HostSlot::CARD_FLIP,    HostSlot::LINK,
    HostSlot::HALL_OF_FAME, HostSlot::CREDITS,
    HostSlot::MAIL,         HostSlot::PARTY,
    HostSlot::TAKEOVER,
};

/// Who may leave a press to others, asked after the texts on the map.
inline constexpr HostSlot MAY_TAKE_A_PRESS[] = {
    HostSlot::VELLDEX,    HostSlot::TRAINER_CARD, HostSlot::MOD_PAGE,
    HostSlot::START_MENU, HostSlot::SERVICE,      HostSlot::VELLGEAR,
};

/// Who hears of a button that is let go; the first that is open.
inline constexpr HostSlot HEAR_RELEASES[] = {
    HostSlot::TOWN_MAP, HostSlot::GLYVANE_PUZZLE, HostSlot::SURFING,
    HostSlot::VELLDEX,  HostSlot::CREDITS,
};

} // namespace tavrel
