/*
 * Reads single words of the country files as numbers, types, colours and names. Nothing here
 * complains: a bad number is -1 and an unknown type is empty, so the caller has to check.
 */
#include "cartridge_kit/country_words.h"

#include <algorithm>
#include <map>

#include "game/core/text.h"

namespace tavrel {

namespace {

const std::map<std::string_view, int> TYPES = {
    {"normal", 0},    {"fighting", 1}, {"flying", 2}, {"poison", 3},  {"ground", 4}, {"rock", 5},
    {"bug", 7},       {"ghost", 8},    {"steel", 9},  {"fire", 20},   {"water", 21}, {"grass", 22},
    {"electric", 23}, {"psychic", 24}, {"ice", 25},   {"dragon", 26}, {"dark", 27},
};

} // namespace

int number_word(std::string_view word) {
    return static_cast<int>(number_of_text(word, -1));
}

std::optional<int> type_word(std::string_view word) {
    const auto found = TYPES.find(word);
    return found == TYPES.end() ? std::nullopt : std::optional(found->second);
}

Color colour_word(std::string_view word) {
    // "8C" is 140, which gives 140 / 255 or about 0.55. If the word is too short, min keeps substr
    // from throwing, and the empty pair counts as 0.
    const auto channel = [&](std::size_t at) {
        const std::string pair(word.substr(std::min(at, word.size()), 2));
        return static_cast<float>(std::strtol(pair.c_str(), nullptr, 16)) / 255.0F;
    };
    return {channel(0), channel(2), channel(4)};
}

std::string name_word(std::string_view word) {
    std::string name(word);
    std::ranges::replace(name, '_', ' ');
    return name;
}

} // namespace tavrel
