#pragma once

#include "game/render/page/films/credits_page.h"

namespace tavrel {

/// The first generation's credits: between two black bands creatures come in behind the words.
class Gen1CreditsPage : public CreditsPage {
public:
    Gen1CreditsPage(const GameData& data, std::shared_ptr<const Gen2Font> font)
        : CreditsPage(data, std::move(font)) {}
    bool complete() const;

    Picture picture(const CreditsView& view) const override;
    Picture surroundings(const CreditsView& view, Size size, Point at) const override;

private:
    const Palette& colors() const;
    PixelBuffer compose(const CreditsView& view) const;
};

} // namespace tavrel
