/*
 * Shows a mod's page as a scrolling list without a cursor. Title and rows are taken from the mod
 * once, when the page is opened, and kept by value, so what the mod changes later appears only on
 * the next opening. Presses move the first row in sight, and drawing starts from there.
 */
#include "game/world/menus/start/mod_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/input/vell_button.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/services/sign_page.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {
namespace {

class ModPage : public MenuPart {
public:
    ModPage(MenuScreen& menu, std::string title, std::vector<ModMenus::PageRow> rows)
        : MenuPart(menu),
          title_(std::move(title)),
          rows_(std::move(rows)),
          page_(Gen2MenuPage::from_data(menu.data(), menu.frame_style())) {}

    bool press(Button button) override {
        if (button == Button::B || button == Button::START) {
            menu().leave();
            return true;
        }
        const Point way = VellButton::vector(button);
        const int before = first_;
        // Up and down scroll by one row, left and right by a whole view. The upper limit keeps the
        // last view full: with 20 rows it is 12, so a page forward from 8 gives 16 and is cut to
        // 12. With 8 rows or fewer it is 0 and nothing scrolls.
        first_ = std::clamp(first_ + way.y + way.x * VISIBLE_ROWS, 0,
                            std::max(count() - VISIBLE_ROWS, 0));
        // False at either end, and for buttons without a direction.
        return first_ != before;
    }
    bool repeats(Button /*direction*/) const override { return true; }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        // Without a page nothing is drawn, but `press` still works, so B and START can leave.
        if (!page_) {
            return {};
        }
        constexpr int LABEL_COLUMN = 4, LABEL_CELLS = 15;
        Gen2MenuBox box =
            Gen2MenuBox::from_coords(0, 0, 19, 17, Gen2MenuBox::STATICMENU_PLACE_TITLE);
        if (count() > VISIBLE_ROWS) {
            box.show_scroll(first_, count() - 1, VISIBLE_ROWS);
        }
        MenuContent content{.title = title_, .title_indent = 1};
        std::vector<Layer> icons;
        // The smaller number guards the index below when there are fewer rows than places: 3 rows
        // fill 3 places.
        for (int place = 0; place < std::min(VISIBLE_ROWS, count() - first_); ++place) {
            const ModMenus::PageRow& row = rows_[static_cast<std::size_t>(first_ + place)];
            const int y = 1 + 2 * place;
            content.extras.push_back(
                {row.locked ? "?" : row.label, {LABEL_COLUMN, y}, LABEL_CELLS});
            // A locked row gives away neither its detail nor its icon.
            if (!row.locked) {
                content.extras.push_back({row.detail, {LABEL_COLUMN, y + 1}, LABEL_CELLS});
                add_icon(icons, row.icon, y);
            }
        }
        std::vector<Layer> layers{page_->layer(box, content, menu().palette())};
        std::ranges::move(icons, std::back_inserter(layers));
        return layers;
    }

private:
    static constexpr int VISIBLE_ROWS = 8;

    int count() const { return static_cast<int>(rows_.size()); }

    void add_icon(std::vector<Layer>& icons, const Record& told, int row) const {
        const auto icon = NoticeIcon::from_record(told);
        const Palette& colors = menu().palette(); // of the page's texts
        // Either step may come to nothing: the record may hold no icon, or the icon no picture.
        // The row then stands without one. An empty palette is replaced by the page's ink.
        const auto picture = icon ? icon->picture(menu().data(), menu().world().object_time_of_day,
                                                  colors.empty() ? Gen2MenuPage::ink() : colors)
                                  : std::nullopt;
        if (picture) {
            icons.push_back({share(*picture), double{TILE}, static_cast<double>(row * TILE)});
        }
    }

    std::string title_;
    std::vector<ModMenus::PageRow> rows_;
    int first_ = 0;                            ///< row in sight
    std::shared_ptr<const Gen2MenuPage> page_; ///< null without a font
};

} // namespace

std::unique_ptr<MenuScreen> open_mod_page(const MenuWorld& game, const std::string& id) {
    ModMenus& mods = game.services.mods.menus();
    const auto page = mods.page(id);
    // Asked before the screen is built, so an unknown id costs nothing.
    if (!page) {
        return nullptr;
    }
    auto opened = std::make_unique<MenuScreen>(game);
    opened->open<ModPage>(page->title, mods.page_rows(id));
    return opened;
}

} // namespace tavrel
