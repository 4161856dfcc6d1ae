#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <stdexcept>
#include <string>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "game/gen1/importer/gen1_importer.h"
#include "test_game/test_game.h"

namespace tavrel::Gen1Import {

/// A cartridge of the kit, in a dump that a test may break.
struct KitDump {
    std::shared_ptr<const Gen1Layout::LayoutProfile> layout;
    Bytes bytes;

    explicit KitDump(const char* id) {
        Gen1Kit kit(id);
        write_gen1(kit);
        ComposedCartridge cartridge = kit.compose();
        if (!cartridge) {
            throw std::invalid_argument(cartridge.message);
        }
        layout = std::make_shared<Gen1Layout::LayoutProfile>(kit.layout);
        bytes = std::move(cartridge.dump);
    }

    /// The same for all tests that only read it.
    static const KitDump& of(const std::string& id) {
        static std::map<std::string, KitDump> dumps;
        return dumps.try_emplace(id, id.c_str()).first->second;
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
