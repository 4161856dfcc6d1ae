/*
 * Turns the country's companion text into the scripts, tables, tile sheets and voices of the third
 * edition. read() works through the statements topic by topic and places the blocks it can finish
 * at once, while lists of names and labels grow beside them; a position in such a list is the
 * number by which scripts and tables call the entry. A picture's sheet is made when a command
 * first shows it. write() comes last, because it turns the lists into pointer tables and needs
 * them complete.
 */
#include <algorithm>
#include <iterator>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen1/screens/croak.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "cartridge_kit/terminators.h"
#include "cartridge_kit/tile_book.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/gen1/layout/field/companion.h"
#include "game/import/codecs/vell_tiles.h"

/// Who walks behind the player on the third edition: what it feels, how it sounds and how it looks.
namespace tavrel {

namespace {

using namespace Gen1Layout;
using Words = std::vector<std::string_view>;

constexpr const char* FILE = "first/companion.txt";
constexpr int MOODS = 5;

/// Little programs of its movements: it hops, spins and shivers where it stands.
struct Movement {
    std::string_view name;
    Bytes script;
};
// The name is at once the command in the country's file and the end of the script's label, and
// feelings that use a movement point to the one copy placed by the constructor.
const Movement MOVEMENTS[] = {{"hops", {0, 60, 15, 0x17, 60, 15, 0x17, 63}},
                              {"spins", {0, 57, 7, 63}},
                              {"shivers", {0, 5, 0, 6, 0, 5, 0, 6, 0, 5, 0, 6, 0, 5, 0, 6, 0, 63}}};

// The position is the number that goes into the script, so the order is part of the data: heart is
// written as 4.
constexpr std::string_view BUBBLES[] = {"shock", "question", "happy", "sad",
                                        "heart", "bolt",     "sleep", "fish"};

/// Reads the country's file and puts everything into the bank to which the tables lead.
class CompanionWriter {
public:
    // feelings_ starts with an empty label for each emotion, since the file may give feelings
    // their numbers in any order; the other lists start empty and grow.
    explicit CompanionWriter(Gen1Kit& kit)
        : kit_(kit), sketches_(kit, "first/companion.sketch.txt"), feelings_(ZUMBREL_EMOTIONS) {
        // Tile map 0 shows nothing.
        place("map.0", KitBlock(Bytes{ZUMPIC_TILE_KEEP}));
        // Number 0 is taken here, so the first sheet's maps begin at 1 and a map's number stays
        // its index in maps_.
        maps_.push_back(label("map.0"));
        for (const Movement& movement : MOVEMENTS) {
            place(std::string(movement.name), KitBlock(movement.script));
        }
    }

    // Goes over the whole file once per topic, so the country may write its topics in any order.
    // Within a topic the order of the file holds, and it decides the numbers of the voices and the
    // order of the treatment rows.
    void read(std::span<const SourceLine> lines) {
        const std::vector<Statement> all = statements_of(lines);
        // Answers call voices by name, and treatment calls answers.
        for (const std::string_view topic : {"voice", "feeling", "mood", "treated"}) {
            for (const Statement& statement : all) {
                const Words words = words_of(statement);
                if (words[0] != topic) {
                    continue;
                }
                topic == "voice"     ? read_voice(words)
                : topic == "feeling" ? read_feeling(statement, words)
                : topic == "mood"    ? read_moods(words)
                                     : read_treatment(statement, words);
            }
        }
    }

