#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

/// The quirks of the second-generation cartridges that a rule set can switch. One that is on
/// behaves as the cartridge did, one that is off gives the corrected answer.
enum class Quirk {
    BELLY_DRUM_BOOSTS_BELOW_HALF_HP,
    MEDIUM_SLOW_LEVEL_ONE_UNDERFLOW,
    CAUTIOUS_AI_ABANDONS_REMAINING_MOVES,
    SHORT_HP_BAR_NUMBER_OFF_BY_ONE,
    METAL_POWDER_OVERFLOW,
};

/// Which quirks a run reproduces, and the challenge it is played under.
///
/// The settings hold one, every new save gets a copy and keeps it for good. Battles, the overworld
/// and trainer parties hold their run's own; code that has none asks ActiveRules.
class Gen2Rules {
public:
    static constexpr std::string_view MODE_CURRENT = "current"; ///< the fixes that hurt nobody
    static constexpr std::string_view MODE_VANILLA = "vanilla"; ///< every quirk
    static constexpr std::string_view MODE_QOL = "qol";         ///< no quirk
    static constexpr std::string_view MODE_CUSTOM = "custom";   ///< only ever answered by mode_of()
    static constexpr std::array MODES = {MODE_CURRENT, MODE_VANILLA, MODE_QOL};

    static constexpr std::string_view CHALLENGE_VANILLA = "vanilla";
    static constexpr std::string_view CHALLENGE_HARD = "hard";
    static constexpr std::string_view CHALLENGE_BRENNOCK = "brennock";
    static constexpr std::array CHALLENGES = {CHALLENGE_VANILLA, CHALLENGE_HARD,
                                              CHALLENGE_BRENNOCK};

    struct Flag {
        Quirk quirk;
        std::string_view name; ///< as stored
        bool in_current;       ///< its value in mode "current"
        std::string_view title;
        std::string_view detail;
    };
    static constexpr int FLAG_COUNT = 5;
    static const std::array<Flag, FLAG_COUNT> FLAGS; ///< in the order of Quirk

    static constexpr int HARD_LEVEL_BONUS_PERCENT = 15;
    static constexpr int HARD_STAT_EXP = 65535;
    static constexpr int MAX_LEVEL = 100;
    static constexpr int AI_MOVE_WEIGHTS_MASK = 1023; ///< the ten layers that score moves
    static constexpr int AI_ITEM_SWITCH_MASK = 119;   ///< of the six below
    static constexpr int SWITCH_OFTEN = 1, SWITCH_RARELY = 2, SWITCH_SOMETIMES = 4;
    static constexpr int ALWAYS_USE = 16, UNKNOWN_USE = 32, CONTEXT_USE = 64;

    /// Whether the run behaves as the cartridge did.
    bool reproduces(Quirk quirk) const { return (effective_ >> static_cast<int>(quirk)) & 1U; }
    bool reproduces(std::string_view flag) const; ///< false for an unknown name

    const std::string& mode() const { return mode_; }
    const std::string& challenge() const { return challenge_; }
    bool is_brennock() const { return challenge_ == CHALLENGE_BRENNOCK; }
    bool is_hard() const { return challenge_ == CHALLENGE_HARD; }

    /// Sets one quirk apart from the mode, or puts it back to what the mode says.
    void set_flag(Quirk quirk, bool reproduce);
    bool set_flag(std::string_view flag, bool reproduce); ///< false for an unknown name

    /// Anything but a mode gives "current". Quirks that were set apart stay as they are.
    void set_mode(std::string_view mode);

    /// Anything but a challenge changes nothing and answers false.
    bool set_challenge(std::string_view challenge);

    /// Puts every quirk back to what the mode says.
    void clear_flags();

    /// The mode that the quirks amount to, whatever was chosen; "custom" for none of them.
    std::string_view mode_of() const;

    /// Whether both play alike: the same challenge, and the same value for every quirk.
    bool matches(const Gen2Rules& other) const;

    std::shared_ptr<Gen2Rules> duplicate_rules() const;

    /// The stored form: "mode", "challenge", and in "flags" only what differs from the mode.
    Record to_dict() const;
    static Gen2Rules parse(const Value& stored); ///< always a rule set

    static std::string_view challenge_title(std::string_view challenge);
    static std::string challenge_detail(std::string_view challenge, int generation = 2);

    /// What a trainer of the cartridge becomes under the challenge.
    int ai_move_weights(int imported) const;
    int ai_item_switch(int imported) const;
    std::vector<int> gen1_ai_layers(const std::vector<int>& imported) const;
    int trainer_level(int level) const;
    int trainer_dvs(int imported) const;
    Record trainer_stat_exp() const; ///< by stat; empty where the challenge adds none

private:
    static unsigned flags_of_mode(std::string_view mode);

    std::string mode_{MODE_CURRENT};
    std::string challenge_{CHALLENGE_VANILLA};
    unsigned effective_ = flags_of_mode(MODE_CURRENT); ///< a bit for each quirk
};

/// The rule set in force, for code that has no run's own at hand. Opening a battle or the overworld
/// installs that run's; with no save selected it is the settings' own, so edits count at once.
class ActiveRules {
public:
    /// The object itself goes in force, not a copy; for null, a default rule set.
    void install(std::shared_ptr<const Gen2Rules> rules);

    const std::shared_ptr<const Gen2Rules>& active() const { return rules_; }
    bool hardware(Quirk quirk) const { return rules_->reproduces(quirk); }

private:
    std::shared_ptr<const Gen2Rules> rules_ = std::make_shared<Gen2Rules>();
};

} // namespace tavrel
