/*
 * Reads a mod's mod.json into a VellModManifest, or gives the first reason why it is refused. read
 * deals with the file and its JSON; from_dictionary then copies the plain texts, lets the three
 * readers add dependencies, games and menu path, and only after that has the two checks judge the
 * result. The steps return a Result, and the first failure ends the reading with a null manifest.
 * Nothing here looks whether the entry, the pack or the pictures exist.
 */
#include "game/mods/packages/mod_manifest.h"

#include <algorithm>

#include "game/core/files/archive.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/mods/packages/mod_version.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"

namespace tavrel {

namespace {

using Manifest = VellModManifest;

// A manifest without the key passes, but a list or a text in its place is refused. Ids and ranges
// are taken over unjudged; check_versions looks at them later.
Result read_dependencies(Manifest& mod, const Record& file) {
    const Value& stored = value_of(file, "dependencies");
    if (has(file, "dependencies") && !stored.is_object()) {
        return Result::failure("invalid_dependencies", mod.id);
    }
    for (const auto& entry : as_record(stored)) {
        mod.dependencies.emplace_back(entry.key(), as_text(entry.value(), "?"));
    }
    return {};
}

Result read_games(Manifest& mod, const Record& file) {
    const Value& stored = value_of(file, "games");
    if (has(file, "games") && !stored.is_array()) {
        return Result::failure("invalid_games", mod.id);
    }
    for (const Value& value : as_list(stored)) {
        const std::string game = as_text(value);
        if (!Manifest::is_id(game)) {
            return Result::failure("invalid_game", game);
        }
        // A repeated edition counts once, at its first place: ["quenloe", "quenloe"] leaves one
        // entry, so game_titles names it once.
        if (std::ranges::find(mod.games, game) == mod.games.end()) {
            mod.games.push_back(game);
        }
    }
    return {};
}

Result read_menu_path(Manifest& mod, const Record& file) {
    const Value& stored = value_of(file, "menu_path");
    const Result refused = Result::failure("invalid_menu_path", mod.id);
    // Three names pass; a fourth refuses the whole manifest, the path is not cut short.
    if ((has(file, "menu_path") && !stored.is_array()) ||
        as_list(stored).size() > Manifest::MENU_PATH_DEPTH) {
        return refused;
    }
    for (const Value& value : as_list(stored)) {
        const std::string name = trimmed(as_text(value));
        // Measured after trimming: "  " is refused as empty, and " Lights " counts as 6
        // characters.
        if (name.empty() || character_count(name) > Manifest::MENU_NAME_CELLS) {
            return refused;
        }
        mod.menu_path.push_back(name);
    }
    return {};
}

Result check_versions(const Manifest& mod) {
    if (!Manifest::is_id(mod.id)) {
        return Result::failure("invalid_id", mod.id);
    }
    // Both ends are allowed: with 60 provided and 30 as the oldest, 61 is unsupported and 29 too
    // old. Each has its own reason because the player is told something different.
    if (mod.api_version > Manifest::API_VERSION) {
        return Result::failure("unsupported_api_version",
                               format_text("mod declares %d, host provides %d", mod.api_version,
                                           Manifest::API_VERSION));
    }
    if (mod.api_version < Manifest::MIN_API_VERSION) {
        return Result::failure("mod_is_too_old",
                               format_text("mod declares %d, host answers %d and above",
                                           mod.api_version, Manifest::MIN_API_VERSION));
    }
    if (!VellModVersion::valid_version(mod.version)) {
        return Result::failure("invalid_mod_version", mod.version);
    }
    for (const auto& [id, range] : mod.dependencies) {
        // A mod that asks for itself is refused here. Whether the others are installed is not
        // asked.
        if (!Manifest::is_id(id) || id == mod.id) {
            return Result::failure("invalid_dependency", id);
        }
        if (!VellModVersion::valid_range(range)) {
            return Result::failure("invalid_dependency_range", id + " " + range);
        }
    }
    return {};
}

/// Whether a path of the manifest leads out of the mod's folder.
bool escapes(const std::string& path) {
    // Two dots in a row refuse a path wherever they stand, so a picture called "a..b.png" is
    // refused too.
    return !is_inner_path(path) || path.find("..") != std::string::npos;
}

Result check_files(const Manifest& mod) {
    if (mod.entry.empty()) {
        return Result::failure("missing_entry", mod.id);
    }
    if (escapes(mod.entry)) {
        return Result::failure("entry_escapes_mod", mod.entry);
    }
    if (!mod.entry.ends_with(Manifest::SCRIPT_ENDING)) {
        return Result::failure("entry_not_mod_script", mod.entry);
    }
    // The pack has to lie right beside the manifest, so even "data/files.zip" is refused for its
    // slash.
    if (mod.packed() && (escapes(mod.pack) || mod.pack.find('/') != std::string::npos)) {
        return Result::failure("pack_escapes_mod", mod.pack);
    }
    if (mod.packed() && !mod.pack.ends_with(Manifest::PACK_ENDING)) {
        return Result::failure("pack_not_a_resource_pack", mod.pack);
    }
    for (const std::string& picture : {mod.icon, mod.thumbnail}) {
        if (!picture.empty() && escapes(picture)) {
            return Result::failure("art_escapes_mod", picture);
        }
    }
    return {};
}

} // namespace

Manifest::Reading VellModManifest::read(const std::filesystem::path& folder) {
    const std::filesystem::path path = folder / FILENAME;
    const std::string name = text_of_path(path);
    // With an error code exists does not throw; a folder that cannot be looked into counts as one
    // without a manifest.
    std::error_code error;
    if (!std::filesystem::exists(path, error)) {
        return {Result::failure("missing_manifest", name)};
    }
    const std::optional<std::string> text = read_text_file(path);
    if (!text) {
        return {Result::failure("unreadable_manifest", name)};
    }
    const std::optional<Value> file = parse_json(*text);
    if (!file || !file->is_object()) {
        return {Result::failure("invalid_manifest", name)};
    }
    return from_dictionary(file->get_object(), folder);
}

Manifest::Reading VellModManifest::from_dictionary(const Record& file,
                                                   const std::filesystem::path& folder) {
    Manifest mod{.directory = folder,
                 .id = text_of(file, "id"),
                 .name = name_in(file),
                 .version = text_of(file, "version"),
                 .api_version = small_int_of(file, "api_version"),
                 .entry = text_of(file, "entry"),
                 .pack = text_of(file, "pack"),
                 .description = text_of(file, "description"),
                 .icon = text_of(file, "icon"),
                 .thumbnail = text_of(file, "thumbnail")};
    // Asked of the stored value, since the int in the mod no longer shows whether the file held a
    // number.
    if (!value_of(file, "api_version").is_number()) {
        return {Result::failure("missing_api_version", FILENAME)};
    }
    // The readers run first and name mod.id in their refusals before check_versions has judged it,
    // so broken dependencies are reported ahead of a bad id.
    for (const auto read : {read_dependencies, read_games, read_menu_path}) {
        if (const Result result = read(mod, file); !result) {
            return {result};
        }
    }
    for (const auto check : {check_versions, check_files}) {
        if (const Result result = check(mod); !result) {
            return {result};
        }
    }
    return {Result(), std::make_shared<const Manifest>(std::move(mod))};
}

// The save data's own rule for ids, so a change there also changes which manifests are accepted.
bool VellModManifest::is_id(std::string_view text) {
    return Gen2SaveData::is_mod_id(text);
}

std::string VellModManifest::name_in(const Record& file) {
    std::string name = text_of(file, "name", trimmed(text_of(file, "id")));
    // A line break turns into a space. Without c >= 0, the bytes of letters outside ASCII would be
    // replaced too where char is signed, as they are negative there.
    std::ranges::replace_if(
        name, [](char c) { return c >= 0 && c < ' '; }, ' ');
    name = trimmed(name);
    // A name of 61 characters keeps 60 and gains the ellipsis.
    return character_count(name) > MAX_NAME ? first_characters(name, MAX_NAME) + "…" : name;
}

std::vector<std::string> VellModManifest::titles_for(const std::vector<std::string>& games) {
    std::vector<std::string> titles;
    for (const std::string& game : games) {
        const std::string_view title = RomRegistry::title_for(game);
        titles.emplace_back(title.empty() ? game : title);
    }
    return titles;
}

bool VellModManifest::supports_game(std::string_view game) const {
    return games.empty() || game.empty() || std::ranges::find(games, game) != games.end();
}

Record VellModManifest::to_record() const {
    Record needed;
    for (const auto& [id, range] : dependencies) {
        needed[id] = range;
    }
    return {{"id", id},
            {"name", name},
            {"version", version},
            {"api_version", api_version},
            {"description", description},
            {"dependencies", needed},
            {"games", List(games.begin(), games.end())},
            {"menu_path", List(menu_path.begin(), menu_path.end())}};
}

} // namespace tavrel
