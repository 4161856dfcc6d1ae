/*
 * Lets berry trees grow, bear and wither as minutes are handed in. advance_minutes() spends the
 * time tree by tree and calls grow() for each stage that ends; water() only leaves marks, which
 * yield_of() counts when the berries appear. An empty tree has berry 0, and numbers outside the
 * range change nothing.
 */
#include "game/gen3/field/events/berry_trees.h"

#include <bit>

namespace tavrel {

namespace {

// 71 stage lengths are a whole life: 4 to grow up and 4 with berries, then 9 rounds of 3 and 4,
// which makes 8 + 63. The tenth fall ends it.
constexpr int KNOWN_BERRIES = 43, STAGES_TO_WITHER = 71, REGROWTHS_TO_WITHER = 10,
              BERRIES_LAST = 4; ///< stages, before they fall

} // namespace

Gen3BerryTrees::Tree Gen3BerryTrees::tree(int number) const {
    return exists(number) ? trees_[static_cast<std::size_t>(number)] : Tree();
}

const Gen3Berry& Gen3BerryTrees::berry_of(const Tree& tree) const {
    // Numbers that are not known use the data of berry 1, though the tree keeps its own number.
    return data_.berry(tree.berry >= 1 && tree.berry <= KNOWN_BERRIES ? tree.berry : 1);
}

void Gen3BerryTrees::plant(int number, int berry, int stage, bool growth_enabled) {
    if (!exists(number) || stage < EMPTY || stage > BERRIES) {
        return;
    }
    Tree& tree = trees_[static_cast<std::size_t>(number)];
    // Everything else starts from zero, so a tree planted with berries counts as never watered and
    // has the smallest yield.
    tree = {.berry = Byte(berry), .stage = stage, .stop_growth = !growth_enabled};
    tree.minutes = Word(berry_of(tree).stage_minutes);
    if (stage == BERRIES) {
        tree.yield = yield_of(tree);
        tree.minutes = Word(tree.minutes * BERRIES_LAST);
    }
}

void Gen3BerryTrees::remove(int number) {
    if (exists(number)) {
        trees_[static_cast<std::size_t>(number)] = {};
    }
}

void Gen3BerryTrees::allow_growth(int number) {
    if (exists(number)) {
        trees_[static_cast<std::size_t>(number)].stop_growth = false;
    }
}

bool Gen3BerryTrees::water(int number) {
    const int stage = tree(number).stage;
    if (stage < PLANTED || stage > FLOWERING) {
        return false;
    }
    // One bit a stage, so watering twice in the same stage counts once; TALLER sets bit 2.
    trees_[static_cast<std::size_t>(number)].watered |= 1 << (stage - PLANTED);
    return true;
}

void Gen3BerryTrees::advance_minutes(int minutes) {
    if (data_.group() == Gen3Group::HAWE) {
        return;
    }
    for (Tree& tree : trees_) {
        if (tree.berry == 0 || tree.stage == EMPTY || tree.stop_growth) {
            continue;
        }
        const int duration = berry_of(tree).stage_minutes;
        if (duration == 0 || minutes >= duration * STAGES_TO_WITHER) {
            tree = {};
            continue;
        }
        for (int left = minutes; left > 0;) {
            // With stages of 60 minutes, 20 left in PLANTED and 100 passing, 80 remain at SPROUTED
            // and 20 at TALLER, which then has 40 to go.
            if (tree.minutes > left) {
                tree.minutes -= left;
                break;
            }
            left -= tree.minutes;
            tree.minutes = Word(duration);
            if (!grow(tree)) {
                break;
            }
            if (tree.stage == BERRIES) {
                tree.minutes = Word(duration * BERRIES_LAST);
            }
        }
    }
}

/// One stage on; false for a tree that is gone.
bool Gen3BerryTrees::grow(Tree& tree) {
    if (tree.stage != BERRIES) {
        if (tree.stage == FLOWERING) {
            tree.yield = yield_of(tree);
        }
        ++tree.stage;
        return true;
    }
    tree.yield = 0;
    tree.watered = 0;
    // Regrowth skips PLANTED, so a tree that has grown back can be watered in three stages at
    // most.
    tree.stage = SPROUTED;
    if (++tree.regrowth == REGROWTHS_TO_WITHER) {
        tree = {};
        return false;
    }
    return true;
}

int Gen3BerryTrees::yield_of(const Tree& tree) {
    const Gen3Berry& berry = berry_of(tree);
    const int watered = std::popcount(static_cast<unsigned>(tree.watered));
    if (watered == 0) {
        return berry.min_yield;
    }
    const int span = berry.max_yield - berry.min_yield;
    // Each watering is worth a quarter of the span, rounded. From 2 to 6 with three waterings and
    // a draw of 1, the roll is 9 and the yield 4.
    const int roll = span * (watered - 1) + random_.next() % (span + 1);
    return berry.min_yield + (roll + 2) / 4;
}

} // namespace tavrel
