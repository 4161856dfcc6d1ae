#pragma once

#include <string>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/render/text/font.h"

namespace tavrel {

/// A species in a list of the creature index.
struct IndexRow {
    int species = 0;
    bool seen = false, caught = false;
};

/// What the index tells of a species. The pages of its text count from 0.
struct IndexEntry {
    int species = 0;
    bool caught = false;
    int page = 0;
};

/// A front picture on the floor of its box of 7 x 7 tiles, on the palette's first colour. Nothing
/// without a picture.
SharedPicture boxed_portrait(const GameData& data, const PictureRef& picture,
                             const Palette& palette, bool mirrored = false);

/// The lines of a page of its text, as many as have room.
std::vector<std::string> index_text(const Gen2Font& font, const DexEntry& entry, int page,
                                    std::size_t most);

} // namespace tavrel
