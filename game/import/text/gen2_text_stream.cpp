/*
 * Interprets the text commands of both generations and turns them into display text with marks for
 * breaks, pauses and sounds. A Runner walks the commands, hands strings to print_string and calls
 * itself for far texts, with one output and one step count for the whole nest. Names and memory
 * values missing from the context stay in the text as markers, which fill_context can replace
 * later. split_sounds finally parts the marks from the text and notes where each belonged.
 */
#include "game/import/text/gen2_text_stream.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "game/core/text.h"
#include "game/core/wrapped.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2TextStream {

namespace {

// The outermost text has depth 0, so far texts may nest four deep; a far command in the fourth
// fails.
constexpr int MAX_FAR_DEPTH = 4;

/// Far texts can name each other, so a few bytes could ask for gigabytes. No text of a cartridge
/// comes near these.
constexpr int MAX_STEPS = 1 << 16;
constexpr std::size_t MAX_TEXT_LENGTH = 1 << 16;

constexpr int STRING_DONE = 0x57, STRING_PROMPT = 0x58;

constexpr std::string_view WEEKDAYS[] = {"SUN", "MON", "TUES", "WEDNES", "THURS", "FRI", "SATUR"};

struct Sound {
    int command;
    int gen2; // get and fanfare sounds, in the numbering of each generation's sound tables
    int gen1;
};
// Command 0x0E, for instance, is sound 9 in the second generation and 145 in the first.
constexpr Sound TEXT_SOUNDS[] = {
    {0x0B, 0, 134},  {0x0E, 9, 145},  {0x0F, 1, 134},  {0x10, 2, 137},
    {0x11, 10, 148}, {0x12, 45, 154}, {0x13, 44, 152},
};

struct Cry {
    int command;
    int species;
};
constexpr Cry GEN1_TEXT_CRIES[] = {{0x14, 30}, {0x15, 18}, {0x16, 87}};
// With context.ostrin set, command 0x14 cries as species 25 instead of 30.
constexpr Cry GEN1_OSTRIN_CRY = {0x14, 25};

using NameField = std::optional<std::string> TextContext::*;

// With a field, the marker stands in until the context has a value. Without one, the marker is
// itself the text to print.
struct Name {
    std::string_view marker;
    NameField field;
};
constexpr Name PLAYER = {"<PLAYER>", &TextContext::player},
               RIVAL = {"<RIVAL>", &TextContext::rival}, MOM = {"<MOM>", &TextContext::mom},
               TARSEL = {"<TARSEL>", &TextContext::tarsel},
               DRAVEL = {"<DRAVEL>", &TextContext::dravel},
               ENEMY = {"<ENEMY>", &TextContext::enemy},
               TARGET = {"<TARGET>", &TextContext::target}, USER = {"<USER>", &TextContext::user};
// Names here must have a field, because fill_context reads through it without a test.
constexpr Name NAMES[] = {PLAYER, RIVAL, MOM, TARSEL, DRAVEL, ENEMY, TARGET, USER};

/// What a code prints inside running text, where that differs from its place in the character set.
struct StringCode {
    int code;
    Name prints;
};
// The character set reads 0x4B, 0x4C and 0x51 as mere line breaks; here they become different
// marks, so that whoever shows the text knows how to move on. STRING_DONE and STRING_PROMPT need
// no row, since print_string ends on them before it looks anything up.
constexpr StringCode GEN2_STRING_CODES[] = {
    {0x14, PLAYER},
    {0x22, {"\n", nullptr}},
    {0x38, TARSEL},
    {0x39, DRAVEL},
    {0x3F, ENEMY},
    {0x49, MOM},
    {0x4B, {SCROLL_BREAK, nullptr}},
    {0x4C, {SCROLL_NOWAIT_BREAK, nullptr}},
    {0x4E, {"\n", nullptr}},
    {0x4F, {"\n", nullptr}},
    {0x51, {PAGE_BREAK, nullptr}},
    {0x52, PLAYER},
    {0x53, RIVAL},
    {0x55, {SCROLL_BREAK, nullptr}},
    {0x59, TARGET},
    {0x5A, USER},
    {0x5F, {".", nullptr}},
};
// Code 0x49 is a line break in running text, although decode_dex_pages starts a new page at it.
constexpr StringCode GEN1_STRING_CODES[] = {
    {0x49, {"\n", nullptr}},
    {0x4B, {SCROLL_BREAK, nullptr}},
    {0x4C, {SCROLL_NOWAIT_BREAK, nullptr}},
    {0x4E, {"\n", nullptr}},
    {0x4F, {"\n", nullptr}},
    {0x51, {PAGE_BREAK, nullptr}},
    {0x52, PLAYER},
    {0x53, RIVAL},
    {0x55, {SCROLL_BREAK, nullptr}},
    {0x59, TARGET},
    {0x5A, USER},
    {0x5F, {".", nullptr}},
};

using StringTable = std::array<Name, 256>;

// Keeps views, not copies. They point into character sets that live as long as the program. The
// edition's own codes are filled with the usual words, which is why print_string asks the
// context's words first.
StringTable make_string_table(std::string_view (*character)(int),
                              std::span<const StringCode> special) {
    StringTable table;
    for (int code = 0; code < 256; ++code) {
        table[static_cast<std::size_t>(code)] = {character(code), nullptr};
    }
    for (const StringCode& row : special) {
        table[static_cast<std::size_t>(row.code)] = row.prints;
    }
    return table;
}

// The lambdas are needed because character() has further parameters with defaults, which a plain
// function pointer would not supply.
const StringTable& string_table(bool gen1) {
    static const StringTable GEN1 =
        make_string_table([](int code) { return Gen1Text::character(code); }, GEN1_STRING_CODES);
    static const StringTable GEN2 =
        make_string_table([](int code) { return Gen2Text::character(code); }, GEN2_STRING_CODES);
    return gen1 ? GEN1 : GEN2;
}

// Four hexadecimal digits at least: address 0xD073 after "<RAM_" gives "<RAM_D073>", the form that
// value_in_memory reads back.
std::string number_marker(std::string_view prefix, int address) {
    return std::string(prefix) + format_text("%04X>", static_cast<unsigned>(address));
}

std::string value_or(const std::unordered_map<int, std::string>& values, int key,
                     std::string marker) {
    const auto found = values.find(key);
    return found != values.end() ? found->second : std::move(marker);
}

// Carries one decoding from start to end. It keeps references to the context and the output, so
// both must outlive it. gen1_ has to be declared before strings_, since members are set up in that
// order and the second is chosen by the first.
class Runner {
public:
    Runner(const TextContext& context, DecodedText& out)
        : context_(context), gen1_(is_gen1(context)), strings_(string_table(gen1_)), out_(out) {}

