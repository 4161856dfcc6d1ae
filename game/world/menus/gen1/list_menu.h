#pragma once

#include <memory>
#include <string>

#include "game/core/signal.h"
#include "game/render/page/mart_page.h"
#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// The first generation's list of items, creatures or floors, with CANCEL at its end and words
/// below it. Three rows take the cursor; the fourth shows what comes.
class Gen1ListMenu : public MenuPart {
public:
    explicit Gen1ListMenu(MenuScreen& menu);

    bool press(Button button) override;
    void advance_frame() override { speech_.advance_frame(); }
    std::vector<Layer> layers(const MenuOver& over) const override;

protected:
    virtual int count() const = 0; ///< without CANCEL
    virtual ListRow row(int index) const = 0;
    virtual void choose(int index) = 0; ///< A; on CANCEL only while a row is being moved
    virtual void leave() = 0;           ///< B, and A on CANCEL
    virtual void select() {}
    virtual int held() const { return -1; } ///< the row that is being moved
    virtual bool clicks() const { return true; }

    void say(const std::string& text, bool at_once);
    void hide_rows_until_said() { rows_wait_ = true; }

    int cursor() const { return cursor_; }
    void go_to(int index);

private:
    Gen2TextBox speech_;
    Connection drawn_;
    int cursor_ = 0, scroll_ = 0;
    bool rows_wait_ = false;
    std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

} // namespace tavrel
