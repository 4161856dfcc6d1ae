#pragma once

#include <span>

#include "game/render/page/services/start_menu_page.h"

namespace tavrel {

class GameData;
class Gen2Options;

/// The cartridge's own OPTION menu: a cursor over its rows, and what left and right do there. It
/// changes the settings in place; whoever shows it has them saved.
class Gen2WorldOptionsMenu {
public:
    /// Each generation has its rows, and the first one's third edition again others.
    enum class Layout { QUENLOE, GEN1, OSTRIN };
    static Layout layout_for(const GameData& data);

    Gen2WorldOptionsMenu(Gen2Options& options, Layout layout);

    Layout layout() const { return layout_; }
    int cursor() const { return cursor_; }
    bool on_cancel() const;

    void move(int delta); ///< a row up or down; both ends wrap

    /// A step to the left or right; false if the setting stays as it is.
    bool adjust(int delta);

    Layer layer(const Gen2StartMenuPage& page) const;

private:
    struct Row;
    static std::span<const Row> rows_of(Layout layout);

    Gen2Options& options_;
    Layout layout_;
    std::span<const Row> rows_;
    int cursor_ = 0;
};

} // namespace tavrel
