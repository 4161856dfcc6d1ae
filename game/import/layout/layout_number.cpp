/*
 * Remembers for the listening LayoutReads of a thread which numbers were read last, in a ring, and
 * which texts differed. Listeners nest, so they must end in reverse order.
 */
#include "game/import/layout/layout_number.h"

#include <algorithm>
#include <utility>

namespace tavrel {

LayoutReads::Listening::Listening(LayoutReads& reads) : before_(std::exchange(listener_, &reads)) {}

LayoutReads::Listening::~Listening() {
    listener_ = before_;
}

void LayoutReads::forget() {
    count_ = 0;
    last_ = nullptr;
    texts_.clear();
}

std::vector<const LayoutNumber*> LayoutReads::numbers() const {
    std::vector<const LayoutNumber*> found;
    for (std::size_t back = 1; back <= std::min(count_, KEPT); ++back) {
        // After 70 reads, back = 1 gives slot 69 % 64 = 5, and back = 64 gives slot 6, the oldest
        // kept.
        const LayoutNumber* number = numbers_[(count_ - back) % KEPT];
        if (std::ranges::find(found, number) == found.end()) {
            found.push_back(number);
        }
    }
    return found;
}

void LayoutReads::tell_text(std::string_view path) {
    if (listener_ && std::ranges::find(listener_->texts_, path) == listener_->texts_.end()) {
        listener_->texts_.emplace_back(path);
    }
}

} // namespace tavrel
