/*
 * Finds sections, numbers and names in a country file and reports to the kit what does not fit.
 * Lookups still return something after a complaint, so a caller can go on and gather further
 * faults.
 */
#include "cartridge_kit/gen2/country_file.h"

#include "cartridge_kit/country_words.h"
#include "game/core/text.h"

namespace tavrel {

std::vector<Statement> CountryFile::section(std::string_view name) const {
    // The first line with this text wins. If there is none, the result is empty and nobody
    // complains; expect can do so.
    for (const Statement& statement : statements()) {
        if (statement.text == name) {
            return statements_of(statement.below);
        }
    }
    return {};
}

int CountryFile::number(const Statement& statement, std::string_view word) const {
    const int value = number_word(word);
    if (value < 0) {
        complain(statement, std::string(word) + " is no number");
    }
    // A word that is no number comes back negative.
    return value;
}

int CountryFile::named(const Statement& statement, const char* kind, std::string_view name) const {
    const std::optional<int> found = kit_.names.find(kind, name);
    if (!found) {
        complain(statement, "nobody knows " + std::string(name));
    }
    // An unknown name becomes 0.
    return found.value_or(0);
}

void CountryFile::expect(std::string_view section, std::size_t count, std::size_t wanted) const {
    if (count != wanted) {
        kit_.complain(format_text("%s has %zu lines below \"%s\", not %zu.", file_.c_str(), count,
                                  std::string(section).c_str(), wanted));
    }
}

void CountryFile::complain(const Statement& statement, const std::string& what) const {
    kit_.complain(file_, statement.line, what);
}

} // namespace tavrel
