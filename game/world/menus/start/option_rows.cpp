/*
 * The OPTION menu as tables: a row joins a label, the words for its values and a `Setting`, which
 * reads an option as an index and steps it. The layout picks one table, and cursor, stepping and
 * drawing then work on whichever was picked. Options are changed in place, with no copy to confirm
 * or undo. Saving is left to the caller, who learns from `adjust` whether there is anything to
 * save.
 */
#include "game/world/menus/start/option_rows.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "game/data/game_data.h"
#include "game/options/options.h"
#include "game/rom/rom_registry.h"

namespace tavrel {
namespace {

// Reduces any distance to its direction: -5 gives 0 - 1 = -1, and 0 stays 0.
constexpr int step_of(int delta) {
    return (delta > 0) - (delta < 0);
}

// A choice of one setting as a number, and how it changes.

struct Setting {
    // `choice` gives an index that is always within the row's values; `step` tells whether the
    // option changed. Both are null in the CANCEL row, so callers must test them.
    int (*choice)(const Gen2Options&);
    bool (*step)(Gen2Options&, int direction);
};

// A number from 0 to `COUNT` - 1 that wraps at both ends.
template <auto Field, int COUNT>
constexpr Setting ROUND = {
    [](const Gen2Options& options) { return std::clamp(options.*Field, 0, COUNT - 1); },
    [](Gen2Options& options, int direction) {
        // A stored value out of range is first brought to the nearest end, as it is when shown:
        // with a `COUNT` of 3, a stored 9 counts as 2, and a step to the right gives 0. Adding
        // `COUNT` keeps a step to the left from 0 positive: (0 - 1 + 3) % 3 = 2.
        const int choice = std::clamp(options.*Field, 0, COUNT - 1);
        options.*Field = (choice + direction + COUNT) % COUNT;
        return true;
    }};

/// `FIRST`: the value that stands first.
template <auto Field, bool FIRST>
constexpr Setting SWITCH = {
    [](const Gen2Options& options) { return options.*Field == FIRST ? 0 : 1; },
    [](Gen2Options& options, int) {
        // With two values, left and right come to the same, so the direction is ignored.
        options.*Field = !(options.*Field);
        return true;
    }};

/// The first generation's text speeds do not wrap.
constexpr Setting GEN1_SPEED = {ROUND<&Gen2Options::text_speed, 3>.choice,
                                [](Gen2Options& options, int direction) {
                                    const int speed = std::clamp(options.text_speed, 0, 2);
                                    const int next = std::clamp(speed + direction, 0, 2);
                                    options.text_speed = next;
                                    // At an end the step changes nothing and says so: right from 2
                                    // stays 2 and gives false, where `TEXT_SPEED` would go on to
                                    // 0.
                                    return next != speed;
                                }};

constexpr Setting TEXT_SPEED = ROUND<&Gen2Options::text_speed, 3>;
constexpr Setting PRINT =
    ROUND<&Gen2Options::printer_brightness, std::size(Gen2Options::PRINTER_BRIGHTNESS)>;
constexpr Setting FRAME = ROUND<&Gen2Options::textbox_frame, Gen2Options::FRAME_COUNT>;
constexpr Setting EARPHONE = ROUND<&Gen2Options::earphone, Gen2Options::EARPHONE_COUNT>;
constexpr Setting SCENE = SWITCH<&Gen2Options::battle_scene, true>;
// Here false stands first, matching SHIFT before SET; in the other switches true does.
constexpr Setting STYLE = SWITCH<&Gen2Options::battle_style_set, false>;
constexpr Setting STEREO = SWITCH<&Gen2Options::stereo, true>;
constexpr Setting ACCOUNT = SWITCH<&Gen2Options::menu_account, true>;

// Words are found by the index from `choice`, so each list must keep the order and the number of
// its setting's values.
constexpr std::string_view SPEEDS[] = {"FAST", "MID", "SLOW"};
constexpr std::string_view ON_OFF[] = {"ON", "OFF"};
constexpr std::string_view STYLES[] = {"SHIFT", "SET"};
constexpr std::string_view SOUNDS[] = {"STEREO", "MONO"};
constexpr std::string_view SHADES[] = {"LIGHTEST", "LIGHTER", "NORMAL", "DARKER", "DARKEST"};
constexpr std::string_view FRAMES[] = {"TYPE 1", "TYPE 2", "TYPE 3", "TYPE 4",
                                       "TYPE 5", "TYPE 6", "TYPE 7", "TYPE 8"};
static_assert(std::size(FRAMES) == Gen2Options::FRAME_COUNT);

// This edition prints all values of a row at once as one line, and only the arrow moves. Each list
// therefore holds a single string.
constexpr std::string_view GEN1_SPEEDS[] = {" FAST  MEDIUM SLOW"};
constexpr std::string_view GEN1_ON_OFF[] = {" ON       OFF"};
constexpr std::string_view GEN1_STYLES[] = {" SHIFT    SET"};
// The columns match where the words start in the lines above: FAST at 1, MEDIUM at 7, SLOW at 14;
// ON and SHIFT at 1, OFF and SET at 10. Changing the spaces there means changing these too.
constexpr int SPEED_COLUMNS[] = {1, 7, 14}, SWITCH_COLUMNS[] = {1, 10}, CANCEL_COLUMN[] = {1};

// Shorter words clear what stood there.
constexpr std::string_view OSTRIN_SPEEDS[] = {"FAST", "MID ", "SLOW"};
constexpr std::string_view OSTRIN_ON_OFF[] = {"ON ", "OFF"};
constexpr std::string_view OSTRIN_STYLES[] = {"SHIFT", "SET  "};
constexpr std::string_view OSTRIN_SOUNDS[] = {"MONO     ", "EARPHONE1", "EARPHONE2", "EARPHONE3"};
constexpr std::string_view OSTRIN_SHADES[] = {"LIGHTEST", "LIGHTER ", "NORMAL  ", "DARKER  ",
                                              "DARKEST "};

} // namespace

// A row owns nothing: its label, values and columns are views of constants that last as long as
// the program.
struct Gen2WorldOptionsMenu::Row {
    std::string_view label;
    std::span<const std::string_view> values{};
    Setting setting{};
    std::span<const int> columns{}; ///< first generation: of the arrow, by choice
    Point place{};                  ///< its third edition: of the value, and the row of the label
};

// The tables are static because the menu keeps the returned span. CANCEL must stay last in each,
// since `on_cancel` knows it by its position alone.
std::span<const Gen2WorldOptionsMenu::Row> Gen2WorldOptionsMenu::rows_of(Layout layout) {
    static constexpr Row QUENLOE[] = {
        {"TEXT SPEED", SPEEDS, TEXT_SPEED}, {"BATTLE SCENE", ON_OFF, SCENE},
        {"BATTLE STYLE", STYLES, STYLE},    {"SOUND", SOUNDS, STEREO},
        {"PRINT", SHADES, PRINT},           {"MENU ACCOUNT", ON_OFF, ACCOUNT},
        {"FRAME", FRAMES, FRAME},           {"CANCEL"},
    };
    static constexpr Row GEN1[] = {
        {"TEXT SPEED", GEN1_SPEEDS, GEN1_SPEED, SPEED_COLUMNS},
        {"BATTLE ANIMATION", GEN1_ON_OFF, SCENE, SWITCH_COLUMNS},
        {"BATTLE STYLE", GEN1_STYLES, STYLE, SWITCH_COLUMNS},
        {"CANCEL", {}, {}, CANCEL_COLUMN},
    };
    static constexpr Row OSTRIN[] = {
        {"TEXT SPEED :", OSTRIN_SPEEDS, TEXT_SPEED, {}, {14, 2}},
        {"ANIMATION  :", OSTRIN_ON_OFF, SCENE, {}, {14, 4}},
        {"BATTLESTYLE:", OSTRIN_STYLES, STYLE, {}, {14, 6}},
        {"SOUND:", OSTRIN_SOUNDS, EARPHONE, {}, {8, 8}},
        {"PRINT:", OSTRIN_SHADES, PRINT, {}, {8, 10}},
        {"CANCEL", {}, {}, {}, {0, 16}},
    };
    return layout == Layout::GEN1     ? std::span<const Row>(GEN1)
           : layout == Layout::OSTRIN ? OSTRIN
                                      : std::span<const Row>(QUENLOE);
}

Gen2WorldOptionsMenu::Layout Gen2WorldOptionsMenu::layout_for(const GameData& data) {
    // The generation is asked first, so every cartridge outside the first gets the same layout,
    // and the id matters only within the first.
    return data.generation() != RomRegistry::GEN1 ? Layout::QUENLOE
           : data.id() == RomRegistry::OSTRIN     ? Layout::OSTRIN
                                                  : Layout::GEN1;
}

Gen2WorldOptionsMenu::Gen2WorldOptionsMenu(Gen2Options& options, Layout layout)
    : options_(options), layout_(layout), rows_(rows_of(layout)) {}

bool Gen2WorldOptionsMenu::on_cancel() const {
    return cursor_ == std::ssize(rows_) - 1;
}

void Gen2WorldOptionsMenu::move(int delta) {
    const int count = static_cast<int>(rows_.size());
    // One row at a time, however large `delta` is, so adding `count` once is enough: from row 0 of
    // 8, up gives (0 - 1 + 8) % 8 = 7.
    cursor_ = (cursor_ + step_of(delta) + count) % count;
}

bool Gen2WorldOptionsMenu::adjust(int delta) {
    const Setting& setting = rows_[static_cast<std::size_t>(cursor_)].setting;
    // The order matters: CANCEL has no `step` to call, so it is tested first. CANCEL, a zero
    // `delta` and a text speed already at its end all give false.
    return delta != 0 && setting.step && setting.step(options_, step_of(delta));
}

Layer Gen2WorldOptionsMenu::layer(const Gen2StartMenuPage& page) const {
    // CANCEL has no setting and counts as 0.
    const auto choice = [&](const Row& row) {
        return row.setting.choice ? row.setting.choice(options_) : 0;
    };
    // CANCEL has no words either, and the empty string keeps it from indexing an empty list.
    const auto value = [&](const Row& row) {
        return row.values.empty() ? std::string()
                                  : std::string(row.values[static_cast<std::size_t>(choice(row))]);
    };
    // The whole line of words goes to the page, and the choice selects a column for the arrow
    // instead of a word.
    if (layout_ == Layout::GEN1) {
        std::vector<Gen2StartMenuPage::Gen1Option> options;
        for (const Row& row : rows_) {
            options.push_back({.label = std::string(row.label),
                               .values = std::string(row.values.empty() ? "" : row.values[0]),
                               .columns = {row.columns.begin(), row.columns.end()},
                               .choice = choice(row),
                               .cancel = row.values.empty()});
        }
        return page.gen1_options(options, cursor_);
    }
    if (layout_ == Layout::OSTRIN) {
        std::vector<Gen2StartMenuPage::OstrinOption> options;
        for (const Row& row : rows_) {
            // The page takes the line before the column, the reverse of `Point`.
            options.push_back({std::string(row.label), value(row), row.place.y, row.place.x});
        }
        return page.ostrin_options(options, cursor_);
    }
    std::vector<Gen2StartMenuPage::Option> options;
    for (const Row& row : rows_) {
        options.push_back({std::string(row.label), value(row)});
    }
    return page.options(options, cursor_);
}

} // namespace tavrel
