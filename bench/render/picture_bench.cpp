/*
 * Times the steps between game data and a finished picture: colouring pages of shades, printing
 * text, stacking map layers and rendering a Gen1Lcd. Each benchmark builds its input before its
 * loop, so that only the step itself is measured. The conversion with one palette goes through
 * compare() and has a limit; the others are plain timings. BENCHMARK_MAIN at the end supplies
 * main().
 */
#include <benchmark/benchmark.h>

#include "bench/compare.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/render/gen1/gen1_lcd.h"
#include "game/render/host/screen_host.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/text_box.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

const Palette PALETTE{WHITE, {0.7F, 0.7F, 0.7F, 1}, {0.3F, 0.3F, 0.3F, 1}, BLACK};

// The shades are drawn between 0 and 3 because each is an index into a palette of four colours.
PixelBuffer noisy_page() {
    PixelBuffer page(ScreenHost::WIDTH, ScreenHost::HEIGHT);
    Random random;
    for (std::uint8_t& shade : page.pixels) {
        shade = static_cast<std::uint8_t>(random.between(0, 3));
    }
    return page;
}

/// Against copying what comes of it.
void convert_with_one_palette(benchmark::State& state) {
    const PixelBuffer page = noisy_page();
    // Converted once in advance, so that the second side below pays for the copy alone.
    const Picture converted = Gen2PicImage::from_indices(page, PALETTE);
    compare(
        state, 2, 20,
        [&] {
            Picture picture = Gen2PicImage::from_indices(page, PALETTE);
            benchmark::DoNotOptimize(picture.pixels.data());
        },
        [&] {
            Picture copy = converted;
            benchmark::DoNotOptimize(copy.pixels.data());
        });
}
BENCHMARK(convert_with_one_palette);

void convert_with_cell_palettes(benchmark::State& state) {
    const PixelBuffer page = noisy_page(), slots(20, 18, 3);
    // All eight palettes are equal: the cost of choosing one per cell is measured, while the
    // colours do not depend on the choice.
    const std::vector<Palette> palettes(8, PALETTE);
    for (auto _ : state) {
        Picture picture = Gen2PicImage::from_attributes(page, slots, palettes);
        benchmark::DoNotOptimize(picture.pixels.data());
    }
}
BENCHMARK(convert_with_cell_palettes);

/// A frame in which a letter has appeared, drawn and converted.
void print_a_letter(benchmark::State& state) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    Gen2TextBox box(services.services, *game);
    box.visible = true;
    box.letter_frames = 1;
    for (auto _ : state) {
        // A text shown to its end would leave nothing to print, so it begins again; that pass also
        // pays for show_text().
        if (!box.is_revealing()) {
            box.show_text("The evening boat is late again.");
        }
        box.advance_frame();
        benchmark::DoNotOptimize(box.layer());
    }
}
BENCHMARK(print_a_letter);

/// A host zoomed far out: what it costs is its layers, not its 33 million pixels.
void frame_of_map_chunks(benchmark::State& state) {
    ScreenHost host;
    host.set_zoom_step(-99);
    // One picture shared by all 135 layers, so its pixels exist once.
    const SharedPicture chunk = share(Picture(512, 512));
    for (auto _ : state) {
        host.begin({1920, 1080}, true);
        for (int i = 0; i < 15 * 9; ++i) {
            Layer layer;
            layer.picture = chunk;
            // Fifteen chunks to a row: number 16 lands in column 1 of row 1, at 512, 512.
            layer.x = i % 15 * 512;
            layer.y = i / 15 * 512;
            host.display_map(layer);
        }
        benchmark::DoNotOptimize(host.frame());
    }
}
BENCHMARK(frame_of_map_chunks);

void render_the_video_chip(benchmark::State& state) {
    Gen1Lcd lcd;
    lcd.cvk = state.range(0) != 0;
    // The slots are filled once and stay as they are, so each pass renders the same sprites.
    for (int slot = 0; slot < Gen1Lcd::OAM_SLOTS; ++slot) {
        lcd.set_sprite(slot, 16 + slot * 3, 8 + slot * 4, slot, 0);
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(lcd.render());
    }
}
BENCHMARK(render_the_video_chip)->Arg(0)->Arg(1);

} // namespace
} // namespace tavrel

BENCHMARK_MAIN();
