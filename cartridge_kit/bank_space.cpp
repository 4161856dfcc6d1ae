/*
 * Keeps the free stretches of a bank as gaps whose end is the first byte no longer free. take()
 * only chooses a gap and leaves the cutting to take_at(), which splits it in two.
 */
#include "cartridge_kit/bank_space.h"

#include <algorithm>

namespace tavrel {

bool BankSpace::take_at(int offset, int size) {
    if (size == 0) {
        return true;
    }
    const auto gap = std::ranges::find_if(
        free_, [&](const Gap& free) { return free.start <= offset && size <= free.end - offset; });
    if (gap == free_.end()) {
        return false;
    }
    // Copied before the gap is shortened. Taking 20 bytes at 100 from a gap of 100 to 200 leaves
    // 100 to 100, which is erased, and 120 to 200.
    const Gap behind{offset + size, gap->end};
    gap->end = offset;
    free_.insert(gap + 1, behind);
    std::erase_if(free_, [](const Gap& free) { return free.start == free.end; });
    return true;
}

std::optional<int> BankSpace::take(int size) {
    const Gap* best = nullptr;
    for (const Gap& gap : free_) {
        const int length = gap.end - gap.start;
        if (length >= size && (!best || length < best->end - best->start)) {
            best = &gap;
        }
    }
    if (!best) {
        return std::nullopt;
    }
    // Read before take_at() changes the vector that best points into.
    const int offset = best->start;
    take_at(offset, size);
    return offset;
}

int BankSpace::free_bytes() const {
    int bytes = 0;
    for (const Gap& gap : free_) {
        bytes += gap.end - gap.start;
    }
    return bytes;
}

int BankSpace::largest_gap() const {
    int largest = 0;
    for (const Gap& gap : free_) {
        largest = std::max(largest, gap.end - gap.start);
    }
    return largest;
}

} // namespace tavrel
