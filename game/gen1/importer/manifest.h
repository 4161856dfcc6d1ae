#pragma once

#include <span>

#include "game/core/record.h"
#include "game/gen1/importer/import_steps.h"

namespace tavrel::Gen1Import {

/// Counts what the steps have kept; the others have counted theirs already.
void count_kept(Gen1Job& job);

/// What identifies the cache, the counts, the sections and "complete", in this order.
Record make_manifest(const Gen1Job& job, std::span<const ManifestSection> sections);

// What an import answers. Both hold the counts under short names; those of a failure are 0.

Record failure_result(const Gen1Job& job);
Record success_result(const Gen1Job& job, std::int64_t elapsed_ms);

} // namespace tavrel::Gen1Import
