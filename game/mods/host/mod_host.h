#pragma once

#include <map>
#include <set>

#include "game/battle/rules/battle_mods.h"
#include "game/core/files/folders.h"
#include "game/core/log.h"
#include "game/core/mod_hooks.h"
#include "game/data/game_library.h"
#include "game/input/input_mods.h"
#include "game/mods/host/event_channels.h"
#include "game/mods/host/menu_entries.h"
#include "game/mods/host/mod_buttons.h"
#include "game/mods/host/rule_providers.h"
#include "game/mods/host/save_providers.h"
#include "game/mods/host/setting_rows.h"
#include "game/mods/host/view_registry.h"
#include "game/mods/lua/mod_budget.h"
#include "game/mods/packages/mod_manifest.h"
#include "game/mods/packages/mod_options.h"
#include "game/mods/packages/mod_state.h"
#include "game/mods/world/mod_actors.h"
#include "game/mods/world/mod_encounters.h"
#include "game/mods/world/mod_placements.h"
#include "game/mods/world/mod_world.h"
#include "game/save/save_mods.h"
#include "game/world/overworld/overworld_mods.h"
#include "game/world/screen/world_mods.h"

namespace tavrel {

class GameData;

/// Finds the mods in the user's folder, loads them in the order of their dependencies, and keeps
/// all that they register. The game asks it through ModHooks, the launcher through the parts below.
///
/// What can be called from a script stands in the tables of game/mods/api.
class Gen2ModHost : public ModHooks,
                    public InputMods,
                    public SaveMods,
                    public BattleMods,
                    public OverworldMods,
                    public WorldMods {
public:
    struct Parts {
        const Folders& folders;
        Log& log;
        GameLibrary& library;
        const Gen2Options& options;

        /// Those that the command line names; see Gen2ModState.
        Gen2ModState::LaunchMods launch_mods{};

        /// A cartridge that is played without having been imported.
        std::shared_ptr<const GameData> cartridge{};
    };

    /// Everything handed in must live longer.
    explicit Gen2ModHost(Parts parts);
    ~Gen2ModHost() override;

    // What the last discover() found.

    const std::vector<SharedManifest>& found() const { return found_; }
    SharedManifest manifest(const std::string& id) const;

    /// Of all folders; one that holds no readable mod has its own name.
    const std::set<std::string>& present_ids() const { return present_; }

    /// Ids and versions of those that run, by id.
    const std::map<std::string, std::string>& loaded() const { return versions_; }

    // The parts. Mods register there; what they brought goes with reset().

    ModDesk desk;
    const std::shared_ptr<ModBudget> budget = std::make_shared<ModBudget>(); ///< of all together
    Gen2ModState state;
    VellModOptions stored_options;
    ModMenuEntries menu_entries{desk};
    ModSettingRows setting_rows;
    ModButtons buttons;
    ModChannels channels{desk};
    ModRuleProviders rules{desk};
    ModSaveProviders saves;
    ModWorld world{desk, channels};
    ModActors actors{rules, world};
    ModEncounters encounters{rules, world};
    ModPlacements placements{*budget};
    ModViewRegistry view_registry;
    GameLibrary& library;

    // For scripts.

    /// Listens to "option_changed", "action_changed", "view_changed" or "progress_changed".
    Result listen(const std::string& event, const std::string& mod, const ModObject& handler);

    /// Calls an operation of another mod's entry.
    Value ask_mod(const std::string& id, const std::string& operation,
                  const ModArguments& arguments) const;

    /// Notes that the mod under registration depends on the edition, or on its generation only.
    const std::string& read_target_game();
    int read_generation();

    /// Whether a mod is being loaded: what saves may hold is added then or not at all.
    bool registering() const { return !registering_.empty(); }

    /// Tells the author, and whoever reads the launcher's list, what a mod has registered or
    /// patched in vain.
    void tell_refused(const std::string& mod, const Result& refusal);

    /// The game that is played or else selected; null for none.
    std::shared_ptr<const GameData> data();

    // ModHooks

    std::string target_game() const override { return desk.target_game; }
    void set_target_game(const std::string& game) override { desk.target_game = game; }
    bool retarget_if_same_mod_set(const std::string& game) override;
    std::vector<ModStatus> discover() override;
    std::vector<std::string> load_discovered() override;
    void reset() override;
    std::vector<ModStatus> manifests() const override;
    List failures() const override { return desk.failures; }
    void refuse(const std::string& mod, const std::string& reason,
                const std::string& detail) override;

    ModMenus& menus() override { return menu_entries; }
    ModSettings& settings() override { return setting_rows; }
    ModEvents& events() override { return channels; }
    ModViews& views() override { return view_registry; }
    BattleHooks* battle_hooks() override { return &rules; }
    List actions() const override { return buttons.actions(); }
    bool handle_input(const InputEvent& event) override { return buttons.follow(event); }
    void let_go(const InputEvent& event) override { buttons.let_go(event); }

    void enter_world(WorldStage& stage) override;
    void leave_world() override;
    void show_map() override;
    void advance_world() override;
    void add_figures(WorldScene& scene) const override;
    bool interact() override { return actors.interact(); }
    void text_ended(const Result& result, bool accepted) override {
        actors.text_ended(result, accepted);
    }
    bool take_battle(PreparedBattle& prepared) override;
    void battle_ended(const Record& ended) override;
    bool shows_wild_creatures() const override { return encounters.active(); }
    Record meet_wild_creature(int x, int y) override { return encounters.meet({x, y}); }

    bool allows_item_field_move(int move) const override {
        return rules.allows_item_field_move(move);
    }
    int repel_renewal_item(const Record& context) override {
        return rules.repel_renewal_item(context);
    }
    bool runs_while_held() override { return rules.runs_while_held(); }
    int roam_encounter_chance(const Record& context, int chance) const override {
        return rules.roam_encounter_chance(context, chance);
    }
    bool has_wild_substitutes() const override {
        return !rules.of(ModRule::WILD_SUBSTITUTE).entries.empty();
    }
    Record substitute_wild(const Record& context) override {
        return rules.substitute_wild(context);
    }
    int shiny_roll_count(const Record& context) override { return rules.shiny_roll_count(context); }

    void created_save(Gen2SaveData& save) override;
    void activate_save(const std::shared_ptr<Gen2SaveData>& save) override;

private:
    struct Loaded;
    enum Reads { READ_NOTHING = 0, READ_GAME = 1, READ_GENERATION = 2 };

    std::unique_ptr<ModRenderer> wrap_renderer(ModObject renderer,
                                               ModViewRegistry::Surface surface);
    Result load(const SharedManifest& manifest);
    Result refuse_manifest(const SharedManifest& manifest, const Result& refusal);
    std::optional<Result> dependency_refusal(const VellModManifest& manifest) const;
    void drop_mod(const std::string& mod);
    void advise_on_pack();
    void tell(const std::string& event, const ModArguments& arguments);
    void script_failed(const std::string& mod, const std::string& operation,
                       const std::string& message);

    const Folders& folders_;
    Log& log_;
    const std::shared_ptr<const GameData> cartridge_;
    std::shared_ptr<Gen2ModHost> handle_; ///< what scripts hold

    std::vector<SharedManifest> found_;
    std::set<std::string> present_;
    std::map<std::string, std::unique_ptr<Loaded>> loaded_;
    std::map<std::string, std::string> versions_;
    std::map<std::string, int> reads_; ///< by mod: what register() looked at
    std::string registering_;
    std::string register_error_;
    std::string advised_for_; ///< the game that mods were last looked for
    std::map<std::string, std::set<std::string>> reported_; ///< by mod: what failed in its script

    struct Listener {
        std::string event;
        ModObject handler;
    };
    ModRegistry<Listener> listeners_;
    Connection progress_; ///< only while a mod wants to hear of it
};

} // namespace tavrel
