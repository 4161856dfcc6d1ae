/*
 * Keeps a typed entry and a cursor on a grid of letters. Moving changes row and column, and
 * pressing either types the code found there or obeys a command that depends on the position. The
 * entry is a buffer of fixed size in which length_ is the next place to fill; typing and erasing
 * keep its marks, its end and a letter's line break in step with that number. Text, codes and the
 * view are all read from this buffer.
 */
#include "game/world/naming/naming_keyboard.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_save_mail.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

// These stand in the buffer only for display. codes() turns them into END before they get out.
constexpr std::uint8_t CURSOR_MARK = 242, FREE_MARK = 235;
constexpr std::uint8_t END = Gen2Text::TERMINATOR, LINE_BREAK = Gen2Text::NEXT_LINE;
constexpr int MAIL_BREAK = Gen2SaveMail::LINE_LENGTH;
constexpr int END_ROW = 4; ///< where the end is a letter among others

int limit_of(NamingKeyboard::Kind kind, int player_length) {
    switch (kind) {
        case NamingKeyboard::Kind::BOX:
            return 8;
        case NamingKeyboard::Kind::MAIL:
            return Gen2SaveMail::BUFFER_LENGTH;
        case NamingKeyboard::Kind::PLAYER:
            return player_length;
        case NamingKeyboard::Kind::CREATURE:
            break;
    }
    return 10;
}

} // namespace

// The buffer has one place more than the limit, so the code after the last letter still fits. With
// marks, an empty entry for 10 letters is a cursor mark, nine free marks and END.
NamingKeyboard::NamingKeyboard(const GameData& data, Kind kind)
    : habits_(NamingHabits::of(data)),
      kind_(kind),
      limit_(limit_of(kind, habits_.player_length)),
      last_column_(kind == Kind::MAIL ? 9 : 8),
      entry_(static_cast<std::size_t>(limit_) + 1, habits_.entry_has_marks ? FREE_MARK : END) {
    const auto [upper, lower] = habits_.letters[static_cast<std::size_t>(kind)];
    upper_ = data.texts().name_input_chars(upper);
    lower_ = data.texts().name_input_chars(lower);
    if (habits_.entry_has_marks) {
        entry_.front() = CURSOR_MARK;
        entry_.back() = END;
        if (kind == Kind::MAIL) {
            entry_[MAIL_BREAK] = LINE_BREAK;
        }
    }
}

NamingKeyboard::Command NamingKeyboard::command() const {
    // Without words the whole last row changes the case, and END is a single place in END_ROW.
    if (!habits_.last_row_has_words) {
        return row_ == last_row()                           ? Command::CASE
               : row_ == END_ROW && column_ == last_column_ ? Command::END
                                                            : Command::NONE;
    }
    // The words share the columns in threes: 0 to 2 change the case, 3 to 5 delete, and the rest
    // end the entry.
    return row_ < last_row() ? Command::NONE
           : column_ < 3     ? Command::CASE
           : column_ < 6     ? Command::DELETE
                             : Command::END;
}

int NamingKeyboard::letter() const {
    // Rows may be missing or shorter than the cursor's range. Such places give 0, which press()
    // does not type.
    if (row_ >= std::ssize(keys())) {
        return 0;
    }
    const Bytes& row = keys()[static_cast<std::size_t>(row_)];
    const auto place = static_cast<std::size_t>(column_ * habits_.letter_width);
    return place < row.size() ? row[place] : 0;
}

void NamingKeyboard::move(Button direction) {
    const int rows = last_row() + 1;
    switch (direction) {
        case Button::UP:
        case Button::DOWN:
            // Adding rows - 1 goes one up without a negative remainder: with 6 rows, row 0 goes to
            // (0 + 5) % 6 = 5.
            row_ = (row_ + (direction == Button::UP ? rows - 1 : 1)) % rows;
            // The case row counts as one place, so the column is lost on entering it and on
            // leaving it downwards. Going up from it keeps column 0 as well, as nothing there can
            // change it.
            if (!habits_.last_row_has_words &&
                (row_ == last_row() || (row_ == 0 && direction == Button::DOWN))) {
                column_ = 0;
            }
            break;
        case Button::LEFT:
            move_across(-1);
            break;
        case Button::RIGHT:
            move_across(1);
            break;
        default:
            break;
    }
}

