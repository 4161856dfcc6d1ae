/*
 * Holds a set of rules as a mode, a challenge and a bit mask of the quirks that are reproduced.
 * The mask in effective_ is what counts in play; the mode is the base against which single flags
 * stand apart, and that difference is found by XOR whenever the mode changes or the set is stored.
 * The challenge acts separately, through the methods that take a trainer's imported values and
 * return the ones to use. ActiveRules keeps the set that is installed.
 */
#include "game/options/rules.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

// clang-format off
const std::array<Gen2Rules::Flag, Gen2Rules::FLAG_COUNT> Gen2Rules::FLAGS = {{
    {Quirk::BELLY_DRUM_BOOSTS_BELOW_HALF_HP, "belly_drum_boosts_below_half_hp", false,
     "Belly Drum below half HP",
     "Attack is raised by two stages before the HP is checked, so a Belly Drum that fails for "
     "want of HP has already paid the boost."},
    {Quirk::MEDIUM_SLOW_LEVEL_ONE_UNDERFLOW, "medium_slow_level_one_underflow", false,
     "Medium Slow at level 1",
     "The experience formula is run at level 1, where the medium slow curve underflows and asks "
     "for about 16 million points."},
    {Quirk::CAUTIOUS_AI_ABANDONS_REMAINING_MOVES, "cautious_ai_abandons_remaining_moves", false,
     "Cautious trainer AI",
     "A trainer weighing its moves stops at the first one a roll passes over, leaving the rest "
     "of them unscored."},
    {Quirk::SHORT_HP_BAR_NUMBER_OFF_BY_ONE, "short_hp_bar_number_off_by_one", false,
     "Short HP bar's number",
     "The HP number printed while a short bar drains is rounded down where the rest of the "
     "routine rounds up, so it reads one low. Never the bar itself."},
    {Quirk::METAL_POWDER_OVERFLOW, "metal_powder_overflow", true,
     "Metal Powder on Morvip",
     "Boosting a Defense above 170 overflows, halves the attacker's Attack instead and folds the "
     "defence back below where it started."},
}};
// clang-format on

namespace {

// Each quirk's number is its bit, so quirks have to be numbered from 0 without gaps. Five flags
// give 31.
constexpr unsigned ALL_FLAGS = (1U << Gen2Rules::FLAG_COUNT) - 1;

const Gen2Rules::Flag* flag_named(std::string_view name) {
    for (const auto& flag : Gen2Rules::FLAGS) {
        if (flag.name == name) {
            return &flag;
        }
    }
    return nullptr;
}

} // namespace

// Any name other than the two tested, known or not, gets Metal Powder alone.
unsigned Gen2Rules::flags_of_mode(std::string_view mode) {
    if (mode == MODE_VANILLA) {
        return ALL_FLAGS;
    }
    if (mode == MODE_QOL) {
        return 0;
    }
    return 1U << static_cast<int>(Quirk::METAL_POWDER_OVERFLOW);
}

bool Gen2Rules::reproduces(std::string_view flag) const {
    const Flag* known = flag_named(flag);
    return known != nullptr && reproduces(known->quirk);
}

void Gen2Rules::set_flag(Quirk quirk, bool reproduce) {
    const unsigned bit = 1U << static_cast<int>(quirk);
    effective_ = reproduce ? effective_ | bit : effective_ & ~bit;
}

bool Gen2Rules::set_flag(std::string_view flag, bool reproduce) {
    const Flag* known = flag_named(flag);
    // An unknown name changes nothing. parse() ignores the result, so flags that are not in the
    // table are dropped.
    if (known == nullptr) {
        return false;
    }
    set_flag(known->quirk, reproduce);
    return true;
}

void Gen2Rules::set_mode(std::string_view mode) {
    // Has to be taken before mode_ changes: these are the flags that differ from the old mode, and
    // they keep their value. With Belly Drum switched on in the current mode, going to MODE_QOL
    // turns Metal Powder off and leaves Belly Drum on. Going to MODE_VANILLA instead makes Belly
    // Drum part of the mode, so it no longer stands apart afterwards.
    const unsigned apart = effective_ ^ flags_of_mode(mode_);
    mode_ = std::ranges::find(MODES, mode) != MODES.end() ? mode : MODE_CURRENT;
    const unsigned now = flags_of_mode(mode_);
    effective_ = (effective_ & apart) | (now & ~apart);
}

bool Gen2Rules::set_challenge(std::string_view challenge) {
    // An unknown challenge is refused and the old one stays, whereas set_mode() falls back to the
    // current mode.
    if (std::ranges::find(CHALLENGES, challenge) == CHALLENGES.end()) {
        return false;
    }
    challenge_ = challenge;
    return true;
}

void Gen2Rules::clear_flags() {
    effective_ = flags_of_mode(mode_);
}

