#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tavrel {

/// Texts are UTF-8; every position and length in them counts characters. Code that walks a text
/// turns it into characters once and works on those.
std::u32string characters_of(std::string_view text);
std::string text_of_characters(std::u32string_view characters);
std::string text_of_character(char32_t character);
std::size_t character_count(std::string_view text);
std::string first_characters(std::string_view text, std::size_t count);

/// The text with every broken byte sequence replaced by U+FFFD; a sound text comes back as it is.
std::string sound_text(std::string_view text);
bool is_sound_text(std::string_view text);

struct Marker {
    std::string_view marker;
    std::string_view value;
};

/// Replaces each marker by its value in one pass. An inserted value is never searched again; where
/// two markers begin at the same place the first listed wins.
std::string fill_markers(std::string_view text, std::span<const Marker> markers);
inline std::string fill_markers(std::string_view text, std::initializer_list<Marker> markers) {
    return fill_markers(text, std::span(markers.begin(), markers.size()));
}

/// printf for std::string.
[[gnu::format(printf, 1, 2)]] std::string format_text(const char* format, ...);

std::vector<std::string> split_text(std::string_view text, char separator);
std::string join_texts(std::span<const std::string> texts, std::string_view separator);
std::string trimmed(std::string_view text);
std::string lower_case(std::string_view ascii);

/// A whole number written in decimal, or the fallback if the text is anything else.
std::int64_t number_of_text(std::string_view text, std::int64_t fallback = 0);

} // namespace tavrel
