/*
 * Turns a refusal, which is a short reason and a detail, into a sentence for the player. The
 * reason picks a row of a fixed table, and the detail only fills the markers in that row's text.
 * One reason is worded in code because its sentence depends on whether there is a detail, and a
 * reason without a row is shown as it is. The overload for a Record builds a Result and takes the
 * same path, so both forms of a refusal read alike. Nothing is stored between calls.
 */
#include "game/mods/packages/mod_refusal.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/mods/packages/mod_installer.h"
#include "game/mods/packages/mod_manifest.h"

namespace tavrel {

namespace {

// Both members are views, so a row may only be given text that lives as long as the program, as
// the literals below do. Reasons are compared whole: "invalid_game" and "invalid_games" are two
// rows, and their details differ too. The first comes with the refused id of an edition, the
// second with the id of the mod.
struct Wording {
    std::string_view reason;
    /// "%s" stands for the detail, "%n" for the file's name in it, "%f" for that of manifests.
    std::string_view text;
};

// A reason has to be spelled here just as it is where the refusal is made, since nothing but the
// text ties the two together. Which marker fits depends on the detail given there:
// "missing_manifest" comes with a whole path, so its row uses %f, while "missing_api_version"
// comes with the bare file name and can use %s. A row without a marker drops its detail, as
// "missing_entry" does with the mod's id. The 3 and 17 of "invalid_menu_path" repeat
// MENU_PATH_DEPTH and MENU_NAME_CELLS and have to change with them.
constexpr Wording WORDING[] = {
    // Archives
    {"not_a_zip", "%n is not a .zip archive."},
    {"archive_not_found", "%n could not be read."},
    {"archive_unreadable", "That archive could not be opened."},
    {"archive_is_empty", "That archive is empty."},
    {"archive_holds_more_than_one_folder", "The archive must hold a single mod folder (%s)."},
    {"archive_too_large", "That archive is too large to be a mod."},
    {"archive_too_many_entries", "That archive is too large to be a mod."},
    {"unsafe_archive_entry", "The archive tries to write outside the mod folder (%s)."},

    // Manifests
    {"missing_manifest", "The mod has no %f."},
    {"unreadable_manifest", "The mod's %f could not be read."},
    {"invalid_manifest", "The mod's %f is not valid JSON."},
    {"missing_api_version", "The mod's %s names no api_version."},
    {"invalid_id", "\"%s\" is not a usable mod id."},
    {"invalid_mod_version", "\"%s\" is not a semantic mod version."},
    {"invalid_dependencies", "%s's dependencies must be an id-to-range object."},
    {"invalid_dependency", "\"%s\" is not a usable dependency id."},
    {"invalid_dependency_range", "The dependency range is invalid (%s)."},
    {"invalid_games", "%s's games must be a list of cartridge ids."},
    {"invalid_game", "\"%s\" is not a usable cartridge id."},
    {"invalid_menu_path", "%s's menu_path must be up to 3 names of 1 to 17 characters."},
    {"missing_entry", "The mod names no entry script."},
    {"entry_not_mod_script", "A mod's entry script has to be written in Lua (%s)."},
    {"entry_escapes_mod", "The entry script points outside the mod folder (%s)."},
    {"pack_escapes_mod", "The mod's resource pack has to be a file beside its mod.json (%s)."},
    {"art_escapes_mod", "The mod's icon or thumbnail points outside the mod folder (%s)."},
    {"pack_not_a_resource_pack", "A mod's resource pack has to be a .zip (%s)."},

    // Installing
    {"could_not_create_mod_directory", "The mod folder could not be created."},
    {"could_not_write_mod_file", "%s could not be written."},
    {"already_installed", "It is already installed."},
    {"mods_in_use", "Another window is changing the mods. Try again."},

    // Loading and saved data
    {"missing_mod_pack", "The mod's resource pack %s is missing."},
    {"mod_pack_unreadable", "The mod's resource pack %s could not be opened."},
    {"missing_entry_script", "The entry script %s is missing."},
    {"entry_not_a_script", "The entry %s is not a script."},
    {"entry_returns_no_object",
     "The entry script %s has to end with \"return\" and the object that has register()."},
    {"entry_has_no_register", "The entry script %s has no register() function."},
    {"mod_failed", "The mod made a mistake: %s"},
    {"mod_stopped", "%s took too long again and again, and was stopped."},
    {"mod_hung", "%s hung the program the last time. It is off until you switch it on again."},
    {"duplicate_mod_id", "More than one installed mod declares the id \"%s\"."},
    {"missing_dependency", "A required mod is not installed (%s)."},
    {"dependency_disabled", "A required mod is switched off (%s)."},
    {"incompatible_dependency", "A required mod has an incompatible version (%s)."},
    {"dependency_failed", "A required mod failed to load (%s)."},
    {"dependency_cycle", "The mod is part of a dependency cycle (%s)."},
    {"incompatible_game", "That mod is not for %s."},
    {"unknown_mod_save_owner", "That mod cannot write another mod's save data."},
    {"missing_mod_save", "There is no active save for the mod to write."},
    {"invalid_mod_save_id", "That mod id cannot own save data."},
    {"invalid_mod_save", "%s's save data has to be a table with keys."},
    {"mod_save_too_large", "That mod's save data is larger than 64 KiB."},

    // What mods register: renderers
    {"invalid_renderer", "A mod registered a renderer with no id or script."},
    {"renderer_not_instantiable", "%s's renderer could not be created."},
    {"renderer_not_a_display_object", "%s's renderer is not a display object."},
    {"renderer_missing_methods", "A renderer is missing methods it needs (%s)."},
    {"duplicate_renderer", "Two mods both registered the renderer \"%s\"."},
    {"unknown_renderer", "There is no renderer called \"%s\"."},

    // Menus
    {"unknown_menu", "There is no menu called \"%s\"."},
    {"invalid_menu_entry", "A mod registered a menu entry with no id."},
    {"menu_entry_missing_label", "%s's menu entry has no label."},
    {"reserved_pocket", "%s's pocket is one of the pack's own."},
    {"duplicate_menu_entry", "Two mods both registered the menu entry \"%s\"."},
    {"unknown_menu_action", "There is no menu action called \"%s\"."},
    {"invalid_menu_visibility", "%s's menu entry has a visibility that cannot be called."},

    // Actors and providers
    {"invalid_actor", "A mod registered a world sprite with no id."},
    {"actor_is_a_display_object",
     "%s's world sprite is a display object, which a mod may not register."},
    {"actor_missing_methods", "A world sprite is missing methods it needs (%s)."},
    {"duplicate_actor", "Two mods both registered the world sprite \"%s\"."},
    {"invalid_provider", "A mod registered a provider with no id."},
    {"provider_is_a_display_object",
     "%s's provider is a display object, which a mod may not register."},
    {"provider_missing_methods", "A provider is missing methods it needs (%s)."},
    {"duplicate_provider", "Two mods both registered the provider \"%s\"."},
    {"duplicate_experience_bystanders", "Two mods both share out experience (%s)."},
    {"invalid_save_provider",
     "%s's save provider is a display object, which a mod may not register."},
    {"save_provider_missing_methods", "A save provider is missing methods it needs (%s)."},
    {"duplicate_save_provider", "%s already has a save provider; a mod may register one."},

    // Battles
    {"unknown_wild_species", "A mod's wild creature is none that there is (%s)."},
    {"invalid_wild_level", "A mod's wild creature has no level from 1 to 100 (%s)."},
    {"invalid_wild_dvs", "A mod's wild creature has impossible DVs (%s)."},
    {"invalid_wild_hp", "A mod's wild creature has no HP (%s)."},
    {"invalid_wild_status", "A mod's wild creature has an impossible status (%s)."},
    {"invalid_battle_takeover", "A mod's own battle is missing methods it needs (%s)."},
    {"move_effect_failed", "A mod's move was broken off: %s."},
    {"battle_info_cells_taken", "Two mods both write on the same battle cells (%s)."},
    {"battle_info_placement_refused", "A battle note cannot be shown (%s)."},
    {"empty_battle_message", "%s asked for a battle line with no text."},
    {"battle_message_too_long", "A battle line will not fit one box line (%s)."},
    {"no_battle_showing_messages", "%s asked for a battle line outside a battle."},

    // Rows and pages
    {"invalid_party_menu_entry", "A mod registered a party member row with no id."},
    {"party_menu_entry_missing_callable", "A party member row has nothing to call: %s."},
    {"duplicate_party_menu_entry", "Two mods both registered the party member row \"%s\"."},
    {"invalid_stats_page", "A mod registered a stats page with no id."},
    {"stats_page_missing_callable", "%s's stats page has nothing to call."},
    {"duplicate_stats_page", "Two mods both registered the stats page \"%s\"."},
    {"stats_pages_full", "There is no room on the stats screen for %s's page."},
    {"invalid_mod_page", "A mod registered a page with no id."},
    {"mod_page_missing_callable", "%s's page has nothing to call."},
    {"duplicate_mod_page", "Two mods both registered the page \"%s\"."},

    // Notices
    {"empty_notice", "%s asked for a notice with no text."},
    {"notice_line_too_long", "A notice line will not fit the banner (%s)."},
    {"unknown_notice_sound", "There is no notice sound called \"%s\"."},
    {"invalid_notice_icon", "%s's notice has an icon that is not a record."},
    {"request_queue_full", "%s asked for more than the game can carry out."},
    {"notice_queue_full", "%s asked for more notices than the map can show."},

    // What is asked of the world
    {"no_such_roam_slot", "No creatures roam in this game (slot %s)."},
    {"beasts_not_released", "Nobody roams before the game's own creatures do (slot %s)."},
    {"roam_slot_taken", "Another creature roams already (slot %s)."},
    {"no_roam_map", "There is no map where a creature could roam (slot %s)."},
    {"no_bc_ball_event", "This game has no errand of a special ball."},

    // Marts
    {"invalid_mart_item", "%s's mart entry has no item."},
    {"invalid_mart_price", "%s's mart entry has a price below zero."},
    {"invalid_mart_filter", "%s's mart entry has a filter that cannot be called."},

    // Settings
    {"invalid_option", "A mod registered a setting with no id."},
    {"option_missing_label", "The setting %s has no label."},
    {"option_range_inverted", "The setting %s ends before it begins."},
    {"option_missing_values", "The setting %s has no values."},
    {"option_labels_mismatch", "The setting %s has a label for only some of its values."},
    {"duplicate_option", "The setting %s is registered twice."},
    {"unknown_option", "There is no setting called \"%s\"."},
    {"invalid_option_value", "The setting %s has no such value."},
    {"option_too_large", "The setting %s is too large for a save."},
    {"option_not_written", "Settings could not be written to %s."},
    {"unknown_option_kind", "There is no kind of setting called \"%s\"."},
    {"option_is_not_a_button", "The setting %s is a ladder, not a button."},

    // Controls
    {"invalid_action", "A mod registered a control with no id."},
    {"action_missing_label", "The control %s has no label."},
    {"duplicate_action", "The control %s is registered twice."},
    {"action_default_taken", "A mod's control defaults to a key the game already uses (%s)."},

    // Events
    {"unknown_channel", "There is no event channel called \"%s\"."},
    {"invalid_subscriber", "A mod subscribed to the channel \"%s\" with no id."},
    {"invalid_subscriber_handler", "%s's subscriber has nothing to call."},
    {"duplicate_subscriber", "%s already listens to that channel."},
    {"invalid_event_mutator_handler", "%s's changes of events have nothing to call."},
    {"duplicate_event_mutator", "Two mods both change the same events (%s)."},

    // Patches
    {"unknown_content_kind", "There is no kind of content called \"%s\"."},
    {"duplicate_content", "Two mods both registered the same content (%s)."},
    {"content_comes_too_late", "A mod has to add %s in register(), before a save is read."},
    {"reserved_content_number", "What mods add is numbered from 256 on (%s)."},
    {"content_kind_is_patch_only", "Rows of the kind \"%s\" can be changed, but not added."},
    {"not_a_cartridge_number", "A mod can only patch what is the cartridge's own (%s)."},
    {"not_a_table_row", "There is no such row to patch (%s)."},
    {"unknown_encounter_method", "There is no such table of wild creatures (%s)."},
    {"invalid_encounter_patch", "A table of wild creatures cannot be used (%s)."},
    {"invalid_type_matchup", "A multiplier of types cannot be used (%s)."},
    {"not_a_check_id", "No place of the world has the id %s."},
    {"invalid_content_name", "A name is too long (%s)."},
    {"invalid_content_pic", "A picture cannot be shown (%s)."},
    {"invalid_content_icon", "An icon cannot be shown (%s)."},
    {"invalid_content_type", "A type cannot be used (%s)."},
    {"invalid_content_field_move", "An item stands in for no field move (%s)."},
    {"invalid_content_evolution", "An item lets nobody evolve (%s)."},
    {"invalid_trainer_party", "Nobody can fight a trainer (%s)."},
    {"invalid_check_level", "No creature has that level (%s)."},
    {"duplicate_text", "Two mods both rewrote the same box (%s)."},
    {"invalid_text_key", "There is no text called \"%s\"."},
    {"empty_text", "A mod rewrote %s with no text."},
    {"text_too_long", "A mod rewrote %s with too long a text."},
    {"empty_content_patch", "A %s patch changes nothing."},
    {"invalid_effect", "There is no move effect %s."},
    {"reserved_effect", "Move effect %s is one the engine reads back and cannot be replaced."},
    {"empty_effect", "Move effect %s has no steps."},
    {"unknown_effect_command", "A move effect names steps that do not exist (%s)."},
    {"invalid_effect_command", "A mod registered an effect step with no name."},
    {"invalid_effect_handler", "The effect step \"%s\" has nothing to call."},
    {"reserved_effect_command", "\"%s\" is one of the engine's own steps."},
    {"duplicate_move_effect", "Two mods both claimed the same move effect (%s)."},

    // Indexes and downloads
    {"empty_index_url", "Enter an index address first."},
    {"index_url_not_https", "An index must be an https address."},
    {"index_not_json", "That address did not return an index."},
    {"index_has_no_mods", "That index lists no mods."},
    {"index_too_large", "That index is too large to read."},
    {"unexpected_mod_id", "The download is a different mod (%s)."},

    // Other builds
    {"unsupported_api_version", "That mod needs a newer build of the game: %s."},
    {"mod_is_too_old", "That mod was built for an older build: %s. Download it again."},
    {"unsupported_index_schema", "That index uses format %s; this build reads 1."},
};

} // namespace

// Tries the reason with two wordings first, then the table, then falls back to the bare reason and
// detail, so a refusal that nobody has worded yet still yields a text. For example, a manifest
// with api_version 61 on a host with 60 is refused as "unsupported_api_version" with the detail
// "mod declares 61, host provides 60", and reads "That mod needs a newer build of the game: mod
// declares 61, host provides 60."
std::string VellModRefusal::text(const Result& refusal) {
    // What the detail holds differs from reason to reason: a mod's id, a path, or several things
    // joined, such as the id and the range of a dependency. It may also be empty.
    const std::string& detail = refusal.detail;
    // All three markers are prepared whatever the reason, so each has to cope with any detail. For
    // %n the search finds the last slash of either kind: "mods/lamp.zip" has it at 4, and the text
    // from 5 on is "lamp.zip". Without a slash the search gives npos, and npos + 1 wraps round to
    // 0, which keeps the whole detail; an empty one stays empty. The cut is made on a view, so it
    // points into the refusal's own text and not into a temporary string.
    const Marker markers[] = {
        {"%s", detail},
        {"%n", std::string_view(detail).substr(detail.find_last_of("/\\") + 1)},
        {"%f", VellModManifest::FILENAME}};
    // This reason is handled ahead of the table because a row holds a single text and this one
    // needs two. A row for it in WORDING would never be reached.
    if (refusal.reason == refusals::ARCHIVE_HAS_NO_MANIFEST) {
        // The detail says what the archive holds instead. When it is empty, the longer sentence
        // would break off after "it holds", so the shorter one is used.
        return fill_markers(
            detail.empty() ? "The archive has no %f." : "The archive has no %f; it holds %s.",
            markers);
    }
    // A plain search from the top, so the rows need no order and can be grouped by subject; if a
    // reason stood there twice, the first row would win. The projection compares only the reason
    // of each row, never its text.
    const auto* const row = std::ranges::find(WORDING, refusal.reason, &Wording::reason);
    // No row matched, so there is no text to fill, and row must not be read past this point.
    if (row == std::end(WORDING)) {
        // A refusal without a reason gets the word "refused", so that the player sees more than a
        // lone detail.
        const std::string reason = refusal.reason.empty() ? "refused" : refusal.reason;
        // The detail is joined on as it is, without markers: a reason "lamp_broken", which has no
        // row, with the detail "night-lamp" gives "lamp_broken night-lamp". The reason stays
        // readable, so the missing row can be found by it.
        return reason + " " + detail;
    }
    // With the row "%n could not be read." and the detail "mods/lamp.zip" the player reads
    // "lamp.zip could not be read.", without the folder.
    return fill_markers(row->text, markers);
}

// For refusals that are kept as a Record, with their parts under "reason" and "detail". Those two
// keys have to match the ones used where the record is written, or the text falls back to
// "refused".
std::string VellModRefusal::text(const Record& refusal) {
    // The Result made here is a temporary, which lives until the whole expression is done. That is
    // long enough, as the other overload returns a string of its own and not a view into the
    // refusal.
    return text(Result::failure(text_of(refusal, "reason"), text_of(refusal, "detail")));
}

} // namespace tavrel
