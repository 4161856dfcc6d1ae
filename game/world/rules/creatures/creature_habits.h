#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace tavrel {

class GameData;

/// In what the worlds of the generations treat creatures differently. How they fight is in
/// BattleHabits, what they are in GrowthHabits.
struct CreatureHabits {
    static const CreatureHabits& of(const GameData& data);

    // Catches and gifts

    std::span<const int> balls;           ///< as battles offer them; but for the contest's
    std::string_view nickname_question;   ///< after a catch; %s: the species
    std::string_view nickname_title;      ///< over the letters; %s: the name so far
    std::optional<int> sent_off_gift_dvs; ///< of all gifts that go into a box; none: their own

    // Trades

    bool (*evolves_for_people)(const GameData& data, int species); ///< once they have traded it
    bool last_fighter_can_leave; ///< over the cable, for somebody who cannot fight

    // Themselves

    bool grow_fond; ///< of the player; who is traded begins anew
    int stand_in;   ///< this species and the next ones fight for a player without a party

    bool poison_ends_silently; ///< nobody hears the wound of which the last one faints

    // The index

    bool ratings_end_early; ///< whoever has reached a row's number gets the next one
};

} // namespace tavrel
