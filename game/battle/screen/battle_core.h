#pragma once

#include <deque>

#include "game/battle/screen/battle_words.h"
#include "game/battle/screen/menus/battle_order.h"
#include "game/battle/screen/screen_habits.h"
#include "game/battle/screen/show/battle_animator.h"
#include "game/battle/screen/show/battle_texts.h"
#include "game/battle/screen/show/catching_lesson.h"
#include "game/core/services.h"
#include "game/input/button.h"
#include "game/render/host/screen_host.h"
#include "game/render/menu/menu_page.h"
#include "game/render/text/text_box.h"

namespace tavrel {

/// What all parts of the battle's screen share: the battle, the events that are still to be shown,
/// the message box, the stage.
///
/// Parts never call each other to go on. They play() events or say() something, or set `goes_on`;
/// the screen decides what comes next once nothing moves any more.
struct BattleCore {
    BattleCore(const Services& services, const GameData& data, BattleOrder order, BattleHost& host);

    const Services& services;
    const GameData& data;
    BattleHost& host;
    BattleOrder order;
    Battle& battle;
    const ScreenHabits& habits; ///< of the cartridge's generation
    const BattleWords& words;

    std::optional<CatchingLesson> lesson;

    BattleSounds sounds;
    Gen2BattleTexts texts;
    Gen2TextBox box;
    std::shared_ptr<const Gen2MenuPage> menus; ///< null if the cartridge has no font
    Palette ink;                               ///< of menus; empty: black on white
    BattleStage stage;
    BattleAnimator animator;

    bool goes_on = false; ///< the screen shall look what comes next

    /// The world has answered. The screen looks at once: nobody shall see what lay under the page
    /// that is closed now.
    std::function<void()> resume;

    /// Shows what happened, from the next step on. Nothing happened: the battle goes on.
    void play(BattleEvents events);
    std::deque<BattleEvent> pending;
    int events_told = 0;    ///< to mods, each before it is shown
    bool level_due = false; ///< the EXP bar is full, and the level has yet to be told

    /// Begins the turn. True if that has something to tell first.
    bool open_turn();

    /// Plays a turn, after what an item has done already; the enemy decides for itself.
    void take_turn(const BattleAction& action, BattleEvents before = {});

    /// Shows a text. It waits for a button or, without `prompt`, only until it is printed. An empty
    /// text clears the box.
    ///
    /// It either `awaits_press` or `runs_on`, never both. Only one that runs on is `unread`, which
    /// may last longer than `runs_on`. While a line is `held`, the box has nothing of the three.
    void say(std::string_view text, bool prompt = true);
    bool awaits_press = false, runs_on = false;

    /// A line that runs on stands for a moment, unless something else has kept it there. True if
    /// that begins now.
    bool lets_read();
    bool unread = false; ///< it has been printed, and nothing has happened since

    /// Shows the next line that mods have to say, once the one before it has been read. False if
    /// there is none.
    bool lets_mods_speak();

    /// Said when bars and battlers have come to rest.
    struct Held {
        std::string text;
        bool prompt = true;
    };
    std::optional<Held> held;

    /// Said one after another before anything else happens.
    std::deque<std::string> lines;

    /// Where the player chose last. A newcomer begins anew.
    struct Cursors {
        int menu = 0, move = 0;
    } cursors;

    int sound_after_press = 0; ///< effect
    int link_frames = 0;       ///< until the text goes on by itself; 0: it waits

    BattleNames names() const;
    BattleTextContext text_context() const;
    std::string enemy_trainer_name() const;
    std::string enemy_trainer_label() const; ///< with the class, where it belongs to the name

    bool is_wild() const { return !battle.is_trainer_battle; }
    bool is_safari() const { return battle.battle_type == BattleType::SAFARI; }
    bool is_contest() const { return battle.battle_type == BattleType::CONTEST; }

    /// The index learns who stands there, but not in the tower or over the cable.
    void meet(int species, int glyvane_form);
    bool enemy_seen_before = false; ///< who stands there now, in an earlier battle

    /// The player watches from behind and sends nobody out.
    bool player_stays_back() const;

    bool text_prints() const { return box.is_revealing(); }
    bool moves() const { return stage.running() || animator.running(); }

    /// Once, and only for a victory that was not gained by running.
    void play_victory_music(const BattleEvent& event);
    int victory_music = 0; ///< what played

    /// A click, as for every choice.
    void click();

    /// Everything has been told: the boxes show what the battlers' statuses are.
    void refresh_panels();

    /// The EXP bar of a member as it is once the next events have been told, so many of them.
    void show_exp(int index, std::size_t ahead = 0);

    /// What mods know for their notes: as much as the player has read.
    AnnotationState told;
    double interface_opacity = 1; ///< of white fields over another renderer's picture

private:
    BattleAction next_enemy_action();

    int enemy_slot_ = -1; ///< chosen when the turn began
    bool victory_music_spent_ = false;
};

} // namespace tavrel
