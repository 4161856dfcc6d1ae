#pragma once

#include <functional>
#include <map>

#include "game/core/record.h"
#include "game/data/records/gen3_sprites.h"

namespace tavrel {

/// Makes the typed rows of what the third generation's field draws its sprites from. The importer
/// stores tables that several rows share once, under their places in the cartridge.
class Gen3SpriteRows {
public:
    /// The bytes of a picture or of a palette by its place in the cartridge.
    using BytesAt = std::function<ByteView(int offset)>;

    /// Both records and functions have to outlive this.
    Gen3SpriteRows(const Record& scripts, BytesAt image, BytesAt palette)
        : scripts_(scripts), image_(std::move(image)), palette_(std::move(palette)) {}

    std::vector<Gen3ObjectGraphics> objects(std::string_view table) const;
    std::vector<Gen3EffectGraphics> shadows() const;

    /// All templates, by the effects that show them.
    std::map<int, Gen3EffectGraphics> effects() const;

    Gen3ObjectPalettes object_palettes() const;
    std::vector<Gen3Berry> berries() const;
    std::vector<Gen3MovementType> movement_types() const;

private:
    std::vector<ByteView> images_at(int table) const;
    std::vector<Gen3FrameSequence> anims_of(const List& sequences) const;
    Gen3ObjectGraphics object_of(const Record& row) const;
    Gen3EffectGraphics effect_of(const Record& row) const;

    const Record& scripts_;
    BytesAt image_, palette_;
};

} // namespace tavrel
