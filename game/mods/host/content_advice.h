#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "game/data/overlay/content_overlay.h"

namespace tavrel {

class GameData;
class GameLibrary;
struct ModDesk;

/// A field that rows of a kind have, for the people who write mods.
struct ContentField {
    ContentKind kind;
    const char* name;
    const char* parts; ///< of a record: its own fields, as "front=, back="
    const char* help;
    int letters = 0; ///< that a name may have: a longer one runs over its box
};
std::span<const ContentField> content_fields();

/// "species 25" or "grass 24:3".
std::string row_name(ContentKind kind, std::int64_t number);

/// Nothing is refused for a slip of the pen, but the log tells of it: fields that no such row has,
/// or that hold something of another kind...
void advise_on_fields(ModDesk& desk, const std::string& mod, ContentKind kind, std::int64_t number,
                      const Record& fields);

/// ...and changed rows that the cartridge does not have, or that name what there is not. What is
/// changed next may put that right, so this waits until the mods have had their say.
void advise_on_row(ModDesk& desk, const Gen2ContentOverlay& overlay, ContentKind kind,
                   std::int64_t number, const GameData& data);
void advise_on_text(ModDesk& desk, const std::string& mod, const std::string& run,
                    const std::string& name, const GameData& data);

/// Looks through all that mods have changed before there was a cartridge.
void advise_on_patches(ModDesk& desk, const GameLibrary& library, const GameData& data);

/// An item in none of the pack's pockets is received, and found nowhere.
void advise_on_pockets(ModDesk& desk, const Gen2ContentOverlay& overlay, const GameData& data,
                       std::span<const int> pockets);

} // namespace tavrel
