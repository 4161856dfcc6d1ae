#pragma once

#include <map>
#include <span>
#include <string>

#include "cartridge_kit/gen3/gen3_kit.h"

namespace tavrel {

/// Turns what happens on the wide handheld's maps into its script code.
/// country/wide/places/sedge.txt explains the words to writers.
///
/// What a file calls "fisher" gets the label "FILE.fisher". `people` are the numbers of those who
/// stand on the file's maps, by name.
void place_wide_scripts(Gen3Kit& kit, const std::string& file, std::span<const SourceLine> lines,
                        const std::map<std::string, int, std::less<>>& people);

/// Lines as the handheld's box shows them: two at once, each further one after a button, and a
/// blank line begins a new box.
std::string wide_speech(Gen3Kit& kit, const std::string& file, std::span<const SourceLine> lines);

} // namespace tavrel
