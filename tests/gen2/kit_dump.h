#pragma once

#include <gtest/gtest.h>

#include <initializer_list>
#include <memory>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/gen2/importer/gen2_importer.h"
#include "test_game/test_game.h"
#include "tests/import/check_faults.h"

namespace tavrel::Gen2Import {

/// What some topics of the kit write, in a dump that a test may break.
struct KitDump {
    std::shared_ptr<Gen2Layout::LayoutProfile> layout;
    Bytes bytes;

    KitDump(const char* id, std::initializer_list<Gen2Topic::Function*> topics) {
        Gen2Kit kit(id);
        for (Gen2Topic::Function* write : topics) {
            write(kit);
        }
        ComposedCartridge cartridge = kit.compose();
        EXPECT_TRUE(cartridge.ok) << cartridge.message;
        layout = std::make_shared<Gen2Layout::LayoutProfile>(kit.layout);
        bytes = std::move(cartridge.dump);
    }

    RomFile rom() const { return RomFile::from_bytes(bytes, layout->id); }

    /// Where an entry of a table of near pointers leads.
    int behind(int table, int index) const {
        return rom().near_pointer(table + index * 2, RomFile::bank_of(table));
    }

    /// The game after the part of the import that belongs to these topics.
    TestGame imported(ImportPlan plan) const {
        const RomCache cache = RomCache::in_memory();
        const auto task =
            import_task(std::make_unique<Gen2Job>(rom(), layout, cache), std::move(plan));
        const Record result = task->finish();
        EXPECT_TRUE(flag_of(result, "ok")) << layout->id << ": " << text_of(result, "message");
        return TestGame(cache);
    }
};

using Fault = CheckFault<Gen2Layout::LayoutProfile>;

inline void expect_faults(const KitDump& dump, std::initializer_list<Fault> faults) {
    expect_faults(dump.bytes, *dump.layout, std::span<const Fault>(faults.begin(), faults.size()));
}

} // namespace tavrel::Gen2Import
