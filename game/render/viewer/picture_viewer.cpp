/*
 * Steps through two catalogues, species and trainer classes, and shows the chosen entry in the
 * middle of the screen. handle_key changes what is chosen and then calls draw, which turns the
 * choice into caption_ and picture_; show only places the finished picture. Without data_ the keys
 * are refused, the first caption stays and the screen is plain white.
 */
#include "game/render/viewer/picture_viewer.h"

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/input/keys.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

PictureViewer::PictureViewer(const Gen2Options& options, const GameData* data)
    : HandheldScreen(options), data_(data), caption_("No cache found") {
    draw();
}

bool PictureViewer::handle_key(int key) {
    if (!data_) {
        return false;
    }
    const int count =
        trainers_ ? data_->trainers().trainer_count() : data_->creatures().species_count();
    switch (key) {
        // Both ends wrap, as entries count from 1: with three of them, right leads from 3 to 1 and
        // left from 1 to 3. The std::max below keeps the number at 1 when the catalogue is empty.
        case keys::RIGHT:
            number_ = number_ >= count ? 1 : number_ + 1;
            break;
        case keys::LEFT:
            number_ = number_ <= 1 ? std::max(count, 1) : number_ - 1;
            break;
        case keys::S:
            shiny_ = !shiny_;
            break;
        case keys::B:
            back_ = !back_;
            break;
        case keys::T:
            trainers_ = !trainers_;
            // The catalogues may differ in length, so a number from one need not exist in the
            // other.
            number_ = 1;
            break;
        default:
            return false;
    }
    draw();
    return true;
}

void PictureViewer::draw() {
    if (!data_) {
        return;
    }
    const TrainerClass& trainer = data_->trainers().trainer_class(number_);
    const Species& species = data_->creatures().species(number_);
    const PictureRef picture = trainers_ ? data_->pictures().trainer_pic(number_)
                                         : data_->pictures().species_pic(number_, back_);
    if ((trainers_ ? trainer.number : species.number) == 0 || !picture) {
        return; // what was there stays
    }
    const std::string title = data_->title(), name = trainers_ ? trainer.name : species.name;
    // Caption and picture change together or not at all. number_ has moved on even when the entry
    // was skipped above, so the next key continues from there.
    caption_ = trainers_
                   ? format_text("%s   class %02d %s", title.c_str(), number_, name.c_str())
                   : format_text("%s   #%03d %s   %s   %s", title.c_str(), number_, name.c_str(),
                                 back_ ? "back" : "front", shiny_ ? "shiny" : "normal");
    picture_ = share(Gen2PicImage::from_indices(
        data_->pictures().picture_pixels(picture),
        trainers_ ? trainer.palette : data_->creatures().palette(number_, shiny_)));
}

std::string PictureViewer::hint() const {
    return !data_      ? "Import a cartridge first."
           : trainers_ ? "left/right class    T back to species"
                       : "left/right species    S shiny    B front/back    T trainers";
}

void PictureViewer::show(ScreenHost& host) {
    host.display_field(WHITE);
    if (picture_) {
        Layer layer;
        layer.picture = picture_;
        layer.x = (ScreenHost::WIDTH - picture_->width) / 2;
        layer.y = (ScreenHost::HEIGHT - picture_->height) / 2;
        host.display(layer);
    }
}

} // namespace tavrel
