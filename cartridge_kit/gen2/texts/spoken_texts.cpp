/*
 * Reads a file of texts into named sections and gives them out in the order of the file. Reading
 * happens in the constructor: it measures lines that hold fill-in words, turns those words into
 * markers with memory addresses, and joins the rows into display texts. Taking then moves a
 * counter in the section, and closing compares that counter with the number of texts, so it
 * belongs after the last take.
 */
#include "cartridge_kit/gen2/texts/spoken_texts.h"

#include "cartridge_kit/script/text_encoder.h"
#include "cartridge_kit/script/text_lines.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr int SECOND_STRING_BUFFER = FIRST_STRING_BUFFER + STRING_BUFFER_SIZE;

constexpr const char *WORDS = FillIn::WORDS, *NUMBER = FillIn::NUMBER;

// The columns are the word, its greatest width, the marker's format and the address in the first
// two editions and in the third. <HOLDER> thus becomes <RAM_DD35> or <RAM_DFEA>. The last three
// have no marker: they count for the width but stay in the text as they are.
constexpr FillIn FILL_INS[] = {
    {"<NAME>", 12, WORDS, FIRST_STRING_BUFFER, FIRST_STRING_BUFFER},
    {"<OTHER>", 12, WORDS, SECOND_STRING_BUFFER, SECOND_STRING_BUFFER},
    {"<COINS>", 4, WORDS, SECOND_STRING_BUFFER, SECOND_STRING_BUFFER},
    {"<NUMBER>", 3, NUMBER, 0xD10C, 0xD10C},
    {"<PRICE>", 6, NUMBER, 0xFFC3, 0xFFC3}, // above the work memory: that tells sums from counts
    {"<HOLDER>", 10, WORDS, 0xDD35, 0xDFEA},
    {"<FRIEND>", 10, WORDS, 0, 0xD003},
    {"<PLACE>", 16, WORDS, 0, 0xD00E},
    {"<TIME>", 7, WORDS, 0, 0xD01F},
    {"<OWNER>", 10, WORDS, 0, 0xD02A},
    {"<LEVEL>", 3, WORDS, 0, 0xD036},
    {"<YOURS>", 10, WORDS, 0xCEEF, 0xD004},
    {"<LEAVING>", 10, WORDS, 0xC5D1, 0xC6D1},
    {"<SENDER>", 10, WORDS, 0xC5E7, 0xC6E7},
    {"<COMING>", 10, WORDS, 0xC602, 0xC703},
    {"<PARTNER>", 10, WORDS, 0xC618, 0xC719},
    {"<WINNER>", 18, WORDS, 0xCF01, 0xD016},
    {"<GIVER>", 10, WORDS, 0xC803, 0xC903},
    {"<TAKER>", 10, WORDS, 0xC853, 0xC953},
    {"<WANTED>", 10, WORDS, 0xCF48, 0xD050},
    // In battle, whose names the text encoder knows: "Enemy " and a nickname, a trainer in full.
    {"<USER>", 16},
    {"<TARGET>", 16},
    {"<ENEMY>", 18},
};

constexpr int BOX_WIDTH = 18;

/// How wide a line can become by what the game puts in; 0 if that is nothing.
int filled_width(std::string line, std::span<const FillIn> fill_ins) {
    // The line is a copy, so words can be cut out of it while their widths are summed. "<NAME> got
    // <NUMBER>!" comes to 12 + 3 for the words and 6 for the rest, 21 in all, which is too wide.
    int width = 0;
    for (const FillIn& fill_in : fill_ins) {
        for (std::size_t at; (at = line.find(fill_in.word)) != line.npos;) {
            line.erase(at, fill_in.word.size());
            width += fill_in.cells;
        }
    }
    return width == 0 ? 0 : width + text_width(line);
}

std::string with_markers(const std::string& line, std::span<const FillIn> fill_ins, bool third) {
    std::vector<std::string> places;
    std::vector<Marker> markers;
    // One slot for each fill-in is enough, as the loop adds at most one string for each. If the
    // vector grew, its strings would move and the earlier markers would dangle.
    places.reserve(fill_ins.size()); // the markers point into it
    for (const FillIn& fill_in : fill_ins) {
        if (fill_in.marker) {
            places.push_back(
                format_text(fill_in.marker, third ? fill_in.third : fill_in.first_two));
            markers.push_back({fill_in.word, places.back()});
        }
    }
    return fill_markers(line, markers);
}

} // namespace

