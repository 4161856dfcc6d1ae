#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/render/battle/bars.h"
#include "game/render/menu/party_page.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

struct Gen2SaveMon;

/// The party as its page lists it.
std::vector<PartyRow> party_rows(std::span<const Gen2SaveMon> party, const GameData& data);

/// The party on its page, from which the player chooses a member: to use an item on, to teach, to
/// give something to.
///
/// It stays open when somebody is chosen, so that others may speak over it. Whoever opened it
/// closes it then. B closes it at once.
class PartyMenu : public MenuPart {
public:
    struct Ask {
        std::string prompt;
        std::function<bool(const Gen2SaveMon&)> able{}; ///< shown as ABLE or NOT ABLE
        std::function<void()> cancelled{};
    };
    using Chosen = std::function<void(PartyMenu&, int member)>;

    PartyMenu(MenuScreen& menu, Ask ask, Chosen chosen);

    bool press(Button button) override;
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

    /// Shows a member's HP on its way to what it is now; no button counts until it has come there
    /// and stood for a while.
    /// `from` is for HP that the page shows already.
    void run_hp(int member, std::function<void()> then, int from = -1);

    /// The members are others now.
    void reload();

    void mark(int member) { marked_ = member; }
    int& cursor() { return cursor_; }

private:
    struct RunningBar {
        Gen2HpBarAnimation animation;
        int member;
        std::function<void()> then;
    };

    void choose();
    void cancel();
    std::vector<PartyRow> rows() const;

    Ask ask_;
    Chosen chosen_;
    std::shared_ptr<Gen2PartyPage> page_; ///< null without its tiles
    std::vector<PartyRow> rows_;
    int cursor_ = 0, marked_ = -1;
    std::optional<RunningBar> bar_;
};

} // namespace tavrel
