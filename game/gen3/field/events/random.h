#pragma once

#include <cstdint>

namespace tavrel {

/// The field's source of chance. All that happens there draws from one of them, in the order of the
/// frame's work, so never draw twice in one expression.
class Gen3Random {
public:
    std::uint32_t value = 0; ///< written by whoever wants another start

    /// From 0 to 65535.
    int next() {
        value = value * 1103515245 + 24691;
        return static_cast<int>(value >> 16);
    }
};

} // namespace tavrel
