#pragma once

#include <optional>
#include <vector>

namespace tavrel {

/// What is still free in one bank. Offsets count from the start of the dump.
class BankSpace {
public:
    BankSpace(int start, int end) : free_{{start, end}} {}

    /// Takes these bytes; false if any of them is taken already or lies outside.
    bool take_at(int offset, int size);

    /// Takes the smallest gap that is large enough.
    std::optional<int> take(int size);

    int free_bytes() const;
    int largest_gap() const;

private:
    struct Gap {
        int start, end;
    };
    std::vector<Gap> free_;
};

} // namespace tavrel
