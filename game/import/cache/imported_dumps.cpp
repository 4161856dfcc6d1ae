#include "game/import/cache/imported_dumps.h"

#include "game/core/files/files.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

/// When a cache was finished, if it ever was.
fs::file_time_type finished(const fs::path& cache) {
    std::error_code error;
    const fs::file_time_type time = fs::last_write_time(cache / RomCache::MANIFEST, error);
    return error ? fs::file_time_type::min() : time;
}

/// The digest of the dump that an edition was last imported from, or empty.
std::string imported_sha1(std::string_view id, const EditionFacts& facts, const Folders& folders) {
    const fs::path accepted = RomCache::directory_for(folders, id, facts.sha1_for(id));
    if (finished(accepted) != fs::file_time_type::min()) {
        return facts.sha1_for(id);
    }
    const std::string start = std::string(id) + "_";
    fs::path newest;
    fs::file_time_type latest = fs::file_time_type::min();
    for (const fs::path& cache : entries_of(accepted.parent_path())) {
        const fs::file_time_type time = finished(cache);
        if (text_of_path(cache.filename()).starts_with(start) && time > latest) {
            newest = cache;
            latest = time;
        }
    }
    return newest.empty() ? std::string() : text_of(RomCache(newest).read_manifest(), "sha1");
}

} // namespace

void renew_facts(EditionFacts& facts, const Folders& folders) {
    facts.read(folders);
    for (const Edition& edition : RomRegistry::editions()) {
        facts.keep_imported(edition.id, imported_sha1(edition.id, facts, folders));
    }
}

EditionFacts read_facts(const Folders& folders) {
    EditionFacts facts;
    renew_facts(facts, folders);
    return facts;
}

} // namespace tavrel
