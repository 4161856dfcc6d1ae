/*
 * Checks, describes and imports the species' front and back pictures and their colours. Small
 * constant tables name the layout's fields by pointers to members, so the same loops serve both
 * sides and both sets of colours. check_pictures unpacks each row and compares its size with the
 * expected frames, and add_picture_fields writes colours, measures and frame counts into a species
 * record. import_pictures later takes these records from the job, gathers the unpacked pictures in
 * sets and writes one atlas for each frame.
 */
#include "game/gen3/importer/creatures/picture_reader.h"

#include <string>
#include <vector>

#include "game/core/text.h"
#include "game/gen3/codecs/vka_lz.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/layout/species.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int COORDS_SIZE = 4;

// The name labels atlases and record fields; the two keys appear only in refusals.
struct Side {
    const char* name;
    const char* pics_key;
    const char* coords_key;
    LayoutNumber LayoutProfile::*pics;
    LayoutNumber LayoutProfile::*coords;
};
// Sides are told apart by address in frame_count, so pass on these constants themselves and never
// a copy.
constexpr Side FRONT{"front", "front_pics", "front_coords", &LayoutProfile::front_pics,
                     &LayoutProfile::front_coords};
constexpr Side BACK{"back", "back_pics", "back_coords", &LayoutProfile::back_pics,
                    &LayoutProfile::back_coords};
constexpr const Side* SIDES[] = {&FRONT, &BACK};

// Row i of a set must carry the tag first_tag + i, which is how normal and shiny rows are told
// apart.
struct Colors {
    const char* name;
    const char* key;
    LayoutNumber LayoutProfile::*place;
    int first_tag;
};
constexpr Colors COLORS[] = {
    {"normal", "normal_palettes", &LayoutProfile::normal_palettes, 0},
    {"shiny", "shiny_palettes", &LayoutProfile::shiny_palettes, SHINY_TAG_BASE},
};

/// Nimbrel looks as the weather does, with colours for each look.
constexpr int WEATHER_FORMS = 4;

int frame_count(const LayoutProfile& layout, const Side& side, int index) {
    if (index == NIMBREL) {
        return WEATHER_FORMS;
    }
    // In THESSOL each front has two frames. Spiralor has two on both sides in THESSOL and HAWE,
    // and everything else has one. Nimbrel is settled above, whatever the edition.
    const bool has_two = (layout.group == Gen3Group::THESSOL && &side == &FRONT) ||
                         (layout.group != Gen3Group::FP && index == SPIRALOR);
    return has_two ? 2 : 1;
}

/// What the rows of a table unpack to.
struct Table {
    const char* key;
    int place;
    // Picture rows have their tag at byte 6, behind a size field, and palette rows have it at byte
    // 4.
    int tag_at, first_tag;
    int unit;       ///< bytes of a frame or of a palette
    bool says_unit; ///< and the row itself says so, too
};

/// Empty if the row is sound.
std::string fault_of(const RomFile& rom, const Table& table, int index, int frames) {
    const int row = table.place + index * PIC_ENTRY_SIZE;
    // The bounds come first, so that the tag is not read from a row outside the ROM. Both faults
    // give the same message.
    if (!rom.in_bounds(row, PIC_ENTRY_SIZE) ||
        rom.u16le(row + table.tag_at) != table.first_tag + index) {
        return format_text("%s row %d has the wrong tag.", table.key, index);
    }
    const int size = static_cast<int>(read_packed(rom, row).size());
    // The unpacked size must fit exactly. The size in a picture row is that of a single frame,
    // even where several are packed together, so it is compared with the unit and not with the
    // total.
    if (size != table.unit * frames ||
        (table.says_unit && rom.u16le(row + POINTER_SIZE) != table.unit)) {
        return format_text("%s row %d decodes to %d bytes.", table.key, index, size);
    }
    return {};
}

/// One set of pictures. Each frame gets an atlas of its own, with those that have so many.
class PictureSet {
public:
    PictureSet(std::string name, int cells)
        : name_(std::move(name)), atlas_(VellTiles::new_atlas(PIC_TILES, cells)) {}

