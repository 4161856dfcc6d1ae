#pragma once

#include <string_view>

namespace tavrel {

/// Weathers by their number, and by the number with which a place on a map begins them.
struct WideWeather {
    std::string_view word;
    int number, trigger;
};
inline constexpr WideWeather WIDE_WEATHERS[] = {
    {"none", 0, 0},       {"clouds", 1, 1},     {"sunny", 2, 2},    {"rain", 3, 3},
    {"snow", 4, 4},       {"storm", 5, 5},      {"fog", 6, 6},      {"ash", 7, 8},
    {"sandstorm", 8, 9},  {"mist", 9, 7},       {"murky", 10, 0},   {"shade", 11, 10},
    {"drought", 12, 11},  {"downpour", 13, 0},  {"bubbles", 14, 0}, {"changing", 15, 0},
    {"wet_days", 20, 20}, {"dry_days", 21, 21},
};

} // namespace tavrel
