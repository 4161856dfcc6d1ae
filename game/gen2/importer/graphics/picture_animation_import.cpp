/*
 * Decodes the picture animations of all species, of the letter forms and of the egg into one
 * section of the cache. AnimationReader follows the addresses to two scripts, a table of bitmasks
 * and a table of frames, and derives from the scripts how many frames there are. The heights of
 * the pictures come from the species section, so that section has to be kept before this import
 * runs. One animation that does not read makes the whole import fail, while addresses outside the
 * banked window are only counted and reported.
 */
#include <bit>

#include "game/core/text.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/format_rules.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// Reads how pictures move: programs, and the tiles that their frames replace.
class AnimationReader {
public:
    // Only references are held, so the dump and the layout have to outlive the reader.
    AnimationReader(const RomFile& rom, const LayoutProfile::PicAnim& layout)
        : rom_(rom), layout_(layout) {}

    /// Where one animation lies: in the dump, or behind entries of tables of addresses. Each place
    /// is read when its turn comes, so that a failure is told with the right one.
    struct Parts {
        const LayoutNumber &scripts, &idle_scripts, &bitmasks, &frames;
        const LayoutNumber& frame_bank;
        int entry = NO_TABLE;
    };
    static constexpr int NO_TABLE = -1;

    /// Empty if any of it does not read to its end.
    Record read(const Parts& parts, int height) const {
        // The height decides how many bytes one bitmask takes, and without that size no frame can
        // be read.
        const int mask_bytes = pic_anim_bitmask_bytes(height);
        const ByteView script = script_at(place(parts, parts.scripts, layout_.script_bank));
        if (mask_bytes == 0 || script.empty()) {
            return {};
        }
        const ByteView idle = script_at(place(parts, parts.idle_scripts, layout_.script_bank));
        if (idle.empty()) {
            return {};
        }
        // Nothing in the dump is read as a frame count, so the highest frame number in either
        // script stands for it. If one script goes up to 3 and the other up to 2, three pointers
        // are read. Frame 0 needs none.
        const int count = std::max(last_frame(script), last_frame(idle));
        const int bitmasks = place(parts, parts.bitmasks, layout_.bitmask_bank);
        const int pointers = place(parts, parts.frames, parts.frame_bank);
        if (!rom_.in_bounds(pointers, count * 2)) {
            return {};
        }
        List frames;
        for (int i = 0; i < count; ++i) {
            // A frame starts with the number of its bitmask, and the tiles follow. Number 3 with
            // masks of five bytes means the mask fifteen bytes behind the first.
            const int frame = RomFile::linear(parts.frame_bank, rom_.u16le(pointers + i * 2));
            const ByteView mask =
                rom_.view(std::int64_t{bitmasks} + rom_.u8(frame) * mask_bytes, mask_bytes);
            int tiles = 0;
            for (const std::uint8_t byte : mask) {
                // Each set bit stands for one tile that the frame replaces, so the bits give the
                // length of the tile list. A mask of $03 and $10 has three bits, and the frame
                // then takes four bytes with its leading number.
                tiles += std::popcount(byte);
            }
            if (mask.empty() || !rom_.in_bounds(frame, tiles + 1)) {
                return {};
            }
            // The mask itself is stored in front of the tiles, in place of its number, so a frame
            // can be used without the table of bitmasks.
            List bytes = number_list(mask);
            for (int tile = 0; tile < tiles; ++tile) {
                bytes.push_back(rom_.u8(frame + 1 + tile));
            }
            frames.push_back(Record{{"bytes", std::move(bytes)}});
        }
        return {{"height", height},
                {"script", Record{{"bytes", number_list(script)}}},
                {"idle", Record{{"bytes", number_list(idle)}}},
                {"frames", std::move(frames)}};
    }

    /// Addresses so far that lie in no bank.
    int strays() const { return strays_; }

private:
    // A script is a row of pairs. The first command that names no frame begins the others.
    static constexpr int FIRST_COMMAND = 253, END = 255, MAX_PAIRS = 256;

    // Without an entry the number is already an offset in the dump. Otherwise it is the start of a
    // table of two-byte addresses, and entry 4 is read eight bytes into it.
    int place(const Parts& parts, int table, int bank) const {
        if (parts.entry == NO_TABLE) {
            return table;
        }
        const int entry = table + parts.entry * 2;
        if (!rom_.in_bounds(entry, 2)) {
            return ABSENT;
        }
        const int address = rom_.u16le(entry);
        // A stray address is counted but still followed, so whether the animation reads is decided
        // by what lies there. The counter is mutable because reading is const.
        strays_ += RomFile::is_banked(address) ? 0 : 1;
        return RomFile::linear(bank, address);
    }

