/*
 * Writes the machine code for single sentences of a script. write_sentence first takes the words
 * that need logic of their own, then looks the rest up in the phrase tables, where write_phrase
 * fills the gaps with numbers from number_of. ask writes the test behind an "if" or "unless", and
 * move turns a list of steps into data for the walking routines. The lines go out through code(),
 * while texts and step lists wait in texts_ until the script has ended. Words that name a person
 * need map_ to be set, and reached_ tells whether the next line can still be run.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/world/script_writer.h"
#include "game/core/text.h"
#include "game/gen1/layout/field/events.h"

namespace tavrel {

namespace {

/// What a word says in machine code. "{item}" stands for the next word of the sentence, read as the
/// name of an item.
struct Phrase {
    // Pieces of the code are parted by '|', and each gap in braces uses up one word of the
    // sentence, from left to right. An empty code means that the word is known but writes nothing.
    std::string_view word, code;
};
constexpr Phrase PHRASES[] = {
    {"give", "ld b, {item} | ld c, {number} | call give_item"},
    {"givevell", "ld b, {species} | ld c, {number} | call give_mirelk"},
    {"take",
     "ld a, {item} | ld [item_to_remove], a | ld b, remove_item_bank |"
     "ld hl, remove_item | call bankswitch"},
    {"cry", "ld a, {species} | call play_cry"},
    {"vellpic",
     "ld a, {species} | ld [cur_party_species], a | far display_mon_front_sprite_in_box"},
    // The click of the press before it would swallow it.
    {"playsound", "call wait_for_sound | ld a, {sound} | call play_sound"},
    {"waitsfx", "call wait_for_sound"},
    {"playmusic", "far {music}"},
    {"playmapmusic", "call play_default_music"},
    {"pause", "ld c, {number} | call delay_frames"},
    {"moveobject",
     "ld a, {person} | ld [sprite_index_wram], a | ld a, {number} + 4 |"
     "ld [sprite_map_x], a | ld a, {number} + 4 | ld [sprite_map_y], a |"
     "call set_sprite_position"},
    {"showemote",
     "ld a, {emote} | ld [which_emotion_bubble], a | ld a, {person} |"
     "ld [emotion_bubble_sprite], a | predefined emotion_bubble"},
    {"loadtrainer",
     "ld a, {class} + 200 | ld [cur_opponent], a | ld a, {number} |"
     "ld [trainer_no], a"},
    {"safari",
     "ld a, 30 | ld [num_safari_balls], a | ld a, 1 | ld [safari_steps], a | ld a, 246 |"
     "ld [safari_steps + 1], a"},
    {"safari_ends", "xor a | ld [num_safari_balls], a"},
    {"lesson",
     "ld a, 1 | ld [battle_type], a | ld a, {species} | ld [cur_opponent], a |"
     "ld a, 5 | ld [cur_enemy_level], a"},
    {"winlosstext", "ld hl, {name} | ld de, {name} | call save_end_battle_text"},
    {"scall", "call {name}#code"},
    {"setscene", "ld a, {scene} | ld [cur_map_script], a"}, // begin_scene() remembers it
    {"setmapscene", "ld hl, map_scripts + {map} | ld [hl], {scene}"},
    {"changeblock",
     "ld c, {half} | ld b, {half} | ld a, {number} | ld [new_tile_block], a |"
     "predefined replace_tile_block"},
    {"trade", "ld a, {number} | ld [which_trade], a | predefined in_game_trade"},
    // The companion is there at once, in front of the player.
    {"accompanies", "ld a, 7 | ld [zumbrel_spawn_state], a | far schedule_zumbrel_spawn"},
    {"halloffame", "xor a | ld [last_blackout_map], a | predefined hall_of_fame_pc | call init"},
    // What this generation does by itself, or not at all
    {"greet", ""},
    {"opentext", ""},
    {"closetext", ""},
    {"waitbutton", ""},
    {"more", ""},
    {"faceplayer", ""},
    {"loadvar", ""},
    {"closevellpic", ""},
    {"reloadmapafterbattle", ""},
    {"addcellnum", ""},
    {"refreshmap", ""},
};
// Found by the word after "special". write_phrase would get that same word as the first to fill
// in, so a gap here would receive the name of the special itself.
constexpr Phrase SPECIALS[] = {
    {"heal_party", "predefined heal_party"},
    {"rate_index", "predefined display_dex_rating"},
    {"fade_out", "call fade_out_black"},
    {"fade_in", "call fade_in_black"},
    {"fade_to_white", "call fade_out_white"},
    {"fade_from_white", "call fade_in_white"},
    {"name_rival", ""}, // he has been asked before the story began
};

struct Numbered {
    std::string_view word;
    int number;
};
// The number is the bit within obtained_badges, for setflag as well as for checkflag.
constexpr Numbered BADGES[] = {{"brick_badge", 0}, {"loaf_badge", 1}};
constexpr Numbered EMOTES[] = {{"shock", 0}, {"question", 1}, {"happy", 2}};

/// Directions as movements, as buttons and as facings.
struct Direction {
    std::string_view word;
    // The movement goes into the step list of other people, the button into the simulated presses
    // of the player, and the facing is what turn() writes.
    int movement, button, facing;
};
constexpr Direction DIRECTIONS[] = {{"down", 0x00, 0x80, 0},
                                    {"up", 0x40, 0x40, 4},
                                    {"left", 0x80, 0x20, 8},
                                    {"right", 0xC0, 0x10, 12}};

template <class Row, std::size_t N>
const Row* find_word(const Row (&rows)[N], std::string_view word) {
    // Only the whole word matches. The pointer leads into the table itself, so it stays valid as
    // long as the table does.
    const auto found = std::ranges::find(rows, word, &Row::word);
    return found == std::end(rows) ? nullptr : &*found;
}

} // namespace

// Words must not be empty. The order of the branches matters: a word handled here never reaches
// the phrase tables.
void ScriptWriter::write_sentence(Words words, Lines below) {
    const std::string_view word = words[0];
    const std::string_view what = words.size() > 1 ? words[1] : std::string_view();
    if (word.ends_with(':')) {
        // The script's name in front keeps equal labels of two scripts apart: "again:" in script S
        // becomes "S#again:".
        code(scope_ + "#" + std::string(word));
        // A jump may land here even if the code above has ended, so what follows needs an ending
        // again.
        reached_ = true;
    } else if (word == "code") {
        write_code(below);
    } else if (word == "say") {
        say(below);
    } else if (word == "talk" || word == "read") {
        say(below);
        write_end();
    } else if (word == "bye" || word == "end" || word == "endcallback") {
        write_end();
    } else if (word == "remember" || word == "forget") {
        remember(what, word == "remember");
    } else if (word == "appear" || word == "disappear") {
        toggle(country_.passer(*map_, number_of("person", what)), word == "disappear");
    } else if (word == "move") {
        move(what, below);
    } else if (word == "turnobject" && words.size() > 2) {
        turn(what, words[2]);
    } else if (word == "sjump") {
        // A place in this script wins over another script of that name. Other scripts are entered
        // at "#code", behind the byte that opens them, which is no instruction.
        code("jp " + (labelled_.contains(what) ? scope_ + "#" + std::string(what)
                                               : std::string(what) + "#code"));
        // Nothing runs on past the jump, so write_end() adds no ending until a label follows.
        reached_ = false;
    } else if (word == "setflag") { // only badges and the index are remembered like that
        if (const Numbered* badge = find_word(BADGES, what)) {
            codef("ld hl, obtained_badges | set %d, [hl]", badge->number);
        } else if (what == "velldex") {
            constexpr int GOT_VELLDEX = 37; // an event that the game knows
            // Eight events share a byte: 37 / 8 = 4 and 37 % 8 = 5, which gives "ld hl,
            // event_flags + 4 | set 5, [hl]".
            codef("ld hl, event_flags + %d | set %d, [hl]", GOT_VELLDEX / 8, GOT_VELLDEX % 8);
        }
    } else if (const Phrase* phrase =
                   word == "special" ? find_word(SPECIALS, what) : find_word(PHRASES, word)) {
        // The phrase comes first, and what some words need besides follows it. ask() relies on
        // this order for "givevell".
        write_phrase(phrase->code, words.subspan(1));
        if (word == "setscene") {
            begin_scene(*map_, number_word(what));
        } else if (const FirstMap* map = country_.find(what); word == "setmapscene" && map) {
            // begin_scene() gets the scene as the script counts it, whereas the phrase has already
            // written it as a state through number_of("scene").
            begin_scene(*map, number_word(words[2]));
        } else if (word == "vellpic") {
            introduced_ = what;
        } else if (word == "givevell" && what == introduced_) {
            // Who has been shown before is chosen: the first friend.
            codef("ld a, %d | ld [player_starter], a", number_of("species", what));
        } else if (const int leader = word == "loadtrainer" ? leader_number(what) : 0; leader > 0) {
            // Written for leaders alone; for any other class leader_number() answers 0 and
            // gym_leader_no is left as it was.
            codef("ld a, %d | ld [gym_leader_no], a", leader);
        }
    } else {
        fail("Cartridges of the first generation cannot do that: " + std::string(word) + " " +
             std::string(what));
    }
}

/// Leaders count from 1, and have a song and a move of their own.
int ScriptWriter::leader_number(std::string_view trainer_class) {
    const auto& leaders = Gen1Layout::GYM_LEADER_CLASSES;
    const auto found = std::ranges::find(leaders, number_of("class", trainer_class));
    // The place in the list plus one, so the third class gives 2 + 1 = 3, and 0 is free to mean
    // that the class is no leader's.
    return found == leaders.end() ? 0 : static_cast<int>(found - leaders.begin()) + 1;
}

void ScriptWriter::write_phrase(std::string_view phrase, Words words) {
    std::string lines(phrase);
    // Each round replaces one gap and searches on from the same spot. With "changeblock 4 6 20"
    // the two halves become 2 and 3, and the number 20.
    for (auto at = lines.find('{'); at != std::string::npos; at = lines.find('{', at)) {
        const auto end = lines.find('}', at);
        const std::string kind = lines.substr(at + 1, end - at - 1);
        const std::string_view word = words.empty() ? std::string_view() : words[0];
        // A sentence that has run out of words hands on empty ones, which number_of() turns into 1
        // for a "number".
        words = words.subspan(words.empty() ? 0 : 1);
        // A name goes in as it stands, for the assembler to resolve. Music is the same routine
        // whatever song the script asks for.
        lines.replace(at, end + 1 - at,
                      kind == "name"    ? std::string(word)
                      : kind == "music" ? "music_rival_start"
                                        : std::to_string(number_of(kind, word)));
    }
    code(lines);
}

int ScriptWriter::number_of(const std::string& kind, std::string_view word) {
    const int number = number_word(word);
    if (kind == "number") {
        // A count may be left out: "give" with an item alone gives one.
        return word.empty() ? 1 : number;
    }
    if (kind == "half" || kind == "scene") {
        // Halves round down, so 6 and 7 both become 3.
        return kind == "half" ? number / 2 : FirstMap::scene_state(number);
    }
    if (kind == "person") {
        const int person = map_->person(word);
        // person() answers 0 for a name it does not find, and 0 is also the player's number. Only
        // the word "player" may therefore end up with it.
        if (person == 0 && word != "player") {
            fail("Nobody on this map is called " + std::string(word) + ".");
        }
        return person;
    }
    // The kind is checked too, since a map may share its name with something of another kind.
    if (const FirstMap* map = country_.find(word); map && kind == "map") {
        return map->state;
    }
    if (const Numbered* emote = kind == "emote" ? find_word(EMOTES, word) : nullptr) {
        return emote->number;
    }
    // Whatever has no rule above, such as items, species, classes, events and sounds, is looked up
    // in the kit's names under its kind.
    const std::optional<int> named = kit_.names.find(kind, word);
    if (!named) {
        fail("There is no " + kind + " " + std::string(word) + ".");
    }
    return named.value_or(0);
}

/// Asks, and jumps away if the answer is not the wanted one. Where everybody knows the answer it
/// only says so.
std::optional<bool> ScriptWriter::ask(Words words, bool wanted, const std::string& other) {
    // No value in the answer means that a test and a jump have been written. A value means that
    // the answer is known beforehand and no code was needed.
    const std::string_view about = words.empty() ? std::string_view() : words[0];
    const std::string_view what = words.size() > 1 ? words[1] : std::string_view();
    // The flags that stand for a no and for a yes. Tests that leave zero for a no keep these; the
    // others swap or replace them.
    const char *no = "z", *yes = "nz";
    if (about == "happened") {
        const int event = number_of("event", what);
        codef("ld a, [event_flags + %d] | bit %d, a", event / 8, event % 8);
    } else if (about == "carry") { // as the code above has left it
        no = "nc";
        yes = "c";
    } else if (about == "zero") {
        std::swap(no, yes);
    } else if (about == "yes") {
        // The first entry of the menu, number 0, is the yes. Hence zero means yes here, and the
        // two flags change places.
        code("call yes_no_choice | ld a, [current_menu_item] | and a");
        std::swap(no, yes);
    } else if (about == "has") {
        codef("ld b, %d | call is_item_in_bag", number_of("item", what));
    } else if (about == "give" || about == "givevell") {
        // The gift is made by the question itself, and carry tells whether it worked. For
        // "givevell" a few loads may follow the call, but "ld" leaves the flags alone, so carry
        // still holds at the jump.
        write_sentence(words, {});
        no = "nc";
        yes = "c";
    } else if (const Numbered* badge = find_word(BADGES, what); badge && about == "checkflag") {
        codef("ld a, [obtained_badges] | bit %d, a", badge->number);
    } else {
        // Scripts written for this generation must ask only what it knows; in the shared ones an
        // unknown question is simply answered with no.
        if (retold_) {
            fail("Nobody can ask that here: " + std::string(about) + ".");
        }
        return false; // no clock, no telephone
    }
    // The jump is taken on the unwanted answer: "if happened" becomes "jp z", "unless happened"
    // becomes "jp nz".
    codef("jp %s, %s", wanted ? no : yes, other.c_str());
    return std::nullopt;
}

void ScriptWriter::say(Lines below) {
    code("ld hl, " + text_label(below) + "| call print_text");
}

/// Those who were there until it happened go at once.
void ScriptWriter::remember(std::string_view event, bool set) {
    const int number = number_of("event", event);
    codef("ld hl, event_flags + %d | %s %d, [hl]", number / 8, set ? "set" : "res", number % 8);
    const std::vector<Passer>& passers = country_.passers();
    // The index in passers() is the number that toggle() needs. It covers people on other maps as
    // well, and forgetting the event shows them again.
    for (std::size_t i = 0; i < passers.size(); ++i) {
        const KitMap& map = passers[i].map->map;
        // People are numbered from 1 because 0 is the player, so the list is read one place lower.
        if (map.people[static_cast<std::size_t>(passers[i].person) - 1].until == event) {
            toggle(static_cast<int>(i), set);
        }
    }
}

void ScriptWriter::toggle(int passer, bool hidden) {
    // The number travels through memory because "predefined" loads register a with the number of
    // the routine.
    codef("ld a, %d | ld [toggleable_index], a | predefined %s", passer,
          hidden ? "hide_object" : "show_object");
}

int ScriptWriter::button_of(std::string_view direction) {
    const Direction* way = find_word(DIRECTIONS, direction);
    return way ? way->button : 0;
}

void ScriptWriter::move(std::string_view person, Lines steps) {
    // Frames to wait for each step of somebody else. Three steps wait 48; sixteen would be 256,
    // which is cut to 255, the most that register c holds.
    constexpr int STEP_FRAMES = 16;
    const bool player = person == "player";
    std::vector<std::string> path;
    // Writes the steps gathered so far as one walk and empties the path. With no steps it writes
    // nothing, so it may be called before every other kind of movement.
    const auto walk = [&] {
        if (path.empty()) {
            return;
        }
        const std::string label = new_label();
        if (player) {
            std::ranges::reverse(path); // the last button is pressed first
            code("ld hl, simulated_joypad_end | ld de, " + label +
                 "| call decode_rle | dec a | ld [simulated_joypad_index], a |"
                 "call start_simulating_joypad");
            // The end mark is added after the reversal, or it would stand at the front.
            path.emplace_back("255, 0");
        } else {
            choose(person);
            // The script would go on while he walks.
            codef("ld de, %s | call move_sprite | ld c, %d | call delay_frames", label.c_str(),
                  std::min(STEP_FRAMES * static_cast<int>(path.size()), 255));
            path.emplace_back("255");
        }
        // The list is data and must not be run into, so it waits behind the script together with
        // the texts.
        texts_.push_back({line_, 0, label + ":"});
        texts_.push_back({line_, 0, "byte " + join_texts(path, ", ")});
        path.clear();
    };
    for (const Statement& step : statements_of(steps)) {
        line_ = step.line;
        const std::vector<std::string_view> words = words_of(step);
        const Direction* direction =
            find_word(DIRECTIONS, words.size() > 1 ? words[1] : std::string_view());
        const int times = words.size() > 2 ? number_word(words[2]) : 1;
        // Every word that ends in "step" walks at the same pace.
        if (words[0].ends_with("step") && direction) {
            if (player) {
                // The player's list counts presses, the others' has a byte for each step: three to
                // the right are "16, 3" here and "192, 192, 192" below.
                path.push_back(format_text("%d, %d", direction->button, times));
            } else {
                path.insert(path.end(), static_cast<std::size_t>(times),
                            std::to_string(direction->movement));
            }
            continue;
        }
        // Steps before a turn or a pause have to be written first, to keep the order of the
        // script.
        walk();
        if (words[0] == "turn_head" && direction) {
            turn(person, words[1]);
        } else if (words[0] == "wait" && words.size() == 2) {
            codef("ld c, %d | call delay_frames", number_word(words[1]));
        } else {
            fail("Nobody moves like that here: " + std::string(step.text));
        }
    }
    // Steps at the very end have nothing behind them that would write them out.
    walk();
}

void ScriptWriter::turn(std::string_view person, std::string_view direction) {
    const Direction* way = find_word(DIRECTIONS, direction);
    if (!way) {
        fail("That is no direction: " + std::string(direction));
    } else if (person == "player") {
        codef("ld a, %d | ld [facing_direction], a", way->facing);
    } else {
        // Must come before the facing is loaded, since choose() uses register a as well.
        choose(person);
        codef("ld a, %d | ldh [sprite_facing_hram], a | call set_sprite_facing", way->facing);
    }
}

/// Hands somebody to the routine that is called next.
void ScriptWriter::choose(std::string_view person) {
    // "me" is whoever sprite_index_wram holds while the script runs, so the number is read then
    // and not fixed here.
    if (person == "me") {
        code("ld a, [sprite_index_wram] | ldh [text_id_hram], a");
    } else {
        codef("ld a, %d | ldh [text_id_hram], a", number_of("person", person));
    }
}

} // namespace tavrel
