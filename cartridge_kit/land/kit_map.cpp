/*
 * Reads the text files of a folder into maps and leaves the rest of their lines for the scripts.
 * read_places() cuts each file into statements, hands every "map" block to a fresh MapReader and
 * then removes that block's lines from the file's scripts. The reader sorts the parts of a block
 * by their first word or whole text and reads lists row by row. Coordinates are checked against
 * the land read so far, so a map's land must stand above its lists. Faults go to the kit as
 * complaints, and reading continues.
 */
#include "cartridge_kit/land/kit_map.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"

namespace tavrel {

namespace {

using Words = std::vector<std::string_view>;

/// Reads the block "map NAME GROUP/NUMBER".
class MapReader {
public:
    // Keeps references only, so the name and the statement must outlive the reader.
    MapReader(KitCartridge& kit, const std::string& file, const Statement& block)
        : kit_(kit), file_(file), block_(block) {}

    KitMap read() {
        const Words words = words_of(block_);
        map_.file = file_;
        map_.line = block_.line;
        if (words.size() != 3 || words[2].find('/') == words[2].npos) {
            complain(block_.line, "A map has a name and numbers: map harbour 24/3.");
            // The map comes back with just its file and line set; the complaint has already failed
            // the cartridge.
            return map_;
        }
        map_.name = words[1];
        // "24/3" has its slash at 2, which gives group 24 and number 3.
        const std::size_t slash = words[2].find('/');
        map_.group = number_word(words[2].substr(0, slash));
        map_.number = number_word(words[2].substr(slash + 1));
        for (const Statement& part : statements_of(block_.below)) {
            read_part(part);
        }
        // Moves the map out, so a reader serves for one block.
        return std::move(map_);
    }

private:
    void complain(int line, const std::string& what) {
        kit_.complain("places/" + file_ + ".txt", line, what);
    }

    // Tries single-word settings first, then lists, then the special forms. A known word with the
    // wrong number of words falls through to the complaint at the end.
    void read_part(const Statement& part) {
        static constexpr struct {
            std::string_view word;
            std::string KitMap::*text;
        } TEXTS[] = {
            {"kind", &KitMap::kind},   {"look", &KitMap::look},   {"place", &KitMap::landmark},
            {"music", &KitMap::music}, {"light", &KitMap::light}, {"weather", &KitMap::weather},
        };
        static constexpr struct {
            std::string_view word;
            void (MapReader::*read)(const Statement&, const Words&);
        } LISTS[] = {
            {"doors", &MapReader::read_door},   {"signs", &MapReader::read_sign},
            {"steps", &MapReader::read_step},   {"people", &MapReader::read_person},
            {"scenes", &MapReader::read_scene}, {"hooks", &MapReader::read_hook},
            {"arrows", &MapReader::read_arrow}, {"skies", &MapReader::read_sky},
        };
        const Words words = words_of(part);
        for (const auto& [word, text] : TEXTS) {
            // If a setting is given twice, the later one replaces the earlier.
            if (words[0] == word && words.size() == 2) {
                map_.*text = words[1];
                return;
            }
        }
        for (const auto& [word, read] : LISTS) {
            // A list's heading must be the whole line; its entries are the statements below it.
            if (part.text == word) {
                for (const Statement& row : statements_of(part.below)) {
                    (this->*read)(row, words_of(row));
                }
                return;
            }
        }
        constexpr std::string_view SIDES[] = {"north", "south", "west", "east", "below", "above"};
        if (part.text == "land") {
            // Rows of land are taken as raw text and not cut into words, since each is a row of
            // the map.
            for (const SourceLine& row : part.below) {
                map_.land.rows.push_back(row.text);
            }
        } else if (std::ranges::count(SIDES, words[0]) > 0 && words.size() == 3) {
            map_.neighbours.push_back(
                {std::string(words[0]), std::string(words[1]), signed_word(words[2])});
        } else if (words[0] == "beyond" && words.size() == 2 && words[1].size() == 1) {
            map_.beyond = words[1][0];
        } else if (words[0] == "fish" && words.size() == 2) {
            map_.fish = number_word(words[1]);
        } else if (part.text == "phone is dead") {
            map_.has_phone = false;
        } else {
            complain(part.line, "A map knows no \"" + std::string(part.text) + "\".");
        }
    }

