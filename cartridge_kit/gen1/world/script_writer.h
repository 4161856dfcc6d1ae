#pragma once

#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "cartridge_kit/gen1/world/first_country.h"
#include "cartridge_kit/machine_code/machine_assembler.h"

namespace tavrel {

/// Turns the scripts of our country, whose plain words writing_scripts.md explains, into machine
/// code as the first generation's maps have it.
///
/// Whoever asks for what this generation does not know hears no: the hour, the telephone. What it
/// cannot do is refused. first/scripts.txt has scripts of its own instead; a block "code" there
/// holds machine code as machine_assembler.h reads it.
class ScriptWriter {
public:
    ScriptWriter(Gen1Kit& kit, const FirstCountry& country, const FirstCountry::File& file);

    /// Puts everything that happens on the file's maps into one bank, that of "scripts.FILE":
    /// "maps.NAME.script" and "maps.NAME.texts", to which the map's header leads.
    void write();

private:
    using Words = std::span<const std::string_view>;
    using Lines = std::span<const SourceLine>;

    /// What a script comes to at its end.
    enum class End { TEXT, ROUTINE, STATE };

    struct Later { ///< what follows a battle, which is a state of its own
        std::string label;
        const FirstMap* map;
        std::vector<SourceLine> lines;
    };

    // Lines of machine code, each with the number of the line that it came from. "predefined" and
    // "far" call routines of other banks.
    void code(std::string_view lines);
    [[gnu::format(printf, 2, 3)]] void codef(const char* format, ...);
    void fail(const std::string& what);
    std::string new_label();
    std::string fill_places(std::string text) const;
    std::vector<SourceLine> text_stub(Lines words);
    std::string text_label(Lines words);
    void add_texts();

    void write_blocks(const std::string& source, Lines lines);
    void write_text(Lines words);
    void write_code(Lines lines);
    void write_script(Lines lines);
    void write_trainer(Words words, Lines lines);
    void write_body(std::span<const Statement> statements);
    std::size_t write_choice(std::span<const Statement> statements, std::size_t at, Words words);
    bool write_whole_text(Words words, const Statement& statement);
    void write_end();
    void fight(std::span<const Statement> rest);
    const FirstMap* map_of(const std::string& script) const;

    // map_script.cpp
    void write_map(const FirstMap& map);
    void write_arrows(std::span<const KitMap::Arrow> arrows);
    void write_scene(const FirstMap& map, int scene);
    void begin_scene(const FirstMap& map, int scene);
    void find_scene(const FirstMap& map, int scene);

    // script_words.cpp
    void write_sentence(Words words, Lines below);
    void write_phrase(std::string_view phrase, Words words);
    int number_of(const std::string& kind, std::string_view word);
    int leader_number(std::string_view trainer_class);
    std::optional<bool> ask(Words words, bool wanted, const std::string& other);
    void say(Lines below);
    void remember(std::string_view event, bool set);
    static int button_of(std::string_view direction);
    void move(std::string_view person, Lines steps);
    void turn(std::string_view person, std::string_view direction);
    void choose(std::string_view person);
    void toggle(int passer, bool hidden);

    Gen1Kit& kit_;
    const FirstCountry& country_;
    const FirstCountry::File& file_;
    std::string source_;                          ///< for complaints
    std::set<std::string, std::less<>> routines_; ///< scripts that others call
    std::set<std::string, std::less<>> labelled_; ///< places in the script that is being written
    std::vector<SourceLine> out_, texts_;         ///< texts lie behind the script that says them
    std::vector<Later> later_;
    std::map<const FirstMap*, std::vector<std::string>> states_; ///< after battles
    std::string scope_;      ///< the script that is being written
    std::string introduced_; ///< the creature whose picture was shown last
    const FirstMap* map_ = nullptr;
    End end_ = End::TEXT;
    bool reached_ = false;
    bool retold_ = false; ///< for this generation alone: every word must be one that it knows
    int line_ = 0, labels_ = 0;
};

/// The number by which scripts call a routine of another bank.
int predefined_number(std::string_view routine);

} // namespace tavrel