    // To be called once, after read(), as moods_ and treatment_ are moved away. The file must have
    // given at least one voice and one picture, because the remainders below divide by their
    // counts.
    void write() {
        place_table("@zumbrel_emotion_table", feelings_, ZUMBREL_EMOTIONS);
        place_table("@zumpic_scripts", scripts_, ZUMPIC_SCRIPTS);
        place_table("@zumpic_framesets", turns_, ZUMPIC_FRAMESETS);
        place_table("@zumpic_tilemaps", maps_, ZUMPIC_TILEMAPS);
        place_in_bank("@zumbrel_mood_table", std::move(moods_));
        place_in_bank("@zumbrel_happiness_table", std::move(treatment_));

        KitBlock voices, sheets;
        // Entries beyond the known voices begin again from the first: with three voices, clips 3
        // and 4 lead to voices 0 and 1. The sheets below do the same.
        for (std::size_t clip = 0; clip < ZUMBREL_CRIES; ++clip) {
            voices.add_far(label("voice." + voices_[clip % voices_.size()]));
        }
        kit_.place("@zumbrel_cries", std::move(voices));
        for (std::size_t sheet = 0; sheet < ZUMPIC_GFX; ++sheet) {
            const Sheet& own = sheets_[sheet % sheets_.size()];
            sheets.add(own.tiles);
            sheets.add_far(label("sheet." + own.name));
        }
        kit_.place("@zumpic_gfx_headers", std::move(sheets));
    }

private:
    /// All pictures of a sketch share their tiles.
    struct Sheet {
        std::string name;
        int tiles = 0;
        // The sheet's maps stand side by side in maps_, so a pose is first_map plus its index. A
        // first sheet with three poses has maps 1 to 3, and the next one begins at 4.
        int first_map = 0, maps = 0;
    };

    static std::string label(const std::string& name) { return "companion." + name; }
    void place(const std::string& name, KitBlock block) {
        place_in_bank(label(name), std::move(block));
    }
    // Tables reach scripts, turns and maps through near pointers, so all of these share one bank.
    // Voices and sheets have far pointers and are placed without it.
    void place_in_bank(std::string name, KitBlock block) {
        kit_.place(std::move(name), std::move(block), Place::in_bank(ZUMBREL_BANK));
    }

    /// What the game never asks for leads to the first entry.
    void place_table(const char* place, const std::vector<std::string>& labels, int count) {
        // Labels past count raise a complaint and get no entry, since the table has exactly count
        // of them.
        if (std::ssize(labels) > count) {
            kit_.complain(format_text("%s: there is room for %d of %s.", FILE, count, place));
        }
        KitBlock table;
        for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
            // Two labels in a table of five give 0, 1, 0, 0, 0. An empty label, left by an emotion
            // that the file never gave, falls back to the first as well, so the list needs at
            // least one entry.
            table.add_near(i < labels.size() && !labels[i].empty() ? labels[i] : labels.front());
        }
        place_in_bank(place, std::move(table));
    }

    void read_voice(const Words& words) {
        std::vector<Croak> croaks;
        // After the topic and the name come triples of two pitches and a length: eight words make
        // two croaks, read at 2 and at 5. An incomplete triple at the end is left out.
        for (std::size_t i = 2; i + 2 < words.size(); i += 3) {
            croaks.push_back(
                {number_word(words[i]), number_word(words[i + 1]), number_word(words[i + 2])});
        }
        const Bytes bits = croaked(croaks);
        KitBlock clip;
        // The length counts bytes, each of which holds eight samples.
        clip.add_word(std::ssize(bits));
        clip.add(bits);
        voices_.emplace_back(words[1]);
        kit_.place(label("voice." + voices_.back()), std::move(clip));
    }

    void read_moods(const Words& words) {
        // A column of the rows below, which begin with a limit.
        for (int column = 1; column < std::ssize(words); ++column) {
            // The limits 50, 100 and 200 become the pairs 50 1, 100 2 and 200 3. Counting from 1
            // passes over the limit in column 0 of a treatment row.
            moods_.add({number_word(words[static_cast<std::size_t>(column)]), column});
        }
    }

    void read_treatment(const Statement& statement, const Words& words) {
        // Topic, limit and one feeling for each mood, seven words in all, become a row of six
        // values.
        if (words.size() != 2 + MOODS) {
            return kit_.complain(FILE, statement.line, "there are five moods");
        }
        treatment_.add(number_word(words[1]));
        for (std::size_t mood = 0; mood < MOODS; ++mood) {
            // The index is the feeling's number. A feeling with several numbers is written with
            // its lowest, which leads to the same script.
            const auto found = std::ranges::find(feelings_, label(std::string(words[2 + mood])));
            if (found == feelings_.end()) {
                return kit_.complain(FILE, statement.line, "nobody feels like that");
            }
            treatment_.add(found - feelings_.begin());
        }
    }

