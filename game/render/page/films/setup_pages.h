#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/render/menu/menu_page.h"

namespace tavrel {

class GameData;

/// The question that opens a new game of the third second-generation edition: boy or girl.
class Gen2GenderPage {
public:
    static const std::vector<std::string>& options();
    static Gen2MenuBox menu_box();

    /// Null without a usable font.
    static std::unique_ptr<Gen2GenderPage> from_data(const GameData& data, int frame_style);

    PixelBuffer draw(std::string_view question, int cursor) const;
    const Palette& colors() const { return colors_; }

private:
    Gen2GenderPage(const GameData& data, std::shared_ptr<const Gen2MenuPage> menu);

    std::shared_ptr<const Gen2MenuPage> menu_;
    Palette colors_;
    std::uint8_t paper_ = 0; ///< the shade behind everything
};

/// The dials on which hour, minute and day of the week are set. Its boxes lie over whatever the
/// owner shows.
class Gen2ClockPage {
public:
    enum class Dial { NONE, HOUR, MINUTES, DAY };

    /// Null without a usable font.
    static std::unique_ptr<Gen2ClockPage> from_data(const GameData& data, int frame_style);

    struct View {
        Dial dial = Dial::NONE;
        std::string value{};
        std::string prompt{}; ///< in a text box of its own
        int confirm = -1;     ///< the cursor on YES or NO

        bool operator==(const View&) const = default;
    };
    std::vector<Layer> layers(const View& view, const Palette& colors = {}) const;

private:
    explicit Gen2ClockPage(std::shared_ptr<const Gen2MenuPage> menu) : menu_(std::move(menu)) {}

    Layer dial(const View& view, const Palette& colors) const;

    std::shared_ptr<const Gen2MenuPage> menu_;
};

} // namespace tavrel