// Goes by the flags in effect and not by mode_: a vanilla set with every quirk switched off is
// reported as MODE_QOL.
std::string_view Gen2Rules::mode_of() const {
    for (const std::string_view mode : MODES) {
        if (flags_of_mode(mode) == effective_) {
            return mode;
        }
    }
    return MODE_CUSTOM;
}

// The chosen mode is left out, so two sets that play alike match even if they were reached from
// different modes.
bool Gen2Rules::matches(const Gen2Rules& other) const {
    return challenge_ == other.challenge_ && effective_ == other.effective_;
}

std::shared_ptr<Gen2Rules> Gen2Rules::duplicate_rules() const {
    return std::make_shared<Gen2Rules>(*this);
}

Record Gen2Rules::to_dict() const {
    // Only flags that differ from the mode are stored. The current mode with Metal Powder switched
    // off stores that one flag as false; an untouched mode stores none.
    const unsigned apart = effective_ ^ flags_of_mode(mode_);
    Record flags;
    for (const Flag& flag : FLAGS) {
        if ((apart >> static_cast<int>(flag.quirk)) & 1U) {
            flags[flag.name] = reproduces(flag.quirk);
        }
    }
    return {{"mode", mode_}, {"challenge", challenge_}, {"flags", std::move(flags)}};
}

Gen2Rules Gen2Rules::parse(const Value& stored) {
    const Record& row = as_record(stored);
    Gen2Rules rules;
    // The mode comes before the flags. Set afterwards, it would overwrite a flag whose stored
    // value happens to equal that of the starting mode.
    rules.set_mode(text_of(row, "mode"));
    rules.set_challenge(text_of(row, "challenge"));
    for (const auto& [name, value] : record_of(row, "flags")) {
        rules.set_flag(std::string_view(name), as_flag(value));
    }
    return rules;
}

std::string_view Gen2Rules::challenge_title(std::string_view challenge) {
    if (challenge == CHALLENGE_HARD) {
        return "Hard";
    }
    return challenge == CHALLENGE_BRENNOCK ? "Brennock" : "Vanilla";
}

std::string Gen2Rules::challenge_detail(std::string_view challenge, int generation) {
    if (challenge == CHALLENGE_BRENNOCK) {
        return "One catch per area, a faint is permanent, every Mirelk is nicknamed, and losing "
               "the party ends the run for good.";
    }
    if (challenge != CHALLENGE_HARD) {
        return "The cartridge's own game. Trainers bring the parties they were written with, and "
               "whoever loses walks back with half the money.";
    }
    const char* trainers =
        generation == 1 ? "Every trainer scores with all three of the game's own AI layers and "
                          "brings"
                        : "Every trainer scores with all ten of the game's own AI layers, switches "
                          "out often, and brings";
    return format_text("%s a party %d%% higher with perfect DVs and full stat experience.",
                       trainers, HARD_LEVEL_BONUS_PERCENT);
}

int Gen2Rules::ai_move_weights(int imported) const {
    // The hard challenge sets every bit of the mask, whatever was imported.
    return is_hard() ? AI_MOVE_WEIGHTS_MASK : imported & AI_MOVE_WEIGHTS_MASK;
}

int Gen2Rules::ai_item_switch(int imported) const {
    const int flags = imported & AI_ITEM_SWITCH_MASK;
    // Both lower frequencies are cleared before the highest is set, so just one of the three
    // remains. The other bits inside the mask stay as imported.
    return is_hard() ? (flags & ~(SWITCH_RARELY | SWITCH_SOMETIMES)) | SWITCH_OFTEN : flags;
}

std::vector<int> Gen2Rules::gen1_ai_layers(const std::vector<int>& imported) const {
    return is_hard() ? std::vector{1, 2, 3} : imported;
}

int Gen2Rules::trainer_level(int level) const {
    if (!is_hard() || level <= 0) {
        return level;
    }
    if (level >= MAX_LEVEL) {
        return MAX_LEVEL;
    }
    // The division rounds down and would give low levels no bonus, so at least one level is added.
    // The sum stops at MAX_LEVEL.
    return std::min(level + std::max(level * HARD_LEVEL_BONUS_PERCENT / 100, 1), MAX_LEVEL);
}

int Gen2Rules::trainer_dvs(int imported) const {
    // Four DVs of four bits each, all 15.
    return is_hard() ? 0xFFFF : imported;
}

// Empty outside the hard challenge.
Record Gen2Rules::trainer_stat_exp() const {
    Record stats;
    if (is_hard()) {
        for (const char* stat : {"hp", "attack", "defense", "speed", "special"}) {
            stats[stat] = HARD_STAT_EXP;
        }
    }
    return stats;
}

void ActiveRules::install(std::shared_ptr<const Gen2Rules> rules) {
    // A null set is replaced by a default one, so rules_ is never null after this call. The set is
    // shared and not copied: changes its owner makes later are seen here too.
    rules_ = rules ? std::move(rules) : std::make_shared<Gen2Rules>();
}

} // namespace tavrel
