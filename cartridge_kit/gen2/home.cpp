/*
 * Turns home.txt into the tables for the player's room, Mom's shopping, the words on letters and
 * walls, and the odd eggs. The Room comes first, because reading its lines gives each decoration a
 * row number, and the shopping list looks those numbers up. Tables gather in blocks and move into
 * the kit once they are complete. Lines that don't fit their pattern are reported and skipped, and
 * each section's entries are counted against a fixed number. Only the third edition gets odd eggs
 * and wall words.
 */
#include <algorithm>
#include <array>

#include "cartridge_kit/gen2/country_file.h"
#include "cartridge_kit/gen2/creatures/stored_creature.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"
#include "cartridge_kit/terminators.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

// Decorations

/// What a line of the room begins with. Each new place has a row that clears it before its first
/// thing.
struct Furniture {
    std::string_view word;
    // A thing with a name of its own takes type, "of NAME" takes type_of_creature. Dolls and
    // trophies share place 6, so no clearing row comes between them.
    int type, type_of_creature, place;
};
// PLANT also serves for row 0, the clearing rows, consoles, trophies and pictures that show no
// creature.
constexpr int PLANT = 1, BED = 2, CARPET = 3, POSTER = 4, DOLL = 5, BIG_DOLL = 6;
constexpr Furniture FURNITURE[] = {
    {"bed ", BED, BED, 0},         {"carpet ", CARPET, CARPET, 1},
    {"plant ", PLANT, PLANT, 2},   {"picture ", PLANT, POSTER, 3},
    {"console ", PLANT, PLANT, 4}, {"big doll ", BIG_DOLL, BIG_DOLL, 5},
    {"doll ", DOLL, DOLL, 6},      {"trophy ", PLANT, PLANT, 6},
};

/// Where the fixed parts stand among the 26 names.
constexpr std::pair<std::size_t, const char*> NAME_PARTS[] = {
    {0, "CANCEL"},    {1, "PUT IT AWAY"}, {13, " BED"}, {14, " CARPET"},
    {15, " PICTURE"}, {16, " DOLL"},      {17, "BIG "},
};

// Row numbers tie the table, the ids and the shopping list together. Row 0 and the clearing rows
// have numbers too, but no id.
class Room {
public:
    Room(Gen2Kit& kit, const CountryFile& home) : kit_(kit), home_(home) {
        for (const auto& [place, part] : NAME_PARTS) {
            names_[place] = part;
        }
        add_row(PLANT, 0, 0, 0, 0);
        for (const Statement& statement : home.section("room")) {
            add(statement);
        }
        // Counted before write() adds the end mark to the ids. A line that was complained about
        // has no id and is missing here.
        home.expect("room", ids_.size(), 45);
    }

    /// The row of a thing, as a line of the room calls it.
    std::optional<int> find(std::string_view thing) const {
        const auto found = rows_by_name_.find(thing);
        return found == rows_by_name_.end() ? std::nullopt : std::optional(found->second);
    }

    // Moves the table and the ids away, so it can run only once. find() still works afterwards, as
    // rows_by_name_ stays.
    void write() {
        for (const std::string& name : names_) {
            table_.add(kit_.string(name.empty() ? "ODD THING" : name));
        }
        constexpr std::size_t LONGEST = 18;
        table_.fill_to(table_.size() + names_.size() * LONGEST); // the program looks so far
        kit_.place("@decorations", std::move(table_));
        ids_.push_back(END_OF_LIST);
        kit_.place("@decoration_ids", std::move(ids_));
    }

private:
    void add(const Statement& statement) {
        const auto* kind = std::ranges::find_if(
            FURNITURE, [&](const Furniture& f) { return statement.text.starts_with(f.word); });
        const std::size_t last = statement.text.rfind(' ');
        // In "bed 27" the last space is at 3, inside the four signs of "bed ", so there is no
        // name. The end is tested first because kind can't be read there.
        if (kind == std::end(FURNITURE) || last < kind->word.size()) {
            return home_.complain(statement, "a line is \"bed NAME 27\" or \"doll of NAME 128\"");
        }
        const std::string_view thing = statement.text.substr(0, last);
        std::string_view name = thing.substr(kind->word.size());
        constexpr std::string_view OF = "of ";
        const bool creature = name.starts_with(OF);
        if (creature) {
            name.remove_prefix(OF.size());
        }
        // place_ starts at -1, so the first thing gets a clearing row as well. Things of one place
        // must stand together in the file, or the place gets a second one. Place 3 clears with
        // action 8 and its things have action 7.
        if (kind->place != place_) {
            place_ = kind->place;
            add_row(PLANT, 1, place_ * 2 + 2, 0, 0);
        }
        // Taken after the clearing row: if the file begins with a bed, row 1 clears and the bed is
        // row 2.
        rows_by_name_[std::string(thing)] = row_count_;
        ids_.push_back(static_cast<std::uint8_t>(row_count_));
        // The id is already in the list, hence the - 1: the first thing gets 676. The 41st would
        // get 716 and takes 717, and those behind it move up by one too.
        const int flag = FIRST_FLAG + static_cast<int>(ids_.size()) - 1;
        add_row(creature ? kind->type_of_creature : kind->type,
                creature ? home_.named(statement, "species", name) : name_part(statement, name),
                place_ * 2 + 1, flag < PICTURE_HANGS ? flag : flag + 1,
                home_.number(statement, statement.text.substr(last + 1)));
    }

