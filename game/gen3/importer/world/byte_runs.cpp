/*
 * Keeps one run for each offset in a list and finds its place there through a map.
 */
#include "game/gen3/importer/world/byte_runs.h"

#include <string>

#include "game/import/cache/rom_cache.h"

namespace tavrel::Gen3Import {

void ByteRuns::keep(int offset, ByteView run) {
    // The size is the index that emplace_back is about to fill, so the map is right at once.
    const auto [place, is_new] = places_.try_emplace(offset, runs_.size());
    if (is_new) {
        runs_.emplace_back(offset, run);
    } else if (ByteView& kept = runs_[place->second].second; kept.size() < run.size()) {
        kept = run;
    }
}

void ByteRuns::keep(int offset, Bytes unpacked) {
    // The list holds only views, so the bytes must be owned here, even if another run wins.
    unpacked_.push_back(share(std::move(unpacked)));
    keep(offset, ByteView(*unpacked_.back()));
}

ByteView ByteRuns::at(int offset) const {
    const auto place = places_.find(offset);
    return place == places_.end() ? ByteView() : runs_[place->second].second;
}

Record ByteRuns::stored(SectionBytes& bytes) const {
    Record row;
    row.reserve(runs_.size());
    for (const auto& [offset, run] : runs_) {
        row[std::to_string(offset)] = stored_run(bytes, run);
    }
    return row;
}

Record stored_run(SectionBytes& bytes, ByteView run) {
    Record row;
    bytes.put(row, run);
    return row;
}

} // namespace tavrel::Gen3Import
