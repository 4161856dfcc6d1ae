#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace tavrel {

class StagedGame;

/// What somebody wants of a situation: values in the order of its arguments, and the usual ones for
/// the rest.
class StagingWishes {
public:
    StagingWishes(std::string_view arguments, const std::vector<std::string>& given);

    std::string word(std::string_view argument) const;
    int number(std::string_view argument) const;
    bool flag(std::string_view argument) const { return number(argument) != 0; }

private:
    std::map<std::string, std::string, std::less<>> values_;
};

/// A moment of the game that can be put on the screen by its name.
struct Situation {
    std::string_view name;
    std::string_view arguments; ///< with their usual values: "species=16 level=5"
    std::string_view what;      ///< one line for the list
    void (*stage)(StagedGame& game, const StagingWishes& with);
    int frames = 60;      ///< after which there is something to see
    bool goes_on = false; ///< staged once more, it goes one step further
};

/// All of them, topic by topic.
std::vector<Situation> situations();

} // namespace tavrel