void NamingKeyboard::move_across(int step) {
    if (row_ < last_row()) {
        column_ = (column_ + step + last_column_ + 1) % (last_column_ + 1);
    } else if (habits_.last_row_has_words) {
        // Moves by whole words and relies on CASE, DELETE and END following each other in Command.
        // From column 4, word 1, a step right gives word 2 and column 6; one more wraps to column
        // 0.
        constexpr int WORDS = 3, WORD_COLUMNS = 3;
        const int word = static_cast<int>(command()) - static_cast<int>(Command::CASE);
        column_ = (word + step + WORDS) % WORDS * WORD_COLUMNS;
    }
}

bool NamingKeyboard::press() {
    switch (command()) {
        case Command::CASE:
            change_case();
            return false;
        case Command::DELETE:
            erase();
            return false;
        case Command::END:
            return true;
        case Command::NONE:
            break;
    }
    // A full entry takes no more letters, which keeps type() inside the buffer.
    if (const int code = letter(); code > 0 && length_ < limit_) {
        type(code);
    }
    return false;
}

void NamingKeyboard::type(int code) {
    entry_[static_cast<std::size_t>(length_++)] = static_cast<std::uint8_t>(code);
    std::uint8_t& next = entry_[static_cast<std::size_t>(length_)];
    if (!habits_.entry_has_marks) {
        next = END;
    }
    // A full entry gets no cursor mark, so its closing END stays, and the cursor jumps to where A
    // finishes.
    if (length_ == limit_) {
        go_to_end();
    } else if (habits_.entry_has_marks) {
        next = CURSOR_MARK;
    }
    // The break takes a place of its own. Once the first line is full, length_ steps over it, so
    // the next letter starts the second line.
    if (kind_ == Kind::MAIL && length_ == MAIL_BREAK) {
        next = LINE_BREAK;
        entry_[static_cast<std::size_t>(++length_)] = CURSOR_MARK;
    }
}

void NamingKeyboard::erase() {
    if (length_ == 0) {
        return;
    }
    const auto clear_last = [this] {
        const auto place = static_cast<std::size_t>(--length_);
        entry_[place] = habits_.entry_has_marks ? CURSOR_MARK : END;
        // The old cursor mark becomes a free place. After a full entry END stands there instead
        // and must stay.
        if (entry_[place + 1] == CURSOR_MARK) {
            entry_[place + 1] = FREE_MARK;
        }
    };
    clear_last();
    // Reached when the first letter place of the second line was empty: the first call stepped
    // back onto the break, the second removes the letter before it. The break is then written
    // again, because it was overwritten by the cursor mark.
    if (kind_ == Kind::MAIL && length_ == MAIL_BREAK) {
        clear_last(); // the break goes with the letter before it
        entry_[MAIL_BREAK] = LINE_BREAK;
    }
}

// Both targets are places where command() answers END, so the next press finishes.
void NamingKeyboard::go_to_end() {
    row_ = habits_.last_row_has_words ? last_row() : END_ROW;
    column_ = last_column_;
}

// Has limit_ codes however little was typed, without the closing END of the buffer.
Bytes NamingKeyboard::codes() const {
    Bytes codes(entry_.begin(), entry_.begin() + limit_);
    std::ranges::replace_if(
        codes, [](int code) { return code == CURSOR_MARK || code == FREE_MARK; }, END);
    return codes;
}

std::string NamingKeyboard::text() const {
    return habits_.decode(entry_, 0, length_);
}

NamingView NamingKeyboard::view() const {
    // With marks the free places are shown too; otherwise only what was typed.
    const int seen = habits_.entry_has_marks ? limit_ : length_;
    return {.kind = kind_,
            .entry = Bytes(entry_.begin(), entry_.begin() + seen),
            .max_length = limit_,
            .keys = keys(),
            .row = row_,
            .column = column_,
            .command = habits_.last_row_has_words ? command() : Command::NONE};
}

std::string name_or(const GameData& data, const std::string& entered, std::string_view otherwise) {
    // Three spaces give way to the other name only where blanks make no name. An empty entry does
    // so in both cases, as the search finds nothing in it.
    const bool blank = NamingHabits::of(data).blanks_make_no_name
                           ? entered.find_first_not_of(' ') == std::string::npos
                           : entered.empty();
    return blank ? std::string(otherwise) : entered;
}

} // namespace tavrel
