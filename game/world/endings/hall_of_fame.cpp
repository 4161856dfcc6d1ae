/*
 * Records a winning party as a team and turns a party or a recorded team into a list of FameStep
 * for a screen to play in order. Only enter_hall_of_fame() changes the save. Party creatures pass
 * through remembered() first, so the champion's show and the machine build creature pages with the
 * same page_of(). FameHabits chooses the shape of the show: pages that unfold in timed steps and
 * fade, or one step per creature and a player's page that waits for buttons.
 */
#include "game/world/endings/hall_of_fame.h"

#include <algorithm>
#include <utility>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/growth/stats.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_data.h"
#include "game/world/endings/fame_habits.h"
#include "game/world/rules/index_rating.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int OPENING_FRAMES = 100, MON_FRAMES = 180, MON_FRAMES_QUENLOE = 60;

// Where pages unfold.
constexpr int SLIDE_FRAMES = 96, DETAILS_FRAMES = 80, FAMED_FRAMES = 180;
constexpr int TEXT_FRAMES = 120, FADE_FRAMES = 8;
constexpr int FADE_ORDERS[] = {0x90, 0x40, 0x00};
constexpr int COMPANIONS_CLIP = 34;

HallOfFameMon remembered(const Gen2SaveMon& mon) {
    return {Natural{mon.species}, Word{mon.ot_id}, Word{mon.dvs},
            Clamped<0, Gen2Experience::MAX_LEVEL>{mon.level},
            ShortText<Gen2SaveMon::MAX_NICKNAME>{mon.nickname}};
}

FamePage page_of(const GameData& data, const HallOfFameMon& mon) {
    const Species& species = data.creatures().species(mon.species);
    FamePage page{.kind = FamePage::Kind::MON,
                  .name = mon.nickname,
                  .id = mon.ot_id,
                  .species = mon.species,
                  .level = mon.level,
                  .species_name = species.name};
    // Without a nickname the species name stands in for it.
    if (page.name.empty()) {
        page.name = species.name;
    }
    // Where types are told the page ends here, so gender, shininess and form keep their defaults.
    if (FameHabits::of(data).types_are_told) {
        const auto [first, second] = species.types;
        page.types.push_back(data.types().type(first).name);
        // A creature with one type has it in both places; it is told once.
        if (second != first) {
            page.types.push_back(data.types().type(second).name);
        }
        return page;
    }
    page.gender = BattleMon::gender_for(data, mon.species, mon.dvs);
    page.shiny = Gen2Stats::is_shiny(mon.dvs);
    if (mon.species == Gen2Layout::GLYVANE_SPECIES) {
        page.glyvane_form = Gen2Stats::glyvane_letter(mon.dvs);
    }
    return page;
}

// Repeats the last step three times with 8 frames each, 24 in all, so the list must not be empty.
// The cry is cleared or it would sound with each repeat. The text stays, which keeps the box in
// sight, and prints() is false for a fading step, so it is not printed again.
void fade_out(std::vector<FameStep>& steps) {
    // A copy, because push_back may move the elements and would leave a reference dangling.
    FameStep step = steps.back();
    step.hold = FADE_FRAMES;
    step.cries = false;
    for (const int order : FADE_ORDERS) {
        step.fade_order = order;
        steps.push_back(step);
    }
}

FamePage page_of(const Gen2SaveData& save, const Gen2WorldState& state) {
    return {.kind = FamePage::Kind::PLAYER,
            .name = save.player_name,
            .id = save.player_id,
            .female = save.gender == Gen2SaveData::GENDER_FEMALE,
            .hours = save.game_time.hours,
            .minutes = save.game_time.minutes,
            .money = state.money()};
}

// Takes 96 + 80 + 180 frames and 24 of fading, 380 in all, plus the time that the screen spends
// waiting for the cry.
void unfold_mon(std::vector<FameStep>& steps, FamePage page, int clip) {
    // The screen's slide lasts 56 + 40 frames. This hold has to match that sum, or the front
    // picture would not reach its place as the step ends.
    steps.push_back({.page = page, .hold = SLIDE_FRAMES, .slides = true});
    steps.push_back({.page = page, .hold = DETAILS_FRAMES, .cries = true, .clip = clip});
    page.famed = true;
    steps.push_back({.page = std::move(page), .hold = FAMED_FRAMES});
    fade_out(steps);
}

