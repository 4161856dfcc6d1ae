/*
 * Opens the screens that scripts wait for, such as healing, storage, the day care, coin games,
 * naming and the move tutor. Most rows build a request from the run and hand it to ask_game. Where
 * the answer matters, a callback checks it first and then stores it in run.value, the staged state
 * or the rival's name. Work that a screen must already find done is kept by keep_changes before
 * the request is made.
 */
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/world/rules/pack/nutrelles.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/script/command_table.h"
#include "game/world/script/script_run.h"
#include "game/world/state/world_state.h"

/// Routines that open a screen and wait for it.
namespace tavrel {

namespace {

using Run = ScriptRun;
using requests::DayCare;
using requests::Pc;

// Serves requests that need no details: a default-made one is sent, and no callback looks at the
// answer.
template <typename Request>
void open(Run& run, int special) {
    run.ask_game(Request{}, special);
}

void day_care(Run& run, int special, DayCare::Role role) {
    run.ask_game(DayCare{role}, special,
                 [role](Run& r, const RuntimeRequest& request, const RuntimeAnswer& answer) {
                     if (role == DayCare::Role::OUTSIDE) { // the others tell the script nothing
                         // An answer without a script value leaves run.value as it was.
                         r.value = answer.script_value.value_or(r.value);
                     }
                     r.tell_completed(request, answer);
                 });
}

/// Nobody plays without coins and a case for them.
bool may_play(Run& run) {
    // An empty line means that the player may play. Otherwise the line is said here, so a caller
    // only has to skip its request.
    const std::string_view refusal = Gen2WorldPack::coin_game_refusal_line(
        run.coins(), run.item_quantity(Gen2WorldPack::ITEM_COIN_CASE));
    if (!refusal.empty()) {
        run.say(std::string(refusal));
    }
    return refusal.empty();
}

void take_coins(Run& run, const RuntimeRequest& request, const RuntimeAnswer& answer) {
    // An answer that names no coins leaves the count unchanged.
    const int coins = answer.coins.value_or(run.coins());
    // Both 0 and MAX_COINS are accepted. The test comes before staging, so a bad count fails the
    // script without touching the coins.
    if (coins < 0 || coins > MAX_COINS) {
        return run.fail("invalid_coins", {{"coins", coins}});
    }
    run.staged.coins = coins;
    run.tell_completed(request, answer);
}

void teach_move(Run& run, int special) {
    constexpr int MACHINES = 57, MOVES = 3; // the tutor's moves follow those of the machines
    // Values 1 and 2 pick places 58 and 59 in the list; any other value falls to the third move,
    // at place 60.
    const int place = run.value == 1 || run.value == 2 ? run.value : MOVES;
    const int move = run.data.moves().tmhm_move(MACHINES + place);
    if (move <= 0) {
        return run.fail("unknown_move_tutor_move", {{"special", special}, {"value", run.value}});
    }
    // The request carries the script's own value besides the move, not the place worked out above.
    run.ask_game(requests::MoveTutor{run.value, move}, special);
}

void name_rival(Run& run, int special) {
    const std::string usual = run.data.words().nameless_rival;
    // The usual name is copied into the callback, where it serves if the player enters nothing.
    run.ask_game(requests::RivalName{usual}, special,
                 [usual](Run& r, const RuntimeRequest&, const RuntimeAnswer& answer) {
                     const std::string name = answer.name.value_or("");
                     // An empty name and one of blanks alone both give the usual name. A name with
                     // some other character is kept as typed, outer blanks included.
                     r.rival_name = name.find_first_not_of(' ') == std::string::npos ? usual : name;
                     r.value = 1;
                     // The event is sent after rival_name is set, so it carries the final name and
                     // never the blank entry.
                     r.emit(events::RivalNameChanged{r.rival_name});
                 });
}

void select_nutrelle(Run& run, int special) {
    if (!run.keep_changes()) { // the nuts are taken from the pack as it is then
        return;
    }
    run.ask_game(requests::NutrelleSelection{run.standing_text}, special,
                 [](Run& r, const RuntimeRequest& request, const RuntimeAnswer& answer) {
                     constexpr int MOST = 99;
                     // Item 0 means that nothing was picked. The quantity is then forced to 0,
                     // whatever the answer says, and both checks below are passed over.
                     const int item = answer.item.value_or(0),
                               quantity = item == 0 ? 0 : answer.quantity.value_or(0);
                     if (item != 0 && !is_nutrelle(item)) {
                         return r.fail("invalid_nutrelle", {{"item", item}});
                     }
                     if (item != 0 && (quantity < 1 || quantity > MOST)) {
                         return r.fail("invalid_nutrelle_quantity", {{"quantity", quantity}});
                     }
                     // Item and quantity are stored only after both checks, so a failed answer
                     // leaves neither behind. With 5 nuts of one kind the script sees the item and
                     // the staged quantity is 5.
                     r.value = item;
                     r.staged.pruvin_nutrelle_quantity = quantity;
                     r.tell_completed(request, answer);
                 });
}

void show_wall_word(Run& run, int special) {
    // run.value names the wall. An empty word means there is no such wall and fails the script;
    // otherwise the wall number goes along with the text.
    std::string word = run.data.household().glyvane_wall_word(run.value);
    if (word.empty()) {
        return run.fail("unknown_glyvane_wall", {{"special", special}, {"wall", run.value}});
    }
    run.show({.text = std::move(word), .glyvane_wall = run.value});
}

// The five day care rows differ only in the role they pass, and of those only 32 brings a value
// back to the script.
constexpr SpecialRow SERVICE_SPECIALS[] = {
    {4,
     [](Run& run, int special) {
         if (run.keep_changes()) { // the save has to know them
             run.ask_game(requests::QuickSave{}, special);
         }
     }},
    {27, open<requests::PartyHeal>},
    {28, [](Run& run, int special) { run.ask_game(Pc{Pc::Mode::MIRELK_CENTER}, special); }},
    {29, [](Run& run, int special) { run.ask_game(Pc{Pc::Mode::PLAYERS_HOUSE}, special); }},
    {30, [](Run& run, int special) { day_care(run, special, DayCare::Role::MAN); }},
    {31, [](Run& run, int special) { day_care(run, special, DayCare::Role::LADY); }},
    {32, [](Run& run, int special) { day_care(run, special, DayCare::Role::OUTSIDE); }},
    {33, open<requests::MoveDeleter>},
    {35,
     [](Run& run, int special) { run.ask_game(requests::MagnetTrain{run.value != 0}, special); }},
    {36, name_rival},
    {38, [](Run& run,
            int special) { run.ask_game(requests::TownMap{run.request->landmark}, special); }},
    {39,
     [](Run& run, int special) {
         // Sends the number of entries in glyvane_dex, not the entries.
         run.ask_game(requests::GlyvanePrinter{run.state.values().glyvane_dex.size()}, special);
     }},
    {41,
     [](Run& run, int special) { run.ask_game(requests::GlyvanePuzzle{run.value & 3}, special); }},
    {42,
     [](Run& run, int special) {
         if (may_play(run)) {
             // The current coins go out with the request, and take_coins checks and stages the
             // count that comes back. The card game below does the same.
             run.ask_game(requests::SlotMachine{run.coins(), run.value != 0}, special, take_coins);
         }
     }},
    {43,
     [](Run& run, int special) {
         if (may_play(run)) {
             run.ask_game(requests::CardFlip{run.coins()}, special, take_coins);
         }
     }},
    {69, [](Run& run, int special) { day_care(run, special, DayCare::Role::MON1); }},
    {70, [](Run& run, int special) { day_care(run, special, DayCare::Role::MON2); }},
    {86, select_nutrelle},
    {87, open<requests::NameRater>},
    {107, [](Run& run, int special) { run.ask_game(requests::Diploma{false}, special); }},
    {108, [](Run& run, int special) { run.ask_game(requests::Diploma{true}, special); }},
    {126,
     [](Run& run, int) {
         // The reset is announced first and the script is then given up, so this row leaves it no
         // answer.
         run.emit(events::SoftReset{});
         run.abandon();
     }},
    {131, teach_move},
    {135, show_wall_word},
};

} // namespace

std::span<const SpecialRow> script_table::service_specials() {
    return SERVICE_SPECIALS;
}

} // namespace tavrel
