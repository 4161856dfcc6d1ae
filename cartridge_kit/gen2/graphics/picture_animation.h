#pragma once

#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/sketch/sketch.h"

namespace tavrel {

/// The moving pictures of the third edition: programs that show frames, and frames that replace
/// some tiles of a picture by others.
///
/// A creature goes through the frames of its sketch when it appears, all but the last one, and does
/// the last one now and then.
class PictureAnimations {
public:
    /// Takes in how a picture moves. Gives the tiles that must follow its own in the cartridge.
    /// Fails the cartridge if there would be more of them than the picture has.
    Bytes add(Gen2Kit& kit, const std::string& name, const Sketch& sketch,
              const PixelBuffer& picture);

    /// Puts everything in: names by species number, those of the letters' forms, and the egg's.
    void write(Gen2Kit& kit, const std::vector<std::string>& species,
               const std::vector<std::string>& letters, const std::string& egg) const;

private:
    struct Animation {
        Bytes script, idle_script, bitmasks;
        std::vector<Bytes> frames;
    };
    KitBlock frames_of(const std::vector<std::string>& names, const std::string& bank) const;

    std::map<std::string, Animation> animations_;
};

} // namespace tavrel
