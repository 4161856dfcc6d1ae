/*
 * Reads a file of hand-made stamps and of sketches into two maps by name. The constructor goes
 * from top to bottom, so a stamp must stand before the sketch that uses it, and a sketch before
 * one that copies it. For each sketch a SketchReader turns the lines below into parts, pieces and
 * frames, while a Reader hands out the words of one line. Mistakes are reported to the kit, and
 * reading goes on after them.
 */
#include "cartridge_kit/sketch/sketch_book.h"

#include <charconv>

#include "game/core/text.h"

namespace tavrel {

namespace {

using Words = std::span<const std::string_view>;
using Part = Sketch::Part;
using Piece = Sketch::Piece;
using Seen = Sketch::Seen;
using Stamps = std::map<std::string, Sketch::Stamp, std::less<>>;
using Sketches = std::map<std::string, Sketch, std::less<>>;

// In the order of Sketch::Shade, as the place of a word is cast to it. SHAPES follows Shape::Kind
// in the same way.
constexpr std::string_view SHADES[] = {"white", "light", "dark", "black"};
constexpr std::string_view SHAPES[] = {"oval", "curve", "corners", "limb", "line"};
constexpr std::string_view PIXELS = "_-+#."; ///< shades by number

int place_in(Words names, std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

/// Takes words from the front of a line.
class Reader {
public:
    explicit Reader(const Statement& line) : all_(words_of(line)), words_(all_) {}
    // words_ looks into all_ of the same object, so a copy would look into the vector of another
    // reader.
    Reader(const Reader&) = delete;
    Reader& operator=(const Reader&) = delete;

    bool done() const { return words_.empty(); }
    std::string_view peek() const { return done() ? std::string_view() : words_.front(); }
    std::string_view next() {
        // At the end this gives an empty word and takes nothing, so callers need not ask first.
        const std::string_view word = peek();
        words_ = done() ? words_ : words_.subspan(1);
        return word;
    }
    bool take(std::string_view word) {
        const bool found = !done() && peek() == word;
        words_ = found ? words_.subspan(1) : words_;
        return found;
    }

    /// One of the names, by its place; -1 for another word, which stays.
    int take_one_of(Words names) {
        const int place = done() ? -1 : place_in(names, peek());
        words_ = place < 0 ? words_ : words_.subspan(1);
        return place;
    }

    /// All numbers that follow.
    std::vector<double> numbers() {
        std::vector<double> numbers;
        while (!done()) {
            const std::string_view word = peek();
            double number = 0;
            const auto end = std::from_chars(word.data(), word.data() + word.size(), number);
            // A word counts if it is a number to its last letter. `12a` stays, and the caller
            // notices because done() is false.
            if (end.ec != std::errc() || end.ptr != word.data() + word.size()) {
                break;
            }
            numbers.push_back(number);
            next();
        }
        return numbers;
    }

private:
    // Must stand before words_, which is set up from it: members are initialised in the order of
    // their declaration.
    std::vector<std::string_view> all_;
    Words words_;
};

Seen read_seen(Reader& line) {
    return line.take("front")  ? Seen::IN_FRONT
           : line.take("rear") ? Seen::FROM_BEHIND
                               : Seen::ALWAYS;
}

PixelBuffer pixels_of(std::span<const SourceLine> rows) {
    // The longest row sets the width; shorter ones stay clear at the right.
    std::size_t width = 0;
    for (const SourceLine& row : rows) {
        width = std::max(width, row.text.size());
    }
    PixelBuffer pixels(static_cast<int>(width), static_cast<int>(rows.size()), Sketch::CLEAR);
    for (int y = 0; const SourceLine& row : rows) {
        for (int x = 0; const char letter : row.text) {
            // `#` is at place 3 and gives BLACK. A letter that is not in the list gives npos,
            // which min turns into CLEAR.
            const std::size_t shade = PIXELS.find(letter);
            pixels.set(x++, y,
                       static_cast<std::uint8_t>(std::min<std::size_t>(shade, Sketch::CLEAR)));
        }
        ++y;
    }
    return pixels;
}

PixelBuffer turned_over(const PixelBuffer& pixels) {
    PixelBuffer result = pixels;
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            result.set(pixels.width - 1 - x, y, pixels.at(x, y));
        }
    }
    return result;
}

/// The same on the other side of the picture.
Piece twin_of(Piece piece, double middle) {
    std::vector<double>& numbers = piece.shape.numbers;
    const bool is_oval = piece.shape.kind == Shape::Kind::OVAL;
    // A limb has a radius after each place, so its x is every third number, and every second one
    // otherwise.
    const std::size_t step = piece.shape.kind == Shape::Kind::LIMB ? 3 : 2;
    // Of an oval just the centre is a place; the radii stay, and the turn changes its sign below.
    for (std::size_t i = 0; i < (is_oval ? 1 : numbers.size()); i += step) {
        // With the middle at 20, x = 14 becomes 26.
        numbers[i] = 2 * middle - numbers[i];
    }
    if (is_oval && numbers.size() > 4) {
        numbers[4] = -numbers[4];
    }
    piece.stamp = {turned_over(piece.stamp.open), turned_over(piece.stamp.shut)};
    return piece;
}

/// Reads one sketch. What cannot be read is left out and told in `problems`.
class SketchReader {
public:
    // Both maps are held by reference and must outlive the reader.
    SketchReader(const Stamps& stamps, const Sketches& others) : stamps_(stamps), others_(others) {}

