/*
 * Imports a composed cartridge once with its own facts and again with one number shifted, and
 * judges how the two results differ. Each import works in a temporary folder of its own and is
 * boiled down to its result and a digest of each file in its cache, so imports can be compared
 * without their files. The constructor makes the sound import and lists the paths; a trial changes
 * a copy of the facts and leaves the object as it was.
 */
#include "cartridge_kit/moved_facts.h"

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/core/json.h"
#include "game/core/text.h"
#include "game/gen1/importer/gen1_importer.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/gen3/importer/gen3_importer.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_import.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

// Collects the path of each leaf, meaning whatever is neither an object nor a list. Keys and list
// positions become steps, so the third entry of a list adds ".2"; an empty object or list adds no
// path.
void add_numbers(const Value& value, const std::string& path, std::vector<std::string>& paths) {
    if (const Record* record = value.if_object()) {
        for (const auto& [key, inner] : *record) {
            add_numbers(inner, path + "." + std::string(key), paths);
        }
    } else if (const List* list = value.if_array()) {
        for (std::size_t i = 0; i < list->size(); ++i) {
            add_numbers((*list)[i], path + "." + std::to_string(i), paths);
        }
    } else {
        paths.push_back(path);
    }
}

// The way back from a path of add_numbers() to its value, one step per call. The path must fit
// these facts, as a list position is not checked. The reference leads into `value` itself, so
// assigning to it changes the facts.
Value& value_at_path(Value& value, std::string_view path) {
    const std::size_t dot = path.find('.');
    const std::string_view key = path.substr(0, dot);
    Value& inner = value.is_array()
                       ? value.get_array()[static_cast<std::size_t>(number_of_text(key))]
                       : value.as_object()[key];
    return dot == std::string_view::npos ? inner : value_at_path(inner, path.substr(dot + 1));
}

std::string lines_of(const Record& result, const char* key) {
    std::string lines;
    for (const Value& line : list_of(result, key)) {
        lines += as_text(line) + "\n";
    }
    return lines;
}

} // namespace

MovedFacts::MovedFacts(std::string_view id) : cartridge_(compose_cartridge(id)) {
    // Without a cartridge there are no paths and no sound import to compare with.
    if (cartridge_) {
        sound_ = import(cartridge_.facts);
        add_numbers(cartridge_.facts.at("layout"), "layout", paths_);
    }
}

MovedFacts::Import MovedFacts::import(const Record& file) const {
    const TemporaryFolder home;
    const Folders folders = home.folders();
    EditionFacts facts;
    facts.add(cartridge_.id, file);
    const RomImport importers({gen1_importer(folders, facts), gen2_importer(folders, facts),
                               gen3_importer(folders, facts)});
    Import import;
    import.result =
        importers.import_rom(RomFile::from_bytes(cartridge_.dump, cartridge_.id))->finish();
    const fs::path cache = path_of(text_of(import.result, "directory"));
    std::error_code none;
    // With an error code, a folder that cannot be opened gives an empty walk instead of an
    // exception, and so no digests.
    for (const auto& entry : fs::recursive_directory_iterator(cache, none)) {
        // Names are taken relative to the cache, because the folder above it differs between
        // imports and no two names would match otherwise.
        if (entry.is_regular_file()) {
            import.digests[text_of_path(entry.path().lexically_relative(cache))] =
                sha1_of(read_file(entry.path()).value_or(Bytes()));
        }
    }
    return import;
}

MovedFacts::Trial MovedFacts::move(const std::string& path, int bytes) const {
    Value file(cartridge_.facts);
    Value& fact = value_at_path(file, path);
    fact = as_int(fact) + bytes;
    const Import moved = import(file.get_object());
    Trial trial;
    // The outcome needs no setting here, since a trial starts out as REFUSED.
    if (!flag_of(moved.result, "ok")) {
        trial.says = text_of(moved.result, "message") + "\n" + text_of(moved.result, "detail") +
                     "\n" + lines_of(moved.result, "also_refused");
        return trial;
    }
    for (const auto& [name, digest] : moved.digests) {
        const auto sound = sound_.digests.find(name);
        if (sound == sound_.digests.end() || sound->second != digest) {
            trial.changed.push_back(name);
        }
    }
    trial.says = lines_of(moved.result, "odd");
    // Remarks that the sound import makes as well do not count, so the texts are compared with
    // each other and not with nothing. A new remark decides the outcome even if files have changed
    // too.
    if (trial.says != lines_of(sound_.result, "odd") ||
        lines_of(moved.result, "facts") != lines_of(sound_.result, "facts")) {
        trial.outcome = Outcome::REMARKED;
    } else {
        // The loop above sees changed and added files but not missing ones. If 9 of 10 files
        // remain and all 9 are equal, `changed` is empty and the count alone tells that data was
        // lost.
        trial.outcome = trial.changed.empty() && moved.digests.size() == sound_.digests.size()
                            ? Outcome::THE_SAME
                            : Outcome::SILENT;
    }
    return trial;
}

} // namespace tavrel
