/*
 * Turns JSON text into values and values back into text. Reader only moves forward and stops where
 * it fails, so place_of_json_fault() can ask a reader that gave up how far it came. Writer appends
 * to one string, and JsonText drives the same Writer piece by piece instead of from a finished
 * Value. Both directions count depth from 0 at the outermost value and share MAX_JSON_DEPTH, so
 * that what write_json() writes is not refused for its nesting.
 */
#include "game/core/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>
#include <vector>

#include "game/core/json_fault.h"
#include "game/core/json_text.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

// A recursive descent over a text that it does not copy, so the text must outlive the reader. Once
// a method returns false the reading is over, and read() drops the half-filled value.
class Reader {
public:
    explicit Reader(std::string_view text) : at_(text.data()), end_(text.data() + text.size()) {}

    // Skips a byte order mark, takes one value and then accepts nothing but blanks: `1 2` is
    // refused with the position at the 2.
    std::optional<Value> read() {
        if (text().starts_with("\xEF\xBB\xBF")) {
            at_ += 3;
        }
        Value value;
        if (!read_value(value, 0)) {
            return std::nullopt;
        }
        skip_blanks();
        return at_ == end_ ? std::optional(std::move(value)) : std::nullopt;
    }

    /// How far it came.
    const char* at() const { return at_; }

private:
    std::string_view text() const { return {at_, static_cast<std::size_t>(end_ - at_)}; }

    void skip_blanks() {
        while (at_ != end_ && (*at_ == ' ' || *at_ == '\t' || *at_ == '\n' || *at_ == '\r')) {
            ++at_;
        }
    }

    // Takes the character if it comes next behind blanks. Otherwise only the blanks are gone, so
    // the caller can ask for another: first ',' and then the closing bracket.
    bool take(char c) {
        skip_blanks();
        if (at_ == end_ || *at_ != c) {
            return false;
        }
        ++at_;
        return true;
    }

    bool take_word(std::string_view word) {
        if (!text().starts_with(word)) {
            return false;
        }
        at_ += word.size();
        return true;
    }

    // Chooses by the first character. A list at depth 512 is still read if it is empty; an entry
    // in it would have depth 513 and is refused, which also bounds the recursion.
    bool read_value(Value& value, int depth) {
        skip_blanks();
        if (at_ == end_ || depth > MAX_JSON_DEPTH) {
            return false;
        }
        switch (*at_) {
            case '{':
                return read_object(value.emplace_object(), depth);
            case '[':
                return read_array(value.emplace_array(), depth);
            case '"': {
                std::string text;
                if (!read_text(text)) {
                    return false;
                }
                value.emplace_string() = text;
                return true;
            }
            case 't':
                value = true;
                return take_word("true");
            case 'f':
                value = false;
                return take_word("false");
            case 'n':
                value = nullptr;
                return take_word("null");
            default:
                return read_number(value);
        }
    }

    // A key that comes twice keeps its first place and gets the last value, since record[key]
    // finds the same entry again.
    bool read_object(Record& record, int depth) {
        ++at_;
        if (take('}')) {
            return true;
        }
        std::string key;
        do {
            skip_blanks();
            key.clear();
            // read_text() skips its first character unseen, so the quote must be checked here.
            // This also refuses `{"a":1,}`, where a bracket follows the comma.
            if (at_ == end_ || *at_ != '"' || !read_text(key) || !take(':') ||
                !read_value(record[key], depth + 1)) {
                return false;
            }
        } while (take(','));
        return take('}');
    }

    bool read_array(List& list, int depth) {
        ++at_;
        if (take(']')) {
            return true;
        }
        do {
            // The entry is made first and filled in place. In `[1,]` read_number() finds no digit
            // at the bracket, so a comma at the end is refused.
            if (!read_value(list.emplace_back(nullptr), depth + 1)) {
                return false;
            }
        } while (take(','));
        return take(']');
    }

