#pragma once

#include <optional>

#include "game/data/records/gen2_save_mail.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// A letter to read, until A or B is pressed. START looks for a printer, which B gives up.
class LetterPart : public MenuPart {
public:
    LetterPart(MenuScreen& menu, const std::optional<Gen2SaveMail>& letter);

    /// It was opened through a fade and leaves through another.
    void fades() { fades_ = true; }

    bool press(Button button) override;
    std::vector<Layer> layers(const MenuOver& /*over*/) const override { return {{picture_}}; }

private:
    void draw(bool printing);

    std::optional<Gen2SaveMail> letter_;
    bool printing_ = false, fades_ = false;
    SharedPicture picture_;
};

} // namespace tavrel
