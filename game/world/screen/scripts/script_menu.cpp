/*
 * Puts the choice or menu that a script waits with on the screen and carries the player's answer
 * back to the script. The menu stands in the SERVICE overlay slot; presses move its cursor or
 * settle on an option, which leaves through the `chosen` signal. The listener set up on opening
 * then closes the slot, resumes or cancels the script and passes its results on. The functions
 * that ask about an open menu look into the same slot, which other services can hold too, so they
 * cast before they trust what they find.
 */
#include "game/world/screen/scripts/script_menu.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/options/options.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/menu/menu_page.h"
#include "game/render/menu/scrolling_menu.h"
#include "game/render/menu/world_menu.h"
#include "game/render/menu/yes_no.h"
#include "game/render/page/films/setup_pages.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

/// A menu of a script: yes and no, a list, a grid, or one option at a time.
class ScriptMenu : public HandheldScreen {
public:
    static constexpr int CANCELLED = -1;

    // `b_answers_` and `answers_` are worked out from `menu_`, so `menu_` has to stay declared
    // before them. B means NO for a plain choice, CANCELLED for a menu that takes it, and nothing
    // for other menus.
    ScriptMenu(const WorldStage& stage, const Pending& pending)
        : HandheldScreen(stage.services.options),
          stage_(stage),
          menu_(Gen2WorldMenu::from_input(to_record(pending))),
          b_answers_(std::holds_alternative<pending::Choice>(pending) ? std::optional(NO)
                     : menu_.takes_b()                                ? std::optional(CANCELLED)
                                                                      : std::nullopt),
          answers_(menu_.cursor == 0 ? YesNo::ON_YES : YesNo::ON_NO,
                   (menu_.flags & Gen2MenuBox::STATICMENU_WRAP) != 0),
          page_(Gen2MenuPage::from_data(stage.data, stage.services.options.textbox_frame)) {
        // The cursor may start below the first rows: with 4 rows and the cursor at 6, the window
        // begins at 3.
        follow_cursor();
    }

    const Gen2WorldMenu& menu() const { return menu_; }

    /// More options than rows.
    bool scrolls() const {
        return menu_.kind == Gen2WorldMenu::Kind::LIST && std::ssize(menu_.options) > menu_.rows;
    }

    Signal<int> chosen; ///< the option's place, or CANCELLED

    std::string_view name() const override { return "script menu"; }

    void advance_frame() override {
        if (answers_.advance_frame()) {
            // Nothing may touch the menu after this signal, since its listener closes the overlay
            // that holds it. The same goes for the signal in `handle_button`.
            chosen(answer_);
        }
    }

    bool handle_button(Button button) override {
        if (button == Button::B && !b_answers_) {
            // A B that answers nothing is still used up here.
            return true;
        }
        if (menu_.is_yes_no()) {
            const YesNo::Press press = answers_.press(button);
            if (press == YesNo::ANSWERED) {
                play_effect(stage_, Gen2Sfx::SFX_READ_TEXT_2);
                // Held back until `answers_` reports in `advance_frame` that its time has passed;
                // other menus answer at once.
                answer_ = option_for(button);
            }
            menu_.cursor = answers_.cursor();
            redraw(press != YesNo::NOTHING);
        } else if (button == Button::A || button == Button::B) {
            play_effect(stage_, Gen2Sfx::SFX_READ_TEXT_2);
            chosen(option_for(button));
        } else {
            move(button);
        }
        return true;
    }

    void show(ScreenHost& host) override {
        const Palette& colors = stage_.text_box.palette();
        // The layer is kept between frames and drawn anew only if `redraw` has emptied it or the
        // text box has changed its colors.
        if (page_ && (!layer_.picture || colors != colors_)) {
            colors_ = colors;
            layer_ = drawn();
        }
        host.display(layer_);
    }

private:
    static constexpr int NO = 1;

    // For B there must be a value in `b_answers_`; `handle_button` has turned B away before if
    // there is none.
    int option_for(Button button) const {
        return button == Button::A ? menu_.selected_index() : *b_answers_;
    }

    void follow_cursor() {
        if (scrolls()) {
            // Shifts the window just far enough to hold the cursor. With 4 rows from 0 and the
            // cursor going to 4, the range is 1 to 4, so the window begins at 1; going back up to
            // 3 leaves it there.
            first_row_ = std::clamp(first_row_, menu_.cursor - menu_.rows + 1, menu_.cursor);
        }
    }

