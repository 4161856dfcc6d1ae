/*
 * Keeps palettes by name and hands them out as colours or as the handheld's bytes.
 */
#pragma once

#include <map>
#include <string>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/graphics/wide_graphics.h"

namespace tavrel {

/// The palettes of country/wide/colours.txt by name.
class WideColours {
public:
    explicit WideColours(Gen3Kit& kit);

    const WidePalette& at(std::string_view name) const;
    Bytes bytes(std::string_view name) const { return wide_colours(at(name)); }

private:
    // Kept for complaints in at(), so the kit must outlive this object.
    Gen3Kit& kit_;
    std::map<std::string, WidePalette, std::less<>> palettes_;
};

} // namespace tavrel
