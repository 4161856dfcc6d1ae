/*
 * Runs one radio channel's script of text and music, frame by frame. The constructor picks a
 * member function for the channel, and advance_frame() calls it when no printed line is still
 * pausing or on hold. Such a call mostly prints one line and moves step_ on, so step_ is the place
 * in the script, and go_to() hands over to another part. The parts share the two lines, printed_
 * and the hold counters. A song is merely left in pending_music for the world to fetch, and later
 * hours arrive through set_hour().
 */
#include "game/world/phone/radio_show.h"

#include <algorithm>

#include "game/core/random.h"
#include "game/core/sound/gen2_music.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/rom/cartridge_words.h"
#include "game/world/phone/radio_texts.h"
#include "game/world/rules/farelles_password.h"

namespace tavrel {

namespace {

using namespace radio_texts;
using namespace Gen2WorldRadio;

constexpr int RESTART_FRAMES = 10, PAUSE_FRAMES = 30, SHORT_NAME_COLUMN = 8;
constexpr int MUSIC_MIRELK_TALK = 29;
using Gen2Music::MUSIC_MIRELK_LULLABY, Gen2Music::MUSIC_MIRELK_MARCH;
constexpr int PASSWORD_HOUR = 18, PASSWORD_CATEGORIES = 11, WORDS = 3;
constexpr int TRAINER_CLASSES = 66, TRAINER_CLASS_ROLL = 128;
constexpr int TALK_PASSES = 5, INDEX_LINES = 7;
constexpr int PEOPLE_CHANCE = 124, AGAIN_CHANCE = 10; ///< of 256

// Third edition numbers, so they go through profile_landmark() before use: without quenloe 45
// becomes 44, while 2 stays as it is.
constexpr int TALK_LANDMARKS[] = {2, 45, 4, 8, 15, 18, 21, 25, 26, 34, 37, 39, 43, 20, 5};
constexpr int PLACE_LANDMARKS[] = {47, 87, 51, 55, 74, 73, 78, 76, 85};

constexpr int HIDDEN_ALWAYS[] = {9, 10, 12, 42, 63};
constexpr int HIDDEN_BEFORE_THE_HALL[] = {11, 13, 14, 15, 16};
constexpr int HIDDEN_BEFORE_ALL_BADGES[] = {17, 18, 19, 21, 26, 35, 46, 64};
constexpr int ALL_BADGES = 0xFF;

template <typename List>
constexpr int size_of(const List& list) {
    return static_cast<int>(std::size(list));
}

// Pads to five digits with zeros: 42 gives "00042". The std::min keeps the subtraction from
// wrapping around when there are more than five digits, and such a number is kept whole.
std::string padded_number(int number) {
    std::string digits = std::to_string(number);
    return std::string(5 - std::min<std::size_t>(digits.size(), 5), '0') + digits;
}

} // namespace

Gen2RadioShow::Gen2RadioShow(const GameData& data, int channel, RadioContext context,
                             Random& random)
    : data_(data), context_(std::move(context)), random_(random), channel_(channel) {
    // Indexed by channel, so the order has to follow the Channel enum.
    constexpr std::array<Part, NUM_RADIO_CHANNELS> PARTS = {
        &Gen2RadioShow::talk,           &Gen2RadioShow::dex_show,
        &Gen2RadioShow::creature_music, &Gen2RadioShow::lucky_number,
        &Gen2RadioShow::password_show,  &Gen2RadioShow::places_and_people,
        &Gen2RadioShow::creature_music, &Gen2RadioShow::skarrow_radio,
        &Gen2RadioShow::only_music,     &Gen2RadioShow::only_music,
        &Gen2RadioShow::only_music,
    };
    if (channel >= 0 && channel < NUM_RADIO_CHANNELS) {
        part_ = PARTS[channel];
    } else {
        // A channel out of range is finished at once, so advance_frame() never calls this part; it
        // only gives part_ a value.
        part_ = &Gen2RadioShow::only_music;
        end();
    }
}

// Does one thing a frame: wait out a pause, run the part, count down the hold, or scroll. A plain
// line thus takes 102 frames until the next: one to print, 100 of hold and one to scroll. The hold
// stands still during a pause, so a line with "|" takes 30 more.
bool Gen2RadioShow::advance_frame() {
    if (finished_) {
        return false;
    }
    const std::array<std::string, 2> before = lines_;
    if (pause_ > 0) {
        if (--pause_ == 0) {
            // print() has already counted this line, so a count of 1 means that it stands in the
            // upper row.
            lines_[printed_ == 1 ? 0 : 1] += rest_;
        }
    } else if (!scrolling_) {
        (this->*part_)();
    } else if (hold_ > 0) {
        --hold_;
    } else {
        scrolling_ = false;
        // After the very first line the lower row is still free, so nothing moves up and the
        // second line goes below it.
        if (printed_ != 1) {
            lines_[0] = std::move(lines_[1]);
            lines_[1].clear();
        }
    }
    return lines_ != before;
}

// The lists add up: 18 classes before the hall of fame, 13 after it while a badge bit is missing
// (say 0x7F), and 5 once all eight bits are set.
std::vector<int> Gen2RadioShow::hidden_people(bool hall_of_fame, int durnholt_badges) {
    std::vector<int> classes(std::begin(HIDDEN_ALWAYS), std::end(HIDDEN_ALWAYS));
    const auto hide = [&](const auto& more) {
        classes.insert(classes.end(), std::begin(more), std::end(more));
    };
    if (!hall_of_fame) {
        hide(HIDDEN_BEFORE_THE_HALL);
    }
    if (!hall_of_fame || (durnholt_badges & ALL_BADGES) != ALL_BADGES) {
        hide(HIDDEN_BEFORE_ALL_BADGES);
    }
    return classes;
}

// How parts go on

void Gen2RadioShow::print(std::string line) {
    // Only the first mark splits the line. What follows it waits in rest_ until advance_frame()
    // has counted down the pause.
    const std::size_t mark = line.find('|');
    if (mark != std::string::npos) {
        rest_ = line.substr(mark + 1);
        line.resize(mark);
        pause_ = PAUSE_FRAMES;
    }
    // printed_ stops at 2, since the parts only need to tell none, one and more lines apart.
    // Setting it back to 0 makes the next line start at the top again.
    lines_[printed_ == 0 ? 0 : 1] = std::move(line);
    printed_ = std::min(printed_ + 1, 2);
    hold(LINE_FRAMES);
}

// The blanks take whatever the pick methods stored last, so a part must pick before it prints a
// line that names a creature, place or trainer.
void Gen2RadioShow::print_line(std::string_view text) {
    print(filled(data_.words().in(text), {},
                 {{"<MON>", creature_},
                  {"<LANDMARK>", landmark_},
                  {"<CLASS>", trainer_class_},
                  {"<TRAINER>", trainer_},
                  {"<TODAY>", std::string(Gen2TextStream::weekday_name(context_.weekday)) + "DAY"},
                  {"<NUMBER>", padded_number(context_.lucky_number)}}));
}

// Takes effect at the next call from advance_frame(); the part that is running still finishes its
// own call.
void Gen2RadioShow::go_to(Part part, int step) {
    part_ = part;
    step_ = step;
}

void Gen2RadioShow::start_station() {
    // Parts call this each time their script comes round to step 0. With lines already printed it
    // does nothing, so the song plays on instead of starting anew.
    if (printed_ == 0) {
        lines_ = {};
        pending_music = song_of(channel_);
    }
}

void Gen2RadioShow::hold(int frames) {
    scrolling_ = true;
    hold_ = frames;
}

// Gives 0 to sides - 1, which callers use as an index, so sides must be at least 1.
int Gen2RadioShow::roll(int sides) {
    return random_.between(0, sides - 1);
}

// The professor's talk

void Gen2RadioShow::talk() {
    // Steps 0 to 2 are the intro, 3 to 6 the sentence about a creature, 7 the adverb and 8 the
    // adjective. Steps 3 to 8 make one pass.
    constexpr int INTRO = size_of(TALK_INTRO), CREATURE = INTRO, ADVERB = CREATURE + size_of(TALK),
                  ADJECTIVE = ADVERB + 1;
    const int step = step_++;
    if (step < INTRO) {
        if (step == 0) {
            passes_ = TALK_PASSES;
            start_station();
        }
        print_line(TALK_INTRO[step]);
    } else if (step < ADVERB) {
        if (step == CREATURE) {
            pick_place_and_creature();
        }
        print_line(TALK[step - CREATURE]);
    } else if (step < ADJECTIVE) {
        print_line(TALK_ADVERBS[roll(size_of(TALK_ADVERBS))]);
    } else {
        constexpr int GROOVY = 8;
        const int adjective = roll(size_of(TALK_ADJECTIVES));
        // GROOVY is the index of "groovy!" in TALK_ADJECTIVES and has to move with it.
        print_line(adjective == GROOVY && !context_.quenloe ? TALK_GROOVY_OF_BELVAN
                                                            : TALK_ADJECTIVES[adjective]);
        if (--passes_ > 0) {
            step_ = CREATURE;
        } else {
            // Set here for the next round, because talk_pause() comes back behind the intro, where
            // step 0 would otherwise have set it.
            passes_ = TALK_PASSES;
            go_to(&Gen2RadioShow::talk_pause, 0);
        }
    }
}

/// The channel says its name while the music begins anew.
void Gen2RadioShow::talk_pause() {
    // Nothing scrolls here, so the time is kept without hold().
    if (step_ > 0 && hold_ > 0) {
        --hold_;
        return;
    }
    hold_ = LINE_FRAMES;
    switch (step_++) {
        case 0:
            pending_music = MUSIC_MIRELK_TALK;
            lines_ = {"", std::string(TALK_SHORT_NAME)};
            break;
        case 1:
            lines_[0].assign(SHORT_NAME_COLUMN, ' ').append(TALK_SHORT_NAME);
            break;
        case 2:
            lines_[1] = data_.words().in(TALK_FULL_NAME);
            break;
        case 3:
            break;
        default:
            pending_music = MUSIC_MIRELK_TALK;
            lines_ = {};
            printed_ = 0;
            hold(RESTART_FRAMES);
            // With printed_ at 0 and both lines empty, the talk begins at the top again, but at
            // step 3, so the hosts don't introduce themselves twice. This hold replaces the longer
            // one set above.
            go_to(&Gen2RadioShow::talk, size_of(TALK_INTRO));
    }
}

/// Where nobody lives in the grass there is nothing to tell: then the next place has its turn.
void Gen2RadioShow::pick_place_and_creature() {
    constexpr int PLACES = size_of(TALK_LANDMARKS);
    const int first = roll(PLACES);
    // Starts at a random place and wraps around, so each place is tried once at most. If none has
    // a creature, creature_ stays empty.
    for (int i = 0; i < PLACES; ++i) {
        const int landmark =
            profile_landmark(TALK_LANDMARKS[(first + i) % PLACES], context_.quenloe);
        landmark_ = data_.town_map().landmark_name(landmark);
        creature_ = creature_at(landmark);
        if (!creature_.empty()) {
            return;
        }
    }
}

std::string Gen2RadioShow::creature_at(int landmark) {
    for (const MapId id : data_.encounters().wild_maps(WildMethod::GRASS)) {
        const WildTable& table = data_.encounters().wild_table(WildMethod::GRASS, id);
        const Gen2WorldMap* map = data_.maps().world_map(id.group, id.number);
        if (table.region != "quessaly" || !map || map->location != landmark) {
            continue;
        }
        // The first map that matches decides, even if it yields no name. The std::max keeps roll()
        // from being asked for zero sides.
        const std::vector<WildMon>& slots = table.slots_at(roll(std::max(size_of(table.slots), 1)));
        // Picks slot 2, 3 or 4, held to the last one there is: with three slots it is always 2,
        // and with none it is -1, which gives an empty name.
        const int slot = std::min(2 + roll(3), static_cast<int>(slots.size()) - 1);
        return slot < 0 ? "" : data_.creatures().species(slots[slot].species).name;
    }
    return {};
}

// The creature index

void Gen2RadioShow::dex_show() {
    // Step 0 prints the name and steps 1 to 7 the entry, then another species is rolled. A short
    // entry is filled up with empty lines, and lines beyond the seventh are dropped when the next
    // entry is loaded.
    if (step_ == 0) {
        start_station();
        if (context_.caught.empty()) {
            return end();
        }
        const int species = context_.caught[roll(size_of(context_.caught))];
        entry_.clear();
        if (const auto& entry = data_.creatures().species(species).dex) {
            entry_.push_back(entry->category);
            for (const std::string& page : entry->pages) {
                // Splits at line breaks. The <= lets an empty page, or one that ends in a break,
                // still give an empty line.
                for (std::size_t start = 0; start <= page.size();) {
                    const std::size_t end = std::min(page.find('\n', start), page.size());
                    entry_.push_back(page.substr(start, end - start));
                    start = end + 1;
                }
            }
        }
        print(data_.creatures().species(species).name);
    } else {
        std::string line;
        if (!entry_.empty()) {
            line = std::move(entry_.front());
            entry_.pop_front();
        }
        print(std::move(line));
    }
    step_ = step_ == INDEX_LINES ? 0 : step_ + 1;
}

// Music, by the day of the week

void Gen2RadioShow::creature_music() {
    // Two channels share this part. Its song depends on the weekday, so it sets pending_music
    // itself and doesn't call start_station(), which would take the song from the channel table.
    const bool dovik = channel_ == MIRELK_MUSIC, march = context_.weekday % 2 == 0;
    const int intro = dovik ? size_of(DOVIK_INTRO) : size_of(QUELLA_INTRO);
    const int step = step_++;
    if (step == 0) {
        lines_ = {};
        pending_music = march ? MUSIC_MIRELK_MARCH : MUSIC_MIRELK_LULLABY;
    }
    if (step < intro) {
        print_line(dovik ? DOVIK_INTRO[step] : QUELLA_INTRO[step]);
    } else if (step == intro) {
        print_line(MUSIC_DAY);
    } else if (step <= intro + size_of(MARCH)) {
        // MARCH's size bounds both lists, so LULLABY must have as many lines.
        print_line((march ? MARCH : LULLABY)[step - intro - 1]);
    } else {
        end();
    }
}

void Gen2RadioShow::only_music() {
    start_station();
    end();
}

// The number of the week

void Gen2RadioShow::lucky_number() {
    constexpr Text AFTER[] = {LUCKY_NUMBER,   LUCKY_AGAIN,   LUCKY[size_of(LUCKY) - 1],
                              LUCKY_NUMBER,   LUCKY_END[0],  LUCKY_END[1],
                              LUCKY_TIRED[0], LUCKY_TIRED[1]};
    // Step 12, the second line of LUCKY_END. The show normally starts over from there; one time in
    // 256 it goes on through the two LUCKY_TIRED lines first.
    constexpr int LAST = size_of(LUCKY) + size_of(AFTER) - size_of(LUCKY_TIRED) - 1;
    if (step_ == 0) {
        start_station();
    }
    const int step = step_++;
    print_line(step < size_of(LUCKY) ? LUCKY[step] : AFTER[step - size_of(LUCKY)]);
    const bool tired = step == LAST && roll(256) == 0;
    if ((step == LAST && !tired) || step_ == size_of(LUCKY) + size_of(AFTER)) {
        step_ = 0;
    }
}

// The password of the evening

bool Gen2RadioShow::off_the_air() const {
    return context_.hour < PASSWORD_HOUR;
}

void Gen2RadioShow::password_show() {
    constexpr int WORD = size_of(PASSWORD_SHOW), LAST = WORD + size_of(PASSWORD_END);
    // Tuned in before 18 o'clock with nothing said yet: skip the farewell and go straight to the
    // silent steps of sign_off().
    if (step_ == 0 && off_the_air() && printed_ == 0) {
        return go_to(&Gen2RadioShow::sign_off, size_of(SIGN_OFF) + 2);
    }
    // The hour may have changed while the last line was on hold, so it is looked at again before
    // the show begins and before the word is told.
    if ((step_ == 0 || step_ == WORD) && off_the_air()) {
        return go_to(&Gen2RadioShow::sign_off, 0);
    }
    if (step_ == 0) {
        start_station();
        station_name_ = data_.words().in(PASSWORD_STATION);
    }
    const int step = step_++;
    if (step == WORD) {
        roll_password();
        const FarellesPassword quiz = farelles_password(data_, password);
        print(quiz.words[quiz.meant] + "!");
    } else {
        print_line(step < WORD ? PASSWORD_SHOW[step] : PASSWORD_END[step - WORD - 1]);
    }
    // Steps 2 and 6 end a block of lines, so the show can break off here without cutting a
    // sentence short.
    if (off_the_air() && (step == WORD - 1 || step == LAST)) {
        password_today = false;
        go_to(&Gen2RadioShow::sign_off, 0);
    } else if (step == LAST) {
        step_ = 0;
    }
}

// Steps 0 to 11 say good night, with SIGN_OFF_LAST both before and after the ten lines of
// SIGN_OFF. Step 12 turns music and station name off, and step 13 repeats until the evening.
void Gen2RadioShow::sign_off() {
    constexpr int LINES = size_of(SIGN_OFF);
    const int step = step_;
    if (step <= LINES + 1) {
        ++step_;
        password_today = false;
        print_line(step == 0 || step > LINES ? SIGN_OFF_LAST : SIGN_OFF[step - 1]);
        return;
    }
    // Silence until the evening
    const bool first = step == LINES + 2;
    // Makes the empty line below land in the upper row and wipe it. It also lets start_station()
    // set the song again when the show returns.
    printed_ = 0;
    if (!first && !off_the_air()) {
        go_to(&Gen2RadioShow::password_show, 0);
        return password_show();
    }
    if (first) {
        pending_music = 0;
        station_name_.clear();
        password_today = false;
        ++step_;
    }
    print("");
}

// Keeps a password that already holds for today, so that tuning in again tells the same word.
// Signing off clears password_today and so makes room for a new one.
void Gen2RadioShow::roll_password() {
    if (password_today && password >= 0) {
        return;
    }
    int category = 0, word = 0;
    // Rolls again instead of taking a remainder, so that all 11 categories, and below all three
    // words, stay equally likely.
    do {
        category = roll(16);
    } while (category >= PASSWORD_CATEGORIES);
    do {
        word = roll(4);
    } while (word >= WORDS);
    // The category sits above the low four bits, the word in them: category 10 with word 2 gives
    // 162.
    password = category * 16 + word;
    password_today = true;
}

// Places and people

void Gen2RadioShow::places_and_people() {
    // After the three intro lines, step 3 names a person or place and step 4 adds a remark. Then
    // step 3 follows again, or in 10 of 256 cases the intro.
    constexpr int INTRO = size_of(PEOPLE_INTRO), CHOICE = INTRO;
    const int step = step_++;
    if (step < INTRO) {
        if (step == 0) {
            start_station();
        }
        print_line(PEOPLE_INTRO[step]);
    } else if (step == CHOICE) {
        if (roll(256) < PEOPLE_CHANCE) {
            pick_trainer();
            print_line(PERSON);
        } else {
            landmark_ = data_.town_map().landmark_name(profile_landmark(
                PLACE_LANDMARKS[roll(size_of(PLACE_LANDMARKS))], context_.quenloe));
            print_line(PLACE);
        }
    } else {
        print_line(PEOPLE_REMARKS[roll(size_of(PEOPLE_REMARKS))]);
        step_ = roll(256) < AGAIN_CHANCE ? 0 : CHOICE;
    }
}

void Gen2RadioShow::pick_trainer() {
    const int classes = TRAINER_CLASSES + (context_.quenloe ? 0 : 1);
    const std::vector<int> hidden = hidden_people(context_.hall_of_fame, context_.durnholt_badges);
    trainer_class_.clear();
    trainer_.clear();
    for (int tries = 0; tries < 1000; ++tries) { // a cartridge may have no trainer to talk about
        // Rolls 1 to 128 and drops numbers past the last class as well as hidden ones, so the
        // classes that remain have even odds. If no try succeeds, both names stay empty.
        const int number = roll(TRAINER_CLASS_ROLL) + 1;
        if (number > classes || std::ranges::find(hidden, number) != hidden.end()) {
            continue;
        }
        if (const auto party = data_.trainers().trainer_party(number)) {
            trainer_class_ = data_.trainers().trainer_class(number).name;
            trainer_ = party->name;
            return;
        }
    }
}

void Gen2RadioShow::skarrow_radio() {
    // The index in SKARROW of the line that is swapped when quenloe is false.
    constexpr int WHERE_IS_HE = 8;
    if (step_ == 0) {
        start_station();
    }
    print_line(step_ == WHERE_IS_HE && !context_.quenloe ? SKARROW_OF_BELVAN : SKARROW[step_]);
    step_ = (step_ + 1) % size_of(SKARROW);
}

} // namespace tavrel
