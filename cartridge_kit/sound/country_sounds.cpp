/*
 * Turns a folder of texts into composed sounds, resolves sound numbers to names, and lays the
 * sounds into banks for listening without a cartridge. Instruments are composed first because
 * songs need them; the numbers are read last because they are checked against the sounds found by
 * then. A fault ends up in the Result part of CountrySounds, with the file named in its message,
 * so callers test that before using the rest. LooseSounds sends its three kinds through one
 * BankFiller, whose banks are collected after the last sound has been placed.
 */
#include "cartridge_kit/sound/country_sounds.h"

#include <algorithm>

#include "cartridge_kit/sound/effect.h"
#include "cartridge_kit/sound/sound_text.h"
#include "game/core/files/files.h"

namespace tavrel {
namespace {

constexpr int FIRST_BANK = 0x3A;
constexpr int BANK_START = 0x4000, BANK_END = 0x8000;

/// Places sounds one after the other, in as many banks as they need.
class BankFiller {
public:
    // Goes on in the bank where the last call stopped, so the kinds share banks, while the index
    // begins again at 1 for each call. A sound is not split: 0x200 bytes at 0x7F00 would end at
    // 0x8100, past the end of the bank, so the bank is closed and the sound starts the next one at
    // 0x4000.
    std::map<std::string, Sound> place(const std::map<std::string, ComposedSound>& sounds,
                                       SoundKind kind) {
        std::map<std::string, Sound> placed;
        int index = 0;
        for (const auto& [name, sound] : sounds) {
            if (next_ + sound.program.size() > BANK_END) {
                finish();
            }
            // The bytes are made for the address they will lie at, because loops in a program hold
            // addresses.
            const Bytes bytes = sound.program.at(next_);
            std::copy(bytes.begin(), bytes.end(), bytes_.begin() + (next_ - BANK_START));
            // Music number 0 is silence.
            placed[name] = {.kind = kind, .index = ++index, .bank = bank_, .address = next_};
            next_ += static_cast<int>(bytes.size());
        }
        return placed;
    }

    // To be called once, after the last place(): it closes the bank still being filled and gives
    // the list away.
    std::vector<SoundBank> banks() {
        finish();
        return std::move(banks_);
    }

private:
    void finish() {
        banks_.push_back({.bank = bank_++, .address = BANK_START, .bytes = share(bytes_)});
        // Otherwise the next bank would keep remains of this one behind its own sounds.
        bytes_.assign(bytes_.size(), 0xFF);
        next_ = BANK_START;
    }

