/*
 * Gathers the cartridge's maps from the list, the general places, the country's own places and the
 * annexes, and settles the numbers by which scripts refer to them. The constructor does the whole
 * work: it collects maps and files, lets retold scripts replace the told ones, sorts the maps and
 * at last numbers texts and people. That order matters: the numbering reads the scripts that are
 * left, and a passer keeps a pointer into maps_, so sorting or adding maps afterwards would break
 * it. The other methods look things up in what has been built.
 */
#include "cartridge_kit/gen1/world/first_country.h"

#include <algorithm>
#include <map>
#include <set>

#include "cartridge_kit/country_words.h"

namespace tavrel {

namespace {

constexpr const char* MAPS = "first/maps.txt";
constexpr const char* SCRIPTS = "first/scripts.txt";
constexpr const char* SCRIPTS_OF_THE_THIRD = "first/third.txt";
constexpr const char* OWN_PLACES = "first/places"; ///< which later cartridges don't have

/// What the game itself remembers.
constexpr std::pair<const char*, int> GAME_EVENTS[] = {
    {"among_the_grass", 591}, {"bell_has_rung", 590}, {"shutter_is_open", 352}};

/// What the country's file says of a place.
struct Listed {
    int number = 0;
    Land land;                       ///< if it looks otherwise there
    std::vector<KitMap::Sign> signs; ///< what stands only there
};

// Entries are kept by name, as the constructor looks them up by the name of a map. A line that
// does not fit brings a complaint and is skipped, and the rest is still read.
std::map<std::string, Listed, std::less<>> read_list(Gen1Kit& kit) {
    std::map<std::string, Listed, std::less<>> places;
    const std::vector<SourceLine> lines = kit.country(MAPS);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words.size() != 2 || number_word(words[0]) < 0) {
            kit.complain(MAPS, statement.line, "A place has a number and a name: 0 fenmouth");
            continue;
        }
        // A name listed twice keeps one entry: the later number wins, while rows of land and signs
        // are added to those already there.
        Listed& place = places[std::string(words[1])];
        place.number = number_word(words[0]);
        for (const Statement& part : statements_of(statement.below)) {
            if (part.text == "land") {
                std::ranges::transform(part.below, std::back_inserter(place.land.rows),
                                       &SourceLine::text);
                continue;
            }
            const std::vector<std::string_view> sign = words_of(part);
            if (sign.size() != 4 || sign[0] != "sign") {
                kit.complain(MAPS, part.line, "A place has land, and signs: sign 9 6 drinks");
                continue;
            }
            place.signs.push_back({.x = number_word(sign[1]),
                                   .y = number_word(sign[2]),
                                   .script = std::string(sign[3])});
        }
    }
    return places;
}

/// Whoever a script lets come or go, or who is there only until something has happened.
bool passes(const KitMap::Person& person, const std::set<std::string, std::less<>>& named) {
    return !person.until.empty() || !person.item.empty() || named.contains(person.name);
}

/// Takes out the block of this name.
void forget(std::vector<SourceLine>& lines, std::string_view name) {
    // Goes from head to head. A block reaches to the next line that is neither indented nor empty,
    // so blank lines inside it go with it. The first word does not count: for the name poster, a
    // script and a trainer of that name both go.
    for (auto head = lines.begin(); head != lines.end();) {
        const auto next = std::find_if(head + 1, lines.end(), [](const SourceLine& line) {
            return line.indent == 0 && !line.text.empty();
        });
        const std::vector<std::string_view> words = words_of(head->text);
        // erase() gives the place behind the block, which is again a head or the end, so neither
        // branch skips a block.
        head = words.size() > 1 && words[1] == name ? lines.erase(head, next) : next;
    }
}

} // namespace

// A script that is not among the texts gives one more than their count, and not 0 as person()
// does.
int FirstMap::text(std::string_view script) const {
    return static_cast<int>(std::ranges::find(texts, script) - texts.begin()) + 1;
}

int FirstMap::scenes() const {
    // A step may belong to a scene that the map does not list, so the highest one counts too: with
    // no listed scenes and a step in scene 2 there are three, 0 to 2.
    int scenes = std::max(1, static_cast<int>(map.scenes.size()));
    for (const KitMap::Step& step : map.steps) {
        scenes = std::max(scenes, step.scene + 1);
    }
    return scenes;
}

int FirstMap::person(std::string_view name) const {
    const auto found = std::ranges::find(map.people, name, &KitMap::Person::name);
    return found == map.people.end() ? 0 : static_cast<int>(found - map.people.begin()) + 1;
}

