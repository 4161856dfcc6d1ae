#pragma once

#include <cstdint>
#include <deque>
#include <initializer_list>
#include <optional>
#include <span>

namespace tavrel {

/// The one source of chance, always handed in. The order of draws is behaviour: every call of
/// draw() or between() takes exactly one number.
class Random {
public:
    explicit Random(std::uint64_t seed = 1) { reseed(seed); }
    virtual ~Random() = default;

    void reseed(std::uint64_t seed);

    /// Any 32-bit number.
    virtual std::uint32_t draw();

    /// A whole number from `low` to `high`, both included.
    virtual int between(int low, int high);

    /// A byte, as the handhelds drew them.
    int byte() { return between(0, 255); }

private:
    std::uint64_t state_ = 0;
};

/// Chance for tests: gives the listed numbers in order, then the last one for ever.
class ScriptedRandom : public Random {
public:
    ScriptedRandom(std::initializer_list<std::int64_t> numbers) : numbers_(numbers) {}
    explicit ScriptedRandom(std::span<const std::int64_t> numbers)
        : numbers_(numbers.begin(), numbers.end()) {}

    std::uint32_t draw() override { return static_cast<std::uint32_t>(next()); }

    /// The listed number itself, held within the range asked for.
    int between(int low, int high) override;

    int draws() const { return draws_; }

private:
    std::int64_t next();

    std::deque<std::int64_t> numbers_;
    int draws_ = 0;
};

/// Draws until a number is accepted. Nothing when that does not happen, so that no source of chance
/// can hang the game.
template <typename Draw, typename Accept>
std::optional<int> draw_until(Draw draw, Accept accept) {
    constexpr int MAX_DRAWS = 4096;
    for (int i = 0; i < MAX_DRAWS; ++i) {
        const int number = draw();
        if (accept(number)) {
            return number;
        }
    }
    return std::nullopt;
}

} // namespace tavrel
