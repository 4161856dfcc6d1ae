/*
 * Builds an artificial cartridge for each of three editions and runs the whole importer over it,
 * so the kit's writers and the importer's readers are held against each other. The topics write
 * first, then the cartridge is composed, and its dump goes through the checks, steps and sections.
 * A topic that reports itself unwritten is listed and does not fail the test; other errors in
 * checks and steps do.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/gen2_importer.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel::Gen2Import {
namespace {

/// What a kit cartridge still lacks, because either side of a topic has not been written.
bool is_open(const Result& result) {
    // This relies on the exact ending of the message, so rewording it turns open topics into
    // failures.
    return result.message.ends_with("has not been written yet.");
}

/// Every check, step and section by itself, so that one look tells what is missing.
TEST(Gen2KitImport, EveryTopicReadsWhatTheKitWrites) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        Gen2Kit kit(id);
        for (const Gen2Topic& topic : gen2_topics()) {
            topic.write(kit);
        }
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        // The layout is copied after the topics have run, so it includes what they entered in the
        // kit.
        const auto layout = std::make_shared<Gen2Layout::LayoutProfile>(kit.layout);
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        std::string open;

        for (const LayoutCheck& check : layout_checks()) {
            const Result result = check.run(rom, *layout);
            EXPECT_TRUE(result.ok || is_open(result))
                << id << " " << check.name << ": " << result.message;
            open += result.ok ? "" : std::string(check.name) + " ";
        }
        RomCache cache = RomCache::in_memory();
        for (const ImportStep& step : import_steps()) {
            // A job of its own keeps one step's failure from marking the next. Species are
            // imported first each time, while the cache is shared by all steps of an edition.
            ImportJob job(rom, layout, cache);
            import_species(job);
            step.finish(job);
            EXPECT_TRUE(!job.failed() || is_open(job.outcome()))
                << id << " " << step.name << ": " << job.outcome().message;
            open += job.failed() ? std::string(step.name) + " " : "";
        }
        for (const ManifestSection& section : manifest_sections()) {
            // A section that reads as null is only listed, and one without a reader is skipped.
            open += section.read && section.read(rom, *layout).is_null()
                        ? std::string(section.key) + " "
                        : "";
        }
        if (!open.empty()) {
            std::printf("%s still lacks: %s\n", id, open.c_str());
        }
    }
}

} // namespace
} // namespace tavrel::Gen2Import
