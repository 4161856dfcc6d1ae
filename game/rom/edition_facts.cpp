#include "game/rom/edition_facts.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/json.h"
#include "game/core/text.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

constexpr std::uintmax_t MAX_FILE_BYTES = 16 << 20;

bool is_digest(std::string_view text) {
    return text.size() == 40 &&
           text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

/// The user's own file wins over the one that came with the program.
fs::path file_of(const Folders& folders, std::string_view id) {
    const fs::path inner = fs::path("editions") / (std::string(id) + ".json");
    std::error_code error;
    for (const fs::path& folder : {folders.user, folders.program}) {
        if (!folder.empty() && fs::exists(folder / inner, error)) {
            return folder / inner;
        }
    }
    return {};
}

/// The place of an edition among the facts, or none.
std::optional<std::size_t> place_of(std::string_view id) {
    const Edition* row = RomRegistry::row_for(id);
    return row ? std::optional<std::size_t>(row - RomRegistry::editions().data()) : std::nullopt;
}

} // namespace

EditionFacts::EditionFacts(const Folders& folders) {
    for (std::size_t i = 0; i < facts_.size(); ++i) {
        const std::string_view id = RomRegistry::editions()[i].id;
        const fs::path path = file_of(folders, id);
        if (path.empty()) {
            continue;
        }
        const auto bytes = read_file(path, MAX_FILE_BYTES);
        const auto value = bytes ? parse_json(text_of_bytes(*bytes)) : std::nullopt;
        if (!value || !value->is_object()) {
            facts_[i].problem = text_of_path(path) + " cannot be read.";
        } else if (!add(id, value->get_object())) {
            facts_[i].problem = text_of_path(path) + " holds no SHA-1 digest.";
        }
    }
}

bool EditionFacts::add(std::string_view id, const Record& file) {
    const auto place = place_of(id);
    Facts facts;
    facts.sha1 = lower_case(text_of(file, "sha1"));
    if (!place || !is_digest(facts.sha1)) {
        return false;
    }
    facts.layout = std::make_shared<const Record>(record_of(file, "layout"));
    facts.texts = record_of(file, "texts");
    facts_[*place] = std::move(facts);
    return true;
}

const EditionFacts::Facts& EditionFacts::facts_of(std::string_view id) const {
    static const Facts NONE;
    const auto place = place_of(id);
    return place ? facts_[*place] : NONE;
}

const std::string& EditionFacts::sha1_for(std::string_view id) const {
    return facts_of(id).sha1;
}

const Edition* EditionFacts::lookup(std::string_view sha1) const {
    const std::string digest = lower_case(sha1);
    const auto facts = std::ranges::find(facts_, digest, &Facts::sha1);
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

std::string EditionFacts::text(std::string_view id, std::string_view name,
                               std::string_view fallback) const {
    return text_of(texts(id), name, fallback);
}

std::vector<std::string> EditionFacts::missing(int generation) const {
    std::vector<std::string> ids;
    for (const Edition& edition : RomRegistry::editions()) {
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
