#include "game/import/job/import_report.h"

#include "game/core/files/files.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

void add_counts(Record& report, const ImportJob& job, std::span<const ResultCount> counts) {
    for (const ResultCount& count : counts) {
        report[count.key] = int_of(job.counts(), count.manifest_key);
    }
}

std::string filled(std::string_view line, const Record& report) {
    std::vector<std::pair<std::string, std::string>> numbers;
    for (const auto& [key, value] : report) {
        numbers.emplace_back("{" + std::string(key) + "}", std::to_string(as_int(value)));
    }
    std::vector<Marker> markers;
    for (const auto& [marker, number] : numbers) {
        markers.push_back({marker, number});
    }
    return fill_markers(line, markers);
}

} // namespace

Record failure_report(const ImportJob& job, std::span<const ResultCount> counts) {
    Record report{{"ok", false},
                  {"message", job.outcome().message},
                  {"directory", text_of_path(job.cache().directory())}};
    for (const ResultCount& count : counts) {
        report[count.key] = 0;
    }
    report["elapsed_ms"] = 0;
    if (const std::string& detail = job.outcome().detail; !detail.empty()) {
        report["detail"] = detail;
    }
    return report;
}

Record success_report(const ImportJob& job, std::span<const ResultCount> counts,
                      std::int64_t elapsed_ms, std::span<const ResultCount> further,
                      std::string_view closing_line) {
    Record report = failure_report(job, counts);
    report["ok"] = true;
    add_counts(report, job, counts);
    report["elapsed_ms"] = elapsed_ms;
    add_counts(report, job, further);
    report["message"] = filled(closing_line, report);
    return report;
}

std::int64_t count_in(const List& rows, std::string_view key) {
    std::int64_t sum = 0;
    for (const Value& row : rows) {
        sum += std::ssize(list_of(as_record(row), key));
    }
    return sum;
}

std::string in_brackets(const std::vector<int>& numbers) {
    std::vector<std::string> texts;
    for (const int number : numbers) {
        texts.push_back(std::to_string(number));
    }
    return "[" + join_texts(texts, ", ") + "]";
}

} // namespace tavrel
