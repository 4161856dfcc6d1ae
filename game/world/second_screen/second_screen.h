#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/core/ports/windows.h"
#include "game/core/services.h"
#include "game/render/frame_clock.h"
#include "game/render/host/handheld_screen.h"
#include "game/world/second_screen/second_tabs.h"
#include "services/second_display.h"

namespace tavrel {

struct Overworld;

/// A second display beside the game: one of the pages that START would open, and tabs below it to
/// choose another. It only shows: a page takes no button, makes no sound and changes nothing.
/// While no game runs it shows the panel that it is given.
class SecondScreen : public SecondDisplay {
public:
    static constexpr Size CANVAS{206, 180}, WINDOW{824, 720};
    static constexpr int PAGE_WIDTH = 160, PAGE_HEIGHT = 144;

    /// The services are used from the first world on. `idle_panel` paints a picture of WINDOW's
    /// size whenever a game has ended, and before the first.
    SecondScreen(const Services& services, std::unique_ptr<PictureWindow> window,
                 std::function<Picture()> idle_panel = {});
    ~SecondScreen() override;

    void set_world(const GameData* data, Gen2WorldAPI* world, Gen2SaveData* save) override;
    void refresh(double seconds) override;

    bool idle() const { return tabs_.empty(); }
    const std::vector<SecondTab>& tabs() const { return tabs_; }
    std::optional<SecondTab::Page> selected() const { return selected_; }

    /// Chooses the tab that lies there; false if that changes nothing.
    bool touch(PointF at);
    ScreenFrame frame();

private:
    struct Quiet;

    /// What decides which tabs there are and how they look.
    struct Gate {
        int party = 0, lead = 0, frame_style = 0;
        bool egg = false, velldex = false, vellgear = false, town_map = false;
        bool operator==(const Gate&) const = default;
    };
    Gate gate() const;

    /// What the open page shows and does not watch by itself.
    std::vector<int> facts() const;

    void list_tabs();
    void select(SecondTab::Page page);
    void open_selected();
    std::unique_ptr<HandheldScreen> open_page(SecondTab::Page page) const;
    std::unique_ptr<HandheldScreen> open_pack() const;
    int tab_left(int tab) const;
    void draw_strip();

    const Services& services_;
    std::unique_ptr<PictureWindow> window_;
    std::function<Picture()> idle_panel_;
    SharedPicture panel_; ///< while it shows
    std::unique_ptr<Quiet> quiet_;
    Overworld* world_ = nullptr;
    Gen2SaveData* save_ = nullptr;

    Gate seen_;
    std::vector<SecondTab> tabs_;
    std::optional<SecondTab::Page> selected_;
    std::unique_ptr<HandheldScreen> page_;
    std::vector<int> facts_; ///< with which it was opened
    std::vector<Layer> strip_;
    FrameClock clock_; ///< of what moves on the page
};

} // namespace tavrel
