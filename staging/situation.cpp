/*
 * Turns a row's arguments and the words somebody gave into named values, and joins the topics'
 * tables into one list. Values are kept as text and read as numbers on request.
 */
#include "staging/situation.h"

#include "game/core/text.h"
#include "staging/topics.h"

namespace tavrel {

StagingWishes::StagingWishes(std::string_view arguments, const std::vector<std::string>& given) {
    std::size_t place = 0;
    for (const std::string& argument : split_text(arguments, ' ')) {
        const std::size_t name_end = argument.find('=');
        if (name_end == std::string::npos) {
            continue; // there are none
        }
        // Given words go by position, and an empty one keeps the usual value: for "species=16
        // level=5", an empty word and "7" make species 16 and level 7. Words beyond the last
        // argument are ignored.
        values_[argument.substr(0, name_end)] = place < given.size() && !given[place].empty()
                                                    ? given[place]
                                                    : argument.substr(name_end + 1);
        ++place;
    }
}

std::string StagingWishes::word(std::string_view argument) const {
    const auto value = values_.find(argument);
    return value == values_.end() ? std::string() : value->second;
}

int StagingWishes::number(std::string_view argument) const {
    return static_cast<int>(number_of_text(word(argument)));
}

std::vector<Situation> situations() {
    std::vector<Situation> all;
    for (const auto topic :
         {staging::on_the_map, staging::field_moves, staging::start_menu, staging::services,
          staging::events, staging::minigames, staging::battles}) {
        const std::span<const Situation> rows = topic();
        all.insert(all.end(), rows.begin(), rows.end());
    }
    return all;
}

} // namespace tavrel
