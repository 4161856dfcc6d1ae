#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/data/records/menu_box.h"
#include "game/input/button.h"

namespace tavrel {

class Gen2TextBox;
class MenuScreen;

/// What lies over a menu and is drawn together with it.
struct MenuOver {
    struct Choice {
        Gen2MenuBox box;
        std::vector<std::string> items;
        int cursor = 0;
    };
    struct Dial {
        Gen2MenuBox box;
        int quantity = 1;
        std::optional<int> subtotal{};
    };

    const Gen2TextBox* speech = nullptr;
    bool question = false; ///< the speech waits for an answer
    std::optional<Choice> choice{};
    std::optional<Dial> dial{};
};

/// One menu of a MenuScreen. It may close itself, or the whole screen, from anywhere: it is
/// destroyed when the frame has ended.
class MenuPart {
public:
    explicit MenuPart(MenuScreen& menu) : menu_(menu) {}
    virtual ~MenuPart() = default;
    MenuPart(const MenuPart&) = delete;
    MenuPart& operator=(const MenuPart&) = delete;

    /// Whether the press was used.
    virtual bool press(Button button) = 0;
    virtual void advance_frame() {}

    /// A frame without a turn of its own: the sound of a press is still heard, or something lies
    /// over it that leaves it in sight.
    virtual void advance_waiting(bool /*covered*/) {}
    virtual bool lies_over() const { return false; } ///< leaves the menu below it in sight

    /// What lay over it has closed.
    virtual void uncovered() {}
    virtual bool repeats(Button /*direction*/) const { return false; }

    /// What is seen while it is the uppermost, or with what lies over it.
    virtual std::vector<Layer> layers(const MenuOver& over) const = 0;

protected:
    MenuScreen& menu() const { return menu_; }

private:
    MenuScreen& menu_;
};

} // namespace tavrel
