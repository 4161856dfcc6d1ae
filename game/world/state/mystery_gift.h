#pragma once

#include <optional>
#include <vector>

#include "game/core/bounded.h"
#include "game/core/numbers.h"
#include "game/core/short_text.h"
#include "game/data/records/gen2_save_mon.h"

namespace tavrel {

/// What a game remembers of gifts from other players: the gift that waits, today's partners and
/// whether the feature is open yet.
///
/// The save keeps one, the running world works on a copy. Two fields exist twice: `item` and
/// `unlocked` while playing, `backup_item` and `daily_partners` while the slots are shown.
struct Gen2MysteryGift {
    static constexpr int MAX_PARTNERS = 5, NAME_LENGTH = 11, LOCKED = 255;
    static constexpr int NUM_NON_TROPHY_DECOS = 43; ///< decorations that can be given, from 0

    /// The last partner, who can be met in the trainer house.
    struct Trainer {
        std::string name;
        std::vector<Gen2SaveMon> party;

        static void fields(auto& self, auto&& field) {
            field("name", self.name);
            field("party", self.party);
        }
        bool operator==(const Trainer&) const = default;
    };

    Byte item;
    Byte unlocked{LOCKED};
    Byte backup_item;
    Byte daily_partners{LOCKED};
    std::vector<Word> partner_ids; ///< player ids of today's partners
    NumberList decorations_received;
    Word timer; ///< days to wait, and in the low byte the day it began
    Byte trainer_house_flag;
    ShortText<NAME_LENGTH> partner_name;
    std::optional<Trainer> trainer;

    /// Opens the feature; false if it was open.
    bool unlock();

    /// Before the world is saved, and when the game goes on.
    void backup();
    void restore();

    Record to_record() const;
    static Gen2MysteryGift from_record(const Value& stored);
    bool operator==(const Gen2MysteryGift&) const = default;
};

} // namespace tavrel
