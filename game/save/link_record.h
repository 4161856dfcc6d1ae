#pragma once

#include <array>
#include <string>

#include "game/core/bounded.h"
#include "game/core/record.h"

namespace tavrel {

/// How battles over the link cable ended.
struct LinkScore {
    static constexpr int MOST = 9999;
    Clamped<0, MOST> wins, losses, draws;
    bool operator==(const LinkScore&) const = default;
};

/// All such battles, and those against the last five opponents.
struct LinkRecord : LinkScore {
    struct Opponent : LinkScore {
        std::string name; ///< empty: the row is free
        Word id;

        static void fields(auto& self, auto&& field) {
            field("name", self.name);
            field("id", self.id);
            field("wins", self.wins);
            field("losses", self.losses);
            field("draws", self.draws);
        }
        bool operator==(const Opponent&) const = default;
    };
    std::array<Opponent, 5> records;

    using Outcome = decltype(&LinkScore::wins);

    /// Counts a battle: `add_battle("ANNA", 4711, &LinkScore::wins)`. A sixth opponent takes the
    /// place of the last. Whoever was met more often moves up, one place a battle.
    void add_battle(const std::string& name, int id, Outcome outcome);

    Record to_record() const;
    static LinkRecord from_record(const Value& stored);
    bool operator==(const LinkRecord&) const = default;
};

} // namespace tavrel