    // The lines below the statement become one script, and the numbers after the name all lead to
    // it. A line that cannot be read is reported and the next ones still get their turn, so one
    // run can show several mistakes.
    void read_feeling(const Statement& statement, const Words& words) {
        KitBlock script;
        for (const Statement& line : statements_of(statement.below)) {
            if (!add_command(script, line, words_of(line))) {
                kit_.complain(FILE, line.line, "the companion cannot do that");
            }
        }
        script.add(END_OF_LIST);
        const std::string name(words[1]);
        place(name, std::move(script));
        for (std::size_t i = 2; i < words.size(); ++i) {
            // at() throws for a number outside the emotion table; a negative one turns into a huge
            // index and throws too. A number given twice keeps the later feeling.
            feelings_.at(static_cast<std::size_t>(number_word(words[i]))) = label(name);
        }
    }

    // Appends a command byte and its operand to the script. False makes read_feeling() complain
    // with the number of the line.
    bool add_command(KitBlock& script, const Statement& line, const Words& words) {
        enum Command { SAY = 1, CROAK, BUBBLE, MOVE, SHOW, COME };
        const std::string_view what = words[0], which = words.size() > 1 ? words[1] : "";
        if (std::ranges::find(MOVEMENTS, what, &Movement::name) != std::end(MOVEMENTS)) {
            script.add(MOVE);
            script.add_near(label(std::string(what)));
        } else if (what == "croaks") {
            const auto voice = std::ranges::find(voices_, which);
            script.add({CROAK, static_cast<int>(voice - voices_.begin())});
            return voice != voices_.end();
        } else if (what == "bubble") {
            const auto* bubble = std::ranges::find(BUBBLES, which);
            script.add({BUBBLE, static_cast<int>(bubble - BUBBLES)});
            return bubble != std::end(BUBBLES);
        } else if (what == "shows" || what == "lightning") {
            // Taken before add_picture() appends its script, the size is the number which that
            // script will get.
            script.add({SHOW, static_cast<int>(scripts_.size())});
            return add_picture(words, what == "lightning");
        } else if (what == "says") {
            // The line's number keeps the labels of the texts apart.
            const std::string text = "says." + std::to_string(line.line);
            // Cuts from the raw line instead of the words, so spacing inside the text survives:
            // "says Hello/you" becomes Hello and you on two lines.
            std::string said(line.text.substr(what.size() + 1));
            std::ranges::replace(said, '/', '\n');
            place(text, KitBlock(kit_.text(said)));
            script.add(SAY);
            script.add_near(label(text));
        } else if (what == "comes") {
            script.add({COME, number_word(which)});
        } else {
            return false;
        }
        return true;
    }

    /// Poses take turns as long as the picture is seen.
    bool add_picture(const Words& words, bool lightning) {
        enum Command { LOAD = 2, OBJECT = 3, JUMP = 9, LIGHTNING = 12, RUN = 13 };
        constexpr int FIRST_TILE = 128;
        const int sheet = sheet_of(std::string(words[1]));
        // Each pose needs its own number: a sketch with two further frames has three maps, so the
        // command has five words.
        if (sheet < 0 || std::ssize(words) != 2 + sheets_[static_cast<std::size_t>(sheet)].maps) {
            return false;
        }
        // turns_ and scripts_ grow together, so one number serves both labels.
        const std::string name = std::to_string(scripts_.size());
        KitBlock turns;
        for (int pose = 0; pose < std::ssize(words) - 2; ++pose) {
            turns.add({sheets_[static_cast<std::size_t>(sheet)].first_map + pose,
                       number_word(words[static_cast<std::size_t>(pose) + 2])});
        }
        turns.add(ZUMPIC_FRAMESET_END);
        KitBlock script;
        // The frameset's number is again the size before the push below.
        script.add({LOAD, sheet, OBJECT, static_cast<int>(turns_.size()), 0, FIRST_TILE, 0, 0});
        // Lightning replaces only the first run. The mark stands after it, so the jump repeats a
        // plain run and LIGHTNING is met once.
        script.add(lightning ? LIGHTNING : RUN);
        script.mark(label("goes_on." + name));
        script.add({RUN, JUMP});
        script.add_near(label("goes_on." + name));
        place("turns." + name, std::move(turns));
        place("script." + name, std::move(script));
        turns_.push_back(label("turns." + name));
        scripts_.push_back(label("script." + name));
        return true;
    }

