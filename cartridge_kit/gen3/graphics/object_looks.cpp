/*
 * Gathers what the map objects look like and lays down the animations that play their pictures.
 * Both halves depend on one order of pictures: for whoever walks, 0 to 2 stand facing down, up and
 * left, and 3 to 8 are two strides for each of these ways, while right is left mirrored.
 * read_object_looks joins the people, the player's extra looks and the things. sequences_of knows
 * the habit alone, so a look must bring every picture that its habit points at.
 */
#include "cartridge_kit/gen3/graphics/object_looks.h"

#include <algorithm>

#include "cartridge_kit/gen3/graphics/people.h"
#include "cartridge_kit/gen3/graphics/plants.h"
#include "cartridge_kit/gen3/graphics/wide_graphics.h"
#include "cartridge_kit/land/walkers.h"

namespace tavrel {

namespace {

// Sides 0 to 3 are down, up, left and right. Side 3 stands on picture 2 and strides on 3 + 2 * 2 =
// 7 and 8, so it plays 7, 2, 8, 2, mirrored.
std::vector<SpriteStep> walk(int side, int frames) {
    const bool mirrored = side == 3;
    const int stands = mirrored ? 2 : side, step = 3 + 2 * stands;
    return {{step, frames, mirrored},
            {stands, frames, mirrored},
            {step + 1, frames, mirrored},
            {stands, frames, mirrored}};
}

// Fills the list up to count with stand, stride, stand. The side comes from the length of the
// list, so that has to be a multiple of four on entry for the sides to start with down.
void add_ends(std::vector<SpriteSequence>& sequences, std::size_t count) {
    while (sequences.size() < count) {
        const int side = static_cast<int>(sequences.size() % 4);
        std::vector<SpriteStep> steps = walk(side, 4);
        sequences.push_back({{steps[1], steps[0], steps[1]}, false});
    }
}

/// The legs give way to what carries them.
PixelBuffer riding(const PixelBuffer& person, const PixelBuffer& below, int rise) {
    constexpr int SIDE = 32, LEGS = 28;
    PixelBuffer picture(SIDE, SIDE);
    const int left = (SIDE - person.width) / 2, top = SIDE - below.height;
    // One row of the person reaches into the carrier, so that no gap shows between them. Below a
    // carrier 8 high, top is 24 and the 28 rows land on -3 to 24; the three lost at the top lie
    // above the head, which starts at row 11.
    picture.blit(person, {0, 0, person.width, LEGS}, left, top - LEGS + 1 - rise);
    lay_over(picture, below, (SIDE - below.width) / 2, top);
    return picture;
}

// The picture keeps its size: rows pushed over the top are lost, and those set free at the bottom
// stay empty.
PixelBuffer raised(const PixelBuffer& picture, int rise) {
    PixelBuffer result(picture.width, picture.height);
    result.blit(picture, 0, -rise);
    return result;
}

void add_player(std::vector<KitObjectLook>& looks, const WidePerson& person,
                const WidePictures& things) {
    const auto& pictures = person.pictures;
    looks.push_back(
        {person.name, person.colours, ObjectHabit::PLAYS, {pictures.begin(), pictures.end()}, 1});
    KitObjectLook bike{person.name + ".bike", person.colours, ObjectHabit::RIDES, {}, 2};
    KitObjectLook surf{person.name + ".surf", person.colours, ObjectHabit::WALKS, {}, 0};
    constexpr const char* SIDES[] = {"bicycle.down", "bicycle.up", "bicycle.left"};
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        // Both strides of a way use its standing picture, since the legs are hidden: 5 and 6 give
        // side 1. There are still nine pictures, because the walking sequences point as far as 8.
        const std::size_t side = i < 3 ? i : (i - 3) / 2;
        // The first stride of each way, 3, 5 or 7, sits one pixel higher, which makes the ride
        // bob.
        const int rise = i >= 3 && i % 2 == 1 ? 1 : 0;
        bike.pictures.push_back(riding(pictures[side], things.at(SIDES[side]), rise));
        // The blank carrier serves for its height, which cuts off the legs and sets how high the
        // person sits.
        surf.pictures.push_back(riding(pictures[side], PixelBuffer(16, 8), 0));
    }
    looks.push_back(std::move(bike));
    looks.push_back(std::move(surf));
    looks.push_back({person.name + ".pose",
                     person.colours,
                     ObjectHabit::POSES,
                     {pictures[0], raised(pictures[3], 1), raised(pictures[0], 3)}});
}

PixelBuffer recoloured(PixelBuffer picture, int first) {
    for (std::uint8_t& pixel : picture.pixels) {
        // Index 0 stays the transparent one. The others move up together, so pixel 3 becomes 10
        // with LEAVES, and the sum must stay below 16 to fit four bits.
        pixel = static_cast<std::uint8_t>(pixel == 0 ? 0 : pixel + first);
    }
    return picture;
}

/// Crumbles from above.
std::vector<PixelBuffer> falling_apart(const PixelBuffer& thing) {
    std::vector<PixelBuffer> pictures = {thing};
    for (int part = 1; part < 4; ++part) {
        PixelBuffer less = thing;
        // Every part starts from the whole thing. For 16 rows, part 1 takes a quarter of the
        // pixels from rows 0 to 3, part 2 half of those in 0 to 7, and part 3 three quarters in 0
        // to 11.
        for (int y = 0; y < less.height * part / 4; ++y) {
            for (int x = 0; x < less.width; ++x) {
                if ((x + y) % 4 < part) {
                    less.set(x, y, 0);
                }
            }
        }
        pictures.push_back(less);
    }
    return pictures;
}

void add_things(Gen3Kit& kit, std::vector<KitObjectLook>& looks, const WidePictures& things) {
    constexpr int LEAVES = 7;
    looks.push_back({"ball", "player", ObjectHabit::STILL, {things.at("ball")}});
    // Three walkers are used here and the rest are passed over. The berry tree of that list
    // becomes the bush; the look called berry_tree is made from plant pictures below.
    for (const Walker& walker : read_walkers(kit)) {
        const PixelBuffer picture = painted(walker.pictures.front());
        if (walker.name == "boulder") {
            looks.push_back({walker.name, "things", ObjectHabit::STILL, {picture}});
        } else if (walker.name == "rock") {
            looks.push_back({walker.name, "things", ObjectHabit::OBSTACLE, falling_apart(picture)});
        } else if (walker.name == "berry_tree") {
            looks.push_back({"bush", "things", ObjectHabit::OBSTACLE,
                             falling_apart(recoloured(picture, LEAVES))});
        }
    }
    looks.push_back({"berry_tree", "things", ObjectHabit::GROWS, plant_pictures(things)});
    KitObjectLook hound{"HOUND", "beast", ObjectHabit::WALKS, {}, 1};
    // Three drawings fill the nine places that the walking sequences expect.
    for (const int picture : {0, 1, 2, 0, 0, 1, 1, 2, 2}) {
        constexpr const char* SIDES[] = {"hound.down", "hound.up", "hound.left"};
        const PixelBuffer& drawn = things.at(SIDES[picture]);
        hound.pictures.push_back(hound.pictures.size() % 2 == 1 ? raised(drawn, 1) : drawn);
    }
    looks.push_back(std::move(hound));
}

} // namespace

