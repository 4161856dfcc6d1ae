#pragma once

#include <memory>

#include "game/core/picture.h"
#include "game/data/records/gen2_save_mail.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// A letter of the second generation, on one of ten kinds of paper.
class Gen2MailPage {
public:
    /// Null without the font or the papers' pictures.
    static std::unique_ptr<Gen2MailPage> from_data(const GameData& data);

    /// Without a letter an empty sheet. Its colours are ScreenPaletteData::mail_palette(paper).
    PixelBuffer draw(const Gen2SaveMail* mail) const;

    /// The paper of an item, from 0; things that are no mail have the first.
    static int paper_of(int item);

private:
    Gen2MailPage(const GameData& data, std::shared_ptr<const Gen2Font> font, TileStrip art)
        : data_(data), font_(std::move(font)), art_(art) {}

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    TileStrip art_; ///< in two shades
};

} // namespace tavrel
