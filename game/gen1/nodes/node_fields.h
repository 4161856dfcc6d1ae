#pragma once

#include "game/core/record.h"

/// The fields of script nodes and of the rows within them, each with its name in stored scripts and
/// what it reads as when it is absent.
///
/// Where one name holds different things in different operations, it has a field for each: FROM is
/// an address, FROM_NAME a word. has() tells which one a record has.
namespace tavrel::Node {

struct Number {
    std::string_view name;
    int fallback = 0;
};
struct Flag {
    std::string_view name;
    bool fallback = false;
};
struct Text {
    std::string_view name;
};
struct Entries {
    std::string_view name;
};
struct Row {
    std::string_view name;
};

int read(const Record& row, const Number& field);
bool read(const Record& row, const Flag& field);
std::string read(const Record& row, const Text& field);
const List& read(const Record& row, const Entries& field);
const Record& read(const Record& row, const Row& field);

bool has(const Record& row, const Number& field);
bool has(const Record& row, const Flag& field);
bool has(const Record& row, const Text& field);
bool has(const Record& row, const Entries& field);
bool has(const Record& row, const Row& field);

/// A field with its value, as lists in braces hold them.
struct Filled {
    Filled(const Number& field, int number) : name(field.name), value(number) {}
    Filled(const Flag& field, bool flag) : name(field.name), value(flag) {}
    Filled(const Text& field, std::string_view text) : name(field.name), value(text) {}
    Filled(const Entries& field, List list) : name(field.name), value(std::move(list)) {}
    Filled(const Row& field, Record row) : name(field.name), value(std::move(row)) {}

    std::string_view name;
    Value value;
};

/// A row within a node: `row({{Node::Y, 4}, {Node::X, 9}})`.
Record row(std::initializer_list<Filled> fields);

// clang-format off
// Numbers
inline constexpr Number
    ADDRESS{"address"}, AMOUNT{"amount"}, AXIS{"axis"}, BADGE{"badge"}, BANK{"bank"},
    BATTLE_TYPE{"battle_type"}, BELOW{"below"}, BIT{"bit"}, BLOCK{"block"}, BUFFER{"buffer"},
    BYTE{"byte"}, CAN{"can"}, CLASS{"class"}, COINS{"coins"}, COMMAND{"command"}, COUNT{"count"},
    DIRECTION{"direction"}, EMOTE_KIND{"kind"}, FACING{"facing"}, FIRST{"first"}, FLAG{"flag"}, FLAGS{"flags"}, FLOOR{"floor"},
    FRAMES{"frames"}, FROM{"from"}, HEIGHT{"height"}, HIDDEN_ITEM{"hidden"}, INDEX{"index"},
    INDEX_OFFSET{"index_offset"}, INDEX_SOURCE{"index_source"}, ITEM{"item"}, LEVEL{"level"},
    LUCKY_INDEX{"lucky_index"}, MAP{"map"}, MASK{"mask"}, MODE{"mode"}, NUMBER{"number", 1},
    OBJECT{"object"}, OBJECT_FROM{"object_from"}, OBJECT_OFFSET{"object_offset"}, OFFSET{"offset"},
    PAST_X{"past_x"}, PAST_Y{"past_y"}, PERSPECTIVE{"perspective"}, PRICE{"price"},
    REMAINING{"remaining"}, REQUIREMENT{"requirement"}, ROW{"row"}, ROW_SIZE{"row_size"},
    SCRATCH{"scratch"}, SCREEN{"screen"}, SHIFT{"shift"}, SNAPSHOT{"snapshot"}, SPECIES{"species"},
    STATUS{"status"}, STEPS{"steps"}, STEPS_OFFSET{"steps_offset"}, TABLE{"table"},
    TARGET{"target"}, TEXT_ID{"text"}, TILE{"tile"}, TILESET{"tileset"}, TO{"to"},
    TRADE_ID{"trade_id"}, VALUE{"value"}, WARP{"warp"}, WIDTH{"width"}, X{"x"}, Y{"y"},
    Y_ADJUST{"y_adjust"};

/// Where in the dump a place lies that gives something: the key by which it is known for good.
inline constexpr Number SITE{"at"};

// What holds or does not; ON is the value of a companion that follows or is drawn
inline constexpr Flag
    AFTER_TEST{"after_test"}, ANSWERED{"answered"}, ENGINE{"engine"}, HIDDEN{"hidden"}, MUSIC{"music"}, ON{"value"}, PRESS{"press", true}, PREVIEW{"preview"},
    PROMPTS{"prompt"}, RANDOM{"random"}, REDRAW{"redraw", true}, REFRESH{"refresh"}, ROLLED{"rolled"}, SET{"set"},
    WAIT{"wait"}, WHOLE{"whole"};

// Texts and names
inline constexpr Text
    AXIS_NAME{"axis"}, BADGE_NAME{"badge"}, FADE{"fade"}, FROM_NAME{"from"}, KIND{"kind"}, LOST{"lost"}, NAME{"name"},
    NUMBER_FROM{"number_from"}, OUTCOME{"outcome"}, PAGE{"page"}, PROMPT{"prompt"},
    ROUTINE{"routine"}, SPECIAL{"special"}, TEST{"test"}, TEXT{"text"}, WHAT{"what"},
    WHICH{"which"}, WHO{"who"}, WON{"won"};

// Lists
inline constexpr Entries
    ALL{"all"}, AT{"at"}, BYTES{"bytes"}, CELLS{"cells"}, CLEAR{"clear"}, CURSOR{"cursor"},
    EITHER{"either"}, ENTRIES{"entries"}, FILTER{"filter"}, FLOORS{"floors"}, GRID{"grid"},
    ITEMS{"items"}, LABELS{"labels"}, MOVES{"moves"}, QUIT{"quit"}, REPLIES{"replies"},
    ROWS{"rows"}, TABLE_BYTES{"table"}, TEXTS{"texts"}, VELLDEX{"velldex"};

// Records
inline constexpr Row
    BOX{"box"}, END_TEXTS{"end_texts"}, ENTRIES_AT{"entries_at"}, FILL{"fill"};
// clang-format on

} // namespace tavrel::Node