    // Gathers all characters that a number may have, then checks the spelling, because
    // from_chars() is laxer than JSON. A whole number becomes int64, or else uint64, or else a
    // double: 9223372036854775808 is one too large for int64 and becomes uint64.
    bool read_number(Value& value) {
        const char* from = at_;
        bool whole = true;
        while (at_ != end_ && ((*at_ >= '0' && *at_ <= '9') || *at_ == '-' || *at_ == '+' ||
                               *at_ == '.' || *at_ == 'e' || *at_ == 'E')) {
            whole = whole && *at_ != '.' && *at_ != 'e' && *at_ != 'E';
            ++at_;
        }
        // Behind a minus must stand a digit, which refuses `-`, `+1` and `.5`. `-012` fails by its
        // leading zero, `1.` by its last character, and `0.5` passes.
        const char* digits = from != at_ && *from == '-' ? from + 1 : from;
        const bool leading_zero =
            at_ - digits > 1 && digits[0] == '0' && digits[1] >= '0' && digits[1] <= '9';
        if (digits == at_ || *digits < '0' || *digits > '9' || leading_zero || at_[-1] == '.') {
            return false;
        }
        if (whole) {
            std::int64_t number = 0;
            const auto [end, error] = std::from_chars(from, at_, number);
            if (error == std::errc{}) {
                value = number;
                return end == at_;
            }
            std::uint64_t large = 0;
            const auto [large_end, large_error] = std::from_chars(from, at_, large);
            if (large_error == std::errc{}) {
                value = large;
                return large_end == at_;
            }
        }
        double number = 0;
        const auto [end, error] = std::from_chars(from, at_, number);
        if (error == std::errc::result_out_of_range) {
            // Too small for a double is zero; too large has no number that could stand for it.
            const bool tiny = std::string_view(from, at_).find("e-") != std::string_view::npos ||
                              std::string_view(from, at_).find("E-") != std::string_view::npos ||
                              std::string_view(digits, at_).starts_with("0.");
            value = 0.0;
            return tiny && end == at_;
        }
        value = number;
        return error == std::errc{} && end == at_;
    }

    bool read_hex(char32_t& unit) {
        if (end_ - at_ < 4) {
            return false;
        }
        std::uint32_t number = 0;
        const auto [end, error] = std::from_chars(at_, at_ + 4, number, 16);
        if (error != std::errc{} || end != at_ + 4) {
            return false;
        }
        at_ += 4;
        unit = number;
        return true;
    }

    bool read_escape(std::string& text) {
        if (at_ == end_) {
            return false;
        }
        const char c = *at_++;
        // A name and its value share an index: n is at 5 in NAMES, the line feed at 5 in VALUES.
        constexpr std::string_view NAMES = "\"\\/bfnrt", VALUES = "\"\\/\b\f\n\r\t";
        const std::size_t known = NAMES.find(c);
        if (known != std::string_view::npos) {
            text += VALUES[known];
            return true;
        }
        char32_t unit = 0;
        if (c != 'u' || !read_hex(unit)) {
            return false;
        }
        if (unit >= 0xD800 && unit < 0xDC00 && take_word("\\u")) {
            char32_t low = 0;
            if (!read_hex(low)) {
                return false;
            }
            if (low >= 0xDC00 && low < 0xE000) {
                unit = 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
            } else {
                text += text_of_character(0xFFFD);
                unit = low;
            }
        }
        text += text_of_character(unit);
        return true;
    }

    // Needs the position at the opening quote. Copies runs of ordinary characters at once and
    // stops at a quote, a backslash or a raw control character, which JSON forbids inside a text.
    // Bytes are compared as unsigned, or those beyond ASCII could be negative and count as control
    // characters.
    bool read_text(std::string& text) {
        ++at_;
        bool plain = true;
        for (;;) {
            const char* from = at_;
            while (at_ != end_ && *at_ != '"' && *at_ != '\\' &&
                   static_cast<unsigned char>(*at_) >= 0x20) {
                plain = plain && static_cast<unsigned char>(*at_) < 0x80;
                ++at_;
            }
            text.append(from, at_);
            if (at_ == end_ || static_cast<unsigned char>(*at_) < 0x20) {
                return false;
            }
            if (*at_++ == '"') {
                if (!plain) {
                    text = sound_text(text);
                }
                return true;
            }
            if (!read_escape(text)) {
                return false;
            }
        }
    }

    const char* at_;
    const char* end_;
};

class Writer {
public:
    Writer(JsonKeys keys, JsonShape shape) : keys_(keys), shape_(shape) {}

    void write(const Value& value, int depth) {
        switch (value.kind()) {
            case boost::json::kind::null:
                out += "null";
                break;
            case boost::json::kind::bool_:
                out += value.get_bool() ? "true" : "false";
                break;
            case boost::json::kind::int64:
                write_number(value.get_int64());
                break;
            case boost::json::kind::uint64:
                write_number(value.get_uint64());
                break;
            case boost::json::kind::double_:
                write_real(value.get_double());
                break;
            case boost::json::kind::string:
                write_text({value.get_string().data(), value.get_string().size()});
                break;
            case boost::json::kind::array:
                write_list(value.get_array(), depth);
                break;
            case boost::json::kind::object:
                write_record(value.get_object(), depth);
                break;
        }
    }

