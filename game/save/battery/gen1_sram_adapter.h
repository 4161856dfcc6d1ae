#pragma once

#include "game/save/battery/sram_adapter.h"
#include "game/save/battery/sram_bytes.h"

namespace tavrel {

/// The first generation's half of Gen2SramAdapter, which calls it after its own checks: the whole
/// game comes across.
namespace Gen1SramAdapter {

/// Whether the file is a sound one of this generation. Its sum is but a byte, so the party must
/// make sense, too.
bool is_battery(const SramBytes& file);

Gen2SramAdapter::Imported import_bytes(const GameData& data, int slot, ByteView file);
Gen2SramAdapter::Exported export_bytes(const GameData& data, const Gen2SaveData& save,
                                       ByteView file);

} // namespace Gen1SramAdapter

} // namespace tavrel
