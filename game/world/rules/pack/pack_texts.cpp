/*
 * Builds the sentences about held and registered items. Each function passes a template and its
 * names to filled, which replaces the markers and turns "|" into the page break of Gen2TextStream.
 * In the templates "\n" breaks a line within a page, so a change of wording has to place both
 * kinds of break anew.
 */
#include "game/world/rules/pack/pack_texts.h"

#include "game/core/text.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2WorldPack {

namespace {

/// Names of creatures and items, and "|" for a new page.
std::string filled(std::string_view text, std::string_view creature, std::string_view held,
                   std::string_view item = {}) {
    // All markers are passed each time; a text that lacks one is given an empty name for it.
    return fill_markers(text, {{"{creature}", creature},
                               {"{held}", held},
                               {"{item}", item},
                               {"|", Gen2TextStream::PAGE_BREAK}});
}

} // namespace

std::string hold_text(std::string_view creature, std::string_view item) {
    return filled("Made {creature}\nhold {item}.", creature, {}, item);
}

std::string ask_swap_text(std::string_view creature, std::string_view held) {
    return filled("{creature} is\nalready holding|{held}.\nSwitch items?", creature, held);
}

// held is what the creature gives up and item what it gets; both are plain strings, so a mix-up
// would compile.
std::string swap_text(std::string_view creature, std::string_view held, std::string_view item) {
    return filled("Took {creature}'s\n{held} and|made it hold\n{item}.", creature, held, item);
}

std::string took_text(std::string_view creature, std::string_view item) {
    return filled("Took {item}\nfrom {creature}.", creature, {}, item);
}

std::string not_holding_text(std::string_view creature) {
    return filled("{creature} isn't\nholding anything.", creature, {});
}

std::string registered_text(std::string_view item) {
    return filled("Registered the {item}.", {}, {}, item);
}

} // namespace tavrel::Gen2WorldPack
