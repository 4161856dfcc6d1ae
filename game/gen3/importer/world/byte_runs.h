#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"

namespace tavrel {

class SectionBytes;

namespace Gen3Import {

/// Runs of bytes by their offset in the dump, in the order in which they were met: images and
/// palettes that rows of the cache name. They are looked at where they lie and copied only in the
/// end, since a run that is met again may turn out to be longer.
class ByteRuns {
public:
    /// Of two runs at one offset the longer one stays.
    void keep(int offset, ByteView run);

    /// Bytes that had to be unpacked; the offset is that of what they were unpacked from.
    void keep(int offset, Bytes unpacked);

    /// Empty for an offset without a run.
    ByteView at(int offset) const;

    /// {"offset": {"payload": ...}}, with the bytes added to the section's.
    Record stored(SectionBytes& bytes) const;

private:
    std::vector<std::pair<int, ByteView>> runs_;
    std::unordered_map<int, std::size_t> places_;
    std::vector<SharedBytes> unpacked_;
};

/// {"payload": ...}: how a row names a run.
Record stored_run(SectionBytes& bytes, ByteView run);

} // namespace Gen3Import

} // namespace tavrel
