#pragma once

#include <string>

#include "game/core/signal.h"
#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// The speed of letters in a menu.
enum class LetterSpeed {
    OPTION,      ///< as the player likes
    PACK,        ///< the same in the first generation; the second shows the whole page at once
    INSTANT,     ///< the whole page at once
    ACCELERATED, ///< as if A were held
};
void set_speed(Gen2TextBox& box, const MenuScreen& menu, LetterSpeed speed);

/// A press that turns a page is heard.
void click_on_pages(Gen2TextBox& box, MenuScreen& menu);

/// A menu with words of its own. While they are printed, A and B only hurry them.
class SpeakingPart : public MenuPart {
public:
    explicit SpeakingPart(MenuScreen& menu);

    bool press(Button button) final;
    void advance_frame() override { box_.advance_frame(); }

protected:
    /// A press that counts.
    virtual bool act(Button button) = 0;

    void say(const std::string& text, LetterSpeed speed = LetterSpeed::OPTION);
    bool is_speaking() const { return box_.has_text_left(); }
    const Gen2TextBox* words() const { return box_.text_lines().empty() ? nullptr : &box_; }

private:
    Gen2TextBox box_;
    Connection drawn_;
};

} // namespace tavrel
