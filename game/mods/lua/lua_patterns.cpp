/*
 * Matches Lua patterns by backtracking and builds find, match, gmatch and gsub on that, charging
 * the mod as it goes. A Search looks at its text and pattern through views and tries one start
 * after another. Its match() walks the pattern, calls itself for what follows a repetition or a
 * capture, and leaves the captures for push_captures() and push_capture(). Those belong after a
 * successful match and before the next, which resets the count. The views point into strings that
 * Lua owns, so the arguments or upvalues behind them must stay in place while the Search is in
 * use.
 */
#include "game/mods/lua/lua_patterns.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstring>
#include <lua.hpp>
#include <string_view>

#include "game/mods/lua/lua_machine.h"

namespace tavrel {

namespace {

constexpr std::size_t NONE = std::string_view::npos;

// Raises a Lua error unless the value is a string or a number. A number is turned into a string
// within its slot, so the view holds as long as the slot keeps it. Zero bytes in the text count
// like others.
std::string_view text_at(lua_State* state, int index) {
    std::size_t size = 0;
    const char* const text = luaL_checklstring(state, index, &size);
    return {text, size};
}

// The tests of cctype want the value of an unsigned char, and a plain char above 127 may be
// negative.
int byte(char letter) {
    return static_cast<unsigned char>(letter);
}

// An uppercase name turns its class round: for '7' under %D the digit test is true and so is
// isupper, the two are equal, and the result is false. A name that is no class stands for itself,
// so %. fits a dot.
bool in_class(char letter, char name) {
    const int c = byte(letter);
    const auto is = [c, name](int (*test)(int)) {
        return (test(c) != 0) != (std::isupper(byte(name)) != 0);
    };
    switch (std::tolower(byte(name))) {
        case 'a':
            return is(std::isalpha);
        case 'c':
            return is(std::iscntrl);
        case 'd':
            return is(std::isdigit);
        case 'g':
            return is(std::isgraph);
        case 'l':
            return is(std::islower);
        case 'p':
            return is(std::ispunct);
        case 's':
            return is(std::isspace);
        case 'u':
            return is(std::isupper);
        case 'w':
            return is(std::isalnum);
        case 'x':
            return is(std::isxdigit);
        default:
            return letter == name;
    }
}

/// A text under a pattern. Places are indexes; NONE for no match.
class Search {
public:
    Search(lua_State* state, std::string_view text, std::string_view pattern)
        : state_(state), text_(text), pattern_(pattern) {
        // Even a search too short to fill the count in work() costs the mod one charge.
        LuaMachine::of(state).charge();
    }

    /// Where the match ends that begins here.
    std::size_t match(std::size_t at) {
        // Resetting the count is enough: open() overwrites the old entries.
        count_ = 0;
        return match(at, 0);
    }

    /// What was captured in the last match, or all of it if the pattern captures nothing and that
    /// is wanted. How many values that are.
    int push_captures(std::size_t from, std::size_t end, bool or_all) const {
        // For match("key=val", "%w+") there is no capture, so the whole "key" is handed out as one
        // value. find passes false, as it returns the places of the match anyway.
        const int count = count_ == 0 && or_all ? 1 : count_;
        luaL_checkstack(state_, count, "too many captures");
        for (int i = 0; i < count; ++i) {
            push_capture(i, from, end);
        }
        return count;
    }

    // Numbers count from 0 here. Number 0 means the whole match if the pattern captures nothing,
    // so %1 in a replacement works without brackets in the pattern. A higher number that is
    // missing raises an error, and so does a bracket that was left open.
    void push_capture(int number, std::size_t from, std::size_t end) const {
        if (number >= count_) {
            if (number != 0) {
                luaL_error(state_, "invalid capture index %%%d", number + 1);
            }
            push(text_.substr(from, end - from));
            return;
        }
        const Capture& capture = captures_[static_cast<std::size_t>(number)];
        if (capture.kind == Capture::OPEN) {
            luaL_error(state_, "unfinished capture");
        } else if (capture.kind == Capture::PLACE) {
            lua_pushinteger(state_, static_cast<lua_Integer>(capture.from) + 1);
        } else {
            push(text_.substr(capture.from, capture.length));
        }
    }