SpokenTexts::SpokenTexts(Gen2Kit& kit, std::string file)
    : SpokenTexts(kit, std::move(file), FILL_INS, kit.third()) {}

// The span is kept, not copied, so the array behind it must outlive this object, as must the kit.
SpokenTexts::SpokenTexts(KitCartridge& kit, std::string file, std::span<const FillIn> fill_ins,
                         bool third)
    : kit_(kit), file_(std::move(file)), fill_ins_(fill_ins), third_(third) {
    const std::vector<SourceLine> lines = kit.country(file_);
    for (const Statement& statement : statements_of(lines)) {
        // A heading that occurs twice continues the same section, and complaints then name the
        // later line.
        Section& section = sections_[std::string(statement.text)];
        section.line = statement.line;
        read(section, statement.below);
    }
}

void SpokenTexts::read(Section& section, std::span<const SourceLine> lines) {
    const std::string_view other_editions = third_ ? "first" : "third";
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        // The second word is either an edition or a placement, so a text cannot have both.
        if (words.size() > 1 && words[1] == other_editions) {
            continue;
        }
        std::vector<SourceLine> rows(statement.below.begin(), statement.below.end());
        for (SourceLine& row : rows) {
            // Measured before the words are replaced: a marker such as <RAM_D08C> says nothing
            // about the width on the screen.
            if (const int width = filled_width(row.text, fill_ins_); width > BOX_WIDTH) {
                complain(row.number, format_text("with its names this can be %d letters wide, and "
                                                 "%d fit into the box",
                                                 width, BOX_WIDTH));
            }
            row.text = with_markers(row.text, fill_ins_, third_);
        }
        DisplayLines display = display_lines(rows);
        if (!display.ok) {
            complain(display.line, display.message);
        } else if (rows.empty()) {
            complain(statement.line, "a text without words");
        }
        const std::string_view place = words.size() > 1 ? words[1] : "";
        const std::string_view before = place == "page" ? NEW_PAGE : place == "row" ? "\n" : "";
        // A text that was complained of is stored all the same, so those after it keep their
        // places in the count.
        section.texts.push_back({std::string(words[0]), std::string(before) + display.text});
    }
}

std::vector<SpokenText> SpokenTexts::take(std::string_view name, std::size_t count) {
    Section& section = sections_[std::string(name)];
    const std::size_t first = section.taken;
    section.taken += count;
    // Example: of 8 texts 6 are taken and 5 more are asked for. The counter goes to 11, the
    // complaint is made and three empty texts are appended, so the range below is valid. An
    // unknown section starts out empty and takes the same path.
    if (section.texts.size() < section.taken) {
        complain(section.line,
                 format_text("the section \"%s\" has too few texts", std::string(name).c_str()));
        section.texts.resize(section.taken);
    }
    return {section.texts.begin() + static_cast<std::ptrdiff_t>(first),
            section.texts.begin() + static_cast<std::ptrdiff_t>(section.taken)};
}

void SpokenTexts::close() {
    for (const auto& [name, section] : sections_) {
        // A section that ran short was filled up to its counter, so it is not reported a second
        // time.
        if (section.taken > 0 && section.taken < section.texts.size()) {
            complain(section.line, format_text("the section \"%s\" has %zu texts, not %zu",
                                               name.c_str(), section.texts.size(), section.taken));
        }
    }
}

void SpokenTexts::complain(int line, const std::string& what) {
    kit_.complain(file_, line, what);
}

std::string opening_of(const std::string& text) {
    // The search starts at the second character, so a text that begins with a line break does not
    // come out empty. "Thanks, <RAM_D08C>!" gives "Thanks, ". \xEE is the first UTF-8 byte of
    // U+E000 to U+EFFF.
    return text.substr(0, text.find_first_of("\n<\xEE", 1));
}

} // namespace tavrel
