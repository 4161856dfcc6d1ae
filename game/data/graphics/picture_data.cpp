/*
 * Finds the pictures of creatures, trainers, players and eggs, and cuts out their pixels. The
 * finders return a PictureRef, which either names an atlas and a slot or carries the indices of a
 * mod's picture; picture_pixels accepts both. Species and trainers ask the mods first and the
 * cartridge second. Sheet sizes come from the manifest and indices from byte files, while
 * animations are read from a section of their own and paired with atlases of extra frames.
 */
#include "game/data/graphics/picture_data.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/cartridge_habits.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/species.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int ATLAS_COLUMNS = VellTiles::ATLAS_COLUMNS;
constexpr int LARGEST_PIC = 64;        ///< side of a picture in pixels, in any generation
constexpr int LARGEST_ATLAS = 0x10000; ///< side, whatever a file says

using Gen2Layout::GLYVANE_SPECIES;

/// A picture that a mod brings: its row says how large it is, the overlay keeps the shades.
PictureRef supplied(int tiles, SharedBytes indices) {
    // No tiles or no indices gives an empty reference, which tells the caller to go on to the
    // cartridge's picture.
    const int side = std::clamp(tiles, 0, LARGEST_PIC) * TILE;
    return side > 0 && indices ? PictureRef{{}, -1, side, side, std::move(indices)} : PictureRef{};
}

std::string framed(std::string name, int frame) {
    // Frame 0 has the bare name: "front" for 0, "front_2" for 2.
    return frame > 0 ? name + '_' + std::to_string(frame) : name;
}

} // namespace

// The slot is not checked here. Callers with a limit of their own test it first, and
// picture_pixels draws nothing for a negative one.
PictureRef PictureData::in_atlas(std::string_view name, int slot, int width, int height) const {
    return atlas(name) ? PictureRef{std::string(name), slot, width, height, nullptr} : PictureRef{};
}

PictureRef PictureData::species_pic(int species, bool back, int frame) const {
    const Species& row = data_.creatures().species(species);
    // Number 0 marks the empty row of a species that does not exist.
    if (row.number == 0) {
        return {};
    }
    const char* side = back ? "back" : "front";
    // Must come before content() is used, which may be null. A mod's picture is returned before
    // frames are looked at, so it stands for every frame.
    if (tables().has_content()) {
        if (PictureRef own =
                supplied(row.own_pic_tiles.of(back),
                         tables().content()->picture(ContentKind::SPECIES, species, side))) {
            return own;
        }
    }
    std::string name = side;
    if (habits().pictures_have_frames) {
        // A negative frame asks for the species' default one. A frame past the last gives no
        // picture instead of falling back to another.
        const int shown = frame < 0 ? row.pic_default_frames.of(back) : frame;
        if (shown >= row.pic_frames.of(back)) {
            return {};
        }
        name = framed(std::move(name), shown);
    }
    const int cell = atlas(name).cell;
    if (back) {
        // Species count from 1 and slots from 0, so species 25 is in slot 24. Backs fill the whole
        // cell, while fronts have the size in their row.
        return in_atlas(name, species - 1, cell, cell);
    }
    return in_atlas(name, species - 1, row.front_tiles.width * TILE, row.front_tiles.height * TILE);
}

PictureRef PictureData::glyvane_pic(int form, bool back, int frame) const {
    if (form < 0 || form >= habits().glyvane_forms) {
        return {};
    }
    // Borrows the checks and the size from the species' own picture; below, the atlas and slot are
    // exchanged for those of the form.
    PictureRef picture = species_pic(GLYVANE_SPECIES, back, frame);
    if (!picture || picture.indices) {
        return picture; // one that a mod brings stands for every form
    }
    picture.atlas =
        framed(back ? "glyvane_back" : "glyvane_front", habits().pictures_have_frames ? frame : 0);
    picture.slot = form;
    return atlas(picture.atlas) ? picture : PictureRef{};
}

PictureRef PictureData::creature_pic(int species, int letter, bool back) const {
    // Letters count from 1 and forms from 0, so letter 1 is form 0. Letter 0 means the species'
    // ordinary picture.
    return species == GLYVANE_SPECIES && letter > 0 ? glyvane_pic(letter - 1, back)
                                                    : species_pic(species, back);
}

