#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "game/gen3/field/objects/object_events.h"
#include "test_game/test_field.h"

namespace tavrel {

/// A running field on maps in memory, the camera on a cell of the first one.
class TestField {
public:
    explicit TestField(std::string_view edition, const std::vector<TestFieldMap>& maps,
                       Cell pos = {0, 0})
        : game(field_game(edition, maps)),
          events(std::make_shared<Gen3EventData>(edition)),
          camera(Gen3FieldCamera::open(game->gen3_field(), maps.at(0).events.id, pos)),
          objects(camera, events) {}

    /// An object on a cell of the map, which takes it to the grid.
    Gen3Object& add(Gen3ObjectTemplate from) {
        return objects.object(objects.spawn(from, camera->map_id()));
    }
    Gen3Object& add_player(Cell cell) {
        Gen3Object& player =
            add({.local_id = Gen3Object::PLAYER, .cell = cell, .movement_type = 11});
        player.is_player = true;
        return player;
    }

    int action(Gen3Action what, Gen3Direction direction = NOWHERE) const {
        return gen3_action(objects.group(), what, direction);
    }

    /// All that comes up in so many frames.
    Gen3Requests run(int frames = 1) {
        Gen3Requests all;
        for (int frame = 0; frame < frames; ++frame) {
            const Gen3Requests more = objects.step_movements();
            all.insert(all.end(), more.begin(), more.end());
        }
        return all;
    }

    /// Gives a movement and waits for its end; the frames that it took.
    int carry_out(Gen3Object& object, int action, int most = 1000) {
        EXPECT_TRUE(objects.hold_next(object, action)) << action;
        int frames = 0;
        while (objects.held_status(object) == Gen3Held::RUNNING && frames < most) {
            objects.step_movements();
            ++frames;
        }
        return frames;
    }

    TestGame game;
    std::shared_ptr<Gen3EventData> events;
    std::shared_ptr<Gen3FieldCamera> camera;
    Gen3ObjectEvents objects;
};

/// The first of a kind; null for none.
inline const Gen3Request* find_request(const Gen3Requests& requests, Gen3Request::Kind kind) {
    const auto found = std::ranges::find(requests, kind, &Gen3Request::kind);
    return found == requests.end() ? nullptr : &*found;
}

/// The effects that began, in order.
inline std::vector<int> effects_in(const Gen3Requests& requests) {
    std::vector<int> effects;
    for (const Gen3Request& request : requests) {
        if (request.kind == Gen3Request::Kind::FIELD_EFFECT) {
            effects.push_back(request.effect);
        }
    }
    return effects;
}

/// A meadow with room on all sides.
inline TestFieldMap meadow(int width = 20, int height = 20) {
    return TestFieldMap({0, 0}, std::vector<std::string>(static_cast<std::size_t>(height),
                                                         std::string(width, '.')));
}

/// A cell of the map as the grid counts it.
inline Cell on_grid(Cell cell) {
    return cell + Gen3MapGrid::CORNER;
}

} // namespace tavrel
