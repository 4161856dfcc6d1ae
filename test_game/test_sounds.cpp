/*
 * Fills a cartridge's audio record with numbered entries that have places but no sound data.
 * Songs, effects and cries take their addresses from one running counter, so the order in which
 * they are made decides where each lies.
 */
#include "test_game/test_sounds.h"

#include "game/gen1/layout/audio.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

void add_sounds(TestGameBuilder& cartridge, int songs, int effects, int cries) {
    constexpr int BANK = 58, HEADER = 3;
    // Kept outside the lambda so that no two rows share an address: with 128 songs the effects
    // begin at 0x4180, and after 255 of those the cries begin at 0x447D.
    int address = 0x4000;
    const auto rows = [&](int count) {
        List list;
        for (int index = 0; index < count; ++index, address += HEADER) {
            list.push_back(Record{{"index", index}, {"bank", BANK}, {"address", address}});
        }
        return list;
    };
    Record& audio = cartridge.record(RomCache::WORLD_AUDIO);
    audio["music"] = rows(songs);
    audio["sfx"] = rows(effects);
    if (cartridge.generation() == RomRegistry::GEN1) { // songs and effects share their numbers
        List sounds;
        for (const int bank : Gen1Layout::AUDIO_BANK_ROM) {
            // Numbers repeat from bank to bank, so a sound here is known by bank and number
            // together.
            for (int id = 0; id < 255; ++id) {
                sounds.push_back(Record{{"index", id}, {"bank", bank}, {"address", 0x4000 + id}});
            }
        }
        audio["music"] = sounds;
        audio["sfx"] = std::move(sounds);
    }
    audio["cries"] = rows(cries);
    List of_species;
    for (int index = 0; index < cries; ++index) {
        of_species.push_back(Record{{"index", index}, {"pitch", 0}, {"length", 0}});
    }
    audio["mon_cries"] = std::move(of_species);
}

} // namespace tavrel
