#pragma once

#include <chrono>
#include <coroutine>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/core/result.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/import_task.h"
#include "game/rom/rom_file.h"

namespace tavrel {

struct FactsGoneBy;

/// Rows that the cache keeps in a file of their own. A generation lists its own, in the order in
/// which they are written.
struct KeptSection {
    const char* file;
    const char* what;           ///< as in "Could not write ..."
    const char* refusal = "";   ///< ends the import if there are no rows
    bool has_side_file = false; ///< its rows hold bytes; without rows it has no files at all
};

/// Adds to what a refusal says the facts that it went by. What could not be written went by none.
void add_facts(Result& refusal, const FactsGoneBy& facts);

/// One import under way, as its steps see it: the dump, and where the results go. A generation's
/// own job adds where everything lies in the dump, and what its steps hand on to each other.
///
/// A step never cares for what happens to its results. A file that cannot be written, an empty
/// result that the game cannot do without: each ends the import with its own message, as fail()
/// does. Loops over much data may ask failed() to stop early.
class ImportJob {
public:
    ImportJob(RomFile dump, std::span<const KeptSection> sections, RomCache target,
              ImportTask::Progress progress = {});
    virtual ~ImportJob() = default;

    const RomFile rom;

    /// Ends the import after this step; the first message stays.
    void fail(std::string message);
    void fail(const Result& why);
    bool failed() const { return !outcome_.ok; }
    const Result& outcome() const { return outcome_; }

    /// Adds the facts that a refusal went by.
    void explain(const FactsGoneBy& facts);

    /// A check refuses the dump. The first one ends the import once all have run; the answer lists
    /// what the others say. A check that misses no text, but reads by a place that is in doubt
    /// since another one did so, may only repeat that: what it says waits for the next import.
    void refuse(Result why, const FactsGoneBy& facts);
    const std::vector<std::string>& also_refused() const { return also_refused_; }

    /// Something that looks odd and is imported all the same. The answer names it.
    void wonder(std::string what) { oddities_.push_back(std::move(what)); }
    void wonder_at(const Value& value, std::string_view where); ///< whatever is odd in it
    void wonder_at_gaps(const Value& value, std::string_view where);
    const std::vector<std::string>& oddities() const { return oddities_; }

    /// What there is to say of the edition's facts, a line for each. The answer repeats it.
    void tell_of_facts(std::vector<std::string> lines) { facts_ = std::move(lines); }
    const std::vector<std::string>& facts() const { return facts_; }

    /// For the progress bar; the stages have fixed names.
    void progress(const char* stage, int done, int total) const;

    /// A whole stage, whose work a check has done already.
    void progress(const char* stage, std::size_t total) const;

    /// In a long step, `co_await job.pause();` after each row lets the window draw when it is time.
    /// It costs next to nothing when it is not.
    auto pause() const {
        struct Pause {
            bool go_on;
            bool await_ready() const noexcept { return go_on; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const noexcept {}
        };
        return Pause{!is_time_to_draw()};
    }

    /// Rows of a section that the cache keeps in a file of its own, such as RomCache::MOVES:
    /// written once all steps have run.
    void keep(const char* section, Value rows);

    /// What an earlier step has kept: RomCache::SPECIES gives pictures their sizes.
    const List& kept(const char* section) const;

    /// A number for the manifest, under its key there.
    void count(const char* manifest_key, std::int64_t number) { counts_[manifest_key] = number; }

    /// Tiles for screens, as a strip or a picture of shade indexes. The manifest lists them under
    /// "tiles"; a later sheet of the same name replaces an earlier one. `bits` is the depth in the
    /// dump. To leave a sheet group out whole, decode all of it before you write the first.
    struct SheetKind {
        int first_code = 0, bits = 2;
    };
    void write_sheet(std::string_view name, const PixelBuffer& pixels, SheetKind kind);
    void write_sheet(std::string_view name, const PixelBuffer& pixels) {
        write_sheet(name, pixels, SheetKind());
    }

    /// Pictures of a set. The manifest lists them, with this entry, under "atlases". `what`, if it
    /// is given, completes the sentence "Could not write ...".
    void write_atlas(std::string_view name, const PixelBuffer& pixels, Record entry,
                     std::string_view what = {});

    // Any other file of the cache. `what` completes the sentence "Could not write ...". Move large
    // values in.

    bool write_json(const std::string& file, Value value, std::string_view what);
    bool write_section(const std::string& file, Value value, SectionBytes bytes,
                       std::string_view what);
    bool write_section(const std::string& file, JsonText& rows, const SectionBytes& bytes,
                       std::string_view what);
    bool write_payload_map(const std::string& file, const PayloadMap& map, std::string_view what);
    bool write_indices(const std::string& file, ByteView indices, std::string_view what);

    // For whoever runs the steps.

    /// Ends the import if something could not be written.
    bool written(const Result& result, std::string_view what);

    /// From now on pause() goes on for this long.
    void work_for(std::chrono::milliseconds time);
    void write_kept(); ///< nothing is kept afterwards
    const ImportTask::Progress& listener() const { return progress_; }
    const RomCache& cache() const { return cache_; }
    RomCache& cache() { return cache_; }
    const Record& counts() const { return counts_; }
    const Record& sheets() const { return sheets_; }
    const Record& atlases() const { return atlases_; }

private:
    bool is_time_to_draw() const { return std::chrono::steady_clock::now() >= draw_at_; }

    std::span<const KeptSection> sections_;
    RomCache cache_;
    ImportTask::Progress progress_;
    std::chrono::steady_clock::time_point draw_at_ = std::chrono::steady_clock::time_point::max();
    Result outcome_;
    std::vector<std::string> also_refused_, oddities_, facts_;
    std::set<std::string> doubtful_places_;
    std::map<std::string, Value, std::less<>> kept_;
    Record counts_, sheets_, atlases_;
};

} // namespace tavrel