std::vector<KitObjectLook> read_object_looks(Gen3Kit& kit) {
    const WidePictures parts(kit, "wide/people.txt"), things(kit, "wide/things.txt");
    std::vector<KitObjectLook> looks;
    for (const WidePerson& person : read_people(kit, parts)) {
        // The player's colours decide who gets the looks for riding, surfing and posing too, not
        // the name.
        if (person.colours == "player") {
            add_player(looks, person, things);
        } else {
            looks.push_back({person.name,
                             person.colours,
                             ObjectHabit::WALKS,
                             {person.pictures.begin(), person.pictures.end()},
                             1});
        }
    }
    add_things(kit, looks, things);
    return looks;
}

// The place in the list is the number of the animation, so nothing may be inserted or reordered.
std::vector<SpriteSequence> sequences_of(ObjectHabit habit) {
    std::vector<SpriteSequence> sequences;
    switch (habit) {
        case ObjectHabit::STILL:
            return {{{{0, 16}}}};
        case ObjectHabit::POSES:
            return {{{{0, 8}, {1, 8}, {2, 16}}, false}};
        case ObjectHabit::OBSTACLE:
            return {{{{0, 16}}}, {{{0, 6}, {1, 6}, {2, 6}, {3, 6}}, false}};
        case ObjectHabit::GROWS:
            for (int stage = 0; stage < 5; ++stage) {
                // Stage 4 plays pictures 8 and 9, so a plant needs ten pictures.
                sequences.push_back({{{2 * stage, 32}, {2 * stage + 1, 32}}, false});
            }
            return sequences;
        default:
            break;
    }
    // Numbers 0 to 3 stand, and 4 to 19 walk at four speeds with four sides each.
    for (int side = 0; side < 4; ++side) {
        sequences.push_back({{{std::min(side, 2), 16, side == 3}}});
    }
    for (const int frames : {8, 4, 2, 1}) { // from a stroll to a rush
        for (int side = 0; side < 4; ++side) {
            sequences.push_back({walk(side, frames)});
        }
    }
    constexpr std::size_t OWN = 20, WHEELIES = 36;
    if (habit == ObjectHabit::PLAYS) {
        for (int side = 0; side < 4; ++side) {
            sequences.push_back({walk(side, 4)});
        }
        for (int first = 0; first < 4; ++first) { // whirls about
            std::vector<SpriteStep> steps;
            // Down, left, up, right is the order of a turn, unlike the order of the sides.
            // Starting with first = 1 gives left, up, right, down.
            for (const int side : {0, 2, 1, 3}) {
                steps.push_back({std::min(side, 2), 2, side == 3});
            }
            std::rotate(steps.begin(), steps.begin() + first, steps.end());
            sequences.push_back({steps});
        }
    } else if (habit == ObjectHabit::RIDES) {
        // The list is 20 long here, so this fills 20 to 35 and the four below become 36 to 39.
        add_ends(sequences, WHEELIES);
        for (int side = 0; side < 4; ++side) {
            sequences.push_back({walk(side, 4)});
        }
    } else {
        add_ends(sequences, OWN + 12);
    }
    return sequences;
}

} // namespace tavrel
