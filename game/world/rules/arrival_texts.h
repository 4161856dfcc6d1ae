#pragma once

#include <string>
#include <string_view>

namespace tavrel {

class GameData;
class Gen2SaveData;

/// How screens word it that a creature has come: out of its egg, into the party, into a box. The
/// marks are those of Gen2TextStream.

/// Where a gift would go.
enum class GiftDestination { PARTY, BOX, FULL };
GiftDestination gift_destination(const Gen2SaveData& save);

/// The space keeps an empty page behind it, in which the press is heard.
inline constexpr std::string_view HUH_TEXT = "Huh?\uE000 ";
std::string hatch_text(std::string_view nickname);

std::string nickname_question(std::string_view name);
std::string caught_nickname_question(std::string_view species_name);
std::string capture_nickname_question(const GameData& data, std::string_view species_name);

/// The title of the naming screen.
std::string nickname_prompt(const GameData& data, std::string_view name);

// What follows once the name is chosen.

std::string sent_to_box_text(const GameData& data, std::string_view nickname);
std::string gen1_transferred_text(const GameData& data, std::string_view nickname,
                                  bool met_inventor);
std::string gen1_sent_to_box_text(std::string_view nickname, int box); ///< boxes count from 1
std::string gen1_got_mon_text(std::string_view player_name, std::string_view species_name);
std::string gen1_box_is_full_text();

} // namespace tavrel
