#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "game/core/record.h"

namespace tavrel {

/// A JSON object that is written piece by piece, just as write_json() would write it whole: for
/// tables of so many rows that making records of them takes longer than writing them. Keys are
/// plain words and numbers, which need no escaping.
///
///     json.open("instructions");
///     json.open("1234");
///     json.number("opcode", 22);
///     json.close();
///     json.close();
class JsonText {
public:
    JsonText();
    ~JsonText();

    /// What follows belongs to the object under this key until it is closed.
    void open(std::string_view key);
    void close();

    void number(std::string_view key, std::int64_t number);
    void text(std::string_view key, std::string_view text);
    void flag(std::string_view key, bool flag);
    void value(std::string_view key, const Value& value);

    template <typename Numbers>
    void numbers(std::string_view key, const Numbers& numbers) {
        begin_list(key);
        for (const auto number : numbers) {
            add_number(static_cast<std::int64_t>(number));
        }
        end_list();
    }

    /// The whole text. Nothing may be left open.
    std::string finish();

private:
    struct Inner;

    void begin_list(std::string_view key);
    void add_number(std::int64_t number);
    void end_list();

    std::unique_ptr<Inner> inner_;
};

} // namespace tavrel
