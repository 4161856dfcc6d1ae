/*
 * Builds up the bytes of a block together with its labels and the gaps where places are still
 * unknown. Labels and gaps are counted from the start of the block, so joining two blocks means
 * shifting those of the second.
 */
#include "cartridge_kit/kit_block.h"

#include <algorithm>

#include "cartridge_kit/terminators.h"

namespace tavrel {

// A field of 3 bytes in a length of 5 gets 2 fillers, and one of 7 loses its last 2.
void KitBlock::add_field(ByteView field, std::size_t length, std::uint8_t filler) {
    add(field.first(std::min(field.size(), length)));
    bytes.insert(bytes.end(), length - std::min(field.size(), length), filler);
}

void KitBlock::fill_to(std::size_t size, std::uint8_t filler) {
    // Never shortens: a block that is already longer stays as it is.
    bytes.resize(std::max(size, bytes.size()), filler);
}

void KitBlock::add(const KitBlock& block) {
    // Taken before the bytes arrive, as the shift for everything from the other block. After 10
    // bytes, its label at 4 lies at 14. A label that both have ends up at the later place.
    const std::size_t start = bytes.size();
    for (const auto& [label, at] : block.labels) {
        labels[label] = start + at;
    }
    for (Fixup fixup : block.fixups) {
        fixup.at += start;
        fixups.push_back(std::move(fixup));
    }
    add(ByteView(block.bytes));
}

void KitBlock::add_far(const std::string& label) {
    add_bank(label);
    add_address(label);
}

void KitBlock::add_far_picture(const std::string& label) {
    leave_room(Part::PICTURE_BANK, label, 0);
    add_address(label);
}

void KitBlock::add_text_stub(const std::string& label, int far_text) {
    // The address precedes the bank here, the reverse of add_far().
    add(far_text);
    add_address(label);
    add_bank(label);
    add(END_OF_TEXT);
}

void KitBlock::leave_room(Part part, std::string label, int distance) {
    const bool is_bank = part == Part::BANK || part == Part::PICTURE_BANK;
    // The gap is noted at the current end and then filled with zeros, so later bytes already lie
    // where they will stay. Its width has to match what KitCartridge::fill_in() writes for the
    // part.
    fixups.push_back({bytes.size(), part, std::move(label), distance});
    bytes.resize(bytes.size() + (is_bank ? 1 : part == Part::POINTER ? 4 : 2));
}

} // namespace tavrel
