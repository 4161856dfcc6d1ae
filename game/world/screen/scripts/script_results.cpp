/*
 * Brings the results of scripts to the screen, in the order in which they happened. Mods may
 * change a result first; then its events act on the stage, and its status decides whether the next
 * one is looked at. What has to wait for the whole batch is gathered in a `Settling`, and `settle`
 * works it off at the end. Answering a request can lead back into `show_script_results` with newer
 * results; the outer call then stops, because the inner one has already settled the screen.
 */
#include "game/world/screen/scripts/script_results.h"

#include <algorithm>
#include <string>
#include <utility>

#include "game/core/fields.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_events.h"
#include "game/data/game_data.h"
#include "game/data/overlay/text_overlay.h"
#include "game/data/world/map_data.h"
#include "game/growth/happiness.h"
#include "game/render/world/effects/flight_effects.h"
#include "game/save/save_data.h"
#include "game/world/hosts/capture.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/people/trainer_sight.h"
#include "game/world/rules/index_rating.h"
#include "game/world/screen/battles/defeat.h"
#include "game/world/screen/map/field_tail.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/input_tape.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/used_field_moves.h"
#include "game/world/screen/scripts/endings.h"
#include "game/world/screen/scripts/gen1_shows.h"
#include "game/world/screen/scripts/script_habits.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/screen/scripts/script_text.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/screen/world_time.h"
#include "game/world/script/deeds/presentations.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

// The number of frames is kept in two places; the build stops if they come to differ.
static_assert(THYRWEN_FRAMES == effects::Thyrwen::FRAMES);

/// What the results ask of the screen once all have been looked at.
struct Settling {
    // Set by a Blackout event or by a script that ends as RECOVERED; both lead to the same
    // whiteout.
    bool blacked_out = false;
    bool text_shown = false;
    bool index_rated = false; ///< by the professor, before the script's next text
    std::optional<events::FieldMoveConfirmed> field_move; ///< the player wants to use it now
};

/// What becomes of the results that follow.
enum class Next {
    GO_ON,
    SETTLE, ///< they are left alone
    STOP    ///< newer ones were shown already, and have settled the screen
};

/// Carries out what an event asks of the screen. The overworld has done the rest.
class EventsOnScreen {
public:
    // Built anew for each event, but all of them write to the one `Settling` of the batch.
    EventsOnScreen(WorldStage& stage, Settling& settling) : stage_(stage), settling_(settling) {}

    // Takes the events that ask nothing of the screen; an overload for the exact type wins over
    // it.
    void operator()(const auto&) const {}

    // The map
    void operator()(const events::BattleMapReload&) const { show_new_map(); }
    void operator()(const events::Warped&) const { show_new_map(); }
    // The same map again, so its music is not started anew, unlike after a warp.
    void operator()(const events::MapReloaded&) const { show_map(); }
    void operator()(const events::WorldClockChanged&) const { take_the_worlds_day(stage_); }
    // Only noted: the whiteout starts in `settle`, after the other results have been looked at.
    void operator()(const events::Blackout&) const { settling_.blacked_out = true; }
    void operator()(const events::FieldMoveConfirmed& confirmed) const {
        settling_.field_move = confirmed;
    }
    void operator()(const events::HallOfFame&) const {
        end_story(Gen2WorldSnapshot::SPAWN_AFTER_SCALORN);
    }
    void operator()(const events::Credits&) const {
        end_story(Gen2WorldSnapshot::SPAWN_AFTER_TARSEL);
    }
    void operator()(const events::AutoInput& input) const {
        play_scripted_input(stage_, stage_.data.maps().world_script_at(input.bank, input.address));
    }
    // Holds for the next new map, which uses it up; `settle` drops it if no script is left that
    // could still warp.
    void operator()(const events::MapMusicRestartDisabled&) const { stage_.music_goes_on = true; }
    void operator()(const events::TextClosed&) const {
        // This can only hide the box, never bring a hidden one back.
        stage_.text_box.visible &= stage_.message.shown; // the professor may still speak
        close_money_and_caller(stage_);
    }
    void operator()(const events::MoneyWindowOpened& asked) const { show_money(stage_, asked); }
    void operator()(const events::MirelkPicture& picture) const {
        show_creature(stage_, picture.mirelk, picture.special);
    }
    void operator()(const events::MirelkPictureClosed&) const { stage_.windows.creature.reset(); }
    void operator()(const events::ScreenShake& shake) const {
        stage_.effects.start_screen_shake(shake.strength);
        stage_.redraw = true;
    }
    void operator()(const events::Presentation& show) const {
        switch (show.kind) {
            case events::Show::PALETTE_FADE:
                start_script_fade(stage_, show.orders, show.white_fill, show.step_frames);
                break;
            case events::Show::HEAL_MACHINE:
                stage_.effects.start_heal_machine(stage_.data, show.machine_type, show.balls);
                start_sounds(stage_, show.sounds);
                break;
            case events::Show::THYRWEN_SHRINE:
                stage_.effects.start_thyrwen_shrine();
                break;
            case events::Show::PROF_HOLLICKS_PC:
                // The rating waits until the batch is through, as a text that comes later in it
                // would take its place in the box.
                settling_.index_rated = true;
                break;
            case events::Show::COMPANION_PICTURE:
                show_companion_picture(stage_, show.index);
                break;
            case events::Show::SONG:
                sing(stage_, show.object);
                break;
            case events::Show::BOULDER_DUST:
                show_gen1_dust(stage_, show.facing);
                start_sounds(stage_, show.sounds);
                break;
            case events::Show::CUT:
                stage_.effects.start_gen1_cut(show.facing, show.grass);
                start_sounds(stage_, show.sounds);
                break;
            case events::Show::ELEVATOR_SHAKE:
                stage_.effects.start_gen1_elevator_shake();
                break;
            case events::Show::SHIP_LEAVES:
                stage_.effects.start_gen1_ss_caledra();
                start_sounds(stage_, show.sounds);
                break;
            case events::Show::NOTHING:
                start_sounds(stage_, show.sounds);
                break;
        }
    }

