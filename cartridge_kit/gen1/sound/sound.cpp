/*
 * Builds the sound data of the cartridge bank by bank from the country's sounds and registers the
 * numbers of effects and music for scripts. Gen1Topics::write_sounds reads the lists with
 * read_banks, registers the names and runs a BankWriter for one bank at a time. A BankWriter gives
 * numbers purely by the order in which it adds records, so drums, cries and listed sounds must
 * follow in that order, with next_id_ carrying the count. Records lead by label to programs in the
 * same bank. The flute tune and the alternate music come after the last bank.
 */
#include <algorithm>
#include <utility>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/sound/country_sounds.h"
#include "cartridge_kit/sound/first_driver.h"
#include "game/core/text.h"
#include "game/gen1/layout/audio.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

constexpr int FIRST_EFFECT_CHANNEL = 4, NOISE_EFFECT = 7;
constexpr int CHORDS =
    1; ///< the second square voice: a song can do without them, not without drums
// The number of further voices goes into the top two bits of a record's first byte, so a sound
// cannot have more than four voices.
constexpr int DRUM_IDS = 19, LAST_ID = 254, MOST_VOICES = 4;

/// A sound of the country by its number in a bank.
struct NumberedSound {
    int id;
    std::string name;
    int most_voices = MOST_VOICES;
};

/// Puts one bank together. The game finds a sound by its number in the table that opens the bank,
/// which has an entry for each voice; the table ends where the first program begins.
class BankWriter {
public:
    BankWriter(Gen1Kit& kit, const CountrySounds& country, int index)
        : kit_(kit),
          country_(country),
          index_(static_cast<std::size_t>(index)),
          bank_(AUDIO_BANK_ROM[index_]),
          topic_("sound." + std::to_string(bank_) + ".") {}

    void write(const std::vector<NumberedSound>& sounds) {
        table_.add({0xFF, 0xFF, 0xFF}); // no sound has number 0
        add_drums();
        add_cries();
        add_sounds(sounds);
        // next_id_ is one past the last number given, so 255 still means that 254 was the last.
        if (next_id_ > LAST_ID + 1) {
            kit_.complain(format_text("The sounds of bank %d need too many numbers.", bank_));
        }
        // Silent voices of the whole bank lead to this one byte, right behind the table.
        table_.mark(topic_ + "silence");
        table_.add(0xFF);
        kit_.place(topic_ + "table", std::move(table_),
                   Place::at(BankedAddress{bank_, AUDIO_HEADER_TABLE}));
        place_waves();
    }

private:
    struct Voice {
        int channel;
        std::string program;
    };

    void add_record(const std::vector<Voice>& voices) {
        std::size_t others = voices.size() - 1; // only the first entry tells how many
        for (const auto& [channel, program] : voices) {
            // Three voices on channels 4, 5 and 7 give 2 << 6 | 4 = 0x84, then 5 and 7, since
            // std::exchange leaves 0 after the first round.
            table_.add(static_cast<int>(std::exchange(others, 0) << 6) | channel);
            table_.add_near(topic_ + program);
            ++next_id_;
        }
    }

    void add_silence(int voices) {
        std::vector<Voice> silent;
        for (int channel = NOISE_EFFECT; voices > 0; --voices) {
            silent.push_back({channel--, "silence"});
        }
        add_record(silent);
    }

    /// The voices of a sound, which lie in this bank once.
    std::vector<Voice> place_sound(const std::string& name, const ComposedSound& sound) {
        std::vector<Voice> voices;
        // A new key starts as false, so the first call places the programs and later ones just
        // return the voices that lead to them.
        const bool known = std::exchange(placed_[name], true);
        for (const ChannelProgram& voice :
             for_first_driver(sound.program, country_.instruments).channels) {
            voices.push_back({voice.channel(), name + "." + std::to_string(voice.channel())});
            if (!known) {
                const std::string label = topic_ + voices.back().program;
                kit_.place(label, voice.block(label), Place::in_bank(bank_));
            }
        }
        return voices;
    }

    void add_drums() {
        for (const ChannelProgram& drum : first_driver_drums(country_.instruments)) {
            const std::string name = "drum." + std::to_string(next_id_);
            kit_.place(topic_ + name, drum.block(topic_ + name), Place::in_bank(bank_));
            add_record({{drum.channel(), name}});
        }
        // Silence fills the drum numbers up to 19, so that the first cry has number 20 and cry n,
        // counted from 0, starts at 20 + 3 * n.
        while (next_id_ <= DRUM_IDS) {
            add_silence(1);
        }
    }