    // Every row must be added here, or row_count_ no longer matches the table.
    void add_row(int type, int name, int action, int flag, int shown_by) {
        table_.add({type, name, action});
        table_.add_word(flag);
        table_.add(shown_by);
        ++row_count_;
    }

    int name_part(const Statement& statement, std::string_view name) {
        // The fixed parts are already in, so names fill the gaps: 2 to 12, then 18 to 25, 19 in
        // all. A name that comes twice takes two of them.
        const auto free = std::ranges::find(names_, "");
        if (free == names_.end()) {
            home_.complain(statement, "there are too many names");
            return 0;
        }
        *free = name;
        return static_cast<int>(free - names_.begin());
    }

    /// What the player owns is remembered from this event on, but for one by which the game
    /// remembers that a picture hangs in the room.
    static constexpr int FIRST_FLAG = 676, PICTURE_HANGS = 716;

    Gen2Kit& kit_;
    const CountryFile& home_;
    std::array<std::string, 26> names_;
    std::map<std::string, int, std::less<>> rows_by_name_;
    KitBlock table_;
    Bytes ids_;
    int row_count_ = 0, place_ = -1;
};

// Mom

void write_shopping(Gen2Kit& kit, const CountryFile& home, const Room& room) {
    constexpr int SAY = 76, FIRST_TWO_END = 144, THIRD_END = 145;
    constexpr std::size_t CALLS = 2, TEXTS = 4, GOODS = 57;
    SpokenTexts services(kit, "services.txt");
    KitBlock phone, said;
    for (std::size_t call = 0; call < CALLS; ++call) {
        for (const SpokenText& text : services.take("mom calls", TEXTS)) {
            const std::string label = "services.mom." + text.name;
            phone.add(SAY);
            phone.add_near(label);
            // The texts gather apart, since they go behind the goods. The calls reach them by
            // label.
            said.mark(label);
            said.add(kit.text(text.text));
        }
        phone.add(kit.third() ? THIRD_END : FIRST_TWO_END);
    }
    services.close();
    // The goods start at this offset, however short the calls are.
    phone.fill_to(GOODS);

    const auto sum = [&](const Statement& statement, std::string_view word) {
        const int money = home.number(statement, word);
        // Three bytes, the highest first: 900 becomes 0, 3, 132.
        phone.add({money >> 16 & 0xFF, money >> 8 & 0xFF, money & 0xFF});
    };
    const std::vector<Statement> goods = home.section("shopping");
    for (const Statement& statement : goods) {
        std::vector<std::string_view> words = words_of(statement);
        // "pays 600 for NAME" has no threshold and gets 0, so that the sums are at words 1 and 3
        // in either form.
        if (words[0] != "at") {
            words.insert(words.begin(), {"at", "0"});
        }
        const std::size_t bought = statement.text.find(" for ");
        if (words.size() < 6 || bought == statement.text.npos) {
            home.complain(statement, "a line is \"at 900 pays 600 for NAME\"");
            continue;
        }
        // Everything behind " for " is the name, spaces included. A decoration must be written as
        // in the room, without its number.
        const std::string_view thing = statement.text.substr(bought + 5);
        const std::optional<int> doll = room.find(thing);
        sum(statement, words[1]);
        sum(statement, words[3]);
        // 2 goes with the row of a decoration, 1 with the number of an item.
        phone.add({doll ? 2 : 1, doll ? *doll : home.named(statement, "item", thing)});
    }
    home.expect("shopping", goods.size(), 15);
    phone.add(said);
    kit.place("@mom_phone", std::move(phone));
}

// Odd eggs

