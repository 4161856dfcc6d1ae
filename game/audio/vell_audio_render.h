#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/core/sound/sound.h"

namespace tavrel {

/// Whole numbers, left and right in turn, 32768 for full scale and not held within it; 548 pairs a
/// frame, 32768 pairs a second.
struct RenderedSound : Result {
    std::vector<std::int32_t> pcm;
    std::string trace; ///< every register write, a line each: frame, address, byte
    int frames = 0;
};

/// Renders single sounds away from any output, as fast as the machine can.
namespace VellAudioRender {

struct Settings {
    bool stereo = false;
    bool trace = false;
};

/// Runs the sound's own driver on a chip of its own for so many frames, at least one.
RenderedSound render(const Sound& sound, int frames, const Settings& settings = {});

/// Writes samples as a 16-bit stereo wave file.
Result write_wav(const std::filesystem::path& path, std::span<const std::int32_t> pcm);

} // namespace VellAudioRender
} // namespace tavrel
