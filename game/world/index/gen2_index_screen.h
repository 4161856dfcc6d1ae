#pragma once

#include <memory>
#include <string_view>

#include "game/render/page/creatures/index_page.h"
#include "game/world/index/index_screen.h"

namespace tavrel {

/// The index of the second generation: a list in three orders, entries of two pages, the letters
/// that were caught, and a search by types.
class Gen2IndexScreen : public IndexScreen {
public:
    static std::unique_ptr<IndexScreen> make(const Services& services, const GameData& data,
                                             Gen2WorldState& state, int last, bool entry_only);

    bool handle_button(Button button) override;
    void nests_closed() override;

    enum class Mode { LIST, ENTRY, NESTS, PRINTER, OPTIONS, LETTERS, SEARCH, RESULTS };
    Mode mode() const { return mode_; }

private:
    /// What keeps the player waiting.
    enum class Pause { NONE, NEW_ORDER, SEARCH, NOTHING_FOUND };

    Gen2IndexScreen(const Services& services, const GameData& data, Gen2WorldState& state, int last,
                    bool entry_only, std::unique_ptr<Gen2IndexPage> pages);

    void begin() override;
    void step() override;
    ScreenFrame draw() const override;

    void enter(Mode mode);
    void enter_list();
    void enter_entry();
    void enter_search();
    void cry_and_stall(int frames);

    void press_in_list(Button button);
    void press_in_entry(Button button);
    void press_in_options(Button button);
    void press_in_letters(Button button);
    void press_in_search(Button button);
    void press_entry_button();
    void choose_order();
    void step_type(int way);

    void move_cursor(int way, int rows);
    void pause(Pause pause, int frames, std::string_view message = {});
    void step_pause();

    Gen2IndexPage::Portrait portrait() const;
    int searching_creature() const;
    std::string type_name(int row) const;

    std::unique_ptr<Gen2IndexPage> pages_;
    Mode mode_ = Mode::LIST;
    bool from_results_ = false; ///< the entry was opened there
    bool list_seen_ = false;

    int cursor_ = 0;       ///< of the menu that is open
    int cursor_delay_ = 0; ///< frames until a held button moves it again
    int blink_ = 0;
    int types_[2] = {1, 0}; ///< places in the search's list of types, 0 for any
    int found_ = 0;
    Pause pause_ = Pause::NONE;
    int pause_left_ = 0;
    std::string_view message_;
};

} // namespace tavrel
