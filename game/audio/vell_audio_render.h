#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/core/sound_assets.h"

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
    int panning = 0; ///< the sides of a "stereo_sfx"
};

/// Runs the record's own driver on a chip of its own for so many frames, at least one. The kind is
/// "music", "sfx", "stereo_sfx" or "cry"; the first generation tells by the sound itself.
RenderedSound render(const Record& record, std::string_view kind, const SharedSoundAssets& assets,
                     int frames, const Settings& settings = {});

RenderedSound render_gen1(const Record& record, const SharedSoundAssets& assets, int frames,
                          bool trace = false);

/// Writes samples as a 16-bit stereo wave file.
Result write_wav(const std::filesystem::path& path, std::span<const std::int32_t> pcm);

} // namespace VellAudioRender
} // namespace tavrel
