#include "game/gen2/importer/gen2_importer.h"

#include "game/gen2/importer/manifest.h"
#include "game/gen2/layout/layouts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace Gen2Import {

std::unique_ptr<ImportTask> import_task(std::unique_ptr<Gen2Job> owned, ImportPlan plan) {
    Gen2Job& job = *owned;
    ImportWork work;
    for (const LayoutCheck& check : plan.checks) {
        work.checks.push_back([&job, check] { return check.run(job.rom, job.layout); });
    }
    for (const ImportStep& step : plan.steps) {
        work.steps.push_back([&job, step] { return step.begin(job); });
    }
    work.steps.push_back([&job] {
        count_kept(job);
        return LongStep();
    });
    work.manifest = [&job, sections = plan.sections] { return make_manifest(job, sections); };
    work.after = std::move(plan.after);
    work.report = [&job](std::int64_t elapsed_ms) {
        return job.failed() ? failure_result(job) : success_result(job, elapsed_ms);
    };
    return tavrel::import_task(std::move(owned), std::move(work));
}

} // namespace Gen2Import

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
        auto job = std::make_unique<Gen2Job>(
            rom, layout.ok ? layout.profile : std::make_shared<Gen2Layout::LayoutProfile>(),
            RomCache(RomCache::directory_for(folders, rom.id(), rom.sha1())), std::move(progress));
        if (!layout.ok) {
            job->fail(layout);
        }
        ImportPlan plan;
        if (*verified && (*verified)->bytes().data() == rom.bytes().data() &&
            (*verified)->id() == rom.id()) {
            plan.checks = {};
        }
        verified->reset();
        plan.after = after;
        return import_task(std::move(job), std::move(plan));
    };
    return {RomRegistry::GEN2, verify, import_rom};
}

} // namespace tavrel
