#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;
class Gen2TextBox;

/// The mystery gift of the second generation: a framed panel under the title's picture.
class Gen2GiftPage {
public:
    /// Null where the edition has no mystery gift.
    static std::unique_ptr<Gen2GiftPage> from_data(const GameData& data);

    Picture prompt() const; ///< what to press
    Picture message(const Gen2TextBox& box) const;
    Picture message(std::string_view text, int frame_style) const;

    CellMap cells() const;
    PixelBuffer slots() const; ///< the palette of each cell

private:
    struct Layout;

    Gen2GiftPage(const GameData& data, std::shared_ptr<const Gen2Font> font);

    PixelBuffer background() const;
    Picture coloured(const PixelBuffer& page) const;

    std::shared_ptr<const Gen2Font> font_;
    Palette palette_; ///< one of four colours, or two
    std::string prompt_;
    TileStrip tiles_;
    const Layout* layout_;
};

} // namespace tavrel
