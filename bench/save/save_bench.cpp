// Every purchase, gift and transfer copies the whole save and looks it through.

#include <benchmark/benchmark.h>

#include "bench/compare.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/core/json.h"
#include "game/save/new_game.h"
#include "game/save/save_validator.h"
#include "game/world/state/world_spawn.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// 6 in the party and 20 in each of 14 boxes.
Gen2SaveData full_save(const GameData& data) {
    Gen2SaveData save = create_development_save(data, 0, Gen2Rules()).value();
    save.party.resize(Gen2SaveData::MAX_PARTY, save.party.front());
    for (Gen2SaveBox& box : save.boxes) {
        box.mons.resize(Gen2SaveBox::CAPACITY, save.party.front());
    }
    save.world = Gen2WorldSpawn::new_game_snapshot(data);
    return save;
}

/// Five times, against once through the stored form.
void copy_and_validate(benchmark::State& state) {
    const TestGame game(imported_cartridge("quenloe"));
    const Gen2SaveData save = full_save(*game);
    if (const Result valid = Gen2SaveValidator::validate(save, *game); !valid) {
        state.SkipWithError(valid.message.c_str());
        return;
    }
    compare(
        state, 0.2, 10,
        [&] {
            for (int i = 0; i < 5; ++i) {
                const Gen2SaveData copy = save;
                benchmark::DoNotOptimize(Gen2SaveValidator::validate(copy, *game));
            }
        },
        [&] { benchmark::DoNotOptimize(Gen2SaveData::from_record(save.to_record())); });
}
BENCHMARK(copy_and_validate);

} // namespace
} // namespace tavrel
