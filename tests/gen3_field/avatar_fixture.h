#pragma once

#include <algorithm>
#include <map>
#include <utility>

#include "game/gen3/field/player/avatar.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {

/// A player on a map in memory, moved by its buttons. It begins on the `@` of the map, which is
/// ordinary land, and looks south.
class PlayedField : public TestField {
public:
    explicit PlayedField(std::string_view edition, TestFieldMap map, int gender = 0)
        : TestField(edition, {with_start(map)}),
          avatar(Gen3Avatar::open(objects, on_grid(start_of(map)), SOUTH, gender)) {
        objects.spawn_in_view();
        press(0, 2); // the ground under all is known, and the player has control
    }

    /// What happens within a frame, in the field's order.
    void frame(int held) {
        const auto tell = [this](const Gen3Requests& more) {
            told.insert(told.end(), more.begin(), more.end());
        };
        avatar->update_tile_state();
        if (!events->controls_locked) {
            tell(avatar->step(gen3_pad_direction(held), held & ~held_, held));
        }
        tell(avatar->step_movement_tasks());
        tell(objects.step_movements(avatar->dashing(),
                                    avatar->tile_state() == Gen3Player::Tile::CENTER));
        held_ = held;
    }

    void press(int keys, int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            frame(keys);
        }
    }

    /// The frames that each cell takes on the way over so many of them.
    std::vector<int> paces(int keys, int cells, int most = 300) {
        std::vector<int> all;
        int frames = 0;
        for (Cell last = cell(); static_cast<int>(all.size()) <= cells && most > 0; --most) {
            frame(keys);
            if (cell() != last) {
                last = cell();
                all.push_back(std::exchange(frames, 0));
            }
            ++frames;
        }
        if (!all.empty()) {
            all.erase(all.begin()); // what came before the first step
        }
        return all;
    }

    /// Without buttons until the player is free; how long that took.
    int settle(int most = 1000) {
        int frames = 0;
        do {
            frame(0);
        } while (++frames < most && (events->controls_locked || avatar->body().prevent_step ||
                                     objects.held_status(player()) == Gen3Held::RUNNING));
        frame(0); // it has noticed
        return frames;
    }

    Gen3Object& player() { return avatar->object(); }
    Cell cell() { return player().current - Gen3MapGrid::CORNER; }

    /// The sounds since somebody last asked.
    std::vector<std::string_view> sounds() {
        std::vector<std::string_view> names;
        for (const Gen3Request& request : std::exchange(told, {})) {
            if (request.kind == Gen3Request::Kind::SOUND) {
                names.push_back(request.name);
            }
        }
        return names;
    }
    bool heard(Gen3Request::Kind kind) const { return find_request(told, kind) != nullptr; }

    std::unique_ptr<Gen3Avatar> avatar;
    Gen3Requests told;

private:
    static TestFieldMap with_start(TestFieldMap map) {
        map.letters.try_emplace('@');
        return map;
    }
    static Cell start_of(const TestFieldMap& map) {
        for (std::size_t y = 0; y < map.rows.size(); ++y) {
            if (const auto x = map.rows[y].find('@'); x != std::string::npos) {
                return {static_cast<int>(x), static_cast<int>(y)};
            }
        }
        return {};
    }

    int held_ = 0;
};

} // namespace tavrel
