#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/field/runner.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

/// Cuts the grass around the player, or the tree in front of him.
///
/// set_up() says what there is to be cut from where the player stands; start() then cuts the grass,
/// and blades of it fly off for half a second. A tree is cut by its own script.
class Gen3CutGrass : public Gen3FieldRunner {
public:
    static constexpr int HYPER_CUTTER = 52; ///< the ability that cuts a wider square in Thessol

    /// The objects have to live on.
    explicit Gen3CutGrass(Gen3ObjectEvents& objects) : objects_(objects) {}

    /// Gen3Effect::CUT_AROUND, Gen3Effect::CUT_TREE or -1 where nothing can be cut. `ability` is
    /// that of the creature that cuts.
    int set_up(const Gen3Object& player, int ability = 0);

    bool start(const Start& start, Gen3Requests& requests) override;
    bool active() const override { return !blades_.empty(); }
    int effect() const override { return Gen3Effect::CUT_GRASS; }
    void animate(Gen3Requests& requests) override;

private:
    struct Blade {
        std::shared_ptr<Gen3PictureSprite> sprite;
        int angle = 0, radius = 0, speed = 0, frame = 0;
        bool started = false;
    };

    /// Which cells around the player are to be cut, row by row.
    static constexpr int MARKS = 5;
    class Marks {
    public:
        bool& at(Cell offset) {
            return marks_[static_cast<std::size_t>(offset.y + MARKS / 2)]
                         [static_cast<std::size_t>(offset.x + MARKS / 2)];
        }

    private:
        std::array<std::array<bool, MARKS>, MARKS> marks_{};
    };

    bool is_level(Cell cell) const;
    bool is_hawe_grass(Cell cell) const;
    bool mark_around(Cell middle);
    bool mark(Cell middle, Cell offset);
    void mow(Cell cell);
    void mend_edges(Cell middle);
    void change_root(Cell cell, bool rooted);
    void launch(const Gen3Object& player);
    void end(Gen3Requests& requests);

    Gen3ObjectEvents& objects_;
    bool opens_hole_ = false;
    int elevation_ = 0; ///< only grass on the player's own level is cut
    int side_ = 3;      ///< of the square
    Marks marks_;
    int player_ = -1; ///< his slot
    Point origin_;    ///< from where the blades fly
    std::vector<Blade> blades_;
};

} // namespace tavrel
