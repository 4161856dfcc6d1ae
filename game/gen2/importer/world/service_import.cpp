/*
 * Checks and imports marts, phone, sounds, fruit trees and spawns, and gathers the menus that
 * scripts open. All five sections are read before anything is written, so one fault stops the step
 * with no output. Phone scripts are then added to those that the maps reach, and both sets, with
 * the standard scripts, are searched for menus. The counts are taken last before the sections are
 * moved into the cache.
 */
#include "game/core/text.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/world/menu_reader.h"
#include "game/gen2/importer/world/reference_collector.h"
#include "game/gen2/importer/world/service_reader.h"

namespace tavrel::Gen2Import {

namespace {

BankedAddress script_of(const Record& row, std::string_view key) {
    const Record& script = record_of(row, key);
    return {small_int_of(script, "bank"), small_int_of(script, "address")};
}

/// Adds what can be heard over the phone to what the maps reach.
void collect_phone_scripts(Gen2Job& job, const Record& phone) {
    // Works on the payloads that the maps have filled, so a script reached from both sides is
    // stored once and new ones come behind the old.
    ReferenceCollector collector(job.rom, job.world);
    for (const Value& contact : list_of(phone, "contacts")) {
        collector.add_script(script_of(as_record(contact), "callee_script"));
        collector.add_script(script_of(as_record(contact), "caller_script"));
    }
    for (const Value& call : list_of(phone, "special_calls")) {
        collector.add_script(script_of(as_record(call), "script"));
    }
    // These two scripts are not part of the phone section and have to be read by themselves.
    const Value mom = read_mom_phone(job.rom, job.layout);
    collector.add_script(script_of(as_record(mom), "item_script"));
    collector.add_script(script_of(as_record(mom), "doll_script"));
    const Record& metadata = record_of(phone, "metadata");
    collector.add_script(script_of(metadata, "out_of_area_script"));
    collector.add_script(script_of(metadata, "just_talk_script"));
}

/// Searches the scripts from one on for menus.
void search_scripts(const PayloadMap& scripts, std::size_t first, MenuCollector& menus) {
    for (std::size_t i = first; i < scripts.size(); ++i) {
        const auto& [place, script] = scripts.entries()[i];
        // The payload is raw bytes without a bank; that is taken from the key, in front of the
        // colon.
        menus.search(script, static_cast<int>(number_of_text(place.substr(0, place.find(':')))));
    }
}

} // namespace

Result verify_services(const RomFile& rom, const Gen2Layout::LayoutProfile& layout) {
    for (ServiceReader* read :
         {read_marts, read_phone, read_sounds, read_fruit_trees, read_spawns}) {
        // Only the result is kept; the section and bytes that were read are dropped at once.
        if (Result result = read(rom, layout); !result) {
            return result;
        }
    }
    return {};
}

LongStep import_services(Gen2Job& job) {
    ServiceRead marts = read_marts(job.rom, job.layout);
    ServiceRead phone = read_phone(job.rom, job.layout);
    ServiceRead sounds = read_sounds(job.rom, job.layout);
    ServiceRead trees = read_fruit_trees(job.rom, job.layout);
    ServiceRead spawns = read_spawns(job.rom, job.layout);
    // If several readers have failed, the first in this order is the one reported.
    for (const ServiceRead* read : {&marts, &phone, &sounds, &trees, &spawns}) {
        if (!read->ok) {
            job.fail(*read);
            co_return;
        }
    }
    co_await job.pause();

    MenuCollector collector(job.rom);
    // Marks where the phone scripts will begin. It must be taken before they are collected, both
    // for the second search and for the count.
    const std::size_t map_scripts = job.world.scripts.size();
    search_scripts(job.world.scripts, 0, collector);
    // Standard scripts are held in a list of their own, with their bank beside them, so the search
    // above does not meet them.
    for (const StandardScriptPlace& script : job.world.standard_scripts) {
        collector.search(script.bytes, script.at.bank);
    }
    collect_phone_scripts(job, as_record(phone.section));
    // Starts at the mark, so that the scripts of the maps are not searched twice.
    search_scripts(job.world.scripts, map_scripts, collector);
    Record menus = collector.section();
    co_await job.pause();

    // Looks into the sections themselves, so it may be called only until they are moved below.
    const auto count = [&](const char* manifest_key, const ServiceRead& read, const char* list) {
        job.count(manifest_key, std::ssize(list_of(as_record(read.section), list)));
    };
    job.count("world_menu_count", std::ssize(menus));
    count("world_mart_count", marts, "marts");
    count("world_phone_contact_count", phone, "contacts");
    count("world_special_phone_call_count", phone, "special_calls");
    // Counts only what the phone has added: 900 scripts before and 960 after give 60, including
    // those reached through other scripts, but none that the maps had reached already.
    job.count("world_phone_script_count",
              static_cast<std::int64_t>(job.world.scripts.size() - map_scripts));
    count("world_music_count", sounds, "music");
    count("world_sfx_count", sounds, "sfx");

    job.write_json(RomCache::WORLD_MENUS, std::move(menus), "world menu data");
    job.write_json(RomCache::WORLD_MARTS, std::move(marts.section), "world mart data");
    job.write_json(RomCache::WORLD_PHONE, std::move(phone.section), "world phone data");
    job.write_json(RomCache::WORLD_FRUIT_TREES, std::move(trees.section), "world fruit tree data");
    job.write_json(RomCache::WORLD_SPAWNS, std::move(spawns.section), "world spawn data");
    co_await job.pause();
    // Sounds carry raw bytes besides their rows, and both must be written together, as the rows
    // name their payloads.
    job.write_section(RomCache::WORLD_AUDIO, std::move(sounds.section), std::move(sounds.bytes),
                      "world audio data");
}

} // namespace tavrel::Gen2Import
