/*
 * Runs import tasks made of tiny checks and steps over a ROM without bytes, and looks at the
 * result and the cache folder they leave. The steps hand records, sheets and counts to a Gen2Job,
 * and the fixture's import() joins such a job with a plan into a task, which a test drives with
 * step() or finish(). Tasks within a test work on the same cache folder, so an earlier import is
 * often the setting for the next: a refusal must spare it, a later failure must not leave it
 * usable. The last test looks at the real list of manifest sections instead.
 */
#include "game/gen2/importer/gen2_importer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/files.h"

namespace tavrel::Gen2Import {
namespace {

using testing::HasSubstr;

// One counter for all runs, outside the coroutine's own state: two runs of keep_species that took
// turns would disturb each other's count.
int long_rows = 0;

// Gives control back after each row. The list is handed to the job only after the loop, so a task
// dropped halfway has kept no species.
LongStep keep_species(Gen2Job& job) {
    // Two evolutions in each of three rows make the 6 that the result reports.
    const Record row{{"evolutions", List{1, 2}}, {"learnset", List{1}}, {"egg_moves", List{}}};
    List species;
    for (long_rows = 0; long_rows < 3; ++long_rows) {
        species.push_back(row);
        job.progress("species", long_rows + 1, 3);
        // A time budget of nothing is spent at once, so the pause below really does interrupt the
        // step, three times in all.
        job.work_for(std::chrono::milliseconds(0));
        co_await job.pause();
    }
    job.keep(RomCache::SPECIES, std::move(species));
}
void write_sheets(Gen2Job& job) {
    // 16 by 8 pixels are two tiles of 8 by 8. The pair comes back in the manifest as first_code
    // 128 and bits 1.
    job.write_sheet("font", PixelBuffer(16, 8, 3), {128, 1});
    job.write_atlas("front", PixelBuffer(56, 56), Record{{"cell", 56}});
    job.count("world_map_count", 7);
}
// Reports no error itself: the import has to notice that the list is empty.
void keep_nothing(Gen2Job& job) {
    job.keep(RomCache::SPECIES, List{});
}
Result sound(const RomFile&, const Gen2Layout::LayoutProfile&) {
    return {};
}
Result broken(const RomFile&, const Gen2Layout::LayoutProfile&) {
    return Result::refusal("A table is missing.");
}
Value title(const RomFile&, const Gen2Layout::LayoutProfile&) {
    return Record{};
}

Result misread(const RomFile&, const Gen2Layout::LayoutProfile&) {
    return Result::refusal("A name is another one.");
}
constexpr LayoutCheck SOUND[] = {{"sound", sound}};
// A sound check stands between two refusals, to show that checking goes on after the first: broken
// supplies the message, misread ends up in also_refused.
constexpr LayoutCheck BROKEN[] = {{"broken", broken}, {"sound", sound}, {"misread", misread}};
constexpr ImportStep STEPS[] = {{"species", keep_species}, {"sheets", write_sheets}};
constexpr ImportStep EMPTY_STEPS[] = {{"nothing", keep_nothing}};
// A section without a reader is filled from what the job gathered, as tiles is from write_sheet.
constexpr ManifestSection SECTIONS[] = {{"title", title}, {"atlases", nullptr}, {"tiles", nullptr}};

class Gen2ImporterTest : public testing::Test {
protected:
    // An empty ROM will do, as none of the checks, steps and readers above looks into it.
    std::unique_ptr<ImportTask> import(ImportPlan plan, ImportTask::Progress progress = {}) {
        return import_task(std::make_unique<Gen2Job>(RomFile::from_bytes({}, "belvan"),
                                                     std::make_shared<Gen2Layout::LayoutProfile>(),
                                                     cache_, std::move(progress)),
                           std::move(plan));
    }

