#pragma once

#include <string>
#include <vector>

#include "game/world/menus/speaking_part.h"

namespace tavrel {

/// A text and a list over the map, as clerks and PCs have them. It stays open while whatever was
/// chosen lies over it.
class MenuOffer : public SpeakingPart {
public:
    MenuOffer(MenuScreen& menu, const Gen2MenuBox& box, std::vector<std::string> rows, bool wraps);

    /// Says something, with the cursor on a row. The list shows once it stands.
    void ask(const std::string& text, bool instant = false, int row = 0);

    /// Shows the list without a word.
    void offer();

    std::vector<Layer> layers(const MenuOver& over) const override;

protected:
    virtual void chosen(int row) = 0;
    virtual void refused() = 0; ///< B
    virtual bool clicks() const { return true; }
    virtual int step(Button button) const; ///< left and right count as well
    void go_to(int row) { list_.cursor = row; }

    /// Words that stay without the list while a page fades in.
    void leave_standing(const std::string& text);

private:
    bool act(Button button) override;

    MenuOver::Choice list_;
    bool wraps_, silent_ = false, bare_ = false;
};

} // namespace tavrel
