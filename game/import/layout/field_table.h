#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/result.h"

/// What the layouts of both 8-bit generations share: a profile is a struct of numbers, and a table
/// says for each of them what it is called in an edition's facts and what is known without them.
namespace tavrel {

class EditionFacts;

/// A location that nobody has supplied yet; never seen in a finished profile.
inline constexpr int NOT_SUPPLIED = -2;

/// What an edition's value is before its facts have been read.
struct KnownPlace {
    int value = NOT_SUPPLIED;
    bool movable = true;

    constexpr KnownPlace() = default;
    constexpr KnownPlace(int fixed) : value(fixed), movable(false) {}
};

/// Only the facts know.
inline constexpr KnownPlace FACTS{};

/// Where the thing lies in the dumps that we know; the facts may say otherwise.
constexpr KnownPlace usually(int place) {
    KnownPlace known(place);
    known.movable = true;
    return known;
}

/// One number of a profile.
struct LayoutField {
    std::string path; ///< as in the facts: "species_names", "velldex.gfx", "special_map_palettes.0"
    int* place;
    bool movable; ///< the facts supply it or may correct it; the rest is compiled in
    int known;    ///< its value without facts
};

/// Takes over what the facts of an edition say. What is no place in its dump is refused:
/// "wrong_fact", with the path.
Result read_places(std::string_view id, const EditionFacts& facts,
                   std::span<const LayoutField> fields);

/// Refuses a profile with a place that is still NOT_SUPPLIED: "missing_fact", with the path.
Result check_places(std::string_view id, std::span<const LayoutField> fields);

/// The places that are still NOT_SUPPLIED, by path.
std::vector<std::string> open_places(std::span<const LayoutField> fields);

/// The "layout" of an edition's facts: every movable place that is supplied, under its key.
Record facts_of(std::span<const LayoutField> fields);

} // namespace tavrel
