/*
 * Translates key numbers between Linux codes, Qt::Key values and the program's own numbers from
 * keys.h. One table serves both directions of the Linux translation and is searched from the
 * front, while Qt keys first go through three ranges computed by offset and then through a table
 * for the rest. Nothing here holds state, and a key without a match falls through to the last
 * return.
 */
#include "platform/key_codes.h"

#include <QtCore/qnamespace.h>

#include "game/input/keys.h"

namespace tavrel {

namespace {

// The numbers that LINUX_CODES gives for the Linux codes 12 and 13, named for use in QT_KEYS.
constexpr int MINUS = 45, EQUALS = 46;

struct Pair {
    int from, to;
};

// clang-format off
constexpr Pair LINUX_CODES[] = {
    {1, 41}, {2, 30}, {3, 31}, {4, 32}, {5, 33}, {6, 34}, {7, 35}, {8, 36}, {9, 37}, {10, 38},
    {11, 39}, {12, 45}, {13, 46}, {14, 42}, {15, 43}, {16, 20}, {17, 26}, {18, 8}, {19, 21},
    {20, 23}, {21, 28}, {22, 24}, {23, 12}, {24, 18}, {25, 19}, {26, 47}, {27, 48}, {28, 40},
    {29, 224}, {30, 4}, {31, 22}, {32, 7}, {33, 9}, {34, 10}, {35, 11}, {36, 13}, {37, 14},
    {38, 15}, {39, 51}, {40, 52}, {41, 53}, {42, 225}, {43, 49}, {44, 29}, {45, 27}, {46, 6},
    {47, 25}, {48, 5}, {49, 17}, {50, 16}, {51, 54}, {52, 55}, {53, 56}, {54, 229}, {55, 85},
    {56, 226}, {57, 44}, {58, 57}, {59, 58}, {60, 59}, {61, 60}, {62, 61}, {63, 62}, {64, 63},
    {65, 64}, {66, 65}, {67, 66}, {68, 67}, {69, 83}, {70, 71}, {71, 95}, {72, 96}, {73, 97},
    {74, 86}, {75, 92}, {76, 93}, {77, 94}, {78, 87}, {79, 89}, {80, 90}, {81, 91}, {82, 98},
    {83, 99}, {86, 100}, {87, 68}, {88, 69}, {96, 88}, {97, 228}, {98, 84}, {99, 70}, {100, 230},
    {102, 74}, {103, 82}, {104, 75}, {105, 80}, {106, 79}, {107, 77}, {108, 81}, {109, 78},
    {110, 73}, {111, 76}, {117, 103}, {119, 72}, {125, 227}, {126, 231}, {127, 101}, {183, 104},
    {184, 105}, {185, 106}, {186, 107}, {187, 108}, {188, 109}, {189, 110}, {190, 111}, {191, 112},
    {192, 113}, {193, 114}, {194, 115},
};

// Several Qt keys may share one result: Backtab is Tab with Shift held, and Plus sits on the key
// of Equal. Qt::Key_Shift and its like do not tell left from right, so they come out as the left
// key.
constexpr Pair QT_KEYS[] = {
    {Qt::Key_Return, keys::ENTER}, {Qt::Key_Escape, keys::ESCAPE},
    {Qt::Key_Backspace, keys::BACKSPACE}, {Qt::Key_Tab, keys::TAB}, {Qt::Key_Backtab, keys::TAB},
    {Qt::Key_Space, keys::SPACE}, {Qt::Key_Insert, keys::INSERT}, {Qt::Key_Home, keys::HOME},
    {Qt::Key_PageUp, keys::PAGE_UP}, {Qt::Key_Delete, keys::DELETE}, {Qt::Key_End, keys::END},
    {Qt::Key_PageDown, keys::PAGE_DOWN}, {Qt::Key_Right, keys::RIGHT}, {Qt::Key_Left, keys::LEFT},
    {Qt::Key_Down, keys::DOWN}, {Qt::Key_Up, keys::UP}, {Qt::Key_Enter, keys::KEYPAD_ENTER},
    {Qt::Key_Control, keys::LEFT_CONTROL}, {Qt::Key_Shift, keys::LEFT_SHIFT},
    {Qt::Key_Alt, keys::LEFT_ALT}, {Qt::Key_Meta, keys::LEFT_META},
    {Qt::Key_0, keys::DIGIT_0}, {Qt::Key_Minus, MINUS}, {Qt::Key_Equal, EQUALS},
    {Qt::Key_Plus, EQUALS},
};
// clang-format on

} // namespace

int key_of_linux_code(int code) {
    for (const Pair& pair : LINUX_CODES) {
        if (pair.from == code) {
            return pair.to;
        }
    }
    return keys::NONE;
}

// Each target occurs once in LINUX_CODES, so this exactly undoes key_of_linux_code(): 30 becomes 4
// there, and 4 becomes 30 here. A second pair with the same target would never be found.
int linux_code_of_key(int key) {
    for (const Pair& pair : LINUX_CODES) {
        if (pair.to == key) {
            return pair.from;
        }
    }
    return 0;
}

int key_of_qt_key(int qt_key) {
    // Qt numbers the letters in a row, so Qt::Key_C gives keys::A + 2.
    if (qt_key >= Qt::Key_A && qt_key <= Qt::Key_Z) {
        return keys::A + (qt_key - Qt::Key_A);
    }
    // 0 is left to the table: Qt has it before 1, while LINUX_CODES puts it after 9 (10 gives 38,
    // 11 gives 39).
    if (qt_key >= Qt::Key_1 && qt_key <= Qt::Key_9) {
        return keys::DIGIT_1 + (qt_key - Qt::Key_1);
    }
    if (qt_key >= Qt::Key_F1 && qt_key <= Qt::Key_F12) {
        return keys::F1 + (qt_key - Qt::Key_F1);
    }
    for (const Pair& pair : QT_KEYS) {
        if (pair.from == qt_key) {
            return pair.to;
        }
    }
    return keys::NONE;
}

} // namespace tavrel