    /// Counts what has been done: now and then the mod is charged for it.
    void work(std::size_t amount = 1) {
        // Steps are gathered and charged once per 10,000. The charge can end the script right
        // here, so code behind a call of work() may not be reached.
        constexpr std::size_t AT_ONCE = 10'000;
        worked_ += amount;
        if (worked_ >= AT_ONCE) {
            worked_ = 0;
            LuaMachine::of(state_).charge();
        }
    }

private:
    // OPEN has a start but no length yet, CLOSED has both, and PLACE, written (), uses only the
    // start.
    struct Capture {
        enum Kind { OPEN, CLOSED, PLACE } kind = OPEN;
        std::size_t from = 0, length = 0;
    };

    void push(std::string_view text) const { lua_pushlstring(state_, text.data(), text.size()); }

    // Past the end this gives a zero byte, which is none of the signs that match() looks for, so
    // looking ahead needs no check of its own.
    char pattern_at(std::size_t place) const {
        return place < pattern_.size() ? pattern_[place] : '\0';
    }

    // Returns where the text ends that fits the pattern from `rule` on. Items that leave no choice
    // are taken in the loop. After a bracket or a repetition the rest of the pattern is matched by
    // a nested call, so that another choice can be tried if it fails.
    std::size_t match(std::size_t at, std::size_t rule) {
        struct Deeper {
            explicit Deeper(int& depth) : depth(depth) { ++depth; }
            ~Deeper() { --depth; }
            int& depth;
        };
        // Depth grows with the pattern and not with the text, since a nested call starts further
        // on in the pattern. The outermost call counts as 1, so 199 nested ones pass and the next
        // raises the error. This bounds the use of the native stack.
        constexpr int MAX_DEPTH = 200;
        const Deeper deeper(depth_);
        if (depth_ > MAX_DEPTH) {
            luaL_error(state_, "pattern too complex");
        }
        while (rule < pattern_.size()) {
            work();
            const char first = pattern_[rule], second = pattern_at(rule + 1);
            if (first == '(') {
                return second == ')' ? open(at, rule + 2, Capture::PLACE)
                                     : open(at, rule + 1, Capture::OPEN);
            }
            if (first == ')') {
                return close(at, rule + 1);
            }
            // Only as the last sign does it mean the end of the text. In "a$b" it goes on to the
            // default case and fits a dollar sign.
            if (first == '$' && rule + 1 == pattern_.size()) {
                return at == text_.size() ? at : NONE;
            }
            if (first == '%' && (second == 'b' || second == 'f' || std::isdigit(byte(second)))) {
                // These three have one possible outcome each, so no nested call is needed. For %0
                // the number becomes -1, which repeated_capture() refuses.
                at = second == 'b'   ? balanced(at, rule + 2)
                     : second == 'f' ? frontier(at, rule + 2)
                                     : repeated_capture(at, second - '1');
                if (at == NONE) {
                    return NONE;
                }
                // "%b()" takes four signs of the pattern, %f two and its set, a digit like %1 two.
                rule = second == 'b' ? rule + 4 : second == 'f' ? end_of_class(rule + 2) : rule + 2;
                continue;
            }
            // The sign behind the item says how often it may occur. If the pattern ends there, the
            // default case takes it once.
            const std::size_t next = end_of_class(rule);
            switch (pattern_at(next)) {
                case '*':
                    return longest(at, rule, next);
                case '+':
                    return fits(at, rule, next) ? longest(at + 1, rule, next) : NONE;
                case '-':
                    return shortest(at, rule, next);
                case '?': {
                    // With the letter comes first, as '?' takes it if it can. Without it the loop
                    // simply goes on behind the sign.
                    const std::size_t end = fits(at, rule, next) ? match(at + 1, next + 1) : NONE;
                    if (end != NONE) {
                        return end;
                    }
                    rule = next + 1;
                    break;
                }
                default:
                    if (!fits(at, rule, next)) {
                        return NONE;
                    }
                    ++at;
                    rule = next;
            }
        }
        return at;
    }

