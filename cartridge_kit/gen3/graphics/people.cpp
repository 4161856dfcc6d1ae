/*
 * Puts people together from separate heads, bodies and legs, as wide/people.txt names them.
 * read_people turns each well-formed row into nine pictures, in the order that the walking
 * sequences count on, and picture_of stacks the parts for one of them.
 */
#include "cartridge_kit/gen3/graphics/people.h"

#include "cartridge_kit/drawing.h"

namespace tavrel {

namespace {

constexpr int WIDTH = 16, HEIGHT = 32, HEAD = 11, BODY = 22, LEGS = 28;
constexpr const char* SIDES[] = {".down", ".up", ".left"};

/// `foot` is the one ahead: 0 for none, 1 or 2.
PixelBuffer picture_of(const WidePictures& parts, const std::string& head, const std::string& body,
                       std::size_t side, std::size_t foot) {
    const bool is_left = side == 2;
    // Seen from the side, there is a drawing for each foot. Down and up share one stride, which is
    // mirrored for the second foot.
    const PixelBuffer& legs = parts.at(is_left ? "legs.left" : "legs.down",
                                       is_left ? foot : std::min<std::size_t>(foot, 1));
    PixelBuffer picture(WIDTH, HEIGHT);
    lay_over(picture, !is_left && foot == 2 ? mirrored(legs) : legs, 0, LEGS);
    lay_over(picture, parts.at(body + SIDES[side]), 0, BODY);
    // Laid last, the head covers the body where they meet. It sinks by one pixel during a stride.
    lay_over(picture, parts.at(head + SIDES[side]), 0, foot == 0 ? HEAD : HEAD + 1);
    return picture;
}

} // namespace

std::vector<WidePerson> read_people(Gen3Kit& kit, const WidePictures& parts) {
    const std::string file = "wide/people.txt";
    std::vector<WidePerson> people;
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] != "person") {
            continue;
        }
        if (words.size() != 5) {
            // A malformed row is reported and left out, and reading goes on.
            kit.complain(file, statement.line, "A person has a name, colours, a head and a body.");
            continue;
        }
        WidePerson& person = people.emplace_back();
        person.name = words[1];
        person.colours = words[2];
        for (std::size_t i = 0; i < person.pictures.size(); ++i) {
            // Picture 6 is side 3 / 2 = 1 with foot 1 + 3 % 2 = 2, the second stride upwards.
            const std::size_t side = i < 3 ? i : (i - 3) / 2, foot = i < 3 ? 0 : 1 + (i - 3) % 2;
            person.pictures[i] =
                picture_of(parts, std::string(words[3]), std::string(words[4]), side, foot);
        }
    }
    return people;
}

} // namespace tavrel
