#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/files/launch.h"
#include "game/core/log.h"
#include "game/core/mod_hooks.h"
#include "game/core/ports/windows.h"
#include "game/options/options_store.h"
#include "game/rom/edition_facts.h"
#include "game/save/save_data.h"
#include "game/save/save_slots.h"
#include "services/app.h"
#include "services/input_runtime.h"
#include "services/second_display.h"

namespace tavrel {

class GameData;

/// What is being played: the cartridge, the save slot, the rules in force and the mods.
///
/// The launcher selects a cartridge, the save-slot screen a slot or a new game, the opening turns
/// the new game into a save. The world, battles and menus read the selection when they start.
class Gen2GameRuntime {
public:
    /// Everything handed in must live longer.
    struct Parts {
        const Launch& launch;
        const Folders& folders;
        const EditionFacts& facts;
        Log& log;
        Gen2OptionsStore& settings;
        ActiveRules& rules;
        ModHooks& mods;
        SaveSlots& saves;
        App& app;
        Windows* windows = nullptr; ///< none without a display

        /// An imported cartridge, or with an empty id any; null if there is none.
        std::function<std::shared_ptr<GameData>(const std::string& game_id)> open_cartridge;

        /// A second display for a mode of the settings; null if there is none.
        std::function<std::unique_ptr<SecondDisplay>(const std::string& mode)> attach_display;
    };

    /// A new game on its way from the save-slot screen to the opening.
    struct PendingNewGame {
        int slot = -1;
        std::string label; ///< the name that the user gave the save
        std::string challenge{Gen2Rules::CHALLENGE_VANILLA};
        bool operator==(const PendingNewGame&) const = default;
    };

    /// Applies the display options, attaches the second display and loads the mods, for no
    /// cartridge in particular.
    explicit Gen2GameRuntime(Parts parts);
    Gen2GameRuntime(const Gen2GameRuntime&) = delete;
    Gen2GameRuntime& operator=(const Gen2GameRuntime&) = delete;

    /// Tells the input about newly loaded mods from now on, and on player launches resets the game
    /// on its chord. The input must live longer than any further call here.
    void attach_input(Gen2InputRuntime& input);

    /// Makes the save-slot screen, where every reset leads.
    App::MakeScreen save_screen;

    // The selection.

    const std::string& selected_game_id() const { return game_id_; }
    int selected_save_slot() const { return slot_; } ///< -1: none
    bool has_selected_game() const { return !game_id_.empty(); }
    bool has_selected_save_slot() const { return has_selected_game() && slot_ >= 0; }

    /// False, and nothing changed, for an edition whose dump is not known. Another cartridge drops
    /// the slot; the same one keeps slot and mods.
    bool select_game(const std::string& game_id);

    /// Selects both, and puts the save's mods and rules in force.
    bool select_save_slot(const std::string& game_id, int slot);

    /// The launcher is open: no game is selected for mods, and no slot, so that what is set there
    /// is the user's own. The cartridge is still known as the one played last.
    void back_to_shelf();

    /// The selected cartridge, opened anew; null if there is none.
    std::shared_ptr<GameData> selected_data() const;

    /// The same, or with nothing selected any imported cartridge.
    std::shared_ptr<GameData> data_or_any() const;

    /// The record of the selected slot, the same for every caller; null if none is selected or it
    /// cannot be read.
    std::shared_ptr<Gen2SaveData> selected_save();

    /// Forgets the record, since the slot's file has changed: the next selected_save() reads it.
    void reload_selected_save() { save_.reset(); }

    // A new game.

    void begin_new_game(const std::string& game_id, int slot, const std::string& label,
                        const std::string& challenge = std::string(Gen2Rules::CHALLENGE_VANILLA));

    /// Hands the new game over; the next call answers that there is none.
    PendingNewGame take_pending_new_game() { return std::exchange(pending_, {}); }

    /// Gives the record that the opening has made its rules and mods, before it is first stored.
    void announce_new_save(const std::shared_ptr<Gen2SaveData>& save,
                           const std::string& challenge = {});

    /// It could not be stored: its rules and mods are in force no longer.
    void withdraw_new_save() { put_in_force(nullptr); }

    // Resets.

    /// Counts the reset in the selected slot and goes back to the save-slot screen.
    void soft_reset();

    /// Goes back to the save-slot screen when the current frame has ended. Selection and record
    /// stay, so that the slot goes on from where it was.
    void restart();

    /// The slot's new count, or -1 if no slot is selected or it could not be stored.
    int count_soft_reset();

    // Mods.

    /// The mods that the command line asks for: nothing if it does not, an empty list for all.
    static std::optional<std::vector<std::string>> check_mods(const Launch& launch);
    static std::optional<std::vector<std::string>> check_mods_in(
        const std::vector<std::string>& arguments);
    static bool mods_are_allowed(const Launch& launch);

    /// Looks for installed mods and loads them; the loaded ids. Mods that run already stay.
    std::vector<std::string> load_mods(const std::string& game_id = {});

    /// The same after throwing out all that run, for the cartridge for which they ran.
    std::vector<std::string> reload_mods();

    const std::vector<std::string>& loaded_mods() const { return loaded_mods_; }

    /// Whether a row of the mods' failures is about something in a mod that runs; else it was not
    /// loaded.
    bool is_of_running_mod(const Record& failure) const;

    // The display.

    /// Window mode and frame cap, as the settings say. Only players' windows are touched.
    void apply_display_options();

    /// What the second display shows of the running game; three nulls when it ends.
    void set_second_screen_world(const GameData* data, Gen2WorldAPI* world, Gen2SaveData* save);
    SecondDisplay* second_screen() const { return second_display_.get(); }

    /// Once in every tick of the display, of so many seconds.
    void tick(double seconds);

private:
    void leave_slot();
    void aim_mods(const std::string& game_id);
    void load_mods_anew(const std::string& game_id);
    void put_in_force(const std::shared_ptr<Gen2SaveData>& save);
    void give_rules(Gen2SaveData& save) const;
    void reset_by_chord();

    Parts parts_;
    std::string game_id_;
    int slot_ = -1;
    PendingNewGame pending_;
    std::shared_ptr<Gen2SaveData> save_; ///< of the selected slot, once it was read
    bool save_in_force_ = false;
    std::vector<std::string> loaded_mods_;
    std::unique_ptr<SecondDisplay> second_display_;
    Gen2InputRuntime* input_ = nullptr;
    Connection chord_;
};

} // namespace tavrel
