#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/data/records/gen2_save_mon.h"
#include "game/render/menu/yes_no.h"
#include "game/render/page/services/pc_box_page.h"
#include "game/save/save_storage.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

class MenuScreen;

/// How a menu moves creatures of its save. In play they wait until the player saves; else they are
/// written at once.
Gen2SaveStorage::Context storage_of(const MenuScreen& menu);

/// The boxes of the second generation's PC: one list at a time, the party or a box, and the
/// creature under the cursor.
///
/// Everything is done to the save at once, and undone nowhere: a refusal says why and changes
/// nothing.
class BoxMenu : public MenuPart {
public:
    enum class Mode {
        DEPOSIT,  ///< out of the party
        WITHDRAW, ///< out of the current box
        MOVE,     ///< from any place to any other
    };
    /// A box counts from 0; without one it is the player's current box.
    BoxMenu(MenuScreen& menu, Mode mode, std::optional<int> box = {});

    bool press(Button button) override;
    void advance_frame() override;
    bool repeats(Button /*direction*/) const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    static constexpr int PARTY = Gen2SaveStorage::LOADED_PARTY;

    /// Where the cursor stands.
    struct Place {
        int list = PARTY; ///< the party, or a box from 1
        int cursor = 0, scroll = 0;
        int index() const { return cursor + scroll; }
    };
    /// What can be done with a creature.
    enum class Row { TRANSFER, STATS, RELEASE, CANCEL };
    using Landing = void (BoxMenu::*)();

    const std::vector<Gen2SaveMon>& mons() const;
    const Gen2SaveMon* selected() const; ///< null on CANCEL
    std::vector<Row> rows() const;
    std::string label_of(Row row) const;

    bool press_submenu(Button button);
    bool press_list(Button button);
    void step(int by);
    void turn(int by); ///< to another list
    void choose(Row row);

    /// Why the creature may not leave the party; empty if it may.
    std::string party_refusal() const;

    void show_stats();
    void follow_stats();
    void transfer();
    void ask_release();
    void release();
    void begin_move();
    void insert();
    void commit_move();

    // Sequences of texts and sounds, after which the player goes on somewhere.
    void say(const std::string& text, int frames, std::function<void()> then);
    void refuse(const std::string& text, Landing landing);
    void land_on_list();
    void land_on_top();
    void land_on_submenu();
    void land_on_insert();
    void cry(const Gen2SaveMon& mon);

    void read_rows();
    Gen2PcBoxPage::Box view() const;
    void add_picture(std::vector<Layer>& layers) const;
    void add_cursor(std::vector<Layer>& layers) const;

    const Mode mode_;
    const int box_; ///< into which creatures are deposited
    Place place_;
    std::vector<Gen2PcBoxPage::Row> rows_; ///< as they were until the last words have been said
    std::string prompt_;
    std::optional<Gen2SaveMon> info_;     ///< whose picture is shown
    std::optional<int> submenu_;          ///< its cursor while it is open
    std::optional<YesNo> release_;        ///< the question
    std::optional<int> shown_;            ///< by its stats pages, which lie over the box
    std::optional<Place> moving_;         ///< where the creature stands that is being moved
    std::unique_ptr<Gen2PcBoxPage> page_; ///< null without a font
};

} // namespace tavrel
