#pragma once

#include <memory>
#include <string>

#include "game/core/bytes.h"

namespace tavrel {

/// Lower-case hexadecimal digests: 40 digits and 64.
std::string sha1_of(ByteView bytes);
std::string sha256_of(ByteView bytes);

/// A SHA-1 taken piece by piece.
class Sha1 {
public:
    Sha1();
    ~Sha1();
    void add(ByteView bytes);
    std::string finish();

private:
    struct State;
    std::unique_ptr<State> state_;
};

} // namespace tavrel
