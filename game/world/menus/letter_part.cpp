/*
 * Shows a letter as one picture until A, B or START is pressed. The picture is made once in the
 * constructor, so a letter changed later would not be seen here.
 */
#include "game/world/menus/letter_part.h"

#include "game/data/game_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/render/page/mail_page.h"
#include "game/render/picture/pic_image.h"
#include "game/world/menus/menu_screen.h"

namespace tavrel {

LetterPart::LetterPart(MenuScreen& menu, const std::optional<Gen2SaveMail>& letter)
    : MenuPart(menu) {
    const auto page = Gen2MailPage::from_data(menu.data());
    const int paper = letter ? Gen2MailPage::paper_of(letter->item) : 0;
    // Without a letter the page is drawn from a null pointer with the palette of paper 0; without
    // page data a new buffer of 160 by 144 pixels takes its place.
    picture_ = share(Gen2PicImage::from_indices(
        page ? page->draw(letter ? &*letter : nullptr) : PixelBuffer(160, 144),
        menu.data().palettes().mail_palette(paper)));
}

bool LetterPart::press(Button button) {
    if (button == Button::A || button == Button::B || button == Button::START) {
        menu().close(*this);
    }
    return true;
}

} // namespace tavrel
