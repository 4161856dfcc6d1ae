#pragma once

#include <cstdint>

namespace tavrel {

/// What a second-generation prize is split into between the player and the mother who saves.
struct PrizeMoney {
    enum class Line : std::uint8_t {
        KEPT_IT_ALL,
        SENT_SOME_TO_MOM,
        SENT_HALF_TO_MOM,
        SENT_ALL_TO_MOM
    };

    int wallet = 0, mom = 0;
    int shown = 0; ///< the whole prize
    Line line = Line::KEPT_IT_ALL;
    bool operator==(const PrizeMoney&) const = default;
};

/// `reward` is the battle's, a quarter of the prize. The flags tell how much the mother saves;
/// nothing more once she has `max_money`.
PrizeMoney prize_money_split(int reward, bool amulet_coin, int mom_flags, int moms_money,
                             int max_money);

int double_reward(int amount);

} // namespace tavrel
