/*
 * Keeps the selected cartridge, slot and save record, and makes the mods and rules in force fit
 * them. Selecting a slot, announcing a new save and leaving a slot all end in put_in_force(),
 * which falls back to the user's own rules when there is no save. Mods are loaded for one target
 * game; aiming at another reloads them unless they can be retargeted, and a reload puts the
 * selected save in force again. A soft reset is counted in the slot before the screen changes.
 */
#include "services/game_runtime.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/save/save_mods.h"

namespace tavrel {

Gen2GameRuntime::Gen2GameRuntime(Parts parts) : parts_(std::move(parts)) {
    apply_display_options();
    if (parts_.launch.is_player_launch() && parts_.attach_display) {
        second_display_ = parts_.attach_display(parts_.settings.current().second_screen);
    }
    // No input is attached yet, so this load skips install_mod_actions(); Gen2InputRuntime
    // installs the mods' actions itself when it is built.
    load_mods();
    parts_.rules.install(parts_.settings.current().rules);
}

void Gen2GameRuntime::attach_input(Gen2InputRuntime& input) {
    input_ = &input;
    if (parts_.launch.is_player_launch()) {
        chord_ = input.gate().reset_chord_pressed.connect([this] { reset_by_chord(); });
    }
}

bool Gen2GameRuntime::select_game(const std::string& game_id) {
    // Asked before anything is touched, so that a refusal leaves slot, record and mods as they
    // were.
    if (parts_.facts.played_sha1(game_id).empty()) {
        return false;
    }
    if (game_id_ != game_id) {
        // Leaving comes before aim_mods(): if that reloads the mods, no save of the other
        // cartridge is in force any more to be activated again.
        leave_slot();
        game_id_ = game_id;
    }
    aim_mods(game_id);
    return true;
}

void Gen2GameRuntime::back_to_shelf() {
    leave_slot();
    // A copy, taken before aim_mods(), because a reload resets the mods and their failures with
    // them. The rows without a directory are then entered again below.
    const List refused = parts_.mods.failures(); // some of it during play
    aim_mods("");
    for (const Value& value : refused) {
        const Record& row = as_record(value);
        if (!has(row, "directory")) { // else it was the whole mod, and is known anew
            const ModRefusal refusal(row);
            parts_.mods.refuse(refusal.mod, refusal.reason, refusal.detail);
        }
    }
}

void Gen2GameRuntime::aim_mods(const std::string& game_id) {
    // Does the cheap thing first: nothing for the same target, then a mere change of target, and a
    // full reload only if that is refused.
    if (parts_.mods.target_game() != game_id && !parts_.mods.retarget_if_same_mod_set(game_id)) {
        load_mods_anew(game_id);
    }
}

bool Gen2GameRuntime::select_save_slot(const std::string& game_id, int slot) {
    // The range is checked first, so that a bad slot does not change the game either.
    if (slot < 0 || slot >= SaveSlots::COUNT || !select_game(game_id)) {
        return false;
    }
    slot_ = slot;
    save_.reset(); // what was played since the last save is gone
    // The record is read from its file here. If that fails it is null, and the user's own rules
    // apply although the slot stays selected.
    put_in_force(selected_save());
    return true;
}

std::shared_ptr<GameData> Gen2GameRuntime::selected_data() const {
    return has_selected_game() && parts_.open_cartridge ? parts_.open_cartridge(game_id_) : nullptr;
}

std::shared_ptr<GameData> Gen2GameRuntime::data_or_any() const {
    return parts_.open_cartridge ? parts_.open_cartridge(game_id_) : nullptr;
}

std::shared_ptr<Gen2SaveData> Gen2GameRuntime::selected_save() {
    // Read on first use and then kept, so that all callers share one record. A failed read is not
    // remembered: the next call tries again.
    if (!save_ && has_selected_save_slot()) {
        save_ = parts_.saves.load(game_id_, slot_);
    }
    return save_;
}

void Gen2GameRuntime::leave_slot() {
    slot_ = -1;
    save_.reset();
    put_in_force(nullptr);
}

/// Puts the mods' settings and the rules of a save in force; with none, the user's own.
void Gen2GameRuntime::put_in_force(const std::shared_ptr<Gen2SaveData>& save) {
    // Remembered for load_mods_anew(), which must know whether to activate a save again once the
    // mods are reset.
    save_in_force_ = save != nullptr;
    parts_.mods.of<SaveMods>().activate_save(save);
    if (save) {
        parts_.saves.settle(*save);
        // Has to precede the install below, which takes run_rules from the save and would find
        // none in a save that has no rules yet.
        give_rules(*save);
    }
    // The settings' own rule set, not a copy: edits count at once.
    parts_.rules.install(save ? save->run_rules : parts_.settings.current().rules);
}

void Gen2GameRuntime::give_rules(Gen2SaveData& save) const {
    if (!save.run_rules) {
        // A duplicate, so that later edits of the settings do not reach into a save. Rules that
        // the save already has are kept.
        save.run_rules = parts_.settings.current().rules->duplicate_rules();
    }
}

void Gen2GameRuntime::begin_new_game(const std::string& game_id, int slot, const std::string& label,
                                     const std::string& challenge) {
    // The slot played before has nothing to do with the opening: a reset there must not count.
    leave_slot();
    game_id_ = game_id;
    // Replaces the whole pending game, so the challenge is back at its default; an unknown name
    // passed in leaves it there.
    pending_ = {slot, label};
    if (std::ranges::find(Gen2Rules::CHALLENGES, challenge) != Gen2Rules::CHALLENGES.end()) {
        pending_.challenge = challenge;
    }
}

void Gen2GameRuntime::announce_new_save(const std::shared_ptr<Gen2SaveData>& save,
                                        const std::string& challenge) {
    give_rules(*save);
    // Set on the save's own rules, which give_rules() has just made sure of, and before the mods
    // hear of the new save.
    save->run_rules->set_challenge(challenge);
    parts_.mods.of<SaveMods>().created_save(*save);
    put_in_force(save);
}

void Gen2GameRuntime::reset_by_chord() {
    Screen* screen = parts_.app.screen();
    // The screen is asked first and may claim the reset for itself; then nothing is counted or
    // changed here.
    if (screen == nullptr || !screen->claim_soft_reset()) {
        soft_reset();
    }
}

void Gen2GameRuntime::soft_reset() {
    count_soft_reset();
    restart();
}

void Gen2GameRuntime::restart() {
    if (save_screen) {
        parts_.app.change_screen(save_screen);
    }
}

int Gen2GameRuntime::count_soft_reset() {
    const std::shared_ptr<Gen2SaveData> save = selected_save();
    const int count = save ? parts_.saves.bump_reset_count(game_id_, slot_) : -1;
    if (count >= 0) {
        // Keeps the shared record in step with the stored count. A negative count means that it
        // was not stored, and the record stays as it is.
        save->reset_count = count;
    }
    return count;
}

std::optional<std::vector<std::string>> Gen2GameRuntime::check_mods_in(
    const std::vector<std::string>& arguments) {
    constexpr std::string_view ALL = "--mods", SOME = "--mods=";
    for (const std::string& argument : arguments) {
        // The first matching argument decides. "--mods=a,,b" gives a and b; "--mods=" gives an
        // empty list, the same answer as "--mods".
        if (argument == ALL) {
            return std::vector<std::string>{};
        }
        if (argument.starts_with(SOME)) {
            std::vector<std::string> ids = split_text(argument.substr(SOME.size()), ',');
            std::erase(ids, "");
            return ids;
        }
    }
    return {};
}

std::optional<std::vector<std::string>> Gen2GameRuntime::check_mods(const Launch& launch) {
    if (launch.is_player_launch()) {
        return {};
    }
    std::vector<std::string> arguments = launch.arguments;
    std::ranges::copy(launch.user_arguments, std::back_inserter(arguments));
    return check_mods_in(arguments);
}

bool Gen2GameRuntime::mods_are_allowed(const Launch& launch) {
    // What counts is whether there is a list, not what is in it: the empty list of a bare "--mods"
    // allows mods too.
    return launch.is_player_launch() || check_mods(launch);
}

std::vector<std::string> Gen2GameRuntime::load_mods(const std::string& game_id) {
    make_folder(parts_.folders.user / "mods");
    // The target is set before the search and the load, so that both run for this game.
    parts_.mods.set_target_game(game_id);
    const std::vector<ModStatus> installed = parts_.mods.discover();
    if (!mods_are_allowed(parts_.launch)) {
        loaded_mods_.clear();
        if (!installed.empty()) {
            parts_.log.info("session",
                            format_text("Mods: %zu installed, none loaded. Pass --mods to run "
                                        "them.",
                                        installed.size()));
        }
        return loaded_mods_;
    }
    loaded_mods_ = parts_.mods.load_discovered();
    if (input_ != nullptr) {
        input_->install_mod_actions();
    }
    const std::vector<std::string> asked_for =
        check_mods(parts_.launch).value_or(std::vector<std::string>());
    for (const std::string& id : asked_for) {
        // Ids are compared with what was found, not with what was loaded: a mod that is there but
        // failed is reported by the loop below.
        if (std::ranges::find(installed, id, &ModStatus::id) == installed.end()) {
            parts_.log.warning("session", "Mod " + id + " was not loaded: there is none");
        }
    }
    for (const Value& value : parts_.mods.failures()) {
        const Record& row = as_record(value);
        const ModRefusal refusal(row);
        parts_.log.warning("session",
                           format_text("Mod %s was %s: %s (%s)", refusal.mod.c_str(),
                                       is_of_running_mod(row) ? "refused something" : "not loaded",
                                       refusal.reason.c_str(), refusal.detail.c_str()));
    }
    return loaded_mods_;
}

bool Gen2GameRuntime::is_of_running_mod(const Record& failure) const {
    return !has(failure, "directory") && // a refusal that names a folder is one of the whole mod
           std::ranges::find(loaded_mods_, ModRefusal(failure).mod) != loaded_mods_.end();
}

std::vector<std::string> Gen2GameRuntime::reload_mods() {
    load_mods_anew(parts_.mods.target_game());
    return loaded_mods_;
}

void Gen2GameRuntime::load_mods_anew(const std::string& game_id) {
    parts_.mods.reset();
    load_mods(game_id);
    // After the reset the mods have to be told of the save again, and its rules are installed
    // anew.
    put_in_force(save_in_force_ ? selected_save() : nullptr);
}

void Gen2GameRuntime::apply_display_options() {
    if (!parts_.launch.is_player_launch() || parts_.windows == nullptr) {
        return;
    }
    const Gen2Options& options = parts_.settings.current();
    // A negative cap from the settings is passed on as 0.
    parts_.windows->set_frame_cap(std::max(options.max_fps, 0));
    // Any other text than these two gives a plain window.
    parts_.windows->set_mode(options.video_mode == "fullscreen"   ? WindowMode::FULL_SCREEN
                             : options.video_mode == "borderless" ? WindowMode::BORDERLESS
                                                                  : WindowMode::WINDOW);
}

void Gen2GameRuntime::set_second_screen_world(const GameData* data, Gen2WorldAPI* world,
                                              Gen2SaveData* save) {
    if (second_display_) {
        second_display_->set_world(data, world, save);
    }
}

void Gen2GameRuntime::tick(double seconds) {
    if (second_display_) {
        second_display_->refresh(seconds);
    }
}

} // namespace tavrel
