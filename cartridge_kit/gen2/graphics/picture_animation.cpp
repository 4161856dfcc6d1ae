/*
 * Finds the tiles that differ between a still picture and the frames of its sketch, and turns them
 * into programs, masks and frames. add() comes first, once for each picture: it keeps the result
 * by name and returns the extra tiles. write() then places programs and pointer tables in one bank
 * and frames in two others. A frame starts with the number of its mask; the mask marks the places
 * that change, and the frame's other bytes give the new tile for each, in the same order. Every
 * name given to write() must have been added, since frames_of() looks it up with at().
 */
#include "cartridge_kit/gen2/graphics/picture_animation.h"

#include <algorithm>
#include <set>

#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

// A program is a row of pairs: a frame and how long it stays, or one of these.
constexpr std::uint8_t GO_BACK = 253, REPEAT = 254, END = 255;
constexpr std::uint8_t SHOWN = 8, REST = 6, GLANCE = 5;

constexpr std::size_t TILE_BYTES = 16;
// Frame pointers hold no bank, so the species number has to settle it: 53 up to 151, and 54 from
// 152 on. Letters and the egg are in 54 too.
constexpr int PROGRAM_BANK = 52, FRAME_BANK = 53, LATER_FRAME_BANK = 54;
constexpr std::size_t FIRST_LATER_SPECIES = 152;

std::vector<Bytes> tiles_of(const PixelBuffer& picture) {
    const Bytes all = VellTiles::encode_tiles(picture, VellTiles::TileOrder::COLUMNS);
    std::vector<Bytes> tiles;
    // The loop ends only when it meets the end exactly, so the length must be a multiple of 16.
    for (auto at = all.begin(); at != all.end(); at += TILE_BYTES) {
        tiles.emplace_back(at, at + TILE_BYTES);
    }
    return tiles;
}

/// Both frames and programs lie behind pointers of two bytes.
void add_pointers(Gen2Kit& kit, const std::string& table, const std::vector<std::string>& names,
                  const std::string& what) {
    KitBlock pointers;
    for (const std::string& name : names) {
        pointers.add_address("moves." + name + what);
    }
    kit.place("@pic_anim." + table, std::move(pointers), Place::in_bank(PROGRAM_BANK));
}

} // namespace

Bytes PictureAnimations::add(Gen2Kit& kit, const std::string& name, const Sketch& sketch,
                             const PixelBuffer& picture) {
    const std::vector<Bytes> still = tiles_of(picture);
    // The still tiles come first, so an index below still.size() means a tile of the picture
    // itself, and a higher one an extra tile.
    std::vector<Bytes> known = still;
    Animation animation;
    for (const Sketch::Frame& frame : sketch.frames) {
        // Drawn at the picture's own width, so that a place means the same spot in both.
        const std::vector<Bytes> moved = tiles_of(sketch.front(picture.width, frame));
        // One bit for each place, rounded up to bytes: 25 tiles take 4.
        Bytes mask((still.size() + 7) / 8),
            tiles{static_cast<std::uint8_t>(animation.frames.size())};
        for (std::size_t place = 0; place < still.size(); ++place) {
            if (moved[place] == still[place]) {
                continue;
            }
            const auto same = std::ranges::find(known, moved[place]);
            // For a new tile this is known.size(), the index it is about to get. It must be worked
            // out before push_back, which can invalidate the iterator.
            tiles.push_back(static_cast<std::uint8_t>(same - known.begin()));
            if (same == known.end()) {
                known.push_back(moved[place]);
            }
            // Place 10 sets bit 2 of byte 1.
            mask[place / 8] |= static_cast<std::uint8_t>(1 << place % 8);
        }
        animation.bitmasks.insert(animation.bitmasks.end(), mask.begin(), mask.end());
        animation.frames.push_back(std::move(tiles));
    }
    const auto last = static_cast<std::uint8_t>(animation.frames.size());
    // The complaint does not end the function: the animation is still stored, so later lookups by
    // name succeed.
    if (last == 0 || known.size() > 2 * still.size()) {
        kit.complain(name + (last == 0 ? " does not move." : " moves too much at once."));
    }

    animation.script = {REPEAT, 2};
    // Frame 0 is the still picture, and the stored frames count from 1. The last is left to the
    // idle program unless it is the only one: three frames give 1, 0, 2, 0, and one gives 1, 0.
    for (std::uint8_t frame = 1; frame < std::max<int>(last, 2); ++frame) {
        animation.script.insert(animation.script.end(), {frame, SHOWN, 0, REST});
    }
    // Counting from 0, pair 0 is REPEAT and pair 1 the first frame shown.
    animation.script.insert(animation.script.end(), {GO_BACK, 1, END, 0});
    animation.idle_script = {last, GLANCE, 0, REST, last, GLANCE, END, 0};
    animations_[name] = std::move(animation);

    Bytes more;
    for (std::size_t tile = still.size(); tile < known.size(); ++tile) {
        more.insert(more.end(), known[tile].begin(), known[tile].end());
    }
    return more;
}

