#pragma once

#include <span>
#include <string_view>

/// A section is a run of a screen's entries that lie one after another in the dump. What an entry
/// holds and how far the next one is from it are told here, so that one reader walks them all.
namespace tavrel::Gen2Layout {

enum class SectionKind {
    LZ_TILES, ///< compressed tiles of two bits a pixel
    TILES,    ///< the same as they are
    LZ_MAP,   ///< compressed codes or attributes of a tile map
    MAP,      ///< the same as they are
    PALETTES, ///< four colours each, as they are
};

/// What lies between the end of an entry and the next.
enum class SectionGap {
    NONE,
    LENGTH_TO_16,   ///< an entry's length is rounded up to a multiple of 16, wherever it starts
    ZEROS,          ///< any zero bytes
    ZEROS_AFTER_LZ, ///< the same, but only behind compressed entries
};

struct SectionRow {
    std::string_view name;
    SectionKind kind;
    int count; ///< tiles, bytes of a map, palettes

    /// Bytes of the entry, once it is unpacked.
    constexpr int size() const {
        switch (kind) {
            case SectionKind::LZ_TILES:
            case SectionKind::TILES:
                return count * 16;
            case SectionKind::PALETTES:
                return count * 8;
            case SectionKind::LZ_MAP:
            case SectionKind::MAP:
                break;
        }
        return count;
    }

    constexpr bool compressed() const {
        return kind == SectionKind::LZ_TILES || kind == SectionKind::LZ_MAP;
    }
};

struct Section {
    SectionGap gap;
    std::span<const SectionRow> rows;
};

} // namespace tavrel::Gen2Layout