    // The party: what the script asks about next, it finds as it is now.
    void operator()(const events::ContestMonsDroppedOff&) const {
        if (Gen2SaveData* save = stage_.save()) {
            Capture::contest_drop_off_mons(*save);
            refresh_party(stage_);
        }
    }
    void operator()(const events::ContestMonsReturned&) const {
        if (Gen2SaveData* save = stage_.save()) {
            Capture::contest_return_mons(*save, stage_.data);
            refresh_party(stage_);
            keep_party_with_script(stage_, "return from the contest");
        }
    }
    void operator()(const events::PartyMailGiven& given) const {
        if (Gen2SaveMon* mon = member(given.slot)) {
            mon->item = given.item;
            // The mail bears the trainer and id of the creature that holds it. A species of 0 in
            // the event means the creature's own.
            mon->mail = Gen2SaveMail::from_script(
                given.message, mon->original_trainer, mon->ot_id,
                given.species > 0 ? given.species : int{mon->species}, given.item);
            refresh_party(stage_);
        }
    }
    void operator()(const events::PartyMemberRemoved& removed) const {
        // A mod may have rewritten who leaves; the last companion stays.
        if (member(removed.slot) && stage_.save()->party.size() > 1) {
            // `member` has checked the slot, so the iterator is valid. In a party of two, slot 1
            // can leave; after that no slot can.
            auto& party = stage_.save()->party;
            party.erase(party.begin() + removed.slot);
            refresh_party(stage_);
        }
    }
    void operator()(const events::PartyHappinessChanged& changed) const {
        if (Gen2SaveMon* mon = member(changed.slot)) {
            mon->happiness = change_happiness(stage_.data, mon->happiness,
                                              static_cast<HappinessChange>(changed.happiness_kind));
            refresh_party(stage_);
        }
    }

private:
    // Windows and palettes of the old view go first, so that the map is drawn without them.
    void show_map() const {
        clear_map_windows(stage_);
        load_map_palettes(stage_);
        show_current_map(stage_);
    }

    void show_new_map() const {
        show_map();
        // Reads the flag and clears it in one step. If a script holds the music and warps twice,
        // the first map keeps the old music and the second plays its own.
        if (!std::exchange(stage_.music_goes_on, false)) {
            play_map_music(stage_);
        }
    }

    // Only remembers that the story ends and where the champion appears next. `settle` finishes it
    // once no script is busy, so the script can still say its last words.
    void end_story(int next_spawn) const {
        stage_.world.spawn_after_champion = next_spawn;
        stage_.story_ends = true;
    }

    // Null without a save or for a slot outside the party: with three members, 0 to 2 are found,
    // -1 and 3 are not. The pointer goes into the party's storage, so it must not be kept while
    // members are added or removed.
    Gen2SaveMon* member(int slot) const {
        Gen2SaveData* save = stage_.save();
        return save && slot >= 0 && slot < static_cast<int>(save->party.size())
                   ? &save->party[static_cast<std::size_t>(slot)]
                   : nullptr;
    }

    WorldStage& stage_;
    Settling& settling_;
};

