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

        Record to_record() const;
        static Opponent from_record(const Value& stored);
        bool operator==(const Opponent&) const = default;
    };
    std::array<Opponent, 5> records;

    Record to_record() const;
    static LinkRecord from_record(const Value& stored);
    bool operator==(const LinkRecord&) const = default;
};

} // namespace tavrel
