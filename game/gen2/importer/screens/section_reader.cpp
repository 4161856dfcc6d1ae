/*
 * Reads a run of entries that follow one another in the dump, with only the first one's offset
 * known. Each entry's length there leads to the next, so the rows must be listed in dump order.
 * The unpacked entries are then written by kind, tiles as sheets and maps as index files.
 */
#include "game/gen2/importer/screens/section_reader.h"

#include "game/gen2/layout/screens/cutscenes.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

bool is_map(const SectionRow& row) {
    return row.kind == SectionKind::MAP || row.kind == SectionKind::LZ_MAP;
}

bool is_tiles(const SectionRow& row) {
    return row.kind == SectionKind::TILES || row.kind == SectionKind::LZ_TILES;
}

/// From an entry's start to that of the next one.
std::int64_t distance_to_next(const RomFile& rom, std::int64_t offset, std::int64_t taken,
                              const SectionRow& row, SectionGap gap) {
    constexpr std::int64_t STEP = INTRO_ENTRY_ALIGN;
    if (gap == SectionGap::LENGTH_TO_16) {
        // Rounds the length up, not the address. With a step of 16, a length of 33 becomes (33 +
        // 15) / 16 * 16 = 48, and 32 stays 32.
        return (taken + STEP - 1) / STEP * STEP;
    }
    // Padding has no stored length, so zeros are skipped until another byte or the end of the
    // dump. This needs the next entry to begin with a byte other than zero.
    if (gap == SectionGap::ZEROS || (gap == SectionGap::ZEROS_AFTER_LZ && row.compressed())) {
        while (rom.in_bounds(offset + taken) && rom.u8(offset + taken) == 0) {
            ++taken;
        }
    }
    return taken;
}

} // namespace

SectionData read_section(const RomFile& rom, std::int64_t offset, const Section& section) {
    Gen2Lz lz;
    SectionData data;
    for (const SectionRow& row : section.rows) {
        Bytes entry =
            row.compressed() ? lz.decompress(rom.bytes(), offset) : rom.slice(offset, row.size());
        // A wrong size also makes the next offset doubtful, so the entries already read are
        // dropped too.
        if (entry.size() != static_cast<std::size_t>(row.size())) {
            return {};
        }
        // Bytes used in the dump, not the unpacked size; consumed() must be read before the next
        // row is unpacked.
        const std::int64_t taken = row.compressed() ? lz.consumed() : row.size();
        offset += distance_to_next(rom, offset, taken, row, section.gap);
        // The key is a view of the row's name and does not own it, so the name must outlive the
        // returned map.
        data[row.name] = std::move(entry);
    }
    return data;
}

// An absent section has no entries to find, so nothing is written for it.
void write_section_sheets(Gen2Job& job, std::string_view prefix, const Section& section,
                          const SectionData& data) {
    for (const SectionRow& row : section.rows) {
        const auto entry = data.find(row.name);
        if (entry != data.end() && is_tiles(row)) {
            job.write_sheet(std::string(prefix) + std::string(row.name),
                            VellTiles::decode_2bpp_strip(entry->second, 0, row.count));
        }
    }
}

void write_section_maps(Gen2Job& job, std::string_view prefix, const Section& section,
                        const SectionData& data) {
    for (const SectionRow& row : section.rows) {
        const auto entry = data.find(row.name);
        if (entry != data.end() && is_map(row)) {
            // Map entries go out as the bytes they are, without tile decoding.
            job.write_indices(RomCache::tile(std::string(prefix) + std::string(row.name)),
                              entry->second, "a screen's tile map");
        }
    }
}

// Follows the section's rows, whereas SectionData sorts its keys by name.
List map_names(const Section& section) {
    List names;
    for (const SectionRow& row : section.rows) {
        if (is_map(row)) {
            names.emplace_back(row.name);
        }
    }
    return names;
}

} // namespace tavrel::Gen2Import