// A text or a button lets the following results be looked at too. A question or an unanswered
// request ends the batch, as the script stands still until the player has dealt with it.
Next show_pending(WorldStage& stage, const Pending& pending, Settling& settling) {
    if (const auto* text = std::get_if<pending::Text>(&pending)) {
        show_script_text(stage, *text);
        settling.text_shown = true;
    } else if (std::get_if<pending::Button>(&pending)) {
        stage.script_text.awaits_press = true;
        if (ScriptHabits::of(stage.data).presses_are_asked_for) {
            stage.text_box.set_blink_cursor(true);
        }
    } else if (std::get_if<pending::Choice>(&pending) || std::get_if<pending::Menu>(&pending)) {
        ask_question(stage);
        return Next::SETTLE;
    } else if (std::get_if<RuntimeRequest>(&pending)) {
        // True means that the script has gone on and its newer results are on the screen. Settling
        // with the older ones would then work on a state that is past.
        return answer_request(stage) ? Next::STOP : Next::SETTLE;
    }
    return Next::GO_ON;
}

Next show_result(WorldStage& stage, const ScriptResult& result, Settling& settling) {
    using Status = ScriptResult::Status;
    if (result.clock) {
        take_the_worlds_day(stage); // at once: what comes next may take its time
    }
    switch (result.status) {
        case Status::WAITING:
            // A result that waits without saying for what is passed over.
            return result.pending ? show_pending(stage, *result.pending, settling) : Next::GO_ON;
        case Status::RECOVERED:
            settling.blacked_out = true;
            break;
        case Status::FAILED:
            // A failed script does not hold up the results behind it.
            stage.note("Script stopped: " + result.reason);
            if (result.source && result.source->distance > 0) { // a trainer has seen the player
                look_away(stage.world, result.source->object_index, result.reason);
            }
            break;
        case Status::COMPLETE:
            break;
    }
    return Next::GO_ON;
}

/// Page by page. With the last comes a jingle, until whose end it stands: who reads on before need
/// not press again.
void show_rating(WorldStage& stage, IndexRating rating) {
    // The first page is taken out of this call's own copy. Of three pages, this call shows one and
    // hands two to the next, which runs when the page has been read.
    const std::string page = std::move(rating.pages.front());
    rating.pages.erase(rating.pages.begin());
    show_map_text(stage, {.text = page, .arrow = false});
    // Also the sign by which `begin_rating` knows that a rating is under way.
    stage.message.keeps_box = true;
    if (!rating.pages.empty()) {
        stage.message.after = [&stage, rating = std::move(rating)] { show_rating(stage, rating); };
        return;
    }
    if (rating.sfx >= 0) { // not earlier: the press for its last line would end it
        stage.message.at_end = [&stage, jingle = rating.sfx] { play_effect(stage, jingle, true); };
    }
    // After the last page the message and its box are held up until the sound effect has ended.
    // Then the box stays only if the script still asks something, and the script's own text
    // returns.
    stage.message.after = [&stage] {
        stage.message.shown = stage.text_box.visible = true;
        add_to_tail(stage, TailStep::Wait::EFFECT, [&stage] {
            stage.message.shown = false;
            stage.text_box.visible = script_asks(stage);
            show_script_text_again(stage);
        });
    };
}

void begin_rating(WorldStage& stage) {
    // Starting again would throw the reader back to the first page.
    if (stage.message.shown && stage.message.keeps_box) {
        return; // he speaks already
    }
    IndexRating rating = rate_index(stage.data, *stage.world.state, true);
    if (rating.pages.empty()) {
        // With nothing to say, the script's text must not be left waiting for the rating.
        show_script_text_again(stage);
    } else {
        // Messages still in line are dropped, so that none comes between the pages.
        stage.message.next.clear();
        show_rating(stage, std::move(rating));
    }
}

/// Nothing of a script outlasts the last one in line, wherever it has ended or failed.
void clear_away(WorldStage& stage) {
    // Where texts do not stay, there is nothing to clear here. A busy script or a step left in the
    // tail may still need what is shown.
    if (!ScriptHabits::of(stage.data).texts_stay || script_busy(stage.world) ||
        !stage.tail.empty()) {
        return;
    }
    stage.text_box.visible &= stage.message.shown;
    stage.windows.creature.reset();
    stage.windows.wall.reset();
    // A call that is ringing keeps its window, though no script is busy.
    if (!phone_ring_active(stage.world)) {
        close_money_and_caller(stage);
    }
    // Colors a script has changed are put back, except while a fade still leads back by itself or
    // a warp is about to be checked.
    if (!stage.script_fade.leads_back() && !stage.world.scripts.warp_check_armed) {
        load_map_palettes(stage);
    }
}

