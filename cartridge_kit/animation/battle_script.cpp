/*
 * Translates the text of battle animations into byte programs. read() takes a file apart into
 * animations and routines, enters their names in labels_ and hands each line to add(), which
 * writes a mark, a wait or an opcode; add_operand() then writes what follows the opcode. The
 * programs of all files gather in programs_, and names must be unique across those files. places_
 * holds the jump targets of one animation or routine at a time, so read() refills it before
 * translating any of its lines.
 */
#include "cartridge_kit/animation/battle_script.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

// A wait is a bare byte up to 207, which is 0xCF, just below the first opcode, 0xD0. That is how a
// wait and a command are told apart.
constexpr int RETURN = 0xFF, LONGEST_WAIT = 207;

// The words in operands do two jobs: their number is how many words a line must have after the
// name, and each one tells add_operand() how to read its word.
struct Command {
    std::string_view name;
    int opcode;
    std::string_view operands = {}; ///< a kind for each
};

// clang-format off
constexpr Command COMMANDS[] = {
    {"obj", 0xD0, "obj byte byte byte"},
    {"gfx_1", 0xD1, "gfx"},                  {"gfx_2", 0xD2, "gfx gfx"},
    {"gfx_3", 0xD3, "gfx gfx gfx"},          {"gfx_4", 0xD4, "gfx gfx gfx gfx"},
    {"gfx_5", 0xD5, "gfx gfx gfx gfx gfx"},
    {"inc_obj", 0xD6, "byte"},               {"set_obj", 0xD7, "byte byte"},
    {"inc_bg_effect", 0xD8, "effect"},       {"battler_gfx_1row", 0xD9},
    {"battler_gfx_2row", 0xDA},              {"check_vellball", 0xDB},
    {"raise_sub", 0xDD},                     {"drop_sub", 0xDE},
    {"reset_obp0", 0xDF},                    {"sound", 0xE0, "ear sound"},
    {"cry", 0xE1, "byte"},                   {"minimize_opp", 0xE2},
    {"clear_objs", 0xE5},                    {"update_actor_pic", 0xE8},
    {"minimize", 0xE9},
    {"if_param_and", 0xEE, "byte place"},    {"jump_until", 0xEF, "place"},
    {"bg_effect", 0xF0, "effect byte side byte"},
    {"bgp", 0xF1, "byte"},                   {"obp0", 0xF2, "byte"},
    {"obp1", 0xF3, "byte"},                  {"keep_sprites", 0xF4},
    {"if_param_equal", 0xF8, "byte place"},  {"set_var", 0xF9, "byte"},
    {"inc_var", 0xFA},                       {"if_var_equal", 0xFB, "byte place"},
    {"jump", 0xFC, "place"},                 {"loop", 0xFD, "byte place"},
    {"call", 0xFE, "place"},                 {"ret", RETURN},
};

/// What happens to the whole screen or to a creature's picture, by number. The first two editions
/// lack "body_slam" and count on without it.
constexpr std::string_view EFFECTS[] = {
    "end", "flash_inverted", "flash_white", "white_hues", "black_hues", "alternate_hues",
    "cycle_ob_pals_gray_and_yellow", "cycle_mid_ob_pals_gray_and_yellow", "cycle_bg_pals_inverted",
    "hide_mon", "show_mon", "enter_mon", "return_mon", "surf", "whirlpool", "teleport",
    "night_shade", "battler_obj_1row", "battler_obj_2row", "double_team", "acid_armor",
    "rapid_flash", "fade_mon_to_light", "fade_mon_to_black", "fade_mon_to_light_repeating",
    "fade_mon_to_black_repeating", "cycle_mon_light_dark_repeating", "flash_mon_repeating",
    "fade_mons_to_black_repeating", "fade_mon_to_white_wait_fade_back", "fade_mon_from_white",
    "shake_screen_x", "shake_screen_y", "withdraw", "bounce_down", "dig", "tackle", "body_slam",
    "wobble_mon", "remove_mon", "wave_deform_mon", "psychic", "beta_send_out_mon1",
    "beta_send_out_mon2", "flail", "beta_pursuit", "rollout", "vital_throw", "start_water", "water",
    "end_water", "vibrate_mon", "wobble_player", "wobble_screen",
};
// clang-format on

int effect_number(std::string_view name, bool third) {
    // The place of "body_slam" in EFFECTS, which must move with the list. "tackle", at 36, has the
    // same number everywhere; "wobble_mon", at 38, stays 38 if third is set and becomes 37
    // otherwise. An unknown name gives -1, which add_operand() reports.
    constexpr int BODY_SLAM = 37;
    const auto* found = std::ranges::find(EFFECTS, name);
    const auto number = static_cast<int>(found - std::begin(EFFECTS));
    return found == std::end(EFFECTS) ? -1 : third || number < BODY_SLAM ? number : number - 1;
}

