#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/render/page/creatures/stats_page.h"

namespace tavrel {

/// The second generation's screen of one creature's moves, where they are put in order or one is
/// chosen to be forgotten.
class Gen2MoveScreenPage {
public:
    /// Null where the cartridge lacks the pieces, as the first generation does.
    static std::unique_ptr<Gen2MoveScreenPage> from_data(const GameData& data, int frame_style);

    struct View {
        int species = 0, level = 1;
        int hp = 0, max_hp = 0;
        std::string nickname;
        bool previous = false, next = false; ///< other members can be reached
        std::vector<StatsPageMon::Move> moves;
        int cursor = 0;
        int held = -1; ///< the move that is being moved

        // Of the move under the cursor.
        std::string type, description;
        int power = 0;

        int icon = -1; ///< how the creature's icon looks; -1 before it is there
    };

    /// The look of the icon after so many frames.
    static int icon_after(int frames);

    Picture picture(const View& view) const;

    /// The same in shades, without the icon.
    PixelBuffer draw(const View& view) const;

private:
    Gen2MoveScreenPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                       std::unique_ptr<Gen2StatsScreenPage> stats, int frame_style)
        : data_(data),
          font_(std::move(font)),
          stats_(std::move(stats)),
          frame_style_(frame_style) {}

    void text(PixelBuffer& into, Point cell, std::string_view text) const;
    void draw_type_frame(PixelBuffer& page, bool labelled) const;

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    std::unique_ptr<Gen2StatsScreenPage> stats_;
    int frame_style_;
};

} // namespace tavrel
