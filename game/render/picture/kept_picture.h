#pragma once

#include <optional>
#include <utility>

#include "game/core/picture.h"

namespace tavrel {

/// A picture that is made anew only when what it shows has changed, so that it may be asked for in
/// every frame.
template <typename Look>
class KeptPicture {
public:
    template <typename Make>
    const SharedPicture& of(Look look, Make make) {
        if (look_ != look) {
            picture_ = share(make());
            look_ = std::move(look);
        }
        return picture_;
    }
    void forget() { look_.reset(); }

private:
    std::optional<Look> look_;
    SharedPicture picture_;
};

} // namespace tavrel
