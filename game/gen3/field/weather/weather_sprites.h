#pragma once

#include <array>
#include <initializer_list>
#include <memory>
#include <utility>

#include "game/gen3/field/objects/object_sprites.h"
#include "game/gen3/field/points.h"
#include "game/gen3/field/video/sprite_anim.h"

namespace tavrel {

/// A drop, a cloud or whatever else the weather shows.
class Gen3WeatherSprite {
public:
    virtual ~Gen3WeatherSprite() = default;

    /// One frame of its movement.
    virtual void step() = 0;

    Point position, offset; ///< of its centre, and what is added when it is drawn
    bool follows_map = false;
    bool invisible = false;
    bool gone = false; ///< it is taken away at the end of its step

    Gen3SpriteAnim anim; ///< whose images are the first tiles in the sheet
    ByteView sheet;
    Size size;
    int priority = 1, subpriority = 0;
    bool blend = false;
    bool picture_palette = false; ///< as clouds and sand do
};

/// An image, by its first tile, and for how many frames it is shown.
struct Gen3WeatherFrame {
    int tile, frames;
};

/// A sequence of such images that ends, or begins again.
Gen3FrameSequence gen3_weather_frames(std::initializer_list<Gen3WeatherFrame> frames,
                                      bool again = false);
Gen3SpriteAnim::Program gen3_weather_program(std::vector<Gen3FrameSequence> anims);

/// The sprites of the weather, which take their slots from those of the objects.
class Gen3WeatherSprites {
public:
    explicit Gen3WeatherSprites(Gen3ObjectSprites& objects) : objects_(objects) {}

    /// Null, and the sprite is gone, where no slot is free.
    template <typename Sprite>
    Sprite* add(std::unique_ptr<Sprite> sprite, bool from_top = true) {
        const int slot = objects_.effect_slot(from_top);
        if (slot < 0) {
            return nullptr;
        }
        Sprite* const added = sprite.get();
        at(slot) = std::move(sprite);
        return added;
    }

    template <typename Sprite>
    void remove_all() {
        for (auto& sprite : slots_) {
            if (dynamic_cast<const Sprite*>(sprite.get())) {
                sprite.reset();
            }
        }
    }
    void remove(const Gen3WeatherSprite* sprite);

    /// Moves and animates all, the lowest slot first.
    void step();

    const Gen3WeatherSprite* in_slot(int slot) const {
        return slots_[static_cast<std::size_t>(slot)].get();
    }

private:
    std::unique_ptr<Gen3WeatherSprite>& at(int slot) {
        return slots_[static_cast<std::size_t>(slot)];
    }

    Gen3ObjectSprites& objects_;
    std::array<std::unique_ptr<Gen3WeatherSprite>, Gen3ObjectSprites::SLOTS> slots_;
};

} // namespace tavrel