    void add(Bytes unpacked, int cell) {
        // The longest picture decides how many frames the set has. Its size must be taken before
        // the next line moves the bytes away.
        frames_ = std::max(frames_, static_cast<int>(unpacked.size()) / PIC_BYTES);
        pictures_.push_back({std::move(unpacked), cell});
    }

    int frames() const { return frames_; }

    void write(ImportJob& job, int frame) {
        // Pictures with fewer frames leave their cells untouched, so without this clearing they
        // would show up again in a later frame's atlas. Resetting the count also makes it start
        // anew for each frame.
        if (std::exchange(atlas_.decoded, 0) > 0) { // what the last frame has left
            std::ranges::fill(atlas_.pixels.pixels, std::uint8_t{0});
        }
        for (const auto& [unpacked, cell] : pictures_) {
            // A picture of one frame drops out at frame 1, since the bytes from PIC_BYTES to 2 *
            // PIC_BYTES lie beyond its end.
            if (fits(std::int64_t{frame} * PIC_BYTES, PIC_BYTES, unpacked.size())) {
                VellTiles::blit_pic(picture_frame(unpacked, frame), atlas_, cell);
            }
        }
        // The first frame keeps the bare name: "front" is followed by "front_1".
        job.write_atlas(frame == 0 ? name_ : format_text("%s_%d", name_.c_str(), frame),
                        atlas_.pixels, VellTiles::atlas_record(atlas_), "picture atlases");
    }

private:
    struct Kept {
        Bytes unpacked;
        int cell;
    };

    std::string name_;
    Atlas atlas_; ///< for one frame after the other: it is large
    int frames_ = 0;
    std::vector<Kept> pictures_;
};

} // namespace

// Rows of pictures and of palettes both begin with the pointer, so this serves either table.
Bytes read_packed(const RomFile& rom, int row) {
    return VkaLz::decompress(rom.bytes(), rom_offset(rom.u32le(row)));
}

List read_colors(ByteView colors) {
    List numbers;
    numbers.reserve(colors.size() / 2);
    // Written as i + 1 < size because size - 1 would wrap around for an empty view. An odd last
    // byte is ignored.
    for (std::size_t i = 0; i + 1 < colors.size(); i += 2) {
        // The low byte comes first: FF 7F becomes 0x7FFF.
        numbers.push_back(colors[i] | colors[i + 1] << 8);
    }
    return numbers;
}

PixelBuffer picture_frame(ByteView unpacked, int frame) {
    return VkaTiles::decode(unpacked, PIC_TILES, PIC_TILES, std::int64_t{frame} * PIC_BYTES);
}

// The result is written only when the coroutine ends, on the first fault or after the last row. It
// is held by reference, like the ROM and the layout, so all of them must outlive the step.
LongStep check_pictures(const RomFile& rom, const LayoutProfile& layout, Result& result) {
    for (const Side* side : SIDES) {
        // Nothing in the coordinates is compared, only that the whole table lies within the ROM,
        // as add_picture_fields reads from it later.
        if (!rom.in_bounds(layout.*side->coords, PIC_TABLE_COUNT * COORDS_SIZE)) {
            result = Result::refusal(format_text("%s is outside the dump.", side->coords_key));
            co_return;
        }
    }
    // Rounds 0 and 1 check the front and back pictures, rounds 2 and 3 the normal and shiny
    // palettes. The remainder picks within each pair, so round 3 takes COLORS[1].
    for (int number = 0; number < 4; ++number) {
        const Side& side = *SIDES[number % 2];
        const Colors& colors = COLORS[number % 2];
        const bool has_pictures = number < 2;
        const Table table = has_pictures
                                ? Table{side.pics_key, layout.*side.pics, 6, 0, PIC_BYTES, true}
                                : Table{colors.key,       layout.*colors.place, 4,
                                        colors.first_tag, PALETTE_BYTES,        false};
        for (int index = 0; index < PIC_TABLE_COUNT; ++index) {
            // Palettes do not follow the frames of the pictures: only Nimbrel's row holds more
            // than one, a palette for each form.
            const int frames = has_pictures       ? frame_count(layout, side, index)
                               : index == NIMBREL ? WEATHER_FORMS
                                                  : 1;
            if (std::string fault = fault_of(rom, table, index, frames); !fault.empty()) {
                result = Result::refusal(std::move(fault));
                co_return;
            }
            // Each row has been unpacked in full by now, so the caller gets a chance to do other
            // work between rows.
            co_await std::suspend_always();
        }
    }
    result = Result::success("Pictures verified.");
}

