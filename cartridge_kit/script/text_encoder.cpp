/*
 * Encodes display texts and names into a cartridge's bytes, and measures how wide lines are.
 * first_piece() tells by tables whether the rest of a text begins with letters, a code, a command
 * or a value; Writer::write() emits that piece and goes on until nothing is left or something is
 * refused. Letters and codes belong inside a string, commands and values outside, so the Writer
 * remembers whether one is open. Names take a shorter way without that, and the third generation
 * goes to encode_wide_text().
 */
#include "cartridge_kit/script/text_encoder.h"

#include <algorithm>
#include <charconv>

#include "cartridge_kit/gen3/texts/wide_letters.h"
#include "game/core/text.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

constexpr int NONE = -1;

// END closes a string, and where none is open it ends the whole text. DONE and PROMPT end both at
// once.
constexpr std::uint8_t STRING = 0x00, RAM = 0x01, NUMBER = 0x09, BUFFER = 0x14, END = 0x50,
                       DONE = 0x57, PROMPT = 0x58;

/// Three digits, in a byte of their own.
constexpr std::uint8_t NUMBER_FORMAT = 0x13;

/// What one code or command says, by generation.
struct Word {
    std::string_view text;
    // NONE where a generation lacks the word, which write_code() then refuses.
    int gen2, gen1;
    int cells = 0; ///< on the screen; names with their greatest length
};

constexpr Word CHARACTERS[] = {
    {"\n", 0x4F, 0x4F},         {"\uE000", 0x51, 0x51},      {"\uE001", 0x55, 0x55},
    {"\uE002", 0x4C, 0x4C},     {"<PLAYER>", 0x52, 0x52, 7}, {"<RIVAL>", 0x53, 0x53, 7},
    {"<MOM>", 0x49, NONE, 7},   {"<TARSEL>", 0x38, NONE, 7}, {"<DRAVEL>", 0x39, NONE, 7},
    {"<ENEMY>", 0x3F, NONE, 7}, {"<TARGET>", 0x59, 0x59, 7}, {"<USER>", 0x5A, 0x5A, 7},
    {"<VELL>", 0x24, NONE, 2},  {"<MRLK>", 0x4A, 0x4A, 2},
};

/// Words with a code of their own, which each edition says in its own way.
constexpr Word WORDS[] = {
    {"VELLé", 0x54, 0x54, 5}, {"#", 0x54, 0x54, 5}, {"SKARROW", 0x5E, 0x5E, 7}};

// Numbers can differ by generation: 0x12 is "<SFX_FANFARE>" in the second and "<SFX_CAUGHT>" in
// the first.
constexpr Word COMMANDS[] = {
    {"<PAUSE>", 0x0A, 0x0A},      {"\uE007", 0x0A, 0x0A},     {"<DAY>", 0x15, NONE},
    {"<SFX_LEVEL>", 0x0B, 0x0B},  {"<SFX_ITEM>", 0x0F, 0x0F}, {"<SFX_FANFARE>", 0x12, 0x11},
    {"<SFX_CAUGHT>", 0x10, 0x12},
};

/// Sounds as decoded texts carry them: the mark, then the number above U+E100.
constexpr Word SOUNDS[] = {
    {"\uE004\uE100", 0x0B, NONE}, {"\uE004\uE101", 0x0F, NONE}, {"\uE004\uE102", 0x10, NONE},
    {"\uE004\uE109", 0x0E, NONE}, {"\uE004\uE10A", 0x11, NONE}, {"\uE004\uE12C", 0x13, NONE},
    {"\uE004\uE12D", 0x12, NONE}, {"\uE004\uE186", NONE, 0x0B}, {"\uE004\uE189", NONE, 0x10},
    {"\uE004\uE191", NONE, 0x0E}, {"\uE004\uE194", NONE, 0x11}, {"\uE004\uE198", NONE, 0x13},
    {"\uE004\uE19A", NONE, 0x12}, {"\uE005\uE112", NONE, 0x15}, {"\uE005\uE11E", NONE, 0x14},
    {"\uE005\uE157", NONE, 0x16},
};

