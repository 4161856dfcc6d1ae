#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// A sheet of pictures in square cells, sixteen to a row.
struct AtlasSheet {
    int width = 0, height = 0; ///< of the whole sheet in pixels
    int cell = 0;              ///< side of a cell in pixels; 0: there is no such atlas
    int columns = 0;
    int decoded = 0; ///< cells that hold a picture
    explicit operator bool() const { return cell > 0; }
};

/// Where to find a picture: at the top left of an atlas's cell, or, if a mod supplies it, in
/// `indices`.
struct PictureRef {
    std::string atlas; ///< empty for a supplied picture
    int slot = -1;
    int width = 0, height = 0;
    SharedBytes indices;

    /// Whether there is a picture.
    explicit operator bool() const { return width > 0 && height > 0; }
};

/// A run of a still picture's tiles and frames, as the third second-generation edition plays it.
struct PictureAnimation {
    int height = 0; ///< of the picture in tiles
    ByteView script, idle;
    std::vector<ByteView> frames;
};

/// Pictures of creatures, trainers and the player, tile sheets, and how pictures move. Species and
/// trainers count from 1, letter forms from 0.
class PictureData : GameTopic {
public:
    explicit PictureData(const GameData& data) : GameTopic(data) {}

    /// `frame` counts in the third generation only; -1 is the species' usual one.
    PictureRef species_pic(int species, bool back = false, int frame = -1) const;
    PictureRef glyvane_pic(int form, bool back = false, int frame = -1) const;

    /// One of the two, by the creature's letter: 0 for all species that are none.
    PictureRef creature_pic(int species, int letter, bool back = false) const;
    PictureRef egg_pic() const;
    Palette egg_palette(bool shiny = false) const;
    PictureRef trainer_pic(int trainer) const;

    /// "tovan", "nerra" or "dude"; in the first generation "player", "old_man" or "prof_hollick".
    PictureRef player_backpic(std::string_view kind) const;
    PictureRef player_frontpic(int slot = 0) const;           ///< first generation
    PictureRef gen1_special_pic(std::string_view name) const; ///< two fossils and a ghost

    /// The shades of a picture. What lies beyond its atlas stays 0.
    PixelBuffer picture_pixels(const PictureRef& picture) const;

    // Moving pictures. A letter form counts from 1 here; 0 is none.

    std::optional<PictureAnimation> pic_animation(int species, int glyvane_form = 0) const;
    PictureRef species_pic_animation(int species, int glyvane_form = 0) const;
    std::optional<PictureAnimation> egg_pic_animation() const;
    PictureRef egg_pic_animation_cell() const;

    // Atlases and tile sheets.

    AtlasSheet atlas(std::string_view name) const;
    ByteView atlas_indices(std::string_view name) const;
    const Record& tile_sheet(std::string_view name) const;
    ByteView tile_indices(std::string_view name) const;

    /// The four tiles of a species' footprint, top left first.
    std::vector<int> footprint_tiles(int species) const;

private:
    PictureRef in_atlas(std::string_view name, int slot, int width, int height) const;
    std::optional<PictureAnimation> animation(const Value& stored) const;
};

} // namespace tavrel