    int bank_ = FIRST_BANK;
    int next_ = BANK_START;
    Bytes bytes_ = Bytes(BANK_END - BANK_START, 0xFF);
    std::vector<SoundBank> banks_;
};

/// Every number must lead to a sound that there is.
void read_numbers(CountrySounds& country, std::string_view text) {
    SoundNumbers* numbers = nullptr;
    const std::map<std::string, ComposedSound>* sounds = nullptr;
    // Holds the pointer by reference, so it checks against the section being read when it is
    // called.
    const auto known = [&sounds](const SoundWord& word) {
        if (!sounds->contains(word.text)) {
            throw SoundFault(word.line, "there is no " + word.text);
        }
        return word.text;
    };
    for (const SoundLine& line : sound_lines(text)) {
        const SoundWord& first = line.words[0];
        if (first.text == "music") {
            numbers = &country.music_numbers;
            sounds = &country.music;
        } else if (first.text == "effects") {
            numbers = &country.effect_numbers;
            sounds = &country.effects;
        } else if (first.text == "cries") {
            numbers = &country.cry_numbers;
            sounds = &country.cries;
        } else if (numbers == nullptr || line.words.size() < 2) {
            throw SoundFault(line.number, "a number needs a sound");
        } else if (first.text == "others") {
            std::transform(line.words.begin() + 1, line.words.end(),
                           std::back_inserter(numbers->others), known);
        } else {
            // A later line for the same number replaces the earlier one.
            numbers->names[number_in(first, first.text, 0, 255)] = known(line.words[1]);
        }
    }
    // name_of divides by the count of the others, so an empty list may not get through.
    for (const SoundNumbers* all :
         {&country.music_numbers, &country.effect_numbers, &country.cry_numbers}) {
        if (all->others.empty()) {
            throw SoundFault(0, "each kind needs its others");
        }
    }
}

} // namespace

// A number without a name picks by its own value, not by how many unnamed ones precede it: with
// three others, 7 takes others[1], as 7 % 3 is 1.
const std::string& SoundNumbers::name_of(int number) const {
    const auto named = names.find(number);
    return named != names.end() ? named->second
                                : others.at(static_cast<std::size_t>(number) % others.size());
}

// Asks name_of for each number, so a sound that stands only among the others is found too if its
// turn comes below the count.
int SoundNumbers::number_of(std::string_view name, int count) const {
    for (int number = 0; number < count; ++number) {
        if (name_of(number) == name) {
            return number;
        }
    }
    return -1;
}

std::filesystem::path CountrySounds::country_folder() {
    return path_of(TAVREL_COUNTRY) / "sound";
}

const CountrySounds& CountrySounds::ours() {
    // A failed composition is kept as well: later calls return it without reading the folder
    // again.
    static const CountrySounds OURS = compose();
    return OURS;
}

CountrySounds CountrySounds::compose(const std::filesystem::path& folder) {
    CountrySounds country;
    const auto fail = [&country](const std::filesystem::path& file, const std::string& message) {
        // Assigns the Result part alone, so the sounds composed so far stay in place.
        static_cast<Result&>(country) = refusal(text_of_path(file) + ": " + message);
    };
    const std::filesystem::path instruments = folder / "instruments.txt";
    country.instruments = Instruments::compose(read_text_file(instruments).value_or(""));
    if (!country.instruments) {
        fail(instruments, country.instruments.message);
        return country;
    }
    const auto compose_all = [&](const char* name, auto& sounds, auto compose) {
        for (const std::filesystem::path& file : entries_of(folder / name)) {
            ComposedSound sound = compose(read_text_file(file).value_or(""));
            // The first failure keeps its message; later files are still composed but cannot
            // replace it.
            if (!sound && country) {
                fail(file, sound.message);
            }
            sounds[text_of_path(file.stem())] = std::move(sound);
        }
    };
    const auto song_for = [&country](SongUse use) {
        return [&country, use](std::string_view text) {
            return compose_song(text, country.instruments, use);
        };
    };
    compose_all("music", country.music, song_for(SongUse::MUSIC));
    compose_all("fanfares", country.effects, song_for(SongUse::FANFARE));
    // Shares a map with the fanfares and comes after them, so an effect replaces a fanfare whose
    // file has the same name.
    compose_all("effects", country.effects, compose_effect);
    compose_all("cries", country.cries, compose_effect);
    if (country) {
        const std::filesystem::path numbers = folder / "numbers.txt";
        try {
            // A missing file counts as empty text and so fails for want of others.
            read_numbers(country, read_text_file(numbers).value_or(""));
        } catch (const SoundFault& fault) {
            fail(numbers, fault.result().message);
        }
    }
    return country;
}

LooseSounds::LooseSounds(const CountrySounds& sounds) {
    BankFiller filler;
    music = filler.place(sounds.music, SoundKind::MUSIC);
    effects = filler.place(sounds.effects, SoundKind::EFFECT);
    cries = filler.place(sounds.cries, SoundKind::CRY);
    SoundAssets made;
    made.cartridge = "country";
    made.banks = filler.banks();
    made.wave_samples = share(sounds.instruments.waves);
    made.drumkits = share(sounds.instruments.drumkits);
    made.drumkits_address = Instruments::DRUMKITS_ADDRESS;
    assets = std::make_shared<SoundAssets>(std::move(made));
    // The assets exist only now that the banks are closed, so the placed sounds get them in a
    // second pass.
    for (auto* sounds : {&music, &effects, &cries}) {
        for (auto& [name, sound] : *sounds) {
            sound.assets = assets;
        }
    }
}

} // namespace tavrel
