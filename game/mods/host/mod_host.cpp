/*
 * Finds mods in the user's folder, loads the enabled ones in order of their dependencies and links
 * them with the running game. discover() fills found_, from which load_discovered() chooses;
 * load() runs an entry script and calls its "register". Meanwhile registering_ names the mod, so
 * that errors and reads of the target game are put down to it. For another cartridge,
 * retarget_if_same_mod_set() tells whether the mods can stay; reset() clears them away. In play,
 * advance_world() drives encounters, actors and the world, and tell() passes events on to the
 * handlers in listeners_.
 */
#include "game/mods/host/mod_host.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/content_advice.h"
#include "game/mods/lua/lua_machine.h"
#include "game/mods/lua/mod_files.h"
#include "game/mods/packages/mod_folders.h"
#include "game/mods/packages/mod_origins.h"
#include "game/mods/packages/mod_refusal.h"
#include "game/mods/packages/mod_version.h"
#include "game/mods/view/script_renderer.h"
#include "game/mods/view/taken_battle.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

/// One mod that runs.
struct Gen2ModHost::Loaded {
    // The order counts: members are destroyed from the last to the first, so the entry goes before
    // the machine it came from, and the machine before the files it was given.
    ModFiles files;
    std::unique_ptr<LuaMachine> machine;
    ModObject entry;
};

// handle_ points at this host with a deleter that does nothing: mods can be given a shared
// pointer, yet letting go of it does not delete the host.
Gen2ModHost::Gen2ModHost(Parts parts)
    : state(parts.folders, parts.launch_mods),
      stored_options(parts.folders, parts.launch_mods ? VellModOptions::File::LEFT_ALONE
                                                      : VellModOptions::File::USED),
      setting_rows(desk, stored_options, [this](const std::string& id) { return manifest(id); }),
      buttons(parts.options),
      saves(parts.library, stored_options),
      view_registry(state,
                    [this](ModObject renderer, ModViewRegistry::Surface surface) {
                        return wrap_renderer(std::move(renderer), surface);
                    }),
      library(parts.library),
      folders_(parts.folders),
      log_(parts.log),
      cartridge_(std::move(parts.cartridge)),
      handle_(this, [](Gen2ModHost*) {}) {
    // With launch_mods there is no watch, just as the file of stored options is left alone.
    if (!parts.launch_mods) {
        budget->watch = std::make_unique<ModWatch>(
            [this](const std::string& mod, bool hangs) { state.note_hanging(mod, hangs); });
    }
    desk.log = [this](const std::string& mod, const std::string& advice) {
        log_.warning("mod " + mod, advice);
    };
    // The three signals are passed on under names that listen() knows; a name missing from its
    // list could not be subscribed to.
    setting_rows.option_changed.listen(
        [this](const std::string& mod, const std::string& key, const Value& value) {
            tell("option_changed", {mod, key, value});
        });
    buttons.action_changed.listen(
        [this](const std::string& mod, const std::string& key, bool pressed) {
            tell("action_changed", {mod, key, pressed});
        });
    view_registry.view_changed.listen(
        [this](const std::string& view) { tell("view_changed", {view}); });
}

Gen2ModHost::~Gen2ModHost() {
    budget->watch.reset(); // it writes to the state
}

/// Nothing if the mod cannot draw this game.
std::unique_ptr<ModRenderer> Gen2ModHost::wrap_renderer(ModObject renderer,
                                                        ModViewRegistry::Surface surface) {
    const std::shared_ptr<const GameData> game = data();
    const std::shared_ptr<WorldStage>& stage = world.stage();
    ScriptRenderer::Handles handles;
    if (surface == ModViewRegistry::BATTLE) {
        handles = {{"set_battle_data", {&MOD_DATA_API, std::const_pointer_cast<GameData>(game)}}};
    } else if (stage) {
        // They go with the world.
        const auto beside = [&stage](auto& thing) { return std::shared_ptr<void>(stage, &thing); };
        // beside() shares the stage's count but points at the part. Thus the pointers to actors
        // and encounters, which are members of the host, are counted with the stage too. Without a
        // stage the handles stay empty.
        handles = {{"set_effects", {&MOD_EFFECTS_API, beside(stage->effects)}},
                   {"set_actors", {&MOD_ACTORS_API, beside(actors)}},
                   {"set_encounters", {&MOD_ENCOUNTERS_API, beside(encounters)}},
                   {"set_world", {&MOD_WORLD_API, stage}}};
    }
    auto made =
        std::make_unique<ScriptRenderer>(std::move(renderer), game, stage, std::move(handles));
    return made->is_ready() ? std::move(made) : nullptr;
}

