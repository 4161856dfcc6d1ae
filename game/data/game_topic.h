#pragma once

namespace tavrel {

struct CartridgeHabits;
class GameData;
class GameTables;

/// One topic of GameData: a group of accessors with a header and a source file of its own.
///
/// Accessors never fail and never write. What a cartridge lacks gives the default that the
/// accessor names, or else nothing: an empty record, list, text or run of bytes, 0, false.
class GameTopic {
public:
    GameTopic(const GameTopic&) = delete;
    GameTopic& operator=(const GameTopic&) = delete;

protected:
    explicit GameTopic(const GameData& data);
    ~GameTopic() = default;

    const GameTables& tables() const { return tables_; }
    const CartridgeHabits& habits() const { return habits_; }

    const GameData& data_; ///< for what other topics know; not to be used while it is being built

private:
    const GameTables& tables_;
    const CartridgeHabits& habits_;
};

} // namespace tavrel
