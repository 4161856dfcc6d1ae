/*
 * Carries values between Lua and the program's own data. A Reader goes down through a Lua value
 * and adds up its values and bytes, raising a Lua error once a limit is passed; to_value() and
 * to_list() use one per call and then add its bytes to the machine's taken_out. Tables are read by
 * raw access, so no metamethod of a script runs meanwhile. In the other direction push_value()
 * builds new tables from the inside out and leaves one value on the stack.
 */
#include "game/mods/lua/lua_values.h"

#include <algorithm>
#include <lua.hpp>
#include <string>

#include "game/core/text.h"
#include "game/mods/lua/mod_call.h"

namespace tavrel {

namespace {

// 200,000 values alone take 6,400,000 of the 8,388,608 bytes, so a table of bare numbers meets the
// limit of values first, and one with much text that of bytes.
constexpr int MAX_DEPTH = 32, MAX_VALUES = 200'000;
constexpr std::size_t MAX_BYTES = std::size_t{8} << 20;

/// What a value takes besides its text.
constexpr std::size_t BYTES_PER_VALUE = 32;

void push_text(lua_State* state, std::string_view text) {
    lua_pushlstring(state, text.data(), text.size());
}

// Keys of a record are texts, so whole numbers are turned back here. Comparing with to_string lets
// only the usual spelling through: "7" becomes 7, while "07" and "-7" stay texts.
void push_key(lua_State* state, std::string_view key) {
    const std::int64_t number = number_of_text(key, -1);
    if (number >= 0 && std::to_string(number) == key) {
        lua_pushinteger(state, number);
    } else {
        push_text(state, key);
    }
}

/// Turns one table after another into data. What is shared or goes in circles would have no end.
class Reader {
public:
    explicit Reader(lua_State* state) : state_(state) {}

    std::size_t bytes() const { return bytes_; }

    Value read(int index, int depth) {
        // A table that contains itself ends here, and one that is shared is read and counted again
        // at each place.
        if (depth > MAX_DEPTH) {
            refuse();
        }
        add_values(1);
        switch (lua_type(state_, index)) {
            case LUA_TBOOLEAN:
                return lua_toboolean(state_, index) != 0;
            case LUA_TNUMBER:
                // Integers and floats are kept apart, so 3 and 3.0 arrive as different kinds.
                return lua_isinteger(state_, index) ? Value(lua_tointeger(state_, index))
                                                    : Value(lua_tonumber(state_, index));
            case LUA_TSTRING:
                return Value(text_at(index));
            case LUA_TTABLE:
                // read_table() pushes keys and values, which would shift a relative index.
                return read_table(lua_absindex(state_, index), depth);
            default:
                return nullptr;
        }
    }

private:
    // luaL_error doesn't return, so code behind a check can rely on the limit being kept.
    void refuse() const { luaL_error(state_, "this is too large to be taken over"); }

    void add_values(std::size_t count) {
        values_ += count;
        add_bytes(count * BYTES_PER_VALUE);
        if (values_ > MAX_VALUES) {
            refuse();
        }
    }

    void add_bytes(std::size_t count) {
        bytes_ += count;
        if (bytes_ > MAX_BYTES) {
            refuse();
        }
    }

    /// Counted before it is copied: a table may hold one long text a thousand times.
    std::string_view bytes_at(int index) {
        std::size_t size = 0;
        const char* const text = lua_tolstring(state_, index, &size);
        add_bytes(size);
        return {text, size};
    }

    std::string text_at(int index) { return sound_text(bytes_at(index)); }

    /// Pixels may come as a string of bytes. Unless they read as a text, they are a list from here.
    Value pixels_at(int index) {
        const std::string_view bytes = bytes_at(index);
        if (is_sound_text(bytes)) {
            return Value(bytes);
        }
        // Each byte becomes a value of its own and counts as such: 1,024 of them add 32,768 to the
        // bytes.
        add_values(bytes.size());
        List list;
        for (const char byte : bytes) {
            // Without the cast, bytes above 127 could turn negative.
            list.push_back(static_cast<std::uint8_t>(byte));
        }
        return list;
    }

