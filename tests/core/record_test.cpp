/*
 * Follows values from JSON text into records and back to text. The typed readers over a record
 * never fail but give a fallback, while the parsers give an empty result for broken input. Two
 * ways of writing, a whole value at once or piece by piece, have to agree to the byte. The last
 * tests cover the UTF-8 and marker helpers for plain text.
 */
#include "game/core/record.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "game/core/json.h"
#include "game/core/json_head.h"
#include "game/core/json_text.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

TEST(Record, ReadsWhateverIsThere) {
    const Record row = as_record(*parse_json(R"({
        "whole": 7, "real": 7.9, "huge": 1e300, "text": "7", "flag": true, "none": null,
        "list": [1, 2], "record": {"inner": 3}, "long": 18446744073709551615})"));
    // Number kinds convert into each other, but text does not: 7.9 is cut to 7, 1e300 stops at the
    // largest value of the wanted type, and the text "7" gives the fallback.
    EXPECT_EQ(int_of(row, "whole"), 7);
    EXPECT_EQ(int_of(row, "real"), 7);
    EXPECT_EQ(int_of(row, "huge"), std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(small_int_of(row, "huge"), std::numeric_limits<int>::max());
    EXPECT_EQ(int_of(row, "text", -3), -3);
    EXPECT_EQ(int_of(row, "missing", -3), -3);
    EXPECT_EQ(real_of(row, "whole"), 7.0);
    EXPECT_EQ(text_of(row, "whole", "x"), "x");
    EXPECT_TRUE(flag_of(row, "flag"));
    // A null counts as a missing field, so the fallback applies.
    EXPECT_TRUE(flag_of(row, "none", true));
    EXPECT_EQ(int_at(list_of(row, "list"), 1), 2);
    EXPECT_EQ(int_at(list_of(row, "list"), 2, 9), 9);
    EXPECT_EQ(int_of(record_of(row, "record"), "inner"), 3);
    EXPECT_TRUE(list_of(row, "record").empty());
    // This is the largest unsigned 64-bit number, too big for a signed one. As a real it rounds to
    // the nearest double, as does the literal beside it.
    EXPECT_EQ(real_of(row, "long"), 18446744073709551615.0);
    // NaN fails every comparison with a bound, so clamping alone would not catch it. Without a
    // fallback it becomes 0.
    EXPECT_EQ(saturate(std::nan("")), 0);
    EXPECT_EQ(as_real(std::nan(""), 0.5), 0.5);
    EXPECT_EQ(as_int(std::nan(""), -1), -1);
}

TEST(Json, GivesTheFieldsOfARecordWithoutWhatLiesDeeper) {
    // The inner "a": 2 must not leak into the result, and of the two outer ones the later value 4
    // wins. Fields that hold a record or a list are dropped entirely.
    const auto fields = parse_plain_fields(
        R"({"a": 1, "deep": {"a": 2, "more": [{"b": "x"}]}, "b": "t\n\u0041", "c": true, "list": [3],
            "a": 4, "d": -1.5, "e": null})");
    ASSERT_TRUE(fields);
    EXPECT_EQ(*fields, (Record{{"a", 4}, {"b", "t\nA"}, {"c", true}, {"d", -1.5}, {"e", nullptr}}));
    // Sound JSON that is no record gives an empty record, which differs from the empty result for
    // broken text. Skipped parts are still checked: the unclosed list under "deep" spoils the
    // whole.
    EXPECT_EQ(parse_plain_fields(R"(["a", 1])"), Record());
    for (const char* broken : {"", "{\"a\": 1", "{\"a\": 1, \"deep\": [}", "{} {}"}) {
        EXPECT_FALSE(parse_plain_fields(broken)) << broken;
    }
}

TEST(Json, ReadsAgainWhatItWrites) {
    // The innermost list plus MAX_JSON_DEPTH - 1 wrappings make exactly the deepest nesting that
    // must still be readable.
    List deep;
    for (int i = 1; i < MAX_JSON_DEPTH; ++i) {
        List outer;
        outer.push_back(std::move(deep));
        deep = std::move(outer);
    }
    // The reals include the smallest and largest finite doubles and one that needs 17 digits. 3.0
    // and -0.0 must keep a written form that reads back as a real, not as a whole number.
    const Value values[] = {
        0.1,
        5e-324,
        1.7976931348623157e308,
        0.30000000000000004,
        3.0,
        -0.0,
        std::numeric_limits<std::int64_t>::min(),
        std::numeric_limits<std::uint64_t>::max(),
        "quote \" slash \\ tab \t bell \x07 \xC3\xA9 \xF0\x9F\x8E\xB5",
        Record{{"b", 1}, {"a", List{1, Record{}, List{}}}},
        deep,
    };
    for (const Value& value : values) {
        for (const JsonShape shape : {JsonShape::TABBED, JsonShape::ONE_LINE}) {
            const std::string text = write_json(value, JsonKeys::KEEP, shape);
            const auto read = parse_json(text);
            ASSERT_TRUE(read) << text.substr(0, 80);
            // Texts are compared because -0.0 equals 0.0 as a value, which would hide a sign lost
            // in reading.
            EXPECT_EQ(write_json(*read, JsonKeys::KEEP, shape), text);
            EXPECT_EQ(read->is_double(), value.is_double());
            EXPECT_EQ(parse_written_json(text), read);
        }
    }
}

