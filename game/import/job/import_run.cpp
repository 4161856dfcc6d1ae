/*
 * Runs an import as a coroutine that works in pieces: step() resumes run() until it suspends, and
 * asks for the answer once it has ended. run() takes the dump through the checks, clears the old
 * cache under a lock, runs the steps, and writes the kept rows and then the manifest. Failures are
 * noted in the job, which run() asks between these stages. reads_ is emptied before each check and
 * step, so a refusal names the facts of that one alone.
 */
#include "game/import/job/import_run.h"

#include <future>

#include "game/core/files/files.h"
#include "game/core/files/folder_lock.h"

namespace tavrel {
namespace {

using std::chrono::steady_clock;

/// How long an import works before it lets the window draw.
constexpr std::chrono::milliseconds PIECE(10);

class RunningImport : public ImportTask {
public:
    RunningImport(std::unique_ptr<ImportJob> job, ImportWork work)
        : job_(std::move(job)), work_(std::move(work)), course_(run(*job_)) {}

    bool step() override {
        const LayoutReads::Listening listening(reads_);
        job_->work_for(PIECE);
        const bool more = course_.go_on();
        // Further calls after the end find the answer in place and do not build it again.
        if (!more && result_.empty()) {
            result_ = work_.report(elapsed_ms_);
        }
        return more;
    }

    const Record& result() const override { return result_; }

private:
    LongStep run(ImportJob& job);

    FactsGoneBy facts_gone_by() const {
        return work_.facts_gone_by ? work_.facts_gone_by(reads_) : FactsGoneBy();
    }

    std::unique_ptr<ImportJob> job_;
    ImportWork work_;
    LayoutReads reads_; // of one check or step
    std::int64_t elapsed_ms_ = 0;
    Record result_;
    // Must stay the last member: it is built from job_ and destroyed before it, and its frame can
    // hold a Leftovers that still clears the job's cache.
    LongStep course_;
};

/// Removes what an earlier import has left and makes room for this one.
void renew_cache(ImportJob& job) {
    const std::string folder = text_of_path(job.cache().directory());
    if (const Result cleared = job.cache().clear(); !cleared.ok) {
        job.fail("Could not clear " + folder + ".");
    } else if (const Result prepared = job.cache().prepare(); !prepared.ok) {
        job.fail("Could not create " + folder + ".");
    }
}

/// What an import leaves that does not come to its end, by itself or because the program closes,
/// is of no use and may have filled the disk.
struct Leftovers {
    RomCache& cache;
    bool useful = false;
    ~Leftovers() {
        if (!useful) {
            cache.clear();
        }
    }
};

LongStep RunningImport::run(ImportJob& job) {
    const steady_clock::time_point start = steady_clock::now();
    if (job.failed()) {
        co_return;
    }
    for (const auto& check : work_.checks) {
        Result result;
        reads_.forget();
        LongStep checking = check(result);
        // A check may suspend without a look at the clock, as tell_result() does, so the clock is
        // asked here.
        while (checking.go_on()) {
            co_await job.pause();
        }
        if (!result.ok) {
            job.refuse(std::move(result), facts_gone_by());
        }
        co_await job.pause();
    }
    if (job.failed()) {
        co_return;
    }
    const std::filesystem::path caches = job.cache().directory().parent_path();
    make_folder(caches);
    // Lies on the parent folder, so it also keeps out the import of another dump whose cache is
    // beside this one. Declared before leftovers, it is released after they are cleared.
    const FolderLock lock(caches);
    if (!lock.held()) {
        job.fail("Another tavrel is importing a cartridge. Try again when it is done.");
        co_return;
    }
    while (job.cache().clear_one()) {
        co_await job.pause();
    }
    renew_cache(job);
    if (job.failed()) {
        co_return;
    }
    // Set up after the checks, so a refused dump leaves an earlier cache as it was.
    Leftovers leftovers{job.cache()};
    for (const auto& begin : work_.steps) {
        if (job.failed()) {
            break;
        }
        reads_.forget();
        LongStep step = begin();
        while (step.go_on()) {
            co_await std::suspend_always();
        }
        if (job.failed()) {
            job.explain(facts_gone_by());
        }
        co_await job.pause();
    }
    if (!job.failed()) {
        job.write_kept();
        co_await job.pause();
    }
    if (!job.failed()) {
        reads_.forget();
        Record whole = work_.manifest();
        for (const std::string& text : reads_.texts()) {
            job.wonder("the dump reads otherwise than " + text); // what hangs on it is left out
        }
        // The disk takes its time, in which the window goes on.
        std::future<Result> written = std::async(
            std::launch::async, [cache = job.cache(), manifest = std::move(whole)]() mutable {
                return cache.write_json(RomCache::MANIFEST, manifest);
            });
        // Waits up to 10 ms in each step(). If the import is dropped here, the future's destructor
        // first waits for the writer, and then Leftovers clears what it wrote.
        while (written.wait_for(PIECE) != std::future_status::ready) {
            co_await std::suspend_always();
        }
        job.written(written.get(), "manifest");
    }
    if (job.failed()) {
        while (job.cache().clear_one()) {
            co_await job.pause();
        }
        co_return;
    }
    // Comes before the work that follows: the manifest is written, so closing the program during
    // that work keeps the cache.
    leftovers.useful = true;
    if (work_.after) {
        const auto rest = work_.after(job.cache(), job.listener());
        while (rest && rest->step()) {
            co_await std::suspend_always();
        }
    }
    const auto elapsed = steady_clock::now() - start;
    elapsed_ms_ = std::chrono::duration_cast<std::chrono::milliseconds>(elapsed).count();
}

} // namespace

LongStep tell_result(LongStep reading, const Result& read, Result& result) {
    while (reading.go_on()) {
        co_await std::suspend_always();
    }
    // Copied at the end, since the reading fills `read` as it goes. Both references must outlive
    // this coroutine.
    result = read;
}

std::unique_ptr<ImportTask> import_task(std::unique_ptr<ImportJob> job, ImportWork work) {
    return std::make_unique<RunningImport>(std::move(job), std::move(work));
}

} // namespace tavrel
