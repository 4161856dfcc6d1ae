#pragma once

#include <string_view>

#include "game/gen3/field/weather/weather_show.h"

namespace tavrel {

/// Half transparent sprites that come out of the clear air, drift along and dissolve again.
class Gen3Veil : public Gen3WeatherShow {
public:
    void run() override;
    bool wind_down() override;

protected:
    struct Look {
        Gen3SpriteShares::Shares shares; ///< when it is there
        int delay, last_delay;           ///< of each step to them, and back
        bool at_once = false;            ///< it appears in the frame in which it is put up
        bool lingers = true;             ///< its sprites stay a frame longer than they are seen
    };
    Gen3Veil(Gen3WeatherStage& stage, const Look& look) : Gen3WeatherShow(stage), look_(look) {}

    /// A veil that is still there drifts on from where it is.
    void prepare(Gen3Weather weather) override;

    virtual void reset_drift() {}
    virtual void drift() {} ///< one frame
    virtual void put_up() = 0;
    virtual void take_down() = 0;

    Look look_;

private:
    bool exists_ = false;
};

/// A veil of 64 x 64 pixels, repeated over the whole screen.
class Gen3TiledVeil : public Gen3Veil {
protected:
    class Tile : public Gen3WeatherSprite {
    public:
        Tile(Gen3TiledVeil& veil, int column, int row) : column(column), row(row), veil_(veil) {}
        void step() override { veil_.move(*this); }

        const int column, row;
        int frames = 0, sunk = 0; ///< of what sinks

    private:
        Gen3TiledVeil& veil_;
    };

    /// What each tile looks like.
    struct Cloth {
        std::string_view sheet;
        int priority, subpriority;
        Gen3SpriteAnim::Program program;
        bool picture_palette = false;
    };

    using Gen3Veil::Gen3Veil;

    virtual Cloth cloth() const = 0;
    virtual void move(Tile& tile) = 0;

    void put_up() override;
    void take_down() override { stage_.sprites.remove_all<Tile>(); }

    /// Where a column is when the first one begins at `base`; they go round.
    static int column_x(int base, int column);
};

/// One still picture.
const Gen3SpriteAnim::Program& gen3_still_program();

} // namespace tavrel
