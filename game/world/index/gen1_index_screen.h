#pragma once

#include <memory>

#include "game/render/page/creatures/gen1_index_page.h"
#include "game/world/index/index_screen.h"

namespace tavrel {

/// The index of the first generation: a numbered list, and beside it what can be done with a
/// species.
class Gen1IndexScreen : public IndexScreen {
public:
    /// With a species it shows that one's entry alone.
    static std::unique_ptr<IndexScreen> make(const Services& services, const GameData& data,
                                             Gen2WorldState& state, int species);

    bool handle_button(Button button) override;
    void nests_closed() override { enter(Mode::LIST); }

    enum class Mode { LIST, CHOICES, ENTRY, NESTS, PRINTER };
    Mode mode() const { return mode_; }

private:
    Gen1IndexScreen(const Services& services, const GameData& data, Gen2WorldState& state,
                    int species, std::unique_ptr<Gen1IndexPage> pages);

    void begin() override;
    ScreenFrame draw() const override;

    void enter(Mode mode);
    void enter_entry();
    void press_in_list(Button button);
    void press_in_choices(Button button);
    void choose(std::string_view choice);
    void turn_page();
    bool tells_all() const { return whole_ || index_.caught(); }

    std::unique_ptr<Gen1IndexPage> pages_;
    Mode mode_ = Mode::LIST;
    int choice_ = 0;
};

} // namespace tavrel
