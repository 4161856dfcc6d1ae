#pragma once

#include <memory>

#include "game/battle/screen/battle_screen.h"
#include "game/core/signal.h"

namespace tavrel {

class Gen2SaveStore;
class Gen2SaveData;

/// What a battle outside of play leaves: the party, in its slot, unless it was lost. In a run with
/// one catch per area it leaves nothing.
class StoredPartyHost : public BattleHost {
public:
    StoredPartyHost(const GameData& data, Gen2SaveStore& store, Gen2SaveData& save)
        : data_(data), store_(store), save_(save) {}

    Result keep(const BattleEarnings& earnings) override;
    void finished(const BattleEnding&) override { closed(); }

    Signal<> closed;

protected:
    const Battle* battle_ = nullptr;

private:
    const GameData& data_;
    Gen2SaveStore& store_;
    Gen2SaveData& save_;
};

/// The party of a save that lies in its slot fights two small wild creatures: a quick way into a
/// battle for whoever works on them.
class StoredBattle : private StoredPartyHost, public Gen2BattleScreen {
public:
    /// Null if nobody in the party can fight. What is handed in must live longer.
    static std::unique_ptr<StoredBattle> open(const Services& services, const GameData& data,
                                              Gen2SaveStore& store, Gen2SaveData& save);

    bool claim_soft_reset() override { return true; } // no game runs

    using StoredPartyHost::closed; ///< the battle is over

private:
    StoredBattle(const Services& services, const GameData& data, Gen2SaveStore& store,
                 Gen2SaveData& save, BattleOrder order);
};

} // namespace tavrel
