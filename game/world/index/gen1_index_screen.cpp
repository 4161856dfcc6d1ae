/*
 * Runs the first generation's index as a small state machine, in which mode_ decides who gets a
 * button and what draw() shows. From the list, A on a seen species opens the choices beside it,
 * and these lead to the entry, the cry, the nests, the printer or out of the index. Leaving the
 * entry, the nests or the printer leads back to the list, not to the choices. If a species was
 * given at the start, its entry is all there is, and leaving it closes the screen.
 */
#include "game/world/index/gen1_index_screen.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/render/menu/list_cursor.h"
#include "game/world/state/world_state.h"

namespace tavrel {

std::unique_ptr<IndexScreen> Gen1IndexScreen::make(const Services& services, const GameData& data,
                                                   Gen2WorldState& state, int species) {
    auto pages = Gen1IndexPage::from_data(data);
    return pages ? std::unique_ptr<IndexScreen>(
                       new Gen1IndexScreen(services, data, state, species, std::move(pages)))
                 : nullptr;
}

Gen1IndexScreen::Gen1IndexScreen(const Services& services, const GameData& data,
                                 Gen2WorldState& state, int species,
                                 std::unique_ptr<Gen1IndexPage> pages)
    : IndexScreen(services, data, state, 0, species > 0), pages_(std::move(pages)) {
    // A species of 0 isn't in the list, so show() then leaves the cursor where it was.
    index_.show(species);
}

void Gen1IndexScreen::begin() {
    if (entry_only_) {
        enter_entry();
    }
}

void Gen1IndexScreen::enter(Mode mode) {
    // Set before redraw(), as draw() picks the picture by mode_.
    mode_ = mode;
    play_quietly(mode == Mode::ENTRY);
    redraw();
}

void Gen1IndexScreen::enter_entry() {
    page_ = 0;
    enter(Mode::ENTRY);
    cry();
    // Nothing has to follow the cry, so the action is empty. Buttons are swallowed in
    // handle_button() as long as waits_for_sound() holds.
    after_sound([] {});
}

bool Gen1IndexScreen::handle_button(Button button) {
    if (waits_for_sound()) {
        return true;
    }
    switch (mode_) {
        case Mode::LIST:
            press_in_list(button);
            break;
        case Mode::CHOICES:
            press_in_choices(button);
            break;
        case Mode::ENTRY:
            if (button == Button::A || button == Button::B) {
                turn_page();
            }
            break;
        case Mode::PRINTER:
            if (button == Button::B) {
                printing(false);
                enter(Mode::LIST);
            }
            break;
        case Mode::NESTS: // they have a screen of their own
            break;
    }
    return true;
}

void Gen1IndexScreen::press_in_list(Button button) {
    if (button == Button::B) {
        closed();
    } else if (button == Button::A) {
        if (index_.seen()) {
            // The choices start at the top each time, which also keeps choice_ a valid index for
            // press_in_choices().
            choice_ = 0;
            enter(Mode::CHOICES);
        }
    } else if (index_.move(button)) {
        redraw();
    }
}

void Gen1IndexScreen::press_in_choices(Button button) {
    const auto choices = pages_->choices();
    if (button == Button::A) {
        choose(choices[static_cast<std::size_t>(choice_)]);
    } else if (button == Button::B) {
        enter(Mode::LIST);
    } else if (button == Button::UP || button == Button::DOWN) {
        choice_ = stepped_row(choice_, button, static_cast<int>(choices.size()));
        redraw();
    }
}

void Gen1IndexScreen::choose(std::string_view choice) {
    // Choices are told apart by their text, so these words must match those that the page returns.
    // Any other text closes the index.
    if (choice == "DATA") {
        index_.open_entry();
        enter_entry();
    } else if (choice == "CRY") {
        cry();
    } else if (choice == "AREA") {
        // The callback may be unset, and it may refuse by returning false; the choices stay open
        // in both cases.
        if (show_nests && show_nests(index_.species())) {
            enter(Mode::NESTS);
        }
    } else if (choice == "PRNT") {
        if (!data_.link().printer_status_string("error_2").empty()) {
            enter(Mode::PRINTER);
            printing(true);
        }
    } else {
        closed();
    }
}

void Gen1IndexScreen::turn_page() {
    const auto& told = data_.creatures().species(index_.species()).dex;
    // The second page needs a species that is caught, or an entry shown whole, and a text with
    // more than one page. In all other cases the button leaves the entry.
    if (page_ == 0 && tells_all() && told && told->pages.size() > 1) {
        play(Gen2Sfx::SFX_READ_TEXT_2);
        page_ = 1;
        redraw();
    } else if (entry_only_) {
        closed();
    } else {
        enter(Mode::LIST);
    }
}

ScreenFrame Gen1IndexScreen::draw() const {
    if (mode_ == Mode::ENTRY) {
        return pages_->entry({index_.species(), tells_all(), page_});
    }
    const bool prints = mode_ == Mode::PRINTER;
    const std::string status = prints ? data_.link().printer_status_string("error_2") : "",
                      cancel = prints ? data_.link().printer_status_string("press_b") : "";
    // The list is also the picture behind the choices, the nests and the printer. A cursor or
    // choice of -1 stands for none, and the status texts are empty except while printing.
    return pages_->listing({.rows = index_.rows(),
                            .cursor = read_only || prints ? -1 : index_.cursor(),
                            .seen = state_.values().seen_species.size(),
                            .caught = state_.values().caught_species.size(),
                            .choice = mode_ == Mode::CHOICES ? choice_ : -1,
                            .status = status,
                            .cancel = cancel});
}

} // namespace tavrel