    std::vector<std::string> problems;

    Sketch read(const Statement& statement) {
        // The order of lines matters: `middle` counts for the twins below it, and `moves` knows
        // just the parts above it.
        for (const Statement& line : statements_of(statement.below)) {
            Reader words(line);
            if (words.take("middle")) {
                const std::vector<double> middle = words.numbers();
                middle_ = middle.empty() ? middle_ : middle[0];
            } else if (words.take("moves")) {
                read_frame(line);
            } else if (words.take("like")) {
                copy_parts(line, words.next());
            } else {
                read_part(line, words);
            }
        }
        // Moved out of the reader, which therefore serves for one sketch.
        return std::move(sketch_);
    }

private:
    void complain(const Statement& line, const char* what) {
        problems.push_back(format_text("line %d: %s", line.line, what));
    }

    void copy_parts(const Statement& line, std::string_view name) {
        const auto other = others_.find(name);
        if (other == others_.end()) {
            complain(line, "Nothing of this name has been drawn before.");
            return;
        }
        // Parts are copied, frames are not.
        sketch_.parts.insert(sketch_.parts.end(), other->second.parts.begin(),
                             other->second.parts.end());
    }

    void read_frame(const Statement& statement) {
        Sketch::Frame frame;
        for (const Statement& line : statements_of(statement.below)) {
            Reader words(line);
            if (words.take("blink")) {
                frame.blinks = true;
                continue;
            }
            Sketch::Move move{std::string(words.next())};
            std::vector<double> numbers = words.numbers();
            const bool is_known =
                std::ranges::find(sketch_.parts, move.part, &Part::name) != sketch_.parts.end();
            if (!is_known || numbers.size() < 2 || numbers.size() > 3 || !words.done()) {
                complain(line,
                         "A move names a part, how far right and down it goes, and its turn.");
                continue;
            }
            // A missing turn becomes 0.
            numbers.resize(3);
            move.x = numbers[0];
            move.y = numbers[1];
            move.degrees = numbers[2];
            frame.moves.push_back(std::move(move));
        }
        // A frame without moves is kept too and shows the parts at rest.
        sketch_.frames.push_back(std::move(frame));
    }

    void read_part(const Statement& statement, Reader& words) {
        Part part;
        part.name = words.next();
        const int shade = words.take_one_of(SHADES);
        // Without a shade the part is white, place 0. An unknown word stays and is reported by the
        // loop below.
        part.shade = static_cast<Sketch::Shade>(std::max(shade, 0));
        bool is_twin = false;
        // Each word leads to the flag that it sets. `twin` sets a local one, since Part::is_twin
        // marks just the copy on the other side.
        const std::pair<std::string_view, bool*> manners[] = {
            {"twin", &is_twin},          {"flat", &part.is_flat},   {"bare", &part.is_bare},
            {"joined", &part.is_joined}, {"shiny", &part.is_shiny},
        };
        while (!words.done()) {
            const std::string_view word = words.next();
            const auto* manner =
                std::ranges::find(manners, word, &std::pair<std::string_view, bool*>::first);
            if (word == "front" || word == "rear") {
                part.seen = word == "front" ? Seen::IN_FRONT : Seen::FROM_BEHIND;
            } else if (manner != std::end(manners)) {
                *manner->second = true;
            } else {
                complain(statement, "A part is front or rear, twin, flat, bare, joined, shiny.");
            }
        }
        for (const Statement& line : statements_of(statement.below)) {
            read_piece(line, part.pieces);
        }
        // Sketch::moved turns parts round their first piece, so a part without pieces must not get
        // into the sketch.
        if (part.pieces.empty()) {
            complain(statement, "A part needs shapes.");
            return;
        }
        // Added as a copy, so that the part can then be mirrored and added again. Both have the
        // same name, so a move reaches both.
        sketch_.parts.push_back(part);
        if (is_twin) {
            part.is_twin = true;
            for (Piece& piece : part.pieces) {
                piece = twin_of(std::move(piece), middle_);
            }
            sketch_.parts.push_back(std::move(part));
        }
    }

