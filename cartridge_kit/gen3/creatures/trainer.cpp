/*
 * Reads the classes of trainers, their members and their parties from trainers.txt and writes the
 * tables for people, classes and pictures. TrainerBook does the reading and registers script names
 * such as "PUPIL.2"; the three writers then take its lists and fill up to the counts in the
 * layout. A class has one number for its name, its prize money and its picture: its place in the
 * file. Species, items and moves must have their names before the book is read.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/graphics/wide_graphics.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr std::size_t NAME_BYTES = 12, CLASS_NAME_BYTES = 13;
constexpr int SIDE = 64;

struct Member {
    int species = 0, level = 0, item = 0;
    std::vector<int> moves;
};

struct Trainer {
    std::string name = "SOMEBODY";
    int of_class = 0;
    // The party of somebody whom the file doesn't describe: species 1 at level 5, with nothing
    // held and no moves of its own.
    std::vector<Member> party = {{1, 5, 0, {}}};
};

/// A class of trainers as country/trainers.txt tells it; it has the number of its picture too.
struct TrainerClass {
    std::string name = "TOURIST", sketch = "TOURIST";
    bool woman = false;
    std::array<Color, 2> colours = {Color{0.94F, 0.78F, 0.35F}, Color{0.24F, 0.48F, 0.42F}};
    int prize = 5;
};

class TrainerBook {
public:
    TrainerBook(Gen3Kit& kit, const SketchBook& people) : kit_(kit), people_(people) {
        const std::vector<SourceLine> lines = kit.country(FILE);
        for (const Statement& statement : statements_of(lines)) {
            read_class(statement);
        }
        // Checked once at the end, when the count is complete. The writers stop at the layout's
        // count.
        if (std::ssize(classes) > kit.layout.trainer_class_count) {
            kit.complain(FILE, 0, "There are more classes than this edition has.");
        }
    }

    std::vector<TrainerClass> classes;
    std::vector<Trainer> trainers = {Trainer()}; ///< number 0 is nobody

private:
    static constexpr const char* FILE = "trainers.txt";

    void read_class(const Statement& statement) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] != "class" || words.size() < 3) {
            kit_.complain(FILE, statement.line, "A class has a name and a number.");
            return;
        }
        // Added before its trainers are read, because read_trainer takes the last class as theirs.
        // The reference stays good, as no further class is added until this one is done.
        TrainerClass& own = classes.emplace_back();
        own.name = name_word(words[1]);
        own.sketch = words[1];
        own.woman = words.back() == "woman";
        // A drawing of its own for a woman is used if there is one; otherwise the class keeps the
        // common sketch.
        if (own.woman && people_.find(own.sketch + ".woman")) {
            own.sketch += ".woman";
        }
        for (const Statement& line : statements_of(statement.below)) {
            const std::vector<std::string_view> line_words = words_of(line);
            if (line_words[0] == "colours" && line_words.size() == 3) {
                own.colours = {colour_word(line_words[1]), colour_word(line_words[2])};
            } else if (line_words[0] == "prize" && line_words.size() == 2) {
                own.prize = number_word(line_words[1]);
            } else if (line_words[0] == "trainer" && line_words.size() == 2) {
                read_trainer(line, line_words[1]);
            }
        }
    }

    /// Scripts know the trainers of a class by their place in it: "PUPIL.2".
    void read_trainer(const Statement& statement, std::string_view name) {
        // The empty braces matter: without them the party would start with the default member.
        Trainer trainer{name_word(name), static_cast<int>(classes.size()) - 1, {}};
        for (const SourceLine& line : statement.below) {
            trainer.party.push_back(read_member(line));
        }
        // Counts those of the class read so far, so with one PUPIL present the next is "PUPIL.2".
        // The nobody at number 0 belongs to class 0 and is taken off there, which lets that class
        // start at 1 as well.
        const auto number = 1 + std::ranges::count(trainers, trainer.of_class, &Trainer::of_class) -
                            (trainer.of_class == 0 ? 1 : 0);
        // The size before push_back is the number that the trainer gets in the table.
        kit_.names.add("trainer", classes.back().name + "." + std::to_string(number),
                       static_cast<int>(trainers.size()));
        trainers.push_back(std::move(trainer));
    }

    Member read_member(const SourceLine& line) {
        Member member;
        // Says where the next words are looked up. It starts with species and changes at "holds"
        // and "knows", so several moves can follow one "knows".
        const char* kind = "species";
        for (const std::string_view word : words_of(line.text)) {
            if (word == "holds" || word == "knows") {
                kind = word == "holds" ? "item" : "move";
            } else if (member.species > 0 && member.level == 0) {
                member.level = number_word(word);
            } else if (const auto number = kit_.names.find(kind, word); !number) {
                kit_.complain(FILE, line.number, "Nobody knows " + std::string(word) + ".");
            } else if (kind == std::string_view("move")) {
                member.moves.push_back(*number);
            } else {
                (kind == std::string_view("item") ? member.item : member.species) = *number;
            }
        }
        return member;
    }

    Gen3Kit& kit_;
    const SketchBook& people_;
};

constexpr int KNOWS_MOVES = 1, HOLDS_ITEMS = 2;

// One type holds for the whole party: a single member with an item or with moves gives all of them
// that column. Both together make 3.
int party_type(const Trainer& trainer) {
    const bool knows = std::ranges::any_of(
        trainer.party, [](const Member& member) { return !member.moves.empty(); });
    const bool holds =
        std::ranges::any_of(trainer.party, [](const Member& member) { return member.item > 0; });
    return (knows ? KNOWS_MOVES : 0) | (holds ? HOLDS_ITEMS : 0);
}

Bytes party_bytes(const Trainer& trainer) {
    const int type = party_type(trainer);
    KitBlock party;
    for (const Member& member : trainer.party) {
        // A row is 8 bytes without moves and 16 with them. The item or the zero word at the end
        // makes up the difference: 3 + 1 words, or 3 + 4 + 1.
        party.add_words({50, member.level, member.species});
        if (type & HOLDS_ITEMS) {
            party.add_word(member.item);
        }
        if (type & KNOWS_MOVES) {
            for (std::size_t i = 0; i < 4; ++i) {
                // Four moves are written in any case: missing ones are 0, and those after the
                // fourth are left out.
                party.add_word(i < member.moves.size() ? member.moves[i] : 0);
            }
        }
        if (!(type & HOLDS_ITEMS)) {
            party.add_word(0);
        }
    }
    // A member of a local isn't moved by itself on return, so without std::move the bytes would be
    // copied.
    return std::move(party.bytes);
}

void write_people(Gen3Kit& kit, const TrainerBook& book) {
    constexpr int MUSIC = 1, WOMAN = 0x80, THOUGHTS = 7;
    KitBlock table;
    for (int number = 0; number < kit.layout.trainer_count; ++number) {
        // Numbers beyond the book are filled with the nobody of number 0.
        const Trainer& trainer = number < std::ssize(book.trainers)
                                     ? book.trainers[static_cast<std::size_t>(number)]
                                     : book.trainers.front();
        // Nobody belongs to class 0 too, so the file must hold at least one class.
        const bool woman = book.classes[static_cast<std::size_t>(trainer.of_class)].woman;
        // The class number appears twice, the second time as the number of the picture. A woman's
        // third byte is 0x80 | 1 = 0x81.
        table.add(
            {party_type(trainer), trainer.of_class, (woman ? WOMAN : 0) | MUSIC, trainer.of_class});
        kit.add_name(table, trainer.name, NAME_BYTES);
        table.add_words({0, 0, 0, 0}); // what they carry
        table.add_long(0);             // they come alone
        table.add_long(THOUGHTS);
        table.add_long(std::ssize(trainer.party));
        table.add_pointer(kit.label_of("party", party_bytes(trainer)));
    }
    kit.place_table("trainers", std::move(table));
}

void write_classes(Gen3Kit& kit, const TrainerBook& book) {
    constexpr int END = 255;
    KitBlock names, money;
    for (int number = 0; number < kit.layout.trainer_class_count; ++number) {
        const bool is_ours = number < std::ssize(book.classes);
        const TrainerClass plain;
        const TrainerClass& own = is_ours ? book.classes[static_cast<std::size_t>(number)] : plain;
        kit.add_name(names, own.name, CLASS_NAME_BYTES);
        // Names are needed for each number of the layout, but the money list is searched up to its
        // end mark, so classes without an entry get the prize of the last row.
        if (is_ours) {
            money.add({number, own.prize});
        }
    }
    money.add({END, TrainerClass().prize});
    kit.place_table("trainer_class_names", std::move(names));
    kit.place_table("trainer_money", std::move(money));
}

void write_pictures_of(Gen3Kit& kit, const TrainerBook& book, const SketchBook& people) {
    constexpr int PICTURE_BYTES = SIDE * SIDE / 2;
    KitBlock pictures, palettes, sizes;
    const TrainerClass plain;
    for (int number = 0; number < kit.layout.trainer_pic_count; ++number) {
        const TrainerClass& own = number < std::ssize(book.classes)
                                      ? book.classes[static_cast<std::size_t>(number)]
                                      : plain;
        const Sketch* sketch = people.find(own.sketch);
        if (!sketch) {
            kit.complain("Nobody has drawn " + own.sketch + ".");
            return;
        }
        // Classes with the same sketch share one picture, while their palettes are made separately
        // below, so their colours can differ.
        pictures.add_pointer(kit.place_once("person " + own.sketch, [&] {
            return KitBlock(wide_pack(wide_tiles(painted(sketch->fitted({SIDE, SIDE})))));
        }));
        // 64 * 64 / 2 = 2048 bytes, the size before packing, at two pixels a byte.
        pictures.add_words({PICTURE_BYTES, number});
        palettes.add_pointer(kit.label_of(
            "picture", wide_pack(wide_colours(painted_palette(own.colours[0], own.colours[1])))));
        palettes.add_words({number, 0});
        sizes.add({0x88, 0, 0, 0});
    }
    kit.place_table("trainer_pics", std::move(pictures));
    kit.place_table("trainer_palettes", std::move(palettes));
    kit.place_table("trainer_coords", std::move(sizes));
}

} // namespace

void Gen3Topics::write_trainers(Gen3Kit& kit) {
    // Has to be there before the book, which keeps a reference to it and asks it for the women's
    // drawings.
    const SketchBook people(kit, "people.sketch.txt");
    const TrainerBook book(kit, people);
    write_people(kit, book);
    write_classes(kit, book);
    write_pictures_of(kit, book, people);
}

} // namespace tavrel
