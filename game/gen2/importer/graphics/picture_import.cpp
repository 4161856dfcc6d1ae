/*
 * Unpacks the battle pictures of creatures, trainers, the egg and the player and lays them out in
 * atlases, one slot for each picture. Data goes from a pointer or an offset through a reader,
 * which unpacks it, to a placing step that drops whatever is too short, so a bad picture leaves
 * its slot blank and does not end the import. The atlases count what was decoded, and any
 * shortfall is reported before they are written. The species records have to be kept beforehand,
 * because the sizes of the front pictures come from them.
 */
#include <tuple>

#include "game/core/text.h"
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/gen2/layout/layouts.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

struct TileSize {
    int columns, rows;
    int tiles() const { return columns * rows; }

    /// Nothing in a dump keeps a size from being larger than any cell.
    bool fits_a_cell() const {
        // The lower bounds matter as much as the upper ones: -2 by 3 tiles makes -6, and data of
        // any length would pass the length test in place().
        return columns > 0 && rows > 0 && columns <= FRONTPIC_MAX_TILES &&
               rows <= FRONTPIC_MAX_TILES;
    }
};

constexpr TileSize square(int side) {
    return {side, side};
}

/// Reads the compressed pictures of a dump.
class PictureReader {
public:
    // Holds references to what the job gives it, so a reader is made and used within one step.
    explicit PictureReader(const Gen2Job& job) : rom_(job.rom), layout_(job.layout) {}

    /// The data that a pointer to a picture leads to: its tiles and those of its animation.
    Bytes behind(int pointer) {
        // The bank in the pointer goes through fix_pic_bank() for this layout before bank and
        // address are joined into an offset in the dump.
        const BankedAddress at = rom_.far_pointer(pointer);
        return at_offset(RomFile::linear(fix_pic_bank(layout_, at.bank), at.address));
    }
    Bytes at_offset(int offset) {
        // An offset out of bounds gives empty bytes, which place() drops as too short, so its
        // callers need no test of their own.
        return rom_.in_bounds(offset) ? lz_.decompress(rom_.bytes(), offset) : Bytes();
    }

private:
    const RomFile& rom_;
    const LayoutProfile& layout_;
    Gen2Lz lz_;
};

/// Puts a picture into its slot, unless some of its tiles are missing.
void place(ByteView data, TileSize size, Atlas& atlas, int slot) {
    // More bytes than needed are let through, because the animation tiles follow a front picture
    // in the same data. 5 by 5 tiles of 16 bytes need at least 400.
    if (size.fits_a_cell() && std::ssize(data) >= size.tiles() * TILE_BYTES_2BPP) {
        VellTiles::blit_pic(VellTiles::decode_pic(data, size.columns, size.rows), atlas, slot);
    }
}

/// The same for the tiles of its animation, which follow it. There are rarely as many as the
/// picture has: the others stay blank.
void place_animation(Bytes data, TileSize size, Atlas& atlas, int slot) {
    // A negative number of tiles would become a huge unsigned one, so it is held at 0;
    // fits_a_cell() then turns such a size away.
    const auto picture = static_cast<std::size_t>(std::max(size.tiles(), 0) * TILE_BYTES_2BPP);
    if (size.fits_a_cell() && data.size() > picture) {
        // Fills up with zeros to two pictures, or place() would reject the short second half. A
        // picture of 25 tiles with 9 for its animation has 544 bytes and grows to 800, which
        // leaves 16 blank tiles.
        data.resize(std::max(data.size(), picture * 2));
        place(ByteView(data).subspan(picture), size, atlas, slot);
    }
}

/// The pictures of creatures, or of the letter species' forms.
struct CreatureSet {
    explicit CreatureSet(int count)
        : front(VellTiles::new_atlas(FRONTPIC_MAX_TILES, count)),
          back(VellTiles::new_atlas(BACKPIC_TILES, count)),
          animation(VellTiles::new_atlas(FRONTPIC_MAX_TILES, count)) {}

    // The animation is laid out as a second picture of the same size and in the same slot, which
    // is why its atlas has the cells of the front one.
    void place_front(const Bytes& data, TileSize size, int slot) {
        place(data, size, front, slot);
        place_animation(data, size, animation, slot);
    }
    void place_back(const Bytes& data, int slot) { place(data, square(BACKPIC_TILES), back, slot); }

    Atlas front, back, animation;
};

/// The player seen from behind, in each of the kinds that the edition has.
Atlas player_pictures(const Gen2Job& job, PictureReader& reader) {
    // The slots are fixed, whatever the edition has: a negative offset marks a kind that it lacks,
    // and that slot stays blank.
    Atlas atlas =
        VellTiles::new_atlas(PLAYER_BACKPIC_TILES, static_cast<int>(PLAYER_BACKPICS.size()));
    const auto [tovan, nerra, dude] = job.layout.player_backpic;
    if (tovan >= 0) {
        place(reader.at_offset(tovan), square(PLAYER_BACKPIC_TILES), atlas, 0);
    }
    if (nerra >= 0) { // the only picture that is not compressed
        constexpr int TILES = PLAYER_BACKPIC_TILES * PLAYER_BACKPIC_TILES;
        const ByteView data = job.rom.view(nerra, TILES * TILE_BYTES_2BPP);
        VellTiles::blit_pic(VellTiles::decode_pic(data, PLAYER_BACKPIC_TILES, PLAYER_BACKPIC_TILES),
                            atlas, 1);
    }
    if (dude >= 0) {
        place(reader.at_offset(dude), square(PLAYER_BACKPIC_TILES), atlas, 2);
    }
    return atlas;
}

