#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/random.h"
#include "game/data/records/coin_case.h"
#include "game/data/world/facility_data.h"
#include "game/gen2/script/world_script.h"
#include "game/world/rules/tower_rules.h"
#include "game/world/script/script_runner.h"
#include "game/world/state/change_set.h"

namespace tavrel {

/// A script that is being run: its bytes from `address` on, and the next command's place in them.
struct ScriptFrame {
    int bank = 0, address = 0;
    ByteView data;
    int offset = 0;
    std::shared_ptr<const Bytes> own; ///< the bytes, where the runner wrote them itself
};

/// What a mod gives instead of the cartridge's things, where a command has no operand for it.
struct ModChange {
    bool starter = false;
    std::optional<List> stock; ///< of a shop, as requests::Mart takes it
    int offered_species = 0, requested_species = 0;
};

/// One run of a script, from the inside. Commands and special routines are free functions over this
/// struct, listed in command_table.h.
///
/// A function does its work at once. When it needs the player, time or the rest of the game it
/// leaves one thing to wait for, together with what is to follow; when something is wrong it calls
/// fail(). The run goes on with the next command as soon as nothing is waited for.
///
/// The world's state is only read here. Changes are staged and kept together at the end, and
/// everything is read through what is staged.
struct ScriptRun {
    static constexpr int MAX_MONEY = WorldValues::MAX_BALANCE;
    static constexpr int PASS_FRAMES = 2; ///< of one pass over the map
    static constexpr int UNSET = -1;

    /// What follows an answer; nothing: the next command.
    using Step = std::function<void(ScriptRun&)>;
    using Picked = std::function<void(ScriptRun&, int row)>; ///< NO_ROW: the player turned away
    using Answered = std::function<void(ScriptRun&, const RuntimeRequest&, const RuntimeAnswer&)>;
    static constexpr int NO_ROW = -1;

    /// What turning away from a choice or a menu means.
    enum class Cancel {
        SKIPS,  ///< the script value is 0 and the script goes on without what would follow
        COUNTS, ///< as an answer, with NO_ROW
        REFUSED ///< the question stays
    };

    ScriptRun(const GameData& data, Gen2WorldState& state, ScriptRequest request,
              WarpValidator validator, Random* random);

    // What it was started with.

    const GameData& data;
    Gen2WorldState& state;
    std::shared_ptr<const ScriptRequest> request; ///< its moment is that of the map he is on now
    const WarpValidator validator;

    /// For those who look for a fault in a script: told of every command before it runs.
    std::function<void(const ScriptFrame&, const ScriptCommand&)> trace;

    const bool quenloe; ///< the third edition's numbers for commands, flags and special routines

    Random& random() { return random_ ? *random_ : own_random_; }

    // Where it stands.

    std::vector<ScriptFrame> frames; ///< the innermost last
    int value = 0;                   ///< the one value that scripts compute and test
    bool deferred = false;

    /// A text without a bank lies where the script stands, or with the map that started it.
    int text_bank(int address) const;

    int bank() const { return frames.empty() ? request->bank : frames.back().bank; }

    /// Calls a script. False if there is none, or if too many call each other, which fails the run.
    bool call(int bank, int address);
    bool call_stored(int bank, int address, ByteView bytes) { return push({bank, address, bytes}); }
    bool call_written(int bank, int address, Bytes bytes); ///< by the runner itself

    /// Goes on with another script instead of the innermost one; fails without one.
    void jump(int bank, int address);

    void fail(std::string reason, Record details = {});
    bool failed() const { return state_ == State::FAILED; }

    /// Ends the run and keeps what it changed.
    void finish();
    static void end(ScriptRun& run) { run.finish(); }

    /// Ends it without keeping anything: the game begins anew, or the player blacks out.
    void abandon();
    void recover(const BattleRecovery& recovery);

    /// Told if the run fails or ends with a lost battle, the last first: for what was shown before
    /// it is certain.
    void undo_with(ScriptEvent::What event) { undo_.push_back(std::move(event)); }

    /// The waiting gift of another player was handed over; it goes when the run ends.
    bool takes_mystery_gift = false;

    // What it tells and waits for.

    void emit(ScriptEvent::What event);

    /// A text of the cartridge. One that closes ends the whole run once it is read.
    void show_text(int bank, int address, bool closes = false);

    /// A text of the runner's own; `end` as what follows makes it the last thing that happens.
    /// "<PLAYER>" markers get the player's name.
    void say(std::string text, Step then = {}) {
        show(pending::Text{std::move(text)}, std::move(then));
    }
    void show(pending::Text text, Step then = {});

    /// Several texts, one after the other.
    void say_all(std::vector<std::string> texts);

    /// A text of the cartridge's special routines.
    void say_special(std::string_view run, std::string_view name, int special, Step then = {});

    void wait_for_button(std::string_view command);
    void ask(pending::Choice question, Picked then = {}, Cancel cancel = Cancel::SKIPS);
    void offer(pending::Menu menu, Picked then = {}, Cancel cancel = Cancel::SKIPS);
    void wait(pending::Wait wait, Step then = {});
    void wait_frames(int frames, pending::Wait::Scene scene = pending::Wait::Scene::NONE);
    void wait_movement(int object_index, Step then = {});

    /// Asks the rest of the game. Without `answered` the answer's script value is taken over.
    void ask_game(RuntimeRequest::Values values, int special, Answered answered = {});

