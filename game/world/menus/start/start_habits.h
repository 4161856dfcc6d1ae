#pragma once

#include "game/world/menus/start/save_prompt.h"
#include "game/world/menus/start/start_rows.h"

namespace tavrel {

/// In what the START menus of the editions differ. Their words stand with the rows.
struct StartHabits {
    static const StartHabits& of(const GameData& data);

    Gen2WorldStartMenu::Column<std::string_view> Gen2WorldStartMenu::StartRow::*word;
    bool lists_empty_party;
    bool closing_is_heard;
    bool shows_safari; ///< beside the list: its steps and balls

    // Saving

    Gen2SavePrompt::Kind saving;
    bool list_stays;           ///< behind the questions
    bool refusal_closes_menu;  ///< otherwise the list comes back
    bool always_counts_caught; ///< otherwise only for those who have the index
};

} // namespace tavrel
