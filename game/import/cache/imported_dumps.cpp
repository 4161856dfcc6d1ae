/*
 * Works out which dump an edition is played from by looking at the cache folders on disk, and
 * deletes those folders on request. The facts just read name an accepted digest; if its cache is
 * not whole, the newest whole cache of the edition stands in, and the result goes back into the
 * facts.
 */
#include "game/import/cache/imported_dumps.h"

#include "game/core/files/files.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

/// The caches of all dumps that an edition was ever imported from.
std::vector<fs::path> caches_of(std::string_view id, const Folders& folders) {
    // The empty digest is a filler: just the parent, the folder of all caches, is wanted.
    std::vector<fs::path> caches =
        entries_of(RomCache::directory_for(folders, id, "").parent_path());
    // The underscore keeps the id "ab" from matching a folder "abc_12345678".
    std::erase_if(caches, [start = std::string(id) + "_"](const fs::path& cache) {
        return !text_of_path(cache.filename()).starts_with(start);
    });
    return caches;
}

/// The digest of the dump that an edition was last imported from, or empty.
std::string imported_sha1(std::string_view id, const EditionFacts& facts, const Folders& folders) {
    const std::string& accepted = facts.sha1_for(id);
    if (!RomCache(RomCache::directory_for(folders, id, accepted)).whole_sha1().empty()) {
        return accepted;
    }
    std::string newest;
    fs::file_time_type latest = fs::file_time_type::min();
    for (const fs::path& cache : caches_of(id, folders)) {
        std::error_code error;
        const fs::file_time_type time = fs::last_write_time(cache / RomCache::MANIFEST, error);
        // The latest time moves on only with a digest found, so a newer broken cache cannot hide
        // an older whole one.
        if (error || time <= latest) {
            continue;
        }
        if (std::string sha1 = RomCache(cache).whole_sha1(); !sha1.empty()) {
            newest = std::move(sha1);
            latest = time;
        }
    }
    return newest;
}

} // namespace

void renew_facts(EditionFacts& facts, const Folders& folders) {
    // Must come first, as imported_sha1() asks these facts for the accepted digest.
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