// Finding and loading

std::vector<ModStatus> Gen2ModHost::discover() {
    found_.clear();
    desk.failures.clear();
    present_.clear();
    reported_.clear();
    // std::exchange gives the target of the last search. Looking again for the same one lets
    // advice be logged once more; a new target keeps the list, so nothing is repeated just because
    // the cartridge changed.
    if (std::exchange(advised_for_, desk.target_game) == desk.target_game) {
        desk.advised.clear(); // the author wants to know what is left
    }
    state.reload(); // another window may have installed one that has yet to be agreed to
    ModFolders::put_right(folders_.user / "mods");
    for (const std::filesystem::path& folder : entries_of(folders_.user / "mods")) {
        std::error_code error;
        const std::string name = text_of_path(folder.filename());
        if (!std::filesystem::is_directory(folder, error) || name.starts_with('.')) {
            continue;
        }
        const VellModManifest::Reading reading = VellModManifest::read(folder);
        // A mod whose manifest cannot be read is still present, under the name of its folder.
        present_.insert(reading ? reading.manifest->id : name);
        if (!reading) {
            Record refusal = reading.to_record();
            refusal["directory"] = name;
            desk.failures.push_back(std::move(refusal));
        } else if (manifest(reading.manifest->id)) {
            // The folder that came first keeps the id; the later one is refused and does not enter
            // found_.
            refuse_manifest(reading.manifest,
                            Result::failure("duplicate_mod_id", reading.manifest->id));
        } else {
            found_.push_back(reading.manifest);
        }
    }
    // This loop and the next look mods up through manifest(), so found_ has to be full by now. An
    // id without a mod is passed over.
    for (const auto& [id, origin] : ModOrigins(folders_).all()) {
        const SharedManifest mod = manifest(id);
        if (mod && !origin.agreed && origin.held == mod->version) { // else it was put there by hand
            state.hold_back(id);
        }
    }
    for (const std::string& id : state.found_hanging()) {
        if (const SharedManifest mod = manifest(id)) {
            // This notes the refusal but leaves the mod in found_; whether it is loaded later
            // depends on state.is_enabled().
            refuse_manifest(mod, Result::failure("mod_hung", id));
        }
    }
    return manifests();
}

SharedManifest Gen2ModHost::manifest(const std::string& id) const {
    const auto mod = std::ranges::find(found_, id, [](const auto& found) { return found->id; });
    return mod == found_.end() ? nullptr : *mod;
}

std::vector<ModStatus> Gen2ModHost::manifests() const {
    std::vector<ModStatus> mods;
    for (const SharedManifest& mod : found_) {
        mods.push_back({mod->id, mod->version, mod->api_version, state.is_enabled(mod->id)});
    }
    return mods;
}

Result Gen2ModHost::refuse_manifest(const SharedManifest& manifest, const Result& refusal) {
    Record row = refusal.to_record();
    // Written to the list directly, not through ModDesk::refuse(), which would set the id but not
    // the directory.
    row["id"] = manifest->id;
    row["directory"] = text_of_path(manifest->directory); // tells two mods of one id apart
    desk.failures.push_back(std::move(row));
    return refusal;
}

std::optional<Result> Gen2ModHost::dependency_refusal(const VellModManifest& mod) const {
    // Gives the first obstacle it meets, and nothing if every dependency is there, enabled and of
    // a fitting version. That does not yet mean that they load: load_discovered() finds out in its
    // rounds.
    for (const auto& [id, range] : mod.dependencies) {
        const SharedManifest needed = manifest(id);
        if (!needed) {
            return Result::failure("missing_dependency", id);
        }
        if (!state.is_enabled(id)) {
            return Result::failure("dependency_disabled", id);
        }
        if (!VellModVersion::matches(needed->version, range)) {
            return Result::failure("incompatible_dependency",
                                   id + " " + range + " (installed " + needed->version + ")");
        }
    }
    return std::nullopt;
}

