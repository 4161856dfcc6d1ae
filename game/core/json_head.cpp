/*
 * Collects the plain values of the outermost record while the parser of Boost.JSON runs over the
 * whole text. The parser calls PlainFields for each piece it meets; a depth counter decides what
 * is kept, and a key waits in `key_` until its value arrives.
 */
#include "game/core/json_head.h"

#include <boost/json/basic_parser_impl.hpp>

namespace tavrel {

namespace {

/// Hears of everything that the parser meets, and keeps what stands in the outermost record.
class PlainFields {
public:
    // As a size, -1 is the largest there is, so no limit applies.
    static constexpr std::size_t max_object_size = -1, max_array_size = -1, max_key_size = -1,
                                 max_string_size = -1;
    using Error = boost::json::error_code&;
    using Part = std::string_view;

    Record found;

    bool on_document_begin(Error) { return true; }
    bool on_document_end(Error) { return true; }
    bool on_object_begin(Error) { return enter(); }
    bool on_object_end(std::size_t, Error) { return leave(); }
    bool on_array_begin(Error) { return enter(); }
    bool on_array_end(std::size_t, Error) { return leave(); }
    bool on_key_part(Part part, std::size_t, Error) { return add(key_, part); }
    bool on_key(Part part, std::size_t, Error) { return add(key_, part); }
    bool on_string_part(Part part, std::size_t, Error) { return add(text_, part); }
    bool on_string(Part part, std::size_t, Error) {
        return add(text_, part) && keep(boost::json::string_view(text_));
    }
    // Pieces of a number can be ignored: the finished number comes with the calls below.
    bool on_number_part(Part, Error) { return true; }
    bool on_int64(std::int64_t number, Part, Error) { return keep(number); }
    bool on_uint64(std::uint64_t number, Part, Error) { return keep(number); }
    bool on_double(double number, Part, Error) { return keep(number); }
    bool on_bool(bool flag, Error) { return keep(flag); }
    bool on_null(Error) { return keep(nullptr); }
    bool on_comment_part(Part, Error) { return true; }
    bool on_comment(Part, Error) { return true; }

private:
    // The key belonged to the record or list that begins here. Were it kept, `{"b":{},"d":3}`
    // would store 3 under "bd".
    bool enter() {
        key_.clear();
        ++depth_;
        return true;
    }
    bool leave() {
        --depth_;
        return true;
    }
    bool add(std::string& text, Part part) const {
        if (depth_ == 1) {
            text += part;
        }
        return true;
    }
    bool keep(Value value) {
        if (depth_ == 1 && !key_.empty()) { // a list has no keys
            found[key_] = std::move(value);
        }
        key_.clear();
        text_.clear();
        return true;
    }

    std::string key_, text_;
    int depth_ = 0;
};

} // namespace

std::optional<Record> parse_plain_fields(std::string_view text) {
    boost::json::basic_parser<PlainFields> parser({});
    boost::json::error_code error;
    // `false` says that no more text follows. Text behind the value shows in `read` falling short
    // of the size.
    const std::size_t read = parser.write_some(false, text.data(), text.size(), error);
    return error || read != text.size() || !parser.done() ? std::nullopt
                                                          : std::optional(parser.handler().found);
}

} // namespace tavrel
