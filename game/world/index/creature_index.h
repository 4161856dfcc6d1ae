#pragma once

#include <optional>
#include <span>
#include <vector>

#include "game/gen2/layout/creatures/creatures.h"
#include "game/input/button.h"
#include "game/render/page/creatures/index_view.h"

namespace tavrel {

class GameData;
class Gen2WorldState;

/// The species of the creature index in their order, the rows in sight and the cursor among them.
class CreatureIndex {
public:
    /// As WorldValues::last_dex_mode has it. The first generation always has the old one.
    enum Order : int {
        NEW = Gen2Layout::DEXMODE_NEW,
        OLD = Gen2Layout::DEXMODE_OLD,
        A_TO_Z = Gen2Layout::DEXMODE_ABC
    };
    static constexpr int ROWS = 7, RESULT_ROWS = 4;

    /// Opens with the cursor on the species that was looked at last; 0 for none.
    CreatureIndex(const GameData& data, const Gen2WorldState& state, int order, int last = 0);

    int order() const { return order_; }
    bool set_order(int order); ///< false if it is that one already

    std::vector<IndexRow> rows() const; ///< those in sight; species 0 for an empty one
    int cursor() const { return cursor_; }
    int position() const { return scroll_ + cursor_; } ///< of the cursor in the whole list
    int end() const { return end_; }                   ///< of the list: after the last one seen

    /// The one under the cursor.
    int species() const { return species_at(position()); }
    bool seen() const;
    bool caught() const;

    /// Up and down by one, left and right by a page; false if nothing moves.
    bool move(Button direction);

    /// Up or down to the next species that was seen.
    bool step(Button direction);

    /// Puts a species on the first row, wherever that is.
    void show(int species);

    /// The species whose entry was open last.
    int last() const { return last_; }
    void open_entry() { last_ = species(); }

    /// Lists only those caught that have all of these types; their number. Where nobody has, the
    /// list stays as it is.
    int search(std::span<const int> types);
    void end_search();

private:
    struct Habits;
    struct Place {
        int scroll = 0, cursor = 0, last = 0;
    };

    void list();
    void place_cursor();
    int species_at(int position) const;
    int height() const { return before_search_ ? RESULT_ROWS : ROWS; }

    const GameData& data_;
    const Gen2WorldState& state_;
    const Habits& habits_;
    int order_;
    int last_;

    std::vector<int> species_;
    int end_ = 0, scroll_ = 0, cursor_ = 0;
    std::optional<Place> before_search_;
};

} // namespace tavrel
