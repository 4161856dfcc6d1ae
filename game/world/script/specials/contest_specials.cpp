/*
 * Handles the specials around the bug-catching contest, plus a warp and a fishing swarm. Several
 * only send an event or a request for the rest of the game to carry out. The longest, judge,
 * scores the player's catch, has the places worked out and speaks the announcements one after
 * another. Whatever the script is to branch on is left in run.value.
 */
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/encounter_data.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/world/rules/encounters/bug_contest_rules.h"
#include "game/world/script/command_table.h"
#include "game/world/script/script_run.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/world_state.h"

/// The bug-catching contest in the park.
namespace tavrel {

namespace {

using Run = ScriptRun;

struct Place {
    std::string_view name;
    int sound;
};
// In the order of the placings, the winner first. The name is also the key of the texts, as in
// "first" and "first_score", and judge picks the row by place, so there must be no more placings
// than rows.
constexpr Place PLACES[] = {{"first", 153}, {"second", 152}, {"third", 148}};

/// "BUG CATCHER DON", or the player.
std::string contestant_name(const Run& run, int id) {
    // Id 1 is the player and the others follow: id 2 is the contestant at index 0, id 3 the one at
    // index 1.
    constexpr int PLAYER = 1;
    if (id == PLAYER) {
        return run.player_name;
    }
    const auto& contestants = run.data.encounters().bug_contestants();
    const int index = id - PLAYER - 1;
    // An id outside the list gets an empty contestant, so nothing is read past the end.
    const BugContestant who =
        index >= 0 && index < std::ssize(contestants) ? contestants[index] : BugContestant();
    // Trainers are counted from 1 and looked up from 0, hence the minus one. If no party is found,
    // only the class name and a space remain.
    const TrainerParty* trainer =
        run.data.trainers().trainer_party(who.trainer_class, who.trainer - 1);
    return run.data.trainers().trainer_class(who.trainer_class).name + " " +
           (trainer ? trainer->name : "");
}

/// Who came in at a place, the fanfare, and the score. Empty if the cartridge lacks the words.
std::string announcement(const Run& run, const Place& place,
                         const events::ContestPlacing& placing) {
    const std::string name(place.name);
    const std::string winner = run.data.texts().special_text("bug_contest", name),
                      score = run.data.texts().special_text("bug_contest", name + "_score");
    const std::vector<int> buffers = run.data.texts().string_buffer_addresses();
    // The size is checked because the buffer number serves as an index below.
    if (winner.empty() || score.empty() ||
        buffers.size() <= std::size_t{Gen2Layout::STRING_BUFFER_1}) {
        return {};
    }
    TextContext names;
    // The winner's text reads both names from memory, so they are supplied under the addresses it
    // refers to.
    names.ram = {
        {run.data.texts().special_text_ram("bug_contest_winner_name"),
         contestant_name(run, placing.id)},
        {buffers[Gen2Layout::STRING_BUFFER_1], run.data.creatures().species(placing.species).name}};
    // One string holds it all, with the sound between the name and the score, so the fanfare comes
    // at that point of the text.
    return Gen2TextStream::fill_context(winner, names) + Gen2TextStream::sound_token(place.sound) +
           filled(score, {placing.score});
}

void judge(Run& run, int special) {
    const ContestMon& caught = run.state.values().contest_mon;
    const int score = Gen2WorldBugContest::score(caught);
    // Those who stayed away are read from the world state and passed on, so that the judging knows
    // of them.
    const NumberSet withdrawn = withdrawn_bug_contestants(run.state);
    const Gen2WorldBugContest::Judgement verdict = Gen2WorldBugContest::judge(
        run.data, caught.species, score, {withdrawn.begin(), withdrawn.end()}, run.random());
    events::BugContestJudged told{special, {}, verdict.player_place, score};
    std::vector<std::string> texts;
    for (std::size_t place = 0; place < verdict.placings.size(); ++place) {
        const auto& placed = verdict.placings[place];
        told.placings.push_back({placed.id, placed.species, placed.score});
        // Put in front each time, so that first, second, third are stored as third, second, first.
        // say_all begins at the front, and the winner is heard last.
        texts.insert(texts.begin(), announcement(run, PLACES[place], told.placings.back()));
        // One missing text fails the run before the value, the event or any announcement has gone
        // out.
        if (texts.front().empty()) {
            return run.fail("missing_special_text", {{"special", special}});
        }
    }
    run.value = verdict.player_place;
    run.emit(std::move(told));
    run.say_all(std::move(texts));
}

void drop_off_party(Run& run, int special) {
    // Without a party summary neither the value nor the event is touched.
    if (const PartySummary* party = run.party({{"special", special}})) {
        // The script learns from this whether the lead can take part. Only 0, a lead that has not
        // fainted, sends the event that the others are left behind.
        run.value = party->lead_fainted();
        if (run.value == 0) {
            run.emit(events::ContestMonsDroppedOff{special, party->second_species()});
        }
    }
}

constexpr SpecialRow CONTEST_SPECIALS[] = {
    {0, [](Run& run, int special) { run.emit(events::WarpToSpawnPoint{special}); }},
    {20, judge},
    {21, [](Run& run, int special) { run.ask_game(requests::ContestMon{}, special); }},
    {22, drop_off_party},
    {23, [](Run& run, int special) { run.emit(events::ContestMonsReturned{special}); }},
    {24, [](Run& run, int special) { run.emit(events::BugContestStarted{special}); }},
    {71,
     [](Run& run, int special) {
         // The draw is made now and travels in the event; nothing is kept in the run.
         run.emit(events::BugContestantsSelected{
             special, Gen2WorldBugContest::select_withdrawn(run.random())});
     }},
    {72,
     [](Run& run, int special) {
         // Only a species from the list is staged. The event goes out in either case and carries
         // the value as the script gave it.
         if (is_one_of(run.value, WorldValues::FISHING_SWARM_SPECIES)) {
             run.staged.fishing_swarm_species = run.value;
         }
         run.emit(
             events::PhoneSpecial{special, "activate_fishing_swarm", run.value, {}, run.value});
     }},
};

} // namespace

std::span<const SpecialRow> script_table::contest_specials() {
    return CONTEST_SPECIALS;
}

} // namespace tavrel
