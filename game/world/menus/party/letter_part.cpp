/*
 * Shows a letter as one finished picture, which layers hands out until draw replaces it. The part
 * is in one of two states, reading or looking for a printer, and press reads its buttons by that
 * state. Each change of state draws the page anew.
 */
#include "game/world/menus/party/letter_part.h"

#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/render/page/films/diploma_page.h"
#include "game/render/page/services/mail_page.h"
#include "game/render/picture/pic_image.h"
#include "game/world/endings/diploma_screen.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/maps/map_identity.h"

namespace tavrel {

LetterPart::LetterPart(MenuScreen& menu, const std::optional<Gen2SaveMail>& letter)
    : MenuPart(menu), letter_(letter) {
    draw(false);
}

// Starts from a fresh page, so the printer status vanishes when drawn with false. Without a letter
// paper 0 is used, and without page data a blank buffer of 160 by 144.
void LetterPart::draw(bool printing) {
    const GameData& data = menu().data();
    const auto page = Gen2MailPage::from_data(data);
    const int paper = letter_ ? Gen2MailPage::paper_of(letter_->item) : 0;
    PixelBuffer shades = page ? page->draw(letter_ ? &*letter_ : nullptr) : PixelBuffer(160, 144);
    const auto font = Gen2Font::from_data(&data);
    if (printing && font) {
        draw_printer_status(*font, menu().frame_style(), shades,
                            data.link().printer_status_string(NO_PRINTER));
    }
    printing_ = printing;
    picture_ = share(Gen2PicImage::from_indices(shades, data.palettes().mail_palette(paper)));
    menu().redraw();
}

bool LetterPart::press(Button button) {
    SoundPort& sound = menu().game().services.sound;
    if (printing_) {
        // While printing, other buttons do nothing. B also brings back the map's music, which the
        // printer's had replaced.
        if (button == Button::B) {
            sound.play(map_music(menu().world()));
            draw(false);
        }
    } else if (button == Button::A || button == Button::B) {
        MenuScreen& screen = menu();
        // Read before close, because the part may be gone after it; the screen is kept in a local
        // for the same reason.
        const bool fades = fades_;
        screen.close(*this);
        if (fades) {
            screen.fade_from_page();
        }
    } else if (button == Button::START &&
               !menu().data().link().printer_status_string(NO_PRINTER).empty()) {
        play_printer_music(menu().game().services, menu().data());
        draw(true);
    }
    return true;
}

} // namespace tavrel