    /// Behind the single letter or set that begins there.
    std::size_t end_of_class(std::size_t rule) {
        const char first = pattern_at(rule++);
        if (first == '%') {
            if (rule >= pattern_.size()) {
                luaL_error(state_, "malformed pattern (ends with '%%')");
            }
            return rule + 1;
        }
        if (first != '[') {
            return rule;
        }
        // A '^' is stepped over before the loop, so in [^]] too the first bracket is a letter.
        rule += pattern_at(rule) == '^' ? 1 : 0;
        do { // a bracket that comes first is a letter
            work();
            if (rule >= pattern_.size()) {
                luaL_error(state_, "malformed pattern (missing ']')");
            }
            // An escaped letter is skipped together with its '%'. In [%]x] the bracket at index 2
            // therefore doesn't close the set, the one at 4 does, and the result is 5.
            rule += pattern_[rule] == '%' && rule + 1 < pattern_.size() ? 2 : 1;
        } while (pattern_at(rule) != ']');
        return rule + 1;
    }

    /// `last` is the closing bracket.
    bool in_set(char letter, std::size_t rule, std::size_t last) {
        // Any hit below returns `wanted`, and running out of the set returns the opposite, so one
        // loop serves both [abc] and [^abc].
        const bool wanted = pattern_at(rule + 1) != '^';
        rule += wanted ? 1 : 2;
        for (; rule < last; ++rule) {
            work();
            if (pattern_[rule] == '%') {
                if (in_class(letter, pattern_at(++rule))) {
                    return wanted;
                }
            } else if (pattern_at(rule + 1) == '-' && rule + 2 < last) {
                // A '-' makes a range only if something stands between it and the closing bracket.
                // In [a-] the index rule + 2 is already `last`, so both signs are taken as single
                // letters.
                if (byte(pattern_[rule]) <= byte(letter) &&
                    byte(letter) <= byte(pattern_[rule + 2])) {
                    return wanted;
                }
                rule += 2;
            } else if (pattern_[rule] == letter) {
                return wanted;
            }
        }
        return !wanted;
    }

    // Tests a single letter and takes nothing. It is false at the end of the text, which stops the
    // loops of longest() and shortest(). `next` lies behind the item, so for a set next - 1 is its
    // closing bracket.
    bool fits(std::size_t at, std::size_t rule, std::size_t next) {
        if (at >= text_.size()) {
            return false;
        }
        switch (pattern_[rule]) {
            case '.':
                return true;
            case '%':
                return in_class(text_[at], pattern_at(rule + 1));
            case '[':
                return in_set(text_[at], rule, next - 1);
            default:
                return text_[at] == pattern_[rule];
        }
    }

    // Takes as many as fit, then gives them back one by one until the rest matches. For ".*b" on
    // "abab" it takes 4, fails at the end of the text, goes back to 3, and the match ends at 4.
    std::size_t longest(std::size_t at, std::size_t rule, std::size_t next) {
        std::size_t count = 0;
        while (fits(at + count, rule, next)) {
            work();
            ++count;
        }
        for (;; --count) {
            // Zero is tested before the count goes down, as it is unsigned and would wrap.
            if (const std::size_t end = match(at + count, next + 1); end != NONE || count == 0) {
                return end;
            }
        }
    }

    // The rest of the pattern is tried first and a letter is taken only if that fails. For "a-b"
    // on "aab" the rest fails at 0 and 1, fits at 2, and the match ends at 3.
    std::size_t shortest(std::size_t at, std::size_t rule, std::size_t next) {
        for (;; ++at) {
            const std::size_t end = match(at, next + 1);
            if (end != NONE || !fits(at, rule, next)) {
                return end;
            }
        }
    }

    std::size_t open(std::size_t at, std::size_t rule, Capture::Kind kind) {
        if (count_ == static_cast<int>(captures_.size())) {
            luaL_error(state_, "too many captures");
        }
        captures_[static_cast<std::size_t>(count_++)] = {kind, at, 0};
        const std::size_t end = match(at, rule);
        // A failed attempt takes its capture back, so that the next choice starts with the old
        // count. After a success it stays for whoever pushes the captures.
        count_ -= end == NONE ? 1 : 0;
        return end;
    }

