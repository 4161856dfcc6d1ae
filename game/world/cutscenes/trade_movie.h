#pragma once

#include <memory>

#include "game/core/picture.h"

namespace tavrel {

class GameData;
struct Services;
struct TradeScene;

/// The movie of a trade, stepped once in every frame. It plays its sounds itself.
class TradeMovie {
public:
    /// Whose creature travels first.
    enum class Side { PLAYER, PARTNER };

    virtual ~TradeMovie() = default;

    virtual void advance_frame() = 0;
    virtual bool finished() const = 0;
    virtual Picture picture() = 0;
};

/// Null for a cartridge without such a movie.
std::unique_ptr<TradeMovie> open_trade_movie(const Services& services, const GameData& data,
                                             const TradeScene& scene,
                                             TradeMovie::Side side = TradeMovie::Side::PLAYER);

} // namespace tavrel
