#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/data/creatures/move_forget.h"
#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// A creature's moves in a small box, with a question below. No press makes a sound.
class MoveChoice : public MenuPart {
public:
    /// Hears a move, or null for B. The list has closed then.
    using Chosen = std::function<void(const ForgetOption*)>;

    MoveChoice(MenuScreen& menu, const Gen2MenuBox& box, std::vector<ForgetOption> moves,
               std::string question, Chosen chosen);

    /// HM moves cannot be chosen. The refusal stands in place of the question until the cursor
    /// moves.
    void refuse_hms(std::string refusal) { refusal_ = std::move(refusal); }

    bool press(Button button) override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    void say(const std::string& text);
    void close_with(const ForgetOption* move);

    Gen2MenuBox box_;
    std::vector<ForgetOption> moves_;
    std::string question_, refusal_;
    Chosen chosen_;
    int cursor_ = 0;
    Gen2TextBox speech_;
};

} // namespace tavrel
