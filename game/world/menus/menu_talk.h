#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/core/signal.h"
#include "game/render/menu/yes_no.h"
#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"
#include "game/world/menus/pack/quantity_prompt.h"
#include "game/world/menus/speaking_part.h"

namespace tavrel {

/// Whether something was refused because the save is unsound or can't be written, and what the
/// player reads then.
bool is_unsaved(std::string_view reason);
inline constexpr const char* SAVE_FAILED = "Save failed!";
std::string unsaved_or(std::string_view reason, std::string otherwise); ///< of any refusal

/// The small menus that lie over others. Those below stay in sight; each closes itself and then
/// says what was chosen.

/// Below talks that lie over the map, or over whatever else is open. It shows nothing, and keeps
/// the screen open until the last answer has been heard.
class MenuGround : public MenuPart {
public:
    using MenuPart::MenuPart;
    bool press(Button /*button*/) override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;
};

/// Says something.
class MenuMessage : public MenuPart {
public:
    MenuMessage(MenuScreen& menu, const std::string& text, std::function<void()> read = {},
                LetterSpeed speed = LetterSpeed::PACK);
    MenuMessage(MenuScreen& menu, const std::string& text, LetterSpeed speed)
        : MenuMessage(menu, text, {}, speed) {}

    /// What happens as soon as it stands there.
    void when_printed(std::function<void()> call) { printed_ = std::move(call); }

    /// It is heard as soon as the text stands there. Whoever reads on before its end need not press
    /// again.
    void end_with(int effect);

    /// It goes by itself then.
    void wait_for_nobody();

    std::vector<std::string> page_lines() const { return box_.page_lines(); } ///< as they stand

    /// The press that ends it makes no sound; without the arrow nothing asks for it either.
    void end_silently(bool arrow = true);
    MenuMessage& show_arrow(bool shown); ///< at first it is

    bool press(Button button) override;
    void advance_frame() override;
    bool lies_over() const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    Gen2TextBox box_;
    std::function<void()> read_, printed_;
    bool waits_ = true, silent_end_ = false;
    Connection clicked_, drawn_;
};

/// Asks for YES or NO. The answer takes effect after a short hold.
class MenuQuestion : public MenuPart {
public:
    MenuQuestion(MenuScreen& menu, const std::string& text, std::function<void(bool)> answered,
                 LetterSpeed speed = LetterSpeed::OPTION);

    /// YES and NO show only after one more press, for which an arrow may ask.
    void wait_for_press(bool arrow = false);

    void start_on_no() { choice_ = YesNo(YesNo::ON_NO); }

    /// What B does, where it is more than NO.
    void when_cancelled(std::function<void()> call) { cancelled_ = std::move(call); }

    bool press(Button button) override;
    void advance_frame() override;
    bool lies_over() const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    Gen2TextBox box_;
    bool open() const { return !owes_press_ && !box_.has_text_left(); }

    YesNo choice_;
    std::function<void(bool)> answered_;
    std::function<void()> cancelled_;
    bool owes_press_ = false, arrow_ = false, by_b_ = false;
    Connection drawn_;
};

/// A list; B chooses nothing (-1). More than eight rows scroll.
class MenuChoice : public MenuPart {
public:
    MenuChoice(MenuScreen& menu, const Gen2MenuBox& box, std::vector<std::string> items,
               std::function<void(int)> chosen);

    /// Asks something; the list shows once it stands there.
    MenuChoice& ask(const std::string& text);

    /// The cursor does not go round.
    MenuChoice& stop_at_ends();

    bool press(Button button) override;
    void advance_frame() override { question_.advance_frame(); }
    bool lies_over() const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    MenuOver::Choice choice_;
    std::function<void(int)> chosen_;
    int first_row_ = 0;
    bool goes_round_ = true;
    Gen2TextBox question_; ///< may be empty
    Connection drawn_;
};

/// Asks how many; B chooses none (0).
class MenuQuantity : public MenuPart {
public:
    using Price = std::function<int(int)>;

    /// `price` says what so many cost, if that is shown.
    MenuQuantity(MenuScreen& menu, const std::string& text, const Gen2MenuBox& box, int available,
                 std::function<void(int)> chosen, Price price = {},
                 LetterSpeed speed = LetterSpeed::PACK);

    /// The dial shows already while the text is printed.
    void show_at_once() { at_once_ = true; }

    /// A number does not close it; who asked does.
    void stay_when_chosen() { stays_ = true; }

    bool press(Button button) override;
    void advance_frame() override;
    bool repeats(Button /*direction*/) const override { return true; }
    bool lies_over() const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    Gen2TextBox box_;
    Gen2MenuBox dial_;
    Gen2WorldQuantityPrompt quantity_;
    std::function<void(int)> chosen_;
    Price price_;
    bool at_once_ = false, stays_ = false;
    Connection drawn_;
};

/// The way of a button in a list of a PC, where left and right count as well.
int list_step(Button button);

/// The menu below the part, or the map, with something over it.
std::vector<Layer> over_menu(const MenuScreen& menu, const MenuPart& part, const MenuOver& over);

/// For pages that do not draw it themselves: the text at the bottom, then the menus.
void add_over(std::vector<Layer>& layers, const MenuScreen& menu, const MenuOver& over);

} // namespace tavrel
