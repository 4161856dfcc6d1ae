#pragma once

#include <span>
#include <string>
#include <string_view>

#include "game/core/record.h"

namespace tavrel {

/// What an edition calls the things and people of which the program itself speaks, beside the
/// cartridge's own texts: what single codes of those stand for, and whom the cartridge names where
/// no import looks.
///
/// The edition's facts may say them, below "words". The import keeps them with the cache, and
/// GameData::words() hands them out.
struct CartridgeWords {
    // Codes of texts

    std::string series;         ///< "#" in texts of our own; the first half of many names
    std::string villains;       ///< a team
    std::string tarsel, dravel; ///< two people; a text's markers are called the same

    // People and things

    std::string professor;
    std::string inventor; ///< of the machine that keeps creatures
    std::string teacher;  ///< shows how one catches
    std::string ball_maker, ball_nuts, errand_ball;
    std::string boy, girl;               ///< the player, if he wants no name
    std::string boys_names, girls_names; ///< are proposed to him; commas stand between them
    std::string nameless_rival;
    std::string lent_creature, lender;

    // On the radio

    std::string talk_host, music_host, song_host, number_host, password_host, people_host;

    // On what is printed

    std::string makers, ruins;

    /// One of them, as the facts know it.
    struct Row {
        std::string_view key;
        std::string CartridgeWords::*word;
        int most; ///< characters
        bool first_generation, second_generation;
        std::string_view usual, what;

        bool is_spoken_in(std::string_view edition) const;
        std::string_view usual_in(std::string_view edition) const;
        std::string marker() const; ///< "<PROFESSOR>"
    };
    static std::span<const Row> rows();

    /// Those that we know.
    CartridgeWords() : CartridgeWords(std::string_view()) {}
    static const CartridgeWords& usual();

    /// Those of an edition, of which a record may name some.
    explicit CartridgeWords(std::string_view edition, const Record& named = {});

    /// Those that an edition speaks, by key.
    Record to_record(std::string_view edition) const;

    /// What a code of a text stands for, if it is one of these words; else nothing.
    static constexpr int SERIES_CODE = 0x54, VILLAINS_CODE = 0x5E;
    std::string_view of_code(int code) const {
        return code == SERIES_CODE     ? std::string_view(series)
               : code == VILLAINS_CODE ? std::string_view(villains)
                                       : std::string_view();
    }

    /// A text of our own with these words in place of "#" and of markers such as "<PROFESSOR>".
    std::string in(std::string_view text) const;
};

} // namespace tavrel