    static int signed_word(std::string_view word) {
        // Takes off the sign before reading the digits: "-5" is read as 5 and negated.
        return word.starts_with('-') ? -number_word(word.substr(1)) : number_word(word);
    }

    /// Two numbers that lead onto the map.
    bool read_cell(const Statement& row, const Words& words, std::size_t at, int& x, int& y) {
        // `at` is the index of the first of the two numbers, as doors and people have other words
        // before them. Valid cells run from 0 to width - 1 and height - 1. The complaint is made
        // here, so callers need not add one for a bad cell.
        if (at + 2 <= words.size()) {
            x = number_word(words[at]);
            y = number_word(words[at + 1]);
            if (x >= 0 && y >= 0 && x < map_.land.width() && y < map_.land.height()) {
                return true;
            }
        }
        complain(row.line, "That is nowhere on this map, whose land stands above.");
        return false;
    }

    void read_door(const Statement& row, const Words& words) {
        KitMap::Door door{.name = std::string(words[0])};
        // The name comes first, so "exit 3 7 to harbour.inn" has its cell at words 1 and 2, and
        // the target is word 4.
        if (!read_cell(row, words, 1, door.x, door.y)) {
            return;
        }
        if (words.size() != 5 || words[3] != "to") {
            complain(row.line, "A door leads somewhere: exit 3 7 to harbour.inn");
            return;
        }
        door.to = words[4];
        map_.doors.push_back(std::move(door));
    }

    void read_sign(const Statement& row, const Words& words) {
        KitMap::Sign sign;
        if (!read_cell(row, words, 0, sign.x, sign.y) || words.size() < 3) {
            return;
        }
        // The third word decides the form: "4 6 hides ITEM", "4 6 from SIDE SCRIPT", "4 6 when
        // EVENT SCRIPT" or "unless" likewise. Otherwise it is itself the script.
        if (words[2] == "hides" && words.size() == 4) {
            sign.item = words[3];
        } else if (words[2] == "from" && words.size() == 5) {
            sign.side = words[3];
            sign.script = words[4];
        } else if ((words[2] == "when" || words[2] == "unless") && words.size() == 5) {
            // The condition word itself is stored as the side, which is how "when" and "unless"
            // remain distinguishable later.
            sign.side = words[2];
            sign.event = words[3];
            sign.script = words[4];
        } else {
            sign.script = words[2];
        }
        map_.signs.push_back(std::move(sign));
    }

    void read_step(const Statement& row, const Words& words) {
        KitMap::Step step;
        // The cell is read before the other checks, and the step is stored only if the whole row
        // is right.
        if (read_cell(row, words, 0, step.x, step.y) && words.size() == 5 && words[2] == "scene") {
            step.scene = number_word(words[3]);
            step.script = words[4];
            map_.steps.push_back(std::move(step));
        } else {
            complain(row.line, "It goes so: 5 7 scene 0 script");
        }
    }

    void read_arrow(const Statement& row, const Words& words) {
        KitMap::Arrow arrow;
        if (read_cell(row, words, 0, arrow.x, arrow.y) && words.size() == 4) {
            arrow.direction = words[2];
            arrow.steps = number_word(words[3]);
            map_.arrows.push_back(std::move(arrow));
        } else {
            complain(row.line, "It goes so: 5 7 right 3");
        }
    }

    void read_sky(const Statement& row, const Words& words) {
        KitMap::Sky sky;
        if (read_cell(row, words, 0, sky.x, sky.y) && words.size() == 3) {
            sky.weather = words[2];
            map_.skies.push_back(std::move(sky));
        } else {
            complain(row.line, "It goes so: 5 7 rain");
        }
    }

    void read_scene(const Statement&, const Words& words) { map_.scenes.emplace_back(words[0]); }

    void read_hook(const Statement& row, const Words& words) {
        if (words.size() != 2) {
            complain(row.line, "It goes so: tiles script");
            return;
        }
        map_.hooks.push_back({std::string(words[0]), std::string(words[1])});
    }

