#pragma once

#include <memory>

namespace tavrel {

class GameData;
class Gen2SaveStore;
class MenuScreen;
class Gen2SaveData;
struct Services;

/// The boxes of a save that lies in its slot, outside of play: creatures of the party are put into
/// the first one. Every change is written at once, and nothing sounds. Null where the edition's
/// maps are missing. What is handed in must live longer.
std::unique_ptr<MenuScreen> open_stored_boxes(const Services& services, const GameData& data,
                                              Gen2SaveStore& store, Gen2SaveData& save);

} // namespace tavrel