/// "200" or "$C8".
int byte_word(std::string_view word) {
    constexpr int HEX = 16;
    if (!word.starts_with('$')) {
        return number_word(word);
    }
    char* end = nullptr;
    // A copy, because strtol needs a terminated string and a view does not promise one.
    const std::string digits(word.substr(1));
    const long value = std::strtol(digits.c_str(), &end, HEX);
    // The whole word must be hexadecimal: "$CG" stops at the G and gives -1. A bare "$" also ends
    // at the terminator, hence the question whether there are digits.
    return *end == '\0' && !digits.empty() ? static_cast<int>(value) : -1;
}

} // namespace

void BattleScripts::read(const std::string& name) {
    const CountryFile file(kit_, name);
    for (const Statement& statement : file.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        if ((words[0] != "animation" && words[0] != "routine") || words.size() < 2) {
            file.complain(statement, "here begins an animation or a routine");
            continue;
        }
        // The first name makes the label and the others are further names for it: "animation a b"
        // enters both under "anims.script.a". A name that is already taken is reported and keeps
        // its earlier label.
        const std::string label = "anims.script." + std::string(words[1]);
        for (std::size_t i = 1; i < words.size(); ++i) {
            if (!labels_.try_emplace(std::string(words[i]), label).second) {
                file.complain(statement, std::string(words[i]) + " moves already");
            }
        }
        programs_.mark(label);
        // The places are collected before any line is translated, so that a jump can name a place
        // further down. Clearing them keeps those of the previous animation from being taken for
        // this one's.
        places_.clear();
        for (const SourceLine& line : statement.below) {
            if (line.text.ends_with(':')) {
                places_.insert(line.text.substr(0, line.text.size() - 1));
            }
        }
        for (const SourceLine& line : statement.below) {
            if (!line.text.empty()) {
                // The label becomes part of each place's name, so two animations can both have a
                // place called "again".
                add(file, {line.number, line.text, {}}, label + ".");
            }
        }
        // Added even if the last line was "ret", so that no program can run on into the next one.
        programs_.add(RETURN);
    }
}

void BattleScripts::add(const CountryFile& file, const Statement& line, const std::string& scope) {
    const std::vector<std::string_view> words = words_of(line);
    if (words.size() == 1 && words[0].ends_with(':')) {
        programs_.mark(scope + std::string(words[0].substr(0, words[0].size() - 1)));
        return;
    }
    if (words[0] == "wait" && words.size() == 2) {
        int frames = file.number(line, words[1]);
        // A byte of 207 stands for 208 frames here, which is why one more is taken off than is
        // written. "wait 300" becomes 207 and 92; "wait 208" becomes 207 and 0.
        for (; frames > LONGEST_WAIT; frames -= LONGEST_WAIT + 1) {
            programs_.add(LONGEST_WAIT);
        }
        programs_.add(frames);
        return;
    }
    const auto* command = std::ranges::find(COMMANDS, words[0], &Command::name);
    if (command == std::end(COMMANDS)) {
        file.complain(line, std::string(words[0]) + " is no command");
        return;
    }
    const std::vector<std::string_view> kinds = words_of(command->operands);
    // A command without operands is handled on its own, so the result does not depend on what
    // words_of() makes of an empty text.
    const std::size_t wanted = command->operands.empty() ? 0 : kinds.size();
    // Checked before the opcode is written: a line with the wrong number of words leaves no half
    // command behind, and words[i + 1] below stays in range.
    if (words.size() != wanted + 1) {
        file.complain(line, format_text("this takes %zu words: %s", wanted,
                                        std::string(command->operands).c_str()));
        return;
    }
    programs_.add(command->opcode);
    for (std::size_t i = 0; i < wanted; ++i) {
        add_operand(file, line, kinds[i], words[i + 1], scope);
    }
}

void BattleScripts::add_operand(const CountryFile& file, const Statement& line,
                                std::string_view kind, std::string_view word,
                                const std::string& scope) {
    if (kind == "place") {
        const std::string place(word);
        // A place in the same animation wins over a routine of that name. Anything else is taken
        // as the label of an animation or routine; labels_ is not consulted, so it has to be the
        // first of its names. The return skips the byte check, since a reference is written here
        // and no number.
        programs_.add_near((places_.contains(place) ? scope : "anims.script.") + place);
        return;
    }
    int value = byte_word(word);
    if (kind == "side") {
        // Sides and ears count in opposite ways: "foe" is 0 as a side but 1 as an ear. Other words
        // keep their value as a number.
        value = word == "foe" ? 0 : word == "self" ? 1 : value;
    } else if (kind == "ear") {
        value = word == "self" ? 0 : word == "foe" ? 1 : value;
    } else if (kind == "effect") {
        // Effects go by name only: a number is looked up as a name too and gives -1.
        value = effect_number(word, kit_.third());
    } else if (value < 0) {
        // Only a word that is no number is looked up, so the remaining kinds accept either form.
        value = kit_.names.find(kind, word).value_or(-1);
    }
    // An operand is a single byte; the -1 of an unknown word is caught here too.
    if (value < 0 || value > 255) {
        file.complain(line, std::string(word) + " is no " + std::string(kind));
    }
    programs_.add(value);
}

// An empty result means that no script has this name; write_battle_anims() uses that to report
// moves without an animation.
std::string BattleScripts::label_of(std::string_view name) const {
    const auto found = labels_.find(name);
    return found == labels_.end() ? std::string() : found->second;
}

} // namespace tavrel