std::vector<std::string> Gen2ModHost::load_discovered() {
    std::vector<std::string> order;
    // Mods that are loaded are not loaded again; a second call just gives their ids, in the order
    // of loaded_, which need not be the order of loading. To load anew, call reset() first.
    if (!loaded_.empty()) {
        for (const auto& [id, mod] : loaded_) {
            order.push_back(id);
        }
        return order;
    }
    std::set<std::string> failed;
    std::vector<SharedManifest> pending;
    const auto fail = [&](const SharedManifest& mod, const Result& refusal) {
        // failed is what the rounds below look at, so whoever depends on this mod is refused as
        // well.
        failed.insert(mod->id);
        refuse_manifest(mod, refusal);
    };
    for (const SharedManifest& mod : found_) {
        if (!state.is_enabled(mod->id)) {
            continue;
        }
        if (mod->supports_game(desk.target_game)) {
            pending.push_back(mod);
        } else {
            fail(mod, Result::failure("incompatible_game",
                                      std::string(RomRegistry::title_for(desk.target_game))));
        }
    }
    // Sorted by id, so that the order of loading does not depend on the order in which the folders
    // were found.
    std::ranges::sort(pending, {}, [](const SharedManifest& mod) { return mod->id; });
    std::erase_if(pending, [&](const SharedManifest& mod) {
        const std::optional<Result> refusal = dependency_refusal(*mod);
        if (refusal) {
            fail(mod, *refusal);
        }
        return refusal.has_value();
    });

    // Rounds, until one loads and refuses nobody: those that are left wait for each other.
    for (bool moved = true; moved && !pending.empty();) {
        const std::size_t before = pending.size();
        // Suppose a needs b, and b needs c. In the first round a and b wait and c loads; in the
        // second a waits and b loads; in the third a loads, which gives the order c, b, a. If c
        // fails instead, b is refused in the next round and a in the one after.
        std::erase_if(pending, [&](const SharedManifest& mod) {
            const auto lost = std::ranges::find_if(mod->dependencies, [&](const auto& needed) {
                return failed.contains(needed.first);
            });
            if (lost != mod->dependencies.end()) {
                fail(mod, Result::failure("dependency_failed", lost->first));
                return true;
            }
            if (!std::ranges::all_of(mod->dependencies, [&](const auto& needed) {
                    return loaded_.contains(needed.first);
                })) {
                return false;
            }
            // load() enters the mod in loaded_ at once, so one that needs it and comes later in
            // the same round need not wait for another.
            if (const Result result = load(mod); !result) {
                fail(mod, result);
            } else {
                order.push_back(mod->id);
            }
            return true;
        });
        // A refusal counts as movement too, since it may settle the fate of those that wait for
        // that mod.
        moved = pending.size() < before;
    }
    for (const SharedManifest& mod : pending) {
        // If a needs b and b needs a, a round passes in which neither leaves the list. A third mod
        // that waits for one of them gets the same refusal.
        fail(mod, Result::failure("dependency_cycle", mod->id));
    }
    for (const std::string& id : order) { // one may have added rows for another
        library.content_overlay()->keep_rows(id);
    }
    return order;
}

