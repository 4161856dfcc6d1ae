/*
 * Shows sample texts in a text box, to try out the font and the borders, with a chart of
 * characters that can be switched on. The constructor builds box and chart only if there is a
 * font, and everything else tests box_ alone to learn whether there is anything to work with. Keys
 * change the sample, the border or the chart switch; advance_frame drives the box, and show hands
 * over what is ready.
 */
#include "game/render/viewer/text_viewer.h"

#include "game/core/handheld.h"
#include "game/core/services.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/import/codecs/vell_palette.h"
#include "game/input/keys.h"
#include "game/options/options.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int SAMPLES = 3;
constexpr int CHART_COLUMNS = 16, CHART_TOP = 8;

// Codes 128 to 255 in rows of 16: code 145 is i = 17 and lands in column 1 of row 1.
PixelBuffer chart_of(const Gen2Font& font) {
    constexpr int FIRST_CODE = 128, CODES = 128;
    PixelBuffer chart(CHART_COLUMNS * TILE, CODES / CHART_COLUMNS * TILE);
    for (int i = 0; i < CODES; ++i) {
        font.draw_code(FIRST_CODE + i, chart, {i % CHART_COLUMNS * TILE, i / CHART_COLUMNS * TILE});
    }
    return chart;
}

/// Of a species, move or item.
template <typename Row>
std::string name_of(const Row& row) {
    return row.number == 0 ? "?" : row.name;
}

} // namespace

TextViewer::TextViewer(const Services& services, const GameData* data)
    : HandheldScreen(services.options),
      data_(data),
      font_(Gen2Font::from_data(data, &services.log)),
      frame_style_(services.options.textbox_frame) {
    // A font implies data, so *data may be read from here on, in say too.
    if (font_) {
        box_ = std::make_unique<Gen2TextBox>(services, *data);
        box_->visible = true;
        // The chart does not depend on sample or border, so drawing it once is enough.
        chart_ = share(Gen2PicImage::from_indices(chart_of(*font_),
                                                  VellPalette::pic_palette(Palette{WHITE, BLACK})));
        say();
    }
}

void TextViewer::say() {
    const std::string species = name_of(data_->creatures().species(1));
    const std::string texts[SAMPLES] = {
        species + " used " + name_of(data_->moves().move(33)) + "! It's not very effective...",
        species + "'s " + name_of(data_->items().item(21)) + " restored its HP by 20 points!",
        "There's a time and place for everything, but not now. Come and see me later.",
    };
    box_->show_text(texts[sample_]);
}

void TextViewer::advance_frame() {
    if (box_) {
        box_->advance_frame();
    }
}

bool TextViewer::handle_key(int key) {
    if (!box_) {
        return false;
    }
    switch (key) {
        case keys::SPACE:
        case keys::ENTER:
            // A false from advance counts as the end of the text, and the next sample begins: 0,
            // 1, 2, then 0 again.
            if (!box_->advance()) {
                sample_ = (sample_ + 1) % SAMPLES;
                say();
            }
            return true;
        case keys::F:
            // At least 1, for a modulo by zero would be undefined. The style counts from 0, the
            // caption from 1.
            frame_style_ = (frame_style_ + 1) % std::max(font_->frame_count(), 1);
            box_->set_frame_style(frame_style_);
            return true;
        case keys::C:
            chart_shown_ = !chart_shown_;
            return true;
        default:
            return false;
    }
}

std::string TextViewer::caption() const {
    return box_ ? format_text("%s   text box   border %d", data_->title().c_str(), frame_style_ + 1)
                : "No font in the cache";
}

std::string TextViewer::hint() const {
    return box_ ? "space advance    F border    C chart" : "Import a cartridge first.";
}

void TextViewer::show(ScreenHost& host) {
    host.display_field(WHITE);
    if (!box_) {
        return;
    }
    if (chart_shown_) {
        Layer chart;
        chart.picture = chart_;
        chart.x = (ScreenHost::WIDTH - chart_->width) / 2;
        chart.y = CHART_TOP;
        host.display(chart);
    }
    host.display(box_->layer());
}

} // namespace tavrel