PictureRef PictureData::egg_pic() const {
    const Record& egg = record_of(tables().manifest(), "egg_pic");
    // The clamp keeps the product with the tile size small, whatever the manifest says.
    const int side = std::clamp(small_int_of(egg, "tiles"), 0, 0xFF) * TILE;
    return in_atlas("egg_front", 0, side, side);
}

Palette PictureData::egg_palette(bool shiny) const {
    const Record& egg = record_of(tables().manifest(), "egg_pic");
    return pair_palette(list_of(record_of(egg, "palette"), shiny ? "shiny" : "normal"));
}

PictureRef PictureData::trainer_pic(int trainer) const {
    const TrainerClass& row = data_.trainers().trainer_class(trainer);
    if (row.number == 0) {
        return {};
    }
    if (tables().has_content()) {
        if (PictureRef own =
                supplied(row.own_pic_tiles,
                         tables().content()->picture(ContentKind::TRAINER, trainer, "pic"))) {
            return own;
        }
    }
    // Where trainers stand alone the row names its picture; otherwise the slot follows from the
    // class, which counts from 1.
    const int slot = habits().trainers_stand_alone ? row.picture : trainer - 1;
    const int cell = atlas("trainers").cell;
    return in_atlas("trainers", slot, cell, cell);
}

PictureRef PictureData::player_backpic(std::string_view kind) const {
    const int slot = habits().backpic_slot(kind);
    const int cell = atlas("player_back").cell;
    return slot < 0 ? PictureRef{} : in_atlas("player_back", slot, cell, cell);
}

PictureRef PictureData::player_frontpic(int slot) const {
    const AtlasSheet pictures = atlas("player_front");
    // A slot must lie below the number of pictures that the manifest gives as decoded.
    return slot < 0 || slot >= pictures.decoded
               ? PictureRef{}
               : in_atlas("player_front", slot, pictures.cell, pictures.cell);
}

PictureRef PictureData::gen1_special_pic(std::string_view name) const {
    for (std::size_t slot = 0; slot < std::size(Gen1Layout::SPECIAL_PICS); ++slot) {
        if (Gen1Layout::SPECIAL_PICS[slot].value == name) {
            // One index serves the list of names, the list of sizes and the atlas, so the three
            // must keep the same order.
            const int side = Gen1Layout::SPECIAL_PIC_TILES[slot] * TILE;
            return in_atlas("special_front", static_cast<int>(slot), side, side);
        }
    }
    return {};
}

PixelBuffer PictureData::picture_pixels(const PictureRef& picture) const {
    // The buffer is cut to the largest size, but row_length keeps the full width, so a wider
    // picture loses its right edge and its rows stay aligned.
    PixelBuffer pixels(std::clamp(picture.width, 0, LARGEST_PIC),
                       std::clamp(picture.height, 0, LARGEST_PIC));
    ByteView source;
    std::int64_t row_length = picture.width, left = 0, top = 0;
    if (picture.indices) {
        source = *picture.indices;
    } else {
        const AtlasSheet sheet = atlas(picture.atlas);
        if (!sheet || picture.slot < 0) {
            return pixels;
        }
        source = atlas_indices(picture.atlas);
        row_length = sheet.width;
        // The slot becomes a column and a row of cells. With 16 columns and cells of 56 pixels,
        // slot 17 starts at left 56, top 56.
        left = std::int64_t{picture.slot % ATLAS_COLUMNS} * sheet.cell;
        top = std::int64_t{picture.slot / ATLAS_COLUMNS} * sheet.cell;
    }
    for (int y = 0; y < pixels.height; ++y) {
        // Needs 64 bits: a sheet may have sides of 65536, and their product does not fit in 32.
        const std::int64_t start = (top + y) * row_length + left;
        // The first test stops a row from running on into the next line of the sheet, the second
        // from leaving the file. A row that fails is skipped and the others are still copied.
        if (left + pixels.width <= row_length && fits(start, pixels.width, source.size())) {
            std::copy_n(source.begin() + start, pixels.width,
                        pixels.pixels.begin() + static_cast<std::ptrdiff_t>(y) * pixels.width);
        }
    }
    return pixels;
}

