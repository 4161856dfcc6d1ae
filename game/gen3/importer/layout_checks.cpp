/*
 * Lists the checks in order and starts a single one within an import.
 */
#include "game/gen3/importer/layout_checks.h"

#include "game/gen3/importer/creatures/picture_reader.h"
#include "game/gen3/importer/creatures/trainer_reader.h"

namespace tavrel::Gen3Import {
namespace {

#define CHECK(name) \
    { #name, name }

// verify_pics is written out because its function has another name and two forms, one in steps and
// one at once.
constexpr LayoutCheck CHECKS[] = {
    CHECK(verify_header),
    CHECK(verify_species_names),
    CHECK(verify_species_info),
    CHECK(verify_dex_numbers),
    CHECK(verify_moves),
    CHECK(verify_type_names),
    CHECK(verify_matchups),
    CHECK(verify_learnsets),
    CHECK(verify_evolutions),
    CHECK(verify_items),
    CHECK(verify_abilities),
    CHECK(verify_dex_entries),
    {"verify_pics", check_pictures, check_pictures},
    CHECK(verify_trainers),
    CHECK(verify_world),
};
static_assert(std::size(CHECKS) == 15);

} // namespace

std::span<const LayoutCheck> layout_checks() {
    return CHECKS;
}

// Trainers and world are recognised by their function and read by one that is given the job to
// fill. For trainers the result already stands on return, with no step left to run.
LongStep begin_check(const LayoutCheck& check, Gen3Job& job, Result& result) {
    if (check.run == verify_world) {
        return check_world(job, result);
    }
    if (check.run == verify_trainers) {
        result = read_trainers(job.rom, job.layout, job.trainers);
        return {};
    }
    return check.begin(job.rom, job.layout, result);
}

} // namespace tavrel::Gen3Import