    void read_person(const Statement& row, const Words& words) {
        KitMap::Person person{.line = row.line, .name = std::string(words[0])};
        // A person runs the script of their own name unless "says" names another.
        person.script = person.name;
        // The row begins with name, sprite and cell; options in free order follow from word 4.
        if (words.size() < 4 || !read_cell(row, words, 2, person.x, person.y)) {
            return;
        }
        person.sprite = words[1];
        bool here = true;
        for (std::size_t at = 4; at < words.size(); ++at) {
            // Moves `at` on to the option's argument, so the loop continues behind it. At the end
            // of the row it yields an empty text.
            const auto word = [&]() {
                return ++at < words.size() ? std::string(words[at]) : std::string();
            };
            const auto number = [&]() { return number_word(word()); };
            const std::string_view about = words[at];
            if (about == "faces") {
                person.way = word();
            } else if (about == "strolls") {
                person.way = about;
                // These two calls each consume a word, so their order matters: "strolls 2 1" means
                // 2 across and 1 down.
                person.across = number();
                person.down = number();
            } else if (about == "paces") {
                person.way = word();
                person.across = person.down = number();
            } else if (about == "sees") {
                person.sees = number();
            } else if (about == "holds") {
                person.item = word();
                // The count is optional. The next word is looked at without being consumed, so if
                // it is no positive number, it is read as the next option.
                if (at + 1 < words.size() && number_word(words[at + 1]) > 0) {
                    person.count = number();
                }
            } else if (about == "wears") {
                person.colours = word();
            } else if (about == "until") {
                person.until = word();
            } else if (about == "says") {
                person.script = word();
            } else if (about == "third" || about == "first_two") {
                // "third" keeps the person only in the cartridge "quenloe", "first_two" only in
                // the others: the two comparisons must agree.
                here = (about == "third") == (kit_.id() == "quenloe");
            } else if (about == "morning" || about == "day" || about == "night") {
                // Each time of day is a bit, so they add up: "morning night" gives 1 | 4 = 5.
                person.times |= about == "morning" ? 1 : about == "day" ? 2 : 4;
            } else {
                person.way = about; // turns, hops, ...
            }
        }
        // People of another cartridge are left out only now, so faults in their cells are still
        // reported.
        if (here) {
            map_.people.push_back(std::move(person));
        }
    }

    KitCartridge& kit_;
    const std::string& file_;
    const Statement& block_;
    KitMap map_;
};

} // namespace

std::vector<PlaceFile> read_places(KitCartridge& kit, const std::string& folder) {
    std::vector<PlaceFile> files;
    for (const std::string& path : kit.country_files(folder)) {
        PlaceFile& file = files.emplace_back();
        // For "places/harbour.txt" the name starts at 7 and the dot is at 14, which leaves the 7
        // letters of "harbour". Without a slash, npos + 1 wraps to 0 and the name starts at the
        // front.
        const std::size_t start = path.rfind('/') + 1;
        file.name = path.substr(start, path.rfind('.') - start);
        file.scripts = kit.country(path);
        // A copy, because the loop goes through these lines while blocks are erased from
        // file.scripts.
        const std::vector<SourceLine> lines = file.scripts;
        for (const Statement& block : statements_of(lines)) {
            if (words_of(block)[0] != "map") {
                continue;
            }
            file.maps.push_back(MapReader(kit, file.name, block).read());
            // What is left is for the scripts' reader, with the numbers of its lines.
            const auto after = [&](const SourceLine& line) { return line.number < block.line; };
            // Searches by line number and not by index, as earlier erasures have shifted the
            // indices. This relies on numbers that rise through the file.
            const auto first = std::ranges::find_if_not(file.scripts, after);
            const int last = block.below.empty() ? block.line : block.below.back().number;
            file.scripts.erase(
                first, std::ranges::find_if(first, file.scripts.end(), [&](const SourceLine& line) {
                    return line.number > last;
                }));
        }
    }
    return files;
}

} // namespace tavrel