    /// Runs one text to its end; false after a failure.
    bool run(ByteView data, std::int64_t offset, int depth) {
        if (data.empty()) {
            return fail("missing_text");
        }
        // The prompt flag belongs to this one text and remembers that a wait for a button came
        // somewhere in it.
        Place at{data, offset, depth, false};
        while (at.holds(1)) {
            if (exhausted()) {
                return fail("text_too_long");
            }
            const int command = at.take();
            switch (command) {
                case TX_END:
                    return end(at, at.prompt);
                case TX_START:
                    // A string closed by TX_END lets the commands go on; closed in another way it
                    // ends the whole text, and its result is passed on.
                    if (const std::optional<bool> ended = print_string(at)) {
                        return *ended;
                    }
                    break;
                case TX_START_ASM:
                    // Machine code follows, which cannot be read as commands. The flag also tells
                    // an outer text that called this one to go no further.
                    out_.stop = true;
                    return end(at, at.prompt);
                case TX_RAM:
                    if (!at.holds(2)) {
                        return fail("truncated_text_ram");
                    }
                    print_memory(context_.ram, RAM_MARKER, at.take_word());
                    break;
                case TX_BCD:
                case TX_DECIMAL:
                    if (!at.holds(3)) {
                        return fail("truncated_text_command");
                    }
                    print_memory(context_.decimals, NUMBER_MARKER, at.take_word());
                    // The third operand byte says how to print the number. It is skipped, since
                    // the context holds the value as finished text.
                    at.take();
                    break;
                case TX_MOVE:
                case TX_BOX: {
                    const int operands = command == TX_MOVE ? 2 : 4;
                    if (!at.holds(operands)) {
                        return fail("truncated_text_command");
                    }
                    // Moving the cursor or drawing a box leaves no trace in the text, but the
                    // operands must be stepped over or they would be taken for commands.
                    at.offset += operands;
                    break;
                }
                case TX_LOW:
                    out_.text += '\n';
                    break;
                case TX_PROMPT_BUTTON:
                case TX_WAIT_BUTTON:
                    out_.text += PAGE_BREAK;
                    at.prompt = true;
                    break;
                case TX_SCROLL:
                    out_.text += SCROLL_NOWAIT_BREAK;
                    break;
                case TX_PAUSE:
                    out_.text += PAUSE_MARK;
                    break;
                case TX_DOTS:
                    if (!at.holds(1)) {
                        return fail("truncated_text_dots");
                    }
                    // The operand is the number of dots, from none to 255.
                    for (int dots = at.take(); dots > 0; --dots) {
                        out_.text += "…";
                    }
                    break;
                default:
                    // These commands depend on the generation, so fixed case labels will not do.
                    // Codes 0x14 to 0x16 are cries in the first one; in the second, play_sound
                    // leaves them to the tests below.
                    if (play_sound(command)) {
                        break;
                    }
                    if (command == (gen1_ ? GEN1_TX_FAR : TX_FAR)) {
                        if (!at.holds(3)) {
                            return fail("truncated_text_far");
                        }
                        if (!run_far(at)) {
                            return false;
                        }
                        // The far text ended in machine code, so what follows the far command here
                        // is not run either.
                        if (out_.stop) {
                            return end(at, out_.prompt);
                        }
                        // A wait for a button inside the far text counts for this one as well.
                        at.prompt |= out_.prompt;
                        break;
                    }
                    if (!gen1_ && command == TX_STRINGBUFFER) {
                        if (!at.holds(1)) {
                            return fail("truncated_text_buffer");
                        }
                        const int buffer = at.take();
                        // The buffer's number is written in decimal, as fill_context expects it
                        // for this marker, while addresses are hexadecimal.
                        out_.text +=
                            value_or(context_.buffers, buffer,
                                     std::string(BUFFER_MARKER) + std::to_string(buffer) + ">");
                        break;
                    }
                    if (!gen1_ && command == TX_DAY) {
                        out_.text += weekday_name(context_.weekday);
                        out_.text += "DAY";
                        break;
                    }
                    out_.command = command;
                    return fail("unknown_text_command");
            }
        }
        return fail("missing_text_terminator");
    }

private:
    // A reading position. take() and take_word() do not look at the end of the data, so holds()
    // must have been asked for as many bytes before.
    struct Place {
        ByteView data;
        std::int64_t offset;
        int depth;
        bool prompt;

