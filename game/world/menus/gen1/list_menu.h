#pragma once

#include <memory>
#include <string>

#include "game/render/menu/scrolling_menu.h"
#include "game/render/page/services/mart_page.h"
#include "game/world/menus/speaking_part.h"

namespace tavrel {

/// The first generation's list of items, creatures or floors, with CANCEL at its end and words
/// below it. Three rows take the cursor; the fourth shows what comes.
class Gen1ListMenu : public SpeakingPart {
public:
    explicit Gen1ListMenu(MenuScreen& menu);

    std::vector<Layer> layers(const MenuOver& over) const override;

protected:
    virtual int count() const = 0; ///< without CANCEL
    virtual ListRow row(int index) const = 0;
    virtual void choose(int index) = 0; ///< A; on CANCEL only while a row is being moved
    virtual void leave() = 0;           ///< B, and A on CANCEL
    virtual void select() {}
    virtual int held() const { return -1; }         ///< the row that is being moved
    virtual bool is_filled() const { return true; } ///< its rows are seen
    virtual bool clicks() const { return true; }

    int cursor() const { return cursor_; }
    void go_to(int index);

    ListPosition position() const { return {cursor_, scroll_}; }
    void return_to(ListPosition position);

private:
    bool act(Button button) override;

    int cursor_ = 0, scroll_ = 0;
    std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

} // namespace tavrel