void write_odd_eggs(Gen2Kit& kit, const CountryFile& home) {
    constexpr int ALL = 0xFFFF, HUNDRED = 100, LEVEL = 5, BUMP = 33;
    constexpr std::size_t GIFTS = 21, STEPS = 27;
    constexpr std::uint8_t PLAIN = 0x77, RARE[] = {0x2A, 0xAA}, STEPS_LEFT = 20;
    const std::vector<Creature> creatures = read_creatures(kit);
    const MoveBook moves = read_moves(kit);
    const std::vector<Statement> eggs = home.section("odd eggs");
    KitBlock chances, stored;
    int sum = 0;
    for (const Statement& statement : eggs) {
        const std::vector<std::string_view> words = words_of(statement);
        const auto kind = std::ranges::find(creatures, words[0], &Creature::name);
        if (words.size() < 2 || kind == creatures.end()) {
            home.complain(statement, "a line is \"NAME 8\" or \"NAME 1 rare\"");
            continue;
        }
        sum += home.number(statement, words[1]);
        // Chances are running totals: shares of 8 and 1 give 5242 and 5898, and a full hundred
        // gives 0xFFFF.
        chances.add_word(ALL * sum / HUNDRED);

        // Any third word makes the egg rare; which one isn't checked.
        const bool rare = words.size() > 2;
        Bytes egg = stored_creature(kit, *kind, {kind->number, LEVEL, 0, {BUMP}}, moves, "EGG");
        // These bytes replace what stored_creature() has put there.
        egg[GIFTS] = rare ? RARE[0] : PLAIN;
        egg[GIFTS + 1] = rare ? RARE[1] : PLAIN;
        egg[STEPS] = STEPS_LEFT;
        stored.add(egg);
    }
    home.expect("odd eggs", eggs.size(), 14);
    if (sum != HUNDRED) {
        kit.complain(format_text("home.txt: the odd eggs make %d of a hundred.", sum));
    }
    // All chances come first, then the eggs in the same order. A skipped line adds to neither.
    chances.add(stored);
    kit.place("@odd_eggs", std::move(chances));
}

// Words

std::vector<std::string> words_below(const CountryFile& home, std::string_view section) {
    std::vector<std::string> words;
    // How the words are spread over lines makes no difference, only their order does.
    for (const Statement& statement : home.section(section)) {
        for (const std::string_view word : words_of(statement)) {
            words.emplace_back(word);
        }
    }
    return words;
}

/// A letter's word is written with the letters' own signs.
void write_letter_words(Gen2Kit& kit, const CountryFile& home) {
    constexpr int FIRST_SIGN = 64, LONGEST = 16;
    const std::vector<std::string> letters = words_below(home, "letters");
    home.expect("letters", letters.size(), 26);
    KitBlock table, words;
    // Because of this extra entry, form n is at entry n + 1.
    table.add_near("services.word.0"); // the first form stands for "no form" too
    for (std::size_t form = 0; form < letters.size(); ++form) {
        const std::string label = "services.word." + std::to_string(form);
        table.add_near(label);
        words.mark(label);
        for (const char letter : letters[form]) {
            // Works for capitals only: A is 64 and Z is 89.
            words.add(FIRST_SIGN + letter - 'A');
        }
        words.add(END_OF_LIST);
    }
    words.fill_to(words.size() + LONGEST);
    table.add(words);
    kit.place("@glyvane_words", std::move(table));
}

/// On the walls a letter is two tiles wide, and eight of them fill a row of the tileset.
void write_wall_words(Gen2Kit& kit, const CountryFile& home) {
    constexpr int ROW = 8, NEXT_ROW = 32, WIDTH = 2;
    constexpr std::size_t WINDOW = 48;
    const std::vector<std::string> walls = words_below(home, "walls");
    home.expect("walls", walls.size(), 4);
    KitBlock words;
    for (const std::string& wall : walls) {
        for (const char letter : wall) {
            const int number = letter - 'A';
            // Rows of letters are 32 tiles apart. K is number 10, in the second row and third from
            // the left: 32 + 4 = 36.
            words.add(number / ROW * NEXT_ROW + number % ROW * WIDTH);
        }
        words.add(END_OF_LIST);
    }
    words.fill_to(WINDOW);
    kit.place("@glyvane_walls", std::move(words));
}

} // namespace

void write_home(Gen2Kit& kit) {
    const CountryFile home(kit, "home.txt");
    Room room(kit, home);
    // Needs the finished Room, for the rows of the dolls that Mom buys.
    write_shopping(kit, home, room);
    room.write();
    write_letter_words(kit, home);
    if (kit.third()) {
        write_odd_eggs(kit, home);
        write_wall_words(kit, home);
    }
}

} // namespace tavrel
