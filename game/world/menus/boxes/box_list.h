#pragma once

#include <memory>
#include <string>

#include "game/render/page/services/service_page.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// All boxes by their names: which is the current one, and what they are called.
class BoxList : public MenuPart {
public:
    explicit BoxList(MenuScreen& menu);

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return true; }
    void uncovered() override { cursor_ = scroll_ = 0; } ///< it always begins with the first box
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    static constexpr int WINDOW = 4;

    void move(int by);
    void open_submenu();
    void ask_name(int box);
    void print();
    void make_current(int box);

    bool empty_ = false;                         ///< there was nothing to print
    int cursor_ = 0, scroll_ = 0;                ///< the cursor counts from the first box
    std::unique_ptr<Gen2WorldServicePage> page_; ///< null without a font
};

} // namespace tavrel
