/*
 * Carries out the Battle Tower steps that a script calls by number: checking the party, offering
 * the challenge and the rooms, drawing an opponent and starting the fight. A handler answers
 * through run.value, by itself or from the callback of a menu, and run.fail ends what cannot go
 * on. The opponent lives in run.tower_opponent: load_opponent sets it, fight_opponent and
 * say_tower_line fail without it, and count_tower_victory clears it after the fight. The tower's
 * own progress is written straight to run.state.battle_tower(), not staged.
 */
#include <algorithm>

#include "game/data/creatures/item_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/text_filling.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/battles.h"
#include "game/world/script/deeds/tower.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Run = ScriptRun;

/// Who must not be drawn anew when a saved challenge goes on has a seed; otherwise chance is that
/// of the script.
struct TowerChance {
    // The offset gives each use its own row of chance from one seed: with seed 40, act draws from
    // 40, load_opponent from 41 and a line of kind 2 from 43. The same seed and offset therefore
    // draw the same again.
    TowerChance(Run& run, int offset)
        : seeded(static_cast<std::uint64_t>(run.request->battle_tower_seed.value_or(0) + offset)),
          random(run.request->battle_tower_seed ? seeded : run.random()) {}

    Random seeded;
    // May refer to seeded in this same object, so a copy would go on drawing from the first
    // object's generator. Use it only as a local that outlives its draws.
    Random& random;
};

// NOBODY is static because a reference to it is returned; without a party the rules see an empty
// one.
const PartySummary& party_of(const Run& run) {
    static const PartySummary NOBODY;
    return run.request->party ? *run.request->party : NOBODY;
}

/// The items of the item pocket, as the script has changed them.
Counts item_pocket(const Run& run) {
    Counts pocket;
    const auto put = [&](int item, int quantity) {
        if (run.data.items().item(item).pocket == Gen2WorldPack::POCKET_ITEM) {
            pocket.set(item, quantity);
        }
    };
    for (const auto& entry : run.state.values().items) {
        put(entry.number, entry.value);
    }
    // Goes second, since a staged number is the whole new quantity and not a difference, and so
    // has to replace the stored one.
    for (const auto& entry : run.staged.items) {
        put(entry.number, entry.value);
    }
    return pocket;
}

std::vector<std::string> menu_rows(const Run& run, std::string_view key) {
    std::vector<std::string> rows;
    for (const Value& row : list_of(run.data.trainers().battle_tower(), key)) {
        rows.push_back(as_text(row));
    }
    return rows;
}

std::string menu_text(const Run& run, std::string_view name) {
    return text_of(record_of(run.data.trainers().battle_tower(), "menu_text"), name);
}

// run.value goes in as the action wanted and comes out as its answer. A negative answer means
// there is none, and the script's value stays as it was.
void act(Run& run, int) {
    TowerChance chance(run, 0);
    const int answer = TowerRules::act(run.state.battle_tower(), run.value, party_of(run),
                                       item_pocket(run), chance.random);
    if (answer >= 0) {
        run.value = answer;
    }
}

// Leaves 1 in run.value when a rule is broken and 0 when none is. Two broken rules make four
// texts: the opening, the two reasons and the closing line.
void check_rules(Run& run, int special) {
    const std::vector<std::string_view> failures = TowerRules::rule_failures(party_of(run));
    run.value = !failures.empty();
    if (failures.empty()) {
        return;
    }
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_2, "3", "battle_tower_rules");
    std::vector<std::string> texts = {run.special_text("battle_tower", "excuse_me", special)};
    for (const std::string_view failure : failures) {
        texts.push_back(run.special_text("battle_tower", failure, special));
    }
    texts.push_back(run.special_text("battle_tower", "return_when_ready", special));
    // Fetching a text can itself fail the run; then nothing is said.
    if (!run.failed()) {
        run.say_all(std::move(texts));
    }
}

void offer_challenge(Run& run, int special) {
    constexpr std::size_t ROWS = 3;
    constexpr int CANCELLED = 4;
    std::vector<std::string> rows = menu_rows(run, "menu_rows");
    // The answer is made from the row's position, so a menu with more or fewer rows would give the
    // script wrong numbers.
    if (rows.size() != ROWS) {
        return run.fail("missing_battle_tower_menu", {{"special", special}});
    }
    // Rows 0 to 2 become 1 to 3. Cancelling also calls the callback, with a negative row, and
    // becomes 4.
    run.offer(
        {.command = "challenge_menu",
         .options = std::move(rows),
         .header = {.flags = 160, .left = 0, .top = 0, .right = 14, .bottom = 7},
         .text = run.standing_text},
        [](Run& r, int row) { r.value = row < 0 ? CANCELLED : row + 1; }, Run::Cancel::COUNTS);
}

void offer_rooms(Run& run, int special);

/// A text, and the menu again.
void refuse_room(Run& run, int special, std::string_view name, std::string_view mirelk = {}) {
    // Once the text is read the whole room menu is built anew, so the choice goes round until a
    // room is accepted or the player leaves. run.value is not set on this way.
    const std::string text = menu_text(run, name);
    if (text.empty()) {
        return run.fail("missing_special_text", {{"special", special}});
    }
    run.say(filled(text, {mirelk}), [special](Run& r) { offer_rooms(r, special); });
}

