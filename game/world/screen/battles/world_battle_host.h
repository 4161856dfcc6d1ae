#pragma once

#include "game/battle/screen/battle_screen.h"
#include "game/save/save_data.h"
#include "game/world/hosts/world_battle.h"

namespace tavrel {

struct WorldStage;

/// The world's side of a battle: the bag and the balls, who is caught, what is earned.
class WorldBattleHost : public BattleHost {
public:
    explicit WorldBattleHost(WorldStage& stage) : stage_(stage) {}

    std::vector<BagRow> bag() override;
    std::vector<BagRow> balls() override;
    std::vector<int> pockets() override;
    PackPlace& pack_place() override;
    bool sort_pocket(const std::vector<BagRow>& rows, int cursor, int& held) override;
    void item_used(int item, int party_index) override;
    std::string throw_refusal() override;
    Throw throw_ball(int ball) override;
    void enemy_seen(int species, int form) override;
    void somebody_lost() override;
    void menu_opened() override;
    bool show_index_entry(int species, std::function<void()> closed) override;
    bool show_stats(int place, std::function<void(int place)> closed) override;
    bool ask_nickname(int species, std::function<void(std::string)> named) override;
    BattleEarnings earnings(bool won, bool caught) override;
    Result keep(const BattleEarnings& earnings) override;
    void finished(const BattleEnding& ending) override;

protected:
    const Battle* battle_ = nullptr;

private:
    bool in_contest() const;
    std::vector<Gen2SaveMon> party_now() const; ///< as the save would have it
    bool own_party_fights() const; ///< a lesson is only shown, perhaps by somebody else's
    void keep_party();

    WorldStage& stage_;
    std::vector<Gen2SaveMon> shown_; ///< on the stats pages
    int member_ = 0;                 ///< of them
    Earnings earned_;
    Gen2SaveData::Place caught_;
    std::optional<ContestMon> contest_catch_;
};

/// The battle's screen together with the world that answers it.
class WorldBattle : private WorldBattleHost, public Gen2BattleScreen {
public:
    WorldBattle(WorldStage& stage, BattleOrder order);
};

} // namespace tavrel