TEST(Json, MendsWhatCouldNotBeReadAgain) {
    // JSON has no form for NaN or infinity, so both become null. The byte FF occurs in no UTF-8
    // text and is replaced by U+FFFD, written as EF BF BD.
    const Value value = List{std::nan(""), std::numeric_limits<double>::infinity(), "a\xFFz"};
    EXPECT_EQ(write_json(value, JsonKeys::KEEP, JsonShape::ONE_LINE),
              "[null,null,\"a\xEF\xBF\xBDz\"]");
}

TEST(Json, SortsKeysAtEveryLevelWhenAsked) {
    const Value value = Record{{"b", Record{{"d", 1}, {"c", 2}}}, {"a", List{}}};
    EXPECT_EQ(write_json(value, JsonKeys::SORT),
              "{\n\t\"a\": [],\n\t\"b\": {\n\t\t\"c\": 2,\n\t\t\"d\": 1\n\t}\n}");
}

TEST(Json, IsTheSameWrittenInPieces) {
    // The outermost record is open from the start, so each open needs its own close but finish
    // needs none, and an unused writer gives {}.
    JsonText json;
    json.open("rows");
    json.open("7");
    json.text("name", "a \"b\"");
    json.numbers("places", std::vector{1, -2});
    json.numbers("none", std::vector<int>());
    json.flag("sound", true);
    json.close();
    json.open("8");
    json.close();
    json.close();
    json.number("count", 2);
    json.value("deep", List{Record{{"x", nullptr}}});
    const Value whole = Record{{"rows", Record{{"7", Record{{"name", "a \"b\""},
                                                            {"places", List{1, -2}},
                                                            {"none", List()},
                                                            {"sound", true}}},
                                               {"8", Record()}}},
                               {"count", 2},
                               {"deep", List{Record{{"x", nullptr}}}}};
    EXPECT_EQ(json.finish(), write_json(whole));
    EXPECT_EQ(JsonText().finish(), "{}");
}

TEST(Json, RefusesWhatIsNotJson) {
    // Beside plain syntax errors, 1e999 is refused because it exceeds every finite double, and 1-2
    // because a number must not run on into another.
    for (const char* text :
         {"", "{", "[1,]", "{\"a\":1,}", "01", "1.", "-", "+1", "nul", "\"a", "\"\\x\"", "\"\n\"",
          "1 2", "{a:1}", "[1 2]", "1e999", "NaN", "1-2", "18446744073709551615-2"}) {
        EXPECT_FALSE(parse_json(text)) << text;
    }
    // Input nested this deeply has to come back as a refusal.
    EXPECT_FALSE(parse_json(std::string(100000, '[')));
}

TEST(Text, CountsCharactersAndMendsBrokenOnes) {
    // The characters take one, two and three bytes, so six bytes count as three.
    EXPECT_EQ(character_count("a\xC3\xA9\xE2\x96\xBC"), 3U);
    EXPECT_EQ(text_of_characters(characters_of("a\xC3\xA9\xE2\x96\xBC")), "a\xC3\xA9\xE2\x96\xBC");
    // C0 80 is an overlong zero and ED A0 80 a surrogate, both forbidden in UTF-8. Each of the
    // five bytes gets its own replacement character.
    EXPECT_EQ(sound_text("\xC0\x80\xED\xA0\x80"),
              "\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD"
              "\xEF\xBF\xBD\xEF\xBF\xBD");
}

TEST(Text, NeverSearchesAnInsertedValue) {
    // Replacing one marker after the other would search the inserted text too and end in "x<A> and
    // x".
    EXPECT_EQ(fill_markers("<A> and <B>", {{"<A>", "<B><A>"}, {"<B>", "x"}}), "<B><A> and x");
}

} // namespace
} // namespace tavrel