        bool holds(int count) const { return fits(offset, count, data.size()); }
        int take() { return data[static_cast<std::size_t>(offset++)]; }
        int take_word() {
            // A statement of its own, because the operands of | may be evaluated in either order.
            // The bytes 73 D0 give 0xD073.
            const int low = take();
            return low | take() << 8;
        }
    };

    // Asked before each command and each code of a string. The text may pass the limit by what a
    // single step adds.
    bool exhausted() { return ++steps_ > MAX_STEPS || out_.text.size() > MAX_TEXT_LENGTH; }

    // Clears the flags that a far text may have set. The text gathered so far stays in the output.
    bool fail(const char* reason) {
        out_.ok = false;
        out_.reason = reason;
        out_.prompt = out_.stop = false;
        return false;
    }

    // A far text reports its own end first, and the outer text then overwrites it. After success,
    // bytes is therefore an offset in the data given to decode(), not in the far text's view.
    bool end(const Place& at, bool prompt) {
        out_.bytes = at.offset;
        out_.prompt = prompt;
        return true;
    }

    /// Nothing when commands follow the string; otherwise how the whole text ended.
    std::optional<bool> print_string(Place& at) {
        while (at.holds(1)) {
            if (exhausted()) {
                return fail("text_too_long");
            }
            const int code = at.take();
            if (code == TX_END) {
                return std::nullopt;
            }
            // These end the whole text, not just the string. Only STRING_PROMPT asks for a button
            // here; an earlier wait does not count.
            if (code == STRING_DONE || code == STRING_PROMPT || code == 0) {
                return end(at, code == STRING_PROMPT);
            }
            if (const std::string_view word = context_.words->of_code(code); !word.empty()) {
                out_.text += word;
                continue;
            }
            const Name& prints = strings_[static_cast<std::size_t>(code)];
            const std::optional<std::string>* name =
                prints.field ? &(context_.*prints.field) : nullptr;
            // An empty name counts as missing, so the marker is printed and can still be filled
            // later.
            out_.text +=
                name && *name && !(*name)->empty() ? std::string_view(**name) : prints.marker;
        }
        return fail("missing_text_terminator");
    }

