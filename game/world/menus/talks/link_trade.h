#pragma once

#include <functional>
#include <vector>

#include "game/render/page/services/link_page.h"
#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"
#include "game/world/state/link_session.h"

namespace tavrel {

struct TradeScene;

/// Trading over the cable: both parties, a look at anybody, an offer, and what the partner gives
/// for it. Each generation has its own manners.
///
/// The partner's save never changes; whoever was traded leaves only this list.
class LinkTrade : public MenuPart {
public:
    using Then = std::function<void()>;
    using ShowTrade = std::function<void(const TradeScene&, Then)>;

    /// `show` plays the movie over the menu, and says when it is over.
    LinkTrade(MenuScreen& menu, const Gen2LinkPage& page, ShowTrade show);

    bool press(Button button) override;
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    enum class Step { LISTS, FOOTER, QUESTION, REFUSAL, BUSY };

    // The lists
    const std::vector<Gen2SaveMon>& own() const;
    const std::vector<Gen2SaveMon>& list() const { return in_partners_ ? partner_.party : own(); }
    void press_in_lists(Button button);
    void press_in_gen1_lists(Button button);
    void press_in_footer(Button button);
    void go_to(bool partners, int row);
    void look_at(const std::vector<Gen2SaveMon>& mons, int row);
    void leave();

    // An offer
    void wait(Then next); ///< with a box that says so
    void offer();
    void judge_offer();
    void ask(const std::string& question);
    void refuse(const std::string& text);
    void press_in_question(Button button);
    void cancel(bool waits = true);
    void trade();
    void keep_trade();
    void ask_to_keep_trade();
    void complete();
    void back_to_lists();

    /// In the cartridge's words, or in the second generation's.
    void say(std::string_view cartridge_text, std::string_view words);

    const Gen2LinkPage& page_;
    const ShowTrade show_;
    const bool gen1_;
    const bool wraps_; ///< the cursor goes round both lists
    LinkPeer partner_; ///< as long as the visit lasts
    std::vector<Gen2SaveMon> looked_at_;
    int looked_row_ = 0;

    Step step_ = Step::LISTS;
    bool in_partners_ = false, on_cancel_ = false;
    int row_ = 0;
    int partner_row_ = 0; ///< whom the player looked at last: the partner takes it as a hint
    Gen2TextBox box_;
    bool unsaved_ = false;     ///< the last trade, which a reset would undo
    bool refuses_ = false;     ///< the cursor stands on CANCEL below the question
    Gen2LinkPage::Trade view_; ///< all but lists and cursors
};

} // namespace tavrel
