/*
 * Turns what an import has counted into the head of its manifest and into its final answer.
 * count_kept() stores row counts in the job, and manifest_head() and import_answer() look them up
 * there by manifest key. It has to run before ImportJob::write_kept(), after which the job holds
 * no rows to count.
 */
#include "game/import/job/import_report.h"

#include "game/core/files/files.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

/// How long the lists are together that stand under a key of each row.
std::int64_t entries_in(const List& rows, std::string_view key) {
    std::int64_t sum = 0;
    for (const Value& row : rows) {
        sum += std::ssize(list_of(as_record(row), key));
    }
    return sum;
}

std::string with_counts(std::string_view line, const Record& report) {
    std::vector<std::pair<std::string, std::string>> numbers;
    for (const auto& [key, value] : report) {
        // A field "species" of 151 becomes the marker "{species}" with the text "151".
        numbers.emplace_back("{" + std::string(key) + "}", std::to_string(as_int(value)));
    }
    std::vector<Marker> markers;
    for (const auto& [marker, number] : numbers) {
        markers.push_back({marker, number});
    }
    return fill_markers(line, markers);
}

} // namespace

void count_kept(ImportJob& job, const ImportCounts& counts) {
    for (const KeptCount& count : counts.kept) {
        const List& rows = job.kept(count.section);
        job.count(count.manifest_key,
                  count.list.empty() ? std::ssize(rows) : entries_in(rows, count.list));
    }
}

Record manifest_head(const ImportJob& job, const ImportCounts& counts) {
    Record manifest{{"format_version", RomCache::FORMAT_VERSION},
                    {"game_id", job.rom.id()},
                    {"sha1", job.rom.sha1()}};
    if (counts.generation != 0) {
        manifest["generation"] = counts.generation;
    }
    if (Record words = job.rom.words().to_record(job.rom.id()); !words.empty()) {
        manifest["words"] = std::move(words);
    }
    for (const std::string_view key : counts.manifest) {
        // For "a.b" the dot is at 1, which gives the record "a" and "b" within it; the count
        // itself is looked up under the whole "a.b". Without a dot, substr() up to npos gives the
        // whole key.
        const std::size_t dot = key.find('.');
        Value& place = manifest[key.substr(0, dot)];
        if (dot == std::string_view::npos) {
            place = int_of(job.counts(), key);
            continue;
        }
        // After "a.b", a key "a.c" finds the record there and adds to it; a new record would drop
        // "b".
        Record& inner = place.is_object() ? place.get_object() : place.emplace_object();
        inner[key.substr(dot + 1)] = int_of(job.counts(), key);
    }
    return manifest;
}

Record import_answer(const ImportJob& job, const ImportCounts& counts, std::int64_t elapsed_ms) {
    Record answer{{"ok", !job.failed()},
                  {"message", job.outcome().message},
                  {"directory", text_of_path(job.cache().directory())}};
    for (const ResultCount& count : counts.answer) {
        answer[count.key] = job.failed() ? 0 : int_of(job.counts(), count.manifest_key);
    }
    answer["elapsed_ms"] = elapsed_ms;
    for (const auto& [key, lines] : {std::pair("also_refused", &job.also_refused()),
                                     {"facts", &job.facts()},
                                     {"odd", &job.oddities()}}) {
        if (!lines->empty()) {
            answer[key] = List(lines->begin(), lines->end());
        }
    }
    if (job.failed()) {
        if (const std::string& detail = job.outcome().detail; !detail.empty()) {
            answer["detail"] = detail;
        }
        return answer;
    }
    for (const ResultCount& count : counts.success) {
        answer[count.key] = int_of(job.counts(), count.manifest_key);
    }
    // Replaces the message set above. The line is filled from the answer, so the success counts
    // must be in it by now; the generation is not yet.
    answer["message"] = with_counts(counts.closing_line, answer);
    if (counts.generation != 0) {
        answer["generation"] = counts.generation;
    }
    return answer;
}

std::string in_brackets(const std::vector<int>& numbers) {
    std::vector<std::string> texts;
    for (const int number : numbers) {
        texts.push_back(std::to_string(number));
    }
    return "[" + join_texts(texts, ", ") + "]";
}

std::string in_brackets(const std::vector<std::string>& texts) {
    // Joining puts quotes between the texts, and the outer pair is added here; without its own
    // case an empty list would read [""].
    return texts.empty() ? "[]" : "[\"" + join_texts(texts, "\", \"") + "\"]";
}

} // namespace tavrel