    std::size_t close(std::size_t at, std::size_t rule) {
        // Searching backwards finds the innermost open bracket: in "((a)b)" the first ')' belongs
        // to the second capture.
        int number = count_ - 1;
        while (number >= 0 && captures_[static_cast<std::size_t>(number)].kind != Capture::OPEN) {
            --number;
        }
        if (number < 0) {
            luaL_error(state_, "invalid pattern capture");
        }
        Capture& capture = captures_[static_cast<std::size_t>(number)];
        capture.kind = Capture::CLOSED;
        capture.length = at - capture.from;
        const std::size_t end = match(at, rule);
        if (end == NONE) {
            // Opened again, so that a longer or shorter text can be tried. For "(a*)a" on "aaa"
            // closing at 3 fails, and closing at 2 leaves a capture of length 2.
            capture.kind = Capture::OPEN;
        }
        return end;
    }

    // Wants the captured text once more: "(%w)%1" on "hello" captures the 'l' at 2, finds the same
    // at 3 and ends at 4. A place capture has no text and gives no match.
    std::size_t repeated_capture(std::size_t at, int number) {
        if (number < 0 || number >= count_ ||
            captures_[static_cast<std::size_t>(number)].kind == Capture::OPEN) {
            luaL_error(state_, "invalid capture index %%%d", number + 1);
        }
        const Capture& capture = captures_[static_cast<std::size_t>(number)];
        // One comparison may read the whole capture, so a long one counts for more: 6,400 bytes
        // add 100 steps.
        work(capture.length / 64);
        const bool same = capture.kind == Capture::CLOSED &&
                          text_.substr(at).starts_with(text_.substr(capture.from, capture.length));
        return same ? at + capture.length : NONE;
    }

    std::size_t balanced(std::size_t at, std::size_t rule) {
        if (rule + 1 >= pattern_.size()) {
            luaL_error(state_, "malformed pattern (missing arguments to '%%b')");
        }
        const char begin = pattern_[rule], end = pattern_[rule + 1];
        if (at >= text_.size() || text_[at] != begin) {
            return NONE;
        }
        int open = 1;
        while (++at < text_.size()) {
            work();
            // The closing sign is tested first, so that a pair of equal signs, as in %b||, ends at
            // the second one. For "%b()" on "(a(b)c)d" the count goes 1, 2, 1, 0 and the result is
            // 7.
            if (text_[at] == end) {
                if (--open == 0) {
                    return at + 1;
                }
            } else if (text_[at] == begin) {
                ++open;
            }
        }
        return NONE;
    }

    /// Stays where it is, at a place where a set begins.
    std::size_t frontier(std::size_t at, std::size_t rule) {
        if (pattern_at(rule) != '[') {
            luaL_error(state_, "missing '[' after '%%f' in pattern");
        }
        const std::size_t last = end_of_class(rule) - 1;
        // Both ends of the text count as a zero byte, so %f[%w] fits at 0 in "the": nothing of the
        // set before, a letter here.
        const char before = at == 0 ? '\0' : text_[at - 1],
                   here = at < text_.size() ? text_[at] : '\0';
        return !in_set(before, rule, last) && in_set(here, rule, last) ? at : NONE;
    }

