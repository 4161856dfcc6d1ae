#pragma once

#include <memory>

#include "game/core/files/folders.h"
#include "game/import/job/import_report.h"
#include "game/import/job/import_run.h"
#include "game/rom/rom_import.h"

/// The import of a generation from its lists. Each has a Job, a LayoutProfile, and a Plan of
/// checks, steps and manifest sections, in this order, and what it counts; tests hand in less.
namespace tavrel {

class EditionFacts;

/// Whether a layout fits the dump: the result of the first check that fails. The dump's digest is
/// known already, so a failure means wrong facts or a fault of ours, not a bad dump.
template <typename Layout>
Result verify_dump(const RomFile& rom, const Layout& layout,
                   std::span<const CheckFor<Layout>> checks) {
    for (const CheckFor<Layout>& check : checks) {
        Result result = check.run(rom, layout);
        if (!result.ok) {
            return result;
        }
    }
    return Result::success("Layout verified.");
}

/// Checks the dump that a job imports. A generation whose steps go on with what a check has read
/// declares its own beside its job.
template <typename Job, typename Layout>
LongStep begin_check(const CheckFor<Layout>& check, Job& job, Result& result) {
    return check.begin(job.rom, job.layout, result);
}

template <typename Job, typename Plan>
std::unique_ptr<ImportTask> import_by_plan(std::unique_ptr<Job> owned, Plan plan) {
    Job& job = *owned;
    ImportWork work;
    for (const auto& check : plan.checks) {
        work.checks.push_back(
            [&job, check](Result& result) { return begin_check(check, job, result); });
    }
    for (const auto& step : plan.steps) {
        work.steps.push_back([&job, step] { return step.begin(job); });
    }
    work.steps.push_back([&job, counts = plan.counts] {
        count_kept(job, counts);
        return LongStep();
    });
    work.manifest = [&job, counts = plan.counts, sections = plan.sections] {
        Record manifest = manifest_head(job, counts);
        add_sections(manifest, job, sections);
        manifest["complete"] = true;
        return manifest;
    };
    work.after = std::move(plan.after);
    work.report = [&job, counts = plan.counts](std::int64_t elapsed_ms) {
        return import_answer(job, counts, elapsed_ms);
    };
    return tavrel::import_task(std::move(owned), std::move(work));
}

/// How dumps of a generation are imported, for RomImport. `layout_for` is its Layout::for_id().
/// Folders and facts must live on.
template <typename Job, typename Plan, typename LayoutResult>
RomImporter importer_by_plan(int generation, const Folders& folders, const EditionFacts& facts,
                             LayoutResult (*layout_for)(std::string_view, const EditionFacts&),
                             Plan plan) {
    const auto verify = [&facts, layout_for, checks = plan.checks](const RomFile& rom) -> Result {
        const LayoutResult layout = layout_for(rom.id(), facts);
        return layout.ok ? verify_dump(rom, *layout.profile, checks) : Result(layout);
    };
    const auto import_rom = [&folders, &facts, layout_for, plan = std::move(plan)](
                                const RomFile& rom, ImportTask::Progress progress) {
        using Profile = std::remove_const_t<typename decltype(LayoutResult::profile)::element_type>;
        const LayoutResult layout = layout_for(rom.id(), facts);
        auto job = std::make_unique<Job>(
            rom, layout.ok ? layout.profile : std::make_shared<Profile>(),
            RomCache(RomCache::directory_for(folders, rom.id(), rom.sha1())), std::move(progress));
        if (!layout.ok) {
            job->fail(layout);
        }
        return import_by_plan(std::move(job), plan);
    };
    return {generation, verify, import_rom};
}

} // namespace tavrel