/// Markers with a number in them.
struct NumberedMarker {
    std::string_view prefix;
    int base;
    std::uint8_t command;
};
constexpr NumberedMarker VALUES[] = {
    {"<RAM_", 16, RAM}, {"<NUM_", 16, NUMBER}, {"<BUFFER_", 10, BUFFER}};

/// The word that a text begins with, or null.
const Word* word_at(std::string_view text) {
    const auto found =
        std::ranges::find_if(WORDS, [&](const Word& word) { return text.starts_with(word.text); });
    return found == std::end(WORDS) ? nullptr : &*found;
}

/// The letters before the next of them.
std::string_view before_words(std::string_view text) {
    for (const Word& word : WORDS) {
        // Each pass cuts at its own word, so the nearest of them decides; an absent word gives
        // npos and cuts nothing.
        text = text.substr(0, text.find(word.text));
    }
    return text;
}

/// The front of a text, as far as it is written in one go.
struct Piece {
    enum Kind { LETTERS, CHARACTER, COMMAND, VALUE, WAIT } kind;
    // For a value this lacks the closing ">", which the callers take off.
    std::string_view text;
    // Set for CHARACTER and COMMAND, as value is for VALUE; text_width() tells the kinds apart by
    // these being null.
    const Word* word = nullptr;
    const NumberedMarker* value = nullptr;
};

Piece first_piece(std::string_view text) {
    const auto find = [&](std::span<const Word> words) {
        const auto found = std::ranges::find_if(
            words, [&](const Word& word) { return text.starts_with(word.text); });
        return found == words.end() ? nullptr : &*found;
    };
    // Only at the very end of a text; anywhere else "<PROMPT>" is taken for letters.
    if (text == "<PROMPT>") {
        return {Piece::WAIT, text};
    }
    const Word* word = word_at(text);
    if (word || (word = find(CHARACTERS))) {
        return {Piece::CHARACTER, word->text, word};
    }
    const Word* command = find(COMMANDS);
    if (command || (command = find(SOUNDS))) {
        return {Piece::COMMAND, command->text, command};
    }
    for (const NumberedMarker& value : VALUES) {
        if (text.starts_with(value.prefix)) {
            return {Piece::VALUE, text.substr(0, text.find('>')), nullptr, &value};
        }
    }
    // Up to whatever could be something else, so that ligatures stay together.
    return {Piece::LETTERS, before_words(text.substr(0, text.find_first_of("<\n\xEE", 1)))};
}

// Serves one text only, since both write functions move the result out.
class Writer {
public:
    explicit Writer(int generation) : gen1_(generation == 1) {}

    EncodedText write(std::string_view text) {
        while (!text.empty() && out_.ok) {
            const Piece piece = first_piece(text);
            text.remove_prefix(piece.text.size());
            switch (piece.kind) {
                case Piece::LETTERS:
                    open_string();
                    write_letters(piece.text);
                    break;
                case Piece::CHARACTER:
                    open_string();
                    write_code(*piece.word);
                    break;
                case Piece::COMMAND:
                    close_string();
                    write_code(*piece.word);
                    break;
                case Piece::VALUE:
                    close_string();
                    text.remove_prefix(text.empty() ? 0 : 1); // the closing ">"
                    write_value(*piece.value, piece.text);
                    break;
                case Piece::WAIT:
                    // PROMPT is a code within a string, so one is opened even right after a
                    // command. It ends the text, hence neither DONE nor END follows.
                    open_string();
                    add(PROMPT);
                    return std::move(out_);
            }
        }
        // "A<PAUSE>" becomes STRING, the letter, END, 0x0A, END, while "A" alone ends in DONE.
        add(in_string_ ? DONE : END);
        return std::move(out_);
    }

