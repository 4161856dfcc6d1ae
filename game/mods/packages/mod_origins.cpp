#include "game/mods/packages/mod_origins.h"

#include "game/core/files/files.h"

namespace tavrel {

ModOrigins::All ModOrigins::all() const {
    const std::optional<Value> file = read_json_file(path_);
    All origins;
    for (const auto& entry : file ? as_record(*file) : Record()) {
        const Record& row = as_record(entry.value());
        ModOrigin origin{text_of(row, "feed"), text_of(row, "offered"), text_of(row, "held"),
                         flag_of(row, "agreed")};
        if (!origin.feed.empty()) {
            origins[entry.key()] = std::move(origin);
        }
    }
    return origins;
}

ModOrigin ModOrigins::of(const std::string& mod) const {
    const All origins = all();
    const auto origin = origins.find(mod);
    return origin == origins.end() ? ModOrigin() : origin->second;
}

bool ModOrigins::store(const std::string& mod, const ModOrigin& origin) const {
    All origins = all(); // another window may have added some
    if (origin.feed.empty()) {
        if (origins.erase(mod) == 0) {
            return true;
        }
    } else {
        origins[mod] = origin;
    }
    Record file;
    for (const auto& [id, known] : origins) {
        file[id] = Record{{"feed", known.feed},
                          {"offered", known.offered},
                          {"held", known.held},
                          {"agreed", known.agreed}};
    }
    return write_json_file(path_, file).ok;
}

} // namespace tavrel
