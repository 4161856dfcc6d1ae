/*
 * Holds an area of 64 by 64 pixels as one 64-bit number for each row, so that joining, cutting and
 * shifting handle a whole row at once. Reading outside gives false and setting a pixel outside
 * does nothing, which lets callers draw across the sides. An edge is found with the same
 * operations: it is the area without the pixels that survive a shift in each of four directions.
 */
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>

#include "game/core/picture.h"

namespace tavrel {

/// An area of a small picture: a bit for each pixel, the leftmost lowest.
struct Mask {
    static constexpr int SIDE = 64;

    std::array<std::uint64_t, SIDE> rows{};

    static Mask filled(const Rect& area) {
        Mask result;
        for (int y = area.y; y < area.y + area.height; ++y) {
            for (int x = area.x; x < area.x + area.width; ++x) {
                result.set(x, y);
            }
        }
        return result;
    }

    bool at(int x, int y) const {
        return x >= 0 && y >= 0 && x < SIDE && y < SIDE &&
               (rows[static_cast<std::size_t>(y)] >> x & 1) != 0;
    }
    void set(int x, int y) {
        // A shift by a negative number or by 64 and more is undefined, so the range is tested
        // first.
        if (x >= 0 && y >= 0 && x < SIDE && y < SIDE) {
            rows[static_cast<std::size_t>(y)] |= std::uint64_t{1} << x;
        }
    }
    bool empty() const {
        return std::ranges::all_of(rows, [](std::uint64_t row) { return row == 0; });
    }

    /// The smallest rectangle round it.
    Rect bounds() const {
        // All rows laid over each other. Bits 3 to 7 give left = 3 and, with 56 zeros above them,
        // a width of 64 - 56 - 3 = 5.
        std::uint64_t columns = 0;
        int top = SIDE, bottom = 0;
        for (int y = 0; y < SIDE; ++y) {
            if (const std::uint64_t row = rows[static_cast<std::size_t>(y)]) {
                columns |= row;
                top = std::min(top, y);
                bottom = y + 1;
            }
        }
        const int left = std::countr_zero(columns);
        return columns == 0
                   ? Rect()
                   : Rect{left, top, SIDE - std::countl_zero(columns) - left, bottom - top};
    }

    /// The same area further right and further down.
    Mask moved(int x, int y) const {
        Mask result;
        // Just the rows whose source exists: for y = 2, rows 2 to 63 read rows 0 to 61.
        for (int row = std::max(0, y); row < std::min(SIDE, SIDE + y); ++row) {
            const std::uint64_t from = rows[static_cast<std::size_t>(row - y)];
            // What leaves at a side is lost and empty pixels come in, so edge() also finds pixels
            // at the mask's own sides.
            result.rows[static_cast<std::size_t>(row)] = x >= SIDE || x <= -SIDE ? 0
                                                         : x >= 0                ? from << x
                                                                                 : from >> -x;
        }
        return result;
    }

    /// Its pixels that touch others at a side, a line of one pixel.
    Mask edge() const { return *this - (moved(1, 0) & moved(-1, 0) & moved(0, 1) & moved(0, -1)); }

    Mask& operator|=(const Mask& other) {
        return combine(other, [](auto a, auto b) { return a | b; });
    }
    friend Mask operator|(Mask a, const Mask& b) { return a |= b; }
    friend Mask operator&(Mask a, const Mask& b) {
        return a.combine(b, [](auto x, auto y) { return x & y; });
    }
    friend Mask operator-(Mask a, const Mask& b) {
        return a.combine(b, [](auto x, auto y) { return x & ~y; });
    }

private:
    // Changes the left operand in place. The friends take theirs by value, so just |= alters a
    // caller's mask.
    template <typename Operation>
    Mask& combine(const Mask& other, Operation operation) {
        for (std::size_t y = 0; y < rows.size(); ++y) {
            rows[y] = operation(rows[y], other.rows[y]);
        }
        return *this;
    }
};

} // namespace tavrel
