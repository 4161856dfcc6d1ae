/*
 * Takes the facts of an edition over into a layout, judges them, and prints the form in which they
 * are written. One table of LayoutField entries drives both ways: kind_of() gives each field its
 * words and range, which the form shows and the reader checks. A FactsReader gathers over several
 * calls: read() fills the places and notes bad values by path, an elder edition before its own,
 * and words() and finish() then go through the editions in that order. The same table later turns
 * the numbers that a check has read back into paths for messages.
 */
#include "game/import/layout/field_table.h"

#include <algorithm>
#include <set>

#include "game/core/bytes.h"
#include "game/core/json.h"
#include "game/core/text.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/edition_facts.h"

namespace tavrel {
namespace {

/// The value at a path such as "velldex.gfx", or null. The path may also be one key.
const Value* find(const Record& record, std::string_view path) {
    // A key that itself holds the dots comes first, so {"velldex.gfx": 5} is found as well as
    // {"velldex": {"gfx": 5}}.
    if (const Value* whole = record.if_contains(path)) {
        return whole;
    }
    const std::size_t dot = path.find('.');
    const auto found = record.find(path.substr(0, dot));
    if (found == record.end() || dot == std::string_view::npos) {
        return nullptr;
    }
    const std::string_view rest = path.substr(dot + 1);
    if (const List* list = found->value().if_array()) {
        // An index ends the path: the element is returned as it is, and nothing below it is
        // sought. What is no number becomes -1, which no list has.
        const std::int64_t index = number_of_text(rest, -1);
        return fits(index, 1, list->size()) ? &(*list)[static_cast<std::size_t>(index)] : nullptr;
    }
    return found->value().is_object() ? find(found->value().get_object(), rest) : nullptr;
}

/// Sets the value at a path, with the records and lists that lead to it.
void put(Record& record, std::string_view path, const Value& value) {
    const std::size_t dot = path.find('.');
    const std::string_view key = path.substr(0, dot);
    if (dot == std::string_view::npos) {
        record[key] = value;
        return;
    }
    const std::string_view rest = path.substr(dot + 1);
    // This creates the key if it is absent. A value of another kind that stands there gives way to
    // the list or record that the path needs.
    Value& inner = record[key];
    // The number only tells that a list is meant, for the value goes to the end whatever the
    // index. So the table must have the fields of one list in rising order from 0, or they are
    // read back under other paths.
    if (number_of_text(rest, -1) >= 0) {
        if (!inner.is_array()) {
            inner = List();
        }
        inner.as_array().push_back(value);
        return;
    }
    if (!inner.is_object()) {
        inner = Record();
    }
    put(inner.as_object(), rest, value);
}

// Holds the place of a text in the form. finish() compares with it, and a text that still says
// this counts as not given.
constexpr const char* A_TEXT = "a text";

/// By which a cartridge tells itself from all others: no edition takes them from its elder.
constexpr std::string_view OWN_TEXTS[] = {"game_code", "version"};

// What a fact must be, in words and as a range with both ends included. The words also stand in
// the form for a number still open, and read() knows them again there.
struct Kind {
    const char* words;
    int least, most;
};

/// What a fact must be.
Kind kind_of(std::string_view id, const LayoutField& field) {
    constexpr int BANK = 0x4000, FIRST_MEMORY = 0xC000, LAST_MEMORY = 0xFFFF, LAST_BYTE = 0xFF;
    constexpr int MOST_ROWS = 4096; // of any table
    // The size of this edition's dump bounds offsets and banks: with 0x100000 bytes the last
    // offset is 0xFFFFF and the last bank 0x100000 / 0x4000 - 1 = 63.
    const int size = static_cast<int>(RomRegistry::size_for(id));
    const auto kind = [&]() -> Kind {
        switch (field.kind) {
            case FactKind::OFFSET:
                return {"an offset in the dump", 1, size - 1};
            case FactKind::TEXT:
                return {"an offset in the dump, of a text", 1, size - 1};
            case FactKind::CODE:
                return {"an offset in the dump, of code", 1, size - 1};
            case FactKind::FIXED_BANK:
                return {"an address in bank 0, of code", 1, BANK - 1};
            case FactKind::MEMORY:
                return {"an address in memory", FIRST_MEMORY, LAST_MEMORY};
            case FactKind::BANK:
                return {"a bank of the dump", 0, size / BANK - 1};
            case FactKind::SOUND:
                return {"the number of a sound", 0, LAST_BYTE};
            case FactKind::ITEM:
                return {"the number of an item", 1, LAST_BYTE};
            case FactKind::COUNT:
                break;
        }
        return {"a count", 1, MOST_ROWS};
    }();
    // A field's own limit replaces that of its kind; a limit of 0 leaves the kind's in force.
    return {kind.words, field.known == 0 ? 0 : kind.least, // where 0 says that there is none
            field.most > 0 ? field.most : kind.most};
}

std::string in_one_line(const Value& value) {
    constexpr std::size_t MOST = 40;
    std::string text = write_json(value, JsonKeys::KEEP, JsonShape::ONE_LINE);
    // The limit counts bytes, so the cut may fall inside a character of several bytes; hence the
    // shortened text goes through sound_text() before the dots follow.
    if (text.size() > MOST) {
        text = sound_text(text.substr(0, MOST)) + "...";
    }
    return text;
}

/// How a line begins that is about another edition's facts.
std::string file_of(std::string_view id) {
    // finish() cuts exactly this beginning off the lines about the edition's own file, so both
    // have to take it from here.
    return std::string(id) + ".json: ";
}

std::string layout_path(const std::string& path) {
    return "layout." + path;
}

std::string word_path(std::string_view key) {
    return "words." + std::string(key);
}

std::string_view leaf_of(std::string_view path) {
    // Without a dot, rfind() gives npos, and npos + 1 is 0: the whole path is then its own leaf.
    // Of "layout.velldex.gfx" the leaf is "gfx".
    return path.substr(path.rfind('.') + 1);
}

/// The paths of all that a file of facts says.
void add_paths(const Value& value, const std::string& path, std::vector<std::string>& paths) {
    // Only the ends are named: {"a": {"b": 1, "c": [7, 8]}} gives a.b, a.c.0 and a.c.1. An empty
    // record or list leaves no path at all.
    if (const Record* record = value.if_object()) {
        for (const auto& [key, inner] : *record) {
            add_paths(inner, path.empty() ? std::string(key) : path + "." + std::string(key),
                      paths);
        }
    } else if (const List* list = value.if_array()) {
        for (std::size_t i = 0; i < list->size(); ++i) {
            add_paths((*list)[i], path + "." + std::to_string(i), paths);
        }
    } else {
        paths.push_back(path);
    }
}

/// "GROUP_3_MAP_12": a map that rules know by the name that the facts give it.
bool names_a_map(std::string_view name) {
    return name.starts_with("GROUP_") && name.find("_MAP_") != std::string_view::npos;
}

/// What stands in a file where nobody looks for it.
std::vector<std::string> unasked_paths(const EditionFacts& facts, std::string_view id,
                                       std::span<const LayoutField> fields,
                                       const Record& expected) {
    std::vector<std::string> paths;
    add_paths(*facts.layout(id), "layout", paths);
    std::set<std::string> asked;
    for (const LayoutField& field : fields) {
        // Fields that are compiled in count as asked for too, although read() passes over whatever
        // the facts say of them.
        asked.insert(layout_path(field.path));
    }
    std::erase_if(paths, [&](const std::string& path) { return asked.contains(path); });
    for (const auto& [name, text] : facts.texts(id)) {
        if (!expected.contains(name) && !names_a_map(name)) {
            paths.push_back("texts." + std::string(name));
        }
    }
    for (const auto& [key, word] : facts.words(id)) {
        const auto rows = CartridgeWords::rows();
        const auto row = std::ranges::find(rows, std::string_view(key), &CartridgeWords::Row::key);
        // A key that has a row is still reported if this edition does not speak of the thing.
        if (row == rows.end() || !row->is_spoken_in(id)) {
            paths.push_back(word_path(key));
        }
    }
    add_paths(facts.others(id), "", paths);
    return paths;
}

/// Whether a text stands there as the empty form has it. Older forms had the words spelled out,
/// which an edition's own would refuse.
bool is_open(const Value& text, const Value& known) {
    return text == known || text == A_TEXT ||
           (known.is_string() && text == Value(CartridgeWords::usual().in(as_text(known))));
}

/// Whether something can stand where the checks expect a text, or a list, that we know.
bool is_like(const Value& given, const Value& known) {
    // Between two texts the wording does not matter, only that both are texts; a list must have as
    // many elements as the known one.
    return given.kind() == known.kind() && as_list(given).size() == as_list(known).size();
}

/// Whether an edition takes a text from its elder's facts. One of no use would be sought in vain in
/// its own.
bool is_handed_down(std::string_view name, const Value& text, const Record& expected) {
    // A text that the checks do not expect is handed down as well, as there is nothing to measure
    // it by.
    return std::ranges::find(OWN_TEXTS, name) == std::end(OWN_TEXTS) &&
           (!expected.contains(name) || is_like(text, value_of(expected, name)));
}

/// Whether the cartridge's font can write a word, and there is room for it.
bool is_word(const Value& word, const CartridgeWords::Row& row, std::string_view id) {
    const std::string text = as_text(word);
    const Bytes codes = RomRegistry::is_generation(id, RomRegistry::GEN1) ? Gen1Text::encode(text)
                                                                          : Gen2Text::encode(text);
    // Lets the one constant below serve for the codes of both generations.
    static_assert(Gen1Text::UNKNOWN == Gen2Text::UNKNOWN);
    // The limit holds for the encoded codes, not for the bytes of the text. '#' is refused because
    // in texts it stands for the word of the series. A letter that the font lacks shows as one
    // UNKNOWN too many: a text with one '?' may give one such code, not two.
    return word.is_string() && std::ssize(codes) <= row.most &&
           text.find_first_of("#<") == text.npos &&
           std::ranges::count(codes, Gen2Text::UNKNOWN) == std::ranges::count(text, '?');
}

} // namespace

// Call it for the elder edition first and for the edition itself last, since a later value
// overwrites an earlier one. A fact that is absent or still open changes nothing, so the elder's
// number or the known one stays.
void FactsReader::read(std::string_view id, std::span<const LayoutField> fields) {
    // Held until the loop ends, because find() returns pointers into this record.
    const SharedRecord layout = facts_.layout(id);
    for (const LayoutField& field : fields) {
        const Value* value = field.movable ? find(*layout, field.path) : nullptr;
        const Kind kind = kind_of(id, field);
        if (!value || *value == kind.words) { // the form's own words
            continue;
        }
        const std::string path = layout_path(field.path);
        const std::int64_t place = as_int(*value, NOT_SUPPLIED);
        // Refuses texts and fractions: 1.5 differs from every whole number that as_int() could
        // give.
        const bool is_whole = value->is_number() && as_real(*value) == static_cast<double>(place);
        if (!is_whole || place < kind.least || place > kind.most) {
            // The place keeps the value that it had; the note under its path is what makes
            // finish() refuse the edition.
            wrong_[path] = file_of(id) + format_text("%s is %s, but must be %s: %d to %d",
                                                     path.c_str(), in_one_line(*value).c_str(),
                                                     kind.words, kind.least, kind.most);
            continue;
        }
        // A good value clears the complaint about an elder's bad one, so an edition can correct in
        // its own file what it would otherwise inherit.
        wrong_.erase(path);
        *field.place = static_cast<int>(place);
    }
    read_.emplace_back(id);
}

CartridgeWords FactsReader::words(std::string_view id) const {
    Record named;
    for (const std::string& edition : read_) {
        for (const CartridgeWords::Row& row : CartridgeWords::rows()) {
            // What an edition has its own of, it does not take from another. The usual word says
            // nothing, as little as none: the empty form has it.
            const Value& word = value_of(facts_.words(edition), row.key);
            // Both editions must have the same usual word for the thing, or the elder's name for
            // it says nothing about this one. The fit is judged by the font of the edition asked
            // for, not of the one that the word comes from.
            if (row.usual_in(edition) == row.usual_in(id) && word != Value(row.usual_in(id)) &&
                word != Value("") && is_word(word, row, id)) {
                // Later editions overwrite earlier ones, so the edition's own word wins over its
                // elder's.
                named[row.key] = word;
            }
        }
    }
    return CartridgeWords(id, named);
}

// Expects that read() has run for all editions that count. It settles the texts first, then sorts
// what is amiss into faults, which refuse the edition, and remarks, which do not. The missing
// facts go into the faults at once, the wrong ones are gathered in wrong_ and follow later.
FactsResult FactsReader::finish(std::string_view id, std::span<const LayoutField> fields,
                                const Record& expected) {
    constexpr std::size_t NAMED = 3;
    FactsResult result;
    for (const std::string& edition : read_) {
        for (const auto& [name, text] : facts_.texts(edition)) {
            // The first text found is kept even if it is open, but an open one never replaces
            // another: if the elder has written a text and the edition's own file still says "a
            // text", the elder's stays.
            if ((edition == id || is_handed_down(name, text, expected)) &&
                (!texts_.contains(name) || !is_open(text, value_of(expected, name)))) {
                texts_[name] = text;
            }
        }
    }
    std::vector<std::string> unasked = unasked_paths(facts_, id, fields, expected);
    const auto missing = [&](const std::string& path, const char* words) {
        // A fact with the right last key in the wrong place is most likely misplaced: for
        // "layout.velldex.gfx" an unasked "layout.gfx" is named. It then counts as wrong, not
        // missing, and leaves the list, so that no remark repeats it and no second fact claims it.
        const auto elsewhere = std::ranges::find(unasked, leaf_of(path), leaf_of);
        if (elsewhere != unasked.end()) {
            wrong_[path] = path + " is missing, but there is " + *elsewhere;
            unasked.erase(elsewhere);
        } else {
            result.faults.push_back(path + " is missing: " + words);
        }
    };
    std::vector<std::string> elsewhere;
    for (const LayoutField& field : fields) {
        const std::string path = layout_path(field.path);
        // A place whose value read() has refused may still be NOT_SUPPLIED; it is in wrong_
        // already and must not be counted twice.
        if (*field.place == NOT_SUPPLIED && !wrong_.contains(path)) {
            missing(path, kind_of(id, field).words);
        } else if (field.movable && field.known >= 0 && *field.place != field.known) {
            elsewhere.push_back(field.path);
        }
    }
    for (const auto& [name, known] : expected) {
        const std::string path = "texts." + std::string(name);
        const Value* given = texts_.if_contains(name);
        given = given && *given == A_TEXT ? nullptr : given;
        if (!given && known == Value("")) {
            // Only a text without a known wording is missed. For the others text_by_facts() falls
            // back on the known one.
            missing(path, A_TEXT);
        } else if (given && !is_like(*given, known)) {
            wrong_[path] = path + " is " + in_one_line(*given) + ", but must be " +
                           (known.is_string() ? A_TEXT : "like " + in_one_line(known));
        }
    }
    for (const CartridgeWords::Row& row : CartridgeWords::rows()) {
        // Looks at the edition's own file alone. words() drops an unfit word by the same test, so
        // here it is merely told.
        const Value* word = facts_.words(id).if_contains(row.key);
        if (word && row.is_spoken_in(id) && !is_word(*word, row, id)) {
            // The cartridge is sound all the same, and may well have a longer one.
            result.remarks.push_back(
                format_text("%s is %s, which is left out: it must be a text of at most %d letters "
                            "that the cartridge has",
                            word_path(row.key).c_str(), in_one_line(*word).c_str(), row.most));
        }
    }
    // Marks the border in the faults: the missing ones stand before it, the wrong ones are
    // appended behind it. The counts and the rotation below rely on this order.
    const std::size_t lacking = result.faults.size();
    const std::string own_file = file_of(id);
    for (const auto& [path, line] : wrong_) {
        // Lines about an elder's file keep its name, so that the reader knows which file to
        // change.
        result.faults.push_back(line.substr(line.starts_with(own_file) ? own_file.size() : 0));
    }
    for (const std::string& path : unasked) {
        result.remarks.push_back("nobody asks for " + path);
    }
    if (!elsewhere.empty()) {
        result.remarks.push_back(
            format_text("unlike in the dump that we know (%zu): ", elsewhere.size()) +
            join_texts(elsewhere, ", "));
    }
    // Remarks alone refuse nothing; they go back with a result that is still good.
    if (result.faults.empty()) {
        return result;
    }
    result.ok = false;
    // If both kinds occur, the wrong facts decide the reason.
    result.reason = wrong_.empty() ? "missing_fact" : "wrong_fact";
    std::vector<std::string> numbers;
    if (lacking > 0) {
        numbers.push_back(format_text("%zu missing", lacking));
    }
    if (!wrong_.empty()) {
        numbers.push_back(format_text("%zu of no use", wrong_.size()));
    }
    result.message = "The facts of " + std::string(RomRegistry::title_for(id)) +
                     " are not complete: " + join_texts(numbers, ", ") + ".";
    // What somebody has written comes before what he has left out.
    std::vector<std::string> named = result.faults;
    // With 2 missing and 3 wrong, the order m1 m2 w1 w2 w3 becomes w1 w2 w3 m1 m2. The detail then
    // names the three wrong ones "and 2 more", while result.faults keeps all five in the old
    // order.
    std::rotate(named.begin(), named.begin() + static_cast<std::ptrdiff_t>(lacking), named.end());
    if (named.size() > NAMED) {
        const std::size_t more = named.size() - NAMED;
        named.resize(NAMED);
        named.push_back(format_text("and %zu more, which the log names", more));
    }
    result.detail = join_texts(named, "\n");
    return result;
}

// Writes the open numbers as the words of their kind, which read() skips, so a form that nobody
// has filled in supplies nothing. Fields that are compiled in do not appear.
Record facts_form(std::string_view id, std::span<const LayoutField> fields,
                  const Record& expected) {
    constexpr const char* GENERATIONS[] = {"", "first", "second", "third"};
    Record layout, texts, about;
    if (const Edition* edition = RomRegistry::row_for(id)) {
        about["edition"] = std::string("of the ") + GENERATIONS[edition->generation] +
                           " generation; " + std::string(edition->known_by);
    }
    for (const LayoutField& field : fields) {
        if (!field.movable) {
            continue;
        }
        const char* words = kind_of(id, field).words;
        if (field.known == NOT_SUPPLIED) {
            put(layout, field.path, words);
        } else {
            put(layout, field.path, field.known);
            // Here the path is one flat key, dots included, unlike in the layout, where put()
            // nests it.
            about[field.path] = words;
        }
    }
    for (const auto& [name, known] : expected) {
        texts[name] = known == Value("") ? Value(A_TEXT) : known;
    }
    if (!texts.empty()) {
        about["texts"] =
            "by these the import knows the places again; where your dump has other "
            "words, write those: a name whole, of a longer text the beginning";
    }
    Record form{{"sha1", "the digest of the dump: 40 hexadecimal digits"},
                {"layout", std::move(layout)},
                {"texts", std::move(texts)}};
    if (Record words = CartridgeWords(id).to_record(id); !words.empty()) {
        for (const CartridgeWords::Row& row : CartridgeWords::rows()) {
            if (words.contains(row.key)) {
                about[word_path(row.key)] =
                    std::string(row.what) + "; in texts also " +
                    (row.word == &CartridgeWords::series ? "#" : row.marker());
            }
        }
        form["words"] = std::move(words);
    }
    // Moved in last, since the words above still add their explanations to it.
    form["about"] = std::move(about);
    return form;
}

// Besides the text itself, the result carries the paths of the facts it rests on, which are told
// when the dump reads differently.
ExpectedText text_by_facts(std::string_view name, const Record& given, const Record& expected,
                           const CartridgeWords& words) {
    std::vector<std::string> facts = {"texts." + std::string(name)};
    const std::string known = text_of(expected, name);
    std::string text = text_of(given, name, known);
    // An open text gives way to the known one with its markers, so that this edition's words are
    // put in and not the usual ones.
    if (is_open(Value(text), Value(known))) {
        text = known;
    }
    const std::string both = text + known; // whoever spells out a word may have to name it, too
    for (const CartridgeWords::Row& row : CartridgeWords::rows()) {
        // The series has two signs in a text, its marker and '#', so both are sought.
        if (both.find(row.marker()) != both.npos ||
            (row.word == &CartridgeWords::series && both.find('#') != both.npos)) {
            facts.push_back(word_path(row.key));
        }
    }
    return {words.in(text), std::move(facts)};
}

std::string FactsGoneBy::sentence() const {
    std::vector<std::string> paths = places;
    paths.insert(paths.end(), texts.begin(), texts.end());
    return paths.empty() ? std::string()
                         : "The facts that it went by: " + join_texts(paths, ", ") + ".";
}

FactsGoneBy facts_gone_by(std::span<const LayoutField> fields, const LayoutReads& reads) {
    constexpr std::size_t MOST_PLACES = 4;
    FactsGoneBy facts{{}, reads.texts()};
    for (const LayoutNumber* number : reads.numbers()) {
        // Compares addresses only and reads no number through them, as one that was copied before
        // may be gone. What is not in this table is passed over.
        const auto field = std::ranges::find(fields, number, &LayoutField::place);
        // The numbers come with the last read first, so the limit keeps the four latest that the
        // facts can change.
        if (field != fields.end() && field->movable && facts.places.size() < MOST_PLACES) {
            facts.places.push_back(layout_path(field->path));
        }
    }
    return facts;
}

std::vector<std::string> open_places(std::span<const LayoutField> fields) {
    std::vector<std::string> open;
    for (const LayoutField& field : fields) {
        if (*field.place == NOT_SUPPLIED) {
            open.push_back(field.path);
        }
    }
    return open;
}

Record facts_of(std::span<const LayoutField> fields) {
    Record facts;
    for (const LayoutField& field : fields) {
        if (field.movable && *field.place != NOT_SUPPLIED) {
            // The conversion to int stores the bare number in the record, not the LayoutNumber.
            put(facts, field.path, int{*field.place});
        }
    }
    return facts;
}

} // namespace tavrel
