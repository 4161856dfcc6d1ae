/*
 * Shows fades, machines and money windows, plays sounds and asks the player for the day. Most
 * routines emit an event that describes what is to be seen, and those with a known length also
 * make the script wait for as many frames. The day question is a loop of callbacks between ask_day
 * and confirm_day that ends when the player agrees. Roaming creatures are written straight to the
 * world state rather than staged.
 */
#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/records/menu_box.h"
#include "game/data/world/encounter_data.h"
#include "game/world/rules/world_clock.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/decorations.h"
#include "game/world/script/deeds/presentations.h"
#include "game/world/state/roamers.h"
#include "game/world/state/world_state.h"

/// What the player sees and hears, and the questions about the clock.
namespace tavrel {

namespace {

using Run = ScriptRun;
using events::MoneyWindow;
using events::Show;
using pending::Wait;
using requests::Sound;

void fade(Run& run, int special) {
    // The result is used without a null test, so only specials that script_fade knows may be tied
    // to this routine.
    const FadeRoutine& fade = *script_fade(special);
    run.emit(events::Presentation{.special = special,
                                  .kind = Show::PALETTE_FADE,
                                  .orders = {fade.orders.begin(), fade.orders.end()},
                                  .step_frames = fade.step_frames,
                                  .white_fill = fade.white_fill});
    // The wait has to match the length of the fade: 4 orders of 8 frames each hold the script for
    // 32 frames.
    run.wait_frames(static_cast<int>(fade.orders.size()) * fade.step_frames,
                    Wait::Scene::PALETTE_FADE);
}

// Emits the bare number and does not wait, so the script goes on at once.
void only_tell(Run& run, int special) {
    run.emit(events::Presentation{.special = special});
}

void heal_machine(Run& run, int special) {
    // A machine type outside the known range is moved to the nearest end, so -1 becomes 0. Without
    // a party summary the count of balls is 0.
    const int machine = std::clamp(run.value, 0, HEAL_MACHINE_HALL_OF_FAME),
              balls = run.request->party ? run.request->party->count() : 0;
    run.emit(events::Presentation{.special = special,
                                  .kind = Show::HEAL_MACHINE,
                                  .machine_type = machine,
                                  .balls = balls,
                                  .sounds = heal_machine_sounds(machine, balls)});
    // The wait grows with the party: three balls take three times the ball frames, plus one flash
    // at the end. Without balls the event is still sent, but there is nothing to wait for.
    if (balls > 0) {
        run.wait({.frames = HEAL_MACHINE_BALL_FRAMES * balls + HEAL_MACHINE_FLASH_FRAMES,
                  .scene = Wait::Scene::HEAL_MACHINE,
                  .machine_type = machine});
    }
}

void shrine(Run& run, int special) {
    // The type is set on the run and on its battle alike, before the event. Changing one alone
    // would let the two disagree.
    run.battle_type = BattleType::THYRWEN;
    run.battle.set_type(BattleType::THYRWEN);
    run.emit(events::Presentation{.special = special, .kind = Show::THYRWEN_SHRINE});
    run.wait_frames(THYRWEN_FRAMES, Wait::Scene::THYRWEN_SHRINE);
}

// Money and coins are both read for each kind of window, so the event carries the full amounts
// even where the kind names only one.
void open_money_window(Run& run, MoneyWindow kind) {
    run.emit(events::MoneyWindowOpened{kind, run.money(WorldValues::YOUR_MONEY), run.coins()});
}

void release_roamers(Run& run, int special) {
    std::vector<Roamer> released;
    for (const RoamingMon& row : run.data.encounters().roaming_mons()) {
        released.push_back({.species = row.mon.species, .level = row.mon.level, .map = row.map});
    }
    init_roaming_mons(run.state, released);
    // The count is read from the world state after the setup, not from the list handed in.
    run.emit(events::RoamingMonsInitialized{
        special, static_cast<int>(run.state.values().roaming_mons.size())});
}

// The clock.

constexpr std::string_view DAYS[] = {" SUNDAY",  " MONDAY", " TUESDAY", "WEDNESDAY",
                                     "THURSDAY", " FRIDAY", "SATURDAY"};

// Declared ahead because confirm_day goes back to it when the player says no, while ask_day leads
// on to confirm_day.
void ask_day(Run& run, int special);

void confirm_day(Run& run, int special, int day) {
    // day indexes DAYS directly and must lie between 0 and 6; ask_day makes sure of that with its
    // remainder.
    run.show({.text = std::string(DAYS[day]) + ", is it?", .prompt = false}, [=](Run& asked) {
        asked.ask(
            {.command = "set_day_of_week_confirmation", .text = asked.standing_text},
            [=](Run& r, int row) {
                // Any row but the first starts the question over. The day is stored only on a yes,
                // so earlier picks leave no trace.
                if (row != 0) {
                    return ask_day(r, special);
                }
                r.day_of_week = day;
                r.value = 1;
            },
            Run::Cancel::COUNTS);
    });
}

/// The clock cannot go on without a day, so nobody turns away from this question.
void ask_day(Run& run, int special) {
    run.offer(
        {.command = "set_day_of_week",
         .kind = pending::Menu::Kind::SPINNER,
         .options = {std::begin(DAYS), std::end(DAYS)},
         .header = {.flags = Gen2MenuBox::STATICMENU_WRAP | Gen2MenuBox::STATICMENU_DISABLE_B},
         .text = "What day is it?",
         .printed = false},
        [special](Run& r, int row) {
            // The remainder brings every row back to a day: 7 becomes 0, Sunday, and 8 becomes
            // Monday.
            confirm_day(r, special, row % static_cast<int>(std::size(DAYS)));
        },
        Run::Cancel::REFUSED);
}

void set_summer_time(Run& run, bool enabled) {
    const ScriptClock clock = run.request->clock.value_or(ScriptClock{});
    run.dst_enabled = enabled;
    run.say(
        Gen2WorldClock::reading(std::clamp(clock.hour, 0, 23), std::clamp(clock.minute, 0, 59)) +
        (enabled ? " DST" : "") + ",\nis that OK?");
}

// Several numbers share a routine and differ only in the special it receives: fade looks up its
// colours by it, and only_tell passes it on as the whole message.
constexpr SpecialRow SHOW_SPECIALS[] = {
    {37, ask_day},
    {46, fade},
    {47, fade},
    {48, fade},
    {49, fade},
    {50, fade},
    {51, only_tell},
    {52, only_tell},
    {53, only_tell},
    {55, only_tell},
    {56, only_tell},
    {59, [](Run& run, int special) { run.play({.kind = Sound::SOUND_WAIT}, {}, special); }},
    {60, [](Run& run, int special) { run.play({.kind = Sound::MAP_MUSIC}, {}, special); }},
    {61, [](Run& run,
            int special) { run.play({.kind = Sound::MAP_MUSIC, .restart = true}, {}, special); }},
    {62, heal_machine},
    {73, show_decoration_blocks},
    {74, show_decoration_objects},
    {79, [](Run& run, int) { open_money_window(run, MoneyWindow::COIN_CASE); }},
    {80, [](Run& run, int) { open_money_window(run, MoneyWindow::MONEY_AND_COINS); }},
    {81, [](Run& run, int) { open_money_window(run, MoneyWindow::MONEY_TOP_RIGHT); }},
    {94, only_tell},
    {95,
     [](Run& run, int special) {
         // This cry takes its species from run.value, while number 100 takes the one in
         // party_species, which a pick from the party sets.
         run.play({.kind = Sound::CRY, .species = run.value, .slow = true}, {}, special);
     }},
    {100,
     [](Run& run, int special) {
         run.play({.kind = Sound::CRY, .species = run.party_species}, {}, special);
     }},
    {101,
     [](Run& run, int special) {
         run.emit(events::Presentation{.special = special, .kind = Show::PROF_HOLLICKS_PC});
     }},
    {105, release_roamers},
    {106,
     [](Run& run, int special) {
         constexpr int SILENCE = 0, QUICKLY = 2;
         // The event is sent before the sound request that fades to music 0.
         run.emit(events::MusicFadeout{special});
         run.play({.kind = Sound::MUSIC_FADEOUT, .music = SILENCE, .fade_time = QUICKLY}, {},
                  special);
     }},
    {143, shrine},
    {152, only_tell},
    {157, only_tell},
    {158, only_tell},
    {164, only_tell},
    {166, [](Run& run, int) { set_summer_time(run, true); }},
    {167, [](Run& run, int) { set_summer_time(run, false); }},
};

} // namespace

std::span<const SpecialRow> script_table::show_specials() {
    return SHOW_SPECIALS;
}

} // namespace tavrel
