#pragma once

#include "game/core/mods/mod_menus.h"
#include "game/core/result.h"
#include "game/mods/host/mod_desk.h"
#include "game/mods/lua/mod_object.h"

namespace tavrel {

class GameData;

/// The rows, pockets, goods and pages that mods have registered.
///
/// An entry is an object: its plain fields are read when it is registered, its operations are
/// called when a menu asks. A refusal changes nothing.
class ModMenuEntries : public ModMenus {
public:
    static constexpr int FIRST_POCKET = 5, MAX_STATS_PAGES = 2;

    explicit ModMenuEntries(ModDesk& desk) : desk_(desk) {}

    Result add_entry(const std::string& mod, const std::string& menu, const std::string& id,
                     const ModObject& entry, const Record& fields);
    Result add_member_row(const std::string& mod, const std::string& id, const ModObject& row);
    Result add_stats_page(const std::string& mod, const std::string& id, const ModObject& page);
    Result add_page(const std::string& mod, const std::string& id, const ModObject& page,
                    const Record& fields);
    void drop_mod(const std::string& mod);

    /// Tells, once a game is played, which entries nobody sees there.
    void advise_on(const GameData& data) const;

    std::vector<StartRow> start_menu_entries(const StartContext& context) override;
    std::vector<Pocket> pack_pockets() const override;
    std::vector<Good> mart_entries(const Record& mart) override;
    std::vector<MemberRow> party_member_entries(int position) override;
    int stats_page_count() const override;
    List stats_page(int index, const Record& creature) override;
    std::optional<Page> page(const std::string& id) const override;
    std::vector<PageRow> page_rows(const std::string& id) override;
    std::vector<std::string> credits_page_ids() const override;

private:
    struct Start {
        StartRow row;
        bool asks = false; ///< whether it wants to be seen
        ModObject object;
    };
    struct Mart {
        Good good;
        bool asks = false;
        ModObject object;
    };
    struct OwnPage {
        std::string title;
        bool after_credits = false;
        ModObject object;
    };

    Result add_start_row(const std::string& mod, StartRow row, const ModObject& entry,
                         const Record& fields);
    Result add_pocket(const std::string& mod, const std::string& id, const Record& fields);
    Result add_good(const std::string& mod, const std::string& id, const ModObject& entry,
                    const Record& fields);
    bool is_allowed(const StartRow& row, const StartContext& context) const;

    ModDesk& desk_;
    ModRegistry<Start> start_;
    ModRegistry<Pocket> pockets_;
    ModRegistry<Mart> marts_;
    ModRegistry<ModObject> members_, stats_pages_;
    ModRegistry<OwnPage> pages_;
};

} // namespace tavrel
