#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cartridge_kit/kit_block.h"
#include "cartridge_kit/kit_plan.h"
#include "cartridge_kit/script/script_names.h"
#include "cartridge_kit/script/source_lines.h"
#include "game/core/result.h"
#include "game/import/layout/field_table.h"

namespace tavrel {

/// A finished cartridge. The message of a failed one names every fault, one a line.
struct ComposedCartridge : Result {
    std::string id;
    Bytes dump;
    Record facts; ///< as EditionFacts reads them
    ScriptNames names;

    /// Places of the layout that nobody filled in: a program that asks for them refuses the import.
    std::vector<std::string> open_places;

    /// Writes the dump and `editions/<id>.json` into a folder, which then serves as a user's folder
    /// or as the program's. A failed cartridge is not written. `before_facts` is done between both,
    /// for what belongs to a former cartridge: once the new facts are there, nobody knows that one.
    Result write(const std::filesystem::path& folder,
                 const std::function<Result()>& before_facts = {}) const;

    /// Where the dump lies after that.
    std::filesystem::path dump_path(const std::filesystem::path& folder) const;
};

/// A cartridge in the making: whoever writes a part of it puts blocks in,
/// and compose() finds a place for each, fills in what they say of each other, and writes down what
/// the program must know to read the dump.
///
///     KitBlock names;
///     for (const char* name : MOVES) {
///         names.add(kit.string(name));
///     }
///     kit.place("@move_names", std::move(names));
///
/// A name or label that begins with "@" is that of a place in the edition's layout, spelt as in its
/// facts: "@velldex.gfx". compose() supplies the fact. All others are for other blocks to point to;
/// put the topic before them ("trainers.filler"), as scripts put their file's name. Things that
/// must lie at fixed distances from each other, or in one bank with the table that leads to them,
/// go into one block, each under its own label.
class KitCartridge {
public:
    explicit KitCartridge(std::string_view id);
    KitCartridge(const KitCartridge&) = delete;
    KitCartridge& operator=(const KitCartridge&) = delete;

    const std::string& id() const { return id_; }
    int generation() const { return generation_; }

    /// What scripts call things. Topics that number things add their names; those with scripts come
    /// after them. Our own events have numbers that the game has no use for itself.
    ScriptNames names{1000};

    /// Puts a block in. Its name is a label for its first byte.
    void place(std::string name, KitBlock block, Place where = Place::anywhere());
    void place(std::string name, Bytes bytes, Place where = Place::anywhere()) {
        place(std::move(name), KitBlock(std::move(bytes)), std::move(where));
    }

    /// Whether our country is where this program was built: not if the folder has moved since.
    static Result find_country();

    /// The lines of a file of our country, which stands in plain text below cartridge_kit/country.
    /// statements_of() cuts them up. A file that cannot be read fails the cartridge.
    std::vector<SourceLine> country(const std::string& file);

    /// The files of a folder of our country, as country() takes them, by name.
    std::vector<std::string> country_files(const std::string& folder);

    /// A running text, as signs and people have it, and a plain one with its end code, as names are
    /// stored. A text that cannot be written fails the cartridge.
    Bytes text(std::string_view text);
    Bytes string(std::string_view text);

    /// A plain text of several lines, as the index and the pack have it: right below each other,
    /// where dialogues leave an empty row between.
    Bytes rows(std::string_view text);

    /// Says what the dump reads where the program would expect something else.
    void expect_text(std::string_view name, std::string_view text);

    /// Fails the cartridge with a sentence for whoever writes it.
    void complain(std::string problem);

    /// The same about a line of a file of our country.
    void complain(std::string_view file, int line, std::string_view what);

    /// Lays everything out. Call it once, at the end.
    ComposedCartridge compose();

protected:
    /// The layout that compose() fills in, in the end. Both outlive the kit's work.
    void use_layout(std::vector<LayoutField> fields, Record& texts);

    /// How pointers to pictures store a bank: real bank -> stored bank. Empty: as it is.
    void use_picture_banks(std::map<int, int> stored) { picture_banks_ = std::move(stored); }

private:
    struct Spot {
        std::size_t block = 0;
        int distance = 0;
    };

    void fill_in(Bytes& dump, std::size_t block, const KitBlock::Fixup& fixup);
    void supply_facts();

    std::string id_;
    int generation_;
    std::vector<KitBlock> blocks_;
    std::vector<PlannedBlock> plan_; ///< of each block
    std::map<std::string, Spot, std::less<>> labels_;
    std::vector<LayoutField> fields_;
    Record* texts_ = nullptr;
    std::map<int, int> picture_banks_;
    std::vector<std::string> problems_;
};

} // namespace tavrel
