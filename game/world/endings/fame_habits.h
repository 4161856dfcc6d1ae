#pragma once

#include <cstddef>

#include "game/render/page/films/hall_of_fame_page.h"

namespace tavrel {

class GameData;

/// In what the halls of fame of the two generations differ.
struct FameHabits {
    static const FameHabits& of(const GameData& data);

    // The teams.

    std::size_t teams_kept;
    int most_wins;                   ///< that are counted
    bool machine_begins_with_oldest; ///< otherwise with the newest

    // The show for a new champion.

    FamePage::Kind opening;
    bool pages_unfold;         ///< a picture slides in, the words follow, and all fades away
    bool cries_are_heard_out;  ///< before a page's time begins
    bool types_are_told;       ///< otherwise gender, colour and form are seen
    bool page_wears_creature;  ///< its colours; otherwise only the picture has any
    bool picture_lies_on_page; ///< which is clear otherwise, and lies above
    bool text_is_plain;        ///< in the first of the frames, and as fast as if A were held
};

} // namespace tavrel