    void add_cries() {
        for (int number = 0; number < AUDIO_CRY_COUNT; ++number) {
            const std::string& name = country_.cry_numbers.name_of(number);
            const std::vector<Voice> own = place_sound("cry." + name, country_.cries.at(name));
            std::vector<Voice> voices;
            for (const int channel :
                 {FIRST_EFFECT_CHANNEL, FIRST_EFFECT_CHANNEL + 1, NOISE_EFFECT}) {
                // A cry takes three numbers even if it has fewer voices, or the cries behind it
                // would move. Voices on other channels are left out.
                const auto voice = std::ranges::find(own, channel, &Voice::channel);
                voices.push_back(voice == own.end() ? Voice{channel, "silence"} : *voice);
            }
            add_record(voices);
        }
    }

    /// Sounds have the numbers that they are asked for by. What is left between them stays silent,
    /// in as many pieces as the game counts.
    void add_sounds(const std::vector<NumberedSound>& sounds) {
        struct Entry {
            std::vector<Voice> voices;
            int left;
        };
        std::vector<Entry> entries;
        int pieces = 0;
        // The list must ascend by number, and its first sound must have the number right behind
        // the cries: the records are simply added in turn, and nothing here sorts them or fills a
        // gap before the first.
        for (auto sound = sounds.begin(); sound != sounds.end(); ++sound) {
            const auto& all =
                sound->id > AUDIO_MAX_SFX_ID[index_] ? country_.music : country_.effects;
            const auto known = all.find(sound->name);
            if (known == all.end()) {
                // None of the listed sounds is in the table yet at this point, so one unknown name
                // leaves out the whole list of the bank.
                return kit_.complain(format_text("The country has no sound %s for number %d.",
                                                 sound->name.c_str(), sound->id));
            }
            std::vector<Voice> voices = place_sound(sound->name, known->second);
            const bool last = sound + 1 == sounds.end();
            // How many numbers are free up to the next sound, or up to 254 for the last one.
            // Sounds at 186 and 189 leave room for three voices.
            const int room = (last ? LAST_ID + 1 : (sound + 1)->id) - sound->id;
            const auto count =
                std::min({static_cast<int>(voices.size()), room, sound->most_voices});
            // With one voice too many, a song gives up its chords; otherwise resize() below would
            // cut off whichever voice comes last. Of channels 0 to 3 this keeps 0, 2 and 3.
            if (&all == &country_.music && count + 1 == std::ssize(voices)) {
                std::erase_if(voices, [](const Voice& voice) { return voice.channel == CHORDS; });
            }
            voices.resize(static_cast<std::size_t>(count));
            entries.push_back({std::move(voices), last ? 0 : room - count});
            pieces += 1 + entries.back().left;
        }
        const int wanted = audio_record_counts(kit_.id())[index_] - DRUM_IDS - AUDIO_CRY_COUNT;
        for (const auto& [voices, left] : entries) {
            add_record(voices);
            for (int silent = left; silent > 0;) {
                // Starting from one piece to a number, this joins silent numbers as long as there
                // are too many pieces. Six numbers with four pieces too many become a record of
                // four, which saves three, and one of two, which saves the last.
                const int joined =
                    std::clamp(pieces - wanted, 0, std::min(silent, MOST_VOICES) - 1);
                add_silence(joined + 1);
                silent -= joined + 1;
                pieces -= joined;
            }
        }
        // With too few pieces, further silent records follow the last sound. They use up numbers
        // too, which write() checks at the end.
        for (; pieces < wanted; ++pieces) {
            add_silence(1);
        }
        if (pieces > wanted) {
            kit_.complain(format_text("Bank %d has %d sounds too many.", bank_, pieces - wanted));
        }
    }

    void place_waves() {
        const int address = audio_wave_pointers(kit_.id(), static_cast<int>(index_));
        if (address == 0) {
            return;
        }
        const std::string label = topic_ + "waves";
        KitBlock waves;
        for (int wave = 0; wave < Instruments::WAVE_COUNT; ++wave) {
            // The pointers take two bytes apiece and come first, so wave 0 lies 2 * WAVE_COUNT
            // bytes behind the label.
            waves.add_near(label, 2 * Instruments::WAVE_COUNT + wave * Instruments::WAVE_SIZE);
        }
        waves.add(country_.instruments.waves);
        kit_.place(label, std::move(waves), Place::at(BankedAddress{bank_, address}));
    }

    Gen1Kit& kit_;
    const CountrySounds& country_;
    // The members from here to topic_ are made from one another, so they must stay in this order:
    // index_ finds bank_, and bank_ names topic_.
    const std::size_t index_;
    const int bank_;
    const std::string topic_; ///< of the labels
    KitBlock table_;
    int next_id_ = 1;
    // By name, what place_sound() has put into this bank. Cries carry a prefix here, so that an
    // effect may share their name.
    std::map<std::string, bool> placed_;
};

