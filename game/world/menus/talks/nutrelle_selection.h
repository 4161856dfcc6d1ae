#pragma once

#include <string>
#include <vector>

namespace tavrel {

class GameData;
class Gen2WorldState;

/// Which nuts the ball maker gets, and how many: a list with a last row to leave it, then a number.
///
/// The first two editions take one nut a visit and their list goes round; the third shows four rows
/// and scrolls.
class Gen2WorldNutrelle {
public:
    struct Entry {
        int item = 0, ball = 0;
        std::string name;
        int quantity = 0; ///< at most 99
        bool operator==(const Entry&) const = default;
    };
    static std::vector<Entry> find_in_bag(const GameData& data, const Gen2WorldState& state);

    Gen2WorldNutrelle(const GameData& data, const Gen2WorldState& state);

    enum class Phase { SELECT_NUTRELLE, SELECT_QUANTITY, DONE };
    Phase phase() const { return phase_; }

    // The list

    const std::vector<Entry>& entries() const { return entries_; }
    int visible_rows() const;
    int scroll() const { return scroll_; }
    int cursor() const { return cursor_; } ///< among the visible rows, from 0
    const Entry* selected_entry() const;   ///< null for the last row
    void move(int steps);

    /// On a nut the question for the number follows, on the last row the end.
    void choose();
    void leave();

    // The number; `quantity` of 0 goes back to the list.

    void choose_quantity(int quantity);

    int item() const { return item_; } ///< 0: none was chosen
    int quantity() const { return quantity_; }

private:
    void finish(int item, int quantity);
    int rows() const { return static_cast<int>(entries_.size()) + 1; }

    bool one_at_a_time_;
    std::vector<Entry> entries_;
    Phase phase_ = Phase::SELECT_NUTRELLE;
    int scroll_ = 0, cursor_ = 0;
    int item_ = 0, quantity_ = 0;
};

} // namespace tavrel
