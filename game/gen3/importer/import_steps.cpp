/*
 * Holds the steps and the manifest sections of this import as two ordered tables.
 */
#include "game/gen3/importer/import_steps.h"

#include "game/gen3/importer/creatures/trainer_reader.h"

namespace tavrel::Gen3Import {
namespace {

// Takes the name from the function itself, so the two cannot differ.
#define STEP(name) ImportStep(#name, name)

constexpr ImportStep STEPS[] = {
    STEP(import_species), STEP(import_pics),      STEP(import_trainers),
    STEP(import_moves),   STEP(import_types),     STEP(import_matchups),
    STEP(import_items),   STEP(import_abilities), STEP(import_world),
};

// "atlases" only holds its place in the order; it has no function here.
constexpr ManifestSection SECTIONS[] = {
    {"trainer_palettes", read_trainer_palettes},
    {"atlases", nullptr},
};

} // namespace

std::span<const ImportStep> import_steps() {
    return STEPS;
}

std::span<const ManifestSection> manifest_sections() {
    return SECTIONS;
}

} // namespace tavrel::Gen3Import
