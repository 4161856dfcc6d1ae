/*
 * Lets a mod's object play a battle in place of the usual battle screen, while the game keeps the
 * battle itself and settles what comes of it. The constructor asks the object to start; after that
 * each frame, button and drawing is handed on through ask, which counts the calls that bring no
 * answer. Once the object says it has finished, is gone or has failed too often, end notes the
 * enemies that were seen, has the game work out the result and closes the overlay.
 */
#include "game/mods/view/taken_battle.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/input/vell_button.h"
#include "game/mods/api/mod_apis.h"
#include "game/world/rules/creatures/caught_data.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/creature_records.h"

namespace tavrel {

namespace {

/// A single one may be a slip from which the mod recovers.
constexpr int TOO_MANY_FAILURES = 5;

List party_rows(const Party& party) {
    List rows;
    for (int i = 0; i < party.size(); ++i) {
        rows.push_back(
            Record{{"species", party[i].species}, {"level", party[i].level}, {"hp", party[i].hp}});
    }
    return rows;
}

} // namespace

const std::vector<std::string>& TakenBattle::operations() {
    static const std::vector<std::string> OPERATIONS{"start", "advance_frame", "handle_button",
                                                     "draw", "finished"};
    return OPERATIONS;
}

// Has to be taken while prepared still holds its battle, because the constructor moves the battle
// out of its own PreparedBattle.
Record TakenBattle::summary(const WorldStage& stage, const PreparedBattle& prepared) {
    const BattleWish& wish = prepared.wish;
    const MapId map = stage.world.map->id();
    return {{"battle_kind", wish.against_trainer() ? "trainer" : "wild"},
            {"battle_type", wish.battle_type},
            {"trainer_class", wish.trainer_class},
            {"trainer_index", wish.trainer_index},
            {"player_party", party_rows(prepared.battle->party(Side::PLAYER))},
            {"enemy_party", party_rows(prepared.battle->party(Side::ENEMY))},
            {"generation", stage.data.generation()},
            {"map_group", map.group},
            {"map_number", map.number}};
}

TakenBattle::TakenBattle(const std::shared_ptr<WorldStage>& stage, ModObject taker,
                         PreparedBattle prepared, const Record& summary)
    : HandheldScreen(stage->services.options),
      stage_(*stage),
      taker_(std::move(taker)),
      wish_(std::move(prepared.wish)),
      battle_(std::move(prepared.battle)) {
    canvas_->data = stage->game.data;
    canvas_->stage = stage;
    const Party& party = battle_->party(Side::PLAYER);
    // The levels are noted before the mod is asked to start, so nothing it does to the battle can
    // alter them.
    for (int i = 0; i < party.size(); ++i) {
        levels_.push_back(party[i].level);
    }
    if (!taker_.try_ask("start", {ModHandle{&MOD_BATTLE_API, battle_}, summary})) {
        failures_ = TOO_MANY_FAILURES; // what has not begun does not end
    }
}

Value TakenBattle::ask(const std::string& operation, const ModArguments& arguments) {
    std::optional<Value> answer = taker_.try_ask(operation, arguments);
    // Adds one for a missing answer; an answer that is null counts as given. The count is not
    // reset by a success, so slips add up over the whole battle: if both calls of a frame fail, it
    // goes 2, 4, 6 and the third such frame ends the battle.
    failures_ += !answer;
    return std::move(answer).value_or(nullptr);
}

void TakenBattle::advance_frame() {
    // end only closes the overlay, and this object lives on until the frame is over. Without this
    // test a further call could settle the battle twice.
    if (ended_) {
        return;
    }
    ask("advance_frame");
    const Value answer = ask("finished");
    // A mod that has gone, or that cannot go on, must not keep the player in here.
    if (!answer.is_null() || !taker_ || failures_ >= TOO_MANY_FAILURES) {
        end(as_record(answer));
    }
}

bool TakenBattle::handle_button(Button button) {
    ask("handle_button", {lower_case(VellButton::label(button))});
    // The button counts as handled whatever the mod answers, so it goes no further than this
    // screen.
    return true;
}

void TakenBattle::show(ScreenHost& host) {
    // Each drawing begins on a fresh white picture, which is what shows if the mod draws nothing.
    // It is moved out of the canvas afterwards and leaves an empty one there.
    canvas_->picture = Picture(ScreenHost::WIDTH, ScreenHost::HEIGHT, {255, 255, 255, 255});
    ask("draw", {ModHandle{&MOD_CANVAS_API, canvas_}});
    host.display({share(std::exchange(canvas_->picture, {}))});
}

void TakenBattle::end(const Record& answer) {
    ended_ = true;
    const Party& enemies = battle_->party(Side::ENEMY);
    // The first enemy counts as seen even if the mod names nobody. With three enemies and seen =
    // {2, 7} the list is 0, 2, 7: the first and the third are noted and 7 is passed over, as is
    // the fallback of -1.
    std::vector<int> seen{0};
    for (const Value& index : list_of(answer, "seen")) {
        seen.push_back(as_small_int(index, -1));
    }
    for (const int index : seen) {
        if (index >= 0 && index < enemies.size()) {
            const BattleMon& enemy = enemies[index]; // may look like somebody else by now
            const int species = enemy.persistent_species();
            set_species_seen(*stage_.world.state, species);
            note_first_glyvane_seen(*stage_.world.state,
                                    glyvane_form(species, enemy.persistent_dvs()));
        }
    }
    const std::string outcome = text_of(answer, "outcome");
    FoughtBattle fought;
    // The report is made from battle_ before the overlay is closed, and end_battle gets it after
    // that. An outcome other than "won" or "lost" counts as having run.
    fought.report = end_taken_over_battle(host_of(stage_), *battle_, wish_,
                                          outcome == "won"    ? BattleOutcome::WON
                                          : outcome == "lost" ? BattleOutcome::LOST
                                                              : BattleOutcome::RAN,
                                          levels_);
    WorldStage& stage = stage_;
    stage.overlays.close(OverlaySlot::TAKEOVER); // it is destroyed when the frame has ended
    end_battle(stage, std::move(fought));
}

} // namespace tavrel
