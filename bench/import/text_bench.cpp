/*
 * Times how a short dialogue is encoded, and how a text stream made from the same dialogue is
 * decoded again.
 */
#include <benchmark/benchmark.h>

#include "game/import/text/gen2_text.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel {
namespace {

constexpr std::string_view DIALOGUE =
    "I'm the fastest\nswimmer of the bay!\nWant to see it?\nOK, <MRLK>, let's go!";

/// What the screens do for every text that they draw.
void encode_text_for_the_font(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::DoNotOptimize(Gen2Text::encode(DIALOGUE));
    }
}
BENCHMARK(encode_text_for_the_font);

void decode_running_text(benchmark::State& state) {
    Bytes stream = Gen2Text::encode(DIALOGUE);
    // The stream needs a byte before the encoded text and one behind it. It is built once, so the
    // loop times decoding alone.
    stream.insert(stream.begin(), 0x00);
    stream.push_back(0x57);
    for (auto _ : state) {
        benchmark::DoNotOptimize(Gen2TextStream::decode(stream));
    }
}
BENCHMARK(decode_running_text);

} // namespace
} // namespace tavrel
