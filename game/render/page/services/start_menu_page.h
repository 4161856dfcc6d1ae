#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/core/screen_frame.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/page_panel.h"

namespace tavrel {

class GameData;
class Gen2TextBox;

/// The START menu's list with what stands beside it, the dialogue that saves, and the OPTION menus.
/// Lists and dialogue are layers over the map, from the bottom up; OPTION menus fill the screen.
class Gen2StartMenuPage {
public:
    static constexpr int LABEL_CELLS = 17, VALUE_CELLS = 8;

    /// Null without a usable font.
    static std::unique_ptr<Gen2StartMenuPage> from_data(const GameData& data, int frame_style);

    /// What text boxes are drawn in at the moment; fewer than four colours are black and white.
    Palette palette;

    /// Rows that the list shows at once, and its box for so many. During the bug contest the list
    /// begins lower.
    static int visible_rows(bool contest = false);
    static Gen2MenuBox list_box(int rows, bool contest = false);

    struct Contest {
        std::string name; ///< of the caught creature, if there is one
        int level = 0, balls = 0;
    };
    struct Safari {
        int steps = 0, balls = 0;
        std::string steps_label, balls_label;
    };
    struct List {
        std::vector<std::string> labels;
        int first = 0, count = 0; ///< of a longer list: arrows say where it goes on
        int cursor = 0;
        bool hollow = false;            ///< another menu is open
        std::string description;        ///< of the chosen row, if the player wants it
        std::optional<Gen2MenuBox> box; ///< of another list that looks like this one
        std::optional<Contest> contest;
        std::optional<Safari> safari;
    };
    std::vector<Layer> list(const List& list) const;

    struct Save {
        bool info = true; ///< whether the summary is shown
        std::string player;
        int badges = 0;
        std::optional<int> caught; ///< without an index there is no count
        int hours = 0, minutes = 0;
        const Gen2TextBox* box = nullptr;
        int cursor = -1; ///< 0 YES, 1 NO, -1: nothing is asked
    };
    std::vector<Layer> save(const Save& save) const;

    struct Option {
        std::string label, value; ///< some rows have no value
    };
    Layer options(std::span<const Option> rows, int cursor) const;

    /// The first generation shows all values of a row side by side, with an arrow at each.
    struct Gen1Option {
        std::string label, values;
        std::vector<int> columns; ///< of the arrow, by choice
        int choice = 0;
        bool cancel = false;
    };
    Layer gen1_options(std::span<const Gen1Option> rows, int cursor) const;

    /// In its third edition a row says where it stands.
    struct OstrinOption {
        std::string label, value;
        int row = 0, column = 0; ///< the column is that of the value
    };
    Layer ostrin_options(std::span<const OstrinOption> rows, int cursor) const;

private:
    explicit Gen2StartMenuPage(std::shared_ptr<const Gen2MenuPage> menu) : menu_(std::move(menu)) {}

    class Panel;
    const Palette& ink() const { return palette.size() < 4 ? Gen2MenuPage::ink() : palette; }

    std::shared_ptr<const Gen2MenuPage> menu_;
};

} // namespace tavrel
