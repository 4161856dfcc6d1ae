#pragma once

#include <array>
#include <map>
#include <utility>
#include <vector>

#include "game/gen3/importer/world/byte_runs.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/gen3/world/sprite_program.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen3Import {

/// The tables from which sprites are drawn and moved. Objects and effects share them, so each is
/// read once and kept under its offset in the dump.
///
/// What is broken ends a table without a word; a table without any entry is empty, and whoever
/// needs it refuses. So is every table once all together have grown longer than on any cartridge.
class SpriteTables {
public:
    using FrameSequences = std::vector<Gen3FrameSequence>;
    using AffineSequences = std::vector<Gen3AffineSequence>;

    /// A frame's image: its place in the dump and its length.
    using Image = std::pair<int, int>;

    SpriteTables(const RomFile& rom, const Gen3Layout::LayoutProfile& layout)
        : rom_(rom), layout_(layout) {}

    /// The sequences of an animation table: as many as there are, or as are asked for.
    static constexpr int ALL = -1;
    FrameSequences read_anims(int offset, int count = ALL);

    /// The same, kept for the cache.
    const FrameSequences& anims(int offset);
    const AffineSequences& affine_anims(int offset);

    /// A table of images up to the highest that is asked for. One that was read for somebody who
    /// needed fewer is read on.
    const std::vector<Image>& images(int offset, int highest);

    /// Keeps an object's six lists of parts; false if they are broken.
    bool keep_subsprites(int offset);

    /// The commands of an animation table at which feet come down.
    void set_steps(int anims, const std::array<int, 4>& positions) { steps_[anims] = positions; }
    int tables_with_steps() const { return static_cast<int>(steps_.size()); }

    /// The highest image that any of the sequences shows; -1 for none.
    static int highest_image(const FrameSequences& sequences);

    /// All animation tables that are kept so far, by offset.
    const std::map<int, FrameSequences>& all_anims() const { return anims_; }

    /// "sprite_anims", "sprite_images", "subsprite_tables", "affine_anims" and "step_anims", as the
    /// cache keeps them.
    void store(Record& members) const;

    const ByteRuns& image_bytes() const { return image_bytes_; }

private:
    const RomFile& rom_;
    const Gen3Layout::LayoutProfile& layout_;

    std::int64_t commands_left_ = 4'000'000; ///< of animations; each table runs on into the next
    std::map<int, FrameSequences> anims_;
    std::map<int, AffineSequences> affine_anims_;
    std::map<int, std::vector<Image>> images_;
    std::map<int, List> subsprites_;
    std::map<int, std::array<int, 4>> steps_;
    ByteRuns image_bytes_;
};

/// Sequences as rows of the cache hold them.
List to_list(const SpriteTables::FrameSequences& sequences);

} // namespace tavrel::Gen3Import
