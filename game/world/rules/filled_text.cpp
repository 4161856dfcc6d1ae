/*
 * Puts names into a text by way of memory addresses: a place is resolved to its address, the name
 * is stored under it in a context, and the text stream is filled from that context.
 */
#include "game/world/rules/filled_text.h"

#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel {

std::string filled_text(const GameData& data, std::string_view run, std::string_view text,
                        std::initializer_list<MemoryName> names) {
    const TextData& texts = data.texts();
    const std::vector<int> buffers = texts.string_buffer_addresses();
    // A list that is too short gives -1, which the loop skips like any other place without an
    // address.
    const int buffer = Gen2Layout::STRING_BUFFER_1 < std::ssize(buffers)
                           ? buffers[Gen2Layout::STRING_BUFFER_1]
                           : -1;
    TextContext context;
    for (const auto& [place, name] : names) {
        const int address =
            place == MemoryName::STRING_BUFFER ? buffer : texts.special_text_ram(place);
        if (address >= 0) {
            context.ram[address] = name;
        }
    }
    return Gen2TextStream::fill_context(texts.special_text(run, text), context);
}

} // namespace tavrel
