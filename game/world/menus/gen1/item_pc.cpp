/*
 * Runs the player's item storage in a PC: a menu of deeds, a list of items for the chosen deed,
 * and the questions about quantity and tossing. Choosing a deed closes the menu and opens the
 * list; leaving the list opens the menu again. After a deed or a refusal the list closes while the
 * words are said and is then opened anew from the stored items, at the position it had. The visit
 * is copied into callbacks, and its memory is how the parts share the last row and whether text
 * comes at once.
 */
#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/import/text/text_filling.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/gen1/list_menu.h"
#include "game/world/menus/gen1/pc_visit.h"
#include "game/world/menus/menu_offer.h"
#include "game/world/menus/pc/pc_rules.h"
#include "game/world/rules/pack/pack_actions.h"

namespace tavrel {
namespace {

using Gen2WorldPack::ItemRow;

/// What the player does with the items, and the words for it.
struct Deed {
    // Keys of texts, all but one run of them under players_pc. An empty key in done belongs to the
    // deed that takes its closing words elsewhere.
    std::string_view nothing, what, how_many, done, no_room;
    Result (*act)(const HostWorld&, int item, int quantity);
};
// The order must match the enum below, since a deed's number is used as the index here.
constexpr Deed DEEDS[] = {
    {"nothing_stored", "what_to_withdraw", "withdraw_how_many", "withdrew_item", "cant_carry_more",
     Gen2WorldPC::withdraw},
    {"nothing_to_deposit", "what_to_deposit", "deposit_how_many", "item_was_stored",
     "no_room_to_store", Gen2WorldPC::deposit},
    {"nothing_stored", "what_to_toss", "toss_how_many", {}, "no_room_to_store", Gen2WorldPC::toss},
};
// These are also the rows of ItemMenu, so a chosen row can be passed on as a deed. LOG_OFF has no
// entry in DEEDS and must be caught before that.
enum { WITHDRAW, DEPOSIT, TOSS, LOG_OFF };

class ItemList : public Gen1ListMenu {
public:
    ItemList(MenuScreen& menu, const Gen1PcVisit& visit, int deed, ListPosition at)
        : Gen1ListMenu(menu), visit_(visit), deed_(deed) {
        // Read first, because count() comes from these items and the old position is only of use
        // in a list that has been filled.
        read_items();
        return_to(at);
        ask();
    }

    /// Without items there is no list.
    static void open(const Gen1PcVisit& visit, int deed, ListPosition at = {}) {
        if (items_of(visit, deed).empty()) {
            visit.say(visit.text("players_pc", DEEDS[deed].nothing),
                      [visit] { visit.open_items(); });
        } else {
            visit.menu.open<ItemList>(visit, deed, at);
        }
    }

private:
    // Depositing lists the bag; withdrawing and tossing list what is stored in the PC.
    static std::vector<ItemRow> items_of(const Gen1PcVisit& visit, int deed) {
        const WorldValues& values = visit.menu.host().state().values();
        return Gen2WorldPC::item_rows(visit.menu.data(),
                                      deed == DEPOSIT ? values.items : values.pc_items);
    }
    const Deed& deed() const { return DEEDS[deed_]; }

    int count() const override { return static_cast<int>(items_.size()); }
    ListRow row(int index) const override {
        const ItemRow& item = items_[static_cast<std::size_t>(index)];
        ListRow row{.name = item.name};
        // Items that cannot be tossed show no quantity, and choose() does not ask for one either.
        if (Gen2WorldPack::can_toss(menu().data(), item.item)) {
            row.quantity = item.quantity;
        }
        return row;
    }
    int held() const override { return held_; }

    void read_items() {
        items_ = items_of(visit_, deed_);
        // A held row is only an index, so it is let go whenever the items behind it are read
        // again.
        held_ = -1;
        go_to(cursor());
    }
    void ask() { say(visit_.text("players_pc", deed().what), visit_.speed()); }

    void leave() override {
        // A copy, because visit_ belongs to the list that is closed two lines on.
        const Gen1PcVisit visit = visit_;
        visit.memory->instant = false;
        visit.menu.close(*this);
        visit.open_items();
    }

    /// Rows change places.
    void select() override {
        // The last argument tells whether the rows are those of the PC, as opposed to the bag. The
        // items are read again only when the host reports a change.
        if (Gen2WorldBagHost::sort_rows(menu().host(), items_, cursor(), held_, deed_ != DEPOSIT)) {
            read_items();
        }
        menu().redraw();
    }

