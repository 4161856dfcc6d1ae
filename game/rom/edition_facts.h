#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/files/folders.h"
#include "game/core/record.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

/// What cannot be known without a dump: its digest, where its tables lie, the texts that its checks
/// expect.
///
/// Each edition has a file `editions/<id>.json`, looked for in the user's folder first and then
/// beside the program. "<Id>.JSON" and "<id>.json.txt" will do as well:
///
///     {"sha1": "...", "layout": {...}, "texts": {...}, "words": {...}}
///
/// The texts also name the maps that rules ask for by name: "GROUP_1_MAP_2": "RADIO_TOWER_3F". The
/// other is MERCADON_UNDERGROUND. There a key is used from the pack. The words are CartridgeWords.
///
/// An edition without a file, or with one that cannot be read, is simply not known here: its dumps
/// are refused, everything else works. Make one of these at start and hand it down. Each import
/// reads the files anew, and whoever asks later hears what they say now.
class EditionFacts {
public:
    /// Knows nothing; for tests that add() what they need.
    EditionFacts() = default;
    explicit EditionFacts(const Folders& folders);

    /// Reads all files anew. What was add()ed stays where there is none.
    void read(const Folders& folders);

    /// Takes the facts of an edition as its file holds them, in place of what was known. False for
    /// an unknown id or a record without a sound digest.
    bool add(std::string_view id, const Record& file);

    /// A dump of the edition has been imported. It stays what the edition is played from, whatever
    /// its file says by now.
    void keep_imported(std::string_view id, std::string sha1);

    bool has(std::string_view id) const { return !sha1_for(id).empty(); }

    /// The digest of the dump that is accepted: 40 lower-case hexadecimal digits, or empty.
    const std::string& sha1_for(std::string_view id) const;

    /// The digest of the dump that is played: the imported one, or else the one that is accepted.
    const std::string& played_sha1(std::string_view id) const;

    /// The edition whose dump has this digest, or null. Digits may be of either case.
    const Edition* lookup(std::string_view sha1) const;

    /// Locations by the keys of the generation's layout. Empty for an edition without facts, and
    /// never null.
    const SharedRecord& layout(std::string_view id) const;

    /// Texts that the checks expect, by name.
    const Record& texts(std::string_view id) const;

    /// What the edition calls things and people, as far as its file says it.
    const Record& words(std::string_view id) const;

    /// What else stands in the file, where nobody looks for it.
    const Record& others(std::string_view id) const;

    /// Editions without facts, of one generation or (0) of all.
    std::vector<std::string> missing(int generation = 0) const;

    /// Why the file of an edition was not taken; empty if it was, or if there is none.
    const std::string& problem(std::string_view id) const;

private:
    struct Facts {
        std::string sha1, imported;
        SharedRecord layout;
        Record texts, words, others;
        std::string problem;
        bool added = false; ///< by hand
    };
    static void forget(Facts& facts); ///< all but what has been imported
    void read_file_of(std::string_view id, Facts& facts, const Folders& folders);
    const Facts& facts_of(std::string_view id) const;

    /// In the registry's order.
    std::vector<Facts> facts_ = std::vector<Facts>(RomRegistry::editions().size());
};

} // namespace tavrel
