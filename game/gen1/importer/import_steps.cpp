#include "game/gen1/importer/import_steps.h"

#include <array>

namespace tavrel::Gen1Import {
namespace {

constexpr std::array<ImportStep, 0> STEPS = {};

constexpr std::array<ManifestSection, 0> SECTIONS = {};

} // namespace

std::span<const ImportStep> import_steps() {
    return STEPS;
}

std::span<const ManifestSection> manifest_sections() {
    return SECTIONS;
}

} // namespace tavrel::Gen1Import
