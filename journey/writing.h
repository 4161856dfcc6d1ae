#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/data/text/lettering.h"
#include "game/input/button.h"

namespace tavrel {

struct WorldStage;

/// What is written over the map, as a player reads it: in menus, on pages and in battles.
class Writing {
public:
    explicit Writing(const GameData& data);

    /// Whether something else stands there than when it last looked.
    bool look(const WorldStage& stage);

    /// Line after line, with one blank between words.
    std::string text() const;

    /// Whether a menu waits, and no text lies before it.
    bool asks() const;

    /// The press that leads the cursor to a row, A when it stands there; NONE for a row that is not
    /// in sight.
    Button way_to(std::string_view row) const;

private:
    int at(int x, int y) const;
    bool stands_at(int x, int y, ByteView letters) const;

    Lettering lettering_;
    std::map<std::uint64_t, std::uint8_t> letters_; ///< by the pixels that they blacken
    std::vector<Bytes> lines_;                      ///< a letter for each cell
    bool arrow_ = false;                            ///< blinks below a text that goes on
};

} // namespace tavrel