// Columns come first, then rows. They are not checked here; fits_a_cell() decides later whether
// they can be drawn.
TileSize front_size(const Record& species) {
    const List& tiles = list_of(species, "front_tiles");
    return {as_small_int(value_at(tiles, 0)), as_small_int(value_at(tiles, 1))};
}

} // namespace

// A coroutine that pauses after each species, trainer class and atlas. It keeps only a reference
// to the job, which has to live until the last pause is over.
LongStep import_pics(Gen2Job& job) {
    const LayoutProfile& layout = job.layout;
    PictureReader reader(job);
    CreatureSet creatures(SPECIES_COUNT), letters(GLYVANE_FORMS), egg(1);

    // A layout may give the egg picture's own offset. Where that is negative, the egg is found as
    // a species is, through the pointer of EGG_SPECIES.
    const int egg_pointer = pic_pointer_offset(layout, EGG_SPECIES, false);
    egg.place_front(
        layout.egg_pic >= 0 ? reader.at_offset(layout.egg_pic) : reader.behind(egg_pointer),
        square(EGG_PIC_TILES), 0);
    const Atlas players = player_pictures(job, reader);

    for (const Value& row : job.kept(RomCache::SPECIES)) {
        const Record& species = as_record(row);
        const int number = small_int_of(species, "number");
        const bool is_letter = number == GLYVANE_SPECIES;
        // An ordinary species passes once, with form 0. The letter species passes once for each
        // form and ends at 0, so the block for form 0 runs exactly once for every species.
        for (int form = is_letter ? GLYVANE_FORMS - 1 : 0; form >= 0; --form) {
            const auto pointer = [&](bool back) {
                return is_letter ? glyvane_pic_pointer_offset(layout, form, back)
                                 : pic_pointer_offset(layout, number, back);
            };
            const Bytes front = reader.behind(pointer(false)), back = reader.behind(pointer(true));
            if (is_letter) {
                letters.place_front(front, front_size(species), form);
                letters.place_back(back, form);
            }
            if (form == 0) { // the first letter stands for its species
                // Species count from 1 and slots from 0, so species 25 goes into slot 24.
                creatures.place_front(front, front_size(species), number - 1);
                creatures.place_back(back, number - 1);
            }
        }
        job.progress("pics", number, SPECIES_COUNT);
        co_await job.pause();
    }

    const int classes = trainer_class_count(layout);
    Atlas trainers = VellTiles::new_atlas(TRAINER_PIC_TILES, classes);
    for (int trainer = 1; trainer <= classes; ++trainer) {
        place(reader.behind(trainer_pic_pointer_offset(layout, trainer)), square(TRAINER_PIC_TILES),
              trainers, trainer - 1);
        job.progress("trainer pics", trainer, classes);
        co_await job.pause();
    }

    // Missing pictures are only reported: with 2 of 3 decoded, the note says that 1 of 3 cannot be
    // read. Animations are not in the list, as place_animation() skips pictures without one.
    const std::tuple<const char*, int, int> wanted[] = {
        {"front", creatures.front.decoded, SPECIES_COUNT},
        {"back", creatures.back.decoded, SPECIES_COUNT},
        {"glyvane_front", letters.front.decoded, GLYVANE_FORMS},
        {"glyvane_back", letters.back.decoded, GLYVANE_FORMS},
        {"trainers", trainers.decoded, classes},
        {"egg_front", egg.front.decoded, 1},
        {"player_back", players.decoded, layout.player_backpic.nerra >= 0 ? 3 : 2},
    };
    for (const auto& [name, decoded, count] : wanted) {
        if (decoded < count) {
            job.wonder(format_text("%d of %d pictures of %s cannot be read", count - decoded, count,
                                   name));
        }
    }

    // The order matters, because an edition without moving pictures gets only the first STILL
    // entries. A new still atlas goes before front_anim, and STILL grows with it.
    const std::pair<const char*, const Atlas*> atlases[] = {
        {"front", &creatures.front},
        {"back", &creatures.back},
        {"glyvane_front", &letters.front},
        {"glyvane_back", &letters.back},
        {"trainers", &trainers},
        {"player_back", &players},
        {"egg_front", &egg.front},
        {"front_anim", &creatures.animation},
        {"glyvane_front_anim", &letters.animation},
        {"egg_front_anim", &egg.animation},
    };
    constexpr int STILL = 7; ///< the others are for editions whose pictures move
    for (const auto& [name, atlas] :
         std::span(atlases).first(has_pic_anim(layout) ? std::size(atlases) : std::size_t{STILL})) {
        job.write_atlas(name, atlas->pixels, VellTiles::atlas_record(*atlas));
        co_await job.pause();
    }
}

void import_shrink_pics(Gen2Job& job) {
    const auto [first, second] = job.layout.shrink_pics;
    PictureReader reader(job);
    std::vector<PixelBuffer> pictures;
    for (const int offset : {first, second}) {
        const Bytes data = reader.at_offset(offset);
        // Leaves before anything is written, so the two sheets appear together or not at all.
        if (data.size() < SHRINK_PIC_TILES * TILE_BYTES_2BPP) {
            return;
        }
        pictures.push_back(VellTiles::decode_pic(data, SHRINK_PIC_COLUMNS, SHRINK_PIC_ROWS));
    }
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        job.write_sheet(SHRINK_PIC_NAMES[i], pictures[i]);
    }
}

Value read_egg_pic(const RomFile& rom, const LayoutProfile& layout) {
    // Two normal colours of 2 bytes each come first, so the two shiny ones start 4 bytes further
    // on.
    const int colours = palette_offset(layout, EGG_SPECIES);
    return Record{{"tiles", EGG_PIC_TILES},
                  {"palette", Record{{"normal", read_colours(rom, colours, 2)},
                                     {"shiny", read_colours(rom, colours + 4, 2)}}}};
}

} // namespace tavrel::Gen2Import
