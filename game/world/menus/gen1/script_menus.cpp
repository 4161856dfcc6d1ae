/*
 * Shows menus that a script asks for and puts the chosen row into an answer shared with the
 * caller. PlacedMenu draws windows with a cursor that may run through a grid; NameList reuses the
 * scrolling list for plain names. Both report a row from 0, or -1 when the player backs out, and
 * write it before the screen is left, so the answer is there when the script goes on.
 */
#include <algorithm>

#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/world/menus/gen1/counters.h"
#include "game/world/menus/gen1/list_menu.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {
namespace {

/// Windows, rows and a question wherever a script wants them.
class PlacedMenu : public SpeakingPart {
public:
    PlacedMenu(MenuScreen& menu, requests::ScriptMenu request, SharedAnswer answer)
        : SpeakingPart(menu),
          request_(std::move(request)),
          answer_(std::move(answer)),
          page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {
        // The question begins printing at once; until it is finished, layers leaves out the
        // windows.
        say(request_.text, request_.fast_text ? LetterSpeed::ACCELERATED : LetterSpeed::INSTANT);
    }

    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers;
        if (const Gen2TextBox* question = words()) {
            layers.push_back(question->layer());
        }
        if (page_ && !is_speaking()) {
            // Once a choice is held, its row is drawn in place of the cursor, and the last
            // argument tells the page so. After B the held row is -1.
            for (const PagePanel& panel : page_->gen1_script_menu(
                     request_.menu, held_ ? *held_ : cursor_, held_.has_value())) {
                layers.push_back(panel.layer());
            }
        }
        add_over(layers, menu(), over);
        return layers;
    }

private:
    bool act(Button button) override {
        if (button == Button::A || button == Button::B) {
            choose(button == Button::A ? cursor_ : -1);
        } else {
            move(VellButton::vector(button));
        }
        return true;
    }

    int rows() const { return static_cast<int>(list_of(request_.menu, "rows").size()); }

    /// In a grid each column goes its own way; its rows lie beside those of the next.
    void move(Point way) {
        // The grid lists row numbers by column. With columns {0,1,2} and {3,4}, pressing right on
        // 2 finds column 0 and place 2; the next column has only two rows, so the place becomes 1
        // and the cursor goes to 4.
        const auto& grid = request_.grid;
        const auto column = std::ranges::find_if(grid, [this](const std::vector<int>& rows) {
            return std::ranges::find(rows, cursor_) != rows.end();
        });
        // A cursor that is in no column, as with an empty grid, moves through a plain list and
        // ignores left and right. The inner maximum keeps the range valid when there are no rows.
        if (column == grid.end()) {
            cursor_ = std::clamp(cursor_ + way.y, 0, std::max(rows() - 1, 0));
            return;
        }
        const int place =
            static_cast<int>(std::ranges::find(*column, cursor_) - column->begin()) + way.y;
        const int next = std::clamp(static_cast<int>(column - grid.begin()) + way.x, 0,
                                    static_cast<int>(grid.size()) - 1);
        const auto& rows = grid[static_cast<std::size_t>(next)];
        // An empty column cannot take the cursor, which then stays where it was.
        if (!rows.empty()) {
            cursor_ = rows[static_cast<std::size_t>(
                std::clamp(place, 0, static_cast<int>(rows.size()) - 1))];
        }
    }

    void choose(int row) {
        // The shared answer is copied into the callback, because it may run only after the hold,
        // when choose has long returned.
        const auto answer = [&screen = menu(), answer = answer_, row] {
            answer->row = row;
            screen.leave();
        };
        if (request_.hold_frames <= 0) {
            answer();
            return;
        }
        // Set before the hold begins, so that the frames drawn meanwhile show the choice.
        held_ = row;
        menu().hold(request_.hold_frames, answer);
    }

    requests::ScriptMenu request_;
    SharedAnswer answer_;
    std::unique_ptr<Gen2MartPage> page_; ///< null without a font
    int cursor_ = 0;
    std::optional<int> held_; ///< the choice, until it counts
};

class NameList : public Gen1ListMenu {
public:
    NameList(MenuScreen& menu, const requests::ScriptList& request, SharedAnswer answer)
        : Gen1ListMenu(menu), names_(request.rows), answer_(std::move(answer)) {
        // Without a text nothing is said, and is_filled lets the rows appear immediately.
        if (!request.text.empty()) {
            say(request.text, request.at_once ? LetterSpeed::INSTANT : LetterSpeed::OPTION);
        }
    }

private:
    int count() const override { return static_cast<int>(names_.size()); }
    ListRow row(int index) const override {
        return {.name = names_[static_cast<std::size_t>(index)]};
    }
    bool is_filled() const override { return !is_speaking(); }
    bool clicks() const override { return false; }
    void choose(int index) override {
        // A passes only real indices here, as no row is ever held in this list; the -1 comes from
        // leave, for both B and CANCEL.
        answer_->row = index;
        menu().leave();
    }
    void leave() override { choose(-1); }

    std::vector<std::string> names_;
    SharedAnswer answer_;
};

} // namespace

std::unique_ptr<MenuScreen> open_script_menu(const MenuWorld& game,
                                             const requests::ScriptMenu& request,
                                             SharedAnswer answer) {
    auto opened = std::make_unique<MenuScreen>(game);
    opened->open<PlacedMenu>(request, std::move(answer));
    return opened;
}

std::unique_ptr<MenuScreen> open_script_list(const MenuWorld& game,
                                             const requests::ScriptList& request,
                                             SharedAnswer answer) {
    auto opened = std::make_unique<MenuScreen>(game);
    opened->open<NameList>(request, std::move(answer));
    return opened;
}

} // namespace tavrel