    Value read_table(int index, int depth) {
        luaL_checkstack(state_, 4, nullptr);
        std::vector<std::pair<std::string, Value>> entries;
        const std::size_t length = lua_rawlen(state_, index);
        bool plain_list = length > 0;
        lua_pushnil(state_);
        while (lua_next(state_, index) != 0) {
            const bool number = lua_isinteger(state_, -2);
            // Other keys, such as booleans and fractions, are left out with their values.
            if (number || lua_type(state_, -2) == LUA_TSTRING) {
                const std::int64_t key = number ? lua_tointeger(state_, -2) : 0;
                // A text has the key 0 here, so a single one makes the table a record.
                plain_list = plain_list && key >= 1 && key <= static_cast<std::int64_t>(length);
                // Left-out functions and objects make the number of entries differ from the
                // length: {1, print, 3} becomes a record with the keys "1" and "3".
                if (!lua_isfunction(state_, -1) && !lua_isuserdata(state_, -1)) {
                    // Only a key that is a string already goes through lua_tolstring. It would
                    // change a number in its slot, and lua_next would lose its way.
                    std::string name = number ? std::to_string(key) : text_at(-2);
                    const bool bytes = name == "tile" && lua_type(state_, -1) == LUA_TSTRING;
                    entries.emplace_back(std::move(name),
                                         bytes ? pixels_at(-1) : read(-1, depth + 1));
                }
            }
            // The key stays on the stack, as lua_next goes on from it.
            lua_pop(state_, 1);
        }
        // Different keys from 1 to the length, and as many of them, leave no gap. An empty table
        // has the length 0 and becomes a record.
        return plain_list && entries.size() == length ? list_of_entries(std::move(entries))
                                                      : record_of_entries(std::move(entries));
    }

    static Value list_of_entries(std::vector<std::pair<std::string, Value>> entries) {
        List list(entries.size());
        for (auto& [key, value] : entries) {
            // lua_next promises no order, so the key decides the slot.
            list[static_cast<std::size_t>(number_of_text(key, 1) - 1)] = std::move(value);
        }
        return list;
    }

    /// Lua has no order of keys, so they are sorted.
    static Value record_of_entries(std::vector<std::pair<std::string, Value>> entries) {
        // Sorted as texts, "10" comes before "2".
        std::ranges::sort(entries, {}, &std::pair<std::string, Value>::first);
        Record record;
        for (auto& [key, value] : entries) {
            record.emplace(key, std::move(value));
        }
        return record;
    }

    lua_State* state_;
    std::size_t values_ = 0, bytes_ = 0;
};

} // namespace

void push_value(lua_State* state, const Value& value) {
    // Each level asks for its own room, since the tables around it still lie on the stack.
    luaL_checkstack(state, 4, nullptr);
    switch (value.kind()) {
        case boost::json::kind::null:
            return lua_pushnil(state);
        case boost::json::kind::bool_:
            return lua_pushboolean(state, value.get_bool());
        case boost::json::kind::int64:
            return lua_pushinteger(state, value.get_int64());
        case boost::json::kind::uint64: // sizes; none is too large
            return lua_pushinteger(state, as_int(value));
        case boost::json::kind::double_:
            return lua_pushnumber(state, value.get_double());
        case boost::json::kind::string:
            return push_text(state, value.get_string());
        case boost::json::kind::array: {
            const List& list = value.get_array();
            lua_createtable(state, static_cast<int>(list.size()), 0);
            for (std::size_t i = 0; i < list.size(); ++i) {
                push_value(state, list[i]);
                // A null in the list is stored as nil and leaves a hole at its place.
                lua_rawseti(state, -2, static_cast<lua_Integer>(i) + 1);
            }
            return;
        }
        case boost::json::kind::object: {
            const Record& record = value.get_object();
            lua_createtable(state, 0, static_cast<int>(record.size()));
            for (const auto& entry : record) {
                push_key(state, entry.key());
                push_value(state, entry.value());
                lua_rawset(state, -3);
            }
            return;
        }
    }
}

void push_value(lua_State* state, const ModValue& value) {
    // A handle goes before the plain value, which is looked at only without one.
    if (value.handle.api != nullptr) {
        push_handle(state, value.handle);
    } else {
        push_value(state, value.value);
    }
}

Value to_value(lua_State* state, int index) {
    Reader reader(state);
    Value value = reader.read(index, 0);
    // Reached only if the reading raised no error.
    LuaMachine::of(state).taken_out += reader.bytes();
    return value;
}

List to_list(lua_State* state, int index, std::size_t most) {
    // Anything but a table gives an empty list and no error.
    const std::size_t count = lua_istable(state, index) ? lua_rawlen(state, index) : 0;
    const int table = lua_absindex(state, index);
    // One reader for all rows, so the limits hold for them together.
    Reader reader(state);
    List rows;
    for (std::size_t i = 1; i <= std::min(count, most); ++i) {
        lua_rawgeti(state, table, static_cast<lua_Integer>(i));
        // Rows start at depth 1, as the list around them is a level too.
        rows.push_back(reader.read(-1, 1));
        lua_pop(state, 1);
    }
    LuaMachine::of(state).taken_out += reader.bytes();
    return rows;
}

} // namespace tavrel
