/*
 * Builds battery files of 32 KiB byte by byte for both generations, so that tests can feed an
 * importer with known contents. The constructor fills the file with noise, the set functions write
 * fields over it, and a seal function computes the checksums last. Whatever is written into a
 * summed area after sealing leaves the checksum wrong until the file is sealed again.
 */
#pragma once

#include <random>
#include <string_view>

#include "game/core/bytes.h"
#include "game/data/records/gen2_save_mon.h"

namespace tavrel {

/// Composes battery files as the cartridges write them. Every place stands here as a number of its
/// own, apart from those of the program, and every byte without a meaning is noise.
class BatteryFile {
public:
    BatteryFile() : bytes(32768) {
        // The fixed seed gives the same noise in each run, so a failure can be repeated.
        std::mt19937 noise(1);
        for (auto& byte : bytes) {
            byte = static_cast<std::uint8_t>(noise());
        }
    }

    Bytes bytes;

    // Keeps the low byte of each value, so callers may pass exp >> 8 or ~sum as they are. Nothing
    // checks the place: at plus the count must stay within the 32768 bytes.
    void set(int at, std::initializer_list<int> values) {
        for (const int value : values) {
            bytes[at++] = static_cast<std::uint8_t>(value);
        }
    }
    // High byte first: 0xABCD becomes 0xAB, 0xCD.
    void set16(int at, int value) { set(at, {value >> 8, value}); }

    /// Letters only. What follows the end of a name stays noise.
    void set_name(int at, std::string_view name) {
        // A is 0x80 and 0x50 ends the name, so MIRA becomes 8C 88 91 80 50.
        for (const char letter : name) {
            set(at++, {0x80 + letter - 'A'});
        }
        set(at, {0x50});
    }

    int sum(int from, int to) const {
        int sum = 0;
        for (int at = from; at < to; ++at) {
            sum += bytes[at];
        }
        return sum;
    }

    // Second generation: 48 bytes, the species also in the list before them.

    void set_gen2_mon(int party, int place, const Gen2SaveMon& mon, std::string_view name) {
        // A count, six entries and an end take 8 bytes before the records, so the second record
        // starts at party + 56. An egg shows only in the list, as 253; its record keeps the
        // species.
        const int at = party + 8 + 48 * place;
        set(party + 1 + place, {mon.is_egg ? 253 : mon.species});
        set(at, {mon.species, mon.item, mon.moves[0], mon.moves[1], 0, 0});
        set16(at + 6, mon.ot_id);
        set(at + 8, {mon.exp >> 16, mon.exp >> 8, mon.exp});
        for (int i = 0; i < 5; ++i) {
            set16(at + 11 + 2 * i, 100 + i);
        }
        set16(at + 21, mon.dvs);
        set(at + 23, {mon.pp[0], mon.pp[1], 0, 0, 70, 0, 0x85, 0x92, mon.level, mon.status, 0x77});
        set16(at + 34, mon.hp);
        // Six different values, 40 to 45, so that a mix-up shows.
        for (int i = 0; i < 6; ++i) {
            set16(at + 36 + 2 * i, 40 + i);
        }
        // Six records end at 8 + 6 * 48 = 296, and six trainers' names of 11 bytes bring the
        // nicknames to 362.
        set_name(party + 296 + 11 * place, "TULVO");
        set_name(party + 362 + 11 * place, name);
    }

    /// Repeats the primary copy and seals both.
    void seal_gen2(bool third_edition) {
        struct Piece {
            int from, to, length;
        };
        // The five pieces follow one another in the primary copy: 0x2009 + 0x226 is 0x222F, and
        // the last one ends at 0x2D69, where the checksum stands. Only their copies are scattered.
        const std::vector<Piece> pieces = third_edition
                                              ? std::vector<Piece>{{0x2009, 0x1209, 0xB7A}}
                                              : std::vector<Piece>{{0x2009, 0x15C7, 0x226},
                                                                   {0x222F, 0x3D96, 0x1AA},
                                                                   {0x23D9, 0x0C6B, 0x47D},
                                                                   {0x2856, 0x7E39, 0x034},
                                                                   {0x288A, 0x10E8, 0x4DF}};
        int total = 0;
        for (const Piece& piece : pieces) {
            std::copy_n(bytes.begin() + piece.from, piece.length, bytes.begin() + piece.to);
            total += sum(piece.from, piece.from + piece.length);
        }
        // One sum serves both copies, as they hold the same bytes. It is stored low byte first,
        // unlike in set16().
        for (const int at :
             third_edition ? std::array{0x2D0D, 0x1F0D} : std::array{0x2D69, 0x7E6D}) {
            set(at, {total, total >> 8});
        }
        for (const int at :
             third_edition ? std::array{0x2008, 0x1208} : std::array{0x2008, 0x7E38}) {
            set(at, {99});
        }
        for (const int at :
             third_edition ? std::array{0x2D0F, 0x1F0F} : std::array{0x2D6B, 0x7E6F}) {
            set(at, {127});
        }
    }

    // First generation.

    /// A record of 33 bytes, in the party of 44.
    void set_gen1_mon(int at, int index, const Gen2SaveMon& mon, bool in_party) {
        set(at, {index, mon.hp >> 8, mon.hp, mon.level, mon.status, 21, 21, 190, mon.moves[0],
                 mon.moves[1], 0, 0});
        set16(at + 12, mon.ot_id);
        set(at + 14, {mon.exp >> 16, mon.exp >> 8, mon.exp});
        for (int i = 0; i < 5; ++i) {
            set16(at + 17 + 2 * i, 100 + i);
        }
        set16(at + 27, mon.dvs);
        set(at + 29, {mon.pp[0], mon.pp[1], 0, 0});
        // A party record goes on with 11 bytes that a box record lacks: the level again and five
        // values, 40 to 44, one fewer than in the second generation.
        if (in_party) {
            set(at + 33, {mon.level});
            for (int i = 0; i < 5; ++i) {
                set16(at + 34 + 2 * i, 40 + i);
            }
        }
    }

    // A checksum here is one byte, the sum with its bits flipped, and there is no second copy.
    // Each bank holds six boxes of 0x462 bytes, together 0x1A4C, then one checksum over all of
    // them and one for each box.
    void seal_gen1() {
        for (const int bank : {0x4000, 0x6000}) {
            set(bank + 0x1A4C, {~sum(bank, bank + 0x1A4C)});
            for (int box = 0; box < 6; ++box) {
                const int at = bank + box * 0x462;
                set(bank + 0x1A4D + box, {~sum(at, at + 0x462)});
            }
        }
        set(0x3523, {~sum(0x2598, 0x3523)});
    }
};

} // namespace tavrel
