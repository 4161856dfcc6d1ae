/*
 * Feeds arbitrary bytes to the text codecs of both generations and demands a few properties of
 * what comes back. The stream decoder runs first; its text goes through the sound splitter and, if
 * the encoder takes it, through a round trip of encoding and decoding. One context serves these
 * steps and is changed between them, so their order counts.
 */
#include "cartridge_kit/script/text_encoder.h"
#include "game/core/text.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"
#include "game/import/text/text_filling.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    return {{0x01, 0x00, 0x52, 0x7F, 0x51, 0x88, 0xD2, 0x50, 0x01, 0x73, 0xD0, 0x0B, 0x15, 0x50},
            {0x00, 0x17, 0x03, 0x40, 0x01, 0x00, 0x87, 0x4F, 0x88, 0x5F, 0x49, 0x58},
            {0x01, 0x14, 0x02, 0x0C, 0x03, 0x16, 0x06, 0x00, 0x01, 0x06, 0x50, 0x50, 0x87, 0x50}};
}

} // namespace tavrel

using namespace tavrel;

/// The first byte picks the generation. Far texts lead back into the same bytes, so that they can
/// call themselves.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const ByteView input{data, size};
    TextContext context;
    // An even first byte gives generation 1, an odd one 2; empty input has no byte to read and
    // gets 2.
    context.generation = size ? data[0] % 2 + 1 : 2;
    context.player = "<PLAYER>";
    // The bank is ignored and the address cut to the input's size, because subspan must not start
    // beyond the end.
    context.far = [&](BankedAddress at) {
        return input.subspan(std::min(size, static_cast<std::size_t>(at.address)));
    };
    const DecodedText decoded = Gen2TextStream::decode(input, 1, context);
    demand(!decoded.ok || decoded.bytes <= static_cast<std::int64_t>(size));
    // A text that calls itself could grow without end, hence the demand for less than 262144
    // characters.
    demand(decoded.text.size() < 1u << 18 && is_sound_text(decoded.text));

    const SplitText split = Gen2TextStream::split_sounds(decoded.text);
    for (const TextBeat& beat : split.beats) {
        demand(beat.at <= static_cast<int>(split.text.size()));
    }
    Gen2TextStream::fill_context(text_of_bytes(input), context);
    filled(text_of_bytes(input), {"<RAM_", 1, "%s"}, {{"<", "<"}});

    // What the encoder takes, the decoder gives back, if it is not so long that it is cut.
    const EncodedText encoded = encode_text(decoded.text, context.generation);
    if (encoded.ok && decoded.text.size() < 1u << 15) {
        context.player.reset();
        // The encoded bytes carry no generation byte in front, so 0 stands where the first decode
        // had 1.
        const DecodedText again = Gen2TextStream::decode(encoded.bytes, 0, context);
        demand(again.ok && again.text == decoded.text);
    }

    // The signed byte lets offsets from -128 to 127 reach the decoders, before the data as well as
    // behind it.
    const std::int64_t offset = size > 2 ? static_cast<std::int8_t>(data[1]) : 0;
    demand(Gen1Text::decode_dex_pages(input, offset, size).size() <= size + 1);
    Gen1Text::decode_sequence(input, offset, 100, 11);
    Gen2Text::decode_sequence(input, offset, 100, 11);
    Gen2Text::encode(text_of_bytes(input), Gen2Text::FONT_BATTLE_EXTRA);
    Gen1Text::encode(text_of_bytes(input));
    return 0;
}