    void print_memory(const std::unordered_map<int, std::string>& values, std::string_view prefix,
                      int address) {
        out_.text += value_or(values, address, number_marker(prefix, address));
    }

    // False means that the command is no sound and nothing was printed.
    bool play_sound(int command) {
        for (const Sound& sound : TEXT_SOUNDS) {
            if (sound.command == command) {
                out_.text += sound_token(gen1_ ? sound.gen1 : sound.gen2);
                return true;
            }
        }
        if (gen1_) {
            for (const Cry& cry : GEN1_TEXT_CRIES) {
                if (cry.command == command) {
                    const bool other = context_.ostrin && command == GEN1_OSTRIN_CRY.command;
                    out_.text +=
                        sound_token(other ? GEN1_OSTRIN_CRY.species : cry.species, CRY_MARK);
                    return true;
                }
            }
        }
        return false;
    }

    bool run_far(Place& at) {
        BankedAddress there;
        // The address comes before the bank. All three bytes are consumed here, so the outer text
        // can go on right behind them.
        there.address = at.take_word();
        there.bank = at.take();
        if (at.depth >= MAX_FAR_DEPTH) {
            return fail("text_far_too_deep");
        }
        const ByteView data = context_.far ? context_.far(there) : ByteView{};
        // The view begins at the text itself, hence offset 0.
        return data.empty() ? fail("text_far_unresolved") : run(data, 0, at.depth + 1);
    }