    // The pieces of lists and records. Before their first entry stands the bracket, which `before`
    // begins with, before the others a comma.

    void begin_entry(char& before, int depth) {
        // The opening bracket is written only with the first entry: for [1,2] `before` turns from
        // '[' into ',', which then leads the second.
        out += std::exchange(before, ',');
        new_line(depth + 1);
    }
    void write_key(std::string_view key) {
        write_text(key);
        out.append(": ", shape_ == JsonShape::TABBED ? 2 : 1);
    }

    // If `before` is still the bracket, there was no entry and nothing is written yet, so both
    // brackets go out together without a new line.
    void end(char before, std::string_view brackets, int depth) {
        if (before == brackets[0]) {
            out += brackets;
            return;
        }
        new_line(depth);
        out += brackets[1];
    }

    // Text with nothing to escape is copied in one go. Otherwise the rest from the first such
    // character goes through write_escaped(); only ASCII stands before it, so no character is cut
    // in two.
    void write_text(std::string_view text) {
        const auto* const plain_end = std::find_if_not(text.begin(), text.end(), [](char c) {
            return c >= ' ' && c != '"' && c != '\\'; // characters beyond ASCII are negative
        });
        out += '"';
        out.append(text.begin(), plain_end);
        if (plain_end != text.end()) {
            write_escaped({plain_end, text.end()});
        }
        out += '"';
    }

    // An int64 takes at most 20 characters and the shortest exact text of a double at most 24, so
    // to_chars() always has room and its error is not checked.
    template <typename Number>
    void write_number(Number number) {
        char digits[40];
        out.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
    }

    std::string out;

private:
    // Keeps the kind: 3.0 leaves to_chars() as `3`, which would be read back as int64, so `.0` is
    // added, while `1e+30` shows it by its e. The search starts at `from`, or a point in earlier
    // text would count.
    void write_real(double number) {
        if (!std::isfinite(number)) {
            out += "null";
            return;
        }
        const std::size_t from = out.size();
        write_number(number);
        if (out.find_first_of(".e", from) == std::string::npos) {
            out += ".0";
        }
    }

    void write_escaped(std::string_view raw) {
        for (const char c : sound_text(raw)) {
            constexpr std::string_view NAMES = "\"\\bfnrt", VALUES = "\"\\\b\f\n\r\t";
            const std::size_t special = VALUES.find(c);
            if (special != std::string_view::npos) {
                out += '\\';
                out += NAMES[special];
            } else if (static_cast<unsigned char>(c) < 0x20) {
                out += format_text("\\u%04x", static_cast<unsigned>(c));
            } else {
                out += c;
            }
        }
    }

    // LINE is a line feed and 512 tabs, of which depth + 1 characters are taken: depth 2 gives the
    // line feed and two tabs.
    void new_line(int depth) {
        if (shape_ == JsonShape::TABBED) {
            static const std::string LINE = '\n' + std::string(MAX_JSON_DEPTH, '\t');
            out.append(LINE, 0, static_cast<std::size_t>(depth) + 1);
        }
    }

    /// What the reader would refuse is not written: everything below the deepest level is null.
    bool too_deep(int depth) {
        if (depth < MAX_JSON_DEPTH) {
            return false;
        }
        out += "null";
        return true;
    }

    void write_list(const List& list, int depth) {
        // An empty list is written even at depth 512, where the reader still takes `[]`.
        if (!list.empty() && too_deep(depth)) {
            return;
        }
        char before = '[';
        for (const Value& entry : list) {
            begin_entry(before, depth);
            write(entry, depth + 1);
        }
        end(before, "[]", depth);
    }

    void write_record(const Record& record, int depth) {
        if (!record.empty() && too_deep(depth)) {
            return;
        }
        char before = '{';
        const auto write_entry = [&](const Record::value_type& entry) {
            begin_entry(before, depth);
            write_key({entry.key().data(), entry.key().size()});
            write(entry.value(), depth + 1);
        };
        if (keys_ == JsonKeys::SORT) {
            // Pointers are sorted, so the record is neither copied nor changed. Keys compare as
            // text: `10` comes before `9`.
            std::vector<const Record::value_type*> entries;
            entries.reserve(record.size());
            for (const auto& entry : record) {
                entries.push_back(&entry);
            }
            std::ranges::sort(entries, {}, [](const auto* entry) { return entry->key(); });
            for (const auto* entry : entries) {
                write_entry(*entry);
            }
        } else {
            std::ranges::for_each(record, write_entry);
        }
        end(before, "{}", depth);
    }

