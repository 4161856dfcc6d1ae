/*
 * Gathers the names proposed for a player or rival and offers them in a small menu. The list comes
 * from the cartridge's own table or from a comma-separated line of words, and its first entry
 * stands for typing another name. The menu keeps cursor and box, the names fill its rows, and the
 * layer is drawn again when cursor or colours change.
 */
#include "game/world/naming/name_choices.h"

#include <algorithm>

#include "game/core/services.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/options/options.h"
#include "game/rom/cartridge_words.h"
#include "game/save/save_data.h"
#include "game/world/naming/naming_habits.h"

namespace tavrel {

std::vector<std::string> name_choices(const GameData& data, bool female, bool rival) {
    if (NamingHabits::of(data).cartridge_proposes) {
        return data.gen1_places().gen1_default_names(rival);
    }
    constexpr std::size_t PROPOSED = 4;
    const CartridgeWords& words = data.words();
    std::vector<std::string> names{"NEW NAME"};
    for (const std::string& name : split_text(
             female && data.is_quenloe_profile() ? words.girls_names : words.boys_names, ',')) {
        // Cut to the length that a saved player name can have, after the blanks around the comma
        // are gone.
        names.push_back(first_characters(trimmed(name), Gen2SaveData::MAX_PLAYER_NAME));
    }
    // Two commas in a row or an empty word list leave empty entries, which would become blank
    // rows.
    std::erase(names, "");
    // The 1 is NEW NAME. With six names in the words the list has seven entries and is cut to
    // five; a shorter list stays as it is.
    names.resize(std::min(names.size(), 1 + PROPOSED));
    return names;
}

std::unique_ptr<NameChoiceScreen> NameChoiceScreen::open(const Services& services,
                                                         const GameData& data, bool female,
                                                         bool rival) {
    auto page = Gen2MenuPage::from_data(data, services.options.textbox_frame);
    auto names = name_choices(data, female, rival);
    // Both are moved only once they have passed the check. The constructor relies on it, since it
    // draws through the page at once.
    return page && !names.empty() ? std::unique_ptr<NameChoiceScreen>(new NameChoiceScreen(
                                        services, std::move(page), std::move(names),
                                        NamingHabits::of(data).title_indent))
                                  : nullptr;
}

NameChoiceScreen::NameChoiceScreen(const Services& services,
                                   std::shared_ptr<const Gen2MenuPage> page,
                                   std::vector<std::string> names, int title_indent)
    : HandheldScreen(services.options),
      page_(std::move(page)),
      names_(std::move(names)),
      title_indent_(title_indent) {
    for (const std::string& name : names_) {
        menu_.options.emplace_back(name);
    }
    menu_.rows = static_cast<int>(names_.size());
    // B is switched off in the menu, and handle_button leaves it unhandled too, so the player has
    // to choose an entry with A.
    menu_.flags = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_PLACE_TITLE |
                  Gen2MenuBox::STATICMENU_DISABLE_B;
    menu_.box_left = menu_.box_top = 0;
    menu_.box_right = 10;
    menu_.box_bottom = 11;
    draw();
}

void NameChoiceScreen::set_colors(const Palette& colors) {
    // A fading owner may call this often; equal colours cost no new layer.
    if (colors != colors_) {
        colors_ = colors;
        draw();
    }
}

void NameChoiceScreen::draw() {
    layer_ = page_->layer(menu_.box(),
                          {.items = names_,
                           .cursor = menu_.selected_index(),
                           .title = "NAME",
                           .title_indent = title_indent_},
                          colors_);
}

bool NameChoiceScreen::handle_button(Button button) {
    switch (button) {
        case Button::A: {
            const int chosen = menu_.selected_index();
            // Entry 0 goes out as an empty string, whatever its label says. The other names go out
            // as a copy, so listeners hold no reference into names_.
            closed(chosen == 0 ? std::string() : names_[static_cast<std::size_t>(chosen)]);
            return true;
        }
        case Button::UP:
        case Button::DOWN:
        case Button::LEFT:
        case Button::RIGHT:
            if (menu_.move(button)) {
                draw();
            }
            return true;
        default:
            return false;
    }
}

} // namespace tavrel