FirstCountry::FirstCountry(Gen1Kit& kit) {
    for (const auto& [name, number] : GAME_EVENTS) {
        kit.names.add("event", name, number);
    }
    const auto listed = read_list(kit);
    std::vector<PlaceFile> own_files = read_places(kit, OWN_PLACES);
    for (const std::string& folder : kit.annexes()) {
        std::ranges::move(read_places(kit, folder + "/places"), std::back_inserter(own_files));
    }
    // Doors of listed places may lead into these as well, so their names must be known before the
    // doors are sifted.
    std::set<std::string, std::less<>> own;
    for (const PlaceFile& file : own_files) {
        for (const KitMap& map : file.maps) {
            own.insert(map.name);
        }
    }
    for (PlaceFile& file : read_places(kit)) {
        // Must come first, as the lookup below takes for granted that the map is listed.
        std::erase_if(file.maps, [&](const KitMap& map) { return !listed.contains(map.name); });
        for (KitMap& map : file.maps) {
            map.group = 0;
            const Listed& place = listed.find(map.name)->second;
            map.number = place.number;
            // Rows from the list replace the land as a whole. Doors are shut after this, so that
            // the patch goes into the land that is really used.
            map.land = place.land.rows.empty() ? map.land : place.land;
            map.signs.insert(map.signs.end(), place.signs.begin(), place.signs.end());
            std::erase_if(map.doors, [&](const KitMap::Door& door) {
                // What stands before the dot names the map; without a dot the whole word does. A
                // door to "back" names no map and stays.
                const std::string there = door.to.substr(0, door.to.find('.'));
                const bool is_shut =
                    there != "back" && !listed.contains(there) && !own.contains(there);
                if (is_shut) { // so nobody sees stairs where none are
                    // The door's cell takes the look of the one to its left: with a door at x 2,
                    // the row "..>." becomes "....".
                    std::string& row = map.land.rows[static_cast<std::size_t>(door.y)];
                    row[static_cast<std::size_t>(door.x)] = map.land.at(door.x - 1, door.y);
                }
                return is_shut;
            });
            // Here nobody gives furniture, nor eggs, and nobody smashes rocks.
            std::erase_if(map.people, [](const KitMap::Person& person) {
                return person.until.starts_with("no_") || person.way == "rock";
            });
            // This is a copy, so changes to the map have to be made before it.
            maps_.push_back({.map = map});
        }
        // A file of which no map is listed is left out together with its scripts.
        if (!file.maps.empty()) {
            files_.push_back({std::move(file), {}});
        }
    }
    // These keep their own numbers, land and doors, as the list has no say over them.
    for (const PlaceFile& file : own_files) {
        for (const KitMap& map : file.maps) {
            maps_.push_back({.map = map});
        }
        files_.push_back({file, {}});
    }
    // Later sources win, because retell() removes what an earlier one has put in: an annex beats
    // the third edition's scripts, and those beat the common ones. The files must be complete by
    // now, as blocks are matched to them by name.
    retell(kit, SCRIPTS);
    if (kit.third()) {
        retell(kit, SCRIPTS_OF_THE_THIRD);
        // Comes before number_people(), so that the companion gets a text and can be found among
        // the passers.
        add_companion();
    }
    for (const std::string& folder : kit.annexes()) {
        retell(kit, (folder + "/scripts.txt").c_str());
    }
    // From here on the order is fixed: a map's index becomes its state, and passers point at maps
    // where they now stand.
    std::ranges::sort(maps_, {}, [](const FirstMap& map) { return map.map.number; });
    number_people();
    for (const FirstMap& map : maps_) {
        kit.names.add("state", map.map.name, map.state);
    }
    // The key joins map and person, such as fenmouth.brollyfrog, and the value is the index in
    // passers_. Passers count people from 1 and the vector from 0, hence the minus one.
    for (std::size_t i = 0; i < passers_.size(); ++i) {
        const KitMap& map = passers_[i].map->map;
        const auto person = static_cast<std::size_t>(passers_[i].person) - 1;
        kit.names.add("passer", map.name + "." + map.people[person].name, static_cast<int>(i));
    }
}

/// Only the third edition has somebody who walks behind the player.
void FirstCountry::add_companion() {
    for (FirstMap& first : maps_) {
        if (first.map.name == "fenmouth") {
            KitMap::Person companion;
            companion.name = companion.script = "brollyfrog";
            companion.sprite = "BROLLYFROG";
            companion.x = 8, companion.y = 17;
            companion.way = "hops";
            // At the end of the list it leaves the numbers of the others as they are.
            first.map.people.push_back(std::move(companion));
        }
    }
}

