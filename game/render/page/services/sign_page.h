#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "game/core/record.h"
#include "game/render/page/cells/page_panel.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;
struct PictureRef;

/// The strip along the lower edge of the screen: it names the place that the player has come to, or
/// tells what a mod has to say. Its colours are those of the map's texts.
class Gen2SignPage {
public:
    static constexpr int ROWS = 4, NOTICE_CELLS = 15;
    static constexpr Point ICON{8, 8}; ///< pixels in the strip at which a notice shows its icon

    /// Null without a usable font.
    static std::unique_ptr<Gen2SignPage> from_data(const GameData& data, int frame_style);

    /// Nothing in the editions that name no places.
    std::optional<PagePanel> place(std::string_view name) const;

    PagePanel notice(std::string_view title, std::string_view line) const;

private:
    Gen2SignPage(std::shared_ptr<const Gen2Font> font, int frame_style, TileStrip sheet)
        : font_(std::move(font)), frame_style_(frame_style), sheet_(sheet) {}

    PagePanel strip() const;

    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip sheet_;
};

/// The picture of 16 x 16 pixels beside a notice or a row of a mod's page.
struct NoticeIcon {
    enum class Kind { BADGE, SPECIES, SPRITE, SHADES };
    Kind kind = Kind::BADGE;
    int number = 0; ///< badges of the first region count from 8
    Bytes shades;

    /// Under the first of "badge", "species", "sprite" and "tile" that there is. Nothing for a
    /// record without them, or with a tile that is none.
    static std::optional<NoticeIcon> from_record(const Record& told);

    /// Nothing where the cartridge has no such picture.
    std::optional<Picture> picture(const GameData& data, int time_of_day,
                                   const Palette& text_colors) const;
};

/// The framed box in which an event shows a creature or a thing over the map.
std::optional<PagePanel> picture_box(const GameData& data, const PictureRef& picture,
                                     int frame_style);

} // namespace tavrel
