/*
 * Puts together the pages of a rating: a greeting if it is asked for on a PC, the counts of
 * species, and an opinion chosen by the number caught. rate_index() takes the numbers from the
 * world state and the texts from the household data, and has fill_index_counts() fill the page of
 * counts. If the data has no ratings, the result has no pages and zero counts.
 */
#include "game/world/rules/index_rating.h"

#include <algorithm>

#include "game/core/record.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/text/number_text.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/state/world_state.h"

namespace tavrel {

std::string fill_index_counts(const std::string& text, const IndexRating& rating) {
    // Either blank may be one for numbers, which are aligned there, or one for names.
    const bool number_first =
        text.find(Gen2TextStream::NUMBER_MARKER) < text.find(Gen2TextStream::RAM_MARKER);
    // The first marker decides the form of the seen count, and the caught count is offered in both
    // forms. A marker that is absent is found at npos, the largest position, so it never counts as
    // first.
    return filled(
        text, {number_first ? Filling::digits(padded_number(rating.seen, 3))
                            : Filling(std::to_string(rating.seen)),
               std::to_string(rating.caught), Filling::digits(padded_number(rating.caught, 3))});
}

IndexRating rate_index(const GameData& data, const Gen2WorldState& state, bool on_pc) {
    const HouseholdData& household = data.household();
    const List& ratings = household.hollick_ratings();
    if (ratings.empty()) {
        return {};
    }
    const WorldValues& values = state.values();
    IndexRating rating{.seen = values.seen_species.size(), .caught = values.caught_species.size()};
    if (on_pc) {
        rating.pages.push_back(household.hollick_pc_text("level"));
    }
    rating.pages.push_back(fill_index_counts(household.hollick_pc_text("counts"), rating));

    // Added to the count, this moves the limits down: with 1, nine caught species are judged as 10
    // and no longer fit a threshold of 9.
    const int reached = rating.caught + CreatureHabits::of(data).ratings_end_early;
    const auto row = std::ranges::find_if(ratings, [&](const Value& row) {
        // The first row that fits wins, so the rows have to stand in rising order of their
        // thresholds.
        return reached <= small_int_of(as_record(row), "threshold", -1);
    });
    // With the creatures of mods one may have more than the last is meant for.
    const Record& opinion = as_record(row == ratings.end() ? ratings.back() : *row);
    rating.sfx = small_int_of(opinion, "sfx", -1);
    rating.pages.push_back(text_of(opinion, "text"));
    return rating;
}

} // namespace tavrel
