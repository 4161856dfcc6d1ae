#pragma once

#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/input/button.h"
#include "game/render/page/naming_page.h"
#include "game/world/naming/naming_habits.h"

namespace tavrel {

class GameData;

/// The keyboard on which players, creatures, boxes and letters get their words: what is typed, and
/// where the cursor stands.
class NamingKeyboard {
public:
    using Kind = NamingView::Kind;
    using Command = NamingView::Command;

    NamingKeyboard(const GameData& data, Kind kind);

    /// Whether the cartridge has its letters.
    bool usable() const { return !keys().empty(); }

    void move(Button direction);

    /// Types the letter or obeys the word under the cursor. True on END.
    bool press();
    void erase();
    void go_to_end();
    void change_case() { upper_case_ = !upper_case_; }

    /// What was typed: as text, and for letters in codes with their line break.
    std::string text() const;
    Bytes codes() const;

    /// How a page shows it; prompt and icon are the owner's.
    NamingView view() const;

private:
    const std::vector<Bytes>& keys() const { return upper_case_ ? upper_ : lower_; }
    int last_row() const { return static_cast<int>(keys().size()) - 1; }
    Command command() const;
    int letter() const; ///< under the cursor, or 0
    void move_across(int step);
    void type(int code);

    const NamingHabits& habits_;
    Kind kind_;
    int limit_, last_column_;
    std::vector<Bytes> upper_, lower_;
    bool upper_case_ = true;
    int row_ = 0, column_ = 0;
    int length_ = 0;
    Bytes entry_; ///< with its marks and its end
};

/// An entry that is empty, or in the second generation blank, gives way to another name.
std::string name_or(const GameData& data, const std::string& entered, std::string_view otherwise);

} // namespace tavrel
