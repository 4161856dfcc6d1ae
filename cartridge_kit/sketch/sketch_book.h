#pragma once

#include <map>
#include <string>
#include <string_view>

#include "cartridge_kit/kit_cartridge.h"
#include "cartridge_kit/sketch/sketch.h"

namespace tavrel {

/// The sketches of a file of our country. The top of country/creatures.sketch.txt tells how they
/// are written.
class SketchBook {
public:
    SketchBook(KitCartridge& kit, const std::string& file);

    /// Null if the book lacks it.
    const Sketch* find(std::string_view name) const;

private:
    std::map<std::string, Sketch, std::less<>> sketches_;
    std::map<std::string, Sketch::Stamp, std::less<>> stamps_;
};

} // namespace tavrel