    void tell_completed(const RuntimeRequest& request, const RuntimeAnswer& answer) {
        emit(events::RequestCompleted{std::string(request.kind()), request.values_record(),
                                      answer.to_record()});
    }

    /// Plays something and goes on when the screen says so. The script's value stays.
    void play(requests::Audio audio, Step then = {}, int special = 0);
    void play_sound(int sound, Step then = {}) {
        play({.kind = requests::Sound::SOUND, .address = sound}, std::move(then));
    }

    // The world, as the script has changed it so far.

    ChangeSet staged;
    std::optional<int> day_of_week; ///< that the player has named
    std::optional<bool> dst_enabled;
    std::optional<events::ScriptWarp> warp;

    /// Asks the overworld to take the player elsewhere, or to build the map anew. All that was
    /// changed so far is kept, for the map to find; the next command runs there.
    void change_map(ScriptEvent::What how, Step then = {});

    /// Keeps what was changed so far before the run ends, for whoever looks at the world or saves
    /// it meanwhile. A later failure takes nothing of it back. False if the run has failed.
    bool keep_changes();

    bool event_flag(int flag) const;
    bool engine_flag(int flag) const;
    int item_quantity(int item) const;
    int money(int account) const;
    int coins() const;
    int script_memory(int address) const;
    int map_scene(MapId map) const;
    bool has_phone_contact(int contact) const;
    bool just_battled() const;
    int weekday() const;
    int badge_count() const;
    int mom_savings_flags() const;

    void write_memory(int address, int value); ///< its low byte; address 0 fails the run
    void arm_phone_call(int call);

    // What one command leaves for the next.

    std::map<int, std::string> text_buffers; ///< by their number in the cartridge's table
    std::map<int, std::string> text_ram;     ///< by address
    std::string player_name, rival_name;
    std::string standing_text; ///< the last page, which stays above a question
    std::optional<BankedAddress> last_text;
    std::optional<ScriptMenu> menu; ///< the one that was loaded last
    int last_talked = NO_OBJECT;
    int last_item = 0;
    int party_species = 0; ///< that was named last
    int emote = UNSET;
    int delay = 0;
    std::optional<int> gift_slot; ///< where the last gift went; UNSET: into a box
    std::optional<TowerRules::Opponent> tower_opponent;
    int tower_line = UNSET; ///< of the opponent's words, which go together
    ModChange mod_change;   ///< of the command that runs
    Step after_encounter_music;
    BattleSetup battle;             ///< to be fought
    BattleSetup last_battle;        ///< that is over
    std::optional<int> battle_type; ///< for the next setup
    std::optional<PhoneCall> phone;
    std::array<int, Gen2WorldScript::CMDQUEUE_CAPACITY> command_queues{};

    /// The person who was talked to turns to the player.
    void face_player();

    /// The party; null fails the run, since whoever asks cannot go on without it.
    const PartySummary* party(Record details = {});

    TextContext text_context() const;
    DecodedText text_at(BankedAddress place) const; ///< as the script says it
    void set_text_buffer(int buffer, std::string text, std::string kind, Record details = {});

    /// A text of the cartridge's special routines with names filled in; a missing one fails the
    /// run.
    std::string special_text(std::string_view run, std::string_view name, int special = 0);
    std::string filled_special_text(std::string_view run, std::string_view name) const;
    void set_text_ram(std::string_view name, std::string text);

    // For Gen2WorldScriptRunner.

    void notice(const ScriptRequest& moment);
    ScriptResult advance(bool acknowledge, int choice);
    ScriptResult cancel_input();
    ScriptResult complete_wait();
    ScriptResult complete_request(const RuntimeAnswer& answer);
    const Pending* pending() const { return waiting_ ? &waiting_->what : nullptr; }
    bool is_finished() const { return state_ != State::RUNNING; }

private:
    enum class State { RUNNING, COMPLETE, FAILED, RECOVERED };

    struct Waiting {
        Pending what;
        Step then;
        Picked picked;
        Answered answered;
        Cancel cancel = Cancel::SKIPS;
    };

    /// What the run has begun on the map. It ends with the run, unless that ends well.
    struct Begun {
        bool following = false, without_wild = false, hides_player = false;
    };

    bool push(ScriptFrame frame);
    void execute_next();
    Result commit();
    void keep_what_the_save_has();
    void take_back();
    void tell_changes();
    void answer_input(int row);
    Waiting take_waiting();
    ScriptResult go_on();
    ScriptResult result();
    ScriptResult refusal(std::string reason) const;
    void keep_standing(const Pending& shown);

    State state_ = State::RUNNING;
    int commands_ = 0; ///< since the player last pressed a button for it
    std::optional<Waiting> waiting_;
    std::vector<ScriptEvent> events_;
    std::vector<ScriptEvent::What> undo_;
    Begun begun_;
    const bool met_wild_; ///< wild creatures were about when it began
    std::string reason_;
    Record details_;
    BattleRecovery recovery_;
    bool phone_announced_ = false;

    /// Somebody has already put something that the script gave into the save. What belongs to it
    /// is then kept even if the run fails later, or ends with a lost battle.
    bool save_changed_ = false;

    /// What was staged, and could be undone, before a gift that is handed over just now. If the run
    /// fails before it stops again, the gift goes back, with all that followed it.
    struct BeforeGift {
        ChangeSet staged;
        std::ptrdiff_t undo = 0;
    };
    std::optional<BeforeGift> before_gift_;

    Random* random_;
    Random own_random_;
};

} // namespace tavrel
