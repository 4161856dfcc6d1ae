#pragma once

#include "game/battle/screen/battle_mod_view.h"
#include "game/battle/screen/battle_mods.h"
#include "game/battle/screen/menus/battle_bag.h"
#include "game/battle/screen/menus/battle_menus.h"
#include "game/battle/screen/menus/move_learning.h"
#include "game/battle/screen/show/battle_closing.h"
#include "game/battle/screen/show/battle_picture.h"
#include "game/battle/screen/show/battle_playback.h"
#include "game/render/host/handheld_screen.h"

namespace tavrel {

/// One battle as the player sees and steers it, in both playable generations.
///
///     BattleOrder order = ...;                         // the world prepares it
///     overlays.open(std::make_unique<Gen2BattleScreen>(services, data, std::move(order), host));
///
/// The host is told how it ended; then the screen may be closed.
class Gen2BattleScreen : public HandheldScreen {
public:
    Gen2BattleScreen(const Services& services, const GameData& data, BattleOrder order,
                     BattleHost& host);
    ~Gen2BattleScreen() override;

    void advance_frame() override;
    bool handle_button(Button button) override;

    /// It is for mods, while no menu is open.
    bool handle_input(const InputEvent& event) override;

    void show(ScreenHost& host) override;
    std::string_view name() const override { return "battle"; }

    bool finished() const { return closing_.finished(); }
    const Battle& battle() const { return core_.battle; }

    /// Whether a direction that is held counts as pressed again: only in the bag.
    bool repeats_directions() const { return bag_.lists_items(); }

    /// Where the first generation's start menu opens next: at what was chosen last.
    int start_menu_row() const;

    /// For tools and tests: what the player reads, and whether a menu waits.
    std::vector<std::string> text_lines() const { return core_.box.page_lines(); }
    bool menu_open() const { return menus_.open(); }
    std::string_view menu_stage() const { return menus_.stage_name(); } ///< "main", "move"...
    int menu_cursor() const; ///< FIGHT is 0, and RUN 3; -1 unless that menu is open
    int move_cursor() const; ///< the row in the list of moves; -1 unless it is open

    /// Nothing happens until a button is pressed.
    bool waits() const;

private:
    void go_on();
    void decide();
    void press(Button button);
    void press_a();
    bool part_open() const;
    CatchingLesson::Scene lesson_scene() const;
    void turn_pages_over_the_link();
    void update_alarm();

    BattleCore core_;
    Gen2BattlePicture picture_;
    BattleModView view_;
    BattlePlayback playback_;
    BattleEntrance entrance_;
    BattleMenus menus_;
    MoveLearning learning_;
    BattleSwitching switching_;
    BattleBag bag_;
    BattleCapture capture_;
    BattleClosing closing_;
    BattleNotes notes_;
    bool deciding_ = false;
};

} // namespace tavrel
