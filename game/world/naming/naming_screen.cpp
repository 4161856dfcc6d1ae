/*
 * Puts the naming keyboard on a screen and hands the typed text out through closed. Buttons change
 * the keyboard, and its view is completed with prompt, icon and gender sign from the request. The
 * finished picture is kept until a button or new colours drop it, so show can be called each frame
 * without drawing again.
 */
#include "game/world/naming/naming_screen.h"

#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/growth/battle_mon.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int MALE_SIGN = 239, FEMALE_SIGN = 245;

} // namespace

std::unique_ptr<NamingScreen> NamingScreen::open(const Services& services, const GameData& data,
                                                 NamingRequest request) {
    auto page = Gen2NamingPage::from_data(data);
    if (!page) {
        return nullptr;
    }
    std::unique_ptr<NamingScreen> screen(
        new NamingScreen(services, data, std::move(request), std::move(page)));
    // The keyboard loads its letters in the constructor, so only now is it known whether there are
    // any. Callers have to expect null, as with a missing page.
    return screen->keyboard_.usable() ? std::move(screen) : nullptr;
}

// The keyboard and the icon read request_, not the parameter, which has been moved from by then.
// request_ therefore has to be initialised before them.
NamingScreen::NamingScreen(const Services& services, const GameData& data, NamingRequest request,
                           std::unique_ptr<Gen2NamingPage> page)
    : HandheldScreen(services.options),
      data_(data),
      request_(std::move(request)),
      page_(std::move(page)),
      keyboard_(data, request_.kind),
      species_icon_(request_.species > 0 ? data.sprites().species_icon_indices(request_.species)
                                         : nullptr) {}

void NamingScreen::set_colors(const Palette& colors) {
    if (colors != colors_) {
        colors_ = colors;
        picture_ = nullptr;
    }
}

bool NamingScreen::handle_button(Button button) {
    // Dropped for any button, before the keyboard changes, so the next layer shows the new state.
    picture_ = nullptr;
    switch (button) {
        case Button::A:
            // True only on END. The text may be empty then; no other name is put in its place
            // here.
            if (keyboard_.press()) {
                closed(keyboard_.text());
            }
            return true;
        case Button::B:
            keyboard_.erase();
            return true;
        case Button::START:
            keyboard_.go_to_end();
            // Otherwise START only moves the cursor to the end, and A has to confirm it.
            if (NamingHabits::of(data_).start_ends_at_once) {
                closed(keyboard_.text());
            }
            return true;
        case Button::SELECT:
            keyboard_.change_case();
            return true;
        case Button::UP:
        case Button::DOWN:
        case Button::LEFT:
        case Button::RIGHT:
            keyboard_.move(button);
            return true;
        case Button::NONE:
            break;
    }
    return false;
}

NamingView NamingScreen::view() const {
    NamingView view = keyboard_.view();
    view.prompt = request_.prompt;
    // A species icon goes before a sprite, and without either the view keeps the icon it came
    // with.
    if (species_icon_) {
        view.icon = TileStrip(*species_icon_);
        view.gen1_icon_kind = data_.sprites().mon_menu_icon(request_.species) - 1;
    } else if (request_.sprite > 0) {
        view.icon = TileStrip(data_.sprites().overworld_sprite_indices(request_.sprite));
    }
    // Negative dvs mean that no gender is to be shown, while 0 is a real value. A creature that is
    // neither male nor female gets code 0.
    if (request_.species > 0 && request_.dvs >= 0) {
        const Gender gender = BattleMon::gender_for(data_, request_.species, request_.dvs);
        view.gender_code = gender == Gender::MALE     ? MALE_SIGN
                           : gender == Gender::FEMALE ? FEMALE_SIGN
                                                      : 0;
    }
    return view;
}

void NamingScreen::show(ScreenHost& host) {
    host.display(layer());
}

Layer NamingScreen::layer() {
    if (!picture_) {
        // Colours that are not exactly four, such as a palette not set yet, are replaced by the
        // menu's ink.
        picture_ = share(Gen2PicImage::from_indices(
            page_->draw(view()), colors_.size() == 4 ? colors_ : Gen2MenuPage::ink()));
    }
    return {picture_};
}

} // namespace tavrel
