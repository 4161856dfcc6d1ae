#pragma once

#include <string_view>

namespace tavrel {

/// The weathers as maps, scripts and saves number them.
enum class Gen3Weather {
    NONE,
    SUNNY_CLOUDS,
    SUNNY,
    RAIN,
    SNOW,
    RAIN_THUNDERSTORM,
    FOG_HORIZONTAL,
    VOLCANIC_ASH,
    SANDSTORM,
    FOG_DIAGONAL,
    UNDERWATER,
    SHADE,
    DROUGHT,
    DOWNPOUR,
    UNDERWATER_BUBBLES,
    ABNORMAL,
    ROUTE119_CYCLE = 20, ///< this and the next change from day to day
    ROUTE123_CYCLE
};

/// How the cartridges store what the weather is drawn from.
namespace Gen3WeatherFormat {

inline constexpr int DROUGHT_TABLES = 6, DROUGHT_BYTES = 8192;

/// Palettes and sprite sheets, which lie one after another in this order.
struct Sheet {
    std::string_view name;
    int bytes;
};
inline constexpr Sheet SHEETS[] = {
    {"cloud_palette", 32},  {"sandstorm_palette", 32},
    {"fog_diagonal", 2048}, {"fog_horizontal", 2048},
    {"cloud", 2048},        {"snow", 64},
    {"bubble", 64},         {"ash", 4096},
    {"rain", 1536},         {"sandstorm", 2560},
};

} // namespace Gen3WeatherFormat

/// How they store the band behind a creature that uses a field move.
namespace Gen3BannerFormat {

inline constexpr int TILE_BYTES_INDOORS = 128, TILE_BYTES_OUTDOORS = 512;
inline constexpr int PALETTE_BYTES = 32;
inline constexpr int TILEMAP_WORDS = 320;

/// Where a Wobrelle has its spots.
inline constexpr int SPOTS = 4, SPOT_BYTES = 36;

} // namespace Gen3BannerFormat

} // namespace tavrel
