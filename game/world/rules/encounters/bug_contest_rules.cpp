/*
 * Decides which bug appears in the contest, what a catch is worth, how it ranks and how much time
 * is left. The result of score goes into judge together with the list from select_withdrawn, whose
 * numbers are indexes into the contestants. Nothing is kept between calls: results follow from the
 * arguments, the game data and the bytes drawn from Random, so changing the order of draws changes
 * the outcome.
 */
#include "game/world/rules/encounters/bug_contest_rules.h"

#include <algorithm>

#include "game/battle/rules/battle_type.h"
#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/data/world/encounter_data.h"

namespace tavrel::Gen2WorldBugContest {

namespace {

constexpr int RATE_LONG_GRASS = 102, RATE_ELSEWHERE = 51;
constexpr int CHOICE_LIMIT = 200, ROLL_ATTEMPTS = 128;
constexpr int PLACES = 3;
constexpr int SECONDS_PER_WEEK = 7 * 24 * 60 * 60;

int low_byte(int value) {
    return value & 0xFF;
}

/// Draws until a number lies below the limit; -1 if none does.
template <typename Draw>
int draw_below(int limit, Draw draw) {
    for (int attempt = 0; attempt < ROLL_ATTEMPTS; ++attempt) {
        const int roll = draw();
        if (roll < limit) {
            return roll;
        }
    }
    return -1;
}

// The newcomer goes ahead of an equal score: 280 added to 300, 280, 280 takes second place, and
// the last one drops out. Scores stay in falling order, and at most three remain.
void insert(std::vector<Placing>& placings, Placing newcomer) {
    const auto place = std::ranges::find_if(
        placings, [&](const Placing& other) { return other.score <= newcomer.score; });
    placings.insert(place, newcomer);
    placings.resize(std::min<std::size_t>(placings.size(), PLACES));
}

int second_of_week(const ContestStart& clock) {
    return ((clock.day * 24 + clock.hour) * 60 + clock.minute) * 60 + clock.second;
}

} // namespace

std::optional<EncounterRequest> resolve(const GameData& data, bool long_grass,
                                        const Gen2WorldEncounter::Conditions& conditions,
                                        Random& random) {
    const std::vector<ContestBug> bugs = data.encounters().contest_bugs();
    if (bugs.empty()) {
        return {};
    }
    EncounterRequest request;
    request.source = EncounterSource::BUG_CONTEST;
    request.battle_type = BattleType::CONTEST;
    request.forced = conditions.forced;
    // The tag halves the rate after the music has acted on it, rounding down: 51 becomes 25.
    request.rate = Gen2WorldEncounter::apply_music_effect(
                       long_grass ? RATE_LONG_GRASS : RATE_ELSEWHERE, conditions.map_music) /
                   (conditions.cleanse_tag ? 2 : 1);
    // A forced encounter draws no byte for the rate, but the repel check below still applies to
    // it.
    if (!conditions.forced) {
        request.encounter_roll = random.byte();
        if (request.encounter_roll >= request.rate) {
            return {};
        }
    }
    const int roll = draw_below(CHOICE_LIMIT, [&] { return random.byte(); });
    if (roll < 0) {
        return {};
    }
    // Rolls from 0 to 199 give each number from 0 to 99 two chances. The loop takes the
    // percentages off in turn: with 20 and 20, a choice of 37 falls to 17 and then to -3, which
    // picks the second bug.
    int choice = roll / 2;
    for (const ContestBug& bug : bugs) {
        choice -= bug.percent;
        if (choice >= 0) {
            continue;
        }
        const int span = bug.max_level - bug.min_level + 1;
        request.species = bug.species;
        // Levels 7 to 18 span 12, so a byte of 30 adds 30 % 12 = 6 and gives level 13. A single
        // level draws no byte.
        request.level = bug.min_level + (span > 1 ? random.byte() % span : 0);
        return conditions.repel.blocks(request.level) ? std::nullopt : std::optional(request);
    }
    return {};
}

std::vector<Gen2WorldEncounter::Slot> active_slots(const GameData& data) {
    std::vector<Gen2WorldEncounter::Slot> slots;
    for (const ContestBug& bug : data.encounters().contest_bugs()) {
        slots.push_back({bug.species, bug.min_level, bug.max_level, bug.percent});
    }
    return slots;
}

int score(const ContestMon& mon) {
    if (mon.species <= 0) {
        return 0;
    }
    // Of each value of the four only one bit counts: defence, attack, special, speed.
    const auto bit = [&](int shift) { return mon.dvs >> (shift + 1) & 1; };
    // Each bit is the second lowest of its four, so a value of 2 counts and a value of 1 does not.
    // All four together add 29.
    const int dvs = bit(8) * 16 + bit(12) * 8 + bit(0) * 4 + bit(4);
    // Only low bytes count, so a maximum HP of 260 adds 4 * 4 = 16.
    const int total = 4 * low_byte(mon.max_hp) + low_byte(mon.attack) + low_byte(mon.defense) +
                      low_byte(mon.speed) + low_byte(mon.special_attack) +
                      low_byte(mon.special_defense) + dvs + low_byte(mon.hp) / 8 +
                      (mon.item > 0 ? 1 : 0);
    return total & 0xFFFF;
}

Judgement judge(const GameData& data, int species, int score, const std::vector<int>& withdrawn,
                Random& random) {
    Judgement judgement;
    const std::vector<BugContestant>& contestants = data.encounters().bug_contestants();
    const int count = std::min(NUM_CONTESTANTS, static_cast<int>(contestants.size()));
    for (int i = 0; i < count; ++i) {
        const auto& showings = contestants[i].showings;
        if (showings.empty() || std::ranges::find(withdrawn, i) != withdrawn.end()) {
            continue;
        }
        // A remainder of 3 is drawn again, which leaves the three showings equally likely.
        const int showing = draw_below(3, [&] { return random.byte() % 4; });
        if (showing < 0 || showing >= static_cast<int>(showings.size())) {
            continue;
        }
        insert(judgement.placings, {i + 2, showings[showing].species,
                                    (showings[showing].score + random.byte() % 8) & 0xFFFF});
    }
    // The player comes last and so wins every tie. Whoever falls out of the first three keeps the
    // default player_place.
    insert(judgement.placings, {PLAYER_ID, species, score});
    for (std::size_t place = 0; place < judgement.placings.size(); ++place) {
        if (judgement.placings[place].id == PLAYER_ID) {
            judgement.player_place = static_cast<int>(place) + 1;
        }
    }
    return judgement;
}

std::vector<int> select_withdrawn(Random& random) {
    constexpr int ROLL_LIMIT = 250, ROLLS_PER_CONTESTANT = ROLL_LIMIT / NUM_CONTESTANTS;
    std::vector<int> withdrawn;
    // Rolls from 250 up and repeated indexes are drawn again, so the loop ends only if there are
    // at least as many contestants as places to withdraw.
    while (static_cast<int>(withdrawn.size()) < CONTESTANTS_WITHDRAWN) {
        const int roll = random.byte();
        const int index = roll / ROLLS_PER_CONTESTANT;
        if (roll < ROLL_LIMIT && std::ranges::find(withdrawn, index) == withdrawn.end()) {
            withdrawn.push_back(index);
        }
    }
    return withdrawn;
}

int seconds_remaining(const std::optional<ContestStart>& start, const ContestStart& now) {
    if (!start) {
        return -1;
    }
    // The remainder keeps its sign, so a contest that runs past the end of the week needs a week
    // added: from day 6, 23:50 to day 0, 00:05 the difference is -603900 seconds, which becomes
    // 900.
    const int elapsed = (second_of_week(now) - second_of_week(*start)) % SECONDS_PER_WEEK;
    return MINUTES * 60 - (elapsed < 0 ? elapsed + SECONDS_PER_WEEK : elapsed);
}

int minutes_remaining(const std::optional<ContestStart>& start, const ContestStart& now) {
    // Both a missing start and an overrun contest give 0; 119 seconds count as one minute.
    return std::max(seconds_remaining(start, now), 0) / 60;
}

} // namespace tavrel::Gen2WorldBugContest
