#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

/// What mods add to the game's menus. This class itself stands in where there are no mods: they add
/// nothing.
///
/// Ask anew whenever a menu opens. What is called may do anything but close the game.
class ModMenus {
public:
    virtual ~ModMenus() = default;

    // The START menu, above EXIT.

    enum class StartAction {
        CALL,            ///< `choose` does it all
        OPEN_TOBRIXS_PC, ///< the storage of creatures
        OPEN_PC,
        OPEN_MOD_PAGE, ///< `page`
    };
    struct StartRow {
        std::string id, label;
        bool available = true; ///< choosing it does something
        StartAction action = StartAction::CALL;
        std::string page;
        std::function<void()> choose;
    };
    struct StartContext {
        int party_count = 0;
        bool velldex = false, vellgear = false; ///< whether the player has them
    };
    virtual std::vector<StartRow> start_menu_entries(const StartContext&) { return {}; }

    // The pack and the marts.

    struct Pocket {
        int number = 0; ///< from 5: the game's own come before
        std::string label;
    };
    virtual std::vector<Pocket> pack_pockets() const { return {}; }

    struct Good {
        int item = 0;
        std::optional<int> price; ///< none: what the item costs
    };

    /// What a mart sells beside its own goods. The record tells of it: "dialog", "number" and the
    /// list "items".
    virtual std::vector<Good> mart_entries(const Record& /*mart*/) { return {}; }

    // A party member's menu and its stats pages.

    struct MemberRow {
        std::string id, label;
        std::function<void()> choose;
    };
    /// The position counts from 1.
    virtual std::vector<MemberRow> party_member_entries(int /*position*/) { return {}; }

    /// Pages after the game's own, two at most.
    virtual int stats_page_count() const { return 0; }

    /// What such a page shows of a creature: records with "text" and "cell" or "divider".
    virtual List stats_page(int /*index*/, const Record& /*creature*/) { return {}; }

    // Pages of their own.

    struct Page {
        std::string id, title;
    };
    struct PageRow {
        std::string label, detail;
        Record icon;         ///< as NoticeIcon reads it; may be empty
        bool locked = false; ///< not to be seen yet
    };
    virtual std::optional<Page> page(const std::string& /*id*/) const { return {}; }
    virtual std::vector<PageRow> page_rows(const std::string& /*id*/) { return {}; }
    virtual std::vector<std::string> credits_page_ids() const { return {}; } ///< after the credits
};

} // namespace tavrel
