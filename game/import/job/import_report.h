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

/// "ok", the message, the folder, the counts as 0 and no time.
Record failure_report(const ImportJob& job, std::span<const ResultCount> counts);

/// The same with what was counted, the time, and further counts that only a success has. In the
/// closing line, "{species}" is filled with the number that the report holds under that key.
Record success_report(const ImportJob& job, std::span<const ResultCount> counts,
                      std::int64_t elapsed_ms, std::span<const ResultCount> further,
                      std::string_view closing_line);

/// The lengths of the lists that stand under a key of each row.
std::int64_t count_in(const List& rows, std::string_view key);

/// Numbers as messages show them: "[45, 49]".
std::string in_brackets(const std::vector<int>& numbers);

} // namespace tavrel
