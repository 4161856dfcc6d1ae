#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/data/records/map_place.h"

namespace tavrel {

/// Something that can hold in the world, or that must not: a flag, an item held, a map's scene. It
/// is one number, so that sets of them are compared quickly; files hold its text.
///
///     i:N item held           e:N event flag        t:N object shown (first generation)
///     f:N engine flag         b:N badges at least   o:N species owned at least
///     x:N special said yes    s:G:N=V scene of map  c:G:N:X:Y block changed, by its first cell
///
/// A leading "!" negates.
class Condition {
public:
    enum class Kind { NONE, ITEM, ENGINE, EVENT, TOGGLE, BADGES, OWNED, SPECIAL, SCENE, BLOCK };

    constexpr Condition() = default; ///< none
    constexpr Condition(Kind kind, int number)
        : bits_(std::uint64_t(kind) << KIND_SHIFT | std::uint32_t(number)) {}

    static constexpr Condition scene(MapId map, int value) {
        return of_map(Kind::SCENE, map, value & 0xFFFF);
    }

    /// Of the block that a cell lies in.
    static constexpr Condition block(MapId map, Cell cell) {
        return of_map(Kind::BLOCK, map, (cell.x & 0xFE) << 8 | (cell.y & 0xFE));
    }

    /// None for a text that is no condition.
    static Condition parse(std::string_view text);
    std::string text() const;

    /// As rows of the catalogue hold it: {"event": 40, "clear": true}. Blocks have no such form.
    static Condition of_requirement(const Record& requirement);
    Record requirement() const;

    constexpr Kind kind() const { return Kind((bits_ & ~NEGATED) >> KIND_SHIFT); }
    constexpr bool negated() const { return (bits_ & NEGATED) != 0; }
    constexpr int number() const { return static_cast<int>(bits_ & 0xFFFFFFFF); }
    constexpr int value() const { return static_cast<int>(bits_ & 0xFFFF); } ///< of a scene
    constexpr MapId map() const { ///< of a scene or block
        return {static_cast<int>(bits_ >> 24 & 0xFF), static_cast<int>(bits_ >> 16 & 0xFF)};
    }
    constexpr Cell cell() const { ///< of a block
        return {static_cast<int>(bits_ >> 8 & 0xFF), static_cast<int>(bits_ & 0xFF)};
    }

    constexpr Condition operator!() const { return Condition(bits_ ^ NEGATED); }
    constexpr Condition positive() const { return Condition(bits_ & ~NEGATED); }
    constexpr explicit operator bool() const { return bits_ != 0; }
    constexpr std::uint64_t bits() const { return bits_; }
    constexpr auto operator<=>(const Condition&) const = default;

private:
    static constexpr int KIND_SHIFT = 56;
    static constexpr std::uint64_t NEGATED = std::uint64_t{1} << 63;

    constexpr explicit Condition(std::uint64_t bits) : bits_(bits) {}
    static constexpr Condition of_map(Kind kind, MapId map, int rest) {
        return Condition(std::uint64_t(kind) << KIND_SHIFT | std::uint64_t(map.group & 0xFF) << 24 |
                         std::uint64_t(map.number & 0xFF) << 16 | std::uint64_t(rest));
    }

    std::uint64_t bits_ = 0;
};

/// Conditions that hold together, each once, in the order in which they were found.
using Conditions = std::vector<Condition>;

bool holds(const Conditions& set, Condition condition);
void add_once(Conditions& set, Condition condition);

/// Keeps what the other set has too; answers whether anything went.
bool intersect(Conditions& set, const Conditions& other);

} // namespace tavrel

template <>
struct std::hash<tavrel::Condition> {
    std::size_t operator()(tavrel::Condition condition) const {
        return std::hash<std::uint64_t>()(condition.bits() * 0x9E3779B97F4A7C15U);
    }
};
