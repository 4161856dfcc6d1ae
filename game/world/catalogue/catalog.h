#pragma once

#include <initializer_list>
#include <memory>
#include <set>
#include <vector>

#include "game/data/game_library.h"
#include "game/data/overlay/check_source.h"
#include "game/rom/rom_file.h"
#include "game/world/catalogue/check_rows.h"

namespace tavrel {

class GameData;

/// Every place of a cartridge's world where the player receives something: a "check". Mods change
/// what a check gives by its number; whoever gives asks here for the row with those changes.
///
/// GameData::catalog() hands it out.
class Gen2WorldCatalog : public CheckSource {
public:
    using Ids = std::vector<std::int64_t>;

    /// Reads the cartridge, without the changes that mods make to it.
    static std::shared_ptr<const Gen2WorldCatalog> build(const GameData& data);

    /// The data must live longer; their overlay is the one whose changes show.
    Gen2WorldCatalog(const GameData& data, std::shared_ptr<const CheckRows> rows);

    const std::shared_ptr<const CheckRows>& rows() const { return rows_; } ///< as the cartridge has
    const Gen2WorldStory& story() const { return rows_->story; }

    /// A row with the changes of mods; null if there is no such check.
    SharedRecord check(std::int64_t id) const;

    const Ids& ids(CheckKind kind) const { return rows_->kinds[static_cast<std::size_t>(kind)]; }

    SharedRecord linked(CheckRole role, int bank, int address) const override;
    SharedRecord gen1_site(CheckKind kind, BankedAddress at, const Record& values) const override;
    SharedRecord gen1_linked(CheckKind kind, std::string_view field, BankedAddress at,
                             const Record& values) const override;
    SharedRecord gen1_shown(CheckKind kind, int map, const Record& values) const override;

    std::vector<int> possible_starters() const;

    // What gives access: badges, and the machines whose moves work outside battle.

    int badge_for_engine_flag(int flag) const; ///< -1 for any other flag
    int badge_for_move(int move) const;        ///< -1 if the move needs none
    int field_move_for_item(int item) const;   ///< 0 for all but machines of field moves
    int move_for_hm_item(int item) const;      ///< the same for HMs only
    int badge_for_hm_item(int item) const;
    std::vector<int> field_hm_items() const;
    bool is_progression(const Record& row) const; ///< a badge or one of those HMs

    std::set<int> item_sources() const; ///< items that a check gives without being a shop

    /// Items that something in the cartridge's world waits for, or that teach a field move.
    std::set<int> progression_items() const;

private:
    const GameData& data_;
    std::shared_ptr<const CheckRows> rows_;
};

/// For GameLibrary.
CatalogMaker world_catalogs();

} // namespace tavrel
