/*
 * Turns the country's spoken texts into blocks at their places in the game. The constructor builds
 * the fill-ins from the kit's layout and hands them to the reader of texts. After that, add()
 * chooses between a five-byte stub and the words themselves, and place_one() and place_each() wrap
 * it for texts that stand alone.
 */
#include "cartridge_kit/gen1/texts/first_texts.h"

#include <algorithm>

namespace tavrel {

namespace {

std::vector<FillIn> make_fill_ins(const Gen1Layout::LayoutProfile& layout) {
    constexpr int WANTED = 0xCD13, OFFERED = 0xCD1E, NUMBER = 0xCF96,
                  PRICE = 0xFF9F; // above the work memory: that tells sums from counts
    constexpr int WISHED = 0xFFDB, CAUGHT = 0xFFDD; // by which the aide tells one from the other
    std::vector<FillIn> fill_ins = {
        {"<NAME>", 12, FillIn::WORDS, layout.string_buffer},
        {"<PAYOUT>", 3, FillIn::WORDS, layout.string_buffer},
        {"<OTHER>", 10, FillIn::WORDS, layout.name_buffer},
        {"<FRIEND>", 7, FillIn::WORDS, layout.link_enemy_trainer_name},
        {"<WANTED>", 10, FillIn::WORDS, WANTED},
        {"<OFFERED>", 10, FillIn::WORDS, OFFERED},
        {"<NUMBER>", 3, FillIn::NUMBER, NUMBER},
        {"<WISHED>", 3, FillIn::NUMBER, WISHED},
        {"<CAUGHT>", 3, FillIn::NUMBER, CAUGHT},
        {"<PRICE>", 6, FillIn::NUMBER, PRICE},
        {"<COINS>", 4, FillIn::NUMBER, PRICE + 1}, // whose two bytes are the last of a price
        {"<USER>", 16},                            // which the text encoder knows
    };
    // The layout already belongs to the kit's edition, so one address serves for both fields.
    for (FillIn& fill_in : fill_ins) {
        fill_in.third = fill_in.first_two;
    }
    return fill_ins;
}

} // namespace

FirstTexts::FirstTexts(Gen1Kit& kit)
    : kit_(kit),
      fill_ins_(make_fill_ins(kit.layout)),
      texts_(kit, "first/texts.txt", fill_ins_, kit.third()) {}

void FirstTexts::add(Gen1Kit& kit, KitBlock& block, const std::string& section,
                     const SpokenText& text, std::size_t room) {
    const Bytes words = kit.text(text.text);
    // Where there are just four bytes of room, a stub does not fit, so the words stand there
    // themselves if their encoded form takes four bytes or less. Otherwise the block stays as it
    // was.
    if (room >= STUB) {
        kit.add_far_text(block, "texts." + section + "." + text.name, text.text);
    } else if (words.size() <= room) {
        block.add(words);
    } else {
        kit.complain("first/texts.txt: " + text.name + " is too long.");
    }
}

void FirstTexts::place_one(const std::string& place, const std::string& section,
                           const SpokenText& text, Place where) {
    KitBlock block;
    add(kit_, block, section, text);
    kit_.place(place, std::move(block), std::move(where));
}

void FirstTexts::place_each(const std::string& section, std::span<const Spot> spots) {
    const auto count = std::ranges::count_if(
        spots, [this](const Spot& spot) { return !spot.third || kit_.third(); });
    const std::vector<SpokenText> texts = take(section, static_cast<std::size_t>(count));
    // A spot of the third edition uses up no text on the others: with the second of three spots
    // left out, texts 0 and 1 go to the first and the last.
    for (std::size_t next = 0; const Spot& spot : spots) {
        if (!spot.third || kit_.third()) {
            place_one(spot.place, section, texts[next++]);
        }
    }
}

} // namespace tavrel