    const TextContext& context_;
    const bool gen1_;
    const StringTable& strings_;
    DecodedText& out_;
    // Not reset for far texts, so that many small ones together reach the limit too.
    int steps_ = 0;
};

/// Looks at one marker after the other, from "<" to ">". `value_of` answers what to put in its
/// place, or nothing to let it stand.
template <typename ValueOf>
std::string fill_each_marker(std::string_view text, ValueOf value_of) {
    std::string filled;
    filled.reserve(text.size());
    for (;;) {
        const std::size_t begin = text.find('<');
        // Searched from the "<" onwards, so a stray ">" before it is plain text.
        const std::size_t end = text.find('>', begin == text.npos ? 0 : begin);
        if (begin == text.npos || end == text.npos) {
            return filled.append(text);
        }
        filled.append(text.substr(0, begin));
        const std::optional<std::string_view> value = value_of(text.substr(begin, end + 1 - begin));
        if (value) {
            // The value goes straight to the result and is not searched for markers itself.
            filled.append(*value);
            text.remove_prefix(end + 1);
        } else {
            // Steps over the "<" alone, because a real marker may start before the next ">". In
            // "<A<PLAYER>" the first try fails and the second finds "<PLAYER>".
            filled += '<';
            text.remove_prefix(begin + 1);
        }
    }
}

/// The value that a marker such as "<RAM_D073>" names, if it is there.
std::optional<std::string_view> value_in_memory(
    std::string_view marker, std::string_view prefix, int base,
    const std::unordered_map<int, std::string>& values) {
    if (!marker.starts_with(prefix)) {
        return std::nullopt;
    }
    int key = 0;
    // Points at the closing ">". The digits must reach exactly up to it: "<RAM_D073>" gives the
    // key 0xD073, while "<RAM_D07G>" stops early and names nothing.
    const char* last = marker.data() + marker.size() - 1;
    const auto [end, error] = std::from_chars(marker.data() + prefix.size(), last, key, base);
    const auto found = end == last && error == std::errc{} ? values.find(key) : values.end();
    if (found == values.end()) {
        return std::nullopt;
    }
    return found->second; // a view of it: whoever has the values keeps them
}

} // namespace

DecodedText decode(ByteView data, std::int64_t offset, const TextContext& context) {
    DecodedText out;
    // The result can be dropped, since a failure is also recorded in the output with its reason.
    Runner(context, out).run(data, offset, 0);
    return out;
}

std::string fill_context(std::string_view text, const TextContext& context) {
    return fill_each_marker(text, [&](std::string_view marker) -> std::optional<std::string_view> {
        for (const Name& name : NAMES) {
            // Compared without the closing ">", so a longer marker that begins with the same name
            // is filled too. The test for a value accepts an empty one, which removes the marker.
            if ((context.*name.field) &&
                marker.starts_with(name.marker.substr(0, name.marker.size() - 1))) {
                return *(context.*name.field);
            }
        }
        if (const auto text_value = value_in_memory(marker, RAM_MARKER, 16, context.ram)) {
            return text_value;
        }
        if (const auto number = value_in_memory(marker, NUMBER_MARKER, 16, context.decimals)) {
            return number;
        }
        return value_in_memory(marker, BUFFER_MARKER, 10, context.buffers);
    });
}

// Two characters, the mark and one that carries the number above SOUND_BASE. split_sounds
// subtracts the same base to get the number back.
std::string sound_token(int id, std::string_view mark) {
    return std::string(mark) + text_of_character(SOUND_BASE + static_cast<char32_t>(id));
}

SplitText split_sounds(std::string_view text) {
    SplitText split;
    const std::u32string characters = characters_of(text);
    std::u32string plain;
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const char32_t c = characters[i];
        TextBeat beat;
        // Counts characters of the text without marks. "AB", a pause and "C" give the text "ABC"
        // with a pause at 2.
        beat.at = static_cast<int>(plain.size());
        if (c == mark_character(PAUSE_MARK)) {
            beat.pause = true;
            split.beats.push_back(beat);
        } else if (c >= mark_character(SOUND_MARK) && c <= mark_character(PLAY_MARK) &&
                   i + 1 < characters.size()) {
            beat.id = static_cast<int>(characters[++i]) - static_cast<int>(SOUND_BASE);
            beat.cry = c == mark_character(CRY_MARK);
            beat.wait = c != mark_character(PLAY_MARK);
            // Sounds stand in both lists, pauses only among the beats, which keep the order of the
            // two.
            split.sounds.push_back(beat);
            split.beats.push_back(beat);
        } else {
            plain += c;
        }
    }
    split.text = split.beats.empty() ? std::string(text) : text_of_characters(plain);
    return split;
}

// Day 0 is "SUN". The names lack their ending, so day 2 gives "TUES" and run() appends "DAY".
std::string_view weekday_name(int day) {
    return WEEKDAYS[wrapped(day, std::ssize(WEEKDAYS))];
}

} // namespace tavrel::Gen2TextStream
