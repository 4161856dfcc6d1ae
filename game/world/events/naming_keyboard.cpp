/*
 * Holds the state of a keyboard on which a name or a mail is entered: the cursor, the case and the
 * codes typed so far. move() and press() change it, and press() tells when the entry is done;
 * view() hands the state to whoever draws it. The entry is a buffer of fixed length in which, in
 * the second generation, marks for the cursor and the free places stand among the letters. codes()
 * and text() give the result without those marks.
 */
#include "game/world/events/naming_keyboard.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_save_mail.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Drawn in the entry of the second generation, but never part of the result: codes() turns both
// into END.
constexpr std::uint8_t CURSOR_MARK = 242, FREE_MARK = 235;
constexpr std::uint8_t END = Gen2Text::TERMINATOR, LINE_BREAK = Gen2Text::NEXT_LINE;
constexpr int MAIL_BREAK = Gen2SaveMail::LINE_LENGTH;
constexpr int GEN1_END_ROW = 4;

/// The tables of letters, upper case and lower.
struct Tables {
    int upper, lower;
};
// The numbers pick tables from the game's data. In the second generation a box shares its lower
// case table with no other kind, while players and creatures use the same pair.
Tables tables_of(NamingKeyboard::Kind kind, bool gen1) {
    using enum NamingView::Kind;
    return gen1           ? Tables{0, 1}
           : kind == MAIL ? Tables{4, 5}
           : kind == BOX  ? Tables{3, 1}
                          : Tables{2, 0};
}

int limit_of(NamingKeyboard::Kind kind, bool gen1) {
    switch (kind) {
        case NamingKeyboard::Kind::BOX:
            return 8;
        case NamingKeyboard::Kind::MAIL:
            return Gen2SaveMail::BUFFER_LENGTH;
        case NamingKeyboard::Kind::PLAYER:
            return gen1 ? 7 : 10;
        case NamingKeyboard::Kind::CREATURE:
            break;
    }
    return 10;
}

} // namespace

// The entry has one place more than the limit, so there is always one after the last letter. The
// second generation starts as cursor, free places and END; mail also has its line break in place
// from the start.
NamingKeyboard::NamingKeyboard(const GameData& data, Kind kind)
    : gen1_(data.generation() == RomRegistry::GEN1),
      kind_(kind),
      limit_(limit_of(kind, gen1_)),
      last_column_(kind == Kind::MAIL ? 9 : 8),
      upper_(data.texts().name_input_chars(tables_of(kind, gen1_).upper)),
      lower_(data.texts().name_input_chars(tables_of(kind, gen1_).lower)),
      entry_(static_cast<std::size_t>(limit_) + 1, gen1_ ? END : FREE_MARK) {
    if (!gen1_) {
        entry_.front() = CURSOR_MARK;
        entry_.back() = END;
        if (kind == Kind::MAIL) {
            entry_[MAIL_BREAK] = LINE_BREAK;
        }
    }
}

// The second generation splits its last row into three words of three columns, with END taking the
// rest. In the first, the last row is the case switch and END is a single key at the end of row 4.
NamingKeyboard::Command NamingKeyboard::command() const {
    if (gen1_) {
        return row_ == last_row()                                ? Command::CASE
               : row_ == GEN1_END_ROW && column_ == last_column_ ? Command::END
                                                                 : Command::NONE;
    }
    return row_ < last_row() ? Command::NONE
           : column_ < 3     ? Command::CASE
           : column_ < 6     ? Command::DELETE
                             : Command::END;
}

// Rows of the second generation hold a letter at every other place, so column 3 reads place 6.
// Returns 0 where there is no letter, which press() ignores.
int NamingKeyboard::letter() const {
    if (row_ >= std::ssize(keys())) {
        return 0;
    }
    const Bytes& row = keys()[static_cast<std::size_t>(row_)];
    const auto place = static_cast<std::size_t>(gen1_ ? column_ : 2 * column_);
    return place < row.size() ? row[place] : 0;
}

void NamingKeyboard::move(Button direction) {
    const int rows = last_row() + 1;
    switch (direction) {
        case Button::UP:
        case Button::DOWN:
            row_ = (row_ + (direction == Button::UP ? rows - 1 : 1)) % rows;
            // The case row has a single key, so the column goes back to 0 there, and also on the
            // way down from it to the first row.
            if (gen1_ && (row_ == last_row() || (row_ == 0 && direction == Button::DOWN))) {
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
    } else if (!gen1_) {
        constexpr int WORDS = 3, WORD_COLUMNS = 3;
        // Steps by whole words, which needs CASE, DELETE and END to be consecutive in Command.
        // Right from column 7 is word 2 + 1, which wraps to 0 and column 0.
        const int word = static_cast<int>(command()) - static_cast<int>(Command::CASE);
        column_ = (word + step + WORDS) % WORDS * WORD_COLUMNS;
    }
}

// Returns true only when the entry is finished. Letters beyond the limit are dropped.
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
    if (const int code = letter(); code > 0 && length_ < limit_) {
        type(code);
    }
    return false;
}

void NamingKeyboard::type(int code) {
    entry_[static_cast<std::size_t>(length_++)] = static_cast<std::uint8_t>(code);
    std::uint8_t& next = entry_[static_cast<std::size_t>(length_)];
    if (gen1_) {
        next = END;
    }
    // A full entry sends the cursor to END and gets no cursor mark, so the END in the last place
    // survives.
    if (length_ == limit_) {
        go_to_end();
    } else if (!gen1_) {
        next = CURSOR_MARK;
    }
    // The break counts toward length_, so the length never rests on MAIL_BREAK itself.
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
        entry_[place] = gen1_ ? END : CURSOR_MARK;
        // At the limit the place behind holds END instead of the cursor, and must keep it.
        if (entry_[place + 1] == CURSOR_MARK) {
            entry_[place + 1] = FREE_MARK;
        }
    };
    clear_last();
    // The first call has just wiped the break, so the second takes the letter before it and the
    // break is written back.
    if (kind_ == Kind::MAIL && length_ == MAIL_BREAK) {
        clear_last(); // the break goes with the letter before it
        entry_[MAIL_BREAK] = LINE_BREAK;
    }
}

void NamingKeyboard::go_to_end() {
    row_ = gen1_ ? GEN1_END_ROW : last_row();
    column_ = last_column_;
}

// In mail the line break keeps its place even if the message ends before it.
Bytes NamingKeyboard::codes() const {
    Bytes codes(entry_.begin(), entry_.begin() + limit_);
    std::ranges::replace_if(
        codes, [](int code) { return code == CURSOR_MARK || code == FREE_MARK; }, END);
    return codes;
}

std::string NamingKeyboard::text() const {
    return gen1_ ? Gen1Text::decode(entry_, 0, length_) : Gen2Text::decode(entry_, 0, length_);
}

// The first generation shows just what is typed and no chosen word; the second shows the whole
// entry with its marks.
NamingView NamingKeyboard::view() const {
    return {.kind = kind_,
            .entry = Bytes(entry_.begin(), entry_.begin() + (gen1_ ? length_ : limit_)),
            .max_length = limit_,
            .keys = keys(),
            .row = row_,
            .column = column_,
            .command = gen1_ ? Command::NONE : command()};
}

// Three spaces count as a name in the first generation, but are replaced in the second.
std::string name_or(const std::string& entered, std::string_view otherwise, int generation) {
    const bool blank = generation == RomRegistry::GEN1
                           ? entered.empty()
                           : entered.find_first_not_of(' ') == std::string::npos;
    return blank ? std::string(otherwise) : entered;
}

} // namespace tavrel
