/*
 * Turns conditions into short text, into requirement records and back, and treats lists of them as
 * sets. FORMS pairs each kind that has a single number with its letter and record key, and
 * parse(), text(), of_requirement() and requirement() all search it; scenes and blocks, which
 * carry a map as well, are not in it. What cannot be read becomes the empty condition, which is
 * false as a bool.
 */
#include "game/world/catalogue/condition.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace tavrel {

namespace {

using Kind = Condition::Kind;

struct Form {
    Kind kind;
    char code;
    std::string_view key; ///< in a requirement
};
constexpr Form FORMS[] = {
    {Kind::ITEM, 'i', "item"},       {Kind::ENGINE, 'f', "engine_flag"},
    {Kind::EVENT, 'e', "event"},     {Kind::TOGGLE, 't', "toggle"},
    {Kind::BADGES, 'b', "badges"},   {Kind::OWNED, 'o', "owned"},
    {Kind::SPECIAL, 'x', "special"},
};

/// The numbers of a text such as "24:7=1"; false unless there are exactly as many.
bool read_numbers(std::string_view text, std::span<int> numbers) {
    const char* at = text.data();
    const char* end = at + text.size();
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        // For "24:7=1" the loop reads 24, steps over ':', reads 7, steps over '=' and reads 1.
        // Either sign is taken at either place.
        if (i > 0 && (at == end || (*at != ':' && *at != '='))) {
            return false;
        }
        const auto [next, error] = std::from_chars(i > 0 ? at + 1 : at, end, numbers[i]);
        if (error != std::errc()) {
            return false;
        }
        at = next;
    }
    // Text left over makes the whole invalid: "7x" read as one number stops at the x.
    return at == end;
}

} // namespace

Condition Condition::parse(std::string_view text) {
    const bool negated = text.starts_with('!');
    text.remove_prefix(negated ? 1 : 0);
    // The shortest condition has three characters, as in "i:5".
    if (text.size() < 3 || text[1] != ':') {
        return {};
    }
    const char code = text[0];
    const std::string_view rest = text.substr(2);
    Condition read;
    // An 's' or 'c' with bad numbers falls through to the search in FORMS, which has neither
    // letter, so the result stays empty.
    if (std::array<int, 3> scene{}; code == 's' && read_numbers(rest, scene)) {
        read = Condition::scene({scene[0], scene[1]}, scene[2]);
    } else if (std::array<int, 4> block{}; code == 'c' && read_numbers(rest, block)) {
        read = Condition::block({block[0], block[1]}, {block[2], block[3]});
    } else if (const auto* form = std::ranges::find(FORMS, code, &Form::code);
               form != std::end(FORMS)) {
        std::array<int, 1> number{};
        read = read_numbers(rest, number) ? Condition(form->kind, number[0]) : Condition();
    }
    // The empty condition is not negated: its bits would then be the sign alone, and it would pass
    // for a condition.
    return read && negated ? !read : read;
}

std::string Condition::text() const {
    std::string text = negated() ? "!" : "";
    const std::string place = std::to_string(map().group) + ':' + std::to_string(map().number);
    if (kind() == Kind::SCENE) {
        return text + "s:" + place + '=' + std::to_string(value());
    }
    if (kind() == Kind::BLOCK) {
        return text + "c:" + place + ':' + std::to_string(cell().x) + ':' +
               std::to_string(cell().y);
    }
    const auto* form = std::ranges::find(FORMS, kind(), &Form::kind);
    return form == std::end(FORMS) ? "" : text + form->code + ':' + std::to_string(number());
}

Condition Condition::of_requirement(const Record& requirement) {
    if (const List& scene = list_of(requirement, "scene"); scene.size() == 3) {
        return Condition::scene({as_small_int(scene[0]), as_small_int(scene[1])},
                                as_small_int(scene[2]));
    }
    Condition read;
    for (const Form& form : FORMS) {
        if (has(requirement, form.key)) {
            // If a record has several of the keys, the last one in the order of FORMS wins.
            read = Condition(form.kind, small_int_of(requirement, form.key));
        }
    }
    return read && flag_of(requirement, "clear") ? !read : read;
}

Record Condition::requirement() const {
    if (kind() == Kind::SCENE) {
        return {{"scene", List{map().group, map().number, value()}}};
    }
    Record requirement;
    const auto* form = std::ranges::find(FORMS, kind(), &Form::kind);
    if (form != std::end(FORMS)) {
        requirement[form->key] = number();
    }
    if (negated()) {
        requirement["clear"] = true;
    }
    return requirement;
}

bool holds(const Conditions& set, Condition condition) {
    return std::ranges::find(set, condition) != set.end();
}

void add_once(Conditions& set, Condition condition) {
    if (!holds(set, condition)) {
        set.push_back(condition);
    }
}

bool intersect(Conditions& set, const Conditions& other) {
    // What remains keeps its order; the order of the other set plays no part.
    return std::erase_if(set, [&](Condition condition) { return !holds(other, condition); }) > 0;
}

} // namespace tavrel
