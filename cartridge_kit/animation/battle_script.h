#pragma once

#include <map>
#include <set>
#include <string>

#include "cartridge_kit/gen2/country_file.h"

namespace tavrel {

/// Battle animations as the cartridge's own programs, made from readable lines.
/// country/battle/moves.txt explains the words.
class BattleScripts {
public:
    explicit BattleScripts(Gen2Kit& kit) : kit_(kit) {}

    /// Adds the animations of a file. They may call what stands in any of the files.
    void read(const std::string& file);

    /// The label of an animation, by the names that its line gives; empty for none.
    std::string label_of(std::string_view name) const;

    const KitBlock& programs() const { return programs_; }

private:
    void add(const CountryFile& file, const Statement& line, const std::string& scope);
    void add_operand(const CountryFile& file, const Statement& line, std::string_view kind,
                     std::string_view word, const std::string& scope);

    Gen2Kit& kit_;
    KitBlock programs_;
    std::map<std::string, std::string, std::less<>> labels_;
    std::set<std::string> places_; ///< of the program that is being read
};

} // namespace tavrel