    JsonKeys keys_;
    JsonShape shape_;
};

bool holds_reals(const Value& value) {
    if (const List* list = value.if_array()) {
        return std::ranges::any_of(*list, holds_reals);
    }
    if (const Record* record = value.if_object()) {
        return std::ranges::any_of(*record,
                                   [](const auto& entry) { return holds_reals(entry.value()); });
    }
    return value.is_double();
}

} // namespace

std::optional<Value> parse_json(std::string_view text) {
    return Reader(text).read();
}

// Reads the text anew and quotes at most 24 bytes of the line from where the reader stopped. Of
// `0xBD4E8,` it takes the 0 as a number and stops at the x, where neither a comma nor a bracket
// follows.
std::string place_of_json_fault(std::string_view text) {
    constexpr std::size_t MOST_SHOWN = 24;
    Reader reader(text);
    if (reader.read()) {
        return {};
    }
    const auto at = static_cast<std::size_t>(reader.at() - text.data());
    const auto line = 1 + std::count(text.data(), reader.at(), '\n');
    const std::string_view rest = text.substr(at, text.find_first_of("\r\n", at) - at);
    const bool is_text =
        !rest.empty() && rest.find('\0') == std::string_view::npos; // not in two bytes a character
    return "line " + std::to_string(line) +
           (is_text ? " at '" + sound_text(rest.substr(0, MOST_SHOWN)) + "'" : "");
}

// An error, or a single real anywhere, means that the whole text is read a second time by Reader.
std::optional<Value> parse_written_json(std::string_view text) {
    boost::json::parse_options options;
    options.max_depth = MAX_JSON_DEPTH;
    boost::json::error_code error;
    Value value = boost::json::parse(text, error, {}, options);
    // The library's parser may miss the last digit of a real, and it refuses what ours can mend.
    return error || holds_reals(value) ? parse_json(text) : std::optional(std::move(value));
}

// `before` is a stack with one character for each open object or list, in the state that
// begin_entry() and end() expect. After open("a") it holds `,{`, after a number in there `,,`, and
// close() leaves `,`.
struct JsonText::Inner {
    Writer writer{JsonKeys::KEEP, JsonShape::TABBED};
    std::string before = "{"; ///< of each object or list that is open, the innermost last

    int depth() const { return static_cast<int>(before.size()) - 1; }

    void begin(std::string_view key) {
        writer.begin_entry(before.back(), depth());
        writer.out += '"';
        writer.out += key;
        writer.out += "\": ";
    }
    // The depth is taken before the pop, so that the closing bracket is indented like the key of
    // its object.
    void end(std::string_view brackets) {
        writer.end(before.back(), brackets, depth());
        before.pop_back();
    }
};

JsonText::JsonText() : inner_(std::make_unique<Inner>()) {}
// Stands here because unique_ptr can delete an Inner only where that type is complete.
JsonText::~JsonText() = default;

// Writes only the key; the bracket waits in `before` for the first entry or for close().
void JsonText::open(std::string_view key) {
    inner_->begin(key);
    inner_->before += '{';
}

void JsonText::close() {
    inner_->end("{}");
}

void JsonText::number(std::string_view key, std::int64_t number) {
    inner_->begin(key);
    inner_->writer.write_number(number);
}

void JsonText::text(std::string_view key, std::string_view text) {
    inner_->begin(key);
    inner_->writer.write_text(text);
}

void JsonText::flag(std::string_view key, bool flag) {
    inner_->begin(key);
    inner_->writer.out += flag ? "true" : "false";
}

void JsonText::value(std::string_view key, const Value& value) {
    inner_->begin(key);
    inner_->writer.write(value, inner_->depth() + 1);
}

void JsonText::begin_list(std::string_view key) {
    inner_->begin(key);
    inner_->before += '[';
}

void JsonText::add_number(std::int64_t number) {
    inner_->writer.begin_entry(inner_->before.back(), inner_->depth());
    inner_->writer.write_number(number);
}

void JsonText::end_list() {
    inner_->end("[]");
}

// Closes the outermost object and so empties `before`: nothing can be added afterwards.
std::string JsonText::finish() {
    close();
    return std::move(inner_->writer.out);
}

std::string write_json(const Value& value, JsonKeys keys, JsonShape shape) {
    Writer writer(keys, shape);
    writer.write(value, 0);
    return std::move(writer.out);
}

} // namespace tavrel
