#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "game/data/overlay/content_overlay.h"

namespace tavrel {

class GameData;
struct ModDesk;

/// A field that rows of a kind have, for the people who write mods.
struct ContentField {
    ContentKind kind;
    const char* name;
    const char* parts; ///< of a record: its own fields, as "front=, back="
    const char* help;
};
std::span<const ContentField> content_fields();

/// Nothing is refused for a slip of the pen, but the log tells of it: fields that no such row
/// has...
void advise_on_fields(ModDesk& desk, const std::string& mod, ContentKind kind, std::int64_t number,
                      const Record& fields);

/// ...and patches of what the cartridge does not have.
void advise_on_row(ModDesk& desk, const std::string& mod, ContentKind kind, std::int64_t number,
                   const GameData& data);
void advise_on_rows(ModDesk& desk, const Gen2ContentOverlay& overlay, const GameData& data);

} // namespace tavrel