    // Has to stand before cache_, whose path is made from it: members are built in this order and
    // destroyed in reverse.
    TemporaryFolder folder_;
    RomCache cache_{folder_.path() / "belvan_1"};
};

TEST_F(Gen2ImporterTest, WritesACacheThatCanBeOpened) {
    int calls = 0, after = 0;
    // The last part of the plan is called with the cache. The sum grows only if that is usable by
    // then, so 1 means one call, made once the cache was complete.
    ImportPlan plan{SOUND, STEPS, SECTIONS, [&](const RomCache& cache, auto) {
                        after += cache.is_usable();
                        return nullptr;
                    }};
    // Adds up done, not the number of calls: 1 + 2 + 3 = 6.
    const auto task = import(plan, [&](const std::string&, int done, int) { calls += done; });
    int pauses = 0;
    while (task->step()) {
        ++pauses;
    }
    EXPECT_GE(pauses, 3) << "a long step lets the window draw";
    EXPECT_EQ(calls, 6);
    EXPECT_EQ(after, 1);

    const Record& result = task->result();
    EXPECT_TRUE(flag_of(result, "ok"));
    EXPECT_EQ(int_of(result, "evolutions"), 6);
    EXPECT_TRUE(has(result, "bug_contestants"));
    EXPECT_THAT(text_of(result, "message"), HasSubstr("Imported 3 species, 0 moves"));
    EXPECT_THAT(text_of(result, "message"), HasSubstr(", 7 maps, "));
    // A brace in the text would be a placeholder that was never filled.
    EXPECT_THAT(text_of(result, "message"), Not(HasSubstr("{")));

    const Record manifest = cache_.read_manifest();
    EXPECT_TRUE(cache_.is_usable());
    EXPECT_EQ(manifest.size(), 47u);
    EXPECT_EQ(manifest.begin()->key(), "format_version");
    EXPECT_EQ(
        record_of(manifest, "tiles").at("font"),
        Value({{"width", 16}, {"height", 8}, {"tiles", 2}, {"first_code", 128}, {"bits", 1}}));
    // One byte for each pixel: 16 * 8 = 128.
    EXPECT_EQ(cache_.read_indices(RomCache::tile("font")), Bytes(128, 3));
    EXPECT_EQ(as_list(*cache_.read_json(RomCache::SPECIES)).size(), 3u);
}

TEST_F(Gen2ImporterTest, ARefusedDumpLeavesTheEarlierCache) {
    import({SOUND, STEPS, SECTIONS})->finish();
    // A copy, because the task is a temporary that ends with this statement.
    const Record result = import({BROKEN, STEPS, SECTIONS})->finish();
    // The fallbacks here and for evolutions are values that fail the test, so a missing field
    // cannot pass for false or 0.
    EXPECT_FALSE(flag_of(result, "ok", true));
    EXPECT_EQ(text_of(result, "message"), "A table is missing.");
    EXPECT_EQ(list_of(result, "also_refused"), List{"A name is another one."});
    EXPECT_EQ(int_of(result, "evolutions", -1), 0);
    EXPECT_FALSE(has(result, "bug_contestants"));
    EXPECT_TRUE(cache_.is_usable());
}

TEST_F(Gen2ImporterTest, AFailureOnTheWayLeavesNoCache) {
    import({SOUND, STEPS, SECTIONS})->finish();
    // The checks pass this time, so the import has begun to replace the earlier cache when it
    // fails.
    EXPECT_EQ(text_of(import({SOUND, EMPTY_STEPS, SECTIONS})->finish(), "message"),
              "Decoded no species.");
    EXPECT_EQ(cache_.state(), CacheState::INCOMPLETE) << "there was one";

    // A folder stands where a file should go.
    struct Case {
        std::string file, message;
    };
    for (const Case& c : {Case{RomCache::SPECIES, "Could not write species data."},
                          Case{RomCache::tile("font"), "Could not write the font."},
                          Case{RomCache::MANIFEST, "Could not write manifest."}}) {
        // Static, because a lambda without captures, as a step needs, can still reach it. It is
        // assigned on a line of its own since a static initialiser would run for the first case
        // only.
        static std::filesystem::path blocked;
        blocked = cache_.directory() / c.file;
        static constexpr ImportStep BLOCKED_STEPS[] = {{"block",
                                                        [](Gen2Job&) {
                                                            // Does nothing if no such file exists yet.
                                                            std::filesystem::remove(blocked);
                                                            // The folder gets something inside, so it can be
                                                            // neither replaced by a file nor taken away by a
                                                            // plain remove.
                                                            make_folder(blocked / "in the way");
                                                        }},
                                                       STEPS[0],
                                                       STEPS[1]};
        const Record result = import({SOUND, BLOCKED_STEPS, SECTIONS})->finish();
        EXPECT_EQ(text_of(result, "message"), c.message);
        EXPECT_THAT(text_of(result, "detail"), HasSubstr(c.file)) << "and why";
        // Nothing but the manifest's name may remain, which in the last case is the blocking
        // folder itself.
        for (const std::filesystem::path& left : entries_of(cache_.directory())) {
            EXPECT_EQ(left.filename(), RomCache::MANIFEST) << "it may have filled the disk";
        }
    }
}

TEST_F(Gen2ImporterTest, OneImportAtATimeAndNoneLeavesAHalf) {
    auto first = import({SOUND, STEPS, SECTIONS});
    while (!std::filesystem::exists(cache_.directory())) {
        // Stops the test if the import ends before its folder appears, as there would be no
        // running task to compete with.
        ASSERT_TRUE(first->step());
    }
    const Record second = import({SOUND, STEPS, SECTIONS})->finish();
    EXPECT_THAT(text_of(second, "message"), HasSubstr("Another tavrel is importing"));
    // The refused import must not clear away the folder that the first is still filling.
    EXPECT_TRUE(std::filesystem::exists(cache_.directory()));
    first.reset(); // as when the window is closed
    EXPECT_FALSE(std::filesystem::exists(cache_.directory()));
    // The dropped task must also have given up its claim on the cache, or this one would be
    // refused as well.
    EXPECT_TRUE(flag_of(import({SOUND, STEPS, SECTIONS})->finish(), "ok"));
}

TEST(Gen2ImportSteps, ManifestSectionsAreComplete) {
    // A set, so a key listed twice counts once and cannot make up for one that is gone.
    std::set<std::string_view> keys;
    for (const ManifestSection& section : manifest_sections()) {
        keys.insert(section.key);
    }
    EXPECT_EQ(keys.size(), 54u);
}

} // namespace
} // namespace tavrel::Gen2Import
