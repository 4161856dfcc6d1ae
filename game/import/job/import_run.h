#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "game/import/job/import_job.h"
#include "game/import/layout/field_table.h"
#include "game/import/layout/layout_number.h"

/// How every import runs, whatever the generation: checks on the dump, steps that write the cache,
/// and its manifest last. A generation lists its checks, steps and manifest sections as plain
/// functions over its own job and layout, and hands them over as ImportWork.
namespace tavrel {

/// A step that can pause between two rows. Only the step function itself pauses, never a function
/// that it calls.
class LongStep {
public:
    struct promise_type {
        LongStep get_return_object() { return LongStep(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }
    };

    LongStep() = default;
    LongStep(LongStep&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    LongStep& operator=(LongStep&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~LongStep() {
        if (handle_) {
            handle_.destroy();
        }
    }

    /// Works up to the next pause; false once it has ended.
    bool go_on() {
        if (handle_ && !handle_.done()) {
            handle_.resume();
        }
        return handle_ && !handle_.done();
    }

    /// Works to the end at once.
    void finish() {
        while (go_on()) {
        }
    }

private:
    using Handle = std::coroutine_handle<promise_type>;
    explicit LongStep(Handle handle) : handle_(handle) {}
    Handle handle_;
};

/// One step, which works in one go or pauses.
template <typename Job>
struct StepFor {
    using Function = void(Job&);
    using Long = LongStep(Job&);

    constexpr StepFor(std::string_view step, Function* function) : name(step), run(function) {}
    constexpr StepFor(std::string_view step, Long* function) : name(step), start(function) {}

    std::string_view name;
    Function* run = nullptr; ///< one of the two
    Long* start = nullptr;

    /// A short step has run when this returns; a long one goes on from there.
    LongStep begin(Job& job) const {
        if (start) {
            return start(job);
        }
        run(job);
        return {};
    }

    void finish(Job& job) const { begin(job).finish(); }
};

/// One proof that a dump holds what its edition's layout says. A failed check words its own
/// message.
template <typename Layout>
struct CheckFor {
    using Function = Result(const RomFile&, const Layout&);
    using Long = LongStep(const RomFile&, const Layout&, Result&);

    std::string_view name;
    Function* run;
    Long* start = nullptr; ///< the same with pauses, where it takes long

    /// A short check has its result when this returns; a long one when its step has ended.
    LongStep begin(const RomFile& rom, const Layout& layout, Result& result) const {
        if (start) {
            return start(rom, layout, result);
        }
        result = run(rom, layout);
        return {};
    }
};

/// A part of the manifest, read from the dump in one go. Without a reader it lists what the steps
/// have written: pictures or sheets.
template <typename Layout>
struct SectionFor {
    using Reader = Value(const RomFile&, const Layout&);

    std::string_view key;
    Reader* read;
    bool whole = false; ///< an empty text or list in it is odd
};

template <typename Job, typename Layout>
void add_sections(Record& manifest, const Job& job, std::span<const SectionFor<Layout>> sections) {
    for (const SectionFor<Layout>& section : sections) {
        if (section.read) {
            manifest[section.key] = section.read(job.rom, job.layout);
        } else {
            manifest[section.key] = section.key == "tiles" ? job.sheets() : job.atlases();
        }
    }
}

/// Work on a finished cache that still counts as part of its import, such as cataloguing the world.
/// It may give null, and its outcome never fails the import.
using AfterImport =
    std::function<std::unique_ptr<ImportTask>(const RomCache&, ImportTask::Progress)>;

/// What an import does, in this order.
struct ImportWork {
    std::vector<std::function<LongStep(Result&)>> checks; ///< a dump that is refused costs nothing
    std::vector<std::function<LongStep()>> steps;
    std::function<Record()> manifest;
    AfterImport after;

    /// Names the facts that a failed check or step went by; may be missing.
    std::function<FactsGoneBy(const LayoutReads&)> facts_gone_by;

    /// What the import answers, of a job that may have failed.
    std::function<Record(std::int64_t elapsed_ms)> report;
};

/// Reads to the end, with the pauses of `reading`, and then tells the result that it has left.
LongStep tell_result(LongStep reading, const Result& read, Result& result);

/// A step that writes what a check of `job` has read and kept. Where nobody has checked, as in a
/// short import for tests, the check runs first.
template <typename Job, typename Kept, typename Read>
LongStep write_checked(Job& job, Kept& kept, LongStep (*check)(Job&, Result&),
                       LongStep (*write)(Job&, Read&)) {
    if (!kept) {
        Result result;
        LongStep reading = check(job, result);
        while (reading.go_on()) {
            co_await job.pause();
        }
        if (!result) {
            job.fail(result);
            co_return;
        }
    }
    const Kept read = std::move(kept);
    LongStep writing = write(job, *read);
    while (writing.go_on()) {
        co_await std::suspend_always();
    }
}

/// Clears the cache that an earlier import of the same dump has left once the checks have passed,
/// and leaves none if it fails later or is dropped half done: at most the word that there was one.
/// Two imports at a time are refused.
std::unique_ptr<ImportTask> import_task(std::unique_ptr<ImportJob> job, ImportWork work);

} // namespace tavrel