    void move(Button direction) {
        const ListPosition before{menu_.cursor, first_row_};
        redraw(menu_.move(direction));
        follow_cursor();
        if (scrolls()) {
            Gen2ScrollingMenu::after_press(stage_.services.input, stage_.data, before,
                                           {menu_.cursor, first_row_});
        }
    }

    // A dial and a room show only the selected value, a list or grid its options. Without
    // scrolling `first_row_` stays 0, so the loop takes them all.
    Layer drawn() const {
        const std::string chosen = as_text(menu_.selected_value());
        if (menu_.kind == Gen2WorldMenu::Kind::DIAL) {
            return Gen2ClockPage::from_data(stage_.data, stage_.services.options.textbox_frame)
                ->layers({.dial = Gen2ClockPage::Dial::DAY, .value = chosen})
                .front();
        }
        if (menu_.kind == Gen2WorldMenu::Kind::ROOM) {
            return page_->layer(menu_.box(), {.items = {chosen}}, colors_);
        }
        const int count = static_cast<int>(menu_.options.size());
        const int end = scrolls() ? first_row_ + menu_.rows : count;
        // The page counts rows from the top of the window: option 5 in a window from 2 is row 3.
        MenuContent content{.cursor = menu_.cursor - first_row_};
        for (int row = first_row_; row < end; ++row) {
            content.items.push_back(as_text(value_at(menu_.options, row)));
        }
        Gen2MenuBox box = menu_.box();
        if (scrolls()) {
            box.show_scroll(first_row_, count - 1, menu_.rows);
        }
        return page_->layer(box, content, colors_);
    }

    void redraw(bool changed) {
        if (changed) {
            layer_ = {};
        }
    }

    const WorldStage& stage_;
    Gen2WorldMenu menu_;
    std::optional<int> b_answers_; ///< no to a question; a menu is left, if it lets the player
    YesNo answers_;                ///< where it asks for nothing else
    int answer_ = CANCELLED;       ///< until it takes effect
    int first_row_ = 0;            ///< shown
    std::shared_ptr<const Gen2MenuPage> page_;
    Layer layer_;
    Palette colors_; ///< those of the text box, as it has them on the gear
};

} // namespace

void show_script_menu(WorldStage& stage, std::function<void(const ScriptResults&)> chosen) {
    const Pending* pending = pending_script_input(stage.world);
    // An occupied slot is left as it is, so asking again while a menu is open does no harm to it.
    if (!pending || stage.overlays.is_open(OverlaySlot::SERVICE)) {
        return;
    }
    auto& menu =
        stage.overlays.open(OverlaySlot::SERVICE, std::make_unique<ScriptMenu>(stage, *pending));
    stage.overlays.listen(OverlaySlot::SERVICE, menu.chosen, [&stage, chosen](int option) {
        const auto then = chosen; // the listener goes with the menu
        // Closed before the script goes on: if its results ask for another menu, that one would
        // find the slot taken and not open.
        stage.overlays.close(OverlaySlot::SERVICE);
        then(option == ScriptMenu::CANCELLED ? cancel_script_input(stage.world)
                                             : choose_script_input(stage.world, option));
    });
}

bool script_menu_open(const WorldStage& stage) {
    return stage.overlays.is_open(OverlaySlot::SERVICE);
}

bool script_menu_repeats(const WorldStage& stage) {
    const auto* open = dynamic_cast<const ScriptMenu*>(stage.overlays.host(OverlaySlot::SERVICE));
    return open && (open->scrolls() || open->menu().scrolling_arrows);
}

int script_menu_option(const WorldStage& stage, std::string_view answer) {
    const auto* open = dynamic_cast<const ScriptMenu*>(stage.overlays.host(OverlaySlot::SERVICE));
    if (!open) {
        return -1;
    }
    const List& options = open->menu().options;
    const auto found = std::find_if(options.begin(), options.end(),
                                    [&](const Value& option) { return as_text(option) == answer; });
    // Counts from the selected option: an answer at place 3 with the cursor at 1 gives 2. Of
    // options with equal text, the first counts.
    return found == options.end()
               ? -1
               : static_cast<int>(found - options.begin()) - open->menu().selected_index();
}

} // namespace tavrel
