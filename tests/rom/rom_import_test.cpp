/*
 * Checks that an import picks its work by the generation of the dump's edition and turns down
 * editions that have no entry. A small task of three steps lets the tests see how progress and
 * result travel through finish().
 */
#include "game/rom/rom_import.h"

#include <gtest/gtest.h>

#include "game/rom/rom_registry.h"

namespace tavrel {
namespace {

class CountingImport : public ImportTask {
public:
    explicit CountingImport(Progress progress) : progress_(std::move(progress)) {}
    bool step() override {
        // Counts first, so the first report says 1 of 3. progress_ is called unchecked and must
        // hold a function.
        progress_("species", ++done_, 3);
        result_ = {{"ok", true}, {"species", done_}};
        // True asks for another step: the three answers are true, true and false.
        return done_ < 3;
    }
    const Record& result() const override { return result_; }

private:
    Progress progress_;
    int done_ = 0;
    Record result_;
};

RomImport second_generation_only() {
    return RomImport(
        {{RomRegistry::GEN2, [](const RomFile&) { return Result::success("Layout verified."); },
          [](const RomFile&, ImportTask::Progress progress) {
              return std::make_unique<CountingImport>(std::move(progress));
          }}});
}

TEST(RomImport, HandsADumpToItsGeneration) {
    const RomImport import = second_generation_only();
    // The dump is empty, so the id alone leads to the generation.
    const RomFile rom = RomFile::from_bytes({}, "corrith");
    int calls = 0;
    EXPECT_EQ(import.verify_layout(rom).message, "Layout verified.");
    const auto task = import.import_rom(rom, [&](const std::string&, int, int) { ++calls; });
    EXPECT_EQ(int_of(task->finish(), "species"), 3);
    EXPECT_EQ(calls, 3);
    // Bytes that are not there read as zero: size code 0 gives 32 KiB, and the stored checksum 0
    // differs from the 0xE7 that zeros add up to.
    EXPECT_EQ(import.describe_header(rom),
              "  cvk=$00  cart=$00  rom=32 KiB  ver=0\nheader checksum MISMATCH");
}

TEST(RomImport, RefusesWhatNobodyImports) {
    const RomImport import = second_generation_only();
    // No id, an unknown id, and one that the registry knows but this import does not serve.
    for (const std::string id : {"", "nobody", "falvik"}) {
        const RomFile rom = RomFile::from_bytes({}, id);
        const std::string message = "No importer for " + id + ".";
        EXPECT_FALSE(import.verify_layout(rom).ok);
        EXPECT_EQ(import.verify_layout(rom).message, message);
        // A refusal also comes as a task, so a caller can finish it without asking first.
        const Record result = import.import_rom(rom)->finish();
        // The default of true makes a result without "ok" fail the test.
        EXPECT_FALSE(flag_of(result, "ok", true));
        EXPECT_EQ(text_of(result, "message"), message);
    }
}

TEST(RomImport, WordsTheResult) {
    EXPECT_EQ(RomImport::ready_message({{"species", 251}}), "251 species are ready.");
    EXPECT_EQ(RomImport::ready_message({{"species", 251}, {"trainers", 67}}),
              "251 species and 67 trainer classes are ready.");
    EXPECT_EQ(RomImport::ready_message({{"species", 386}, {"trainers", 693}, {"generation", 3}}),
              "386 species and 693 trainers are ready.");
}

} // namespace
} // namespace tavrel