// Takes the row within the shortened menu, so groups must be the count that offer_rooms left in
// it. The row after the last group is the way back and counts as cancelled, like a negative row.
void choose_room(Run& run, int special, int row, int groups) {
    constexpr int CANCELLED = 10;
    if (row < 0 || row >= groups) {
        run.value = CANCELLED;
        return;
    }
    const PartySummary& party = party_of(run);
    const int group = row + 1;
    // Stored before the checks; a refused choice stays here until another room is chosen.
    run.state.battle_tower().chosen_group = group;
    // The level is looked at first, so a party that breaks both limits hears only of this one.
    if (TowerRules::level_check(party, group) >= 0) {
        return refuse_room(run, special, "party_mon_tops_this_level");
    }
    // The check gives the place of the offending member in the party, which supplies the name for
    // the text.
    if (const int banned = TowerRules::ubers_check(party, group); banned >= 0) {
        return refuse_room(run, special, "uber_restriction", party.members[banned].name);
    }
    run.value = 0;
}

void offer_rooms(Run& run, int special) {
    constexpr std::size_t ROWS = Gen2BattleTower::LEVEL_GROUPS + 1; // and the way back
    std::vector<std::string> rows = menu_rows(run, "level_rows");
    if (rows.size() != ROWS) {
        return run.fail("missing_battle_tower_menu", {{"special", special}});
    }
    const int groups = run.engine_flag(ENGINE_HALL_OF_FAME) ? Gen2BattleTower::LEVEL_GROUPS
                                                            : TowerRules::PRE_HALL_OF_FAME_GROUPS;
    // Takes out the closed groups between the open ones and the last row. With 4 groups open, rows
    // 0 to 3 stay and the way back moves to row 4, which choose_room reads as cancelled. With all
    // groups open the range is empty.
    rows.erase(rows.begin() + groups, rows.end() - 1);
    run.offer(
        {.command = "battle_tower_room",
         .kind = pending::Menu::Kind::ROOM,
         .options = std::move(rows),
         .header = {.flags = 0, .left = 12, .top = 7, .right = 19, .bottom = 11},
         .text = menu_text(run, "what_level"),
         .printed = false},
        [special, groups](Run& r, int row) { choose_room(r, special, row, groups); },
        Run::Cancel::COUNTS);
}

void load_opponent(Run& run, int special) {
    TowerChance chance(run, 1);
    // Replaces an opponent loaded before. run.value is only passed on in the event and is not
    // changed.
    run.tower_opponent =
        TowerRules::load_opponent(run.data, run.state.battle_tower(), chance.random);
    if (!run.tower_opponent) {
        return run.fail("missing_battle_tower_data", {{"special", special}});
    }
    const TowerRules::Opponent& opponent = *run.tower_opponent;
    run.emit(events::BattleTowerOpponent{run.value,
                                         TowerRules::class_sprite(run.data, opponent.trainer_class),
                                         opponent.trainer, opponent.trainer_class, opponent.name});
}

// Reads run.tower_opponent without a check, so callers make sure of it first. run.tower_line hands
// over the index that say_tower_line kept from the line before.
TowerRules::Line opponents_line(Run& run, TowerRules::LineKind kind) {
    TowerChance chance(run, 1 + kind);
    return TowerRules::trainer_line(run.data, run.tower_opponent->trainer_class, kind,
                                    run.tower_line, chance.random);
}

void fight_opponent(Run& run, int special) {
    if (!run.tower_opponent) {
        return run.fail("missing_battle_tower_opponent", {{"special", special}});
    }
    Gen2BattleTower& tower = run.state.battle_tower();
    tower.challenge_state = Gen2BattleTower::CHALLENGE_IN_PROGRESS;
    // Counted before the battle begins, so count_tower_victory already finds this opponent in the
    // number.
    tower.beaten = tower.beaten + 1;
    // The kinds are crossed on purpose: when the player wins, the opponent speaks its line for a
    // loss, and the other way round.
    run.battle = {.kind = BattleSetup::Kind::TOWER,
                  .trainer_group = run.tower_opponent->trainer_class,
                  .trainer_name = run.tower_opponent->name,
                  .win_line = opponents_line(run, TowerRules::LOSS).text,
                  .loss_line = opponents_line(run, TowerRules::WIN).text,
                  .enemy_party = run.tower_opponent->mons};
    fight(run);
}

constexpr SpecialRow TOWER_SPECIALS[] = {
    {116, offer_rooms}, {119, fight_opponent},  {122, load_opponent}, {124, check_rules},
    {134, act},         {136, offer_challenge},
};

} // namespace

std::span<const SpecialRow> script_table::tower_specials() {
    return TOWER_SPECIALS;
}

void say_tower_line(Run& run, int line) {
    if (!run.tower_opponent) {
        return run.fail("missing_battle_tower_opponent", {{"kind", line}});
    }
    const auto kind = static_cast<TowerRules::LineKind>(std::clamp(line - 1, 0, 2));
    const TowerRules::Line said = opponents_line(run, kind);
    run.tower_line = said.index;
    if (said.text.empty()) {
        return run.fail("missing_battle_tower_text", {{"kind", line}});
    }
    run.say(said.text);
}

// After a first victory beaten is 1: the script's memory gets 1 and the text buffer "2", the
// number of the next opponent.
void count_tower_victory(Run& run) {
    constexpr int BEATEN_TRAINERS_ADDRESS = 53092;
    const int beaten = run.state.battle_tower().beaten;
    run.write_memory(BEATEN_TRAINERS_ADDRESS, beaten);
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_3, std::to_string(beaten + 1),
                        "battle_tower_opponent");
    // From here a fight or a line fails until load_opponent has run again.
    run.tower_opponent.reset();
}

} // namespace tavrel
