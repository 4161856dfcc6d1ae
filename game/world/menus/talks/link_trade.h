#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/render/page/services/link_page.h"
#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"
#include "game/world/state/link_session.h"

namespace tavrel {

struct TradeScene;

/// Trading over the cable: both parties, a look at anybody, an offer, and what the partner gives
/// for it. Each generation has a class of its own.
///
/// The partner's save never changes; whoever was traded leaves only this list.
class LinkTrade : public MenuPart {
public:
    using Then = std::function<void()>;
    using ShowTrade = std::function<void(const TradeScene&, Then)>;

    bool press(Button button) override;
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

protected:
    struct Manner {
        bool cursor_goes_round; ///< both lists and CANCEL
        bool waiting_stays;     ///< the box that says so, while both machines work
        bool refusals_wait;     ///< a trade that cannot be made is told of later
        std::string completed, canceled;
    };
    /// `show` plays the movie over the menu, and says when it is over.
    LinkTrade(MenuScreen& menu, const Gen2LinkPage& page, ShowTrade show, Manner manner);

    // The lists
    const std::vector<Gen2SaveMon>& own() const;
    const std::vector<Gen2SaveMon>& list() const { return in_partners_ ? partner_.party : own(); }
    virtual void press_in_lists(Button button);
    void go_to(bool partners, int row);
    void leave();
    void back_to_lists();

    // An offer
    virtual void consider_offer() = 0; ///< both have chosen
    virtual void begin_trade() = 0;    ///< both agree; trade() follows
    virtual void keep_trade() {}       ///< it has been made
    virtual void complete() = 0;       ///< the movie is over

    void wait(Then next); ///< with a box that says so
    void ask(const std::string& question, bool hurried = false);
    void refuse(const std::string& text);
    void say_completed(Then next);

    /// Those who change places: names as they are listed, and the partner's creature, if there is
    /// one.
    struct Offer {
        std::string given, received;
        const Gen2SaveMon* incoming;
    };
    Offer offered() const;

    bool in_partners_ = false, on_cancel_ = false;
    int row_ = 0;
    Gen2LinkPage::Trade view_; ///< all but lists and cursors

private:
    enum class Step { LISTS, FOOTER, QUESTION, REFUSAL, BUSY };

    void cancel(bool waits = true);
    void trade();
    void say(std::string_view words);
    void press_in_footer(Button button);
    void press_in_question(Button button);
    void look_at(const std::vector<Gen2SaveMon>& mons, int row);
    void make_offer();

    const Gen2LinkPage& page_;
    const ShowTrade show_;
    const Manner manner_;
    LinkPeer partner_; ///< as long as the visit lasts
    std::vector<Gen2SaveMon> looked_at_;
    int looked_row_ = 0;

    Step step_ = Step::LISTS;
    int partner_row_ = 0; ///< whom the player looked at last: the partner takes it as a hint
    Gen2TextBox box_;
    bool refuses_ = false; ///< the cursor stands on CANCEL below the question
};

void open_gen1_trade(MenuScreen& menu, const Gen2LinkPage& page, LinkTrade::ShowTrade show);
void open_gen2_trade(MenuScreen& menu, const Gen2LinkPage& page, LinkTrade::ShowTrade show);

} // namespace tavrel
