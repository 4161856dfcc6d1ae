#pragma once

#include <memory>

#include "game/core/files/folders.h"
#include "game/import/job/import_report.h"
#include "game/import/job/import_run.h"
#include "game/import/layout/field_table.h"
#include "game/rom/rom_import.h"

/// The import of a generation from its lists. Each has a Job, a LayoutProfile and a Plan.
namespace tavrel {

class EditionFacts;

/// What an import does, in this order; tests hand in less. Each generation names its own lists.
template <auto CHECKS, auto STEPS, auto SECTIONS, auto COUNTS>
struct ImportPlanOf {
    decltype(CHECKS()) checks = CHECKS();
    decltype(STEPS()) steps = STEPS();
    decltype(SECTIONS()) sections = SECTIONS();
    AfterImport after = {};
    ImportCounts counts = COUNTS();
};

/// The facts that a check or step went by, by the table of its generation's layout.
template <typename Layout>
FactsGoneBy facts_behind(const Layout& layout, const LayoutReads& reads) {
    return facts_gone_by(fields_of(const_cast<Layout&>(layout)),
                         reads); // only looks where they lie
}

/// Texts that begin behind their first letter, as they do when their fact is a byte off.
template <typename Layout>
std::vector<std::string> broken_words(const RomFile& rom, const Layout& layout) {
    constexpr auto is_letter = [](int code) { return code >= 0x80 && code < 0xBA; };
    std::vector<std::string> lines;
    for (const LayoutField& field : fields_of(const_cast<Layout&>(layout))) {
        const int at = *field.place;
        const int before = at > 0 ? rom.u8(at - 1) : -1;
        if (field.kind == FactKind::TEXT && is_letter(before) && is_letter(rom.u8(at))) {
            lines.push_back("layout." + field.path + " begins in the middle of a text");
        }
    }
    return lines;
}

/// Whether a layout fits the dump: the result of the first check that fails. The dump's digest is
/// known already, so a failure means wrong facts or a fault of ours, not a bad dump.
template <typename Layout>
Result verify_dump(const RomFile& rom, const Layout& layout,
                   std::span<const CheckFor<Layout>> checks) {
    const RomFile dump = [&] {
        if constexpr (requires { layout.words; }) {
            return rom.speaking(layout.words);
        }
        return rom;
    }();
    LayoutReads reads;
    const LayoutReads::Listening listening(reads);
    for (const CheckFor<Layout>& check : checks) {
        reads.forget();
        Result result = check.run(dump, layout);
        if (!result.ok) {
            add_facts(result, facts_behind(layout, reads));
            return result;
        }
    }
    return Result::success("Layout verified.");
}

/// Each generation declares begin_check() beside its job: a check may keep what it has read.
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
        job.wonder_at(manifest, "manifest");
        for (const auto& section : sections) {
            if (section.whole) {
                job.wonder_at_gaps(manifest[section.key], section.key);
            }
        }
        manifest["complete"] = true;
        return manifest;
    };
    work.after = std::move(plan.after);
    work.facts_gone_by = [&job](const LayoutReads& reads) {
        return facts_behind(job.layout, reads);
    };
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
        std::vector<std::string> lines = layout.faults;
        lines.insert(lines.end(), layout.remarks.begin(), layout.remarks.end());
        job->tell_of_facts(std::move(lines));
        if (layout.ok) {
            for (std::string& line : broken_words(rom, *layout.profile)) {
                job->wonder(std::move(line));
            }
        }
        return import_by_plan(std::move(job), plan);
    };
    return {generation, verify, import_rom};
}

} // namespace tavrel
