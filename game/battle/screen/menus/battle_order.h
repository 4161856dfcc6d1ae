#pragma once

#include <functional>
#include <memory>
#include <set>

#include "game/battle/rules/battle.h"
#include "game/battle/rules/prize.h"
#include "game/core/result.h"
#include "game/data/records/map_place.h"
#include "game/data/records/pack_place.h"

namespace tavrel {

/// A battle that is ready to be fought, and what its screen must know of the world.
struct BattleOrder {
    std::unique_ptr<Battle> battle;

    std::string player_name = "TOVAN";
    bool player_is_girl = false; ///< as the third edition draws her

    // The enemy.
    std::string trainer_name; ///< the rival's, or a friend's over the link; else the cartridge's
    int trainer_index = 0;    ///< in the trainer's class

    /// Eggs travel with the party and fight no battles, but lists show them.
    struct Egg {
        int place = 0; ///< among all members
        std::string name;
    };
    std::vector<Egg> eggs{}; ///< by their places

    bool caught_before = false;  ///< the wild creature
    std::set<int> seen_before{}; ///< species of the enemy's party that the player had met

    // How it was met, for mods.
    std::string method{};
    MapId map{};
    Record world_context{}; ///< what the battle interrupts, for views that show it

    /// First generation: a ghost, which only the scope can unveil.
    enum class Ghost : std::uint8_t { NONE, HIDDEN, UNVEILED } ghost = Ghost::NONE;

    // The lesson in catching, which plays itself.
    bool tutorial = false;
    std::string tutor = "dude"; ///< whose back is seen; "old_man" or "prof_hollick"

    // What the trainer says at the end, and what happens then.
    std::string win_text, loss_text;
    std::string defeated_text; ///< first generation: what is said before them, like the next
    std::string blackout_text;
    bool can_lose = false;  ///< a loss does not black out
    bool leads_gym = false; ///< first generation: another victory music
    bool blacks_out = true; ///< false for the first rival, in the lab
    bool has_index = false; ///< the player owns the creature index
};

/// What the player gets for it.
struct BattleEarnings {
    PrizeMoney prize; ///< nothing shown: no line is said
    int pay_day = 0;
};

/// How a battle ended, for the world. The battle itself still has both parties.
struct BattleEnding {
    enum class Outcome : std::uint8_t { WON, LOST, RAN, CAUGHT };

    Outcome outcome = Outcome::RAN;
    Side winner = Side::NONE;
    BattleEarnings earnings;
    bool roamers_move = false;
    int victory_music = 0;
    std::string nickname;           ///< of who was caught; empty: as it is
    std::optional<bool> replaces{}; ///< in the contest: the catch replaces the one before
};

/// The world, as far as a battle needs it. Whoever opens the screen answers.
class BattleHost {
public:
    virtual ~BattleHost() = default;

    struct BagRow {
        int item = 0, quantity = 0;
    };

    /// All that the player owns, pocket by pocket, and what he can throw. Asked anew whenever it is
    /// shown.
    virtual std::vector<BagRow> bag() { return {}; }
    virtual std::vector<BagRow> balls() { return {}; }

    /// The numbers of the second generation's pockets, side by side. Mods may have added some.
    virtual std::vector<int> pockets() { return {1, 3, 2, 4}; }

    /// Where the second generation's pack was left.
    virtual PackPlace& pack_place() { return pack_place_; }

    /// SELECT in one of its pockets: picks up the row under the cursor, or puts down the held one;
    /// -1 for none. Whether the order has changed.
    virtual bool sort_pocket(const std::vector<BagRow>& /*rows*/, int /*cursor*/, int& /*held*/) {
        return false;
    }

    /// One is used up; -1: on nobody in particular.
    virtual void item_used(int /*item*/, int /*party_index*/) {}

    /// Why no ball may be thrown here; empty if one may.
    virtual std::string throw_refusal() { return {}; }

    /// What came of a thrown ball. The world takes it from the bag and keeps who is caught.
    struct Throw {
        bool ok = false;           ///< false: nothing was thrown
        bool storage_full = false; ///< that is why
        std::string refusal{};     ///< or this, in the world's own words
        int wobbles = 0;
        bool caught = false, dodged = false;

        /// Who is kept, 0 for the enemy as it is: whoever has transformed is a shape-shifter.
        int species = 0;
        bool known = false; ///< the index has its page already
        bool ends_battle = false;
        bool boxed = false, box_full = false; ///< the catch went into a box, and has filled it

        // In the contest.
        bool contest = false;
        struct Held {
            int species = 0, level = 0, max_hp = 0;
        } held{}; ///< who would be replaced
    };
    virtual Throw throw_ball(int /*ball*/) { return {}; }

    virtual void enemy_seen(int /*species*/, int /*form*/) {}

    /// Somebody of the player's party has fainted and is gone for good: see Battle::losses_last.
    virtual void somebody_lost() {}

    /// The player chooses what to do next: all that has happened stands in the battle.
    virtual void menu_opened() {}

    // Pages of their own. False: there is none, and the battle goes on. A place counts eggs too.

    virtual bool show_index_entry(int /*species*/, std::function<void()> /*closed*/) {
        return false;
    }
    virtual bool show_stats(int /*place*/, std::function<void(int place)> /*closed*/) {
        return false;
    }
    virtual bool ask_nickname(int /*species*/, std::function<void(std::string)> /*named*/) {
        return false;
    }

    // The end.

    virtual BattleEarnings earnings(bool /*won*/, bool /*caught*/) { return {}; }

    /// Writes the party and the money into the save. A failure is told to the player; the result
    /// stays.
    virtual Result keep(const BattleEarnings& /*earnings*/) { return Result::success(); }

    /// The screen has nothing more to show and may be closed.
    virtual void finished(const BattleEnding& /*ending*/) {}

private:
    PackPlace pack_place_;
};

} // namespace tavrel