// The order matters: the screen is cleared before the rating puts up its text, and a whiteout
// comes before all that belongs to a normal end. From the second check for a busy script on,
// everything is for the end of the last script.
void settle(WorldStage& stage, const Settling& settling) {
    stage.redraw = true;
    clear_away(stage);
    if (settling.index_rated) {
        begin_rating(stage);
    }
    // If the script has gone on from its printed text, the rest of this older batch is left alone.
    if (settling.text_shown && go_on_after_printed_text(stage)) {
        return;
    }
    if (settling.blacked_out) {
        start_whiteout(stage);
        return;
    }
    refresh_party(stage);
    if (settling.field_move) {
        use_confirmed_move(stage, settling.field_move->move, settling.field_move->slot);
    }
    // Asked only after the field move, since using it may have set a script going.
    if (script_busy(stage.world)) {
        return;
    }
    stage.music_goes_on = false;
    // A contest that is over sends the player away before the story can be finished.
    if (run_ended_in_contest(stage)) {
        start_whiteout(stage);
        return;
    }
    if (stage.story_ends) {
        finish_story(stage);
    } else if (ScriptHabits::of(stage.data).champions_go_on) {
        // Whom the script does not send home after his victory goes on from where he saves.
        stage.world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_NONE;
    }
}

/// Another text in the place of one that is to be read.
void take_text(ScriptResult& result, const Record& told, const Record& changed) {
    const std::string text = text_of(changed, "text");
    // An empty text, one above the limit or one the mod has not changed leaves the script's own in
    // place.
    const bool readable = !text.empty() && text.size() <= Gen2TextOverlay::MAX_TEXT;
    if (result.pending && readable && text != text_of(told, "text")) {
        std::visit(
            [&](auto& waiting) {
                // Only what has a `text` to replace is changed; other kinds of waiting are passed
                // over.
                if constexpr (requires { waiting.text = text; }) {
                    waiting.text = text;
                }
            },
            *result.pending);
    }
}

/// Mods hear of every result, and may change its events, its text and its clock. What they leave
/// out stays.
ScriptResult told_to_mods(WorldStage& stage, ScriptResult result) {
    ModEvents& mods = stage.services.mods.events();
    // Spares the way through records and back if no mod listens.
    if (!mods.is_heard(ModEvents::Channel::WORLD)) {
        return result;
    }
    const Record told = result.to_record();
    const Record changed = mods.publish(ModEvents::Channel::WORLD, told);
    // Events are rebuilt only if a mod has changed them. Records that are no known event fall out:
    // of three with one unknown, two remain. An empty list removes them all.
    if (has(changed, "events") && value_of(changed, "events") != value_of(told, "events")) {
        result.events.clear();
        for (const Value& event : list_of(changed, "events")) {
            if (auto known = ScriptEvent::from_record(as_record(event))) {
                result.events.push_back(*std::move(known));
            }
        }
    }
    take_text(result, record_of(told, "event"), record_of(changed, "event"));
    // A mod can change a clock that is there, but not add one to a result without it.
    if (result.clock && has(changed, "clock")) {
        result.clock = fields_from_record<ScriptClock>(record_of(changed, "clock"));
    }
    return result;
}

/// A text that a mod had shown has been read.
void end_mod_text(WorldStage& stage, const ScriptResult& result) {
    // Passes on two things: whether the script ended well, and whether its value was 1. A failure
    // brings its reason and always counts as not 1.
    stage.services.mods.of<WorldMods>().text_ended(
        result.ok() ? Result() : Result::failure(result.reason),
        result.ok() && result.script_value == 1);
}

} // namespace

void show_script_results(WorldStage& stage, const ScriptResults& results) {
    // A warp shows its new map through its own event below; following the map here as well would
    // do it before that event's turn.
    if (!tells_of<events::Warped>(results)) {
        follow_the_map(stage);
    }
    Settling settling;
    for (const ScriptResult& untold : results) {
        const ScriptResult result = told_to_mods(stage, untold);
        // A text that still waits has not been read, so the mod hears of its end only with a later
        // result.
        if (result.status != ScriptResult::Status::WAITING && result.source &&
            result.source->kind == ScriptKind::MOD_TEXT) {
            end_mod_text(stage, result);
        }
        for (const ScriptEvent& event : result.events) {
            // Ends the whole batch: later events and results, and what `settling` has gathered, no
            // longer count once the game restarts.
            if (event.as<events::SoftReset>()) {
                save_and_restart(stage);
                clear_away(stage); // if the disk is full, the player goes on
                return;
            }
            event.what.visit(EventsOnScreen(stage, settling));
        }
        // Comes after the events, so that a text or question stands on the map they have left
        // behind.
        const Next next = show_result(stage, result, settling);
        if (next == Next::STOP) {
            if (settling.index_rated) { // the professor speaks over whatever they show
                begin_rating(stage);
            }
            return;
        }
        if (next == Next::SETTLE) {
            // The results left over are dropped, but what was gathered so far is still settled.
            break;
        }
    }
    settle(stage, settling);
}

} // namespace tavrel