// For callers that can wait: it runs the step above to its end at once.
Result check_pictures(const RomFile& rom, const LayoutProfile& layout) {
    Result result;
    check_pictures(rom, layout, result).finish();
    return result;
}

void add_picture_fields(const RomFile& rom, const LayoutProfile& layout, int species, Record& row) {
    Record palette, coordinates, frames, default_frames;
    for (const Colors& colors : COLORS) {
        // The row is found by species index. For Nimbrel the list holds the colours of all its
        // forms, one after the other.
        palette[colors.name] =
            read_colors(read_packed(rom, layout.*colors.place + species * PIC_ENTRY_SIZE));
    }
    for (const Side* side : SIDES) {
        const int at = layout.*side->coords + species * COORDS_SIZE;
        const int size = rom.u8(at);
        // One byte holds both measures in tiles, the width in the upper four bits: 0x68 is 6 tiles
        // wide and 8 high.
        coordinates[side->name] = Record{{"width", (size >> 4) * VkaTiles::TILE_SIDE},
                                         {"height", (size & 15) * VkaTiles::TILE_SIDE},
                                         {"y_offset", rom.u8(at + 1)}};
        const int count = frame_count(layout, *side, species);
        frames[side->name] = count;
        // Spiralor shows its second frame wherever it has two; all others start on frame 0.
        default_frames[side->name] = species == SPIRALOR && count == 2 ? 1 : 0;
    }
    row["palette"] = std::move(palette);
    row["front_tiles"] = List{PIC_TILES, PIC_TILES};
    row["pic_coordinates"] = std::move(coordinates);
    row["pic_frames"] = std::move(frames);
    row["pic_default_frames"] = std::move(default_frames);
}

LongStep import_pictures(ImportJob& job, const LayoutProfile& layout) {
    // import_species must have kept this list already. The reference is held across all pauses, so
    // the list has to stay in place until the step ends.
    const List& species = job.kept(RomCache::SPECIES);
    const int count = static_cast<int>(species.size());
    for (const Side* side : SIDES) {
        const int table = layout.*side->pics;
        PictureSet creatures(side->name, count);
        for (const Value& value : species) {
            const Record& row = as_record(value);
            // The index finds the row in the ROM and the number the cell in the atlas, so national
            // number 1 goes to cell 0.
            creatures.add(read_packed(job.rom, table + small_int_of(row, "index") * PIC_ENTRY_SIZE),
                          small_int_of(row, "number") - 1);
            co_await job.pause();
        }
        PictureSet letters(std::string("glyvane_") + side->name, GLYVANE_FORMS);
        for (int form = 0; form < GLYVANE_FORMS; ++form) {
            // The first form uses the species' own row and the others follow from GLYVANE_B: form
            // 1 is GLYVANE_B itself, form 2 the row after it.
            const int index = form == 0 ? GLYVANE_SPECIES : GLYVANE_B + form - 1;
            letters.add(read_packed(job.rom, table + index * PIC_ENTRY_SIZE), form);
            co_await job.pause();
        }
        job.progress(format_text("%s pictures", side->name).c_str(), count, count);
        // Writing waits until both sets are complete, because only then is their number of frames
        // known.
        for (PictureSet* pictures : {&creatures, &letters}) {
            for (int frame = 0; frame < pictures->frames(); ++frame) {
                pictures->write(job, frame);
                co_await job.pause();
            }
        }
    }
}

} // namespace tavrel::Gen3Import
