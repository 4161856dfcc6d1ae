#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {

/// A file of our country whose lines speak of numbers and of what other files call by name.
/// Whatever is wrong fails the cartridge with the line's number.
class CountryFile {
public:
    CountryFile(Gen2Kit& kit, std::string file)
        : kit_(kit), file_(std::move(file)), lines_(kit.country(file_)) {}

    std::vector<Statement> statements() const { return statements_of(lines_); }

    /// What stands below a line that says just this.
    std::vector<Statement> section(std::string_view name) const;

    int number(const Statement& statement, std::string_view word) const;
    int named(const Statement& statement, const char* kind, std::string_view name) const;

    /// Complains if a section does not have as many lines as the cartridge needs.
    void expect(std::string_view section, std::size_t count, std::size_t wanted) const;

    void complain(const Statement& statement, const std::string& what) const;

private:
    Gen2Kit& kit_;
    std::string file_;
    std::vector<SourceLine> lines_;
};

} // namespace tavrel
