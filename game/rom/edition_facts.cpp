/*
 * Keeps what edition files say in a vector that runs parallel to the registry's table, and answers
 * by id or by digest. A reading goes from read() through read_file_of(), which picks and parses a
 * file, to add(), which builds a whole new entry before it replaces the old one. Queries by id
 * turn it into an index with place_of(), so the vector must keep the registry's length and order.
 * Getters hand out references into the entries, whose contents change with the next read() or
 * add().
 */
#include "game/rom/edition_facts.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/json.h"
#include "game/core/json_fault.h"
#include "game/core/text.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

constexpr std::uintmax_t MAX_FILE_BYTES = 16 << 20;

/// "about" explains the numbers in a printed form; "numbers" is the cartridge kit's.
constexpr std::string_view KNOWN_SECTIONS[] = {"sha1",  "layout", "texts",
                                               "words", "about",  "numbers"};

// Upper-case digits fail here, so add() lowers the text first. The length test also keeps out an
// empty text, in which no wrong character would be found.
bool is_digest(std::string_view text) {
    return text.size() == 40 &&
           text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

/// The user's own file wins over the one that came with the program. Where endings are hidden, an
/// editor soon adds a second one.
fs::path file_of(const Folders& folders, std::string_view id) {
    const std::string name = std::string(id) + ".json";
    for (const fs::path& folder : {folders.user, folders.program}) {
        if (folder.empty()) {
            continue;
        }
        std::error_code error;
        // With an error code, exists() reports failure as false instead of throwing, so a folder
        // that cannot be examined counts as one without the file.
        if (const fs::path path = folder / "editions" / name; fs::exists(path, error)) {
            return path;
        }
        // Reached only if the exact name is absent. Names on disk are lowered but the wanted one
        // is not, so this relies on ids being lower case, as the registry's are: "Tarsel.JSON"
        // then matches "tarsel.json".
        const std::vector<fs::path> others = entries_of(folder / "editions");
        // The outer loop runs over the names, so "Tarsel.JSON" wins over "tarsel.json.txt"
        // whichever is listed first.
        for (const std::string& meant : {name, name + ".txt"}) {
            const auto found = std::ranges::find_if(others, [&](const fs::path& path) {
                return lower_case(text_of_path(path.filename())) == meant;
            });
            if (found != others.end()) {
                return *found;
            }
        }
    }
    return {};
}

/// The place of an edition among the facts, or none.
std::optional<std::size_t> place_of(std::string_view id) {
    // row_for() points into the same array that editions() spans, so the difference of the
    // pointers is the index: "belvan" stands fourth and gives 3.
    const Edition* row = RomRegistry::row_for(id);
    return row ? std::optional<std::size_t>(row - RomRegistry::editions().data()) : std::nullopt;
}

} // namespace

EditionFacts::EditionFacts(const Folders& folders) {
    read(folders);
}

void EditionFacts::read(const Folders& folders) {
    for (std::size_t i = 0; i < facts_.size(); ++i) {
        read_file_of(RomRegistry::editions()[i].id, facts_[i], folders);
    }
}

void EditionFacts::forget(Facts& facts) {
    // The imported digest is moved out before the entry is overwritten. All else returns to its
    // default, including the mark for facts added by hand.
    Facts blank;
    blank.imported = std::move(facts.imported);
    facts = std::move(blank);
}

void EditionFacts::read_file_of(std::string_view id, Facts& facts, const Folders& folders) {
    const fs::path path = file_of(folders, id);
    if (path.empty()) {
        // Without a file, facts added by hand stay, while those read from a file that has since
        // gone are dropped.
        if (!facts.added) {
            forget(facts);
        }
        return;
    }
    const auto bytes = read_file(path, MAX_FILE_BYTES);
    // The text is only a view, so the bytes must outlive it: the fault message below still reads
    // it.
    const std::string_view text = bytes ? text_of_bytes(*bytes) : std::string_view();
    const auto value = parse_json(text);
    if (value && value->is_object() && add(id, value->get_object())) {
        // add() marks every entry as added by hand; this one came from a file, so the mark is
        // taken back. The reference still holds, because add() assigns to the same element and
        // never resizes the vector.
        facts.added = false;
        return;
    }
    // A file that is there but unusable also displaces facts added by hand. The message is set
    // afterwards, since forget() would wipe it.
    forget(facts);
    facts.problem = text_of_path(path);
    // The id comes from the registry, so an object that add() refused can only lack a proper
    // digest. The next branch takes unreadable files and JSON that is no object, the last one
    // broken JSON.
    if (value && value->is_object()) {
        facts.problem += " holds no SHA-1 digest. Its \"sha1\" must be 40 hexadecimal digits.";
    } else if (!bytes || value) {
        facts.problem += " cannot be read.";
    } else {
        facts.problem += " cannot be read: " + place_of_json_fault(text) + " is no sound JSON.";
    }
}