/// The blocks of first/scripts.txt, such as "script fenmouth.poster", replace the file's own; those
/// of first/third.txt replace both on the third edition.
void FirstCountry::retell(Gen1Kit& kit, const char* source) {
    const std::vector<SourceLine> lines = kit.country(source);
    for (const Statement& block : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(block);
        const std::string_view name = words.size() > 1 ? words[1] : std::string_view();
        // Without a dot, find() gives npos, which min() turns into the length of the name, and the
        // test below complains. In fenmouth.poster the dot is at 8, so the file is fenmouth and
        // the script poster.
        const std::size_t dot = std::min(name.find('.'), name.size());
        const auto file = std::ranges::find(files_, name.substr(0, dot), &File::name);
        if (dot == name.size() || file == files_.end()) {
            kit.complain(source, block.line, "A script is called like its file and itself.");
            continue;
        }
        // With both lists cleared, one telling is left, the newest, even if the source has the
        // script twice.
        forget(file->scripts, name.substr(dot + 1));
        forget(file->retold, name.substr(dot + 1));
        std::string head(block.text);
        // Takes out the file's name and the dot: "script fenmouth.poster" loses nine characters
        // and becomes "script poster".
        head.erase(head.find(name), dot + 1);
        // Indent 0 makes this line a head, by which forget() can find the block later.
        file->retold.push_back({block.line, 0, std::move(head)});
        file->retold.insert(file->retold.end(), block.below.begin(), block.below.end());
    }
}

/// Finds out who comes and goes, and which text everybody says.
void FirstCountry::number_people() {
    // Names are gathered without regard to the map, so somebody also counts as a passer when a
    // script elsewhere names a namesake. Replaced blocks are already gone and have no say.
    std::set<std::string, std::less<>> named;
    for (const File& file : files_) {
        for (const std::vector<SourceLine>* lines : {&file.scripts, &file.retold}) {
            for (const SourceLine& line : *lines) {
                const std::vector<std::string_view> words = words_of(line.text);
                if (words.size() > 1 && (words[0] == "disappear" || words[0] == "appear")) {
                    named.emplace(words[1]);
                }
            }
        }
    }
    for (FirstMap& first : maps_) {
        const KitMap& map = first.map;
        first.state = static_cast<int>(&first - maps_.data());
        // The place in texts becomes the number of the text, so two people with the same script
        // share one. An empty name gets none.
        const auto add = [&](const std::string& script) {
            if (!script.empty() && !std::ranges::count(first.texts, script)) {
                first.texts.push_back(script);
            }
        };
        for (std::size_t i = 0; i < map.people.size(); ++i) {
            // A thing that can be picked up takes the common text, whatever its own script says.
            add(map.people[i].item.empty() ? map.people[i].script : std::string(PICK_UP));
            if (passes(map.people[i], named)) {
                passers_.push_back({&first, static_cast<int>(i) + 1});
            }
        }
        std::ranges::for_each(map.signs, add, &KitMap::Sign::script);
        std::ranges::for_each(map.steps, add, &KitMap::Step::script);
    }
}

const FirstMap* FirstCountry::find(std::string_view name) const {
    const auto found =
        std::ranges::find(maps_, name, [](const FirstMap& map) { return map.map.name; });
    return found == maps_.end() ? nullptr : &*found;
}

std::optional<FirstCountry::Trainer> FirstCountry::trainer(std::string_view file,
                                                           std::string_view script) const {
    const auto found = std::ranges::find(files_, file, &File::name);
    for (const std::vector<SourceLine>* lines : {&found->retold, &found->scripts}) {
        for (const Statement& block : statements_of(*lines)) {
            const std::vector<std::string_view> words = words_of(block);
            // Behind the script's name come the kind and the party's number. A script without such
            // a block gives an empty result.
            if (words.size() == 5 && words[0] == "trainer" && words[1] == script) {
                return Trainer{std::string(words[2]), number_word(words[3])};
            }
        }
    }
    return {};
}

// Compares addresses, not names, so the map must be one of maps() itself; for a copy the answer
// would be -1. The person counts from 1, as person() gives it.
int FirstCountry::passer(const FirstMap& map, int person) const {
    const auto found = std::ranges::find_if(passers_, [&](const Passer& passer) {
        return passer.map == &map && passer.person == person;
    });
    return found == passers_.end() ? -1 : static_cast<int>(found - passers_.begin());
}

} // namespace tavrel
