#pragma once

#include <memory>
#include <string>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/games/glyvane_pages.h"
#include "game/render/picture/kept_picture.h"

namespace tavrel {

struct Services;

/// The printer of the ruins: shows the letter forms one by one and prints the chosen one as a
/// stamp, which ends at the word that no printer is connected.
class GlyvanePrinterScreen : public HandheldScreen {
public:
    GlyvanePrinterScreen(const Services& services, const GameData& data,
                         std::shared_ptr<const Gen2GlyvanePrinterPage> page);

    Signal<> closed;
    Signal<> gave_up; ///< printing, whose music ends

    void advance_frame() override {}
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "ruins printer"; }

    int slot() const { return look_.slot; }
    bool printing() const { return look_.printing; }

private:
    struct Look {
        int slot = 0;
        bool printing = false;
        bool operator==(const Look&) const = default;
    };

    const Services& services_;
    const GameData& data_;
    const std::shared_ptr<const Gen2GlyvanePrinterPage> page_;
    const std::string status_;
    Look look_;
    KeptPicture<Look> picture_;
};

} // namespace tavrel