bool EditionFacts::add(std::string_view id, const Record& file) {
    const auto place = place_of(id);
    Facts facts;
    facts.sha1 = lower_case(text_of(file, "sha1"));
    // Both tests come before anything is stored, so a refused record leaves the former entry
    // untouched.
    if (!place || !is_digest(facts.sha1)) {
        return false;
    }
    // The layout is shared and constant: whoever copied the pointer keeps the old layout when a
    // later reading replaces the entry.
    facts.layout = std::make_shared<const Record>(record_of(file, "layout"));
    facts.texts = record_of(file, "texts");
    facts.words = record_of(file, "words");
    for (const auto& [key, value] : file) {
        if (std::ranges::find(KNOWN_SECTIONS, std::string_view(key)) == std::end(KNOWN_SECTIONS)) {
            facts.others[key] = value;
        }
    }
    // The new entry starts blank, so the imported digest is carried over; otherwise each reading
    // would lose it.
    facts.imported = facts_[*place].imported;
    facts.added = true;
    facts_[*place] = std::move(facts);
    return true;
}

void EditionFacts::keep_imported(std::string_view id, std::string sha1) {
    if (const auto place = place_of(id)) {
        facts_[*place].imported = std::move(sha1);
    }
}

const EditionFacts::Facts& EditionFacts::facts_of(std::string_view id) const {
    // Static, so that the references which the getters return for an unknown id stay valid.
    static const Facts NONE;
    const auto place = place_of(id);
    return place ? facts_[*place] : NONE;
}

const std::string& EditionFacts::sha1_for(std::string_view id) const {
    return facts_of(id).sha1;
}

const std::string& EditionFacts::played_sha1(std::string_view id) const {
    const Facts& facts = facts_of(id);
    return facts.imported.empty() ? facts.sha1 : facts.imported;
}

const Edition* EditionFacts::lookup(std::string_view sha1) const {
    const std::string digest = lower_case(sha1);
    const auto facts = std::ranges::find(facts_, digest, &Facts::sha1);
    // Entries without facts have an empty digest, so an empty query would match the first of them
    // if it were not ruled out here.
    return digest.empty() || facts == facts_.end()
               ? nullptr
               : &RomRegistry::editions()[static_cast<std::size_t>(facts - facts_.begin())];
}

const SharedRecord& EditionFacts::layout(std::string_view id) const {
    static const SharedRecord EMPTY = std::make_shared<const Record>();
    const Facts& facts = facts_of(id);
    return facts.layout ? facts.layout : EMPTY;
}

const Record& EditionFacts::texts(std::string_view id) const {
    return facts_of(id).texts;
}

const Record& EditionFacts::words(std::string_view id) const {
    return facts_of(id).words;
}

const Record& EditionFacts::others(std::string_view id) const {
    return facts_of(id).others;
}

std::vector<std::string> EditionFacts::missing(int generation) const {
    std::vector<std::string> ids;
    for (const Edition& edition : RomRegistry::editions()) {
        // has() asks for the accepted digest, so an edition that was imported but has no facts now
        // is still listed.
        if ((generation == 0 || edition.generation == generation) && !has(edition.id)) {
            ids.emplace_back(edition.id);
        }
    }
    return ids;
}

const std::string& EditionFacts::problem(std::string_view id) const {
    return facts_of(id).problem;
}

} // namespace tavrel