    // Writes no STRING byte and looks up no markers such as "<PLAYER>": only WORDS get codes of
    // their own. A refusal does not stop the loop, so the message names the last piece refused.
    EncodedText write_plain(std::string_view text) {
        while (!text.empty()) {
            const Word* word = word_at(text);
            const std::string_view piece = word ? word->text : before_words(text);
            word ? write_code(*word) : write_letters(piece);
            text.remove_prefix(piece.size());
        }
        add(END);
        return std::move(out_);
    }

private:
    void add(unsigned byte) { out_.bytes.push_back(static_cast<std::uint8_t>(byte)); }

    void open_string() {
        if (!in_string_) {
            add(STRING);
        }
        in_string_ = true;
    }

    void close_string() {
        if (in_string_) {
            add(END);
        }
        in_string_ = false;
    }

    void refuse(std::string_view what) {
        out_.ok = false;
        out_.message = "a text of this cartridge cannot hold \"" + std::string(what) + "\"";
    }

    void write_letters(std::string_view letters) {
        const Bytes codes = gen1_ ? Gen1Text::encode(letters) : Gen2Text::encode(letters);
        // UNKNOWN stands for letters the font lacks, but also for a question mark. So "WHY?" may
        // hold one, and a surplus means that a letter was lost.
        if (std::ranges::count(codes, Gen2Text::UNKNOWN) != std::ranges::count(letters, '?')) {
            refuse(letters);
        }
        out_.bytes.insert(out_.bytes.end(), codes.begin(), codes.end());
    }

    void write_code(const Word& word) {
        const int code = gen1_ ? word.gen1 : word.gen2;
        if (code == NONE) {
            refuse(word.text);
        }
        add(static_cast<unsigned>(code));
    }

    void write_value(const NumberedMarker& value, std::string_view marker) {
        const std::string_view digits = marker.substr(value.prefix.size());
        const bool buffer = value.command == BUFFER;
        unsigned number = 0;
        const auto [end, error] =
            std::from_chars(digits.data(), digits.data() + digits.size(), number, value.base);
        // from_chars() stops at the first character that is no digit, so its end must be checked
        // too: "<RAM_D0G3>" would otherwise pass as 0xD0. A buffer's number has one byte, and the
        // first generation has no buffers.
        if (error != std::errc{} || end != digits.data() + digits.size() ||
            number > (buffer ? 0xFFu : 0xFFFFu) || (buffer && gen1_)) {
            refuse(marker);
        }
        add(value.command);
        // Low byte first: "<RAM_D073>" gives 0x01, 0x73, 0xD0, and "<NUM_D073>" gives 0x09, 0x73,
        // 0xD0, 0x13.
        add(number);
        if (!buffer) {
            add(number >> 8);
        }
        if (value.command == NUMBER) {
            add(NUMBER_FORMAT);
        }
    }

    const bool gen1_;
    bool in_string_ = false;
    EncodedText out_;
};

} // namespace

EncodedText encode_text(std::string_view text, int generation) {
    // Any generation but 1 and 3 is written as the second.
    return generation == 3 ? encode_wide_text(text) : Writer(generation).write(text);
}

EncodedText encode_string(std::string_view text, int generation) {
    return generation == 3 ? encode_wide_text(text) : Writer(generation).write_plain(text);
}

int text_width(std::string_view line) {
    int width = 0;
    while (!line.empty()) {
        const Piece piece = first_piece(line);
        // Letters are measured by the second generation's rules whatever the cartridge. Line
        // breaks, commands and a final "<PROMPT>" fill no cells, so "<PLAYER>" with a line break
        // after it counts 7.
        width += piece.kind == Piece::LETTERS ? Gen2Text::encoded_length(piece.text)
                 : piece.word                 ? piece.word->cells
                 : piece.value                ? 1
                                              : 0;
        line.remove_prefix(piece.text.size());
        if (piece.kind == Piece::VALUE && !line.empty()) {
            line.remove_prefix(1);
        }
    }
    return width;
}

} // namespace tavrel
