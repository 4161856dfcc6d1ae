#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "game/render/page/films/figure.h"
#include "game/render/picture/object_painter.h"
#include "game/world/cutscenes/frameset.h"

namespace tavrel {

/// A movie's actors, in the handheld's places for them. Each has its `place` in a frameset, and is
/// `gone` in the frame after its last.
template <typename Actor>
using Actors = std::array<std::optional<Actor>, 10>;

/// Lets all of them act for a frame and answers what is seen of them. `act(actor)` moves one and
/// gives its frameset; `at(actor)` tells where it then is. Once the handheld's objects are used up,
/// whoever comes later stands still.
template <typename Actor, typename Act, typename At>
std::vector<PlacedFigure> act_for_a_frame(Actors<Actor>& actors, std::span<const Figure> figures,
                                          const Act& act, const At& at) {
    for (std::optional<Actor>& actor : actors) {
        if (actor && actor->gone) {
            actor.reset();
        }
    }
    std::vector<PlacedFigure> shown;
    int room = ObjectPainter::MOST_OBJECTS;
    for (std::optional<Actor>& actor : actors) {
        if (!actor || room <= 0) {
            continue;
        }
        const Frameset& frames = act(*actor);
        if (!actor->place.advance(frames)) {
            actor.reset();
            continue;
        }
        const FigureFrame& frame = actor->place.shown;
        shown.push_back({frame.figure, at(*actor), frame.flips});
        room -= figures[static_cast<std::size_t>(frame.figure)].size();
    }
    return shown;
}

} // namespace tavrel