    ByteView script_at(int offset) const {
        for (int pair = 0; pair < MAX_PAIRS && rom_.in_bounds(offset + pair * 2, 2); ++pair) {
            if (rom_.u8(offset + pair * 2) == END) {
                // The closing pair is part of the view, so a script that ends at once still has
                // two bytes. An empty view therefore means that no end was found within the limit
                // or the dump.
                return rom_.view(offset, (pair + 1) * 2);
            }
        }
        return {};
    }

    static int last_frame(ByteView script) {
        int last = 0;
        // Only the first byte of a pair can name a frame, hence the steps of two. Values from
        // FIRST_COMMAND on are commands and must not raise the count.
        for (std::size_t i = 0; i < script.size(); i += 2) {
            last = script[i] < FIRST_COMMAND ? std::max<int>(last, script[i]) : last;
        }
        return last;
    }

    const RomFile& rom_;
    const LayoutProfile::PicAnim& layout_;
    mutable int strays_ = 0;
};

/// Every animation of the dump, or nothing if one of them does not read.
Record read_animations(Gen2Job& job) {
    const LayoutProfile::PicAnim& layout = job.layout.pic_anim;
    const AnimationReader reader(job.rom, layout);
    // One slot more than there are species lets the number serve as the index. Slot 0 stays
    // unused, and a species without a row keeps height 0.
    std::vector<int> heights(SPECIES_COUNT + 1);
    for (const Value& species : job.kept(RomCache::SPECIES)) {
        const int number = small_int_of(as_record(species), "number");
        if (fits(number, 1, heights.size())) {
            const List& tiles = list_of(as_record(species), "front_tiles");
            // The second element of the front picture's size is taken as the height.
            heights[static_cast<std::size_t>(number)] = as_small_int(value_at(tiles, 1));
        }
    }

    Record all;
    for (int number = 1; number <= SPECIES_COUNT; ++number) {
        // Species count from 1 but table entries from 0. The bank of the frames changes at
        // QUESSALY_SPECIES, while the other tables use the same banks throughout.
        const Record animation = reader.read(
            {layout.scripts, layout.idle_scripts, layout.bitmask_pointers, layout.frame_pointers,
             number < QUESSALY_SPECIES ? layout.durnholt_frame_bank : layout.quessaly_frame_bank,
             number - 1},
            heights[static_cast<std::size_t>(number)]);
        if (animation.empty()) {
            return {};
        }
        all[std::to_string(number)] = animation;
    }
    List letters;
    // The forms have tables of their own, but they all share the height of the one species.
    for (int form = 0; form < GLYVANE_FORMS; ++form) {
        letters.push_back(reader.read(
            {layout.glyvane_scripts, layout.glyvane_idle_scripts, layout.glyvane_bitmask_pointers,
             layout.glyvane_frame_pointers, layout.glyvane_frame_bank, form},
            heights[GLYVANE_SPECIES]));
        if (as_record(letters.back()).empty()) {
            return {};
        }
    }
    // The egg leaves out the entry, so its four places are offsets in the dump and not tables.
    Record egg = reader.read({layout.egg_script, layout.egg_idle_script, layout.egg_bitmasks,
                              layout.egg_frames, layout.quessaly_frame_bank},
                             EGG_PIC_TILES);
    if (egg.empty()) {
        return {};
    }
    // This is reached only if everything was read, so the warning never comes together with the
    // failure.
    if (reader.strays() > 0) {
        job.wonder(
            format_text("%d addresses of picture animations lie in no bank", reader.strays()));
    }
    return {{"species", std::move(all)}, {"glyvane", std::move(letters)}, {"egg", std::move(egg)}};
}

} // namespace

void import_pic_anims(Gen2Job& job) {
    // An edition without picture animations is no failure; its section is simply not kept.
    if (!has_pic_anim(job.layout)) {
        return;
    }
    Record animations = read_animations(job);
    if (animations.empty()) {
        job.fail("Could not decode pic animations.");
        return;
    }
    job.keep(RomCache::PIC_ANIMS, std::move(animations));
}

} // namespace tavrel::Gen2Import
