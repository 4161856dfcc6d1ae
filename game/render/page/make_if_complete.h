#pragma once

#include <memory>
#include <utility>

namespace tavrel {

/// A page with all that it cannot do without, or null: that is for its complete() to say.
template <typename Page, typename... Parts>
std::unique_ptr<Page> make_if_complete(Parts&&... parts) {
    auto page = std::make_unique<Page>(std::forward<Parts>(parts)...);
    return page->complete() ? std::move(page) : nullptr;
}

} // namespace tavrel
