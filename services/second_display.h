#pragma once

namespace tavrel {

class GameData;
class Gen2SaveData;
class Gen2WorldAPI;

/// What a second display shows while a game runs.
class SecondDisplay {
public:
    virtual ~SecondDisplay() = default;

    /// The running game, or three nulls when it ends.
    virtual void set_world(const GameData* data, Gen2WorldAPI* world, Gen2SaveData* save) = 0;

    /// Once in every tick of the display, of so many seconds; draws only if something has changed.
    virtual void refresh(double seconds) = 0;
};

} // namespace tavrel
