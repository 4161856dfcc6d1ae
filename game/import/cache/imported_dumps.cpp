#include "game/import/cache/imported_dumps.h"

#include "game/core/files/files.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

/// When a cache was finished, if it ever was. The manifest is there before.
fs::file_time_type finished(const fs::path& cache) {
    std::error_code error;
    const fs::file_time_type time = fs::last_write_time(cache / RomCache::MANIFEST, error);
    return error || !RomCache(cache).was_whole() ? fs::file_time_type::min() : time;
}

/// The caches of all dumps that an edition was ever imported from.
std::vector<fs::path> caches_of(std::string_view id, const Folders& folders) {
    std::vector<fs::path> caches =
        entries_of(RomCache::directory_for(folders, id, "").parent_path());
    std::erase_if(caches, [start = std::string(id) + "_"](const fs::path& cache) {
        return !text_of_path(cache.filename()).starts_with(start);
    });
    return caches;
}

/// The digest of the dump that an edition was last imported from, or empty.
std::string imported_sha1(std::string_view id, const EditionFacts& facts, const Folders& folders) {
    const fs::path accepted = RomCache::directory_for(folders, id, facts.sha1_for(id));
    if (finished(accepted) != fs::file_time_type::min()) {
        return facts.sha1_for(id);
    }
    fs::path newest;
    fs::file_time_type latest = fs::file_time_type::min();
    for (const fs::path& cache : caches_of(id, folders)) {
        const fs::file_time_type time = finished(cache);
        if (time > latest) {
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

Result remove_imported(std::string_view id, const Folders& folders) {
    for (const fs::path& cache : caches_of(id, folders)) {
        if (Result removed = RomCache(cache).remove(); !removed) {
            return removed;
        }
    }
    return {};
}

EditionFacts read_facts(const Folders& folders) {
    EditionFacts facts;
    renew_facts(facts, folders);
    return facts;
}

} // namespace tavrel