    // Gives the number of the sketch's sheet, or -1 if there is no such sketch. The first call
    // lays the tiles and places the sheet and its maps; later ones only look the number up.
    int sheet_of(const std::string& name) {
        constexpr int SIDE = 5, MOST_TILES = 128;
        const auto known = std::ranges::find(sheets_, name, &Sheet::name);
        const Sketch* sketch = sketches_.find(name);
        if (known != sheets_.end() || !sketch) {
            return sketch ? static_cast<int>(known - sheets_.begin()) : -1;
        }
        constexpr Size PICTURE{SIDE * TILE, SIDE * TILE};
        TileBook tiles(MOST_TILES);
        Sheet sheet{name, 0, static_cast<int>(maps_.size())};
        const auto add_pose = [&](const Sketch::Frame& frame) {
            const Bytes map = tiles.lay(kit_, sketch->seen(PICTURE, View(), frame));
            // Tile numbers count from 0, so the highest plus one is how many are needed: 30 means
            // 31 tiles.
            sheet.tiles = std::max(sheet.tiles, 1 + *std::ranges::max_element(map));
            KitBlock block(Bytes{SIDE, SIDE});
            block.add(map);
            // Label and index agree only as long as both are taken from the size before the push.
            place("map." + std::to_string(maps_.size()), std::move(block));
            maps_.push_back(label("map." + std::to_string(maps_.size())));
            ++sheet.maps;
        };
        // The sketch without a frame is the first pose, which makes the poses one more than the
        // frames.
        add_pose({});
        std::ranges::for_each(sketch->frames, add_pose);
        Bytes bytes = tiles.bytes();
        // Brings the tiles to the same number that the header in @zumpic_gfx_headers states.
        bytes.resize(static_cast<std::size_t>(sheet.tiles) * VellTiles::TILE_BYTES);
        kit_.place(label("sheet." + name), std::move(bytes));
        sheets_.push_back(std::move(sheet));
        return static_cast<int>(sheets_.size()) - 1;
    }

    Gen1Kit& kit_;
    const SketchBook sketches_;
    std::vector<std::string> voices_;
    std::vector<Sheet> sheets_;
    std::vector<std::string> feelings_, scripts_, turns_, maps_; ///< labels by number
    KitBlock moods_, treatment_;
};

} // namespace

void Gen1Topics::write_companion(Gen1Kit& kit) {
    if (!kit.third()) {
        return;
    }
    const std::vector<SourceLine> lines = kit.country(FILE);
    CompanionWriter companion(kit);
    companion.read(lines);
    companion.write();

    // Lightning: frames, then how the picture looks.
    kit.place("@zumpic_thunderbolt", Bytes{2, 192, 2, 228, 2, 192, 2, 228, END_OF_LIST});
    // How it hops onto the counter, from below the player, from his left and from his right.
    enum Step {
        READY = 0,
        UP = 38,
        LEFT = 39,
        HOP_LEFT = 51,
        HOP_RIGHT = 52,
        LOOK_UP = 54,
        DONE = 63
    };
    // Three paths in one block, starting at bytes 0, 6 and 10. A longer or shorter path moves the
    // start of those after it.
    kit.place("@zumbrel_nurse_movements", Bytes{READY, LOOK_UP, LEFT, UP, HOP_RIGHT, DONE, //
                                                READY, LOOK_UP, HOP_RIGHT, DONE,           //
                                                READY, LOOK_UP, HOP_LEFT, DONE});
}

} // namespace tavrel
