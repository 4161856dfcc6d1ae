#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/core/screen_frame.h"
#include "game/render/menu/menu_page.h"

namespace tavrel {

class GameData;

/// The notice with which the second generation starts; nothing for a cartridge without one.
std::optional<Picture> copyright_picture(const GameData& data);

/// Whether the player is a boy or a girl.
class Gen2GenderScreenPage {
public:
    /// Null without a font.
    static std::unique_ptr<Gen2GenderScreenPage> from_data(const GameData& data, int frame_style);

    static const std::vector<std::string>& options(); ///< "Boy", "Girl"
    static Gen2MenuBox menu_box();

    /// In shades; the screen colours it with gender_screen_palette() as it fades.
    PixelBuffer draw(std::string_view question, int cursor) const;

private:
    Gen2GenderScreenPage(std::shared_ptr<const Gen2MenuPage> menu, std::uint8_t ground)
        : menu_(std::move(menu)), ground_(ground) {}

    std::shared_ptr<const Gen2MenuPage> menu_;
    std::uint8_t ground_;
};

/// The dials that set the clock.
class Gen2ClockSetPage {
public:
    enum class Dial { NONE, HOUR, MINUTES, DAY };

    /// Null without a font.
    static std::unique_ptr<Gen2ClockSetPage> from_data(const GameData& data, int frame_style);

    struct View {
        Dial dial = Dial::NONE;
        std::string value;
        std::string prompt; ///< empty: no box below
        int confirm = -1;   ///< 0 YES, 1 NO, -1: nothing is asked
    };

    /// The boxes alone, from the bottom up, for a screen of their own or over the map.
    std::vector<Layer> layers(const View& view, const Palette& palette = {}) const;

private:
    explicit Gen2ClockSetPage(std::shared_ptr<const Gen2MenuPage> menu) : menu_(std::move(menu)) {}

    std::shared_ptr<const Gen2MenuPage> menu_;
};

} // namespace tavrel
