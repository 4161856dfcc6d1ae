#pragma once

#include <map>
#include <string>

#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {

/// All screens of these topics, in a dump that serves all tests.
inline const KitDump& screens(const std::string& id) {
    static std::map<std::string, std::unique_ptr<KitDump>> dumps;
    std::unique_ptr<KitDump>& dump = dumps[id];
    if (!dump) {
        const auto topics = {write_moves,    write_items,  write_species,   write_sheets,
                             write_palettes, write_movies, write_minigames, write_links};
        dump = std::make_unique<KitDump>(id.c_str(), topics);
    }
    return *dump;
}

/// Where the dump holds these bytes.
inline int place_of(const KitDump& dump, const Bytes& bytes) {
    return static_cast<int>(text_of_bytes(dump.bytes).find(text_of_bytes(bytes)));
}

} // namespace tavrel::Gen2Import