Result Gen2ModHost::load(const SharedManifest& manifest) {
    const std::string& id = manifest->id;
    auto mod = std::make_unique<Loaded>();
    if (const Result opened = mod->files.open(*manifest); !opened) {
        return opened;
    }
    const std::string path =
        text_of_path((manifest->packed() ? manifest->pack_path() : manifest->directory) /
                     path_of(manifest->entry));
    // Tried before the machine is made, so that a missing script has a refusal of its own.
    if (!mod->files.read(manifest->entry)) {
        return Result::failure("missing_entry_script", path);
    }
    // Must be set before the script runs: script_failed() compares it to tell registration from
    // play, and the reads of target game and generation are noted under it.
    registering_ = id;
    register_error_.clear();
    const ModBudget::Loading loading(*budget);
    const std::string topic = "mod " + id;
    LuaMachine::Listener listener;
    // id and topic are captured as copies, since the machine keeps these listeners after load()
    // has returned.
    listener.failed = [this, id](const std::string& operation, const std::string& message) {
        script_failed(id, operation, message);
    };
    listener.printed = [this, topic](const std::string& text) { log_.info(topic, text); };
    listener.stopped = [this, id, topic] {
        log_.warning(topic, "stopped: it took too long again and again");
        refuse(id, "mod_stopped", id);
    };
    mod->machine = std::make_unique<LuaMachine>(id, mod->files, std::move(listener), budget);
    mod->entry = mod->machine->run(manifest->entry);
    Result result;
    if (mod->entry.offers("register")) {
        // What "register" returns is not looked at; an error in it arrives through
        // script_failed().
        mod->entry.ask("register", {ModHandle{&MOD_HOST_API, handle_}, manifest->to_record()});
    } else {
        const bool object = mod->entry && !mod->entry.is_function();
        result =
            Result::failure(object ? "entry_has_no_register" : "entry_returns_no_object", path);
    }
    // A script error takes precedence over what the entry lacks, since it names the cause: a
    // script that breaks off may return no object for that very reason.
    if (!register_error_.empty()) {
        result = Result::failure("mod_failed", register_error_);
    }
    // Cleared on success and failure alike; otherwise later errors of this mod would be taken for
    // errors of registration.
    registering_.clear();
    if (!result) {
        // The machine lives until the return, so the objects kept in the registries are dropped
        // while it is still there.
        drop_mod(id); // what it has registered till then must not stay
        return result;
    }
    loaded_[id] = std::move(mod);
    versions_[id] = manifest->version;
    return result;
}

void Gen2ModHost::script_failed(const std::string& mod, const std::string& asked,
                                const std::string& message) {
    constexpr std::size_t LONGEST_NAME = 100; // mods make up names for each other
    const std::string operation = first_characters(asked, LONGEST_NAME);
    // Noted before the check for repeats, so load() learns of the error even if this operation was
    // reported earlier.
    if (registering_ == mod) {
        register_error_ = message;
    }
    std::set<std::string>& reported = reported_[mod];
    // Each operation is reported once for a mod, until discover() clears the list. A handler that
    // fails in every frame thus gives one line, not thousands.
    if (reported.size() < ModDesk::ENOUGH && reported.insert(operation).second) {
        log_.warning("mod " + mod, operation + ": " + message);
        // During registration load() returns the message and load_discovered() notes the refusal;
        // noting it here as well would list it twice.
        if (registering_ != mod) {
            desk.refuse(mod, Result::failure("mod_failed", operation + ": " + message));
        }
    }
}

// Whatever keeps something for a mod has to be emptied here, as both a failed load() and reset()
// rely on it. loaded_, versions_ and reads_ are left alone: what a failed mod has read still
// matters to retarget_if_same_mod_set().
void Gen2ModHost::drop_mod(const std::string& mod) {
    menu_entries.drop_mod(mod);
    setting_rows.drop_mod(mod);
    buttons.drop_mod(mod);
    channels.drop_mod(mod);
    rules.drop_mod(mod);
    saves.drop_mod(mod);
    view_registry.drop_mod(mod);
    listeners_.drop_mod(mod);
    library.content_overlay()->clear_owner(mod);
    library.text_overlay()->clear_owner(mod);
}

void Gen2ModHost::reset() {
    // The registries give up their objects first; clearing loaded_ then destroys the machines.
    for (const auto& [id, mod] : loaded_) {
        drop_mod(id);
    }
    loaded_.clear();
    versions_.clear();
    reads_.clear();
    // Once this has ended, the next handler for "progress_changed" connects anew in listen().
    progress_.end();
    found_.clear();
    present_.clear();
    desk.failures.clear();
    desk.patched_texts.clear();
    // With this no target is set any more, so one has to be given before mods are looked for and
    // loaded again.
    desk.target_game.clear();
    world.forget_requests();
    rules.effects.reset_registry();
    library.content_overlay()->reset();
    library.text_overlay()->reset();
}

bool Gen2ModHost::retarget_if_same_mod_set(const std::string& game) {
    const bool other_generation =
        RomRegistry::generation_for(game) != RomRegistry::generation_for(desk.target_game);
    for (const SharedManifest& mod : found_) {
        if (!state.is_enabled(mod->id)) {
            continue;
        }
        const auto reads = reads_.find(mod->id);
        // The bits say what the mod asked for while registering. One that read just the generation
        // can stay when the new game is of the same generation; one that read the game itself
        // cannot stay with any other game. A mod that read nothing matters only if its support
        // differs between the two.
        const int read = reads == reads_.end() ? READ_NOTHING : reads->second;
        if (mod->supports_game(game) != mod->supports_game(desk.target_game) ||
            ((read & READ_GAME) && game != desk.target_game) ||
            ((read & READ_GENERATION) && other_generation)) {
            return false;
        }
    }
    // Reached if no enabled mod objects; on false the old target stays as it was.
    desk.target_game = game;
    return true;
}

