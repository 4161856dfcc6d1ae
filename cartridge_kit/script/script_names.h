#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace tavrel {

/// The numbers behind the names in scripts: items, species, maps, people and so on, each kind for
/// itself. Whoever composes a cartridge fills it before the scripts are assembled.
class ScriptNames {
public:
    /// `first_event` is the number of the first event that the scripts may use.
    explicit ScriptNames(int first_event = 0) : next_event_(first_event) {
        add("person", "player", 0);
        add("person", "me", 254);
        for (int direction = 0; const char* name : {"down", "up", "left", "right"}) {
            add("direction", name, direction++);
        }
    }

    /// A kind is what the table of commands calls an operand: "item", "map", ...
    void add(const std::string& kind, const std::string& name, int number) {
        numbers_[kind][name] = number;
    }

    /// A map stands for two bytes at once.
    void add_map(const std::string& name, int group, int number) {
        add("map", name, group * 256 + number);
    }

    /// Gives an event the next free number. Events are what the game remembers about the player;
    /// naming one again changes nothing.
    void add_event(const std::string& name) {
        if (numbers_["event"].try_emplace(name, next_event_).second) {
            ++next_event_;
        }
    }

    std::optional<int> find(std::string_view kind, std::string_view name) const {
        const auto names = numbers_.find(kind);
        if (names == numbers_.end()) {
            return std::nullopt;
        }
        const auto number = names->second.find(name);
        return number == names->second.end() ? std::nullopt : std::optional(number->second);
    }

    /// All numbers that saved games keep, a line for each: whoever changes one gives old games
    /// another meaning. The last events can be left out.
    std::string numbers_in_saves(int without_events = 0) const;

    /// Whether games that were begun with those numbers go on with these: names may only have been
    /// added.
    bool keep_meaning_of(const std::string& former_numbers) const;

private:
    using Numbers = std::map<std::string, int, std::less<>>;
    std::map<std::string, Numbers, std::less<>> numbers_;
    int next_event_;
};

} // namespace tavrel