    void choose(int index) override {
        // While a row is held, choosing another one finishes the exchange instead of starting a
        // deed.
        if (held_ >= 0) {
            select();
            return;
        }
        visit_.memory->instant = false;
        const ItemRow item = items_[static_cast<std::size_t>(index)];
        if (Gen2WorldPack::can_toss(menu().data(), item.item)) {
            ask_how_many(item);
        } else if (deed_ == TOSS) {
            tell(visit_.text("toss", "too_important"));
        } else {
            carry_out(item, 1); // there is only one
        }
    }

    void ask_how_many(const ItemRow& item) {
        const auto chosen = [this, item](int quantity) {
            // Nothing chosen on the dial brings back the question over the list, which is still
            // open.
            if (quantity <= 0) {
                ask();
            } else if (deed_ == TOSS) {
                ask_to_toss(item, quantity);
            } else {
                carry_out(item, quantity);
            }
        };
        auto& dial = menu().open<MenuQuantity>(visit_.text("players_pc", deed().how_many),
                                               Gen2MenuBox(), item.quantity, chosen,
                                               MenuQuantity::Price{}, LetterSpeed::OPTION);
        dial.show_at_once();
        if (deed_ != TOSS) {
            dial.stay_when_chosen(); // until the machine has been heard
        }
    }

    void ask_to_toss(const ItemRow& item, int quantity) {
        const auto answered = [this, item, quantity](bool yes) {
            yes ? carry_out(item, quantity) : ask();
        };
        menu()
            .open<MenuQuestion>(filled(visit_.text("toss", "ok_to_toss"), {item.name, quantity}),
                                answered)
            .wait_for_press(true);
    }

    void carry_out(const ItemRow& item, int quantity) {
        // The deed either succeeds or hands back a reason; on failure no sound is played and the
        // list reopens after the words.
        if (const Result done = deed().act(menu().host(), item.item, quantity); !done) {
            tell(unsaved_or(done.reason, visit_.text("players_pc", deed().no_room)));
            return;
        }
        const auto tell_of = [this, item, quantity](const std::string& words) {
            read_items();
            // Compared with the quantity from before the deed: 5 out of 5 empties the row, so the
            // cursor goes to the top, while 3 out of 5 leaves it where it was. This has to come
            // before tell(), which takes the position along.
            if (quantity == item.quantity) {
                go_to(0);
            }
            tell(filled(words, {item.name, quantity}));
        };
        if (deed_ == TOSS) {
            tell_of(visit_.text("toss", "threw_away"));
            return;
        }
        menu().play_own(Gen1Sfx::SFX_WITHDRAW_DEPOSIT);
        // The list stays open until the sound is over, as the callback still uses it.
        menu().hold_for_sound([this, tell_of] { tell_of(visit_.text("players_pc", deed().done)); });
    }

    /// The list is away meanwhile.
    void tell(const std::string& text) {
        const Gen1PcVisit visit = visit_;
        // The position is taken before the list closes. Reopening goes through open(), so when the
        // last item is gone the player hears that there is nothing left and returns to the menu.
        const auto again = [visit, deed = deed_, at = position()] { open(visit, deed, at); };
        visit.menu.close(*this);
        visit.say(text, again);
    }

    Gen1PcVisit visit_;
    int deed_;
    std::vector<ItemRow> items_;
    int held_ = -1;
};

class ItemMenu : public MenuOffer {
public:
    ItemMenu(MenuScreen& menu, const Gen1PcVisit& visit)
        : MenuOffer(menu, Gen2MenuBox::from_coords(0, 0, 15, 9, Gen2MenuBox::STATICMENU_CURSOR),
                    {"WITHDRAW ITEM", "DEPOSIT ITEM", "TOSS ITEM", "LOG OFF"}, true),
          visit_(visit) {
        // The cursor starts on the row that was chosen last in this visit.
        ask(visit.text("players_pc", "what_do_you_want"), visit.memory->instant,
            visit.memory->item_row);
    }

private:
    void chosen(int row) override {
        visit_.memory->item_row = row;
        if (row == LOG_OFF) {
            refused();
            return;
        }
        // Copied, since the menu is closed before the list opens and visit_ goes with it.
        const Gen1PcVisit visit = visit_;
        visit.menu.close(*this);
        ItemList::open(visit, row);
    }
    void refused() override { visit_.go_back(this); }

    Gen1PcVisit visit_;
};

} // namespace

void Gen1PcVisit::open_items() const {
    // Where the game's data asks for it, the flag is raised each time the menu opens; the list
    // lowers it again on leaving or choosing.
    if (Gen1PcHabits::of(menu.data()).item_texts_stand_at_once) {
        memory->instant = true;
    }
    menu.open<ItemMenu>(*this);
}

} // namespace tavrel