void unfold_player(std::vector<FameStep>& steps, const GameData& data, FamePage page,
                   const IndexRating& rating) {
    const TextData& texts = data.texts();
    steps.push_back({.page = page, .hold = SLIDE_FRAMES, .slides = true});
    page.says = true;
    std::vector<std::string> told = {
        fill_index_counts(texts.special_text("hall_of_fame", "seen_owned"), rating),
        texts.special_text("hall_of_fame", "rating")};
    // Of the rating just the last page is told here, while show_player() goes through all of them.
    if (!rating.pages.empty()) {
        told.push_back(rating.pages.back());
    }
    for (std::string& text : told) {
        steps.push_back({.page = page, .text = std::move(text), .hold = TEXT_FRAMES});
    }
    fade_out(steps);
    // Marks the first of the three fading steps: with 20 steps that is index 17. Set before
    // fade_out(), the flag would be copied into each of them and start the music's fade again.
    steps[steps.size() - std::size(FADE_ORDERS)].music_fades = true;
}

// The steps have no hold, so each waits for a button. Without rating pages a single step without
// text remains; otherwise the sound belongs to the last text.
void show_player(std::vector<FameStep>& steps, FamePage page, const IndexRating& rating) {
    page.says = !rating.pages.empty();
    if (!page.says) {
        steps.push_back({.page = std::move(page)});
        return;
    }
    for (const std::string& text : rating.pages) {
        steps.push_back({.page = page, .text = text});
    }
    steps.back().rating_sound = rating.sfx;
}

} // namespace

void enter_hall_of_fame(Gen2SaveData& save, const GameData& data) {
    const FameHabits& habits = FameHabits::of(data);
    HallOfFameTeam team;
    // Counted from the teams already there, so this has to come before the insertion. The number
    // stops rising at most_wins.
    team.win_count = std::min(win_count(save.hall_of_fame) + 1, habits.most_wins);
    for (const Gen2SaveMon& mon : save.party) {
        if (!mon.is_egg && team.mons.size() < HallOfFameTeam::MAX_MONS) {
            team.mons.push_back(remembered(mon));
        }
    }
    // The newest team goes to the front, so the resize below cuts off the oldest. shown_team()
    // depends on this order.
    save.hall_of_fame.insert(save.hall_of_fame.begin(), std::move(team));
    if (save.hall_of_fame.size() > habits.teams_kept) {
        save.hall_of_fame.resize(habits.teams_kept);
    }
}

std::vector<FameStep> fame_show(const GameData& data, const Gen2SaveData& save,
                                const Gen2WorldState& state) {
    const FameHabits& habits = FameHabits::of(data);
    std::vector<FameStep> steps;
    steps.push_back({.page = {.kind = habits.opening}, .hold = OPENING_FRAMES, .music = true});
    for (int shown = 0; const Gen2SaveMon& mon : save.party) {
        // The egg test comes first, so eggs do not raise the count and take no place from a
        // creature behind them.
        if (mon.is_egg || shown++ >= HallOfFameTeam::MAX_MONS) {
            continue;
        }
        FamePage page = page_of(data, remembered(mon));
        if (habits.pages_unfold) {
            const bool companion = SaveBattleAdapter::is_walking_companion(data, save, mon);
            // A clip of -1 leaves the creature with the ordinary cry of its species.
            unfold_mon(steps, std::move(page), companion ? COMPANIONS_CLIP : -1);
        } else {
            steps.push_back({.page = std::move(page),
                             .hold = data.is_quenloe_profile() ? MON_FRAMES_QUENLOE : MON_FRAMES,
                             .cries = true});
        }
    }
    const IndexRating rating = rate_index(data, state);
    if (habits.pages_unfold) {
        unfold_player(steps, data, page_of(save, state), rating);
    } else {
        show_player(steps, page_of(save, state), rating);
    }
    return steps;
}

const HallOfFameTeam* shown_team(const GameData& data, const HallOfFame& teams, int place) {
    const int last = static_cast<int>(teams.size()) - 1;
    if (place < 0 || place > last) {
        return nullptr;
    }
    const bool oldest_first = FameHabits::of(data).machine_begins_with_oldest;
    // With three teams and the oldest first, place 0 gives index 2 and place 2 gives index 0. The
    // pointer leads into the caller's list and does not outlast a change that moves or removes its
    // teams.
    return &teams[static_cast<std::size_t>(oldest_first ? last - place : place)];
}

// Each page waits for a button, as no hold is set. An empty team gives no steps, for which
// HallOfFameScreen::open() returns null.
std::vector<FameStep> team_pages(const GameData& data, const HallOfFameTeam& team) {
    std::vector<FameStep> steps;
    for (const HallOfFameMon& mon : team.mons) {
        steps.push_back({.page = page_of(data, mon), .cries = true});
        steps.back().page.win_count = team.win_count;
    }
    return steps;
}

} // namespace tavrel
