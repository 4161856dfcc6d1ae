/*
 * Puts the country's sounds into a cartridge: pointer tables for music, effects and cries, a row
 * of cry values for each species, and the waves and drums at fixed addresses. Nothing is placed if
 * the sounds themselves report a failure. In each table, entry 0 has a set address, while the kit
 * finds room for the others and fills in the pointers by label.
 */
#include "cartridge_kit/sound/sound_writer.h"

#include <set>

#include "cartridge_kit/sound/country_sounds.h"
#include "cartridge_kit/sound/creature_voice.h"

namespace tavrel {
namespace {

/// The first entry of each table lies where every cartridge has it.
struct Table {
    const char* place;
    const char* topic; ///< of the labels
    // Counts entry 0 too, so the highest number is one less.
    int count;
    BankedAddress first;
};

// The four rows beyond the last species keep a default voice.
constexpr int SPECIES_ROWS = 255, SPECIES = 251;

void place_table(Gen2Kit& kit, const Table& table, const SoundNumbers& numbers,
                 const std::map<std::string, ComposedSound>& sounds, const ComposedSound& first) {
    const std::string topic = std::string("sound.") + table.topic + ".";
    kit.place(topic + "first", first.program.block(topic + "first"), Place::at(table.first));
    KitBlock pointers;
    pointers.add_far(topic + "first");
    std::set<std::string> placed;
    for (int number = 1; number < table.count; ++number) {
        const std::string& name = numbers.name_of(number);
        // Several numbers may share a name; the sound is then placed once and pointed at each
        // time.
        if (placed.insert(name).second) {
            kit.place(topic + name, sounds.at(name).program.block(topic + name));
        }
        pointers.add_far(topic + name);
    }
    kit.place(table.place, std::move(pointers));
}

/// Number, pitch and length of each species' cry. A few species are known by theirs.
void place_voices(Gen2Kit& kit, const CountrySounds& country, int cries) {
    constexpr std::pair<int, CreatureVoice> KNOWN[] = {
        {1, {15, 128, 129}}, {2, {15, 32, 256}}, {3, {15, 0, 320}}, {251, {55, 330, 273}}};
    std::vector<CreatureVoice> all(SPECIES_ROWS);
    // Gives a voice to species for which the kit has no creature.
    std::fill_n(all.begin(), SPECIES, voice_of(plain_creature(), country, cries));
    for (const Creature& creature : read_creatures(kit)) {
        const CreatureVoice voice = voice_of(creature, country, cries);
        // A cry below zero means none was found. Leaving here keeps the table from being placed at
        // all.
        if (voice.cry < 0) {
            kit.complain("Nobody has composed the cry of " + creature.name + ".");
            return;
        }
        all.at(static_cast<std::size_t>(creature.number) - 1) = voice;
    }
    // Comes after the creatures, so these values win over the ones worked out for them.
    for (const auto& [species, voice] : KNOWN) {
        all[static_cast<std::size_t>(species) - 1] = voice;
    }
    KitBlock voices;
    for (const CreatureVoice& voice : all) {
        // A negative pitch is kept as its lower 16 bits: -1 becomes 0xFFFF.
        voices.add_words({voice.cry, voice.pitch & 0xFFFF, voice.length});
    }
    kit.place("@mon_cries", std::move(voices));
}

} // namespace

void write_sounds(Gen2Kit& kit) {
    const CountrySounds& country = CountrySounds::ours();
    if (!country) {
        kit.complain(country.message);
        return;
    }
    // Music number 0: a single channel that returns at once.
    ComposedSound silence;
    silence.program.channels.emplace_back(0);
    silence.program.channels.back().put(SoundCommand::RETURN);

    const bool third = kit.third();
    constexpr int CRIES = 68;
    place_table(kit,
                {"@music_pointers", "music", third ? 103 : 93, {0x3A, third ? 0x51A3 : 0x5185}},
                country.music_numbers, country.music, silence);
    place_table(kit, {"@sfx_pointers", "effect", third ? 207 : 188, {0x3C, 0x4B3F}},
                country.effect_numbers, country.effects,
                country.effects.at(country.effect_numbers.name_of(0)));
    place_table(kit, {"@cry_pointers", "cry", CRIES, {0x3C, third ? 0x747D : 0x743D}},
                country.cry_numbers, country.cries,
                country.cries.at(country.cry_numbers.name_of(0)));
    place_voices(kit, country, CRIES);
    // The waves fill 160 bytes and end at 0x4E52, just where the drums begin.
    kit.place("sound.waves", country.instruments.waves, Place::at(BankedAddress{0x3A, 0x4DB2}));
    // Must equal Instruments::DRUMKITS_ADDRESS, since the addresses inside the block were counted
    // from it.
    kit.place("sound.drums", country.instruments.drumkits, Place::at(BankedAddress{0x3A, 0x4E52}));
}

} // namespace tavrel
