/*
 * Turns what happens to the companion into changes of two numbers, its happiness and its mood.
 * Events come in by number through change() or by name through set_mood(), and each step of the
 * player draws the mood one point back to NEUTRAL. The emotion modifier shields a mood set by name
 * from better ones until it has faded.
 */
#include "game/world/gen1/companion/companion_feelings.h"

#include <algorithm>
#include <iterator>

namespace tavrel {

namespace {

constexpr int NEUTRAL = Gen1ZumbrelRecord::MOOD_START;
constexpr int MOOD_AFTER_BATTLE = 130;
constexpr int MODIFIERS = 5;
constexpr int GYM_LEADER = 4, WALKING = 6;

struct Change {
    int below_100, below_200, above;
    int mood = NEUTRAL;
};
// Ordered by kind, which counts from 1, so new rows may only go at the end. A row without a fourth
// number leaves the mood alone.
constexpr Change CHANGES[] = {
    {5, 3, 2, 138},     // it grew a level
    {5, 3, 2, 131},     // an item made it stronger
    {1, 1, 0},          // an item in battle
    {3, 2, 1},          // a gym leader
    {1, 1, 0, 148},     // a machine taught it a move
    {2, 1, 1},          // a long walk
    {-3, -3, -5, 98},   // it was put into a box
    {-1, -1, -1, 108},  // it fainted
    {-5, -5, -10, 98},  // from poison
    {-5, -5, -10, 108}, // against somebody far too strong
    {-10, -10, -20, 0}, // it was traded away
};

struct Mood {
    std::string_view event;
    int modifier, mood;
};
constexpr Mood MOODS[] = {
    {"caught", 1, 133}, {"rod_cast", 2, 129}, {"refused_stone", 4, 130}, {"thunder", 5, 133}};

} // namespace

void CompanionFeelings::restore(const Stored& stored) {
    stored_ = stored;
    if (stored.emotion_modifier < 0 || stored.emotion_modifier > MODIFIERS) {
        stored_.emotion_modifier = 0;
    }
}

bool CompanionFeelings::concerns_all(int kind) {
    return kind == GYM_LEADER || kind == WALKING;
}

void CompanionFeelings::change(int kind) {
    if (kind < 1 || kind > std::ssize(CHANGES)) {
        return;
    }
    const Change& change = CHANGES[kind - 1];
    const int happiness = stored_.happiness, mood = stored_.mood;
    // Growth slows as happiness rises: a new level turns 99 into 104, but 100 into 103.
    stored_.happiness = happiness + (happiness < 100   ? change.below_100
                                     : happiness < 200 ? change.below_200
                                                       : change.above);
    // A bad event can only lower the mood and a good one only raise it, so a small joy never
    // spoils a greater one.
    if (change.mood < NEUTRAL) {
        stored_.mood = std::min(mood, change.mood);
    } else if (change.mood > NEUTRAL && stored_.emotion_modifier == 0) {
        stored_.mood = std::max(mood, change.mood);
    }
}

void CompanionFeelings::set_mood(std::string_view event) {
    const auto* found = std::ranges::find(MOODS, event, &Mood::event);
    if (found != std::end(MOODS)) {
        stored_.emotion_modifier = found->modifier;
        stored_.mood = found->mood;
    }
}

void CompanionFeelings::raise_mood_after_battle() {
    stored_.mood = std::max<int>(stored_.mood, MOOD_AFTER_BATTLE);
}

void CompanionFeelings::step() {
    const int mood = stored_.mood;
    // One point towards NEUTRAL from either side, and none once it is there.
    stored_.mood = mood + (mood < NEUTRAL) - (mood > NEUTRAL);
    if (stored_.mood == NEUTRAL) {
        stored_.emotion_modifier = 0;
    }
}

} // namespace tavrel
