#pragma once

#include <gtest/gtest.h>

#include <initializer_list>
#include <memory>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "game/gen1/importer/gen1_importer.h"
#include "test_game/test_game.h"

namespace tavrel::Gen1Import {

/// What some topics of the kit write, in a dump that a test may break.
struct KitDump {
    std::shared_ptr<Gen1Layout::LayoutProfile> layout;
    Bytes bytes;

    KitDump(const char* id, std::initializer_list<Gen1Topic::Function*> topics) {
        Gen1Kit kit(id);
        for (Gen1Topic::Function* write : topics) {
            write(kit);
        }
        ComposedCartridge cartridge = kit.compose();
        EXPECT_TRUE(cartridge.ok) << cartridge.message;
        layout = std::make_shared<Gen1Layout::LayoutProfile>(kit.layout);
        bytes = std::move(cartridge.dump);
    }

    RomFile rom() const { return RomFile::from_bytes(bytes, layout->id); }

    /// The game after the part of the import that belongs to these topics.
    TestGame imported(ImportPlan plan) const {
        const RomCache cache = RomCache::in_memory();
        const auto task =
            import_task(std::make_unique<Gen1Job>(rom(), layout, cache), std::move(plan));
        const Record result = task->finish();
        EXPECT_TRUE(flag_of(result, "ok")) << layout->id << ": " << text_of(result, "message");
        return TestGame(cache);
    }
};

} // namespace tavrel::Gen1Import
