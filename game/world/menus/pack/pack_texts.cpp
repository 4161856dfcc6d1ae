/*
 * Builds the pack's sentences by putting names into fixed templates. The names fill the %s marks
 * in the order in which they are listed, so a template and its list have to be changed together.
 */
#include "game/world/menus/pack/pack_texts.h"

#include "game/import/text/text_filling.h"

namespace tavrel::Gen2WorldPack {

std::string hold_text(std::string_view creature, std::string_view item) {
    return filled("Made %s\nhold %s.", {creature, item});
}

std::string ask_swap_text(std::string_view creature, std::string_view held) {
    return filled("%s is\nalready holding\uE000%s.\nSwitch items?", {creature, held});
}

std::string swap_text(std::string_view creature, std::string_view held, std::string_view item) {
    return filled("Took %s's\n%s and\uE000made it hold\n%s.", {creature, held, item});
}

// The item is named first here, against the order of the parameters: creature A and item B give
// "Took B" and "from A."
std::string took_text(std::string_view creature, std::string_view item) {
    return filled("Took %s\nfrom %s.", {item, creature});
}

std::string not_holding_text(std::string_view creature) {
    return filled("%s isn't\nholding anything.", {creature});
}

std::string registered_text(std::string_view item) {
    return filled("Registered the %s.", {item});
}

} // namespace tavrel::Gen2WorldPack
