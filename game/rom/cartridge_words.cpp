/*
 * Supplies an edition's words for people and things and puts them into texts. One table ties each
 * key to a member, to the generations that speak it and to its usual word; a second overrides
 * usual words for single editions. The constructor fills the members from a record or else from
 * these tables, to_record() writes out those that the edition speaks, and in() replaces markers by
 * them.
 */
#include "game/rom/cartridge_words.h"

#include <algorithm>
#include <vector>

#include "game/core/text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Words = CartridgeWords;
/// As many letters as the lines have room for in which they are spoken.
constexpr int LETTERS = 12, NAME = 10, NAMES = 4 * (NAME + 2);

// The constructor, to_record() and in() all walk this table, so a member without a row would stay
// empty and have no marker. NAMES is 4 * (10 + 2) = 48: four names of ten letters, each with a
// comma and a space.
constexpr Words::Row ROWS[] = {
    // clang-format off
    // key              word                     most     1st    2nd   usual       what
    {"series",         &Words::series,         8,       true,  true, "VELLé",    "the series"},
    {"villains",       &Words::villains,       LETTERS, true,  true, "SKARROW",  "a team that steals"},
    {"professor",      &Words::professor,      7,       true,  true, "HOLLICK",  "rates the index"},
    {"inventor",       &Words::inventor,       NAME,    true,  true, "TOBRIX",   "his PC keeps creatures"},
    {"teacher",        &Words::teacher,        NAME,    true,  true, "DUDE",     "shows how one catches"},
    {"tarsel",         &Words::tarsel,         NAME,    false, true, "TARSEL",   "code 56 of texts"},
    {"dravel",         &Words::dravel,         NAME,    false, true, "DRAVEL",   "code 57 of texts"},
    {"ball_maker",     &Words::ball_maker,     LETTERS, false, true, "PRUVIN",   "makes balls"},
    {"ball_nuts",      &Words::ball_nuts,      LETTERS, false, true, "NUTRELLE", "he makes them of these"},
    {"errand_ball",    &Words::errand_ball,    LETTERS, false, true, "BC BALL",  "item 115 in an event"},
    {"boy",            &Words::boy,            NAME,    false, true, "TOVAN",    "a player without a name"},
    {"girl",           &Words::girl,           NAME,    false, true, "NERRA",    "a player without a name"},
    {"boys_names",     &Words::boys_names,     NAMES,   false, true, "TOVAN, PELO, BASTO, DENNO",
     "are proposed to the player"},
    {"girls_names",    &Words::girls_names,    NAMES,   false, true, "NERRA, TOVELA, RISKA, NELLO",
     "are proposed to the player"},
    {"nameless_rival", &Words::nameless_rival, NAME,    false, true, "CORRITH",  "the rival without a name"},
    {"lent_creature",  &Words::lent_creature,  NAME,    false, true, "KRELLIE",  "a creature's nickname"},
    {"lender",         &Words::lender,         NAME,    false, true, "DULVA",    "lends it to the player"},
    {"talk_host",      &Words::talk_host,      6,       false, true, "LINNA",    "talks with the professor"},
    {"music_host",     &Words::music_host,     7,       false, true, "DOVIK",    "on the radio"},
    {"song_host",      &Words::song_host,      7,       false, true, "QUELLA",   "on the radio, sings along"},
    {"number_host",    &Words::number_host,    5,       false, true, "REESA",    "has the lucky number"},
    {"password_host",  &Words::password_host,  7,       false, true, "FARELLE",  "has the password"},
    {"people_host",    &Words::people_host,    NAME,    false, true, "LARNE",    "talks of places and people"},
    {"makers",         &Words::makers,         NAME,    false, true, "KESTRUNE", "sign the diploma"},
    {"ruins",          &Words::ruins,          5,       false, true, "ORUNN",    "have letters on their walls"},
    // clang-format on
};

/// A word that is another one in an edition.
struct Exception {
    std::string_view edition, key, usual;
};
// Edition and key must both match: in CORRITH the nameless_rival is BELVAN, elsewhere the word of
// its row holds.
constexpr Exception EXCEPTIONS[] = {
    {RomRegistry::TARSEL, "teacher", "OLD MAN"},
    {RomRegistry::MIRAVO, "teacher", "OLD MAN"},
    {RomRegistry::OSTRIN, "teacher", "OLD MAN"},
    {RomRegistry::BELVAN, "boys_names", "BELVAN, TAMO, LARVO, SOLM"},
    {RomRegistry::CORRITH, "boys_names", "CORRITH, DURVO, FENNIK, ZEB"},
    {RomRegistry::CORRITH, "nameless_rival", "BELVAN"},
};

} // namespace

std::span<const CartridgeWords::Row> CartridgeWords::rows() {
    return ROWS;
}

bool CartridgeWords::Row::is_spoken_in(std::string_view edition) const {
    // An edition of neither generation speaks none of the words, whatever the row says.
    const int generation = RomRegistry::generation_for(edition);
    return (generation == RomRegistry::GEN1 && first_generation) ||
           (generation == RomRegistry::GEN2 && second_generation);
}

std::string_view CartridgeWords::Row::usual_in(std::string_view edition) const {
    const auto* found = std::ranges::find_if(EXCEPTIONS, [&](const Exception& exception) {
        return exception.edition == edition && exception.key == key;
    });
    return found == std::end(EXCEPTIONS) ? usual : found->usual;
}

std::string CartridgeWords::Row::marker() const {
    std::string marker = "<";
    for (const char c : key) {
        // Only a to z are raised, so an underscore stays: ball_nuts gives <BALL_NUTS>. Unlike
        // std::toupper, this does not depend on the locale.
        marker += c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    }
    return marker + '>';
}

const CartridgeWords& CartridgeWords::usual() {
    // Made on the first call and shared from then on.
    static const CartridgeWords WORDS;
    return WORDS;
}

CartridgeWords::CartridgeWords(std::string_view edition, const Record& named) {
    for (const Row& row : ROWS) {
        std::string& word = this->*row.word;
        // An empty word in the record counts as none, so the usual one takes its place. Rows that
        // the edition does not speak are filled too, so in() has a word for their markers.
        word = text_of(named, row.key);
        if (word.empty()) {
            word = row.usual_in(edition);
        }
    }
}

Record CartridgeWords::to_record(std::string_view edition) const {
    Record words;
    for (const Row& row : ROWS) {
        // A first-generation edition leaves out tarsel, for example, though the member itself has
        // been filled.
        if (row.is_spoken_in(edition)) {
            words[row.key] = this->*row.word;
        }
    }
    return words;
}

std::string CartridgeWords::in(std::string_view text) const {
    // Each marker begins with one of these two characters, so a text without them is copied as it
    // is.
    if (text.find_first_of("#<") == text.npos) {
        return std::string(text);
    }
    // Markers depend on the keys alone, so one list serves all objects. It keeps the order of
    // ROWS, which lets one index serve both below.
    static const std::vector<std::string> MARKERS = [] {
        std::vector<std::string> markers;
        std::ranges::transform(ROWS, std::back_inserter(markers), &Row::marker);
        return markers;
    }();
    // The words belong to this object, so the pairs are made anew in each call. The series has two
    // markers, "#" and <SERIES>.
    std::vector<Marker> markers{{"#", series}};
    for (std::size_t i = 0; i < MARKERS.size(); ++i) {
        markers.push_back({MARKERS[i], this->*ROWS[i].word});
    }
    return fill_markers(text, markers);
}

} // namespace tavrel
