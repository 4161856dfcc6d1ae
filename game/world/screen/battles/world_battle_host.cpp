/*
 * Answers the battle screen's questions out of the world and carries out there what the battle
 * brings about. During the fight the party's current state is the battle's own, so party_now()
 * turns it back into the save's form when menus or the save need it. Some calls leave results for
 * later ones: throw_ball() sets the place of a catch for ask_nickname() and finished(), and
 * earnings() must run before keep() commits them. At the end finished() gathers all of it into one
 * report, closes the screen and hands over to end_battle().
 */
#include "game/world/screen/battles/world_battle_host.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/items.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/save/brennock.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/capture.h"
#include "game/world/index/index_screen.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/party/stats_view.h"
#include "game/world/naming/nickname_prompt.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/rules/arrival_texts.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_pockets.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/battles/defeat.h"
#include "game/world/screen/battles/fight_habits.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/world_state.h"

namespace tavrel {

// The host is the first base and so exists before the screen that takes it by reference. The
// battle exists only once the screen is built, so battle_ is set in the body and is null until
// then: no host method that uses it may be called from the screen's constructor.
WorldBattle::WorldBattle(WorldStage& stage, BattleOrder order)
    : WorldBattleHost(stage),
      Gen2BattleScreen(stage.services, stage.data, std::move(order),
                       static_cast<WorldBattleHost&>(*this)) {
    battle_ = &battle();
}

bool WorldBattleHost::in_contest() const {
    return bug_contest_active(stage_.world);
}

std::vector<BattleHost::BagRow> WorldBattleHost::bag() {
    std::vector<BagRow> rows;
    // Contests and Safari battles have no bag; balls() offers their single kind instead.
    if (in_contest() || battle_->battle_type == BattleType::SAFARI) {
        return rows;
    }
    // The pockets are flattened into one list, in the order in which they are built.
    for (const auto& pocket : Gen2WorldPack::build(stage_.data, stage_.world.state->values().items,
                                                   pockets_of_mods(*stage_.world.mods))) {
        for (const Gen2WorldPack::ItemRow& row : pocket.items) {
            rows.push_back({row.item, row.quantity});
        }
    }
    return rows;
}

std::vector<int> WorldBattleHost::pockets() {
    return Gen2WorldPack::pocket_order(stage_.data, pockets_of_mods(*stage_.world.mods));
}

PackPlace& WorldBattleHost::pack_place() {
    // The place belongs to the world's menus and is shared with them, so it outlasts the battle.
    // The first call creates it.
    std::optional<PackPlace>& place = stage_.world.menus.pack;
    return place ? *place : place.emplace();
}

bool WorldBattleHost::sort_pocket(const std::vector<BagRow>& rows, int cursor, int& held) {
    return Gen2WorldBagHost::sort_rows(host_of(stage_), rows, cursor, held);
}

std::vector<BattleHost::BagRow> WorldBattleHost::balls() {
    const Gen2WorldState& state = *stage_.world.state;
    // Contest and Safari balls have counters of their own outside the bag. Their row is given even
    // at a count of 0, while the kinds below are listed only if the player has some.
    if (in_contest()) {
        return {{CatchRules::PARK_BALL, state.values().park_balls}};
    }
    if (battle_->battle_type == BattleType::SAFARI) {
        return {{Gen1Layout::ITEM_SAFARI_BALL, state.values().safari_balls}};
    }
    std::vector<BagRow> rows;
    // The order of the rows comes from the generation's list of balls, not from the bag.
    for (const int ball : CreatureHabits::of(stage_.data).balls) {
        if (const int quantity = state.item_quantity(ball); quantity > 0) {
            rows.push_back({ball, quantity});
        }
    }
    return rows;
}

void WorldBattleHost::item_used(int item, int /*party_index*/) {
    Gen2WorldInventory(stage_.data, *stage_.world.state).change_item_quantity(item, -1);
}

// An empty text lets the ball fly.
std::string WorldBattleHost::throw_refusal() {
    const Overworld& world = stage_.world;
    // The rule of one catch for each area binds only the player's own catches: contests, lessons
    // and ghosts are left out, and so is a game without a save.
    const bool counts = stage_.save() && is_brennock(stage_) && !in_contest() &&
                        !stage_.fight.order.wish.tutorial && !battle_->gen1_ghost;
    if (counts && battle_->battle_type == BattleType::ROAMING) {
        return "This #MON\ncan't be caught!"; // it belongs to no area
    }
    // The ball may fly only while the open area is the one the player stands in. In area 7 with
    // area 7 open the text is empty; with -1 open it names landmark 7. An area below zero has no
    // name to show.
    const int area = landmark_backup(world);
    return counts && world.encounters.brennock_area_open != area
               ? Gen2Brennock::area_spent_text(
                     area < 0 ? "" : stage_.data.town_map().landmark_name(area))
               : "";
}

std::vector<Gen2SaveMon> WorldBattleHost::party_now() const {
    const Party& party = battle_->party(Side::PLAYER);
    // The save is needed to bring back what the battle does not carry. Without one, or if this
    // conversion gives nothing, each member is converted by itself.
    if (const auto now =
            stage_.save() ? SaveBattleAdapter::from_battle_party(stage_.data, party, *stage_.save())
                          : std::nullopt) {
        return now->party;
    }
    std::vector<Gen2SaveMon> members;
    for (const BattleMon& mon : party.mons()) {
        members.push_back(SaveBattleAdapter::from_battle_mon(mon));
    }
    return members;
}

// Guards the save against a party that is not its own: keep_party() would otherwise write a
// lesson's creatures over the player's. A negative answer from egg_slots also counts as not his
// own.
bool WorldBattleHost::own_party_fights() const {
    const Gen2SaveData* save = stage_.save();
    return save && !stage_.fight.order.wish.tutorial &&
           SaveBattleAdapter::egg_slots(battle_->party(Side::PLAYER), *save) >= 0;
}

/// A catch is written with the party as it stands in the battle.
void WorldBattleHost::keep_party() {
    if (own_party_fights()) {
        stage_.save()->party = party_now();
        // The save is up to date now, so the snapshot for the menus is dropped.
        stage_.world.party_in_battle.reset();
    }
}

void WorldBattleHost::menu_opened() {
    if (own_party_fights()) {
        // Menus opened during the battle get this snapshot with the current health, while the save
        // stays as it was. keep_party() and finished() drop it again.
        stage_.world.party_in_battle =
            std::make_shared<const std::vector<Gen2SaveMon>>(party_now());
    }
}

namespace {

/// Some tutors miss once the player has been taught.
bool lesson_lands(const WorldStage& stage) {
    return Gen1Layout::tutorial_ball_lands(
        stage.data.id(), stage.fight.order.wish.gen1_type,
        [&](int event) { return stage.world.state->is_event_flag_active(event); });
}

/// The area's chance is spent on the disk already; the script that waits may never end.
void keep_only_catch(WorldStage& stage, const Gen2SaveData::Place& place) {
    // This is the game in memory, where the catch already has its place. The one passed to the
    // lambda below is the written game, and only the catch and its marks change there.
    Gen2SaveData& save = *stage.save();
    // A catch lies either in the party or in a box, and a party index below zero means the box.
    // The place must be a filled one, so this may be called only after a catch.
    const Gen2SaveMon& mon = place.party_index >= 0 ? save.party[place.party_index]
                                                    : *save.boxes[place.box].at(place.slot);
    change_written_game(stage, "catch", [&](Gen2SaveData& written) {
        // The area is marked along with the catch, so that the written game does not hold one
        // without the other. The lambda's answer is whether the creature found a place there.
        written.brennock.note_caught(stage.world.encounters.brennock_area_open);
        written.note_owned(mon);
        return bool(written.add_anywhere(mon, stage.data));
    });
}

} // namespace

BattleHost::Throw WorldBattleHost::throw_ball(int ball) {
    const HostWorld host = host_of(stage_);
    const BattleMon& wild = battle_->mon(Side::ENEMY);
    if (in_contest()) {
        const auto thrown = Capture::capture_contest(host, wild);
        // A miss leaves the creature of an earlier throw in contest_catch_, for finished() to hand
        // on if it is to replace the one held.
        if (thrown.caught) {
            contest_catch_ = thrown.mon;
        }
        return {.ok = thrown.ok,
                .wobbles = thrown.wobbles,
                .caught = thrown.caught,
                .species = thrown.mon.species,
                .known = thrown.known,
                .contest = true,
                .held = {thrown.held.species, thrown.held.level, thrown.held.max_hp}};
    }
    // In a Safari battle no member of the party throws, and the battle's own changing catch rate
    // is passed on. Elsewhere -1 says that there is no such rate.
    const bool safari = battle_->battle_type == BattleType::SAFARI;
    // Must come before the capture. It replaces the save's whole party with the battle's, and
    // afterwards it would wipe out a catch that had just joined the party.
    keep_party();
    const auto thrown =
        Capture::capture_wild(host, wild,
                              {.ball = ball,
                               .battle_type = battle_->battle_type,
                               .thrower = safari ? nullptr : &battle_->mon(Side::PLAYER),
                               .safari_catch_rate = safari ? battle_->safari_catch_rate : -1,
                               .ghost = battle_->gen1_ghost},
                              lesson_lands(stage_));
    // Set by each throw outside a contest, also by a miss, so it speaks of the last throw only.
    caught_ = thrown.place;
    // Written at once only if the creature was caught, an area is open, 0 being one already, and a
    // script is still under way.
    if (thrown && thrown.caught && stage_.world.encounters.brennock_area_open >= 0 &&
        script_busy(stage_.world)) {
        keep_only_catch(stage_, caught_);
    }
    return {.ok = thrown.ok,
            .storage_full = thrown.reason == refusals::STORAGE_FULL,
            .refusal = unsaved_or(thrown.reason, ""),
            .wobbles = thrown.wobbles,
            .caught = thrown.caught,
            .dodged = thrown.dodged,
            .species = thrown.species,
            .known = thrown.known,
            .ends_battle = thrown.tutorial,
            .boxed = thrown.place.box >= 0,
            .box_full = thrown.box_full};
}

void WorldBattleHost::somebody_lost() {
    // Takes the party from the battle, since the save does not know yet who has fallen.
    bury_in_written_game(stage_, party_now());
}

void WorldBattleHost::enemy_seen(int species, int form) {
    Gen2WorldState& state = *stage_.world.state;
    set_species_seen(state, species);
    // The form is noted for this one species; of the others only the number is.
    if (species == Gen2Layout::GLYVANE_SPECIES) {
        note_first_glyvane_seen(state, form);
    }
}

bool WorldBattleHost::show_index_entry(int species, std::function<void()> closed) {
    auto entry =
        IndexScreen::open_entry(stage_.services, stage_.data, *stage_.world.state, species);
    // Without an entry closed is never called, so the caller has to go on by itself when it gets
    // false.
    if (!entry) {
        return false;
    }
    IndexScreen& page = stage_.overlays.open(OverlaySlot::VELLDEX, std::move(entry));
    stage_.overlays.listen(OverlaySlot::VELLDEX, page.closed, [this, closed = std::move(closed)] {
        const auto go_on = closed; // it goes with the page
        stage_.overlays.close(OverlaySlot::VELLDEX);
        // The slot is free again by now, so whatever follows may open a screen in it.
        go_on();
    });
    return true;
}

bool WorldBattleHost::show_stats(int place, std::function<void(int place)> closed) {
    // Both are kept in the host because the pages stay open after this function has returned. The
    // listener reads member_ once they are closed and passes it on as the place where the player
    // left off.
    shown_ = party_now();
    member_ = place;
    auto screen = std::make_unique<MenuScreen>(menu_world(stage_));
    screen->open<StatsView>(shown_, member_);
    MenuScreen& pages = stage_.overlays.open(OverlaySlot::PARTY, std::move(screen));
    stage_.overlays.listen(OverlaySlot::PARTY, pages.closed,
                           [this, closed = std::move(closed)](const MenuExit&) {
                               const auto go_on = closed; // it goes with the pages
                               stage_.overlays.close(OverlaySlot::PARTY);
                               go_on(member_);
                           });
    return true;
}

bool WorldBattleHost::ask_nickname(int species, std::function<void(std::string)> named) {
    const std::string& name = stage_.data.creatures().species(species).name;
    NicknameRequest request{
        .species = species,
        .dvs = battle_->mon(Side::ENEMY).persistent_dvs(),
        .question = capture_nickname_question(stage_.data, name),
        .forced = is_brennock(stage_),
    };
    // Box 0 is a box already; only a negative number means that the catch is not in storage. This
    // relies on throw_ball() having run last, and the generation's habits choose the words.
    if (caught_.box >= 0) {
        request.after = [&stage = stage_](std::string_view nickname) {
            return FightHabits::of(stage.data).sent_to_storage(stage, nickname);
        };
    }
    NicknamePrompt& prompt = stage_.overlays.open(
        OverlaySlot::NICKNAME,
        std::make_unique<NicknamePrompt>(stage_.services, stage_.data, std::move(request)));
    stage_.overlays.listen(OverlaySlot::NICKNAME, prompt.closed,
                           [this, named = std::move(named)](const std::string& chosen) {
                               const auto go_on = named; // it goes with the prompt
                               // It arrives by reference and may belong to the prompt, so it is
                               // copied before the prompt is closed.
                               const std::string nickname = chosen;
                               stage_.overlays.close(OverlaySlot::NICKNAME);
                               go_on(nickname);
                           });
    return true;
}

BattleEarnings WorldBattleHost::earnings(bool won, bool caught) {
    // The qualifier is needed, because the bare name would find this method and not the free
    // function. The full result stays in earned_ and the screen gets only what it shows.
    earned_ = tavrel::earnings(*battle_, *stage_.world.state, won, caught);
    return {{earned_.wallet, earned_.mom, earned_.prize_shown, earned_.prize_line},
            earned_.pay_day};
}

Result WorldBattleHost::keep(const BattleEarnings&) {
    // The argument is not read. What is committed is earned_, so earnings() must have been called
    // before for the same outcome.
    return commit_battle(host_of(stage_), *battle_, earned_);
}

void WorldBattleHost::finished(const BattleEnding& ending) {
    // Indexed by the number of the ending's outcome, so the order must match that enumeration: 0
    // is won, 1 lost, 2 ran and 3 caught. A further outcome needs an entry here, or the lookup
    // reads past the end.
    constexpr BattleOutcome OUTCOMES[] = {BattleOutcome::WON, BattleOutcome::LOST,
                                          BattleOutcome::RAN, BattleOutcome::CAUGHT};
    // Collects everything that end_battle() needs before the screen is closed, because the battle
    // belongs to that screen.
    FoughtBattle fought;
    BattleReport& report = fought.report;
    report.outcome = OUTCOMES[static_cast<int>(ending.outcome)];
    report.wish = stage_.fight.order.wish;
    report.roamers_move = ending.roamers_move;
    report.enemy = enemy_left(*battle_);
    report.earned = earned_;
    report.gen1_result = battle_->gen1_battle_result();
    // A catch overrides the result that the battle has kept. Where there is no such result, none
    // is made up.
    if (report.gen1_result && report.outcome == BattleOutcome::CAUGHT) {
        report.gen1_result = gen1_result_of(report.outcome); // whoever fell last
    }
    report.evolvable = battle_->evolvable;
    report.player_active = battle_->mon(Side::PLAYER).persistent_species();
    if (report.outcome == BattleOutcome::LOST) {
        // Only a lost battle has a recovery, and -1 stands for no save to recover from.
        report.recovery = BattleRecovery{.slot = stage_.save() ? int{stage_.save()->slot} : -1};
    }
    fought.log = battle_->party_log;
    // Only after a battle over the cable do both whole parties go along.
    if (battle_->is_link_battle) {
        fought.own = party_now();
        for (const BattleMon& mon : battle_->party(Side::ENEMY).mons()) {
            fought.enemies.push_back(SaveBattleAdapter::from_battle_mon(mon));
        }
    }
    fought.nickname = ending.nickname;
    fought.caught = caught_;
    // No answer counts as no, and the new contest catch is then left behind.
    if (ending.replaces.value_or(false)) {
        fought.contest_mon = contest_catch_;
    }
    // Must be read before the close below. The cast holds only as long as this slot is filled with
    // a Gen2BattleScreen.
    const auto* screen =
        static_cast<const Gen2BattleScreen*>(stage_.overlays.host(OverlaySlot::BATTLE));
    stage_.world.menus.start_cursor = screen->start_menu_row();
    stage_.world.party_in_battle.reset();
    WorldStage& stage = stage_; // closing the screen leaves this host to its last frame
    stage.overlays.close(OverlaySlot::BATTLE);
    end_battle(stage, std::move(fought));
}

} // namespace tavrel
