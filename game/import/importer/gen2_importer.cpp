/*
 * Turns a dump into a cache folder, a small piece at a time. The importer made here verifies a
 * dump or starts a task for it; the task drives a coroutine that checks the layout, renews the
 * cache, runs the plan's steps, writes the kept sections and then the manifest. Failures are noted
 * in the job, where the coroutine looks between steps in order to leave early. step() has to be
 * called until it returns false; until then result() is empty.
 */
#include "game/import/importer/gen2_importer.h"

#include "game/core/files.h"
#include "game/import/importer/manifest.h"
#include "game/import/layout/layouts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace Gen2Import {
namespace {

using std::chrono::steady_clock;

/// How long an import works before it lets the window draw.
constexpr std::chrono::milliseconds PIECE(10);

class Gen2ImportTask : public ImportTask {
public:
    Gen2ImportTask(std::unique_ptr<ImportJob> job, ImportPlan plan)
        : job_(std::move(job)), plan_(std::move(plan)), work_(run(*job_)) {}

    bool step() override {
        job_->work_for(PIECE);
        const bool more = work_.go_on();
        // Built once, so that a call after the end does not replace the result.
        if (!more && result_.empty()) {
            result_ = job_->failed() ? failure_result(*job_) : success_result(*job_, elapsed_ms_);
        }
        return more;
    }

    const Record& result() const override { return result_; }

private:
    LongStep run(ImportJob& job);

    std::unique_ptr<ImportJob> job_;
    ImportPlan plan_;
    std::int64_t elapsed_ms_ = 0;
    Record result_;
    // Declared last, so that it is built after the job and the plan that the coroutine refers to,
    // and destroyed before them.
    LongStep work_;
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

LongStep Gen2ImportTask::run(ImportJob& job) {
    const steady_clock::time_point start = steady_clock::now();
    for (const LayoutCheck& check : plan_.checks) {
        if (job.failed()) {
            co_return;
        }
        if (const Result result = check.run(job.rom, job.layout); !result.ok) {
            // The loop leaves at its next turn. If this was the last check, the test below keeps a
            // refused dump from wiping the earlier cache.
            job.fail(result);
        }
        co_await job.pause();
    }
    if (!job.failed()) {
        renew_cache(job);
    }
    for (const ImportStep& step : plan_.steps) {
        if (job.failed()) {
            co_return;
        }
        if (step.run) {
            step.run(job);
        } else {
            LongStep long_step = step.start(job);
            while (long_step.go_on()) {
                // The inner step cannot suspend this coroutine by itself, so its pauses are passed
                // on here.
                co_await std::suspend_always();
            }
        }
        co_await job.pause();
    }
    // write_kept() takes the rows out of the job, so they have to be counted first.
    count_kept(job);
    job.write_kept();
    co_await job.pause();
    if (job.failed()) {
        co_return;
    }
    if (!job.write_json(RomCache::MANIFEST, make_manifest(job, plan_.sections), "manifest")) {
        co_return;
    }
    if (plan_.after) {
        const auto rest = plan_.after(job.cache(), job.listener());
        while (rest && rest->step()) {
            co_await std::suspend_always();
        }
    }
    const auto elapsed = steady_clock::now() - start;
    elapsed_ms_ = std::chrono::duration_cast<std::chrono::milliseconds>(elapsed).count();
}

} // namespace

std::unique_ptr<ImportTask> import_task(std::unique_ptr<ImportJob> job, ImportPlan plan) {
    return std::make_unique<Gen2ImportTask>(std::move(job), std::move(plan));
}

} // namespace Gen2Import

// The importer holds folders and facts by reference, so both have to outlive it.
RomImporter gen2_importer(const Folders& folders, const EditionFacts& facts, AfterImport after) {
    using namespace Gen2Import;

    // Whoever verifies a dump mostly imports it next: what has just passed is not checked again.
    const auto verified = std::make_shared<std::optional<RomFile>>();
    const auto verify = [&facts, verified](const RomFile& rom) {
        const Result result = verify_layout(rom, facts);
        *verified = result.ok ? std::optional(rom) : std::nullopt;
        return result;
    };
    const auto import_rom = [&folders, &facts, after = std::move(after), verified](
                                const RomFile& rom, ImportTask::Progress progress) {
        const Gen2Layout::LayoutResult layout = Gen2Layout::for_id(rom.id(), facts);
        // A dump without a known layout still gets a job, with an empty profile, so that the
        // refusal reaches the caller through the task's result.
        auto job = std::make_unique<ImportJob>(
            rom, layout.ok ? layout.profile : std::make_shared<Gen2Layout::LayoutProfile>(),
            RomCache(RomCache::directory_for(folders, rom.id(), rom.sha1())), std::move(progress));
        if (!layout.ok) {
            job->fail(layout);
        }
        ImportPlan plan;
        // The buffer itself has to be the same, so an equal dump loaded anew is checked again.
        if (*verified && (*verified)->bytes().data() == rom.bytes().data() &&
            (*verified)->id() == rom.id()) {
            plan.checks = {};
        }
        // One verification spares one import its checks; after that the copy of the dump is let
        // go.
        verified->reset();
        plan.after = after;
        return import_task(std::move(job), std::move(plan));
    };
    return {RomRegistry::GEN2, verify, import_rom};
}

} // namespace tavrel
