#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"

namespace tavrel {

class GameData;
class Gen2TextBox;

/// What marts, PCs and other services lay over the map: menus, notes in frames, a message at the
/// bottom. The service says what is shown, this page how.
class Gen2WorldServicePage {
public:
    static constexpr Rect MESSAGE_BAND{0, 12, 20, 6}; ///< in cells

    /// Null without a usable font.
    static std::unique_ptr<Gen2WorldServicePage> from_data(const GameData& data, int frame_style);

    /// What text boxes are drawn in at the moment; fewer than four colours are black and white.
    Palette palette;

    struct Menu {
        Gen2MenuBox box;
        MenuContent content;
    };
    struct Note {
        struct Line {
            std::string text;
            Point cell; ///< within the note
        };
        Rect cells; ///< an empty one shows nothing
        std::vector<Line> lines;
    };

    /// Parts of the picture, from the bottom up. A menu whose box says so lies over the message.
    struct View {
        bool clear = false;       ///< nothing of the map is seen
        std::vector<Menu> behind; ///< menus that wait
        std::optional<Menu> menu;
        std::vector<Point> marks; ///< cells that show a ball
        std::string message;
        const Gen2TextBox* box = nullptr; ///< who speaks, in place of the message
        Rect band = MESSAGE_BAND;
        Note note = {};
    };
    std::vector<Layer> layers(const View& view) const;

    /// Words as a band shows them: as many lines as fit.
    Note message_note(std::string_view words, Rect band = MESSAGE_BAND) const;

    /// The list of a box on its way to the printer.
    Picture box_print(std::string_view status) const;
    Picture gen1_box_print(std::string_view status, std::string_view cancel) const;

private:
    Gen2WorldServicePage(std::shared_ptr<const Gen2MenuPage> menu, const TileStrip& balls);

    const Palette& ink() const { return palette.size() < 4 ? Gen2MenuPage::ink() : palette; }
    Layer note(const Note& note) const;
    Layer band(const View& view) const;

    std::shared_ptr<const Gen2MenuPage> menu_;
    SharedPicture ball_; ///< null without its sheet
};

} // namespace tavrel
