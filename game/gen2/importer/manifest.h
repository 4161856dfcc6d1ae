#pragma once

#include <span>

#include "game/core/record.h"
#include "game/gen2/importer/import_steps.h"

namespace tavrel::Gen2Import {

/// Counts what the steps have kept; the importers of the world have counted theirs already.
void count_kept(Gen2Job& job);

/// What identifies the cache, the counts, the sections and "complete", in this order: 96 keys.
Record make_manifest(const Gen2Job& job, std::span<const ManifestSection> sections);

// What an import answers. Both hold the counts under short names; those of a failure are 0.

Record failure_result(const Gen2Job& job);
Record success_result(const Gen2Job& job, std::int64_t elapsed_ms);

} // namespace tavrel::Gen2Import