std::optional<PictureAnimation> PictureData::animation(const Value& stored) const {
    if (!stored.is_object()) {
        return std::nullopt;
    }
    const Record& row = stored.get_object();
    // A run is a view into the section's side file, so an animation must not outlive the tables.
    const auto run = [this](const Value& entry) {
        return tables().bytes(Section::PIC_ANIMS, entry);
    };
    PictureAnimation animation{
        small_int_of(row, "height"), run(value_of(row, "script")), run(value_of(row, "idle")), {}};
    for (const Value& frame : list_of(row, "frames")) {
        animation.frames.push_back(run(frame));
    }
    return animation;
}

std::optional<PictureAnimation> PictureData::pic_animation(int species, int glyvane_form) const {
    const Record& section = tables().record(Section::PIC_ANIMS);
    if (species == GLYVANE_SPECIES && glyvane_form > 0) {
        // Forms count from 1 here, and 0 means the ordinary entry, which is stored under the
        // species' number as text.
        return animation(value_at(list_of(section, "glyvane"), glyvane_form - 1));
    }
    auto own = animation(value_of(record_of(section, "species"), std::to_string(species)));
    // Indices are set for a mod's picture alone; those from the cartridge name an atlas.
    if (own && species_pic(species).indices) {
        // They fit the cartridge's picture alone. A mod's stands still and cries.
        own->frames.clear();
    }
    return own;
}

PictureRef PictureData::species_pic_animation(int species, int glyvane_form) const {
    if (!pic_animation(species, glyvane_form)) {
        return {};
    }
    // The still picture supplies the size, and for the ordinary entry the slot as well, so the
    // animation atlas must be ordered by species too.
    PictureRef picture = species_pic(species);
    if (!picture || picture.indices) {
        return {}; // one that a mod brings stands still
    }
    if (species == GLYVANE_SPECIES && glyvane_form > 0) {
        picture.atlas = "glyvane_front_anim";
        picture.slot = glyvane_form - 1;
    } else {
        picture.atlas = "front_anim";
    }
    return picture;
}

std::optional<PictureAnimation> PictureData::egg_pic_animation() const {
    return animation(value_of(tables().record(Section::PIC_ANIMS), "egg"));
}

PictureRef PictureData::egg_pic_animation_cell() const {
    PictureRef picture = egg_pic();
    picture.atlas = "egg_front_anim";
    return picture && egg_pic_animation() && atlas(picture.atlas) ? picture : PictureRef{};
}

AtlasSheet PictureData::atlas(std::string_view name) const {
    const Record& row = record_of(record_of(tables().manifest(), "atlases"), name);
    // An atlas that the manifest lacks has all sizes 0. The limit keeps later products within 64
    // bits.
    const auto size = [&row](const char* key) {
        return std::clamp(small_int_of(row, key), 0, LARGEST_ATLAS);
    };
    return {size("width"), size("height"), size("cell"), size("columns"), size("decoded")};
}

ByteView PictureData::atlas_indices(std::string_view name) const {
    return *tables().file(RomCache::pic(name));
}

const Record& PictureData::tile_sheet(std::string_view name) const {
    return record_of(record_of(tables().manifest(), "tiles"), name);
}

ByteView PictureData::tile_indices(std::string_view name) const {
    return *tables().file(RomCache::tile(name));
}

std::vector<int> PictureData::footprint_tiles(int species) const {
    if (species < 1 || species > Gen2Layout::SPECIES_COUNT) {
        return {};
    }
    // Eight footprints to a run of 32 tiles: their upper halves, then their lower ones.
    const int first = (species - 1) / 8 * 32 + (species - 1) % 8 * 2;
    // Species 10 is the second of the second run: first = 32 + 2 = 34, which gives tiles 34, 35,
    // 50 and 51. The lower half lies 16 tiles on because eight upper halves take two tiles each.
    return {first, first + 1, first + 16, first + 17};
}

} // namespace tavrel
