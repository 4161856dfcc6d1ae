#pragma once

#include "game/render/page/naming_page.h"

namespace tavrel {

/// The first generation's keyboard: a box of letters with an arrow beside the chosen one. Null if a
/// tile is missing that it cannot do without.
std::unique_ptr<Gen2NamingPage> gen1_naming_page(const GameData& data,
                                                 std::shared_ptr<const Gen2Font> font);

} // namespace tavrel
