#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/core/picture.h"
#include "game/data/graphics/picture_data.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// What the printer has to say, over whatever is to be printed.
void draw_printer_status(const Gen2Font& font, int frame_style, PixelBuffer& page,
                         std::string_view status);

/// A member of the party as the photo studio prints it, behind the printer's word.
struct PartyPhoto {
    int dex_number = 0, level = 0, max_hp = 0;
    int gender_code = 0; ///< the sign's, or 0
    std::string nickname;
    PictureRef picture;
    bool mirrored = true; ///< all but letters are
    Palette colors;
};
Picture party_photo(const GameData& data, const PartyPhoto& photo, int frame_style,
                    std::string_view printer_status);

/// The second generation's diploma: the certificate, and a page with the time played.
class Gen2DiplomaPage {
public:
    /// Null where the cartridge lacks its pieces.
    static std::unique_ptr<Gen2DiplomaPage> from_data(const GameData& data, int frame_style);

    Picture certificate(std::string_view player, std::string_view printer_status = {}) const;
    Picture time_played(int hours, int minutes) const;

private:
    Gen2DiplomaPage(const GameData& data, std::shared_ptr<const Gen2Font> font, int frame_style);

    PixelBuffer background(int page) const;
    void text(PixelBuffer& page, Point cell, std::string_view text) const;

    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip tiles_;
    Bytes maps_[2];
    Palette colors_;
    std::string makers_;
};

} // namespace tavrel
