/*
 * Packs animation frames into command words and runs the weather's sprites, lowest slot first.
 */
#include "game/gen3/field/weather/weather_sprites.h"

namespace tavrel {

Gen3FrameSequence gen3_weather_frames(std::initializer_list<Gen3WeatherFrame> frames, bool again) {
    Gen3FrameSequence sequence;
    for (const Gen3WeatherFrame& frame : frames) {
        // The tile takes the low 16 bits and the duration those above: tile 4 for 8 frames gives 4
        // | 8 << 16, or 0x80004.
        sequence.push_back({static_cast<std::uint32_t>(frame.tile | frame.frames << 16)});
    }
    const int last = again ? Gen3SpriteFormat::JUMP : Gen3SpriteFormat::END;
    sequence.push_back({static_cast<std::uint32_t>(last)});
    return sequence;
}

Gen3SpriteAnim::Program gen3_weather_program(std::vector<Gen3FrameSequence> anims) {
    Gen3SpriteProgram program;
    program.anims = std::move(anims);
    return std::make_shared<const Gen3SpriteProgram>(std::move(program));
}

void Gen3WeatherSprites::remove(const Gen3WeatherSprite* sprite) {
    for (auto& held : slots_) {
        if (held && held.get() == sprite) {
            held.reset();
        }
    }
}

void Gen3WeatherSprites::step() {
    for (auto& sprite : slots_) {
        if (!sprite) {
            continue;
        }
        sprite->step();
        // A sprite only raises this flag; freeing it here, after its step has returned, keeps it
        // from being destroyed while its own code runs.
        if (sprite->gone) {
            sprite.reset();
        } else {
            sprite->anim.animate();
        }
    }
}

} // namespace tavrel
