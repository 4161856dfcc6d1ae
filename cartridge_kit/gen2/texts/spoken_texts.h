#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {

/// What the game itself says in our country: clerks, machines, battles. services.txt explains how
/// such texts are written.
struct SpokenText {
    std::string name;
    std::string text; ///< a display text
};

/// A word that stands for what the game puts there. Texts name the place in memory where the
/// handheld would find it, which differs between the editions.
struct FillIn {
    std::string_view word;
    int cells;                    ///< the most that it can fill on the screen
    const char* marker = nullptr; ///< none: the text encoder knows the word itself
    int first_two = 0, third = 0;

    static constexpr const char *WORDS = "<RAM_%04X>", *NUMBER = "<NUM_%04X>";
};

/// A file of them. The game finds a text by its place, so they are taken in the file's order:
///
///     SpokenTexts services(kit, "services.txt");
///     for (const SpokenText& text : services.take("mart", 2)) { ... }
///     services.close();
///
/// Whatever is wrong with a text or with their number fails the cartridge and names the line.
class SpokenTexts {
public:
    SpokenTexts(Gen2Kit& kit, std::string file);

    /// The same for another generation, whose game puts in other words.
    SpokenTexts(KitCartridge& kit, std::string file, std::span<const FillIn> fill_ins, bool third);

    /// The next texts of a section, always as many as asked for.
    std::vector<SpokenText> take(std::string_view section, std::size_t count);

    /// Complains of texts that nobody has taken, in the sections of which any were.
    void close();

private:
    struct Section {
        int line = 0;
        std::vector<SpokenText> texts;
        std::size_t taken = 0;
    };

    void read(Section& section, std::span<const SourceLine> lines);
    void complain(int line, const std::string& what);

    KitCartridge& kit_;
    std::string file_;
    std::span<const FillIn> fill_ins_;
    bool third_;
    std::map<std::string, Section, std::less<>> sections_;
};

/// The beginning by which a text is known, up to what the game fills in.
std::string opening_of(const std::string& text);

/// The first of the buffers that texts are filled from. They follow one another in work memory.
inline constexpr int FIRST_STRING_BUFFER = 0xD08C, STRING_BUFFER_SIZE = 19;

} // namespace tavrel
