#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/import/job/import_job.h"

/// What an import answers in the end, and how its checks write, whatever the generation.
namespace tavrel {

/// A count as the answer names it, and as the manifest does.
struct ResultCount {
    const char* key;
    const char* manifest_key;
};

/// How many rows the steps have kept of a section; or how many entries the lists have that stand
/// under a key of these rows.
struct KeptCount {
    const char* manifest_key;
    const char* section;
    std::string_view list = {};
};

/// What a generation counts while it imports. The steps count what is not kept.
struct ImportCounts {
    std::span<const KeptCount> kept;

    /// As they follow each other in the manifest. "a.b" stands under "b" in a record "a".
    std::span<const char* const> manifest;
    int generation = 0; ///< for the manifest, unless 0

    std::span<const ResultCount> answer;  ///< 0 after a failure
    std::span<const ResultCount> success; ///< which a failure does not have

    /// Told after a success. "{species}" is filled with the number that the answer holds there.
    std::string_view closing_line;
};

void count_kept(ImportJob& job, const ImportCounts& counts);

/// The manifest up to its sections.
Record manifest_head(const ImportJob& job, const ImportCounts& counts);

/// "ok", the message, the folder, the counts and the time, which is 0 after a failure; then, line
/// by line, what "also_refused" the dump after the first check that did, what there is to say of
/// the facts, and what looks "odd" in the dump.
Record import_answer(const ImportJob& job, const ImportCounts& counts, std::int64_t elapsed_ms);

/// Lists as messages show them: [45, 49] and ["NORMAL", "DARK"].
std::string in_brackets(const std::vector<int>& numbers);
std::string in_brackets(const std::vector<std::string>& texts);

} // namespace tavrel