    void read_piece(const Statement& line, std::vector<Piece>& pieces) {
        Reader words(line);
        const bool is_twin = words.take("twin");
        const Seen seen = read_seen(words);
        // Stamps are looked up first, so one that is named like a shape is taken instead of it.
        const auto stamp = stamps_.find(words.peek());
        std::vector<Piece> found =
            stamp == stamps_.end() ? read_shape(words) : read_stamps(words, stamp->second);
        // A leftover word, such as a misspelt number, makes the whole line count for nothing.
        if (found.empty() || !words.done()) {
            complain(line, "This is no shape.");
            return;
        }
        for (Piece& each : found) {
            each.seen = seen;
            // Copied before the twin is made, since that moves the piece away.
            pieces.push_back(each);
            if (is_twin) {
                pieces.push_back(twin_of(std::move(each), middle_));
            }
        }
    }

    /// The same stamp in any number of places.
    static std::vector<Piece> read_stamps(Reader& words, const Sketch::Stamp& stamp) {
        words.next();
        const std::vector<double> places = words.numbers();
        std::vector<Piece> found;
        // Each two numbers are a place: 3 4 9 4 gives stamps at (3, 4) and (9, 4).
        for (std::size_t i = 0; i + 1 < places.size(); i += 2) {
            found.push_back({.use = Piece::Use::STAMP,
                             .shape = {.numbers = {places[i], places[i + 1]}},
                             .stamp = stamp});
        }
        return found;
    }

    static std::vector<Piece> read_shape(Reader& words) {
        Piece piece;
        // `cut` takes from the body and a shade paints on it. Without either the shape belongs to
        // the body and gets the shade of the part.
        if (words.take("cut")) {
            piece.use = Piece::Use::CUT;
        } else if (const int shade = words.take_one_of(SHADES); shade >= 0) {
            piece.use = Piece::Use::MARK;
            piece.shade = static_cast<Sketch::Shade>(shade);
        }
        const int kind = words.take_one_of(SHAPES);
        // An unknown kind becomes 0 just to make the cast valid; the test at the end throws the
        // piece away.
        piece.shape = {static_cast<Shape::Kind>(std::max(kind, 0)), words.numbers()};
        if (piece.shape.kind == Shape::Kind::LINE && piece.use == Piece::Use::BODY) {
            piece.use = Piece::Use::MARK; // a line has no inside
        }
        return kind < 0 || !piece.shape.is_sound() ? std::vector<Piece>()
                                                   : std::vector<Piece>{std::move(piece)};
    }

    const Stamps& stamps_;
    const Sketches& others_;
    Sketch sketch_;
    // Holds until a `middle` line changes it.
    double middle_ = 20;
};

} // namespace

SketchBook::SketchBook(KitCartridge& kit, const std::string& file) {
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& statement : statements_of(lines)) {
        Reader words(statement);
        const bool is_stamp = words.take("stamp");
        if (!is_stamp && !words.take("sketch")) {
            kit.complain(file, statement.line, "Here begins a stamp or a sketch.");
            continue;
        }
        const std::string name(words.next());
        // The open and the shut picture come from separate statements, and each sets just its own
        // half.
        if (is_stamp) {
            (words.take("shut") ? stamps_[name].shut : stamps_[name].open) =
                pixels_of(statement.below);
            continue;
        }
        // A new reader for each sketch, so that no `middle` carries over to the next.
        SketchReader reader(stamps_, sketches_);
        // The right side is worked out first, so the sketch is not yet stored while it is read,
        // and `like` cannot copy a half-read one.
        sketches_[name] = reader.read(statement);
        for (const std::string& problem : reader.problems) {
            kit.complain(file + ", " + problem);
        }
    }
}

const Sketch* SketchBook::find(std::string_view name) const {
    const auto found = sketches_.find(name);
    // The pointer leads into the map and must not outlive the book.
    return found == sketches_.end() ? nullptr : &found->second;
}

} // namespace tavrel
