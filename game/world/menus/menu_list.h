#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/render/menu/menu_page.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// A list over another menu; a long one scrolls. It stays open whatever is chosen.
class MenuList : public MenuPart {
public:
    /// Hears the row, and -1 for B.
    using Chosen = std::function<void(int)>;

    /// `window` rows are seen at a time; 0 for all.
    MenuList(MenuScreen& menu, const Gen2MenuBox& box, std::vector<std::string> rows, int window,
             Chosen chosen);

    /// The rows are others now; the cursor stays where it can.
    void set_rows(std::vector<std::string> rows);

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return window_ > 0; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    int count() const { return static_cast<int>(rows_.size()); }

    Gen2MenuBox box_;
    std::vector<std::string> rows_;
    int window_, cursor_ = 0, scroll_ = 0;
    Chosen chosen_;
    std::shared_ptr<const Gen2MenuPage> page_; ///< null without a font
};

} // namespace tavrel
