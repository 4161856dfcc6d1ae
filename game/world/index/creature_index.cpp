/*
 * Builds the list of species that an index screen scrolls through, and keeps a window and a cursor
 * on it. list() fills species_ for the chosen order and sets end_, where the cursor has to stop;
 * place_cursor() needs both to find the species opened last. The place in the list is scroll_ plus
 * cursor_, so a single move changes just one of them. A search that finds something swaps the list
 * for its matches and saves the former place, and as long as that is saved the window has
 * RESULT_ROWS rows instead of ROWS.
 */
#include "game/world/index/creature_index.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/state/world_state.h"

namespace tavrel {

/// What each generation's index can show.
struct CreatureIndex::Habits {
    static const Habits& of(const GameData& data);

    bool has_orders; ///< besides the old one
    bool knows_mods; ///< and lists the species that they add
    bool ends_blank; ///< with rows for nobody under a short list
};

const CreatureIndex::Habits& CreatureIndex::Habits::of(const GameData& data) {
    static constexpr Habits FIRST_GENERATION = {
        .has_orders = false, .knows_mods = false, .ends_blank = false};
    static constexpr Habits SECOND_GENERATION = {
        .has_orders = true, .knows_mods = true, .ends_blank = true};
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

CreatureIndex::CreatureIndex(const GameData& data, const Gen2WorldState& state, int order, int last)
    : data_(data),
      state_(state),
      habits_(Habits::of(data)),
      order_(!habits_.has_orders               ? int{OLD}
             : WorldValues::is_dex_mode(order) ? order
                                               : int{NEW}),
      last_(last) {
    list();
    place_cursor();
}

void CreatureIndex::list() {
    const CreatureData& creatures = data_.creatures();
    const auto count = static_cast<std::size_t>(creatures.species_count());
    species_.clear();
    if (order_ == OLD) {
        for (int number = 1; number <= creatures.species_count(); ++number) {
            species_.push_back(number);
        }
    } else {
        species_ = order_ == NEW ? creatures.dex_order_new() : creatures.dex_order_alpha();
        // Cuts the order table to the species count, or pads it with 0, so that the species of
        // mods follow right after that count.
        species_.resize(count);
    }
    if (habits_.knows_mods) {
        const std::vector<int> more = creatures.mod_species_numbers();
        species_.insert(species_.end(), more.begin(), more.end());
    }

    const auto seen = [&](int species) { return state_.has_seen_species(species); };
    if (order_ == A_TO_Z) {
        std::erase_if(species_, [&](int species) { return !seen(species); });
    }
    // Searching from the back finds the last species seen, and its distance to rend() is its place
    // plus one. With only 4 and 25 seen in the old order end_ becomes 25; with none seen it is 0.
    const auto last_seen = std::find_if(species_.rbegin(), species_.rend(), seen);
    end_ = static_cast<int>(species_.rend() - last_seen);
}

void CreatureIndex::place_cursor() {
    const auto end = species_.begin() + end_, found = std::find(species_.begin(), end, last_);
    const int position = found == end ? 0 : static_cast<int>(found - species_.begin());
    // The species goes on the top row unless the window would then run past end_. With end_ at 20,
    // place 5 gives scroll_ 5 and cursor_ 0, but place 15 gives 13 and 2.
    scroll_ = std::min(position, std::max(end_ - ROWS, 0));
    cursor_ = position - scroll_;
}

bool CreatureIndex::set_order(int order) {
    if (order == order_) {
        return false;
    }
    order_ = order;
    list();
    place_cursor();
    return true;
}

int CreatureIndex::species_at(int position) const {
    // Places outside the list give 0, which rows() relies on when the window is longer than the
    // list.
    return position >= 0 && position < std::ssize(species_)
               ? species_[static_cast<std::size_t>(position)]
               : 0;
}

bool CreatureIndex::seen() const {
    return state_.has_seen_species(species());
}

bool CreatureIndex::caught() const {
    return state_.has_caught_species(species());
}

std::vector<IndexRow> CreatureIndex::rows() const {
    std::vector<IndexRow> rows;
    const int shown = habits_.ends_blank ? height() : std::min(height(), end_);
    for (int row = 0; row < shown; ++row) {
        const int species = species_at(scroll_ + row);
        rows.push_back(
            {species, state_.has_seen_species(species), state_.has_caught_species(species)});
    }
    return rows;
}

bool CreatureIndex::move(Button direction) {
    // Zero or less when everything fits in the window, in which case neither LEFT nor RIGHT turns
    // a page.
    const int last_page = end_ - height();
    switch (direction) {
        case Button::UP:
            if (cursor_ > 0) {
                --cursor_;
            } else if (scroll_ > 0) {
                --scroll_;
            } else {
                return false;
            }
            return true;
        case Button::DOWN:
            // The limit is end_ and not the size of species_, so unseen species after the last
            // seen one can't be reached.
            if (position() + 1 >= end_) {
                return false;
            }
            // The cursor first walks down to the bottom row, and from there on the list scrolls
            // under it.
            ++(cursor_ + 1 < height() ? cursor_ : scroll_);
            return true;
        case Button::LEFT:
            if (last_page <= 0 || scroll_ == 0) {
                return false;
            }
            scroll_ = std::max(scroll_ - height(), 0);
            return true;
        case Button::RIGHT:
            if (last_page <= 0) {
                return false;
            }
            // Stops where the bottom row holds the last entry: with end_ 20 and seven rows,
            // scroll_ goes from 10 to 13, not 17. The cursor keeps its row.
            scroll_ = std::min(scroll_ + height(), last_page);
            return true;
        default:
            return false;
    }
}

bool CreatureIndex::step(Button direction) {
    const int scroll = scroll_, cursor = cursor_;
    // Meant for UP and DOWN, which return false at the edge of the list and so end the loop. If no
    // seen species comes before the edge, the old place is put back below.
    while (move(direction)) {
        if (seen()) {
            open_entry();
            return true;
        }
    }
    scroll_ = scroll;
    cursor_ = cursor;
    return false;
}

void CreatureIndex::show(int species) {
    const auto found = std::ranges::find(species_, species);
    if (found != species_.end()) {
        // Not held to the last page as in place_cursor(), so rows after the end of the list may
        // come into the window.
        scroll_ = static_cast<int>(found - species_.begin());
        cursor_ = 0;
    }
}

int CreatureIndex::search(std::span<const int> types) {
    std::vector<int> found;
    std::ranges::copy_if(species_, std::back_inserter(found), [&](int species) {
        const auto& own = data_.creatures().species(species).types;
        return state_.has_caught_species(species) && std::ranges::all_of(types, [&](int type) {
                   return std::ranges::find(own, type) != own.end();
               });
    });
    if (!found.empty()) {
        // Saved only when something was found, because a saved place also switches height() to the
        // results. It includes last_, since entries opened among the results change it.
        before_search_ = {scroll_, cursor_, last_};
        species_ = std::move(found);
        end_ = static_cast<int>(species_.size());
        scroll_ = cursor_ = 0;
        return end_;
    }
    return 0;
}

void CreatureIndex::end_search() {
    if (before_search_) {
        scroll_ = before_search_->scroll;
        cursor_ = before_search_->cursor;
        last_ = before_search_->last;
        before_search_.reset();
        // Rebuilds species_ and end_ from the current order but leaves scroll_ and cursor_ alone,
        // so the place restored above fits the full list again.
        list();
    }
}

} // namespace tavrel
