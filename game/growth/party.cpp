/*
 * Checks the size of a battle side as it is created and controls which battler is on the field. A
 * switch goes through send_out, which asks can_send_out first and changes nothing if refused.
 */
#include "game/growth/party.h"

#include <algorithm>

namespace tavrel {

std::optional<Party> Party::create(std::vector<BattleMon> mons) {
    if (mons.empty() || mons.size() > MAX_SIZE) {
        return std::nullopt;
    }
    return Party(std::move(mons));
}

int Party::healthy_count() const {
    return static_cast<int>(
        std::ranges::count_if(mons_, [](const BattleMon& mon) { return !mon.is_fainted(); }));
}

int Party::first_healthy() const {
    const auto found =
        std::ranges::find_if(mons_, [](const BattleMon& mon) { return !mon.is_fainted(); });
    return found == mons_.end() ? -1 : static_cast<int>(found - mons_.begin());
}

bool Party::can_send_out(int index) const {
    // The range is tested first because operator[] does not check its index.
    return has(index) && index != active && !(*this)[index].is_fainted();
}

bool Party::send_out(int index) {
    if (!can_send_out(index)) {
        return false;
    }
    BattleMon& leaving = active_mon();
    // Saved before reset_volatile can clear it, then written over the newcomer's own count once
    // `active` has moved.
    const int confusion_turns = leaving.confusion_turns;
    leaving.reset_volatile(); // whoever was transformed takes back its own stages, so they go last
    leaving.reset_stages();
    active = index;
    active_mon().confusion_turns = confusion_turns;
    return true;
}

} // namespace tavrel