/// The frames of these creatures, each behind a table of its own.
KitBlock PictureAnimations::frames_of(const std::vector<std::string>& names,
                                      const std::string& bank) const {
    KitBlock block;
    // The set drops repeated names, such as the filler's, so that each label is marked once.
    for (const std::string& name : std::set(names.begin(), names.end())) {
        const std::string label = "moves." + name + bank;
        block.mark(label);
        const std::vector<Bytes>& frames = animations_.at(name).frames;
        for (std::size_t i = 0; i < frames.size(); ++i) {
            // Frames differ in length, so the table in front points to labels that are marked
            // further down.
            block.add_near(label + "." + std::to_string(i));
        }
        for (std::size_t i = 0; i < frames.size(); ++i) {
            block.mark(label + "." + std::to_string(i));
            block.add(frames[i]);
        }
    }
    return block;
}

void PictureAnimations::write(Gen2Kit& kit, const std::vector<std::string>& species,
                              const std::vector<std::string>& letters,
                              const std::string& egg) const {
    KitBlock programs;
    for (const auto& [name, animation] : animations_) {
        const auto add = [&, &name = name](const char* what, const char* place,
                                           const Bytes& bytes) {
            programs.mark("moves." + name + what);
            // The egg is not among the numbered species, so its programs carry fixed labels as
            // well as their own.
            if (name == egg) {
                programs.mark(place);
            }
            programs.add(bytes);
        };
        add(".script", "@pic_anim.egg_script", animation.script);
        add(".idle", "@pic_anim.egg_idle_script", animation.idle_script);
        add(".masks", "@pic_anim.egg_bitmasks", animation.bitmasks);
    }
    kit.place("moves.programs", std::move(programs), Place::in_bank(PROGRAM_BANK));
    add_pointers(kit, "scripts", species, ".script");
    add_pointers(kit, "idle_scripts", species, ".idle");
    add_pointers(kit, "bitmask_pointers", species, ".masks");
    add_pointers(kit, "glyvane_scripts", letters, ".script");
    add_pointers(kit, "glyvane_idle_scripts", letters, ".idle");
    add_pointers(kit, "glyvane_bitmask_pointers", letters, ".masks");
    add_pointers(kit, "glyvane_frame_pointers", letters, ".later");

    // Index 151 is species 152, so the list must hold at least 151 names.
    const auto later = species.begin() + FIRST_LATER_SPECIES - 1;
    const std::vector<std::string> early(species.begin(), later);
    std::vector<std::string> others(later, species.end());
    KitBlock pointers;
    for (std::size_t i = 0; i < species.size(); ++i) {
        // The filler can occur on both sides of the border and then has frames in both banks; the
        // suffix tells the two apart.
        pointers.add_address("moves." + species[i] + (i < early.size() ? ".early" : ".later"));
    }
    kit.place("@pic_anim.frame_pointers", std::move(pointers), Place::in_bank(PROGRAM_BANK));
    others.insert(others.end(), letters.begin(), letters.end());
    kit.place("moves.early", frames_of(early, ".early"), Place::in_bank(FRAME_BANK));
    kit.place("moves.later", frames_of(others, ".later"), Place::in_bank(LATER_FRAME_BANK));
    // With a single name the block starts with the egg's own table, so its label leads straight
    // there.
    kit.place("@pic_anim.egg_frames", frames_of({egg}, ".egg"), Place::in_bank(LATER_FRAME_BANK));
}

} // namespace tavrel
