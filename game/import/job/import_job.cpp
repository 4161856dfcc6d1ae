/*
 * Holds the state of one import: its outcome, the rows waiting to be written, and notes on sheets,
 * atlases and oddities. Steps hand rows to keep(), later ones can read them through kept(), and
 * write_kept() puts them into the cache at the end. The first failure becomes the outcome, and
 * from then on the writing methods write nothing, so a caller need not test for failure before
 * each of them.
 */
#include "game/import/job/import_job.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/import/job/oddities.h"
#include "game/import/layout/field_table.h"

namespace tavrel {

namespace {

constexpr int TILE_SIDE = 8;

bool is_empty(const Value& rows) {
    return as_list(rows).empty() && as_record(rows).empty();
}

} // namespace

// The sections are only a span, so their table has to outlive the job.
ImportJob::ImportJob(RomFile dump, std::span<const KeptSection> sections, RomCache target,
                     ImportTask::Progress progress)
    : rom(std::move(dump)),
      sections_(sections),
      cache_(std::move(target)),
      progress_(std::move(progress)) {}

void ImportJob::fail(std::string message) {
    fail(Result::refusal(std::move(message)));
}

void ImportJob::fail(const Result& why) {
    // Later failures do not replace the first. Clearing ok makes the job count as failed even if
    // the given result says otherwise.
    if (!failed()) {
        outcome_ = why;
        outcome_.ok = false;
    }
}

void ImportJob::explain(const FactsGoneBy& facts) {
    add_facts(outcome_, facts);
}

// The first refusal becomes the outcome; later ones are gathered beside it as plain text, so that
// one run can tell several.
void ImportJob::refuse(Result why, const FactsGoneBy& facts) {
    if (facts.texts.empty()) {
        // One shared place makes a repeat, and the places of a repeat are not noted. After {A, B},
        // a refusal for {B, C} is dropped, but one for {C} still comes through.
        const bool repeats = std::ranges::any_of(facts.places, [this](const std::string& place) {
            return doubtful_places_.contains(place);
        });
        if (repeats) {
            return;
        }
        doubtful_places_.insert(facts.places.begin(), facts.places.end());
    }
    add_facts(why, facts);
    if (failed()) {
        also_refused_.push_back(why.message + (why.detail.empty() ? "" : " ") + why.detail);
    } else {
        fail(why);
    }
}

void add_facts(Result& refusal, const FactsGoneBy& facts) {
    const bool is_of_disk = !refusal.reason.empty(); // a refused dump has words alone
    if (const std::string named = facts.sentence(); !is_of_disk && !named.empty()) {
        refusal.detail += (refusal.detail.empty() ? "" : "\n") + named;
    }
}

void ImportJob::wonder_at(const Value& value, std::string_view where) {
    for (std::string& line : Oddities::in_values(value, where)) {
        wonder(std::move(line));
    }
}

void ImportJob::wonder_at_gaps(const Value& value, std::string_view where) {
    if (std::string line = Oddities::gaps_in(value, where); !line.empty()) {
        wonder(std::move(line));
    }
}

void ImportJob::progress(const char* stage, int done, int total) const {
    if (progress_) {
        progress_(stage, done, total);
    }
}

// For work done in one go: a total of 3 reports 1, 2 and 3 of 3 in a row, a total of 0 nothing.
void ImportJob::progress(const char* stage, std::size_t total) const {
    for (int done = 1; done <= static_cast<int>(total); ++done) {
        progress(stage, done, static_cast<int>(total));
    }
}

// The section has to be in the table, and one that has a refusal text may not be empty. Keeping a
// section again replaces its rows.
void ImportJob::keep(const char* section, Value rows) {
    const auto known = std::ranges::find(sections_, std::string_view(section), &KeptSection::file);
    if (known == sections_.end()) {
        fail(format_text("The import keeps no section %s.", section));
    } else if (*known->refusal && is_empty(rows)) {
        fail(known->refusal);
    } else {
        kept_[section] = std::move(rows);
    }
}

// Empty for a section that was not kept or is already written. The reference is good only until
// keep() replaces the section or write_kept() takes it out.
const List& ImportJob::kept(const char* section) const {
    static const Value NONE;
    const auto found = kept_.find(section);
    return as_list(found == kept_.end() ? NONE : found->second);
}

void ImportJob::write_kept() {
    for (const KeptSection& section : sections_) {
        // Taking the rows out means that a second call finds nothing left to write.
        auto kept = kept_.extract(section.file);
        if (kept.empty()) {
            continue;
        }
        // Has to come before the rows are moved into the cache.
        wonder_at(kept.mapped(), section.file);
        // An empty section is still written as plain JSON, but one with a side file is left out.
        if (!section.has_side_file) {
            write_json(section.file, std::move(kept.mapped()), section.what);
        } else if (!is_empty(kept.mapped())) {
            write_section(section.file, std::move(kept.mapped()), {}, section.what);
        }
    }
}

void ImportJob::write_sheet(std::string_view name, const PixelBuffer& pixels, SheetKind kind) {
    constexpr int TWO_BITS = 2;
    if (kind.bits == TWO_BITS && Oddities::is_shifted(pixels)) {
        wonder("The tiles of " + std::string(name) + " look as if read a byte off");
    }
    if (write_indices(RomCache::tile(name), pixels.pixels, "the font")) {
        // Entered only once the indices are written. Tiles are counted whole: 128 by 48 pixels
        // make 16 * 6 = 96.
        sheets_[name] = Record{{"width", pixels.width},
                               {"height", pixels.height},
                               {"tiles", pixels.width / TILE_SIDE * (pixels.height / TILE_SIDE)},
                               {"first_code", kind.first_code},
                               {"bits", kind.bits}};
    }
}

void ImportJob::write_atlas(std::string_view name, const PixelBuffer& pixels, Record entry,
                            std::string_view what) {
    if (failed()) {
        return;
    }
    Result result = cache_.write_indices(RomCache::pic(name), pixels.pixels);
    if (result.ok) {
        atlases_[name] = std::move(entry);
    } else if (what.empty()) {
        // Without a name for the atlas the failure is told as one of the pics; the rest of the
        // cache's result stays as it was.
        result.message = "Could not decode pics.";
        fail(result);
    } else {
        written(result, what);
    }
}

bool ImportJob::write_json(const std::string& file, Value value, std::string_view what) {
    return !failed() && written(cache_.write_json(file, value), what);
}

bool ImportJob::write_section(const std::string& file, Value value, SectionBytes bytes,
                              std::string_view what) {
    return !failed() &&
           written(cache_.write_section(file, std::move(value), std::move(bytes)), what);
}

bool ImportJob::write_section(const std::string& file, JsonText& rows, const SectionBytes& bytes,
                              std::string_view what) {
    return !failed() && written(cache_.write_section(file, rows, bytes), what);
}

bool ImportJob::write_payload_map(const std::string& file, const PayloadMap& map,
                                  std::string_view what) {
    return !failed() && written(cache_.write_payload_map(file, map), what);
}

bool ImportJob::write_indices(const std::string& file, ByteView indices, std::string_view what) {
    return !failed() && written(cache_.write_indices(file, indices), what);
}

bool ImportJob::written(const Result& result, std::string_view what) {
    if (!result.ok) {
        // Only the message is replaced, so the reason and detail that the cache gave reach the
        // outcome.
        Result failure = result;
        failure.message = "Could not write " + std::string(what) + ".";
        fail(failure);
    }
    return result.ok;
}

void ImportJob::work_for(std::chrono::milliseconds time) {
    // Counts from now, so step() has to call this before each piece of work.
    draw_at_ = std::chrono::steady_clock::now() + time;
}

} // namespace tavrel
