/*
 * Reads all named palettes when the object is made and looks them up afterwards. A bad line is
 * reported and skipped, so the remaining ones still load.
 */
#include "cartridge_kit/gen3/graphics/wide_colours.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"

namespace tavrel {

WideColours::WideColours(Gen3Kit& kit) : kit_(kit) {
    const std::string file = "wide/colours.txt";
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        WidePalette palette;
        // Keyword, name and fifteen colours make at most 17 words, at least one colour being
        // needed.
        if (words[0] != "colours" || words.size() < 3 || words.size() > palette.size() + 1) {
            kit.complain(file, statement.line, "A palette has a name and up to fifteen colours.");
            continue;
        }
        // Colours start at slot 1; slot 0 and unused ones stay black.
        palette.fill(BLACK);
        std::transform(words.begin() + 2, words.end(), palette.begin() + 1, colour_word);
        palettes_[std::string(words[1])] = palette;
    }
}

const WidePalette& WideColours::at(std::string_view name) const {
    // Static, so the reference stays good after a complaint.
    static const WidePalette NONE{};
    const auto palette = palettes_.find(name);
    if (palette == palettes_.end()) {
        kit_.complain("Nobody has mixed the colours " + std::string(name) + ".");
        return NONE;
    }
    return palette->second;
}

} // namespace tavrel
