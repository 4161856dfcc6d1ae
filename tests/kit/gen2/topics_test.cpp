/*
 * Runs importer checks on dumps that hold just the topics named for them, which shows that those
 * topics need no other writer. expect_sound() takes a KitDump and applies each check to its rom
 * and layout; the temporary dump lives until that call has ended.
 */
#include <gtest/gtest.h>

#include "game/gen2/importer/layout_checks.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

void expect_sound(const KitDump& dump, std::initializer_list<LayoutCheck::Function*> checks) {
    for (const auto& check : checks) {
        const Result result = check(dump.rom(), *dump.layout);
        EXPECT_TRUE(result.ok) << result.message;
    }
}

TEST(Gen2KitTopics, PassTheImportersChecksOnTheirOwn) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        expect_sound(KitDump(id, {write_names}),
                     {verify_name_input_chars, verify_mail, verify_intro_text,
                      verify_string_buffer_pointers});
        expect_sound(KitDump(id, {write_moves, write_items, write_species, write_town_map}),
                     {verify_species_names, verify_base_stats, verify_evos_attacks,
                      verify_egg_moves, verify_velldex, verify_town_map});
    }
}

} // namespace
} // namespace tavrel::Gen2Import
