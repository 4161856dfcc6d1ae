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
struct PartyMenuHabits;

/// The party as its page lists it.
std::vector<PartyRow> party_rows(std::span<const Gen2SaveMon> party, const GameData& data);

/// What a party page asks: the cartridge's words, or these where it has none.
inline constexpr const char *PROMPT_CHOOSE = "Choose a #MON.",
                            *PROMPT_USE_ON_WHICH = "Use on which <MRLK>?";
std::string party_prompt(const MenuScreen& menu, std::string_view name, const char* words);

/// The party on its page, from which the player chooses a member.
///
/// It stays open when somebody is chosen, so that others may speak over it. Whoever opened it
/// closes it then. B closes it at once.
class PartyMenu : public MenuPart {
public:
    struct Ask {
        std::string prompt;
        std::function<std::string(const Gen2SaveMon&)> quality{}; ///< shown in place of HP
        std::function<void()> cancelled{};
        bool for_pack = false; ///< asked while the pack is open, which has ways of its own
    };
    using Chosen = std::function<void(PartyMenu&, int member)>;

    PartyMenu(MenuScreen& menu, Ask ask, Chosen chosen);

    bool press(Button button) override;
    void advance_frame() override { move_icons(); }
    void advance_waiting(bool covered) override;
    std::vector<Layer> layers(const MenuOver& over) const override;

    /// Another question on the same page, until end_aside(). `chosen` hears -1 for nobody.
    struct Aside {
        std::string prompt;
        bool cancel_row = true;
        std::function<void(int)> chosen;
    };
    void ask_aside(Aside aside);
    void end_aside();

    /// Shows a member's HP on its way to what it is now. No button counts meanwhile.
    void run_hp(int member, std::function<void()> then);

    /// The members are others now.
    void reload();

    /// One of them is no longer what its row says.
    void show_anew(int member);

    /// The row with the hollow arrow; -1 for none. Without a mark it is that of the cursor while
    /// something lies over the page, but for the pack.
    void mark(std::optional<int> member) { mark_ = member; }

    void hold_still(bool still) { still_ = still; } ///< the icons

    int cursor() const { return cursor_; }
    void set_cursor(int member) { cursor_ = member; }

    /// For pages that go from one member to the next: the cursor follows them.
    int& shown_member();

private:
    struct RunningBar {
        Gen2HpBarAnimation animation;
        int member;
        std::function<void()> then;
    };

    int members() const { return static_cast<int>(rows_.size()); }
    int row_count() const;
    void remember_member();
    void choose();
    void cancel();
    void move_icons();
    std::vector<PartyRow> rows() const;

    Ask ask_;
    Chosen chosen_;
    const PartyMenuHabits& habits_;
    std::optional<Aside> aside_;
    std::shared_ptr<Gen2PartyPage> page_; ///< null without its tiles
    std::vector<PartyRow> rows_;
    int cursor_ = 0;
    std::optional<int> mark_;
    bool still_ = false, followed_ = false;
    std::optional<RunningBar> bar_;
};

/// What shows whether a creature may learn something or be changed by a stone.
std::string able_quality(bool able);

/// Male or female, for those who are given away.
std::string gender_quality(const GameData& data, const Gen2SaveMon& mon);

} // namespace tavrel