/// The sounds of each bank, as the country's file names them.
std::map<int, std::vector<NumberedSound>> read_banks(Gen1Kit& kit) {
    constexpr const char* FILE = "first/sounds.txt";
    constexpr int MEETING_VOICES = 3; // the game knows these songs by it
    const MachineNumbers places = kit.numbers();
    std::map<int, std::vector<NumberedSound>> banks;
    const std::vector<SourceLine> lines = kit.country(FILE);
    for (const Statement& bank : statements_of(lines)) {
        const std::vector<std::string_view> head = words_of(bank);
        const auto number = static_cast<int>(number_of_text(head.back(), 0));
        for (const Statement& line : statements_of(bank.below)) {
            const std::vector<std::string_view> words = words_of(line);
            if (words.size() != 2) {
                kit.complain(FILE, line.line, "a number and a sound are missing");
                continue;
            }
            // A first word that kit.numbers() knows is taken as a place and limits the song to
            // three voices; otherwise the word is read as the number itself.
            const auto place = places.find(words[0]);
            banks[number].push_back(
                place == places.end()
                    ? NumberedSound{static_cast<int>(number_of_text(words[0], 0)),
                                    std::string(words[1])}
                    : NumberedSound{place->second, std::string(words[1]), MEETING_VOICES});
        }
    }
    return banks;
}

/// How scripts call effects: by the number in the bank of towns and roads. What that bank does not
/// have sounds like something that it has.
void name_effects(Gen1Kit& kit, const CountrySounds& country,
                  const std::vector<NumberedSound>& sounds) {
    struct Alike {
        std::string_view name, sounds_like;
    };
    constexpr Alike ALIKE[] = {{"caught", "item"},  {"evolved", "key_item"}, {"bubble", "pop"},
                               {"splash", "slide"}, {"fire", "slide"},       {"wind", "slide"},
                               {"run", "slide"},    {"zap", "warp"},         {"ghostly", "warp"},
                               {"thud", "bump"},    {"growl_low", "poison"}};
    constexpr std::string_view ANY = "hit";
    for (const auto& [name, sound] : country.effects) {
        auto known = std::ranges::find(sounds, name, &NumberedSound::name);
        if (known == sounds.end()) {
            // A missing "splash" becomes "slide", and an effect that is not in ALIKE either
            // becomes "hit".
            const auto* const alike = std::ranges::find(ALIKE, name, &Alike::name);
            known = std::ranges::find(sounds, alike == std::end(ALIKE) ? ANY : alike->sounds_like,
                                      &NumberedSound::name);
        }
        if (known != sounds.end()) {
            kit.names.add("sound", name, known->id);
        }
    }
}

/// What the flute plays in battle: three voices that take over from a fanfare.
void place_flute_tune(Gen1Kit& kit, const CountrySounds& country) {
    constexpr int FANFARE_BANK = 8;
    const SoundProgram tune =
        for_first_driver(country.effects.at("key_item").program, country.instruments);
    for (const ChannelProgram& voice : tune.channels) {
        const std::string label = "@vell_flute_ch" + std::to_string(voice.channel() + 1);
        kit.place(label, voice.block(label), Place::in_bank(FANFARE_BANK));
    }
}

} // namespace

void Gen1Topics::write_sounds(Gen1Kit& kit) {
    const CountrySounds& country = CountrySounds::ours();
    if (!country) {
        return kit.complain(country.message);
    }
    const auto banks = read_banks(kit);
    for (int index = 0; index < audio_bank_count(kit.id()); ++index) {
        const int bank = AUDIO_BANK_ROM[static_cast<std::size_t>(index)];
        const auto sounds = banks.find(bank);
        if (sounds == banks.end()) {
            // Leaves at once, so the later banks, the flute tune and the alternate music are not
            // written either.
            return kit.complain(format_text("Bank %d has no sounds.", bank));
        }
        constexpr int BEACH = 32; // has no bumps and doors: they would end a map's music
        for (const NumberedSound& sound : sounds->second) {
            if (bank != BEACH && sound.id > AUDIO_MAX_SFX_ID[static_cast<std::size_t>(index)]) {
                // The bank goes above the number: bank 2 and number 186 give 0x02BA.
                kit.names.add("music", sound.name, bank << 8 | sound.id);
            }
        }
        if (index == 0) {
            name_effects(kit, country, sounds->second);
        }
        BankWriter(kit, country, index).write(sounds->second);
    }
    place_flute_tune(kit, country);
    kit.place_code("first/alternate_music.txt", Place::in_bank(AUDIO_BANK_ROM.front()));
}

} // namespace tavrel
