#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/import/layout/expected_text.h"
#include "game/import/layout/layout_number.h"
#include "game/rom/cartridge_words.h"

/// What the layouts of all generations share: a profile is a struct of numbers, and a table says
/// for each of them what it is, what it is called in an edition's facts and what is known without
/// them. The form of a facts file is printed from this table, and the file is read by it.
namespace tavrel {

class EditionFacts;

/// A location that nobody has supplied yet; never seen in a finished profile.
inline constexpr int NOT_SUPPLIED = -2;

/// What an edition's value is before its facts have been read.
struct KnownPlace {
    int value = NOT_SUPPLIED;
    bool movable = true;

    constexpr KnownPlace() = default;
    constexpr KnownPlace(int fixed) : value(fixed), movable(false) {}
};

/// Only the facts know.
inline constexpr KnownPlace FACTS{};

/// Where the thing lies in the dumps that we know; the facts may say otherwise.
constexpr KnownPlace usually(int place) {
    KnownPlace known(place);
    known.movable = true;
    return known;
}

/// What a number of a layout says.
enum class FactKind { OFFSET, TEXT, CODE, FIXED_BANK, MEMORY, BANK, SOUND, ITEM, COUNT };

/// One number of a profile.
struct LayoutField {
    std::string path; ///< as in the facts: "species_names", "velldex.gfx", "special_map_palettes.0"
    LayoutNumber* place;
    bool movable; ///< the facts supply it or may correct it; the rest is compiled in
    int known;    ///< its value without facts
    FactKind kind = FactKind::OFFSET;
    int most = 0; ///< where less is possible than its kind allows
};

/// What came of an edition's facts: a line for each that is wrong, and for what else there is to
/// say of them.
struct FactsResult : Result {
    std::vector<std::string> faults, remarks;
};

/// Takes facts over into a layout: first those of an elder edition, where one leads, then its own.
class FactsReader {
public:
    explicit FactsReader(const EditionFacts& facts) : facts_(facts) {}

    void read(std::string_view id, std::span<const LayoutField> fields);

    /// What the facts say of the texts that the checks expect.
    const Record& texts() const { return texts_; }

    /// What the facts call things and people, as far as an edition speaks of them.
    CartridgeWords words(std::string_view id) const;

    /// Refuses the edition for a fact that is missing ("missing_fact") or of no use ("wrong_fact").
    /// The message says how many there are, the detail names the first. `expected` are the texts.
    FactsResult finish(std::string_view id, std::span<const LayoutField> fields,
                       const Record& expected);

private:
    const EditionFacts& facts_;
    Record texts_;
    std::vector<std::string> read_;                         ///< editions
    std::map<std::string, std::string, std::less<>> wrong_; ///< by path
};

/// An edition's file of facts with all that is known. What is open says in a few words what belongs
/// there; below "about" stands the same of the numbers that are known.
Record facts_form(std::string_view id, std::span<const LayoutField> fields, const Record& expected);

/// A text that checks expect: as the facts have it, or else as it is known, in the edition's words.
ExpectedText text_by_facts(std::string_view name, const Record& given, const Record& expected,
                           const CartridgeWords& words);

/// The facts that a check or step went by, by their paths.
struct FactsGoneBy {
    std::vector<std::string> places; ///< some that it read last
    std::vector<std::string> texts;  ///< which the dump does not have

    /// For whoever wrote them; empty if there are none.
    std::string sentence() const;
};
FactsGoneBy facts_gone_by(std::span<const LayoutField> fields, const LayoutReads& reads);

/// The places that are still NOT_SUPPLIED, by path.
std::vector<std::string> open_places(std::span<const LayoutField> fields);

/// The "layout" of an edition's facts: every movable place that is supplied, under its key.
Record facts_of(std::span<const LayoutField> fields);

} // namespace tavrel
