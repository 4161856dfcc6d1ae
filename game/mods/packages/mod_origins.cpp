/*
 * Keeps in a JSON file where downloaded mods came from. No copy is held in memory: all reads the
 * file anew on each call and of searches its result, so what was written shows at the next
 * question.
 */
#include "game/mods/packages/mod_origins.h"

#include "game/core/files/files.h"
#include "game/core/files/shared_file.h"

namespace tavrel {

ModOrigins::All ModOrigins::all() const {
    const std::optional<Value> file = read_json_file(path_);
    All origins;
    for (const auto& entry : file ? as_record(*file) : Record()) {
        const Record& row = as_record(entry.value());
        ModOrigin origin{text_of(row, "feed"), text_of(row, "offered"), text_of(row, "held"),
                         flag_of(row, "agreed")};
        // A row without a source says nothing of an origin, and so reads like a missing one.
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
    const bool forgotten = origin.feed.empty();
    const auto change = [&](Value& file) {
        if (forgotten) {
            file.get_object().erase(mod);
        } else {
            file.get_object()[mod] = Record{{"feed", origin.feed},
                                            {"offered", origin.offered},
                                            {"held", origin.held},
                                            {"agreed", origin.agreed}};
        }
    };
    // Forgetting a mod that has no origin succeeds without a write; otherwise the answer is
    // whether the file could be changed.
    return (forgotten && of(mod).feed.empty()) || change_json_file(path_, Record(), change).ok;
}

} // namespace tavrel
