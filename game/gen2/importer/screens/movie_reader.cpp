/*
 * Cuts runs of bytes out of the dump by searching for an end code within a limit. The results are
 * views into the dump's own bytes, so they must not outlive it.
 */
#include "game/gen2/importer/screens/movie_reader.h"

#include <algorithm>

#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// The bytes up to and including the end code, which must be one of the first `longest`.
ByteView run_to(const RomFile& rom, std::int64_t offset, int end, std::size_t longest) {
    // Must come first: subspan is undefined for an offset past the end.
    if (!rom.in_bounds(offset)) {
        return {};
    }
    ByteView run = rom.bytes().subspan(static_cast<std::size_t>(offset));
    // Clipped to what is left, since first() must not ask for more.
    run = run.first(std::min(run.size(), longest));
    const auto found = std::ranges::find(run, end);
    // A run that is found holds at least its end code, so empty can stand for failure.
    return found == run.end() ? ByteView() : ByteView(run.begin(), found + 1);
}

ByteView without_end(ByteView run) {
    // The guard keeps size() - 1 from wrapping round.
    return run.empty() ? run : run.first(run.size() - 1);
}

} // namespace

ByteView read_copyright_codes(const RomFile& rom, const LayoutProfile& layout) {
    return without_end(
        run_to(rom, layout.copyright.string, COPYRIGHT_STRING_TERMINATOR, COPYRIGHT_STRING_MAX));
}

ByteView read_title_tilemap(const RomFile& rom, const LayoutProfile& layout) {
    return without_end(
        run_to(rom, layout.title.tilemap, TITLE_TILEMAP_TERMINATOR, TITLE_TILEMAP_MAX));
}

ByteView read_credits_script(const RomFile& rom, const LayoutProfile& layout) {
    return run_to(rom, layout.credits.script, CREDITS_END, CREDITS_SCRIPT_MAX_BYTES);
}

ByteView read_credits_string(const RomFile& rom, const LayoutProfile& layout, int index) {
    return without_end(run_to(rom, credits_string_offset(rom, layout, index), Gen2Text::TERMINATOR,
                              CREDITS_STRING_MAX_BYTES));
}

} // namespace tavrel::Gen2Import
