/*
 * Picks a trade text's name from the edition's flat table, rejecting unknown dialogues but
 * clamping the set.
 */
#include "game/gen2/layout/creatures/trades.h"

#include <algorithm>
#include <span>

#include "game/import/layout/shared_content.h"

namespace tavrel::Gen2Layout {

std::string_view trade_text_name(bool quenloe, int dialogue, int set) {
    std::span<const std::string_view> names = TRADE_TEXTS_BELVAN_CORRITH;
    if (quenloe) {
        names = TRADE_TEXTS;
    }
    const int sets = static_cast<int>(names.size()) / SharedContent::TRADE_TEXTS_PER_SET;
    if (dialogue < 0 || dialogue >= SharedContent::TRADE_TEXTS_PER_SET) {
        return {};
    }
    // With 4 sets, dialogue 3 and set 9 give 3 * 4 + 3 = 15, "complete_3".
    return names[static_cast<std::size_t>(dialogue * sets + std::clamp(set, 0, sets - 1))];
}

} // namespace tavrel::Gen2Layout