    lua_State* const state_;
    const std::string_view text_, pattern_;
    std::array<Capture, 32> captures_;
    int count_ = 0, depth_ = 0;
    std::size_t worked_ = 0;
};

/// Where to begin, counted from 0; a negative place counts from the end.
std::size_t start_at(lua_State* state, int argument, std::size_t size) {
    // For a text of 5 letters, 2 gives 1, -2 gives 3, and -9 as well as 0 give 0. A place behind
    // the text is not cut back here, so callers have to check for it.
    const lua_Integer place = luaL_optinteger(state, argument, 1);
    const auto length = static_cast<lua_Integer>(size);
    return static_cast<std::size_t>(place > 0   ? place - 1
                                    : place < 0 ? std::max<lua_Integer>(length + place, 0)
                                                : 0);
}

int search(lua_State* state, bool places) {
    const std::string_view text = text_at(state, 1);
    std::string_view pattern = text_at(state, 2);
    std::size_t at = start_at(state, 3, text.size());
    // The place right behind the last letter is still allowed, as an empty match fits there.
    if (at > text.size()) {
        lua_pushnil(state);
        return 1;
    }
    // If the script asks for a plain search, or the pattern has none of these signs, find needs no
    // matching. One charge stands for all of it. For example, find("a.b", ".", 1, true) gives 2
    // and 2.
    if (places && (lua_toboolean(state, 4) != 0 ||
                   pattern.find_first_of("^$*+?.([%-") == std::string_view::npos)) {
        LuaMachine::of(state).charge();
        const void* const found =
            memmem(text.data() + at, text.size() - at, pattern.data(), pattern.size());
        if (found == nullptr) {
            lua_pushnil(state);
            return 1;
        }
        const lua_Integer from = static_cast<const char*>(found) - text.data();
        lua_pushinteger(state, from + 1);
        lua_pushinteger(state, from + static_cast<lua_Integer>(pattern.size()));
        return 2;
    }
    const bool anchored = pattern.starts_with('^');
    pattern.remove_prefix(anchored ? 1 : 0);
    Search search(state, text, pattern);
    // A start at text.size() is tried too, for patterns that match nothing at all. An anchored
    // pattern gets a single attempt.
    do {
        if (const std::size_t end = search.match(at); end != NONE) {
            if (!places) {
                return search.push_captures(at, end, true);
            }
            lua_pushinteger(state, static_cast<lua_Integer>(at) + 1);
            // The end needs no 1 added, since an index behind the match equals the place of its
            // last letter counted from 1. For find("hello", "l+") the indexes 2 and 4 become 3 and
            // 4.
            lua_pushinteger(state, static_cast<lua_Integer>(end));
            return search.push_captures(at, end, false) + 2;
        }
    } while (++at <= text.size() && !anchored);
    lua_pushnil(state);
    return 1;
}

int find(lua_State* state) {
    return search(state, true);
}

int match(lua_State* state) {
    return search(state, false);
}

/// Upvalues: the text, the pattern, where to go on, and where the last match ended.
int next_match(lua_State* state) {
    const std::string_view text = text_at(state, lua_upvalueindex(1));
    // A '^' is not taken off here, so in gmatch it fits only that very sign.
    Search search(state, text, text_at(state, lua_upvalueindex(2)));
    const auto last = static_cast<std::size_t>(lua_tointeger(state, lua_upvalueindex(4)));
    for (auto at = static_cast<std::size_t>(lua_tointeger(state, lua_upvalueindex(3)));
         at <= text.size(); ++at) {
        const std::size_t end = search.match(at);
        // An empty match right where the last one ended is passed over. With "%a*" on "ab" the
        // first match ends at 2, the one at 2 ends there too, and the iteration is over.
        if (end != NONE && end != last) {
            for (const int upvalue : {3, 4}) {
                lua_pushinteger(state, static_cast<lua_Integer>(end));
                lua_replace(state, lua_upvalueindex(upvalue));
            }
            return search.push_captures(at, end, true);
        }
    }
    return 0;
}

int gmatch(lua_State* state) {
    const std::size_t size = text_at(state, 1).size();
    // Called for its check alone: a wrong pattern argument fails now and not at the first step of
    // the loop.
    text_at(state, 2);
    const std::size_t start = start_at(state, 3, size);
    // Drops further arguments, so that exactly the text, the pattern and the two numbers become
    // upvalues 1 to 4.
    lua_settop(state, 2);
    lua_pushinteger(state, static_cast<lua_Integer>(std::min(start, size + 1)));
    // Read back as an unsigned size this equals NONE, which differs from the end of any match.
    lua_pushinteger(state, -1); // none yet
    lua_pushcclosure(state, next_match, 4);
    return 1;
}

/// What stands in the place of a match, by a text with %0 to %9.
void add_words(lua_State* state, luaL_Buffer& result, Search& search, std::size_t from,
               std::size_t end) {
    const std::string_view words = text_at(state, 3);
    for (std::size_t i = 0; i < words.size(); ++i) {
        // The replacement is read anew for each match, so its letters are counted as well.
        search.work();
        if (words[i] != '%') {
            luaL_addchar(&result, words[i]);
            continue;
        }
        const char sign = ++i < words.size() ? words[i] : '\0';
        if (sign == '%') {
            luaL_addchar(&result, sign);
        } else if (std::isdigit(byte(sign))) {
            if (sign == '0') {
                const std::string_view text = text_at(state, 1);
                luaL_addlstring(&result, text.data() + from, end - from);
            } else {
                search.push_capture(sign - '1', from, end);
                // The buffer may keep something of its own on the stack, so just the finished
                // string may lie above it when luaL_addvalue takes it off.
                luaL_tolstring(state, -1, nullptr); // a place is a number
                lua_remove(state, -2);
                luaL_addvalue(&result);
            }
        } else {
            luaL_error(state, "invalid use of '%%' in replacement string");
        }
    }
}

/// The same by a table or a function; what they don't know stays.
void add_answer(lua_State* state, luaL_Buffer& result, Search& search, std::size_t from,
                std::size_t end) {
    if (lua_type(state, 3) == LUA_TFUNCTION) {
        lua_pushvalue(state, 3);
        // The function has to be on the stack before push_captures() puts its arguments above it
        // and returns how many there are.
        lua_call(state, search.push_captures(from, end, true), 1);
    } else {
        search.push_capture(0, from, end);
        lua_gettable(state, 3);
    }
    if (!lua_toboolean(state, -1)) {
        // The answer, nil or false, goes off the stack before the buffer is touched, as the buffer
        // expects its own part on top.
        lua_pop(state, 1);
        luaL_addlstring(&result, text_at(state, 1).data() + from, end - from);
    } else if (!lua_isstring(state, -1)) {
        luaL_error(state, "invalid replacement value (a %s)", luaL_typename(state, -1));
    } else {
        luaL_addvalue(&result);
    }
}

int gsub(lua_State* state) {
    const std::string_view text = text_at(state, 1);
    std::string_view pattern = text_at(state, 2);
    const int kind = lua_type(state, 3);
    luaL_argexpected(
        state,
        kind == LUA_TNUMBER || kind == LUA_TSTRING || kind == LUA_TTABLE || kind == LUA_TFUNCTION,
        3, "string/function/table");
    // By default as many as there can be: one at each letter and one at the end.
    const lua_Integer most = luaL_optinteger(state, 4, static_cast<lua_Integer>(text.size()) + 1);
    const bool anchored = pattern.starts_with('^');
    pattern.remove_prefix(anchored ? 1 : 0);
    Search search(state, text, pattern);
    luaL_Buffer result;
    luaL_buffinit(state, &result);
    const auto add = kind == LUA_TTABLE || kind == LUA_TFUNCTION ? add_answer : add_words;
    std::size_t at = 0, last = NONE;
    lua_Integer count = 0;
    while (count < most) {
        search.work(); // an empty pattern takes none
        const std::size_t end = search.match(at);
        // An empty match where the last one ended doesn't count. For "%w*" on "abc" the first
        // match ends at 3, the second begins and ends there, and the loop stops with a count of 1.
        if (end != NONE && end != last) {
            ++count;
            add(state, result, search, at, end);
            at = last = end;
        } else if (at < text.size()) {
            luaL_addchar(&result, text[at++]);
        } else {
            break;
        }
        if (anchored) {
            break;
        }
    }
    // Whatever was left when the loop ended, by the limit or by an anchor, is copied unchanged.
    luaL_addlstring(&result, text.data() + at, text.size() - at);
    luaL_pushresult(&result);
    lua_pushinteger(state, count);
    return 2;
}

} // namespace

void add_pattern_functions(lua_State* state) {
    constexpr luaL_Reg FUNCTIONS[] = {
        {"find", find}, {"match", match}, {"gmatch", gmatch}, {"gsub", gsub}, {nullptr, nullptr}};
    // Functions of these names that are already in the table are replaced.
    luaL_setfuncs(state, FUNCTIONS, 0);
}

} // namespace tavrel
