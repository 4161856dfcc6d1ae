/*
 * Brings cartridges into the data folder, either from a dump that is handed in or from samples
 * composed here. Both ways go through import_file(), which identifies a dump, checks it and runs
 * the importer. Saved games belong to one dump, known by its edition and SHA-1, so both commands
 * also deal with games made on an earlier dump. Renewing depends on order: old facts are read
 * first, then the new cartridge is written, the old cache removed and the new dump imported.
 */
#include <algorithm>

#include "cartridge_kit/imported_cartridge.h"
#include "cartridge_kit/sample_mods.h"
#include "game/core/clock.h"
#include "game/core/files/files.h"
#include "game/core/log.h"
#include "game/gen1/importer/gen1_importer.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/gen3/importer/gen3_importer.h"
#include "game/rom/rom_registry.h"
#include "game/rom/rom_verifier.h"
#include "game/save/save_store.h"
#include "workbench/command.h"

namespace tavrel::workbench {
namespace {

/// All editions that the kit composes, or only those that are played.
std::vector<std::string> editions(bool all) {
    std::vector<std::string> ids;
    for (const Edition& edition : RomRegistry::editions()) {
        if (all || edition.playable) {
            ids.emplace_back(edition.id);
        }
    }
    return ids;
}

/// Takes a dump the whole way: identified, verified, imported.
Record import_file(const std::filesystem::path& path, const Folders& folders) {
    // Read anew on each call, so that renew_samples() gets the facts it has just written for a
    // sample.
    const EditionFacts facts(folders);
    const RomImport importers({gen1_importer(folders, facts), gen2_importer(folders, facts),
                               gen3_importer(folders, facts)});
    const RomVerifier::Identification found = RomVerifier::identify(path, facts);
    if (found.status != RomVerifier::Status::OK) {
        Record refused = Result::refusal(RomVerifier::advice(found, facts, folders)).to_record();
        // A dump that is not accepted may still have a readable header. The answer then shows it
        // beside the advice, so one can see what the file claims to be.
        if (const auto header = importers.describe_unknown(path, found); !header.empty()) {
            refused["header"] = List(header.begin(), header.end());
        }
        return refused;
    }
    const auto rom = RomFile::open_verified(path, facts);
    return rom ? importers.import_rom(*rom)->finish()
               : Result::refusal("Could not read " + text_of_path(path)).to_record();
}

/// Games that were played with another dump of the cartridge stay with that unless they are taken.
Record import_dump(const Call& call) {
    Record told = import_file(path_of(call.arguments[0]), call.folders);
    // Created after the import, so that its facts and library are read from folders that hold the
    // new cartridge.
    Games imported(call);
    const std::shared_ptr<const GameData> data =
        flag_of(told, "ok") ? imported.library.open_directory(path_of(text_of(told, "directory")))
                            : nullptr;
    if (!data) {
        return told;
    }
    const SystemClock clock;
    Log log;
    Gen2SaveStore saves(call.folders.user / "save_slots", clock, log);
    if (call.launch.value_of("--games") == "take") {
        // A failure here does not undo the import. The answer turns to "ok" false with the reason,
        // and the games left behind are still listed below.
        if (const Result taken = saves.take_former_games(*data); !taken) {
            told["ok"] = false;
            told["message"] =
                "The cartridge is ready, but not all saved games came along: " + taken.message +
                (taken.detail.empty() ? "" : ". " + taken.detail);
        }
    }
    List left;
    // Asked after the taking, so it finds only what stayed behind. Of five slots in a folder,
    // three of them fitting, it tells 3 "fitting" and 2 "others".
    for (const Gen2SaveStore::Former& former : saves.former_games(*data)) {
        const std::size_t fitting = saves.count_fitting(former, *data);
        left.push_back(Record{{"folder", text_of_path(saves.directory_for(former.dump))},
                              {"fitting", fitting},
                              {"others", former.slots.size() - fitting}});
    }
    if (!left.empty()) {
        told["games_of_another_dump"] = std::move(left);
    }
    return told;
}

Record compose(const Call& call) {
    const std::string& id = call.arguments[0];
    check_edition(id);
    const ComposedCartridge cartridge = compose_cartridge(id);
    return cartridge.write(path_of(call.arguments[1])).to_record();
}

/// Composes every sample, and imports those whose bytes have changed since the last time. Games
/// that somebody has begun go on with the new ones. A cartridge of the owner's stays in its place.
Record renew_samples(const Call& call) {
    const Folders& folders = call.folders;
    // Read once, before any cartridge is written: the loop needs the SHA-1 that each edition had
    // until now, to find its old games and its old cache.
    const EditionFacts former(folders);
    const auto cache_of = [&](const std::string& id, const std::string& sha1) {
        return RomCache(RomCache::directory_for(folders, id, sha1));
    };
    const SystemClock clock;
    Log log;
    Gen2SaveStore games(folders.user / "save_slots", clock, log);
    List renewed, kept;
    for (const std::string& id : editions(call.launch.value_of("--all") == "yes")) {
        const std::filesystem::path place = folders.user / "editions" / (id + ".json");
        const auto facts = read_json_file(place);
        const std::string numbers = facts ? text_of(as_record(*facts), "numbers") : "";
        std::error_code missing;
        // A sample's facts carry "numbers". A file without them, or one that cannot be read, is
        // left alone and its edition reported as kept. Where there is no file at all, the sample
        // is composed for the first time.
        if (numbers.empty() && std::filesystem::exists(place, missing)) { // no sample's
            kept.push_back(Value(id));
            continue;
        }
        const ComposedCartridge cartridge = compose_cartridge(id);
        const std::string sha1 = text_of(cartridge.facts, "sha1");
        // Given to write() to settle the saved games. Nothing happens without an earlier sample or
        // when the bytes are the same. If the new names no longer mean what the old numbers meant,
        // the games are set apart, since they would point at the wrong things; otherwise they pass
        // to the new dump.
        const auto hand_games_over = [&] {
            const DumpId before{id, former.sha1_for(id)};
            if (!former.has(id) || numbers.empty() || before.sha1 == sha1) {
                return Result::success();
            }
            if (!cartridge.names.keep_meaning_of(numbers)) {
                games.set_apart(before);
                return Result::success();
            }
            return games.hand_over(before, {id, sha1});
        };
        if (const Result written = cartridge.write(folders.user, hand_games_over); !written) {
            return written.to_record();
        }
        // The cache is found by the SHA-1 of the new bytes, so an unchanged sample is not imported
        // again. It appears in neither list of the answer.
        if (cache_of(id, sha1).is_usable()) {
            continue;
        }
        // Where the bytes are the same but the cache is not usable, this removes that very cache,
        // and the import below builds it again.
        if (former.has(id)) {
            const Result removed = cache_of(id, former.sha1_for(id)).remove();
            if (!removed) {
                return removed.to_record();
            }
        }
        const Record imported = import_file(cartridge.dump_path(folders.user), folders);
        // The first failure ends the command. Editions done before it stay renewed, and the mods
        // are not written.
        if (!flag_of(imported, "ok")) {
            return imported;
        }
        renewed.push_back(Value(id));
    }
    if (const Result written = write_sample_mods(folders.user / "mods"); !written) {
        return written.to_record();
    }
    return {{"ok", true}, {"renewed", std::move(renewed)}, {"kept", std::move(kept)}};
}

// The closing true is keeps_data, for the two commands that write to the data folder. "kit" writes
// only to the folder it is given and goes without.
const Registered COMMANDS[] = {
    Registered({"import",
                "FILE",
                "Imports a dump and tells what came of it.",
                {{"--games take", "takes along the saved games of another dump of it"}},
                import_dump,
                true}),
    Registered({"kit",
                "EDITION FOLDER",
                "Writes a cartridge of our own country with its facts.",
                {},
                compose}),
    Registered({"samples",
                "",
                "Composes all sample cartridges, imports what is new, and installs our mods.",
                {{"--all yes", "those too that cannot be played yet"}},
                renew_samples,
                true}),
};

} // namespace
} // namespace tavrel::workbench
