#pragma once

#include <string>

namespace tavrel {

struct BestFlundrel;

inline constexpr int SPECIES_FLUNDREL = 129;

/// How long the fish is that a fisherman measures.
struct FlundrelLength {
    int feet = 0, inches = 0;
    bool operator==(const FlundrelLength&) const = default;

    bool beats(const BestFlundrel& record) const;
    std::string text() const; ///< 2′9″
};

/// A fish's length follows from its individual values and the number of its trainer.
FlundrelLength flundrel_length(int dvs, int ot_id);

} // namespace tavrel
