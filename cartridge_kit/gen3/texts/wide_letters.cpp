/*
 * Translates a text from left to right into the cartridge's letter codes and closes it with an end
 * byte. Each step takes either one letter from a run or one whole sign, so "Hi!" becomes 0xC2 0xDD
 * 0xAB 0xFF. The first thing that fits neither stops the work.
 */
#include "cartridge_kit/gen3/texts/wide_letters.h"

#include <algorithm>
#include <initializer_list>

namespace tavrel {

namespace {

constexpr std::uint8_t END = 0xFF;

/// Letters that follow each other, from a code on.
struct Run {
    char first, last;
    int code;
};
// The code is the run's start plus the distance from its first letter: C is 0xBB + 2.
constexpr Run RUNS[] = {{'0', '9', 0xA1}, {'A', 'Z', 0xBB}, {'a', 'z', 0xD5}};

struct Sign {
    std::string_view text;
    std::initializer_list<std::uint8_t> codes;
};
// The first match wins, so a sign that begins another one would have to stand after it. Texts, not
// single chars, because accented letters take several bytes.
constexpr Sign SIGNS[] = {
    {" ", {0x00}},
    {"&", {0x2D}},
    {"+", {0x2E}},
    {"=", {0x35}},
    {";", {0x36}},
    {"%", {0x5B}},
    {"(", {0x5C}},
    {")", {0x5D}},
    {"!", {0xAB}},
    {"?", {0xAC}},
    {".", {0xAD}},
    {"-", {0xAE}},
    {"…", {0xB0}},
    {"“", {0xB1}},
    {"”", {0xB2}},
    {"'", {0xB4}},
    {"♂", {0xB5}},
    {"♀", {0xB6}},
    {",", {0xB8}},
    {"/", {0xBA}},
    {":", {0xF0}},
    {"é", {0x1B}},
    {"ä", {0xF4}},
    {"ö", {0xF5}},
    {"ü", {0xF6}},
    {"\n", {0xFE}},
    {"<SCROLL>", {0xFA}},
    {"<PAGE>", {0xFB}},
    {"<PLAYER>", {0xFD, 0x01}},
    {"<STR_VAR_1>", {0xFD, 0x02}},
    {"<STR_VAR_2>", {0xFD, 0x03}},
    {"<STR_VAR_3>", {0xFD, 0x04}},
    {"<RIVAL>", {0xFD, 0x06}},
};

} // namespace

EncodedText encode_wide_text(std::string_view text) {
    EncodedText encoded;
    while (!text.empty()) {
        const auto* run = std::ranges::find_if(RUNS, [letter = text[0]](const Run& candidate) {
            return letter >= candidate.first && letter <= candidate.last;
        });
        if (run != std::end(RUNS)) {
            encoded.bytes.push_back(static_cast<std::uint8_t>(run->code + text[0] - run->first));
            text.remove_prefix(1);
            continue;
        }
        const auto* sign = std::ranges::find_if(
            SIGNS, [text](const Sign& candidate) { return text.starts_with(candidate.text); });
        if (sign == std::end(SIGNS)) {
            // The bytes so far stay in the result without an end, so callers must look at `ok`
            // first.
            encoded.ok = false;
            encoded.message =
                "a text of this cartridge cannot hold \"" + std::string(text.substr(0, 12)) + "\"";
            return encoded;
        }
        encoded.bytes.insert(encoded.bytes.end(), sign->codes);
        text.remove_prefix(sign->text.size());
    }
    // Even an empty text gets this byte.
    encoded.bytes.push_back(END);
    return encoded;
}

} // namespace tavrel
