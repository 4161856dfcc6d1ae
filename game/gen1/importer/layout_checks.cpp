#include "game/gen1/importer/layout_checks.h"

#include <array>

#include "game/gen1/layout/layouts.h"

namespace tavrel::Gen1Import {
namespace {

constexpr std::array<LayoutCheck, 0> CHECKS = {};

} // namespace

std::span<const LayoutCheck> layout_checks() {
    return CHECKS;
}

Result verify_layout(const RomFile& rom, const EditionFacts& facts) {
    const Gen1Layout::LayoutResult layout = Gen1Layout::for_id(rom.id(), facts);
    if (!layout.ok) {
        return layout;
    }
    return verify_layout(rom, *layout.profile);
}

Result verify_layout(const RomFile& rom, const Gen1Layout::LayoutProfile& layout,
                     std::span<const LayoutCheck> checks) {
    for (const LayoutCheck& check : checks) {
        Result result = check.run(rom, layout);
        if (!result.ok) {
            return result;
        }
    }
    return Result::success("Layout verified.");
}

} // namespace tavrel::Gen1Import