const std::string& Gen2ModHost::read_target_game() {
    // Reading leaves a trace while a mod registers, as what it registers may depend on the answer.
    // Later reads leave none.
    if (!registering_.empty()) {
        reads_[registering_] |= READ_GAME;
    }
    return desk.target_game;
}

int Gen2ModHost::read_generation() {
    if (!registering_.empty()) {
        reads_[registering_] |= READ_GENERATION;
    }
    return desk.generation();
}

std::shared_ptr<const GameData> Gen2ModHost::data() {
    // The stage's data comes first, then the cartridge given at the start if it is the target, and
    // last the library.
    if (const auto& stage = world.stage()) {
        return stage->game.data;
    }
    // Goes through read_target_game(), so that a mod that looks at the data while registering
    // counts as having read the game.
    const std::string& game = read_target_game();
    if (cartridge_ && cartridge_->id() == game) {
        return cartridge_;
    }
    const ModBudget::Free opened_for_all(*budget);
    return library.open(game);
}

// What they tell each other

void Gen2ModHost::refuse(const std::string& mod, const std::string& reason,
                         const std::string& detail) {
    desk.refuse(mod, Result::failure(reason, detail));
}

void Gen2ModHost::tell_refused(const std::string& mod, const Result& refusal) {
    // Who has asked for the cartridge while there is none will be loaded anew with one.
    if (desk.target_game.empty() && reads_.contains(mod)) {
        return;
    }
    // The list and the log each drop repeats for themselves, so a call that is refused in every
    // frame does not fill them.
    desk.refuse(mod, refusal);
    if (!registering()) { // else the log has it from whoever loads the mods
        desk.advise(mod, VellModRefusal::text(refusal));
    }
}

Result Gen2ModHost::listen(const std::string& event, const std::string& mod,
                           const ModObject& handler) {
    static constexpr const char* EVENTS[] = {"option_changed", "action_changed", "view_changed",
                                             "progress_changed"};
    if (std::ranges::find(EVENTS, event) == std::end(EVENTS)) {
        return Result::failure("unknown_channel", event);
    }
    if (!handler.is_function()) {
        return Result::failure("invalid_subscriber_handler", mod);
    }
    // Ids are not checked for repeats here: a mod may subscribe several handlers to one event, and
    // each is called.
    listeners_.add(mod, event + "/" + mod, {event, handler});
    // Connected with the first handler and not again; a second connection would tell every handler
    // twice.
    if (event == "progress_changed" && !progress_.connected()) {
        progress_ = world.progress_changed.connect(
            [this](const Record& progress) { tell("progress_changed", {progress}); });
    }
    return {};
}

void Gen2ModHost::tell(const std::string& event, const ModArguments& arguments) {
    // A handler may call listen() and so change the registry. One that is added meanwhile first
    // hears of the next event.
    const auto listeners = listeners_.entries;
    for (const auto& listener : listeners) {
        if (listener.what.event == event) {
            listener.what.handler.call(event, arguments);
        }
    }
}

Value Gen2ModHost::ask_mod(const std::string& id, const std::string& operation,
                           const ModArguments& arguments) const {
    const auto mod = loaded_.find(id);
    // A mod enters loaded_ after its "register" has returned; until then, asking it gives an empty
    // value, as for one that is not there.
    return mod == loaded_.end() ? Value() : mod->second->entry.ask(operation, arguments);
}

// The running game

void Gen2ModHost::enter_world(WorldStage& stage) {
    // Has to come first: advise_on_pack() takes its data from world.stage().
    world.enter(stage);
    advise_on_patches(desk, library, stage.data);
    advise_on_pack();
    menu_entries.advise_on(stage.data);
}

void Gen2ModHost::advise_on_pack() {
    const GameData& game = world.stage()->data;
    advise_on_pockets(desk, *library.content_overlay(), game,
                      Gen2WorldPack::pocket_order(game, pockets_of_mods(*this)));
}

void Gen2ModHost::leave_world() {
    // Actors and encounters leave before the world does, while it has yet to give up its stage.
    actors.leave();
    encounters.leave();
    world.leave();
    budget->frame = 0;
}

void Gen2ModHost::show_map() {
    if (world.stage()) {
        encounters.show_map();
        actors.show_map();
    }
}

void Gen2ModHost::advance_world() {
    // Counts on without a world as well; leave_world() sets it back to 0.
    ++budget->frame;
    if (world.stage()) {
        encounters.advance_frame();
        actors.advance_frame();
        world.advance();
        // Taking the set out leaves an empty one behind, so each change is looked at once.
        const auto changed = std::exchange(desk.changed_rows, {});
        for (const auto& [kind, number] : changed) {
            advise_on_row(desk, *library.content_overlay(), kind, number, world.stage()->data);
        }
        // The pack is looked at once for all rows together: three changed rows give three looks at
        // a row and one at the pack.
        if (!changed.empty()) {
            advise_on_pack();
        }
    }
}

void Gen2ModHost::add_figures(WorldScene& scene) const {
    actors.add_figures(scene);
    encounters.add_figures(scene);
}

bool Gen2ModHost::take_battle(PreparedBattle& prepared) {
    const auto& takers = rules.of(ModRule::BATTLE_TAKEOVER).entries;
    const BattleWish& wish = prepared.wish;
    // Mods may take over wild and trainer battles, but no tutorial, contest or safari battle, even
    // if it is of one of these kinds.
    if (takers.empty() || wish.tutorial || wish.battle_type == BattleType::CONTEST ||
        wish.battle_type == BattleType::SAFARI ||
        (wish.kind != BattleWish::Kind::WILD && wish.kind != BattleWish::Kind::TRAINER)) {
        return false;
    }
    WorldStage& stage = *world.stage();
    // Made before prepared is moved away below; the same summary serves the question to the takers
    // and the screen.
    const Record summary = TakenBattle::summary(stage, prepared);
    // A copy, since asking runs scripts that may register more. Takers are asked in order of
    // registration, and the first that says yes decides: if its screen lacks an operation, the
    // others are not asked.
    for (const auto& taker : std::vector(takers)) {
        if (!as_flag(rules.ask(taker, "takes_battle", FieldForm::FLAG, {summary}))) {
            continue;
        }
        const ModObject screen = taker.what.ask_object("create_battle");
        if (const auto missing = screen.missing(TakenBattle::operations()); !missing.empty()) {
            desk.refuse(taker.mod,
                        Result::failure("invalid_battle_takeover", join_texts(missing, ", ")));
            return false;
        }
        // Here prepared is given away, so after true the caller must not use it as it was.
        stage.overlays.open(
            OverlaySlot::TAKEOVER,
            std::make_unique<TakenBattle>(world.stage(), screen, std::move(prepared), summary));
        return true;
    }
    return false;
}

void Gen2ModHost::battle_ended(const Record& ended) {
    // An empty record is not published to mods, but actors and encounters are still told that the
    // battle is over.
    if (!ended.empty()) {
        channels.publish(ModEvents::Channel::BATTLE, ended);
    }
    actors.battle_ended(ended);
    encounters.battle_ended(ended);
}

// Saves

// A mod may make a whole game anew for a save.

void Gen2ModHost::created_save(Gen2SaveData& save) {
    const ModBudget::Loading loading(*budget);
    // The save stays the caller's: this pointer does not own it and is not valid for longer than
    // the save itself.
    saves.created(std::shared_ptr<Gen2SaveData>(&save, [](Gen2SaveData*) {}),
                  setting_rows.option_mod_ids());
}

void Gen2ModHost::activate_save(const std::shared_ptr<Gen2SaveData>& save) {
    const ModBudget::Loading loading(*budget);
    // A new game is read again once it has been written; what was wished for it still counts.
    if (saves.active() && !(save && save->run_seed == saves.active()->run_seed)) {
        // With seed 7 active, a save with seed 7 keeps the requests, while seed 8 or no save at
        // all drops them. This has to be compared before activate() hands over the new save.
        world.forget_requests();
    }
    saves.activate(save, setting_rows.option_mod_ids());
}

} // namespace tavrel
